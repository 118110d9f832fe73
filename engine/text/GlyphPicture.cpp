/*
 * Draws a letter, cluster or emoji into a picture. DrawGlyph chooses the font and finds the glyphs
 * with their places, then takes one of three ways: DrawBitmap scales the colour bitmap of an
 * emoji, DrawDistances renders a distance field, and DrawLetter collects cover in layers and lets
 * DrawBehind add outline and shadow. The face has one size and one glyph slot, so the size is set
 * before outlines are loaded, and a single glyph's advance is read from the slot after drawing.
 * Layers, border and stroker are kept between calls, which rules out drawing on two threads at
 * once.
 */
#include "engine/text/GlyphPicture.h"

#include <ft2build.h>
#include FT_FREETYPE_H
#include FT_MODULE_H
#include FT_OUTLINE_H
#include FT_STROKER_H

#include "engine/Utf8.h"
#include "engine/text/FontFile.h"
#include "engine/text/Shaping.h"

namespace
{

constexpr float unit = 1 / 64.f; ///< FreeType's lengths are in these parts of a pixel
constexpr std::size_t mostGlyphs = 8;

/// A glyph of a cluster, with its place on the base line in pixels.
struct Placed {
    std::uint32_t glyph;
    float x;
    float y;
};

struct Cluster {
    std::vector<Placed> glyphs;
    float advance = 0;
};

/// The cover of the pixels of a rectangle, the top row first. x and top are those of its upper left corner, y upwards.
struct Layer {
    int x = 0, top = 0, width = 0, height = 0;
    std::vector<std::uint8_t> cover;

    static void AddSpan(int y, int count, const FT_Span* spans, void* self)
    {
        Layer& layer = *static_cast<Layer*>(self);
        // FreeType counts rows upwards, and top is the edge above the first one: with top 10 and
        // height 10, y 9 is row 0 and y 0 is row 9.
        const int row = layer.top - 1 - y;
        if (row < 0 || row >= layer.height)
            return;
        std::uint8_t* pixels = &layer.cover[std::size_t(row) * layer.width];
        for (const FT_Span& span : std::span(spans, count)) {
            // Cut off at both sides: with x -2 and width 10, a span at -4 of length 5 fills the
            // columns 0 to 2. The larger cover is kept, so overlapping glyphs neither overflow nor
            // wipe each other out.
            const int begin = std::max(span.x - layer.x, 0), end = std::min(span.x - layer.x + span.len, layer.width);
            for (int column = begin; column < end; ++column)
                pixels[column] = std::max(pixels[column], span.coverage);
        }
    }

    void Add(FT_Outline& outline)
    {
        FT_Raster_Params parameters{};
        parameters.flags = FT_RASTER_FLAG_AA | FT_RASTER_FLAG_DIRECT;
        parameters.gray_spans = AddSpan;
        parameters.user = this;
        FT_Outline_Render(FontFile::GetLibrary(), &outline, &parameters);
    }
};

/// An outline whose memory is used again.
class Border
{
public:
    ~Border() { FT_Outline_Done(FontFile::GetLibrary(), &outline); }

    /// Around all of the letter, that many pixels away.
    FT_Outline& Make(FT_Outline& letter, float distance)
    {
        static FT_Stroker stroker = [] {
            FT_Stroker made = nullptr;
            FT_Stroker_New(FontFile::GetLibrary(), &made);
            return made;
        }();
        FT_Stroker_Set(stroker, FT_Fixed(distance / unit), FT_STROKER_LINECAP_ROUND, FT_STROKER_LINEJOIN_ROUND, 0);
        // TrueType and PostScript outlines run in opposite directions, so which border lies
        // outside is asked for each letter.
        const FT_StrokerBorder side = FT_Outline_GetOutsideBorder(&letter);
        FT_UInt points = 0, contours = 0;
        if (FT_Stroker_ParseOutline(stroker, &letter, false) == 0)
            FT_Stroker_GetBorderCounts(stroker, side, &points, &contours);
        if (points > capacity || contours > contourCapacity) {
            FT_Outline_Done(FontFile::GetLibrary(), &outline);
            capacity = points * 2;
            contourCapacity = contours * 2;
            if (FT_Outline_New(FontFile::GetLibrary(), capacity, int(contourCapacity), &outline) != 0)
                throw std::bad_alloc();
        }
        // FT_Outline_New sets these to the full capacity, and the export appends behind what they
        // count, so they have to start from 0 each time.
        outline.n_points = 0;
        outline.n_contours = 0;
        if (points > 0)
            FT_Stroker_ExportBorder(stroker, side, &outline);
        return outline;
    }

private:
    FT_Outline outline{};
    FT_UInt capacity = 0;
    FT_UInt contourCapacity = 0;
};

Cluster ShapeCluster(const FontFile& font, std::string_view text, int size)
{
    std::u32string codePoints;
    for (std::size_t i = 0; i < text.size();)
        codePoints += NextCodePoint(text, i);
    const ScriptTag script = Shaping::GetScripts(codePoints, true).front();
    Cluster cluster;
    for (const ShapedGlyph& each : Shaping::Shape(codePoints, font, size, false, script)) {
        if (cluster.glyphs.size() < mostGlyphs)
            cluster.glyphs.push_back({each.glyph, cluster.advance + each.offsetX, each.offsetY});
        cluster.advance += each.advance;
    }
    return cluster;
}

/// Loads an outline, with its weight and width, at its place.
bool LoadOutline(FT_Face face, const Placed& placed, const GlyphLook& look)
{
    const int flags = look.mode == GlyphMode::Hinted ? FT_LOAD_DEFAULT : FT_LOAD_NO_HINTING;
    if (FT_Load_Glyph(face, placed.glyph, flags | FT_LOAD_NO_BITMAP) != 0 || face->glyph->format != FT_GLYPH_FORMAT_OUTLINE)
        return false;
    FT_Outline& outline = face->glyph->outline;
    // A bold design isn't thickened again. At 48 pixels Bold adds 48 * 64 / 24 = 128 units, which
    // is 2 pixels, and SemiBold adds 1 pixel.
    if (look.weight >= FontWeight::SemiBold && !(face->style_flags & FT_STYLE_FLAG_BOLD))
        FT_Outline_Embolden(&outline, FT_Pos(look.size / unit / (look.weight == FontWeight::Bold ? 24 : 48)));
    if (look.horizontalScale != 1) {
        const FT_Matrix narrower{FT_Fixed(look.horizontalScale * 0x10000), 0, 0, 0x10000};
        FT_Outline_Transform(&outline, &narrower);
    }
    // Comes after the narrowing, which would otherwise scale the place twice: x 10 at a scale of
    // 0.5 moves the glyph by 5 pixels, or 320 units.
    FT_Outline_Translate(&outline, FT_Pos(placed.x * look.horizontalScale / unit), FT_Pos(placed.y / unit));
    return true;
}

/// Where the ink is, in whole pixels.
FT_BBox GetInk(const FT_Outline& outline)
{
    FT_BBox box;
    FT_Outline_Get_CBox(&outline, &box);
    // Rounded outwards: -10 to 130 units become -1 to 3 pixels. The control box may be larger than
    // the ink but not smaller.
    return {box.xMin >> 6, box.yMin >> 6, (box.xMax + 63) >> 6, (box.yMax + 63) >> 6};
}

void Include(FT_BBox& box, const FT_BBox& other)
{
    box = {std::min(box.xMin, other.xMin), std::min(box.yMin, other.yMin), std::max(box.xMax, other.xMax), std::max(box.yMax, other.yMax)};
}

/// What lies behind a letter: its shadow is that of its outline, moved down.
void DrawBehind(GlyphPicture& picture, const Layer& outlined, bool hasOutline, float shadow)
{
    // A shadow of 1.25 takes 0.75 of the cover one row up and 0.25 of that two rows up.
    const int whole = int(shadow);
    const float part = shadow - whole;
    const auto coverAt = [&](int row, int column) { return row < 0 ? 0 : outlined.cover[std::size_t(row) * picture.width + column]; };
    std::size_t pixel = 1;
    for (int row = 0; row < picture.height; ++row) {
        for (int column = 0; column < picture.width; ++column, pixel += 2) {
            const int outline = hasOutline ? coverAt(row, column) : 0;
            int dark = 0;
            if (shadow > 0)
                dark = int(coverAt(row - whole, column) * (1 - part) + coverAt(row - whole - 1, column) * part);
            // Full outline gives (255 + 255 + 1) / 2 = 255, and full shadow without outline (255 +
            // 0 + 1) / 2 = 128, so the two share one byte.
            picture.pixels[pixel] = std::uint8_t((std::max(outline, dark) + outline + 1) / 2);
        }
    }
}

void DrawLetter(GlyphPicture& picture, FT_Face face, const Cluster& cluster, const GlyphLook& look)
{
    static Layer letter, outlined;
    static Border border;
    // Inside out, so that the first box included replaces it. If no glyph has ink it stays so, and
    // the picture remains empty, as for a space.
    constexpr FT_BBox nothing{std::numeric_limits<int>::max(), std::numeric_limits<int>::max(), std::numeric_limits<int>::min(),
                              std::numeric_limits<int>::min()};
    FT_BBox ink = nothing;
    for (const Placed& each : cluster.glyphs)
        if (LoadOutline(face, each, look) && face->glyph->outline.n_points > 0)
            Include(ink, GetInk(face->glyph->outline));
    if (ink.xMin >= ink.xMax || ink.yMin >= ink.yMax)
        return;

    // An outline of 1.5 gives a margin of 2. Ink from 0 to 10 both ways then makes a layer 14
    // wide, and with a shadow of 1.5 it is 16 high, the extra rows being at the bottom.
    const int margin = int(look.outline) + 1;
    letter.x = int(ink.xMin) - margin;
    letter.top = int(ink.yMax) + margin;
    letter.width = int(ink.xMax) + margin - letter.x;
    letter.height = letter.top - int(ink.yMin) + margin + int(std::ceil(look.shadow));
    letter.cover.assign(std::size_t(letter.width) * letter.height, 0);
    const bool hasBehind = look.outline > 0 || look.shadow > 0;
    // Copied while still blank, so both layers have the same place and size, on which DrawBehind
    // relies.
    if (hasBehind)
        outlined = letter;
    for (const Placed& each : cluster.glyphs) {
        if (cluster.glyphs.size() > 1 && !LoadOutline(face, each, look)) // A single one is still loaded.
            continue;
        FT_Outline& outline = face->glyph->outline;
        letter.Add(outline);
        if (hasBehind)
            outlined.Add(look.outline > 0 ? border.Make(outline, look.outline) : outline);
    }

    picture.width = letter.width;
    picture.height = letter.height;
    picture.bearingX = float(letter.x);
    picture.bearingY = float(letter.top);
    picture.pixels.resize(letter.cover.size() * 2);
    for (std::size_t i = 0; i < letter.cover.size(); ++i)
        picture.pixels[i * 2] = letter.cover[i];
    if (hasBehind)
        DrawBehind(picture, outlined, look.outline > 0, look.shadow);
}

/// Both bytes of a pixel are the distance.
void DrawDistances(GlyphPicture& picture, FT_Face face, const Placed& placed, const GlyphLook& look)
{
    // FreeType takes a spread from 2 to 32, so an outline of 0 still reaches 2 pixels. It is set
    // for the whole library, hence before each rendering.
    FT_Int reach = std::clamp(int(std::ceil(look.outline)), 2, 32);
    FT_Property_Set(FontFile::GetLibrary(), "sdf", "spread", &reach);
    const FT_GlyphSlot slot = face->glyph;
    if (!LoadOutline(face, placed, look) || slot->outline.n_points == 0 || FT_Render_Glyph(slot, FT_RENDER_MODE_SDF) != 0)
        return;
    picture.width = int(slot->bitmap.width);
    picture.height = int(slot->bitmap.rows);
    picture.bearingX = float(slot->bitmap_left);
    picture.bearingY = float(slot->bitmap_top);
    picture.pixels.reserve(std::size_t(picture.width) * picture.height * 2);
    for (int row = 0; row < picture.height; ++row)
        for (int column = 0; column < picture.width; ++column)
            picture.pixels.insert(picture.pixels.end(), 2, slot->bitmap.buffer[row * slot->bitmap.pitch + column]);
}

/// The mean colour of a part of a bitmap with colours that are multiplied by their alpha. It is no more so then.
std::array<std::uint8_t, 4> AverageColor(const FT_Bitmap& bitmap, int left, int top, int right, int bottom)
{
    std::array<unsigned, 4> sum{}; // Blue, green, red, alpha.
    for (int y = top; y < bottom; ++y)
        for (int x = left; x < right; ++x)
            for (int channel = 0; channel < 4; ++channel)
                sum[channel] += bitmap.buffer[y * bitmap.pitch + x * 4 + channel];
    // Dividing by the summed alpha undoes the multiplication: one opaque red pixel and one empty
    // one give red 255 * 255 / 255 = 255 and alpha 255 / 2 = 127, not a darker red. The 1 avoids
    // dividing by 0 where all is transparent.
    const unsigned alpha = std::max(sum[3], 1U), count = unsigned(right - left) * (bottom - top);
    const auto restore = [alpha](unsigned color) { return std::uint8_t(std::min(color * 255 / alpha, 255U)); };
    return {restore(sum[2]), restore(sum[1]), restore(sum[0]), std::uint8_t(sum[3] / count)};
}

/// Fonts have emoji in one size, much larger than texts are.
bool DrawBitmap(GlyphPicture& picture, FT_Face face, std::uint32_t glyph, int size)
{
    if (face->num_fixed_sizes == 0 || FT_Select_Size(face, 0) != 0 || FT_Load_Glyph(face, glyph, FT_LOAD_COLOR) != 0)
        return false;
    const FT_GlyphSlot slot = face->glyph;
    const FT_Bitmap& bitmap = slot->bitmap;
    // The last test that can fail. The picture is untouched until here, so after false DrawGlyph
    // can go on with an outline in the same one.
    if (bitmap.pixel_mode != FT_PIXEL_MODE_BGRA || face->size->metrics.y_ppem == 0)
        return false;
    const float scale = float(size) / face->size->metrics.y_ppem;
    const int sourceWidth = int(bitmap.width), sourceHeight = int(bitmap.rows);
    picture.width = int(std::ceil(sourceWidth * scale));
    picture.height = int(std::ceil(sourceHeight * scale));
    picture.isColored = true;
    picture.bearingX = slot->bitmap_left * scale;
    picture.bearingY = slot->bitmap_top * scale;
    picture.advance = slot->advance.x * unit * scale;
    const std::size_t half = std::size_t(picture.width) * picture.height * 2;
    picture.pixels.resize(half * 2);
    for (int y = 0; y < picture.height; ++y) {
        // Source rows are shared out without gaps: 10 rows over 4 give 0 to 2, 2 to 5, 5 to 7 and
        // 7 to 10, the end not included. The maximum leaves at least one row for each pixel when
        // the bitmap is enlarged.
        const int top = y * sourceHeight / picture.height, bottom = std::max((y + 1) * sourceHeight / picture.height, top + 1);
        for (int x = 0; x < picture.width; ++x) {
            const int left = x * sourceWidth / picture.width, right = std::max((x + 1) * sourceWidth / picture.width, left + 1);
            const auto color = AverageColor(bitmap, left, top, right, bottom);
            const std::size_t pixel = (std::size_t(y) * picture.width + x) * 2;
            std::copy_n(&color[0], 2, &picture.pixels[pixel]);
            std::copy_n(&color[2], 2, &picture.pixels[half + pixel]);
        }
    }
    return true;
}

/// Where an emoji has only an outline, it is white.
void MakeColored(GlyphPicture& picture)
{
    const std::size_t half = picture.pixels.size();
    picture.isColored = true;
    picture.pixels.resize(half * 2, 255);
    for (std::size_t i = 0; i < half; i += 2) {
        // The cover becomes alpha, and must be read before the next line overwrites it. What lay
        // behind the letter is dropped.
        picture.pixels[half + i + 1] = picture.pixels[i];
        picture.pixels[i] = picture.pixels[i + 1] = 255;
    }
}

} // namespace

GlyphPicture DrawGlyph(const FontFile* font, const GlyphChoice& choice, const GlyphLook& look)
{
    GlyphPicture picture;
    std::size_t start = 0;
    const char32_t first = choice.cluster.empty() ? choice.codePoint : NextCodePoint(choice.cluster, start);
    // A glyph number belongs to the given font, so it isn't looked up elsewhere. An emoji asks the
    // other fonts even if the given one has it, which puts the colour font first. If no font has
    // the character, glyph 0 of the given one is drawn, its sign for what is missing.
    if (choice.glyph == 0 && (choice.isEmoji || !font || !font->HasGlyph(first))) {
        if (const auto other = FindLastResort(first, choice.isEmoji); other && other.get() != font) {
            font = other.get(); // It stays open.
            picture.otherCapHeight = other->Measure(look.size).capHeight;
        }
    }
    if (!font || look.size <= 0)
        return picture;

    const FT_Face face = font->GetFace();
    Cluster cluster;
    if (choice.glyph == 0 && !choice.cluster.empty())
        cluster = ShapeCluster(*font, choice.cluster, look.size);
    else
        cluster.glyphs = {{choice.glyph != 0 ? choice.glyph : FT_Get_Char_Index(face, first), 0, 0}};
    if (cluster.glyphs.empty())
        return picture;
    if (choice.isEmoji && DrawBitmap(picture, face, cluster.glyphs[0].glyph, look.size)) {
        picture.otherCapHeight = 0; // Its size has nothing to do with that of letters.
        return picture;
    }
    // The face is shared and may still have another size, from an earlier letter or from
    // DrawBitmap.
    if (!FT_IS_SCALABLE(face) || FT_Set_Pixel_Sizes(face, 0, look.size) != 0)
        return picture;
    if (look.mode == GlyphMode::Distance)
        DrawDistances(picture, face, cluster.glyphs[0], look);
    else
        DrawLetter(picture, face, cluster, look);
    // Hinted advances are in 64ths of a pixel, the unhinted ones in 65536ths: 622592 is 9.5
    // pixels. Several glyphs keep the sum from ShapeCluster.
    if (cluster.glyphs.size() == 1)
        cluster.advance = look.mode == GlyphMode::Hinted ? face->glyph->advance.x * unit : face->glyph->linearHoriAdvance / 65536.f;
    picture.advance = cluster.advance * look.horizontalScale;
    if (choice.isEmoji)
        MakeColored(picture);
    return picture;
}
