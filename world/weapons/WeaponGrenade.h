// WeaponGrenade.h: explodes when it touches something.
#pragma once

#include "engine/Component.h"
#include "engine/Math.h"

class Projectile;
class Rigidbody;

class WeaponGrenade final : public Component
{
    REFLECTED_OBJECT(WeaponGrenade)

public:
    Ref<Rigidbody> rigidBody;
    float minSourceDistanceForCollision = 2; ///< in metres: nearer to who throws it, it explodes by its fuse alone

    /// It is thrown from where it is.
    void Initialise(Projectile& projectile);
    void ExplodeMe(Vector3 explodePos);

    void WhenEnabled() override;
    void WhenContactBegins(const Contact& contact) override;

private:
    Ref<Projectile> myProjectile;
    Vector3 vSourcePos;
};
