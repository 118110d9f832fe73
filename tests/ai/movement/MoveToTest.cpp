// How figures get to markers.
#include "ai/movement/AIAction_MoveTo.h"

#include "ai/brain/AIBrainStatus.h"
#include "ai/movement/AIPathBrain.h"
#include "core/Rand.h"
#include "core/ScalarMath.h"
#include "tests/ai/movement/WalkingTest.h"

namespace
{

/// Counts how often somebody has arrived.
struct Arrivals : std::enable_shared_from_this<Arrivals> {
    void Add() { ++count; }
    int count = 0;
};

class MoveToTest : public WalkingTest
{
};

// The mark is at (12, 8), and the starts range from about 11.7 metres away to right on it, where
// no step is needed. Those that must stop exactly may be a centimetre off; the others may stop
// anywhere within the radius of 1.
TEST_F(MoveToTest, EndsOnItsMarkWhereverItBegins)
{
    const struct {
        const char* what;
        Vector3 start;
        const char* waypoint;
        bool isAlert;
        float furthest; ///< from the marker, in metres
    } cases[] = {
        {"a walk", {2, 0, 2}, R"("navigateType": 2)", false, 0.01f},
        {"a run", {2, 0, 2}, R"("navigateType": 2)", true, 0.01f},
        {"a few steps", {10.9f, 0, 8}, R"("navigateType": 2)", false, 0.01f},
        {"a few steps in a hurry", {12, 0, 8.9f}, R"("navigateType": 2)", true, 0.01f},
        {"a single step", {12.2f, 0, 8.1f}, R"("navigateType": 2)", false, 0.01f},
        {"no step", {12, 0, 8}, R"("navigateType": 2)", false, 0.01f},
        {"near is enough", {2, 0, 2}, R"("navigateType": 2, "behaviourFlags": 16384, "radius": 1)", false, 1},
        {"and it is near", {12.4f, 0, 8}, R"("navigateType": 2, "behaviourFlags": 16384, "radius": 1)", false, 1},
        {"nobody sends it on", {2, 0, 2}, R"("navigateType": 0, "radius": 1)", false, 1},
    };
    for (const auto& each : cases) {
        SCOPED_TRACE(each.what);
        Load(fmt::format(
            R"({{"paths": [{{"pathID": "Way", "waypointList": [{{"markupID": "Mark", "markUpPos": {{"x": 12, "z": 8}}, {}}}]}}]}})",
            each.waypoint));
        // No actions are asked for, yet AIAction_MoveTo is found below, so a walker has it in any
        // case.
        AIBrain& walker = MakeWalker(each.start, "");
        if (each.isAlert)
            walker.BrainStatus()->NotifyStatusChange(AIStatus::Alert, true);
        auto& moveTo = *walker.FindAction<AIAction_MoveTo>();
        // The test holds the counter itself, so it is still there whenever the walker reports an
        // arrival.
        const auto arrivals = std::make_shared<Arrivals>();
        // Registered before the target is set, as a walker that already stands on its mark might
        // arrive at once.
        moveTo.RegisterAtTargetAction(Bind<&Arrivals::Add>(arrivals.get()));
        const auto& mark = scenario.pathList.at(0)->waypointList.at(0);
        // The waypoint itself says whether to stop there and whether to blend to the exact place,
        // so the type and flags of each case take effect here.
        moveTo.SetNewSMkTarget(mark, mark->StopAtNode(), mark->BlendToPosition(), false, -1, -1);
        Run(14);
        // Exactly one, even for the walker that needs no step: no arrival is left out or reported
        // again while it stands.
        EXPECT_EQ(arrivals->count, 1);
        EXPECT_TRUE(moveTo.IsStationary() && moveTo.AtTarget());
        EXPECT_LE(Zub::Math::MagnitudeXZ(walker.GetTransform().GetPosition() - Vector3{12, 0, 8}), each.furthest);
        const Vector3 place = walker.GetTransform().GetPosition();
        Run(2);
        // Compared without tolerance, since a figure that has arrived mustn't creep or slide.
        EXPECT_EQ(walker.GetTransform().GetPosition(), place);
        World::DestroyImmediate(&walker.GetSceneObject());
    }
}

// There is no ground between x = 10 and 20, so the walker ends at the near edge of the gap, about
// 15 metres short of its marker.
TEST_F(MoveToTest, StandsWhereNoWayLeadsOn)
{
    Load(R"({"paths": [{"pathID": "Way", "waypointList": [{"markupID": "Roof", "markUpPos": {"x": 25, "y": 2, "z": 5}}]}]})", {"a b"});
    AIBrain& walker = MakeWalker({2, 0, 5}, "enemypatrol:pathName=Way");
    Run(15);
    const Vector3 place = walker.GetTransform().GetPosition();
    EXPECT_GT(place.x, 9) << "It gets as near as it can.";
    EXPECT_LT(place.x, 10.5f);
    EXPECT_TRUE(walker.FindAction<AIAction_MoveTo>()->IsStationary());
    Run(3);
    EXPECT_EQ(walker.GetTransform().GetPosition(), place);
    // The message must appear once, not each time the walker looks for a way again.
    EXPECT_EQ(
        std::ranges::count_if(log.lines, [](const auto& line) { return line.second.find("no way leads to Roof") != std::string::npos; }),
        1);

    // Only the ground changes here. The walker gets no new order, so it has to notice by itself
    // that its old target can be reached.
    NavigationGraph::SetActive(std::make_shared<NavigationGraph>(MakeGround({"aaa"})));
    Run(15);
    EXPECT_NEAR(walker.GetTransform().GetPosition().x, 25, 1.3f) << "A gate has opened.";
}

TEST_F(MoveToTest, OnlyHeadsStraightForWhatNothingHides)
{
    Load("{}", {"aaa", "a a"});
    const Vector3 start{5, 0, 15};
    AIPathBrain& feet = *MakeWalker(start, "").PathBrain();
    Transform& target = SceneObject::Create("target").GetTransform();
    const auto send = [&](Vector3 place) {
        target.SetPosition(place);
        feet.SetNewTarget(target, 1, 0, 0, false);
    };
    // Nothing lies between z = 15 and 3, so the answer is the whole way to the target, 12 metres
    // towards negative z, and no path is needed.
    send({5, 0, 3});
    EXPECT_EQ(feet.CalculateVelocityWithStraightToCheck(), Vector3(0, 0, -12));
    EXPECT_FALSE(feet.FirstPathNode());

    send({25, 0, 15});
    // The hole reaches from x = 10 to 20, so the way bends at its two corners. Its length is 5√2 +
    // 10 + 5√2, about 24.14.
    const NavigationPath around{.corners = {start, {10, 0, 10}, {20, 0, 10}, {25, 0, 15}}};
    const Vector3 toCorner = Normalize(Vector3{1, 0, -1});
    EXPECT_NEAR(Length(around), 24.14f, 0.01f);
    EXPECT_LT(Distance(feet.GetTargetDirection(around), toCorner), 0.01f);
    // The path begins where the walker stands, so its direction must come from the next corner and
    // not from this first node.
    EXPECT_EQ(feet.FirstPathNode(), start);
    // On a path the velocity is a direction times pathSpeed, unlike the straight way above, where
    // it is the distance itself.
    feet.pathSpeed = 2;
    EXPECT_LT(Distance(feet.CalculateVelocityWithStraightToCheck(), toCorner * 2), 0.01f);
}

TEST_F(MoveToTest, GetsAsFarInUnevenFrames)
{
    Load(R"({"paths": [{"pathID": "Way", "waypointList": [{"markupID": "End", "markUpPos": {"x": 28, "z": 5}}]}]})");
    const auto walk = [](bool isEven) {
        AIBrain& walker = MakeWalker({1, 0, 5}, "enemypatrol:pathName=Way");
        // It faces its target from the start, so no time goes into turning.
        walker.GetTransform().SetRotation(Quaternion::Euler(0, 90, 0));
        for (float time = 0; time < 12;) {
            // The last frame is cut to what is left of the 12 seconds, so both walks take equally
            // long: with 0.03 seconds left, a frame of 0.08 becomes 0.03. The lower limit on the
            // next line keeps a rounding remainder from making a frame of almost no length.
            const float frame = std::min(isEven ? 1 / 60.f : Rand::RandomFloat(0.004f, 0.1f), 12 - time);
            World::Frame(std::max(frame, 1e-4f));
            time += std::max(frame, 1e-4f);
        }
        return walker.GetTransform().GetPosition().x;
    };
    const float even = walk(true);
    EXPECT_GT(even, 14);
    EXPECT_NEAR(walk(false), even, 0.3f);
}

} // namespace
