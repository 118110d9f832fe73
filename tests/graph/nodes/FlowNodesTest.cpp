/*
 * Runs small graphs around flow nodes and compares the text that their paths leave behind.
 * Follow() builds the common case: a TestBegin sends a path into the node, NoteOutputs() puts a
 * TestNote behind its flow outputs, and the notes of all steps come back as one string. A note
 * reads as its text, its value and a space, so "EX10 " is output EX1 with value 0, not an output
 * number 10. TakeNotes() hands out what was noted since the last call, which lets some tests look
 * at one step at a time.
 */
#include "engine/Log.h"
#include "tests/graph/TestGraph.h"

using namespace Zub;

namespace
{

using reflect::Value;
using Defaults = std::initializer_list<std::pair<std::string_view, Value>>;

/// Each path that leads on from the node notes the name of its output, and the loop's index if there is one.
void NoteOutputs(TestGraph& test, GraphNode& node)
{
    // Looks at the outputs that exist right now. One that a larger count adds later gets no note,
    // so set the defaults that number the outputs before calling this.
    for (GraphNodeOutputConnectorBase& output : node.GetOutputs()) {
        if (!output.IsExecutionFlow())
            continue;
        GraphNode& note = test.Add("TestNote", {{"TXT", std::string(output.GetReferenceName())}});
        output.AddConnection(*note.FindInputConnector("EX"));
        if (node.FindOutputConnector("CI"))
            test.Wire(node, "CI", note, "VAL");
    }
}

/// What that many steps note if a path comes to the node in each.
std::string Follow(std::string_view type, Defaults defaults = {}, int steps = 1, std::string_view entrance = "EX")
{
    TestGraph test;
    GraphNode& node = test.Add(type, defaults);
    test.Wire(test.Add("TestBegin"), "EX", node, entrance);
    NoteOutputs(test, node);
    test.Begin();
    for (int i = 0; i < steps; ++i)
        test.Step(0.25f);
    return TestGraph::TakeNotes();
}

TEST(FlowNodes, ChooseWhereThePathGoesOn)
{
    EXPECT_EQ(Follow("GraphNodeFlowBranch"), "EXF0 ");
    EXPECT_EQ(Follow("GraphNodeFlowBranch", {{"CON", true}}), "EXT0 ");
    // TestBegin sends a path in each of the three steps. DoOnce lets the first one through and
    // holds the other two, while a path that enters at R goes on each time.
    EXPECT_EQ(Follow("GraphNodeFlowDoOnce", {}, 3), "EX0 ");
    EXPECT_EQ(Follow("GraphNodeFlowDoOnce", {}, 3, "R"), "EX0 EX0 EX0 ");
    EXPECT_EQ(Follow("GraphNodeFlowFlipFlop", {}, 3), "EXA0 EXB0 EXA0 ");
    EXPECT_EQ(Follow("GraphNodeFlowGate"), "EX0 ");
    EXPECT_EQ(Follow("GraphNodeFlowGate", {{"SC", true}}), "");
    EXPECT_EQ(Follow("GraphNodeFlowSequence"), "EX10 EX20 ");
    EXPECT_EQ(Follow("GraphNodeFlowSequence", {{"OC", 3}}), "EX10 EX20 EX30 ");
    // A negative count leaves no output to take, so the path ends without a note.
    EXPECT_EQ(Follow("GraphNodeFlowSequence", {{"OC", -1}}), "");
    // Spawn begins with its last output, in the reverse order of Sequence.
    EXPECT_EQ(Follow("GraphNodeFlowSpawn", {{"OC", 3}}), "EX30 EX20 EX10 ");
    EXPECT_EQ(Follow("GraphNodeFlowSwitchInt", {{"SWT", 2}}), "EX20 ");
    // There are two numbered outputs by default, so 3 has none of its own. Numbers begin at 1,
    // which sends 0 to DEF as well.
    EXPECT_EQ(Follow("GraphNodeFlowSwitchInt", {{"SWT", 3}}), "DEF0 ");
    EXPECT_EQ(Follow("GraphNodeFlowSwitchInt", {{"SWT", 0}}), "DEF0 ");
}

TEST(FlowNodes, RepeatTheirBody)
{
    constexpr auto highest = std::numeric_limits<std::int32_t>::max();
    // EXC still carries the index of the last pass, 2, and not the end, 3.
    EXPECT_EQ(Follow("GraphNodeFlowForLoop", {{"EI", 3}}), "EXL0 EXL1 EXL2 EXC2 ");
    EXPECT_EQ(Follow("GraphNodeFlowForLoop", {{"EI", 2}, {"IE", true}}), "EXL0 EXL1 EXL2 EXC2 ");
    // Without a single pass, EXC tells the start index.
    EXPECT_EQ(Follow("GraphNodeFlowForLoop", {{"SI", 5}, {"EI", 3}}), "EXC5 ");
    // An inclusive end at the highest integer has to stop after one pass, though counting one
    // further would overflow. The note takes the index as a float, hence the rounded number.
    EXPECT_EQ(Follow("GraphNodeFlowForLoop", {{"SI", highest}, {"EI", highest}, {"IE", true}}), "EXL2.147484E+09 EXC2.147484E+09 ");
    EXPECT_EQ(Follow("GraphNodeFlowIterator"), "EXC0 ");
    EXPECT_EQ(Follow("GraphNodeFlowIterator", {{"COL", MakeArray<Value>({1, 2})}}, 2), "EXI0 EXI1 EXC1 EXI0 EXI1 EXC1 ");
    EXPECT_EQ(Follow("GraphNodeFlowWhile"), "EXC0 ");
}

/// while (i < 3) i = i + 1, also when each pass takes a step.
TEST(FlowNodes, LoopsWorkOutTheirConditionBeforeEachPass)
{
    // With -1 the path goes on within the same step, so all passes fit into the first one. With 0
    // it goes on in the next step: counting just the first path, i becomes 1, 2 and 3 in steps 2,
    // 3 and 4, so four steps are enough.
    for (const float time : {-1.f, 0.f}) {
        TestGraph test;
        GraphNode& variable = test.Add("GraphNodeVariableInt", {{"VAR", std::string("i")}});
        GraphNode& less = test.Add("GraphNodeComparisonLTInt", {{"INB", 3}});
        GraphNode& sum = test.Add("GraphNodeMathAddInt", {{"INB", 1}});
        GraphNode& loop = test.Add("GraphNodeFlowWhile");
        GraphNode& wait = test.Add("GraphNodeFlowYield", {{"TM", time}});
        GraphNode& set = test.Add("GraphNodeSetInt");
        GraphNode& note = test.Add("TestNote");
        test.Wire(test.Add("TestBegin"), "EX", loop, "EX");
        test.Wire(variable, "VAL", less, "INA");
        test.Wire(less, "OUTA", loop, "CON");
        test.Wire(variable, "VAL", sum, "INA");
        // This wire tells the set node which variable to write. The new value comes in at VAL.
        test.Wire(variable, "VAL", set, "VAR");
        test.Wire(sum, "OUTA", set, "VAL");
        test.Wire(loop, "EXL", wait, "EX");
        test.Wire(wait, "EX", set, "EX");
        test.Wire(loop, "EXC", note, "EX");
        test.Wire(variable, "VAL", note, "TXT");
        test.Begin();
        for (int i = 0; i < 4; ++i)
            test.Step();
        // The text is i, 3, and the value is 0. Just the first note counts, because TestBegin
        // sends further paths, which find i at 3 already and note it again.
        EXPECT_EQ(TestGraph::TakeNotes().substr(0, 3), "30 ") << time;
    }
}

TEST(FlowNodes, BreakEndsTheInnermostLoop)
{
    TestGraph test;
    GraphNode& outer = test.Add("GraphNodeFlowForLoop", {{"EI", 2}});
    // The condition stays true, so nothing but the Break gets a path out of this loop.
    GraphNode& inner = test.Add("GraphNodeFlowWhile", {{"CON", true}});
    test.Wire(test.Add("TestBegin"), "EX", outer, "EX");
    test.Wire(outer, "EXL", inner, "EX");
    test.Wire(inner, "EXL", test.Add("GraphNodeFlowBreak"), "EX");
    GraphNode& note = test.Add("TestNote", {{"TXT", std::string("inner ended")}});
    test.Wire(inner, "EXC", note, "EX");
    test.Wire(outer, "CI", note, "VAL");
    test.Wire(outer, "EXC", test.Add("TestNote", {{"TXT", std::string("outer ended")}}), "EX");
    test.Begin();
    test.Step();
    // Had Break ended the outer loop too, the note with index 1 would be absent.
    EXPECT_EQ(TestGraph::TakeNotes(), "inner ended0 inner ended1 outer ended0 ");
}

/// for (i = 0; i < 3; ++i) for (j = i; j < 3; ++j), which waits i steps in each pass.
TEST(FlowNodes, WhatAnOuterLoopBringsCountsAtOnce)
{
    TestGraph test;
    GraphNode& outer = test.Add("GraphNodeFlowForLoop", {{"EI", 3}});
    GraphNode& inner = test.Add("GraphNodeFlowForLoop", {{"EI", 3}});
    GraphNode& note = test.Add("TestNote", {{"TXT", std::string("j")}});
    GraphNode& wait = test.Add("GraphNodeFlowYield");
    // Nothing is wired to the entrance of the outer loop, which then begins by itself. A TestBegin
    // would send a new path in each step and mix further runs into the notes.
    test.Wire(outer, "EXL", inner, "EX");
    test.Wire(outer, "CI", inner, "SI");
    test.Wire(inner, "EXL", note, "EX");
    test.Wire(inner, "CI", note, "VAL");
    test.Wire(inner, "EXC", wait, "EX");
    test.Wire(outer, "CI", wait, "TM");
    test.Begin();
    std::vector<std::string> steps;
    for (int i = 0; i < 5; ++i) {
        test.Step(1);
        steps.push_back(TestGraph::TakeNotes());
    }
    // The pass for i = 1 begins in step 2 and must start at j1, not at the index of the pass
    // before. It waits one second, which leaves step 3 silent, and i = 2 follows in step 4.
    EXPECT_EQ(steps, (std::vector<std::string>{"j0 j1 j2 ", "j1 j2 ", "", "j2 ", ""}));
}

TEST(FlowNodes, AGateIsOpenedAndClosedByOtherPaths)
{
    TestGraph test;
    GraphNode& gate = test.Add("GraphNodeFlowGate", {{"SC", true}});
    // Four outputs are needed before the wires below can be drawn, since the default is two.
    GraphNode& turns = test.Add("GraphNodeFlowSwitchInt", {{"OC", 4}, {"SWT", 1}});
    test.Wire(test.Add("TestBegin"), "EX", turns, "EX");
    for (const auto& [output, input] : {std::pair("EX1", "EXO"), {"EX2", "EXC"}, {"EX3", "EXT"}, {"EX4", "EX"}})
        test.Wire(turns, output, gate, input);
    NoteOutputs(test, gate);
    test.Begin();
    std::string open;
    // Turn 4 tries the gate, 1 opens it, 2 closes it and 3 switches it over. Those three note
    // nothing themselves, so a plus can only stand at a 4: the second, after opening, and the
    // fourth, after the first switch.
    for (const int turn : {4, 1, 4, 2, 4, 3, 4, 3, 4}) {
        turns.FindInputConnector<std::int32_t>("SWT")->SetDefault(turn);
        test.Step();
        open += TestGraph::TakeNotes().empty() ? '-' : '+';
    }
    EXPECT_EQ(open, "--+---+--");
}

TEST(FlowNodes, YieldWaits)
{
    // A step takes 0.25 seconds. For 0.5 the path arrives in step 1, is still held in step 3 and
    // goes on in step 4.
    for (const auto& [time, steps] : {std::pair(0.5f, 3), {0.f, 1}, {-1.f, 0}}) {
        EXPECT_EQ(Follow("GraphNodeFlowYield", {{"TM", time}}, steps), "") << time;
        EXPECT_EQ(Follow("GraphNodeFlowYield", {{"TM", time}}, steps + 1), "EX0 ") << time;
    }
}

TEST(FlowNodes, NumberedOutputsFollowTheirCount)
{
    TestGraph test;
    GraphNode& sequence = test.Add("GraphNodeFlowSequence");
    test.Wire(test.Add("TestBegin"), "EX", sequence, "EX");
    NoteOutputs(test, sequence);
    const auto setCount = [&](int count) { sequence.FindInputConnector<std::int32_t>("OC")->SetDefault(count); };
    // Nobody could build that many outputs. A limit on the count may be anything from 400 up
    // without failing here.
    setCount(2'000'000'000);
    EXPECT_TRUE(sequence.FindOutputConnector("EX400"));
    setCount(3);
    EXPECT_TRUE(sequence.FindOutputConnector("EX3"));
    EXPECT_FALSE(sequence.FindOutputConnector("EX4"));
    test.Begin();
    test.Step();
    EXPECT_EQ(TestGraph::TakeNotes(), "EX10 EX20 ") << "The others keep their wires.";
}

TEST(FlowNodes, EnumerationsHaveAnOutputForEachName)
{
    // By the short name, by the full one, and a value of another enumeration with the same name.
    EXPECT_EQ(Follow("GraphNodeFlowSwitchEnum", {{"ENUM", std::string("LogLevel")}, {"SWT", LogLevel::Warning}}), "EX10 ");
    // The value belongs to another enumeration than the one named, and there is no DEF to fall
    // back on as in SwitchInt.
    EXPECT_EQ(Follow("GraphNodeFlowSwitchEnum", {{"ENUM", std::string("Zub.GraphNodeTimeTimer+TimerType")}, {"SWT", LogLevel::Warning}}),
              "");
    EXPECT_EQ(Follow("GraphNodeFlowSwitchEnum", {{"ENUM", std::string("ErrorType")}, {"SWT", LogLevel::Error}}), "EX20 ");
    // A type that is no enumeration gives the path nowhere to go, and neither does a missing value
    // below.
    EXPECT_EQ(Follow("GraphNodeFlowSwitchEnum", {{"ENUM", std::string("Vector3")}, {"SWT", LogLevel::Error}}), "");
    EXPECT_EQ(Follow("GraphNodeFlowSwitchEnum", {{"ENUM", std::string("LogLevel")}}), "");
}

} // namespace
