#include "engine/graphics/Glyphs.h"

#include <ft2build.h>
#include FT_FREETYPE_H

#include "engine/Log.h"
#include "engine/World.h"
#include "engine/graphics/Texture.h"

namespace
{

constexpr const char* fontFiles[] = {"/usr/share/fonts/truetype/dejavu/DejaVuSans.ttf",
                                     "/usr/share/fonts/truetype/dejavu/DejaVuSans-Bold.ttf"};
constexpr int textureSide = 1024;

Ref<Texture2D> texture;
std::map<std::tuple<char32_t, int, bool>, Glyphs::Glyph> glyphs;
// The texture is filled row by row.
int nextX = 0, nextY = 0, rowHeight = 0;

/// Null if the font is missing.
FT_Face OpenFont(bool bold)
{
    static const FT_Library library = [] {
        FT_Library made = nullptr;
        FT_Init_FreeType(&made);
        return made;
    }();
    FT_Face face = nullptr;
    if (FT_New_Face(library, fontFiles[bold], 0, &face) != 0)
        Log::Error(fmt::format("The font {} is missing, so some texts can't be shown.", fontFiles[bold]));
    return face;
}

FT_Face GetFont(bool bold)
{
    static const FT_Face fonts[] = {OpenFont(false), OpenFont(true)};
    return fonts[bold];
}

void Empty()
{
    glyphs.clear();
    nextX = nextY = rowHeight = 0;
}

Vector2 FindPlace(int width, int height)
{
    if (nextX + width > textureSide) {
        nextX = 0;
        nextY += std::exchange(rowHeight, 0);
    }
    if (nextY + height > textureSide)
        Empty(); // The letters already laid out show wrongly for one frame.
    rowHeight = std::max(rowHeight, height + 1);
    return {float(std::exchange(nextX, nextX + width + 1)), float(nextY)};
}

Glyphs::Glyph Make(char32_t codePoint, int size, bool bold)
{
    const FT_Face font = GetFont(bold);
    if (!font || FT_Set_Pixel_Sizes(font, 0, size) != 0 || FT_Load_Char(font, codePoint, FT_LOAD_RENDER) != 0)
        return {};
    const FT_GlyphSlot slot = font->glyph;
    const int width = int(slot->bitmap.width), height = int(slot->bitmap.rows);
    const Vector2 place = FindPlace(width, height);
    Glyphs::GetTexture().SetPixels(int(place.x), int(place.y), width, height, {slot->bitmap.buffer, std::size_t(width) * height});
    constexpr float texel = 1.f / textureSide;
    return {.area = {float(slot->bitmap_left), float(-slot->bitmap_top), float(width), float(height)},
            .uv = {place.x * texel, place.y * texel, width * texel, height * texel},
            .advance = slot->advance.x / 64.f};
}

} // namespace

const Glyphs::Glyph& Glyphs::Get(char32_t codePoint, int size, bool bold)
{
    GetTexture(); // When it is new, no letter is in it.
    const std::tuple key(codePoint, size, bold);
    const auto known = glyphs.find(key);
    if (known != glyphs.end())
        return known->second;
    const Glyph glyph = Make(codePoint, size, bold);
    return glyphs[key] = glyph;
}

Texture2D& Glyphs::GetTexture()
{
    if (!texture) {
        Empty();
        texture = &World::CreateAsset<Texture2D>(textureSide, textureSide, Texture2D::Format::Alpha);
    }
    return *texture;
}
