/*
 * Cuts text into what is drawn as one sign: flags, keycaps and pictures with their modifiers and
 * joined pictures. SplitMultiCodePointString moves the caller's index on by one cluster, with
 * EndOfCluster finding the end and EndOfJoined following the joiners. A cluster of several code
 * points gets a number made from its hash and marked by ClusterBit, so one integer stands for
 * either kind. The tests for emoji take that number together with the cluster's text, since a hash
 * can't be turned back.
 */
#include "core/TextClusters.h"

#include <unicode/uchar.h>

#include "core/Hashes.h"
#include "engine/Utf8.h"

namespace
{

constexpr char32_t ZeroWidthJoiner = 0x200D;
constexpr char32_t Keycap = 0x20E3;
constexpr char32_t BlackFlag = 0x1F3F4;
// Above the highest code point, 0x10FFFF, and below the sign bit: numbers from here on are hashes,
// smaller ones are code points.
constexpr std::int32_t ClusterBit = 0x40000000;

struct Range {
    char32_t first, last;

    constexpr bool Contains(char32_t codePoint) const { return codePoint >= first && codePoint <= last; }
};
constexpr Range VariationSelectors{0xFE00, 0xFE0F};
constexpr Range SkinTones{0x1F3FB, 0x1F3FF};
constexpr Range FlagLetters{0x1F1E6, 0x1F1FF};
constexpr Range Tags{0xE0020, 0xE007F};
// Takes in the signs between '#' and '9' as well, such as '+'. What follows decides whether it is
// a keycap.
constexpr Range KeycapBases{'#', '9'};
constexpr Range Symbols{0x2600, 0x27BF};
constexpr Range Pictures[] = {{0x1F300, 0x1F77F}, {0x1F900, 0x1F9FF}};

// The lowest range must stay first, as IsEmojiCodepoint rejects everything below it without a
// search.
constexpr Range Emoji[] = {
    {0x203C, 0x203C},   {0x2049, 0x2049},   {0x2122, 0x2122},   {0x2139, 0x2139},   {0x2194, 0x2199},   {0x21A9, 0x21AA},
    {0x231A, 0x231B},   {0x2328, 0x2328},   {0x23CF, 0x23CF},   {0x23E9, 0x23F3},   {0x23F8, 0x23FA},   {0x24C2, 0x24C2},
    {0x25AA, 0x25AB},   {0x25B6, 0x25B6},   {0x25C0, 0x25C0},   {0x25FB, 0x25FE},   {0x2600, 0x27BF},   {0x2934, 0x2935},
    {0x2B05, 0x2B07},   {0x2B1B, 0x2B1C},   {0x3297, 0x3297},   {0x3299, 0x3299},   {0x1F000, 0x1F0F5}, {0x1F170, 0x1F171},
    {0x1F17E, 0x1F17F}, {0x1F18B, 0x1F251}, {0x1F300, 0x1F77F}, {0x1F900, 0x1FA95},
};

bool IsIn(std::span<const Range> ranges, char32_t codePoint)
{
    return std::ranges::any_of(ranges, [codePoint](Range range) { return range.Contains(codePoint); });
}

/// 0 at the end of the text.
char32_t Next(std::string_view text, std::size_t& index)
{
    // 0 lies in none of the ranges, so callers can read past the end without checking. The index
    // stays where it is then.
    if (index >= text.size())
        return 0;
    const char32_t codePoint = NextCodePoint(text, index);
    return IsHighSurrogate(codePoint) || IsLowSurrogate(codePoint) ? ReplacementCharacter : codePoint;
}

/// The end of a picture at the index with its skin tone and up to three more that joiners add.
std::size_t EndOfJoined(std::string_view text, std::size_t index, char32_t first, int& count)
{
    std::size_t end = index;
    for (;;) {
        char32_t next = Next(text, index);
        // One skin tone and then one variation selector, each of which may be missing. In the
        // other order the tone is not taken.
        for (const Range& modifiers : {SkinTones, VariationSelectors}) {
            if (modifiers.Contains(next)) {
                end = index;
                next = Next(text, index);
            }
        }
        if (next != ZeroWidthJoiner)
            return end;
        end = index;
        // After a symbol such as U+2764, a joiner doesn't draw in a letter: the joiner still
        // belongs to the cluster, the letter begins the next. After one of the Pictures, whatever
        // follows the joiner is taken.
        if (Next(text, index) < Symbols.first && Symbols.Contains(first))
            return end;
        end = index;
        // Counts joined pictures, without their modifiers and joiners.
        if (++count == 4)
            return end;
    }
}

/// The end of the cluster whose first code point ends at the index.
std::size_t EndOfCluster(std::string_view text, std::size_t index, char32_t first, int& count)
{
    std::size_t end = index;
    const char32_t second = Next(text, end);
    // Letters pair up from the front, so four in a row are two flags, and one left over stands
    // alone.
    if (FlagLetters.Contains(first))
        return FlagLetters.Contains(second) ? end : index;
    // Must come before the test for Pictures, which contain this flag too. With the second code
    // point, at most seven tags are taken.
    if (first == BlackFlag && Tags.Contains(second)) {
        std::size_t next = end;
        for (int more = 0; more < 6 && Tags.Contains(Next(text, next)); ++more)
            end = next;
        return end;
    }
    // Starts from the index again, not from behind the second code point, which may be a modifier
    // or joiner itself.
    if (Symbols.Contains(first) || IsIn(Pictures, first))
        return EndOfJoined(text, index, first, count);
    if (!VariationSelectors.Contains(second))
        return index;
    std::size_t afterThird = end;
    // '1', U+FE0F and U+20E3 are one cluster of 7 bytes. Without the last, the first two form a
    // cluster of 4.
    return KeycapBases.Contains(first) && Next(text, afterThird) == Keycap ? afterThird : end;
}

} // namespace

StringHelper::TextCluster StringHelper::SplitMultiCodePointString(std::string_view text, std::size_t& index)
{
    const std::size_t start = index;
    TextCluster cluster;
    const char32_t first = Next(text, index);
    cluster.charCP = static_cast<std::int32_t>(first);
    if (first == 0)
        return cluster;
    // Looks at the next byte only: whatever can extend a cluster is outside ASCII and has its top
    // bit set.
    if (first < 0x80 && (index == text.size() || (text[index] & 0x80) == 0)) // Most letters: none of these joins another.
        return cluster;
    const std::size_t afterFirst = index;
    index = EndOfCluster(text, afterFirst, first, cluster.cpCount);
    if (index != afterFirst) {
        cluster.text = text.substr(start, index - start);
        // Keeps 30 bits of the hash, so the result lies from 0x40000000 to 0x7FFFFFFF. A single
        // code point stays its own number and leaves the cluster's text unset.
        cluster.charCP = (GetHashCodeMM3Method(cluster.text) & (ClusterBit - 1)) | ClusterBit;
    }
    return cluster;
}

bool StringHelper::IsEmojiCodepoint(std::int32_t codePoint, std::string_view cluster)
{
    if (!KeycapBases.Contains(codePoint))
        return char32_t(codePoint) >= Emoji[0].first && IsIn(Emoji, codePoint);
    std::size_t index = 0;
    Next(cluster, index);
    // Each call moves the index on, so the order matters: the first code point was skipped above,
    // then come selector and keycap. A plain '7' is no emoji.
    return VariationSelectors.Contains(Next(cluster, index)) && Next(cluster, index) == Keycap;
}

bool StringHelper::IsEmojiCharCP(std::int32_t charCP, std::string_view cluster)
{
    std::size_t index = 0;
    // A hash says nothing about its kind, so the first code point of the cluster decides: for a
    // flag that is its first letter, which the table contains.
    return IsEmojiCodepoint(charCP >= ClusterBit ? static_cast<std::int32_t>(Next(cluster, index)) : charCP, cluster);
}

bool StringHelper::IsAspectCorrectCodepoint(std::int32_t codePoint)
{
    return IsIn(std::array{Range{0x2500, 0x25FF}, Range{0x2B00, 0x2BFF}}, codePoint);
}

std::size_t StringHelper::GetNextTextElementLength(std::string_view text, std::size_t index)
{
    const auto isMark = [](char32_t codePoint) { return (U_GET_GC_MASK(codePoint) & U_GC_M_MASK) != 0; };
    std::size_t end = index;
    const char32_t first = Next(text, end);
    if (isMark(first) || first >= 0x10000) // Marks don't belong to pictures.
        return end - index;
    // The length is in bytes: "e" with U+0301 behind it gives 1 + 2 = 3. At the end of the text it
    // is 0.
    for (std::size_t next = end; isMark(Next(text, next));)
        end = next;
    return end - index;
}
