/*
 * Eases the player's aim and zoom towards a target and back again. A Startup call sets the start
 * values, then Update runs once in each frame: with a target both eases advance, without one they
 * go back as far as the AimBlend asks, until Shutdown. Meanwhile Follow draws the aim point after
 * the target, and the getters give the player the blends to apply.
 */
#include "world/player/cameras/AimOverride.h"

#include "engine/SceneObject.h"
#include "engine/Time.h"
#include "timeline/EaseValue.h"
#include "timeline/GameTimeManager.h"
#include "world/player/cameras/CameraManager.h"

void AimOverride::Ease::Advance(float maximumSeconds)
{
    // The timer is a share of the whole: for half a second at 60 frames a second it gains 1/30 in
    // each. A duration of 0 or less finishes at once.
    timer = maximumSeconds > 0 ? std::min(timer + Time::delta / maximumSeconds, 1.f) : 1;
    blend = EasingFunctions::CubicEaseInOut(timer, 0, 1, 1);
}

void AimOverride::Ease::GoBack(float maximumSeconds)
{
    timer = maximumSeconds > 0 ? std::max(timer - Time::delta / maximumSeconds, 0.f) : 0;
    blend = EasingFunctions::CubicEaseInOut(timer, 0, 1, 1);
}

void AimOverride::StartupNew(Quaternion rotationY, float rotationX, float opticalZoom, SceneObject* target, const AimBlend& blend)
{
    StartupExisting(rotationY, rotationX, opticalZoom, target, blend);
    // The way back leads to where the first target found him. StartupExisting leaves these values
    // and currAimPos alone, so a change of targets keeps the first return point, and the aim
    // glides over.
    endRotY = startRotY;
    endRotX = startRotX;
    endOpticalZoom = startOpticalZoom;
    currAimPos = targetPos;
}

void AimOverride::StartupExisting(Quaternion rotationY, float rotationX, float opticalZoom, SceneObject* target, const AimBlend& blend)
{
    aim = zoom = {};
    startRotY = rotationY;
    startRotX = rotationX;
    startOpticalZoom = opticalZoom;
    active = true;
    blendInfo = blend;
    targetObj = target;
    targetPos = target ? target->GetTransform().GetPosition() + blend.targetOffset : Vector3::zero;
}

void AimOverride::Shutdown()
{
    targetObj = nullptr;
    active = false;
}

void AimOverride::Update(SceneObject* target)
{
    activeThisFrame = false;
    targetObj = target;
    hasTarget = target;
    if (hasTarget)
        UpdateWithTarget();
    else if (active)
        UpdateWithoutTarget();
}

void AimOverride::UpdateWithTarget()
{
    // Ends the override though a target is still given. activeThisFrame stays false, as Update has
    // cleared it.
    if (IsHoldOver()) {
        targetObj = nullptr;
        Follow();
        CameraManager::Instance()->SetCameraFocusTarget(nullptr);
        active = false;
        return;
    }
    aim.Advance(blendInfo.aimBlendInTime);
    zoom.Advance(blendInfo.opticalZoomBlendInTime);
    Follow();
    active = activeThisFrame = true;
}

void AimOverride::UpdateWithoutTarget()
{
    constexpr float caughtUp = 0.1f; // in metres
    // Until the aim point has come this near to the target's last place, neither ease goes back.
    if (blendInfo.catchBeforeFinish && Distance(currAimPos, targetPos) > caughtUp) {
        Follow();
        activeThisFrame = true;
        return;
    }
    if (!blendInfo.aimReturn && !blendInfo.opticalZoomReturn) {
        if (blendInfo.forceAimTimer <= 0)
            return Shutdown();
        // With nothing to return, the hold is waited out first. Then the aim is made to return
        // after all, from the next frame on.
        blendInfo.aimReturn = IsHoldOver();
        activeThisFrame = true;
        return Follow();
    }

    if (blendInfo.opticalZoomReturn && blendInfo.opticalZoomReturnToZero)
        endOpticalZoom = 0;
    if (blendInfo.aimReturn)
        aim.GoBack(blendInfo.aimBlendOutTime);
    if (blendInfo.opticalZoomReturn)
        zoom.GoBack(blendInfo.opticalZoomBlendOutTime);
    activeThisFrame = true;
    // Only what returns has to arrive. GoBack clamps to exactly 0, so the comparison holds.
    if ((!blendInfo.aimReturn || aim.timer == 0) && (!blendInfo.opticalZoomReturn || zoom.timer == 0))
        Shutdown();
}

bool AimOverride::IsHoldOver()
{
    // Says true just once, in the call that uses up the time; after that there is none left, and
    // it's false again.
    if (blendInfo.forceAimTimer <= 0)
        return false;
    blendInfo.forceAimTimer -= GameTimeManager::Instance()->DeltaTime(GameTimeManager::globalTimeContextID);
    return blendInfo.forceAimTimer <= 0;
}

void AimOverride::Follow()
{
    if (Time::delta == 0)
        return;
    if (targetObj)
        targetPos = targetObj->GetTransform().GetPosition() + blendInfo.targetOffset;
    // targetLag is the share of the distance left after each 60th of a second. With 0.9, a frame
    // of 1/60 covers 0.1 of it and one of 1/30 covers 0.19, so the frame rate doesn't change the
    // pace.
    currAimPos = Lerp(currAimPos, targetPos, 1 - std::pow(blendInfo.targetLag, Time::delta * 60));
}

bool AimOverride::IsOpticalZoomBlending() const
{
    return hasTarget ? blendInfo.opticalZoomBlendInTime > 0 : blendInfo.opticalZoomReturn && blendInfo.opticalZoomBlendOutTime > 0;
}

float AimOverride::GetOpticalZoom() const
{
    // The blend runs backwards on the return: at 0.25, with 0.8 wanted and 0 at the end, the zoom
    // is 0.2.
    if (IsOpticalZoomBlending())
        return Lerp(hasTarget ? startOpticalZoom : endOpticalZoom, blendInfo.opticalZoom, zoom.blend);
    return hasTarget || !blendInfo.opticalZoomReturn ? blendInfo.opticalZoom : endOpticalZoom;
}
