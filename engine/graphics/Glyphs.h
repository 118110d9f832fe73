// Glyphs.h: the letters of the built-in font.
#pragma once

#include "engine/Math.h"

class Texture2D;

/// Drawn when they are first needed, and kept in one texture.
class Glyphs
{
public:
    struct Glyph {
        Rect area;     ///< around the pen on the base line, in pixels, y downwards
        Rect uv;       ///< its place in the texture, from its upper left corner
        float advance; ///< to the next letter
    };

    /// The size is that of a letter, in pixels.
    static const Glyph& Get(char32_t codePoint, int size, bool bold);
    static Texture2D& GetTexture();
};
