/*
 * Draws rectangles, lines and texts as quads laid over the screen. Each drawing method empties the
 * shared list of corners, fills it through AddCorner and hands it with one texture to DrawCorners.
 * Text and MeasureText run the same LayOut with different visitors, so that a measured size
 * matches what is drawn. The corners and the letters of a line are in static memory, so these
 * calls must not overlap.
 */
#include "engine/graphics/Overlay.h"

#include "engine/Utf8.h"
#include "engine/World.h"
#include "engine/graphics/Drawing.h"
#include "engine/graphics/Glyphs.h"
#include "engine/graphics/Material.h"
#include "engine/graphics/Screen.h"
#include "engine/graphics/Texture.h"
#include "engine/text/Bidi.h"

namespace
{

// Relative to the size of letters.
constexpr float lineHeight = 1.2f;
constexpr float baseLine = 0.95f; ///< below the top of the line

Global<Ref<Material>> overlayMaterial;
std::vector<Vertex> corners; ///< of what is being drawn; kept for its memory

void AddCorner(Vector2 position, Vector2 uv, Color color)
{
    // Pixels count downwards from the top, the result upwards from 0 to 1: with a height of 720, y
    // = 180 becomes 0.75.
    const Vector3 inScreen{position.x / Screen::width, 1 - position.y / Screen::height, 0};
    corners.push_back({.position = inScreen, .color = color, .uv = uv});
}

void AddRectangle(Rect area, Rect uv, Color color)
{
    AddCorner({area.x, area.y}, {uv.x, uv.y}, color);
    AddCorner({area.GetRight(), area.y}, {uv.GetRight(), uv.y}, color);
    AddCorner({area.GetRight(), area.GetTop()}, {uv.GetRight(), uv.GetTop()}, color);
    AddCorner({area.x, area.GetTop()}, {uv.x, uv.GetTop()}, color);
}

void DrawCorners(Texture* texture)
{
    if (!*overlayMaterial)
        overlayMaterial = &World::CreateAsset<Material>(*Shader::Find("Overlay"));
    Material& material = **overlayMaterial;
    // Set even when null: the material is shared, and would otherwise keep the texture of the call
    // before.
    material.SetTexture("_MainTex", texture);
    Drawing::SetTarget(nullptr, {0, 0, float(Screen::width), float(Screen::height)});
    Drawing::SetFlatView();
    Drawing::Quads(corners, material);
}

/// The letters of a line from left to right, those of Arabic in the forms in which they are joined. Valid until the next call.
std::u32string_view GetLetters(std::string_view line)
{
    constexpr char32_t firstFromRight = 0x590;
    static std::u32string letters;
    letters.clear();
    for (std::size_t i = 0; i < line.size();)
        letters += NextCodePoint(line, i);
    if (std::ranges::any_of(letters, [](char32_t each) { return each >= firstFromRight; }))
        Bidi::ShapeArabic(letters, ParagraphDirection::Neutral, true);
    return letters;
}

/// Calls visit(glyph, pen) for each letter, with the pen on its base line. Returns the size of the text.
template<class Visit>
Vector2 LayOut(std::string_view text, const Overlay::TextStyle& style, Visit visit)
{
    Vector2 size;
    // An empty text still counts as a line, and so does what follows a final '\n': "a\n" at size
    // 20 is 2 * 24 = 48 pixels high.
    for (std::size_t begin = 0; begin <= text.size();) {
        const std::size_t end = std::min(text.find('\n', begin), text.size());
        Vector2 pen{0, size.y + baseLine * style.size};
        for (const char32_t codePoint : GetLetters(text.substr(begin, end - begin))) {
            const Glyphs::Glyph& glyph = Glyphs::Get(codePoint, style.size, style.bold);
            visit(glyph, pen);
            pen.x += glyph.advance;
        }
        size = {std::max(size.x, pen.x), size.y + lineHeight * style.size};
        begin = end + 1;
    }
    return size;
}

} // namespace

void Overlay::Rectangle(Rect area, Color color, Texture* texture)
{
    corners.clear();
    // The negative height turns the picture over: the upper edge gets v = 1, the lower one 1 - 1 =
    // 0.
    AddRectangle(area, {0, 1, 1, -1}, color);
    DrawCorners(texture);
}

void Overlay::Line(Vector2 from, Vector2 to, Color color, float width)
{
    const Vector2 way = Normalize(to - from);
    // For a line from (0, 0) to (10, 0) of width 2, this is (0, 1), and the corners lie at y = -1
    // and y = 1.
    const Vector2 side = Vector2{-way.y, way.x} * (width / 2);
    corners.clear();
    for (const Vector2 corner : {from - side, from + side, to + side, to - side})
        AddCorner(corner, {}, color);
    DrawCorners(nullptr);
}

void Overlay::Text(std::string_view text, Vector2 upperLeft, const TextStyle& style)
{
    corners.clear();
    LayOut(text, style, [&](const Glyphs::Glyph& glyph, Vector2 pen) {
        const Vector2 corner = upperLeft + pen + glyph.area.GetMinimum();
        // Rounded for drawing alone; the pen keeps its fractions, so that errors don't add up
        // along the line.
        AddRectangle({std::round(corner.x), std::round(corner.y), glyph.area.width, glyph.area.height}, glyph.uv, style.color);
    });
    DrawCorners(&Glyphs::GetTexture());
}

Vector2 Overlay::MeasureText(std::string_view text, const TextStyle& style)
{
    return LayOut(text, style, [](const Glyphs::Glyph&, Vector2) {});
}
