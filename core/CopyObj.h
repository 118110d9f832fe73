// CopyObj.h: deep copies of plain objects.
#pragma once

#include <memory>

#include "engine/Reflect.h"

namespace detail
{

/// Makes every std::shared_ptr in the value lead to a copy.
void CopyReferences(const reflect::Type& type, void* value);

} // namespace detail

/// Copies the object and all that it refers to, each once, however many references lead there. The copies have no callbacks, and
/// share the objects of the world with the originals.
template<class T>
std::shared_ptr<T> CopyObj(std::shared_ptr<T> source)
{
    detail::CopyReferences(*reflect::TypeOf<std::shared_ptr<T>>(), &source);
    return source;
}
