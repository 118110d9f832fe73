// Figures that fly along a part of their path, or leap.
#include "ai/movement/AIAction_JetPack.h"
#include "ai/movement/AIAction_Patrol.h"
#include "core/Rand.h"
#include "levelscript/markers/WayPointPath.h"
#include "levelscript/messages/Messager.h"
#include "tests/ai/movement/WalkingTest.h"
#include "tests/support/ArrivalAction.h"

namespace
{

using State = AIAction_JetPack::FlightState;

// The fliers record the names of the waypoints they reach, in order, so a test can compare the
// whole journey with a string such as ABCDE.
class FlightTest : public WalkingTest
{
protected:
    /// From A it walks to B, where it takes off, and flies over C and D to E.
    void LoadWay(int pathType, std::string_view fieldsOfC = "\"behaviourFlags\": 8192") const
    {
        // B, C and D carry the flag 8192 for flying, unless a test gives C other fields. A and E
        // have no height and no flag, so the way begins and ends on foot.
        Load(fmt::format(R"({{"paths": [{{"pathID": "Way", "pathType": {}, "waypointList": [
            {{"markupID": "A", "markUpPos": {{"x": 4, "z": 5}}}},
            {{"markupID": "B", "markUpPos": {{"x": 8, "z": 5}}, "behaviourFlags": 8192}},
            {{"markupID": "C", "markUpPos": {{"x": 15, "y": 4, "z": 5}}, {}}},
            {{"markupID": "D", "markUpPos": {{"x": 25, "y": 3, "z": 10}}, "behaviourFlags": 8192}},
            {{"markupID": "E", "markUpPos": {{"x": 20, "z": 15}}, "radius": 3, "value1": 0}}]}}]}})",
                         pathType, fieldsOfC));
    }
    static AIBrain& MakeFlier(std::string_view actions)
    {
        return MakeWalker({3, 0, 5}, fmt::format("enemypatrol:pathName=Way enemypatrolpause testarrivals {}", actions));
    }
    // Searched by kind, since a figure may have the leap action instead of the jetpack, and this
    // has to find its state as well.
    static State GetState(const AIBrain& flier) { return flier.FindActionOfKind<AIAction_JetPack>()->GetFlightState(); }
    static const std::string& GetArrivals(const AIBrain& flier) { return flier.FindAction<ArrivalAction>()->arrivals; }
};

// In a frame of up to 0.9 seconds a flier can cross most of a leg, so a waypoint may be passed
// between two frames and must still count.
TEST_F(FlightTest, MissesNoWaypointInFramesOfAnyLength)
{
    for (const float longest : {1 / 60.f, 0.1f, 0.9f}) {
        SCOPED_TRACE(longest);
        LoadWay(7);
        AIBrain& flier = MakeFlier("jetpack:speed=8");
        float highest = 0;
        for (float time = 0; time < 40;) {
            // Frames vary between half the longest and the longest, so arrivals don't fall on a
            // regular beat.
            const float frame = Rand::RandomFloat(longest / 2, longest);
            World::Frame(frame);
            time += frame;
            highest = std::max(highest, flier.GetTransform().GetPosition().y);
        }
        // The exact string means that none is missed, none comes twice and the order is kept.
        EXPECT_EQ(GetArrivals(flier), "ABCDE");
        // C is 4 metres up and D 3, so the limit lies below both and the flier needn't touch
        // either exactly.
        EXPECT_GT(highest, 2.5f);
        EXPECT_EQ(GetState(flier), State::InActive);
        EXPECT_LT(Distance(flier.GetTransform().GetPosition(), {20, 0, 15}), 1.5f);
        World::DestroyImmediate(&flier.GetSceneObject());
    }
}

// C holds the flier for 4 seconds with navigateType 12. Time within half a metre of C is counted
// in tenths of a second, so 45 allows for coming and going: anything from 3.9 to 5.1 seconds will
// do.
TEST_F(FlightTest, WaitsInTheAirAsLongAsTheWaypointSays)
{
    LoadWay(7, R"("behaviourFlags": 8192, "navigateType": 12, "value1": 4)");
    AIBrain& flier = MakeFlier("jetpack:speed=8");
    int waits = 0; // In tenths of a second.
    for (int i = 0; i < 300; ++i) {
        Run(0.1f);
        waits += Distance(flier.GetTransform().GetPosition(), {15, 4, 5}) < 0.5f;
    }
    EXPECT_NEAR(waits, 45, 6);
    EXPECT_EQ(GetArrivals(flier), "ABCDE");
}

TEST_F(FlightTest, HopsFromWaypointToWaypointWithoutACurve)
{
    LoadWay(3);
    AIBrain& flier = MakeFlier("jetpack jetpackweb:speed=15");
    Run(40, 0.05f);
    EXPECT_EQ(GetArrivals(flier), "ABCDE");
    EXPECT_EQ(GetState(flier), State::InActive);
    EXPECT_LT(Distance(flier.GetTransform().GetPosition(), {20, 0, 15}), 1.5f);
}

// The first path ends in the air at C, whose navigateType 16 sends the flier over to another one.
// From C it is 3 metres to D, about 6.5 to F and 7.1 to E, so D has to come first.
TEST_F(FlightTest, GoesOverToTheNearestPathAndVisitsAllOfIt)
{
    Load(R"({"paths": [
        {"pathID": "Way", "markUpPos": {"x": 4, "z": 5}, "pathType": 7, "waypointList": [
            {"markupID": "A", "markUpPos": {"x": 4, "z": 5}}, {"markupID": "B", "markUpPos": {"x": 8, "z": 5}, "behaviourFlags": 8192},
            {"markupID": "C", "markUpPos": {"x": 15, "y": 4, "z": 5}, "behaviourFlags": 8192, "navigateType": 16}]},
        {"pathID": "Air", "markUpPos": {"x": 15, "y": 4, "z": 5}, "pathType": 3, "waypointList": [
            {"markupID": "D", "markUpPos": {"x": 18, "y": 4, "z": 5}, "behaviourFlags": 8192},
            {"markupID": "E", "markUpPos": {"x": 22, "y": 5, "z": 5}, "behaviourFlags": 8192},
            {"markupID": "F", "markUpPos": {"x": 20, "y": 3, "z": 9}, "behaviourFlags": 8192}]}]})");
    AIBrain& flier = MakeFlier("jetpack:speed=8 jetpackweb:speed=15");
    Run(60, 0.05f);
    EXPECT_EQ(GetArrivals(flier).substr(0, 4), "ABCD") << "The nearest one comes first.";
    // Both must come up more than once, as the flier goes on round the second path for the rest of
    // the minute.
    for (const char waypoint : {'E', 'F'})
        EXPECT_GT(std::ranges::count(GetArrivals(flier), waypoint), 1) << waypoint;
    // No waypoint of the second path is on the ground, so it must still be flying.
    EXPECT_EQ(GetState(flier), State::InFlight);
    EXPECT_GT(flier.GetTransform().GetPosition().y, 2);
}

TEST_F(FlightTest, ClipsThatTellNothingDontKeepItInTheAir)
{
    LoadWay(7);
    AIBrain& flier = MakeFlier("jetpack:speed=8");
    // Without a controller no clip can report that it has ended, so the launch needs another way
    // out. It is still launching after 9.5 seconds, but the whole flight must be over 25 seconds
    // later.
    flier.OwnerAnim()->SetController(nullptr);
    flier.FindActionOfKind<AIAction_JetPack>()->CheckBeginFlight(true);
    Run(9.5f);
    EXPECT_EQ(GetState(flier), State::Launching);
    Run(25);
    EXPECT_EQ(GetState(flier), State::InActive);
}

// A leap goes from A over 7 metres to B. Leaving out value2 must give about the same height as
// setting it to 10. With value1 at 0 there is no leap, yet the figure still gets to every waypoint
// on foot.
TEST_F(FlightTest, LeapsLikeAStoneIfThereIsAWayToDoSo)
{
    const struct {
        const char* what;
        const char* fields;
        float highest;
        bool leaps;
    } cases[] = {{"leaps", R"("value1": 5, "value2": 10)", 3.2f, true},
                 {"usual gravity", R"("value1": 5)", 3.2f, true},
                 {"no speed", R"("value1": 0, "value2": 10)", 0, false}};
    for (const auto& each : cases) {
        SCOPED_TRACE(each.what);
        Load(fmt::format(R"({{"paths": [{{"pathID": "Way", "pathType": 3, "waypointList": [
            {{"markupID": "A", "markUpPos": {{"x": 8, "z": 5}}, "behaviourFlags": 8192, {}}},
            {{"markupID": "B", "markUpPos": {{"x": 15, "z": 5}}}},
            {{"markupID": "C", "markUpPos": {{"x": 20, "z": 5}}, "behaviourFlags": 8192, "value1": 5}}]}}]}})",
                         each.fields));
        AIBrain& leaper = MakeFlier("leap");
        // Stays near 0 for whoever only walks, so the height alone tells whether there was a leap.
        float highest = 0;
        for (int i = 0; i < 250; ++i) {
            Run(0.1f);
            highest = std::max(highest, leaper.GetTransform().GetPosition().y);
        }
        EXPECT_NEAR(highest, each.highest, 0.5f);
        EXPECT_EQ(GetArrivals(leaper), "ABC") << "There is no leap from the last one.";
        // C has the flag and a speed too, but nothing follows it, so no leap may have begun there.
        EXPECT_EQ(GetState(leaper), State::InActive);
        EXPECT_LT(Distance(leaper.GetTransform().GetPosition(), {20, 0, 5}), 1.5f);
        World::DestroyImmediate(&leaper.GetSceneObject());
    }
}

} // namespace
