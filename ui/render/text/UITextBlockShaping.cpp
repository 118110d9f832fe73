// How the letters of a line find out their direction, and which glyphs show them.

#include <unicode/uchar.h>

#include "engine/Utf8.h"
#include "engine/text/Bidi.h"
#include "engine/text/FontFile.h"
#include "engine/text/Shaping.h"
#include "ui/render/text/FontFallbacks.h"
#include "ui/render/text/UITextBlock.h"

namespace
{

// Compared with in FindScripts: these three tags are what a letter can have without a script of
// its own to offer its neighbours.
constexpr ScriptTag common = MakeScript("Zyyy"), inherited = MakeScript("Zinh"), unknown = MakeScript("Zzzz");
constexpr char32_t objectReplacement = 0xFFFC;
constexpr std::int32_t zeroWidthSpace = 0x200B;
/// In pixels of the font: smaller differences need no glyph of their own.
constexpr float advanceTolerance = 0.01f;
/// In bytes: a letter with more marks than any language has.
constexpr std::size_t longestCluster = 64;

using Letters = std::span<TextCodepoint>;

/// Images and emoji are no letters for those who look at directions and scripts.
bool IsObject(const TextCodepoint& letter)
{
    return letter.Has(CharType::Cluster | CharType::Emoji) || letter.character == TextMarkup::specialImageChar;
}

// In the bidi algorithm odd levels run right to left and even ones left to right. Digits inside
// right-to-left text have level 2, for example, and so still read forwards.
bool IsRightToLeft(const TextCodepoint& letter)
{
    return letter.embeddingLevel % 2 != 0;
}

/// Valid until the next call.
std::span<char32_t> GetCodePoints(std::span<const TextCodepoint> letters)
{
    // Objects become a placeholder instead of being left out, so index i here is letter i of the
    // line. Callers may change the result in place without touching the letters. As the buffer is
    // static, two threads must not be in here at once.
    static std::vector<char32_t> codePoints;
    codePoints.resize(letters.size());
    std::ranges::transform(letters, codePoints.begin(),
                           [](const TextCodepoint& each) { return IsObject(each) ? objectReplacement : char32_t(each.character); });
    return codePoints;
}

/// What belongs to no script has that of the letters before it, or else of the first ones behind it.
void FindScripts(Letters line)
{
    const std::span<const ScriptTag> scripts = Shaping::GetScripts(GetCodePoints(line), false);
    const auto isReal = [](ScriptTag script) { return script != common && script != inherited && script != unknown; };
    const auto first = std::ranges::find_if(scripts, isReal);
    // Letters before the first real script take that one, so a line that begins with a bracket
    // doesn't get a run for it alone. In "(a 1" all four become Latin, but only the blank and the
    // digit are marked as CommonScript, because they stand behind the first real letter. Without a
    // real script the line stays common and nothing is marked.
    ScriptTag last = first == scripts.end() ? common : *first;
    for (std::size_t i = 0; i < line.size(); ++i) {
        if (isReal(scripts[i]))
            last = scripts[i];
        else if (scripts[i] == common && scripts.begin() + std::ptrdiff_t(i) > first)
            line[i].charType |= CharType::CommonScript;
        line[i].script = last;
    }
}

/// The letters of one script, direction and font.
struct Run {
    Letters letters;
    std::string_view text; ///< of which the letters are parts
    UIFont& font;
    std::optional<FontFallbacks::Fallback> fallback;
    std::vector<TextCodepoint>& shaped; ///< where the result goes

    // Letters for which this is false stay in the line as they are: no shaped glyph replaces them,
    // and a font that lacks them isn't rejected for it.
    bool IsShown(std::size_t index) const { return !IsObject(letters[index]) && letters[index].character != zeroWidthSpace; }
};

TextCodepoint MakeShapedLetter(const Run& run, const TextCodepoint& letter, const ShapedGlyph& glyph, float widthScale, float heightScale)
{
    TextCodepoint shaped = letter;
    shaped.charType |= CharType::Shaped | (run.fallback ? CharType::FallbackFont : 0);
    // Glyph numbers count within one font, so those of a fallback font carry its index from bit 24
    // upwards. Index 2 and glyph 5 give 0x02000005, besides shapedBit.
    const std::int32_t index = run.fallback && run.fallback->font ? run.fallback->index << 24 : 0;
    shaped.characterInfo = run.font.GetCharacterInformation(CharInformation::shapedBit | index | std::int32_t(glyph.glyph), shaped);
    float advance = widthScale * glyph.advance;
    // A glyph without advance, such as a mark on its letter, gets no spacing or it would push the
    // next letter away. Letters that join to the right take only negative spacing, as a gap would
    // tear the stroke: with an advance of 10, a spacing of 2 gives 12 otherwise but 10 here, and
    // -1 gives 9 in both cases.
    if (advance != 0)
        advance += letter.Has(CharType::JoinsRight) ? std::min(run.font.spacingAdjustX, 0.f) : run.font.spacingAdjustX;
    if (glyph.offsetX != 0 || glyph.offsetY != 0 || std::abs(advance - shaped.characterInfo.advanceX) >= advanceTolerance)
        shaped.characterInfo = shaped.characterInfo.CloneWithOffset(widthScale * glyph.offsetX, heightScale * glyph.offsetY, advance);
    return shaped;
}

/// False if the font lacks some of them.
bool ShapeByFont(const Run& run)
{
    const FontFile* file = run.fallback && run.fallback->font ? run.fallback->font : run.font.file.get();
    if (!file || run.font.type != UIFont::FontType::System)
        return false;
    const std::span<char32_t> codePoints = GetCodePoints(run.letters);
    // The entry is replaced and not removed, so clusters still index run.letters. IsShown looks at
    // the letters themselves and still finds the zero width space there.
    std::ranges::replace(codePoints, char32_t(zeroWidthSpace), objectReplacement);
    const bool isReversed = IsRightToLeft(run.letters[0]);
    const std::span<const ShapedGlyph> glyphs =
        Shaping::Shape(codePoints, *file, run.font.dynamicFontSize, isReversed, run.letters[0].script);
    // Glyph 0 is the font's sign for a character that it lacks. It rejects the font only when
    // there is no fallback. With one, shaping goes on, and the missing letters are passed on
    // unshaped below.
    const auto isMissing = [&](const ShapedGlyph& each) { return each.glyph == 0 && run.IsShown(each.cluster); };
    if (glyphs.empty() || (!run.fallback && std::ranges::any_of(glyphs, isMissing)))
        return false;

    // Brings a fallback font to the capital height of the run's own font: 14 against 20 gives 0.7.
    // A fallback that reports no capital height keeps its size.
    float heightScale = 1;
    if (run.fallback && run.fallback->font)
        if (const float capHeight = file->Measure(run.font.dynamicFontSize).capHeight; capHeight != 0)
            heightScale = run.font.GetFontInfo()->tmCapHeight / capHeight;
    const float widthScale = heightScale * run.font.GetFontTransformX() / 256.f;
    // No cluster has this number, so the first glyph always counts as the first of its letter.
    std::uint32_t previous = std::numeric_limits<std::uint32_t>::max();
    for (std::size_t i = 0; i < glyphs.size(); ++i) {
        // The shaper returns right-to-left runs as they appear from left to right. Reading them
        // from the back keeps the result in the order of the text, which ReorderLine expects.
        // Clusters 0, 1, 1, 2 give letter 1 twice, the second time as a mark. Clusters 0, 2 are a
        // ligature, and letter 1 gets no entry, so the result can be longer or shorter than the
        // run.
        const ShapedGlyph& glyph = glyphs[isReversed ? glyphs.size() - 1 - i : i];
        TextCodepoint letter = run.letters[glyph.cluster];
        const bool isFirst = std::exchange(previous, glyph.cluster) != glyph.cluster;
        if (!isFirst) // What else belongs to the letter is like a mark: no line ends before it.
            letter.charType = (letter.charType | CharType::Mark) & ~CharType::Digit;
        // Digits, objects, zero width spaces and missing glyphs stay ordinary characters. They are
        // added with their first glyph only, or they would appear twice.
        const bool isShaped = glyph.glyph != 0 && run.IsShown(glyph.cluster) && !letter.Has(CharType::Digit);
        if (isShaped) {
            run.shaped.push_back(MakeShapedLetter(run, letter, glyph, widthScale, heightScale));
        } else if (isFirst) {
            // The shaper mirrors the glyphs it chooses, but this letter is shown by its character,
            // so "(" has to become ")" here.
            if (isReversed && run.IsShown(glyph.cluster))
                letter.character = std::int32_t(Bidi::Mirror(char32_t(letter.character)));
            run.shaped.push_back(letter);
        }
    }
    return true;
}

/// Joins a letter with the marks behind it, if one of these stands beside it: which side that is depends on the script. Returns how many.
std::size_t JoinMarks(const Run& run, std::size_t index, TextCodepoint& letter)
{
    std::size_t textEnd = letter.textStart;
    NextCodePoint(run.text, textEnd);
    bool hasSpacingMark = false;
    std::size_t end = index + 1;
    // A mark counts only if its bytes follow directly on those before it, so that the cluster is
    // one unbroken piece of the text. A letter of 3 bytes at 10 with a mark of 3 bytes at 13 gives
    // textLength 6. The limit is tested before a mark is added, so the last one may reach slightly
    // beyond it.
    for (; end < run.letters.size() && run.letters[end].textStart == textEnd && textEnd - letter.textStart < longestCluster; ++end) {
        const std::int32_t codePoint = run.letters[end].character;
        if ((U_GET_GC_MASK(codePoint) & U_GC_M_MASK) == 0)
            break;
        hasSpacingMark = hasSpacingMark || u_charType(codePoint) == U_COMBINING_SPACING_MARK;
        NextCodePoint(run.text, textEnd);
    }
    // Marks that stand above or below the letter need no cluster. They stay letters of their own,
    // and the caller goes on with the first of them.
    if (!hasSpacingMark)
        return 0;
    letter.charType |= CharType::Cluster;
    letter.textLength = std::uint16_t(textEnd - letter.textStart);
    const std::string_view cluster = letter.GetCluster(run.text);
    letter.characterInfo = run.font.GetCharacterInformation(UIFont::GetClusterID(cluster), letter, cluster);
    return end - index - 1;
}

/// For fonts that can't do it: Arabic letters have characters of their own for their forms.
void ShapeByCharacters(const Run& run)
{
    const bool isReversed = IsRightToLeft(run.letters[0]);
    const std::span<char32_t> codePoints = GetCodePoints(run.letters);
    // Rewrites codePoints in place, one for one, so codePoints[i] still belongs to letter i.
    // Letters that aren't shown must not take their character from there, as objects have only the
    // placeholder in it.
    Bidi::ShapeArabic(codePoints, isReversed ? ParagraphDirection::RightToLeft : ParagraphDirection::LeftToRight, false);
    for (std::size_t i = 0; i < run.letters.size(); ++i) {
        TextCodepoint letter = run.letters[i];
        if (run.IsShown(i))
            letter.character = std::int32_t(isReversed ? Bidi::Mirror(codePoints[i]) : codePoints[i]);
        if (run.fallback)
            letter.charType |= CharType::FallbackFont;
        else if (run.IsShown(i))
            i += JoinMarks(run, i, letter);
        run.shaped.push_back(letter);
    }
}

} // namespace

ParagraphDirection UITextBlock::BidiGetBaseDir(std::span<const TextCodepoint> letters)
{
    if (letters.empty())
        return ParagraphDirection::Neutral;
    const std::span<char32_t> codePoints = GetCodePoints(letters);
    // A player's name is isolated from the text around it, but here it counts.
    std::ranges::replace_if(codePoints, [](char32_t each) { return each >= 0x2066 && each <= 0x2069; }, objectReplacement);
    return Bidi::GetDirection(codePoints);
}

// Has to run before HarfBuzzProcessText, which splits the line by embeddingLevel and reads
// JoinsRight for the spacing. The letters stay in the order of the text. Resolve leaves mirrored
// characters in codePoints, and objects are skipped because the placeholder would overwrite them.
ParagraphDirection UITextBlock::BidiProcessText(std::span<TextCodepoint> line, ParagraphDirection direction, bool doMirroring)
{
    const std::span<char32_t> codePoints = GetCodePoints(line);
    const BidiText found = Bidi::Resolve(codePoints, direction, doMirroring);
    for (std::size_t i = 0; i < found.levels.size(); ++i) {
        line[i].embeddingLevel = found.levels[i];
        if (found.joinsRight[i] != 0)
            line[i].charType |= CharType::JoinsRight;
        if (doMirroring && IsRightToLeft(line[i]) && !IsObject(line[i]))
            line[i].character = std::int32_t(codePoints[i]);
    }
    return found.direction;
}

// Appends to shaped without clearing it, run by run in the order of the text. Without a font the
// letters are copied unshaped, so none is lost.
void UITextBlock::HarfBuzzProcessText(std::span<TextCodepoint> line, std::vector<TextCodepoint>& shaped) const
{
    FindScripts(line);
    for (std::size_t begin = 0, end = 0; begin < line.size(); begin = end) {
        const TextCodepoint& first = line[begin];
        const auto& style = textFormats[first.format].fontStyle;
        // Formats that differ in something other than the font style share a run, since a cut
        // there would keep letters on both sides from joining or forming a ligature.
        const auto belongs = [&](const TextCodepoint& each) {
            return each.script == first.script && each.embeddingLevel == first.embeddingLevel &&
                   (each.format == first.format || textFormats[each.format].fontStyle == style);
        };
        // The letter at begin belongs to its own run, so a run is never empty. The loop relies on
        // that to move on, and the shaping methods to read letters[0].
        while (end < line.size() && belongs(line[end]))
            ++end;
        const Letters letters = line.subspan(begin, end - begin);
        UIFont* font = GetFont(textFormats[first.format]);
        if (!font) {
            shaped.insert(shaped.end(), letters.begin(), letters.end());
            continue;
        }
        const Run run{letters, shownText, *font, FontFallbacks::Get(first.script), shaped};
        if (!ShapeByFont(run))
            ShapeByCharacters(run);
    }
}

// Levels are read from line, which keeps the order of the text, while display must start as a copy
// of it with the same length. Passing the same letters for both would move the levels during the
// search. For A B C 1 2 with levels 0 1 1 2 2, level 2 gives A B C 2 1, then level 1 gives A 1 2 C
// B: the digits are turned twice and read forwards again.
void UITextBlock::ReorderLine(std::span<const TextCodepoint> line, std::span<TextCodepoint> display)
{
    int highest = 0;
    for (const TextCodepoint& letter : line)
        highest = std::max<int>(highest, letter.embeddingLevel);
    for (int level = highest; level > 0; --level) {
        const auto isWithin = [=](const TextCodepoint& letter) { return letter.embeddingLevel >= level; };
        for (auto begin = std::ranges::find_if(line, isWithin); begin != line.end();) {
            const auto end = std::find_if_not(begin, line.end(), isWithin);
            std::reverse(display.begin() + (begin - line.begin()), display.begin() + (end - line.begin()));
            begin = std::find_if(end, line.end(), isWithin);
        }
    }
}
