/*
 * Walks a figure along its navigation path, turns it, holds it to the ground and tells the brain's
 * actions when it arrives. SetNewTarget stores the target and asks for a path; EachFrame asks
 * again when that is due, walks in short steps and checks for arrival after each. InitPathBrain
 * has to come first, since without an owner EachFrame does nothing. previousTarget marks the
 * target whose arrival has been told, so it isn't told twice unless ArriveAnew asks for it or
 * another target came between. stuckTime passes from Walk to DoClampChecks, which loosens its hold
 * on a figure that is stuck.
 */
#include "ai/movement/AIPathBrain.h"

#include "ai/brain/AIBrain.h"
#include "ai/brain/AIBrainManager.h"
#include "core/Layers.h"
#include "core/ScalarMath.h"
#include "engine/Time.h"
#include "engine/navigation/NavigationGraph.h"
#include "engine/physics/Physics.h"
#include "world/characters/animation/AnimationConstants.h"

namespace
{

/// What each frame would change by such a share at 60 frames a second.
float Approach(float from, float to, float share, float seconds)
{
    return Zub::Math::Interp(from, to, share, 60 * seconds);
}

/// Along the ground's plane. 0 without any ground.
float GetDistanceFromGround(Vector3 place)
{
    const std::shared_ptr<const NavigationGraph> graph = NavigationGraph::GetActive();
    const std::optional<NavigationNode> ground = graph ? graph->FindNearest(place) : std::nullopt;
    return ground ? Zub::Math::MagnitudeXZ(ground->position - place) : 0;
}

/// 0 near, 1 far.
float GetFarness(float distance, float close, float far)
{
    // With close 2 and far 6, a distance of 3 gives 0.25. If far isn't above close, there is no
    // span to divide by, and it becomes a step at far.
    return far > close ? std::clamp((distance - close) / (far - close), 0.f, 1.f) : distance > far ? 1.f : 0.f;
}

Quaternion KeepYaw(Quaternion rotation)
{
    // Whoever looks straight up or down has no yaw to keep, so the rotation stays as it is.
    const Vector3 forward = Zub::Math::XZ(rotation * Vector3::forward);
    return SquaredLength(forward) > 1e-8f ? Quaternion::LookRotation(forward) : rotation;
}

} // namespace

float Length(const NavigationPath& path)
{
    float length = 0;
    for (std::size_t i = 1; i < path.corners.size(); ++i)
        length += Distance(path.corners[i - 1], path.corners[i]);
    return length;
}

void AIPathBrain::InitPathBrain(AIBrain& owner)
{
    aiBrainOwner = &owner;
    whenCloseToDestination = CloseToDestinationMode::ContinueToExactDestination;
    repathInterval = 20;
    pickNextWaypointDistance = 0.5f;
    seeker = GetSceneObject().GetComponent<Seeker>();
    if (!seeker)
        seeker = &GetSceneObject().AddComponent<Seeker>();
    seeker->startsExactly = true;
    seeker->endsExactly = true;
    seeker->simplifies = true;
}

void AIPathBrain::WhenEnabled()
{
    PathFollower::WhenEnabled();
    doUpdate = true;
}

void AIPathBrain::InitialisePathHandling(float farTurnRate, float closeTurnRate)
{
    // Only the first call counts. A negative rate leaves the default, but 0 is taken.
    if (std::exchange(pathBrainInitialised, true))
        return;
    if (farTurnRate >= 0)
        turningSpeedFar = farTurnRate;
    if (closeTurnRate >= 0)
        turningSpeedClose = closeTurnRate;
}

// ---- Where to

void AIPathBrain::SetNewTarget(Transform& target, float proximity, float newFacingFar, float newFacingClose, bool checkChangeFirst)
{
    const Vector3 position = target.GetPosition();
    destination = position;
    // The bound is about 0.32 m from the place of the last request, so small steps of a moving
    // target add up until they bring a new path. destination follows in any case.
    if (checkChangeFirst && SquaredLength(pathTargetPosition - position) < 0.1f)
        return;
    if (myTarget != &target)
        previousTarget = nullptr; // It may be sent back to where it has just been.
    myTarget = &target;
    pathTargetPosition = position;
    endReachedDistance = proximity > 0 ? proximity : 1;
    if (newFacingFar > 0)
        facingFarDist = newFacingFar;
    if (newFacingClose > 0)
        facingCloseDist = newFacingClose;
    ForcePathRecalc(true);
}

void AIPathBrain::ForcePathRecalc(bool interrupt)
{
    SetSearching(false);
    // Makes the last request look long past, so that repathInterval doesn't hold back the next
    // one.
    lastRequestTime = -9999;
    canSearch = true;
    if (interrupt)
        SearchPath();
}

void AIPathBrain::EnableRaycastModifier(bool enable)
{
    if (seeker)
        seeker->simplifies = enable;
}

std::optional<Vector3> AIPathBrain::FirstPathNode() const
{
    const std::vector<Vector3>& corners = GetInterpolator().GetCorners();
    return corners.empty() ? std::nullopt : std::optional(corners.front());
}

std::optional<Vector3> AIPathBrain::FirstTargetPathNode() const
{
    const std::vector<Vector3>& corners = GetInterpolator().GetCorners();
    return corners.size() < 2 ? std::nullopt : std::optional(corners[1]);
}

bool AIPathBrain::IsStraightWayFree() const
{
    const std::shared_ptr<const NavigationGraph> graph = NavigationGraph::GetActive();
    const std::optional<NavigationNode> ground = graph ? graph->FindNearest(GetFeetPosition()) : std::nullopt;
    return !ground || !graph->IsObstructed(*ground, pathTargetPosition);
}

Vector3 AIPathBrain::GetTargetDirection(const NavigationPath& path)
{
    const Vector3 place = GetTransform().GetPosition();
    if (IsStraightWayFree())
        return pathTargetPosition - place;
    OnPathComplete(path);
    constexpr float close = 2; // In metres.
    const auto corner = std::ranges::find_if(path.corners, [&](Vector3 each) { return Distance(each, place) > close; });
    return corner != path.corners.end() ? Normalize(*corner - place) : GetSteeringTarget() - place;
}

Vector3 AIPathBrain::CalculateVelocityWithStraightToCheck()
{
    return IsStraightWayFree() ? pathTargetPosition - GetTransform().GetPosition() : CalculateDirection() * pathSpeed;
}

float AIPathBrain::GetPathSlope() const
{
    const std::vector<Vector3>& corners = GetInterpolator().GetCorners();
    // A first corner 3 m ahead and 1 m higher gives 1 / 3.16 = 0.32, just above what Walk takes
    // for steep. Down counts like up.
    return corners.empty() ? 0 : std::abs(Normalize(corners.front() - GetTransform().GetPosition()).y);
}

bool AIPathBrain::AtTargetPoint() const
{
    // Measures in space and by endReachedDistance alone, while CheckLocationReached may ignore the
    // height and allows for the animation and the turning circle.
    return Distance(GetTransform().GetPosition(), pathTargetPosition) <= endReachedDistance;
}

bool AIPathBrain::CheckLocationReached()
{
    if (!myTarget || myTarget == previousTarget)
        return false;
    Vector3 way = pathTargetPosition - GetTransform().GetPosition();
    if (!use3DDistanceCheck)
        way.y = 0;
    if (Length(way) > std::max(animationStopDistance > 0 ? animationStopDistance : endReachedDistance, GetTurningRadius()))
        return false;
    OnLocationReached();
    return true;
}

float AIPathBrain::GetTurningRadius() const
{
    constexpr float largest = 0.7f; // In metres.
    // While it turns, basic movement walks a curve of this radius, and would circle round a target
    // inside it. At 2 m/s and 180 degrees a second that is 2 / 3.14 = 0.64 m; at 90 degrees it
    // would be 1.27 m and is held to 0.7.
    return useBasicMovement && turningSpeedClose > 0 ? std::min(pathSpeed / Zub::Math::DegToRad(turningSpeedClose), largest) : 0;
}

void AIPathBrain::OnLocationReached()
{
    if (!aiBrainOwner || !myTarget || myTarget == previousTarget)
        return;
    // Set before the actions hear of it: one of them may call SetNewTarget, which clears it for
    // another target, and setting it afterwards would undo that.
    previousTarget = myTarget;
    aiBrainOwner->ForEachAction([](AIAction& action) { action.HandleLocationReached(); });
}

void AIPathBrain::ArriveAnew()
{
    previousTarget = nullptr;
    OnLocationReached();
}

// ---- Its frame

void AIPathBrain::StopDead()
{
    // Holds for this frame only; whoever wants the figure to stand longer calls it each frame.
    stoppedFrame = Time::frameCount;
}

bool AIPathBrain::CanMove() const
{
    if (!canMove || stoppedFrame == Time::frameCount)
        return false;
    const Animator* animator = aiBrainOwner ? aiBrainOwner->OwnerAnim() : nullptr;
    if (!animator || !animator->GetFlag(AnimationConstants::animVAR_UseAnimCanMove))
        return true;
    return !aiBrainOwner->IsDead() && animator->GetFlag(AnimationConstants::animVAR_CanMove);
}

void AIPathBrain::EachFrame()
{
    const AIBrainManager* brains = AIBrainManager::NullableInstance();
    Animator* animator = aiBrainOwner ? aiBrainOwner->OwnerAnim() : nullptr;
    if (!doUpdate || !animator || (brains && brains->globalBrainUpdateSuspended))
        return;
    if (ShouldRecalculatePath())
        SearchPath();
    constexpr float inPlace = 1;
    // With motion type 1 the figure isn't moved here, but arrival is still checked, and standing
    // doesn't count as being stuck.
    if (CanMove() && animator->GetNumber(AnimationConstants::animVAR_MotionType) != inPlace) {
        WalkInSteps();
    } else {
        stuckTime = 0;
        CheckLocationReached();
    }
}

void AIPathBrain::WalkInSteps()
{
    constexpr float longestStep = 1 / 30.f; // In seconds. In a slow frame it would walk past corners, into what is behind them.
    // A frame of 0.1 s gives 3 steps. The 0.01 keeps a rounding error from adding a step to a
    // frame of just 1/30 s, and a frame of no length still gets one step, so it never divides by
    // 0.
    const int steps = std::max(static_cast<int>(std::ceil(Time::delta / longestStep - 0.01f)), 1);
    for (int i = 0; i < steps; ++i) {
        Walk(Time::delta / static_cast<float>(steps));
        if (CheckLocationReached()) // Whoever hears of it may send it elsewhere.
            return;
    }
}

Vector3 AIPathBrain::StayOnGround(Vector3 place, Vector3 way, Vector3 direction) const
{
    constexpr float margin = 0.2f; // In metres: walls are farther away than that.
    const float length = Length(way);
    // A step within about 8 degrees of the path's direction is taken as it is. Others are tested,
    // and one that leaves the ground is replaced by one along the path, no farther than the next
    // point.
    if (Dot(way, direction) > 0.99f * length || GetDistanceFromGround(place + way) <= margin)
        return way;
    return direction * std::min(length, Zub::Math::MagnitudeXZ(GetSteeringTarget() - place));
}

Vector3 AIPathBrain::CalculateDirection()
{
    simulatedPosition = GetTransform().GetPosition();
    simulatedRotation = GetTransform().GetRotation();
    // Moves the interpolator on along the path, so calling this method is more than a query.
    interpolator.MoveToCircle(simulatedPosition, pickNextWaypointDistance);
    return Normalize(Zub::Math::XZ(GetSteeringTarget() - simulatedPosition));
}

void AIPathBrain::Walk(float seconds)
{
    const Vector3 direction = CalculateDirection();
    if (direction == Vector3::zero || pathSpeed <= 0)
        return;
    Transform& place = GetTransform();
    const Vector3 before = place.GetPosition();
    const float distance = Zub::Math::MagnitudeXZ(pathTargetPosition - before);
    // The way along the path can be far longer than the straight one: a target 1 m off behind a
    // wall, with 4 m to walk, gives 4 > 1.3, so the figure still turns although it may be within
    // endReachedDistance.
    const float rest = GetRemainingDistance();
    // At the target it would turn round and round. But it never walks past a corner, behind which there may be no ground.
    const bool shouldTurn = (distance > endReachedDistance && rest > 0.5f) || rest > 1.1f * distance + 0.2f;
    const float length = pathSpeed * seconds;
    Vector3 way;
    if (useBasicMovement) {
        if (shouldTurn)
            RotateTowards_Basic(direction, seconds);
        constexpr float steep = 0.3f;
        stairSpeedMultiplier = Approach(stairSpeedMultiplier, GetPathSlope() > steep ? aiBrainOwner->stairSpeedMult : 1, 0.2f, seconds);
        // Has to follow the turning, which sets dotFacing. With a minimum of 0.2 and a dotFacing
        // of 0.5 it walks at 0.6 of its speed.
        const float facing = std::lerp(angleSpeedAdjustMinimum, 1.f, dotFacing);
        way = place.GetRotation() * Vector3::forward * (length * facing * stairSpeedMultiplier);
    } else {
        if (shouldTurn)
            RotateTowards(direction, seconds);
        const float facing = useDotFacing ? std::lerp(angleSpeedAdjustMinimum, 1.f, dotFacing) : 1;
        way = (strafeMovement ? direction : vMoveDir * Vector3::forward) * (length * facing);
    }
    place.SetPosition(before + StayOnGround(before, way, direction));
    // Less than a tenth of a full step counts as stuck: at 2 m/s and 1/30 s, under 7 mm. One
    // better step sets the time back to 0.
    const bool isStuck = Distance(place.GetPosition(), before) < 0.1f * length;
    stuckTime = isStuck ? stuckTime + seconds : 0;
}

// ---- How it turns

void AIPathBrain::MeasureTarget()
{
    vOffset = myTarget->GetPosition() - GetTransform().GetPosition();
    if (!use3DDistanceCheck || !useBasicMovement)
        vOffset.y = 0;
}

float AIPathBrain::GetTurnMultiplier() const
{
    return aiBrainOwner->GetAnimFloat(AnimationConstants::animVAR_TurnMult, 1);
}

void AIPathBrain::RotateTowards_Basic(Vector3 direction, float seconds)
{
    direction.y = 0;
    if (direction == Vector3::zero || !myTarget)
        return;
    MeasureTarget();
    const float farness = GetFarness(Length(vOffset), closeDist, farDist);
    const float rate = std::lerp(turningSpeedClose, turningSpeedFar, farness);
    Transform& place = GetTransform();
    const Quaternion wanted = Quaternion::LookRotation(direction);
    // At 120 degrees a second and 1/60 s it turns by 2 degrees at most. The :: picks the free
    // function, which the method of the same name would hide.
    place.SetRotation(::RotateTowards(KeepYaw(place.GetRotation()), wanted, GetTurnMultiplier() * rate * seconds));
    // Whoever looks back waits until it has turned: it would leave the ground.
    const float facing = std::max(Dot(place.GetRotation() * Vector3::forward, Normalize(direction)), 0.f);
    // Far away, looking even slightly forward gives full speed; near the target, 60 degrees off
    // gives 0.5.
    dotFacing = farness >= 1 && facing > 0 ? 1 : facing;
}

void AIPathBrain::RotateTowards(Vector3 direction, float seconds)
{
    if (direction == Vector3::zero || !myTarget)
        return;
    MeasureTarget();
    const float distance = Length(vOffset);
    const Animator& animator = *aiBrainOwner->OwnerAnim();
    const float multiplier = animator.GetFlag(AnimationConstants::animVAR_UseAnimCanMove) ? GetTurnMultiplier() : 1;
    const float rate = std::lerp(turningSpeedClose, turningSpeedFar, GetFarness(distance, closeDist, farDist));
    // Here the turning speeds are shares of the remaining angle per second, not degrees: 6 at 1/60
    // s turns by a tenth of it. The cap at 1 keeps a slow frame from turning too far.
    vMoveDir = KeepYaw(Slerp(vMoveDir, Quaternion::LookRotation(direction), std::min(multiplier * rate * seconds, 1.f)));
    ForceInitialMoveDirection();
    if (strafeMovement)
        return;
    const float facingRate = std::lerp(facingSpeedClose, facingSpeedFar, GetFarness(distance, facingCloseDist, facingFarDist));
    Transform& place = GetTransform();
    const float share = std::min(GetTurnMultiplier() * facingRate * seconds, 1.f);
    // The body takes on the target's own rotation instead of looking towards it, while vMoveDir
    // leads the way.
    place.SetRotation(KeepYaw(Slerp(place.GetRotation(), myTarget->GetRotation(), share)));
    dotFacing = std::abs(Dot(place.GetRotation() * Vector3::forward, Normalize(vOffset)));
}

void AIPathBrain::ForceInitialMoveDirection()
{
    dotFacing = std::abs(Dot(vMoveDir * Vector3::forward, Normalize(vOffset)));
}

void AIPathBrain::InPlaceAnimTurning()
{
    if (!aiBrainOwner || !aiBrainOwner->OwnerAnim())
        return;
    const Vector3 direction = CalculateDirection();
    if (useBasicMovement)
        RotateTowards_Basic(direction, Time::delta);
    else
        RotateTowards(direction, Time::delta);
}

// ---- It stays on the ground

void AIPathBrain::SetClampHeightProperties(bool newDropToCollision, float tolerance)
{
    dropToCollision = newDropToCollision;
    dropToCollisionTolerance = tolerance;
    heightClamp = true;
}

void AIPathBrain::DoClampChecks(float distance)
{
    if (distance <= 0 && XZClampDist < 0 && !heightClamp) {
        stuckTime = 0;
        return;
    }
    XZClampDist = distance;
    constexpr float shortestWay = 0.05f;
    Transform& place = GetTransform();
    Vector3 position = place.GetPosition();
    // Works at most once a frame, and only 5 cm or more from the place of the last check, which
    // saves searches of the graph.
    if (clampedFrame == Time::frameCount || Distance(position, previousClampCheckPosition) < shortestWay)
        return;
    clampedFrame = Time::frameCount;
    previousClampCheckPosition = position;
    const std::shared_ptr<const NavigationGraph> graph = NavigationGraph::GetActive();
    const std::optional<NavigationNode> ground = graph ? graph->FindNearest(position) : std::nullopt;
    if (!ground)
        return;
    constexpr float longestStuck = 1; // In seconds: then it may be the ground that holds it.
    // After a second of being stuck, x and z are let go, so that the figure can leave the spot.
    // The height is still held.
    if (XZClampDist > 0 && stuckTime < longestStuck)
        position = {ground->position.x, position.y, ground->position.z};
    if (heightClamp)
        position.y = ClampHeight(position, ground->position.y);
    place.SetPosition(position);
}

float AIPathBrain::ClampHeight(Vector3 position, float groundHeight) const
{
    if (!dropToCollision)
        return groundHeight;
    constexpr float depth = 5;
    constexpr float fastest = 9; // In metres a second.
    // Starts above the figure by the tolerance, so that a floor slightly higher than its place is
    // hit too.
    const Ray down{position + Vector3::up * dropToCollisionTolerance, -Vector3::up};
    const auto hit = Physics::Cast(down, depth, 1u << static_cast<int>(Layers::Default));
    if (!hit || groundHeight - hit->point.y >= dropToCollisionTolerance)
        return groundHeight;
    // At 60 frames a second this is at most 0.15 m a frame, so the height eases in instead of
    // jumping.
    return MoveTowards(position.y, groundHeight, fastest * Time::delta);
}

#include "ai/movement/AIPathBrain.described.h"
