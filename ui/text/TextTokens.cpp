/*
 * Finds and changes tags in a text, and reads fields out of separated lists. FindTag locates a tag
 * and its value, and ReplaceTokenUsingString puts a function's result in its place; taking out
 * values, integers and control names builds on that. These calls return where the tag began, so
 * that a caller can go on from there. The functions for fields that return views point into the
 * text they were given, which has to outlive the result.
 */
#include "ui/text/TextTokens.h"

#include "core/StringHelper.h"
#include "engine/NumberText.h"
#include "ui/text/TextManager.h"
#include "ui/text/UIPalette.h"

namespace
{

// Keeps a mistaken range such as "1-2000000000" from filling memory with indices.
constexpr std::int64_t longestRange = 10'000;

// The size includes both brackets. The value is a copy, so it stays intact while the text is
// changed.
struct Tag {
    std::size_t begin;
    std::size_t size;
    std::string value;
};

std::optional<Tag> FindTag(std::string_view token, std::string_view text, std::size_t startIndex)
{
    // The name is matched only as a beginning, so a token that needs a separator brings it along,
    // as "Control:" does. In "Hold <Control:Fire>" the tag begins at 5, the value at 14, and the
    // size is 14. The token "VALUE" would also match "<VALUES>", with the value "S".
    const std::string opening = fmt::format("<{}", token);
    const std::size_t begin = text.find(opening, startIndex);
    // The test for npos comes first, as adding to it would wrap around to a valid index. An
    // opening without ">" is no tag.
    const std::size_t end = begin == text.npos ? begin : text.find('>', begin + opening.size());
    if (end == text.npos)
        return {};
    const std::size_t value = begin + opening.size();
    return Tag{begin, end + 1 - begin, std::string(text.substr(value, end - value))};
}

} // namespace

std::optional<std::size_t> ExtractToken(std::string_view token, std::string& text, std::size_t startIndex)
{
    // Here ">" has to follow the name directly, so "<TAP2>" is not found for "TAP".
    const std::string tag = fmt::format("<{}>", token);
    const std::size_t found = text.find(tag, startIndex);
    if (found == text.npos)
        return {};
    text.erase(found, tag.size());
    return found;
}

std::optional<std::size_t> ExtractToken(std::string_view token, std::string& text, std::int32_t& value, std::size_t startIndex)
{
    std::string digits;
    const auto found = ExtractToken(token, text, digits, startIndex);
    // A tag whose value is no number is taken out all the same, and its index returned.
    value = FromText<std::int32_t>(digits).value_or(value);
    return found;
}

std::optional<std::size_t> ExtractToken(std::string_view token, std::string& text, std::string& value, std::size_t startIndex)
{
    return ReplaceTokenUsingString(
        token, text,
        [&](std::string_view found) {
            value = found;
            // The empty text is what removes the tag.
            return std::string();
        },
        startIndex);
}

std::optional<std::size_t> ReplaceTokenUsingString(std::string_view token, std::string& text,
                                                   const std::function<std::string(std::string_view value)>& replaceFunc,
                                                   std::size_t startIndex)
{
    const std::optional<Tag> tag = FindTag(token, text, startIndex);
    if (!tag)
        return {};
    // The function has finished before the text changes, so an exception from it leaves the text
    // whole. Tags in its result are not looked at in this call.
    text.replace(tag->begin, tag->size, replaceFunc ? replaceFunc(tag->value) : "");
    return tag->begin;
}

std::optional<std::size_t> ReplaceTokenUsingInteger(std::string_view token, std::string& text,
                                                    const std::function<std::string(std::int32_t value)>& replaceFunc,
                                                    std::size_t startIndex)
{
    return ReplaceTokenUsingString(
        token, text,
        [&](std::string_view value) {
            const auto number = FromText<std::int32_t>(value);
            return number && replaceFunc ? replaceFunc(*number) : std::string();
        },
        startIndex);
}

void RemoveToken(std::string_view token, std::string& text, std::size_t startIndex)
{
    if (const std::optional<Tag> tag = FindTag(token, text, startIndex))
        text.erase(tag->begin, tag->size);
}

void RemoveAllTokens(std::string& text)
{
    std::string rest;
    std::size_t place = 0;
    for (std::size_t begin; (begin = text.find('<', place)) != text.npos;) {
        // The nearest ">" closes the tag, whatever is between: "a<b<c>d" becomes "ad". A "<" that
        // is never closed ends the search, and "5 < 6" stays as it is.
        const std::size_t end = text.find('>', begin);
        if (end == text.npos)
            break;
        rest.append(text, place, begin - place);
        place = end + 1;
    }
    text = rest.append(text, place);
}

void ParseControlCodes(std::string& text)
{
    // Keeps the last name put in, whose length the loop needs to get past it.
    std::string name;
    for (std::size_t place = 0;;) {
        const auto found =
            ReplaceTokenUsingString("Control:", text, [&](std::string_view control) { return name = describeControl(control); }, place);
        if (!found)
            return;
        // Going on behind the name keeps a tag within it from being expanded again, perhaps
        // without end. With "[Space]" put in at 5, the search goes on at 12. An empty name also
        // makes progress, since its tag is gone.
        place = *found + name.size();
    }
}

std::string MsgForCount(std::string_view key, std::int64_t count)
{
    const std::string single = fmt::format("{}_SINGLE", key);
    // Without the check a missing text would show the longer key. Counts of 0 and -1 take the
    // plain key.
    return TextManager::Msg(count == 1 && TextManager::GetHasMessage(single) ? std::string_view(single) : key);
}

std::string ReplaceTapToken(std::string text)
{
    ReplaceAll(text, "<TAP>", TextManager::Msg("TX_TAP_Steam"));
    ReplaceAll(text, "<Tap>", TextManager::Msg("TX_Tap_Steam"));
    return text;
}

std::string ReplaceCommonTokens(std::string_view text)
{
    // Colours go first, so a colour tag within the word for tapping is not expanded.
    return ReplaceTapToken(UIPalette::Expand(text));
}

std::optional<std::pair<std::string_view, std::string_view>> SplitTextsAroundToken(std::string_view text, std::string_view token)
{
    const std::size_t place = text.find(token);
    if (place == text.npos)
        return {};
    const std::string_view before = text.substr(0, place);
    const std::string_view behind = text.substr(place + token.size());
    // With the token at one end, the other side is returned untouched, with its white space and
    // any further tokens: "|a|b" gives "" and "a|b".
    if (before.empty() || behind.empty())
        return std::pair(before, behind);
    // The second part ends at the next token: "a | b | c" gives "a" and "b".
    return std::pair(StringHelper::Trim(before), StringHelper::Trim(behind.substr(0, behind.find(token))));
}

std::string_view GetCommaSeparatedProperty(std::string_view meta, std::string_view type)
{
    for (const std::string_view entry : StringHelper::Split(meta, ",")) {
        const auto parts = StringHelper::Split(entry, ":");
        // An entry with a second colon has three parts and is passed over. The first match wins.
        if (parts.size() == 2 && StringHelper::EqualsIgnoreCase(StringHelper::Trim(parts[0]), type))
            return StringHelper::Trim(parts[1]);
    }
    return {};
}

Set<std::int32_t> ExtractIndicesFromCommaSeparatedString(std::string_view text)
{
    Set<std::int32_t> indices;
    for (const std::string_view item : StringHelper::Split(text, ",")) {
        // A single number has one part, which is both front and back, and so counts as a range of
        // one.
        const auto ends = StringHelper::Split(item, "-");
        const auto first = FromText<std::int32_t>(ends.front());
        const auto last = FromText<std::int32_t>(ends.back());
        // Compares the difference, so "1-10000" is taken and "0-10000" is not.
        if (ends.size() > 2 || !first || !last || std::int64_t(*last) - *first >= longestRange)
            continue;
        // Counts in 64 bits, since a 32-bit counter would overflow behind a range that ends at the
        // largest integer. A reversed range such as "7-3" adds nothing.
        for (std::int64_t i = *first; i <= *last; ++i)
            indices.insert(static_cast<std::int32_t>(i));
    }
    return indices;
}

std::optional<std::string_view> ExtractField(std::string_view text, char separator, std::size_t fieldIndex)
{
    const auto fields = StringHelper::Split(text, std::string_view(&separator, 1));
    // An empty text has no field, not even at 0, while field 1 of "a,,b" is there and empty.
    return !text.empty() && fieldIndex < fields.size() ? std::optional(fields[fieldIndex]) : std::nullopt;
}

std::optional<std::int32_t> ExtractIntegerField(std::string_view text, char separator, std::size_t fieldIndex)
{
    return FromText<std::int32_t>(ExtractField(text, separator, fieldIndex).value_or(""));
}

std::int32_t ExtractMajorIndexFromBaseFID(std::string_view baseFID, std::int32_t fallback)
{
    constexpr std::string_view digits = "0123456789";
    // Without a digit, the minimum removes the whole text, and the fallback is returned. In
    // "weaponAK12_b" the first 8 characters go, and the number ends before "_".
    baseFID.remove_prefix(std::min(baseFID.find_first_of(digits), baseFID.size()));
    return FromText<std::int32_t>(baseFID.substr(0, baseFID.find_first_not_of(digits))).value_or(fallback);
}
