/*
 * Maps ids to cameras, together with the transform that moves each one and its shake, and turns
 * requests by id into changes of those objects. Lookups go through Find, which treats a destroyed
 * camera like an unknown id: most methods then do nothing, while the setters of position and
 * parameters go through Require and throw. Which camera shows is kept nowhere but in the active
 * state of the cameras' objects. The kill camera builds on this: ShowProjectileCamera starts its
 * timeline, most later calls reach that only while its camera shows, and
 * OnProjectileCameraReleased gives the picture back to the player's two cameras.
 */
#include "world/player/cameras/CameraManager.h"

#include "ai/brain/AIBrain.h"
#include "core/FlowAnalytics.h"
#include "core/Helper.h"
#include "engine/graphics/Camera.h"
#include "flow/FlowServices.h"
#include "flow/MissionServices.h"
#include "missions/data/MissionManager.h"
#include "missions/play/MissionInstance.h"
#include "platform/SettingsManager.h"
#include "tuning/MetaConsts.h"
#include "ui/hud/GameHUDManager.h"
#include "ui/render/UIMeshSpawner.h"
#include "vfx/EffectServices.h"
#include "world/player/cameras/CameraCollection.h"
#include "world/player/cameras/CameraShake.h"
#include "world/weapons/Shell.h"
#include "world/weapons/killcamera/KillShotCameraCreator.h"
#include "world/weapons/killcamera/ProjectileCameraTimeline.h"

namespace
{

const ServiceRegistration<CameraManager> cameras;

} // namespace

void CameraManager::OnCreate()
{
    // These two are assigned, so each holds one binding and a later assignment replaces it.
    // showCamera takes listeners side by side, hence the Add.
    EffectServices::camera = Bind<&CameraManager::GetCamera>(this);
    FlowServices::isCameraShowing = Bind<&CameraManager::CameraShowing>(this);
    FlowServices::showCamera->Add(Bind<&CameraManager::ShowCamera>(this));
}

void CameraManager::WhenDestroyed()
{
    // The binding is made anew from the same method and object as in OnCreate; a different one
    // here would leave the listener in place.
    FlowServices::showCamera->Remove(Bind<&CameraManager::ShowCamera>(this));
}

// ---- Which there are

CameraManager::CameraInfo* CameraManager::Find(std::string_view id)
{
    // A destroyed camera leaves its entry in the map, but its Ref then tests false. The result
    // points into the map and is gone once the entry is erased.
    CameraInfo* info = activeCameraMap.TryGet(id);
    return info && info->camera ? info : nullptr;
}

CameraManager::CameraInfo& CameraManager::Require(std::string_view id)
{
    // Throws for a destroyed camera as well as for an id that was never registered.
    if (CameraInfo* info = Find(id))
        return *info;
    throw std::out_of_range(fmt::format("There is no camera \"{}\".", id));
}

void CameraManager::RegisterCamera(std::string_view id, Camera* camera)
{
    // Comes before the check for null, so that taking back the main camera's id also clears the
    // pointer UIMeshSpawner holds.
    if (id == cameraMainGame)
        UIMeshSpawner::gameCamera = camera;
    if (!camera) {
        activeCameraMap.erase(id);
        return;
    }
    SceneObject& object = camera->GetSceneObject();
    const auto* named = object.GetComponent<CameraTransform>();
    Transform* moved = named ? named->cameraTransform.Get() : nullptr;
    // Replaces the whole entry, without touching the camera that had the id before. A shake is
    // looked for only on the transform that a CameraTransform names: a camera that is moved
    // directly gets none, even if one lies on its own object.
    activeCameraMap[id] = {camera, moved ? moved : &object.GetTransform(),
                           moved ? moved->GetSceneObject().GetComponent<CameraShake>() : nullptr};
    // A camera that was showing vanishes when it's registered, until ShowCamera is called for it.
    object.SetActive(false);
}

Camera* CameraManager::GetCamera(std::string_view id)
{
    const CameraInfo* info = Find(id);
    return info ? info->camera.Get() : nullptr;
}

Transform* CameraManager::GetCameraTransform(std::string_view id)
{
    const CameraInfo* info = Find(id);
    return info ? info->cameraTransform.Get() : nullptr;
}

bool CameraManager::CameraShowing(std::string_view id)
{
    const Camera* camera = GetCamera(id);
    // Asks the object itself, so a camera switched on or off by other code than ShowCamera is
    // reported correctly, too.
    return camera && camera->GetSceneObject().IsActive();
}

void CameraManager::ShowCamera(std::string_view id, bool additive)
{
    // Hiding comes first and includes the wanted camera, which is then switched on again. If there
    // is no camera of that id, a call that isn't additive therefore leaves none of them showing.
    if (!additive)
        for (const auto& [other, info] : activeCameraMap)
            if (info.camera)
                info.camera->GetSceneObject().SetActive(false);
    if (Camera* camera = GetCamera(id))
        camera->GetSceneObject().SetActive(true);
}

// ---- Where they are

void CameraManager::SetCameraPosition(std::string_view id, Vector3 position)
{
    Require(id).cameraTransform->SetPosition(position);
}

void CameraManager::SetCameraParameters(std::string_view id, Vector3 position, Quaternion rotation, float newAimWeight, float fov)
{
    const CameraInfo& info = Require(id);
    Transform& moved = *info.cameraTransform;
    // Blends from where the transform is now, so repeated calls add up. With a weight of 0.5, from
    // 0 towards 10, it's at 5 after one call and at 7.5 after two, if nothing else moves it
    // between them.
    moved.SetPosition(Lerp(position, moved.GetPosition(), newAimWeight));
    moved.SetRotation(Slerp(rotation, moved.GetRotation(), newAimWeight));
    // Negative values leave the field of view alone just as 0 does.
    if (fov > 0)
        info.camera->fieldOfView = fov;
    aimWeight = newAimWeight;
}

void CameraManager::SetCameraParameters(std::string_view id, const Camera& source, float newAimWeight)
{
    const CameraInfo& info = Require(id);
    // Unlike the other overload this doesn't blend: the pose is taken over whole, with the field
    // of view and clip planes, and the weight is only stored.
    info.cameraTransform->SetPosition(source.GetTransform().GetPosition());
    info.cameraTransform->SetRotation(source.GetTransform().GetRotation());
    info.camera->fieldOfView = source.fieldOfView;
    info.camera->nearClip = source.nearClip;
    info.camera->farClip = source.farClip;
    aimWeight = newAimWeight;
}

void CameraManager::ResetCameraParameters(std::string_view id)
{
    if (Transform* moved = GetCameraTransform(id)) {
        // Zero is meant relative to the parent, so the camera goes back to wherever that is. Field
        // of view and clip planes keep what was last set.
        moved->SetLocalPosition(Vector3::zero);
        moved->SetLocalRotation(Quaternion::identity);
    }
    // Outside the condition, so the player has his full aim again even if the camera is gone.
    aimWeight = 1;
}

// ---- What draws the player's aim to it

void CameraManager::SetCameraFocus(SceneObject* target, const AimBlend& blend)
{
    cameraFocusObject = target;
    SetCameraFocusTargetBlendInfo(blend);
}

void CameraManager::SetCameraFocusTarget(SceneObject* target)
{
    cameraFocusObject = target;
    // Back to the defaults, so that the settings of an earlier SetCameraFocus don't linger behind
    // the cleared flag.
    cameraFocusBlendInfo = {};
    cameraFocusUseBlendInfo = false;
}

void CameraManager::SetCameraFocusTargetBlendInfo(const AimBlend& blend)
{
    cameraFocusBlendInfo = blend;
    cameraFocusUseBlendInfo = true;
}

// ---- Shakes

CameraShake* CameraManager::FindShake(std::string_view id)
{
    const CameraInfo* info = Find(id);
    // Null for an unknown camera as well as for one without a shake, which is why the methods
    // below can be called with either.
    return info ? info->cameraShake.Get() : nullptr;
}

void CameraManager::CurveShake(std::string_view id, float amount)
{
    if (CameraShake* shake = FindShake(id))
        shake->CurveShake(amount);
}

void CameraManager::ShakePulse(std::string_view id, float amount, float seconds)
{
    // PulseShake ignores rates that aren't above 0, so -1 keeps those the shake last used, be they
    // its own or left by a preset or CurveShake.
    if (CameraShake* shake = FindShake(id))
        shake->PulseShake(amount, seconds, -1, -1);
}

void CameraManager::ShakePreset(std::string_view id, std::string_view preset)
{
    if (CameraShake* shake = FindShake(id))
        shake->ApplyPresetExplosion(preset);
}

void CameraManager::DisableShake(std::string_view id)
{
    if (CameraShake* shake = FindShake(id))
        shake->DisableShake();
}

void CameraManager::DisableShakes()
{
    // Only the player's two cameras: a shake on another one runs on.
    DisableShake(cameraMainGame);
    DisableShake(cameraMainGameWeapon);
}

// ---- What becomes of their pictures

void CameraManager::PrePostProcessCamera(std::string_view id, PostProcess::PostProcessType type, bool enabled, bool renderToTexture)
{
    Camera* camera = GetCamera(id);
    if (!camera)
        return;
    // Added on first use, even if enabled is false, and used again afterwards. The settings are
    // written before it's enabled, so it doesn't start with old ones.
    auto& process = Helper::GetOrAddComponent<PrePostProcess>(camera->GetSceneObject());
    process.preProcessType = type;
    process.renderToTexture = renderToTexture;
    process.SetEnabled(enabled);
}

void CameraManager::PostProcessCamera(std::string_view id, PostProcess::PostProcessType type, bool enabled)
{
    Camera* camera = GetCamera(id);
    if (!camera)
        return;
    auto& process = Helper::GetOrAddComponent<PostProcess>(camera->GetSceneObject());
    process.postProcessType = type;
    process.SetEnabled(enabled);
}

// ---- The kill camera

ProjectileCameraTimeline* CameraManager::FindShownKillCamera()
{
    // GetCamera can't give null here, as CameraShowing has just found the camera. The result is
    // still null if no timeline lies on it.
    return CameraShowing(cameraProjectile) ? GetCamera(cameraProjectile)->GetSceneObject().GetComponent<ProjectileCameraTimeline>()
                                           : nullptr;
}

bool CameraManager::ShowProjectileCamera(Projectile* projectile, AIBrain* hitBrain, Vector3 hitPoint, Vector3 hitDir, bool completionShot)
{
    const Camera* camera = GetCamera(cameraProjectile);
    auto* timeline = camera ? camera->GetSceneObject().GetComponent<ProjectileCameraTimeline>() : nullptr;
    const std::string_view timelineID = MissionManager::Instance()->GetProjectileCameraID();
    // All that can fail is checked before the first change, so after false the HUD and the cameras
    // are as they were.
    if (!timeline || !timeline->FindTimeline(timelineID)) {
        Log::Warning(fmt::format("There is no kill camera \"{}\".", timelineID));
        return false;
    }
    GameHUDManager::Instance()->OnShowProjectileCamera(projectile, hitBrain);
    MissionServices::killCameraShown->Broadcast("killCameraShown");
    // Comes before OnFire, so that the camera's object is already switched on when its timeline
    // starts.
    ShowCamera(cameraProjectile, false);
    timeline->OnFire(projectile, hitBrain, hitPoint, hitDir, completionShot, timelineID);
    FlowAnalytics::LogAnalyticsEvent("showProjectileCamera", "");
    return true;
}

void CameraManager::OnProjectileCameraReleased()
{
    ShowCamera(cameraMainGame, false);
    // Has to be additive, and second: otherwise it would hide the main camera that was just shown.
    ShowCamera(cameraMainGameWeapon, true);
    GameHUDManager::Instance()->OnHideProjectileCamera();
}

void CameraManager::SetProjectileCameraGlobalTimeScale(float scale)
{
    // Doesn't ask whether the camera shows, unlike the calls below, so the scale can also be set
    // while it's hidden.
    const Camera* camera = GetCamera(cameraProjectile);
    if (auto* timeline = camera ? camera->GetSceneObject().GetComponent<ProjectileCameraTimeline>() : nullptr)
        timeline->SetGlobalTimeScale(scale);
}

void CameraManager::OnProjectileDestroyed()
{
    if (ProjectileCameraTimeline* timeline = FindShownKillCamera())
        timeline->OnProjectileDestroy();
}

void CameraManager::OnProjectileShellDestroyed()
{
    if (ProjectileCameraTimeline* timeline = FindShownKillCamera())
        timeline->OnProjectileShellDestroy();
}

bool CameraManager::IsProjectileCameraFinished()
{
    const ProjectileCameraTimeline* timeline = FindShownKillCamera();
    // Without a shown timeline it counts as finished, so that waiting for it comes to an end.
    return !timeline || timeline->IsFinished();
}

void CameraManager::ForceReleaseProjectileCamera(bool releaseProjectile)
{
    if (ProjectileCameraTimeline* timeline = FindShownKillCamera())
        timeline->ForceRelease(releaseProjectile);
}

void CameraManager::ForceSkipProjectileCamera()
{
    if (ProjectileCameraTimeline* timeline = FindShownKillCamera())
        timeline->ForceSkip(false);
}

void CameraManager::FullScreenClicked()
{
    const MissionInstance* mission = MissionManager::Current();
    const MetaConsts& settings = *MetaConstsManager::metaConsts;
    // Without a mission, the setting for normal ones decides.
    const bool canSkip = mission && mission->IsPVP() ? settings.canSkipFinalKillshotPvP : settings.canSkipFinalKillshotNormal;
    if (canSkip && CameraShowing(cameraProjectile))
        GameHUDManager::Instance()->SetCutsceneElementVisibility(true, true, SettingsManager::Instance()->GetFlipControls());
}

void CameraManager::SkipClicked()
{
    if (!CameraShowing(cameraProjectile))
        return;
    ShellManager::Instance()->KillshotForceComplete();
    // Takes effect only while the kill camera shows, so it mustn't be moved behind anything that
    // shows another camera.
    ForceSkipProjectileCamera();
    KillShotCameraCreator::CompleteShot(true);
    GameHUDManager::Instance()->SetCutsceneElementVisibility(false, false, false);
}

// ---- What happens around them

Task<> CameraManager::OnBootStart(int /*bootCount*/)
{
    // Doesn't go through RegisterCamera, so UIMeshSpawner's pointer has to be cleared separately.
    // Cameras must be registered again after this before any id is found.
    activeCameraMap.clear();
    UIMeshSpawner::gameCamera = nullptr;
    co_return;
}

void CameraManager::OnMissionStart(SessionMission& /*mission*/)
{
    SetCameraFocusTarget(nullptr);
    aimWeight = 1;
    pitchCentre = 0;
    DisableShakes();
}

void CameraManager::OnMissionEnd(SessionMission& /*mission*/)
{
    DisableShakes();
}

void CameraManager::OnRoundStart(int /*round*/)
{
    // SetCameraFocusTarget wouldn't do here: it clears the flag, and an override that has begun
    // would go on with its old lag.
    SetCameraFocus(nullptr, {.targetLag = 0, .catchBeforeFinish = false}); // Nothing of the last round's aim stays.
}

void CameraManager::OnSessionReleaseBegin(GameSession& /*session*/)
{
    ForceReleaseProjectileCamera(true);
}

#include "world/player/cameras/CameraManager.described.h"
