// RegionStrands.h: which strands of a region the player sees, and where he goes on.
#pragma once

#include <optional>

#include "missions/data/BossStrandHelper.h"

namespace RegionStrands
{

/// Those that have missions. That of the bosses comes once the player has done what the first of them asks for.
std::vector<BossStrandHelper::Pin> GetPins(std::string_view regionID);

/// The set of the pin in the chosen region that a lesson means by "rifle", "mdeBoss" or "mdeBoss:1". Empty if there is none.
std::string FindByName(std::string_view name);
/// In the first region some players are led through the strands in turn, whatever their weapon could do against the boss.
bool IsPlayedInTurn(std::string_view regionID);

struct NextMission {
    std::string setID;     ///< of the strand's pin
    std::string missionID; ///< "mdeRifle:2"
};
/// In the chosen region: the first strand with a mission that he hasn't won, other than the one that he played last. That is the id of its
/// set, or empty.
std::optional<NextMission> FindNext(std::string_view lastStrand);

} // namespace RegionStrands
