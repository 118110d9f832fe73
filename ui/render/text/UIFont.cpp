/*
 * Prepares a font style for one screen definition and answers for the glyphs, advances and kerning
 * of its letters. Init must come first: it chooses the FontInformation that the other methods
 * read, and works out the scales before anything is measured. Bitmap fonts bring all their
 * characters with them, while system fonts have each glyph made when it is first asked for and
 * keep it in characterMap. The stored characters, sorted by charID, supply the kerning pairs for
 * both kinds.
 */
#include "ui/render/text/UIFont.h"

#include "core/Hashes.h"
#include "engine/Assets.h"
#include "engine/Log.h"
#include "engine/World.h"
#include "engine/graphics/Material.h"
#include "engine/graphics/Texture.h"
#include "engine/text/FontFile.h"
#include "ui/render/text/FontFallbacks.h"
#include "ui/render/text/UIFontManager.h"

namespace
{

constexpr std::int32_t nonPrintable[] = {0x0D, 0x08, 0x09, 0x1F, 0x200B, 0x200C, 0x200D, 0x2060, 0x2066, 0x2067, 0x2068, 0x2069};
constexpr std::int32_t emptyLetter = 0xFEFF;

// In pixels. What is larger has no place in the glyph atlas, and styles also come from packs.
constexpr std::int32_t largestFontSize = 1024;
constexpr float widestOutline = 128;

// The style gets a material of its own, so that its texture and keywords can be set without
// changing the loaded one. The plain shader must exist.
Material& MakeMaterial(const std::string& path, const char* plainShader)
{
    if (const Material* original = path.empty() ? nullptr : Assets::Load<Material>(path))
        return World::CreateAsset<Material>(*original);
    return World::CreateAsset<Material>(*Shader::Find(plainShader));
}

} // namespace

FontInformation* UIFont::GetFontInfo()
{
    if (uiDefinition == UIDefinition::Invalid)
        return nullptr;
    return uiDefinition == UIDefinition::HD ? &fontInfoHD : &fontInfoSD;
}

void UIFont::Init(UIDefinition definition)
{
    const bool isHD = definition == UIDefinition::HD;
    // If both definitions name the same resource, the material is kept and only set up again.
    if (uiDefinition == UIDefinition::Invalid || (uiDefinition != definition && materialResourceHD != materialResourceSD))
        fontMaterial = nullptr; // The other one has another.
    uiDefinition = definition;
    // Sizes are limited before the ratio is taken, so scaler and size agree: 20 and 40 give 2, but
    // 1000 and 3000 give 1.024.
    const std::int32_t sizeSD = std::min(dynamicFontSizeSD, largestFontSize), sizeHD = std::min(dynamicFontSizeHD, largestFontSize);
    dynamicFontScaler = isHD && sizeSD > 0 ? float(sizeHD) / sizeSD : 1;
    dynamicFontSize = isHD ? sizeHD : sizeSD;
    outlineMagnitude = renderMode == GlyphMode::Distance ? GetDistanceFieldMagnitude() : outlineSize;
    // With a scaler of 2 and an adjustment of 0.5, a spacing of 3 becomes 12. An adjustment of 0
    // leaves the spacing as it is, instead of dividing by it.
    const float spacingScale = scaleAdjustment != 0 ? dynamicFontScaler / scaleAdjustment : 1;
    spacingAdjustX = spacingAdjustXSD * spacingScale;
    spacingAdjustY = spacingAdjustYSD * spacingScale;
    if (type == FontType::System)
        InitSystemFont();
    else
        InitBitmapFont();
    // Follows the font's own setup, which chooses the image that the material shows.
    SetUpMaterial();
    AddNonPrintableCharacters();
}

void UIFont::SetUpMaterial()
{
    const bool isSystem = type == FontType::System;
    const bool isDistance = isSystem && renderMode == GlyphMode::Distance;
    if (!fontMaterial) {
        const char* plainShader = isDistance ? "Zub/GUI/DistanceText" : isSystem ? "Zub/GUI/Text" : "Zub/GUI/Transparent";
        fontMaterial = &MakeMaterial(uiDefinition == UIDefinition::HD ? materialResourceHD : materialResourceSD, plainShader);
    }
    fontMaterial->SetTexture("_MainTex", image);
    // The outline as a share of the whole range of distances, which is twice the reach: an outline
    // of 3 and a reach of 4 give 0.375.
    if (isDistance)
        fontMaterial->SetFloat("_OutlineReach", outlineSize / std::ceil(GetDistanceFieldMagnitude()) / 2);
    fontMaterial->SetKeyword(isSystem ? "MULTICOLOUR_TEXT" : "VERTEX_COLOUR_ON", true);
}

void UIFont::InitBitmapFont()
{
    const std::string& path = uiDefinition == UIDefinition::HD ? imageResourceHD : imageResourceSD;
    image = path.empty() ? nullptr : Assets::Load<Texture2D>(path);
    FontInformation& info = *GetFontInfo();
    info.characterMap.clear();
    // If a charID occurs twice, the first glyph stays. A kerningScale of 0 spares
    // GetCharacterAdvance the search for pairs.
    for (const StoredCharacter& each : info.characterInfo)
        info.characterMap.try_emplace(each.glyph.charID, each.glyph).first->second.kerningScale = each.kerning.empty() ? 0 : 1;
}

void UIFont::InitSystemFont()
{
    file = LoadFontFile(name);
    if (!file) {
        Log::Error(fmt::format("The font {} is missing: its texts have another.", name));
        file = FindLastResort('H', false);
    }
    Texture2D& atlas = UIFontManager::Instance()->GetFontAtlasTexture();
    image = &atlas;
    FontInformation& info = *GetFontInfo();
    info.scaleW = float(atlas.GetWidth());
    info.scaleH = float(atlas.GetHeight());
    // A width that is already set is kept; only 0 is replaced by the advance of a W.
    if (info.maxCharacterWidth == 0)
        info.maxCharacterWidth = DrawGlyph(file.get(), {.codePoint = 'W'}, GetLook()).advance;
    MeasureDigits(info);
    MeasureLines(info);
}

void UIFont::MeasureLines(FontInformation& info)
{
    const FontMeasures measures = file ? file->Measure(dynamicFontSize) : FontMeasures{};
    info.tmCapHeight = measures.capHeight;
    const float designed = measures.ascent + measures.descent;
    // Without usable measures the midline values stay as they were, and nothing is divided by 0.
    if (designed <= 0 || dynamicFontSize <= 0)
        return;
    // The line height is shared out in the proportion of ascent to descent. An ascent of 8, a
    // descent of 2 and a line height of 12 give 9.6 and 2.4. With size 10, an outline of 1, scaler
    // 1 and neither shadow nor spacing, midlineHeight is 9.6 + 2.4 + 2 = 14.
    info.midlineAscent = measures.ascent / designed * measures.lineHeight;
    const float descent = measures.descent / designed * measures.lineHeight;
    const float around = (2 * outlineMagnitude + dropShadowSize) * dynamicFontScaler;
    const float wholeLines = std::max(std::floor(measures.lineHeight / dynamicFontSize), 1.f);
    info.midlineHeight = spacingAdjustYSD * dynamicFontScaler + wholeLines * (info.midlineAscent + descent + around);
    // Compares the room below the base line with the room above an H; it is 0 when both are equal.
    info.midlineAdjust = descent - (info.midlineAscent - DrawGlyph(file.get(), {.codePoint = 'H'}, GetLook()).bearingY);
}

void UIFont::MeasureDigits(FontInformation& info)
{
    info.maxNumericWidth = 0;
    info.maxNumericOffsetX = 0;
    for (char32_t digit = '0'; digit <= '9'; ++digit) {
        const GlyphPicture picture = DrawGlyph(file.get(), {.codePoint = digit}, GetLook());
        // A digit without an advance gets no spacing either, so it can't widen the others.
        const float advance = picture.advance != 0 ? picture.advance + spacingAdjustX : 0;
        info.maxNumericWidth = std::max(info.maxNumericWidth, advance);
        // Starts at 0, so the offset is never positive: it is how far a digit reaches to the left
        // of its origin at most.
        info.maxNumericOffsetX = std::min(info.maxNumericOffsetX, picture.bearingX - outlineMagnitude * dynamicFontScaler);
    }
}

void UIFont::AddNonPrintableCharacters()
{
    FontInformation& info = *GetFontInfo();
    const auto missing = info.characterMap.find(missingCharacterID);
    missingCharacter = missing != info.characterMap.end() ? missing->second : CharInformation{};
    if (type != FontType::System)
        return;
    // With an entry in the map, these are found by GetCharacterInformation and no glyph is made
    // for them.
    for (const std::int32_t each : nonPrintable)
        info.characterMap.try_emplace(each);
    // The call also puts the glyph into the map. It returns a copy, so the height has to be
    // changed in the map itself; the advance stays.
    if (GetCharacterInformation(emptyLetter, {.character = emptyLetter, .script = MakeScript("Latn")}).HasGlyph()) {
        CharInformation& empty = info.characterMap[emptyLetter];
        empty.h = 0;
        empty.offsetY = 0;
    }
}

void UIFont::ForgetGlyphs()
{
    // The map of a bitmap font is filled only by Init, so clearing it would lose its characters.
    // For system fonts the entries of AddNonPrintableCharacters go as well, until Init adds them
    // again.
    if (type != FontType::System)
        return;
    fontInfoSD.characterMap.clear();
    fontInfoHD.characterMap.clear();
}

GlyphLook UIFont::GetLook() const
{
    const bool isDistance = renderMode == GlyphMode::Distance;
    // Limited after scaling: an outline of 80 with a scaler of 2 becomes 128, not 160.
    const auto limit = [this](float length) { return std::min(length * dynamicFontScaler, widestOutline); };
    return {.size = dynamicFontSize,
            .mode = renderMode,
            .weight = systemFontWeight,
            .horizontalScale = GetFontTransformX() / 256.f,
            .outline = limit(isDistance ? std::ceil(GetDistanceFieldMagnitude()) : outlineSize),
            .shadow = isDistance ? 0 : limit(dropShadowSize)};
}

std::int32_t UIFont::GetClusterID(std::string_view cluster)
{
    // The hash gives only the bits below clusterBit; that bit itself is set in every key.
    return (StringHelper::GetHashCodeMM3Method(cluster) & (CharInformation::clusterBit - 1)) | CharInformation::clusterBit;
}

// ---- Letters

CharInformation UIFont::GetCharacterInformation(std::int32_t charID, const TextCodepoint& letter, std::string_view cluster)
{
    FontInformation* info = GetFontInfo();
    if (!info)
        return missingCharacter;
    if (const auto known = info->characterMap.find(charID); known != info->characterMap.end()) {
        const CharInformation& glyph = known->second;
        // It has a size but no place in the atlas, and TextCodepoint::IsDrawn is false while uvW
        // is 0.
        if (type == FontType::System && glyph.w > 0 && glyph.uvW == 0) // Meanwhile others may have gone.
            UIFontManager::Instance()->AskForPlace(int(glyph.w), int(glyph.h));
        return glyph;
    }
    if (type != FontType::System)
        return missingCharacter;
    CharInformation made = UIFontManager::Instance()->MakeGlyph(*this, charID, letter, cluster);
    if (const StoredCharacter* stored = FindStored(charID); !stored || stored->kerning.empty())
        made.kerningScale = 0;
    // Kept even if no glyph could be made, so that the next call doesn't try again.
    return info->characterMap[charID] = made;
}

float UIFont::GetCharacterAdvance(const TextCodepoint& letter, const TextCodepoint* previous, FontSpacing spacing)
{
    const FontInformation* info = GetFontInfo();
    if (!info || !letter.characterInfo.HasGlyph())
        return 0;
    float advance = letter.characterInfo.advanceX;
    // All digits get the same width, and the first of a run also gets room for what reaches to the
    // left. With a width of 10 and an offset of -1, "42" takes 11 + 10. Forced widths ignore
    // kerning.
    if (spacing == FontSpacing::ForcedProportionalNumericOnly && letter.Has(CharType::Digit))
        advance = info->maxNumericWidth - (previous && previous->Has(CharType::Digit) ? 0 : info->maxNumericOffsetX);
    else if (spacing == FontSpacing::ForcedProportional)
        advance = info->maxCharacterWidth;
    else if (previous && previous->characterInfo.kerningScale != 0)
        advance += GetKerning(previous->characterInfo, letter.character);
    return gridAlign == GridAlignType::NoAlign ? advance : CalcGridAlign(gridAlign, advance);
}

float UIFont::GetKerning(const CharInformation& first, std::int32_t second)
{
    const StoredCharacter* stored = first.kerningScale != 0 ? FindStored(first.charID) : nullptr;
    if (!stored)
        return 0;
    // The pairs must be sorted by their second character, or some aren't found.
    const auto pair = std::ranges::lower_bound(stored->kerning, second, {}, &KerningPair::second);
    if (pair == stored->kerning.end() || pair->second != second)
        return 0;
    // Amounts are in sixteenths, and a transform of 256 is the full width: -32 gives -2, and with
    // a transform of 128 it gives -1.
    return ((std::int32_t(pair->amount * first.kerningScale) * GetFontTransformX()) >> 8) / 16.f;
}

const StoredCharacter* UIFont::FindStored(std::int32_t charID)
{
    const FontInformation* info = GetFontInfo();
    const auto idOf = [](const StoredCharacter& each) { return each.glyph.charID; };
    // Relies on characterInfo being sorted by charID. The pointer returned is into that list, so
    // it holds only while the list doesn't change.
    const auto found = std::ranges::lower_bound(info->characterInfo, charID, {}, idOf);
    return found != info->characterInfo.end() && idOf(*found) == charID ? &*found : nullptr;
}

float UIFont::CalcGridAlign(GridAlignType align, float value)
{
    // Cuts towards zero: 7.5 becomes 8 with Round and 7 otherwise, while -1.6 becomes -1 either
    // way.
    return std::trunc(align == GridAlignType::Round ? value + 0.5f : value);
}

#include "ui/render/text/UIFont.described.h"
