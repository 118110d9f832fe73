// Base85.h: bytes as text, as the game server and compiled scripts write them.
#pragma once

#include <optional>
#include <string>
#include <string_view>

/// Every four bytes, read as one big-endian number, become five digits, the lowest first. One to three bytes at the end become
/// as few digits as their number needs, followed by one ">" for each byte that is missing to four.
class Base85V2
{
public:
    static std::string Encode(std::string_view bytes);

    /// Nothing for a text that no bytes encode to.
    static std::optional<std::string> Decode(std::string_view text);
};

/// Base85V2 for callers to whom any other text is an error.
class Base85
{
public:
    static std::string Encode(std::string_view bytes) { return Base85V2::Encode(bytes); }

    /// Throws std::invalid_argument for a text that no bytes encode to.
    static std::string Decode(std::string_view text);
};
