// ArenaTarget.h: the cash that a lesson has the player win in the arena, for the mission or the weapon that he needs it for.
//
// A lesson sets it in its data: "arenaTargetCash=5000", "arenaTargetMission=RegionMDE:mdeRifle:3". It holds until he has spent the cash on
// his weapon, goes on to the mission, or the pot is empty.
#pragma once

#include <cstdint>
#include <string>

#include "engine/Map.h"

struct ArenaTarget {
    std::int64_t cash = -1; ///< how much he should have; -1 for no target
    bool isCampaign = true; ///< for a mission of the campaign, or else for a match against another player
    bool isGun = false;     ///< he lacks it for a weapon
    std::string mission;    ///< "RegionMDE:mdeRifle:3", which he plays then. Empty for none
};

/// Of the player in this boot, on this device.
const ArenaTarget& GetArenaTarget();
/// Nothing ends it.
void SetArenaTargetCash(const ArenaTarget& target = {});
/// As the step sets it; nothing happens if it sets none.
void SetArenaTargetCash(const Map<std::string, std::string>& keys);
/// After a change of player.
void ReadArenaTarget();

bool HasArenaTargetCash();
bool ReachedArenaTargetCash();
/// What the finger points at on the map: the way to the arena, or the mission once he has the cash. Empty if there is no such mission.
std::string GetArenaTargetElement();

// ---- What ends the target

/// He has won its mission, which he may do without the cash.
void EndWonArenaTarget();
/// If he has the cash, he sees now what he has won it for. No lesson sends him back to the arena.
void EndReachedArenaTarget();
