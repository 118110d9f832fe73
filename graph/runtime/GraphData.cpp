/*
 * Turns stored nodes, wires and values into a running graph, and a graph back into such data.
 * Reading goes through one GraphReader, which adds the variables, makes the nodes with their
 * default values, and then wires them by id and name; the graph is initialised last. Nodes and
 * wires stand in the data itself, while values go through the streams of the controller, where an
 * input is found by its node id and reference name. Writing empties all of these first and then
 * fills them node by node.
 */
#include "graph/runtime/GraphData.h"

#include <algorithm>

#include "engine/Log.h"
#include "graph/runtime/Graph.h"
#include "graph/runtime/GraphController.h"

namespace Zub
{

namespace
{

using StreamAccessor = GraphDataStream::StreamAccessor;

/// Of all values of a graph together: more than any has.
constexpr std::size_t maximumBytes = 1 << 26;

/// "12:CON"
class InputKey
{
public:
    // For node 12 the key begins as "12:", and begin is 3. Of cuts it back to that length and
    // appends the next name, so the prefix is made once for each node.
    explicit InputKey(std::int32_t node) : key(std::to_string(node) + ":"), begin(key.size()) {}

    // The result refers to the shared buffer and holds only until the next call.
    const std::string& Of(const GraphNodeInputConnectorBase& input)
    {
        key.resize(begin);
        return key += input.GetReferenceName();
    }

private:
    // Must be declared before begin, whose initialiser reads its size.
    std::string key;
    std::size_t begin;
};

class GraphReader
{
public:
    // The controller must have its graph already, as the pointer is dereferenced here.
    explicit GraphReader(GraphController& controller) : controller(controller), graph(*controller.GetGraph()) {}

    void ReadVariables()
    {
        const std::span<const StreamAccessor> accessors = controller.variableStreamAccessor;
        for (std::size_t i = 0; i < accessors.size(); ++i) {
            const std::span<const StreamAccessor> from = accessors.subspan(i);
            Try([&] {
                const reflect::Value value = controller.variablesStream.GetValue(from, bytesLeft);
                if (const reflect::Type* type = TypeNames::Find(from[0].valueType)) // Nothing here could read it otherwise.
                    graph.GetVariableManager().Add(from[0].key, *type, value);
            });
            // A list "float[]" with the value 3 is followed by three accessors for its elements.
            // Skipping 3, plus the step of the loop, leads to the next variable. This stands
            // outside of Try, so the elements are skipped even if the list couldn't be read.
            if (from[0].valueType.ends_with("[]") && from[0].value > 0)
                i += static_cast<std::size_t>(from[0].value); // Its elements.
        }
    }

    void MakeNodes(std::span<const GraphData::GraphNodeData> nodes)
    {
        for (const GraphData::GraphNodeData& data : nodes)
            if (GraphNode* node = graph.AddGraphNode(TypeNames::Find(data.t)))
                node->SetID(data.id);

        const std::span<const StreamAccessor> accessors = controller.defaultValueStreamAccessor;
        // The keys are views into the accessors, which must not change while this map is in use.
        // Of equal keys the first one counts.
        std::unordered_map<std::string_view, std::size_t> places;
        for (std::size_t i = 0; i < accessors.size(); ++i)
            places.emplace(accessors[i].key, i);
        for (const auto& node : graph.GetNodes()) {
            InputKey key(node->GetID());
            for (GraphNodeInputConnectorBase& input : node->GetInputs())
                if (const auto place = places.find(key.Of(input)); place != places.end() && !input.IsBound())
                    Try([&] {
                        // The span goes on to the last accessor, since a list finds its elements
                        // behind its own entry.
                        input.SetDefaultValue(controller.defaultValueStream.GetValue(accessors.subspan(place->second), bytesLeft));
                    });
            // Comes after the defaults, so that the node can already read them. If it throws, the
            // node stays in the graph and the next one is made.
            Try([&] { node->Create(); });
        }
    }

    void Wire(std::span<const GraphData::GraphNodeConnectionData> connections)
    {
        // If two nodes have the same id, the first gets the wires of both.
        std::unordered_map<std::int32_t, GraphNode*> nodes;
        for (const auto& node : graph.GetNodes())
            nodes.emplace(node->GetID(), node.get());
        for (const GraphData::GraphNodeConnectionData& data : connections) {
            const auto from = nodes.find(data.oID), to = nodes.find(data.iID);
            if (from == nodes.end() || to == nodes.end())
                continue;
            GraphNodeOutputConnectorBase* const output = from->second->FindOutputConnector(data.oC);
            GraphNodeInputConnectorBase* const input = to->second->FindInputConnector(data.iC);
            if (output && input)
                output->AddConnection(*input);
        }
    }

private:
    // Keeps an error to the one value or node that caused it: it is logged with the name of the
    // controller, and the loop around it goes on.
    template<class Function>
    void Try(Function function)
    {
        try {
            function();
        } catch (const std::exception& exception) {
            Log::Error(fmt::format("The graph of {}: {}", controller.GetName(), exception.what()));
        }
    }

    GraphController& controller;
    Graph& graph;
    // Shared by the variables and all defaults, so many values that are small by themselves still
    // meet the limit of 67108864 bytes together.
    std::size_t bytesLeft = maximumBytes;
};

} // namespace

void GraphData::ConstructGraphFromData(GraphController& controller) const
{
    // This pointer keeps the graph alive up to Initialise, even if the controller is given another
    // one meanwhile.
    const auto graph = std::make_shared<Graph>();
    controller.SetGraph(graph);
    GraphReader reader(controller);
    reader.ReadVariables();
    reader.MakeNodes(nodeData);
    reader.Wire(nodeConnectionData);
    graph->Initialise(false);
}

void GraphData::ConstructDataFromGraph(const Graph& graph, GraphController& controller)
{
    std::vector<GraphNode*> nodes;
    for (const auto& node : graph.GetNodes())
        nodes.push_back(node.get());
    ConstructDataFromNodesOnController(nodes, controller);
}

void GraphData::ConstructDataFromNodesOnController(std::span<GraphNode* const> nodes, GraphController& controller)
{
    *this = {};
    controller.defaultValueStream = controller.variablesStream = {};
    controller.defaultValueStreamAccessor.clear();
    controller.variableStreamAccessor.clear();
    if (nodes.empty())
        return;

    // Whoever wires them in this order comes last to numbered wires, when it is known what feeds them.
    std::vector<GraphNode*> sorted(nodes.begin(), nodes.end());
    // Nodes with an output whose bound target isn't that output itself go to the end. If only B of
    // A, B, C has one, the order becomes A, C, B. Nodes without outputs stay in front.
    std::ranges::stable_partition(sorted, [](GraphNode* node) {
        for (GraphNodeOutputConnectorBase& output : node->GetOutputs())
            if (node->GetBoundTarget(output) != &output)
                return false;
        return true;
    });
    for (GraphNode* node : sorted) {
        nodeData.push_back({.id = node->GetID(), .t = std::string(node->GetType().name)});
        InputKey key(node->GetID());
        for (GraphNodeInputConnectorBase& input : node->GetInputs()) {
            // Such an input takes over what its binding gives and is then saved like an unbound
            // one. Any other bound input has no value of its own to store.
            if (input.ReadFlag(ConnectorFlags::ConvertBoundToDefault)) {
                input.SetDefaultValueFromBinding();
                input.WriteFlag(ConnectorFlags::ConvertBoundToDefault, false);
            } else if (input.IsBound()) {
                continue;
            }
            if (input.ReadFlag(ConnectorFlags::DoNotSaveDefaultValue))
                continue;
            // What an input for any value holds is stored by its own type.
            const reflect::Value value = input.GetDefaultValue();
            // An input that holds nothing is stored by the type it is declared for.
            const reflect::Type& type = GraphHelper::GetStoredType(value.GetType() ? *value.GetType() : input.GetGenericType());
            controller.defaultValueStream.AddValue(controller.defaultValueStreamAccessor, key.Of(input), type, value);
        }
        // Wires are taken from their outputs alone, so each is written once and not again from its
        // input.
        for (const GraphNodeOutputConnectorBase& output : node->GetOutputs())
            for (const auto& connection : output.GetConnections())
                nodeConnectionData.push_back({.iID = connection->targetInput.GetNode().GetID(),
                                              .iC = std::string(connection->targetInput.GetReferenceName()),
                                              .oID = node->GetID(),
                                              .oC = std::string(output.GetReferenceName())});
    }

    // A copy, so that CleanUp drops variables from what is stored and not from the graph. All
    // nodes are taken to belong to the graph of the first.
    GraphVariableManager variables = nodes[0]->GetGraph().GetVariableManager();
    variables.CleanUp(nodes);
    for (const auto& [name, variable] : variables.GetVariables()) {
        const reflect::Type& wireType = *variable.value.GetType();
        controller.variablesStream.AddValue(controller.variableStreamAccessor, name, GraphHelper::GetStoredType(wireType),
                                            GraphHelper::Box(wireType, variable.value.Data()));
    }
}

} // namespace Zub

#include "graph/runtime/GraphData.described.h"
