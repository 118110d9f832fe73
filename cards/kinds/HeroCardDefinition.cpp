/*
 * Turns the colour text of a level into a colour, with magenta in place of a text that isn't six
 * hex digits.
 */
#include "cards/kinds/HeroCardDefinition.h"

#include "engine/NumberText.h"
#include "ui/text/UIPalette.h"

Color HeroCardDefinition::GetColour() const
{
    // The comparison counts as 0 or 1, so one leading '#' is skipped and an empty text stays
    // valid.
    const std::string_view digits = std::string_view(levelColour).substr(levelColour.starts_with('#'));
    const std::optional<std::uint32_t> number = digits.size() == 6 ? FromHexText(digits) : std::nullopt;
    return detail::Rgb(static_cast<int>(number.value_or(0xFF00FF)));
}

#include "cards/kinds/HeroCardDefinition.described.h"
