// BuffStats.h: the numbers of the game that buffs can change. Data name them, code knows them by the hash of the name.
#pragma once

#include "core/Hashes.h"

// Turns the names of changeable numbers into hashes at compile time, so that a question to the
// buffs compares integers instead of texts. BuffManager inherits the constants, which is why
// callers can write BuffManager::PlyDamageHash. Data come from the other side: when a buff is
// equipped, EquippedBuff hashes the names in modifyStats with the same function, and an effect
// answers a question if both hashes are equal. How a number changes is not said here but in the
// effect texts of the definitions.
struct BuffStats {
    // Weapons and their shots
    static constexpr std::int32_t PlyReloadTimeHash = StringHelper::GetHashCode("PlyReloadTime");
    // The text in quotes is what data must write, letter for letter. EquippedBuff doesn't check a
    // name against this list: a misspelt one gets a hash as well, which then matches no question.
    // The constant itself can be renamed without touching data, the text can't.
    static constexpr std::int32_t ClipSizeHash = StringHelper::GetHashCode("ClipSize");
    static constexpr std::int32_t ThermalTimeHash = StringHelper::GetHashCode("ThermalTime");
    static constexpr std::int32_t SpotlightAngleHash = StringHelper::GetHashCode("SpotlightAngle");
    static constexpr std::int32_t CriticalHitHash = StringHelper::GetHashCode("CriticalHit");
    static constexpr std::int32_t NoFriendlyFireHash = StringHelper::GetHashCode("NoFriendlyFire");
    static constexpr std::int32_t ArmourPiercingHash = StringHelper::GetHashCode("ArmourPiercing");
    static constexpr std::int32_t ArmourDamagePercentHash = StringHelper::GetHashCode("ArmourDamagePercent");
    static constexpr std::int32_t PenetrateShieldHash = StringHelper::GetHashCode("PenetrateShield");
    static constexpr std::int32_t EventMagicBulletHash = StringHelper::GetHashCode("EventMagicBullet");
    static constexpr std::int32_t EventExplosiveRoundHash = StringHelper::GetHashCode("EventExplosiveRound");
    static constexpr std::int32_t EarlyExplodeHash = StringHelper::GetHashCode("EarlyExplode");
    // EquippedBuff also keeps the lowest six bits of each hash as one of 64 flags, to pass over
    // buffs that don't concern a stat. Two stats may share a flag; that costs only a walk through
    // the effects, where the whole hash is compared.
    static constexpr std::int32_t FreezeEnemyWeaponHash = StringHelper::GetHashCode("FreezeEnemyWeapon");

    // The player
    static constexpr std::int32_t PlyDamageHash = StringHelper::GetHashCode("PlyDamage");
    // A stat of its own: an effect on PlyDamage leaves this one alone, as hashes must be equal.
    // For both to count, the result of one question has to go into the next: with 10% on the one
    // and 20% on the other, 100 becomes 110 and then 132.
    static constexpr std::int32_t PlySniperDamageHash = StringHelper::GetHashCode("PlySniperDamage");
    static constexpr std::int32_t PlyMeleeDamageHash = StringHelper::GetHashCode("PlyMeleeDamage");
    static constexpr std::int32_t PlyMeleeMissHash = StringHelper::GetHashCode("PlyMeleeMiss");
    static constexpr std::int32_t PlyDefenceHash = StringHelper::GetHashCode("PlyDefence");
    static constexpr std::int32_t InstantReloadHash = StringHelper::GetHashCode("InstantReload");
    static constexpr std::int32_t SlowMoDurationHash = StringHelper::GetHashCode("SlowMoDuration");
    static constexpr std::int32_t HealthRecoverySpeedHash = StringHelper::GetHashCode("HealthRecoverySpeed");
    static constexpr std::int32_t ChanceEvadeShotHash = StringHelper::GetHashCode("ChanceEvadeShot");
    static constexpr std::int32_t ChanceEvadeExplosionHash = StringHelper::GetHashCode("ChanceEvadeExplosion");
    static constexpr std::int32_t TagOnAttackHash = StringHelper::GetHashCode("TagOnAttack");
    static constexpr std::int32_t EnemyTagTimeHash = StringHelper::GetHashCode("EnemyTagTime");
    static constexpr std::int32_t BreachTimeHash = StringHelper::GetHashCode("BreachTime");

    // His enemies
    static constexpr std::int32_t EnemyHealthHash = StringHelper::GetHashCode("EnemyHealth");
    // Effects that lower a number can take it to 0 but no further, as EquippedBuff cuts off its
    // answer there. "-150%" is a factor of -0.5: 40 would become -20, and the answer is 0.
    static constexpr std::int32_t EnemyDamageHash = StringHelper::GetHashCode("EnemyDamage");
    static constexpr std::int32_t EnemyTimedDamageHash = StringHelper::GetHashCode("EnemyTimedDamage");
    static constexpr std::int32_t EnemyAlertTimeHash = StringHelper::GetHashCode("EnemyAlertTime");
    static constexpr std::int32_t AlienDamageHash = StringHelper::GetHashCode("AlienDamage");
    static constexpr std::int32_t RobotDamageHash = StringHelper::GetHashCode("RobotDamage");
    static constexpr std::int32_t PolarDamageHash = StringHelper::GetHashCode("PolarDamage");
    static constexpr std::int32_t ZombDamageHash = StringHelper::GetHashCode("ZombDamage");
    static constexpr std::int32_t DoboDamageHash = StringHelper::GetHashCode("DoboDamage");
    static constexpr std::int32_t RaidBossDamageHash = StringHelper::GetHashCode("RaidBossDamage");
    static constexpr std::int32_t RaidHeadDamageHash = StringHelper::GetHashCode("RaidHeadDamage");

    // What missions bring
    static constexpr std::int32_t MissionRewardHash = StringHelper::GetHashCode("MissionReward");
    static constexpr std::int32_t HeadShotRewardHash = StringHelper::GetHashCode("HeadShotReward");
    static constexpr std::int32_t MultiKillRewardHash = StringHelper::GetHashCode("MultiKillReward");
    static constexpr std::int32_t WinStreakRewardHash = StringHelper::GetHashCode("WinStreakReward");
    static constexpr std::int32_t ClanPointsPercentHash = StringHelper::GetHashCode("ClanPointsPercent");
    static constexpr std::int32_t HeroPointsPercentHash = StringHelper::GetHashCode("HeroPointsPercent");
    static constexpr std::int32_t EventKillChipsHash = StringHelper::GetHashCode("EventKillChips");
    static constexpr std::int32_t EventKillCapHash = StringHelper::GetHashCode("EventKillCap");
    static constexpr std::int32_t RaidBossChanceHash = StringHelper::GetHashCode("RaidBossChance");

    // The arena
    static constexpr std::int32_t ArenaKillingSpreeHash = StringHelper::GetHashCode("ArenaKillingSpree");
    static constexpr std::int32_t ArenaMaxKillingSpreeHash = StringHelper::GetHashCode("ArenaMaxKillingSpree");
    static constexpr std::int32_t ArenaHeadshotPointsHash = StringHelper::GetHashCode("ArenaHeadshotPoints");
    static constexpr std::int32_t ArenaMultikillPointsHash = StringHelper::GetHashCode("ArenaMultikillPoints");
    static constexpr std::int32_t ArenaWinStreakHash = StringHelper::GetHashCode("ArenaWinStreak");
    // The one constant here whose name differs from its text: data must say "ArenaFirstPlaceCash".
    static constexpr std::int32_t ArenaFirstPlaceHash = StringHelper::GetHashCode("ArenaFirstPlaceCash");

    // Against other players
    static constexpr std::int32_t PVPTrophyHash = StringHelper::GetHashCode("PVPTrophy");
    static constexpr std::int32_t PVPTrophyLossHash = StringHelper::GetHashCode("PVPTrophyLoss");
    static constexpr std::int32_t PVPHeadshotTrophyHash = StringHelper::GetHashCode("PVPHeadshotTrophy");
    static constexpr std::int32_t PVPWinStreakHash = StringHelper::GetHashCode("PVPWinStreak");
    static constexpr std::int32_t PVPKeepWinStreakHash = StringHelper::GetHashCode("PVPKeepWinStreak");
    static constexpr std::int32_t PVPZoomHash = StringHelper::GetHashCode("PVPZoom");
    // BuffManager asks for this and the four below with a starting value of 0, so a percentage
    // alone does nothing: 0 * 1.2 is still 0. Their effects have to add or set, as "6" or "#6" do,
    // which both make 6 of it. Without a buff the answer stays 0.
    static constexpr std::int32_t PVPMissTagHash = StringHelper::GetHashCode("PVPMissTag");
    static constexpr std::int32_t PVPDecoyHash = StringHelper::GetHashCode("PVPDecoy");
    static constexpr std::int32_t PVPThermalScramblerHash = StringHelper::GetHashCode("PVPThermalScrambler");
    static constexpr std::int32_t PVPLaserGlowHash = StringHelper::GetHashCode("PVPLaserGlow");
    static constexpr std::int32_t PVPHotColdHash = StringHelper::GetHashCode("PVPHotCold");
};
