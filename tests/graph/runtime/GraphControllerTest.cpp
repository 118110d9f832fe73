/*
 * Lets a GraphController run a small graph and looks at what reaches its nodes. A world frame
 * becomes one step of the graph, and switching the controller on starts the path of a node that
 * listens to it; the notes show which frame ran that path. The second test changes an element
 * through a node and has the controller put the first values back.
 */
#include "graph/runtime/GraphController.h"

#include "engine/Transform.h"
#include "tests/graph/TestGraph.h"
#include "ui/framework/element/UIElement.h"

using namespace Zub;

namespace
{

/// Begins a path when its controller is enabled.
class Enabled final : public EventNode
{
public:
    void Create() override { GetGraph().GetController()->eventOnEnable.Add(Bind<&Enabled::Hear>(this)); }
    void Destroy() override { GetGraph().GetController()->eventOnEnable.Remove(Bind<&Enabled::Hear>(this)); }

private:
    void Hear() { eventReceived = true; }
};

const NodeType nodes[] = {Node<Enabled>("TestEnabled", "")};

TEST(GraphControllerTest, EachFrameIsAStepAndNodesHearOfTheirObject)
{
    TestGraph test;
    auto& controller = SceneObject::Create("Panel").AddComponent<GraphController>();
    controller.SetGraph(test.graph);
    GraphNode& enabled = test.Add("TestEnabled");
    enabled.Create(); // Who subscribes twice is told once.
    test.Wire(enabled, "EX", test.Add("TestNote", {{"TXT", std::string("enabled")}}), "EX");
    test.Begin();
    World::Frame(0.1f);
    // A frame alone doesn't begin the path; it takes the switch off and on below.
    EXPECT_EQ(TestGraph::TakeNotes(), "");
    controller.SetEnabled(false);
    controller.SetEnabled(true);
    World::Frame(0.1f);
    EXPECT_EQ(TestGraph::TakeNotes(), "enabled0 ");
    EXPECT_NEAR(test.graph->GetTimeStep(), 0.1f, 1e-6f);

    World::Destroy(&controller);
    World::Frame(0.1f);
    EXPECT_EQ(test.graph.use_count(), 1) << "A destroyed controller ends its graph.";
}

TEST(GraphControllerTest, ModifiedPropertiesGetTheirFirstValueBack)
{
    TestGraph test;
    SceneObject& object = SceneObject::Create("Panel");
    auto& controller = object.AddComponent<GraphController>();
    auto& element = object.AddComponent<UIElement>();
    controller.SetGraph(test.graph);
    GraphNode& node = test.Add("TestCount");
    element.SetHeight(5);
    element.SetWidth(6);
    // Height goes from 5 to 10 to 20, so a restore must return to 5 and not to the 10 in between.
    for (const float size : {10.f, 20.f})
        for (const char* property : {"Height", "Width", "Nothing"})
            node.ModifyProperty(&element, property, size);
    EXPECT_EQ(element.GetHeight(), 20);
    controller.RestoreModifiedProperties();
    EXPECT_EQ(element.GetHeight(), 5);
    EXPECT_EQ(element.GetWidth(), 6);
    // The restore has used up the kept values, so a second one leaves this 7 alone.
    element.SetHeight(7);
    controller.RestoreModifiedProperties();
    EXPECT_EQ(element.GetHeight(), 7);

    // The event's name is followed by the instance ID in capital hex digits.
    EXPECT_EQ(controller.LocalEventID("Show"), fmt::format("Show{:X}", controller.GetInstanceId()));
}

} // namespace
