// How lines become a mesh.

#include "engine/graphics/Material.h"
#include "engine/graphics/Mesh.h"
#include "engine/graphics/MeshRenderer.h"
#include "ui/framework/root/UIManager.h"
#include "ui/render/UIBorderDrawer.h"
#include "ui/render/UIPicture.h"
#include "ui/render/text/UITextBlock.h"

namespace
{

using Orientation = UITextBlock::TextOrientationType;
using Mapping = UITextBlock::TextureMappingType;
using Alignment = UITextBlock::TextHorizontalAlignmentType;

/// The text's own coordinates: along its lines, and from the first line to the last.
struct Frame {
    // Puts the pivot at the origin. For an element of 200 by 50 with its pivot in the middle, the
    // rectangle begins at (-100, -25). Turned to the right, the text sees a size of 50 by 200 and
    // its first line begins at the upper right corner, (100, -25).
    Frame(const UIElement& element, Orientation orientation) : orientation(orientation)
    {
        const Size whole = element.GetRenderSize();
        const Rect rect{-element.GetPivot().x * whole.width, -element.GetPivot().y * whole.height, whole.width, whole.height};
        const bool isTurned = orientation == Orientation::Right || orientation == Orientation::Left;
        size = isTurned ? Size{whole.height, whole.width} : whole;
        const bool beginsRight = orientation == Orientation::Right || orientation == Orientation::UpsideDown;
        const bool beginsBelow = orientation == Orientation::Left || orientation == Orientation::UpsideDown;
        corner = {rect.x + (beginsRight ? rect.width : 0), rect.y + (beginsBelow ? rect.height : 0)};
    }

    /// From the element's pivot, y downwards.
    Vector2 ToElement(Vector2 point) const
    {
        // Turns about the corner without changing lengths. With the corner (100, -25) and Right,
        // the text point (10, 5) becomes (95, -15): going along the line leads down, and going to
        // the next line leads left.
        switch (orientation) {
        case Orientation::Right:
            return {corner.x - point.y, corner.y + point.x};
        case Orientation::Left:
            return {corner.x + point.y, corner.y - point.x};
        case Orientation::UpsideDown:
            return corner - point;
        default:
            return corner + point;
        }
    }

    Orientation orientation;
    Size size;      ///< of the element
    Vector2 corner; ///< where the first line begins
};

/// A rectangle of the text, which may lean.
struct Quad {
    Rect rect;
    float topLean = 0; ///< to the right
    float bottomLean = 0;

    // The order is upper left, upper right, lower right, lower left as the text sees it.
    // GetCorners(Rect) keeps the same order, so corners and uvs can be paired by index.
    std::array<Vector2, 4> GetCorners(const Frame& frame) const
    {
        const float right = rect.x + rect.width, bottom = rect.y + rect.height;
        return {frame.ToElement({rect.x + topLean, rect.y}), frame.ToElement({right + topLean, rect.y}),
                frame.ToElement({right + bottomLean, bottom}), frame.ToElement({rect.x + bottomLean, bottom})};
    }
};

std::array<Vector2, 4> GetCorners(const Rect& rect)
{
    const float right = rect.x + rect.width, bottom = rect.y + rect.height;
    return {{{rect.x, rect.y}, {right, rect.y}, {right, bottom}, {rect.x, bottom}}};
}

/// Which part of a pattern a glyph shows that is spread over something larger.
Rect FindPart(const Rect& glyph, const Rect& whole)
{
    // A size of zero gives 0 instead of a division by zero, and parts that stick out are clamped
    // to the edge. A glyph at 50 with a width of 10, in a line from 0 to 200, gets left 0.25 and
    // width 0.05.
    const auto toPart = [](float place, float size) { return size > 0 ? std::clamp(place / size, 0.f, 1.f) : 0; };
    const float left = toPart(glyph.x - whole.x, whole.width), top = toPart(glyph.y - whole.y, whole.height);
    return {left, top, toPart(glyph.x + glyph.width - whole.x, whole.width) - left,
            toPart(glyph.y + glyph.height - whole.y, whole.height) - top};
}

/// The shader gets both coordinates in one number.
Vector2 Pack(Vector2 place, float scale)
{
    // Each coordinate becomes a whole number from 0 to 511, and x is moved up by 4096 so that the
    // two can't overlap. (0.5, 0) gives 255 * 4096 + 511 = 1044991. The largest result, 2093567,
    // is below 2^24, so a float holds it exactly. Coordinates outside 0 to 1 would break this.
    constexpr float steps = 511;
    return {std::trunc(place.x * steps) * 4096 + std::trunc((1 - place.y) * steps), scale};
}

/// The mesh that is being built. All texts share its memory.
class MeshLists
{
public:
    // Must come before the first Add of a text, because the lists still hold the previous one.
    // Clearing the vectors keeps their capacity.
    void Clear(std::size_t partCount, std::optional<UIClipper::Area> clipArea)
    {
        area = clipArea;
        vertices.clear();
        uvs.clear();
        patterns.clear();
        colors.clear();
        parts = partCount;
        triangles.resize(std::max(partCount, triangles.size())); // Texts with fewer parts leave the memory of the others.
        for (std::vector<int>& part : triangles)
            part.clear();
        unskewed = 0;
    }

    /// Uvs go downwards. The pattern is the part of one that the quad shows.
    void Add(std::size_t part, const std::array<Vector2, 4>& corners, const Rect& uv, Color color, const Rect* pattern = nullptr,
             float patternScale = 0)
    {
        // Taken before anything is added, as the indices of the quad count from here.
        const int first = int(vertices.size());
        const std::array<Vector2, 4> cornerUVs = GetCorners(uv);
        // Fills up with zeros for earlier quads that came without a pattern, so that the next
        // entries have the same index as their vertices.
        if (pattern)
            patterns.resize(vertices.size()); // Images have none.
        // Without an area the quad goes in whole. Here y and v are turned round, since the corners
        // and uvs come in downwards and the mesh has them upwards.
        if (!area) {
            for (std::size_t i = 0; i < 4; ++i) {
                vertices.push_back({corners[i].x, -corners[i].y, 0});
                uvs.push_back({cornerUVs[i].x, 1 - cornerUVs[i].y});
            }
            for (const int corner : {0, 1, 2, 2, 3, 0})
                triangles[part].push_back(first + corner);
            if (pattern)
                for (const Vector2 place : GetCorners(*pattern))
                    patterns.push_back(Pack(place, patternScale));
        } else {
            // The same corners are cut a second time with the pattern as uvs, which yields pattern
            // coordinates for the vertices that the cut leaves. Pack turns y round itself, so it
            // is turned here beforehand and the two cancel out.
            if (pattern)
                for (const Vector2 place : UIClipper::ClipVertices(corners, GetCorners(*pattern), *area).uvs)
                    patterns.push_back(Pack({place.x, 1 - place.y}, patternScale));
            const UIClipper::Clipped cut = UIClipper::ClipVertices(corners, cornerUVs, *area);
            vertices.insert(vertices.end(), cut.vertices.begin(), cut.vertices.end());
            uvs.insert(uvs.end(), cut.uvs.begin(), cut.uvs.end());
            for (const int corner : cut.triangles)
                triangles[part].push_back(first + corner);
        }
        // Only the vertices that were just added take this colour; resize leaves the earlier ones
        // alone. If nothing is left of a quad after cutting, nothing is added.
        colors.resize(vertices.size(), color);
    }

    /// Quads that are cut and skewed already.
    void Add(std::size_t part, const UIQuads& quads, Color color, const UIElement& element)
    {
        // Everything that waits for its skew has to get it now, because the mark moves past these
        // quads below. With 40 waiting vertices and 4 new ones, the first 40 are skewed and the
        // mark then stands at 44, so the new ones aren't skewed twice.
        Skew(element);
        const int first = int(vertices.size());
        vertices.insert(vertices.end(), quads.vertices.begin(), quads.vertices.end());
        uvs.insert(uvs.end(), quads.uvs.begin(), quads.uvs.end());
        for (const int corner : quads.triangles)
            triangles[part].push_back(first + corner);
        colors.resize(vertices.size(), color);
        unskewed = vertices.size();
    }

    void Skew(const UIElement& element)
    {
        // The mark isn't moved here. Whoever calls this must either move it, as Add does, or add
        // and skew nothing more, as at the end of BuildMesh; otherwise the same vertices would be
        // skewed again.
        if (element.GetSkew() != Vector2::zero)
            element.SkewVertices(element.GetSkew(), std::span(vertices).subspan(unskewed));
    }

    void Write(Mesh& mesh)
    {
        // Leaves the list either empty or as long as the vertices, also when images or the caret
        // came after the last glyph.
        if (!patterns.empty())
            patterns.resize(vertices.size());
        mesh.Clear();
        mesh.SetVertices(vertices);
        mesh.SetUvs(uvs);
        mesh.SetUvs2(patterns);
        mesh.SetColors(colors);
        // Counts the parts of this text and not the size of triangles, which can be larger after a
        // text with more parts.
        for (std::size_t part = 0; part < parts; ++part)
            mesh.SetTriangles(triangles[part], part);
    }

private:
    std::vector<Vector3> vertices;
    std::vector<Vector2> uvs;
    std::vector<Vector2> patterns;
    std::vector<Color> colors;
    std::vector<std::vector<int>> triangles; ///< of each part
    std::size_t parts = 0;
    std::size_t unskewed = 0;            ///< the first vertex that isn't skewed yet
    std::optional<UIClipper::Area> area; ///< by which quads are cut
};

/// Where a glyph lies in its texture: from 0 to 1, v downwards.
Rect FindUVs(const TextCodepoint& letter, const FontInformation& info)
{
    Rect uvs = info.GetUVs(letter.characterInfo);
    if (letter.Has(CharType::Emoji)) { // This is how the shader knows it, and where its second half is.
        // Only whole numbers are added, so the fractions still tell the place in the texture. Once
        // v is turned round in Add, a y between 0 and 1 ends up between 3 and 4.
        uvs.x += std::trunc(1024 / info.scaleW * (letter.characterInfo.uvW + 1));
        uvs.y -= 3;
    }
    return uvs;
}

// ---- How the pen moves, in pixels of the font

float Align(const UIFont* font, float advance)
{
    return !font || font->gridAlign == UIFont::GridAlignType::NoAlign ? advance : UIFont::CalcGridAlign(font->gridAlign, advance);
}

/// From a letter towards the one that follows.
float GetAdvanceBehind(const TextCodepoint& letter, const TextCodepoint& next, UIFont* font, UIFont::FontSpacing spacing)
{
    // Works with the font of the letter that is left behind, so it has to be called before the pen
    // changes to the font of the next one. A letter without a glyph takes no room.
    const CharInformation& glyph = letter.characterInfo;
    if (!font || !glyph.HasGlyph())
        return 0;
    const FontInformation& info = *font->GetFontInfo();
    // One half of a place of fixed width; GetAdvanceBefore gives the other. With a place of 20 and
    // a glyph of 8, the pen goes 6 before it and 14 behind it, together 20. There is no kerning in
    // this mode.
    if (spacing == UIFont::FontSpacing::ForcedProportional)
        return (info.maxCharacterWidth + glyph.w) / 2;
    const bool isFixed = spacing == UIFont::FontSpacing::ForcedProportionalNumericOnly && letter.Has(CharType::Digit);
    const float advance = isFixed ? (info.maxNumericWidth + glyph.w) / 2 : glyph.advanceX;
    return advance + (glyph.kerningScale != 0 ? font->GetKerning(glyph, next.character) : 0);
}

/// The rest of the way to it: letters of fixed width stand in the middle of their place, and the ink of the first one begins the line.
float GetAdvanceBefore(const TextCodepoint* previous, const TextCodepoint& letter, UIFont& font, UIFont::FontSpacing spacing)
{
    const CharInformation& glyph = letter.characterInfo;
    const FontInformation& info = *font.GetFontInfo();
    if (spacing == UIFont::FontSpacing::ForcedProportional)
        return (info.maxCharacterWidth - glyph.w) / 2;
    // The offset is taken off only where a row of digits begins; digits that follow another digit
    // are just centred in their place.
    if (spacing == UIFont::FontSpacing::ForcedProportionalNumericOnly && letter.Has(CharType::Digit))
        return (info.maxNumericWidth - glyph.w) / 2 - (previous && previous->Has(CharType::Digit) ? 0 : info.maxNumericOffsetX);
    // The glyph is later drawn at the pen plus offsetX, so going back by offsetX puts its left
    // edge exactly at the start of the line.
    return previous ? 0 : -glyph.offsetX;
}

} // namespace

/// What a mesh is made of.
struct UITextBlock::MeshBuild {
    MeshLists& lists;
    UIClipper::ClipStatus status;
    Frame frame;
    bool hasPattern;
    float strength; ///< of colours, as the shader wants them
    // Parts are ordered as images, one for each atlas, then the text, then its further layers,
    // then the caret. That makes the number of image parts the index of the text.
    std::size_t textPart;
    std::size_t caretPart; ///< the last one, if there is a caret
    Rect line = {};        ///< that is being built

    /// What is added when all letters are there.
    std::vector<std::pair<const TextCodepoint*, Rect>>& images;
    Vector2 caret = {};
    std::size_t caretFormat = 0;

    /// Over what the pattern is spread that fills a glyph.
    Rect GetPatternArea(const UITextBlock& block, const Rect& glyph) const
    {
        // With Character the area is the glyph itself, so FindPart returns the whole pattern. Line
        // relies on the line that BuildLine stored before its first glyph.
        const auto choose = [&](Mapping mapping) {
            return mapping == Mapping::Character ? glyph
                   : mapping == Mapping::Line    ? line
                                                 : Rect{0, 0, frame.size.width, frame.size.height};
        };
        // Justified lines are as wide as the whole text.
        const bool isJustified = block.textHorizontalAlignment == Alignment::Justify && block.horizontalMapping == Mapping::Line;
        // Across and down are chosen separately, so a pattern can run along one line and still be
        // spread over the height of the whole text.
        const Rect across = choose(isJustified ? Mapping::Paragraph : block.horizontalMapping), down = choose(block.verticalMapping);
        return {across.x, down.y, across.width, down.height};
    }
};

void UITextBlock::BuildMesh(UIClipper::ClipStatus status)
{
    if (!drawing.CanBeSeen(status) || lineInfo.empty() || !fontStyle) {
        drawing.End();
        EndParts();
        return;
    }
    Mesh& mesh = drawing.Begin(castShadows, receiveShadows);
    // Has to come before the build is set up: the index of the text is the number of image parts,
    // and BuildImage looks its atlas up among them.
    FindImageParts();
    const std::size_t partCount = ShowMaterial();

    // Kept from one call to the next to save allocations, so only one text can be built at a time.
    // The pointers in images lead into the letters of this text and are of no use after the call.
    static MeshLists lists;
    static std::vector<std::pair<const TextCodepoint*, Rect>> images;
    images.clear();
    lists.Clear(partCount, status == UIClipper::ClipStatus::Partial
                               ? std::optional(UIClipper::ConvertClipPolygonToClipSpace(*this, UIClipper::GetClipPolygon()))
                               : std::nullopt);
    const Material* shown = drawing.GetMaterial();
    // Shaders of pictures have all colours at half strength.
    const bool isPicture = shown && !shown->HasProperty("_Color") && shown->HasProperty("_TintColor");
    MeshBuild build{.lists = lists,
                    .status = status,
                    .frame = {*this, textOrientation},
                    .hasPattern = shown && shown->HasProperty("_UV2s"),
                    .strength = isPicture ? 0.5f : 1,
                    .textPart = imageParts.size(),
                    .caretPart = partCount - 1,
                    .images = images};
    float y = 0;
    if (textVerticalAlignment != TextVerticalAlignmentType::Top) {
        // What the lines leave free goes above them: a height of 100 with lines of 60 gives 40 at
        // the bottom and 20 in the centre. If the lines are higher than the element, y is negative
        // and the text begins above it.
        y = build.frame.size.height - GetLinesSize().height;
        if (textVerticalAlignment == TextVerticalAlignmentType::Center)
            y /= 2;
    }
    for (const TextLineInfo& line : lineInfo) {
        BuildLine(line, y, build);
        y += line.height;
    }
    for (const auto& [letter, rect] : images)
        BuildImage(*letter, rect, build);
    if (caretCursor)
        BuildCaret(build);
    // Once all quads are there, and before they are written. Letters and plain images are cut
    // unskewed in Add and get their skew only here, or earlier when a ready-made picture is added.
    lists.Skew(*this);
    lists.Write(mesh);
    // Further layers draw the same vertices again with the indices of the text. With 2 images, 3
    // layers and a caret, the text is part 2, the caret part 5, and parts 3 and 4 are copies.
    // Without a caret, caretPart is 4 and is itself a layer, hence the 1. Must follow Write, which
    // leaves these parts empty.
    const std::size_t afterText = build.caretPart + (caretCursor ? 0 : 1);
    for (std::size_t layer = build.textPart + 1; layer < afterText; ++layer)
        mesh.SetTriangles(mesh.GetTriangles(build.textPart), layer);
}

UITextBlock::TextHorizontalAlignmentType UITextBlock::GetResolvedAlignment() const
{
    // Bidirectional follows the direction of the text, while the other two follow that of the
    // language. Justify comes back unchanged.
    switch (textHorizontalAlignment) {
    case Alignment::Bidirectional:
        return baseRTL ? Alignment::Right : Alignment::Left;
    case Alignment::LeftDirectional:
        return rtlLanguage ? Alignment::Right : Alignment::Left;
    case Alignment::RightDirectional:
        return rtlLanguage ? Alignment::Left : Alignment::Right;
    default:
        return textHorizontalAlignment;
    }
}

void UITextBlock::BuildLine(const TextLineInfo& line, float top, MeshBuild& build)
{
    const std::span<const TextCodepoint> letters = GetTextCodepointsDisplay();
    const Alignment alignment = GetResolvedAlignment();
    // Negative for a line that is wider than the element; centred lines then stick out on both
    // sides and right-aligned ones on the left.
    const float free = build.frame.size.width - line.width;
    auto [start, gap] = std::pair(alignment == Alignment::Center ? free / 2 : alignment == Alignment::Right ? free : 0, 0.f);
    // Only lines with lineBreak are stretched. Other justified lines keep a start and gap of 0 and
    // so stand at the left.
    if (alignment == Alignment::Justify && line.lineBreak)
        std::tie(start, gap) = JustifyLine(line, build.frame.size.width);
    const float baseLine = top + line.yAdjust * calculatedScale;
    const float italicScale = fontStyle->font.italicStyle / 100;
    // The last letter in the order of the line list, which need not be the last one displayed. It
    // is therefore recognised below by textStart and not by its index.
    const TextCodepoint* last = caretCursor && &line == &lineInfo.back() && line.endIndex >= line.startIndex
                                    ? &textCodepointsLineInfo[std::size_t(line.endIndex)]
                                    : nullptr;

    float pen = start;
    float caret = start; // Behind the last letter.
    // No letter has this format yet, so the first one fetches its font. Until then the scale is 0
    // and the pen can't move.
    int format = -1;
    UIFont* font = nullptr;
    float scale = 0;
    const TextCodepoint* previous = nullptr;
    build.line = {start, top, line.width, line.height};
    // Aligned in pixels of the font first and scaled afterwards; the other way round, the steps
    // would no longer fit the grid of the font.
    const auto move = [&](float advance) { pen += Align(font, advance) * scale; };
    for (int i = line.startIndex; i <= line.endIndex; previous = &letters[i++]) {
        const TextCodepoint& letter = letters[i];
        const CharInformation& glyph = letter.characterInfo;
        float advance = previous ? GetAdvanceBehind(*previous, letter, font, fontSpacing) : 0;
        if (format != letter.format) {
            // The way behind the previous letter still belongs to its own font and scale, so it is
            // gone before these change. The exchange leaves 0, which keeps it from being added
            // again below.
            move(std::exchange(advance, 0.f));
            format = letter.format;
            font = GetFont(textFormats[format]);
            scale = calculatedScale * textFormats[format].scale;
        }
        // Such a letter still becomes the previous one, so the letter after it no longer counts as
        // the first of the line.
        if (!font || !glyph.HasGlyph()) {
            move(advance);
            continue;
        }
        const bool isItalic = textFormats[format].formatFlags & FormatFlags::Italic;
        move(advance + GetAdvanceBefore(previous, letter, *font, fontSpacing));
        // Takes back the offset of this mark and uses the smallest one of the marks at the start
        // instead. At a scale of 1, with offsets of -6 and -8, the pen goes from 6 to 8 behind the
        // start, so a second mark at the same pen position doesn't stick out on the left.
        if (!previous && letter.Has(CharType::Mark))
            pen -= GetMarksOffset(line) * calculatedScale - glyph.offsetX * scale;
        // A slanted glyph has its foot moved to the left below the base line; this moves the pen
        // right to make up for it.
        if (!previous && isItalic)
            pen += (glyph.h + glyph.offsetY) * scale * italicScale;
        // In text that runs to the left, at odd embedding levels, the caret stands to the left of
        // the letter, so its own width is taken off. Otherwise it stands where the letter's
        // advance ends.
        if (last && letter.textStart == last->textStart) {
            const float caretWidth = caretCursor->width * scale * UIManager::GetDefinitionScalar();
            caret = pen + (letter.embeddingLevel % 2 != 0 ? -caretWidth : glyph.advanceX * scale);
        }
        if (letter.Has(CharType::WhiteSpace)) {
            // The space's own width isn't added here; it follows with the next letter through
            // GetAdvanceBehind.
            if (IsGap(letter, previous))
                pen += gap;
            continue;
        }
        const Rect rect{pen + glyph.offsetX * scale, baseLine + glyph.offsetY * scale, glyph.w * scale, glyph.h * scale};
        if (letter.character == TextMarkup::specialImageChar)
            build.images.emplace_back(&letter, rect);
        else if (letter.IsDrawn())
            BuildGlyph(letter, rect, *font, build);
    }
    // Each line overwrites this, so the caret ends up on the last one. A line without letters
    // leaves it at the start, with the first format.
    build.caret = {caret, baseLine};
    build.caretFormat = std::size_t(std::max(format, 0));
}

bool UITextBlock::IsGap(const TextCodepoint& letter, const TextCodepoint* previous) const
{
    // Only the first space of a row counts, so "a", three spaces and "b" make one gap. JustifyLine
    // counts with this same rule, so the gaps that BuildLine widens match those counted between
    // the seen letters.
    return letter.Has(CharType::WhiteSpace) && previous && !previous->Has(CharType::WhiteSpace) &&
           !(GetFormat(letter).formatFlags & FormatFlags::NoBreak);
}

std::pair<float, float> UITextBlock::JustifyLine(const TextLineInfo& line, float width) const
{
    const std::span<const TextCodepoint> letters =
        GetTextCodepointsDisplay().subspan(std::size_t(line.startIndex), std::size_t(line.endIndex + 1 - line.startIndex));
    const auto isSeen = [](const TextCodepoint& letter) { return !letter.Has(CharType::WhiteSpace); };
    const auto first = std::ranges::find_if(letters, isSeen);
    // A line that is empty or has nothing but spaces starts at 0 and has no gap.
    if (first == letters.end())
        return {};
    // Points one past the last seen letter, so end[-1] is that letter.
    const auto end = std::find_if(letters.rbegin(), letters.rend(), isSeen).base();
    const auto measure = [this](std::span<const TextCodepoint> spaces) {
        float sum = 0;
        for (const TextCodepoint& space : spaces)
            if (UIFont* font = GetFont(GetFormat(space)))
                sum += font->GetCharacterAdvance(space, nullptr, fontSpacing) * calculatedScale * GetFormat(space).scale;
        return sum;
    };
    const float before = first != letters.begin() ? measure({letters.begin(), first}) + StartAdjust(*first) : 0;
    const float behind = end != letters.end() ? measure({end, letters.end()}) - EndAdjust(end[-1]) : 0;
    int gaps = 0;
    for (auto letter = first + 1; letter < end; ++letter)
        gaps += int(IsGap(*letter, &letter[-1]));
    // Spaces at the edges hang over them, so that seen letters touch both sides. With a width of
    // 200, a line of 180, 5 before, 5 behind and 3 gaps, the line starts at -5 and each gap grows
    // by (200 - 180 + 10) / 3 = 10. Without gaps nothing is stretched.
    return {-before, gaps > 0 ? (width - line.width + before + behind) / float(gaps) : 0};
}

void UITextBlock::BuildGlyph(const TextCodepoint& letter, const Rect& rect, UIFont& font, const MeshBuild& build) const
{
    const CharInformation& glyph = letter.characterInfo;
    const TextFormat& format = GetFormat(letter);
    const float lean = format.formatFlags & FormatFlags::Italic ? GetItalicScale() * format.scale : 0;
    // Leans about the base line, from which offsetY is measured downwards. With an offsetY of -20,
    // a height of 25 and a lean of 0.2, the top goes 4 to the right and the bottom 1 to the left.
    const Quad quad{.rect = rect, .topLean = -glyph.offsetY * lean, .bottomLean = -(glyph.h + glyph.offsetY) * lean};
    const Rect uvs = FindUVs(letter, *font.GetFontInfo());
    const Color color = format.color * build.strength;
    if (build.hasPattern) {
        const Rect pattern = FindPart(rect, build.GetPatternArea(*this, rect));
        build.lists.Add(build.textPart, quad.GetCorners(build.frame), uvs, color, &pattern, calculatedScale * format.scale);
    } else {
        build.lists.Add(build.textPart, quad.GetCorners(build.frame), uvs, color);
    }
}

float UITextBlock::GetMarksOffset(const TextLineInfo& line) const
{
    const std::span<const TextCodepoint> letters = GetTextCodepointsDisplay();
    float smallest = std::numeric_limits<float>::max();
    // Takes the first letter whatever it is, then goes on only as long as marks follow. BuildLine
    // asks only when the first letter has a glyph, so the maximum never comes back from there.
    for (int i = line.startIndex; i <= line.endIndex && (i == line.startIndex || letters[i].Has(CharType::Mark)); ++i)
        if (letters[i].characterInfo.HasGlyph())
            smallest = std::min(smallest, letters[i].characterInfo.offsetX * GetFormat(letters[i]).scale);
    return smallest;
}

// ---- What isn't a letter

void UITextBlock::FindImageParts()
{
    std::size_t count = 0;
    for (const TextTokenInfo& image : textTokenInfo) {
        const auto isSame = [&](const ImagePart& part) { return part.atlas == image.atlas; };
        // Only the first count entries belong to this run; those behind them are left from the
        // last one and are overwritten in turn. Atlases A, B, A give two parts.
        if (!image.atlas || std::any_of(imageParts.begin(), imageParts.begin() + std::ptrdiff_t(count), isSame))
            continue;
        if (count == imageParts.size())
            imageParts.emplace_back();
        imageParts[count++].atlas = image.atlas;
    }
    imageParts.resize(count);
}

void UITextBlock::BuildImage(const TextCodepoint& letter, const Rect& rect, const MeshBuild& build)
{
    const auto image = std::ranges::find(textTokenInfo, std::int32_t(letter.textStart), &TextTokenInfo::letter);
    const auto picture = image == textTokenInfo.end() ? std::nullopt : UIPicture::FromSprite(image->atlas, image->token);
    // Nothing is drawn, and the rectangle of the token stays as it was.
    if (!picture)
        return;
    const std::size_t part = std::size_t(std::ranges::find(imageParts, image->atlas, &ImagePart::atlas) - imageParts.begin());
    const Color color = (image->isColourised ? GetFormat(letter).color : Color::white) * 0.5f;
    const std::array<Vector2, 4> corners = Quad{rect}.GetCorners(build.frame);
    // In turned text the first corner needn't be the upper left one of the element. Corners 0 and
    // 2 lie opposite each other, so they are enough to find the upright rectangle.
    const auto [left, right] = std::minmax(corners[0].x, corners[2].x);
    const auto [top, bottom] = std::minmax(corners[0].y, corners[2].y);
    image->rect = {left, top, right - left, bottom - top};

    const SpriteInfo& info = *picture->info;
    const SpriteUVs& uvs = *picture->uvs;
    if (image->isNineSlice) {
        const RectOffset border = image->atlas->GetBorderSizeInPixels(info, uvs);
        // Never smaller than its borders, which would overlap otherwise. With borders of 12 and
        // 12, an image 20 high becomes 24 high and moves up by 2 to stay centred on its line;
        // extra width goes to the right.
        const float width = std::max(image->rect.width, float(border.left + border.right));
        const float height = std::max(image->rect.height, float(border.top + border.bottom));
        const Rect outer{image->rect.x, image->rect.y - (height - image->rect.height) / 2, width, height};
        const UIBorderDrawer drawer{.outer = outer, .border = border, .fill = true, .color = color, .sprite = info, .uvs = uvs};
        // These quads come from the upright rectangle and are cut by the drawer according to the
        // status, so they take the Add that neither cuts nor skews them.
        build.lists.Add(part, drawer.Build(*this, build.status), color, *this);
    } else if (info.mirrorHorizontally || info.mirrorVertically) {
        build.lists.Add(part, picture->Build(*this, build.status, image->rect), color, *this);
    } else {
        // Uses the turned corners, so a plain image turns with the text. It is cut in Add and
        // skewed later, together with the letters.
        build.lists.Add(part, corners, {uvs.left, uvs.top, uvs.GetWidth(), uvs.GetHeight()}, color);
    }
}

void UITextBlock::BuildCaret(const MeshBuild& build) const
{
    const TextFormat& format = textFormats[build.caretFormat];
    UIFont* font = GetFont(format);
    if (!font)
        return;
    const float scale = calculatedScale * format.scale;
    const float unit = scale * UIManager::GetDefinitionScalar();
    const float capHeight = scale * font->GetFontInfo()->tmCapHeight;
    // Added above and below alike. With capitals 30 high and 5 around, the caret begins 35 above
    // the base line and is 40 high; at a lean of 0.2 its top goes 7 to the right and its bottom 1
    // to the left, as with italic letters.
    const float around = unit * (caretCursor->height + (materialOutline ? font->outlineSize : 0));
    const float lean = format.formatFlags & FormatFlags::Italic ? font->italicStyle / 100 : 0;
    const Quad quad{.rect = {build.caret.x, build.caret.y - capHeight - around, unit * caretCursor->width, capHeight + 2 * around},
                    .topLean = (capHeight + around) * lean,
                    .bottomLean = -around * lean};
    build.lists.Add(build.caretPart, quad.GetCorners(build.frame), {}, Color::white * 0.5f);
}

std::span<const TextCodepoint> UITextBlock::GetTextCodepointsDisplay() const
{
    // The indices of a line are used on either list, so both must have their lines at the same
    // places.
    return hasRTL ? textCodepointsDisplay : textCodepointsLineInfo;
}

std::optional<Rect> UITextBlock::GetTextTokenRect(int token) const
{
    // An unknown token gives no rectangle. A known one gives what BuildImage stored last, measured
    // from the pivot with y downwards, so it is only as recent as the last mesh in which the image
    // was built.
    if (token < 0 || token >= int(textTokenInfo.size()))
        return std::nullopt;
    return textTokenInfo[std::size_t(token)].rect;
}
