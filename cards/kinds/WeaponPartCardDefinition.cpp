/*
 * Reads the stats of a part, either at the start of a rank or at a level between two ranks, by
 * following the chain of ranks upwards. The version with a level finds the rank that the level
 * falls in and blends its start with that of the next. Both loops along the chain end at a rank
 * without a next one.
 */
#include "cards/kinds/WeaponPartCardDefinition.h"

float WeaponPartCardDefinition::GetStat(WeaponStatID statID) const
{
    switch (statID) {
    case WeaponStatID::Damage:
        return damage;
    case WeaponStatID::Stability:
        return accuracy;
    case WeaponStatID::Range:
        return range;
    case WeaponStatID::Zoom:
        return zoom;
    case WeaponStatID::Mag:
        return static_cast<float>(mag);
    case WeaponStatID::Thermal:
        return thermal;
    case WeaponStatID::MissShots:
        return static_cast<float>(numMissShots);
    default:
        return 0;
    }
}

float WeaponPartCardDefinition::GetStat(WeaponStatID statID, std::int32_t partLevel) const
{
    const WeaponPartCardDefinition* rank = this;
    const WeaponPartCardDefinition* next = GetNext();
    // Stops at the last rank that begins no later than partLevel. It also stops where levels don't
    // rise, which keeps the divisor below above 0.
    for (; next && next->level > rank->level && next->level <= partLevel; next = next->GetNext())
        rank = next;
    const float start = rank->GetStat(statID);
    // A level before this rank gets the rank's first value, and one past the last rank gets that
    // of the last.
    if (rank->level >= partLevel || !next || next->level <= rank->level)
        return start;
    const auto steps = static_cast<float>(std::int64_t(partLevel) - rank->level);
    // From 10 at level 1 to 30 at level 11, level 6 gives 10 + 20 * 5 / 10 = 20.
    return start + (next->GetStat(statID) - start) * steps / static_cast<float>(std::int64_t(next->level) - rank->level);
}

WeaponStatID WeaponPartCardDefinition::GetStatID() const
{
    // The order of the enum decides when a part changes several stats. Negative values don't count
    // as a change.
    for (std::int32_t id = 0; id < static_cast<std::int32_t>(WeaponStatID::None); ++id)
        if (GetStat(static_cast<WeaponStatID>(id)) > 0)
            return static_cast<WeaponStatID>(id);
    return WeaponStatID::Damage;
}

const WeaponPartCardDefinition& WeaponPartCardDefinition::GetTopRank() const
{
    const WeaponPartCardDefinition* top = this;
    while (const WeaponPartCardDefinition* next = top->GetNext())
        top = next;
    return *top;
}

#include "cards/kinds/WeaponPartCardDefinition.described.h"
