/*
 * Checks nodes that reach outside of the graph: sensors, screen, touches, a singleton, the log and
 * sounds. The first tests set the state of the engine directly and pull values from outputs
 * through Read; the last one pushes a path through wired nodes with Step. That state is global, so
 * the tests rely on the reset of the world in TestGraph.
 */
#include "core/EventManager.h"
#include "engine/Log.h"
#include "engine/graphics/Screen.h"
#include "engine/input/Input.h"
#include "engine/sound/AudioClip.h"
#include "engine/sound/Sound.h"
#include "engine/sound/SoundBank.h"
#include "graph/nodes/GetSingleton.h"
#include "graph/nodes/NodeSettings.h"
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
    // A touch that was sent is counted only after a frame.
    World::Frame(0.1f);
    EXPECT_EQ(Read(touches, "TCO"), Value(1)) << "They are read anew each time.";
    EXPECT_EQ(Read(touches, "TOU").As<Array<Touch>>()->at(0).fingerId, 3);
}

// Registers a node for the singleton under a name that TestGraph::Add can look up.
const NodeType nodes[] = {Node<GetSingleton<EventManager>>("TestGetEventManager", "")};

TEST(DeviceNodes, SingletonsAreMadeWhenSomebodyReadsThem)
{
    TestGraph test;
    GraphNode& node = test.Add("TestGetEventManager");
    test.Begin();
    // Has to come before the read, because reading the output is what makes the manager.
    EXPECT_FALSE(EventManager::ValidInstance());
    const Value read = Read(node, "S");
    EXPECT_EQ(read, Value(Ref<EventManager>(EventManager::NullableInstance())));
    World::Destroy(EventManager::Instance());
    World::Frame(0.1f);
    *SingletonGlobals::appQuitting = true;
    // The manager is gone and the application is quitting, so a new read must give nothing instead
    // of making another one.
    node.Initialise();
    EXPECT_EQ(Read(node, "S"), Value());
}

TEST(DeviceNodes, PathsPassLogsAndSounds)
{
    const LogCapture log;
    TestGraph test;
    auto& bank = World::CreateAsset<SoundBank>();
    bank.sounds = {{.name = "Bell", .clips = {&World::CreateAsset<AudioClip>("tone", std::vector<std::int16_t>(44100), 1, 44100)}}};
    Sound::Load(bank);
    // The path runs from the beginning through log and sound to the note. The note at the end
    // proves that both nodes passed it on.
    GraphNode& line =
        test.Add("GraphNodeDebugLog", {{"TYP", LogNodeType::Warning}, {"PFX", std::string("Door: ")}, {"MSG", std::string("open")}});
    GraphNode& sound = test.Add("GraphNodeSonrelPostEvent", {{"EV", std::string("Bell")}});
    test.Wire(test.Add("TestBegin"), "EX", line, "EX");
    test.Wire(line, "EX", sound, "EX");
    test.Wire(sound, "EX", test.Add("TestNote"), "EX");
    test.Begin();
    test.Step();
    EXPECT_EQ(TestGraph::TakeNotes(), "nothing0 ");
    EXPECT_TRUE(Sound::IsActive("Bell"));
#ifndef NDEBUG
    // Prefix and text arrive as one message. Builds with NDEBUG don't expect it.
    EXPECT_TRUE(log.Has("Door: open", LogLevel::Warning));
#endif
}

} // namespace
