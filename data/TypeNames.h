// TypeNames.h: the names by which stored graphs, layouts and timelines know types: "System.Single", "VantorEngine.Vector3", "UIElement".
#pragma once

#include <string>
#include <string_view>

#include "engine/Reflect.h"

namespace TypeNames
{

/// The type of that name, or null. The case of letters doesn't matter, and the namespaces "Zub", "System" and "VantorEngine" may be left
/// out; they are tried in this order. A class of objects stands for references to them. "UIElement[]" is the list that an Array made known.
const reflect::Type* Find(std::string_view name);

/// With the namespace. Empty for a type that has no name. References are called like the class to which they lead.
std::string GetFullName(const reflect::Type& type);
/// The shortest name by which Find gives the type again.
std::string GetShortName(const reflect::Type& type);

/// Makes the name of a list known, before main() begins: const TypeNames::Array elements(*reflect::TypeOf<std::vector<Ref<UIElement>>>());
struct Array {
    explicit Array(const reflect::Type& type);

    const reflect::Type& type;
    const Array* const next;
};

} // namespace TypeNames
