// PlayerPrefsHelper.h: preferences of which each player on the device has his own.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "engine/GlobalState.h"
#include "engine/Map.h"

/// Every read gives the fallback for a key that isn't stored. Preferences::Save writes them to the disk.
class PlayerPrefsHelper
{
public:
    /// Whose they are: the id of the player's profile, which the login sets. Before it they are nobody's.
    static inline Global<std::string> profileID;

    /// Under which key Preferences has it. Good until the next one is asked for.
    static const std::string& GenerateStorageKey(std::string_view key);
    static bool ContainsKey(std::string_view key);

    static std::int32_t ReadInt(std::string_view key, std::int32_t fallback);
    static void WriteInt(std::string_view key, std::int32_t value);
    static bool ReadBool(std::string_view key, bool fallback);
    static void WriteBool(std::string_view key, bool value);
    static float ReadFloat(std::string_view key, float fallback);
    static void WriteFloat(std::string_view key, float value);
    static std::string ReadString(std::string_view key, std::string_view fallback);
    static void WriteString(std::string_view key, std::string value);

    /// Lists and sets are stored alike, and empty ones too. One that isn't stored reads as empty.
    static bool GetHasStoredStringList(std::string_view key);
    static std::vector<std::string> ReadStringList(std::string_view key);
    static void WriteStringList(std::string_view key, const std::vector<std::string>& texts);
    static bool GetHasStoredStringHashSet(std::string_view key) { return GetHasStoredStringList(key); }
    static Set<std::string> ReadStringHashSet(std::string_view key);
    static void WriteStringHashSet(std::string_view key, const Set<std::string>& texts);
};
