// EnumHelper.h: the names and values of enumerations. Case matters in names. Where only the type is known: Type::FindEnumerator.
#pragma once

#include <optional>
#include <string_view>
#include <vector>

#include "engine/Reflect.h"

namespace EnumHelper
{

// In ascending order of the values, with the negative ones last. Other types throw std::invalid_argument.
std::vector<std::string_view> EnumNames(const reflect::Type& enumType);
std::vector<std::int32_t> EnumIntValues(const reflect::Type& enumType);

/// Throws std::out_of_range for a value without a name.
std::string_view EnumName(const reflect::Type& enumType, std::int64_t value);
template<class Enum>
std::string_view EnumName(Enum value)
{
    return EnumName(*reflect::TypeOf<Enum>(), static_cast<std::int64_t>(value));
}

/// EnumValue<Suit>("Hearts").value_or(Suit::Spades)
template<class Enum>
std::optional<Enum> EnumValue(std::string_view name)
{
    const reflect::Enumerator* found = reflect::TypeOf<Enum>()->FindEnumerator(name);
    return found ? std::optional(static_cast<Enum>(found->value)) : std::nullopt;
}

/// Whether all flags of the test are set.
template<class Enum>
constexpr bool IsSet(Enum flags, Enum test)
{
    return (static_cast<std::int64_t>(flags) & static_cast<std::int64_t>(test)) == static_cast<std::int64_t>(test);
}

} // namespace EnumHelper
