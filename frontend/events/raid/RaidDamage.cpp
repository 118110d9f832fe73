/*
 * Works out what one hit of the equipped weapon does to a raid boss and splits that number into
 * shares. GetRaidDamage runs the same formula five times, each time letting in more buffs or
 * another factor, and hands the growing results to SplitRaidDamage, which turns them into
 * differences in whole numbers. GetStakeMultiplier supplies the factor for the energy that is
 * staked.
 */
#include "frontend/events/raid/RaidDamage.h"

#include <cmath>

#include "cards/CardDefinitionManager.h"
#include "cards/WeaponStatValues.h"
#include "cards/buffs/BuffManager.h"
#include "cards/kinds/WeaponCardDefinition.h"
#include "cards/kinds/WeaponPartCardDefinition.h"
#include "cards/loadouts/EquippedWeapons.h"
#include "frontend/events/EventMissionManager.h"
#include "tuning/MetaConsts.h"

namespace
{

// Themes without a case give 0, which GetRaidDamage still hands to ModifyStat as the stat.
std::int32_t GetThemeStat(ThemeManager::Theme theme)
{
    using enum ThemeManager::Theme;
    switch (theme) {
    case Alien:
        return BuffManager::AlienDamageHash;
    case Dobo:
        return BuffManager::DoboDamageHash;
    case Polar:
        return BuffManager::PolarDamageHash;
    case Robot:
        return BuffManager::RobotDamageHash;
    case Zombie:
        return BuffManager::ZombDamageHash;
    default:
        return 0;
    }
}

} // namespace

float GetStakeMultiplier(const EventItem& event, int energy)
{
    const std::vector<float>& multipliers = MetaConstsManager::metaConsts->zombStaminaMultipliers;
    // An empty table must be caught here: last would be -1, and std::clamp needs an upper bound
    // that isn't below the lower one.
    if (event.limitedPlay || multipliers.empty())
        return 1;
    const int last = static_cast<int>(multipliers.size()) - 1;
    // The table begins at the smallest stake. With three entries, costStaminaMin takes the first,
    // one energy more the second, and costStaminaMin + 5 is clamped to the third.
    return multipliers[static_cast<std::size_t>(std::clamp(energy - EventMissionManager::costStaminaMin, 0, last))];
}

RaidDamage GetRaidDamage(const EventItem& event, const std::string& weaponType, int energy)
{
    const std::string missionType(ThemeManager::GetMissionType(event.theme));
    const std::string type = weaponType.empty() ? "rifle" : weaponType;
    const std::string weaponID = GetEquippedLocalWeaponByType(missionType, type);
    const auto* weapon = CardDefinitionManager::CardDefinition<WeaponCardDefinition>(weaponID);
    const float bonus = weapon ? weapon->GetDamageBonusOrFull(ThemeManager::GetWeaponStatName(event.theme, "RBDamage")) : 0;
    // 0 stands for no bonus, also for a weapon without a definition. As a factor it would wipe out
    // the whole damage.
    const float weaponFactor = bonus == 0 ? 1 : bonus;
    const float damage = GetWeaponStat(weaponID, WeaponStatID::Damage, missionType);
    const float overkill = GetIsOverkillActive(event) ? static_cast<float>(MetaConstsManager::metaConsts->zombOverKillMultiplier) : 1;

    const BuffRehearsal rehearsal;
    const auto hit = [&](int sources, float overkillFactor, float energyFactor) {
        const auto buff = [&](float value, std::int32_t stat) {
            return BuffManager::Instance()->ModifyStat(value, stat,
                                                       {.buffTypes = static_cast<EquippedBuff::SourceType>(sources), .weaponType = type});
        };
        const float base = buff(damage, BuffManager::RaidBossDamageHash);
        // Overkill and energy add up rather than multiply: 3 and 2 give 3 + 2 - 1 = 4, not 6. With
        // both at 1 the base stays as it is.
        const float raised = base * (overkillFactor + energyFactor - 1) * weaponFactor;
        return buff(buff(raised, GetThemeStat(event.theme)), BuffManager::EnemyDamageHash);
    };
    constexpr int ofWeapon = EquippedBuff::weapon | EquippedBuff::weaponLevel; // Such as those of its copies.
    // Each step keeps what the one before it had and adds one thing, so that the difference
    // between neighbours is the share of that thing.
    return SplitRaidDamage({hit(ofWeapon, 1, 1), hit(ofWeapon | EquippedBuff::squad, 1, 1), hit(EquippedBuff::all, 1, 1),
                            hit(EquippedBuff::all, overkill, 1), hit(EquippedBuff::all, overkill, GetStakeMultiplier(event, energy))});
}

RaidDamage SplitRaidDamage(const std::array<float, 5>& steps)
{
    std::array<std::int64_t, 5> rounded{};
    std::ranges::transform(steps, rounded.begin(), [](float step) { return std::llrint(step); });
    RaidDamage damage{.weapon = rounded[0],
                      .squad = rounded[1] - rounded[0],
                      .perks = rounded[2] - rounded[1],
                      .overkill = rounded[3] - rounded[2],
                      .energy = rounded[4] - rounded[3]};
    // The shares add up to the last step as rounded, which may be 1 below the step rounded up.
    // That 1 goes to the last share above 0, so that an empty one stays empty. Steps of 10.4,
    // 12.6, 12.6, 20.2 and 20.2 give 10, 3, 0, 7 and 0; the rest is 21 - 20 = 1, and overkill
    // becomes 8.
    const std::int64_t rest = static_cast<std::int64_t>(std::ceil(steps[4])) - rounded[4];
    std::int64_t* const parts[] = {&damage.energy, &damage.overkill, &damage.perks, &damage.squad, &damage.weapon};
    const auto part = std::ranges::find_if(parts, [](const std::int64_t* each) { return *each > 0; });
    *(part == std::end(parts) ? &damage.weapon : *part) += rest;
    return damage;
}
