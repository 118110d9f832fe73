// Variable.h: how the node of a graph's variable lets other nodes write it.
#pragma once

#include "graph/runtime/GraphNodeConnector.h"

namespace Zub
{

/// Nodes pass a pointer to it, which is an Input<Variable<T>*> at those who write. Inputs of other types read its value.
template<class T>
class Variable
{
public:
    Variable(GraphNode& node, void (*tell)(GraphNode&, const T&)) : node(node), tell(tell) {}

    const T& GetValue() const { return value; }
    /// The node is told, also if it has set it itself.
    void SetValue(T newValue)
    {
        value = std::move(newValue);
        tell(node, value);
    }

private:
    GraphNode& node;
    void (*tell)(GraphNode&, const T&);
    T value = InitialValue<T>::ForOutput();
};

template<auto method, class T>
void Tell(GraphNode& node, const T& value)
{
    (static_cast<decltype(detail::ClassOf(method))&>(node).*method)(value);
}

/// Holds a variable. Its node sets the value in Process, and is told when others do:
///     VariableOutput<float> value{"VAL", "Value", "Value", Tell<&FloatVariable::ValueSet>};
template<class T>
class VariableOutput final : public GraphNodeOutputConnectorBase
{
public:
    VariableOutput(const char* reference, const char* display, const char* toolTip, void (*tell)(GraphNode&, const T&))
        : GraphNodeOutputConnectorBase({reference, display, toolTip}, ConnectorFlags::None), variable(GetNode(), tell)
    {
    }

    const reflect::Type& GetGenericType() const override { return *reflect::TypeOf<Variable<T>*>(); }
    reflect::Value GetValue() override
    {
        GraphNodeOutputConnectorBase::GetValue(); // Brings it up to date.
        return GraphHelper::Box(*reflect::TypeOf<T>(), &variable.GetValue());
    }
    Variable<T>* operator->() { return &variable; }

private:
    const void* GetStorage() const override { return &reference; }

    Variable<T> variable;
    Variable<T>* reference = &variable;
};

} // namespace Zub

template<class T>
struct reflect::ValueTraits<Zub::Variable<T>*> {
    static constexpr Kind kind = Kind::Other;
    static constexpr Elements elements{.value = TypeOf<T>()};
};
