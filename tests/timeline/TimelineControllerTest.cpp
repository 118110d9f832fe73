/*
 * Plays small timelines frame by frame and checks events, jumps, ranges, pauses, pooling and
 * copies. A test builds its timeline while it is inactive; Start then activates it, and Run moves
 * it on by eighths of a second. A Diary listens and writes down what it is told, and Read empties
 * it, so each check sees what came since the last one. The Diary can also hold the timeline or
 * start another range from within a callback, which tests listeners that interfere.
 */
#include <gtest/gtest.h>

#include "core/ObjectPoolManager.h"
#include "tests/timeline/Timelines.h"

namespace
{

using EndAction = TimelineRange::EndAction;
using EventTypes = TimelineEvent::EventTypes;
using JumpType = TimelineJump::JumpType;
using OnEndActionType = TimelineController::OnEndActionType;

/// What a timeline tells its listeners, as text.
class Diary : public std::enable_shared_from_this<Diary>
{
public:
    explicit Diary(TimelineController& timeline) : timeline(timeline) {}
    static std::shared_ptr<Diary> Begin(TimelineController& timeline)
    {
        // The caller has to keep the result for as long as it wants to listen and read.
        const auto diary = std::make_shared<Diary>(timeline);
        timeline.eventCallback.Add(Bind<&Diary::WriteEvent>(diary.get()));
        timeline.rangeCallback.Add(Bind<&Diary::WriteRange>(diary.get()));
        return diary;
    }

    std::string Read() { return std::exchange(text, {}); }

    TimelineEventCallbackData::ReturnType answer = TimelineEventCallbackData::ReturnType::Continue;
    // The range that WriteRange starts at the next completion; empty for none. It is used up by
    // that.
    std::string rangeAfterCompletion;

private:
    TimelineEventCallbackData::ReturnType WriteEvent(const TimelineEventCallbackData& data)
    {
        // The value of the event type is the index, so the order has to match the enumerators.
        constexpr std::array names{"on", "off", "start", "end"};
        text += fmt::format("{} {}. ", data.GetTimelineEvent()->GetName(), names[static_cast<int>(data.eventType)]);
        return answer;
    }
    void WriteRange(const TimelineRangeCallbackData& data)
    {
        if (data.callbackType == TimelineRangeCallbackData::CallbackTypes::OnUpdate)
            return;
        // Written before the time is set, which may itself call listeners. The name of the next
        // range is taken out before it is played, so a completion during that call cannot start it
        // again.
        text += fmt::format("{} complete. ", data.thread->GetName());
        timeline.SetTime(0); // Again outside the range.
        if (!rangeAfterCompletion.empty())
            timeline.PlayRange(std::exchange(rangeAfterCompletion, {}));
    }

    TimelineController& timeline;
    std::string text;
};

class TimelineControllerTest : public testing::Test
{
protected:
    TimelineControllerTest() { World::Reset(); }

    // The first frame has no length, so the second does not move the timeline yet. After this it
    // stands where it began, and Run(8) takes it 1 s further.
    static void Start(TimelineController& timeline)
    {
        timeline.GetSceneObject().SetActive(true);
        World::Frame(0);      // It shows where it begins,
        World::Frame(0.125f); // and moves by the length of the frame before.
    }
    static void Run(int eighths)
    {
        for (int i = 0; i < eighths; ++i)
            World::Frame(0.125f);
    }
};

TEST_F(TimelineControllerTest, TellsWhatHappensInItsOrder)
{
    TimelineController& timeline = MakeTimeline(4);
    for (const auto& [name, start, end] : {std::tuple("late", 1.f, 2.f), std::tuple("early", 0.f, 1.f), std::tuple("short", 1.01f, 1.02f)})
        AddEvent(AddThread(timeline, start, end, name),
                 {EventTypes::OnEnable, EventTypes::OnDisable, EventTypes::OnStartTime, EventTypes::OnEndTime});
    const auto diary = Diary::Begin(timeline);
    Start(timeline);
    EXPECT_EQ(diary->Read(), "early start. early on. ");
    Run(6);
    EXPECT_EQ(diary->Read(), "");
    Run(4);
    // At second 1 one thread ends and the other begins: starts are told before ends, and "off"
    // before "on". The short thread lies between two frames, at 1 and 1.125, so its start and end
    // are told although it is never shown.
    EXPECT_EQ(diary->Read(), "late start. early end. early off. late on. short start. short end. ");
    // A time that is set skips what lies between. The thread goes off, but its end is not told.
    timeline.SetTime(3);
    Run(1);
    EXPECT_EQ(diary->Read(), "late off. ");
    timeline.GetTimeModifierComponent().SetTimeScale(-1);
    // These 3.5 s are enough to go from 3 back to 0. Backward, a thread is entered by its end and
    // left by its start. The early one stays on, because the timeline rests at 0.
    Run(28);
    EXPECT_EQ(diary->Read(), "late end. late on. short end. short start. early end. late start. late off. early on. early start. ");
}

TEST_F(TimelineControllerTest, LosesNoEventWhereALoopBegins)
{
    TimelineController& timeline = MakeTimeline(4);
    AddRange(timeline, "loop", 1, 2, EndAction::Loop);
    AddEvent(AddThread(timeline, 1.01f, 1.5f, "event"), {EventTypes::OnStartTime});
    const auto diary = Diary::Begin(timeline);
    timeline.PlayRange("loop");
    Start(timeline);
    int heard = 0;
    // Some 9.9 s in a loop of 1 s make ten passes. The event lies just 0.01 s after the start, so
    // a step from 1.95 would land at 1.05, already behind it; it has to be told all the same.
    for (int i = 0; i < 99; ++i) {
        World::Frame(0.1f);
        heard += !diary->Read().empty();
    }
    EXPECT_EQ(heard, 10);
}

TEST_F(TimelineControllerTest, JumpsAsOftenAsItShould)
{
    TimelineController& timeline = MakeTimeline(10);
    AddJump(timeline, JumpType::Backward, 1, 2, 2);
    AddJump(timeline, JumpType::Forward, 3, 5, -1);
    AddEvent(AddThread(timeline, 1.5f, 1.6f, "section"), {EventTypes::OnStartTime});
    AddEvent(AddThread(timeline, 4, 4.5f, "skipped"), {EventTypes::OnStartTime});
    AddEvent(AddThread(timeline, 6, 7, "rest"), {EventTypes::OnStartTime});
    const auto diary = Diary::Begin(timeline);
    Start(timeline);
    // The section from 1 to 2 plays once and is repeated twice, so second 3 is reached after 5 s.
    // The forward jump, whose count of -1 sets no limit, leads to 5, and the remaining 2.5 s pass
    // the start at 6.
    Run(60);
    EXPECT_EQ(diary->Read(), "section start. section start. section start. rest start. ");
}

TEST_F(TimelineControllerTest, PlaysRangesByTheirEndActions)
{
    TimelineController& timeline = MakeTimeline(4);
    timeline.defaultRangeIdentifer = "first";
    AddRange(timeline, "pause", 3, 4, EndAction::Pause);
    TimelineRange& second = AddRange(timeline, "second", 2, 3, EndAction::Pause);
    // The second range follows when this one is complete, so the timeline goes from 1 straight to
    // 2.
    AddRange(timeline, "first", 0, 1, EndAction::Continue).endPlayRange = &second;
    TimelineThread& last = AddThread(timeline, 3.5f, 4);
    Start(timeline);
    EXPECT_STREQ(timeline.GetActiveRange()->identifier.c_str(), "first");
    Run(10);
    EXPECT_STREQ(timeline.GetActiveRange()->identifier.c_str(), "second");
    // The range that follows has also replaced the default named above.
    EXPECT_EQ(timeline.GetDefaultRange(), &second);
    // These 1.5 s would lead beyond 3, but a range that pauses stops exactly at its end.
    Run(12);
    EXPECT_EQ(timeline.GetTime(), 3);
    EXPECT_TRUE(timeline.IsEndPaused());
    EXPECT_TRUE(timeline.RangeComplete("second"));

    // An unknown name changes nothing: the timeline goes on resting.
    EXPECT_FALSE(timeline.PlayRange("unknown"));
    EXPECT_TRUE(timeline.IsEndPaused());
    EXPECT_TRUE(timeline.PlayRange("pause", true));
    EXPECT_FALSE(timeline.IsEndPaused());
    Run(12);
    EXPECT_TRUE(timeline.RangeComplete("pause"));
    EXPECT_TRUE(last.GetSceneObject().IsActive()); // At the very end of the timeline, too.
}

TEST_F(TimelineControllerTest, RepeatsRangesAtItsEndForever)
{
    TimelineController& timeline = MakeTimeline(2);
    AddRange(timeline, "loop", 1, 2, EndAction::Loop);
    TimelineRange& chain = AddRange(timeline, "chain", 1, 2, EndAction::Continue);
    chain.endPlayRange = &chain;
    Start(timeline);
    constexpr float step = 0.099995f; // Soon it comes so close to the end that the timeline would rest.
    // Both ranges end where the timeline does, and there repeating has to win over resting. The
    // 1000 frames make about 100 rounds, so that many different distances to the end are met.
    for (const std::string range : {"loop", "chain"}) {
        World::Frame(step);
        timeline.PlayRange(range);
        for (int i = 0; i < 1000; ++i) {
            World::Frame(step);
            ASSERT_FALSE(timeline.IsEndPaused()) << range;
        }
    }
}

TEST_F(TimelineControllerTest, LetsListenersDecideWhatFollowsARange)
{
    TimelineController& timeline = MakeTimeline(4);
    AddRange(timeline, "one", 1, 2, EndAction::Continue);
    AddRange(timeline, "two", 3, 4, EndAction::Loop);
    const auto diary = Diary::Begin(timeline);
    timeline.PlayRange("one");
    Start(timeline);
    // Set after the start, so that it answers the completion of "one". The listener's choice must
    // outlast both its own SetTime(0) and the range's end action.
    diary->rangeAfterCompletion = "two";
    Run(9);
    EXPECT_EQ(diary->Read(), "one complete. ");
    ASSERT_TRUE(timeline.GetActiveRange());
    EXPECT_EQ(timeline.GetActiveRange()->identifier, "two");
    // Leaving a range by setting the time completes it at once, without a frame. No further range
    // is named by now, so none is active afterwards.
    timeline.SetTime(0.5f);
    EXPECT_EQ(diary->Read(), "two complete. ");
    EXPECT_FALSE(timeline.GetActiveRange());
}

TEST_F(TimelineControllerTest, WaitsForAListenerButNotForOneThatIsGone)
{
    TimelineController& timeline = MakeTimeline(4);
    AddEvent(AddThread(timeline, 0, 1, "event"), {EventTypes::OnEndTime});
    for (const bool isListenerGone : {false, true}) {
        const auto diary = Diary::Begin(timeline);
        // Takes the second round back to the beginning, as the first one left the timeline running
        // past 1.
        timeline.GetSceneObject().SetActive(false);
        timeline.SetTime(0);
        Start(timeline);
        diary->answer = TimelineEventCallbackData::ReturnType::Pause;
        // Without the answer, 1.5 s would lead to 1.5. The timeline is held at exactly 1, the time
        // of the event, and is expected to ask again until it may go on.
        Run(12);
        EXPECT_EQ(timeline.GetTime(), 1);
        EXPECT_TRUE(timeline.IsEndPaused());
        if (isListenerGone)
            timeline.eventCallback.Clear();
        else
            diary->answer = TimelineEventCallbackData::ReturnType::Continue;
        Run(4);
        EXPECT_GT(timeline.GetTime(), 1);
        // The diary ends with this round, so its callbacks are removed while it still exists, and
        // the next round has a single listener.
        timeline.eventCallback.Clear();
        timeline.rangeCallback.Clear();
    }
}

TEST_F(TimelineControllerTest, CanBePreparedBeforeItIsActive)
{
    auto& above = SceneObject::Create("above").AddComponent<TimeModifier>();
    TimelineController& timeline = MakeTimeline(4);
    timeline.GetTransform().SetParent(&above.GetTransform());
    AddRange(timeline, "range", 2, 3, EndAction::Pause);
    const TimelineThread& thread = AddThread(timeline, 2, 3);
    EXPECT_TRUE(timeline.PlayRange("range"));
    // Preparing the timeline must not set the clock above it going.
    EXPECT_EQ(above.GetLocalTime(), 0);
    // Time that passes while the timeline is inactive must not use up the range.
    Run(8);
    timeline.forceUpdateOnEnable = true;
    // No frame follows: with forceUpdateOnEnable, activation alone has to show the thread at
    // second 2.
    timeline.GetSceneObject().SetActive(true);
    EXPECT_TRUE(thread.GetSceneObject().IsActive());
    EXPECT_EQ(timeline.GetTime(), 2);
}

TEST_F(TimelineControllerTest, ShowsAndHidesThreadsAlsoWhileItRests)
{
    TimelineController& timeline = MakeTimeline(1);
    TimelineThread& thread = AddThread(timeline, 0, 1);
    Start(timeline);
    Run(10);
    EXPECT_TRUE(timeline.IsEndPaused());
    // Hides and then shows the thread again. Time stands still meanwhile, so the timeline cannot
    // wait for a moving clock to notice the change.
    for (const bool isHidden : {true, false}) {
        thread.SetIsHidden(isHidden);
        Run(1);
        EXPECT_NE(thread.GetSceneObject().IsActive(), isHidden);
    }
}

TEST_F(TimelineControllerTest, GoesBackToItsPoolAndBeginsAnew)
{
    TimelineController& original = MakeTimeline(2);
    original.onEndAction = OnEndActionType::Destroy;
    original.defaultRangeIdentifer = "range";
    // Ends at 3, beyond the timeline's own 2 s, so the end of the timeline comes first and its end
    // action takes effect.
    AddRange(original, "range", 1, 3, EndAction::Continue);
    AddThread(original, 1, 2, "thread");
    original.GetSceneObject().AddComponent<PoolObject>();
    const SceneObject& prefab = World::CopyTemplate(original.GetSceneObject());
    for (int use = 0; use < 3; ++use) {
        const SceneObject* instance = ObjectPoolManager::Instantiate(&prefab);
        Run(4);
        // The thread was added last and so is the last child. It is active because the default
        // range begins at 1, where the thread does.
        const Transform* thread = instance->GetTransform().GetChildren().back();
        EXPECT_TRUE(thread->GetSceneObject().IsActive());
        Run(8);
        EXPECT_FALSE(instance->IsActive());
        // A single instance serves all three uses, so each has to begin anew despite what the one
        // before left behind.
        EXPECT_EQ(ObjectPoolManager::GetPool(prefab)->PoolInstances().size(), 1);
    }
}

TEST_F(TimelineControllerTest, SurvivesLoopsWithoutLength)
{
    TimelineController& timeline = MakeTimeline(4);
    const TimelineThread& thread = AddThread(timeline, 1, 2);
    // One long frame holds very many rounds of such short loops, and no number of rounds fills it
    // at length 0. The frame has to end anyway, with the time still near 1, where the thread is
    // active.
    for (const float length : {0.f, 1e-7f, 1e-3f}) {
        timeline.PlayRange(1, 1 + length, EndAction::Loop);
        Start(timeline);
        World::Frame(10);
        World::Frame(10);
        EXPECT_TRUE(thread.GetSceneObject().IsActive()) << length;
    }
}

TEST_F(TimelineControllerTest, GivesACopiedThreadAnAnimationOfItsOwn)
{
    TimelineController& timeline = MakeTimeline(7);
    TimelineThread& thread = AddThread(timeline, 1, 2);
    TimelineAnimationProperty& property = thread.GetThreadAnimation()->animationProperties.emplace_back();
    // Points at the thread's own transform. In a copy this has to become the copy's transform, or
    // both would move the same object.
    property.propertyObject = &thread.GetTransform();
    TimelineThread& copy = World::Instantiate(thread, &timeline.GetTransform());
    // Refers to an element of the timeline's list of animations, so it must not be used after the
    // AddThread below, which may move them.
    const TimelineThreadAnimation& animation = *copy.GetThreadAnimation();
    EXPECT_NE(copy.threadID, thread.threadID);
    EXPECT_EQ(animation.startTime, 1);
    EXPECT_EQ(animation.animationProperties[0].propertyObject, &copy.GetTransform());
    EXPECT_EQ(thread.GetThreadAnimation()->animationProperties[0].propertyObject, &thread.GetTransform());
    EXPECT_EQ(AddThread(timeline, 3, 4).threadID, copy.threadID + 1);

    // A copy of the whole timeline keeps all numbers.
    auto& wholeCopy = World::Instantiate(timeline);
    // Three animations: the thread, its copy and the one added for the check of the numbers.
    // Copied threads must find them in the list of the new timeline, not in the original's.
    EXPECT_EQ(wholeCopy.threadAnimations.size(), 3);
    EXPECT_EQ(wholeCopy.threadAnimations[0].threadComponent->GetThreadAnimation(), wholeCopy.threadAnimations.data());
}

TEST(TimelineAnimationCurveTest, HashesLikeTheFiles)
{
    // The hash is pinned to one number, so a change in how keys are read or combined shows up
    // here. The time -0 equals 0 but has other bits, so hashing by value and by bits would differ.
    const AnimationCurve curve{.keys = {{.time = -0.f, .value = 1, .tangentMode = 3}, {.time = 2, .value = -2, .inTangent = 1.5f}}};
    EXPECT_EQ(TimelineAnimationCurve::GenerateHashCode(curve), -1135099978);
}

} // namespace
