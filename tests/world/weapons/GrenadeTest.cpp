/*
 * Covers projectiles that don't fly straight and the objects that show them. Launch gives a weapon
 * its own stats with another type and fires it; the type decides which core the shell gets. The
 * lobbed core is then given a body and a fuse, which ends the shell with splash damage unless a
 * collision does so earlier. Projectile objects follow a core and outlive it by their afterlife.
 */
#include "core/ObjectPoolManager.h"
#include "engine/Log.h"
#include "engine/physics/Rigidbody.h"
#include "tests/support/ShotTest.h"
#include "world/weapons/Projectile.h"
#include "world/weapons/ProjectileCoreHoming.h"
#include "world/weapons/ProjectileCoreLobbed.h"
#include "world/weapons/ProjectileGravity.h"
#include "world/weapons/ProjectileHelper.h"
#include "world/weapons/WeaponGrenade.h"

namespace
{

const ProjectileTraits grenade{.bulletSpeed = 20, .blastCount = 1, .blastDamageCount = 1};

class GrenadeTest : public ShotTest
{
protected:
    /// Its core has no body yet.
    static std::shared_ptr<Shell> Launch(WeaponStats::WeaponType type)
    {
        WeaponController& weapon = MakeWeapon(grenade, 50, WeaponOwner::Enemy);
        // A copy, so that the new type doesn't change stats that others may share.
        auto stats = std::make_shared<WeaponStats>(*weapon.GetWeaponStats());
        stats->weaponType = type;
        weapon.SetWeaponStats(stats);
        return Fire(weapon);
    }
    // The cast to a reference throws if the shell's core is of another kind.
    static ProjectileCoreLobbed& GetCore(const Shell& shell) { return dynamic_cast<ProjectileCoreLobbed&>(*shell.GetProjectileCore(0)); }
    static void Wait(float seconds)
    {
        for (float time = 0; time < seconds; time += 0.02f)
            World::Frame(0.02f);
    }
};

} // namespace

TEST_F(GrenadeTest, ComesDownWhereItIsMeantTo)
{
    constexpr float gravity = -7;
    const Vector3 from{0, 2, 0}, target{12, 5, 9};
    // The way is {12, 3, 9} in 1.5 s. That needs 8 along x, 6 along z and (3 + 0.5 * 7 * 2.25) /
    // 1.5 = 7.25 upwards.
    const Vector3 velocity = ProjectileHelper::ComputeVelocityToHitTargetAtTime(from, target, gravity, 1.5f);
    EXPECT_TRUE(Length(ProjectileHelper::ComputePositionAtTimeAhead(from, velocity, gravity, 1.5f) - target) < 1e-4f);

    SceneObject& object = SceneObject::Create("grenade");
    object.GetTransform().SetPosition(from);
    object.AddComponent<SphereCollider>().SetRadius(0.05f);
    auto& body = object.AddComponent<Rigidbody>();
    body.SetMass(0.4f);
    auto& fall = object.AddComponent<ProjectileGravity>();
    fall.rigidBody = &body;
    fall.Initialise(gravity, object.AddComponent<Projectile>());
    // It has no core here, so its afterlife must outlast the flight of 1.5 s.
    object.RequireComponent<Projectile>().SetAfterlifeTimer(9);
    body.SetVelocity(velocity);
    Wait(1.5f);
    // The physics moves in steps and only comes near the exact curve, hence the wide tolerance.
    EXPECT_LT(Distance(body.GetPosition(), target), 0.4f);

    const LogCapture log;
    // No speed gets there in no time; instead of dividing by zero it returns zero and logs an
    // error.
    EXPECT_EQ(ProjectileHelper::ComputeVelocityToHitTargetAtTime(from, target, gravity, 0), Vector3::zero);
    EXPECT_TRUE(log.Has("timeToTargetPosition", LogLevel::Error));
}

TEST_F(GrenadeTest, ItsFuseBurnsWithOrWithoutABody)
{
    for (const bool hasBody : {false, true}) {
        const AIBrain& near = MakeVictim({0, 0, 3}, 1000);
        const auto shell = Launch(WeaponStats::WeaponType::Lobbed);
        const Ref<SceneObject> object = hasBody ? &SceneObject::Create("grenade") : nullptr;
        GetCore(*shell).InitLobbedProjectile(object ? &object->AddComponent<Rigidbody>() : nullptr,
                                             {.splashDamage = 70, .splashRadius = 4, .fuse = 1});
        // Keeps the body from falling, so that it bursts where the victim, 3 away, is within the
        // radius of 4.
        if (object)
            object->GetComponent<Rigidbody>()->SetIsKinematic(true);
        Wait(0.9f);
        EXPECT_EQ(Action(near).taken, 0);
        EXPECT_TRUE(shell->IsActive());
        // The waits add up to 1.1 s, just past the fuse of 1 s.
        Wait(0.2f);
        EXPECT_EQ(Action(near).taken, 70);
        EXPECT_FALSE(shell->IsActive());
        // The Ref turns null when the object is destroyed with the blast. Without a body it was
        // null from the start.
        EXPECT_FALSE(object);
        World::DestroyImmediate(&near.GetSceneObject());
    }
    const auto shell = Launch(WeaponStats::WeaponType::Lobbed);
    GetCore(*shell).InitLobbedProjectile(nullptr, {});
    // An empty setup names no fuse. The one used instead ends between 2.9 and 3.1 s.
    Wait(2.9f);
    EXPECT_TRUE(shell->IsActive());
    Wait(0.2f);
    EXPECT_FALSE(shell->IsActive()) << "The usual fuse.";
}

TEST_F(GrenadeTest, ExplodesOnlyFarFromWhoThrowsIt)
{
    for (const auto& [distance, explodes] : {std::pair(1.5f, false), std::pair(4.f, true)}) {
        SceneObject& wall = SceneObject::Create("wall");
        // Half the depth of the box is added, so that its near face is at the distance.
        wall.GetTransform().SetPosition({0, 0, distance + 0.5f});
        wall.AddComponent<BoxCollider>();
        const auto shell = Launch(WeaponStats::WeaponType::Lobbed);
        SceneObject& object = SceneObject::Create("grenade");
        object.AddComponent<SphereCollider>().SetRadius(0.05f);
        auto& body = object.AddComponent<Rigidbody>();
        body.SetUseGravity(false);
        auto& projectile = object.AddComponent<Projectile>();
        projectile.SetProjectileCore(shell->GetProjectileCore(0));
        auto& trigger = object.AddComponent<WeaponGrenade>();
        trigger.rigidBody = &body;
        trigger.Initialise(projectile);
        GetCore(*shell).InitLobbedProjectile(&body, {.splashDamage = 70, .splashRadius = 4, .fuse = 2});
        body.SetVelocity({0, 0, 10});
        // At speed 10 the grenade meets the wall after 0.15 or 0.4 s, well before its fuse of 2 s.
        // An explosion by now is due to the collision.
        Wait(1);
        EXPECT_EQ(shell->IsActive(), !explodes) << distance;
        // Lets the fuse of the near case burn out before the next round.
        Wait(2);
        World::DestroyImmediate(&wall);
    }
}

TEST_F(GrenadeTest, MissilesTurnTowardsTheirTarget)
{
    const ProjectileTraits missile{.bulletSpeed = 20, .bulletLifetime = 5, .blastCount = 1, .blastDamageCount = 1};
    for (const int framesPerSecond : {30, 60, 120}) {
        AIBrain& victim = MakeVictim({15, 0, 30}, 1000);
        WeaponController& weapon = MakeWeapon(missile, 50, WeaponOwner::Enemy);
        auto stats = std::make_shared<WeaponStats>(*weapon.GetWeaponStats());
        stats->weaponType = WeaponStats::WeaponType::Homing;
        weapon.SetWeaponStats(stats);
        // The aim is straight ahead while the victim is 15 to the side, so the missile hits him
        // only if it turns.
        weapon.SetTargetPosition({0, 0, 100});
        weapon.FireNow(*stats, &victim.GetTransform(), HitTestType::Normal);
        // Three seconds at any frame rate. He is about 34 away, less than 2 s at speed 20.
        for (int i = 0; i < framesPerSecond * 3; ++i)
            World::Frame(1.f / static_cast<float>(framesPerSecond));
        EXPECT_GT(Action(victim).taken, 0) << framesPerSecond;
        World::DestroyImmediate(&victim.GetSceneObject());
    }
}

TEST_F(GrenadeTest, OneSeesAsManyBulletsAsThereAre)
{
    SceneObject& object = SceneObject::Create("bullet");
    auto& shown = object.AddComponent<Projectile>();
    shown.SetAfterlifeTimer(0.1f);
    const auto shell = Launch(WeaponStats::WeaponType::Rifle);
    const auto core = shell->GetProjectileCore(0);
    // The shell has no object of its own for this core, so the one made here is tied to it by
    // hand.
    EXPECT_FALSE(shell->GetProjectile(0));
    shown.SetProjectileCore(core);
    core->state.life = 1;
    core->state.pos = {1, 2, 3};
    shown.EachFrame();
    EXPECT_EQ(object.GetTransform().GetPosition(), Vector3(1, 2, 3));
    const Ref<SceneObject> left = &object;
    // The core is dead, but its object stays for the afterlife of 0.1 s: still there after 0.05 s,
    // gone after 0.11 s.
    core->state.life = 0;
    World::Frame(0.05f);
    EXPECT_TRUE(left);
    World::Frame(0.06f);
    EXPECT_FALSE(left);
}
