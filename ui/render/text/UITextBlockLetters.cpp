// How a text becomes letters.

#include "core/TextClusters.h"
#include "engine/Utf8.h"
#include "engine/World.h"
#include "engine/text/Bidi.h"
#include "ui/render/UIPicture.h"
#include "ui/render/text/UIFontManager.h"
#include "ui/render/text/UITextBlock.h"

namespace
{

constexpr ScriptTag latin = MakeScript("Latn");

/// Letters before that look the same wherever they stand.
constexpr std::int32_t firstShaped = 256;
// AddImage puts this sign after an image that stands behind text, so that the text on it takes its
// direction from its own first strong letter.
constexpr std::int32_t firstStrongIsolate = 0x2068;

/// Those that only say where text may break, or how it runs.
bool IsInvisible(std::int32_t character)
{
    // U+200B is the zero width space, and U+2066 to U+2069 open and close isolates. AddLetter
    // doesn't take them as a reason for shaping, so a Latin name that EscapeTags has wrapped in
    // them can still do without HarfBuzz. The word joiner U+2060 isn't among them and does ask for
    // shaping.
    return character == 0x200B || (character >= 0x2066 && character <= 0x2069);
}

constexpr std::string_view isolateBegin = "\u2068", isolateEnd = "\u2069";
constexpr std::string_view wordJoiner = "\u2060", zeroWidthSpace = "\u200B";

// Set by the first block that reads a text with a font style. The callbacks go through all loaded
// blocks themselves, so one binding is enough; one per block would repeat the whole work for each
// of them.
Global<bool> hearsOfChanges = false;

} // namespace

// Only marks the text as unread. The old letters stay until UpdateTextFromManager runs the next
// time.
void UITextBlock::OnTextChanged()
{
    readFor = UIDefinition::Invalid;
    Invalidate(InvalidateFlags::Measure | InvalidateFlags::Render | InvalidateFlags::Mesh);
}

// Gives null if the format has no font style. The font belongs to the style and is initialised
// here on first use, and again once the UI definition has changed, so a font taken straight from
// the style may not be ready.
UIFont* UITextBlock::GetFont(const TextFormat& format)
{
    if (!format.fontStyle)
        return nullptr;
    UIFont& font = format.fontStyle->font;
    if (!font.fontMaterial || font.uiDefinition != UIManager::GetDefinition())
        font.Init(UIManager::GetDefinition());
    return &font;
}

// Makes the letters in an order that matters: ReadLetters needs the base format, FindGlyphs needs
// the letters as bidi and shaping have left them, and SqueezeUnbrokenParts measures with the
// glyphs that were found. Lines come later, in UpdateLineInfo.
void UITextBlock::UpdateTextFromManager()
{
    const UIDefinition definition = UIManager::GetDefinition();
    // The definition is noted before anything is read, so further calls return here until
    // OnTextChanged resets it or the UI switches to another definition.
    if (std::exchange(readFor, definition) == definition)
        return;
    textCodepointsLineInfo.clear();
    textCodepointsDisplay.clear();
    textFormats.clear();
    textTokenInfo.clear();
    lineInfo.clear();
    // A set direction needs bidi even if no letter runs to the left, as digits and punctuation are
    // ordered by it, too. Otherwise AddLetter sets this at the first right-to-left letter.
    hasRTL = textDirection == TextDirectionType::RightToLeft || textDirection == TextDirectionType::GameLanguage;
    baseRTL = hasItalic = hasEmoji = false;
    if (textManagerMessage.empty())
        shownText = text;
    else
        shownText = GetTextFromManager();
    // The formats stay empty then, which is how UpdateLineInfo knows that there is nothing to lay
    // out.
    if (!fontStyle)
        return;
    if (!std::exchange(*hearsOfChanges, true)) {
        UIFontManager::fontTextureRebuildCallback->Add(Bind(&UITextBlock::ProcessFontChange));
        UIAtlas::spritesAdded->Add(Bind(&UITextBlock::ReadMissingImages));
    }
    // Format 0 is the base format. Code that needs the block's own font takes textFormats.front(),
    // so this has to come before any format from the markup.
    textFormats.push_back({.fontStyle = fontStyle});
    ReadLetters();
    FindGlyphs();
    SqueezeUnbrokenParts();
}

// Sorts what the markup yields into images, visible letters, signs that steer the reading, and
// line feeds. Each SourceLine holds a start and a length within textCodepointsLineInfo, which
// ShapeLines then uses to treat the lines one by one.
void UITextBlock::ReadLetters()
{
    TextMarkup markup(shownText, richTextFormat, {.fontStyles = fontStyles, .formats = textFormats, .tokens = textTokenInfo});
    std::vector<TextCodepoint>& letters = textCodepointsLineInfo;
    ScratchList<SourceLine> lines;
    // There is at least one line, even for an empty text, so lines.back() here and lines[0] in
    // ShapeLines exist.
    lines.emplace_back();
    std::optional<std::size_t> separator; // How many letters stand before it in its line.
    const auto lengthOf = [&](const SourceLine& line) { return letters.size() - line.start; };
    // Until here, line.length reaches up to the last letter that isn't white space. "ab" with two
    // spaces after it keeps 2 letters. A line of three spaces has length 0 and keeps min(3, max(0,
    // 1)) = 1 of them, and an empty one keeps none.
    const auto endLine = [&](SourceLine& line) {
        if (wrappingMode == WrappingModeType::None || caretCursor)
            line.length = lengthOf(line);
        else // White space at its end goes, unless there is nothing else.
            line.length = std::min(lengthOf(line), std::max<std::size_t>(line.length, 1));
        // Cutting the letters themselves, not just the length, makes the line feed follow right
        // after the line. ShapeLines looks for it there.
        letters.resize(line.start + line.length);
    };
    while (!markup.IsAtEnd()) {
        const TextMarkup::Character character = markup.GetCharacter();
        TextCodepoint letter{.character = character.codePoint,
                             .format = markup.GetFormat(),
                             .script = latin,
                             .textStart = std::uint32_t(character.start),
                             .textLength = std::uint16_t(character.cluster.size())};
        SourceLine& line = lines.back();
        if (letter.character == TextMarkup::specialImageChar) {
            if (AddImage(letter)) {
                // An image counts as visible, so the line reaches past it and past the isolate
                // sign that AddImage may have added.
                line.length = lengthOf(line);
                continue;
            }
            // No atlas has the sprite, so the replacement character is shown like any other
            // letter.
            letter.character = ReplacementCharacter;
        }
        if (letter.character >= ' ') {
            AddLetter(letter, character.cluster, line);
        } else if (letter.character == TextMarkup::richTextMarkerChar) {
            // The marker also changes the block's own setting, so a later reading of the text
            // starts with tags switched on.
            richTextFormat = true;
            markup.SetReadsTags(true);
        } else if (letter.character == TextMarkup::unitSeparatorChar && !separator) {
            // Only the first separator counts, and it doesn't become a letter itself.
            separator = lengthOf(line);
        } else if (letter.character == '\n' && (!markup.IsAtEnd() || shownText.ends_with('\n'))) { // A tag at the end begins no line.
            // The line has to be closed before the line feed is added, or its white space couldn't
            // be cut off. The line feed belongs to no line: the next one starts behind it.
            endLine(line);
            letter.charType = CharType::LineFeed;
            letters.push_back(letter);
            lines.push_back({.start = letters.size()});
        }
    }
    endLine(lines.back());
    ShapeLines(lines, separator);
}

void UITextBlock::AddLetter(TextCodepoint letter, std::string_view cluster, SourceLine& line)
{
    // This assigns the whole type, so the flags below can only be added after it.
    letter.charType = Bidi::GetCharType(char32_t(letter.character));
    if (letter.character >= firstShaped) {
        // One visible letter from 256 on sends its whole line through HarfBuzz. "é" (233) doesn't,
        // "ж" (1078) does.
        line.needsShaping = line.needsShaping || !IsInvisible(letter.character);
        if (!cluster.empty())
            letter.charType |= CharType::Cluster;
        if (StringHelper::IsEmojiCharCP(letter.character, cluster)) {
            letter.charType |= CharType::Emoji | CharType::KeepsAspect;
            hasEmoji = true;
        }
    }
    textCodepointsLineInfo.push_back(letter);
    if (!letter.Has(CharType::WhiteSpace))
        line.length = textCodepointsLineInfo.size() - line.start;
    hasRTL = hasRTL || letter.Has(CharType::RightToLeft);
    hasItalic = hasItalic || (GetFormat(letter).formatFlags & FormatFlags::Italic);
}

// Works on the token that the markup read last. If no atlas has its sprite, the token stays
// without an atlas, by which ReadMissingImages finds this block when sprites are added.
bool UITextBlock::AddImage(TextCodepoint letter)
{
    TextTokenInfo& image = textTokenInfo.back();
    image.atlas = UIAtlas::FindWithSprite(image.token);
    if (!image.atlas)
        return false;
    image.letter = std::int32_t(letter.textStart);
    const TextFormat& format = textFormats[letter.format];
    const bool isBehindText = format.changeFlags & FormatFlags::Encapsulates;
    const FontInformation& info = *GetFont(textFormats.front())->GetFontInfo();
    if (isBehindText)
        letter.charType = CharType::Cluster;
    if (const auto picture = UIPicture::FromSprite(image.atlas, image.token)) {
        CharInformation& glyph = letter.characterInfo;
        glyph.charID = letter.character;
        glyph.h = image.scale * info.tmCapHeight * UIFontManager::tokenImageScale;
        // The width keeps the picture's proportions: at a height of 20, a picture of 64 x 32
        // becomes 40 wide. A picture without height gets no width instead of a division by zero.
        glyph.w = picture->size.height > 0 ? glyph.h * picture->size.width / picture->size.height : 0;
        // An image behind text doesn't move the pen, so the text starts on top of it.
        // SqueezeUnbrokenPart gives it its final width.
        glyph.advanceX = isBehindText ? 0 : glyph.w;
        glyph.offsetX = image.offset.x;
        // Offsets count downwards from the base line. This centres the image on half the height of
        // a capital: with a height of 30 and capitals of 20 it reaches from -25 to 5, around -10.
        glyph.offsetY = image.offset.y - (glyph.h + info.tmCapHeight) / 2;
    }
    textCodepointsLineInfo.push_back(letter);
    if (isBehindText) // What stands on it runs as if it stood alone.
        textCodepointsLineInfo.push_back(
            {.character = firstStrongIsolate, .format = letter.format, .script = latin, .textStart = letter.textStart});
    return true;
}

// ---- Directions and glyphs

ParagraphDirection UITextBlock::FindDirection(bool hasSeparator) const
{
    using enum ParagraphDirection;
    using Alignment = TextHorizontalAlignmentType;
    switch (textDirection) {
    case TextDirectionType::LeftToRight:
        return LeftToRight;
    case TextDirectionType::RightToLeft:
        return RightToLeft;
    case TextDirectionType::GameLanguage:
        return rtlLanguage ? RightToLeft : LeftToRight;
    default:
        // Neutral leaves the direction to the letters. The cases below only matter when a
        // right-to-left language meets text that needs bidi.
        if (!hasRTL || !rtlLanguage || textHorizontalAlignment == Alignment::Bidirectional)
            return Neutral;
        if (textHorizontalAlignment == Alignment::RightDirectional)
            return LeftToRight;
        return hasSeparator && textHorizontalAlignment != Alignment::LeftDirectional ? Neutral : RightToLeft;
    }
}

// Rebuilds textCodepointsLineInfo line by line from a copy, since shaping can turn letters into
// fewer or more glyphs. After this, the indices in the source lines fit only the copy.
void UITextBlock::ShapeLines(std::span<const SourceLine> lines, std::optional<std::size_t> separator)
{
    if (!hasRTL && std::ranges::none_of(lines, &SourceLine::needsShaping))
        return;
    // Static to keep its memory between texts, so this method must not be entered again while it
    // runs.
    static std::vector<TextCodepoint> source;
    source.assign(textCodepointsLineInfo.begin(), textCodepointsLineInfo.end());
    textCodepointsLineInfo.clear();
    const auto lettersOf = [&](const SourceLine& line) { return std::span(source).subspan(line.start, line.length); };

    ParagraphDirection direction = FindDirection(separator.has_value());
    if (separator && hasRTL &&
        BidiGetBaseDir(lettersOf(lines[0]).first(std::min(*separator, lines[0].length))) == ParagraphDirection::RightToLeft)
        direction = ParagraphDirection::WeakRightToLeft; // A name before the message says how it runs if nothing else does.
    for (const SourceLine& line : lines) {
        const std::span<TextCodepoint> letters = lettersOf(line);
        if (hasRTL && !letters.empty()) {
            // Directions are settled before shaping, as HarfBuzz shapes runs of a single
            // direction. The result is handed on to the next line as its starting direction.
            direction = BidiProcessText(letters, direction, !line.needsShaping);
            baseRTL = baseRTL || direction == ParagraphDirection::RightToLeft;
        }
        if (line.needsShaping)
            HarfBuzzProcessText(letters, textCodepointsLineInfo);
        else
            textCodepointsLineInfo.insert(textCodepointsLineInfo.end(), letters.begin(), letters.end());
        // Puts back the line feed that stands right behind each line but the last. The comparison
        // is by address, so the loop has to go by reference.
        if (&line != &lines.back())
            textCodepointsLineInfo.push_back(source[line.start + line.length]);
    }
    // If the weak direction is still there after the last line, no line has settled on another,
    // and the name before the separator decides.
    if (separator && hasRTL)
        baseRTL = baseRTL || direction == ParagraphDirection::WeakRightToLeft;
}

void UITextBlock::FindGlyphs()
{
    int format = -1;
    UIFont* font = nullptr;
    for (TextCodepoint& letter : textCodepointsLineInfo) {
        // Images have brought their own measures, and line feeds need none.
        if (letter.characterInfo.HasGlyph() || letter.character < ' ')
            continue;
        if (format != letter.format) {
            format = letter.format;
            font = GetFont(textFormats[format]);
        }
        if (font)
            letter.characterInfo = font->GetCharacterInformation(letter.character, letter, letter.GetCluster(shownText));
    }
}

// Finds each stretch of neighbouring letters that must not be broken. If letters 3 to 7 are such
// ones, the part is [3, 8) and the search goes on from 8.
void UITextBlock::SqueezeUnbrokenParts()
{
    const auto isUnbroken = [this](const TextCodepoint& letter) { return GetFormat(letter).formatFlags & FormatFlags::NoBreak; };
    const std::span<TextCodepoint> letters = textCodepointsLineInfo;
    for (auto begin = std::ranges::find_if(letters, isUnbroken); begin != letters.end();) {
        const auto end = std::find_if_not(begin, letters.end(), isUnbroken);
        SqueezeUnbrokenPart({begin, end});
        begin = std::find_if(end, letters.end(), isUnbroken);
    }
}

void UITextBlock::SqueezeUnbrokenPart(std::span<TextCodepoint> part)
{
    // The scale at which nothing has been fitted yet. The real one is only known in
    // UpdateLineInfo.
    const float fontSize = fontScale * GetFont(textFormats.front())->GetScaleAdjustment();
    float width = 0;
    const TextCodepoint* previous = nullptr;
    for (const TextCodepoint& letter : part) {
        if (letter.Has(CharType::LineFeed))
            break;
        if (UIFont* font = GetFont(GetFormat(letter)))
            width += fontSize * GetFormat(letter).scale * font->GetCharacterAdvance(letter, previous, fontSpacing);
        previous = &letter;
    }

    // A part 300 wide with a limit of 240 has its formats scaled by 0.8. They are changed once
    // each, not once per letter, or the factor would pile up.
    if (const float widest = GetFormat(part[0]).maxNoBr; width > widest) {
        // All formats that were begun there are only used there.
        const auto [first, last] = std::ranges::minmax(part, {}, &TextCodepoint::format);
        for (std::size_t format = first.format; format <= last.format; ++format)
            textFormats[format].scale *= widest / width;
        width = widest;
    }
    const TextFormat& format = GetFormat(part[0]);
    const float size = fontSize * format.scale;
    if (part[0].character != TextMarkup::specialImageChar || !(format.changeFlags & FormatFlags::Encapsulates) || size == 0)
        return;
    CharInformation& image = part[0].characterInfo;
    // Dividing by size turns the width back into glyph units. A negative offset lets the image
    // stick out on both sides: a width of 200 at size 2 and an offset of -5 give 100 + 10 = 110.
    image.w = width / size - 2 * image.offsetX;
    // On an odd level the text runs to the left from the pen, so the image has to begin a whole
    // width further left.
    if (part[0].embeddingLevel % 2 != 0)
        image.offsetX -= width / size;
}

// ---- When the glyph atlas was emptied, or another atlas has come

void UITextBlock::ProcessFontChange()
{
    struct Shown {
        float depth;
        bool isVisible;
        UITextBlock* block;
    };
    std::vector<Shown> all;
    for (UITextBlock* block : World::FindAllLoaded<UITextBlock>())
        if (!block->textCodepointsLineInfo.empty())
            all.push_back({block->GetTransform().GetPosition().z, block->GetMeshRendererVisible(), block});
    // Smaller depths come first. The passes below then ask for visible letters, hidden letters,
    // visible emoji and hidden emoji, in this order.
    std::ranges::stable_sort(all, {}, &Shown::depth);

    // If not all find a place, those at the back and out of sight should go without, and pictures rather than letters.
    for (const bool takesEmoji : {false, true})
        for (const bool takesHidden : {false, true})
            for (const Shown& each : all)
                if (each.isVisible || takesHidden)
                    each.block->RequestGlyphs(takesEmoji);
    // The letters still hold the character information from before, so each block has to read its
    // text again.
    for (const Shown& each : all)
        each.block->OnTextChanged();
}

void UITextBlock::ReadMissingImages()
{
    for (UITextBlock* block : World::FindAllLoaded<UITextBlock>())
        if (std::ranges::any_of(block->textTokenInfo, [](const TextTokenInfo& image) { return !image.atlas; }))
            block->OnTextChanged();
}

void UITextBlock::RequestGlyphs(bool ofEmoji) const
{
    for (const TextCodepoint& letter : textCodepointsLineInfo) {
        const bool isWanted = letter.Has(CharType::Emoji) == ofEmoji && letter.characterInfo.HasGlyph() && letter.character >= ' ';
        // The result is dropped, as the request itself is what counts. It goes by the charID that
        // the letter already has, and its cluster is looked up in shownText, which must still be
        // the text these letters were read from.
        if (UIFont* font = isWanted ? GetFont(GetFormat(letter)) : nullptr)
            font->GetCharacterInformation(letter.characterInfo.charID, letter, letter.GetCluster(shownText));
    }
}

// ---- Texts for others

std::string UITextBlock::GetRichTextStrippedText() const
{
    return StripRichTextText(textManagerMessage.empty() ? text : GetTextFromManager());
}

// Reads with formats and images of its own, so the block's letters and tokens stay as they are.
std::string UITextBlock::StripRichTextText(const std::string& markedUp) const
{
    std::vector<TextFormat> formats{{.fontStyle = fontStyle}};
    std::vector<TextTokenInfo> images;
    TextMarkup markup(markedUp, richTextFormat, {.fontStyles = fontStyles, .formats = formats, .tokens = images});
    std::string stripped;
    while (!markup.IsAtEnd()) {
        const auto [codePoint, cluster, start] = markup.GetCharacter();
        // A cluster is taken whole. Of single code points, null, carriage returns, the image sign
        // and the control characters above it are left out.
        if (!cluster.empty())
            stripped += cluster;
        else if (codePoint != 0 && codePoint != '\r' && (codePoint < TextMarkup::specialImageChar || codePoint >= ' '))
            AppendCodePoint(stripped, char32_t(codePoint));
    }
    return stripped;
}

// Prepares a text from elsewhere for being put into marked-up text. Signs that steer TextMarkup or
// the direction are dropped, and a tag is broken up by a word joiner behind its "<". Isolated,
// "Bob" becomes 12 bytes: a sign of 3 bytes before it, and two behind it.
std::string UITextBlock::EscapeTags(std::string_view foreign, bool isIsolated)
{
    if (foreign.empty())
        return {};
    std::string escaped(isIsolated ? isolateBegin : "");
    for (std::size_t i = 0; i < foreign.size(); ++i) {
        if (foreign[i] == TextMarkup::specialImageChar || foreign[i] == TextMarkup::richTextMarkerChar ||
            foreign[i] == TextMarkup::unitSeparatorChar)
            continue;
        // These direction signs take three bytes in UTF-8, whose byte order follows the code
        // points, so comparing strings is enough. A shorter rest at the end sorts before the first
        // of its range and isn't matched.
        const std::string_view sign = foreign.substr(i, 3);
        if ((sign >= "\u202A" && sign <= "\u202E") || (sign >= "\u2066" && sign <= "\u2069")) { // They would turn what follows, too.
            i += sign.size() - 1;
            continue;
        }
        const bool beginsToken = std::isalpha(static_cast<unsigned char>(foreign[i])) != 0; // Such as <C:R> and <TAP>.
        // Looks at what was written, not at what was read, so a "<" is still noticed if a dropped
        // sign stood between it and the letter.
        if (escaped.ends_with('<') && (beginsToken || TextMarkup::BeginsTag(foreign.substr(i))))
            escaped += wordJoiner;
        escaped += foreign[i];
    }
    if (!escaped.ends_with(zeroWidthSpace)) // No tag that is still open there is closed by what follows.
        escaped += zeroWidthSpace;
    // Comes last so that the zero width space lies inside the isolate. As isolate signs within the
    // text were dropped, this one closes the one opened above.
    if (isIsolated)
        escaped += isolateEnd;
    return escaped;
}
