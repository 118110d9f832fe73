// CopyObj.h: deep copies of plain objects.
#pragma once

#include <memory>

#include "engine/Reflect.h"

namespace detail
{

/// Makes it lead to a copy.
void SeparateReference(const reflect::Type& type, void* reference);

} // namespace detail

/// Copies the object and all that it refers to, each once, however many references lead there. The copies have no callbacks, begin
/// anew with what is TRANSIENT, and share the objects of the world, and what is const, with the originals.
template<class T>
std::shared_ptr<T> CopyObj(std::shared_ptr<T> source)
{
    detail::SeparateReference(*reflect::TypeOf<std::shared_ptr<T>>(), &source);
    return source;
}
