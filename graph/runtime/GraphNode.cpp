/*
 * Keeps a node's connectors in two linked lists, inputs and outputs, and tells paths where to go
 * on. While a NodeConstruction lives, the constructor of GraphNode takes its type and graph from
 * there and enters itself; connectors constructed after that append themselves through Enter. A
 * FlowOutput remembers the input its wires lead to, and the Next that Execute returns is made from
 * that.
 */
#include "graph/runtime/GraphNode.h"

#include "graph/runtime/Graph.h"
#include "graph/runtime/GraphController.h"
#include "graph/runtime/GraphEvents.h"

namespace Zub
{

namespace
{

/// What the wires carry along which paths run.
struct ExecutionFlow {
};

/// All types of nodes derive from it. None tells what it consists of, so their kind is Other.
constexpr reflect::Type anyNode{
    .name = "Zub.GraphNode", .kind = reflect::Kind::Other, .size = sizeof(GraphNode), .alignment = alignof(GraphNode)};

// Must fit into the std::int16_t of connectorCount, so it can't grow past 32,767.
constexpr int maximumConnectors = 1000;

template<class T>
T* FindConnector(GraphNode::ConnectorRange<T> connectors, std::string_view referenceName)
{
    for (T& connector : connectors)
        if (connector.GetReferenceName() == referenceName)
            return &connector;
    return nullptr;
}

} // namespace

// ---- Nodes

GraphNode::GraphNode() : Source(New), type(detail::NodeConstruction::GetCurrent().type), graph(detail::NodeConstruction::GetCurrent().graph)
{
    // Happens before the fields of the derived class are constructed, as their connectors need
    // this pointer in Enter.
    detail::NodeConstruction::GetCurrent().node = this;
}

GraphNodeInputConnectorBase* GraphNode::FindInputConnector(std::string_view referenceName) const
{
    return FindConnector(GetInputs(), referenceName);
}

GraphNodeOutputConnectorBase* GraphNode::FindOutputConnector(std::string_view referenceName) const
{
    return FindConnector(GetOutputs(), referenceName);
}

void GraphNode::ModifyProperty(Object* instance, std::string_view propertyName, const reflect::Value& value)
{
    if (GraphController* controller = graph.GetController())
        controller->ModifyProperty(instance, propertyName, value);
}

std::weak_ptr<GraphNode> GraphNode::weak_from_this()
{
    // Shares the ownership of the graph while pointing at the node, which has no count of its own.
    // So a shared_ptr must own the graph.
    return std::shared_ptr<GraphNode>(graph.shared_from_this(), this);
}

void GraphNode::RemoveConnector(GraphNodeConnector& connector)
{
    for (GraphNodeConnector** link : {&firstInput, &firstOutput}) {
        while (*link && *link != &connector)
            link = &(*link)->next;
        // The removed connector keeps its own next, so a walk that stands on it can still go on.
        if (*link) {
            *link = connector.next;
            --connectorCount;
        }
    }
}

void GraphNode::ShowEvents()
{
    showsEvents = graph.showsEvents = true;
}

void GraphNode::ForgetShownEvents()
{
    for (GraphNodeOutputConnectorBase& output : GetOutputs())
        if (output.IsEventFlow())
            static_cast<EventOutput&>(output).names.clear();
}

// ---- Execution

const reflect::Type& FlowInput::GetGenericType() const
{
    return *reflect::TypeOf<ExecutionFlow>();
}

bool FlowInput::IsTaken() const
{
    // The cast holds only in an ExecutionNode, so no other node may ask.
    return static_cast<ExecutionNode&>(GetNode()).entrance == this;
}

const reflect::Type& FlowOutput::GetGenericType() const
{
    return *reflect::TypeOf<ExecutionFlow>();
}

// Starts anew from all wires, and the first that leads to an execution node wins. If the first
// wire ends at another kind of node and the next two at execution nodes, the second wire is the
// target.
void FlowOutput::WhenRewired()
{
    target = nullptr;
    for (const auto& connection : GetConnections())
        if (!target && connection->targetInput.IsExecutionFlow() && connection->targetInput.GetNode().isExecutionNode)
            target = static_cast<FlowInput*>(&connection->targetInput);
}

void EventNode::Initialise()
{
    ExecutionNode::Initialise();
    eventReceived = false;
}

Next EventNode::Execute(float /*timeStep*/)
{
    // The exchange uses the event up, so two that come between steps run the path once.
    return std::exchange(eventReceived, false) ? then : Next::Wait;
}

// ---- Types

NodeType::NodeType(std::string_view name, std::string_view path, std::size_t size, GraphNode* (*make)(), NodeTypeDetails details)
    : Type{.name = name,
           .kind = reflect::Kind::Other,
           .size = static_cast<std::uint32_t>(size),
           .alignment = alignof(GraphNode),
           .base = &anyNode},
      path(path), make(make), details(std::move(details)), registration(*this)
{
}

const NodeType* NodeType::From(const reflect::Type* type)
{
    return type && type->base == &anyNode ? static_cast<const NodeType*>(type) : nullptr;
}

NodeType::Description NodeType::Describe() const
{
    Description description;
    const auto graph = std::make_shared<Graph>();
    // Stands between graph and node, so that the node is destroyed first and the graph last.
    // AddConnector makes a construction of its own without a description, so connectors added that
    // way aren't listed.
    detail::NodeConstruction construction(*this, *graph);
    construction.description = &description;
    const std::unique_ptr<GraphNode> node(make());
    return description;
}

namespace detail
{

NodeConstruction& NodeConstruction::GetCurrent()
{
    if (!current)
        throw std::logic_error("Only a Graph makes nodes and connectors.");
    return *current;
}

GraphNode& NodeConstruction::Enter(GraphNodeConnector& connector, const ConnectorText& text, bool isInput)
{
    // Checked before anything changes, so a throw leaves the count and the lists as they were. The
    // 1,000th connector finds 999 and enters; the next one throws.
    if (node->connectorCount == maximumConnectors)
        throw std::length_error("A graph node has too many connectors.");
    ++node->connectorCount;
    GraphNodeConnector** last = isInput ? &node->firstInput : &node->firstOutput;
    while (*last)
        last = &(*last)->next;
    *last = &connector;
    if (description)
        (isInput ? description->inputs : description->outputs).emplace_back(text.reference, text.display, text.toolTip);
    return *node;
}

void ThrowAbsent()
{
    throw std::invalid_argument("A function of a graph node needs a value that is absent.");
}

} // namespace detail

} // namespace Zub
