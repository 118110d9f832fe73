// RaidDamage.h: how hard the player hits a raid boss.
#pragma once

#include <cstdint>
#include <optional>
#include <string>

#include "frontend/events/EventItem.h"

/// What a hit of the equipped weapon does, and why. None of it is a matter of luck.
struct RaidDamage {
    std::int64_t weapon = 0; ///< with its own buffs
    std::int64_t squad = 0;
    std::int64_t perks = 0; ///< and all other buffs
    std::int64_t overkill = 0;
    std::int64_t energy = 0; ///< for more than the smallest stake

    std::int64_t GetTotal() const { return weapon + squad + perks + overkill + energy; }
};
/// With the buffs that are in force.
RaidDamage GetRaidDamage(const EventItem& event, const std::string& weaponType, int energy);
/// The steps are what the hit does with the weapon alone, then also with the squad, all buffs, overkill and energy. All is in whole
/// numbers, and the sum is the last step, rounded up.
RaidDamage SplitRaidDamage(const std::array<float, 5>& steps);

/// By how much the stake multiplies it. 1 for events that take no energy.
float GetStakeMultiplier(const EventItem& event, int energy);
