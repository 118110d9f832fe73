// Random timelines, played in every way at once: whatever happens, exactly those threads are active whose span holds the time.
#include <gtest/gtest.h>

#include "core/Rand.h"
#include "tests/timeline/Timelines.h"

namespace
{

using ClampModes = TimeModifier::ClampModes;
using EndAction = TimelineRange::EndAction;

// Builds a timeline from a seed and then plays and disturbs it. Every choice comes from one
// generator, so a seed repeats its run; adding, removing or moving a draw changes what all seeds
// stand for.
class RandomTimeline : public std::enable_shared_from_this<RandomTimeline>
{
public:
    explicit RandomTimeline(std::uint64_t seed) : random(seed), length(random.RandomFloat(0.5f, 8)), timeline(MakeTimeline(length))
    {
        timeline.onEndAction = random.RandomInt(2) ? TimelineController::OnEndActionType::none : TimelineController::OnEndActionType::Pause;
        // Goes on past the count until there is a thread, because ranges and jumps add none and
        // Step picks from the threads by index.
        for (int count = random.RandomInt(1, 12); count > 0 || threads.empty(); --count)
            AddRandomThread();
        timeline.GetTimeModifierComponent().clampMode = static_cast<ClampModes>(random.RandomInt(4));
    }

    // Adds listeners at random, so that many seeds also play without some or all of them. The
    // timeline is activated last, so its listeners are in place for whatever activation itself
    // tells.
    void Start()
    {
        if (random.RandomInt(2))
            timeline.eventCallback.Add(Bind<&RandomTimeline::AnswerEvent>(this));
        if (random.RandomInt(4) == 0)
            timeline.jumpCallback.Add(Bind<&RandomTimeline::AnswerJump>(this));
        if (random.RandomInt(4) == 0)
            timeline.rangeCallback.Add(Bind<&RandomTimeline::HearOfRange>(this));
        timeline.GetSceneObject().SetActive(true);
    }

    /// What was done, for the report.
    std::string Step()
    {
        std::string done;
        // The cases cover 0 to 5 of the 12 numbers, so about half of the steps just let a frame
        // pass.
        switch (random.RandomInt(12)) {
        case 0:
            timeline.SetTime(RandomTime());
            done = "set the time, ";
            break;
        case 1:
            // The number may be one too high: with three ranges, "range3" is unknown, and asking
            // for it must do no harm.
            timeline.PlayRange(fmt::format("range{}", random.RandomInt(rangeCount + 1)));
            done = "played a range, ";
            break;
        case 2:
            timeline.PlayRange(RandomTime(), length, static_cast<EndAction>(random.RandomInt(3)));
            done = "played from some time, ";
            break;
        case 3:
            // A negative scale plays backward.
            timeline.GetTimeModifierComponent().SetTimeScale(random.RandomFloat(-2, 2));
            done = "changed the speed, ";
            break;
        case 4:
            if (TimelineThread* thread = threads[random.RandomInt(static_cast<int>(threads.size()))])
                thread->SetIsHidden(!thread->GetIsHidden());
            done = "hid or showed a thread, ";
            break;
        case 5:
            // No frame passes in between, so the timeline has to find its threads again in the
            // state it left them.
            timeline.SetEnabled(false);
            timeline.SetEnabled(true);
            done = "enabled it again, ";
            break;
        default:
            break;
        }
        // One frame in ten may last up to 10 s, longer than the longest timeline of 8 s, and so
        // may cross all spans at once.
        const float seconds = random.RandomInt(10) ? random.RandomFloat(0, 0.2f) : random.RandomFloat(0, 10);
        World::Frame(seconds);
        return fmt::format("{}{} s to {}", done, seconds, timeline.GetTime());
    }

    void ExpectActiveThreads()
    {
        // At its very end a timeline still shows what lasts until then. In one of 4 s, a thread
        // from 3 to 4 is expected to be active at time 4, which is looked up as 3.9999.
        const float shown = std::clamp(timeline.GetTime(), 0.f, length - 0.0001f);
        for (TimelineThread* thread : threads)
            EXPECT_EQ(thread->GetSceneObject().IsActiveSelf(), thread->GetThreadAnimation()->IsActiveAt(shown))
                << thread->GetStartTime() << " to " << thread->GetEndTime();
    }

private:
    /// Often several threads share a time, or last until the end.
    float RandomTime() { return std::min(std::round(random.RandomFloat(length + 0.5f) * 4) / 4, length); }

    void AddRandomThread()
    {
        // Both times need names: std::minmax returns references to its arguments, which would
        // dangle if these were temporary values.
        const float a = RandomTime();
        const float b = RandomTime();
        const auto [start, end] = std::minmax(a, b);
        switch (random.RandomInt(6)) {
        case 0:
            // Numbers the ranges from 0 without gaps, which the names drawn in Step and Disturb
            // count on.
            AddRange(timeline, fmt::format("range{}", rangeCount++), start, end, static_cast<EndAction>(random.RandomInt(3)));
            break;
        case 1:
            AddJump(timeline, static_cast<TimelineJump::JumpType>(random.RandomInt(2)), start, end, random.RandomInt(-1, 3));
            break;
        default:
            threads.push_back(&AddThread(timeline, start, end));
            if (random.RandomInt(2))
                AddEvent(*threads.back(), {TimelineEvent::EventTypes::OnEnable, TimelineEvent::EventTypes::OnDisable,
                                           TimelineEvent::EventTypes::OnStartTime, TimelineEvent::EventTypes::OnEndTime});
        }
    }

    TimelineEventCallbackData::ReturnType AnswerEvent(const TimelineEventCallbackData& /*data*/)
    {
        Disturb();
        // The answer is 0 in 17 of 20 calls: in four of five at once, and in a quarter of the
        // others.
        return static_cast<TimelineEventCallbackData::ReturnType>(random.RandomInt(5) ? 0 : random.RandomInt(4));
    }
    TimelineJumpCallbackData::ReturnType AnswerJump(const TimelineJumpCallbackData& /*data*/)
    {
        Disturb();
        return static_cast<TimelineJumpCallbackData::ReturnType>(random.RandomInt(4));
    }
    void HearOfRange(const TimelineRangeCallbackData& /*data*/) { Disturb(); }

    /// Listeners may do anything while they are called.
    void Disturb()
    {
        // Three numbers of 50 act. These calls may reach the listeners again and so come back
        // here; the low odds keep such nesting short.
        switch (random.RandomInt(50)) {
        case 0:
            timeline.PlayRange("range0", random.RandomInt(2) == 0);
            break;
        case 1:
            timeline.SetTime(RandomTime());
            break;
        case 2:
            timeline.SetEnabled(false);
            timeline.SetEnabled(true);
            break;
        default:
            break;
        }
    }

    // Has to be declared before the length, which is drawn from it, and the length before the
    // timeline, which is made with it.
    Rand::RandClass random;
    const float length;
    TimelineController& timeline;
    std::vector<Ref<TimelineThread>> threads;
    int rangeCount = 0;
};

TEST(RandomTimelinesTest, ActivateExactlyTheThreadsWhoseSpanHoldsTheTime)
{
    // Stops at the first failure, since a timeline that has gone wrong once would fail in many
    // later steps too. The trace names the seed and step to repeat.
    for (int seed = 1; seed <= 200 && !testing::Test::HasFailure(); ++seed) {
        World::Reset();
        const auto timeline = std::make_shared<RandomTimeline>(seed);
        timeline->Start();
        for (int step = 0; step < 200 && !testing::Test::HasFailure(); ++step) {
            const std::string done = timeline->Step();
            SCOPED_TRACE(fmt::format("Seed {}, step {}: {}", seed, step, done));
            timeline->ExpectActiveThreads();
        }
    }
    // Leaves nothing of the last timeline to the tests that follow.
    World::Reset();
}

} // namespace
