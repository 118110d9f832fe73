/*
 * Sets up a shot along the z axis and fires it. The weapon stands at the origin, walls lie across
 * the axis, and victims get their TargetAction by the name registered here, which MakeVictim puts
 * into the text of their brain. Fire aims, shoots at once and hands back the shell that the weapon
 * noted last.
 */
#include "tests/support/ShotTest.h"

#include "engine/Callback.h"

namespace
{

const AIActionRegistration<TargetAction> target("testtarget");

} // namespace

WeaponController& ShotTest::MakeWeapon(const ProjectileTraits& traits, float damage, WeaponOwner owner)
{
    ProjectileInfo info;
    static_cast<ProjectileTraits&>(info) = traits;
    // Derived from the count: 4 blasts give 0.25. With 0 the default stays, and nothing is divided
    // by zero.
    if (info.blastDamageCount > 0)
        info.ooBlastDamageCount = 1 / static_cast<float>(info.blastDamageCount);
    SceneObject& object = SceneObject::Create("weapon");
    auto& weapon = object.AddComponent<WeaponController>();
    weapon.weaponTipLocator = &object.GetTransform();
    weapon.ownerType = owner;
    WeaponStats stats;
    stats.shotDamage = damage;
    stats.clipCapacity = 1'000'000;
    // A copy, made before the splash is set below: only the ER projectile gets radius 5 and damage
    // 1, while this one keeps what the traits say.
    stats.projectileInfo = std::make_shared<ProjectileInfo>(info);
    info.splashRadius = 5;
    info.splashDamage = 1;
    stats.projectileInfoER = std::make_shared<ProjectileInfo>(info);
    weapon.SetWeaponStats(std::make_shared<WeaponStats>(stats));
    return weapon;
}

AIBrain& ShotTest::MakeVictim(Vector3 place, float health)
{
    SceneObject& figure = SceneObject::Create("victim");
    figure.SetLayer(static_cast<int>(Layers::CharHitZone));
    figure.GetTransform().SetPosition(place);
    figure.AddComponent<SphereCollider>();
    AIBrain& brain = MakeBrain("sethealth testtarget", figure);
    brain.SetFullHealth(health, health);
    brain.hasHitAction = true;
    World::Frame(0.001f); // Nobody is hit in his first frame.
    return brain;
}

Collider& ShotTest::MakeWall(float distance, Layers layer)
{
    SceneObject& wall = SceneObject::Create("wall");
    wall.SetLayer(static_cast<int>(layer));
    // The box is 1 thick around its centre, so its near face is at the distance asked for: 10
    // gives a wall from 10 to 11.
    wall.GetTransform().SetPosition({0, 0, distance + 0.5f});
    auto& collider = wall.AddComponent<BoxCollider>();
    collider.SetSize({100, 100, 1});
    return collider;
}

std::shared_ptr<Shell> ShotTest::Fire(WeaponController& weapon, Vector3 aim)
{
    weapon.SetTargetPosition(aim);
    weapon.FireNow(*weapon.GetWeaponStats(), nullptr, HitTestType::Normal);
    return weapon.lastFiredShell;
}

#include "tests/support/ShotTest.described.h"
