/*
 * Cuts a command's text into pieces and reads these as numbers or truth values. The pieces are
 * views into the caller's text, not copies, and a piece that can't be read throws
 * std::invalid_argument with the piece in its message.
 */
#include "levelscript/messages/CommandValues.h"

#include <cmath>

#include "engine/NumberText.h"

std::vector<std::string_view> SplitAtArrows(std::string_view text)
{
    std::vector<std::string_view> parts = StringHelper::Split(text, "->");
    // "GO->->STOP" thus counts as two parts, not three.
    std::erase(parts, "");
    return parts;
}

float ReadNumber(std::string_view text)
{
    const std::optional<float> number = FromText<float>(text);
    if (!number || !std::isfinite(*number))
        throw std::invalid_argument(fmt::format("\"{}\" is no number.", text));
    return *number;
}

std::int32_t ReadInteger(std::string_view text)
{
    if (const auto number = FromText<std::int32_t>(text))
        return *number;
    throw std::invalid_argument(fmt::format("\"{}\" is no whole number.", text));
}

bool ReadTruth(std::string_view text)
{
    if (const auto truth = FromText<bool>(text))
        return *truth;
    throw std::invalid_argument(fmt::format("\"{}\" is neither true nor false.", text));
}

std::string_view CommandValues::Text(int index) const
{
    // Index 2 of "Gate,2.5" fails here, and the message asks for 3 values.
    if (index >= GetCount())
        throw std::invalid_argument(fmt::format("It needs {} values or more.", index + 1));
    return values[index];
}

std::optional<std::pair<std::string_view, std::string_view>> CommandValues::SplitPair(std::string_view value)
{
    // Either sign separates, so "zoom:2=3" has three parts and gives nothing.
    const std::vector<std::string_view> parts = SplitParts(value, ":=");
    return parts.size() == 2 ? std::optional(std::pair(parts[0], parts[1])) : std::nullopt;
}
