#include "graph/runtime/GraphNodeConnector.h"

#include <cstring>

#include "graph/runtime/GraphNode.h"

namespace Zub
{

namespace
{

using reflect::Kind;

struct NoNode final : detail::Source {
    using Source::Source;
};
constinit NoNode defaultNode(detail::Source::New);
constinit NoNode askedNode(detail::Source::Initialised);

/// For inputs whose value is always there, such as an unwired one, and for those that must ask for it at each read.
detail::Source& isThere = defaultNode;
detail::Source& mustBeMade = askedNode;

bool IsAbsent(const reflect::Type& type, const void* value)
{
    return (type.kind == Kind::Optional && type.elements->size(value) == 0) ||
           (type.kind == Kind::Reference && !type.elements->getPointee(value).object) ||
           (type.kind == Kind::Object && !type.elements->getObject(value));
}

bool IsSingle(const reflect::Type& type)
{
    return type.kind == Kind::Bool || type.kind == Kind::Integer || type.kind == Kind::Float || type.kind == Kind::Double ||
           &type == reflect::TypeOf<Text>();
}

/// Two enumerations count as the same type if their numbers are of the same, and so does that type of number.
bool HaveSameNumbers(const reflect::Type& a, const reflect::Type& b)
{
    const auto isWhole = [](const reflect::Type& type) { return type.kind == Kind::Integer || type.kind == Kind::Enum; };
    return isWhole(a) && isWhole(b) && a.size == b.size && a.isSigned == b.isSigned;
}

/// Puts what is in the box into a value of that type, if it can be one as it is.
bool Unbox(const reflect::Value& box, const reflect::Type& wanted, void* result)
{
    const reflect::Type* const type = box.GetType();
    if (&wanted == reflect::TypeOf<reflect::Value>()) {
        *static_cast<reflect::Value*>(result) = box;
    } else if (&wanted == reflect::TypeOf<Text>() && type == reflect::TypeOf<std::string>()) {
        *static_cast<Text*>(result) = box.As<std::string>();
    } else if (type == &wanted || (type && HaveSameNumbers(*type, wanted))) {
        wanted.lifetime.assign(result, box.Data());
    } else if (type && wanted.kind == Kind::Reference && type == wanted.elements->value) {
        const auto keeper = std::make_shared<reflect::Value>(box);
        wanted.elements->setPointee(result, std::shared_ptr<void>(keeper, keeper->Data()));
    } else if (wanted.kind == Kind::Reference || wanted.kind == Kind::Object) {
        const reflect::Value reference = reflect::Convert(box, wanted);
        if (!reference.GetType())
            return false;
        wanted.lifetime.assign(result, reference.Data());
    } else {
        return false;
    }
    return true;
}

/// The same, or what it can be made into.
bool Convert(const reflect::Value& box, const reflect::Type& wanted, void* result)
{
    if (Unbox(box, wanted, result))
        return true;
    const bool wantsText = &wanted == reflect::TypeOf<Text>();
    const reflect::Value converted = reflect::Convert(box, wantsText ? *reflect::TypeOf<std::string>() : wanted);
    return converted.GetType() && Unbox(converted, wanted, result);
}

} // namespace

// ---- Connectors

GraphNodeConnector::GraphNodeConnector(const ConnectorText& text, ConnectorFlags flag, bool isInput)
    : referenceName(text.reference), node(detail::NodeConstruction::GetCurrent().Enter(*this, text, isInput)),
      flags(static_cast<std::uint32_t>(flag))
{
}

std::string GraphNodeConnector::Describe() const
{
    const NodeType& type = node.GetType();
    std::string_view display;
    for (const auto& texts : {type.Describe().inputs, type.Describe().outputs})
        for (const NodeType::DescribedConnector& text : texts)
            if (text.reference == referenceName && display.empty())
                display = text.display;
    return fmt::format("\"{}\" ({}) of {} {}", display, referenceName, type.name, node.GetID());
}

void GraphNodeConnector::WriteFlag(ConnectorFlags flag, bool value)
{
    const auto bit = static_cast<std::uint32_t>(flag);
    flags = value ? flags | bit : flags & ~bit;
}

bool GraphNodeInputConnectorBase::Bind(GraphNodeOutputConnectorBase& output)
{
    GraphNodeOutputConnectorBase* const target = output.GetNode().GetBoundTarget(output);
    if (!target || !Accepts(*target))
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

bool GraphNodeInputConnectorBase::Accepts(const GraphNodeOutputConnectorBase& output) const
{
    return &output.GetGenericType() == &GetGenericType();
}

GraphNodeConnection& GraphNodeOutputConnectorBase::AddConnection(GraphNodeInputConnectorBase& targetInput, bool bind)
{
    if (bind)
        targetInput.Bind(*this);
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
    return GetStorage() ? detail::Box(GetGenericType(), GetStorage()) : reflect::Value();
}

// ---- Reading

namespace detail
{

reflect::Value Box(const reflect::Type& type, const void* value)
{
    if (&type == reflect::TypeOf<reflect::Value>())
        return *static_cast<const reflect::Value*>(value);
    if (IsAbsent(type, value))
        return {};
    if (&type == reflect::TypeOf<Text>())
        return **static_cast<const Text*>(value);
    return reflect::Value::CopyOf(type, value);
}

bool Source::Update()
{
    if (this == &mustBeMade || !Effort::IsAllowed())
        return false;
    const Effort effort;
    state = Initialised | Processing;
    try {
        Process();
    } catch (...) {
        return false; // It stays marked, so that nobody tries again until it is initialised.
    }
    state = stateAfterProcess;
    return true;
}

DataInput::DataInput(const ConnectorText& text, ConnectorFlags flag, const void* storage)
    : GraphNodeInputConnectorBase(text, flag), feeder(&isThere), value(storage)
{
}

bool DataInput::Accepts(const GraphNodeOutputConnectorBase& output) const
{
    const reflect::Type& type = output.GetGenericType();
    return &type == &GetGenericType() || &GetGenericType() == reflect::TypeOf<reflect::Value>() ||
           (IsSingle(type) && IsSingle(GetGenericType()));
}

void DataInput::WhenBound()
{
    GraphNodeOutputConnectorBase* const source = GetSource();
    if (!source) {
        feeder = handlers && handlers->get ? &mustBeMade : &isThere;
        value = GetStorage();
    } else if (!source->GetStorage() || &source->GetGenericType() != &GetGenericType()) {
        feeder = &mustBeMade;
    } else {
        feeder = source->ReadFlag(ConnectorFlags::DoNotProcess) ? &isThere : static_cast<Source*>(&source->GetNode());
        value = source->GetStorage();
    }
}

void DataInput::Make(void* result) const
{
    if (GetSource() && feeder == &mustBeMade && Effort::IsAllowed()) {
        const Effort effort;
        try {
            if (Convert(GetSource()->GetValue(), GetGenericType(), result))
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
    return Box(GetGenericType(), current.Data());
}

void DataInput::SetDefaultValue(const reflect::Value& newValue)
{
    const reflect::Type& type = GetGenericType();
    reflect::Value typed = reflect::Value::DefaultOf(type);
    if (!newValue.GetType() && type.lifetime.isTrivial)
        std::memset(typed.Data(), 0, type.size);
    else if (!Unbox(newValue, type, typed.Data()))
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

} // namespace Zub
