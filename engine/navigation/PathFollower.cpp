/*
 * Steers its object along paths that it asks of a Seeker. Each frame requests a path if one is
 * due, then moves a step; the answer arrives through OnPathComplete, which hands the corners to
 * the interpolator. A step heads for a point ahead on the path, and works out velocity2D before
 * the rotation that depends on it. The simulated pose follows the transform where the object is
 * updated, and otherwise runs on by itself.
 */
#include "engine/navigation/PathFollower.h"

#include "engine/SceneObject.h"
#include "engine/Time.h"
#include "engine/navigation/NavigationGraph.h"

void PathFollower::WhenEnabled()
{
    seeker = GetSceneObject().GetComponent<Seeker>();
    if (!seeker)
        seeker = &GetSceneObject().AddComponent<Seeker>();
    seeker->pathCallback.Add(Bind<&PathFollower::OnPathComplete>(this));
    simulatedPosition = GetTransform().GetPosition();
    simulatedRotation = GetTransform().GetRotation();
    // A search cut off by disabling must not hold up the next one, and the old request time makes
    // it due at once.
    isSearching = false;
    lastRequestTime = -9999;
}

void PathFollower::WhenDisabled()
{
    // The destination stays, so that the walk goes on with a new path when enabled again.
    LetGo();
    interpolator.SetPath({});
}

void PathFollower::LetGo()
{
    if (seeker)
        seeker->pathCallback.Remove(Bind<&PathFollower::OnPathComplete>(this));
}

bool PathFollower::ShouldRecalculatePath() const
{
    if (!canSearch || !destination)
        return false;
    if (isSearching) // A seeker that was disabled meanwhile has forgotten it.
        return seeker && !seeker->IsWaiting();
    return Time::time - lastRequestTime >= repathInterval;
}

void PathFollower::SearchPath()
{
    if (!destination || !seeker)
        return;
    lastRequestTime = Time::time;
    // Set before the request, so that an answer arriving during the call would not be overwritten.
    isSearching = true;
    seeker->RequestPath(GetFeetPosition(), *destination);
}

void PathFollower::OnPathComplete(const NavigationPath& path)
{
    isSearching = false;
    // The destination was taken away while the search ran, so its answer is dropped.
    if (!destination)
        return;
    interpolator.SetPath(path.corners);
    isPathPartial = path.isPartial;
    // The object may have walked on since the request, so the part of the path already behind it
    // is skipped.
    interpolator.MoveToCircle(GetFeetPosition(), pickNextWaypointDistance);
    if (updatePosition)
        simulatedPosition = GetTransform().GetPosition();
    // Needs the new path and position from above. Between answers reachedEnd only turns true,
    // unless the destination is taken away.
    reachedEnd = GetRemainingDistance() <= endReachedDistance;
}

float PathFollower::GetRemainingDistance() const
{
    if (!interpolator.IsValid())
        return INFINITY;
    // The straight way to the point it heads for, then the path from there on.
    return Distance(interpolator.GetPosition(), simulatedPosition) + interpolator.GetRemainingDistance();
}

Vector3 PathFollower::GetFeetPosition() const
{
    return GetTransform().GetPosition();
}

void PathFollower::EachFrame()
{
    // This happens even when it can't move, so a path is ready once it can.
    if (ShouldRecalculatePath())
        SearchPath();
    if (!canMove)
        return;
    const auto [position, rotation] = MovementUpdateInternal(Time::delta);
    simulatedPosition = position;
    simulatedRotation = rotation;
    if (updatePosition)
        GetTransform().SetPosition(position);
    if (updateRotation)
        GetTransform().SetRotation(rotation);
}

PathFollower::Pose PathFollower::MovementUpdateInternal(float seconds)
{
    lastDeltaTime = seconds;
    // Starts from where the object really is, so that moves made by others count. Without
    // updatePosition the last simulated place goes on.
    if (updatePosition)
        simulatedPosition = GetTransform().GetPosition();
    if (updateRotation)
        simulatedRotation = GetTransform().GetRotation();
    velocity2D = {};
    if (!destination) {
        interpolator.SetPath({});
        reachedEnd = false;
    }
    if (!interpolator.IsValid())
        return {simulatedPosition, simulatedRotation};

    interpolator.MoveToCircle(simulatedPosition, pickNextWaypointDistance);
    const float rest = GetRemainingDistance();
    const bool isClose = rest <= endReachedDistance;
    reachedEnd = reachedEnd || isClose;
    const bool stops = isClose && whenCloseToDestination == CloseToDestinationMode::Stop;
    const Vector3 way = interpolator.GetPosition() - simulatedPosition;
    const Vector2 direction = Normalize(Vector2{way.x, way.z});
    // With a slowdownDistance of 0.6, a rest of 0.3 gives half speed. A distance of 0 means full
    // speed up to the end, and is never divided by.
    float slowdown = stops ? 0 : slowdownDistance > 0 ? std::clamp(rest / slowdownDistance, 0.f, 1.f) : 1;
    if (slowWhenNotFacingTarget) {
        const Vector3 forward = simulatedRotation * Vector3::forward;
        // Facing the way gives 1, sideways 0.5, and backwards 0.2 instead of 0, so that it still
        // moves and can turn round.
        slowdown *= std::clamp((Dot(Normalize(Vector2{forward.x, forward.z}), direction) + 1) / 2, 0.2f, 1.f);
    }
    velocity2D = direction * (maximumSpeed * slowdown);
    // No further than the point it heads for, or a long frame would carry it past.
    const float step = std::min(Length(velocity2D) * seconds, Length(Vector2{way.x, way.z}));
    Vector3 position = simulatedPosition + Vector3{direction.x, 0, direction.y} * step;
    // Height changes in proportion: with a point 2 ahead and 1 up, a step of 0.5 climbs 0.25.
    if (const float length = Length(Vector2{way.x, way.z}); length > 0)
        position.y += way.y * (step / length);
    if (const auto graph = constrainInsideGraph ? NavigationGraph::GetActive() : nullptr)
        if (const auto node = graph->FindNearest(position))
            position = node->position;
    return {position, CalculateNextRotation(slowdown)};
}

Quaternion PathFollower::CalculateNextRotation(float slowdown)
{
    // Without a velocity there is no direction to look in, so it keeps its rotation when it stops.
    if (lastDeltaTime <= 0.00001f || velocity2D == Vector2::zero)
        return simulatedRotation;
    const Quaternion wanted = Quaternion::LookRotation({velocity2D.x, 0, velocity2D.y});
    // It turns at a fifth of its speed or more: at 360 degrees a second and 0.02 seconds, 7.2
    // degrees at full speed and no less than 1.44.
    return RotateTowards(simulatedRotation, wanted, rotationSpeed * std::max(slowdown, 0.2f) * lastDeltaTime);
}

#include "engine/navigation/PathFollower.described.h"
