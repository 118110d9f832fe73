// Hex.h: bytes written as hexadecimal digits.
#pragma once

#include <optional>
#include <string>
#include <string_view>

/// Two digits for each byte, in any case; nothing for other texts.
std::optional<std::string> FromHex(std::string_view digits);
