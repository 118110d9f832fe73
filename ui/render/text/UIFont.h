// UIFont.h: a font as texts use it: how large and with which outline, and what is known of its glyphs.
#pragma once

#include "engine/Map.h"
#include "engine/Object.h"
#include "engine/text/GlyphPicture.h"
#include "ui/framework/root/UIManager.h"
#include "ui/render/text/TextCodepoint.h"

class FontFile;
class Material;
class Texture;
class Texture2D;
class UIFontStyle;

/// Moves the pen by this much more between a letter and the one that follows.
struct KerningPair {
    REFLECTED(KerningPair)

    std::int32_t second = 0;
    std::int16_t amount = 0; ///< in 1/16 pixel
};

/// A glyph as the font's file has it.
struct StoredCharacter {
    REFLECTED(StoredCharacter)

    CharInformation glyph;
    std::vector<KerningPair> kerning; ///< sorted by the second letter
};

/// A font at one size. Lengths are in pixels of that size.
struct FontInformation {
    REFLECTED(FontInformation)

    std::vector<StoredCharacter> characterInfo; ///< sorted by charID
    float maxCharacterWidth = 0;                ///< the advance of all letters where they have the same; 0 is that of the W
    float scaleW = 1;                           ///< the size of the font's picture
    float scaleH = 1;

    // A bitmap font's file has these. For a system font they are measured.
    float midlineHeight = 0; ///< from line to line
    float midlineAscent = 0;
    float midlineAdjust = 0;
    float tmCapHeight = 0;
    float maxNumericWidth = 0; ///< the advance of the widest digit
    float maxNumericOffsetX = 0;
    /// What was asked for so far. What shows nothing has no glyph.
    TRANSIENT Map<std::int32_t, CharInformation> characterMap;

    /// Where a glyph lies in the font's picture: from 0 to 1, from its upper left corner.
    Rect GetUVs(const CharInformation& glyph) const
    {
        return {glyph.uvX / scaleW, glyph.uvY / scaleH, glyph.uvW / scaleW, glyph.uvH / scaleH};
    }
};

struct UIFont {
    REFLECTED(UIFont)

    /// A bitmap font has a picture and a table of its glyphs, a system font a file from which they are drawn when they are needed.
    enum class FontType : std::uint8_t { Bitmap = 0, System = 2 };
    enum class GridAlignType : std::uint8_t { NoAlign = 0, Min = 1, Round = 2, Pixel = 3 };
    enum class FontSpacing : std::uint8_t { Native = 0, ForcedProportional = 1, ForcedProportionalNumericOnly = 2 };

    std::string name; ///< for a system font, that of its file without the extension
    FontType type = FontType::System;
    float scaleAdjustment = 1;
    float italicStyle = 20;              ///< the slant in percent
    std::int32_t fontTransform = 256;    ///< the horizontal scale in 1/256
    std::int32_t missingCharacterID = 0; ///< shown in place of what the font lacks
    std::int32_t dynamicFontSizeSD = 16; ///< of a system font, in pixels
    std::int32_t dynamicFontSizeHD = 32;
    std::string imageResourceSD; ///< the path of a bitmap font's picture
    std::string imageResourceHD;
    std::string materialResourceSD; ///< the path of the material that is copied for its texts
    std::string materialResourceHD;
    float spacingAdjustXSD = 0; ///< more pixels between letters, and between lines
    float spacingAdjustYSD = 0;
    FontInformation fontInfoSD;
    FontInformation fontInfoHD;
    float outlineSize = 0; ///< pixels at SD, as the next three
    float dropShadowSize = 0;
    float distanceFieldInside = 4;
    float distanceFieldOutside = 4;
    bool fixedWidthDigits = false;
    FontWeight systemFontWeight = FontWeight::Default;
    GlyphMode renderMode = GlyphMode::Smooth;
    GridAlignType gridAlign = GridAlignType::NoAlign;
    Ref<UIFontStyle> boldStyle; ///< for the bold parts of its texts

    // ---- Set by Init

    TRANSIENT std::shared_ptr<FontFile> file; ///< null if it is missing
    TRANSIENT Ref<Material> fontMaterial;
    TRANSIENT Ref<Texture> image; ///< of a system font, the glyph atlas
    TRANSIENT std::int32_t dynamicFontSize = 0;
    TRANSIENT float dynamicFontScaler = 1; ///< HD size / SD size if it is used at HD
    TRANSIENT UIDefinition uiDefinition = UIDefinition::Invalid;
    TRANSIENT float outlineMagnitude = 0;
    TRANSIENT float spacingAdjustX = 1;
    TRANSIENT float spacingAdjustY = 1;
    TRANSIENT CharInformation missingCharacter;

    /// Makes it ready for texts of that definition. Glyphs that it has at that size stay.
    void Init(UIDefinition definition);
    /// Forgets the glyphs of a system font, as the atlas that had them was emptied.
    void ForgetGlyphs();

    /// Null until it is initialised.
    FontInformation* GetFontInfo();
    /// From its pixels to screen units.
    float GetScaleAdjustment() const { return scaleAdjustment * UIManager::GetDefinitionScalar() / dynamicFontScaler; }
    std::int32_t GetFontTransformX() const { return fontTransform & 0x3FF; }
    float GetDistanceFieldMagnitude() const { return distanceFieldOutside != 0 ? distanceFieldOutside : distanceFieldInside; }

    /// A system font draws the glyph if it is new. The id is the letter's character, or that of a shaped glyph; the cluster is what the
    /// letter stands for, if that is several code points.
    CharInformation GetCharacterInformation(std::int32_t charID, const TextCodepoint& letter, std::string_view cluster = {});
    /// From the letter's pen to that of the next one. The previous letter may be null.
    float GetCharacterAdvance(const TextCodepoint& letter, const TextCodepoint* previous, FontSpacing spacing);
    /// How much nearer or farther the second letter stands than their advances say.
    float GetKerning(const CharInformation& first, std::int32_t second);
    static float CalcGridAlign(GridAlignType align, float value);

    /// The key of a letter that is several code points.
    static std::int32_t GetClusterID(std::string_view cluster);
    GlyphLook GetLook() const;

private:
    void SetUpMaterial();
    void InitSystemFont();
    void InitBitmapFont();
    void MeasureLines(FontInformation& info);
    void MeasureDigits(FontInformation& info);
    void AddNonPrintableCharacters();
    const StoredCharacter* FindStored(std::int32_t charID);
};

/// The asset that texts refer to:  {"class": "UIFontStyle", "font": {"name": "NotoSans-Bold", "outlineSize": 1}}
class UIFontStyle final : public Object
{
    REFLECTED_OBJECT(UIFontStyle)

public:
    UIFont font;
};
