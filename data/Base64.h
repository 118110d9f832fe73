// Base64.h: bytes as text, as files and other programs write them.
#pragma once

#include <optional>
#include <string>
#include <string_view>

std::string ToBase64(std::string_view bytes);
/// Nothing for a text that no bytes are written as.
std::optional<std::string> FromBase64(std::string_view text);
