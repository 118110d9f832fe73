/*
 * Answers a timeline's event by shaking the main camera, with the named preset or else with a
 * pulse of its own.
 */
#include "world/player/cameras/TimelineEventHandlerCameraShake.h"

#include "world/player/cameras/CameraManager.h"

void TimelineEventHandlerCameraShake::FireEvent(const TimelineEventCallbackData& /*data*/)
{
    CameraManager& cameras = *CameraManager::Instance();
    if (preset.empty())
        cameras.ShakePulse(CameraManager::cameraMainGame, duration, magnitude);
    else
        cameras.ShakePreset(CameraManager::cameraMainGame, preset);
}

#include "world/player/cameras/TimelineEventHandlerCameraShake.described.h"
