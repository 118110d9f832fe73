// MissionCounts.h: what a mission counts while it is played, and what it earns.
#pragma once

#include <cstdint>
#include <map>
#include <string>

#include "engine/Map.h"

enum class WeaponOwner : std::int32_t;

/// Begins at 0 with each start of a mission. Cash is whole units of it.
struct MissionCounts {
    // ---- What the player has done

    float missionTimer = 0; ///< seconds of play
    float missionTime = 0;  ///< the same with the kill camera, for perks
    int numDeaths = 0;
    int numKills = 0;
    int killingSpree = 0; ///< kills since his last death
    int bestKillingSpree = 0;
    int bestKillingSpreeTier = 0;
    int numHeadShots = 0;
    int numMultiKills = 0;
    int numQuickKills = 0, numOneShotKills = 0, numFastKills = 0, numLongDistanceKills = 0;
    int numHiddenTargets = 0;
    int numKillMedalsUnBuffed = 0, numKillMedals = 0;
    int numReloads = 0, numShots = 0, numMisses = 0;
    std::map<WeaponOwner, int> shotsFired, reloadCount; ///< of everybody
    float totalDamageCaused = 0;
    int numArenaCashPickups = 0;
    Map<std::string, int> analyticsPowerupUsage; ///< by commodity
    Map<std::string, int> analyticsPickupsHit;
    int screenTouchCount = 0;
    float screenTouchDuration = 0; ///< in seconds
    std::string thermalDataStr;

    // ---- Cash, and by how much buffs add to it

    int headShotBase = 0, headShotBonus = 0, arenaHeadShotBonus = 0;
    int multiKillBase = 0, multiKillBonus = 0;
    int extraCashBonus = 0, vipCashBonus = 0;
    int rankCash = 0, winStreakCash = 0, killingSpreeCash = 0, noDeathCash = 0, headShotCash = 0; ///< of the arena
    int clanPointsBonusPercent = 0, heroPointsBonusPercent = 0, missionRewardBonusPercent = 0;

    // ---- The score of an arena, and its parts

    int missionScore = 0;
    int missionScoreKill = 0, missionScoreHeadshot = 0, missionScoreBodyshot = 0, missionScoreArmshot = 0, missionScoreLegshot = 0;
    int missionScoreOneShot = 0, missionScoreFast = 0, missionScoreLongDistance = 0, missionScoreMultiKill = 0, missionScorePerk = 0;

    std::string lastPlayedMissionMusic;
};
