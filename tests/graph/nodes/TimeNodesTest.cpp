/*
 * Checks nodes that depend on time: clocks, timers and those that play ranges of a timeline.
 * Measure() samples one output frame by frame, with the graph on a GraphController so that
 * World::Frame() moves it. The timeline tests do the same or call test.Step() for the graph and
 * World::Frame() for the timeline, and then compare the notes. Those that play ranges destroy
 * their graph at the end, while the timeline still exists.
 */
#include "engine/Transform.h"
#include "graph/nodes/NodeSettings.h"
#include "graph/runtime/GraphController.h"
#include "tests/graph/TestGraph.h"
#include "tests/timeline/Timelines.h"

using namespace Zub;

namespace
{

using reflect::Value;
using Times = std::vector<float>;

/// What the node tells in each of so many frames, until it is complete.
Times Measure(std::string_view type, std::string_view output, float frame,
              std::initializer_list<std::pair<std::string_view, Value>> defaults = {})
{
    TestGraph test;
    SceneObject::Create("Graph").AddComponent<GraphController>().SetGraph(test.graph);
    GraphNode& node = test.Add(type, defaults);
    test.Begin();
    Times times;
    for (int i = 0; i < 6; ++i) {
        World::Frame(frame);
        // Brings the output up to date with the frame that has just passed.
        node.Initialise();
        // Stored before the check for the end, so the list includes the value at which a timer
        // completes.
        times.push_back(node.FindOutputConnector(output)->GetValue().As<float>());
        // Nodes without an output C run for all six frames.
        if (const auto* complete = node.FindOutputConnector<bool>("C"); complete && complete->Get())
            break;
    }
    return times;
}

TEST(TimeNodes, TellTheTime)
{
    EXPECT_EQ(Measure("GraphNodeTimeDelta", "DT", 0.25f), Times(6, 0.25f));
    EXPECT_EQ(Measure("GraphNodeTimeActive", "AT", 0.25f), (Times{0.25f, 0.5f, 0.75f, 1, 1.25f, 1.5f}));
    // R holds the time at 0 for as long as it is true.
    EXPECT_EQ(Measure("GraphNodeTimeActive", "AT", 0.25f, {{"R", true}}), Times(6, 0));
}

TEST(TimeNodes, TimersRunOnceInLoopsOrToAndFro)
{
    const auto run = [](TimerType type, float frame, int loops, float start, float end) {
        return Measure("GraphNodeTimeTimer", "T", frame, {{"TT", type}, {"LP", loops}, {"TS", start}, {"TE", end}});
    };
    // Four values instead of six, because the timer completes at 1.
    EXPECT_EQ(run(TimerType::Once, 0.25f, 0, 0, 1), (Times{0.25f, 0.5f, 0.75f, 1}));
    EXPECT_EQ(run(TimerType::Once, 0.25f, 0, 1, 0), (Times{0.75f, 0.5f, 0.25f, 0}));
    EXPECT_EQ(run(TimerType::Once, 0, 0, 0, 1), Times(6, 0)) << "It doesn't end before it has begun.";
    // The time of 0.5625 in the third frame is past two loops of 0.25, so the timer completes and
    // shows its end, not the remainder 0.0625.
    EXPECT_EQ(run(TimerType::Loop, 0.1875f, 2, 0, 0.25f), (Times{0.1875f, 0.125f, 0.25f}));
    // Without a number of loops it goes on for ever. In the fourth frame the time is 0.75, an
    // exact multiple of 0.25, and that shows the end rather than the start.
    EXPECT_EQ(run(TimerType::Loop, 0.1875f, 0, 0, 0.25f), (Times{0.1875f, 0.125f, 0.0625f, 0.25f, 0.1875f, 0.125f}));
    // One loop is the way there and back, 0.5 in all. At 0.375 the timer is on its way back at
    // 0.125, and at 0.5625 it is over and rests at its start.
    EXPECT_EQ(run(TimerType::PingPong, 0.1875f, 1, 0, 0.25f), (Times{0.1875f, 0.125f, 0}));
    // At 0.9375 the second round is 0.4375 old, which leaves 0.0625 on the way back.
    EXPECT_EQ(run(TimerType::PingPong, 0.1875f, 0, 0, 0.25f), (Times{0.1875f, 0.125f, 0.0625f, 0.25f, 0.0625f, 0.125f}));
}

TEST(TimeNodes, RangesOfATimelineArePlayedOneAfterAnother)
{
    TestGraph test;
    SceneObject::Create("Graph").AddComponent<GraphController>().SetGraph(test.graph);
    TimelineController& timeline = MakeTimeline(2);
    AddRange(timeline, "In", 0, 1, TimelineRange::EndAction::Pause);
    AddRange(timeline, "Out", 1, 2, TimelineRange::EndAction::Pause);
    AddEvent(AddThread(timeline, 0.5f, 0.6f, "Bell"), {TimelineEvent::EventTypes::OnStartTime});
    timeline.GetSceneObject().SetActive(true);

    const Value reference = Ref<TimelineController>(&timeline);
    GraphNode& enabled = test.Add("GraphNodeEventOnEnable");
    GraphNode& in = test.Add("GraphNodeTimelinePlayRange", {{"TL", reference}, {"TR", std::string("In")}});
    GraphNode& out = test.Add("GraphNodeTimelinePlayRange", {{"TL", reference}, {"TR", std::string("Out")}});
    GraphNode& bell = test.Add("GraphNodeEventEventFlow", {{"EV", std::string("Bell")}});
    const auto note = [&](GraphNode& node, std::string_view output, const char* text) {
        GraphNode& added = test.Add("TestNote", {{"TXT", std::string(text)}});
        test.Wire(node, output, added, "EX");
        // Gives back the output of the note, so that a path can go on behind it.
        return added.FindOutputConnector("EX");
    };
    test.Wire(enabled, "EX", in, "EXI");
    // The second range starts only when the path of the first one has come out and been noted.
    note(in, "EXO", "in")->AddConnection(*out.FindInputConnector("EXI"));
    note(out, "EXO", "out");
    test.Wire(in, "EVF", bell, "EVF");
    note(bell, "EX", "bell");
    test.Begin();
    // Switching the controller off and on again after Begin() sets off the OnEnable event that
    // starts the chain.
    test.graph->GetController()->SetEnabled(false);
    test.graph->GetController()->SetEnabled(true);
    const auto play = [](int frames) {
        while (frames-- > 0)
            World::Frame(0.2f);
        return TestGraph::TakeNotes();
    };
    // Five frames of 0.2 seconds reach the bell at 0.5, but the end of the range is noted in the
    // next five. The groups of frames only bound when a note comes, they don't fix its frame.
    EXPECT_EQ(play(5), "bell0 ");
    EXPECT_EQ(play(5), "in0 ");
    EXPECT_EQ(play(3), "") << "The second range takes its time, too.";
    EXPECT_EQ(play(5), "out0 ");
    test.graph->Destroy();
    // The nodes listen to the timeline through this callback. None may remain once their graph is
    // gone.
    EXPECT_TRUE(timeline.eventCallback.IsEmpty());
}

TEST(TimeNodes, ARangeIsOverWhenAnotherOneTakesItsPlace)
{
    TestGraph test;
    TimelineController& timeline = MakeTimeline(10);
    AddRange(timeline, "In", 0, 4, TimelineRange::EndAction::Pause);
    AddRange(timeline, "Out", 4, 10, TimelineRange::EndAction::Pause);
    timeline.GetSceneObject().SetActive(true);
    const Value reference = Ref<TimelineController>(&timeline);
    GraphNode& in = test.Add("GraphNodeTimelinePlayRange", {{"TL", reference}, {"TR", std::string("In")}});
    GraphNode& out = test.Add("GraphNodeTimelinePlayRange", {{"TL", reference}, {"TR", std::string("Out")}});
    // Holds the second range back for two seconds, which at steps of 0.5 is until step 6.
    GraphNode& wait = test.Add("GraphNodeFlowYield", {{"TM", 2.f}});
    test.Wire(in, "EXO", test.Add("TestNote", {{"TXT", std::string("in")}}), "EX");
    test.Wire(test.Add("TestBegin"), "EX", wait, "EX");
    test.Wire(wait, "EX", out, "EXI");
    test.Begin();
    // The timeline moves by 2.4 seconds in all, less than the 4 of the first range. Its end can
    // thus come only from the other range taking over.
    for (int i = 0; i < 8; ++i) {
        test.Step(0.5f);
        World::Frame(0.3f);
    }
    // Noted once, although paths arrive at the second range in steps 7 and 8 as well.
    EXPECT_EQ(TestGraph::TakeNotes(), "in0 ");
    test.graph->Destroy();
}

TEST(TimeNodes, ARangeIsHeardByWhoPlaysItThoughOthersBeginAnew)
{
    TestGraph test;
    TimelineController& timeline = MakeTimeline(10);
    AddRange(timeline, "In", 0, 4, TimelineRange::EndAction::Pause);
    AddEvent(AddThread(timeline, 1, 2, "Bell"), {TimelineEvent::EventTypes::OnStartTime});
    timeline.GetSceneObject().SetActive(true);
    const Value reference = Ref<TimelineController>(&timeline);
    GraphNode& in = test.Add("GraphNodeTimelinePlayRange", {{"TL", reference}, {"TR", std::string("In")}});
    GraphNode& bell = test.Add("GraphNodeEventEventFlow", {{"EV", std::string("Bell")}});
    // Names a range that this timeline wasn't given, so it has nothing to play and must not
    // disturb the one that has.
    GraphNode& other = test.Add("GraphNodeTimelinePlayRange", {{"TL", reference}, {"TR", std::string("None")}});
    test.Wire(in, "EVF", bell, "EVF");
    test.Wire(bell, "EX", test.Add("TestNote", {{"TXT", std::string("bell")}}), "EX");
    test.Begin();
    // The bell at 1 second is passed in the fourth frame, at 1.2, when the other node has already
    // begun anew several times.
    for (int i = 0; i < 8; ++i) {
        test.Step(0.3f);
        other.Initialise(); // As a path does that begins anew in each frame.
        World::Frame(0.3f);
    }
    EXPECT_EQ(TestGraph::TakeNotes(), "bell0 ");
    test.graph->Destroy();
}

} // namespace
