/*
 * Holds the content of strings, lists, maps and functions, and shows the heap what they refer to.
 * Strings are addressed by character but stored as UTF-8 bytes; they remember their length, hash
 * and last position, so their text must not change once these are known. Maps keep their entries
 * in order of insertion, and beyond a few entries add buckets with the entries' numbers, to search
 * by hash.
 */
#include "scripting/miniscript/ScriptObjects.h"

#include <algorithm>

#include "scripting/miniscript/ScriptOperations.h"

namespace
{

/// From more entries on, a map has buckets.
constexpr std::size_t FewEntries = 8;

bool BeginsCharacter(char byte)
{
    return (byte & 0xC0) != 0x80;
}

} // namespace

std::size_t ScriptString::CountCharacters(std::string_view text)
{
    // The first byte begins one whatever it is.
    return text.empty() ? 0 : 1 + std::count_if(text.begin() + 1, text.end(), BeginsCharacter);
}

std::size_t ScriptString::Length() const
{
    if (length == std::string::npos)
        length = CountCharacters(text);
    return length;
}

std::size_t ScriptString::OffsetOf(std::size_t character) const
{
    // With as many characters as bytes, each byte is a character, and number and offset are the
    // same.
    if (Length() == text.size())
        return character;
    if (character >= length)
        return text.size();
    // The walk only goes forward, from the last place asked for; an earlier character starts it
    // anew. In "aéb", character 2 is at offset 3, because é takes two bytes.
    if (character < knownCharacter)
        knownCharacter = knownOffset = 0;
    GetHeap().Spend((character - knownCharacter) / 16);
    for (; knownCharacter < character; ++knownCharacter)
        do
            ++knownOffset;
        while (!BeginsCharacter(text[knownOffset]));
    return knownOffset;
}

std::string_view ScriptString::Slice(std::size_t from, std::size_t to) const
{
    const std::size_t begin = OffsetOf(from);
    return std::string_view(text).substr(begin, OffsetOf(to) - begin);
}

std::size_t ScriptString::Hash() const
{
    // 0 stands for not computed yet; a text that really hashes to 0 is just hashed each time.
    if (hash == 0)
        hash = std::hash<std::string_view>()(text);
    return hash;
}

bool ScriptString::operator==(const ScriptString& other) const
{
    return text.size() == other.text.size() && Hash() == other.Hash() && Compare(other) == 0;
}

int ScriptString::Compare(const ScriptString& other) const
{
    GetHeap().Spend(std::min(text.size(), other.text.size()) / 64);
    return text.compare(other.text);
}

void ScriptList::MarkContent(ScriptHeap& heap)
{
    for (const ScriptValue value : values)
        heap.Mark(value);
}

std::size_t ScriptMap::Size() const
{
    if (!holdsVariables)
        return entries.size() - removed;
    // Removed variables keep their entries, so those with a value have to be counted.
    return std::ranges::count_if(entries, [](const Entry& entry) { return !entry.value.IsUnset(); });
}

std::size_t ScriptMap::IndexOf(ScriptValue key) const
{
    if (buckets.empty())
        return std::ranges::find_if(entries, [&](const Entry& entry) { return IsSameKey(GetHeap(), entry.key, key); }) - entries.begin();
    for (std::size_t i = HashOfKey(GetHeap(), key);; ++i) {
        // The number of buckets is a power of two, so the mask wraps the search around. Set keeps
        // at least half of them empty, so a search for a missing key ends.
        const std::size_t number = buckets[i & (buckets.size() - 1)];
        if (number == 0)
            return entries.size();
        if (IsSameKey(GetHeap(), entries[number - 1].key, key))
            return number - 1;
    }
}

ScriptValue ScriptMap::Find(ScriptValue key) const
{
    const std::size_t index = IndexOf(key);
    return index < entries.size() ? entries[index].value : ScriptValue::Unset();
}

void ScriptMap::Set(ScriptValue key, ScriptValue value)
{
    const std::size_t index = IndexOf(key);
    if (index < entries.size()) {
        entries[index].value = value;
        return;
    }
    entries.push_back({key, value});
    // The 9th entry brings 64 buckets (9 * 4, rounded up to a power of two); with none removed,
    // the 33rd packs again, as 66 > 64.
    if (buckets.empty() ? entries.size() > FewEntries : entries.size() * 2 > buckets.size())
        Pack();
    else if (!buckets.empty())
        PutInto(buckets, index);
}

bool ScriptMap::Remove(ScriptValue key)
{
    const std::size_t index = IndexOf(key);
    if (index == entries.size() || entries[index].value.IsUnset())
        return false;
    entries[index].value = ScriptValue::Unset();
    // The bucket keeps the entry's number, so searches for other keys still go on past it.
    if (!holdsVariables) {
        entries[index].key = ScriptValue::Unset(); // Added again, it comes last.
        ++removed;
    }
    return true;
}

void ScriptMap::Clear()
{
    if (holdsVariables) {
        for (Entry& entry : entries)
            entry.value = ScriptValue::Unset();
        return;
    }
    entries.clear();
    buckets.clear();
    removed = 0;
}

ScriptMap::Entry ScriptMap::At(std::size_t place) const
{
    if (removed == 0 && !holdsVariables)
        return entries[place];
    GetHeap().Spend(entries.size() / 8);
    // Counts place down only at entries with a value: place 1 among a, a removed entry and c gives
    // c. There must be such an entry, so place has to be below Size().
    return *std::ranges::find_if(entries, [&place](const Entry& entry) { return !entry.value.IsUnset() && place-- == 0; });
}

void ScriptMap::PutInto(std::pmr::vector<std::uint32_t>& numbers, std::size_t index) const
{
    const std::size_t home = HashOfKey(GetHeap(), entries[index].key);
    std::size_t i = home;
    while (numbers[i & (numbers.size() - 1)] != 0)
        ++i;
    // One more than the index, since 0 marks an empty bucket.
    numbers[i & (numbers.size() - 1)] = static_cast<std::uint32_t>(index + 1);
    GetHeap().Spend(i - home); // Many, if a script finds keys of the same hash.
}

void ScriptMap::Pack()
{
    const std::size_t count = entries.size() - removed;
    std::pmr::vector<std::uint32_t> numbers(count > FewEntries ? std::bit_ceil(count * 4) : 0, entries.get_allocator().resource());
    buckets.clear(); // What follows may throw, and they don't fit any more.
    // Entries behind a removed one move up, which is why all the numbers are made anew.
    std::erase_if(entries, [](const Entry& entry) { return entry.key.IsUnset(); });
    removed = 0;
    for (std::size_t i = 0; !numbers.empty() && i < entries.size(); ++i)
        PutInto(numbers, i);
    buckets = std::move(numbers);
}

void ScriptMap::MarkContent(ScriptHeap& heap)
{
    for (const Entry& entry : entries) {
        heap.Mark(entry.key);
        heap.Mark(entry.value);
    }
    heap.Mark(outer);
}

void ScriptFunction::MarkContent(ScriptHeap& heap)
{
    for (const ScriptValue value : defaults)
        heap.Mark(value);
    heap.Mark(outer);
}
