/*
 * Puts a stage's results in one line; the objectives appear as a decimal number, so 5 means the
 * first and the third.
 */
#include "player/MetaMissions.h"

#include <fmt/core.h>

std::string MetaUserStageData::ToString() const
{
    return fmt::format("o : {} s : {} w : {} l : {} q : {} a : {}", objectives, starts, wins, losses, quits, startsBeforeWin);
}

#include "player/MetaMissions.described.h"
