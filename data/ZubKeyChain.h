// ZubKeyChain.h: small secrets, for the system's key chain to keep.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>

/// There is no key chain behind it yet, and a secret never goes into a plain file. So it keeps nothing: what is written is dropped, and
/// every read gives its fallback.
class ZubKeyChain
{
public:
    /// Under the game's name a key chain lists its entries.
    static void Init(std::string_view /*gameName*/) {}

    static std::int32_t ReadInt(std::string_view /*key*/, std::int32_t fallback) { return fallback; }
    static void WriteInt(std::string_view /*key*/, std::int32_t /*value*/) {}
    static bool ReadBool(std::string_view /*key*/, bool fallback) { return fallback; }
    static void WriteBool(std::string_view /*key*/, bool /*value*/) {}
    static float ReadFloat(std::string_view /*key*/, float fallback) { return fallback; }
    static void WriteFloat(std::string_view /*key*/, float /*value*/) {}
    static std::string ReadString(std::string_view /*key*/, std::string_view fallback) { return std::string(fallback); }
    static void WriteString(std::string_view /*key*/, std::string_view /*value*/) {}

    static bool ContainsKey(std::string_view /*key*/) { return false; }
    static void DeleteKey(std::string_view /*key*/) {}
    static void DeleteAllKeyChainData() {}
};
