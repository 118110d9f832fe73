// ShotTest.h: for tests that fire: weapons, and victims that write down what happens to them.
#pragma once

#include "core/Layers.h"
#include "engine/physics/Collider.h"
#include "tests/support/BrainTest.h"
#include "world/weapons/HitInfo.h"
#include "world/weapons/ProjectileInfo.h"
#include "world/weapons/Shell.h"
#include "world/weapons/WeaponController.h"
#include "world/weapons/WeaponStats.h"

/// Takes real hits as they come, and only notes those of tests.
class TargetAction final : public AIAction
{
    REFLECTED_OBJECT(TargetAction)

public:
    bool ActionProcessHit(HitInfo& hit) override
    {
        (hit.IsHitTestTypeNormal() ? taken : tested) += hit.damage;
        lastHit = hit.shared_from_this();
        if (hit.IsHitTestTypeNormal())
            OwnerBrain().SetDamage(hit.damage);
        return true;
    }

    TRANSIENT float taken = 0;
    TRANSIENT float tested = 0;
    TRANSIENT std::shared_ptr<HitInfo> lastHit;
};

class ShotTest : public BrainTest
{
protected:
    /// At the origin, in the hands of that owner.
    static WeaponController& MakeWeapon(const ProjectileTraits& traits, float damage = 100, WeaponOwner owner = WeaponOwner::Player);
    /// A ball of half a metre, in a new place.
    static AIBrain& MakeVictim(Vector3 place, float health = 100);
    static TargetAction& Action(const AIBrain& brain) { return *brain.FindAction<TargetAction>(); }
    static Collider& MakeWall(float distance, Layers layer = Layers::Default);
    /// Straight ahead.
    static std::shared_ptr<Shell> Fire(WeaponController& weapon, Vector3 target = {0, 0, 1000});
};
