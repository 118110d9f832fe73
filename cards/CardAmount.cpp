/*
 * Cuts a text at its single colon; both parts are views into the caller's text, which must outlive
 * them.
 */
#include "cards/CardAmount.h"

std::optional<std::pair<std::string_view, std::string_view>> SplitAmount(std::string_view text)
{
    const std::size_t colon = text.find(':');
    if (colon == text.npos || text.find(':', colon + 1) != text.npos)
        return std::nullopt;
    return std::pair(text.substr(0, colon), text.substr(colon + 1));
}
