/*
 * Burns down the fuse of a thrown charge and sets it off. WhenLaunched clears what an earlier
 * throw has left, so InitLobbedProjectile has to come after Initialise. From then on physics moves
 * the body, while PostUpdate counts the time and measures how near the target it is. The explosion
 * deals its damage through a shell made for it, and ends with the release of the core.
 */
#include "world/weapons/ProjectileCoreLobbed.h"

#include "core/ObjectPoolManager.h"
#include "engine/Time.h"
#include "engine/physics/Rigidbody.h"
#include "world/weapons/HitInfo.h"
#include "world/weapons/Projectile.h"
#include "world/weapons/ProjectileInfo.h"
#include "world/weapons/Shell.h"
#include "world/weapons/WeaponController.h"
#include "world/weapons/WeaponEffects.h"

void ProjectileCoreLobbed::WhenLaunched()
{
    rb = nullptr;
    charge = {};
    fuseTimer = defaultFuseTimer;
    explodeRadius = -1;
    doRaycastHits = hasExploded = false;
    state.life = std::max(state.life, fuseTimer); // It lasts until it explodes.
}

void ProjectileCoreLobbed::InitLobbedProjectile(Rigidbody* body, Charge newCharge)
{
    rb = body;
    charge = std::move(newCharge);
    splashDamage = charge.splashDamage;
    splashRadius = charge.splashRadius;
    fuseTimer = charge.fuse == 0 ? defaultFuseTimer : charge.fuse;
}

void ProjectileCoreLobbed::PreUpdate(float seconds)
{
    if (doRaycastHits)
        ProjectileCore::PreUpdate(seconds);
}

void ProjectileCoreLobbed::Process(std::vector<RCHit>* hits, const HitDelegate& handler)
{
    if (doRaycastHits)
        ProjectileCore::Process(hits, handler);
}

void ProjectileCoreLobbed::PostUpdate(const std::vector<RCHit>* /*hits*/)
{
    if (hitTestType != HitTestType::Normal)
        return;
    // GetTimestep() would be 0 here without doRaycastHits, as PreUpdate then skips the base class
    // that sets it.
    fuseTimer -= Time::delta;
    const auto* seen = rb ? rb->GetSceneObject().GetComponent<Projectile>() : nullptr;
    if (seen && seen->GetProjectileCore().get() != this) { // A later one has got its body, so it goes off unseen, where it was thrown.
        rb = nullptr;
        state.pos = targetPos;
        // The position is now the target itself, at distance 0, so any radius above 0 would set it
        // off at once instead of when the fuse ends.
        explodeRadius = -1;
    }
    const Vector3 place = rb ? rb->GetPosition() : state.pos;
    if (fuseTimer <= 0 || (explodeRadius > 0 && Distance(place, targetPos) < explodeRadius))
        Explode(place);
}

bool ProjectileCoreLobbed::MovesItself() const
{
    return !rb;
}

void ProjectileCoreLobbed::Explode(Vector3 point)
{
    // Set before the damage is dealt, so that an explosion which leads back here doesn't start it
    // again.
    if (!state.active || std::exchange(hasExploded, true))
        return;
    // Keeps the core alive to the end of this method, whoever lets go of it during the damage or
    // in Release.
    const auto self = shared_from_this();
    const Vector3 place = rb ? rb->GetPosition() : point;
    const auto blast = ShellManager::Instance()->CreateShell(ownerWeapon, HitTestType::Normal, true);
    blast->DummyInit("");
    HitInfo reference;
    reference.hitPoint = point;
    blast->HitInfoExecute(DamageType::Splash, charge.splashDamage, &reference, [&](HitInfo& hit) { DealDamage(hit, place); });
    blast->DummyRelease();
    if (!charge.explodeVFX.empty())
        WeaponEffects::CreateVFX(charge.explodeVFX, place, Vector3::up, nullptr);
    if (const auto& info = GetProjectileInfo())
        WeaponEffects::CreateVFX(info->hitEffect, place, Vector3::up, nullptr);
    if (rb)
        ObjectPoolManager::Destroy(&rb->GetSceneObject());
    Release();
}

void ProjectileCoreLobbed::DealDamage(HitInfo& hit, Vector3 point) const
{
    // One deeper than the hit that it comes from, so that a chain of explosions can be counted.
    if (charge.splashRadius > 0 && charge.splashDamage > 0)
        hit.attackingProjCore->DoSplashDamage(point, charge.splashRadius, charge.splashDamage, {}, hit.splashOwnerBrain,
                                              hit.splashHitDepth + 1);
}
