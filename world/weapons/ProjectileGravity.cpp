#include "world/weapons/ProjectileGravity.h"

#include "engine/physics/Rigidbody.h"
#include "world/weapons/WeaponGrenade.h"

void ProjectileGravity::Initialise(float newGravity, Projectile& projectile)
{
    gravity = newGravity;
    if (rigidBody)
        rigidBody->SetUseGravity(false);
    if (weaponGrenade)
        weaponGrenade->Initialise(projectile);
}

void ProjectileGravity::EachPhysicsStep()
{
    if (rigidBody)
        rigidBody->AddForce(Vector3::up * gravity, ForceMode::Acceleration); // Whatever it weighs, it comes down where it is meant to.
}

#include "world/weapons/ProjectileGravity.described.h"
