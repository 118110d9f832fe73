/*
 * Checks that a walker goes round a hole: from (5, 25) to (25, 25) it has to pass through the row
 * with z below 10.
 */
#include "ai/movement/AstarAI.h"

#include "engine/SceneObject.h"
#include "tests/ai/movement/WalkingTest.h"

namespace
{

TEST_F(WalkingTest, AstarAIWalksAroundWhatHasNoGround)
{
    Load("{}", {"aaa", "a a", "a a"});
    SceneObject& object = SceneObject::Create("walker");
    // It stays inactive until target and speed are set, so no frame runs without them.
    object.SetActive(false);
    object.GetTransform().SetPosition({5, 0, 25});
    object.AddComponent<Seeker>();
    auto& walker = object.AddComponent<AstarAI>();
    walker.targetPosition = {25, 0, 25};
    walker.speed = 300;
    walker.nextWaypointDistance = 0.5f;
    object.SetActive(true);
    float farthest = 25;
    for (int i = 0; i < 300; ++i) {
        World::Frame(0.05f);
        farthest = std::min(farthest, object.GetTransform().GetPosition().z);
    }
    EXPECT_LT(farthest, 10.5f);
    EXPECT_LT(Distance(object.GetTransform().GetPosition(), walker.targetPosition), 0.1f);
}

} // namespace
