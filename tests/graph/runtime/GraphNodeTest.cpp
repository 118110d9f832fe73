/*
 * Runs small graphs to check how nodes pass on control and values. Flow nodes choose the next
 * path, while values are pulled through wires at the moment an input is read, falling back to the
 * input's default when the wire can't deliver. The node types defined first each show one
 * behaviour, such as listening, branching, failing or working at each read, and the tests build
 * them by their registered names. Outputs give real results only after the graph has begun, so
 * tests that read computed values call Begin first.
 */
#include "core/EventManager.h"
#include "engine/Log.h"
#include "graph/runtime/Calculation.h"
#include "tests/graph/TestGraph.h"

using namespace Zub;

namespace
{

/// Hears a named event of the whole application.
class Listener final : public EventNode
{
public:
    // Destroy reads the name again, so the removal matches only while the input still gives the
    // name used here.
    void Create() override { EventManager::AddListener(*event.Get(), Bind<&Listener::Hear>(this)); }
    void Destroy() override { EventManager::RemoveListener(*event.Get(), Bind<&Listener::Hear>(this)); }

private:
    // Only raises a flag. The path itself starts in a later step of the graph, not inside the
    // broadcast.
    void Hear(Component* /*source*/, EventArguments* /*arguments*/) { eventReceived = true; }

    Input<Text> event{"EV", "Event", "Event to listen for"};
};

class Branch final : public FlowNode
{
    // The returned output is the path to follow. Reading the condition here pulls it through its
    // wire, so it is as fresh as the nodes before it.
    Next Execute(float /*timeStep*/) override { return condition ? whenTrue : whenFalse; }

    Input<bool> condition{"CON", "Condition", "Condition"};
    FlowOutput whenTrue{"EXT", "True ▶", "Execution Path if Condition is True"};
    FlowOutput whenFalse{"EXF", "False ▶", "Execution Path if Condition is False"};
};

/// Has as many outputs as its input says, and keeps a text elsewhere.
class Keeper final : public GraphNode
{
public:
    // The hooks are set in the constructor so that they already exist when a stored or given
    // default arrives.
    Keeper()
    {
        count.WhenDefaultIsSet<&Keeper::SetCount>();
        text.RedirectDefault<&Keeper::SetText, &Keeper::GetText>();
    }

private:
    void SetCount(const std::int32_t& old, const std::int32_t& now)
    {
        // Going from 0 to 2 adds EX0 and EX1. A number that is equal or smaller adds nothing, and
        // outputs made earlier stay.
        for (std::int32_t i = old; i < now; ++i)
            AddConnector<FlowOutput>("EX" + std::to_string(i));
    }
    // The added mark shows that the default went through this setter. An absent text is kept as
    // "!" alone.
    void SetText(const Text& newText) { kept = newText.value_or("") + "!"; }
    Text GetText() { return kept; }

    Input<std::int32_t> count{"OC"};
    Input<Text> text{"TXT"};
    std::string kept;
};

class Failure final : public GraphNode
{
public:
    void Process() override { throw std::runtime_error("It always fails."); }

private:
    Output<float> result{"OUT"};
    // Asks Fail when it is read, whereas OUT gets its value from Process. So the two outputs fail
    // in different places.
    LiveOutput<float> live{"LIV", "", "", Ask<&Failure::Fail>};

    float Fail() { throw std::runtime_error("It always fails."); }
};

/// Passes on what it reads, at each read.
class Relay final : public GraphNode
{
public:
    // Without this call, OUT would keep its first result until the next initialisation.
    Relay() { AlwaysProcess(); }
    void Process() override { out = in; }

private:
    // The 7 differs from the defaults of the nodes it is wired to, so a test can tell which of
    // them was read.
    Input<float> in{"IN", "", "", 7};
    Output<float> out{"OUT"};
    LiveOutput<bool> isPositive{"POS", "Is Positive", "", Ask<&Relay::IsPositive>};

    bool IsPositive() { return in > 0; }
};

constexpr ConnectorText values[] = {{"INA", "Value 1", "Value"}, {"INB", "Value 2", "Value"}};

const NodeType nodes[] = {
    Node<Listener>("TestListener", "Test/Listener"),
    Node<Branch>("TestBranch", "Test/Branch"),
    Node<Keeper>("TestKeeper", "Test/Keeper"),
    Node<Failure>("TestFailure", "Test/Failure"),
    Node<Relay>("TestRelay", "Test/Relay"),
    Calculation(
        "TestIsLess", "Test/IsLess", [](float a, float b) { return a < b; }, values),
    Calculation("TestLength", "Test/Length", [](const std::string& text) { return static_cast<std::int32_t>(text.size()); }, {"IN"}),
    Calculation("TestIsAbsent", "Test/IsAbsent", [](const Text& text, const SceneObject* object) { return !text && !object; },
                {"TXT", "OBJ"}),
    Calculation("TestSplit", "Test/Split", [](Vector2 v) { return std::tuple(v.x, v.y); }, {"IN"}, {"X", "Y"}),
    Calculation("TestReverse", "Test/Reverse",
                [](std::vector<float> list) {
                    // The list is taken by value, so reversing it in place leaves the input's own
                    // list alone.
                    std::ranges::reverse(list);
                    return list;
                },
                {"IN"}),
};

// The alarm wakes the listener, the yield delays the path, and the branch picks a note. The sum is
// wired three times: to the comparison and to the value of both notes.
TEST(GraphNodeTest, PathsRunFromNodeToNodeAndReadThroughWires)
{
    TestGraph test;
    GraphNode& listener = test.Add("TestListener", {{"EV", std::string("Alarm")}});
    GraphNode& yield = test.Add("TestYield", {{"TM", 0.15f}});
    GraphNode& sum = test.Add("TestAdd", {{"INA", 1.f}, {"INB", 2.f}});
    GraphNode& isLess = test.Add("TestIsLess", {{"INB", 4.f}});
    GraphNode& branch = test.Add("TestBranch");
    GraphNode& low = test.Add("TestNote", {{"TXT", std::string("low")}});
    GraphNode& high = test.Add("TestNote", {{"TXT", std::string("high")}});
    test.Wire(listener, "EX", yield, "EX");
    test.Wire(yield, "EX", branch, "EX");
    test.Wire(sum, "OUTA", isLess, "INA");
    test.Wire(isLess, "OUTA", branch, "CON");
    test.Wire(branch, "EXT", low, "EX");
    test.Wire(branch, "EXF", high, "EX");
    test.Wire(sum, "OUTA", low, "VAL");
    test.Wire(sum, "OUTA", high, "VAL");
    test.Begin();

    // Broadcasts between two steps, then lets the given number of steps of 0.1 pass and returns
    // what was noted meanwhile.
    const auto alarm = [&](int steps) {
        test.Step();
        EventManager::BroadcastEvent("Alarm");
        for (int i = 0; i < steps; ++i)
            test.Step(0.1f);
        return TestGraph::TakeNotes();
    };
    // Two steps of 0.1 exceed the delay of 0.15, yet the path goes on only in the step after them.
    EXPECT_EQ(alarm(2), "");
    test.Step();
    // The sum is 1 + 2 = 3, which is less than 4, so the low note writes it. With 5 in place of 2
    // it becomes 6 and the high note answers.
    EXPECT_EQ(TestGraph::TakeNotes(), "low3 ");
    sum.FindInputConnector<float>("INB")->SetDefault(5);
    EXPECT_EQ(alarm(3), "high6 ");
}

TEST(GraphNodeTest, CalculationsAreFunctionsOfTheirInputs)
{
    using Values = std::vector<reflect::Value>;
    // An empty text is a value and an absent one is not: TestLength gives 0 for the former, and
    // TestIsAbsent is true only when nothing is given.
    const struct {
        const char* type;
        Values inputs;
        Values results;
    } cases[] = {
        {"TestAdd", {1.f, 2.5f}, {3.5f}},
        {"TestSplit", {Vector2(1, 2)}, {1.f, 2.f}},
        {"TestLength", {std::string("long")}, {4}},
        {"TestLength", {std::string()}, {0}},
        {"TestIsAbsent", {}, {true}},
        {"TestIsAbsent", {std::string()}, {false}},
    };
    for (const auto& [type, inputs, results] : cases)
        EXPECT_EQ(Calculate(type, inputs), results) << type;

    // The list is taken out of its box and compared by its elements, so it stands apart from the
    // table above.
    const reflect::Value reversed = Calculate("TestReverse", {std::vector<float>{1, 2, 3}})[0];
    EXPECT_EQ(*reversed.As<Array<float>>(), (std::vector<float>{3, 2, 1}));
}

TEST(GraphNodeTest, InputsReadTheirDefaultWhenTheirWireFails)
{
    TestGraph test;
    GraphNode& sum = test.Add("TestAdd", {{"INA", 1.f}, {"INB", 2.f}});
    GraphNode& relay = test.Add("TestRelay");
    GraphNode& failure = test.Add("TestFailure");
    GraphNode& length = test.Add("TestLength"); // Without a text it fails, too.
    auto& input = *sum.FindInputConnector<float>("INB");
    test.Wire(relay, "OUT", sum, "INB");
    test.Begin();
    // The relay's 7 wins over the input's own default of 2.
    EXPECT_EQ(input, 7);

    GraphNodeOutputConnectorBase& relayed = *relay.FindOutputConnector("OUT");
    for (GraphNodeOutputConnectorBase* output :
         {failure.FindOutputConnector("OUT"), failure.FindOutputConnector("LIV"), length.FindOutputConnector("OUTA")}) {
        // Binding succeeds because the types fit; the failure comes only at the read. It doesn't
        // reach the reader, who gets 2.
        EXPECT_TRUE(input.Bind(*output));
        EXPECT_EQ(input, 2) << output->GetReferenceName();
    }
    EXPECT_TRUE(input.Bind(relayed));
    EXPECT_EQ(input, 7);

    // An output for control can't feed a number, so Bind returns false and the wire to the relay
    // stays.
    EXPECT_FALSE(input.Bind(*test.Add("TestBegin").FindOutputConnector("EX")));
    EXPECT_EQ(input, 7) << "A refused wire changes nothing.";
    input.UnBind();
    EXPECT_EQ(input, 2);
}

TEST(GraphNodeTest, NodesWorkOnceBetweenInitialisationsUnlessTheyAlwaysDo)
{
    TestGraph test;
    GraphNode& count = test.Add("TestCount");
    GraphNode& relay = test.Add("TestRelay");
    GraphNodeOutputConnectorBase& counted = *count.FindOutputConnector("OUT");
    EXPECT_EQ(counted.GetValue(), reflect::Value(0)) << "It isn't initialised yet.";
    test.Begin();
    EXPECT_EQ(counted.GetValue(), reflect::Value(1));
    EXPECT_EQ(counted.GetValue(), reflect::Value(1));
    // Allows the node to work once more. The two reads before it shared one run, which is why the
    // count goes from 1 to 2 and not to 3.
    count.Initialise();
    EXPECT_EQ(counted.GetValue(), reflect::Value(2));

    auto& in = *relay.FindInputConnector<float>("IN");
    // The default changes without a new initialisation, and both kinds of output must follow it at
    // once.
    for (const float value : {-1.f, 1.f}) {
        in.SetDefault(value);
        EXPECT_EQ(relay.FindOutputConnector("OUT")->GetValue(), reflect::Value(value));
        EXPECT_EQ(relay.FindOutputConnector("POS")->GetValue(), reflect::Value(value > 0));
    }
}

TEST(GraphNodeTest, DefaultsComeInBoxesAndNodesMayListen)
{
    TestGraph test;
    GraphNode& keeper = test.Add("TestKeeper", {{"OC", 2}, {"TXT", std::string("kept")}});
    EXPECT_TRUE(keeper.FindOutputConnector("EX1"));
    EXPECT_FALSE(keeper.FindOutputConnector("EX2"));
    // The default is asked back through GetText, so it shows the text as the node changed it.
    EXPECT_EQ(keeper.FindInputConnector("TXT")->GetDefaultValue(), reflect::Value(std::string("kept!")));
    EXPECT_EQ(*keeper.FindInputConnector<Text>("TXT")->Get(), "kept!");
    // The typed lookup gives null when the connector exists but holds another type.
    EXPECT_EQ(keeper.FindInputConnector<float>("TXT"), nullptr);
    // The count would ask for two thousand million outputs. It has to end in an exception instead
    // of using up the memory.
    EXPECT_THROW(keeper.FindInputConnector("OC")->SetDefaultValue(2'000'000'000), std::length_error) << "Stored graphs may say anything.";

    GraphNode& sum = test.Add("TestAdd", {{"INA", 3.f}});
    // A whole 3 isn't converted to a float. The refused value leaves the old default of 3.f in
    // place.
    EXPECT_THROW(sum.FindInputConnector("INA")->SetDefaultValue(3), std::invalid_argument);
    EXPECT_EQ(sum.FindInputConnector("INA")->GetDefaultValue(), reflect::Value(3.f));
    // An empty box isn't a wrong type: it sets the default back to the type's zero.
    sum.FindInputConnector("INA")->SetDefaultValue({});
    EXPECT_EQ(sum.FindInputConnector("INA")->GetDefaultValue(), reflect::Value(0.f));
}

TEST(GraphNodeTest, AuthorsAndMessagesGetReadableNames)
{
    TestGraph test;
    EXPECT_EQ(test.Add("TestBranch").FindInputConnector("CON")->Describe(), "\"Condition\" (CON) of TestBranch 1");
    const auto description = NodeType::From(reflect::Type::Find("TestIsLess"))->Describe();
    EXPECT_EQ(description.inputs.at(1).display, "Value 2");
    // TestIsLess was given texts for its inputs only, so this one is supplied for it.
    EXPECT_EQ(description.outputs.at(0).toolTip, "Result");
}

} // namespace
