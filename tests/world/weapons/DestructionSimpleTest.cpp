/*
 * Plays a breakable object's timeline frame by frame and checks which of its two states is active
 * after hits on its collider. The whole object shows from 0 to 2, the shards from 2 on, and the
 * range of the break pauses at 4.
 */
#include "world/weapons/DestructionSimple.h"

#include <gtest/gtest.h>

#include "tests/timeline/Timelines.h"
#include "world/weapons/DestructionCollider.h"
#include "world/weapons/HitInfo.h"

namespace
{

TEST(DestructionSimpleTest, BreaksWhenItIsHit)
{
    World::Reset();
    TimelineController& timeline = MakeTimeline(10);
    const SceneObject& whole = AddThread(timeline, 0, 2, "whole").GetSceneObject();
    const SceneObject& shards = AddThread(timeline, 2, 10, "shards").GetSceneObject();
    auto& vase = timeline.GetSceneObject().AddComponent<DestructionSimple>();
    vase.timelineController = &timeline;
    vase.rangeDestroyed = &AddRange(timeline, "break", 2, 4, TimelineRange::EndAction::Pause);
    const auto& collider = SceneObject::Create("body", &vase.GetTransform()).AddComponent<DestructionCollider>();
    timeline.SetEnabled(false);
    timeline.GetSceneObject().SetActive(true);
    const auto isWhole = [&] {
        // Three seconds, enough to play the break from 2 to 4 and reach its pause.
        for (int i = 0; i < 30; ++i)
            World::Frame(0.1f);
        EXPECT_NE(whole.IsActive(), shards.IsActive());
        return whole.IsActive();
    };
    EXPECT_TRUE(isWhole());

    HitInfo hit;
    // A hit that merely tests for a kill shot must leave it whole.
    hit.hitTestType = HitTestType::KillShotTest;
    collider.OnProjectileHit(hit);
    EXPECT_TRUE(isWhole());
    hit.hitTestType = HitTestType::Normal;
    collider.OnProjectileHit(hit);
    EXPECT_FALSE(isWhole());
    EXPECT_GT(timeline.GetTime(), 3.9f);
    collider.OnProjectileHit(hit);
    World::Frame(0.1f);
    // The time goes from 4 back to 2, and one frame makes it about 2.1.
    EXPECT_LT(timeline.GetTime(), 2.2f) << "Each hit breaks it anew.";
}

} // namespace
