// GraphNode.h: the nodes that graphs consist of, and how a type of node is declared. Any .cpp file of any folder can do that:
//
//     class Branch final : public FlowNode
//     {
//         Next Execute(float) override { return condition ? whenTrue : whenFalse; }
//
//         Input<bool> condition{"CON", "Condition", "Condition"};
//         FlowOutput whenTrue{"EXT", "True ▶", "Execution Path if Condition is True"};
//         FlowOutput whenFalse{"EXF", "False ▶", "Execution Path if Condition is False"};
//     };
//
//     const NodeType nodes[] = {
//         Node<Branch>("GraphNodeFlowBranch", "Flow/Branch"),
//     };
//
// What only calculates needs no class: see Calculation.h. Events: see GraphEvents.h.
#pragma once

#include "graph/runtime/GraphNodeConnector.h"

namespace Zub
{

class Graph;
struct NodeType;

/// Works out its outputs when somebody reads one of them: once, until it is initialised again.
class GraphNode : public detail::Source
{
public:
    GraphNode(const GraphNode&) = delete;
    GraphNode& operator=(const GraphNode&) = delete;
    virtual ~GraphNode() = default;

    /// Once, when the defaults of its inputs are set and before it is wired.
    virtual void Create() {}
    /// When all stored wires are there, each time before the graph begins: adds those that only the node knows.
    virtual void AddWires() {}
    /// When all wires are there: may lead some further, and bind inputs that found nothing before.
    virtual void Connect() {}
    /// When its graph ends. Whatever Create subscribed to ends here.
    virtual void Destroy() {}
    /// When the graph begins, when a path that ran it, or read from it, begins again, and before each further pass of a loop around
    /// it. Overrides call this one first.
    virtual void Initialise()
    {
        state = Initialised;
        ForgetEvents();
    }
    /// Sets the outputs from the inputs. If it throws, those who read use their defaults.
    void Process() override {}
    /// What an input is bound to that is wired to the output. Null binds nothing.
    virtual GraphNodeOutputConnectorBase* GetBoundTarget(GraphNodeOutputConnectorBase& output) { return &output; }

    const NodeType& GetType() const { return type; }
    Graph& GetGraph() const { return graph; }
    /// Stored graphs give the id.
    std::int32_t GetID() const { return id; }
    void SetID(std::int32_t newID) { id = newID; }

    /// Connectors in their order. Those that are added while somebody goes through them come, too.
    template<class T>
    struct ConnectorRange {
        struct Iterator {
            GraphNodeConnector* connector;
            T& operator*() const { return static_cast<T&>(*connector); }
            Iterator& operator++()
            {
                connector = connector->next;
                return *this;
            }
            bool operator==(const Iterator&) const = default;
        };
        Iterator begin() const { return {first}; }
        Iterator end() const { return {nullptr}; }
        GraphNodeConnector* first;
    };
    ConnectorRange<GraphNodeInputConnectorBase> GetInputs() const { return {firstInput}; }
    ConnectorRange<GraphNodeOutputConnectorBase> GetOutputs() const { return {firstOutput}; }
    /// The first of that reference name, or null.
    GraphNodeInputConnectorBase* FindInputConnector(std::string_view referenceName) const;
    GraphNodeOutputConnectorBase* FindOutputConnector(std::string_view referenceName) const;
    /// Null also if the first of that name carries another type.
    template<class T>
    Input<T>* FindInputConnector(std::string_view referenceName) const
    {
        return dynamic_cast<Input<T>*>(FindInputConnector(referenceName));
    }
    template<class T>
    Output<T>* FindOutputConnector(std::string_view referenceName) const
    {
        return dynamic_cast<Output<T>*>(FindOutputConnector(referenceName));
    }

    /// Sets a property of the object by its name. The graph's controller puts back what it was before the graph begins anew; without a
    /// controller nothing happens.
    void ModifyProperty(Object* instance, std::string_view propertyName, const reflect::Value& value);

    /// For Bind: whoever keeps a callback to a node keeps the memory of its whole graph. So Destroy must take back each one.
    std::weak_ptr<GraphNode> weak_from_this();

protected:
    GraphNode();

    /// For constructors: each read of an output runs Process, not only the first one.
    void AlwaysProcess() { stateAfterProcess = Initialised; }
    /// The next read of an output runs Process again.
    void ProcessAgain() { state = Initialised; }

    /// A connector that is no field, because only the stored graph tells how many there are, or of which type:
    ///     AddConnector<FlowOutput>("EX3")
    /// A node has at most 1,000; then this throws std::length_error.
    template<class Connector, class... Arguments>
    Connector& AddConnector(std::string referenceName, const Arguments&... arguments);
    /// Nobody finds it any more. Its memory stays as long as the node.
    void RemoveConnector(GraphNodeConnector& connector);

private:
    friend class detail::NodeConstruction;
    friend class EventOutput;
    friend class ExecutionNode;
    friend class FlowOutput;
    friend class Graph;

    struct AddedConnector {
        explicit AddedConnector(std::string name) : name(std::move(name)) {}
        virtual ~AddedConnector() = default;
        std::string name;
    };
    template<class Connector>
    struct AddedConnectorOf final : AddedConnector {
        template<class... Arguments>
        explicit AddedConnectorOf(std::string newName, const Arguments&... arguments)
            : AddedConnector(std::move(newName)), connector(name.c_str(), arguments...)
        {
        }
        Connector connector;
    };

    void ShowEvents();
    void ForgetEvents()
    {
        if (showsEvents)
            ForgetShownEvents();
    }
    void ForgetShownEvents();

    bool isExecutionNode = false; ///< an ExecutionNode, and no other, has it set
    bool hasEventSources = false; ///< listed by the graph
    bool showsEvents = false;     ///< an input shows the names of events that it sends
    std::int16_t connectorCount = 0;
    std::int32_t id = 0;
    std::uint32_t place = 0;  ///< grows along the graph's list
    std::uint32_t mark = 0;   ///< of a search
    std::uint32_t reader = 0; ///< the number of the path that came last to a node that reads from it
    std::uint32_t step = 0;   ///< of the graph, in which that was
    GraphNodeConnector* firstInput = nullptr;
    GraphNodeConnector* firstOutput = nullptr;
    const NodeType& type;
    Graph& graph;
    std::vector<std::unique_ptr<AddedConnector>> addedConnectors;
};

// ---- Execution: paths that run from node to node

/// Takes any number of wires.
class FlowInput final : public GraphNodeInputConnectorBase
{
public:
    explicit FlowInput(const char* reference, const char* display = "▶", const char* toolTip = "")
        : GraphNodeInputConnectorBase({reference, display, toolTip}, ConnectorFlags::ExecutionFlow)
    {
    }

    const reflect::Type& GetGenericType() const override;
    /// Whether the path that runs the node has come in here.
    bool IsTaken() const;
};

/// Leads to the first node wired to it that can be executed.
class FlowOutput final : public GraphNodeOutputConnectorBase
{
public:
    explicit FlowOutput(const char* reference, const char* display = "▶", const char* toolTip = "")
        : GraphNodeOutputConnectorBase({reference, display, toolTip}, ConnectorFlags::ExecutionFlow | ConnectorFlags::DoNotProcess)
    {
    }

    const reflect::Type& GetGenericType() const override;
    /// Where a path goes on; null if it ends here.
    FlowInput* GetTarget() const { return target; }

private:
    void WhenRewired() override;

    FlowInput* target = nullptr;
};

/// Tells how the path goes on after a node has run.
struct Next {
    /// The node has finished, and the path goes on at once where that output leads.
    Next(const FlowOutput& output) : target(output.GetTarget()) {}
    constexpr explicit Next(bool waits) : waits(waits) {}

    /// The node runs again in the next step.
    static const Next Wait;
    /// The path ends here. If a loop has begun it, that goes on.
    static const Next End;

    FlowInput* target = nullptr;
    bool waits = false;
};
inline constexpr Next Next::Wait{true};
inline constexpr Next Next::End{false};

/// Runs when a path comes to it. One to which no FlowInput is wired begins a path.
class ExecutionNode : public GraphNode
{
public:
    /// In each step until it has finished. The step is that many seconds long.
    virtual Next Execute(float timeStep) = 0;

protected:
    ExecutionNode() { isExecutionNode = true; }

private:
    friend class FlowInput;
    friend class Graph;

    const FlowInput* entrance = nullptr; ///< where the last path came in
    std::uint32_t lastPath = 0;          ///< the number of the path that visited it last
    std::uint32_t visits = 0;            ///< how many paths have visited it since they began
    /// All nodes from which it reads, directly or through others, and that aren't executed themselves. Sources come first.
    std::span<GraphNode* const> dependencyNodes;
};

/// An execution node to which paths lead.
class FlowNode : public ExecutionNode
{
protected:
    explicit FlowNode(const char* toolTip = "") : enter("EX", "▶", toolTip) {}

    FlowInput enter;
};

/// Begins a path when something happens. Whoever hears of it sets eventReceived; what happens while the path is elsewhere is lost.
class EventNode : public ExecutionNode
{
public:
    void Initialise() override;
    Next Execute(float timeStep) override;

protected:
    FlowOutput then{"EX"};
    bool eventReceived = false;
};

/// A loop: it puts itself on the stack of its path and goes on when what it has begun ends, see Graph::PushExecutionNodeToStack.
class IGraphNodeBreakable
{
public:
    /// It is to end when it runs again.
    virtual void Break() = 0;

protected:
    ~IGraphNodeBreakable() = default;
};

// ---- Types of nodes

/// A part of an object that nodes read or change, see Wrapper.h.
struct ObjectPart {
    ConnectorText text;
    const reflect::Type* type; ///< of its connector
    reflect::Value (*get)(void* object);
    void (*set)(void* object, const reflect::Value& value);
};

/// What one class of nodes needs to be of many types.
struct NodeTypeDetails {
    void (*function)() = nullptr;
    std::vector<ConnectorText> inputs = {};
    std::vector<ConnectorText> outputs = {};
    std::vector<ObjectPart> parts = {};
};

/// Known by its name from the moment it is made, which must be before main() begins.
struct NodeType : reflect::Type {
    NodeType(std::string_view name, std::string_view path, std::size_t size, GraphNode* (*make)(), NodeTypeDetails details = {});
    NodeType(const NodeType&) = delete;
    NodeType& operator=(const NodeType&) = delete;

    /// The type as one of nodes, or null if it isn't.
    static const NodeType* From(const reflect::Type* type);

    struct DescribedConnector {
        std::string reference;
        std::string display;
        std::string toolTip;
    };
    struct Description {
        std::vector<DescribedConnector> inputs;
        std::vector<DescribedConnector> outputs;
    };
    /// What authors read of its connectors. It makes a node to find out.
    Description Describe() const;

    std::string_view path; ///< where authors find it: "Flow/Branch"
    GraphNode* (*make)();  ///< for Graph alone
    NodeTypeDetails details;
    reflect::Registration registration;
};

template<class T>
NodeType Node(const char* name, const char* path)
{
    return {name, path, sizeof(T), []() -> GraphNode* { return new T; }};
}

namespace detail
{

/// What the constructors of a node and of its connectors must know. It holds while it lives.
class NodeConstruction
{
public:
    explicit NodeConstruction(const NodeType& type, Graph& graph, GraphNode* node = nullptr)
        : type(type), graph(graph), node(node), outer(std::exchange(current, this))
    {
    }
    NodeConstruction(const NodeConstruction&) = delete;
    NodeConstruction& operator=(const NodeConstruction&) = delete;
    ~NodeConstruction() { current = outer; }

    /// Throws std::logic_error if there is none.
    static NodeConstruction& GetCurrent();
    /// Puts the connector into the node and returns that.
    GraphNode& Enter(GraphNodeConnector& connector, const ConnectorText& text, bool isInput);

    const NodeType& type;
    Graph& graph;
    GraphNode* node;
    NodeType::Description* description = nullptr; ///< to be written, if there is one

private:
    NodeConstruction* outer;
    static inline NodeConstruction* current = nullptr;
};

} // namespace detail

template<class Connector, class... Arguments>
Connector& GraphNode::AddConnector(std::string referenceName, const Arguments&... arguments)
{
    const detail::NodeConstruction construction(type, graph, this);
    auto added = std::make_unique<AddedConnectorOf<Connector>>(std::move(referenceName), arguments...);
    addedConnectors.push_back(std::move(added));
    return static_cast<AddedConnectorOf<Connector>&>(*addedConnectors.back()).connector;
}

} // namespace Zub
