/*
 * Works out what a victory pays, part by part: stake, weapon, region, streak, and the buffs that
 * may need luck. TrophyRates reads the tables in the constants and applies the live factor, while
 * VictoryTrophies::Find adds what the player wears and has reached. A buff's share is the
 * difference between the base trophies with and without it, so the parts can simply be summed.
 * Mission type and perks must be set up before buffs are asked, as Find does.
 */
#include "pvp/match/VictoryTrophies.h"

#include <cmath>

#include "cards/CardDefinitionManager.h"
#include "cards/MissionWords.h"
#include "cards/buffs/BuffManager.h"
#include "cards/kinds/WeaponCardDefinition.h"
#include "cards/loadouts/EquippedWeapons.h"
#include "cards/loadouts/MissionBuffs.h"
#include "engine/NumberText.h"
#include "missions/schedule/PVPMatchDefinition.h"
#include "player/ProfileManager.h"
#include "pvp/PVPManager.h"
#include "tuning/LiveTweaksManager.h"
#include "tuning/MetaConsts.h"

namespace
{

using enum RandomType;

constexpr auto ofWeapon = static_cast<EquippedBuff::SourceType>(EquippedBuff::weapon | EquippedBuff::weaponLevel);
// At most six parts are summed: 600 million, or 1.2 billion when doubled, which still fits an int.
constexpr int mostTrophies = 100'000'000; ///< of one kind, whatever the settings say: all kinds together must fit, also doubled

/// A half goes to the even neighbour.
int Round(float value)
{
    return std::clamp(ToInteger(std::nearbyint(value)), -mostTrophies, mostTrophies);
}

/// How many more than the usual ones such buffs bring.
int GetBonus(std::int32_t stat, EquippedBuff::SourceType sources, RandomType luck)
{
    const std::int32_t base = MetaConstsManager::metaConsts->pvpBaseWinTrophies;
    const float won = BuffManager::Instance()->ModifyStat(static_cast<float>(base), stat, {.buffTypes = sources, .randType = luck});
    // Rounded down before the base is taken off: a base of 30 raised to 34.7 brings 4. The live
    // factor isn't in it yet.
    return Round(std::floor(won) - static_cast<float>(base));
}

std::string GetWeaponType(const PVPMatchDefinition* match)
{
    return match ? match->WeaponType() : "rifle";
}

/// That which the player has for such a match.
std::string FindWeapon(const PVPMatchDefinition* match)
{
    return GetEquippedLocalWeaponByType(MissionWords::pvpMissionType, GetWeaponType(match));
}

} // namespace

// ---- Rates

int TrophyRates::Scale(int trophies) const
{
    return Round(liveFactor * static_cast<float>(trophies));
}

int TrophyRates::GetOfStake(int stake) const
{
    const std::vector<float>& factors = consts.pvpStaminaWinMultipliers;
    // The inner max keeps the upper bound at 0 for an empty list, as clamp needs bounds in order.
    // The factor is then 1.
    const auto index = std::clamp<std::int64_t>(stake - PVPManager::costStaminaMin, 0, std::max<std::int64_t>(std::ssize(factors) - 1, 0));
    const float factor = factors.empty() ? 1 : factors[static_cast<std::size_t>(index)];
    // Rounds twice, first the scaled base, then the product: base 25 at a live factor of 1.5 gives
    // 38, and a stake factor of 2 makes it 76, not 75.
    return Round(factor * static_cast<float>(Scale(consts.pvpBaseWinTrophies)));
}

int TrophyRates::GetOfStreak(std::int64_t streak) const
{
    const std::vector<std::int32_t>& table = consts.pvpWinStreakTrophies2;
    // Unlike stake and region, a streak beyond the table brings nothing instead of the last entry:
    // five entries pay for streaks 0 to 4.
    return streak >= 0 && streak < std::ssize(table) ? Scale(table[static_cast<std::size_t>(streak)]) : 0;
}

int TrophyRates::GetOfRegion(std::int64_t region) const
{
    const std::vector<std::int32_t>& table = consts.pvpRegionBonusTrophies;
    return table.empty() ? -1 : Scale(table[static_cast<std::size_t>(std::clamp<std::int64_t>(region, 0, std::ssize(table) - 1))]);
}

// ---- The player's

WinStreak FetchWinStreak(const std::string& weaponID)
{
    const ProfileManager& player = *ProfileManager::Instance();
    WinStreak streak{.raw = player.PvPWinStreak()};
    streak.counted = streak.raw;
    if (const auto* weapon = CardDefinitionManager::CardDefinition<WeaponCardDefinition>(weaponID)) {
        const auto limit = static_cast<float>(weapon->maxPVPWinStreak);
        streak.max = Round(BuffManager::Instance()->ModifyStat(limit, BuffManager::PVPWinStreakHash));
        // With a limit of 5, a streak of 7 counts as 5.
        streak.counted = std::min(streak.raw, streak.max);
    }
    // Comes after the limit, as it replaces the result: with this card a streak of 2 counts as the
    // full 5.
    if (player.IsMiscCardActive("miscCrown_MaxPStreak"))
        streak.counted = streak.max;
    return streak;
}

WinStreak FetchWinStreak()
{
    return FetchWinStreak(FindWeapon(PVPManager::Instance()->SelectedMatch1v1().get()));
}

VictoryTrophies VictoryTrophies::Find(int stake)
{
    // Without a selected match this passes null, and the weapon type falls back to the rifle.
    return Find(stake, PVPManager::Instance()->SelectedMatch1v1().get());
}

VictoryTrophies VictoryTrophies::Find(int stake, const PVPMatchDefinition* match)
{
    constexpr std::string_view type = MissionWords::pvpMissionType;
    const BuffFitting fitting;
    BuffManager::Instance()->RegisterMissionType(std::string(type), false);
    InitialiseMissionPerks(type, GetWeaponType(match));
    const ProfileManager& player = *ProfileManager::Instance();
    const TrophyRates rates{*MetaConstsManager::metaConsts, LiveTweaksManager::Instance()->GetActivePvPTrophyMult().value_or(1)};
    const auto scaled = [&](std::int32_t stat, EquippedBuff::SourceType sources, RandomType luck) {
        return rates.Scale(GetBonus(stat, sources, luck));
    };
    // Regions that make no difference give -1, which must not lower the sum. The high squad value
    // adds the headshot bonus twice before scaling, so it is rounded only once after that.
    return {.stake = rates.GetOfStake(stake),
            .weapon = scaled(BuffManager::PVPTrophyHash, ofWeapon, forceFalse),
            .region = std::max(rates.GetOfRegion(player.MaxUnlockedRegion()), 0),
            .streak = rates.GetOfStreak(FetchWinStreak(FindWeapon(match)).counted),
            .perkLow = scaled(BuffManager::PVPTrophyHash, EquippedBuff::perk, forceFalse),
            .perkHigh = scaled(BuffManager::PVPTrophyHash, EquippedBuff::perk, forceTrue),
            .squadLow = scaled(BuffManager::PVPTrophyHash, EquippedBuff::squad, forceFalse),
            .squadHigh = rates.Scale(GetBonus(BuffManager::PVPTrophyHash, EquippedBuff::squad, forceTrue) +
                                     2 * GetBonus(BuffManager::PVPHeadshotTrophyHash, EquippedBuff::squad, forceTrue)),
            .isDoubled = player.IsMiscCardActive("miscCrown_TrophyBst")};
}
