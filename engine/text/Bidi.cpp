/*
 * Asks FriBidi which way text runs and hands its answers out in the engine's own types. Resolve
 * and ShapeArabic first run Analyse, which fills the shared analysis step by step, then may change
 * the caller's code points in place, and last run GetAnswer, whose spans point into that shared
 * memory. GetDirection writes its types there too, so a caller must be done with one answer before
 * asking for the next. GetCharType and Mirror look at a single code point and leave the shared
 * memory alone.
 */
#include "engine/text/Bidi.h"

#include <fribidi.h>

#include "engine/text/CharType.h"

// Directions are cast to FriBidiParType and back, and code points are handed over as FriBidiChar
// without a copy, so their numbers and sizes have to agree.
static_assert(int(ParagraphDirection::WeakLeftToRight) == FRIBIDI_PAR_WLTR && int(ParagraphDirection::WeakRightToLeft) == FRIBIDI_PAR_WRTL);
static_assert(int(ParagraphDirection::LeftToRight) == FRIBIDI_PAR_LTR && int(ParagraphDirection::RightToLeft) == FRIBIDI_PAR_RTL);
static_assert(int(ParagraphDirection::Neutral) == FRIBIDI_PAR_ON && sizeof(FriBidiChar) == sizeof(char32_t));

namespace
{

/// What FriBidi finds out about a text, kept from call to call for its memory.
struct Analysis {
    std::vector<FriBidiCharType> types;
    std::vector<FriBidiBracketType> brackets;
    std::vector<FriBidiLevel> levels;
    std::vector<FriBidiJoiningType> joining;
    std::vector<std::uint8_t> bidiLevels;
    std::vector<std::uint8_t> joinsRight;
};
// No lock guards it, so two threads must not be in Resolve, ShapeArabic or GetDirection at once.
Analysis analysis;

FriBidiChar* Letters(std::span<const char32_t> codePoints)
{
    return reinterpret_cast<FriBidiChar*>(const_cast<char32_t*>(codePoints.data()));
}

void FindTypes(std::span<const char32_t> codePoints)
{
    analysis.types.resize(codePoints.size());
    fribidi_get_bidi_types(Letters(codePoints), int(codePoints.size()), analysis.types.data());
}

/// False if the text is empty or there is no memory.
bool Analyse(std::span<const char32_t> codePoints, FriBidiParType& direction)
{
    const int count = int(codePoints.size());
    if (count == 0)
        return false;
    FindTypes(codePoints);
    analysis.brackets.resize(count);
    analysis.levels.resize(count);
    analysis.joining.resize(count);
    fribidi_get_bracket_types(Letters(codePoints), count, analysis.types.data(), analysis.brackets.data());
    // The direction goes in as the wish and comes out as what was found. The result is the highest
    // level plus one, so 0 can only mean failure.
    if (fribidi_get_par_embedding_levels_ex(analysis.types.data(), analysis.brackets.data(), count, &direction, analysis.levels.data()) ==
        0)
        return false;
    fribidi_get_joining_types(Letters(codePoints), count, analysis.joining.data());
    // Turns the joining types, in place, into how each letter is really joined, which depends on
    // its neighbours and needs the levels first.
    fribidi_join_arabic(analysis.types.data(), count, analysis.levels.data(), analysis.joining.data());
    return true;
}

BidiText GetAnswer(FriBidiParType direction)
{
    constexpr int isJoined = FRIBIDI_MASK_JOINS_RIGHT | FRIBIDI_MASK_ARAB_SHAPES;
    analysis.bidiLevels.assign(analysis.levels.begin(), analysis.levels.end());
    analysis.joinsRight.resize(analysis.joining.size());
    std::ranges::transform(analysis.joining, analysis.joinsRight.begin(), [](int each) { return (each & isJoined) == isJoined; });
    return {ParagraphDirection(direction), analysis.bidiLevels, analysis.joinsRight};
}

} // namespace

std::uint16_t Bidi::GetCharType(char32_t codePoint)
{
    const FriBidiCharType type = fribidi_get_bidi_type(codePoint);
    std::uint16_t bits = 0;
    if (FRIBIDI_IS_RTL(type))
        bits |= CharType::RightToLeft;
    // A tab is a segment separator and a line feed a paragraph separator in the bidi classes, so
    // WS alone would miss them.
    if (type == FRIBIDI_TYPE_WS || type == FRIBIDI_TYPE_SS || type == FRIBIDI_TYPE_BS)
        bits |= CharType::WhiteSpace;
    if (type == FRIBIDI_TYPE_EN)
        bits |= CharType::Digit;
    if (type == FRIBIDI_TYPE_NSM)
        bits |= CharType::Mark;
    return bits;
}

char32_t Bidi::Mirror(char32_t codePoint)
{
    FriBidiChar mirrored = codePoint;
    fribidi_get_mirror_char(codePoint, &mirrored);
    return mirrored;
}

ParagraphDirection Bidi::GetDirection(std::span<const char32_t> codePoints)
{
    FindTypes(codePoints);
    return ParagraphDirection(fribidi_get_par_direction(analysis.types.data(), int(codePoints.size())));
}

BidiText Bidi::Resolve(std::span<char32_t> codePoints, ParagraphDirection direction, bool mirror)
{
    FriBidiParType resolved = FriBidiParType(direction);
    if (!Analyse(codePoints, resolved))
        return {direction};
    if (mirror)
        fribidi_shape_mirroring(analysis.levels.data(), int(codePoints.size()), Letters(codePoints));
    return GetAnswer(resolved);
}

BidiText Bidi::ShapeArabic(std::span<char32_t> codePoints, ParagraphDirection direction, bool reorder)
{
    FriBidiParType resolved = FriBidiParType(direction);
    if (!Analyse(codePoints, resolved))
        return {direction};
    const int count = int(codePoints.size());
    // Shaping looks at neighbours in logical order, so it comes before the reordering, which moves
    // the code points away from the places that levels and joining describe.
    const FriBidiFlags flags = FRIBIDI_FLAGS_ARABIC | (reorder ? FRIBIDI_FLAG_SHAPE_MIRRORING : 0);
    fribidi_shape(flags, analysis.levels.data(), count, analysis.joining.data(), Letters(codePoints));
    // It returns 0 if there is no memory, which leaves the text in its order.
    if (reorder)
        (void)fribidi_reorder_line(FRIBIDI_FLAGS_DEFAULT, analysis.types.data(), count, 0, resolved, analysis.levels.data(),
                                   Letters(codePoints), nullptr);
    return GetAnswer(resolved);
}
