// StringHelper.h: comparing texts without regard to case, taking parts of them, and replacing some. Letters change case alike in every
// language.
#pragma once

#include <string>
#include <string_view>
#include <vector>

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

/// Without white space around it.
std::string_view Trim(std::string_view text);

/// The parts before, between and behind the separators. Any may be empty, and an empty text is one empty part.
std::vector<std::string_view> Split(std::string_view text, std::string_view separator);
/// Without empty parts. Each of the characters separates.
std::vector<std::string_view> SplitParts(std::string_view text, std::string_view separators);

/// The part must not be empty. It stays where it comes about only by what was replaced.
void ReplaceAll(std::string& text, std::string_view part, std::string_view other);

std::u32string ConvertToUtf32(std::string_view text);
/// Drops halves of surrogate pairs, which no other program accepts.
std::string StripInvalidUnicodeCharacters(std::string_view text);

} // namespace StringHelper
