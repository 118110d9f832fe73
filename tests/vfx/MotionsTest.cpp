/*
 * Runs motion and flash components through many small frames and checks what they do to the scene:
 * a strike against a wall, a box thrown in again, a boat on waves, a changing mesh. Run advances
 * the world at 50 frames a second; tests that need extremes step the frames themselves and record
 * the lowest or highest value. Where the outcome varies, the checks use ranges or a set instead of
 * one exact value.
 */
#include "vfx/Motions.h"

#include <gtest/gtest.h>

#include "core/Layers.h"
#include "engine/SceneObject.h"
#include "engine/World.h"
#include "engine/graphics/Mesh.h"
#include "engine/graphics/MeshRenderer.h"
#include "engine/particles/ParticleSystem.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Rigidbody.h"
#include "vfx/Lightning.h"

namespace
{

class MotionsTest : public testing::Test
{
protected:
    static void Run(float seconds)
    {
        // Adding 0.5 rounds to the nearest frame. Otherwise a product such as 0.44 * 50 could fall
        // just below 22 and be cut to 21.
        for (int i = 0; i < int(seconds * 50 + 0.5f); ++i)
            World::Frame(0.02f);
    }

    SceneObject& object = (World::Reset(), SceneObject::Create("Object"));
    Transform& transform = object.GetTransform();
};

TEST_F(MotionsTest, LightningFlashesWhereItStrikes)
{
    SceneObject& flash = SceneObject::Create("Flash");
    Transform& target = SceneObject::Create("Target").GetTransform();
    auto& sparks = SceneObject::Create("Sparks").AddComponent<ParticleSystem>();
    SceneObject& wall = SceneObject::Create("Wall");
    wall.AddComponent<BoxCollider>();
    // The box is 1 deep, so its near face is at z = 10, where a strike from the origin along z
    // lands.
    wall.GetTransform().SetPosition({0, 0, 10.5f});
    object.SetActive(false);
    auto& lightning = object.AddComponent<Lightning>();
    lightning.lightning = &flash;
    lightning.target = &target;
    lightning.ps = &sparks;
    lightning.active = true;
    lightning.timeActive = 0.5f;
    // The fields are set while the object is inactive, because the first strike comes with
    // activation, before a frame runs.
    object.SetActive(true);
    EXPECT_TRUE(flash.IsActive());
    EXPECT_LT(Distance(target.GetPosition(), {0, 0, 10}), 0.01f);
    EXPECT_LT(Distance(target.GetForward(), {0, 0, -1}), 0.01f);
    ASSERT_EQ(sparks.GetParticleCount(), 1);
    EXPECT_LT(Distance(sparks.GetParticles()[0].position, {0, 0, 10}), 0.01f);
    Run(0.4f);
    EXPECT_TRUE(flash.IsActive());
    Run(0.2f);
    EXPECT_FALSE(flash.IsActive());
    // Now 1.04 seconds have passed: the flash went out between 0.4 and 0.6, and the second strike
    // has come.
    Run(0.44f);
    EXPECT_TRUE(flash.IsActive());
    EXPECT_EQ(sparks.GetParticleCount(), 2);

    // On this layer the wall isn't struck, so the flash stays dark and no spark is added. Later
    // the wall can be struck again, but active is false, and the count remains 2.
    wall.SetLayer(int(Layers::Water));
    Run(1);
    EXPECT_FALSE(flash.IsActive()) << "It hits nothing.";
    wall.SetLayer(int(Layers::Default));
    lightning.active = false;
    Run(2);
    EXPECT_EQ(sparks.GetParticleCount(), 2);
}

TEST_F(MotionsTest, ThingsAtRestAreThrownInAnew)
{
    SceneObject& floor = SceneObject::Create("Floor");
    floor.AddComponent<BoxCollider>().SetSize({100, 1, 100});
    // The top of the floor is at y = 0, so the box, 1 high, rests with its centre at 0.5.
    floor.GetTransform().SetPosition({0, -0.5f, 0});
    transform.SetPosition({0, 2, 0});
    object.AddComponent<BoxCollider>();
    object.AddComponent<Rigidbody>();
    object.AddComponent<PhysicsObject>();
    Run(3);
    EXPECT_LT(transform.GetPosition().y, 1);
    const float x = transform.GetPosition().x;
    float highest = 0;
    for (int i = 0; i < 150; ++i) {
        World::Frame(0.02f);
        highest = std::max(highest, transform.GetPosition().y);
    }
    // During the second three seconds the box is back at its first height of 2, but at another x.
    EXPECT_NEAR(highest, 2, 0.1f);
    EXPECT_NE(transform.GetPosition().x, x);
    EXPECT_LT(Length(transform.GetPosition()), 7);
}

TEST_F(MotionsTest, BoatsStayOnTheWaves)
{
    auto& boat = object.AddComponent<OceanMove>();
    boat.yOffset = 3;
    transform.SetPosition({30, 9, 0});
    // Both start values lie outside the range of the waves, so the first frame replaces them.
    float lowest = 100, highest = -100;
    for (int i = 0; i < 700; ++i) { // Longer than a wave.
        World::Frame(0.01f);
        const Vector3 place = transform.GetPosition();
        lowest = std::min(lowest, place.y);
        highest = std::max(highest, place.y);
        EXPECT_EQ(place.x, 30);
        EXPECT_LT(AngleBetween(transform.GetUp(), Vector3::up), 30) << "It pitches, but doesn't turn over.";
    }
    // This is about 2.82, so the boat moves between -0.62 and 5.02. The height of 9 it was given
    // at the start has no influence.
    const float height = 5 * std::sin(0.6f);
    EXPECT_NEAR(lowest, 2.2f - height, 0.01f);
    EXPECT_NEAR(highest, 2.2f + height, 0.01f);
}

TEST_F(MotionsTest, MeshesChange)
{
    auto& filter = object.AddComponent<MeshFilter>();
    auto& changer = object.AddComponent<RandomMeshFilter>();
    std::set<Mesh*> shown;
    for (int i = 0; i < 3; ++i)
        changer.Textmeshes.emplace_back(&World::CreateAsset<Mesh>());
    Run(0.9f);
    EXPECT_FALSE(filter.mesh);
    // If each sample is an even pick among three, the chance of missing one in 60 is about 3 *
    // (2/3)^60, far below one in a billion. A null mesh would be a fourth entry in the set and
    // fail the test.
    for (int i = 0; i < 60; ++i) {
        Run(1);
        shown.insert(filter.mesh);
    }
    EXPECT_EQ(shown.size(), 3u);
}

} // namespace
