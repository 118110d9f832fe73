// MissionInstance.h: a mission that is being played, or that somebody wants to know about.
//
// Besides MissionInstance.cpp, its functions stand in MissionRequests and MissionAnalytics beside it, in criteria/ (Kills, Objectives,
// ObjectiveTexts) and in arena/ (KillScore, MissionScorecard).
#pragma once

#include <array>
#include <cstdint>
#include <optional>
#include <span>
#include <string_view>

#include "cards/CommodityCalculator.h"
#include "cards/loadouts/MissionBuffs.h"
#include "engine/Math.h"
#include "flow/sessions/MissionCriteria.h"
#include "flow/sessions/SessionMission.h"
#include "missions/play/LastShot.h"
#include "missions/play/LastShotFreeze.h"
#include "missions/play/MissionCounts.h"
#include "missions/play/TimeLimit.h"
#include "missions/play/arena/MissionScorecard.h"
#include "scripting/expressions/ExpressionContext.h"

class AIBrain;
class Camera;
class HitInfo;
class JsonMembers;
class MissionCriteriaUpdate;
class ProjectileCameraTimeline;
class SMk_Player;
class SMk_Spawn;
enum class WeaponOwner : std::int32_t;
struct ArenaMatch;
struct MetaMissionData;
struct MissionEvent;
struct MissionWeaponSpec;

class MissionInstance final : public SessionMission, public MissionCounts, public std::enable_shared_from_this<MissionInstance>
{
public:
    static constexpr int objectivesPerMission = 3; ///< the first one decides

    /// By the ids of its region, its set and its place in that. Throws std::invalid_argument if that region isn't loaded, or has no such
    /// mission, or if nobody could win the mission because its objective is faulty.
    MissionInstance(std::string region, std::string set, std::string mission, std::shared_ptr<MissionEvent> event = {});

    // ---- What it is

    const std::shared_ptr<const MetaMissionData>& GetMissionData() const { return missionData; }
    std::string MissionLocation() const override;
    std::string MissionType() const override;
    bool IsPVP() const override;
    bool IsArena() const;
    bool IsEvent() const;
    /// A live event in which medals count.
    bool IsKillCountEvent() const;
    bool IsRaidBossEvent() const;
    bool CanPauseMissionType() const override;
    bool CanPlayerRespawn() const;
    std::vector<std::string> ResolvedExtraContentPacks() const override;
    std::string FlowAnalyticsKey() const override;
    /// Of a region's story, and neither for cash nor for an event.
    bool IsCampaignMission() const;
    std::string TrackingKey() const;
    std::string MinimumWeaponType() const override;
    std::string GetStoryFail() const override;
    /// In seconds; 0 for no limit.
    float GetChallengeTimer() const;
    /// What the player's weapon must have, and what it should have. Null for nothing.
    std::shared_ptr<const MissionWeaponSpec> MinimumWeaponSpec() const;
    std::shared_ptr<const MissionWeaponSpec> RecommendedWeaponSpec() const;

    std::shared_ptr<SessionMission> BeginAnew() const override;
    std::shared_ptr<SessionScenario> MakeScenario(bool startScenario, bool mergeAssets) const override;

    /// Null outside of live events.
    std::shared_ptr<MissionEvent> event;
    /// Null outside of the arena. Its screens set it before the mission starts.
    std::shared_ptr<const ArenaMatch> arenaMatch;

    // ---- The server

    std::shared_ptr<RequestHandle> RequestStartMission() override;
    std::shared_ptr<RequestHandle> RequestEndMission(bool win) override;
    bool MissionEndRequested() const;
    MetaEndMissionData BuildMissionEndData(bool win);
    std::shared_ptr<RequestHandle> RequestMissionEndScores() override;
    void OnEndMissionAnswered(bool win) override;
    void OnMissionCompleteFinished() override;
    /// The player has seen its result, and is led on.
    void AdvanceMissionEnd();

    // ---- Its objectives

    void AddToCriteria(std::span<const MissionCriteria::Entry> entries);
    /// Whether these would complete it. Then the shot that is to bring them decides the mission while the kill camera follows it.
    bool TestCriteriaLookAhead(std::span<const MissionCriteria::Entry> entries);
    /// Finds out which objectives are reached or failed.
    void ProcessCriteria()
    {
        processCriteria = true;
        ++countsVersion;
    }
    std::int64_t GetCriteriaParameterValue(std::string_view criterion) const { return criteria.GetParameterValue(criterion); }
    /// Another one each time that something may have been counted.
    int GetCountsVersion() const { return countsVersion; }
    /// Of each objective.
    const std::array<bool, objectivesPerMission>& ObjectivePass() const { return objectivePassState; }
    const std::array<bool, objectivesPerMission>& ObjectiveFail() const { return objectiveFailState; }
    const std::array<bool, objectivesPerMission>& ObjectiveFinalState() const { return objectiveFinalState; }
    /// Whether it can be lost: no longer once the last shot is fired.
    void SetObjectiveFailStateAvailable(bool available) { objectiveFailStateAvailable = available; }
    /// Whether the player had reached it before.
    bool CachedObjectiveState(int objective) const override;
    /// In the player's language, with its target and, if wanted, with what he has reached of it: "Hit the targets (1/5)".
    std::string ResolvedObjectiveText(int objective, bool withTally = true) const;
    /// The key of what its loser reads: it may depend on what he has lost by.
    std::string ObjectiveFailText(int objective) const;
    /// The index of a secondary objective that has failed since the last question, or -1. With setup, as the mission begins.
    int TestFailedSecondaries(bool setup);
    /// Of a target that one of them has placed; the other is null.
    TagType ResolveTagType(const SMk_Spawn* spawn, const SMk_Player* player) const;

    // ---- Its time

    void UpdateMission() override;
    void LateUpdateMission() override;
    void OnMissionCompleteStarted(bool win, MenuModes nextMode) override;
    /// The time that the player had for it is over.
    void OnMissionTimeout();
    /// The player remains unnoticed for so many seconds.
    void SetAlertTimer(float seconds);
    /// They are over now.
    void ShowFullAlert();
    bool AlertTimerExpired() const { return currentAlertTimer <= 0; }

    // ---- What happens in it

    /// A shot is over. Whether it has killed anybody. Early is what the shot hasn't done yet, but will.
    bool ProcessCriteriaUpdate(const MissionCriteriaUpdate& update, bool isKillshot, bool early);
    void OnBrainKilled(AIBrain& brain, HitInfo& hit);
    /// The first ones earn cash. The weapon's type decides which buffs add to it.
    void RecordHeadShot(std::string_view weaponType);
    /// The same for several enemies killed at once.
    void RecordMultiKill();
    void OnShotFired(WeaponOwner owner, int amount);
    void OnReload(WeaponOwner owner);
    void RecordPowerupUse(std::string_view commodity);
    void RecordPickupHit(std::string_view pickup);
    int GetKillMedalAward(AIBrain& brain, HitInfo& hit);
    /// With the weapon in the player's hands. Nothing if he has none.
    static std::optional<int> GetWeaponMaxKillingSpree();
    struct KillingSpreeInfo {
        int level = 0;
        float multiplier = 1; ///< of what a kill scores
        bool maxedOut = false;
    };
    KillingSpreeInfo GetKillingSpreeInfo() const;
    void ResetKillingSpree() { killingSpree = 0; }
    /// False if it has none of that id.
    bool PlayMissionMusic(std::string_view musicID);
    /// How the kill camera has to move aside for the result of the mission, in metres.
    Vector3 CalculateKillCamGlobalCameraOffset(Camera& camera, ProjectileCameraTimeline& timeline);

    // ---- The arena. Outside of it, the player is alone on the scorecard

    /// As the mission starts: his opponents' scores begin to grow.
    void CreateMissionScorecard();
    /// Returns the player's place.
    int UpdateMissionScorecard() override;
    const std::vector<MissionScorecardEntry>& GetMissionScorecard() const { return missionScorecard; }
    /// -1 if there is none.
    int GetMissionScorecardIndexByUID(std::string_view uid) const;
    int GetPlayerScorecardIndex() const;
    /// Who is just before the player, or behind him if he leads. Null if there is nobody.
    const MissionScorecardEntry* GetNextOpponent() const;
    std::vector<std::string> GetOpponentNames() const;
    /// What a kill scores.
    void AddBrainKillScore(AIBrain& brain, const HitInfo& hit);

    // ---- What became of it

    void ResetCounts();
    LastShot lastShot;
    TimeLimit timeLimit;
    bool quit = false; ///< the player has given it up
    bool missionSuccess = false;
    std::string killerEnemyID;               ///< of who has killed the player
    bool isDeclined = false;                 ///< the server hasn't taken its result, and gives nothing for it
    CommodityCalculator rewardTotal;         ///< what its objectives bring this time, with buffs
    int failCashBase = 0, failCashBonus = 0; ///< cash for who reaches no new objective
    float raidBossMult = 1;                  ///< of damage to a raid boss
    std::int64_t raidBossDamage = 0;
    int numRaidBossHits = 0;
    float plyHealthStart = -1, plyHealthEnd = -1; ///< -1 if unknown
    float plyDamageReceived = 0, plyDamageRestored = 0;
    int plyHitsReceived = 0, nmeHitShots = 0, nmeMissShots = 0;
    std::int64_t maxUnlockedRegion = 0; ///< the player's, as it started
    MissionEquipment equipment;         ///< that he has taken along

private:
    /// The same mission as if nobody had played it yet.
    explicit MissionInstance(const MissionInstance* original);

    struct Evaluators {
        std::optional<DynamicExpressionEval> pass;
        std::vector<std::string> passNames; ///< of the counts that it reads
        std::optional<DynamicExpressionEval> fail;
    };

    void Compile();
    void UpdateMissionTimers();
    void UpdateTimeLimit();
    void UpdateAlerts();
    void UpdateMissionEnd();
    void CompleteByLastShot();
    void Count(std::span<const MissionCriteria::Entry> entries);
    /// Returns by how much the second number grows.
    int ApplyKillMedals(int medals, int& unbuffed, int& buffed) const;
    /// Time, reloads, shots and misses. Before the mission is over, no objective is reached by them.
    void SetFinalCriteria(bool isOver);
    void UpdateCriteria();
    void FollowLastShot();
    /// What was special about a kill.
    void RecordBonuses(AIBrain& brain, HitInfo& hit, bool early);
    void RaiseKillingSpree(const HitInfo& hit);
    /// What the current one makes of the score of a kill.
    float ShowKillingSpree();
    int CountArenaMultiKill();
    void MoveOpponents(float secondsLeft);
    void ApplyKillMedalsFailsafe();
    float GetPlayerEndHealth() const;

    // ---- For analytics. Those of its end are gathered before the server is asked, and once it has answered

    void AnalyticsInit() const;
    std::string AnalyticsMissionType() const;
    void BuildMissionEndAnalytics_PreRequest(bool win);
    void BuildMissionEndAnalytics_PostRequest(bool win);
    void AnalyticsSend() const;
    void AnalyticsEventInfo(JsonMembers& told) const;
    void TellArenaScores(JsonMembers& told) const;
    static Map<std::string, std::string> AnalyticsPlayerWeaponData();
    Map<std::string, std::string> AnalyticsPlayerSquadData() const;
    Map<std::string, int> AnalyticsObjectiveData() const;
    /// The player's weapon is what it recommends.
    bool MeetsRecommendation();
    /// Tells when the player can first do as he likes.
    void UpdateFlowAnalytics();

    /// For the first time in this player's life.
    bool IsNewlyCompleted(int objective) const;
    void AddArenaRewards();
    void LogArenaResults();
    void AddObjectiveRewards(int objective);
    void AddConsolation();
    void AddBuffsToRewards();

    std::shared_ptr<const MetaMissionData> missionData;
    ExpressionContext criteria; ///< what was counted, by the words of MissionCriteria
    int countsVersion = 0;      ///< see GetCountsVersion
    std::array<Evaluators, objectivesPerMission> objectives;
    std::array<bool, objectivesPerMission> objectivePassState{}, objectiveFailState{}, objectiveFinalState{}, cachedObjectiveStates{};
    bool objectiveFailStateAvailable = true;
    bool processCriteria = false;                                              ///< the counts have changed since they were last looked at
    std::optional<std::array<bool, objectivesPerMission>> completedByLastShot; ///< once that is foreseen
    std::array<bool, objectivesPerMission> failedSecondaries{};
    float currentAlertTimer = 0; ///< in seconds; 0 once it's over

    std::vector<MissionScorecardEntry> missionScorecard;
    float timeSinceFirstArenaMultiKill = 0; ///< in seconds; until there was one, since the mission was made
    int arenaMultiKillCount = 0;            ///< kills within that time
    int shownKillingSpree = 0;              ///< how many kills it takes; 0 for none
    std::vector<std::string> killScoreLogs;

    std::shared_ptr<RequestHandle> missionStartRH, missionEndRH, missionEndScoresRH;
    bool missionEndResponse = false; ///< the server has answered, and the session is done with it
    bool missionCompleteShown = false;
    bool recommendedStatsMet = false;
    bool loggedPlayerHasControlAnalytics = false;
    int framesInGame = 0;                   ///< until it has settled
    int playerHasControlAnalyticsCount = 0; ///< frames, one after the other
    LastShotFreeze lastShotFreeze;
    Vector3 lastShotPosition; ///< where its projectile was seen last
};
