// AIAction_MoveTo.h: takes a figure to a marker, and brakes it there.
#pragma once

#include <memory>

#include "ai/brain/AIAction.h"
#include "engine/Callback.h"
#include "engine/Math.h"

class AIAction_MoveAnim;
class AIPathBrain;
class SMk_Base;
class SMk_Cover;
class SMk_Waypoint;

/// Runs beside whatever chooses the target.
class AIAction_MoveTo final : public AIAction
{
    REFLECTED_OBJECT(AIAction_MoveTo)

public:
    enum class MoveToStatus : std::int32_t { Stationary = 0, Moving = 1, Stopping = 2 };
    enum class MoveToTargetType : std::int32_t { None = -1, PatrolNode = 0, CoverPoint = 1, Transform = 2, ForceFire = 3 };

    bool immediateRun = false; ///< once, it runs without setting off
    float turnSpeedFar = 360;  ///< in degrees a second, like the next
    float turnSpeedClose = 360;
    float stoppingTimeThreshold = 0.75f; ///< who is slow walks on until a stop takes no longer, in seconds
    float stoppingSpeedThreshold = 2.5f; ///< who isn't, in metres a second, brakes at once
    bool useDynamicStopDistances = true; ///< who is slow and calm comes nearer before he brakes
    float quickrepathDuration = 2;       ///< after setting off it looks for its way more often, in seconds
    bool moveToActive = true;
    bool allowClampToFloor = true; ///< its feet stay on the ground
    bool clampToCollision = true;  ///< see AIPathBrain::SetClampHeightProperties, like the next
    float clampToCollisionTolerance = 0.175f;

    // ---- Where to

    /// With blendToPosition it ends exactly on the marker. The distances are in metres, see AIPathBrain::SetNewTarget.
    void SetNewSMkTarget(std::shared_ptr<SMk_Base> target, bool stop, bool blendToPosition, bool blendToFacing, float facingFar,
                         float facingClose);
    const std::shared_ptr<SMk_Base>& GetSMkTarget() const { return smkTarget; }
    /// Asks the target whether it stops there, and how.
    void UpdateWillStopAtNextTarget();

    TRANSIENT bool willStopAtNextTarget = false;
    TRANSIENT bool willCrouchAtNextTarget = false;
    TRANSIENT float atTargetPosDist = 1.2f; ///< whoever is nearer is at the target, in metres
    TRANSIENT Vector3 vTargetPosition;

    // ---- Whether it is there

    /// Once it has stopped there. Each callback takes itself back.
    void RegisterAtTargetAction(Callback<void()> callback) { atTargetActions.Add(std::move(callback)); }
    void DeRegisterAtTargetAction(const Callback<void()>& callback) { atTargetActions.Remove(callback); }
    /// As it comes near to a new target.
    void RegisterCloseToTargetAction(Callback<void()> callback) { closeToTargetActions.Add(std::move(callback)); }

    bool AtTarget() const { return atTarget; }
    bool AtCoverPointTarget() const { return atTarget && currentTargetType == MoveToTargetType::CoverPoint; }
    void SetAtTarget(MoveToTargetType type);
    void ClearAtTarget();
    /// It stays where it is and fires, until somebody changes the type of its target. The marker may be null.
    void SetAtTarget_ForceFire(Transform* target);

    // ---- How it moves

    MoveToStatus Status() const { return moveToStatus; }
    bool IsStationary() const { return moveToStatus == MoveToStatus::Stationary; }
    bool IsMoving() const { return moveToStatus == MoveToStatus::Moving; }
    bool IsComingToRest() const { return moveToStatus == MoveToStatus::Stopping; }
    /// Only changes what it takes itself for.
    void DoChangeStatus(MoveToStatus status) { moveToStatus = status; }
    void ResetMoveTo() { moveToStatus = MoveToStatus::Stationary; }
    /// Stands still and turns to the target by a clip.
    void BeginReact();

    void InitialiseAction() override;
    void LateInit() override;
    void PostCharacterSetup() override;
    int EvaluateWeight() override;
    void BrainUpdate() override;
    void HandleLocationReached() override;
    void OnAnimEvent_AIBrainHandler(std::string_view event) override;
    std::string ActionStatus() override;

private:
    enum class SetOffState : std::int32_t { None = 0, Requested = 1, Complete = 2 };

    float UpdateTargetTransformInfo();

    // ---- Its status

    void SetOff();
    void SetOffOncePathIsKnown();
    /// Whether it sees that no way leads on.
    bool IsStranded() const;
    void StandWithoutWay();
    /// False if it is still too far away for its speed.
    bool BeginStopping();
    bool CalculateStopPhysics();
    void UpdateStopping();
    void InterruptStop();
    void BeginIdle();
    /// The clip that stops it by the angle at which it arrives, and by what it does there.
    float GetStopAngleIndex(bool toCrouch) const;

    // ---- Its frame

    void UpdateClamping(bool inPlace);
    void UpdateRepathing();
    void UpdateApproach();
    void UpdateStrafeMovement2D();

    TRANSIENT AIAction_MoveAnim* moveAnim = nullptr;
    TRANSIENT AIPathBrain* pathBrain = nullptr; ///< null if it doesn't walk
    TRANSIENT bool strafeMove = false;

    TRANSIENT MoveToStatus moveToStatus = MoveToStatus::Stationary;
    TRANSIENT SetOffState setOffState = SetOffState::None;
    TRANSIENT MoveToTargetType currentTargetType = MoveToTargetType::None;
    TRANSIENT std::shared_ptr<SMk_Base> smkTarget;
    TRANSIENT Ref<Transform> currentTarget; ///< its marker
    TRANSIENT bool atTarget = false;
    TRANSIENT bool isClose = false;        ///< the callbacks for that have run
    TRANSIENT int reachedFrame = -1;       ///< in which its path had led it there; -1 before that
    TRANSIENT bool isStranded = false;     ///< it stands because no way leads on
    TRANSIENT bool hasReported = false;    ///< that no way leads to this target
    TRANSIENT float speed = 0;             ///< in metres a second, over the last frames: a short one after a long one would seem very fast
    TRANSIENT float distanceToTarget = -1; ///< in metres
    TRANSIENT float moveTimer = 0;         ///< since it last set off, in seconds

    // How it brakes: evenly, so that it stands when that time is over.
    TRANSIENT bool blendToStopPosition = false;
    TRANSIENT bool blendToStopDirection = false;
    TRANSIENT float stoppingDistance = 0; ///< in metres
    TRANSIENT float stoppingTime = 0;     ///< in seconds
    TRANSIENT float stopProgress = 0;     ///< from 0 to 1

    TRANSIENT Event<void()> closeToTargetActions;
    TRANSIENT Event<void()> atTargetActions;
};
