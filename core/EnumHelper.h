// EnumHelper.h: the names and values of enumerations that are described with ENUMERATION. Case matters in names.
#pragma once

#include <optional>
#include <string_view>
#include <vector>

#include "engine/Reflect.h"

namespace EnumHelper
{

// The type is that of an enumeration, or they throw std::invalid_argument. Names and values come in ascending order; negative
// values follow the others.

std::vector<std::string_view> EnumNames(const reflect::Type& enumType);
std::vector<std::int32_t> EnumIntValues(const reflect::Type& enumType);
/// Throws std::out_of_range for a value without a name.
std::string_view EnumName(const reflect::Type& enumType, std::int32_t value);
std::optional<std::int32_t> EnumIntValue(const reflect::Type& enumType, std::string_view name);

// The same for an enumeration that the caller knows: EnumName(Suit::Hearts), EnumValue<Suit>("Hearts").value_or(Suit::Spades)

template<class Enum>
std::string_view EnumName(Enum value)
{
    return EnumName(*reflect::TypeOf<Enum>(), static_cast<std::int32_t>(value));
}
template<class Enum>
std::optional<Enum> EnumValue(std::string_view name)
{
    const std::optional<std::int32_t> value = EnumIntValue(*reflect::TypeOf<Enum>(), name);
    return value ? std::optional(static_cast<Enum>(*value)) : std::nullopt;
}

} // namespace EnumHelper
