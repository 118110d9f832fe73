/*
 * Plays one mission, whose fixed data is looked up by three ids and shared with later attempts at
 * it. UpdateMission moves the clocks, the time limit and the alert timer on before it looks at the
 * end, so that a timeout is known to the end in the same frame. The result is shown once, and only
 * after OnMissionCompleteFinished has noted the answer; until then UpdateMissionEnd asks again in
 * each frame. While the last projectile is on camera, the mission can be completed before it
 * lands.
 */
#include "missions/play/MissionInstance.h"

#include "ai/brain/AIBrain.h"
#include "cards/CardServices.h"
#include "cards/MissionWords.h"
#include "cards/ThemeManager.h"
#include "engine/NumberText.h"
#include "engine/SceneObject.h"
#include "engine/Time.h"
#include "engine/graphics/Camera.h"
#include "engine/sound/Sound.h"
#include "flow/MissionServices.h"
#include "flow/menus/MenuController.h"
#include "flow/sessions/GameSession.h"
#include "flow/sessions/GameSessionController.h"
#include "flow/sessions/PauseManager.h"
#include "levelscript/BeaconManager.h"
#include "levelscript/cutscenes/CutsceneManager.h"
#include "missions/MatchServices.h"
#include "missions/data/MetaMissionData.h"
#include "missions/data/MissionManager.h"
#include "missions/data/MissionWeaponSpec.h"
#include "missions/play/MissionEvent.h"
#include "missions/scenario/ScenarioInstance.h"
#include "missions/scenario/ScenarioManager.h"
#include "ui/hud/GameHUDManager.h"
#include "world/player/PlayerController.h"
#include "world/player/cameras/CameraManager.h"
#include "world/weapons/Projectile.h"
#include "world/weapons/killcamera/ProjectileCameraTimeline.h"

MissionInstance::MissionInstance(std::string region, std::string set, std::string mission, std::shared_ptr<MissionEvent> event)
    : event(std::move(event)), missionData(MissionManager::Instance()->MissionData(region, set, mission))
{
    if (!missionData)
        throw std::invalid_argument(fmt::format("There is no mission {}:{}:{}.", region, set, mission));
    // The names shift here: the set becomes missionHash, and the mission's place in it stageHash.
    // The ids are moved only now because the lookup and the exception's text still need them.
    regionHash = std::move(region);
    missionHash = std::move(set);
    stageHash = std::move(mission);
    objectives.Compile();
}

// Takes over only what identifies the mission, with event and match shared rather than cloned.
// Counts, timers and requests begin with their defaults, so a new member is left out of a new
// attempt unless it is added here.
MissionInstance::MissionInstance(const MissionInstance* original)
    : event(original->event), arenaMatch(original->arenaMatch), missionData(original->missionData)
{
    regionHash = original->regionHash;
    missionHash = original->missionHash;
    stageHash = original->stageHash;
    objectives.Compile();
}

std::shared_ptr<SessionMission> MissionInstance::BeginAnew() const
{
    // The constructor is private, so std::make_shared couldn't call it.
    return std::shared_ptr<MissionInstance>(new MissionInstance(this));
}

std::shared_ptr<SessionScenario> MissionInstance::MakeScenario(bool startScenario, bool mergeAssets) const
{
    return std::make_shared<ScenarioInstance>(*this, startScenario, mergeAssets);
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
    return fmt::format("MISSION_{}_{}_{}", regionHash, missionHash, stageHash);
}

std::string MissionInstance::TrackingKey() const
{
    // The set comes last here, unlike in FlowAnalyticsKey: region a, set b and mission c give
    // "a:c:b" here and "MISSION_a_b_c" there.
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

bool MissionInstance::CachedObjectiveState(int objective) const
{
    return cachedObjectiveStates.at(static_cast<std::size_t>(objective));
}

// ---- Its time

void MissionInstance::UpdateMission()
{
    UpdateMissionTimers();
    UpdateTimeLimit();
    UpdateAlerts();
    UpdateMissionEnd();
}

void MissionInstance::LateUpdateMission()
{
    analytics.UpdateFlowAnalytics();
    if (missionStarted && !quit)
        objectives.CheckMissionCriteria();
}

void MissionInstance::UpdateMissionTimers()
{
    // Stands before the test for a pause, so it is called in paused frames and before the start as
    // well.
    killScore.UpdateTime();
    if (PauseManager::GamePaused() || PlayerController::finalKillShotActive || !missionStarted)
        return;
    // The objectives hear of the time only when the rounded second changes: from 2.4 to 2.6 it
    // goes from 2 to 3 and they are told, from 2.6 to 2.8 they aren't.
    const double before = RoundHalfToEven(missionTimer);
    missionTimer += GameTimeManager::Instance()->DeltaTime(GameTimeManager::slowMoPowerTimeContextID);
    if (RoundHalfToEven(missionTimer) != before)
        objectives.OnTimeChanged();
}

void MissionInstance::UpdateTimeLimit()
{
    if (!missionStarted || MenuController::GetMode() != MenuModes::inGame)
        return;
    // Films count here, but not towards the limit, as Pass isn't called while one plays. Unlike
    // missionTimer, this isn't held back by finalKillShotActive.
    missionTime += Time::delta;
    if (!CutsceneManager::IsPlaying() && timeLimit.Pass(Time::delta)) // The player can't do anything during a film.
        OnMissionTimeout();
}

void MissionInstance::OnMissionTimeout()
{
    if (missionEnding)
        return;
    // In the arena, running out of time is the regular end and counts as a win; elsewhere the
    // mission is lost.
    if (IsArena())
        GameSessionController::OnMissionComplete(true, MenuModes::noMode, "");
    else
        MissionManager::LoseMission({.text = "TX_ObjFail_OutOfTime", .reason = "other:TX_ObjFail_OutOfTime"});
}

void MissionInstance::UpdateAlerts()
{
    if (currentAlertTimer > 0 && (!IsPVP() || MatchServices::isMatchOn())) {
        // Held at exactly 0, so the beacon is made once: with 0.01 left and a frame of 0.016 the
        // timer becomes 0, and the next frame no longer gets in here. In a match, it waits until
        // the match is on.
        currentAlertTimer = std::max(currentAlertTimer - Time::delta, 0.f);
        if (currentAlertTimer == 0)
            BeaconManager::Instance()->CreateBeacon_AlertTimer();
    }
}

namespace
{

// Must be above 0, since UpdateAlerts passes over a timer that has already run out and would make
// no beacon.
constexpr float isOver = 0.0001f; ///< with the next look at the alert timer

} // namespace

void MissionInstance::SetAlertTimer(float seconds)
{
    currentAlertTimer = seconds;
    if (seconds > 0)
        return;
    // Zero or less means at once, so the beacon comes within this call. If the match isn't on yet,
    // or the frame's time is shorter than this rest, a later update makes it.
    currentAlertTimer = isOver;
    UpdateAlerts();
}

void MissionInstance::ShowFullAlert()
{
    // A timer that has run out is left alone, or a second beacon would follow.
    if (currentAlertTimer > 0)
        currentAlertTimer = isOver;
}

// ---- What happens in it

void MissionInstance::ResetCounts()
{
    // Assigns only the MissionCounts part. Members of MissionInstance itself, such as quit,
    // raidBossDamage or plyHealthEnd, keep their values.
    static_cast<MissionCounts&>(*this) = {};
    timeLimit = TimeLimit(*this);
    objectives.SetObjectiveFailStateAvailable(true);
    lastShot = {};
}

bool MissionInstance::PlayMissionMusic(std::string_view musicID)
{
    // An unknown id leaves all sound as it is. A known one without music still stops the front
    // end's ambience, yet gives false. Music that is already playing runs on and gives true.
    const std::string* music = missionData->resolvedMissionAudioEventMap.TryGet(musicID);
    if (musicID.empty() || musicID == "NONE" || !music)
        return false;
    Sound::Stop("Amb/Frontend");
    if (music->empty())
        return false;
    if (!Sound::IsActive(*music)) {
        Sound::Stop("Group/Music");
        Sound::Play(*music);
    }
    return true;
}

// ---- Its end

void MissionInstance::OnMissionCompleteStarted(bool /*win*/, MenuModes /*nextMode*/)
{
    timeLimit.secondsLeft.reset();
    PlayerController* player = IsArena() ? PlayerController::GetActivePlayer() : nullptr;
    if (player) // Elsewhere the kill camera has done so, or he has lost.
        player->RestoreHealth();
}

void MissionInstance::UpdateMissionEnd()
{
    const auto session = GameSessionController::ActiveSession();
    // A match that stands in for a mission shows its result here like a mission, but skips the
    // wait for the projectile below.
    const bool standsInForMission = session && session->AliasedMissionInstance();
    if ((IsPVP() && !standsInForMission) || IsArena() || !showMissionComplete) // Matches and the arena have results of their own.
        return;
    if (!IsPVP() && CameraManager::Instance()->CameraShowing(CameraManager::cameraProjectile)) {
        CompleteByLastShot();
        if (!MissionEndRequested())
            return; // Perhaps the level goes on, so time must.
        const Camera* camera = CameraManager::Instance()->GetCamera(CameraManager::cameraProjectile);
        const auto* timeline = camera ? camera->GetSceneObject().GetComponent<ProjectileCameraTimeline>() : nullptr;
        // Holds the result back until the freeze lets it through; without a timeline there is
        // nothing to wait for.
        if (timeline && !lastShotFreeze.Update(timeline->TimeToImpact(), timeline->RequiresTargetTransformDelay()))
            return;
    }
    // The order matters: missionCompleteShown is set only once the answer is there. Otherwise the
    // first frame would use it up and the result would never appear.
    if (missionEndResponse && !std::exchange(missionCompleteShown, true))
        MissionServices::showResult(shared_from_this());
}

/// What it will do is certain, so the server can be asked while it still flies.
void MissionInstance::CompleteByLastShot()
{
    if (missionEnding || !lastShot.completes)
        return;
    // The expected kills are processed first, marked as early, so that they are counted before the
    // scenario is asked about its objective. Without a scenario, or if it says no, the mission
    // ends here as won.
    if (const auto expected = lastShot.GetCriteriaFailsafe())
        ProcessCriteriaUpdate(*expected, true, true);
    ScenarioManager* scenario = ScenarioManager::Instance();
    if (!scenario || !scenario->ObjectiveComplete())
        GameSessionController::OnMissionComplete(true, MenuModes::noMode, "");
}

void MissionInstance::OnMissionCompleteFinished()
{
    missionEndResponse = true;
    GameHUDManager::Instance()->HideServerWaitDialog();
}

void MissionInstance::AdvanceMissionEnd()
{
    lastShotFreeze.End();
}

float MissionInstance::GetPlayerEndHealth() const
{
    // The living player is looked up only if no health was recorded. Without a player or a brain
    // the answer is 0, not the -1 for unknown.
    PlayerController* player = plyHealthEnd == -1 ? PlayerController::GetActivePlayer() : nullptr;
    const AIBrain* brain = player ? player->GetAIBrain() : nullptr;
    return plyHealthEnd != -1 ? plyHealthEnd : brain ? brain->GetHealth() : 0;
}

Vector3 MissionInstance::CalculateKillCamGlobalCameraOffset(Camera& camera, ProjectileCameraTimeline& timeline)
{
    if (IsPVP() || IsArena())
        return {};
    // Once no projectile is tracked, its last position is used on, so the distance is still
    // measured to where it was.
    if (const Projectile* projectile = timeline.TrackingProjectile())
        lastShotPosition = projectile->GetTransform().GetPosition();
    // To the left quarter of the picture.
    const float distance = Length(lastShotPosition - camera.GetTransform().GetPosition());
    // The way from the quarter point to the centre, at the shot's distance. If the picture is 8
    // metres wide there, this is 2 metres to the right, and a camera moved by it sees the shot a
    // quarter in from the left.
    return camera.ViewportToWorld({0.5f, 0.5f, distance}) - camera.ViewportToWorld({0.25f, 0.5f, distance});
}
