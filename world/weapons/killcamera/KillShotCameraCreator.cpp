#include "world/weapons/killcamera/KillShotCameraCreator.h"

void KillShotCameraCreator::StartupPreCriteriaEval(Projectile* /*projectile*/, const RCHit& /*hit*/, bool /*completionShot*/,
                                                   bool /*immediate*/)
{
    killCamTriggered = true;
}

void KillShotCameraCreator::OnMissionStart(SessionMission& /*mission*/)
{
    killCamTriggered = false;
}

void KillShotCameraCreator::OnSessionReleaseBegin(GameSession& /*session*/)
{
    killCamTriggered = false;
}

void KillShotCameraCreator::OnRoundStart(int /*round*/)
{
    killCamTriggered = false;
}

#include "world/weapons/killcamera/KillShotCameraCreator.described.h"
