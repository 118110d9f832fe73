// GlyphPicture.h: draws the letters of a font.
#pragma once

#include <cstdint>
#include <string_view>
#include <vector>

class FontFile;

/// As the designs of fonts count it; a font that isn't bold itself is made so.
enum class FontWeight : std::uint8_t { Default = 0, SemiBold = 6, Bold = 7 };

enum class GlyphMode : std::uint8_t {
    Hinted,  ///< moved to whole pixels, as its font says
    Smooth,  ///< as it was designed
    Distance ///< how far each pixel lies from the edge, instead of a picture: 0.5 on the edge, more inside
};

struct GlyphLook {
    int size = 16; ///< pixels from line to line in the font's design
    GlyphMode mode = GlyphMode::Smooth;
    FontWeight weight = FontWeight::Default;
    float horizontalScale = 1;
    /// Pixels around the letter, and those by which its shadow lies below it. For distances, outline is how far they reach.
    float outline = 0;
    float shadow = 0;
};

/// What is to be drawn: one of these.
struct GlyphChoice {
    char32_t codePoint = 0;
    std::string_view cluster = {}; ///< several code points that are one letter or emoji, if not empty
    std::uint32_t glyph = 0;       ///< the glyph of that number in the font, if not 0: see Shaping
    bool isEmoji = false;          ///< to be drawn in colours
};

/// The top row comes first. Each pixel has two bytes: how much of it the letter covers; and what lies behind the letter, from 0 to ½ its
/// shadow and from ½ to 1 its outline. An emoji is two pictures of that size, one after the other: red and green, blue and alpha.
struct GlyphPicture {
    int width = 0;
    int height = 0;
    bool isColored = false;
    std::vector<std::uint8_t> pixels;
    /// From the pen on the base line to the upper left corner of the picture, to the right and upwards. Before the ink of a letter lie as
    /// many pixels as its outline is wide, and one more.
    float bearingX = 0;
    float bearingY = 0;
    float advance = 0; ///< to the next letter
    /// That of the font which had the letter, if the given one didn't; 0 otherwise.
    float otherCapHeight = 0;
};

/// The font may be null. What no font has is drawn as the given font shows what is missing, or not at all.
GlyphPicture DrawGlyph(const FontFile* font, const GlyphChoice& choice, const GlyphLook& look);
