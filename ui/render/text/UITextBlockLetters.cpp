// How a text becomes letters.

#include "core/TextClusters.h"
#include "engine/Utf8.h"
#include "engine/World.h"
#include "engine/text/Bidi.h"
#include "ui/render/text/UIFontManager.h"
#include "ui/render/text/UITextBlock.h"

namespace
{

constexpr ScriptTag latin = MakeScript("Latn");

constexpr std::string_view firstStrongIsolate = "\u2068", popDirectionalIsolate = "\u2069";
constexpr std::string_view wordJoiner = "\u2060", zeroWidthSpace = "\u200B";

Global<bool> hearsOfFontChanges = false;

} // namespace

void UITextBlock::OnTextChanged()
{
    isRead = false;
    Invalidate(InvalidateFlags::Measure | InvalidateFlags::Render | InvalidateFlags::Mesh);
}

UIFont* UITextBlock::GetFont(const TextFormat& format)
{
    if (!format.fontStyle)
        return nullptr;
    UIFont& font = format.fontStyle->font;
    if (!font.fontMaterial || font.uiDefinition != UIManager::GetDefinition())
        font.Init(UIManager::GetDefinition());
    return &font;
}

void UITextBlock::UpdateTextFromManager()
{
    if (std::exchange(isRead, true))
        return;
    textCodepointsLineInfo.clear();
    textCodepointsDisplay.clear();
    textFormats.clear();
    textTokenInfo.clear();
    lineInfo.clear();
    hasRTL = baseRTL = hasItalic = hasEmoji = false;
    if (textManagerMessage.empty())
        shownText = text;
    else
        shownText = GetTextFromManager();
    if (!fontStyle)
        return;
    if (!std::exchange(*hearsOfFontChanges, true))
        UIFontManager::fontTextureRebuildCallback->Add(Bind(&UITextBlock::ProcessFontChange));
    textFormats.push_back({.fontStyle = fontStyle});
    ReadLetters();
    FindGlyphs();
}

void UITextBlock::ReadLetters()
{
    TextMarkup markup(shownText, richTextFormat, {.fontStyles = fontStyles, .formats = textFormats, .tokens = textTokenInfo});
    std::size_t lineStart = 0, keptLength = 0; // Without the white space at the end of the line.
    const auto endLine = [&] {
        if (wrappingMode != WrappingModeType::None)
            textCodepointsLineInfo.resize(lineStart + keptLength);
    };
    while (!markup.IsAtEnd()) {
        const TextMarkup::Character character = markup.GetCharacter();
        TextCodepoint letter{.character = character.codePoint,
                             .format = markup.GetFormat(),
                             .script = latin,
                             .textStart = std::uint32_t(character.start),
                             .textLength = std::uint16_t(character.cluster.size())};
        if (character.codePoint == '\n') {
            endLine();
            letter.charType = CharType::LineFeed;
            textCodepointsLineInfo.push_back(letter);
            lineStart = textCodepointsLineInfo.size();
            keptLength = 0;
            continue;
        }
        if (character.codePoint == TextMarkup::richTextMarkerChar) {
            richTextFormat = true;
            markup.SetReadsTags(true);
        }
        if (character.codePoint < ' ')
            continue;
        letter.charType = Bidi::GetCharType(char32_t(character.codePoint));
        if (!character.cluster.empty())
            letter.charType |= CharType::Cluster;
        if (StringHelper::IsEmojiCharCP(character.codePoint, character.cluster)) {
            letter.charType |= CharType::Emoji | CharType::KeepsAspect;
            hasEmoji = true;
        }
        textCodepointsLineInfo.push_back(letter);
        if (!letter.Has(CharType::WhiteSpace))
            keptLength = textCodepointsLineInfo.size() - lineStart;
    }
    endLine();
}

void UITextBlock::FindGlyphs()
{
    int format = -1;
    UIFont* font = nullptr;
    for (TextCodepoint& letter : textCodepointsLineInfo) {
        if (format != letter.format) {
            format = letter.format;
            font = GetFont(textFormats[format]);
        }
        if (font && !letter.Has(CharType::LineFeed))
            letter.characterInfo = font->GetCharacterInformation(letter.character, letter, letter.GetCluster(shownText));
    }
}

// ---- When the glyph atlas was emptied

void UITextBlock::ProcessFontChange()
{
    struct Shown {
        float depth;
        bool isVisible;
        const UITextBlock* block;
    };
    std::vector<Shown> all;
    for (UITextBlock* block : World::FindAllLoaded<UITextBlock>())
        if (block->isRead && !block->textCodepointsLineInfo.empty())
            all.push_back({block->GetTransform().GetPosition().z, block->GetMeshRendererVisible(), block});
    std::ranges::stable_sort(all, {}, &Shown::depth);

    // If not all find a place, those at the back and out of sight should go without, and pictures rather than letters.
    for (const bool takesEmoji : {false, true})
        for (const bool takesHidden : {false, true})
            for (const Shown& each : all)
                if (each.isVisible || takesHidden)
                    each.block->RequestGlyphs(takesEmoji);
    for (const Shown& each : all)
        const_cast<UITextBlock*>(each.block)->OnTextChanged();
}

void UITextBlock::RequestGlyphs(bool ofEmoji) const
{
    for (const TextCodepoint& letter : textCodepointsLineInfo) {
        UIFont* font =
            letter.Has(CharType::Emoji) == ofEmoji && letter.characterInfo.HasGlyph() ? GetFont(textFormats[letter.format]) : nullptr;
        if (font)
            font->GetCharacterInformation(letter.characterInfo.charID, letter, letter.GetCluster(shownText));
    }
}

// ---- Texts for others

std::string UITextBlock::GetRichTextStrippedText() const
{
    return StripRichTextText(textManagerMessage.empty() ? text : GetTextFromManager());
}

std::string UITextBlock::StripRichTextText(const std::string& markedUp) const
{
    std::vector<TextFormat> formats{{.fontStyle = fontStyle}};
    std::vector<TextTokenInfo> images;
    TextMarkup markup(markedUp, richTextFormat, {.fontStyles = fontStyles, .formats = formats, .tokens = images});
    std::string stripped;
    while (!markup.IsAtEnd()) {
        const auto [codePoint, cluster, start] = markup.GetCharacter();
        if (!cluster.empty())
            stripped += cluster;
        else if (codePoint != 0 && codePoint != '\r' && (codePoint < TextMarkup::specialImageChar || codePoint >= ' '))
            AppendCodePoint(stripped, char32_t(codePoint));
    }
    return stripped;
}

std::string UITextBlock::EscapeTags(std::string_view foreign, bool isIsolated)
{
    if (foreign.empty())
        return {};
    std::string escaped(isIsolated ? firstStrongIsolate : "");
    for (std::size_t i = 0; i < foreign.size(); ++i) {
        if (foreign[i] == TextMarkup::specialImageChar || foreign[i] == TextMarkup::richTextMarkerChar)
            continue;
        if (escaped.ends_with('<') && TextMarkup::BeginsTag(foreign.substr(i)))
            escaped += wordJoiner;
        escaped += foreign[i];
    }
    if (!escaped.ends_with(zeroWidthSpace)) // No tag that is still open there is closed by what follows.
        escaped += zeroWidthSpace;
    if (isIsolated)
        escaped += popDirectionalIsolate;
    return escaped;
}
