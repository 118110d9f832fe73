/*
 * Trims names by Unicode white space and rejects those that are blank or contain bad words.
 */
#include "player/PlayerNames.h"

#include <unicode/uchar.h>

#include "engine/Utf8.h"
#include "ui/text/BadWordChecker.h"

bool ValidatePlayerName(std::string_view name)
{
    return !TrimWhiteSpace(name).empty() && !BadWordChecker::Contains(name);
}

std::string TrimWhiteSpace(std::string_view text)
{
    // These stay crossed if nothing but white space is found, which gives an empty text. For two
    // spaces, "ab" and a space they become 2 and 4.
    std::size_t begin = text.size(), end = 0;
    for (std::size_t i = 0; i < text.size();)
        if (const std::size_t place = i; !u_isUWhiteSpace(static_cast<UChar32>(NextCodePoint(text, i)))) {
            begin = std::min(begin, place);
            end = i;
        }
    return begin < end ? std::string(text.substr(begin, end - begin)) : "";
}
