// AimOverride.h: turns the player's aim to something that the level wants him to see, and gives it back.
#pragma once

#include "engine/Ref.h"
#include "world/player/AimBlend.h"

class SceneObject;

/// Belongs to the player, who turns his aim as this says, in each frame after Update.
class AimOverride
{
public:
    /// Begins from the player's yaw, his pitch in degrees, and the zoom of his scope as its slider has it.
    void StartupNew(Quaternion rotationY, float rotationX, float opticalZoom, SceneObject* target, const AimBlend& blend);
    /// Takes another target while it's active: the aim glides on from where it is.
    void StartupExisting(Quaternion rotationY, float rotationX, float opticalZoom, SceneObject* target, const AimBlend& blend);
    void SetBlendInfo(const AimBlend& blend) { blendInfo = blend; }
    /// Once in each frame. Null lets go of the target, and it ends when the aim is back.
    void Update(SceneObject* target);
    void Shutdown();

    bool IsActive() const { return active; }
    /// Whether it moves the aim or the zoom in this frame.
    bool IsActiveThisFrame() const { return activeThisFrame; }
    const AimBlend& GetBlendInfo() const { return blendInfo; }
    SceneObject* GetTargetObj() const { return targetObj; }

    // ---- The aim is so much on the way from the start rotations to that point

    Vector3 GetAimTargetPos() const { return currAimPos; }
    float GetAimBlend() const { return aim.blend; }
    Quaternion GetStartRotY() const { return hasTarget ? startRotY : endRotY; }
    float GetStartRotX() const { return hasTarget ? startRotX : endRotX; }

    float GetZoomBlend() const { return zoom.blend; }
    bool IsOpticalZoomBlending() const;
    float GetOpticalZoom() const;

    bool IsWeaponReloadAvailable() const { return blendInfo.canReload; }
    bool IsWeaponFireAvailable() const { return blendInfo.canFire; }

private:
    struct Ease {
        float timer = 0; ///< from 0 to 1, like the next
        float blend = 0; ///< slow at both ends

        void Advance(float maximumSeconds);
        void GoBack(float maximumSeconds);
    };

    void UpdateWithTarget();
    void UpdateWithoutTarget();
    /// Takes what is left of the time for which the aim is held, and says whether that is over. Never without such a time.
    bool IsHoldOver();
    void Follow();

    bool active = false;
    bool activeThisFrame = false;
    bool hasTarget = false;
    Ease aim;
    Ease zoom;
    Ref<SceneObject> targetObj;
    Vector3 targetPos;
    Vector3 currAimPos; ///< follows the target
    Quaternion startRotY, endRotY;
    float startRotX = 0, endRotX = 0;
    float startOpticalZoom = 0, endOpticalZoom = 0;
    AimBlend blendInfo;
};
