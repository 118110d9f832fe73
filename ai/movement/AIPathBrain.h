// AIPathBrain.h: walks a figure along the paths that its brain's actions choose.
#pragma once

#include <string_view>

#include "engine/navigation/PathFollower.h"
#include "flow/sessions/MissionOrder.h"

class AIBrain;

/// From corner to corner, in metres.
float Length(const NavigationPath& path);

/// The actions set its speed in each frame. It turns the figure and moves it, and tells them once when it has reached a target.
class AIPathBrain final : public PathFollower
{
    REFLECTED_OBJECT(AIPathBrain)

public:
    static constexpr int frameOrder = MissionOrder::paths;

    /// Once, before its first frame.
    void InitPathBrain(AIBrain& owner);

    TRANSIENT float pathSpeed = 0;      ///< in metres a second
    TRANSIENT bool moveAndFire = false; ///< on this part of the path
    TRANSIENT bool doUpdate = true;

    // ---- How it turns, in degrees a second and metres

    float turningSpeedClose = 6; ///< up to closeDist from its target
    float turningSpeedFar = 2;   ///< from farDist on
    float closeDist = 2;
    float farDist = 5;
    // The same for turning as the target does, which is by shares a second.
    float facingSpeedClose = 6;
    float facingSpeedFar = 0;
    float facingCloseDist = 1;
    float facingFarDist = 5;

    // ---- How it moves

    bool useBasicMovement = true;         ///< it walks where it looks. Otherwise it has a direction of its own
    bool strafeMovement = false;          ///< then it is along the path, and somebody else turns the figure
    bool useDotFacing = false;            ///< slower while it doesn't face its target; the basic movement always is
    float angleSpeedAdjustMinimum = 0.1f; ///< what is then left of its speed, from 0 to 1
    bool use3DDistanceCheck = false;      ///< it must also have reached the height of its target
    float animationStopDistance = 0;      ///< how near it comes, in metres; endReachedDistance if not above 0

    /// Takes its turning speeds, which change nothing below 0, the first time only.
    void InitialisePathHandling(float farTurnRate, float closeTurnRate);
    /// Stands for the rest of this frame. Whoever wants it to stand longer says so in each.
    void StopDead();
    /// For good.
    void SetCanMove(bool can) { canMove = can; }
    bool CanMove() const;
    /// Turns towards its way while clips hold it in place.
    void InPlaceAnimTurning();
    /// Its heading, when it has one of its own.
    Quaternion MoveDirection() const { return vMoveDir; }
    /// How far it has come round to its target.
    void ForceInitialMoveDirection();

    // ---- Where to

    /// It looks for the way at once. Nearer than the proximity, in metres, it has arrived; 1 if that isn't above 0. The distances, too,
    /// only count above 0. With checkChangeFirst, a target where the last one was is none.
    void SetNewTarget(Transform& target, float proximity, float newFacingFar, float newFacingClose, bool checkChangeFirst);
    /// It looks for the way in this frame; with interrupt also if it does so already.
    void ForcePathRecalc(bool interrupt);
    /// Whether it has found a way since then, or that there is none.
    bool KnowsWay() const { return lastRequestTime >= 0 && !IsSearching(); }
    /// Whether the way leads to the target. Not if it only leads near.
    bool HasWay() const { return GetInterpolator().IsValid() && !IsPathPartial(); }
    Transform* GetTarget() const { return myTarget; }
    Vector3 PathTargetPosition() const { return pathTargetPosition; }
    /// Tells the actions once when it has arrived.
    /// Whether it has just told so.
    bool CheckLocationReached();
    /// Tells them, unless they know it already.
    void OnLocationReached();
    /// It was put there by other means than its feet, which they haven't heard of yet.
    void ArriveAnew();
    bool AtTargetPoint() const;
    /// Whoever is nearer to a place than this can't turn towards it any more, but walks past. In metres.
    float GetTurningRadius() const;
    /// From 0 on level ground to 1.
    float GetPathSlope() const;
    /// Where the way begins. Nothing if it doesn't know any.
    std::optional<Vector3> FirstPathNode() const;
    /// Where the way first turns. Nothing if it doesn't know any.
    std::optional<Vector3> FirstTargetPathNode() const;
    // Where nothing lies between it and its target, these two are the whole way there.
    /// Otherwise it takes up the path, and this leads to the first corner that isn't close by.
    Vector3 GetTargetDirection(const NavigationPath& path);
    /// Otherwise it is along its path, in metres a second.
    Vector3 CalculateVelocityWithStraightToCheck();
    /// Corners are left out where the straight way is free.
    void EnableRaycastModifier(bool enable);

    // ---- It stays on the ground

    float XZClampDist = -1;  ///< above 0 it is also put back to where it can walk
    bool heightClamp = true; ///< its feet stay on the ground
    /// The tolerance is in metres.
    void SetClampHeightProperties(bool newDropToCollision, float tolerance);
    /// At most once in each frame, whoever asks.
    void DoClampChecks() { DoClampChecks(XZClampDist); }
    void DoClampChecks(float distance);

    void WhenEnabled() override;
    void EachFrame() override;

private:
    /// Follows the path as far as the figure has come. Zero if there is none, otherwise of length 1.
    Vector3 CalculateDirection();
    bool IsStraightWayFree() const;
    void WalkInSteps();
    void Walk(float seconds);
    /// The way itself, or a straight one to the next corner if that would lead beside the ground. So whoever stands there comes back.
    Vector3 StayOnGround(Vector3 place, Vector3 way, Vector3 direction) const;
    void MeasureTarget();
    float GetTurnMultiplier() const;
    void RotateTowards_Basic(Vector3 direction, float seconds);
    void RotateTowards(Vector3 direction, float seconds);
    float ClampHeight(Vector3 position, float groundHeight) const;

    TRANSIENT Ref<AIBrain> aiBrainOwner;
    TRANSIENT Ref<Transform> myTarget;
    TRANSIENT Ref<Transform> previousTarget; ///< whose arrival was told last
    TRANSIENT Vector3 pathTargetPosition;
    TRANSIENT Vector3 vOffset; ///< to the target
    TRANSIENT float dotFacing = 0;
    TRANSIENT Quaternion vMoveDir;
    TRANSIENT float stairSpeedMultiplier = 1;
    TRANSIENT float stuckTime = 0; ///< in seconds
    TRANSIENT int stoppedFrame = -1;
    TRANSIENT int clampedFrame = -1;
    TRANSIENT Vector3 previousClampCheckPosition;
    TRANSIENT bool pathBrainInitialised = false;
    bool dropToCollision = true;
    float dropToCollisionTolerance = 0.175f;
};
