/*
 * Checks how events begin paths in a graph. The fixture hands its graph to a controller; events
 * come from the controller, the EventManager, input or a wire, and Frame lets the world run once
 * and returns what the paths have noted. A path mostly doesn't run when its event is sent but in
 * the next frame, so the tests send first and compare afterwards. A note is the text, a 0 and a
 * blank, as in "update0 ".
 */
#include "core/EventManager.h"
#include "engine/Transform.h"
#include "engine/input/Input.h"
#include "engine/physics/Contact.h"
#include "graph/runtime/GraphController.h"
#include "graph/runtime/GraphEvents.h"
#include "tests/graph/TestGraph.h"

using namespace Zub;

namespace
{

using reflect::Value;

Value Text(const char* text)
{
    return std::string(text);
}

/// A graph with a controller, whose frames are steps.
class EventNodes : public testing::Test
{
protected:
    // The controller gets the graph while it is empty. Tests add their nodes afterwards and then
    // call Begin, without which the nodes wouldn't listen.
    EventNodes() { controller.SetGraph(test.graph); }

    /// Notes the text whenever the path comes out there.
    void Note(GraphNode& node, std::string_view output, const char* text)
    {
        // Each call adds a node of its own, so several outputs can be noted side by side.
        test.Wire(node, output, test.Add("TestNote", {{"TXT", Text(text)}}), "EX");
    }
    // Takes the notes away as well, so a comparison sees only what was written since the last one.
    std::string Frame()
    {
        World::Frame(0.02f);
        return TestGraph::TakeNotes();
    }

    // Must stay above the controller: its constructor resets the world, and the object of the
    // controller has to be made after that.
    TestGraph test;
    GraphController& controller = SceneObject::Create("Graph").AddComponent<GraphController>();
};

// Begin comes after the controller was enabled, so the first frame notes only the update.
TEST_F(EventNodes, TheControllerBeginsPaths)
{
    Note(test.Add("GraphNodeEventOnEnable"), "EX", "enabled");
    Note(test.Add("GraphNodeEventOnDisable"), "EX", "disabled");
    Note(test.Add("GraphNodeEventUpdate"), "EX", "update");
    test.Begin();
    EXPECT_EQ(Frame(), "update0 ");
    EXPECT_EQ(Frame(), "update0 ");
    controller.SetEnabled(false);
    EXPECT_EQ(Frame(), "");
    controller.SetEnabled(true);
    // Disabling was heard at once, but its path had to wait for a frame. The notes follow the
    // order in which the nodes were added, not the order of the events.
    EXPECT_EQ(Frame(), "enabled0 disabled0 update0 ");
    // Taking the graph away must also take its nodes off the events of the controller.
    controller.SetGraph(nullptr);
    EXPECT_TRUE(controller.eventUpdate.IsEmpty());
    EXPECT_TRUE(controller.eventOnEnable.IsEmpty());
}

// An event of the application and a local one may share a name: each reaches only the listener of
// its own kind.
TEST_F(EventNodes, ListenersHearNamedEvents)
{
    GraphNode& listener = test.Add("GraphNodeEventListener", {{"EV", Text("Alarm")}});
    GraphNode& local = test.Add("GraphNodeEventListener", {{"EV", Text("Alarm")}, {"LO", true}});
    Note(listener, "EX", "heard");
    Note(local, "EX", "heard locally");
    test.Begin();
    Frame();
    EventManager::BroadcastEvent("Alarm");
    EXPECT_EQ(Frame(), "heard0 ");
    // The local name is made by the controller, so the same "Alarm" in another graph isn't meant.
    EventManager::BroadcastEvent(controller.LocalEventID("Alarm"), &controller);
    EXPECT_EQ(Frame(), "heard locally0 ");

    // The new name counts from the next time the listener is enabled. That is why the controller
    // is switched off and on, with an "Alarm" in between that nobody may hear.
    listener.FindInputConnector<Zub::Text>("EV")->SetDefault("Fire");
    controller.SetEnabled(false);
    EventManager::BroadcastEvent("Alarm");
    controller.SetEnabled(true);
    EXPECT_EQ(Frame(), "") << "It didn't listen.";
    EventManager::BroadcastEvent("Alarm");
    EXPECT_EQ(Frame(), "");
    EventManager::BroadcastEvent("Fire");
    EXPECT_EQ(Frame(), "heard0 ");

    controller.SetGraph(nullptr);
    // A subscription left behind would still hold the graph and raise the count above the one
    // pointer of the test.
    EXPECT_EQ(test.graph.use_count(), 1) << "No event leads to it any more.";
}

// The reset happens during the broadcast, before the next frame, and the path of the listener
// still runs in that frame.
TEST_F(EventNodes, AnEventCanResetTheGraph)
{
    GraphNode& listener = test.Add("GraphNodeEventListener", {{"EV", Text("Reset")}, {"RG", true}});
    Note(listener, "EX", "reset");
    GraphNode& count = test.Add("TestCount");
    test.Begin();
    Frame();
    // Reading uses the counter up, which makes the reset visible.
    count.FindOutputConnector("OUT")->GetValue();
    EXPECT_FALSE(count.CanProcess());
    EventManager::BroadcastEvent("Reset");
    EXPECT_TRUE(count.CanProcess());
    EXPECT_EQ(Frame(), "reset0 ");
}

// The broadcast runs in each frame, because the update node drives it.
TEST_F(EventNodes, BroadcastsReachTheApplicationOrOnlyTheirGraph)
{
    GraphNode& update = test.Add("GraphNodeEventUpdate");
    GraphNode& broadcast = test.Add("GraphNodeEventBroadcast", {{"EV", Text("Alarm")}, {"LO", true}});
    test.Wire(update, "EX", broadcast, "EX");
    Note(test.Add("GraphNodeEventListener", {{"EV", Text("Alarm")}}), "EX", "heard");
    Note(test.Add("GraphNodeEventListener", {{"EV", Text("Alarm")}, {"LO", true}}), "EX", "heard locally");
    test.Begin();
    EXPECT_EQ(Frame(), "heard locally0 ");
    // The frame after the change is skipped without a look at its notes; the one after it must
    // hear only the application's event.
    broadcast.FindInputConnector<bool>("LO")->SetDefault(false);
    Frame();
    EXPECT_EQ(Frame(), "heard0 ");
    // An event without a name isn't sent to anybody.
    broadcast.FindInputConnector<Zub::Text>("EV")->SetDefault("");
    Frame();
    EXPECT_EQ(Frame(), "");
}

/// Tests send events from its output.
class Sender final : public FlowNode
{
    // Ends any path at once; the node is there for its event output.
    Next Execute(float /*timeStep*/) override { return Next::End; }

    EventOutput events{"EVF"};
};

/// Notes the events that it is handed.
class Receiver final : public GraphNode, public IGraphNodeEventProcessor
{
public:
    // Writes straight to the notes, without a number, so an event shows up as often as it is
    // handed over.
    void ProcessEvent(const GraphEventPacket& eventPacket) override { *TestGraph::notes += "handed " + eventPacket.eventName + " "; }

private:
    // Gives the node itself as a value, so that a wire can carry it to the node that hands events
    // over.
    Output<IGraphNodeEventProcessor*> itself{"OUT", "", "", this};
};

const NodeType nodes[] = {Node<Sender>("TestEventSource", ""), Node<Receiver>("TestEventTaker", "")};

// One output feeds three nodes: one begins a path, one passes the event on to the application and
// one hands it to a processor.
TEST_F(EventNodes, EventsComeAlongWires)
{
    GraphNode& sender = test.Add("TestEventSource");
    // The cast holds because Sender declares "EVF" as an EventOutput.
    const auto send = [&](const char* event) { static_cast<EventOutput*>(sender.FindOutputConnector("EVF"))->BroadcastEvent(event); };
    GraphNode& listener = test.Add("GraphNodeEventEventFlow", {{"EV", Text("Open")}});
    GraphNode& broadcast = test.Add("GraphNodeEventBroadcastEventFlow");
    GraphNode& hand = test.Add("GraphNodeEventBroadcastEventProcessor");
    test.Wire(sender, "EVF", listener, "EVF");
    test.Wire(sender, "EVF", broadcast, "EV");
    test.Wire(sender, "EVF", hand, "EV");
    test.Wire(test.Add("TestEventTaker"), "OUT", hand, "EP");
    Note(listener, "EX", "listener");
    Note(hand, "EX", "handed over");
    Note(test.Add("GraphNodeEventListener", {{"EV", Text("Close")}}), "EX", "application");
    test.Begin();
    EXPECT_EQ(Frame(), "");
    send("Open");
    EXPECT_EQ(Frame(), "handed Open listener0 handed over0 ");
    send("Close");
    send("Close");
    // Two events between two frames are both handed over, while the listener of the application
    // begins its path once.
    EXPECT_EQ(Frame(), "handed Close handed Close application0 ") << "Also what came between two frames.";
    send("Close");
    // The event sent just before is still waiting here and has to be dropped. The notes are
    // emptied so that only the next frame counts.
    test.graph->Initialise(true);
    TestGraph::TakeNotes();
    EXPECT_EQ(Frame(), "") << "A graph that begins anew forgets what it was told.";
}

// The tests call the events of the controller directly, so no physics has to run.
TEST_F(EventNodes, ContactsBeginPaths)
{
    GraphNode& collision = test.Add("GraphNodeEventOnCollision");
    Note(collision, "EXB", "begin");
    Note(collision, "EXU", "update");
    Note(collision, "EXE", "end");
    const GraphNode& unheard = test.Add("GraphNodeEventOnCollision");
    test.Begin();
    EXPECT_EQ(Frame(), "");

    SceneObject& wall = SceneObject::Create("Wall");
    Collider& collider = wall.AddComponent<BoxCollider>();
    const Contact contact{.collider = &collider, .points = {{.point = {1, 2, 3}}}, .impulse = {0, 5, 0}};
    controller.eventOnCollisionEnter(contact);
    controller.eventOnCollisionStay(contact);
    // Enter and stay came within one frame, and only the beginning is noted. A stay in a later
    // frame gives the update.
    EXPECT_EQ(Frame(), "begin0 ");
    const auto read = [&](std::string_view output) { return collision.FindOutputConnector(output)->GetValue(); };
    EXPECT_EQ(read("COL"), Value(Ref<Collider>(&collider)));
    EXPECT_EQ(read("GO"), Value(Ref<SceneObject>(&wall)));
    EXPECT_EQ(read("TF"), Value(Ref<Transform>(&wall.GetTransform())));
    // The wall has no body, so the output is absent while collider, object and transform are
    // there.
    EXPECT_EQ(read("RB"), Value());
    EXPECT_EQ(read("IMP"), Value(Vector3(0, 5, 0)));
    EXPECT_EQ(read("CON").As<Array<ContactPoint>>()->at(0).point, Vector3(1, 2, 3));
    EXPECT_EQ(unheard.FindOutputConnector("IMP")->GetValue(), Value(Vector3(0, 5, 0))) << "Other paths may read it.";
    controller.eventOnCollisionStay(contact);
    EXPECT_EQ(Frame(), "update0 ");
    controller.eventOnCollisionExit({});
    EXPECT_EQ(Frame(), "end0 ");
    // The exit came with an empty contact, which replaces the wall that was kept from before.
    EXPECT_EQ(read("GO"), Value());
}

// The notes carry the names of the outputs, so the expected texts tell directly which path ran.
TEST_F(EventNodes, KeysAndFingersBeginPaths)
{
    GraphNode& key = test.Add("GraphNodeEventKey", {{"KC", KeyCode::Space}});
    for (const char* output : {"EXD", "EXH", "EXU"})
        Note(key, output, output);
    GraphNode& touch = test.Add("GraphNodeEventTouch");
    for (const char* output : {"EXB", "EXM", "EXS", "EXE", "EXC"})
        Note(touch, output, output);
    test.Begin();
    EXPECT_EQ(Frame(), "");
    ::Input::Send(KeyChange{KeyCode::Space, true});
    EXPECT_EQ(Frame(), "EXD0 ");
    // Nothing new was sent: a key that stays down changes from pressed to held by itself.
    EXPECT_EQ(Frame(), "EXH0 ");
    ::Input::Send(KeyChange{KeyCode::Space, false});
    EXPECT_EQ(Frame(), "EXU0 ");

    const auto send = [](int finger, Vector2 position, TouchPhase phase) {
        ::Input::Send(Touch{.fingerId = finger, .position = position, .phase = phase});
    };
    send(0, {5, 6}, TouchPhase::Began);
    // The node listens to finger 1 unless it is told otherwise.
    EXPECT_EQ(Frame(), "") << "That is another finger.";
    send(1, {5, 6}, TouchPhase::Began);
    EXPECT_EQ(Frame(), "EXB0 ");
    EXPECT_EQ(touch.FindOutputConnector("TOU")->GetValue().As<Touch>().position, Vector2(5, 6));
    // A finger without news counts as resting, until it moves or ends.
    EXPECT_EQ(Frame(), "EXS0 ");
    send(1, {7, 6}, TouchPhase::Moved);
    EXPECT_EQ(Frame(), "EXM0 ");
    send(1, {7, 6}, TouchPhase::Ended);
    EXPECT_EQ(Frame(), "EXE0 ");
}

} // namespace
