#include "world/weapons/killcamera/KillShotCameraCreator.h"

#include "ai/brain/AIBrain.h"
#include "engine/Time.h"
#include "missions/MatchServices.h"
#include "missions/data/MissionManager.h"
#include "missions/play/MissionCriteriaUpdate.h"
#include "missions/play/MissionInstance.h"
#include "missions/play/MissionMusic.h"
#include "missions/scenario/ScenarioManager.h"
#include "timeline/GameTimeManager.h"
#include "ui/hud/GameHUDManager.h"
#include "world/player/PlayerController.h"
#include "world/player/cameras/CameraManager.h"
#include "world/weapons/HitInfo.h"
#include "world/weapons/Projectile.h"
#include "world/weapons/ProjectileCore.h"
#include "world/weapons/RCHit.h"
#include "world/weapons/Shell.h"
#include "world/weapons/killcamera/ProjectileCameraTimeline.h"

namespace
{

bool IsOver(const MissionInstance& mission)
{
    return mission.missionEnding || mission.MissionEndRequested();
}

} // namespace

// ---- How it begins

void KillShotCameraCreator::Startup()
{
    projectileInitialFrameNo = -1;
    killCamTriggered = completionShot = requested = true;
    projectile = nullptr;
    hitBrain = nullptr;
    hitPos = hitDir = {};
    GameHUDManager::Instance()->ShowRewardBuffs();
}

void KillShotCameraCreator::StartupPreCriteriaEval(Projectile* newProjectile, const RCHit& hit, Vector3 direction, bool isCompletionShot,
                                                   bool immediate)
{
    Startup();
    projectile = newProjectile;
    completionShot = isCompletionShot;
    if (const auto core = newProjectile ? newProjectile->GetProjectileCore() : nullptr)
        projectileInitialFrameNo = core->initialFrameNo;
    hitBrain = hit.aiBrain;
    hitPos = hit.point;
    hitDir = direction;
    if (!hit.aiBrain)
        MatchServices::matchLogged->Broadcast("matchLogged", "StartupPreCriteriaEval: target==null");

    GameTimeManager& times = *GameTimeManager::Instance();
    times.SetTimeScale(GameTimeManager::globalTimeContextID, 0);
    times.SetTimeScale(GameTimeManager::projectileTimeContextID, 0); // Who has fired before the shots move sees nothing of this frame.
    times.SetTimeScale(GameTimeManager::projectileVFXTimeContextID, 0.1f);
    ProjectileCameraTimeline::StartupAudio();
    if (immediate)
        StartKillShotCamera();
}

void KillShotCameraCreator::StartupPostCriteriaEval()
{
    Startup();
    const MissionInstance* mission = MissionManager::Current();
    const auto expected = mission ? mission->lastShot.GetCriteriaFailsafe() : nullptr;
    if (!expected || expected->brainsKilled.empty())
        return;
    const MissionCriteriaUpdate::Kill& kill = expected->brainsKilled.front();
    hitBrain = kill.brain;
    hitPos = kill.hit->hitPoint;
    hitDir = kill.hit->hitFromDir;
}

void KillShotCameraCreator::StartKillShotCamera()
{
    requested = false;
    isShown = CameraManager::Instance()->ShowProjectileCamera(projectile, hitBrain, hitPos, hitDir, completionShot);
    projectile = nullptr;
    hitBrain = nullptr;
    if (isShown)
        return;
    ProjectileCameraTimeline::ResumeWorld();
    ShellManager::Instance()->KillshotForceComplete();
    CompleteShot(completionShot);
    killCamTriggered = false;
}

void KillShotCameraCreator::CompleteShot(bool isCompletionShot)
{
    MissionInstance* mission = MissionManager::Current();
    if (!mission)
        return;
    mission->lastShot.ApplyCriteriaFailsafe();
    ScenarioManager* scenario = ScenarioManager::Instance();
    if (scenario && isCompletionShot && !mission->IsPVP() && !IsOver(*mission))
        scenario->ObjectiveComplete();
}

// ---- How it ends

void KillShotCameraCreator::EachFrame()
{
    if (requested) {
        StartKillShotCamera();
        return;
    }
    MissionInstance* mission = MissionManager::Current();
    CameraManager& cameras = *CameraManager::Instance();
    if (!isShown || (mission && (mission->IsPVP() || IsOver(*mission))) || !cameras.IsProjectileCameraFinished())
        return;
    cameras.ForceReleaseProjectileCamera(true);
    isShown = killCamTriggered = false;
    if (PlayerController* player = PlayerController::GetActivePlayer())
        player->killShotTaken = false; // He can be hurt again.
    if (!mission)
        return;
    mission->plyHealthEnd = -1;
    mission->objectives.SetObjectiveFailStateAvailable(true);
    RestartMissionMusic(*mission);
}

void KillShotCameraCreator::Reset()
{
    if (std::exchange(requested, false))
        ProjectileCameraTimeline::ResumeWorld();
    killCamTriggered = isShown = false;
    projectileInitialFrameNo = -1;
}

void KillShotCameraCreator::OnMissionStart(SessionMission& /*mission*/)
{
    Reset();
}

void KillShotCameraCreator::OnSessionReleaseBegin(GameSession& /*session*/)
{
    Reset();
}

void KillShotCameraCreator::OnRoundStart(int /*round*/)
{
    Reset();
}

int KillShotCameraCreator::GetProjectileInitialFrameNo() const
{
    return projectileInitialFrameNo < 0 ? Time::frameCount : projectileInitialFrameNo;
}

#include "world/weapons/killcamera/KillShotCameraCreator.described.h"
