#include "world/weapons/WeaponGrenade.h"

#include "engine/Transform.h"
#include "engine/physics/Rigidbody.h"
#include "world/weapons/Projectile.h"
#include "world/weapons/ProjectileCoreLobbed.h"

void WeaponGrenade::Initialise(Projectile& projectile)
{
    myProjectile = &projectile;
    vSourcePos = GetTransform().GetPosition();
}

void WeaponGrenade::WhenEnabled()
{
    vSourcePos = GetTransform().GetPosition();
}

void WeaponGrenade::WhenContactBegins(const Contact& /*contact*/)
{
    if (Distance(GetTransform().GetPosition(), vSourcePos) >= minSourceDistanceForCollision)
        ExplodeMe(rigidBody ? rigidBody->GetPosition() : GetTransform().GetPosition());
}

void WeaponGrenade::ExplodeMe(Vector3 explodePos)
{
    const auto core = myProjectile ? std::dynamic_pointer_cast<ProjectileCoreLobbed>(myProjectile->GetProjectileCore()) : nullptr;
    if (core)
        core->Explode(explodePos);
}

#include "world/weapons/WeaponGrenade.described.h"
