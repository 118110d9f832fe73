// UITextBlock.h: the element that shows texts.
//
// From text to screen there are three steps, each in a file of its own. UITextBlockLetters.cpp reads the text when somebody asks for the
// first time since it changed, with UITextBlockShaping.cpp for scripts that need it. UITextBlockLines.cpp breaks the letters into lines
// when the element is measured, and UITextBlockMesh.cpp draws them.
#pragma once

#include "engine/text/Bidi.h"
#include "ui/framework/drawing/IAtlas.h"
#include "ui/framework/drawing/UIDrawing.h"
#include "ui/framework/element/UIElement.h"
#include "ui/render/text/TextMarkup.h"

class Material;

/// It shows a raw text or, if it has a key, that text in the player's language. Markup: see TextMarkup. Without a font style it shows
/// nothing.
class UITextBlock final : public UIElement, public IAtlas
{
    REFLECTED_OBJECT(UITextBlock)

public:
    enum class TextHorizontalAlignmentType : std::uint8_t {
        Left,
        Center,
        Right,
        Justify,          ///< words are spread over the width, but not on the last line
        Bidirectional,    ///< where the text begins, as its letters run
        LeftDirectional,  ///< left, or right if the player's language runs from there
        RightDirectional, ///< the other side
    };
    enum class TextVerticalAlignmentType : std::uint8_t { Top, Center, Bottom };
    enum class TextOrientationType : std::uint8_t { Normal, Right, Left, UpsideDown };
    enum class TextDirectionType : std::uint8_t { Auto, LeftToRight, RightToLeft, GameLanguage };
    enum class ScaleToFitType : std::uint8_t {
        None,
        Down,
        Up,
        Both,
        Autofit, ///< as large as the whole text may be, with as many lines as that takes
        Shorten  ///< it stays as large as it is, and a line that is too wide ends with "…"
    };
    enum class FontSchemeType : std::uint8_t { Default, LightMono, DarkMono };
    /// Over what a pattern is spread with which the letters are filled.
    enum class TextureMappingType : std::uint8_t { Character, Line, Paragraph };
    enum class WrappingModeType : std::uint8_t {
        WordBreaks, ///< lines end between words
        None,
        WordWrap ///< also within words that are wider than a line
    };
    /// How high a line is.
    enum class PackingModeType : std::uint8_t {
        LineHeight,   ///< as its font has it
        VerticalPack, ///< as its letters are
        LineFit,      ///< as its font has it, or more if letters stick out
        LinePack      ///< the same, more on one side only
    };
    enum class GameLanguage : std::uint8_t { Default, Japanese, ChineseSimplified, ChineseTraditional };

    // ---- What it shows

    CALLABLE const std::string& GetText() const { return text; }
    /// Also ends a key.
    CALLABLE void SetText(const std::string& value);
    /// The key of the text. Without a loaded language the raw text is shown.
    CALLABLE const std::string& GetTextManagerMessage() const { return textManagerMessage; }
    CALLABLE void SetTextManagerMessage(const std::string& value) { Change(textManagerMessage, value, UIProperty::TextManagerMessage); }
    /// What the key stands for now. Empty without a key.
    std::string GetTextFromManager() const;
    /// Whether it reads markup.
    CALLABLE bool GetRichTextFormat() const { return richTextFormat; }
    CALLABLE void SetRichTextFormat(bool value) { Change(richTextFormat, value, UIProperty::RichTextFormat); }

    /// The shown text without its markup.
    CALLABLE std::string GetRichTextStrippedText() const;
    /// Any text as this element would read it, without markup.
    CALLABLE std::string StripRichTextText(const std::string& markedUp) const;
    /// What players wrote, to be put into a text with markup: nothing in it counts as such, nor as a token that is replaced later, such as
    /// <TAP>. Signs that would turn the text behind it are left out. Isolated, it doesn't change the direction of the text around it.
    static std::string EscapeTags(std::string_view foreign, bool isIsolated);

    // ---- Font and colours

    CALLABLE UIFontStyle* GetFontStyle() const { return fontStyle; }
    CALLABLE void SetFontStyle(UIFontStyle* value);
    /// Those that markup can ask for. They may be null.
    void SetFontStyles(std::vector<Ref<UIFontStyle>> styles);
    CALLABLE float GetFontScale() const { return fontScale; }
    CALLABLE void SetFontScale(float value) { Change(fontScale, value, UIProperty::FontScale); }
    CALLABLE UIFont::FontSpacing GetFontSpacing() const { return fontSpacing; }
    CALLABLE void SetFontSpacing(UIFont::FontSpacing value) { Change(fontSpacing, value, UIProperty::FontSpacing); }
    CALLABLE Color GetFontColour() const { return fontColour; }
    CALLABLE void SetFontColour(Color value) { Change(fontColour, value, UIProperty::FontColour); }
    /// Of the outline; of the shadow if there is no outline.
    CALLABLE Color GetFontSecondaryColour() const { return fontSecondaryColour; }
    CALLABLE void SetFontSecondaryColour(Color value) { Change(fontSecondaryColour, value, UIProperty::FontSecondaryColour); }
    /// Of the shadow behind an outline.
    CALLABLE Color GetFontTertiaryColour() const { return fontTertiaryColour; }
    CALLABLE void SetFontTertiaryColour(Color value) { Change(fontTertiaryColour, value, UIProperty::FontTertiaryColour); }
    CALLABLE bool GetMaterialOutline() const { return materialOutline; }
    CALLABLE void SetMaterialOutline(bool value) { Change(materialOutline, value, UIProperty::MaterialOutline); }
    /// Takes the place of the font's material.
    CALLABLE Material* GetOverrideMaterial() const { return overrideMaterial; }
    CALLABLE void SetOverrideMaterial(Material* value);
    CALLABLE TextureMappingType GetHorizontalMapping() const { return horizontalMapping; }
    CALLABLE void SetHorizontalMapping(TextureMappingType value) { Change(horizontalMapping, value, UIProperty::HorizontalMapping); }
    CALLABLE TextureMappingType GetVerticalMapping() const { return verticalMapping; }
    CALLABLE void SetVerticalMapping(TextureMappingType value) { Change(verticalMapping, value, UIProperty::VerticalMapping); }
    /// Only kept for who asks.
    CALLABLE FontSchemeType GetFontScheme() const { return fontScheme; }
    CALLABLE void SetFontScheme(FontSchemeType value) { Change(fontScheme, value, UIProperty::FontScheme); }
    FontSchemeType GetResolvedFontScheme() const { return fontScheme == FontSchemeType::Default ? *defaultFontScheme : fontScheme; }
    static inline Global<FontSchemeType> defaultFontScheme = FontSchemeType::LightMono;

    // ---- Lines

    CALLABLE TextHorizontalAlignmentType GetTextHorizontalAlignment() const { return textHorizontalAlignment; }
    CALLABLE void SetTextHorizontalAlignment(TextHorizontalAlignmentType value)
    {
        Change(textHorizontalAlignment, value, UIProperty::TextHorizontalAlignment);
    }
    CALLABLE TextVerticalAlignmentType GetTextVerticalAlignment() const { return textVerticalAlignment; }
    CALLABLE void SetTextVerticalAlignment(TextVerticalAlignmentType value)
    {
        Change(textVerticalAlignment, value, UIProperty::TextVerticalAlignment);
    }
    CALLABLE TextOrientationType GetTextOrientation() const { return textOrientation; }
    CALLABLE void SetTextOrientation(TextOrientationType value) { Change(textOrientation, value, UIProperty::TextOrientation); }
    CALLABLE TextDirectionType GetTextDirection() const { return textDirection; }
    CALLABLE void SetTextDirection(TextDirectionType value) { Change(textDirection, value, UIProperty::TextDirection); }
    CALLABLE WrappingModeType GetWrappingMode() const { return wrappingMode; }
    CALLABLE void SetWrappingMode(WrappingModeType value) { Change(wrappingMode, value, UIProperty::WrappingMode); }
    bool GetAllowWordBreaks() const { return wrappingMode != WrappingModeType::None; }
    bool GetAllowWordWrap() const { return wrappingMode == WrappingModeType::WordWrap; }
    CALLABLE ScaleToFitType GetScaleToFit() const { return scaleToFit; }
    CALLABLE void SetScaleToFit(ScaleToFitType value) { Change(scaleToFit, value, UIProperty::ScaleToFit); }
    /// Below that it isn't scaled down.
    CALLABLE float GetMinAutoScale() const { return minAutoScale; }
    CALLABLE void SetMinAutoScale(float value) { Change(minAutoScale, value, UIProperty::MinAutoScale); }
    CALLABLE PackingModeType GetVerticalPack() const { return verticalPack; }
    CALLABLE void SetVerticalPack(PackingModeType value) { Change(verticalPack, value, UIProperty::VerticalPack); }
    /// Between lines, in layout units.
    CALLABLE float GetVerticalPackSpacing() const { return verticalPackSpacing; }
    CALLABLE void SetVerticalPackSpacing(float value) { Change(verticalPackSpacing, value, UIProperty::VerticalPackSpacing); }

    // ---- How it's drawn

    CALLABLE bool GetCastShadows() const { return castShadows; }
    CALLABLE void SetCastShadows(bool value) { Change(castShadows, value, UIProperty::CastShadows); }
    CALLABLE bool GetReceiveShadows() const { return receiveShadows; }
    CALLABLE void SetReceiveShadows(bool value) { Change(receiveShadows, value, UIProperty::ReceiveShadows); }
    /// Below 0 it shares its material with nobody.
    CALLABLE int GetBatchingGroup() const { return batchingGroup; }
    CALLABLE void SetBatchingGroup(int value) { Change(batchingGroup, value, UIProperty::BatchingGroup); }
    /// Whether it has something to draw with that is shown.
    bool GetMeshRendererVisible() const;

    /// Sets the text and draws a caret behind its last letter, for who is typing it. The width is in layout units; the height is by how
    /// much it sticks out above and below a capital letter.
    void SetTextWithCaretCursor(const std::string& value, float width, float height, Color colour);
    void RemoveCaretCursor();
    bool GetHasCaretCursor() const { return caretCursor.has_value(); }

    // ---- What became of the text

    /// Whether something in it runs from right to left.
    bool GetHasRTL()
    {
        UpdateTextFromManager();
        return hasRTL;
    }
    /// Whether the text as a whole does.
    bool GetBaseRTL()
    {
        UpdateTextFromManager();
        return baseRTL;
    }
    /// From the font's pixels to scaled units, as of the last measure.
    float GetCalculatedScale() const { return calculatedScale; }
    /// From left to right, as of the last measure.
    std::span<const TextCodepoint> GetTextCodepointsDisplay() const;
    std::span<const TextLineInfo> GetLineInfoDisplay() const { return lineInfo; }
    /// That of one of these letters.
    const TextFormat& GetFormat(const TextCodepoint& letter) const { return textFormats[letter.format]; }
    /// Where the image of that number was drawn, from the pivot, y downwards.
    std::optional<Rect> GetTextTokenRect(int token) const;

    /// Sets the text, and returns by how much it's scaled so that it fits into the size that the element has or was offered.
    float CalculateTextSizeScale(const std::string& value);
    /// Sets the text, and returns how much space it needs within that size, or where there is no limit.
    Size CalculateTextBoundsSize(const std::string& value, bool useConstraintSize);

    // ---- The player's language

    /// By its English name: some have rules of their own for the ends of lines. Texts that are shown already stay as they are.
    static void SetLanguage(std::string_view name, bool isRightToLeft);
    static bool GetRTLLanguage() { return rtlLanguage; }

    /// Puts the letters of a line, as it was broken, from left to right. Both have the same ones at first.
    static void ReorderLine(std::span<const TextCodepoint> line, std::span<TextCodepoint> display);

    /// What it says in place of a text that comes by its key isn't stored.
    void OnBeforeSerialize()
    {
        if (!textManagerMessage.empty())
            text.clear();
    }

    /// Of its images.
    void ReleaseAtlasReferences() override;
    void ForceCleanup() override;
    void WhenEnabled() override;
    void WhenDisabled() override;

protected:
    Size MeasureOverride(Size available) override;
    Size ArrangeOverride(Size size) override;
    bool HasMesh() const override { return true; }
    void BuildMesh(UIClipper::ClipStatus status) override;

    std::string text;
    std::string textManagerMessage;
    WrappingModeType wrappingMode = WrappingModeType::WordBreaks;
    PackingModeType verticalPack = PackingModeType::LineHeight;
    bool materialOutline = false;
    bool richTextFormat = true;
    ScaleToFitType scaleToFit = ScaleToFitType::None;
    TextHorizontalAlignmentType textHorizontalAlignment = TextHorizontalAlignmentType::Left;
    TextVerticalAlignmentType textVerticalAlignment = TextVerticalAlignmentType::Top;
    TextOrientationType textOrientation = TextOrientationType::Normal;
    TextDirectionType textDirection = TextDirectionType::Auto;
    FontSchemeType fontScheme = FontSchemeType::Default;
    UIFont::FontSpacing fontSpacing = UIFont::FontSpacing::Native;
    bool castShadows = false;
    bool receiveShadows = false;
    TextureMappingType horizontalMapping = TextureMappingType::Character;
    TextureMappingType verticalMapping = TextureMappingType::Character;
    Color fontColour = Color::white;
    Color fontSecondaryColour = Color::black;
    Color fontTertiaryColour{0, 0, 0, 0.5f};
    Ref<UIFontStyle> fontStyle;
    std::vector<Ref<UIFontStyle>> fontStyles;
    float verticalPackSpacing = 0;
    float fontScale = 1;
    float minAutoScale = 0;
    std::int32_t batchingGroup = 0;
    Ref<Material> overrideMaterial;

private:
    /// In layout units.
    struct CaretCursor {
        float width, height;
        Color colour;
    };

    /// As it was read, without its line feed.
    struct SourceLine {
        std::size_t start = 0; ///< its first letter
        std::size_t length = 0;
        bool needsShaping = false;
    };

    // ---- The letters

    void OnTextChanged();
    /// Reads the text, unless it hasn't changed since.
    void UpdateTextFromManager();
    void ReadLetters();
    void AddLetter(TextCodepoint letter, std::string_view cluster, SourceLine& line);
    /// Adds what stands for the last image. False if no atlas has it.
    bool AddImage(TextCodepoint letter);
    ParagraphDirection FindDirection(bool hasSeparator) const;
    void ShapeLines(std::span<const SourceLine> lines, std::optional<std::size_t> separator);
    void FindGlyphs();
    /// Makes parts without line breaks smaller if they are too wide, and gives the images behind them their width.
    void SqueezeUnbrokenParts();
    void SqueezeUnbrokenPart(std::span<TextCodepoint> part);

    // UITextBlockShaping.cpp

    static ParagraphDirection BidiGetBaseDir(std::span<const TextCodepoint> letters);
    /// Gives letters their direction. Returns that of the line, which counts for the next one if that has none. Mirroring turns brackets
    /// where text runs from right to left, which shaping does by itself.
    static ParagraphDirection BidiProcessText(std::span<TextCodepoint> line, ParagraphDirection direction, bool doMirroring);
    /// Appends the letters in the form in which they are shown, which may be more or fewer.
    void HarfBuzzProcessText(std::span<TextCodepoint> line, std::vector<TextCodepoint>& shaped) const;

    /// The font of a format, ready to be used.
    static UIFont* GetFont(const TextFormat& format);
    /// The atlas was emptied: all texts ask for their glyphs again, visible ones first.
    static void ProcessFontChange();
    void RequestGlyphs(bool ofEmoji) const;
    /// Texts that show the sign for a missing image read themselves again.
    static void ReadMissingImages();

    // ---- The lines

    /// Makes the lines that the space takes. Letters are scaled by that much; with resizeScale, scaleToFit may choose another scale.
    void UpdateLineInfo(Size space, float scale, bool resizeScale);
    /// Makes all lines but the last, which it returns.
    TextLineInfo BreakLines(float widest, bool breaksWords);
    void AddLineInfo(TextLineInfo line, bool isLast);
    void ScaleToFit(Size space, const TextLineInfo& last);
    void FindAutofitScale(Size space);
    void ShortenLine(TextLineInfo& line, float widest);
    /// As they are, without new line breaks.
    void ScaleLines(float scale);
    Size GetLinesSize() const;
    /// By how much the ink of a letter begins before the pen, and ends behind its advance; negative if there is space.
    float StartAdjust(const TextCodepoint& letter) const;
    float EndAdjust(const TextCodepoint& letter) const;
    /// How far a slanted letter leans, for each pixel of height.
    float GetItalicScale() const;
    /// What the lines need then.
    Size CalculateRequiredSize(Size space);

    // ---- The mesh

    struct MeshBuild;
    /// Images and the caret have materials of their own. They are parts of the mesh: first the images, then the letters and the caret.
    /// Their vertices come behind those of the letters.
    struct ImagePart {
        Ref<UIAtlas> atlas;
        UIMaterial material;
    };

    void FindImageParts();
    TextHorizontalAlignmentType GetResolvedAlignment() const;
    void BuildLine(const TextLineInfo& line, float top, MeshBuild& build);
    /// Where a justified line begins, and what is added between its words. Its first and last letters fill the width, whatever white space
    /// stands around them.
    std::pair<float, float> JustifyLine(const TextLineInfo& line, float width) const;
    /// Where words may be moved apart.
    bool IsGap(const TextCodepoint& letter, const TextCodepoint* previous) const;
    void BuildGlyph(const TextCodepoint& letter, const Rect& rect, UIFont& font, const MeshBuild& build) const;
    void BuildImage(const TextCodepoint& letter, const Rect& rect, const MeshBuild& build);
    void BuildCaret(const MeshBuild& build) const;
    /// How far the ink of the first letter begins behind the pen, if marks come first.
    float GetMarksOffset(const TextLineInfo& line) const;
    bool HasLayers() const;
    /// Returns how many parts the mesh has.
    std::size_t ShowMaterial();
    UIMaterial::Look GetLook(int layer) const;
    void SetUpMaterial(Material* shown, int layer) const;
    /// Gives the materials of the other parts back.
    void EndParts();

    static const UIPropertyHandlers<UITextBlock> propertyHandlers;
    static inline Global<GameLanguage> textLanguage = GameLanguage::Default;
    static inline Global<bool> rtlLanguage = false;

    /// What the letters were read from; clusters are parts of it.
    std::string shownText;
    UIDefinition readFor = UIDefinition::Invalid;      ///< for which it was read; Invalid if it has to be read again
    std::vector<TextCodepoint> textCodepointsLineInfo; ///< as they are read, with a line feed between lines
    std::vector<TextFormat> textFormats;
    std::vector<TextTokenInfo> textTokenInfo;
    bool hasRTL = false;
    bool baseRTL = false;
    bool hasItalic = false;
    bool hasEmoji = false;

    std::vector<TextCodepoint> textCodepointsDisplay; ///< from left to right; only if there are any from right to left
    std::vector<TextLineInfo> lineInfo;
    float fitScale = 1;
    float calculatedScale = 1;
    Size measuredSize;
    Size constraintSize{-1, -1}; ///< for which the lines were made; negative if it was another one than measured

    std::optional<CaretCursor> caretCursor;
    UIDrawing drawing{*this};
    /// Where letters are joined, the shadow and the outline of all are drawn before the ink of any: otherwise those of one would show on
    /// its neighbour.
    std::array<UIMaterial, 2> layersBelow;
    UIMaterial caretMaterial;
    std::vector<ImagePart> imageParts;
};
