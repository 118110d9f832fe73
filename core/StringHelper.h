// StringHelper.h: comparing texts without regard to case, and taking parts of them. Letters change case alike in every language.
#pragma once

#include <string>
#include <string_view>

enum class StringComparison { Ordinal, OrdinalIgnoreCase };

namespace StringHelper
{

std::string ToUpper(std::string_view text);
std::string ToLower(std::string_view text);

bool EqualsIgnoreCase(std::string_view a, std::string_view b);
bool Contains(std::string_view text, std::string_view part, StringComparison comparison);

/// Parts of the given text, or all of it if it has no such prefix or suffix.
std::string_view RemovePrefix(std::string_view text, std::string_view prefix, StringComparison comparison = StringComparison::Ordinal);
std::string_view RemoveSuffix(std::string_view text, std::string_view suffix, StringComparison comparison = StringComparison::Ordinal);

std::u32string ConvertToUtf32(std::string_view text);
/// Drops halves of surrogate pairs, which no other program accepts.
std::string StripInvalidUnicodeCharacters(std::string_view text);

} // namespace StringHelper
