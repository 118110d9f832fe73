// PlayerController.h: the player's figure: where he aims, what he sees, and what is asked of him.
#pragma once

#include <optional>

#include "flow/sessions/MissionOrder.h"
#include "world/characters/CharController.h"
#include "world/player/controls/PlayerSettings.h"

class AIBrain;
class Camera;
class Projectile;

/// His brain acts on the requests, which the HUD makes anew in each frame.
class PlayerController : public CharController
{
    REFLECTED_OBJECT(PlayerController)

public:
    static constexpr int frameOrder = MissionOrder::player;

    /// What may keep the player from using a control. They can come together.
    enum ControlChecks : std::int32_t { None = 0, Mission = 1, Tutorial = 2, Aim = 4, Cutscene = 8, All = 255 };

    static inline Global<PlayerSettings> playerSettings;
    /// While the kill camera runs.
    static inline Global<bool> finalKillShotActive = false;

    TRANSIENT float sightsZoomBlend = 0; ///< 0 at the hip, 1 at the sights
    TRANSIENT float ikBlend = 1;         ///< how far his hands are drawn to the weapon, from 0 to 1
    TRANSIENT float ikAimBlend = 0;      ///< the same of the weapon to his aim
    TRANSIENT float timeScalar = 1;      ///< how much quicker he is than the slowed game
    TRANSIENT int requestedWeapon = 0;   ///< the index of the weapon that he is to take
    TRANSIENT bool requestedWeaponForced = false;
    TRANSIENT bool killShotTaken = false; ///< in this life

    /// Null without one.
    static PlayerController* GetActivePlayer();
    /// Null outside of levels.
    static Camera* GetMainCamera();
    /// The direction is of length 1.
    static void GetLookAtRotation(Vector3 from, Vector3 to, Quaternion& rotation, Vector3& direction);

    void PoolInit() override;
    void PoolDestroy() override;
    void PostSpawn() override;

    // ---- Weapons and controls

    void WeaponSwitch(int index, bool canShow, bool forced, int newWeaponAnim) override;
    /// Whether he may take it now.
    bool RequestWeaponUI(std::string_view baseID, bool forced);
    void SwitchToRequestedWeapon();
    /// Animations go by the hash of their state's name.
    bool CanFullbodyAnimUseWeapon(int upperbodyAnim);
    /// Forgets the requests of the last frame.
    void OnUpdateUI();
    /// For the checks see ControlChecks.
    bool IsControlEnabled(int upperbodyAnim, int checks);
    bool IsMoving();
    bool IsInBreachMode();
    /// No shot hurts him.
    bool IsImmune();

    // ---- Aim, in degrees. Yaw counts from where his figure looks, positive pitch looks down

    /// Through the middle of the screen. Nothing without a camera.
    std::optional<Ray> GetAimRay();
    /// Yaw and pitch.
    std::pair<float, float> GetAimAngles();
    /// Turns with the yaw. Null without a figure.
    Transform* GetYawRotationObject();
    void SetInitialAimPitch(float pitch);
    /// The rate is the share of the way to the new limits in a 60th of a second; below 0 they hold at once.
    void SetAimAngleLimits(float minimum, float maximum, float rate);
    void ClearAimAngleLimits(float rate);
    void SetPitchAngleLimits(float minimum, float maximum, float rate);
    void ClearPitchAngleLimits(float rate);
    void CentreYawAngle();
    void SetWeaponSightsAvailable(bool available, bool immediate);
    float GetWeaponZoomFOV();

    /// The kill camera begins or ends. The target is null if the shot kills none.
    void OnProjectileCameraActive(bool active, Projectile* projectile, AIBrain* target);
    void OnBreachBegin();
};
