/*
 * Works out what a mission earns when it ends. AddRewards is the way in: it clears the old sums,
 * goes through the arena or the objectives, falls back to consolation cash if no reward was added,
 * and applies buffs to the remaining bonuses last. Objective rewards are summed in rewardTotal,
 * while other cash is written to fields of the mission, from which the report to the server is
 * built. The mission's result, final objective states and the states cached at its start must be
 * settled before.
 */
#include "missions/play/MissionRewards.h"

#include "cards/VIPManager.h"
#include "cards/buffs/BuffManager.h"
#include "engine/Log.h"
#include "missions/data/MetaMissionData.h"
#include "missions/play/MissionInstance.h"
#include "missions/play/Rounding.h"
#include "missions/play/arena/ArenaMatch.h"
#include "missions/play/arena/ArenaRewards.h"
#include "player/CardAmount.h"
#include "player/ProfileManager.h"
#include "tuning/MetaConsts.h"

namespace
{

constexpr std::string_view cash = ProfileManager::commodityCashS, clanPoints = "commodityClanPoints";

float Buff(float value, std::int32_t stat)
{
    return BuffManager::Instance()->ModifyStat(value, stat);
}

} // namespace

void MissionRewards::AddRewards(bool win)
{
    rewardTotal.Reset();
    failCashBase = failCashBonus = 0;
    // The steps below add to extraCashBonus and vipCashBonus, so cash of an earlier call would be
    // counted again without this.
    mission.extraCashBonus = mission.arenaHeadShotBonus = mission.vipCashBonus = 0;
    if (mission.IsArena())
        AddArenaRewards();
    else if (win)
        for (int i = 0; i < MissionObjectives::objectivesPerMission; ++i)
            if (IsNewlyCompleted(i))
                AddObjectiveRewards(i);
    // Reached after a defeat and after a win without a new objective. The arena comes here too, as
    // AddArenaRewards leaves rewardTotal alone.
    if (!rewardTotal.HasTotal())
        AddConsolation();
    AddBuffsToRewards();
}

bool MissionRewards::IsNewlyCompleted(int objective) const
{
    // The cached state is the one from before play; an objective that was set then has been paid
    // already.
    return mission.objectives.ObjectiveFinalState()[static_cast<std::size_t>(objective)] && !mission.CachedObjectiveState(objective);
}

void MissionRewards::AddArenaRewards()
{
    mission.scorecard.UpdateMissionScorecard(); // Opponents may have gone on since the last kill.
    LogArenaResults();
    // Cleared before the check for a match, so that an arena mission without one reports no cash
    // from earlier.
    mission.rankCash = mission.winStreakCash = mission.killingSpreeCash = mission.noDeathCash = mission.headShotCash = 0;
    if (!mission.arenaMatch)
        return;
    mission.rankCash = GetArenaRewardRank(*mission.arenaMatch, mission.scorecard.GetPlayerScorecardIndex(), true);
    if (mission.missionSuccess)
        mission.winStreakCash = GetArenaRewardWinStreak(*mission.arenaMatch);
    mission.killingSpreeCash = GetArenaRewardKillingSpree(*mission.arenaMatch, mission.bestKillingSpreeTier);
    if (mission.numDeaths == 0)
        mission.noDeathCash = GetArenaRewardZeroDeaths(*mission.arenaMatch);
    mission.headShotCash = GetArenaRewardHeadshots(*mission.arenaMatch, mission.numHeadShots);
    // Head shot cash is left out of this sum because it is reported by itself as
    // arenaHeadShotBonus.
    mission.extraCashBonus =
        mission.rankCash + mission.winStreakCash + mission.killingSpreeCash + mission.noDeathCash; // Pickups are told as a count.
    mission.arenaHeadShotBonus = mission.headShotCash;
}

void MissionRewards::LogArenaResults()
{
    if (!MetaConstsManager::metaConsts->arenaResultsDebugLog)
        return;
    for (const std::string& line : mission.killScore.TakeLogs())
        Log::Info(line);
    if (!mission.arenaMatch)
        return;
    std::string results = "ArenaResults: " + mission.arenaMatch->friendlyID;
    for (const MissionScorecardEntry& entry : mission.scorecard.GetMissionScorecard()) {
        // The entry with charID 0 is the player's own, and its ID comes from the profile. It is
        // logged in any case, others only with a valid ID.
        const MetaID& id = entry.charID == 0 ? ProfileManager::Instance()->GetAnalID() : entry.metaArenaScore.internalID2;
        if (entry.charID == 0 || id.Valid())
            results += fmt::format(", \"{}\", {}", id.Text(), entry.score);
    }
    Log::Info(results);
}

// Cash and clan points are raised by buffs, other rewards go in as they are. Say an objective
// brings 1000 cash, VIP gives 10 percent, and the buffs turn 1000 into 1200 and 100 into 120:
// vipCashBonus grows by 100, extraCashBonus by 200, the bonus percentage is 20 and rewardTotal
// gets 1200. The VIP share is taken from the unbuffed amount and stays out of rewardTotal.
void MissionRewards::AddObjectiveRewards(int objective)
{
    const auto vipPercent = VIPManager::Instance()->GetCampaignCashInc(false);
    for (const std::string& reward : mission.GetMissionData()->GetObjectiveRewards(objective)) {
        const std::optional<CardAmount> amount = CardAmount::Read(reward);
        if (!amount)
            continue;
        std::int64_t count = amount->count;
        const auto usual = static_cast<float>(count);
        if (amount->friendlyID == cash) {
            mission.vipCashBonus += RoundToNearest(vipPercent * usual / 100);
            count = RoundUp(Buff(usual, BuffManager::MissionRewardHash));
            mission.extraCashBonus += static_cast<int>(count - amount->count);
            if (count != amount->count)
                mission.missionRewardBonusPercent = RoundToNearest(Buff(100, BuffManager::MissionRewardHash)) - 100;
        } else if (amount->friendlyID == clanPoints) {
            // The buff is a percentage here: 10 on 25 points gives 2.5, which rounds to the even
            // 2, so 27 are added.
            count += RoundToNearest(Buff(0, BuffManager::ClanPointsPercentHash) * usual / 100);
        }
        rewardTotal.Add(CardAmount{amount->friendlyID, count}.ToText());
    }
}

// Pays a part of the first objective's cash; its other rewards are passed over. Despite its name,
// failMissionRewardPercent is used as a factor: 0.25 of 250 is 62.5, rounded up to 63. If buffs
// make 70 of that, failCashBonus is 7.
void MissionRewards::AddConsolation()
{
    for (const std::string& reward : mission.GetMissionData()->GetObjectiveRewards(0)) {
        const std::optional<CardAmount> amount = CardAmount::Read(reward);
        if (!amount || amount->friendlyID != cash)
            continue;
        failCashBase = RoundUp(MetaConstsManager::metaConsts->failMissionRewardPercent * static_cast<float>(amount->count));
        failCashBonus = RoundUp(Buff(static_cast<float>(failCashBase), BuffManager::MissionRewardHash)) - failCashBase;
        mission.extraCashBonus += failCashBonus;
        mission.missionRewardBonusPercent = RoundToNearest(Buff(100, BuffManager::MissionRewardHash)) - 100;
    }
}

void MissionRewards::AddBuffsToRewards()
{
    // The buff works on base and bonus together, but the base stays as it is and the bonus takes
    // the whole gain: with 100 and 20, buffed from 120 to 132, the bonus becomes 32.
    const auto add = [](int base, int& bonus) {
        if (base + bonus > 0)
            bonus = RoundUp(Buff(static_cast<float>(base + bonus), BuffManager::MissionRewardHash)) - base;
    };
    add(mission.headShotBase, mission.headShotBonus);
    add(mission.multiKillBase, mission.multiKillBonus);
    mission.clanPointsBonusPercent = RoundToNearest(Buff(0, BuffManager::ClanPointsPercentHash));
    mission.heroPointsBonusPercent = RoundToNearest(Buff(0, BuffManager::HeroPointsPercentHash));
}
