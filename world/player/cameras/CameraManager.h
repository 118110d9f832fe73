// CameraManager.h: the cameras of a level, by their ids, and what draws them away from the player's aim.
#pragma once

#include "core/Singletons.h"

class AIBrain;
class Camera;
class Projectile;
struct AimBlend;

class CameraManager final : public MonoSingletonAuto<CameraManager>
{
    REFLECTED_OBJECT(CameraManager)

public:
    static constexpr std::string_view cameraFrontendGame = "FrontEnd";
    static constexpr std::string_view cameraMainGame = "MainGame";
    static constexpr std::string_view cameraMainGameWeapon = "MainGameWeapon"; ///< draws the player's arms and weapon over it
    static constexpr std::string_view cameraProjectile = "ProjectileGame";     ///< the kill camera
    static constexpr std::string_view cameraGunRoom = "GunRoom";
    static constexpr std::string_view cameraMissionIntro = "MissionIntro";

    TRANSIENT float aimWeight = 1;   ///< of the player's own aim against the level's script, from 0 to 1
    TRANSIENT float pitchCentre = 0; ///< added to the player's pitch, in degrees

    /// Null if there is none of that id.
    Camera* GetCamera(std::string_view id);
    bool CameraShowing(std::string_view id);
    /// Hides all others unless it's additive. Nothing has the empty id.
    void ShowCamera(std::string_view id, bool additive);
    /// With a weight of 0 the camera goes there, with 1 it stays with the player. The field of view is in degrees; 0 leaves it.
    void SetCameraParameters(std::string_view id, Vector3 position, Quaternion rotation, float aimWeight, float fov);
    void SetCameraParameters(std::string_view id, const Camera& source, float aimWeight);
    void ResetCameraParameters(std::string_view id);

    /// Draws the player's aim to the target. Null lets go.
    void SetCameraFocus(SceneObject* target, const AimBlend& blend);
    void SetCameraFocusTarget(SceneObject* target);

    void CurveShake(std::string_view id, float amount);
    void ShakePulse(std::string_view id, float amount, float seconds);
    /// "EXPLOSION_LARGE", "EXPLOSION_MEDIUM" or "HIT".
    void ShakePreset(std::string_view id, std::string_view preset);

    // ---- The kill camera, which follows the projectile to its victim

    /// The brain is null if the shot kills none.
    void ShowProjectileCamera(Projectile* projectile, AIBrain* hitBrain, Vector3 hitPoint, Vector3 hitDir, bool completionShot);
    void OnProjectileDestroyed();
    void OnProjectileShellDestroyed();
    /// Also if it doesn't show.
    bool IsProjectileCameraFinished();
    void SkipClicked();
    /// Offers to skip it.
    void FullScreenClicked();
};
