// CameraManager.h: the cameras of a level, by their ids, and what draws them away from the player's aim.
#pragma once

#include "core/IGameFlow.h"
#include "core/Singletons.h"
#include "engine/Map.h"
#include "flow/sessions/IGameSession.h"
#include "vfx/look/PostProcess.h"
#include "world/player/AimBlend.h"

class AIBrain;
class Camera;
class CameraShake;
class Projectile;
class ProjectileCameraTimeline;

class CameraManager final : public MonoSingletonAuto<CameraManager>, public IGameFlow, public IGameSession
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

    /// Hides it, and takes the place of another with that id. Null takes the id back. See CameraCollection.
    void RegisterCamera(std::string_view id, Camera* camera);
    /// Null if there is none of that id.
    Camera* GetCamera(std::string_view id);
    /// What is moved to move the camera: itself, or what its CameraTransform names.
    Transform* GetCameraTransform(std::string_view id);
    bool CameraShowing(std::string_view id);
    /// Hides all others unless it's additive. Nothing has the empty id.
    void ShowCamera(std::string_view id, bool additive);

    // ---- Where it is. These throw std::out_of_range if there is no such camera, except the last

    void SetCameraPosition(std::string_view id, Vector3 position);
    /// With a weight of 0 the camera goes there, with 1 it stays with the player. The field of view is in degrees; 0 leaves it.
    void SetCameraParameters(std::string_view id, Vector3 position, Quaternion rotation, float aimWeight, float fov);
    void SetCameraParameters(std::string_view id, const Camera& source, float aimWeight);
    /// Back to the player.
    void ResetCameraParameters(std::string_view id);

    // ---- What draws the player's aim to it. Null lets go

    void SetCameraFocus(SceneObject* target, const AimBlend& blend);
    /// An override that has begun goes on as it was.
    void SetCameraFocusTarget(SceneObject* target);
    void SetCameraFocusTargetBlendInfo(const AimBlend& blend);
    SceneObject* GetCameraFocusTarget() const { return cameraFocusObject; }
    const AimBlend& GetCameraFocusTargetBlendInfo() const { return cameraFocusBlendInfo; }
    /// Whether an override that has begun takes these settings, too.
    bool GetCameraFocusTargetUseBlendInfo() const { return cameraFocusUseBlendInfo; }

    // ---- See CameraShake. A camera without one stays calm

    void CurveShake(std::string_view id, float amount);
    void ShakePulse(std::string_view id, float amount, float seconds);
    /// "EXPLOSION_LARGE", "EXPLOSION_MEDIUM" or "HIT".
    void ShakePreset(std::string_view id, std::string_view preset);
    void DisableShake(std::string_view id);

    // ---- What becomes of its picture

    void PrePostProcessCamera(std::string_view id, PostProcess::PostProcessType type, bool enabled, bool renderToTexture);
    void PostProcessCamera(std::string_view id, PostProcess::PostProcessType type, bool enabled);

    // ---- The kill camera, which follows the projectile to its victim

    /// False if there is none, or if it doesn't know the way for this mission. The projectile is null if nobody sees it, and the brain if
    /// the shot kills none.
    bool ShowProjectileCamera(Projectile* projectile, AIBrain* hitBrain, Vector3 hitPoint, Vector3 hitDir, bool completionShot);
    /// The player sees through his own eyes again.
    void OnProjectileCameraReleased();
    /// 1 for its own speed.
    void SetProjectileCameraGlobalTimeScale(float scale);
    void OnProjectileDestroyed();
    void OnProjectileShellDestroyed();
    /// Also if it doesn't show.
    bool IsProjectileCameraFinished();
    // These do nothing if it doesn't show.
    void ForceReleaseProjectileCamera(bool releaseProjectile);
    void ForceSkipProjectileCamera();
    /// All that the shot was to do is done.
    void SkipClicked();
    /// Offers to skip it.
    void FullScreenClicked();

    void OnCreate() override;
    void WhenDestroyed() override;
    Task<> OnBootStart(int bootCount) override;
    void OnMissionStart(SessionMission& mission) override;
    void OnMissionEnd(SessionMission& mission) override;
    void OnRoundStart(int round) override;
    void OnSessionReleaseBegin(GameSession& session) override;

private:
    struct CameraInfo {
        Ref<Camera> camera;
        Ref<Transform> cameraTransform;
        Ref<CameraShake> cameraShake;
    };

    /// Null if there is none, or if it was destroyed.
    CameraInfo* Find(std::string_view id);
    CameraInfo& Require(std::string_view id);
    CameraShake* FindShake(std::string_view id);
    /// Null unless it shows.
    ProjectileCameraTimeline* FindShownKillCamera();
    void DisableShakes();

    Map<std::string, CameraInfo> activeCameraMap;
    Ref<SceneObject> cameraFocusObject;
    AimBlend cameraFocusBlendInfo;
    bool cameraFocusUseBlendInfo = false;
};
