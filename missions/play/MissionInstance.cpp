#include "missions/play/MissionInstance.h"

#include "ai/brain/AIBrain.h"
#include "cards/CardServices.h"
#include "cards/MissionWords.h"
#include "cards/ThemeManager.h"
#include "engine/Math.h"
#include "engine/NumberText.h"
#include "engine/Time.h"
#include "flow/sessions/GameSessionController.h"
#include "flow/sessions/PauseManager.h"
#include "levelscript/BeaconManager.h"
#include "missions/MissionServices.h"
#include "missions/data/MetaMissionData.h"
#include "missions/data/MissionManager.h"
#include "missions/data/MissionWeaponSpec.h"
#include "missions/play/MissionEvent.h"
#include "missions/play/MissionResult.h"
#include "ui/hud/GameHUDManager.h"
#include "ui/text/TextManager.h"
#include "world/player/PlayerController.h"
#include "world/player/cameras/CameraManager.h"

namespace
{

constexpr std::int64_t neverReached = 999'999; ///< what the final criteria are until the mission ends

} // namespace

MissionInstance::MissionInstance(std::string region, std::string set, std::string mission, std::shared_ptr<MissionEvent> event)
    : event(std::move(event)), missionData(MissionManager::Instance()->MissionData(region, set, mission))
{
    if (!missionData)
        throw std::invalid_argument(fmt::format("There is no mission {}:{}:{}.", region, set, mission));
    regionHash = std::move(region);
    missionHash = std::move(set);
    stageHash = std::move(mission);
    Compile();
}

MissionInstance::MissionInstance(const MissionInstance* original) : event(original->event), missionData(original->missionData)
{
    regionHash = original->regionHash;
    missionHash = original->missionHash;
    stageHash = original->stageHash;
    Compile();
}

void MissionInstance::Compile()
{
    const auto compile = [this](const std::string& expression, const std::vector<std::string>& captures = {}) {
        return expression.empty() ? std::nullopt : std::optional<DynamicExpressionEval>(std::in_place, expression, criteria, captures);
    };
    const bool isLostByDeath = !IsPVP() && !IsArena();
    for (int i = 0; i < objectivesPerMission; ++i) {
        Evaluators& objective = objectives[static_cast<std::size_t>(i)];
        objective.pass = compile(missionData->GetObjective(i), missionData->GetObjectiveCaptureParameters(i));
        objective.fail = compile(missionData->GetObjectiveFail(i));
    }
    if (isLostByDeath) { // In the places of the two objectives that nothing uses.
        objectives[1].fail = compile(fmt::format("{}>0", MissionCriteria::criteriaState_playerDeaths));
        objectives[2].fail = compile(fmt::format("{}>0", MissionCriteria::criteriaState_playerSniped));
    }
}

std::shared_ptr<SessionMission> MissionInstance::BeginAnew() const
{
    return std::shared_ptr<MissionInstance>(new MissionInstance(this));
}

std::shared_ptr<SessionScenario> MissionInstance::MakeScenario(bool /*startScenario*/, bool /*mergeAssets*/) const
{
    return nullptr;
}

// ---- What it is

std::string MissionInstance::MissionLocation() const
{
    return missionData->missionScene;
}

std::string MissionInstance::MissionType() const
{
    return missionData->resolvedMissionType;
}

bool MissionInstance::IsPVP() const
{
    return missionData->isPVP;
}

bool MissionInstance::IsArena() const
{
    return missionData->resolvedMissionType == MissionWords::arenaMissionType;
}

bool MissionInstance::IsEvent() const
{
    return ThemeManager::GetIsThemedMissionType(missionData->resolvedMissionType);
}

bool MissionInstance::IsRaidBossEvent() const
{
    return IsEvent() && event && !event->raidBossPack.empty();
}

bool MissionInstance::IsKillCountEvent() const
{
    return IsEvent() && !IsRaidBossEvent();
}

bool MissionInstance::IsCampaignMission() const
{
    using Words = MissionWords;
    constexpr std::array types{Words::storyMissionType,  Words::rifleMissionType,     Words::shotgunMissionType,
                               Words::pistolMissionType, Words::automaticMissionType, Words::bossMissionType};
    return std::ranges::find(types, missionData->resolvedMissionType) != types.end();
}

bool MissionInstance::CanPauseMissionType() const
{
    return !IsPVP() && !IsArena() && !IsEvent();
}

bool MissionInstance::CanPlayerRespawn() const
{
    return IsArena();
}

std::vector<std::string> MissionInstance::ResolvedExtraContentPacks() const
{
    return missionData->resolvedExtraContentPacks;
}

std::string MissionInstance::FlowAnalyticsKey() const
{
    return "MISSION_" + TrackingKey();
}

std::string MissionInstance::TrackingKey() const
{
    return fmt::format("{}:{}:{}", regionHash, stageHash, missionHash);
}

std::string MissionInstance::MinimumWeaponType() const
{
    return missionData->resolvedMinSpec->type;
}

std::string MissionInstance::GetStoryFail() const
{
    return missionData->storyFail;
}

float MissionInstance::GetChallengeTimer() const
{
    return missionData->challengeTimer;
}

std::shared_ptr<const MissionWeaponSpec> MissionInstance::MinimumWeaponSpec() const
{
    return missionData->resolvedMinSpec;
}

std::shared_ptr<const MissionWeaponSpec> MissionInstance::RecommendedWeaponSpec() const
{
    return missionData->resolvedRecommendedSpec;
}

// ---- Its objectives

void MissionInstance::AddToCriteria(std::span<const MissionCriteria::Entry> entries)
{
    for (const MissionCriteria::Entry& entry : entries) {
        // Without ids both of the others are "_kills", which then counts once.
        const std::array names{std::string(entry.state), fmt::format("{}_{}", entry.instanceID, entry.state),
                               fmt::format("{}_{}", entry.classID, entry.state)};
        std::array<std::int64_t, names.size()> values{};
        for (std::size_t i = 0; i < names.size(); ++i)
            values[i] = criteria.GetParameterValue(names[i]) + entry.amount;
        for (std::size_t i = 0; i < names.size(); ++i)
            criteria.SetParameterValue(names[i], values[i]);
    }
    processCriteria = true;
}

void MissionInstance::AddFinalCriteria(bool fail)
{
    for (const auto& [name, value] :
         {std::pair(MissionCriteria::criteriaState_time, ToInteger<std::int64_t>(RoundHalfToEven(missionTimer))),
          {MissionCriteria::criteriaState_reloads, numReloads},
          {MissionCriteria::criteriaState_shots, numShots},
          {MissionCriteria::criteriaState_misses, numMisses}})
        criteria.SetParameterValue(name, fail ? neverReached : value);
    processCriteria = true;
}

void MissionInstance::UpdateCriteria()
{
    const auto holds = [](const std::optional<DynamicExpressionEval>& criterion) { return criterion && criterion->Evaluate() == 1; };
    for (std::size_t i = 0; i < objectives.size(); ++i) {
        const bool pass = holds(objectives[i].pass), fail = holds(objectives[i].fail);
        objectivePassState[i] = pass;
        objectiveFailState[i] = fail && objectiveFailStateAvailable;
        objectiveFinalState[i] = pass && !fail;
    }
    if (!objectives[0].pass) // As in matches.
        objectiveFinalState[0] = true;
}

bool MissionInstance::CachedObjectiveState(int objective) const
{
    return cachedObjectiveStates.at(static_cast<std::size_t>(objective));
}

std::string MissionInstance::ResolvedObjectiveText(int objective, bool withTally) const
{
    const std::string& source = missionData->GetObjectiveText(objective);
    const auto& pass = objectives.at(static_cast<std::size_t>(objective)).pass;
    if (source.empty() || !pass)
        return {};
    const std::string_view count = std::string_view(source).substr(0, source.find('|')); // "enemyKills:n"
    const std::size_t colon = count.find(':');
    std::string target = "????????", tally = "???? / ????";
    if (colon != count.npos) {
        target = ToText(pass->PRValue(count.substr(colon + 1)));
        tally = fmt::format("({}/{})", criteria.GetParameterValue(count.substr(0, colon)), target);
    }
    return TextManager::Msg(source.substr(source.rfind('|') + 1),
                            {{"<ObjTarget>", target}, {"<ObjTally>", withTally ? tally : std::string()}});
}

bool MissionInstance::TestCriteriaLookAhead(std::span<const MissionCriteria::Entry> /*entries*/)
{
    return false;
}

int MissionInstance::TestFailedSecondaries(bool /*setup*/)
{
    return -1;
}

TagType MissionInstance::ResolveTagType(const SMk_Spawn* /*spawn*/, const SMk_Player* /*player*/)
{
    return TagType::undefined;
}

void MissionInstance::OnMissionTimeout() {}

// ---- Its time

void MissionInstance::UpdateMission()
{
    UpdateMissionTimers();
    UpdateAlerts();
    // Matches and the arena have results of their own.
    if (!IsPVP() && !IsArena() && showMissionComplete && missionEndResponse && !std::exchange(missionCompleteShown, true))
        World::StartTask(ShowMissionResult(shared_from_this()));
}

void MissionInstance::LateUpdateMission()
{
    if (!missionStarted || quit || !processCriteria)
        return;
    UpdateCriteria();
    GameHUDManager::Instance()->OnObjectiveCriteriaChanged(*this, false);
    MissionManager::Instance()->OnObjectiveCriteriaChanged(*this);
    processCriteria = false;
}

void MissionInstance::UpdateMissionTimers()
{
    if (PauseManager::GamePaused() || PlayerController::finalKillShotActive || !missionStarted)
        return;
    const double before = RoundHalfToEven(missionTimer);
    missionTimer += GameTimeManager::Instance()->DeltaTime(GameTimeManager::slowMoPowerTimeContextID);
    if (RoundHalfToEven(missionTimer) != before)
        processCriteria = true;
}

void MissionInstance::UpdateAlerts()
{
    if (currentAlertTimer > 0 && (!IsPVP() || (*MissionServices::isMatchOn)())) {
        currentAlertTimer = std::max(currentAlertTimer - Time::delta, 0.f);
        if (currentAlertTimer == 0)
            BeaconManager::Instance()->CreateBeacon_AlertTimer();
    }
    GameHUDManager::Instance()->UpdateAlerts(currentAlertTimer);
}

namespace
{

constexpr float isOver = 0.0001f; ///< with the next look at the alert timer

} // namespace

void MissionInstance::SetAlertTimer(float seconds)
{
    currentAlertTimer = seconds;
    if (seconds > 0)
        return;
    currentAlertTimer = isOver;
    UpdateAlerts();
}

void MissionInstance::ShowFullAlert()
{
    if (currentAlertTimer > 0)
        currentAlertTimer = isOver;
}

// ---- What happens in it

void MissionInstance::ResetCounts()
{
    static_cast<MissionCounts&>(*this) = {};
    objectiveFailStateAvailable = true;
}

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
