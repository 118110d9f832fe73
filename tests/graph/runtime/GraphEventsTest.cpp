/*
 * Sends events along wires between test nodes and reads from the shared notes which node got them,
 * in which order and with which data. An Ear writes down a packet and then sends it on through its
 * own output, so chains and even circles are built from one type of node. Other tests read an
 * event output as text and let a node answer itself.
 */
#include "graph/runtime/GraphEvents.h"

#include "engine/Log.h"
#include "engine/NumberText.h"
#include "tests/graph/TestGraph.h"

using namespace Zub;

namespace
{

class Ear final : public GraphNode, public IGraphNodeEventProcessor
{
public:
    void ProcessEvent(const GraphEventPacket& packet) override
    {
        *TestGraph::notes += fmt::format("{}:{}", GetID(), packet.eventName);
        for (const reflect::Value& value : packet.eventData)
            *TestGraph::notes += "," + ToText(value.As<float>());
        *TestGraph::notes += " ";
        // Sent on only after the note is written, so the notes stand in the order of arrival.
        echo.BroadcastEvent(packet);
    }

private:
    EventInput open{"Open"};
    EventInput any{"ANY", "", "", ConnectorFlags::AcceptAnyEvent};
    EventOutput echo{"EVO"};
};

const NodeType nodes[] = {Node<Ear>("TestEar", "")};

EventOutput& GetEvents(const GraphNode& node)
{
    return dynamic_cast<EventOutput&>(*node.FindOutputConnector("EVO"));
}

TEST(GraphEventsTest, EventsReachInputsThatAreCalledLikeThemOrAcceptAll)
{
    TestGraph test;
    GraphNode& sender = test.Add("TestEar");
    GraphNode& receiver = test.Add("TestEar");
    GraphNode& next = test.Add("TestEar");
    test.Wire(sender, "EVO", receiver, "Open");
    test.Wire(sender, "EVO", receiver, "Open");
    test.Wire(receiver, "EVO", next, "ANY");
    // Case counts: "open" doesn't reach "Open".
    GetEvents(sender).BroadcastEvent("open");
    EXPECT_EQ(TestGraph::TakeNotes(), "");
    // The first wire takes the event to node 2 and through its echo to node 3 before the second
    // wire has its turn.
    GetEvents(sender).BroadcastEvent("Open", {0.5f});
    EXPECT_EQ(TestGraph::TakeNotes(), "2:Open,0.5 3:Open,0.5 2:Open,0.5 3:Open,0.5 ") << "Each wire brings it.";
    test.Wire(sender, "EVO", next, "ANY");
    // The enumerator travels under its name, which node 2 doesn't hear at "Open".
    GetEvents(sender).BroadcastEvent(LogLevel::Warning);
    EXPECT_EQ(TestGraph::TakeNotes(), "3:Warning ");
}

TEST(GraphEventsTest, TextsShowWhatWasSentSinceTheNodeRan)
{
    TestGraph test;
    GraphNode& ear = test.Add("TestEar");
    GraphNode& note = test.Add("TestNote");
    test.Wire(ear, "EVO", note, "TXT");
    const auto& text = *note.FindInputConnector<Text>("TXT");
    EXPECT_EQ(text.Get().value_or("none"), "");
    GetEvents(ear).BroadcastEvent("Open");
    GetEvents(ear).BroadcastEvent("Close");
    EXPECT_EQ(text.Get().value_or("none"), "Open\nClose");
    // Initialising empties the text, which stays an empty string and not a missing value.
    ear.Initialise();
    EXPECT_EQ(text.Get().value_or("none"), "");
}

TEST(GraphEventsTest, EventsWithinEventsEndSomewhere)
{
    TestGraph test;
    GraphNode& ear = test.Add("TestEar");
    for (int i = 0; i < 2; ++i) // Without an end there would be 2^64.
        test.Wire(ear, "EVO", ear, "ANY");
    const LogCapture log;
    GetEvents(ear).BroadcastEvent("Echo");
    EXPECT_TRUE(log.Has("TestEar 1 of a graph sends an event within too many others", LogLevel::Error));
    // Many branches reach the limit, yet one error is logged.
    EXPECT_EQ(log.Count(LogLevel::Error), 1);
}

} // namespace
