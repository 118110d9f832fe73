/*
 * Converts between UTF-8 and UTF-16, built on one reader and one writer of code points.
 * NextCodePoint and AppendCodePoint let surrogates through as three-byte sequences, so unpaired
 * halves survive the way there and back. AppendUtf16Unit relies on this: it writes a high half at
 * once and replaces it when the low one follows.
 */
#include "engine/Utf8.h"

char32_t NextCodePoint(std::string_view text, std::size_t& index)
{
    const auto first = static_cast<unsigned char>(text[index++]);
    if (first < 0x80)
        return first;
    const int following = first >= 0xF0 ? 3 : first >= 0xE0 ? 2 : 1;
    // On an error the index has passed just the first byte, so reading goes on at the next one.
    if (first < 0xC0 || first >= 0xF8 || text.size() - index < static_cast<std::size_t>(following))
        return ReplacementCharacter;
    // Keeps 5, 4 or 3 bits of the first byte, for 1, 2 or 3 bytes that follow.
    char32_t codePoint = first & (0x3F >> following);
    for (const char byte : text.substr(index, following)) {
        if ((byte & 0xC0) != 0x80)
            return ReplacementCharacter;
        codePoint = codePoint << 6 | (byte & 0x3F);
    }
    constexpr char32_t smallest[] = {0, 0x80, 0x800, 0x10000}; // A longer sequence than needed is an error.
    if (codePoint < smallest[following] || codePoint > 0x10FFFF)
        return ReplacementCharacter;
    index += following;
    return codePoint;
}

void AppendCodePoint(std::string& text, char32_t codePoint)
{
    const int following = codePoint < 0x80 ? 0 : codePoint < 0x800 ? 1 : codePoint < 0x10000 ? 2 : 3;
    constexpr char32_t lengthMarks[] = {0, 0xC0, 0xE0, 0xF0};
    text += static_cast<char>(lengthMarks[following] | codePoint >> following * 6);
    for (int i = following; i-- > 0;)
        text += static_cast<char>(0x80 | (codePoint >> i * 6 & 0x3F));
}

void AppendUtf16Unit(std::string& text, char16_t unit)
{
    constexpr std::size_t halfSize = 3;
    if (IsLowSurrogate(unit) && text.size() >= halfSize) {
        std::size_t index = text.size() - halfSize;
        if (const char32_t high = NextCodePoint(text, index); IsHighSurrogate(high)) {
            text.resize(text.size() - halfSize);
            // 0xD83D and 0xDE00 make 0x10000 + 0xF400 + 0x200 = 0x1F600.
            return AppendCodePoint(text, 0x10000 + ((high - 0xD800) << 10) + (unit - 0xDC00));
        }
    }
    AppendCodePoint(text, unit);
}

std::size_t Utf16Length(std::string_view text)
{
    std::size_t length = 0;
    ForEachUtf16Unit(text, [&](char16_t) { ++length; });
    return length;
}

std::u16string ToUtf16(std::string_view text)
{
    std::u16string units;
    // Enough at once: no sequence gives more units than it has bytes.
    units.reserve(text.size());
    ForEachUtf16Unit(text, [&](char16_t unit) { units += unit; });
    return units;
}

std::string ToUtf8(std::u16string_view units)
{
    std::string text;
    text.reserve(units.size());
    for (const char16_t unit : units)
        AppendUtf16Unit(text, unit);
    return text;
}
