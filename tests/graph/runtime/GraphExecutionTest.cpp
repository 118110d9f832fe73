/*
 * Runs small graphs step by step and compares the notes that their nodes write with the expected
 * order and values. The node types defined here each do one special thing, such as breaking a
 * loop, spawning paths, restarting the graph or waiting, and the tests wire them to begin, note
 * and counter nodes. A note is its text followed by the value at "VAL", so "first1 " shows both
 * when a path passed and what it read. The last tests build circles, huge loops and very long
 * chains, and expect a step to end all the same.
 */
#include "engine/Log.h"
#include "graph/runtime/Calculation.h"
#include "graph/runtime/GraphEvents.h"
#include "tests/graph/TestGraph.h"

using namespace Zub;

namespace
{

// Ends the innermost loop when its condition holds, and otherwise lets the path go on at "EX".
// After a break the flow continues at the loop's own exit "EXC", so this node must end its path
// itself.
class Breaker final : public FlowNode
{
    Next Execute(float /*timeStep*/) override
    {
        if (condition)
            GetGraph().BreakExecutionNodeOnStack(*this);
        return condition ? Next::End : then;
    }

    Input<bool> condition{"CON"};
    FlowOutput then{"EX"};
};

class Spawner final : public FlowNode
{
    Next Execute(float /*timeStep*/) override
    {
        // The first output is asked for twice, yet the test expects one run of it: a request for a
        // path that is already spawned adds none.
        for (const FlowOutput* output : {&first, &second, &first})
            GetGraph().SpawnExecutionPath(*output);
        return Next::End;
    }

    FlowOutput first{"EX1"};
    FlowOutput second{"EX2"};
};

/// Lets through what comes in at "EX", unless something has come in at "EXC".
class Gate final : public FlowNode
{
    Next Execute(float /*timeStep*/) override
    {
        // Once closed it stays so, as nothing here resets the flag. IsTaken is about the entry by
        // which this path came in, so a later path at "EX" is stopped by the flag alone.
        isClosed = isClosed || close.IsTaken();
        return isClosed ? Next::End : then;
    }

    FlowInput close{"EXC"};
    FlowOutput then{"EX"};
    bool isClosed = false;
};

class Restart final : public FlowNode
{
    Next Execute(float /*timeStep*/) override
    {
        // The graph starts over while its step is under way, so the output returned below is no
        // longer followed.
        GetGraph().Initialise(true);
        return then;
    }

    FlowOutput then{"EX"};
};

/// Sends an event each time, and waits until it is told to go on.
class Sender final : public FlowNode
{
    Next Execute(float /*timeStep*/) override
    {
        // Sent before the condition is read, so the step that ends the wait sends an event too.
        events.BroadcastEvent("Tick");
        return done ? then : Next::Wait;
    }

    Input<bool> done{"DON"};
    FlowOutput then{"EX"};
    EventOutput events{"EVO"};
};

/// Counts events since it was initialised.
class Receiver final : public GraphNode, public IGraphNodeEventProcessor
{
public:
    void Initialise() override
    {
        GraphNode::Initialise();
        // The count lives in the output itself and has to be reset there.
        count = 0;
    }
    void ProcessEvent(const GraphEventPacket& /*packet*/) override { count = count.Get() + 1; }

private:
    EventInput events{"Tick"};
    Output<float> count{"OUT", "", "", 0, ConnectorFlags::DoNotProcess};
};

/// Tells how often it was asked.
class Asked final : public GraphNode
{
    // Called at each reading of the output, so a test's own look at the value counts too.
    std::int32_t Count() { return ++count; }

    LiveOutput<std::int32_t> times{"OUT", "", "", Ask<&Asked::Count>};
    std::int32_t count = 0;
};

const NodeType nodes[] = {
    Node<Asked>("TestAsked", ""),     Node<Breaker>("TestBreaker", ""), Node<Spawner>("TestSpawner", ""),   Node<Gate>("TestGate", ""),
    Node<Restart>("TestRestart", ""), Node<Sender>("TestSender", ""),   Node<Receiver>("TestReceiver", ""),
};

/// A node that writes that text.
GraphNode& AddNote(TestGraph& test, std::string text)
{
    return test.Add("TestNote", {{"TXT", std::move(text)}});
}

// Steps once and takes the notes away, so each result belongs to a single step.
std::string StepAndTakeNotes(TestGraph& test)
{
    test.Step(0.1f);
    return TestGraph::TakeNotes();
}

TEST(GraphExecutionTest, PathsRunToTheirEndOrToANodeThatWaitsAndBeginAgain)
{
    TestGraph test;
    GraphNode& begin = test.Add("TestBegin");
    GraphNode& first = AddNote(test, "first");
    // Shorter than a step of 0.1, so the wait is over in the next step.
    GraphNode& yield = test.Add("TestYield", {{"TM", 0.05f}});
    GraphNode& last = AddNote(test, "last");
    GraphNode& count = test.Add("TestCount");
    test.Wire(begin, "EX", first, "EX");
    test.Wire(first, "EX", yield, "EX");
    test.Wire(yield, "EX", last, "EX");
    test.Wire(count, "OUT", first, "VAL");
    test.Wire(count, "OUT", last, "VAL");
    test.Begin();
    // What they read is worked out anew when the path begins again, not when it has waited.
    EXPECT_EQ(StepAndTakeNotes(test), "first1 ");
    EXPECT_EQ(StepAndTakeNotes(test), "last1 ");
    EXPECT_EQ(StepAndTakeNotes(test), "first2 ");
    EXPECT_EQ(StepAndTakeNotes(test), "last2 ");
}

// Two spawned paths share one comparison of i with 1. The first finds it false and then waits for
// 60; the second waits for 0.5, asks after i was set and must get true. If it were handed the
// result that the waiting path has read, no note would appear.
TEST(GraphExecutionTest, APathReadsAnewWhatAWaitingOneHasRead)
{
    TestGraph test;
    GraphNode& variable = test.Add("GraphNodeVariableInt", {{"VAR", std::string("i")}});
    GraphNode& equal = test.Add("GraphNodeComparisonEQInt", {{"INB", 1}});
    test.Wire(variable, "VAL", equal, "INA");
    // Keeps the begin node from spawning both paths again in later steps.
    GraphNode& begin = test.Add("GraphNodeFlowDoOnce");
    test.Wire(test.Add("TestBegin"), "EX", begin, "EX");
    GraphNode& spawn = test.Add("GraphNodeFlowSpawn");
    test.Wire(begin, "EX", spawn, "EX");
    for (const auto& [output, before, after] : {std::tuple("EX1", -1.f, 60.f), {"EX2", 0.5f, -1.f}}) {
        GraphNode& early = test.Add("GraphNodeFlowYield", {{"TM", before}});
        GraphNode& branch = test.Add("GraphNodeFlowBranch");
        GraphNode& late = test.Add("GraphNodeFlowYield", {{"TM", after}});
        test.Wire(spawn, output, early, "EX");
        test.Wire(early, "EX", branch, "EX");
        test.Wire(equal, "OUTA", branch, "CON");
        test.Wire(branch, "EXF", late, "EX");
        test.Wire(branch, "EXT", test.Add("TestNote", {{"TXT", std::string("equal")}}), "EX");
    }
    test.Begin();
    test.Step();
    test.graph->GetVariableManager().Set<std::int32_t>(std::string("i"), 1);
    for (int i = 0; i < 7; ++i)
        test.Step();
    EXPECT_EQ(TestGraph::TakeNotes(), "equal0 ");
}

TEST(GraphExecutionTest, WithinAStepAValueStays)
{
    TestGraph test;
    GraphNode& count = test.Add("TestCount");
    for (const char* name : {"a", "b"}) {
        GraphNode& note = AddNote(test, name);
        test.Wire(test.Add("TestBegin"), "EX", note, "EX");
        test.Wire(count, "OUT", note, "VAL");
    }
    GraphNode& loop = test.Add("GraphNodeFlowForLoop");
    test.Wire(test.Add("TestBegin"), "EX", loop, "EX");
    // The loop's end comes from a counter. In the first step it is 1, which makes one pass; read
    // anew before each pass, the end would rise along with the index.
    test.Wire(test.Add("TestCount"), "OUT", loop, "EI");
    test.Wire(loop, "EXL", AddNote(test, "pass"), "EX");
    test.Begin();
    EXPECT_EQ(StepAndTakeNotes(test), "a1 b1 pass0 ");
    // Six characters cover the notes of a and b; the passes that follow are not compared.
    EXPECT_EQ(StepAndTakeNotes(test).substr(0, 6), "a2 b2 ");
}

TEST(GraphExecutionTest, ComparisonsOfComparisonsAreMadeOnceInAStep)
{
    TestGraph test;
    GraphNode& asked = test.Add("TestAsked");
    GraphNode* last = &asked;
    // Each comparison reads the one before it on both sides. If results weren't kept within a
    // step, ten of them would ask the first node 2^10 = 1024 times instead of twice.
    for (int i = 0; i < 10; ++i) {
        GraphNode& comparison = test.Add("GraphNodeComparisonMultiInt");
        for (const char* side : {"INA", "INB"})
            test.Wire(*last, i == 0 ? "OUT" : "EQ", comparison, side);
        last = &comparison;
    }
    GraphNode& branch = test.Add("GraphNodeFlowBranch");
    test.Wire(*last, "EQ", branch, "CON");
    test.Wire(test.Add("TestBegin"), "EX", branch, "EX");
    test.Begin();
    test.Step();
    test.Step();
    EXPECT_EQ(asked.FindOutputConnector("OUT")->GetValue(), reflect::Value(5)) << "Both sides in both steps, and now.";
}

TEST(GraphExecutionTest, LoopsRunTheirBodyAndABreakEndsTheInnermost)
{
    TestGraph test;
    GraphNode& begin = test.Add("TestBegin");
    GraphNode& outer = test.Add("TestLoop", {{"EI", 2}});
    GraphNode& inner = test.Add("TestLoop", {{"EI", 3}});
    GraphNode& breaker = test.Add("TestBreaker");
    GraphNode& body = AddNote(test, "body");
    GraphNode& between = AddNote(test, "between");
    GraphNode& end = AddNote(test, "end");
    GraphNode& count = test.Add("TestCount");
    test.Wire(begin, "EX", outer, "EX");
    test.Wire(outer, "EXL", inner, "EX");
    test.Wire(outer, "EXC", end, "EX");
    test.Wire(inner, "EXL", breaker, "EX");
    test.Wire(inner, "EXC", between, "EX");
    test.Wire(breaker, "EX", body, "EX");
    test.Wire(count, "OUT", body, "VAL");
    test.Begin();
    // Each pass works out anew what it reads.
    EXPECT_EQ(StepAndTakeNotes(test), "body1 body2 body3 between0 body4 body5 body6 between0 end0 ");
    // After the first pass of the inner loop.
    test.Wire(inner, "CI", breaker, "CON");
    // The condition is now the inner loop's index: 0 is false and lets "body" through, 1 is true
    // and breaks. The inner loop still leaves by "EXC", which writes "between", and the outer loop
    // goes on to its second pass. The counter carries on from 6.
    EXPECT_EQ(StepAndTakeNotes(test), "body7 between0 body8 between0 end0 ");

    // One without a body makes a pass in each step.
    TestGraph idle;
    GraphNode& start = idle.Add("TestBegin");
    GraphNode& loop = idle.Add("TestLoop", {{"EI", 2}});
    GraphNode& done = AddNote(idle, "done");
    idle.Wire(start, "EX", loop, "EX");
    idle.Wire(loop, "EXC", done, "EX");
    idle.Begin();
    // The two passes take a step each, so the exit is reached in the third.
    EXPECT_EQ(StepAndTakeNotes(idle) + StepAndTakeNotes(idle), "");
    EXPECT_EQ(StepAndTakeNotes(idle), "done0 ");
}

TEST(GraphExecutionTest, SpawnedPathsRunInTheSameStepTheLastFirst)
{
    TestGraph test;
    GraphNode& begin = test.Add("TestBegin");
    GraphNode& spawner = test.Add("TestSpawner");
    GraphNode& first = AddNote(test, "first");
    GraphNode& second = AddNote(test, "second");
    GraphNode& other = test.Add("TestBegin");
    GraphNode& otherNote = AddNote(test, "other");
    test.Wire(begin, "EX", spawner, "EX");
    test.Wire(spawner, "EX1", first, "EX");
    test.Wire(spawner, "EX2", second, "EX");
    test.Wire(other, "EX", otherNote, "EX");
    test.Begin();
    // The spawned paths run before the next begin node has its turn: "EX2" was spawned last and
    // comes first, then "EX1", then the other begin.
    EXPECT_EQ(StepAndTakeNotes(test), "second0 first0 other0 ");
    // Two paths of begin nodes and two spawned ones.
    EXPECT_EQ(test.graph->GetExecutionPathCount(), 4);
    EXPECT_EQ(StepAndTakeNotes(test), "second0 first0 other0 ");
    EXPECT_EQ(test.graph->GetExecutionPathCount(), 4) << "Spawned paths go when they have ended.";
}

TEST(GraphExecutionTest, NodesKnowWhereThePathHasComeIn)
{
    TestGraph test;
    GraphNode& gate = test.Add("TestGate");
    GraphNode& note = AddNote(test, "passed");
    // Both come in the same step, and the second one doesn't close it.
    for (const char* input : {"EX", "EX", "EXC", "EX"}) {
        GraphNode& begin = test.Add("TestBegin");
        test.Wire(begin, "EX", gate, input);
    }
    test.Wire(gate, "EX", note, "EX");
    test.Begin();
    // The paths run in the order in which their begin nodes were added: two pass, the third closes
    // the gate and the fourth finds it closed.
    EXPECT_EQ(StepAndTakeNotes(test), "passed0 passed0 ");
    EXPECT_EQ(StepAndTakeNotes(test), "");
}

TEST(GraphExecutionTest, AGraphThatIsInitialisedWithinAStepBeginsAnewInTheNext)
{
    TestGraph test;
    GraphNode& begin = test.Add("TestBegin");
    GraphNode& first = AddNote(test, "first");
    GraphNode& restart = test.Add("TestRestart");
    GraphNode& last = AddNote(test, "last");
    GraphNode& other = AddNote(test, "other");
    test.Wire(begin, "EX", first, "EX");
    test.Wire(first, "EX", restart, "EX");
    test.Wire(restart, "EX", last, "EX");
    test.Wire(test.Add("TestBegin"), "EX", other, "EX");
    test.Begin();
    // Neither the node behind the restart nor the second begin node runs in this step, and the
    // next step starts from the first begin node again.
    EXPECT_EQ(StepAndTakeNotes(test), "first0 ");
    EXPECT_EQ(StepAndTakeNotes(test), "first0 ");
}

TEST(GraphExecutionTest, NodesKeepTheirStateWhileWhoSendsThemEventsRuns)
{
    TestGraph test;
    GraphNode& senderBegin = test.Add("TestBegin");
    GraphNode& sender = test.Add("TestSender");
    GraphNode& receiver = test.Add("TestReceiver");
    GraphNode& noteBegin = test.Add("TestBegin");
    GraphNode& note = AddNote(test, "ticks");
    test.Wire(senderBegin, "EX", sender, "EX");
    test.Wire(sender, "EVO", receiver, "Tick");
    test.Wire(noteBegin, "EX", note, "EX");
    test.Wire(receiver, "OUT", note, "VAL");
    test.Begin();
    EXPECT_EQ(StepAndTakeNotes(test) + StepAndTakeNotes(test), "ticks1 ticks2 ");
    sender.FindInputConnector("DON")->SetDefaultValue(true);
    // The third step still counts to 3, and then the sender's path ends. When it begins again in
    // the fourth, the receiver at its event output is initialised along with it and counts from 0
    // to 1.
    EXPECT_EQ(StepAndTakeNotes(test) + StepAndTakeNotes(test), "ticks3 ticks1 ");
}

// ---- Graphs come from outside

TEST(GraphExecutionTest, NoGraphRunsForEver)
{
    TestGraph test;
    GraphNode& begin = test.Add("TestBegin");
    GraphNode& first = test.Add("TestGate");
    GraphNode& second = test.Add("TestGate");
    GraphNode& other = AddNote(test, "other");
    test.Wire(begin, "EX", first, "EX");
    test.Wire(first, "EX", second, "EX");
    // Neither gate waits or closes, so this path has no end of its own.
    test.Wire(second, "EX", first, "EX");
    test.Wire(test.Add("TestBegin"), "EX", other, "EX");
    test.Begin();
    EXPECT_EQ(StepAndTakeNotes(test), "") << "The circle took the whole step.";
    EXPECT_EQ(StepAndTakeNotes(test), "other0 ") << "Nor does it keep others from running.";
}

TEST(GraphExecutionTest, LongTextsTakeTheirTime)
{
    const std::string text(32'000, 'A');
    const struct {
        const char* node;
        std::initializer_list<std::pair<std::string_view, reflect::Value>> inputs;
        const char* output;
        std::size_t mostPasses; ///< in a step
    } cases[] = {
        {"GraphNodeStringToLower", {{"INA", text}}, "R", 100},
        {"GraphNodeStringToUpper", {{"INA", text}}, "R", 100},
        {"GraphNodeStringquals", {{"INA", text}, {"INB", text}}, "R", 2000},
        {"GraphNodeComparisonNEQString", {{"INA", text}, {"INB", text}}, "OUTA", 2000},
    };
    for (const auto& each : cases) {
        TestGraph test;
        GraphNode& loop = test.Add("GraphNodeFlowForLoop", {{"EI", 1'000'000}});
        GraphNode& note = AddNote(test, "x");
        test.Wire(loop, "EXL", note, "EX");
        test.Wire(test.Add(each.node, each.inputs), each.output, note, "VAL");
        test.Begin();
        // A note such as "x0 " has three characters, so a third of the length is the number of
        // passes. The loop asks for a million; long texts must use up the step after far fewer.
        const std::size_t passes = StepAndTakeNotes(test).size() / 3;
        EXPECT_GT(passes, 1) << each.node;
        EXPECT_LT(passes, each.mostPasses) << each.node;
    }
}

TEST(GraphExecutionTest, LoopsWithinThemselvesEndWithAnError)
{
    TestGraph test;
    GraphNode& loop = test.Add("TestLoop", {{"EI", 1'000'000}});
    test.Wire(test.Add("TestBegin"), "EX", loop, "EX");
    GraphNode& gate = test.Add("TestGate");
    test.Wire(loop, "EXL", gate, "EX");
    // The body leads back into its own loop, so each entry nests another loop within those that
    // haven't ended.
    test.Wire(gate, "EX", loop, "EX");
    test.Begin();
    const LogCapture log;
    test.Step();
    test.Step();
    EXPECT_TRUE(log.Has("TestLoop 1 of a graph is within too many loops", LogLevel::Error));
    EXPECT_EQ(log.Count(LogLevel::Error), 1);
}

TEST(GraphExecutionTest, WiresInACircleAndVeryLongChainsEndSomewhere)
{
    TestGraph test;
    GraphNode& begin = test.Add("TestBegin");
    GraphNode& note = AddNote(test, "sum");
    test.Wire(begin, "EX", note, "EX");
    GraphNode* last = &note;
    const char* input = "VAL";
    for (int i = 0; i < 900; ++i) {
        GraphNode& sum = test.Add("TestAdd", {{"INB", 1.f}});
        // std::exchange gives "VAL" for the first wire, which goes to the note, and "INA" for the
        // rest of the chain.
        test.Wire(sum, "OUTA", *last, std::exchange(input, "INA"));
        last = &sum;
    }
    test.Begin();
    EXPECT_EQ(StepAndTakeNotes(test), "sum900 ");

    // A node within a circle reads what it has worked out before, which makes a counter.
    test.Wire(*last, "OUTA", *last, "INA");
    test.graph->Initialise(true);
    // The node at the end of the chain had worked out 1. It now reads that 1 and gives 2, to which
    // the other 899 nodes add one each: 901. The next step starts from its 2 and makes 902.
    // Initialising the graph must therefore leave the old result in place.
    EXPECT_EQ(StepAndTakeNotes(test) + StepAndTakeNotes(test), "sum901 sum902 ");

    for (int i = 0; i < 20'000; ++i) {
        GraphNode& sum = test.Add("TestAdd", {{"INB", 1.f}});
        test.Wire(sum, "OUTA", *last, "INA");
        last = &sum;
    }
    test.graph->Initialise(true);
    // The chain now has 20,900 nodes, but a reading goes only 1000 deep: the deepest node reached
    // adds its 1 to nothing, and the 999 above it add the rest.
    EXPECT_EQ(StepAndTakeNotes(test), "sum1000 ");
}

} // namespace
