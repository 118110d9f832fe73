/*
 * Drives tweens through World::Frame with chosen deltas and compares the steps they report. Record
 * connects a tween to a list of texts, a value with two decimals for each step and "done" at the
 * end. Take empties that list, so an expectation covers what has happened since the last Take. A
 * tween belongs to a scene object, through which it can also be paused and cancelled.
 */
#include "engine/Tween.h"

#include "engine/Log.h"
#include "engine/Time.h"
#include "engine/World.h"

namespace
{

class TweenTest : public testing::Test
{
protected:
    /// Writes down what the tween tells.
    template<class T = float>
    TweenValues<T> Record(TweenValues<T> values)
    {
        values.step = Bind([this](T value) { steps.push_back(fmt::format("{:.2f}", value)); });
        values.done = Bind([this] { steps.push_back("done"); });
        return values;
    }
    std::vector<std::string> Take() { return std::exchange(steps, {}); }

    std::vector<std::string> steps;
    // The comma puts the reset first; an owner created before it would belong to the world that is
    // thrown away.
    SceneObject& owner = (World::Reset(), SceneObject::Create("Owner"));
};

using Steps = std::vector<std::string>;

} // namespace

TEST_F(TweenTest, GoesFromOneValueToTheOther)
{
    Tween tween;
    // The tween starts inside the first frame, to show that this frame's 5 seconds don't count
    // towards its delay.
    World::GetFrameLoop().Find("Input")->update = Bind([&] {
        if (Time::frameCount == 1)
            tween = Tween::Start<float>(owner, Record({.from = 10, .to = 20, .duration = 1, .delay = 0.5f, .time = TweenTime::Real}));
    });
    World::Frame(5); // That time passed before it began.
    World::Frame(0.25f);
    EXPECT_EQ(Take(), Steps{});
    // The delay of 0.5 is used up exactly here, which gives the first step at 10; the next frame
    // gives 10 + 10 * 0.25 = 12.5.
    World::Frame(0.25f);
    World::Frame(0.25f);
    EXPECT_TRUE(tween.IsRunning());
    World::Frame(2);
    EXPECT_EQ(Take(), (Steps{"10.00", "12.50", "20.00", "done"}));
    EXPECT_FALSE(tween.IsRunning());

    Color colour;
    Tween::Start<Color>(owner,
                        {.from = Color::black, .to = {0.3f, 0.7f, 0.1f, 1}, .duration = 0.2f, .step = Bind([&](Color c) { colour = c; })});
    World::Frame(1);
    EXPECT_EQ(colour, Color(0.3f, 0.7f, 0.1f, 1)); // exactly
}

TEST_F(TweenTest, FollowsItsClock)
{
    Time::scale = 0.5f;
    const std::pair<TweenTime, const char*> clocks[] = {{TweenTime::Game, "0.05"}, {TweenTime::Real, "0.10"}, {TweenTime::Manual, "0.30"}};
    // A frame of 0.1 is 0.05 on the scaled clock and 0.1 on the real one, while the manual clock
    // goes by manualDelta.
    for (const auto& [time, expected] : clocks) {
        const Tween tween = Tween::Start<float>(owner, Record({.to = 1, .duration = 1, .time = time}));
        Tween::manualDelta = 0.3f;
        World::Frame(0.1f);
        EXPECT_EQ(Take(), Steps{expected});
        // Left running, it would add its steps to those of the next clock.
        tween.Cancel();
    }
}

TEST_F(TweenTest, BelongsToItsObject)
{
    SceneObject& other = SceneObject::Create("Other");
    Tween::Start<float>(owner, Record({.to = 1, .duration = 1}));
    EXPECT_TRUE(Tween::IsRunning(owner));
    EXPECT_FALSE(Tween::IsRunning(other));
    Tween::Cancel(other);
    // The paused second is as long as the whole tween. The single entry afterwards shows that it
    // wasn't counted, as a tween at its end would have written "done", too.
    Tween::SetPaused(owner, true);
    World::Frame(1);
    EXPECT_EQ(Take(), Steps{});
    EXPECT_TRUE(Tween::IsRunning(owner));
    Tween::SetPaused(owner, false);
    World::Frame(0.1f);
    EXPECT_EQ(Take().size(), 1);
    Tween::Cancel(owner);
    EXPECT_FALSE(Tween::IsRunning(owner));

    Tween::Start<float>(other, Record({.to = 1}));
    // Destroying the object ends the tween with neither a last step nor "done".
    World::DestroyImmediate(&other);
    World::Frame(1);
    EXPECT_EQ(Take(), Steps{});
}

TEST_F(TweenTest, LetsItsCallbacksStartEndAndFail)
{
    const LogCapture log;
    Tween::Start<float>(owner, {.step = Bind([](float) { throw std::runtime_error("broken"); })});
    // Cancelling the owner's tweens from within a step also ends the tween that is calling, so its
    // done isn't called.
    Tween::Start<float>(owner, {.step = Bind([this](float) { Tween::Cancel(owner); }), .done = Bind([this] { steps.push_back("never"); })});
    World::Frame(0.1f);
    EXPECT_TRUE(log.Has("broken", LogLevel::Error));
    // A tween started from done takes its first step in the next frame, and from zero: 0.25 and
    // not 0.35.
    Tween::Start<float>(owner, {.done = Bind([this] { Tween::Start<float>(owner, Record({.to = 1, .duration = 1})); })});
    World::Frame(0.1f);
    EXPECT_EQ(Take(), Steps{});
    World::Frame(0.25f);
    EXPECT_EQ(Take(), Steps{"0.25"});
}

TEST_F(TweenTest, Eases)
{
    // At a quarter of the time, and at three quarters.
    const std::tuple<Ease, float, float> cases[] = {{Ease::Linear, 0.25f, 0.75f},
                                                    {Ease::InQuad, 0.0625f, 0.5625f},
                                                    {Ease::OutQuad, 0.4375f, 0.9375f},
                                                    {Ease::InOutQuad, 0.125f, 0.875f},
                                                    {Ease::InCubic, 0.015625f, 0.421875f},
                                                    {Ease::OutCubic, 0.578125f, 0.984375f},
                                                    {Ease::InOutCubic, 0.0625f, 0.9375f},
                                                    {Ease::InSine, 0.0761205f, 0.6173166f},
                                                    {Ease::OutSine, 0.3826834f, 0.9238795f},
                                                    {Ease::InOutSine, 0.1464466f, 0.8535534f},
                                                    {Ease::InBack, -0.0641366f, 0.1825903f},
                                                    {Ease::OutBack, 0.8174097f, 1.0641366f},
                                                    {Ease::InOutBack, -0.0996818f, 1.0996818f}};
    // In and out curves mirror each other: at a quarter, InQuad gives 0.25 * 0.25 = 0.0625 and
    // OutQuad 1 - 0.75 * 0.75 = 0.4375. The Back curves leave the range from 0 to 1 on their way,
    // but they, too, begin at 0 and end at 1.
    for (const auto& [ease, quarter, threeQuarters] : cases) {
        SCOPED_TRACE(static_cast<int>(ease));
        EXPECT_NEAR(Evaluate(ease, 0), 0, 1e-6f);
        EXPECT_NEAR(Evaluate(ease, 0.25f), quarter, 1e-6f);
        EXPECT_NEAR(Evaluate(ease, 0.75f), threeQuarters, 1e-6f);
        EXPECT_NEAR(Evaluate(ease, 1), 1, 1e-6f);
    }
}
