/*
 * Checks pairs of redirect nodes, which join two places of a graph by a shared number instead of a
 * drawn wire. What enters a RedirectOut at IN leaves the RedirectIn with the same ID at OUT, be it
 * a value, a path or an event. The tests change numbers and wires between calls of Begin(), so the
 * joints have to follow the current state and neither pile up nor go round for ever.
 */
#include "graph/runtime/GraphEvents.h"
#include "tests/graph/TestGraph.h"

using namespace Zub;

namespace
{

TEST(RedirectNodes, CarryValuesInWhateverOrderTheyAreWired)
{
    TestGraph test;
    // The receiving end is added before the sending one, so a joint can't depend on the order of
    // the nodes.
    GraphNode& to = test.Add("GraphNodeUtilityRedirectInFloat", {{"ID", 7}});
    GraphNode& note = test.Add("TestNote");
    GraphNode& from = test.Add("GraphNodeUtilityRedirectOutFloat", {{"ID", 7}, {"IN", 3.f}});
    GraphNode& second = test.Add("GraphNodeUtilityRedirectOutFloat", {{"ID", 7}, {"IN", 4.f}});
    GraphNode& count = test.Add("TestCount");
    test.Wire(test.Add("TestBegin"), "EX", note, "EX");
    test.Wire(to, "OUT", note, "VAL");
    // Differs from the 3 and 4 at the redirects, so the note shows which value it used.
    note.FindInputConnector<float>("VAL")->SetDefault(5);
    test.Begin();
    test.Step();
    EXPECT_EQ(TestGraph::TakeNotes(), "nothing5 ") << "Without a source the input stays unbound.";
    EXPECT_EQ(to.FindOutputConnector("OUT")->GetValue(), reflect::Value(3.f)) << "The first one has the number.";

    // From here on there is a source behind the number, and Begin() runs again for the note to be
    // fed by it.
    test.Wire(count, "OUT", from, "IN");
    test.Wire(test.Add("TestAdd"), "OUTA", second, "IN");
    test.Begin();
    test.Step();
    test.Step();
    // The count goes up by one for each path. A source that worked twice in a step would skip a
    // number.
    EXPECT_EQ(TestGraph::TakeNotes(), "nothing1 nothing2 ") << "The source works anew for each path.";

    // Both ends move twice, with neither matching in between. They must find each other at 9 and
    // leave nothing behind at 7 or 8.
    from.FindInputConnector<std::int32_t>("ID")->SetDefault(8);
    to.FindInputConnector<std::int32_t>("ID")->SetDefault(8);
    from.FindInputConnector<std::int32_t>("ID")->SetDefault(9);
    to.FindInputConnector<std::int32_t>("ID")->SetDefault(9);
    // Still the 2 of the last path, so reading the output doesn't make the source count again.
    EXPECT_EQ(to.FindOutputConnector("OUT")->GetValue(), reflect::Value(2.f));
    GraphNode& whole = test.Add("GraphNodeUtilityRedirectInInt", {{"ID", 9}});
    test.Begin();
    EXPECT_EQ(whole.FindOutputConnector("OUT")->GetValue(), reflect::Value(0)) << "That number carries another type.";
}

TEST(RedirectNodes, PathsAndEventsFollowThem)
{
    TestGraph test;
    GraphNode& flowFrom = test.Add("GraphNodeUtilityRedirectOutFlow", {{"ID", 1}});
    GraphNode& flowBetween = test.Add("GraphNodeUtilityRedirectInFlow", {{"ID", 1}});
    GraphNode& flowOn = test.Add("GraphNodeUtilityRedirectOutFlow", {{"ID", 2}});
    GraphNode& flowTo = test.Add("GraphNodeUtilityRedirectInFlow", {{"ID", 2}});
    GraphNode& begin = test.Add("TestBegin");
    test.Wire(begin, "EX", flowFrom, "IN");
    test.Wire(flowBetween, "OUT", flowOn, "IN");
    test.Wire(flowTo, "OUT", test.Add("TestNote", {{"TXT", std::string("path")}}), "EX");

    GraphNode& sender = test.Add("TestEventSource");
    GraphNode& eventFrom = test.Add("GraphNodeUtilityRedirectOutEvent", {{"ID", 1}});
    GraphNode& eventTo = test.Add("GraphNodeUtilityRedirectInEvent", {{"ID", 3}});
    // Begins with 1, the number of the first pair for paths, and joins its own partner only by
    // this later change.
    eventFrom.FindInputConnector("ID")->SetDefaultValue(3);
    GraphNode& listener = test.Add("GraphNodeEventEventFlow", {{"EV", std::string("Open")}});
    test.Wire(sender, "EVF", eventFrom, "IN");
    test.Wire(eventTo, "OUT", listener, "EVF");
    test.Wire(listener, "EX", test.Add("TestNote", {{"TXT", std::string("event")}}), "EX");
    test.Begin();
    // Sets the graph up once more after Begin(), which must not repeat the wires that the
    // redirects need.
    test.graph->Initialise(true);
    // One wire is drawn, to flowFrom. The other two fit the ends behind the numbers 1 and 2,
    // flowOn and the note.
    EXPECT_EQ(begin.FindOutputConnector("EX")->GetConnections().size(), 3U) << "No wire is added twice.";
    static_cast<EventOutput*>(sender.FindOutputConnector("EVF"))->BroadcastEvent("Open");
    test.Step();
    EXPECT_EQ(TestGraph::TakeNotes(), "path0 event0 ");
}

TEST(RedirectNodes, MayFormARing)
{
    TestGraph test;
    GraphNode& from = test.Add("GraphNodeUtilityRedirectOutFloat", {{"ID", 1}});
    GraphNode& to = test.Add("GraphNodeUtilityRedirectInFloat", {{"ID", 1}});
    // The receiver feeds the sender of its own number. Reading it has to come to an end, with the
    // default.
    test.Wire(to, "OUT", from, "IN");
    test.Begin();
    EXPECT_EQ(to.FindOutputConnector("OUT")->GetValue(), reflect::Value(0.f));
}

} // namespace
