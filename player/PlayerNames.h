// PlayerNames.h: what players may call themselves.
#pragma once

#include <string>
#include <string_view>

/// Whether it's a name that others may read. How long it may be is for the line in which it is typed.
bool ValidatePlayerName(std::string_view name);
/// Without the white space around it, of whatever script.
std::string TrimWhiteSpace(std::string_view text);
