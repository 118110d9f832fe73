// Shaping.h: which glyphs of a font show a text, and where they stand. Arabic, Thai and the scripts of India need it.
#pragma once

#include <cstdint>
#include <span>
#include <string_view>

class FontFile;

/// Four letters of ISO 15924, the first one in the highest byte: 'Latn' is 0x4C61746E.
using ScriptTag = std::uint32_t;

consteval ScriptTag MakeScript(const char (&letters)[5])
{
    return ScriptTag(letters[0]) << 24 | ScriptTag(letters[1]) << 16 | ScriptTag(letters[2]) << 8 | ScriptTag(letters[3]);
}

/// Lengths are in pixels; offsets go to the right and upwards.
struct ShapedGlyph {
    std::uint32_t glyph = 0;   ///< its number in the font; 0 if the font has none
    std::uint32_t cluster = 0; ///< the index of the first code point that it shows
    float advance = 0;
    float offsetX = 0;
    float offsetY = 0;
};

class Shaping
{
public:
    /// The glyphs from left to right, for text of one script and one direction. They are valid until the next call.
    static std::span<const ShapedGlyph> Shape(std::span<const char32_t> codePoints, const FontFile& font, int size, bool rightToLeft,
                                              ScriptTag script);

    /// The script of each code point. What belongs to none, such as a comma, is 'Zyyy' or 'Zinh'; resolved, it has that of the text before
    /// it, or else of the text behind it. Valid until the next call.
    static std::span<const ScriptTag> GetScripts(std::span<const char32_t> codePoints, bool resolve);

    /// Some languages draw the same text differently. English until it is set; as in "sr" or "zh-TW".
    static void SetLanguage(std::string_view isoName);
};
