/*
 * Runs the base trophies of a win and of a defeat through the player's buffs. Draw makes all the
 * rolls at once, and PVPMatch keeps the result at the start of the mission, so whatever is shown
 * or sent later reads the same numbers.
 */
#include "pvp/match/MatchTrophies.h"

#include <cmath>

#include "cards/buffs/BuffManager.h"
#include "core/Rand.h"
#include "tuning/MetaConsts.h"

namespace
{

// Gives only what the buffs add, rounded down: a base of 30 that becomes 33.7 brings 3.
int GetBonus(std::int32_t stat, EquippedBuff::SourceType sources, RandomType luck = RandomType::random)
{
    const std::int32_t base = MetaConstsManager::metaConsts->pvpBaseWinTrophies;
    const float won = BuffManager::Instance()->ModifyStat(static_cast<float>(base), stat, {.buffTypes = sources, .randType = luck});
    return static_cast<int>(std::floor(won)) - base;
}

} // namespace

MatchTrophies MatchTrophies::Draw()
{
    const auto lost = static_cast<float>(MetaConstsManager::metaConsts->pvpBaseLoseTrophies);
    // Each source is measured alone against the plain base, so the bonuses can simply be added up.
    // The two headshot bonuses are separate draws and may differ.
    return {.perkWin = GetBonus(BuffManager::PVPTrophyHash, EquippedBuff::perk),
            .squadWin = GetBonus(BuffManager::PVPTrophyHash, EquippedBuff::squad),
            .weaponWin = GetBonus(BuffManager::PVPTrophyHash,
                                  static_cast<EquippedBuff::SourceType>(EquippedBuff::weapon | EquippedBuff::weaponLevel)),
            .headShot1 = GetBonus(BuffManager::PVPHeadshotTrophyHash, EquippedBuff::all),
            .headShot2 = GetBonus(BuffManager::PVPHeadshotTrophyHash, EquippedBuff::all),
            .loss = static_cast<int>(std::lround(BuffManager::Instance()->ModifyStat(lost, BuffManager::PVPTrophyLossHash))),
            .keepWinStreak = static_cast<int>(std::lround(BuffManager::Instance()->ModifyStat(0, BuffManager::PVPKeepWinStreakHash))),
            .winStreakRoll = Rand::RandomInt(100),
            .perkWinForSure = GetBonus(BuffManager::PVPTrophyHash, EquippedBuff::perk, RandomType::forceFalse)};
}

int MatchTrophies::GetLossChange() const
{
    // A loss of 20 with a base of 25 gives -5.
    return loss - MetaConstsManager::metaConsts->pvpBaseLoseTrophies;
}
