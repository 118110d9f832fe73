// TextTokens.h: the small markup of texts from the server, such as "Hold <Control:Fire>", and fields within them, such as "1-3,7".
#pragma once

#include <cstdint>
#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <utility>

#include "core/StringHelper.h"
#include "engine/Hook.h"
#include "engine/Map.h"

using StringHelper::ReplaceAll;

// ---- Tags. A tag is "<", the name of a token, a value and ">". Each call is for the first one from an index on, which it returns, and
// takes it out of the text. Without one it returns nothing, and the text stays.

/// A tag without a value.
std::optional<std::size_t> ExtractToken(std::string_view token, std::string& text, std::size_t startIndex = 0);
/// The value stays as it was if that of the tag is no number.
std::optional<std::size_t> ExtractToken(std::string_view token, std::string& text, std::int32_t& value, std::size_t startIndex = 0);
std::optional<std::size_t> ExtractToken(std::string_view token, std::string& text, std::string& value, std::size_t startIndex = 0);

/// What the function makes of the value takes the tag's place; nothing if there is no function.
std::optional<std::size_t> ReplaceTokenUsingString(std::string_view token, std::string& text,
                                                   const std::function<std::string(std::string_view value)>& replaceFunc,
                                                   std::size_t startIndex = 0);
/// A tag whose value is no number is only taken out.
std::optional<std::size_t> ReplaceTokenUsingInteger(std::string_view token, std::string& text,
                                                    const std::function<std::string(std::int32_t value)>& replaceFunc,
                                                    std::size_t startIndex = 0);

void RemoveToken(std::string_view token, std::string& text, std::size_t startIndex = 0);
/// All tags there are.
void RemoveAllTokens(std::string& text);

// ---- What many texts have

/// "[Space]" for the name of a control, such as "Fire"; empty if it is unknown or has no key.
inline Hook<std::string(std::string_view control)> describeControl{[](std::string_view) { return std::string(); }};
/// Replaces each "<Control:Fire>".
void ParseControlCodes(std::string& text);

/// The text of the key, or the one with "_SINGLE" behind it if there is one and it is about a single thing: "Shoot a thief" in place of
/// "Shoot <VALUE> thieves".
std::string MsgForCount(std::string_view key, std::int64_t count);

/// Puts the word for tapping in place of "<TAP>" and "<Tap>".
std::string ReplaceTapToken(std::string text);
/// Replaces the token for tapping, and those for colours: see UIPalette.
std::string ReplaceCommonTokens(std::string_view text);

// ---- Fields

/// The texts before and behind the token, without white space around them if it stands between two. Nothing if it isn't there.
std::optional<std::pair<std::string_view, std::string_view>> SplitTextsAroundToken(std::string_view text, std::string_view token);

/// "red" for the type "colour" in "Layout:Big, Colour:red"; empty if there is none.
std::string_view GetCommaSeparatedProperty(std::string_view meta, std::string_view type);

/// {1, 2, 3, 7} for "1-3,7". What is no number, and a range of more than 10,000, is left out.
Set<std::int32_t> ExtractIndicesFromCommaSeparatedString(std::string_view text);

/// The field of that index, from 0 on, which may be empty.
std::optional<std::string_view> ExtractField(std::string_view text, char separator, std::size_t fieldIndex);
/// The field of that index, from 0 on, if it is a number.
std::optional<std::int32_t> ExtractIntegerField(std::string_view text, char separator, std::size_t fieldIndex);

/// The first number in the text: 12 for "weaponAK12_b".
std::int32_t ExtractMajorIndexFromBaseFID(std::string_view baseFID, std::int32_t fallback);
