#include "engine/graphics/Screen.h"
#include "engine/input/Input.h"
#include "tests/graph/TestGraph.h"

using namespace Zub;

namespace
{

using reflect::Value;

Value Read(GraphNode& node, std::string_view output)
{
    return node.FindOutputConnector(output)->GetValue();
}

TEST(DeviceNodes, TellWhatTheDeviceMeasures)
{
    TestGraph test;
    *::Input::acceleration = {0.1f, -0.9f, 0.2f};
    *::Input::gyroscope = {.enabled = true, .gravity = {0, -1, 0}, .updateInterval = 0.02f};
    GraphNode& accelerometer = test.Add("GraphNodeDeviceAccelerometer");
    GraphNode& gyroscope = test.Add("GraphNodeDeviceGyroscope");
    GraphNode& screen = test.Add("GraphNodeDeviceScreen");
    GraphNode& touches = test.Add("GraphNodeDeviceTouches");
    test.Begin();
    EXPECT_EQ(Read(accelerometer, "AY"), Value(-0.9f));
    EXPECT_EQ(Read(accelerometer, "AV"), Value(Vector3(0.1f, -0.9f, 0.2f)));
    EXPECT_EQ(Read(gyroscope, "GEN"), Value(true));
    EXPECT_EQ(Read(gyroscope, "GGV"), Value(Vector3(0, -1, 0)));
    EXPECT_EQ(Read(gyroscope, "GUI"), Value(0.02f));
    EXPECT_EQ(Read(screen, "SW"), Value(Screen::width));
    EXPECT_EQ(Read(touches, "TCO"), Value(0));
    ::Input::Send(Touch{.fingerId = 3});
    World::Frame(0.1f);
    EXPECT_EQ(Read(touches, "TCO"), Value(1)) << "They are read anew each time.";
    EXPECT_EQ(Read(touches, "TOU").As<Array<Touch>>()->at(0).fingerId, 3);
}

} // namespace
