#include "missions/play/MissionInstance.h"

#include "engine/Math.h"

std::string MissionInstance::MissionLocation() const
{
    return {};
}

std::string MissionInstance::MissionType() const
{
    return {};
}

bool MissionInstance::IsPVP() const
{
    return false;
}

bool MissionInstance::IsArena() const
{
    return false;
}

bool MissionInstance::IsEvent() const
{
    return false;
}

bool MissionInstance::IsKillCountEvent() const
{
    return false;
}

bool MissionInstance::IsRaidBossEvent() const
{
    return false;
}

bool MissionInstance::CanPauseMissionType() const
{
    return false;
}

bool MissionInstance::CanPlayerRespawn() const
{
    return false;
}

std::vector<std::string> MissionInstance::ResolvedExtraContentPacks() const
{
    return {};
}

std::string MissionInstance::FlowAnalyticsKey() const
{
    return {};
}

float MissionInstance::GetChallengeTimer() const
{
    return 0;
}

std::shared_ptr<const MissionWeaponSpec> MissionInstance::MinimumWeaponSpec() const
{
    return nullptr;
}

std::shared_ptr<const MissionWeaponSpec> MissionInstance::RecommendedWeaponSpec() const
{
    return nullptr;
}

std::shared_ptr<SessionMission> MissionInstance::BeginAnew() const
{
    return nullptr;
}

std::shared_ptr<SessionScenario> MissionInstance::MakeScenario(bool /*startScenario*/, bool /*mergeAssets*/) const
{
    return nullptr;
}

std::shared_ptr<RequestHandle> MissionInstance::RequestStartMission()
{
    return nullptr;
}

std::shared_ptr<RequestHandle> MissionInstance::RequestEndMission(bool /*win*/)
{
    return nullptr;
}

bool MissionInstance::MissionEndRequested() const
{
    return false;
}

void MissionInstance::AddToCriteria(std::span<const MissionCriteria::Entry> /*entries*/) {}

bool MissionInstance::TestCriteriaLookAhead(std::span<const MissionCriteria::Entry> /*entries*/)
{
    return false;
}

void MissionInstance::ProcessCriteria() {}

int MissionInstance::TestFailedSecondaries(bool /*setup*/)
{
    return 0;
}

TagType MissionInstance::ResolveTagType(const SMk_Spawn* /*spawn*/, const SMk_Player* /*player*/)
{
    return TagType::undefined;
}

void MissionInstance::OnMissionTimeout() {}

bool MissionInstance::ProcessCriteriaUpdate(MissionCriteriaUpdate& /*update*/, bool /*isKillshot*/, bool /*early*/)
{
    return false;
}

void MissionInstance::OnBrainKilled(AIBrain& /*brain*/, HitInfo& /*hit*/) {}

void MissionInstance::OnShotFired(WeaponOwner /*owner*/, int /*amount*/) {}

void MissionInstance::OnReload(WeaponOwner /*owner*/) {}

void MissionInstance::RecordPowerupUse(std::string_view /*commodity*/) {}

void MissionInstance::RecordPickupHit(std::string_view /*pickup*/) {}

int MissionInstance::GetKillMedalAward(AIBrain& /*brain*/, HitInfo& /*hit*/)
{
    return 0;
}

void MissionInstance::ResetKillingSpree() {}

bool MissionInstance::PlayMissionMusic(std::string_view /*musicID*/)
{
    return false;
}

Vector3 MissionInstance::CalculateKillCamGlobalCameraOffset(Camera& /*camera*/, ProjectileCameraTimeline& /*timeline*/)
{
    return {};
}
