// GameCulture.h: what differs between countries in which the same letters and digits are written.
#pragma once

#include <string>
#include <string_view>

#include "engine/GlobalState.h"

/// Whose rules hold, as in "tr-TR": see LanguageManager. A culture that is unknown counts as American.
inline Global<std::string> gameCulture("en-US");

std::string ToUpperForGameCulture(std::string_view text);

/// For lists that players read: below zero if the first text comes first. White space at their beginning doesn't count.
int CompareStringsForGameCulture(std::string_view first, std::string_view second);

/// To sort lists that are filled again and again: the keys' bytes have the order of their texts. Each is made once, and kept until the
/// culture changes: so only for texts of which there are few, such as the names of cards.
const std::string& GetSortKeyForGameCulture(const std::string& text);
