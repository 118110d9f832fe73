/*
 * Stores preferences under keys that begin with the player's profile id. The typed calls add that
 * prefix through GenerateStorageKey and pass the rest to Preferences. Lists are built from the
 * same calls, as a count and one text for each entry, and sets are stored as lists.
 */
#include "data/PlayerPrefsHelper.h"

#include "engine/platform/Preferences.h"

namespace
{

std::string CountKey(std::string_view list)
{
    // For the profile "7", a list "seen" of two texts takes the keys 7_seen__count, 7_seen__0 and
    // 7_seen__1.
    return fmt::format("{}__count", list);
}

std::string EntryKey(std::string_view list, std::size_t index)
{
    return fmt::format("{}__{}", list, index);
}

} // namespace

const std::string& PlayerPrefsHelper::GenerateStorageKey(std::string_view key)
{
    thread_local std::string stored; // Menus read some all the time.
    // The text is filled anew by each call on the same thread, so a caller that needs two keys at
    // once must copy the first.
    return stored.assign(*profileID).append("_").append(key);
}

bool PlayerPrefsHelper::ContainsKey(std::string_view key)
{
    return Preferences::Has(GenerateStorageKey(key));
}

std::int32_t PlayerPrefsHelper::ReadInt(std::string_view key, std::int32_t fallback)
{
    return Preferences::GetInt(GenerateStorageKey(key), fallback);
}

void PlayerPrefsHelper::WriteInt(std::string_view key, std::int32_t value)
{
    Preferences::SetInt(GenerateStorageKey(key), value);
}

bool PlayerPrefsHelper::ReadBool(std::string_view key, bool fallback)
{
    // Stored as 0 or 1; any other number reads as false.
    return ReadInt(key, fallback) == 1;
}

void PlayerPrefsHelper::WriteBool(std::string_view key, bool value)
{
    WriteInt(key, value);
}

float PlayerPrefsHelper::ReadFloat(std::string_view key, float fallback)
{
    return Preferences::GetFloat(GenerateStorageKey(key), fallback);
}

void PlayerPrefsHelper::WriteFloat(std::string_view key, float value)
{
    Preferences::SetFloat(GenerateStorageKey(key), value);
}

std::string PlayerPrefsHelper::ReadString(std::string_view key, std::string_view fallback)
{
    return Preferences::GetText(GenerateStorageKey(key), fallback);
}

void PlayerPrefsHelper::WriteString(std::string_view key, std::string value)
{
    Preferences::SetText(GenerateStorageKey(key), std::move(value));
}

bool PlayerPrefsHelper::GetHasStoredStringList(std::string_view key)
{
    // The count is written even for an empty list, so it alone tells whether there is one.
    return ContainsKey(CountKey(key));
}

std::vector<std::string> PlayerPrefsHelper::ReadStringList(std::string_view key)
{
    std::vector<std::string> texts;
    const std::int32_t count = ReadInt(CountKey(key), 0);
    // All entries are stored, so a count without them is a damaged one.
    for (std::int32_t i = 0; i < count && ContainsKey(EntryKey(key, i)); i++)
        texts.push_back(ReadString(EntryKey(key, i), ""));
    return texts;
}

void PlayerPrefsHelper::WriteStringList(std::string_view key, const std::vector<std::string>& texts)
{
    // When a list gets shorter, its old entries stay stored but lie beyond the count: after three
    // texts and then two, __2 is still there and isn't read.
    WriteInt(CountKey(key), static_cast<std::int32_t>(texts.size()));
    for (std::size_t i = 0; i < texts.size(); i++)
        WriteString(EntryKey(key, i), texts[i]);
}

Set<std::string> PlayerPrefsHelper::ReadStringHashSet(std::string_view key)
{
    const std::vector<std::string> texts = ReadStringList(key);
    return Set<std::string>(texts.begin(), texts.end());
}

void PlayerPrefsHelper::WriteStringHashSet(std::string_view key, const Set<std::string>& texts)
{
    WriteStringList(key, {texts.begin(), texts.end()});
}
