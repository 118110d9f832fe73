/*
 * Lays paths of waypoints in an emptied world, lets a spline follower ride them by explicit time
 * steps, and checks its pose, speed, drift and the waypoint indices that each step returns. Ride
 * gives the follower a path first and its speed second, then DoSplineFollowerUpdate moves it on by
 * the seconds it is given. Several expected numbers rest on the path going on for one unit beyond
 * its last waypoint, so that the straight one of 30 units measures 31. Steps within a test build
 * on each other, because position, speed and the waypoints already told stay in the follower.
 */
#include "levelscript/markers/SplineFollower.h"

#include <gtest/gtest.h>

#include "engine/Time.h"
#include "engine/World.h"
#include "levelscript/markers/MarkUp.h"
#include "levelscript/markers/SplinePath.h"
#include "levelscript/markers/WayPointPath.h"

namespace
{

using Waypoints = std::vector<int>;

class SplineFollowerTest : public testing::Test
{
protected:
    // The comma operator empties the world before the rider is made in it. A reference has to be
    // bound here in the initialiser, so the reset can't wait for the constructor's body.
    SplineFollowerTest() : rider((World::Reset(), SceneObject::Create("Rider").AddComponent<SplineFollower>())) {}

    /// The waypoints look ahead, or are turned by so many degrees more each.
    static std::shared_ptr<WayPointPath> LayPath(const std::vector<Vector3>& places, bool isLooping = false, float yaw = 0)
    {
        // Facing by the waypoints is switched on just for a yaw other than 0. Otherwise their
        // rotation is the direction from the first place to the last.
        auto path = std::make_shared<WayPointPath>();
        path->useCurveFacing = yaw != 0;
        path->SetMarkUpVal(&SceneObject::Create("Path").AddComponent<MarkUp>());
        for (const Vector3 place : places) {
            auto& marker = SceneObject::Create("Waypoint").AddComponent<MarkUp>();
            marker.GetTransform().SetPosition(place);
            // The list's size is read before this waypoint is added, so the first one gets 0
            // degrees. With a yaw of 40, four waypoints face 0, 40, 80 and 120.
            marker.GetTransform().SetRotation(yaw == 0 ? Quaternion::LookRotation(places.back() - places.front())
                                                       : Quaternion::Euler(0, yaw * static_cast<float>(path->waypointList.size()), 0));
            path->waypointList.push_back(std::make_shared<SMk_Waypoint>());
            path->waypointList.back()->SetMarkUpVal(&marker);
        }
        // Has to come last, since the spline is made from the waypoints and markers gathered
        // above.
        path->SetupSplinePath(isLooping);
        return path;
    }
    void Ride(const std::vector<Vector3>& places, float speed, bool isLooping = false)
    {
        rider.InitialisePath(LayPath(places, isLooping), isLooping);
        rider.InitialiseSplineFollower(speed, 45, -1);
    }
    Vector3 GetPosition() const { return rider.GetTransform().GetPosition(); }
    // The angle is taken as a difference from 0, so that a heading a little left of north is a
    // small negative number and not one near 360.
    float GetYaw() const { return DeltaAngle(0, rider.GetTransform().GetRotation().GetEuler().y); }

    // The world owns the object. This is just a reference into it, which is valid until the world
    // is next reset.
    SplineFollower& rider;
};

const std::vector<Vector3> Straight{{0, 0, 0}, {10, 0, 0}, {20, 0, 0}, {30, 0, 0}};
const std::vector<Vector3> Square{{0, 0, 0}, {0, 0, 20}, {20, 0, 20}, {20, 0, 0}};

// At a speed of 12 the rider is at 0, 6 and 12 after the first three steps. The waypoint at 10 is
// therefore told in the third one.
TEST_F(SplineFollowerTest, TellsAllWaypointsThatItPasses)
{
    EXPECT_EQ(rider.DoSplineFollowerUpdate(1), Waypoints()) << "without a path";
    Ride(Straight, 12);
    rider.heightOffset = 3;
    EXPECT_EQ(rider.DoSplineFollowerUpdate(0), Waypoints{0}) << "where it begins";
    EXPECT_EQ(rider.DoSplineFollowerUpdate(0.5f), Waypoints());
    EXPECT_EQ(rider.DoSplineFollowerUpdate(0.5f), Waypoints{1});
    EXPECT_NEAR(GetPosition().x, 12, 0.3f);
    EXPECT_EQ(GetPosition().y, 3);
    EXPECT_NEAR(GetYaw(), 90, 0.1f);
    // The point ahead lies 12 further on than the rider, as far as it rides in one second.
    EXPECT_NEAR(rider.LookAheadPosition.x, 24, 0.5f);
    EXPECT_NEAR(rider.DistanceToWaypoint(3), 18, 0.5f);
    // The waypoint at 10 is 2 behind the rider. The check asks for less than -1 because exactly -1
    // is also the answer for an index without a waypoint, as in the next line.
    EXPECT_LT(rider.DistanceToWaypoint(1), -1);
    EXPECT_EQ(rider.DistanceToWaypoint(4), -1);

    // Ten seconds would be 120 units, far more than are left. The rider stops at the end, and both
    // waypoints on the way are told in order by the one step.
    EXPECT_EQ(rider.DoSplineFollowerUpdate(10), (Waypoints{2, 3}));
    EXPECT_EQ(rider.DoSplineFollowerUpdate(10), Waypoints());
    EXPECT_NEAR(rider.DistanceToWaypoint(0), -31, 0.5f) << "at the very end";

    // A jump places the rider at once and counts its waypoint as told, so the next step of no
    // length returns nothing. The waypoint after it can be told a second time.
    rider.JumpToWaypointIndex(2);
    EXPECT_NEAR(GetPosition().x, 20, 0.01f);
    EXPECT_EQ(rider.DoSplineFollowerUpdate(0), Waypoints());
    EXPECT_EQ(rider.DoSplineFollowerUpdate(1), Waypoints{3}) << "again";
    // An inactive follower can still be placed by a jump, but its updates neither move it nor tell
    // waypoints.
    rider.splineFollowerActive = false;
    rider.JumpToWaypointIndex(0);
    EXPECT_EQ(rider.DoSplineFollowerUpdate(1), Waypoints());
    EXPECT_EQ(GetPosition().x, 0);
}

TEST_F(SplineFollowerTest, RidesRoundAndRound)
{
    // The speed of 1 is provisional, as the length of the round is known only once the path has
    // been laid.
    Ride(Square, 1, true);
    const float length = rider.GetSplinePath()->spline.GetLength();
    rider.speed = length / 8; // Half the way between two waypoints in a second.
    std::string told;
    for (int i = 0; i < 18; ++i) {
        for (const int waypoint : rider.DoSplineFollowerUpdate(1))
            told += std::to_string(waypoint);
        told += ' ';
    }
    // Each space ends a step of an eighth of the round. The first step tells waypoint 0 and ends
    // halfway to waypoint 1, which the second one reaches. From then on every other step tells
    // one, and step 8 comes back to 0.
    EXPECT_EQ(told, "0 1  2  3  0  1  2  3  0  1 ");
    // After 18 steps the rider has gone two and a quarter rounds, so the distance must have been
    // wrapped back into a single one.
    EXPECT_LT(rider.DistanceTravelled(), length);
    rider.JumpToWaypointIndex(3);
    EXPECT_LT(Distance(GetPosition(), Square[3]), 0.01f);
    // Six seconds are three quarters of the round. Beginning at waypoint 3, that leads past 0 and
    // 1 and up to 2.
    EXPECT_EQ(rider.DoSplineFollowerUpdate(6), (Waypoints{0, 1, 2}));
    EXPECT_LE(rider.DoSplineFollowerUpdate(1e6f).size(), 4) << "each once";
}

TEST_F(SplineFollowerTest, ReachesItsSpeedAfterTheDistance)
{
    Ride({{0, 0, 0}, {100, 0, 0}, {200, 0, 0}}, 20);
    rider.vehicleSpeed = 20;
    rider.CalculateAcceleration_Distance_SpeedNorm(0.5f, 10);
    // Ends only when the target speed is reached, so the path must be long enough for it. At a
    // speed of 20 a step covers 0.2 units, which is also the tolerance below.
    while (!rider.NearTargetSpeed())
        rider.DoSplineFollowerUpdate(0.01f);
    EXPECT_NEAR(rider.DistanceTravelled(), 10, 0.2f);
    // The target was half of vehicleSpeed, which is 10 of 20.
    EXPECT_NEAR(rider.NormalisedSpeed(), 0.5f, 0.01f);

    rider.CalculateAcceleration_Distance(15, 20);
    const float start = rider.DistanceTravelled();
    while (!rider.NearTargetSpeed())
        rider.DoSplineFollowerUpdate(0.01f);
    EXPECT_NEAR(rider.DistanceTravelled(), start + 20, 0.2f);
    rider.DoSplineFollowerUpdate(1);
    EXPECT_EQ(rider.speed, 15);
    // The 20 units of speeding up are followed by one second at a steady 15.
    EXPECT_NEAR(rider.DistanceTravelled(), start + 35, 0.3f);

    rider.CalculateAcceleration_Distance(5, 0);
    EXPECT_EQ(rider.speed, 5) << "at once";
    rider.Stop();
    EXPECT_EQ(rider.DoSplineFollowerUpdate(1), Waypoints());
    EXPECT_EQ(rider.speed, 0);
}

TEST_F(SplineFollowerTest, KeepsItsSpeedOverGround)
{
    // The steeper path rises by the square root of 3 for each unit forward, which is a slope of 60
    // degrees. To cover 1 unit over ground, the rider has to go 1 / cos 60 = 2 units along it.
    for (const auto& [height, speed] : {std::pair(0.f, 1.f), std::pair(std::sqrt(3.f), 2.f)}) {
        Ride({{0, 0, 0}, {10, 10 * height, 0}, {20, 20 * height, 0}}, 1);
        rider.maintainXZSpeed = true;
        // Starting from the middle waypoint keeps the measurement away from the ends of the path.
        rider.JumpToWaypointIndex(1);
        const float start = rider.DistanceTravelled();
        rider.DoSplineFollowerUpdate(1);
        EXPECT_NEAR(rider.DistanceTravelled() - start, speed, 0.1f);
    }
}

TEST_F(SplineFollowerTest, KeepsItsPoseBetweenWaypointsInOnePlace)
{
    // Three waypoints share a place, so there is no direction to be had between them. The rider
    // has to keep its heading of 90 degrees there and still tell each of the three.
    Ride({{0, 0, 0}, {10, 0, 0}, {10, 0, 0}, {10, 0, 0}, {20, 0, 0}}, 1);
    Waypoints told;
    for (int i = 0; i < 200; ++i) {
        for (const int waypoint : rider.DoSplineFollowerUpdate(0.1f))
            told.push_back(waypoint);
        EXPECT_NEAR(GetYaw(), 90, 1) << i;
        EXPECT_NEAR(rider.normalisedDrift, 0, 0.5f);
    }
    EXPECT_EQ(told, (Waypoints{0, 1, 2, 3, 4}));

    Ride({{5, 1, 5}, {5, 1, 5}}, 1);
    // Replaces the control points that the set-up has made, so that the spline has a length of
    // exactly 0 and anything divided by it would go wrong.
    rider.GetSplinePath()->spline.SetControlPoints({{5, 1, 5}, {5, 1, 5}, {5, 1, 5}, {5, 1, 5}, {5, 1, 5}});
    rider.DoSplineFollowerUpdate(1);
    EXPECT_EQ(GetPosition(), (Vector3{5, 1, 5})) << "a path without length";
}

TEST_F(SplineFollowerTest, DriftsByWhatItTurnsInAStep)
{
    // From a little left of north to a little right of it.
    Ride({{2, 0, 0}, {0, 0, 20}, {2, 0, 40}}, 1);
    rider.maxDriftAt = 2 / 60.f;
    rider.JumpToWaypointIndex(1);
    // Puts the rider half a unit before the bend. The step of one unit below takes it half a unit
    // past it, so the whole turn falls into that step.
    rider.UpdateToWayPointDistance(-0.5f);
    EXPECT_LT(GetYaw(), 0);
    rider.DoSplineFollowerUpdate(1);
    EXPECT_GT(GetYaw(), 0);
    // A turn to the right gives a positive drift. Less than 1 means that it has not hit its limit.
    EXPECT_GT(rider.normalisedDrift, 0);
    EXPECT_LT(rider.normalisedDrift, 1);
}

TEST_F(SplineFollowerTest, PathMayTurnWhatRidesOnIt)
{
    SceneObject& body = SceneObject::Create("Body", &rider.GetTransform());
    rider.driftObject = &body;
    // Waypoints at 0, 10, 20 and 30 face 0, 40, 80 and 120 degrees.
    rider.InitialisePath(LayPath(Straight, false, 40), false);
    rider.SetSplinePathDistanceNormalised(1);
    rider.DoSplineFollowerUpdate(0);
    EXPECT_NEAR(GetYaw(), 120, 0.1f) << "behind the last waypoint";
    rider.JumpToWaypointIndex(1);
    EXPECT_NEAR(GetYaw(), 40, 0.1f);
    // The progress counts over 31 units, so this is x = 15, halfway between the waypoints that
    // face 40 and 80 degrees.
    rider.SetSplinePathDistanceNormalised(15 / 31.f);
    rider.DoSplineFollowerUpdate(0);
    EXPECT_NEAR(GetYaw(), 60, 2);
    // Turning by the facing of waypoints must not make the body drift away from the rider.
    EXPECT_LT(AngleBetween(body.GetTransform().GetRotation(), rider.GetTransform().GetRotation()), 0.1f);

    // A curve alone has no waypoints that could turn it.
    auto& curve = SceneObject::Create("Curve").AddComponent<SplinePath>();
    curve.points = {{0, 0, -1}, {0, 0, 0}, {0, 0, 10}, {0, 0, 20}, {0, 0, 21}};
    curve.Refresh();
    rider.SetSplinePath(curve, false, 0.5f);
    EXPECT_NEAR(GetPosition().z, 10, 0.1f);
    rider.DoSplineFollowerUpdate(0);
    EXPECT_NEAR(GetYaw(), 0, 0.1f);
    // The follower doesn't keep the curve alive. Once it is gone, an update has to do nothing.
    World::DestroyImmediate(&curve.GetSceneObject());
    EXPECT_EQ(rider.DoSplineFollowerUpdate(1), Waypoints());
}

TEST_F(SplineFollowerTest, FilmMovesIt)
{
    Ride(Straight, 0);
    // Gives Time::delta a value, by which the speed is worked out below. The update after it gets
    // waypoint 0 told beforehand.
    World::Frame(0.5f);
    rider.DoSplineFollowerUpdate(0);
    rider.SetSplinePathDistance(11);
    // The speed follows from the distance set: 11 units in a frame of half a second would be 22.
    EXPECT_NEAR(rider.speed, 11 / Time::delta, 0.1f);
    // Unlike a jump, setting the distance leaves the waypoint at 10 to be told by the next update.
    EXPECT_EQ(rider.DoSplineFollowerUpdate(0), Waypoints{1});
    EXPECT_NEAR(GetPosition().x, 11, 0.3f);
    const auto nearest = rider.GetNearestPointOnSpline({15, 4, 0});
    ASSERT_TRUE(nearest);
    EXPECT_NEAR(nearest->position.x, 15, 0.01f);
    EXPECT_NEAR(nearest->progress, 15 / 31.f, 0.01f);
    // The point asked for is 4 above the path, and 4 squared is 16.
    EXPECT_NEAR(nearest->squaredDistance, 16, 0.01f);
}

TEST_F(SplineFollowerTest, FollowsTheOtherPlayersGame)
{
    // Both are static so that the callbacks can use them without a capture. They outlast the test,
    // hence the clearing.
    static std::vector<float> sent;
    static std::optional<SplineFollower::replicaData> received;
    sent.clear();
    received.reset();
    Ride(Square, 10, true);
    const float length = rider.GetSplinePath()->spline.GetLength();
    rider.RegisterPreUpdateEvent(Bind([](int /*id*/, float lookAhead, float distance, float) { sent = {lookAhead, distance}; }));
    rider.RegisterPostUpdateEvent(Bind([](int /*processedSeq*/) { return received; }));
    rider.DoSplineFollowerUpdate(0.5f);
    EXPECT_EQ(sent, (std::vector<float>{10, 5}));

    // Seen round the loop, this is 6 units behind the rider's 5. Taken as a way forward, it would
    // pass waypoints.
    received = {.seqID = 7, .lookAheadDist = 1, .distanceTravelled = length - 1};
    EXPECT_EQ(rider.DoSplineFollowerUpdate(0), Waypoints()) << "a little back, and not once round";
    EXPECT_NEAR(rider.DistanceTravelled(), length - 1, 0.01f);
    rider.DoSplineFollowerUpdate(0.5f);
    // From length - 1, half a second at 10 leads 5 units on and over the start to 4. The message
    // is still there, and using it again would throw the rider back.
    EXPECT_NEAR(rider.DistanceTravelled(), 4, 0.01f) << "each is used once";
    received = {.seqID = 8, .distanceTravelled = std::nanf("")};
    rider.DoSplineFollowerUpdate(0);
    // A distance that is not a number is dropped, although its sequence number is new.
    EXPECT_NEAR(rider.DistanceTravelled(), 4, 0.01f);

    // Registering anew must forget the last sequence number, or 1 could pass for older than 8.
    rider.RegisterPostUpdateEvent(Bind([](int /*processedSeq*/) { return received; }));
    received = {.seqID = 1, .distanceTravelled = 9};
    rider.DoSplineFollowerUpdate(0);
    EXPECT_NEAR(rider.DistanceTravelled(), 9, 0.01f) << "the next match counts from its beginning";
}

} // namespace
