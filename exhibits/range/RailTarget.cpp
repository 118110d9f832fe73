/*
 * Builds a closed-off path from its places at the start, lays ties along its curve, and then lets
 * a follower carry the target along it, updated once in each frame. A hit is broadcast and speeds
 * the follower up.
 */
#include "exhibits/range/RailTarget.h"

#include "core/EventManager.h"
#include "engine/World.h"
#include "levelscript/markers/MarkUp.h"
#include "levelscript/markers/SplineFollower.h"
#include "levelscript/markers/SplinePath.h"
#include "levelscript/markers/WayPointPath.h"

void RailTarget::WhenStarted()
{
    SceneObject& rail = SceneObject::Create("Rail", GetTransform().GetParent());
    const auto path = std::make_shared<WayPointPath>();
    path->SetMarkUpVal(&rail.AddComponent<MarkUp>());
    for (const Vector3 place : places) {
        path->waypointList.push_back(std::make_shared<SMk_Waypoint>());
        // The places are relative to the parent, the path wants them in the world.
        path->waypointList.back()->markUpPos = rail.GetTransform().TransformPoint(place);
    }
    // Makes the spline, which LayRail reads next.
    path->SetupSplinePath(true);
    LayRail(path->splinePath->spline);

    follower = &GetSceneObject().AddComponent<SplineFollower>();
    follower->InitialisePath(path, true);
    follower->InitialiseSplineFollower(speed, 0, -1);
}

void RailTarget::LayRail(const Curve& curve) const
{
    constexpr float distance = 0.4f; // In metres.
    // Rounded down: 9 metres give 22 ties, at the fractions 0 to 21/22 of the curve.
    const int count = static_cast<int>(curve.GetLength() / distance);
    for (int i = 0; i < count && tie; ++i) {
        const Curve::Place place = curve.FindPlace(static_cast<float>(i) / static_cast<float>(count));
        World::Instantiate(*tie, curve.GetPosition(place), Quaternion::LookRotation(curve.GetVelocity(place)), GetTransform().GetParent());
    }
}

void RailTarget::EachFrame()
{
    follower->DoSplineFollowerUpdate(-1);
}

bool RailTarget::Hit(const Ray& /*line*/)
{
    EventManager::BroadcastEvent("Range_TargetHit", this);
    // From the usual speed, not the present one, so quick hits don't add up: 2 always becomes 10.
    follower->speed = speed * 5;
    follower->CalculateAcceleration_Distance(speed, 20);
    return true;
}

#include "exhibits/range/RailTarget.described.h"
