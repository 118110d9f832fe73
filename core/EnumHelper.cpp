#include "core/EnumHelper.h"

namespace
{

std::span<const reflect::Enumerator> GetEnumerators(const reflect::Type& enumType)
{
    if (enumType.kind != reflect::Kind::Enum)
        throw std::invalid_argument("Type is not an enum type");
    return enumType.enumerators;
}

/// The given part of each enumerator, in ascending order of the values.
template<class Part>
auto List(const reflect::Type& enumType, Part part)
{
    const std::span<const reflect::Enumerator> enumerators = GetEnumerators(enumType);
    std::vector<reflect::Enumerator> sorted(enumerators.begin(), enumerators.end());
    std::ranges::stable_sort(sorted, {},
                             [](const reflect::Enumerator& enumerator) { return static_cast<std::uint32_t>(enumerator.value); });
    std::vector<decltype(part(sorted[0]))> parts;
    std::ranges::transform(sorted, std::back_inserter(parts), part);
    return parts;
}

} // namespace

std::vector<std::string_view> EnumHelper::EnumNames(const reflect::Type& enumType)
{
    return List(enumType, [](const reflect::Enumerator& enumerator) { return enumerator.name; });
}

std::vector<std::int32_t> EnumHelper::EnumIntValues(const reflect::Type& enumType)
{
    return List(enumType, [](const reflect::Enumerator& enumerator) { return static_cast<std::int32_t>(enumerator.value); });
}

std::string_view EnumHelper::EnumName(const reflect::Type& enumType, std::int32_t value)
{
    for (const reflect::Enumerator& enumerator : GetEnumerators(enumType))
        if (enumerator.value == value)
            return enumerator.name;
    throw std::out_of_range(fmt::format("{} has no name for {}.", enumType.name, value));
}

std::optional<std::int32_t> EnumHelper::EnumIntValue(const reflect::Type& enumType, std::string_view name)
{
    for (const reflect::Enumerator& enumerator : GetEnumerators(enumType))
        if (enumerator.name == name)
            return static_cast<std::int32_t>(enumerator.value);
    return {};
}
