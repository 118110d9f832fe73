/*
 * Makes the nodes of a graph from their reflected types, takes them out along with their wires,
 * and finds which nodes and outputs feed an input. The graph owns its nodes; a removed one moves
 * to a second list instead of being deleted at once. Destroy takes effect once, however often it
 * is called.
 */
#include "graph/runtime/Graph.h"

#include "engine/Log.h"
#include "graph/runtime/GraphController.h"
#include "ui/framework/root/UIManager.h"

namespace Zub
{

void Graph::Destroy()
{
    // Set before anything else, so that a node whose Destroy leads back here doesn't start it
    // again.
    if (std::exchange(isDestroyed, true))
        return;
    ++initialisations;
    paths.clear();
    for (std::size_t i = 0; i < nodes.size(); ++i)
        nodes[i]->Destroy();
    // While the graph runs, it holds on to itself, so that losing its last outside owner doesn't
    // delete it under the running code.
    if (isRunning)
        self = shared_from_this();
}

GraphController* Graph::GetController() const
{
    return controller;
}

void Graph::SetController(GraphController* newController)
{
    controller = newController;
}

float Graph::GetDeltaTime()
{
    return UIManager::GetDeltaTime();
}

GraphNode* Graph::AddGraphNode(const reflect::Type* type)
{
    const NodeType* const nodeType = NodeType::From(type);
    if (!nodeType)
        return nullptr;
    try {
        // Has to live while make() runs, because constructors such as that of CalculationNode
        // already ask for their type. If one throws, nothing is added and the caller gets null.
        const detail::NodeConstruction construction(*nodeType, *this);
        nodes.emplace_back(nodeType->make());
    } catch (const std::exception& exception) {
        Log::Error(fmt::format("AddGraphNode exception : {}", exception.what()));
        return nullptr;
    }
    GraphNode& node = *nodes.back();
    node.id = ++lastID;
    node.place = static_cast<std::uint32_t>(lastID);
    return &node;
}

void Graph::RemoveGraphNode(std::int32_t id)
{
    const auto found = std::ranges::find(nodes, id, &GraphNode::GetID);
    if (found == nodes.end())
        return;
    GraphNode& node = **found;
    // Each removal changes the list of connections, so both loops take the first one afresh until
    // none is left.
    for (GraphNodeInputConnectorBase& input : node.GetInputs())
        while (const GraphNodeConnection* connection = input.GetNewestConnection())
            connection->source.RemoveConnection(input);
    for (GraphNodeOutputConnectorBase& output : node.GetOutputs())
        while (!output.GetConnections().empty())
            output.RemoveConnection(output.GetConnections()[0]->targetInput);
    // Kept, so that pointers to the node stay valid for code that may still be using it.
    removedNodes.push_back(std::move(*found));
    nodes.erase(found);
}

GraphNode* Graph::FindGraphNode(std::int32_t id) const
{
    const auto found = std::ranges::find(nodes, id, &GraphNode::GetID);
    return found == nodes.end() ? nullptr : found->get();
}

std::vector<GraphNode*> Graph::GraphNodesConnectedToInput(const GraphNodeInputConnectorBase& input, bool includeExecutionNodes) const
{
    std::vector<GraphNode*> found;
    for (const GraphNodeConnection* connection = input.GetNewestConnection(); connection; connection = connection->older)
        if (GraphNode& node = connection->source.GetNode(); includeExecutionNodes || !node.isExecutionNode)
            found.push_back(&node);
    // Connections are walked from newest to oldest, so sorting by place gives an order that
    // doesn't depend on when they were wired. It also brings a node that is wired by several
    // outputs together for unique: places 5, 2, 5 become 2, 5, 5 and then 2, 5.
    std::ranges::stable_sort(found, {}, &GraphNode::place);
    found.erase(std::ranges::unique(found).begin(), found.end());
    return found;
}

std::vector<GraphNodeOutputConnectorBase*> Graph::OutputsConnectedToInput(const GraphNodeInputConnectorBase& input,
                                                                          bool includeExecutionNodes) const
{
    std::vector<GraphNodeOutputConnectorBase*> found;
    // Each node comes once from the call, so none of its outputs is listed twice. The order is by
    // the node's place, then by its outputs.
    for (GraphNode* node : GraphNodesConnectedToInput(input, includeExecutionNodes))
        for (GraphNodeOutputConnectorBase& output : node->GetOutputs())
            if (output.IsConnectedTo(input))
                found.push_back(&output);
    return found;
}

void Graph::Complain(const GraphNode& node, std::string_view whatItDoes)
{
    // One message for each graph, whichever node complains first; a fault that recurs in every
    // step would otherwise fill the log.
    if (!std::exchange(hasComplained, true))
        Log::Error(fmt::format("{} {} of a graph {}.", node.GetType().name, node.GetID(), whatItDoes));
}

} // namespace Zub
