/*
 * Fires the weapons of the stand, and throws grenades, at the point under the pointer. WhenStarted
 * registers the walls and the camera and starts LoadBullets, and until that has set isReady,
 * EachFrame does nothing. Fire leaves its weapon in fired and resets sinceShot, from which
 * MoveParts then drives the animation. Throw uses a launcher of its own, made at the first throw.
 */
#include "exhibits/weapons/GunTrial.h"

#include "core/ScratchList.h"
#include "engine/Time.h"
#include "engine/graphics/Camera.h"
#include "engine/graphics/MeshRenderer.h"
#include "engine/input/Input.h"
#include "engine/physics/Physics.h"
#include "engine/physics/Rigidbody.h"
#include "exhibits/weapons/WeaponStand.h"
#include "player/ProfileManager.h"
#include "world/player/actions/AttackerAnimation.h"
#include "world/player/cameras/CameraManager.h"
#include "world/weapons/HitTypes.h"
#include "world/weapons/Projectile.h"
#include "world/weapons/ProjectileCoreLobbed.h"
#include "world/weapons/ProjectileGravity.h"
#include "world/weapons/ProjectileHelper.h"
#include "world/weapons/ProjectileInfo.h"
#include "world/weapons/ProjectileManager.h"
#include "world/weapons/Shell.h"
#include "world/weapons/WeaponController.h"
#include "world/weapons/WeaponStats.h"
#include "world/weapons/looks/EjectedRounds.h"
#include "world/weapons/marks/DecalManager.h"

void CaseAtEvent::FireEvent(const TimelineEventCallbackData& /*data*/)
{
    // Without a port the event passes and no case is thrown out.
    if (port)
        port->spawnShell();
}

void GunTrial::WhenStarted()
{
    for (Renderer* renderer : GetComponentsInChildren<Renderer>(*walls))
        DecalManager::Instance()->AddLevelRenderer(*renderer);
    CameraManager::Instance()->RegisterCamera(CameraManager::cameraMainGame, view); // It shows the trails of shots.
    CameraManager::Instance()->ShowCamera(CameraManager::cameraMainGame, true);
    StartRoutine(LoadBullets());
}

Task<> GunTrial::LoadBullets()
{
    while (!ProfileManager::ProfileValid())
        co_await NextFrame{};
    for (const char* bullets : {"projectileBase", "projectileGrenade"})
        co_await ProjectileManager::ForceLoadProjectileAssets(bullets);
    // Set after the last load has been awaited, so no key can ask for a projectile whose assets
    // are still on their way.
    isReady = true;
}

void GunTrial::EachFrame()
{
    if (!isReady)
        return;
    if (Input::WentDown(KeyCode::Mouse0))
        Fire(GetTarget());
    if (Input::WentDown(KeyCode::G))
        Throw(GetTarget());
    // It comes after Fire, which sets the time to 0, so a new shot moves the parts in the same
    // frame.
    MoveParts();
}

void GunTrial::MoveParts()
{
    constexpr float longest = 1;
    if (!fired)
        return;
    sinceShot += Time::delta;
    // After a second the weapon gets its idle animations and fired becomes null, which ends the
    // work until the next shot.
    if (sinceShot < longest)
        fired->SynchroniseWeaponAnims(sinceShot);
    else
        std::exchange(fired, nullptr)->SetWeaponAnims(AttackerAnimation::GetIdleAnims(1));
}

Vector3 GunTrial::GetTarget() const
{
    constexpr float farAway = 20;
    const Ray line = view->ScreenToRay(Input::GetMousePosition());
    const auto hit = Physics::Cast(line, farAway);
    // If the ray meets nothing within 20, the point at that distance is the target, so there is
    // one for every click.
    return hit ? hit->point : line.GetPoint(farAway);
}

void GunTrial::Fire(Vector3 target)
{
    const std::vector<WeaponController*> weapons = stand->GetWeapons();
    if (weapons.empty())
        return;
    // The count goes on over all shots: a pair gives the indexes 0, 1, 0, 1, a single weapon 0
    // each time. The remainder needs the check for an empty list above.
    WeaponController& weapon = *weapons[shots++ % weapons.size()];
    // Stats that the weapon has already, such as those from PresetChoice, are kept.
    if (!weapon.GetWeaponStats())
        weapon.SetWeaponStats(WeaponStats::FromProfileWeapon(stand->GetWeapon(), ""));
    weapon.ownerType = WeaponOwner::Player;
    // Turns the whole stand by the rotation that leads from the tip's direction to the target's.
    // That stands on the left of the product, as both directions are in world space. It must
    // happen before the shot, which leaves from the tip.
    if (const Transform* tip = weapon.GetBulletLaunchTransform())
        stand->GetTransform().SetRotation(Quaternion::FromTo(tip->GetForward(), target - tip->GetPosition()) *
                                          stand->GetTransform().GetRotation());
    weapon.SetTargetPosition(target);
    weapon.FireNow(*weapon.GetWeaponStats(), nullptr, HitTestType::Normal);
    weapon.ClearWeaponAnims(); // They begin anew.
    weapon.SetWeaponAnims(AttackerAnimation::GetFireAnims(2));
    fired = &weapon;
    sinceShot = 0;
}

void GunTrial::Throw(Vector3 target)
{
    constexpr float gravity = -9.8f, flight = 0.9f;
    // The launcher stays for later throws. Its stats come from the grenade's projectile
    // information alone, and the stand serves as the tip from which it starts.
    if (!launcher) {
        ProjectileInfo info;
        WeaponStats::OverrideProjectileInfo(info, nullptr, "projectileGrenade", true);
        auto stats = std::make_shared<WeaponStats>();
        stats->weaponType = WeaponStats::WeaponType::Lobbed;
        stats->projectileInfo = std::make_shared<const ProjectileInfo>(info);
        launcher = &GetSceneObject().AddComponent<WeaponController>();
        launcher->weaponTipLocator = &stand->GetTransform();
        launcher->SetWeaponStats(stats);
    }
    launcher->SetTargetPosition(target);
    launcher->FireNow(*launcher->GetWeaponStats(), nullptr, HitTestType::Normal);
    // FireNow leaves its shell here. The projectile, its core or its body may each be lacking, and
    // then there is nothing to set in motion.
    const auto shell = launcher->lastFiredShell;
    Projectile* grenade = shell ? shell->GetProjectile(0) : nullptr;
    const auto core = std::dynamic_pointer_cast<ProjectileCoreLobbed>(shell ? shell->GetProjectileCore(0) : nullptr);
    auto* body = grenade ? grenade->GetSceneObject().GetComponent<Rigidbody>() : nullptr;
    if (!core || !body)
        return;
    core->InitLobbedProjectile(body, {.splashDamage = 100, .splashRadius = 5});
    grenade->GetSceneObject().RequireComponent<ProjectileGravity>().Initialise(gravity, *grenade);
    // The same gravity must go into this and into ProjectileGravity, or the grenade lands
    // elsewhere. To cover 9 metres on level ground in 0.9 seconds, it needs 10 metres a second
    // forwards and 9.8 * 0.9 / 2 = 4.41 upwards.
    body->SetVelocity(ProjectileHelper::ComputeVelocityToHitTargetAtTime(body->GetPosition(), target, gravity, flight));
}

#include "exhibits/weapons/GunTrial.described.h"
