// SceneForms.h: how documents name the fields of some classes. Others go by the names, or the keys, of their fields.
#pragma once

#include <initializer_list>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "engine/Reflect.h"

/// A static variable, in any module: const SceneKeys column(*reflect::TypeOf<UIGridColumn>(), {{"unit", "width.unit"}, {"min",
/// "minWidth"}});
class SceneKeys
{
public:
    struct Key {
        std::string_view key;
        std::string_view path; ///< a field, or one within a field. What no key names goes by its own name.
    };
    SceneKeys(const reflect::Type& type, std::initializer_list<Key> keys);

    struct Place {
        std::string_view key;
        const reflect::Field* field; ///< the first of the path
        const reflect::Type* type;
        std::uint32_t offset;
    };
    /// Those of a class and its bases. Throws std::logic_error if one of them names no field.
    static std::span<const Place> Find(const reflect::Type& type);

private:
    static std::vector<Place> Resolve(const reflect::Type& type);

    const reflect::Type& type;
    const std::vector<Key> keys;
    const SceneKeys* const next;
};

/// Documents with short names have "^A" for "margin" and so on. Gives the other name of either, and of all others themselves.
std::string_view RemapPropertyName(std::string_view name);

/// "Left, Right" for two flags, "5" for a value without a name. Throws std::runtime_error for others.
void ReadEnumerators(std::string_view names, const reflect::Type& type, void* value);
std::string EnumeratorsToText(const reflect::Type& type, const void* value);
