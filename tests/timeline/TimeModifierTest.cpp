/*
 * Checks how a clock maps its local time to a window and how it advances from frame to frame. The
 * first test calls the mapping alone. The others share a fixture that gives each a fresh world
 * with a new TimeManager; they let a clock settle, then compare the time that passes in Run with
 * the length of the frames. Clocks that do not update themselves move because Run asks them in
 * every frame.
 */
#include "timeline/TimeModifier.h"

#include <gtest/gtest.h>

#include "core/ObjectPoolManager.h"
#include "engine/Time.h"
#include "timeline/TimeManager.h"

namespace
{

using ClampModes = TimeModifier::ClampModes;
using InheritMethods = TimeModifier::InheritMethods;

TEST(TimeModifierTest, MapsLocalTimesToTheWindow)
{
    struct Case {
        ClampModes mode;
        float start, end;
        double localTime;
        float time;
        int increments;
    };
    // Without clamping, local time is added to the start: 2 + 5 = 7. Loop counts its rounds: 2.5
    // becomes 0.5 after 2. PingPong turns around in every second round, so 1.25 becomes 0.75. Just
    // below 0, a loop must not round up to its end, hence the float next to 1. A window without
    // length gives its start, and a count of rounds beyond the range of int is cut to its maximum.
    for (const Case& each : std::vector<Case>{
             {ClampModes::NotSet, 2, 3, 5, 7, 0},
             {ClampModes::Linear, 2, 3, 5, 7, 0},
             {ClampModes::Clamp, 2, 3, 5, 3, 0},
             {ClampModes::Clamp, 2, 3, -1, 2, 0},
             {ClampModes::Loop, 2, 3, 0.25, 2.25, 0},
             {ClampModes::Loop, 0, 1, 1, 0, 1},
             {ClampModes::Loop, 0, 1, 2.5, 0.5, 2},
             {ClampModes::Loop, 0, 1, -0.25, 0.75, -1},
             {ClampModes::Loop, 0, 1, -1, 0, -1},
             {ClampModes::Loop, 0, 1, -1e-9, std::nextafter(1.f, 0.f), -1},
             {ClampModes::PingPong, 0, 1, 1, 1, 1},
             {ClampModes::PingPong, 0, 1, 1.25, 0.75, 1},
             {ClampModes::PingPong, 0, 1, 2.25, 0.25, 2},
             {ClampModes::PingPong, 0, 1, -0.25, 0.25, -1},
             {ClampModes::Loop, 2, 2, 5, 2, 0},
             {ClampModes::Loop, 0, 1e-9f, 100, 0, std::numeric_limits<int>::max()},
         }) {
        const auto [time, increments] = TimeModifier::DecodeTime(each.start, each.end, each.mode, each.localTime);
        // The tolerance is less than the step between 1 and the float below it, about 6e-8, so a
        // loop that rounds up to its end fails.
        EXPECT_NEAR(time, each.time, 1e-8) << static_cast<int>(each.mode) << " at " << each.localTime;
        EXPECT_EQ(increments, each.increments) << static_cast<int>(each.mode) << " at " << each.localTime;
    }
}

/// Frames of an eighth of a second, which floats can add without errors.
class TimeModifiersTest : public testing::Test
{
protected:
    // The reset has to come first, or it would clear away the new manager.
    TimeModifiersTest()
    {
        World::Reset();
        TimeManager::Create();
    }

    static TimeModifier& Make(const char* name, const Component* above = nullptr)
    {
        return SceneObject::Create(name, above ? &above->GetTransform() : nullptr).AddComponent<TimeModifier>();
    }
    /// The time that passes for somebody who asks in every frame.
    static float Run(TimeModifier& modifier, int frames = 8)
    {
        const float before = modifier.GetLocalTime();
        for (int i = 0; i < frames; ++i) {
            World::Frame(0.125f);
            modifier.CalculateValues();
        }
        return modifier.GetLocalTime() - before;
    }
    // Lets the first frames after a start or a change pass, so that they do not blur what is
    // measured next.
    static void Settle(TimeModifier& modifier) { Run(modifier, 4); }
};

TEST_F(TimeModifiersTest, MoveWithThoseAboveThem)
{
    TimeModifier& parent = Make("parent");
    parent.timeScale = 0.5f;
    TimeModifier& child = Make("child", &parent);
    child.timeScale = 4;
    TimeModifier& follower = Make("follower", &child);
    follower.inheritMethod = InheritMethods::FromParent;
    TimeModifier& loner = Make("loner", &parent);
    loner.inheritMethod = InheritMethods::Local;
    for (TimeModifier* each : {&child, &follower, &loner})
        Settle(*each);

    // Scales multiply down the hierarchy: 1 s * 0.5 * 4 = 2 s. The loner ignores its parent and
    // gets the full second.
    EXPECT_EQ(Run(child), 2);
    EXPECT_EQ(Run(loner), 1);
    follower.CalculateValues();
    EXPECT_EQ(follower.GetTime(), child.GetTime());

    child.SetInheritMethod(InheritMethods::Managed);
    // A managed clock does not move by itself, even when asked in every frame.
    EXPECT_EQ(Run(child), 0);
    child.SetInheritMethod(InheritMethods::CombineParent);
    parent.SetTimeScale(0);
    Settle(child);
    EXPECT_EQ(Run(child), 0);
}

TEST_F(TimeModifiersTest, MoveOncePerFrameHoweverOftenTheyChange)
{
    TimeModifier& modifier = Make("fading");
    modifier.autoUpdate = true;
    // Switching it off and on must not make it count frames twice.
    modifier.SetEnabled(false);
    modifier.SetEnabled(true);
    Settle(modifier);
    const float before = modifier.GetLocalTime();
    for (int i = 0; i < 8; ++i) {
        World::Frame(0.125f);
        // Ends each frame at scale 1. Neither the changes nor the repeated questions may add time,
        // so eight frames make exactly 1 s.
        for (const float scale : {2.f, 0.5f, 1.f}) {
            modifier.SetTimeScale(scale);
            modifier.CalculateValues();
        }
    }
    EXPECT_EQ(modifier.GetLocalTime() - before, 1);
}

TEST_F(TimeModifiersTest, StayWhereTheyAreSetForOneFrame)
{
    TimeModifier& modifier = Make("set");
    modifier.SetAutoUpdate(true);
    modifier.clampStartTime = 10;
    Settle(modifier);
    // Local time counts from the start of the window: 10 + 5 = 15. The next frame still shows this
    // value, so a time that was set is seen once before the clock goes on.
    modifier.SetLocalTime(5);
    EXPECT_EQ(modifier.GetTime(), 15);
    World::Frame(0.125f);
    EXPECT_EQ(modifier.GetTime(), 15);
    World::Frame(0.125f);
    World::Frame(0.125f);
    EXPECT_GT(modifier.GetTime(), 15);
}

TEST_F(TimeModifiersTest, CountRealSecondsOrLimitLongFrames)
{
    TimeModifier& realtime = Make("realtime");
    realtime.EnableRealtimeUpdate(true);
    TimeModifier& limited = Make("limited");
    limited.inheritMethod = InheritMethods::Local;
    limited.deltaTimeMode = TimeModifier::DeltaTimeModes::Clamp;
    Settle(realtime);
    Settle(limited);
    // Frames of 0.125 s are cut to 1/15 s, so eight of them make 8/15 s.
    EXPECT_NEAR(Run(limited), 8 / 15.f, 1e-6);
    // The engine's scale stops the limited clock, but not the one that counts real seconds.
    Time::scale = 0;
    Settle(limited);
    EXPECT_EQ(Run(limited), 0);
    EXPECT_EQ(Run(realtime), 1);

    World::SetPaused(true);
    // The real clock must leave out what passes during a pause. The tolerance below allows for one
    // frame of 0.125 s, but not for the 1000 s.
    Time::unscaledTime += 1000; // Without frames.
    World::SetPaused(false);
    EXPECT_NEAR(Run(realtime), 1, 0.126);
}

TEST_F(TimeModifiersTest, BeginAfterTheirDelayEachTimeAPoolHandsThemOut)
{
    SceneObject& original = SceneObject::CreateTemplate("delayed");
    original.AddComponent<PoolObject>();
    auto& settings = original.AddComponent<TimeModifier>();
    settings.autoUpdate = true;
    settings.startDelay = 0.5f;
    // The second use shows that the time and delay of the first are forgotten. The delay of 0.5 s
    // takes exactly the four frames of the first Run.
    for (int use = 0; use < 2; ++use) {
        SceneObject* instance = ObjectPoolManager::Instantiate(&original);
        auto& modifier = instance->RequireComponent<TimeModifier>();
        EXPECT_EQ(modifier.GetTime(), 0);
        EXPECT_EQ(Run(modifier, 4), 0);
        EXPECT_FALSE(Run(modifier) == 0);
        ObjectPoolManager::Destroy(instance);
    }
}

TEST_F(TimeModifiersTest, AreFoundAboveAnObject)
{
    TimeModifier& above = Make("above");
    const SceneObject& below = SceneObject::Create("below", &above.GetTransform());
    TimeModifierRef reference;
    EXPECT_EQ(&reference.GetTimeModifier(below), &above);
    // The reference has already found this clock. Once it is destroyed, the reference must notice
    // and fall back to the root instead of keeping it.
    World::DestroyImmediate(&above);
    EXPECT_EQ(&reference.GetTimeModifier(below), TimeManager::RootTimeModifier());
}

} // namespace
