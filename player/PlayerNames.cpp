#include "player/PlayerNames.h"

#include <unicode/uchar.h>

#include "engine/Utf8.h"
#include "ui/text/BadWordChecker.h"

bool ValidatePlayerName(std::string_view name)
{
    bool isVisible = false;
    for (std::size_t i = 0; i < name.size();)
        isVisible = !u_isUWhiteSpace(static_cast<UChar32>(NextCodePoint(name, i))) || isVisible;
    return isVisible && !BadWordChecker::Contains(name);
}
