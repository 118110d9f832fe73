/*
 * Reads permissions from words between semicolons; both are false unless named, and case and
 * blanks count exactly.
 */
#include "world/player/AimBlend.h"

#include <ranges>

void AimBlend::ParseControlOptions(std::string_view options)
{
    canReload = canFire = false;
    for (const auto part : std::views::split(options, ';')) {
        const std::string_view option(part.begin(), part.end());
        canReload |= option == "CANRELOAD";
        canFire |= option == "CANFIRE";
    }
}
