/*
 * Keeps the members of a JSON object in a vector, in the order in which they came, and beside it a
 * hash table of their numbers once there are more than 16. A lookup compares all keys while there
 * is no table and otherwise probes it through FindPlace. Adding a member enters its number or
 * builds a larger table, and erasing builds the table anew. The table must match the vector at
 * each lookup, so code that changes the order or number of members has to update both.
 */
#include <algorithm>
#include <bit>

#include "engine/Json.h"

namespace
{

/// Up to this many members, comparing all keys is as fast as a table.
constexpr std::size_t FewMembers = 16;

} // namespace

JsonMembers::JsonMembers() noexcept = default;
JsonMembers::JsonMembers(JsonMembers&&) noexcept = default;
JsonMembers::~JsonMembers() = default;

JsonMembers::JsonMembers(std::initializer_list<JsonMember> initial)
{
    // A key that stands twice keeps its first place and takes the last value.
    for (const auto& [key, value] : initial)
        (*this)[key] = value;
}

JsonMembers::JsonMembers(const JsonMembers& other) : members(other.members)
{
    // The table holds numbers, not pointers, so a plain copy of it fits the copied vector.
    if (other.places)
        places = std::make_unique<std::vector<std::uint32_t>>(*other.places);
}

JsonMembers& JsonMembers::operator=(JsonMembers other) noexcept
{
    members.swap(other.members);
    places.swap(other.places);
    return *this;
}

std::size_t JsonMembers::size() const
{
    return members.size();
}

JsonMember* JsonMembers::begin()
{
    return members.data();
}

JsonMember* JsonMembers::end()
{
    return members.data() + members.size();
}

JsonValue* JsonMembers::TryGet(std::string_view key)
{
    if (places) {
        const std::uint32_t number = FindPlace(key);
        return number == 0 ? nullptr : &members[number - 1].value;
    }
    const auto found = std::ranges::find(members, key, &JsonMember::key);
    return found == members.end() ? nullptr : &found->value;
}

JsonValue& JsonMembers::operator[](std::string_view key)
{
    if (JsonValue* value = TryGet(key))
        return *value;
    members.push_back({std::string(key), {}});
    // The table stays at most half full. With 128 places, the 64th member is still entered, and
    // the 65th leads to a new table of 512.
    if (places && members.size() * 2 <= places->size())
        FindPlace(key) = static_cast<std::uint32_t>(members.size());
    else
        MakePlaces();
    return members.back().value;
}

std::size_t JsonMembers::erase(std::string_view key)
{
    const std::size_t count = std::erase_if(members, [&](const JsonMember& member) { return member.key == key; });
    // The members behind an erased one move up, so their old numbers would be wrong.
    if (count > 0)
        MakePlaces();
    return count;
}

void JsonMembers::clear()
{
    members.clear();
    places = nullptr;
}

void JsonMembers::shrink_to_fit()
{
    members.shrink_to_fit();
}

bool JsonMembers::operator==(const JsonMembers& other) const
{
    // Keys are unique within an object, so equal sizes and a match for each member here are
    // enough.
    return size() == other.size() && std::ranges::all_of(members, [&](const JsonMember& member) {
               const JsonValue* others = other.TryGet(member.key);
               return others && *others == member.value;
           });
}

std::uint32_t& JsonMembers::FindPlace(std::string_view key) const
{
    const std::size_t last = places->size() - 1; // The size is a power of 2.
    std::size_t place = std::hash<std::string_view>()(key) & last;
    // This ends because some places are always free, and a free one means that the key is missing.
    while ((*places)[place] != 0 && members[(*places)[place] - 1].key != key)
        place = (place + 1) & last;
    return (*places)[place];
}

void JsonMembers::MakePlaces()
{
    places = nullptr;
    if (members.size() <= FewMembers)
        return;
    places = std::make_unique<std::vector<std::uint32_t>>(std::bit_ceil(members.size() * 4));
    for (std::uint32_t number = 1; number <= members.size(); ++number)
        FindPlace(members[number - 1].key) = number;
}
