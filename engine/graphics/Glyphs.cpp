/*
 * Draws letters when they are first asked for, and remembers where in one shared texture each of
 * them lies. Get looks in the map; on a miss Make draws the letter, FindPlace reserves its place
 * and the pixels are copied there. The map, the texture and the filling position must agree, so a
 * new or full texture starts again through Empty.
 */
#include "engine/graphics/Glyphs.h"

#include "engine/Log.h"
#include "engine/World.h"
#include "engine/graphics/Texture.h"
#include "engine/text/FontFile.h"
#include "engine/text/GlyphPicture.h"

namespace
{

constexpr const char* fontFiles[] = {"NotoSans-Regular.ttf", "NotoSans-Bold.ttf"};
constexpr int textureSide = 1024;

Ref<Texture2D> texture;
std::map<std::tuple<char32_t, int, bool>, Glyphs::Glyph> glyphs;
// The texture is filled row by row.
int nextX = 0, nextY = 0, rowHeight = 0;

/// Null if the font is missing.
const FontFile* GetFont(bool bold)
{
    // Runs once, at the first letter, so a missing font is logged a single time.
    static const std::array<std::shared_ptr<FontFile>, 2> fonts = [] {
        std::array<std::shared_ptr<FontFile>, 2> found;
        for (std::size_t i = 0; i < found.size(); ++i)
            if (!(found[i] = FontFile::FindInSystem(fontFiles[i])))
                Log::Error(fmt::format("The font {} is missing, so some texts can't be shown.", fontFiles[i]));
        return found;
    }();
    return fonts[bold].get();
}

void Empty()
{
    // References that Get returned earlier end here. The pixels stay until new letters cover them.
    glyphs.clear();
    nextX = nextY = rowHeight = 0;
}

Vector2 FindPlace(int width, int height)
{
    // With nextX at 1010, a letter 20 wide would end at 1030, beyond 1024, so it opens a new row
    // below the tallest letter of this one.
    if (nextX + width > textureSide) {
        nextX = 0;
        nextY += std::exchange(rowHeight, 0);
    }
    if (nextY + height > textureSide)
        Empty(); // The letters already laid out show wrongly for one frame.
    // The extra pixel here and in the next line keeps neighbours apart.
    rowHeight = std::max(rowHeight, height + 1);
    return {float(std::exchange(nextX, nextX + width + 1)), float(nextY)};
}

Glyphs::Glyph Make(char32_t codePoint, int size, bool bold)
{
    const GlyphPicture picture = DrawGlyph(GetFont(bold), {.codePoint = codePoint}, {.size = size, .mode = GlyphMode::Hinted});
    const int width = picture.width, height = picture.height;
    std::vector<std::uint8_t> cover(std::size_t(width) * height);
    // Only the first of each two bytes in the picture goes into the alpha texture.
    for (std::size_t i = 0; i < cover.size(); ++i)
        cover[i] = picture.pixels[i * 2];
    const Vector2 place = FindPlace(width, height);
    Glyphs::GetTexture().SetPixels(int(place.x), int(place.y), width, height, cover);
    constexpr float texel = 1.f / textureSide;
    return {.area = {picture.bearingX, -picture.bearingY, float(width), float(height)},
            .uv = {place.x * texel, place.y * texel, width * texel, height * texel},
            .advance = picture.advance};
}

} // namespace

const Glyphs::Glyph& Glyphs::Get(char32_t codePoint, int size, bool bold)
{
    GetTexture(); // When it is new, no letter is in it.
    const std::tuple key(codePoint, size, bold);
    const auto known = glyphs.find(key);
    if (known != glyphs.end())
        return known->second;
    // Make comes before the map is touched, since it may empty the map.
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
