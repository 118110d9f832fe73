// ZubKeyChain.h: small secrets that other users of the machine can't read.
#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "engine/GlobalState.h"
#include "engine/NumberText.h"

/// The player's desktop keeps them, if it has a key chain; else, and in tests, a file in a folder that only the user can open. Each
/// persistent folder has entries of its own. Whatever goes wrong throws std::runtime_error, such as that the key chain stays locked: a
/// fallback would be taken for the truth. It keeps texts alone: bytes have to be encoded.
class ZubKeyChain
{
public:
    /// From now on the desktop is asked, which lists the entries under the game's name.
    static void Init(std::string_view name) { *gameName = name; }

    /// The fallback is for keys that have no entry, or one of another kind.
    static std::int32_t ReadInt(const std::string& key, std::int32_t fallback) { return Read(key, fallback); }
    static void WriteInt(const std::string& key, std::int32_t value) { WriteString(key, ToText(value)); }
    static bool ReadBool(const std::string& key, bool fallback) { return Read(key, fallback); }
    static void WriteBool(const std::string& key, bool value) { WriteString(key, ToText(value)); }
    static float ReadFloat(const std::string& key, float fallback) { return Read(key, fallback); }
    static void WriteFloat(const std::string& key, float value) { WriteString(key, ToText(value, 9)); }
    static std::string ReadString(const std::string& key, std::string_view fallback);
    static void WriteString(const std::string& key, const std::string& value);

    static bool ContainsKey(const std::string& key) { return Find(key).has_value(); }
    static void DeleteKey(const std::string& key);

private:
    static std::optional<std::string> Find(const std::string& key);
    template<class T>
    static T Read(const std::string& key, T fallback)
    {
        return FromText<T>(Find(key).value_or("")).value_or(fallback);
    }

    static inline Global<std::string> gameName;
};
