// ProjectileGravity.h: how thrown things fall.
#pragma once

#include "engine/Component.h"

class Projectile;
class Rigidbody;
class WeaponGrenade;

class ProjectileGravity final : public Component
{
    REFLECTED_OBJECT(ProjectileGravity)

public:
    Ref<Rigidbody> rigidBody;
    Ref<WeaponGrenade> weaponGrenade; ///< null for what only its fuse sets off

    /// In metres per second, each second: below 0 it falls. The level's own gravity no longer counts.
    void Initialise(float newGravity, Projectile& projectile);

    void EachPhysicsStep() override;

private:
    float gravity = 0;
};
