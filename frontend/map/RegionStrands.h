// RegionStrands.h: which strands of a region the player sees, and where he goes on.
#pragma once

#include <optional>

#include "missions/data/BossStrandHelper.h"

namespace RegionStrands
{

/// Those that have missions. That of the bosses comes once the player has done what the first of them asks for.
std::vector<BossStrandHelper::Pin> GetPins(std::string_view regionID);

struct NextMission {
    std::string setID;     ///< of the strand's pin
    std::string missionID; ///< "mdeRifle:2"
};
/// In the chosen region: the first strand with a mission that he hasn't won, other than the one that he played last. That is the id of its
/// set, or empty.
std::optional<NextMission> FindNext(std::string_view lastStrand);

} // namespace RegionStrands
