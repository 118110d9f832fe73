/*
 * Looks up colours by short name in a fixed table and converts between colours and hex digits.
 * Expand goes through a text and writes the tags with known names as hex tags, by way of Find,
 * ToTextToken and ToHex. Fetch returns the colour itself, and ConvertHexToColour leads from digits
 * back to a colour.
 */
#include "ui/text/UIPalette.h"

#include "engine/NumberText.h"

namespace
{

using Named = std::pair<std::string_view, Color>;

// A colour of the class can be named in texts and in Fetch only if it has a row here. Names are
// compared with their case, so "gyl" does not find "GyL".
constexpr auto named = std::to_array<Named>({
    {"W", UIPalette::cW},       {"GyL", UIPalette::cGyL}, {"GyM", UIPalette::cGyM}, {"GyD", UIPalette::cGyD}, {"GyVD", UIPalette::cGyVD},
    {"Bk", UIPalette::cBk},     {"O", UIPalette::cO},     {"OD", UIPalette::cOD},   {"Y", UIPalette::cY},     {"YL", UIPalette::cYL},
    {"R", UIPalette::cR},       {"RL", UIPalette::cRL},   {"G", UIPalette::cG},     {"B", UIPalette::cB},     {"Gld", UIPalette::cGld},
    {"BN", UIPalette::cBN},     {"BNl", UIPalette::cBNl}, {"BNd", UIPalette::cBNd}, {"StB", UIPalette::cStB}, {"StO", UIPalette::cStO},
    {"StG", UIPalette::cStG},   {"McG", UIPalette::cMcG}, {"McO", UIPalette::cMcO}, {"McR", UIPalette::cMcR}, {"Tu", UIPalette::cTu},
    {"TuH", UIPalette::cTuH},   {"Sec", UIPalette::cSec}, {"SFa", UIPalette::cSFa}, {"Sky", UIPalette::cSky}, {"Gain", UIPalette::cGain},
    {"Loss", UIPalette::cLoss},
});

// The pointer is into the constant table and stays valid.
const Color* Find(std::string_view name)
{
    const auto* found = std::ranges::find(named, name, &Named::first);
    return found == named.end() ? nullptr : &found->second;
}

int ToByte(float part)
{
    // Clamped first, so that a part above 1 can't take a third hex digit. Rounding gives back the
    // byte that Rgb divided by 255, where cutting off could lose one to float error.
    return ToInteger(RoundHalfToEven(std::clamp(part, 0.f, 1.f) * 255));
}

} // namespace

std::optional<Color> ConvertHexToColour(std::string_view hexString, std::uint8_t alpha)
{
    // Digits are read as one number, so "FF" is 0000FF, a full blue.
    const std::optional<std::uint32_t> digits = FromHexText(hexString.substr(0, 6));
    return digits ? std::optional(detail::Rgb(static_cast<int>(*digits), alpha)) : std::nullopt;
}

std::string UIPalette::Expand(std::string_view text)
{
    constexpr std::string_view begin = "<C:";
    std::string expanded;
    // Unknown names count towards the limit too. What is behind the last tag handled is added
    // unchanged at the end.
    for (int i = 0; i < 100; ++i) {
        const std::size_t place = text.find(begin);
        // An opening that is never closed ends the work, and stays in the text.
        const std::size_t end = place == text.npos ? place : text.find('>', place);
        if (end == text.npos)
            break;
        expanded += text.substr(0, place);
        // In "Gain <C:Y>500" the tag begins at 5 and ends at 9, which leaves 9 - 5 - 3 = 1
        // character for the name, and "<#FFB300>" is written.
        if (const Color* colour = Find(text.substr(place + begin.size(), end - place - begin.size())))
            expanded += ToTextToken(*colour);
        text.remove_prefix(end + 1);
    }
    return expanded.append(text);
}

Color UIPalette::Fetch(std::string_view colourToken, Color fallback)
{
    const Color* found = Find(colourToken);
    return found ? *found : fallback;
}

std::string UIPalette::ToHex(Color colour)
{
    return fmt::format("{:02X}{:02X}{:02X}", ToByte(colour.r), ToByte(colour.g), ToByte(colour.b));
}

std::string UIPalette::ToTextToken(Color colour)
{
    return fmt::format("<#{}>", ToHex(colour));
}
