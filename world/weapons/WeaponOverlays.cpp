// What a weapon shows of itself: its model, lamps and flash, and the scope and crosshairs of the player who aims.
#include "cards/buffs/BuffManager.h"
#include "content/AssetManager.h"
#include "core/Helper.h"
#include "engine/World.h"
#include "engine/graphics/Camera.h"
#include "engine/graphics/Light.h"
#include "engine/graphics/Renderer.h"
#include "flow/menus/MenuController.h"
#include "missions/data/MetaMissionData.h"
#include "missions/data/MissionManager.h"
#include "missions/play/MissionInstance.h"
#include "timeline/TimelineController.h"
#include "world/player/cameras/CameraManager.h"
#include "world/weapons/ProjectileManager.h"
#include "world/weapons/WeaponController.h"
#include "world/weapons/WeaponStats.h"
#include "world/weapons/looks/MuzzleFlash.h"
#include "world/weapons/looks/WeaponAnims.h"
#include "world/weapons/looks/WeaponBarrelSpinner.h"

namespace
{

/// Null if nobody has loaded it: WeaponFactory does so for the player's weapons.
SceneObject* CopyLoaded(const std::string& path)
{
    // Only copies what is already in memory, so nothing loads while the weapon is on screen. An
    // empty path, an asset that isn't found and one that holds no SceneObject all give null, and
    // the callers then go without that overlay.
    const auto asset = path.empty() ? nullptr : AssetManager::FindAsset(path);
    const auto* original = asset ? asset->GetAsset<SceneObject>() : nullptr;
    return original ? &World::Instantiate(*original) : nullptr;
}

} // namespace

// Switches renderers and lamps one by one and leaves the objects themselves active. Lamps need
// more than show: they shine only if the mission wants torches, too.
void WeaponController::SetRender(bool show)
{
    constexpr float torchAngle = 30; // In degrees.
    for (Renderer* renderer : GetSceneObject().GetComponentsInChildren<Renderer>(true))
        renderer->SetEnabled(show);
    for (Light* lamp : GetSceneObject().GetComponentsInChildren<Light>(true)) {
        const bool shines = show && TorchEnabled();
        lamp->SetEnabled(shines);
        // Starts from the constant and not from the lamp's present angle. Otherwise the buff would
        // be applied to its own result and the beam would change with each call.
        if (shines && lamp->type == LightType::Spot)
            lamp->spotAngle = BuffManager::Instance()->ModifyStat(torchAngle, BuffManager::SpotlightAngleHash);
    }
}

// Works out the answer on the first call and keeps it in torchEnabled, so later calls don't look
// at the mission again. No mission, a mission without data and a variable of 0 all mean no torch.
bool WeaponController::TorchEnabled()
{
    if (!torchEnabled) {
        const MissionInstance* mission = MissionManager::Current();
        const auto data = mission ? mission->GetMissionData() : nullptr;
        torchEnabled = data && data->resolvedMissionVariables.Var(MissionVariables::enableTorch) != 0;
    }
    return *torchEnabled;
}

// Keeps the scalar and hands it on to the parts that run on a clock of their own. Any of them may
// be missing: the scope's animator, for one, comes only with InstantiateOverlays.
void WeaponController::SetTimeScalar(float scalar)
{
    timeScalar = scalar;
    if (barrelSpinner)
        barrelSpinner->timeScalar = scalar;
    for (WeaponAnimator* each : {weaponAnimator.Get(), scopeAnimator.Get()})
        if (each)
            each->SetSpeed(scalar);
    if (muzzleFlashController)
        muzzleFlashController->SetTimeScalar(scalar);
}

// ---- Its flash

MuzzleFlashControllerBase* WeaponController::GetMuzzleFlash()
{
    // The flash is made at the first need. Once there is an instance, projectile stays null, the
    // whole set-up below is skipped and the known controller is returned. While the projectile
    // names no flash, nothing is stored and the next call tries again.
    const auto projectile = muzzleFlashInstance ? nullptr : GetProjectileInfo();
    SceneObject* flash =
        projectile && !projectile->muzzleFlash.empty() ? ProjectileManager::InstantiateDisabled(projectile->muzzleFlash) : nullptr;
    if (flash) {
        muzzleFlashInstance = flash;
        // May be null if the flash has no such component. The instance is kept all the same, and
        // DoMuzzleFlash can still activate it.
        muzzleFlashController = flash->GetComponent<MuzzleFlashControllerBase>();
        if (ownerType == WeaponOwner::Enemy)
            Helper::SetLayer(*flash, Layers::Default, true);
        else if (weaponTipLocator) // It may come from the pool, and from an enemy.
            Helper::SetLayer(*flash, weaponTipLocator->GetSceneObject().GetLayer(), true);
        if (weaponTipLocator) {
            // With the parent set, zero position and rotation put the flash exactly on the tip,
            // wherever a pooled one was before.
            flash->GetTransform().SetParent(weaponTipLocator, false);
            flash->GetTransform().SetLocalPosition({});
            flash->GetTransform().SetLocalRotation({});
        }
        if (muzzleFlashController) {
            muzzleFlashController->isPlayer = ownerType == WeaponOwner::Player;
            // ShowScopeOverlay can only tell a controller that exists, so a flash made while the
            // player is already aiming has to get the present state here.
            muzzleFlashController->SetScoped(scopeVisible);
        }
    }
    return muzzleFlashController;
}

void WeaponController::DoMuzzleFlash()
{
    if (forceNoMuzzleFlash)
        return;
    MuzzleFlashControllerBase* flash = GetMuzzleFlash();
    // The copy was made disabled, so it has to be activated before its controller starts.
    if (muzzleFlashInstance)
        muzzleFlashInstance->SetActive(true);
    if (flash) {
        flash->SetRender(true);
        flash->Start();
    }
}

void WeaponController::StopMuzzleFlash()
{
    // Uses the field and not GetMuzzleFlash(), as stopping should not create a flash.
    if (muzzleFlashController)
        muzzleFlashController->Stop();
}

void WeaponController::SetMuzzleFlashTarget(Vector3 target, bool force)
{
    // Creates the flash if need be, so a target can be set before the first shot.
    if (MuzzleFlashControllerBase* flash = GetMuzzleFlash())
        flash->SetTargetTransform(target, force);
}

float WeaponController::GetMuzzleFlashTargetHoldTime() const
{
    return muzzleFlashController ? muzzleFlashController->targetHoldTime : 0;
}

// ---- Over the screen

void WeaponController::InstantiateOverlays()
{
    if (!weaponStats)
        return;
    // Overlays that exist are kept, so a second call makes no second copy; it only hides them
    // again.
    if (!scopeOverlayInstance)
        if (SceneObject* scope = CopyLoaded(weaponStats->scopeOverlayPrefab)) {
            scopeOverlayInstance = scope;
            scope->SetActive(true);
            vfxContainer.AddChildComponents(scope);
            scopeAnimator = scope->GetComponentInChildren<WeaponAnimator>(true);
        }
    if (!crosshairsOverlayInstance)
        if (SceneObject* crosshairs = CopyLoaded(weaponStats->crosshairsOverlayPrefab)) {
            crosshairsOverlayInstance = crosshairs;
            crosshairsOverlayTimeline = crosshairs->GetComponent<TimelineController>();
        }
    // Forced, because a fresh copy may have its renderers on while scopeVisible is already false.
    // Without force the call would see no change and return.
    ShowScopeOverlay(false, true);
    ShowCrosshairsOverlay(false, true);
}

void WeaponController::DestroyOverlays()
{
    // InstantiateOverlays put the scope's components into the container, so they are taken out
    // while the scope still exists. The crosshairs were never added to it.
    if (scopeOverlayInstance)
        vfxContainer.RemoveChildComponents(scopeOverlayInstance);
    World::Destroy(scopeOverlayInstance);
    World::Destroy(crosshairsOverlayInstance);
}

void WeaponController::ShowScopeOverlay(bool scoped, bool force)
{
    // Comes before the early return, so the flash hears of aiming even if the overlay doesn't
    // change. It gets scoped and not visible, which also depends on HasScopeOverlay().
    if (scopeOverlayInstance && muzzleFlashController)
        muzzleFlashController->SetScoped(scoped);
    const bool visible = scoped && HasScopeOverlay();
    if (!scopeOverlayInstance || (!force && visible == scopeVisible))
        return;
    scopeVisible = visible;
    if (const Camera* camera = CameraManager::Instance()->GetCamera("MainGameWeapon"))
        scopeOverlayInstance->GetTransform().SetParent(&camera->GetTransform(), false);
    // Only the renderers are switched. The object stays active as InstantiateOverlays left it, and
    // with it the animator that SetTimeScalar reaches.
    for (Renderer* renderer : scopeOverlayInstance->GetComponentsInChildren<Renderer>(true))
        renderer->SetEnabled(visible);
}

// Whether the object is active serves as the state, so there is no flag to keep in step. Unless
// forced, a call that changes nothing returns before the parent, layer and scale are set again.
void WeaponController::ShowCrosshairsOverlay(bool enable, bool force)
{
    if (!crosshairsOverlayInstance || (!force && crosshairsOverlayInstance->IsActive() == enable))
        return;
    Transform& crosshairs = crosshairsOverlayInstance->GetTransform();
    float width = 1; // Of what the camera sees.
    if (const Camera* camera = MenuController::MainUICamera()) {
        crosshairs.SetParent(&camera->GetTransform(), false);
        // orthographicSize is half the height of the view. With a size of 5 and an aspect of 1.6
        // the width is 2 * 5 * 1.6 = 16 units.
        width = 2 * camera->orthographicSize * camera->GetAspect();
    }
    Helper::SetLayer(*crosshairsOverlayInstance, Layers::ZubUI, true);
    crosshairsOverlayInstance->SetActive(enable);
    crosshairs.SetLocalPosition({0, 0, 100});
    crosshairs.SetLocalRotation({});
    // Width is used both ways, so the picture stays square and spans the screen from side to side,
    // whatever the aspect. Without a camera it stays at 1.
    crosshairs.SetLocalScale({width, width, 1});
}

void WeaponController::SetCrosshairsOverlayADSBlend(float adsBlend)
{
    // The blend serves directly as the time in the timeline, whose used part is therefore its
    // first second. A blend of 1.3 is held at 1.
    if (crosshairsOverlayTimeline)
        crosshairsOverlayTimeline->SetTime(std::clamp(adsBlend, 0.f, 1.f));
}
