/*
 * Carries an object along a curve, with the distance travelled as its main state. Choosing a path
 * fills the waypoint distances and resets that state; each DoSplineFollowerUpdate then changes the
 * speed, advances, lets the callbacks read or replace the result, places and turns the object and
 * returns the waypoints it passed. distanceTravelled stays within the curve's length, while
 * sinceWaypoint runs on from the last reported waypoint, so that passing the seam of a closed
 * curve loses none. Moves from outside go through the same two values.
 */
#include "levelscript/markers/SplineFollower.h"

#include "core/ScalarMath.h"
#include "engine/SceneObject.h"
#include "engine/Time.h"
#include "levelscript/markers/MarkUp.h"
#include "levelscript/markers/SplinePath.h"
#include "levelscript/markers/WayPointPath.h"

namespace
{

constexpr float reach = 0.1f; ///< so many metres before a waypoint it counts as reached

} // namespace

// ---- Its path

Transform& SplineFollower::GetMoved() const
{
    return ObjTransform ? *ObjTransform : GetTransform();
}

const Curve& SplineFollower::GetCurve() const
{
    return splinePath->spline;
}

bool SplineFollower::IsOnPath() const
{
    // GetCurve dereferences splinePath, so the pointer has to be tested first.
    return splinePath && GetCurve().GetSegmentCount() > 0;
}

Curve::Place SplineFollower::FindPlace(float distance) const
{
    const float length = GetCurve().GetLength();
    // The curve is asked by a part of its length, which a length of 0 can't give. On 40 metres, a
    // distance of 50 becomes 10 and thus 0.25 if closed, or 40 and thus 1 if open.
    return length > 0 ? GetCurve().FindPlace(LimitDistance(distance) / length) : Curve::Place();
}

void SplineFollower::InitialisePath(std::shared_ptr<WayPointPath> path, bool isLooping)
{
    const MarkUp* marker = path ? path->MarkUpVal() : nullptr;
    if (!marker)
        return;
    doPathRotation = applypathRotation = path->useCurveFacing;
    splinePath = marker->GetSceneObject().GetComponent<SplinePath>();
    // This empties path, so whatever is needed from it has to be read above. The marker is still
    // reachable because the member now keeps the path alive.
    sourceWayPointPath = std::move(path);
    if (!splinePath)
        return;
    // Has to happen before SetSplinePath, which reads the node distances and the length.
    if (GetCurve().IsClosed() != isLooping)
        sourceWayPointPath->SetupSplinePath(isLooping);
    SetSplinePath(*splinePath, isLooping, 0);
}

void SplineFollower::SetSplinePath(SplinePath& path, bool isLooping, float normalisedProgress)
{
    splinePath = &path;
    path.spline.SetClosed(isLooping);
    // Node distances of a path that runs on another curve would not fit this one.
    if (sourceWayPointPath && sourceWayPointPath->splinePath != &path)
        sourceWayPointPath = nullptr;
    waypointTimes.clear();
    // Without a waypoint path, the start of each segment serves as a waypoint.
    if (sourceWayPointPath)
        waypointTimes = sourceWayPointPath->GetNodeDistances();
    else
        for (int segment = 0; segment < GetCurve().GetSegmentCount(); ++segment)
            waypointTimes.push_back(GetCurve().GetLengthBefore(segment));

    distanceTravelled = GetCurve().GetLength() * std::clamp(normalisedProgress, 0.f, 1.f);
    // Makes the next TakePassedWaypoints report the waypoint where the ride begins.
    atWaypoint = -1;
    if (!IsOnPath())
        return;
    const Curve::Place place = FindPlace(distanceTravelled);
    GetMoved().SetPosition(GetCurve().GetPosition(place));
    // The first step measures its drift against this, not against the yaw from an earlier ride.
    previousYaw = Quaternion::LookRotation(GetCurve().GetVelocity(place)).GetEuler().y;
}

void SplineFollower::ReInitialisePathPoints(std::vector<Vector3> splinePoints)
{
    if (!splinePath)
        return;
    splinePath->points = std::move(splinePoints);
    // The new curve has to be laid before SetSplinePath measures it.
    splinePath->Refresh();
    // It may own this very SplinePath and would then pass the check in SetSplinePath, which would
    // take its old nodes for the new points.
    sourceWayPointPath = nullptr;
    SetSplinePath(*splinePath, GetCurve().IsClosed(), 0);
}

// ---- Waypoints

int SplineFollower::FindWaypoint(float distance) const
{
    // Finds the first waypoint beyond the distance and steps back one, which needs ascending
    // distances. With 0, 10 and 25, a distance of 10 gives index 1 and 9.9 gives 0. Anything
    // before the first also gives 0.
    const auto next = std::ranges::upper_bound(waypointTimes, distance);
    return std::max(static_cast<int>(next - waypointTimes.begin()) - 1, 0);
}

std::vector<int> SplineFollower::TakePassedWaypoints()
{
    std::vector<int> passed;
    const int count = static_cast<int>(waypointTimes.size());
    if (count == 0)
        return passed;
    if (atWaypoint < 0) {
        // With reach added, a start just before a waypoint already counts as being there;
        // sinceWaypoint is then slightly negative.
        atWaypoint = FindWaypoint(distanceTravelled + reach);
        sinceWaypoint = distanceTravelled - waypointTimes[atWaypoint];
        passed.push_back(atWaypoint);
    }
    const float length = GetCurve().GetLength();
    // Whole rounds are dropped, since no waypoint is told twice in one call anyway.
    if (GetCurve().IsClosed() && sinceWaypoint > length)
        sinceWaypoint = std::fmod(sinceWaypoint, length);
    // The size limit ends the loop after one round; an open curve ends at its last waypoint.
    while (static_cast<int>(passed.size()) < count && (atWaypoint + 1 < count || GetCurve().IsClosed())) {
        const int next = (atWaypoint + 1) % count;
        // Across the seam the length is added. On a closed curve of 40 metres with waypoints at 0,
        // 10 and 25, the way from the last to the first is 0 - 25 + 40 = 15.
        const float between = waypointTimes[next] - waypointTimes[atWaypoint] + (next == 0 ? length : 0);
        if (sinceWaypoint < between - reach)
            break;
        // What is left over counts towards the next waypoint, so one long step can pass several.
        // Reaching one early leaves a small negative rest: 9.95 - 10 = -0.05.
        sinceWaypoint -= between;
        atWaypoint = next;
        passed.push_back(next);
    }
    return passed;
}

float SplineFollower::DistanceToWaypoint(int index) const
{
    return index >= 0 && index < static_cast<int>(waypointTimes.size()) ? waypointTimes[index] - distanceTravelled : -1;
}

void SplineFollower::JumpToWaypointIndex(int index)
{
    if (index < 0 || index >= static_cast<int>(waypointTimes.size()))
        return;
    // Set first, because UpdateToWayPointDistance starts from this waypoint. It thereby counts as
    // told.
    atWaypoint = index;
    UpdateToWayPointDistance(0);
}

void SplineFollower::UpdateToWayPointDistance(float currentPlus)
{
    if (!IsOnPath() || waypointTimes.empty())
        return;
    // Before the first step this turns -1 into 0, so the first waypoint then counts as told.
    atWaypoint = AtWaypoint();
    distanceTravelled = LimitDistance(waypointTimes[atWaypoint] + currentPlus);
    sinceWaypoint = currentPlus;
    // Shows the new place at once, without waiting for a step.
    Place(lookAheadTime * speed);
}

// ---- Moving

void SplineFollower::InitialiseSplineFollower(float newSpeed, float driftAngle, float startSpeed)
{
    speed = targetSpeed = startSpeed < 0 ? newSpeed : startSpeed;
    driftDegrees = driftAngle;
}

void SplineFollower::Stop()
{
    speed = targetSpeed = acceleration = 0;
}

void SplineFollower::CalculateAcceleration_Distance(float newTargetSpeed, float distance)
{
    targetSpeed = newTargetSpeed;
    // From v² = u² + 2as: going from 2 to 4 metres a second within 6 metres takes (16 - 4) / 12 =
    // 1.
    acceleration = (targetSpeed * targetSpeed - speed * speed) / (2 * distance);
    // Without a way to go, or if the division gave no finite number, the target speed applies at
    // once.
    if (distance <= 0 || !std::isfinite(acceleration)) {
        speed = targetSpeed;
        acceleration = 0;
    }
}

void SplineFollower::CalculateAcceleration_Distance_SpeedNorm(float targetSpeedNormalised, float distance)
{
    CalculateAcceleration_Distance(vehicleSpeed * targetSpeedNormalised, distance);
}

float SplineFollower::LimitDistance(float distance) const
{
    const float length = GetCurve().GetLength();
    return GetCurve().IsClosed() ? Zub::Math::Wrap(distance, 0.f, length) : std::clamp(distance, 0.f, length);
}

void SplineFollower::Advance(float distance)
{
    const float before = distanceTravelled;
    distanceTravelled = LimitDistance(before + distance);
    // On a closed curve the position may wrap, so the unwrapped distance counts: from 38 on 40
    // metres, 5 more lead to 3, yet sinceWaypoint grows by 5. On an open one only the way up to
    // its end counts.
    sinceWaypoint += GetCurve().IsClosed() ? distance : distanceTravelled - before;
}

void SplineFollower::SetDistance(float distance)
{
    // On a closed curve the shorter way tells whether that is ahead or back.
    const float length = GetCurve().GetLength();
    const float way = LimitDistance(distance) - distanceTravelled;
    // On 40 metres, going from 38 to 2 is -36, which wraps to 4 ahead.
    Advance(GetCurve().IsClosed() ? Zub::Math::Wrap(way, -length / 2, length / 2) : way);
}

void SplineFollower::SetSplinePathDistance(float distance)
{
    // A paused frame has no time to divide by.
    if (!IsOnPath() || Time::delta <= 0)
        return;
    speed = (distance - distanceTravelled) / Time::delta;
    SetDistance(distance);
}

void SplineFollower::SetSplinePathDistanceNormalised(float part)
{
    if (IsOnPath())
        SetDistance(GetCurve().GetLength() * part);
}

float SplineFollower::LengthenOnSlope(float distance) const
{
    const Vector3 way =
        GetCurve().GetPosition(FindPlace(distanceTravelled + distance)) - GetCurve().GetPosition(FindPlace(distanceTravelled));
    const float length = Length(way);
    // Divides by the level share of the way: with 4 metres over ground in 5 along the slope, a
    // distance of 4 becomes 5. The lower bound keeps a nearly vertical piece from stretching a
    // step more than a hundredfold.
    return length == 0 ? distance : distance / std::clamp(Zub::Math::MagnitudeXZ(way) / length, 0.01f, 1.f);
}

std::vector<int> SplineFollower::DoSplineFollowerUpdate(float timeStep)
{
    if (!splineFollowerActive || !IsOnPath())
        return {};
    const float time = timeStep < 0 ? Time::delta : timeStep;
    const float speedBefore = speed;
    speed += acceleration * time;
    // The acceleration stays set after the target is reached, so this limit holds the speed there
    // in later steps.
    if (acceleration > 0)
        speed = std::max(std::min(speed, targetSpeed), 0.f);
    else if (acceleration < 0)
        speed = std::max(speed, targetSpeed);
    // The mean of both speeds gives the exact way under even acceleration: from 2 to 2.5 in half a
    // second is 1.125 metres.
    const float distance = (speedBefore + speed) / 2 * time;
    Advance(maintainXZSpeed ? LengthenOnSlope(distance) : distance);

    float lookAheadDist = lookAheadTime * speed;
    if (preUpdateDelegate)
        preUpdateDelegate(0, lookAheadDist, distanceTravelled, 1);
    // A state is used only if its number is higher than the last one used, so repeated or late
    // ones change nothing, nor do those with numbers that aren't finite.
    if (const auto state = postUpdateDelegate ? postUpdateDelegate(processedSeq) : std::nullopt;
        state && state->seqID > processedSeq && std::isfinite(state->distanceTravelled) && std::isfinite(state->lookAheadDist)) {
        processedSeq = state->seqID;
        lookAheadDist = state->lookAheadDist;
        // Goes through Advance, so waypoints skipped by the correction are still reported below.
        SetDistance(state->distanceTravelled);
    }
    // Place overwrites previousYaw through Turn.
    const float yawBefore = previousYaw;
    Place(lookAheadDist);
    // Scales the turn to 1/60 s: 3 degrees in 0.05 s are 1 degree, half a drift if maxDriftAt is
    // 2.
    if (time > 0)
        normalisedDrift = std::clamp(DeltaAngle(yawBefore, previousYaw) / (60 * time * maxDriftAt), -1.f, 1.f);
    return TakePassedWaypoints();
}

void SplineFollower::Place(float lookAheadDist)
{
    const Curve& curve = GetCurve();
    // Both are limited to the curve, so near the end of an open one the point ahead stays at the
    // end.
    const Curve::Place here = FindPlace(distanceTravelled), ahead = FindPlace(distanceTravelled + lookAheadDist);
    LookAheadPosition = curve.GetPosition(ahead) + Vector3::up * heightOffset;
    vDirAhead = curve.GetVelocity(ahead);
    GetMoved().SetPosition(curve.GetPosition(here) + Vector3::up * heightOffset);
    Turn(curve.GetVelocity(here));
}

void SplineFollower::Turn(Vector3 direction)
{
    Transform& moved = GetMoved();
    const bool useCurveFacing = sourceWayPointPath && sourceWayPointPath->useCurveFacing;
    if (useCurveFacing && doPathRotation)
        moved.SetRotation(GetPathRotation());
    else if (!useCurveFacing && Normalize(direction) != Vector3::zero) // Between waypoints in one place there is none.
        moved.SetRotation(Quaternion::LookRotation(direction));
    // Comes after the object has turned, since its rotation is copied here. Without curve facing,
    // the drifting part keeps its yaw and is levelled.
    if (doPathRotation && applypathRotation && driftObject) {
        Transform& drifting = driftObject->GetTransform();
        drifting.SetRotation(useCurveFacing ? moved.GetRotation() : Quaternion::Euler(0, drifting.GetRotation().GetEuler().y, 0));
    }
    previousYaw = moved.GetRotation().GetEuler().y;
}

Quaternion SplineFollower::GetPathRotation() const
{
    const auto& waypoints = sourceWayPointPath->waypointList;
    const int from = FindWaypoint(distanceTravelled);
    // From the last waypoint a closed curve leads back to the first: with 0, 10 and 25 on 40
    // metres, a distance of 34 is 9 / 15 = 0.6 of that way. On an open one both ends are the same
    // waypoint, so its rotation stays.
    const bool isLast = from + 1 == static_cast<int>(waypoints.size());
    const int to = !isLast ? from + 1 : GetCurve().IsClosed() ? 0 : from;
    const float between = waypointTimes.at(to) - waypointTimes.at(from) + (isLast ? GetCurve().GetLength() : 0);
    return Slerp(MarkUpPath::GetNodeRotation(*waypoints.at(from)), MarkUpPath::GetNodeRotation(*waypoints.at(to)),
                 between > 0 ? (distanceTravelled - waypointTimes[from]) / between : 0);
}

// ---- What others ask and tell

std::optional<SplineFollower::NearestPoint> SplineFollower::GetNearestPointOnSpline(Vector3 place) const
{
    if (!IsOnPath())
        return std::nullopt;
    const Curve& curve = GetCurve();
    const auto [nearest, squaredDistance] = curve.FindNearest(place);
    if (curve.GetLength() <= 0)
        return NearestPoint{curve.GetPosition(nearest), 0, squaredDistance};
    float before = curve.GetLengthBefore(nearest.segment) / curve.GetLength();
    float behind = before + curve.GetLength(nearest.segment) / curve.GetLength();
    // Halves the range that holds the nearest place, keeping before in front of it and behind at
    // or past it. 16 rounds narrow it to 1/65536 of the segment's share.
    for (int i = 0; i < 16; ++i) { // t doesn't grow evenly with the length.
        const float middle = (before + behind) / 2;
        const Curve::Place reached = curve.FindPlace(middle);
        const bool isBefore = reached.segment < nearest.segment || (reached.segment == nearest.segment && reached.t < nearest.t);
        (isBefore ? before : behind) = middle;
    }
    return NearestPoint{curve.GetPosition(nearest), behind, squaredDistance};
}

void SplineFollower::SetPitchAndTilt(float pitch, float tilt)
{
    if (driftObject) {
        Transform& drifting = driftObject->GetTransform();
        // Lasts until the next step if Turn also sets this object's rotation.
        drifting.SetRotation(Quaternion::Euler(pitch, drifting.GetRotation().GetEuler().y, tilt));
    }
}

void SplineFollower::RegisterPreUpdateEvent(Callback<void(int, float, float, float)> event)
{
    preUpdateDelegate = std::move(event);
}

void SplineFollower::RegisterPostUpdateEvent(Callback<std::optional<replicaData>(int)> event)
{
    postUpdateDelegate = std::move(event);
    processedSeq = -1; // Another match counts from its beginning.
}

#include "levelscript/markers/SplineFollower.described.h"
