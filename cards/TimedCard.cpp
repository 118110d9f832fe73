/*
 * Cuts a text at its colons and takes the first field as the card and the third as its seconds.
 */
#include "cards/TimedCard.h"

#include <cstdint>

#include "engine/NumberText.h"

std::optional<TimedCard> TimedCard::Read(std::string_view text)
{
    const std::size_t first = text.find(':'), second = text.find(':', first + 1);
    if (first == text.npos || second == text.npos)
        return std::nullopt;
    // The second field is skipped, and whatever follows a third colon is ignored.
    const std::string_view rest = text.substr(second + 1);
    const auto time = FromText<std::int32_t>(rest.substr(0, rest.find(':')));
    if (!time || *time <= 0)
        return std::nullopt;
    return TimedCard{text.substr(0, first), std::chrono::seconds(*time)};
}
