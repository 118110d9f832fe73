/*
 * Checks paths of waypoints and of locations: which node follows which, and the curve laid through
 * them. MakePath creates bare nodes, which is enough for the order; LayPath also gives the path
 * and each node a marker, from which SetupSplinePath takes places and rotations. Tests of the
 * curve ask GetNodeDistances how far along each node lies and compare the curve there with the
 * node. Distances are lengths, whereas FindPlace wants a share of the whole, so they are divided
 * by the length first.
 */
#include <set>

#include <gtest/gtest.h>

#include "engine/World.h"
#include "levelscript/markers/LocationPath.h"
#include "levelscript/markers/MarkUp.h"
#include "levelscript/markers/SplinePath.h"
#include "levelscript/markers/WayPointPath.h"

namespace
{

using PathType = MarkUpPath::PathType;

MarkUp& AddMarker(Vector3 position, float yaw = 0)
{
    auto& marker = SceneObject::Create("Marker").AddComponent<MarkUp>();
    marker.GetTransform().SetPosition(position);
    marker.GetTransform().SetRotation(Quaternion::Euler(0, yaw, 0));
    return marker;
}

// The path holds shared pointers to nodes of its own kind. The decltype finds that kind, so one
// template serves both sorts of path.
template<class Path>
std::shared_ptr<Path> MakePath(PathType type, int count)
{
    const auto path = std::make_shared<Path>();
    path->pathType = type;
    for (int i = 0; i < count; ++i)
        path->waypointList.push_back(std::make_shared<typename decltype(path->waypointList)::value_type::element_type>());
    return path;
}

/// A path whose own marker is turned and scaled, as authors leave them.
template<class Path>
std::shared_ptr<Path> LayPath(const std::vector<Vector3>& places, float yaw = 0)
{
    const auto path = MakePath<Path>(PathType::Spline, static_cast<int>(places.size()));
    // Turned, moved and scaled on purpose: the nodes lie in world space, and the curve must not
    // inherit any of this.
    MarkUp& marker = AddMarker({3, 1, -2}, 70);
    marker.GetTransform().SetLocalScale({2, 2, 2});
    path->SetMarkUpVal(&marker);
    // Each node is turned by yaw more than the one before: 40 gives 0, 40, 80 and so on.
    for (std::size_t i = 0; i < places.size(); ++i)
        path->waypointList[i]->SetMarkUpVal(&AddMarker(places[i], yaw * static_cast<float>(i)));
    return path;
}

// Two legs of 10 with a right angle between them.
const std::vector<Vector3> Corner{{0, 0, 0}, {0, 0, 10}, {10, 0, 10}};

class PathTest : public testing::Test
{
protected:
    PathTest() { World::Reset(); }
};

// Loop leads from the last node to the first, OneWay and Flight stop at the last. The other types
// here return the node they were given, as does a path without nodes.
TEST_F(PathTest, TypeTellsWhichNodeFollows)
{
    const struct {
        PathType type;
        int afterFirst, afterLast;
    } cases[] = {{PathType::Loop, 1, 0},   {PathType::PingPong, 0, 3}, {PathType::OneWay, 1, 3},    {PathType::Destination, 0, 3},
                 {PathType::Spline, 0, 3}, {PathType::Flight, 1, 3},   {PathType::SplineLoop, 0, 3}};
    for (const auto& [type, afterFirst, afterLast] : cases) {
        SCOPED_TRACE(static_cast<int>(type));
        const auto path = MakePath<WayPointPath>(type, 4);
        EXPECT_EQ(path->SetInitialPathNodeIndex(), 0);
        EXPECT_EQ(path->GetNextPathNodeIndex(0), afterFirst);
        EXPECT_EQ(path->GetNextPathNodeIndex(3), afterLast);
        EXPECT_FALSE(path->AtPathEnd());
        EXPECT_EQ(MakePath<LocationPath>(type, 4)->GetNextPathNodeIndex(3), afterLast);
        EXPECT_EQ(MakePath<WayPointPath>(type, 0)->GetNextPathNodeIndex(2), 2);
    }
}

TEST_F(PathTest, WebLeadsToOtherNodes)
{
    // Walks 300 steps, far more than six nodes need to turn up at random, and checks that no step
    // stays where it is.
    const auto visit = [](MarkUpPath& path, int node) {
        std::set<int> visited;
        for (int i = 0; i < 300; ++i) {
            const int next = path.GetNextPathNodeIndex(node);
            EXPECT_NE(next, node);
            visited.insert(node = next);
        }
        return visited;
    };
    const std::set<int> all{0, 1, 2, 3, 4, 5};
    const auto path = MakePath<WayPointPath>(PathType::Web, 6);
    EXPECT_EQ(visit(*path, path->SetInitialPathNodeIndex()), all);
    EXPECT_EQ(visit(*MakePath<LocationPath>(PathType::WebOnce, 6), 0), all);
    EXPECT_EQ(visit(*MakePath<WayPointPath>(PathType::Web, 2), 0), (std::set<int>{0, 1}));
    // With a single node there is no other to go to, so it follows itself.
    EXPECT_EQ(MakePath<WayPointPath>(PathType::Web, 1)->GetNextPathNodeIndex(0), 0);

    // The second number is the end and not part of the range: 2 and 5 allow 2, 3 and 4.
    path->SetRandomWeb(2, 5);
    EXPECT_EQ(visit(*path, path->SetInitialPathNodeIndex()), (std::set<int>{2, 3, 4}));
    // Limits that don't fit the nodes open the whole web again.
    for (const auto& [first, end] : {std::pair(-1, -1), std::pair(0, 100)}) {
        path->SetRandomWeb(first, end);
        EXPECT_EQ(visit(*path, 0), all);
    }
    path->SetRandomWeb(3, 4);
    EXPECT_EQ(path->SetInitialPathNodeIndex(), 3);
}

// The nodes are dealt in a random order. The first request returns the initial node itself, the
// following ones the rest. After the fifth comes -1, also for the initial node, until
// CreateRandomPathNodeOrder deals anew.
TEST_F(PathTest, WebOnceVisitsEachNodeOnce)
{
    const auto path = MakePath<WayPointPath>(PathType::WebOnce, 5);
    const int first = path->SetInitialPathNodeIndex();
    int node = path->GetNextPathNodeIndex(first);
    EXPECT_EQ(node, first);
    std::set<int> visited;
    // The insertion fails for a node seen before, so a repeated node ends the loop instead of
    // running on forever.
    while (node >= 0 && visited.insert(node).second) {
        EXPECT_EQ(path->AtPathEnd(), visited.size() == 5);
        node = path->GetNextPathNodeIndex(node);
    }
    EXPECT_EQ(visited.size(), 5);
    EXPECT_EQ(node, -1);
    EXPECT_EQ(path->SetInitialPathNodeIndex(), -1);
    path->CreateRandomPathNodeOrder();
    EXPECT_FALSE(path->AtPathEnd());
    EXPECT_EQ(MakePath<WayPointPath>(PathType::WebOnce, 0)->SetInitialPathNodeIndex(), -1);
}

TEST_F(PathTest, NodesOfAWebKeepTheirOwnPauses)
{
    const auto path = MakePath<WayPointPath>(PathType::Loop, 3);
    path->waypointList[1]->value1 = 2;
    path->waypointList[2]->value1 = 4;
    path->waypointList[2]->value2 = 5;
    path->SetWebPathRandomDelays(1, 3);
    EXPECT_EQ(path->waypointList[0]->value1, -1) << "not a web";
    path->pathType = PathType::Web;
    path->SetWebPathRandomDelays(1, 3);
    // The first node has no pause and gets the given range. The second has only its lower value,
    // so both become 2. The third has both and keeps them.
    const std::pair<float, float> expected[] = {{1, 3}, {2, 2}, {4, 5}};
    for (int i = 0; i < 3; ++i)
        EXPECT_EQ(std::pair(path->waypointList[i]->value1, path->waypointList[i]->value2), expected[i]);
}

TEST_F(PathTest, FindsTheNodeOfAMarker)
{
    const auto path = LayPath<WayPointPath>(Corner);
    EXPECT_EQ(path->GetWaypointIndex(*path->waypointList[2]->MarkUpVal()), 2);
    // The path's own marker isn't one of its nodes.
    EXPECT_EQ(path->GetWaypointIndex(*path->MarkUpVal()), -1);
    EXPECT_EQ(path->MarkUpVal()->smkOwner, path);
}

template<class Path>
class CurvedPathTest : public PathTest
{
};
using Paths = testing::Types<WayPointPath, LocationPath>;
TYPED_TEST_SUITE(CurvedPathTest, Paths);

TYPED_TEST(CurvedPathTest, CurveRunsThroughTheNodes)
{
    const auto path = LayPath<TypeParam>(Corner);
    // The same path is set up three times, to show that a loop can be opened again and that the
    // curve is reused.
    for (const bool isLooping : {false, true, false}) {
        SCOPED_TRACE(isLooping);
        path->SetupSplinePath(isLooping);
        const Curve& curve = path->splinePath->spline;
        // Two segments join the three nodes. The third leads back to the first node or, on an open
        // path, 1 straight ahead from the last one, here to (10, 0, 11).
        EXPECT_EQ(curve.GetSegmentCount(), 3);
        const std::vector<float> distances = path->GetNodeDistances();
        ASSERT_EQ(distances.size(), 3);
        for (int i = 0; i < 3; ++i)
            EXPECT_LT(Distance(curve.GetPosition(curve.FindPlace(distances[i] / curve.GetLength())), Corner[i]), 0.001f);
        const Vector3 end = isLooping ? Corner[0] : Corner[2] + Vector3::forward;
        EXPECT_LT(Distance(curve.GetPosition(curve.FindPlace(1)), end), 0.001f);
    }
    EXPECT_EQ(path->MarkUpVal()->GetSceneObject().GetComponents().size(), 3) << "one curve for all";
}

TYPED_TEST(CurvedPathTest, RotationFollowsTheNodes)
{
    const auto path = LayPath<TypeParam>({{0, 0, 0}, {0, 0, 10}, {0, 0, 20}, {0, 0, 30}}, 40);
    path->SetupSplinePath(false);
    EXPECT_FALSE(path->okToRotate());
    // Takes effect with the next setup only, hence the second call.
    path->useCurveFacing = true;
    path->SetupSplinePath(false);
    ASSERT_TRUE(path->okToRotate());
    const std::vector<float> distances = path->GetNodeDistances();
    for (int i = 0; i < 3; ++i)
        EXPECT_LT(AngleBetween(path->GetRotation(distances[i]), Quaternion::Euler(0, 40.f * static_cast<float>(i), 0)), 0.1f);
    // Halfway between 0 and 40 degrees. The wide limits only demand a gradual turn, not a jump at
    // a node.
    const float between = path->GetRotation(distances[1] / 2).GetEuler().y;
    EXPECT_GT(between, 5);
    EXPECT_LT(between, 35);
}

// An ordinary curve would swing out around the corner. Here 201 samples up to the last node must
// stay below z = 10.1 and must not go back in x.
TEST_F(PathTest, TankTurnIsASharpCorner)
{
    const auto path = LayPath<WayPointPath>(Corner);
    path->waypointList[1]->behaviourFlags = SMk_Waypoint::WPBehaviourFlags::TankTurn;
    path->SetupSplinePath(false);
    const Curve& curve = path->splinePath->spline;
    const std::vector<float> distances = path->GetNodeDistances();
    ASSERT_EQ(distances.size(), 3);

    Vector3 last = Corner[0];
    for (int i = 0; i <= 200; ++i) {
        const Vector3 position = curve.GetPosition(curve.FindPlace(distances[2] / curve.GetLength() * static_cast<float>(i) / 200));
        EXPECT_LT(position.z, 10.1f) << "past the corner";
        EXPECT_GT(position.x, last.x - 0.001f) << "back again";
        last = position;
    }
    EXPECT_LT(Distance(curve.GetPosition(curve.FindPlace(distances[1] / curve.GetLength())), Corner[1]), 0.001f);
    EXPECT_LT(Distance(last, Corner[2]), 0.001f);
}

TEST_F(PathTest, WorksWithoutMarkers)
{
    const auto path = MakePath<WayPointPath>(PathType::Spline, 2);
    path->SetupSplinePath(false);
    // Without a marker the path has no object to carry a curve, so none is made.
    EXPECT_FALSE(path->splinePath);

    path->SetMarkUpVal(&AddMarker({}));
    // Nodes without markers fall back on their recorded places: 5 from the first to the second,
    // and 1 more for the run-out at the end.
    path->waypointList[1]->markUpPos = {0, 0, 5};
    path->SetupSplinePath(false);
    EXPECT_NEAR(path->splinePath->spline.GetLength(), 6, 0.2f);
}

} // namespace
