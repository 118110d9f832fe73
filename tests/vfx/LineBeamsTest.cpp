/*
 * Checks the points and colours that beam components write into the LineRenderer of their object.
 * The fixture puts the beam at the origin of an empty world and a target at {0, 3, 4}; a test sets
 * the fields of one component, runs frames and reads the line. The points are local to the beam,
 * so GetPoint takes them to the world before they are compared with places there.
 */
#include "vfx/LineBeams.h"

#include <gtest/gtest.h>

#include "engine/SceneObject.h"
#include "engine/World.h"
#include "engine/graphics/LineRenderer.h"

namespace
{

class LineBeamsTest : public testing::Test
{
protected:
    LineBeamsTest() { target.SetPosition({0, 3, 4}); }
    /// In the world.
    Vector3 GetPoint(std::size_t i) const { return line->GetTransform().TransformPoint(line->points.at(i)); }

    SceneObject& object = (World::Reset(), SceneObject::Create("Beam"));
    Ref<LineRenderer> line = &object.AddComponent<LineRenderer>();
    Transform& target = SceneObject::Create("Target").GetTransform();
};

TEST_F(LineBeamsTest, BeamsReachTheirTargetsWhateverTheirSize)
{
    auto& wave = object.AddComponent<LineWave>();
    // A line needs two ends, so size 0 still gives two points.
    for (const int size : {0, 2, 10}) {
        wave.size = size;
        wave.targetOptional = &target;
        World::Frame(0.1f);
        ASSERT_EQ(line->points.size(), std::size_t(std::max(size, 2)));
        EXPECT_LT(Distance(GetPoint(0), {}), 0.001f);
        EXPECT_LT(Distance(GetPoint(line->points.size() - 1), {0, 3, 4}), 0.001f);
        wave.targetOptional = nullptr;
        World::Frame(0.1f);
        EXPECT_LT(Distance(GetPoint(line->points.size() - 1), {0, 3, 4}), 0.001f) << "Without a target it stays.";
    }
}

TEST_F(LineBeamsTest, WavesWalkByTheirOwnTime)
{
    auto& wave = object.AddComponent<LineWave>();
    wave.straight = false;
    wave.amp2 = 0;
    wave.freq = 0.1f; // One turn over the whole beam.
    wave.size = 100;
    wave.walkAuto = std::numbers::pi_v<float>;
    // The beam carries one full turn, so its middle begins at half a turn, where the sine is 0. A
    // timeScalar of 0 keeps it there. With 0.5 it walks pi * 0.5 in 100 * 0.01 seconds, a quarter
    // turn, and the height becomes 1.
    for (const auto [timeScalar, height] : {std::pair(0.f, 0.f), std::pair(0.5f, 1.f)}) {
        wave.timeScalar = timeScalar;
        for (int frame = 0; frame < 100; ++frame)
            World::Frame(0.01f);
        EXPECT_NEAR(std::abs(line->points[50].y), height, 0.05f);
        EXPECT_NEAR(Length(Vector2{line->points[50].y, line->points[50].z}), 1, 0.001f) << "In the middle it is as wide as it should be.";
        EXPECT_EQ(line->points[0].y, 0);
    }
}

TEST_F(LineBeamsTest, TrailsWidenAndFadeOnceTheyHaveHit)
{
    auto& trail = object.AddComponent<RPG_Line>();
    trail.life = 0.1f; // 6 frames.
    trail.size = 100;
    // Switching the object off and on starts the trail with the life and size set above.
    object.SetActive(false);
    object.SetActive(true);
    const auto getWidth = [&] {
        float width = 0;
        for (const Vector3 point : line->points)
            width = std::max({width, std::abs(point.y), std::abs(point.z)});
        return width;
    };
    World::Frame(0.1f);
    World::Frame(0.1f);
    EXPECT_EQ(getWidth(), 0);
    EXPECT_EQ(line->colors.Evaluate(1).a, 1);
    trail.hit = true;
    // An alpha of 1.1 lets the first comparison pass from a full alpha of 1. The frames last 0.1
    // seconds, yet the fading goes on through six of them, so life isn't measured by their length.
    float width = 0, alpha = 1.1f;
    for (int frame = 0; frame < 6; ++frame) {
        World::Frame(0.1f);
        EXPECT_GE(getWidth(), width);
        EXPECT_LT(line->colors.Evaluate(1).a, alpha);
        width = getWidth();
        alpha = line->colors.Evaluate(1).a;
    }
    EXPECT_GT(width, 5);
    for (int frame = 0; frame < 3; ++frame)
        World::Frame(0.1f);
    EXPECT_EQ(line->colors.Evaluate(1).a, 0);
}

TEST_F(LineBeamsTest, JoinsObjects)
{
    auto& joint = object.AddComponent<LineRendererSpawnVertPos>();
    // The null entry is left out and the order of the others is kept. The beam is at the origin,
    // so local and world places agree.
    joint.localLinePostions = {&target, nullptr, &object.GetTransform()};
    World::Frame(0.1f);
    EXPECT_EQ(line->points, (std::vector<Vector3>{{0, 3, 4}, {}}));
}

} // namespace
