/*
 * Checks that CharacterManualColliderSet replaces the colliders of a figure with spheres that
 * CharacterManualColliderManager tests rays against. The first test casts rays straight at the
 * manager, while the figure stands, moves and is switched off and on. The second fires a weapon at
 * a victim, so that the way from shot to damage is covered too.
 */
#include "world/characters/CharacterManualColliders.h"

#include "engine/physics/PuppetController.h"
#include "tests/support/ShotTest.h"
#include "tuning/MetaConsts.h"
#include "world/weapons/RCHit.h"

namespace
{

class CharacterManualCollidersTest : public ShotTest
{
protected:
    // The base class is constructed by now, and no test has added a collider set yet.
    CharacterManualCollidersTest() { MetaConstsManager::metaConsts->useCharacterManualColliders = true; }

    template<class T>
    static T& Add(SceneObject& figure, const char* name)
    {
        return SceneObject::Create(name, &figure.GetTransform()).AddComponent<T>();
    }
    /// How far that ray comes to the only sphere.
    static std::vector<float> Cast(Vector3 from, Vector3 direction, float distance = 100)
    {
        std::vector<RCHit> hits;
        CharacterManualColliderManager::Instance()->Raycast({from, direction}, distance, 0, hits);
        std::vector<float> distances;
        for (const RCHit& hit : hits)
            distances.push_back(hit.distance);
        return distances;
    }
};

} // namespace

TEST_F(CharacterManualCollidersTest, SpheresStandForTheFiguresColliders)
{
    SceneObject& figure = SceneObject::Create("figure");
    Collider& body = Add<CapsuleCollider>(figure, "body"); // 2 metres high.
    // The ragdoll has a collider of its own, which the set must leave switched on and make no
    // sphere for.
    Add<PuppetController>(figure, "ragdoll").GetSceneObject().AddComponent<SphereCollider>();
    figure.AddComponent<CharacterManualColliderSet>();
    EXPECT_FALSE(body.IsEnabled());
    EXPECT_TRUE(figure.GetComponentInChildren<PuppetController>()->GetSceneObject().GetComponent<Collider>()->IsEnabled());

    // The 2 metres of the capsule give a sphere of radius 1, so a ray from z -5 meets it after 4.
    EXPECT_EQ(Cast({0, 0, -5}, Vector3::forward), std::vector{4.f});
    // The limit itself is excluded: a hit at 4 doesn't count with a distance of 4.
    EXPECT_EQ(Cast({0, 0, -5}, Vector3::forward, 4), std::vector<float>());
    EXPECT_EQ(Cast({0, 0, -1}, Vector3::forward), std::vector{0.f});
    EXPECT_EQ(Cast({0, 0, -0.5f}, Vector3::forward), std::vector<float>()) << "It begins inside.";
    EXPECT_EQ(Cast({0, 0, 5}, Vector3::forward), std::vector<float>());
    // At a height of 1.1 the ray passes just above the radius of 1.
    EXPECT_EQ(Cast({0, 1.1f, -5}, Vector3::forward), std::vector<float>());

    figure.GetTransform().SetPosition({0, 0, 10});
    World::Frame(0.01f);
    EXPECT_EQ(Cast({0, 0, 0}, Vector3::forward), std::vector{9.f}) << "It has moved.";
    // Switching the figure off or on takes effect at once, without a frame between.
    figure.SetActive(false);
    EXPECT_EQ(Cast({0, 0, 0}, Vector3::forward), std::vector<float>());
    figure.SetActive(true);
    EXPECT_EQ(Cast({0, 0, 0}, Vector3::forward), std::vector{9.f});
}

TEST_F(CharacterManualCollidersTest, ShotsHitThem)
{
    AIBrain& victim = MakeVictim({0, 0, 20});
    victim.GetSceneObject().AddComponent<CharacterManualColliderSet>();
    Fire(MakeWeapon({.instantHit = true, .bulletSpeed = 100, .bulletLifetime = 1, .blastCount = 1, .blastDamageCount = 1}, 30));
    // Five frames make 0.25 seconds, in which a bullet of speed 100 can cover 25, more than the
    // victim's 20.
    for (int i = 0; i < 5; ++i)
        World::Frame(0.05f);
    // The damage given to the weapon arrives exactly once.
    EXPECT_EQ(Action(victim).taken, 30);
}
