/*
 * Checks that a tracer flies slower than its bullet and is gone once it has covered the distance
 * it was given.
 */
#include "world/weapons/marks/Tracer.h"

#include <gtest/gtest.h>

#include "engine/SceneObject.h"
#include "engine/World.h"
#include "engine/graphics/Material.h"

TEST(TracerTest, EndsWhereItsBulletHits)
{
    World::Reset();
    SceneObject& object = SceneObject::Create("tracer");
    object.AddComponent<Tracer>().SetPosSpeed({1, 0, 0}, Vector3::forward, 100, 10);
    const Ref<SceneObject> left = &object;
    float seconds = 0;
    Vector3 last;
    // A third of 100 needs 0.3 seconds for a distance of 10. The place is read before each frame,
    // since the object may be gone after it.
    for (; left && seconds < 1; seconds += 0.01f) {
        last = left->GetTransform().GetPosition();
        World::Frame(0.01f);
    }
    EXPECT_GT(seconds, 0.24f) << "A third of the bullet's speed.";
    EXPECT_LT(seconds, 0.36f);
    EXPECT_NEAR(last.z, 10, 0.7f);
}
