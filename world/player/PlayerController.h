// PlayerController.h: the player's figure: where he aims, what he sees, and what is asked of him.
//
// Besides PlayerController.cpp, its functions stand in PlayerAim, PlayerAimOverride, PlayerBody, PlayerWeapons and PlayerZoom beside it.
#pragma once

#include <numbers>
#include <optional>

#include "flow/sessions/MissionOrder.h"
#include "world/characters/CharController.h"
#include "world/player/AimLimits.h"
#include "world/player/ControlTrigger.h"
#include "world/player/cameras/AimOverride.h"
#include "world/player/controls/PlayerSettings.h"
#include "world/player/controls/ScreenInfo.h"
#include "world/weapons/RCHit.h"

class AIBrain;
class Camera;
class HUD_ZoomSlider;
class IKController;
class Projectile;
struct WeaponStats;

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
    /// Whether that one follows a shot of the player. It stays when the camera ends.
    static inline Global<bool> finalKillShotByPlayer = false;

    TRANSIENT float sightsZoomBlend = 0; ///< 0 at the hip, 1 at the sights
    TRANSIENT float ikBlend = 1;         ///< how far his hands are drawn to the weapon, from 0 to 1
    TRANSIENT float ikAimBlend = 0;      ///< the same of the weapon to his aim
    TRANSIENT float timeScalar = 1;      ///< how much quicker he is than the slowed game
    TRANSIENT int requestedWeapon = 0;   ///< the index of the weapon that he is to take
    TRANSIENT bool requestedWeaponForced = false;
    TRANSIENT bool killShotTaken = false; ///< until the level goes on, or he lives anew
    TRANSIENT Vector3 firePosOffset;      ///< from the weapon's tip to where the last shot began

    /// Null without one.
    static PlayerController* GetActivePlayer();
    /// With those who play beside him. He is the first.
    static std::vector<PlayerController*> GetActivePlayers();
    /// Null outside of levels.
    static Camera* GetMainCamera();
    /// The direction is of length 1.
    static void GetLookAtRotation(Vector3 from, Vector3 to, Quaternion& rotation, Vector3& direction);

    void WhenCreated() override { PoolInit(); }
    void WhenDestroyed() override { Leave(); }
    void PoolInit() override;
    void PoolDestroy() override;
    void PostSpawn() override;
    void EachFrame() override;
    void EachFrameLate() override;

    // ---- What the player asks for in this frame. The answer is that of the action which does it

    ControlTrigger SetWeaponFireRequested(bool pressed, bool held);
    ControlTrigger SetWeaponReloadRequested(bool pressed, bool held);
    /// Shows heat in his scope, or no longer.
    void SetThermalRequested(bool pressed, bool held);
    struct Requests {
        bool firePressed = false;
        bool fireHeld = false;
        bool reload = false;
        bool any = false;
    };
    const Requests& GetRequests() const { return requests; }
    /// Also another weapon.
    bool RequestedAnyUIAction() const;
    /// Forgets the requests of the last frame.
    void OnUpdateUI() { requests = {}; }

    // ---- Weapons and controls

    void WeaponSwitch(int index, bool canShow, bool forced, int newWeaponAnim) override;
    void ActivateCurrentWeapon(bool canChangeAnim, int newWeaponAnim, bool forceZoomReset) override;
    void DeactivateCurrentWeapon() override;
    void SetWeaponSwitchEnabled(bool enabled) override;
    /// Whether he may take it now. Without an id it is the next one.
    bool RequestWeaponUI(std::string_view baseID, bool forced);
    void RequestWeaponCycleUI(bool forced, int direction, bool gunsOnly);
    /// He takes it even if he couldn't ask for it. Nothing if he doesn't have it.
    void ForceSetWeapon(std::string_view baseID, bool immediate);
    void SwitchToRequestedWeapon();
    /// He keeps the one that he has.
    void CancelWeaponRequest() { requestedWeapon = GetSelectedWeapon(); }
    /// What analytics tell of the one that he has begun with. Empty without one.
    const Map<std::string, std::string>& GetAnalyticsWeaponData() const { return analyticsWeaponData; }
    /// He has all his shots again, and doesn't look through the sights.
    void RefillWeapons();
    void UpdateHUDClipInfo();

    /// Animations go by the hash of their state's name.
    bool CanFullbodyAnimUseWeapon(int upperbodyAnim);
    /// For the checks see ControlChecks.
    bool IsControlEnabled(int upperbodyAnim, int checks);
    /// Neither does he walk, or he can fire while he does.
    bool IsMoveFireAvailable();
    bool IsMoving();
    bool IsInBreachMode();
    /// No shot hurts him.
    bool IsImmune();

    /// For what changes bit by bit in his time: the rate is the share of the way in a 60th of a second. It arrives in the end.
    float BlendByRate(float from, float to, float rate) const;

    // ---- Aim, in degrees. Positive pitch looks down

    /// Turns it by a movement of finger or mouse, in pixels. Once in each frame, as the recoil also moves it.
    void UpdateAiming(Vector2 movement);
    bool CanUpdateAiming();
    /// Nothing that the player does turns it.
    bool IsAimingLocked();
    /// Through the middle of the screen. Nothing without a camera.
    std::optional<Ray> GetAimRay();
    /// What is in front of that now. The hit has no collider if there is nothing.
    bool DoAimRayCast(Vector3& from, Vector3& direction, RCHit& hit);
    /// Where the next shot goes, which his weapon scatters around what he aims at.
    Vector3 GetShotTargetPosition(const RCHit& aimedAt);
    /// Yaw, as the world counts it, and pitch.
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
    void CentrePitchAngle();
    /// After each shot.
    void ApplyWeaponRecoil();

    // ---- His sights, and the zoom of his scope

    void SetWeaponSightsAvailable(bool available, bool immediate);
    /// He can look through them now.
    bool IsADSAvailable();
    bool IsWeaponSightsBlending() const { return sightsZoomBlend > 0 && sightsZoomBlend < 1; }
    /// How many times nearer his scope shows things, if he looks through it. 0 without a weapon.
    float GetWeaponOpticalZoom() const;
    /// Of his camera, in degrees.
    float GetWeaponZoomFOV();
    /// That of his scope, as a share of the usual one. 0 without a weapon.
    float GetWeaponZoomFOVNormalised() const;
    /// Once in each frame. The scale is above 1 if two fingers spread, and nothing if there aren't two.
    void UpdatePinchZoom(std::optional<float> scale);

    // ---- The pose in which he fires his last shot, seen from outside, keeps his aim

    float GetFinalPitchAngle();
    /// How far his aim has drifted.
    Quaternion GetAccuracyRotation() const;
    void SetOverrideSpineRot(bool active, float pitch, Quaternion accuracy);
    /// How his aim turns a spine that is turned so in the world, as the spine sees it.
    Quaternion CalcExtraSpineRot(const Transform& turned, Quaternion spine);

    // ---- What shows of him

    void SetUpperbodyEnabled(bool enabled, bool immediate);
    /// His arms alone, as he sees himself, or all but these.
    void ShowFPArms(bool show);
    /// Nothing of him if not.
    void SetGlobalRenderState(bool shows);
    /// He doesn't see through his own eyes.
    bool IsThirdPersonVisible();
    bool CanShowUpperbodyMoveAnim() const { return body.actionTimer == 0; }

    /// The mission is decided, so nothing hurts him any more. It remembers the health that he had.
    void RestoreHealth();
    /// The kill camera begins or ends. The target is null if the shot kills none.
    void OnProjectileCameraActive(bool active, Projectile* projectile, AIBrain* target);
    void OnBreachBegin();

private:
    struct Recoil {
        float angle = 0; ///< how far the weapon kicks up, in degrees
        float source = 0;
        float target = 0;
        float timer = 0; ///< from 0 to 1 as the weapon kicks, and back
        float blend = 0;
        bool rises = false;
        Vector2 aimShift;     ///< yaw and pitch that the last shot leaves for good, in degrees
        float shiftShare = 0; ///< of that, in this frame
    };

    /// All of this begins anew with each life.
    struct AimState {
        float pitch = 0; ///< in degrees, without the recoil
        AimLimits yawLimits;
        bool hasYawLimits = false;
        AimLimits pitchLimits;
        Recoil recoil;
        float driftTime = 0; ///< in radians, like the next
        float driftDelta = std::numbers::pi_v<float> / 2;
        Quaternion foundPitchRotation; ///< of the pitch bone, before it was turned to the aim
        Quaternion writtenPitchRotation{0, 0, 0, 0};
    };
    struct SpinePose {
        float pitch;
        Quaternion accuracy;
    };
    struct Body {
        bool upperbodyEnabled = true;
        float upperbodyBlend = 1;
        float leftArmBlend = 0;
        float armsDownBlend = 0;
        float actionTimer = 0; ///< in seconds, until his arms may swing again as he walks
        bool cutscenePlaying = false;
        bool showsLegs = false;
        bool usesMainCamera = false; ///< which then draws his body, in place of the weapon's camera
    };

    struct Zoom {
        bool sightsAvailable = true;
        bool wanted = false; ///< to look through the sights
        float target = 0;    ///< from 0 for the least to 1 for the greatest that his scope has, like the next
        float current = 0;
        bool raisesWeapon = false;
        bool isPinching = false;
        float pinch = 0;        ///< how far his fingers are on their scale
        float thermalStart = 0; ///< by the mission's timer
    };
    struct OwnLook {
        bool shows = true; ///< his arms and his weapon
        bool isAllowed = true;
        bool isRefreshed = true; ///< one of these has changed
    };
    struct CutsceneView {
        Ref<SceneObject> marker; ///< in front of its camera. Null without one
        bool isOver = false;
        float timeLeft = 0; ///< in seconds
    };

    bool IsRegistered() const;
    void Leave();
    int GetSelectedWeapon() const;
    template<class Action>
    ControlTrigger Ask(bool pressed, bool held);
    void ShowSkinParts(const std::vector<std::string>& parts, bool showParts, bool showOthers);

    float BlendLinear(float from, float to, float seconds) const; ///< also in his time

    float GetAimWeight();
    bool AllowsAimMovement();
    float EaseWithinLimits(float from, float to);
    void UpdateTimeScalar();
    void UpdateWeaponRecoil();
    void UpdateAimDrift();
    void UpdateLook();
    void TurnPitchBone(const Transform& turned, Transform& bone);

    void UpdateAimOverride(const Transform& turned);
    void FollowAimOverride(Transform& turned, const Transform& pitchBone, const Transform& eye);
    void MarkCutsceneView(const Transform& camera);
    void UpdateCutsceneView();

    /// Null without a weapon.
    const WeaponStats* FindWeaponStats() const;
    void FollowSlider(const HUD_ZoomSlider& slider);
    void SetZoom(HUD_ZoomSlider& slider, float value);
    void ResetZoom();
    void ReadZoomControls(HUD_ZoomSlider& slider, const WeaponStats& stats);
    void UpdateSightsZoom();
    /// Whether the level wants him to look through the sights.
    bool FollowOverrideZoom(HUD_ZoomSlider* slider, const WeaponStats& stats);
    void UpdateOwnVisibility(const WeaponController& weapon, const HUD_ZoomSlider* slider);
    void UpdateCrosshairs(WeaponController& weapon, HUD_ZoomSlider& slider, bool canAim);

    void UpdateWeaponIKBlend();
    void UpdateBodyLayers();
    void UpdateCutscene(Animator& animator);
    void UpdateWalkSync(Animator& animator) const;
    void WriteLayerWeights(Animator& animator) const;
    void UpdateCamera();
    void SetWeaponAnimator(bool canChangeAnim, int newWeaponAnim);
    /// The controller is that of his animator.
    void TakeInHands(const WeaponController& weapon, std::string_view controller);

    Requests requests;
    bool weaponSwitchEnabled = true;
    TRANSIENT Map<std::string, std::string> analyticsWeaponData;
    ScreenInfo screenInfo;
    Ref<Transform> yawRotationObject;
    Ref<IKController> hands; ///< null until he has a weapon
    AimState aim;
    std::optional<SpinePose> spinePose; ///< in place of his aim
    AimOverride aimOverride;
    CutsceneView cutsceneView;
    Zoom zoom;
    OwnLook look;
    Body body;
};
