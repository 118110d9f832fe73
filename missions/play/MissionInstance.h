// MissionInstance.h: a mission that is being played, or that somebody wants to know about.
#pragma once

#include <cstdint>
#include <span>
#include <string_view>

#include "flow/sessions/MissionCriteria.h"
#include "flow/sessions/SessionMission.h"

class AIBrain;
class Camera;
class HitInfo;
class MissionCriteriaUpdate;
class ProjectileCameraTimeline;
class SMk_Player;
class SMk_Spawn;
enum class WeaponOwner : std::int32_t;
struct MetaMissionData;
struct MissionEvent;
struct MissionWeaponSpec;
struct Vector3;

class MissionInstance final : public SessionMission
{
public:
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
    /// In seconds; 0 for no limit.
    float GetChallengeTimer() const;
    /// What the player's weapon must have, and what it should have. Null for nothing.
    std::shared_ptr<const MissionWeaponSpec> MinimumWeaponSpec() const;
    std::shared_ptr<const MissionWeaponSpec> RecommendedWeaponSpec() const;

    std::shared_ptr<SessionMission> BeginAnew() const override;
    std::shared_ptr<SessionScenario> MakeScenario(bool startScenario, bool mergeAssets) const override;

    /// Null outside of live events.
    std::shared_ptr<MissionEvent> event;

    // ---- The server

    std::shared_ptr<RequestHandle> RequestStartMission() override;
    std::shared_ptr<RequestHandle> RequestEndMission(bool win) override;
    bool MissionEndRequested() const;

    // ---- Its objectives

    void AddToCriteria(std::span<const MissionCriteria::Entry> entries);
    /// Whether these would complete it.
    bool TestCriteriaLookAhead(std::span<const MissionCriteria::Entry> entries);
    /// Finds out which objectives are reached or failed.
    void ProcessCriteria();
    /// The index of a secondary objective that has failed since the last question, or -1. With setup, as the mission begins.
    int TestFailedSecondaries(bool setup);
    /// Of a target that one of them has placed; the other is null.
    TagType ResolveTagType(const SMk_Spawn* spawn, const SMk_Player* player);
    void OnMissionTimeout();

    // ---- What happens in it

    /// A shot is over. Whether it has killed anybody. Early is what the shot hasn't done yet, but will.
    bool ProcessCriteriaUpdate(MissionCriteriaUpdate& update, bool isKillshot, bool early);
    void OnBrainKilled(AIBrain& brain, HitInfo& hit);
    void OnShotFired(WeaponOwner owner, int amount);
    void OnReload(WeaponOwner owner);
    void RecordPowerupUse(std::string_view commodity);
    void RecordPickupHit(std::string_view pickup);
    int GetKillMedalAward(AIBrain& brain, HitInfo& hit);
    void ResetKillingSpree();
    /// False if it has none of that id.
    bool PlayMissionMusic(std::string_view musicID);
    /// How the kill camera has to move aside for the result of the mission, in metres.
    Vector3 CalculateKillCamGlobalCameraOffset(Camera& camera, ProjectileCameraTimeline& timeline);

private:
    std::shared_ptr<const MetaMissionData> missionData;
};
