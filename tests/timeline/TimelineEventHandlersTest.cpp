/*
 * Plays small timelines built in code and checks which objects an event reaches, then how a
 * transform proxy moves its target and lets go of it. The event test steps the world in half
 * seconds and compares the names that its counters have collected, so its expectations follow the
 * order of the threads in time. Both tests reset the world before and after, since their objects
 * live in it.
 */
#include "timeline/TimelineEventHandlers.h"

#include <gtest/gtest.h>

#include "tests/timeline/Timelines.h"
#include "timeline/TimelineTransformProxy.h"

namespace
{

class Counter final : public TimelineEventGameBase
{
    REFLECTED_OBJECT(Counter)

public:
    void FireEvent(const TimelineEventCallbackData& data) override { names += data.thread->GetName() + " "; }

    std::string names;
};

DESCRIBE(Counter, TimelineEventGameBase){};

TEST(TimelineEventHandlersTest, ReachWhatStandsBelowTheEvent)
{
    using EventTypes = TimelineEvent::EventTypes;
    World::Reset();
    TimelineController& timeline = MakeTimeline(10);
    auto& handler = timeline.GetSceneObject().AddComponent<TimelineEventHandlerGeneric>();
    auto& atTop = timeline.GetSceneObject().AddComponent<Counter>();
    timeline.GetSceneObject().AddComponent<TimelineEventHandlerDestroyObject>();
    TimelineThread& bell = AddThread(timeline, 1, 2, "bell");
    auto& below = SceneObject::Create("clapper", &bell.GetTransform()).AddComponent<Counter>();
    AddEvent(bell, {EventTypes::OnStartTime, EventTypes::OnEndTime});
    AddEvent(AddThread(timeline, 5, 6, "gong"), {EventTypes::OnStartTime});
    AddEvent(AddThread(timeline, 8, 9, "Destroy"), {EventTypes::OnStartTime});
    timeline.GetSceneObject().SetActive(true);

    // The timeline is gone by the end of the test, so the loop asks this reference before it
    // touches the object. The limit of 20 steps ends the loop even if time stands still.
    const Ref<TimelineController> living = &timeline;
    const auto playUntil = [&](float time) {
        for (int i = 0; i < 20 && living && living->GetTime() < time; ++i)
            World::Frame(0.5f);
    };
    playUntil(3);
    // Once for the start at 1 and once for the end at 2.
    EXPECT_EQ(below.names, "bell bell ");
    EXPECT_EQ(atTop.names, "");
    handler.processAtGameObjectLevel = true;
    playUntil(5.5f);
    EXPECT_EQ(atTop.names, "gong ");
    playUntil(8);
    EXPECT_FALSE(living);
    World::Reset();
}

TEST(TimelineTransformProxyTest, TakesItsTargetAlong)
{
    World::Reset();
    auto& proxy = SceneObject::Create("proxy").AddComponent<TimelineTransformProxy>();
    proxy.GetTransform().SetPosition({1, 2, 3});
    proxy.GetTransform().SetRotation(Quaternion::Euler(0, 90, 0));
    proxy.GetTransform().SetLocalScale({2, 2, 2});
    Transform& root = SceneObject::Create("chest").GetTransform();
    Transform& lid = SceneObject::Create("lid", &root).GetTransform();
    root.SetPosition({5, 5, 5});
    proxy.targetName = "lid";

    proxy.BindTarget(root.GetSceneObject());
    World::Frame(0);
    EXPECT_TRUE(IsNear(lid.GetPosition(), {1, 2, 3}));
    EXPECT_LT(AngleBetween(lid.GetRotation(), Quaternion::Euler(0, 90, 0)), 0.1f);
    EXPECT_EQ(lid.GetLocalScale(), (Vector3{2, 2, 2}));

    // If the proxy still held the lid, the next frame would put it back to (1, 2, 3).
    proxy.ReleaseTarget();
    lid.SetPosition({});
    World::Frame(0);
    EXPECT_TRUE(IsNear(lid.GetPosition(), {}));
    World::Reset();
}

} // namespace
