// What a mission tells the server.
#include <cmath>

#include "ai/brain/AIBrain.h"
#include "analytics/AnalyticsDataManager.h"
#include "cards/CardUIStateManager.h"
#include "cards/MissionWords.h"
#include "cards/VIPManager.h"
#include "cards/buffs/BuffManager.h"
#include "engine/Log.h"
#include "flow/sessions/GameSession.h"
#include "flow/sessions/GameSessionController.h"
#include "flow/sessions/MissionCriteria.h"
#include "missions/EventServices.h"
#include "missions/MatchServices.h"
#include "missions/data/MetaMissionData.h"
#include "missions/data/MissionManager.h"
#include "missions/play/MissionEvent.h"
#include "missions/play/MissionInstance.h"
#include "missions/play/Rounding.h"
#include "missions/play/arena/ArenaMatch.h"
#include "missions/play/arena/ArenaRewards.h"
#include "player/CardAmount.h"
#include "player/MissionRequests.h"
#include "player/ProfileManager.h"
#include "tuning/MetaConsts.h"
#include "world/player/PlayerController.h"

namespace
{

float Buff(float value, std::int32_t stat)
{
    return BuffManager::Instance()->ModifyStat(value, stat);
}

// A commodity that was never used has no entry, which counts as 0.
int GetUses(const Map<std::string, int>& uses, std::string_view commodity)
{
    const int* count = uses.TryGet(commodity);
    return count ? *count : 0;
}

/// The nearest entry if the list is too short. 1 without any.
float GetStaminaMultiplier(int index)
{
    const std::vector<float>& multipliers = MetaConstsManager::metaConsts->zombStaminaMultipliers;
    // The check for an empty list has to come first, as the clamp's upper bound would be -1 and
    // lie below its lower one. With three entries, an index of -1 reads the first and 7 the third.
    return multipliers.empty() ? 1 : multipliers[static_cast<std::size_t>(std::clamp<int>(index, 0, int(multipliers.size()) - 1))];
}

/// That in whose place the present match is played. Null if there is none.
MissionInstance* FindAliasedMission()
{
    // The cast gives null both for a session without an aliased mission and for one of another
    // type, so callers have a single check to make.
    const auto session = GameSessionController::ActiveSession();
    return session ? dynamic_cast<MissionInstance*>(session->AliasedMissionInstance().get()) : nullptr;
}

} // namespace

// Opens an attempt: shots, raid boss hits and the reasons of the last failure are cleared, and
// what the player has reached so far is noted, before the server is asked. The rewards at the end
// are measured against these notes, so an attempt begun without this call would be compared with
// an older one.
std::shared_ptr<RequestHandle> MissionInstance::RequestStartMission()
{
    analytics.AnalyticsInit();
    maxUnlockedRegion = ProfileManager::Instance()->MaxUnlockedRegion();
    numReloads = numShots = numMisses = 0;
    objectives.SetFinalCriteria(false);
    objectives.ProcessCriteria();
    quit = false;
    raidBossDamage = numRaidBossHits = 0;
    raidBossMult = 1;
    killScore.Begin();
    // A copy of the states before play. IsNewlyCompleted pays for an objective only if it is unset
    // here and reached at the end.
    for (int i = 0; i < MissionObjectives::objectivesPerMission; ++i)
        cachedObjectiveStates[static_cast<std::size_t>(i)] = missionData->GetObjectiveState(i);
    failReason.clear();
    killerEnemyID.clear();
    AnalyticsDataManager::SetLastMission(fmt::format("{}:{}:{}:{}", MissionType(), regionHash, missionHash, stageHash));
    if (IsPVP()) { // The match has begun already.
        // No request is sent, but callers still get a handle, completed at once so that they
        // needn't treat a match differently.
        missionStartRH = std::make_shared<RequestHandle>("PVP Dummy Start Mission");
        missionStartRH->Complete();
        return missionStartRH;
    }
    if (IsEvent() && event) {
        // The index is the energy above the smallest choice: 5 with a smallest of 3 gives index 2,
        // the third entry.
        raidBossMult = GetStaminaMultiplier(event->energy - event->smallestEnergy);
        // Added, not multiplied: a stamina multiplier of 1.5 and an overkill multiplier of 3 make
        // 1.5 + 3 - 1 = 3.5.
        if (event->isOverkillActive)
            raidBossMult += static_cast<float>(MetaConstsManager::metaConsts->zombOverKillMultiplier) - 1;
    }
    // The arena match is asked before the event. 0 is sent if the mission is neither, or its match
    // or event isn't set.
    const int energy = IsArena() && arenaMatch ? arenaMatch->energy : IsEvent() && event ? event->energy : 0;
    missionStartRH = ::RequestStartMission(missionHash, stageHash, "", IsEvent() && event ? event->raidBossPack : "", energy);
    return missionStartRH;
}

// Settles the mission and reports it. The result is stored in missionSuccess early because
// AddArenaRewards reads it for the win streak. The handle stays in missionEndRH, where
// MissionEndRequested and OnEndMissionAnswered look for it. A match takes a shorter way: only the
// mission in whose place it is played gets rewards here, and the report goes to MatchServices.
std::shared_ptr<RequestHandle> MissionInstance::RequestEndMission(bool win)
{
    analytics.BuildMissionEndAnalytics_PreRequest(win);
    missionSuccess = win;
    CardUIStateManager::PrepareForCardRewards();
    if (IsPVP()) {
        if (MissionInstance* aliased = FindAliasedMission()) { // Its result shows. The first victory brings its rewards, without buffs.
            aliased->missionSuccess = win;
            aliased->maxUnlockedRegion = maxUnlockedRegion;
            // Read before the match is reported, so that a first objective reached earlier brings
            // nothing again. The other objectives play no part in a match.
            aliased->cachedObjectiveStates[0] = aliased->missionData->GetObjectiveState(0);
            aliased->rewards.rewardTotal.Reset();
            if (!win)
                aliased->objectives.AddToCriteria({{MissionCriteria::Entry{.state = MissionCriteria::criteriaState_playerSniped}}});
            else if (!aliased->CachedObjectiveState(0))
                for (const std::string& reward : aliased->missionData->GetObjectiveRewards(0))
                    aliased->rewards.rewardTotal.Add(reward);
        }
        missionEndRH = MatchServices::endMatch(win);
        return missionEndRH;
    }
    // The order matters from here on. The criteria are settled before AddRewards, which pays by
    // the final objective states, and AddRewards comes before BuildMissionEndData, which copies
    // the cash counts it fills.
    if (win)
        objectives.SetFinalCriteria(true);
    objectives.UpdateCriteria();
    rewards.AddRewards(win);
    const bool isShowcase = IsArena() && arenaMatch && !arenaMatch->event.empty();
    missionEndRH = RequestEndMission2(BuildMissionEndData(win), "", isShowcase ? "SCA" : "");
    return missionEndRH;
}

bool MissionInstance::MissionEndRequested() const
{
    // True as soon as the end is reported, whether or not an answer has come. Matches count too,
    // since both ways through RequestEndMission set the handle.
    return missionEndRH != nullptr;
}

// Gathers the counts of the attempt for the server. It works out hardly anything itself, so
// AddRewards must have run before it, or the bonuses would be those of an earlier state. Arena
// missions and others share the first block and then fill different fields; what isn't filled
// keeps the default of MetaEndMissionData.
MetaEndMissionData MissionInstance::BuildMissionEndData(bool win)
{
    MetaEndMissionData data{.win = win,
                            .reason = quit ? MetaReason::Quit : MetaReason::Undefined,
                            .headShots = numHeadShots,
                            .extraCashBonus = extraCashBonus,
                            .clanPointsBonusPercent = clanPointsBonusPercent,
                            .heroPointsBonusPercent = heroPointsBonusPercent,
                            .slowMotions = GetUses(analyticsPowerupUsage, "commoditySlowMo"),
                            .scanners = GetUses(analyticsPowerupUsage, "commodityScanner"),
                            .supercharges = GetUses(analyticsPowerupUsage, "commoditySupercharge"),
                            .canPlayEvents = EventServices::canPlayEvents(),
                            .healthStart = plyHealthStart,
                            .healthEnd = GetPlayerEndHealth(),
                            .damageReceived = plyDamageReceived,
                            .hitsReceived = plyHitsReceived,
                            .enemyMisses = nmeMissShots,
                            .enemyHits = nmeHitShots,
                            .raidBossChance = RoundUp(Buff(0, BuffManager::RaidBossChanceHash))};
    if (IsArena()) {
        data.headShotBase = arenaHeadShotBonus;
        data.place = scorecard.GetPlayerScorecardIndex();
        data.rankCash = rankCash;
        data.winStreakCash = winStreakCash;
        data.killingSpreeCash = killingSpreeCash;
        data.noDeathCash = noDeathCash;
        data.headShotCash = headShotCash;
        // A factor becomes a percentage without its fraction: 1.257 is sent as 125. Without a
        // match the rewards count in full.
        data.rewardPercent = arenaMatch ? ToInteger(std::floor(arenaMatch->rewardFactor * 100)) : 100;
        data.cashPickups = numArenaCashPickups;
        data.score = missionScore;
        data.scoreKill = missionScoreKill;
        data.scoreHeadshot = missionScoreHeadshot;
        data.scoreBodyshot = missionScoreBodyshot;
        data.scoreArmshot = missionScoreArmshot;
        data.scoreLegshot = missionScoreLegshot;
        data.scoreOneShot = missionScoreOneShot;
        data.scoreFast = missionScoreFast;
        data.scoreLongDistance = missionScoreLongDistance;
        data.scoreMultiKill = missionScoreMultiKill;
        data.scorePerk = missionScorePerk;
        data.winStreakBuff = RoundToNearest(Buff(0, BuffManager::ArenaWinStreakHash));
        return data;
    }
    // Arena missions have returned by now, so none of the fields below are filled for them.
    data.objectives.emplace(objectives.ObjectiveFinalState().begin(), objectives.ObjectiveFinalState().end());
    data.headShotBase = headShotBase;
    data.headShotBonus = headShotBonus;
    data.multiKillBase = multiKillBase;
    data.multiKillBonus = multiKillBonus;
    data.multiKills = numMultiKills;
    data.vipCashBonus = vipCashBonus;
    data.rewardPercent = missionRewardBonusPercent;
    data.raidBossDamage = raidBossDamage;
    data.raidBossHits = numRaidBossHits;
    data.raidBossMult = raidBossMult;
    // The event sets the limit: 12 medals with a maximum of 10 are sent as 10, and without an
    // event none are. A negative maximum is taken as 0, since clamp needs its upper bound not to
    // lie below the lower.
    if (IsKillCountEvent())
        data.killMedals = std::clamp(numKillMedals, 0, event ? std::max(event->killMedalsMax, 0) : 0);
    // Needs a win, a campaign mission and the event being on; otherwise the targets found aren't
    // reported.
    if (win && IsCampaignMission() && EventServices::isHiddenTargetEventOn())
        data.hiddenTargets = numHiddenTargets;
    if (missionData->resolvedMissionType == MissionWords::storyMissionType)
        data.kills = numKills;
    return data;
}

// Outside the arena nothing is sent and the handle is returned as it stands, so callers can't take
// it for a new request.
std::shared_ptr<RequestHandle> MissionInstance::RequestMissionEndScores()
{
    if (IsArena())
        missionEndScoresRH = RequestArenaSetScore(missionHash, stageHash, missionScore, numKills, numDeaths);
    return missionEndScoresRH;
}

// To be called once the request of RequestEndMission is answered, as it judges the result by that
// handle. The flag it sets makes the result screen say "declined" and leave out the bonus cash.
void MissionInstance::OnEndMissionAnswered(bool win)
{
    if (!missionEndRH || missionEndRH->ResponseFail()) // Nobody may have told the server of a match.
        isDeclined = true;
    // The aliased mission is the one whose result shows, so it has to know of a refusal too.
    if (MissionInstance* aliased = FindAliasedMission())
        aliased->isDeclined = isDeclined;
    // The part that depends on the answer must be built before the analytics are sent.
    analytics.BuildMissionEndAnalytics_PostRequest(win);
    analytics.AnalyticsSend();
    MissionManager::Instance()->CheckUnlockRegion();
}
