/*
 * Turns pairs of hexadecimal digits into bytes; empty text gives no bytes.
 */
#include "data/Hex.h"

#include <charconv>

std::optional<std::string> FromHex(std::string_view digits)
{
    if (digits.size() % 2 != 0)
        return std::nullopt;
    std::string bytes;
    for (const char* pair = digits.begin(); pair != digits.end(); pair += 2) {
        std::uint8_t byte = 0;
        // Parsing stops at the first other character: "4g" ends after one and is refused.
        if (std::from_chars(pair, pair + 2, byte, 16).ptr != pair + 2)
            return std::nullopt;
        bytes += static_cast<char>(byte);
    }
    return bytes;
}
