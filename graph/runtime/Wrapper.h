// Wrapper.h: types of nodes that read or change an object part by part. Each is a row with a list of parts:
//
//     const NodeType nodes[] = {
//         SplitObject<Transform>("GraphNodeSplitTransform", "Split/Transform",
//                                {Of<&Transform::GetParent>("PAR", "Parent", "Parent Transform"),
//                                 Of<[](const Transform& t) { return t.GetRotation().GetEuler(); }>("WE", "World Euler", "World Euler")}),
//         SetObject<Transform>("GraphNodeSetTransform", "Set/Transform",
//                              {To<&Transform::SetLocalPosition>("LP", "Local Position", "Local Position")}),
//     };
//
// An output calls its getter at each read, and only its own. The object may also be a value, such as Array<Touch>, for parts that
// functions without parameters tell.
#pragma once

#include <list>

#include "graph/runtime/Carried.h"
#include "graph/runtime/GraphNode.h"

namespace Zub
{

/// Whether the node writes its parts or only reads them.
KNOWN_AS("Zub.GraphNodeWrapper`1+Mode")
enum class WrapperMode { Set, Get };

namespace detail
{

/// Members and functions, called with the object whose part they are.
template<class Function>
struct PartFunction;
template<class Class, class R, class... P>
struct PartFunction<R (Class::*)(P...)> {
    using Result = R;
    using Parameter = std::tuple<P...>;
    template<auto function, class... Arguments>
    static R Call(void* object, Arguments&&... arguments)
    {
        return (static_cast<Class*>(object)->*function)(std::forward<Arguments>(arguments)...);
    }
};
template<class Class, class R, class... P>
struct PartFunction<R (Class::*)(P...) const> : PartFunction<R (Class::*)(P...)> {
};
template<class R, class Class, class... P>
struct PartFunction<R (*)(Class&, P...)> {
    using Result = R;
    using Parameter = std::tuple<P...>;
    template<auto function, class... Arguments>
    static R Call(void* object, Arguments&&... arguments)
    {
        return function(*static_cast<Class*>(object), std::forward<Arguments>(arguments)...);
    }
};
template<class R>
struct PartFunction<R (*)()> {
    using Result = R;
    template<auto function>
    static R Call(void* /*object*/)
    {
        return function();
    }
};

/// A pointer to a member as it is, a lambda as a pointer to a function.
template<class Function>
constexpr auto ToPointer(Function function)
{
    if constexpr (std::is_member_function_pointer_v<Function>)
        return function;
    else
        return +function;
}

} // namespace detail

/// An output that tells what the getter returns.
template<auto getter>
ObjectPart Of(const char* reference, const char* display = "", const char* toolTip = "")
{
    constexpr auto function = detail::ToPointer(getter);
    using Function = detail::PartFunction<std::remove_const_t<decltype(function)>>;
    using Held = detail::Carried<typename Function::Result>;
    return {{reference, display, toolTip},
            reflect::TypeOf<typename Held::Type>(),
            [](void* object) {
                const typename Held::Type value = Held::Take(Function::template Call<detail::ToPointer(getter)>(object));
                return GraphHelper::Box(*reflect::TypeOf<typename Held::Type>(), &value);
            },
            nullptr};
}

/// An input whose value the setter gets, if something is wired to it.
template<auto setter>
ObjectPart To(const char* reference, const char* display = "", const char* toolTip = "")
{
    constexpr auto function = detail::ToPointer(setter);
    using Function = detail::PartFunction<std::remove_const_t<decltype(function)>>;
    using Held = detail::Carried<std::tuple_element_t<0, typename Function::Parameter>>;
    return {{reference, display, toolTip}, reflect::TypeOf<typename Held::Type>(), nullptr, [](void* object, const reflect::Value& box) {
                typename Held::Type value{};
                GraphHelper::Set(*reflect::TypeOf<typename Held::Type>(), &value, box);
                Function::template Call<detail::ToPointer(setter)>(object, Held::Pass(value));
            }};
}

namespace detail
{

class PartOutput final : public GraphNodeOutputConnectorBase
{
public:
    PartOutput(const ObjectPart& part, void* (*findObject)(GraphNode&))
        : GraphNodeOutputConnectorBase(part.text, ConnectorFlags::DoNotProcess), part(part), findObject(findObject)
    {
    }

    const reflect::Type& GetGenericType() const override { return *part.type; }
    /// Nothing without an object.
    reflect::Value GetValue() override;

private:
    const ObjectPart& part;
    void* (*findObject)(GraphNode&);
};

/// The connectors of the parts.
class ObjectParts
{
public:
    ObjectParts(const NodeType& type, void* (*findObject)(GraphNode&));

    /// Changes the object as its wired inputs say.
    void Write(void* object) const;

private:
    std::list<PartOutput> outputs;
    std::list<std::pair<DynamicInput, const ObjectPart&>> inputs;
};

/// A value has no parts but those that functions without parameters tell.
template<class T>
struct Wrapped {
    using Type = T;
    static void* Find(GraphNode& node, const Input<T>& /*value*/) { return &node; }
};
template<class T>
    requires std::is_base_of_v<Object, T>
struct Wrapped<T> {
    using Type = Ref<T>;
    static void* Find(GraphNode& /*node*/, const Input<Ref<T>>& object) { return object.Get().Get(); }
};

template<class Base, class T>
class WrapperNode : public Base
{
    using Held = typename Wrapped<T>::Type;

public:
    void Process() override
    {
        passedOn = object.Get();
        Write();
    }

protected:
    explicit WrapperNode(WrapperMode defaultMode) : mode("MOD", "Mode", "Set/Get", defaultMode) {}

    void Write()
    {
        if (mode == WrapperMode::Set)
            parts.Write(FindObject(*this));
    }

    FlowInput enter{"EXI"};
    FlowOutput then{"EXO"};

private:
    static void* FindObject(GraphNode& node) { return Wrapped<T>::Find(node, static_cast<WrapperNode&>(node).object); }

    Input<WrapperMode> mode;
    Input<Held> object{"IN", GraphHelper::FriendlyName<Held>()};
    Output<Held> passedOn{"OUT", GraphHelper::FriendlyName<Held>()};
    ObjectParts parts{this->GetType(), FindObject};
};

template<class T>
class SplitNode final : public WrapperNode<GraphNode, T>
{
public:
    SplitNode() : WrapperNode<GraphNode, T>(WrapperMode::Get) {}
};

template<class T>
class SetNode final : public WrapperNode<ExecutionNode, T>
{
public:
    SetNode() : WrapperNode<ExecutionNode, T>(WrapperMode::Set) {}
    Next Execute(float /*timeStep*/) override
    {
        this->Write();
        return this->then;
    }
};

template<class Made>
NodeType MakeWrapper(const char* name, const char* path, std::vector<ObjectPart>&& parts)
{
    return {name, path, sizeof(Made), []() -> GraphNode* { return new Made; }, {.parts = std::move(parts)}};
}

} // namespace detail

template<class T>
NodeType SplitObject(const char* name, const char* path, std::vector<ObjectPart> parts)
{
    return detail::MakeWrapper<detail::SplitNode<T>>(name, path, std::move(parts));
}
template<class T>
NodeType SetObject(const char* name, const char* path, std::vector<ObjectPart> parts)
{
    return detail::MakeWrapper<detail::SetNode<T>>(name, path, std::move(parts));
}

} // namespace Zub
