/*
 * Glyphs of system fonts are drawn into a buffer in memory, and its changed rows are copied to one
 * shared texture before a frame is drawn. MakeGlyph picks the font and the look, has the picture
 * drawn, finds a place for it and returns its measures. If there is no place, a countdown starts,
 * which EachFrame brings to its end. Then the atlas is emptied, the fonts forget their glyphs, and
 * last of all texts are told to ask again.
 */
#include "ui/render/text/UIFontManager.h"

#include "engine/Time.h"
#include "engine/graphics/Camera.h"
#include "engine/text/FontFile.h"
#include "ui/render/text/FontFallbacks.h"
#include "ui/render/text/UIFont.h"

namespace
{

// In SD; HD has twice as many pixels each way.
constexpr int longestSide = 4096;
constexpr int splitHeight = 40;

// Both are in frames.
constexpr int shortWait = 2;
constexpr int longWait = 60;

/// Leaves out the index of the fallback font.
constexpr std::uint32_t glyphMask = 0x00FFFFFF;

GlyphChoice ChooseGlyph(std::int32_t charID, const TextCodepoint& letter, std::string_view cluster)
{
    // A shaped glyph is already a number within its font, so there is no code point or cluster to
    // look up.
    if (charID & CharInformation::shapedBit)
        return {.glyph = std::uint32_t(charID) & glyphMask};
    return {.codePoint = char32_t(charID), .cluster = cluster, .isEmoji = letter.Has(CharType::Emoji)};
}

} // namespace

// ---- The texture

Texture2D& UIFontManager::GetFontAtlasTexture()
{
    if (!texture)
        CreateFontAtlas();
    return *texture;
}

void UIFontManager::SetAtlasFilterMode(Texture::Filter value)
{
    filter = value;
    if (texture)
        texture->SetFilter(filter);
}

void UIFontManager::ResetFontAtlas(int width, int height)
{
    // The texture isn't touched here. A scalar of 0 differs from the current one, so EachFrame
    // rebuilds an atlas that exists; otherwise the size waits for the first glyph.
    fontAtlasWidth = std::clamp(width, 1, longestSide);
    fontAtlasHeight = std::clamp(height, 1, longestSide);
    definitionScalar = 0;
}

void UIFontManager::CreateFontAtlas()
{
    // At an unchanged scalar the texture stays and only its contents are given up. With a scalar
    // of 2, 512 x 2048 becomes 1024 x 4096.
    if (!texture || definitionScalar != UIManager::GetDefinitionScalar()) {
        // Added with the first texture only. Later ones replace it under the same callback, which
        // would otherwise run several times a frame.
        if (!texture)
            Camera::beforeFrame->Add(Bind<&UIFontManager::Upload>(this));
        World::Destroy(texture);
        definitionScalar = UIManager::GetDefinitionScalar();
        texture = &World::CreateAsset<Texture2D>(int(fontAtlasWidth * definitionScalar), int(fontAtlasHeight * definitionScalar),
                                                 Texture2D::Format::RedGreen);
        texture->SetName("Glyph atlas");
        texture->SetFilter(filter);
    }
    const int width = texture->GetWidth(), height = texture->GetHeight();
    packer = ShelfPacker(width, height, int(splitHeight * definitionScalar));
    // Two bytes for each pixel, red and green.
    pixels.assign(std::size_t(width) * height * 2, 0);
    // The first entry covers both halves here, so that the next upload also wipes old glyphs from
    // the texture.
    changed = {Rows{0, height}, Rows{}};
}

void UIFontManager::WhenDestroyed()
{
    Camera::beforeFrame->Remove(Bind<&UIFontManager::Upload>(this));
    World::Destroy(texture);
}

void UIFontManager::Upload()
{
    if (!texture)
        return;
    const int width = texture->GetWidth();
    // With a range for each half, a new glyph near the bottom and one near the top don't cause all
    // rows between them to be copied.
    for (Rows& rows : changed) {
        const int count = rows.end - rows.begin;
        if (count > 0)
            texture->SetPixels(0, rows.begin, width, count,
                               std::span(pixels).subspan(std::size_t(rows.begin) * width * 2, std::size_t(count) * width * 2));
        rows = {};
    }
}

// ---- Glyphs

CharInformation UIFontManager::MakeGlyph(UIFont& font, std::int32_t charID, const TextCodepoint& letter, std::string_view cluster)
{
    // This comes first, because the packer and the pixels are only set up along with the texture.
    GetFontAtlasTexture();
    GlyphLook look = font.GetLook();
    if (letter.Has(CharType::KeepsAspect))
        look.horizontalScale = 1;
    const FontFile* file = font.file.get();
    float capHeight = 0; // Of another font than the text's own.
    // A fallback may name another font, another weight or both; what it leaves open stays as the
    // text's font has it.
    if (const auto fallback = letter.Has(CharType::FallbackFont) ? FontFallbacks::Get(letter.script) : std::nullopt) {
        if (fallback->font) {
            file = fallback->font;
            capHeight = file->Measure(look.size).capHeight;
        }
        if (fallback->weight != FontWeight::Default)
            look.weight = fallback->weight;
    }
    const GlyphPicture picture = DrawGlyph(file, ChooseGlyph(charID, letter, cluster), look);
    if (picture.otherCapHeight != 0)
        capHeight = picture.otherCapHeight;

    const FontInformation& info = *font.GetFontInfo();
    // Letters of another font are brought to the cap height of the text's own: 20 pixels against
    // 25 give 0.8. Coloured pictures keep their size.
    const float scale = capHeight != 0 && info.tmCapHeight != 0 && !picture.isColored ? info.tmCapHeight / capHeight : 1;
    // More space would tear joined letters apart, so only negative spacing counts for them. Below,
    // a glyph without an advance gets no spacing either, and doesn't move the pen.
    const float spacing = letter.Has(CharType::JoinsRight) ? std::min(font.spacingAdjustX, 0.f) : font.spacingAdjustX;
    CharInformation made{
        .charID = charID, .advanceX = picture.advance != 0 ? scale * (picture.advance + spacing) : 0, .kerningScale = scale};
    const int width = picture.width + 1, height = picture.height + 1; // A free pixel keeps neighbours apart.
    if (picture.width > 0) {
        made.w = scale * picture.width;
        made.h = scale * picture.height;
        made.offsetX = scale * picture.bearingX;
        made.offsetY = -scale * picture.bearingY;
        // Without a place the size and advance are returned all the same, so lines can be laid out
        // before the glyph can be shown.
        if (const auto place = FindPlace(picture.isColored ? 2 * width : width, height)) {
            Draw(picture, *place);
            made.uvX = float(place->x);
            // Rows count from the bottom, but uvY from the top, and the negative height runs back
            // up. In a texture 2048 high, row 100 and a height of 30 give 1948 and -30.
            made.uvY = float(texture->GetHeight() - place->y);
            made.uvW = std::int16_t(picture.width);
            made.uvH = std::int16_t(-picture.height);
        }
    }
    // Each digit is centred in the width of the widest: 12 pixels in 20 begin at 4. This replaces
    // the advance from above, spacing included.
    if (font.fixedWidthDigits && charID >= '0' && charID <= '9') {
        if (made.w > 0)
            made.offsetX = (info.maxNumericWidth - made.w) * 0.5f;
        made.advanceX = info.maxNumericWidth;
    }
    return made;
}

std::optional<ShelfPacker::Place> UIFontManager::FindPlace(int width, int height)
{
    const auto place = packer.Pack(width, height);
    if (!place)
        AskForPlace(width, height);
    return place;
}

void UIFontManager::AskForPlace(int width, int height)
{
    // If the texts in use need more than the atlas holds, to empty it once more would not help.
    const bool isHopeless = packer.IsTooLarge(width, height) || rebuiltFrame == Time::frameCount;
    // A countdown that already runs is enough, so atlasWasFull is sent once for it and not for
    // each glyph.
    if (isHopeless || delayedFontChanged >= 1)
        return;
    ForceDelayedFontChange();
    atlasWasFull->Broadcast("atlasWasFull");
}

void UIFontManager::Draw(const GlyphPicture& picture, ShelfPacker::Place place)
{
    const std::size_t rowSize = std::size_t(picture.width) * 2;
    const std::uint8_t* source = picture.pixels.data();
    // A coloured picture has two parts, one behind the other in its data but side by side in the
    // atlas. At a width of 30 the second begins 31 pixels to the right, within the 62 that were
    // reserved.
    for (int part = 0; part <= int(picture.isColored); ++part) {
        const int x = place.x + part * (picture.width + 1);
        for (int row = 0; row < picture.height; ++row, source += rowSize)
            std::copy_n(source, rowSize, &pixels[(std::size_t(place.y + row) * texture->GetWidth() + x) * 2]);
    }
    changed[place.y >= texture->GetHeight() / 2].Add(place.y, place.y + picture.height);
}

// ---- Emptying the atlas

void UIFontManager::ForceDelayedFontChange()
{
    // Starting again with each request could put the change off forever.
    if (delayedFontChanged > 0)
        return;
    // If the last request was at frame 100, one at 160 waits 60 frames, and one at 161 only 2.
    delayedFontChanged = Time::frameCount - fontAtlasLastFrame <= longWait ? longWait : shortWait;
    fontAtlasLastFrame = Time::frameCount;
}

void UIFontManager::ResetFontAtlasRefreshing()
{
    fontAtlasLastFrame = Time::frameCount;
    // A wait of 45 becomes 2, while -1 stays, so nothing is started that wasn't asked for.
    delayedFontChanged = std::min(delayedFontChanged, shortWait);
}

void UIFontManager::EachFrame()
{
    // It stops at -1, so 0 lasts for one frame only. A new definition rebuilds the atlas without
    // any wait.
    if (delayedFontChanged >= 0)
        --delayedFontChanged;
    const bool isDue = delayedFontChanged == 0;
    if (texture && (isDue || definitionScalar != UIManager::GetDefinitionScalar()))
        Rebuild();
}

void UIFontManager::Rebuild()
{
    // Any countdown ends here, also when the definition was the cause; otherwise the new atlas
    // would soon be emptied again. The frame is noted before texts ask, so that glyphs that don't
    // fit now start no further round.
    delayedFontChanged = -1;
    rebuiltFrame = Time::frameCount;
    CreateFontAtlas();
    for (UIFontStyle* style : World::FindAllLoaded<UIFontStyle>()) {
        style->font.ForgetGlyphs();
        // A font without information hasn't been initialised yet, and needs no new start.
        if (style->font.type == UIFont::FontType::System && style->font.GetFontInfo())
            style->font.Init(UIManager::GetDefinition());
    }
    fontTextureRebuildCallback->Broadcast("fontTextureRebuildCallback");
}

#include "ui/render/text/UIFontManager.described.h"
