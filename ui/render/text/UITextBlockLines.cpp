// How letters come into lines.

#include "core/ScalarMath.h"
#include "engine/Utf8.h"
#include "ui/framework/view/UIUtility.h"
#include "ui/render/text/LineBreakRules.h"
#include "ui/render/text/UITextBlock.h"

namespace
{

/// By how much a line may be wider than its space.
constexpr float widthTolerance = 0.01f;

/// Letters that run in the same direction.
struct WordRun {
    // Index of its first letter in the block's letters. The run ends where the next one starts.
    int start;
    int level;
};

/// The runs of the line that is being made.
class WordRuns
{
public:
    void Clear() { runs.clear(); }
    // Letters have to come in the order of the text, without gaps, as the end of a run is worked
    // out from the start of the next.
    void Add(int index, const TextCodepoint& letter)
    {
        if (runs.empty() || runs.back().level != letter.embeddingLevel)
            runs.push_back({index, letter.embeddingLevel});
        last = index;
    }

    /// The letter that will be the leftmost or the rightmost one.
    int FindEdge(bool isLeft) const
    {
        // Needs at least one run. With letters 0 to 4 on level 0 and 5 to 9 on level 1, the right
        // edge is first sought in the last run. That is deeper, so level 1 looks at it from its
        // other end and finds letter 5, where the right-to-left run begins.
        std::size_t first = 0, end = runs.size();
        for (int level = 0;; ++level) { // Within each level run others of higher ones. On odd levels they follow each other to the left.
            const bool takesFirst = (level % 2 == 0) == isLeft;
            const std::size_t run = takesFirst ? first : end - 1;
            // The last letter of a run is the one before the next run, or the last letter added if
            // there is none.
            if (runs[run].level <= level)
                return takesFirst ? runs[run].start : run + 1 < runs.size() ? runs[run + 1].start - 1 : last;
            const auto isDeeper = [&](std::size_t index) { return runs[index].level > level; };
            if (takesFirst) {
                for (end = first + 1; end < runs.size() && isDeeper(end);)
                    ++end;
            } else {
                for (first = run; first > 0 && isDeeper(first - 1);)
                    --first;
            }
        }
    }

private:
    std::vector<WordRun> runs;
    int last = 0;
};

/// A line that still grows.
struct OpenLine {
    int start = 0;
    bool breaksWords = false; ///< it can end within words, until there is white space at which it can end
    bool hasVisible = false;
    std::int32_t lastCharacter = 0; ///< that is seen
    int words = 0;                  ///< that have ended
    // Sum of the advances, while width below is the widest extent of the ink so far.
    float pen = 0;
    float width = 0;

    // ---- Where it can end

    int breakEnd = -1; ///< its last letter then; -1 if it can't end yet
    int nextStart = 0; ///< where the next line would begin
    float breakWidth = 0;

    // Has to be called before the current letter is measured, as it keeps the width up to the
    // letter before.
    void AllowEnd(int end, int next)
    {
        breakEnd = end;
        nextStart = next;
        breakWidth = width;
    }
};

} // namespace

// Sets the scale, breaks the letters into lines and fits them to the space. ScaleToFit and
// FindAutofitScale call it again with a scale of their own and resizeScale off, which keeps them
// from being entered once more.
void UITextBlock::UpdateLineInfo(Size space, float scale, bool resizeScale)
{
    lineInfo.clear();
    UIFont* font = textFormats.empty() ? nullptr : GetFont(textFormats.front());
    if (!font)
        return;
    const bool isShortened = scaleToFit == ScaleToFitType::Shorten;
    const bool isFree = scaleToFit == ScaleToFitType::None || scaleToFit == ScaleToFitType::Autofit || isShortened;
    // Up, Down and Both don't go below minAutoScale. The other modes take the scale as it is.
    fitScale = isFree ? scale : std::max(scale, minAutoScale);
    calculatedScale = fitScale * fontScale * font->GetScaleAdjustment();
    if (!(space.width > 0 && space.height > 0) && !caretCursor)
        return;
    // AddLineInfo reorders each line within this copy, so it needs the same length and indices as
    // the letters in text order.
    if (hasRTL)
        textCodepointsDisplay = textCodepointsLineInfo;
    const bool mayScale = resizeScale && scaleToFit != ScaleToFitType::None && !isShortened;
    // The last line comes back without being added, since fitting may discard all lines and needs
    // its width first. While the text may still be scaled, words aren't broken.
    const TextLineInfo last = BreakLines(space.width, GetAllowWordWrap() && !mayScale);
    if (mayScale)
        ScaleToFit(space, last);
    else
        AddLineInfo(last, true);
    if (isShortened)
        for (TextLineInfo& line : lineInfo)
            if (line.width > space.width + widthTolerance)
                ShortenLine(line, space.width);
}

// Goes through the letters once, remembers the latest place where the line could end, and goes
// back there when the line gets too wide. With letters 10 wide, a space of 5 and room for 30, "aa
// bb" reaches 35 at its last letter. The line ends at letter 1 with a width of 20, and the next
// starts at letter 3.
TextLineInfo UITextBlock::BreakLines(float widest, bool breaksWords)
{
    static WordRuns runs;
    runs.Clear();
    const std::span<const TextCodepoint> letters = textCodepointsLineInfo;
    const int count = int(letters.size());
    OpenLine line{.breaksWords = breaksWords};
    const auto beginLine = [&](int start) {
        line = {.start = start, .breaksWords = breaksWords};
        runs.Clear();
    };

    int format = -1;
    UIFont* font = nullptr;
    float scale = 0;
    bool isUnbroken = false;
    for (int i = 0; i < count; ++i) {
        const TextCodepoint& letter = letters[i];
        if (format != letter.format) {
            format = letter.format;
            font = GetFont(textFormats[format]);
            scale = calculatedScale * textFormats[format].scale;
            isUnbroken = textFormats[format].formatFlags & FormatFlags::NoBreak;
        }
        // The first letter of a line has no predecessor, so nothing from the line before affects
        // its advance.
        const TextCodepoint* previous = i > line.start ? &letters[i - 1] : nullptr;
        const bool isLineFeed = letter.Has(CharType::LineFeed);
        if (isLineFeed || letter.Has(CharType::WhiteSpace)) {
            // White space before the first visible letter is no place to end, or empty lines would
            // come about. In unbroken parts only a line feed ends the line.
            if (line.hasVisible && (isLineFeed || !isUnbroken)) {
                line.AllowEnd(i - 1, i + 1); // The white space belongs to neither line.
                line.breaksWords = false;
                ++line.words;
            }
            if (isLineFeed) {
                AddLineInfo({.startIndex = line.start, .endIndex = i - 1, .words = std::int16_t(line.words), .width = line.width}, false);
                beginLine(i + 1);
                continue;
            }
        } else {
            // Between two letters, a line may end where the script changes or an emoji follows,
            // where words may be broken, or where the rules of the script allow it. It can't end
            // before a mark, which belongs to the letter before it.
            if (previous && !previous->Has(CharType::WhiteSpace) && !isUnbroken && !letter.Has(CharType::Mark) &&
                (((previous->script != letter.script || letter.Has(CharType::Emoji)) &&
                  LineBreakRules::CanEndLine(previous->script, line.lastCharacter, textLanguage)) ||
                 (line.breaksWords && !LineBreakRules::HasOwnRules(letter.script)) ||
                 (!letter.Has(CharType::CommonScript) &&
                  LineBreakRules::CanLineBreak(letter.script, line.lastCharacter, letter.character, textLanguage))))
                line.AllowEnd(i - 1, i);
            line.hasVisible = true;
            if (letter.character < 0x2066 || letter.character > 0x2069) // Isolates only tell how the text runs.
                line.lastCharacter = letter.character;
        }

        line.pen += font ? font->GetCharacterAdvance(letter, previous, fontSpacing) * scale : 0;
        const TextCodepoint* left = &letters[line.start];
        const TextCodepoint* right = &letter;
        // With mixed directions, the outermost letters on screen needn't be the first and the last
        // in the text, so the ink is measured at those that the runs give.
        if (hasRTL) {
            runs.Add(i, letter);
            left = &letters[runs.FindEdge(true)];
            right = &letters[runs.FindEdge(false)];
        }
        // Takes the maximum, as a later letter may stick out less than an earlier one did.
        line.width = std::max(line.width, line.pen + EndAdjust(*right) - StartAdjust(*left));
        // Without a place to end, the line grows on beyond the space. Shortening or scaling may
        // deal with it later.
        if (line.width > widest + widthTolerance && line.breakEnd >= 0 && GetAllowWordBreaks()) {
            // If no white space was skipped, the break lies between two letters, and the part
            // before it hasn't been counted as a word yet.
            const bool endsInWord = line.nextStart == line.breakEnd + 1;
            AddLineInfo({.startIndex = line.start,
                         .endIndex = line.breakEnd,
                         .words = std::int16_t(line.words + int(endsInWord)),
                         .lineBreak = true,
                         .width = line.breakWidth},
                        false);
            // The loop adds one, so it goes on at nextStart and measures the letters behind the
            // break again. As nextStart lies behind the start of the line, it can't run in
            // circles.
            i = line.nextStart - 1;
            beginLine(line.nextStart);
        }
    }
    return {.startIndex = line.start, .endIndex = count - 1, .words = std::int16_t(line.words + 1), .width = line.width};
}

void UITextBlock::AddLineInfo(TextLineInfo line, bool isLast)
{
    const std::span<const TextCodepoint> letters = textCodepointsLineInfo;
    const bool isEmpty = line.endIndex < line.startIndex;
    // Without a line feed before it, an empty last line is none, unless there is a caret to show.
    if (isEmpty && isLast && (letters.empty() ? !caretCursor : !letters.back().Has(CharType::LineFeed)))
        return;
    const int length = line.endIndex + 1 - line.startIndex;
    const std::span<const TextCodepoint> own = letters.subspan(std::size_t(line.startIndex), std::size_t(length));
    line.lineScale = letters.empty() ? 1 : 0;
    // For "a" and a line feed, the empty last line starts at index 2, beyond the letters, so index
    // 1, the line feed, gives the scale.
    if (isEmpty && !letters.empty()) // As high as the line feed that ends it, or the one before it.
        line.lineScale = GetFormat(letters[std::min(std::size_t(line.startIndex), letters.size() - 1)]).scale;
    for (const TextCodepoint& letter : own)
        line.lineScale = std::max(line.lineScale, GetFormat(letter).scale);

    const UIFont& font = *GetFont(textFormats.front());
    const FontInformation& info = font.uiDefinition == UIDefinition::HD ? font.fontInfoHD : font.fontInfoSD;
    // Room for outline and shadow, which reach beyond the glyphs.
    const float around = info.midlineAdjust + (font.outlineMagnitude + font.dropShadowSize) * font.dynamicFontScaler;
    const float height = around + info.midlineHeight;
    const float spacing = isLast ? 0 : UIUtility::AdjustForDefinition(verticalPackSpacing);
    float ascent = verticalPack == PackingModeType::VerticalPack ? 0 : around + info.midlineAscent;
    // Here the height comes from the font alone, so ink can't push lines apart. The height is in
    // final size, but yAdjust is left without calculatedScale.
    if (verticalPack == PackingModeType::LineHeight) {
        line.height = (height + spacing) * calculatedScale * line.lineScale;
        line.yAdjust = (ascent + font.spacingAdjustY / 2) * line.lineScale;
    } else {
        constexpr float infinity = std::numeric_limits<float>::infinity();
        float top = infinity, bottom = -infinity; // From the base line, downwards.
        for (const TextCodepoint& letter : own) {
            const float scale = GetFormat(letter).scale;
            if (!letter.characterInfo.HasGlyph())
                continue;
            top = std::min(top, scale * letter.characterInfo.offsetY);
            bottom = std::max(bottom, scale * (letter.characterInfo.offsetY + letter.characterInfo.h));
        }
        if (verticalPack != PackingModeType::VerticalPack) {
            float fontTop = -line.lineScale * (font.spacingAdjustY / 2 + ascent);
            float fontBottom = fontTop + line.lineScale * height;
            // LineFit adds the larger overhang on both sides, which keeps the text in the middle.
            // If the font reaches from -20 to 5 and the ink from -26 to 6, 6 is added to each
            // side, giving -26 to 11. The other modes only extend to the ink, -26 to 6.
            const float outside = std::max(fontTop - top, bottom - fontBottom);
            if (verticalPack == PackingModeType::LineFit && outside > 0) {
                fontTop -= outside;
                fontBottom += outside;
            }
            top = std::min(top, fontTop);
            bottom = std::max(bottom, fontBottom);
            // The ascent is already part of fontTop and would count twice in yAdjust.
            ascent = 0;
        }
        // With VerticalPack, a line without glyphs has no ink to measure and takes the height of
        // the font.
        const bool isKnown = std::isfinite(top);
        line.height = (isKnown ? bottom - top + spacing : height) * calculatedScale;
        line.yAdjust = ascent - (isKnown ? top : 0);
    }
    if (hasRTL)
        ReorderLine(own, std::span(textCodepointsDisplay).subspan(std::size_t(line.startIndex), std::size_t(length)));
    lineInfo.push_back(line);
}

// ---- The ink of letters

float UITextBlock::GetItalicScale() const
{
    return calculatedScale * fontStyle->font.italicStyle / 100;
}

// How far the ink begins to the right of the pen. An italic glyph leans to the left below the base
// line: if it reaches 5 below and leans by 0.2, its ink starts 1 further left.
float UITextBlock::StartAdjust(const TextCodepoint& letter) const
{
    const CharInformation& glyph = letter.characterInfo;
    if (!glyph.HasGlyph() || (fontSpacing == UIFont::FontSpacing::ForcedProportionalNumericOnly && letter.Has(CharType::Digit)))
        return 0;
    const TextFormat& format = GetFormat(letter);
    const bool isItalic = hasItalic && (format.formatFlags & FormatFlags::Italic);
    const float lean = isItalic ? (glyph.h + glyph.offsetY) * GetItalicScale() : 0;
    return (glyph.offsetX * calculatedScale - lean) * format.scale;
}

// How far the ink reaches beyond the advance: a width of 12, an advance of 10 and an offset of -1
// leave 1. Tops lie at negative offsets, so subtracting the lean of an italic letter moves its
// edge to the right.
float UITextBlock::EndAdjust(const TextCodepoint& letter) const
{
    const CharInformation& glyph = letter.characterInfo;
    if (!glyph.HasGlyph() || (fontSpacing == UIFont::FontSpacing::ForcedProportionalNumericOnly && letter.Has(CharType::Digit)))
        return 0;
    const TextFormat& format = GetFormat(letter);
    const bool isItalic = hasItalic && (format.formatFlags & FormatFlags::Italic);
    const float lean = isItalic ? glyph.offsetY * GetItalicScale() : 0;
    const float ink = letter.Has(CharType::WhiteSpace) ? 0 : glyph.w - glyph.advanceX + glyph.offsetX;
    return (ink * calculatedScale - lean) * format.scale;
}

// ---- Scaling

Size UITextBlock::GetLinesSize() const
{
    Size size;
    for (const TextLineInfo& line : lineInfo)
        size = {std::max(size.width, line.width), size.height + line.height};
    return size;
}

// Resizes finished lines without breaking them again, so it only suits cases in which the breaks
// can't change. A factor that isn't finite, as from a line without width or a space without limit,
// changes nothing.
void UITextBlock::ScaleLines(float scale)
{
    if (!std::isfinite(scale))
        return;
    fitScale *= scale;
    calculatedScale *= scale;
    for (TextLineInfo& line : lineInfo) {
        line.width *= scale;
        line.height *= scale;
    }
}

// The lines before the last are already in lineInfo. Each way through here either adds the last
// one or has UpdateLineInfo make them all anew.
void UITextBlock::ScaleToFit(Size space, const TextLineInfo& last)
{
    using enum ScaleToFitType;
    if (scaleToFit == Autofit && GetAllowWordBreaks()) {
        AddLineInfo(last, true);
        FindAutofitScale(space);
        return;
    }
    if (!GetAllowWordBreaks()) {
        TextLineInfo only = last;
        only.lineBreak = true; // So that it can be justified.
        AddLineInfo(only, true);
        const Size size = GetLinesSize();
        const bool isSmaller = size.width < space.width && size.height < space.height;
        const bool isLarger = size.width > space.width || size.height > space.height;
        // The tighter side decides: 100 x 20 in a space of 200 x 50 could grow by 2 or 2.5, and
        // grows by 2.
        if (scaleToFit == Both || scaleToFit == Autofit || (scaleToFit == Up && isSmaller) || (scaleToFit == Down && isLarger))
            ScaleLines(std::min(space.width / size.width, space.height / size.height));
        return;
    }
    // Where lines may break, only the width counts. If the widest line takes 120 of 100, the scale
    // is 0.83, and all lines are broken again at it, as smaller letters may leave room for more
    // words.
    const float widest = std::max(GetLinesSize().width, last.width);
    const float scale = widest > 0 ? space.width / widest : 1;
    const bool isWanted = scaleToFit == Both || (scaleToFit == Down && scale < 1) || (scaleToFit == Up && scale > 1);
    if (isWanted && scale != 1 && std::isfinite(scale))
        UpdateLineInfo(space, scale, false);
    else
        AddLineInfo(last, true);
}

// Only makes text smaller. It searches by halving, as a new scale moves the breaks, and so the
// height can't be worked out directly.
void UITextBlock::FindAutofitScale(Size space)
{
    const Size size = GetLinesSize();
    const Size ratio{space.width / size.width, space.height / size.height};
    const float smaller = std::min(ratio.width, ratio.height);
    // Written as a negation so that a ratio that is not a number ends here, too.
    if (lineInfo.empty() || !(smaller < 1))
        return;
    if (lineInfo.size() == 1) {
        ScaleLines(smaller);
        return;
    }

    // A word that is wider than the space has to fit, too.
    float widestWord = 0;
    for (const TextLineInfo& line : lineInfo)
        if (line.words == 1)
            widestWord = std::max(widestWord, line.width);
    // If the widest line is a single word of 300 in a space of 240, the search runs between 0 and
    // 0.8 instead of 0 and 1.
    const float largest = widestWord > 0 && widestWord >= size.width ? std::min(1.f, space.width / widestWord) : 1;
    // Longer texts get finer steps: 200 UTF-16 units count as 256, which gives 0.5 / 256.
    const float interval = 0.5f / float((Utf16Length(shownText) / 128 + 1) * 128);

    constexpr int tries = 8;
    float low = 0, high = 1, bestHeight = 0, bestScale = 0, currentScale = -1;
    for (int i = 0; i < tries && low < high; ++i) {
        const float middle = (low + high) / 2;
        const float scale = largest == 1 ? Zub::Math::Snap(middle, interval) : largest * middle;
        UpdateLineInfo(space, currentScale = scale, false);
        const Size tried = GetLinesSize();
        // Only the height steers the search. Too much width is made up for below: 110 in a space
        // of 100 at scale 0.6 becomes about 0.545.
        if (tried.height > space.height) {
            high = middle;
            continue;
        }
        if (tried.height > bestHeight) {
            bestHeight = tried.height;
            bestScale = tried.width > space.width ? scale * space.width / tried.width : scale;
        }
        low = middle;
    }
    // The lines belong to the last scale tried, which needn't be the best one.
    if (bestScale != currentScale)
        UpdateLineInfo(space, bestScale, false);
}

// Looks for the last place where the dots still fit and puts them over the letter there. With
// advances of 10 and room for 35, two letters and the dots make 30, while three would make 40.
// This changes the block's letters themselves, so the text has to be read again before it can be
// laid out for another space.
void UITextBlock::ShortenLine(TextLineInfo& line, float widest)
{
    const std::span<TextCodepoint> letters =
        std::span(textCodepointsLineInfo).subspan(std::size_t(line.startIndex), std::size_t(line.endIndex + 1 - line.startIndex));
    std::size_t length = 0;
    TextCodepoint dots;
    float pen = 0;
    const TextCodepoint* previous = nullptr;
    for (const TextCodepoint& letter : letters) {
        UIFont* font = GetFont(GetFormat(letter));
        const float scale = calculatedScale * GetFormat(letter).scale;
        // Dots neither separate a mark from its letter nor follow white space.
        if (font && !letter.Has(CharType::Mark) && !(previous && previous->Has(CharType::WhiteSpace))) { // It can end before this one.
            TextCodepoint end{.character = 0x2026,                                                       // "…"
                              .format = letter.format,
                              .script = letter.script,
                              .textStart = letter.textStart,
                              .embeddingLevel = letter.embeddingLevel};
            end.characterInfo = font->GetCharacterInformation(end.character, end);
            const float width = pen + font->GetCharacterAdvance(end, nullptr, fontSpacing) * scale;
            // The first place is taken even if the dots are too wide for it, so at least they are
            // shown.
            if (previous && width > widest)
                break;
            dots = end;
            length = std::size_t(&letter - letters.data());
            line.width = width;
        }
        pen += font ? font->GetCharacterAdvance(letter, previous, fontSpacing) * scale : 0;
        previous = &letter;
    }
    // The letters behind the dots stay in the list, which keeps the indices of the following lines
    // valid. They just belong to no line any more.
    letters[length] = dots;
    line.endIndex = line.startIndex + std::int32_t(length);
    // The display still holds the whole line in its old order, so the shortened part is copied and
    // reordered anew.
    if (hasRTL) {
        const std::span<TextCodepoint> display = std::span(textCodepointsDisplay).subspan(std::size_t(line.startIndex), length + 1);
        std::ranges::copy(letters.first(length + 1), display.begin());
        ReorderLine(letters.first(length + 1), display);
    }
}

// ---- The element's size

Size UITextBlock::CalculateRequiredSize(Size space)
{
    if (scaleToFit == ScaleToFitType::Shorten)
        readFor = UIDefinition::Invalid; // For a narrower space, lines may have lost letters.
    UpdateTextFromManager();
    const bool isTurned = textOrientation == TextOrientationType::Right || textOrientation == TextOrientationType::Left;
    // Turned text is laid out along the height, so the sides are swapped on the way in and again
    // on the way out.
    UpdateLineInfo(isTurned ? Size{space.height, space.width} : space, 1, true);
    const Size size = GetLinesSize();
    return isTurned ? Size{size.height, size.width} : size;
}

Size UITextBlock::MeasureOverride(Size available)
{
    constraintSize = available;
    return measuredSize = CalculateRequiredSize(available);
}

Size UITextBlock::ArrangeOverride(Size size)
{
    constexpr float tolerance = 0.0001f;
    Size required = measuredSize;
    // A negative width marks that the lines were made for another space than the measured one. The
    // amounts stay the same, which is why others read them through std::abs.
    if (constraintSize.width < 0 || size.width > constraintSize.width + tolerance || size.height > constraintSize.height + tolerance) {
        required = CalculateRequiredSize(size);
        constraintSize = constraintSize * -1; // The next time it has to be done again.
    }
    if (GetHorizontalAlignment() == HorizontalAlignmentType::Stretch)
        required.width = size.width;
    if (GetVerticalAlignment() == VerticalAlignmentType::Stretch)
        required.height = size.height;
    return {std::min(size.width, required.width), std::min(size.height, required.height)};
}

// Leaves the block with the given text, as the old one isn't put back. If there is no width to go
// by, it returns before touching the text.
float UITextBlock::CalculateTextSizeScale(const std::string& value)
{
    const Size space{std::max(GetDesiredSize().width, std::abs(constraintSize.width)),
                     std::max(GetDesiredSize().height, std::abs(constraintSize.height))};
    if (space.width <= 0)
        return 1;
    SetText(value);
    const float needed = CalculateRequiredSize(space).width;
    InvalidateMeasure(); // Its lines are for another space now.
    // Fitting may leave the text too wide. If 250 is needed where 200 is there, and fitScale is 1,
    // this gives 0.8.
    return needed > space.width ? std::min(fitScale, space.width / needed) : fitScale;
}

Size UITextBlock::CalculateTextBoundsSize(const std::string& value, bool useConstraintSize)
{
    constexpr float noLimit = std::numeric_limits<float>::infinity(); // Nothing is scaled to fit into that.
    Size space{noLimit, noLimit};
    if (useConstraintSize)
        space = {std::max(GetDesiredSize().width, std::abs(constraintSize.width)),
                 std::max(GetDesiredSize().height, std::abs(constraintSize.height))};
    // As in CalculateTextSizeScale, the block keeps this text afterwards.
    SetText(value);
    const Size needed = CalculateRequiredSize(space);
    InvalidateMeasure();
    return needed;
}
