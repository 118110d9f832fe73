#include "core/EventManager.h"
#include "engine/NumberText.h"
#include "graph/runtime/Calculation.h"
#include "tests/graph/TestGraph.h"

using namespace Zub;

namespace
{

/// Hears a named event of the whole application.
class Listener final : public EventNode
{
public:
    void Create() override { EventManager::AddListener(*event.Get(), Bind<&Listener::Hear>(this)); }
    void Destroy() override { EventManager::RemoveListener(*event.Get(), Bind<&Listener::Hear>(this)); }

private:
    void Hear(Component* /*source*/, EventArguments* /*arguments*/) { eventReceived = true; }

    Input<Text> event{"EV", "Event", "Event to listen for"};
};

class Yield final : public FlowNode
{
public:
    void Initialise() override
    {
        FlowNode::Initialise();
        left = time;
    }
    Next Execute(float timeStep) override
    {
        if (!(left >= 0))
            return then;
        left -= timeStep;
        return Next::Wait;
    }

private:
    Input<float> time{"TM", "Time", "Time to Yield"};
    FlowOutput then{"EX"};
    float left = 0;
};

class Branch final : public FlowNode
{
    Next Execute(float /*timeStep*/) override { return condition ? whenTrue : whenFalse; }

    Input<bool> condition{"CON", "Condition", "Condition"};
    FlowOutput whenTrue{"EXT", "True ▶", "Execution Path if Condition is True"};
    FlowOutput whenFalse{"EXF", "False ▶", "Execution Path if Condition is False"};
};

Global<std::string> notes;

class Note final : public FlowNode
{
    Next Execute(float /*timeStep*/) override
    {
        *notes += text.Get().value_or("nothing") + ToText(number.Get()) + " ";
        return then;
    }

    Input<Text> text{"TXT"};
    Input<float> number{"VAL"};
    FlowOutput then{"EX"};
};

constexpr ConnectorText values[] = {{"INA", "Value 1", "Value"}, {"INB", "Value 2", "Value"}};

const NodeType nodes[] = {
    Node<Listener>("TestListener", "Test/Listener"),
    Node<Yield>("TestYield", "Test/Yield"),
    Node<Branch>("TestBranch", "Test/Branch"),
    Node<Note>("TestNote", "Test/Note"),
    Calculation(
        "TestAdd", "Test/Add", [](float a, float b) { return a + b; }, values),
    Calculation("TestIsLess", "Test/IsLess", [](float a, float b) { return a < b; }, {"INA", "INB"}),
    Calculation("TestLength", "Test/Length", [](const std::string& text) { return static_cast<std::int32_t>(text.size()); }, {"IN"}),
    Calculation("TestSplit", "Test/Split", [](Vector2 v) { return std::tuple(v.x, v.y); }, {"IN"}, {"X", "Y"}),
};

TEST(GraphNode, PathsRunFromNodeToNodeAndReadThroughWires)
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

    const auto alarm = [&](int steps) {
        test.Step();
        EventManager::BroadcastEvent("Alarm");
        for (int i = 0; i < steps; ++i)
            test.Step(0.1f);
    };
    alarm(2);
    EXPECT_EQ(*notes, "");
    test.Step();
    EXPECT_EQ(*notes, "low3 ");
    sum.FindInputConnector<float>("INB")->SetDefault(5);
    alarm(3);
    EXPECT_EQ(*notes, "low3 high6 ");
}

TEST(GraphNode, CalculationsAreFunctionsOfTheirInputs)
{
    EXPECT_EQ(Calculate("TestAdd", {1.f, 2.5f}), std::vector<reflect::Value>{3.5f});
    EXPECT_EQ(Calculate("TestSplit", {Vector2(1, 2)}), (std::vector<reflect::Value>{1.f, 2.f}));
    EXPECT_EQ(Calculate("TestLength", {std::string("long")}), std::vector<reflect::Value>{4});
}

} // namespace
