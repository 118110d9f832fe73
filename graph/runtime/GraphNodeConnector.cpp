/*
 * Joins inputs to outputs by wires and settles how an input gets its value. Bind and UnBind set
 * the source and call WhenBound, which picks a feeder and a value pointer; later reads go by these
 * two. If the feeder can't process, the pointer is read at once. Otherwise Pull runs the node that
 * owns the output, and where that fails, Make converts the boxed value of the source or takes the
 * default. Nested reads share the static Effort, which stops those that go too deep or last too
 * long.
 */
#include "graph/runtime/GraphNodeConnector.h"

#include "graph/runtime/GraphHelper.h"
#include "graph/runtime/GraphNode.h"

namespace Zub
{

namespace
{

struct NoNode final : detail::Source {
    using Source::Source;
};
// New is not Initialised, so CanProcess is false and readers take the value pointer without
// calling Update.
constinit NoNode defaultNode(detail::Source::New);
// CanProcess is true here, so readers call Update, which knows this object by its address and
// fails before it touches the state; that sends them to Make.
constinit NoNode askedNode(detail::Source::Initialised);

/// For inputs whose value is always there, such as an unwired one, and for those that must ask for it at each read.
detail::Source& isThere = defaultNode;
detail::Source& mustBeMade = askedNode;

} // namespace

bool AreEqual(const Text& a, const Text& b)
{
    if (!a || !b || &*a == &*b || a->size() != b->size())
        return a ? b && &*a == &*b : !b;
    // Whole division, so 255 letters count as 0 and 1000 as 3.
    detail::Effort::spent += static_cast<int>(a->size() / detail::Effort::lettersPerRun);
    return *a == *b;
}

// ---- Connectors

GraphNodeConnector::GraphNodeConnector(const ConnectorText& text, ConnectorFlags flag, bool isInput)
    : referenceName(text.reference), node(detail::NodeConstruction::GetCurrent().Enter(*this, text, isInput)),
      flags(static_cast<std::uint32_t>(flag))
{
}

std::string GraphNodeConnector::Describe() const
{
    const NodeType& type = node.GetType();
    const NodeType::Description description = type.Describe();
    const auto& texts = dynamic_cast<const GraphNodeInputConnectorBase*>(this) ? description.inputs : description.outputs;
    const auto text = std::ranges::find(texts, referenceName, &NodeType::DescribedConnector::reference);
    return fmt::format("\"{}\" ({}) of {} {}", text == texts.end() ? "" : text->display, referenceName, type.name, node.GetID());
}

void GraphNodeConnector::WriteFlag(ConnectorFlags flag, bool value)
{
    const auto bit = static_cast<std::uint32_t>(flag);
    flags = value ? flags | bit : flags & ~bit;
}

bool GraphNodeInputConnectorBase::Bind(GraphNodeOutputConnectorBase& output)
{
    // The node may name another output than the one given, or none. The type is checked against
    // that one, so GetSource can differ from the output where the wire begins.
    GraphNodeOutputConnectorBase* const target = output.GetNode().GetBoundTarget(output);
    // In a DataInput, Accepts already stores the conversion for the new source, so nothing may
    // refuse the binding after it.
    if (!target || !Accepts(target->GetGenericType()))
        return false;
    source = target;
    WhenBound();
    return true;
}

void GraphNodeInputConnectorBase::UnBind()
{
    source = nullptr;
    WhenBound();
}

bool GraphNodeInputConnectorBase::Accepts(const reflect::Type& type)
{
    return &type == &GetGenericType();
}

bool GraphNodeOutputConnectorBase::IsConnectedTo(const GraphNodeInputConnectorBase& input) const
{
    return std::ranges::any_of(connections, [&](const auto& connection) { return &connection->targetInput == &input; });
}

GraphNodeConnection& GraphNodeOutputConnectorBase::AddConnection(GraphNodeInputConnectorBase& targetInput, bool bind)
{
    if (bind)
        targetInput.Bind(*this);
    // The wire stands in two lists: the output owns it, and the input chains it through older,
    // newest first. Being allocated singly, it keeps its address when the vector grows.
    connections.push_back(std::make_unique<GraphNodeConnection>(*this, targetInput, targetInput.newestConnection));
    targetInput.newestConnection = connections.back().get();
    WhenRewired();
    return *connections.back();
}

void GraphNodeOutputConnectorBase::RemoveConnection(GraphNodeInputConnectorBase& targetInput)
{
    const auto found = std::ranges::find(connections, &targetInput, [](const auto& connection) { return &connection->targetInput; });
    if (found == connections.end())
        return;
    // Following the address of each link lets the newest wire be unlinked like any other. This has
    // to come before the erase, which destroys the wire that holds the next link.
    GraphNodeConnection** link = &targetInput.newestConnection;
    while (*link != found->get())
        link = &(*link)->older;
    *link = (*found)->older;
    connections.erase(found);
    targetInput.UnBind();
    WhenRewired();
}

reflect::Value GraphNodeOutputConnectorBase::GetValue()
{
    if (!ReadFlag(ConnectorFlags::DoNotProcess) && GetNode().CanProcess() && !GetNode().Update())
        throw std::runtime_error("A graph node failed to work out its outputs.");
    return GetStorage() ? GraphHelper::Box(GetGenericType(), GetStorage()) : reflect::Value();
}

// ---- Reading

namespace detail
{

bool Source::Update()
{
    if (this == &mustBeMade || !Effort::IsAllowed())
        return false;
    const Effort effort;
    // 1 | 2 makes 3, which CanProcess doesn't take for Initialised. So a node that reads itself
    // through a loop of wires finds the value held so far instead of running again.
    state = Initialised | Processing;
    try {
        Process();
    } catch (...) {
        return false; // It stays marked, so that nobody tries again until it is initialised.
    }
    // By default this is 1 | 4, so further readers take the stored outputs until the state is
    // Initialised again.
    state = stateAfterProcess;
    return true;
}

DataInput::DataInput(const ConnectorText& text, ConnectorFlags flag, const void* storage)
    : GraphNodeInputConnectorBase(text, flag), feeder(&isThere), value(storage)
{
}

bool DataInput::Accepts(const reflect::Type& type)
{
    const GraphHelper::TypeCompatibility found = GraphHelper::IsCompatibleWith(GetGenericType(), type);
    if (found == GraphHelper::TypeCompatibility::Invalid)
        return false;
    compatibility = found;
    return true;
}

void DataInput::WhenBound()
{
    GraphNodeOutputConnectorBase* const source = GetSource();
    if (!source) {
        // A default that a handler gets has no address to read from, so even an unwired input must
        // go through Make.
        feeder = handlers && handlers->get ? &mustBeMade : &isThere;
        value = GetStorage();
    } else if (!source->GetStorage() || &source->GetGenericType() != &GetGenericType()) {
        feeder = &mustBeMade;
        source->WhenRead();
    } else {
        feeder = source->ReadFlag(ConnectorFlags::DoNotProcess) ? &isThere : static_cast<Source*>(&source->GetNode());
        value = source->GetStorage();
    }
}

void DataInput::Make(void* result) const
{
    // With the node itself as feeder, Pull has just failed, so its output isn't asked again and
    // the default is read.
    if (GetSource() && feeder == &mustBeMade && Effort::IsAllowed()) {
        const Effort effort;
        try {
            const reflect::Value brought = GetSource()->GetValue();
            if (brought.GetType() == reflect::TypeOf<std::string>()) // Boxes don't share texts.
                Effort::spent += static_cast<int>(brought.As<std::string>().size() / Effort::lettersPerRun);
            if (GraphHelper::Convert(compatibility, brought, GetGenericType(), result))
                return;
        } catch (...) { // The default serves.
        }
    }
    ReadDefault(result);
}

void DataInput::ReadDefault(void* result) const
{
    if (handlers && handlers->get)
        handlers->get(GetNode(), result);
    else
        GetGenericType().lifetime.assign(result, const_cast<DataInput*>(this)->GetStorage());
}

reflect::Value DataInput::GetDefaultValue() const
{
    reflect::Value current = reflect::Value::DefaultOf(GetGenericType());
    ReadDefault(current.Data());
    return GraphHelper::Box(GetGenericType(), current.Data());
}

void DataInput::SetDefaultValue(const reflect::Value& newValue)
{
    const reflect::Type& type = GetGenericType();
    // The value is converted apart from the storage, so a refused one leaves the default as it
    // was. An empty value has no type and doesn't throw.
    reflect::Value typed = reflect::Value::DefaultOf(type);
    if (!GraphHelper::Set(type, typed.Data(), newValue) && newValue.GetType())
        throw std::invalid_argument(GraphNodeConnector::Describe() + " takes another type of value.");
    WriteDefault(typed.Data());
}

void DataInput::SetDefaultValueFromBinding()
{
    const reflect::Type& type = GetGenericType();
    if (!feeder->CanProcess() || Pull()) {
        type.lifetime.assign(GetStorage(), value);
    } else {
        reflect::Value current = reflect::Value::DefaultOf(type);
        Make(current.Data());
        type.lifetime.assign(GetStorage(), current.Data());
    }
}

void DataInput::WriteDefault(const void* newValue)
{
    const reflect::Type& type = GetGenericType();
    // The copy is needed only if somebody is told, and has to be made before the new value
    // overwrites the storage.
    const reflect::Value old = handlers && handlers->changed ? reflect::Value::CopyOf(type, GetStorage()) : reflect::Value();
    const DefaultHandlers* const told = handlers;
    if (told && told->set)
        told->set(GetNode(), newValue);
    else
        type.lifetime.assign(GetStorage(), newValue);
    if (told && told->changed)
        told->changed(GetNode(), old.Data(), newValue);
}

void DataInput::SetHandlers(const DefaultHandlers* newHandlers)
{
    handlers = newHandlers;
    if (!IsBound())
        WhenBound();
}

} // namespace detail

// ---- Connectors of types that only stored data tell

DynamicInput::DynamicInput(const ConnectorText& text, const reflect::Type& type)
    : DataInput(text, ConnectorFlags::None, nullptr), type(type), storage(reflect::Value::DefaultOf(type))
{
    SetDefaultValue({});
    // The base was given null, as the storage wasn't built then. This runs WhenBound, which
    // fetches its address.
    UnBind(); // Now there is a default to read.
}

reflect::Value DynamicInput::Get() const
{
    if (!feeder->CanProcess() || Pull())
        return GraphHelper::Box(type, value);
    reflect::Value result = reflect::Value::DefaultOf(type);
    Make(result.Data());
    return GraphHelper::Box(type, result.Data());
}

DynamicOutput& DynamicOutput::operator=(const reflect::Value& box)
{
    // Written in place, since bound inputs keep the address of this storage.
    GraphHelper::Set(type, storage.Data(), box);
    return *this;
}

} // namespace Zub
