// GraphNodeConnector.h: where the wires of a graph begin and end, and how a node reads through them.
#pragma once

#include "engine/Math.h"
#include "engine/Object.h"
#include "graph/runtime/GraphHelper.h"

namespace Zub
{

class GraphNode;
class GraphNodeInputConnectorBase;
class GraphNodeOutputConnectorBase;
namespace detail
{
class NodeConstruction;
}

// ---- What travels on wires: numbers, vectors, enumerations, a Ref to an object of the world, a std::shared_ptr to a record, a
// reflect::Value for whatever it may be, and these:

/// A text may be absent, which differs from empty. It is shared and never changes, so that wires don't copy it.
class Text
{
public:
    Text() = default;
    Text(std::string text) : shared(std::make_shared<const std::string>(std::move(text))) {}
    Text(const char* text) : Text(std::string(text)) {}
    explicit Text(std::shared_ptr<const std::string> text) : shared(std::move(text)) {}

    explicit operator bool() const { return shared != nullptr; }
    const std::string& operator*() const { return *shared; }
    const std::string* operator->() const { return shared.get(); }
    std::string value_or(std::string_view other) const { return shared ? *shared : std::string(other); }

private:
    std::shared_ptr<const std::string> shared;
};
/// Counts as work where the texts are long.
bool AreEqual(const Text& a, const Text& b);

/// An array is shared and never changes, so that wires don't copy it. It may be absent, which differs from empty.
template<class T>
using Array = std::shared_ptr<const std::vector<T>>;

template<class T>
Array<T> MakeArray(std::vector<T> elements)
{
    return std::make_shared<const std::vector<T>>(std::move(elements));
}

/// What an unwired input of that type reads, and what an output holds at first, if nothing else is said.
template<class T>
struct InitialValue {
    static T ForInput() { return T(); }
    static T ForOutput() { return T(); }
};
template<>
struct InitialValue<Quaternion> {
    static Quaternion ForInput() { return {0, 0, 0, 0}; }
    static Quaternion ForOutput() { return {0, 0, 0, 0}; }
};
template<>
struct InitialValue<Text> {
    static Text ForInput() { return {}; }
    static Text ForOutput()
    {
        static const Text empty("");
        return empty;
    }
};
template<class T>
struct InitialValue<Array<T>> {
    static Array<T> ForInput()
    {
        static const Array<T> empty = MakeArray<T>({});
        return empty;
    }
    static Array<T> ForOutput() { return ForInput(); }
};

} // namespace Zub

template<>
struct reflect::ValueTraits<Zub::Text> {
    static constexpr Kind kind = Kind::Optional;
    static std::size_t Size(const void* text) { return *static_cast<const Zub::Text*>(text) ? 1 : 0; }
    static void Reset(void* text) { *static_cast<Zub::Text*>(text) = {}; }
    /// To be written at once, as nobody shares it yet.
    static void* Add(void* text, const void*)
    {
        const auto added = std::make_shared<std::string>();
        *static_cast<Zub::Text*>(text) = Zub::Text(added);
        return added.get();
    }
    static void Visit(void* text, void* context, void (*visitor)(void*, const void*, void*))
    {
        if (const auto& shared = *static_cast<const Zub::Text*>(text))
            visitor(context, nullptr, const_cast<std::string*>(&*shared));
    }
    static constexpr Elements elements{.value = TypeOf<std::string>(), .size = Size, .clear = Reset, .add = Add, .visit = Visit};
};

namespace Zub
{

// ---- Connectors

/// Stored graphs know a connector by its reference name. The other texts are for authors: NodeType::Describe tells them, a running
/// connector doesn't hold them.
struct ConnectorText {
    constexpr ConnectorText(const char* reference, const char* display = "", const char* toolTip = "")
        : reference(reference), display(display), toolTip(toolTip)
    {
    }
    const char* reference;
    const char* display;
    const char* toolTip;
};

enum class ConnectorFlags : std::uint32_t {
    None = 0,
    DoNotSaveDefaultValue = 1, ///< it isn't written with the graph
    ConvertBoundToDefault = 2, ///< written, its default is what the wire brings just then
    AcceptAnyEvent = 4,        ///< whatever its name; other inputs take the event that is called like them
    DoNotProcess = 8,          ///< reading the output doesn't run its node
    ExecutionFlow = 16,        ///< paths run along its wires; that and the next one are set by the classes of such connectors
    EventFlow = 32             ///< events travel along its wires
};

constexpr ConnectorFlags operator|(ConnectorFlags a, ConnectorFlags b)
{
    return static_cast<ConnectorFlags>(static_cast<std::uint32_t>(a) | static_cast<std::uint32_t>(b));
}

/// A connector is a field of its node. It enters the node whose constructor runs.
class GraphNodeConnector
{
public:
    GraphNodeConnector(const GraphNodeConnector&) = delete;
    GraphNodeConnector& operator=(const GraphNodeConnector&) = delete;
    virtual ~GraphNodeConnector() = default;

    std::string_view GetReferenceName() const { return referenceName; }
    GraphNode& GetNode() const { return node; }
    /// Of the values that it carries.
    virtual const reflect::Type& GetGenericType() const = 0;
    /// For messages: "Condition" (CON) of GraphNodeFlowBranch 12
    std::string Describe() const;

    bool ReadFlag(ConnectorFlags flag) const { return (flags & static_cast<std::uint32_t>(flag)) != 0; }
    void WriteFlag(ConnectorFlags flag, bool value);
    bool IsExecutionFlow() const { return ReadFlag(ConnectorFlags::ExecutionFlow); }
    bool IsEventFlow() const { return ReadFlag(ConnectorFlags::EventFlow); }

protected:
    GraphNodeConnector(const ConnectorText& text, ConnectorFlags flag, bool isInput);

private:
    friend class GraphNode;
    friend class detail::NodeConstruction;

    const char* referenceName;
    GraphNode& node;
    GraphNodeConnector* next = nullptr; ///< among the inputs, or outputs, of the node
    std::uint32_t flags;
};

/// A wire. It belongs to the output where it begins.
struct GraphNodeConnection {
    GraphNodeOutputConnectorBase& source;
    GraphNodeInputConnectorBase& targetInput;
    GraphNodeConnection* older; ///< another one that ends there
};

class GraphNodeInputConnectorBase : public GraphNodeConnector
{
public:
    /// In a box, see GraphHelper::Box.
    virtual reflect::Value GetDefaultValue() const { return {}; }
    /// Nothing stands for 0, or for what is absent. Throws std::invalid_argument if the value has another type.
    virtual void SetDefaultValue(const reflect::Value& /*newValue*/) {}
    /// What the input reads now becomes its default; nobody is told.
    virtual void SetDefaultValueFromBinding() {}

    /// Reads from that output from now on. Refuses, and stays as it is, if no value of that type can become one of this input.
    bool Bind(GraphNodeOutputConnectorBase& output);
    void UnBind();
    bool IsBound() const { return source; }
    /// Where it reads; null if it isn't bound.
    GraphNodeOutputConnectorBase* GetSource() const { return source; }
    /// The newest of all wires that end here, bound or not, or null. It leads to the others.
    const GraphNodeConnection* GetNewestConnection() const { return newestConnection; }

protected:
    GraphNodeInputConnectorBase(const ConnectorText& text, ConnectorFlags flag) : GraphNodeConnector(text, flag, true) {}

private:
    friend class GraphNodeOutputConnectorBase;

    /// Whether it can be bound to an output of that type, which it is next if so.
    virtual bool Accepts(const reflect::Type& type);
    virtual void WhenBound() {}

    GraphNodeOutputConnectorBase* source = nullptr;
    GraphNodeConnection* newestConnection = nullptr;
};

namespace detail
{

/// Graphs come from outside, and none may hang the game. So what they do is counted: about 1 for each node that runs.
struct Effort {
    static constexpr int maximumInStep = 100'000; ///< then the graph goes on in the next frame
    static constexpr int maximum = 2 * maximumInStep;
    static constexpr int maximumDepth = 1000; ///< of nodes that work out values for each other
    static constexpr int lettersPerRun = 256; ///< of a text are copied, or compared, in the time in which a node runs

    static inline int spent = 0; ///< in the running step, or in the outermost read
    static inline int depth = 0;
    static inline int runningSteps = 0;

    /// Counts a node that runs for another while it lives.
    Effort() { ++spent, ++depth; }
    ~Effort()
    {
        if (--depth + runningSteps == 0)
            spent = 0;
    }
    static bool IsAllowed() { return depth < maximumDepth && spent < maximum; }
};

/// What an input reads from: the part of a node that tells whether its outputs are up to date.
struct Source {
    enum State : std::uint8_t { New = 0, Initialised = 1, Processing = 2, Processed = 4 };

    constexpr explicit Source(std::uint8_t state) : state(state) {}

    /// Works out the outputs.
    virtual void Process() {}
    /// Runs Process for a reader. Fails if that does, or if too much is read.
    bool Update();
    bool CanProcess() const { return state == Initialised; }

    std::uint8_t state; ///< of State
    std::uint8_t stateAfterProcess = Initialised | Processed;

protected:
    ~Source() = default;
};

template<class T, class Class>
Class ClassOf(T Class::*);

/// What a node does itself with the default of an input. Values are known by their address.
struct DefaultHandlers {
    void (*changed)(GraphNode& node, const void* old, const void* now) = nullptr;
    void (*set)(GraphNode& node, const void* newValue) = nullptr;
    void (*get)(GraphNode& node, void* result) = nullptr;
};

/// What inputs of all types have in common.
class DataInput : public GraphNodeInputConnectorBase
{
public:
    reflect::Value GetDefaultValue() const final;
    void SetDefaultValue(const reflect::Value& newValue) final;
    void SetDefaultValueFromBinding() final;

protected:
    DataInput(const ConnectorText& text, ConnectorFlags flag, const void* storage);

    /// As its handlers want it.
    void WriteDefault(const void* newValue);
    void SetHandlers(const DefaultHandlers* newHandlers);
    /// Brings up to date what value points to. Fails if Make must be asked.
    bool Pull() const { return feeder->Update(); }
    /// Puts the value into the result, which holds one of its type.
    void Make(void* result) const;

    Source* feeder;
    const void* value; ///< in the connector from which it reads

private:
    bool Accepts(const reflect::Type& type) override;
    void WhenBound() override;
    virtual void* GetStorage() = 0;
    void ReadDefault(void* result) const;

    const DefaultHandlers* handlers = nullptr;
    GraphHelper::TypeCompatibility compatibility{}; ///< of what its wire brings
};

} // namespace detail

/// An input reads as the value that its wire brings, or as its default if it has no wire or if that fails:
///     Input<float> time{"TM", "Time", "Time to Yield"};
///     Input<int> finger{"FIN", "Finger ID", "Finger ID", 1};
template<class T>
class Input final : public detail::DataInput
{
public:
    explicit Input(const char* reference, const char* display = "", const char* toolTip = "", T defaultValue = InitialValue<T>::ForInput(),
                   ConnectorFlags flag = ConnectorFlags::None)
        : DataInput({reference, display, toolTip}, flag, &storage), storage(std::move(defaultValue))
    {
    }
    explicit Input(const ConnectorText& text) : Input(text.reference, text.display, text.toolTip) {}

    const reflect::Type& GetGenericType() const override { return *reflect::TypeOf<T>(); }

    T Get() const { return !feeder->CanProcess() || Pull() ? *static_cast<const T*>(value) : GetMade(); }
    operator T() const { return Get(); }

    void SetDefault(const T& newValue) { WriteDefault(&newValue); }
    /// That method of the node is told the old and the new default whenever it is set, also to what it was. Stored graphs set it before
    /// the node's Create is called.
    template<auto method>
    void WhenDefaultIsSet()
    {
        SetHandlers(&listeningHandlers<method>);
    }
    /// The node keeps the default itself.
    template<auto set, auto get>
    void RedirectDefault()
    {
        SetHandlers(&redirectingHandlers<set, get>);
    }

private:
    template<auto method>
    using NodeOf = decltype(detail::ClassOf(method));

    template<auto method>
    static constexpr detail::DefaultHandlers listeningHandlers{.changed = [](GraphNode& node, const void* old, const void* now) {
        (static_cast<NodeOf<method>&>(node).*method)(*static_cast<const T*>(old), *static_cast<const T*>(now));
    }};
    template<auto set, auto get>
    static constexpr detail::DefaultHandlers redirectingHandlers{
        .set = [](GraphNode& node, const void* newValue) { (static_cast<NodeOf<set>&>(node).*set)(*static_cast<const T*>(newValue)); },
        .get = [](GraphNode& node, void* result) { *static_cast<T*>(result) = (static_cast<NodeOf<get>&>(node).*get)(); }};

    /// Apart from Get, which is so short that it needs no call.
    [[gnu::noinline]] T GetMade() const
    {
        T result{};
        Make(&result);
        return result;
    }
    void* GetStorage() override { return &storage; }

    T storage;
};

/// An input whose type only stored data tell, see GraphHelper::GetWireType. The node adds it by AddConnector.
class DynamicInput final : public detail::DataInput
{
public:
    DynamicInput(const ConnectorText& text, const reflect::Type& type);

    const reflect::Type& GetGenericType() const override { return type; }
    /// In a box.
    reflect::Value Get() const;

private:
    void* GetStorage() override { return storage.Data(); }

    const reflect::Type& type;
    reflect::Value storage;
};

class GraphNodeOutputConnectorBase : public GraphNodeConnector
{
public:
    /// In the order in which they were added.
    std::span<const std::unique_ptr<GraphNodeConnection>> GetConnections() const { return connections; }
    bool IsConnectedTo(const GraphNodeInputConnectorBase& input) const;
    /// A wire that doesn't bind is only followed, by events and by execution: the input goes on reading what it read.
    GraphNodeConnection& AddConnection(GraphNodeInputConnectorBase& targetInput, bool bind = true);
    /// Ends the first wire to that input, which then isn't bound any more. Nothing happens if there is none.
    void RemoveConnection(GraphNodeInputConnectorBase& targetInput);

    /// Up to date, in a box. Throws std::runtime_error if the node fails.
    virtual reflect::Value GetValue();

protected:
    GraphNodeOutputConnectorBase(const ConnectorText& text, ConnectorFlags flag) : GraphNodeConnector(text, flag, false) {}

private:
    friend class detail::DataInput;

    /// Where the value is; null if it must be asked for each time.
    virtual const void* GetStorage() const { return nullptr; }
    virtual void WhenRewired() {}
    /// An input is bound that asks for the value in a box.
    virtual void WhenRead() {}

    std::vector<std::unique_ptr<GraphNodeConnection>> connections;
};

/// Holds what its node has worked out: result = a + b.
template<class T>
class Output final : public GraphNodeOutputConnectorBase
{
public:
    explicit Output(const char* reference, const char* display = "", const char* toolTip = "",
                    T initialValue = InitialValue<T>::ForOutput(), ConnectorFlags flag = ConnectorFlags::None)
        : GraphNodeOutputConnectorBase({reference, display, toolTip}, flag), value(std::move(initialValue))
    {
    }
    explicit Output(const ConnectorText& text) : Output(text.reference, text.display, text.toolTip) {}

    const reflect::Type& GetGenericType() const override { return *reflect::TypeOf<T>(); }

    /// What was put there last.
    const T& Get() const { return value; }
    Output& operator=(T newValue)
    {
        value = std::move(newValue);
        return *this;
    }

private:
    const void* GetStorage() const override { return &value; }

    T value;
};

/// An output whose type only stored data tell.
class DynamicOutput final : public GraphNodeOutputConnectorBase
{
public:
    DynamicOutput(const ConnectorText& text, const reflect::Type& type)
        : GraphNodeOutputConnectorBase(text, ConnectorFlags::None), type(type), storage(reflect::Value::DefaultOf(type))
    {
    }

    const reflect::Type& GetGenericType() const override { return type; }
    /// What doesn't fit becomes 0, or absent.
    DynamicOutput& operator=(const reflect::Value& box);

private:
    const void* GetStorage() const override { return storage.Data(); }

    const reflect::Type& type;
    reflect::Value storage;
};

template<auto method>
auto Ask(GraphNode& node)
{
    return (static_cast<decltype(detail::ClassOf(method))&>(node).*method)();
}

/// Holds nothing, but asks a method of its node at each read, and doesn't run Process:
///     LiveOutput<bool> isEqual{"EQ", "LHS == RHS", "", Ask<&Comparison::IsEqual>};
template<class T>
class LiveOutput final : public GraphNodeOutputConnectorBase
{
public:
    LiveOutput(const char* reference, const char* display, const char* toolTip, T (*ask)(GraphNode&))
        : GraphNodeOutputConnectorBase({reference, display, toolTip}, ConnectorFlags::DoNotProcess), ask(ask)
    {
    }

    const reflect::Type& GetGenericType() const override { return *reflect::TypeOf<T>(); }
    reflect::Value GetValue() override
    {
        const T value = ask(GetNode());
        return GraphHelper::Box(GetGenericType(), &value);
    }

private:
    T (*ask)(GraphNode&);
};

} // namespace Zub
