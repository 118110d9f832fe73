/*
 * Functions on UTF-8 text that depend on no locale. Changing case and comparing without regard to
 * it go by code points, while trimming, splitting and replacing go by bytes. Comparisons that may
 * ignore case rest on MatchBeginning, which answers with a length in the text's own bytes, because
 * two spellings of a letter can differ in size. Returned views point into the given text, which
 * must outlive them.
 */
#include "core/StringHelper.h"

#include <unicode/uchar.h>

#include "engine/Utf8.h"

namespace
{

/// The letters of the given range change their case, if there is no other alphabet in the text: a quick way for paths.
template<class Change>
std::string ChangeEach(std::string_view text, char first, char last, Change change)
{
    constexpr char caseBit = 0x20;
    std::string changed(text);
    char bits = 0;
    for (char& letter : changed) {
        bits |= letter;
        // Upper and lower case differ in this one bit in ASCII: 'a' is 0x61 and 'A' is 0x41.
        letter ^= letter >= first && letter <= last ? caseBit : 0;
    }
    // Without a top bit in any byte the text is ASCII and done. Otherwise the attempt is dropped
    // and the untouched input is converted by code points.
    if (static_cast<unsigned char>(bits) < 0x80)
        return changed;
    changed.clear();
    changed.reserve(text.size());
    for (std::size_t i = 0; i < text.size();)
        AppendCodePoint(changed, change(NextCodePoint(text, i)));
    return changed;
}

/// How many bytes at the beginning of the text equal the whole of the other, which may differ in length if case is ignored.
std::optional<std::size_t> MatchBeginning(std::string_view text, std::string_view beginning, StringComparison comparison)
{
    if (comparison == StringComparison::Ordinal)
        return text.starts_with(beginning) ? std::optional(beginning.size()) : std::nullopt;
    // Folds one code point to one, so "ß" doesn't equal "ss". The Kelvin sign of three bytes does
    // equal "k" of one, and then 3 is returned, not 1.
    const auto next = [](std::string_view from, std::size_t& index) { return u_foldCase(NextCodePoint(from, index), U_FOLD_CASE_DEFAULT); };
    std::size_t end = 0;
    for (std::size_t i = 0; i < beginning.size();)
        if (end == text.size() || next(text, end) != next(beginning, i))
            return {};
    return end;
}

} // namespace

std::string StringHelper::ToUpper(std::string_view text)
{
    return ChangeEach(text, 'a', 'z', u_toupper);
}

std::string StringHelper::ToLower(std::string_view text)
{
    return ChangeEach(text, 'A', 'Z', u_tolower);
}

bool StringHelper::EqualsIgnoreCase(std::string_view a, std::string_view b)
{
    // The match must use up all of a: "abc" against "ab" gives 2, not 3. No match equals no size.
    return MatchBeginning(a, b, StringComparison::OrdinalIgnoreCase) == a.size();
}

bool StringHelper::Contains(std::string_view text, std::string_view part, StringComparison comparison)
{
    // The end itself is tried too, so that an empty part is found even in an empty text. A match
    // of length 0 counts, as the optional holds a value.
    for (std::size_t i = 0; i <= text.size(); ++i)
        if (MatchBeginning(text.substr(i), part, comparison))
            return true;
    return false;
}

std::string_view StringHelper::RemovePrefix(std::string_view text, std::string_view prefix, StringComparison comparison)
{
    return text.substr(MatchBeginning(text, prefix, comparison).value_or(0));
}

std::string_view StringHelper::RemoveSuffix(std::string_view text, std::string_view suffix, StringComparison comparison)
{
    // Goes from the front, as the suffix may take up another number of bytes in the text than its
    // own. Only a match that reaches the end counts: "a.txt" without ".TXT", ignoring case,
    // matches 4 bytes at 1 and leaves "a".
    for (std::size_t i = 0; i < text.size(); ++i)
        if (MatchBeginning(text.substr(i), suffix, comparison) == text.size() - i)
            return text.substr(0, i);
    return text;
}

std::string_view StringHelper::Trim(std::string_view text)
{
    constexpr std::string_view space = " \t\r\n\v\f";
    text.remove_prefix(std::min(text.find_first_not_of(space), text.size()));
    // With nothing but white space the text is empty by now, and npos + 1 wraps to 0, which gives
    // an empty view.
    return text.substr(0, text.find_last_not_of(space) + 1);
}

std::vector<std::string_view> StringHelper::Split(std::string_view text, std::string_view separator)
{
    std::vector<std::string_view> parts;
    // The separator must not be empty, as it would be found at 0 forever.
    for (std::size_t end; (end = text.find(separator)) != text.npos; text.remove_prefix(end + separator.size()))
        parts.push_back(text.substr(0, end));
    parts.push_back(text);
    return parts;
}

std::vector<std::string_view> StringHelper::SplitParts(std::string_view text, std::string_view separators)
{
    std::vector<std::string_view> parts;
    // Each round skips separators, then steps over the part just added. For the last part
    // find_first_of gives npos, and substr cuts the excessive length down to the end.
    for (std::size_t begin = 0; (begin = text.find_first_not_of(separators, begin)) != text.npos; begin += parts.back().size())
        parts.push_back(text.substr(begin, text.find_first_of(separators, begin) - begin));
    return parts;
}

void StringHelper::ReplaceAll(std::string& text, std::string_view part, std::string_view other)
{
    std::string replaced;
    std::size_t begin = 0;
    for (std::size_t end; (end = text.find(part, begin)) != text.npos; begin = end + part.size())
        replaced.append(text, begin, end - begin).append(other);
    // Only what lies before the last match's end is exchanged, the rest stays. "aab" with "b" for
    // "ab" collects "ab" and is not searched again.
    text.replace(0, begin, replaced);
}

std::u32string StringHelper::ConvertToUtf32(std::string_view text)
{
    std::u32string codePoints;
    for (std::size_t i = 0; i < text.size();)
        codePoints += NextCodePoint(text, i);
    return codePoints;
}

std::string StringHelper::StripInvalidUnicodeCharacters(std::string_view text)
{
    std::string valid;
    // Two separately encoded halves, U+D83D and U+DE00, become U+1F600 by way of UTF-16 and are
    // kept. Without that detour both would be dropped.
    for (const char32_t codePoint : ConvertToUtf32(ToUtf8(ToUtf16(text)))) // Halves that met in the text become whole.
        if (!IsHighSurrogate(codePoint) && !IsLowSurrogate(codePoint))
            AppendCodePoint(valid, codePoint);
    return valid;
}
