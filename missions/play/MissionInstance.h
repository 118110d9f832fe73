// MissionInstance.h: a mission that is being played, or that somebody wants to know about.
//
// Besides MissionInstance.cpp, its functions stand in MissionRequests.cpp beside it and in criteria/Kills.cpp.
#pragma once

#include <cstdint>
#include <optional>
#include <string_view>

#include "cards/loadouts/MissionBuffs.h"
#include "engine/Math.h"
#include "flow/sessions/SessionMission.h"
#include "missions/play/LastShot.h"
#include "missions/play/LastShotFreeze.h"
#include "missions/play/MissionAnalytics.h"
#include "missions/play/MissionCounts.h"
#include "missions/play/MissionRewards.h"
#include "missions/play/TimeLimit.h"
#include "missions/play/arena/KillScore.h"
#include "missions/play/arena/MissionScorecard.h"

class AIBrain;
class Camera;
class HitInfo;
class MissionCriteriaUpdate;
class ProjectileCameraTimeline;
enum class WeaponOwner : std::int32_t;
struct ArenaMatch;
struct MetaMissionData;
struct MissionEvent;
struct MissionWeaponSpec;

class MissionInstance final : public SessionMission, public MissionCounts, public std::enable_shared_from_this<MissionInstance>
{
public:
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

    MissionObjectives objectives{*this};
    LastShot lastShot;
    TimeLimit timeLimit;
    MissionRewards rewards{*this};
    /// Whether the player had reached it before.
    bool CachedObjectiveState(int objective) const override;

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
    /// Adds medals to a count without perks and to one with them. Returns by how much the second one grows.
    int ApplyKillMedals(int medals, int& unbuffed, int& buffed) const;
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

    MissionScorecard scorecard{*this};
    KillScore killScore{*this};
    int UpdateMissionScorecard() override { return scorecard.UpdateMissionScorecard(); }

    // ---- What became of it

    void ResetCounts();
    bool quit = false; ///< the player has given it up
    bool missionSuccess = false;
    std::string killerEnemyID; ///< of who has killed the player
    bool isDeclined = false;   ///< the server hasn't taken its result, and gives nothing for it
    float raidBossMult = 1;    ///< of damage to a raid boss
    std::int64_t raidBossDamage = 0;
    int numRaidBossHits = 0;
    float plyHealthStart = -1, plyHealthEnd = -1; ///< -1 if unknown
    float plyDamageReceived = 0, plyDamageRestored = 0;
    int plyHitsReceived = 0, nmeHitShots = 0, nmeMissShots = 0;
    /// What he had before it was decided, if it is.
    float GetPlayerEndHealth() const;
    std::int64_t maxUnlockedRegion = 0; ///< the player's, as it started
    MissionEquipment equipment;         ///< that he has taken along

private:
    /// The same mission as if nobody had played it yet.
    explicit MissionInstance(const MissionInstance* original);

    void UpdateMissionTimers();
    void UpdateTimeLimit();
    void UpdateAlerts();
    void UpdateMissionEnd();
    void CompleteByLastShot();
    /// What was special about a kill.
    void RecordBonuses(AIBrain& brain, HitInfo& hit, bool early);
    void RaiseKillingSpree(const HitInfo& hit);
    void ApplyKillMedalsFailsafe();

    std::shared_ptr<const MetaMissionData> missionData;
    MissionAnalytics analytics{*this};
    MissionObjectives::States cachedObjectiveStates{}; ///< see CachedObjectiveState
    float currentAlertTimer = 0;                       ///< in seconds; 0 once it's over

    std::shared_ptr<RequestHandle> missionStartRH, missionEndRH, missionEndScoresRH;
    bool missionEndResponse = false; ///< the server has answered, and the session is done with it
    bool missionCompleteShown = false;
    LastShotFreeze lastShotFreeze;
    Vector3 lastShotPosition; ///< where its projectile was seen last
};
