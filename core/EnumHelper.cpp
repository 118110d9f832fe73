/*
 * Lists the names and values of a reflected enumeration, and looks up the name of a single value;
 * both lists come from the same sort, so equal indices belong together.
 */
#include "core/EnumHelper.h"

namespace
{

std::vector<reflect::Enumerator> Sort(const reflect::Type& enumType)
{
    if (enumType.kind != reflect::Kind::Enum)
        throw std::invalid_argument("Type is not an enum type");
    std::vector<reflect::Enumerator> sorted = enumType.enumerators;
    // Compared as unsigned 32-bit numbers, -1 becomes 4294967295, so the values -1, 0, 2 come out
    // as 0, 2, -1. The sort is stable, so names that share a value keep the order they have in the
    // type.
    std::ranges::stable_sort(sorted, {},
                             [](const reflect::Enumerator& enumerator) { return static_cast<std::uint32_t>(enumerator.value); });
    return sorted;
}

} // namespace

std::vector<std::string_view> EnumHelper::EnumNames(const reflect::Type& enumType)
{
    std::vector<std::string_view> names;
    for (const reflect::Enumerator& enumerator : Sort(enumType))
        names.push_back(enumerator.name);
    return names;
}

std::vector<std::int32_t> EnumHelper::EnumIntValues(const reflect::Type& enumType)
{
    std::vector<std::int32_t> values;
    for (const reflect::Enumerator& enumerator : Sort(enumType))
        values.push_back(static_cast<std::int32_t>(enumerator.value));
    return values;
}

std::string_view EnumHelper::EnumName(const reflect::Type& enumType, std::int64_t value)
{
    if (const reflect::Enumerator* found = enumType.FindEnumerator(value))
        return found->name;
    throw std::out_of_range(fmt::format("{} has no name for {}.", enumType.name, value));
}
