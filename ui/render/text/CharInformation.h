// CharInformation.h: the glyph of a letter: its place in the font's picture and beside its neighbours.
#pragma once

#include <cstdint>

#include "engine/Reflect.h"
#include "engine/text/CharType.h"

/// In pixels of the font's picture, y downwards.
struct CharInformation {
    REFLECTED(CharInformation)

    /// A code point; a cluster, with bit 30; or a glyph of the font, with bit 31 and the number of its fallback font in bits 24 to 29.
    std::int32_t charID = -1;
    float uvX = 0; ///< the rectangle in the font's picture, from its upper left corner
    float uvY = 0;
    std::int16_t uvW = 0;
    std::int16_t uvH = 0; ///< negative in the glyph atlas, where glyphs stand upside down
    float w = 0;          ///< as large as it is drawn
    float h = 0;
    float offsetX = 0; ///< from the pen to its upper left corner
    float offsetY = 0;
    float advanceX = 0;     ///< moves the pen on
    float kerningScale = 0; ///< times its font's kerning; 0 without any

    static constexpr std::int32_t clusterBit = 0x40000000;
    static constexpr std::int32_t shapedBit = std::int32_t(0x80000000);

    /// False for characters that show nothing and for those that no font has.
    bool HasGlyph() const { return charID != -1; }

    /// The same glyph moved to the right and upwards, with another advance.
    CharInformation CloneWithOffset(float dx, float dy, float advance) const
    {
        CharInformation clone = *this;
        clone.offsetX += dx;
        clone.offsetY -= dy;
        clone.advanceX = advance;
        clone.kerningScale = 0;
        return clone;
    }
};
