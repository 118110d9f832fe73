// Utf8.h: texts are UTF-8. This reads their code points, and the UTF-16 units in which some lengths and hashes are counted.
// Half a surrogate pair, which a cut text can leave, keeps a sequence of its own.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>

inline constexpr char32_t ReplacementCharacter = 0xFFFD;

constexpr bool IsHighSurrogate(char32_t unit)
{
    return unit >= 0xD800 && unit < 0xDC00;
}
constexpr bool IsLowSurrogate(char32_t unit)
{
    return unit >= 0xDC00 && unit < 0xE000;
}

/// Reads the code point at the index, which must be inside the text, and moves the index behind it. A byte that belongs to none
/// reads as ReplacementCharacter.
char32_t NextCodePoint(std::string_view text, std::size_t& index);
void AppendCodePoint(std::string& text, char32_t codePoint);
/// The second half of a surrogate pair joins the first, if the text ends in that.
void AppendUtf16Unit(std::string& text, char16_t unit);

/// Calls visit(char16_t) for each unit.
template<class Visit>
constexpr void ForEachUtf16Unit(std::string_view text, Visit visit)
{
    for (std::size_t i = 0; i < text.size();) {
        const char32_t codePoint = static_cast<signed char>(text[i]) >= 0 ? text[i++] : NextCodePoint(text, i);
        if (codePoint >= 0x10000)
            visit(static_cast<char16_t>(0xD7C0 + (codePoint >> 10)));
        visit(static_cast<char16_t>(codePoint >= 0x10000 ? 0xDC00 + (codePoint & 0x3FF) : codePoint));
    }
}

std::size_t Utf16Length(std::string_view text);
std::u16string ToUtf16(std::string_view text);
std::string ToUtf8(std::u16string_view units);
