// Carried.h: how the parameters and results of functions travel on the wires of a graph.
#pragma once

#include "graph/runtime/GraphNodeConnector.h"

namespace Zub::detail
{

[[noreturn]] void ThrowAbsent();

/// Type is that of the connector. Pass makes a parameter of it, Take makes it of a result.
template<class T>
struct Carried {
    using Type = T;
    static const T& Pass(const T& value) { return value; }
    static T Take(T&& value) { return std::move(value); }
};
template<class T>
struct Carried<const T&> : Carried<T> {
    static T Take(const T& value) { return value; }
};
template<>
struct Carried<std::string> {
    using Type = Text;
    static const std::string& Pass(const Text& text) { return text ? *text : (ThrowAbsent(), *text); }
    static Text Take(std::string&& text) { return std::move(text); }
};
template<>
struct Carried<const std::string&> : Carried<std::string> {
    static Text Take(const std::string& text) { return text; }
};
template<class T>
struct Carried<std::vector<T>> {
    using Type = Array<T>;
    static const std::vector<T>& Pass(const Array<T>& array) { return array ? *array : (ThrowAbsent(), *array); }
    static Array<T> Take(std::vector<T>&& elements) { return MakeArray(std::move(elements)); }
};
template<class T>
    requires std::is_base_of_v<Object, T>
struct Carried<T*> {
    using Type = Ref<std::remove_const_t<T>>;
    static T* Pass(const Type& object) { return object; }
    static Type Take(T* object) { return const_cast<std::remove_const_t<T>*>(object); }
};
template<class T>
    requires std::is_base_of_v<Object, T>
struct Carried<T&> {
    using Type = Ref<std::remove_const_t<T>>;
    static T& Pass(const Type& object) { return *object; }
    static Type Take(T& object) { return Carried<T*>::Take(&object); }
};

} // namespace Zub::detail
