// AIAction_JetPack.h: figures that fly along a part of their path.
#pragma once

#include "ai/brain/AIAction.h"
#include "engine/Math.h"

class AIAction_MoveTo;
class AIAction_Patrol;
class AIAction_PatrolPause;
class AIAction_JetpackWeb;
class JetPackTilt;
class SplineFollower;
class WayPointPath;

/// A waypoint with the flag Flight lets it take off, and the first one without it lets it land. On paths of the type Flight it follows
/// their curve; on others AIAction_JetpackWeb moves it.
class AIAction_JetPack : public AIAction
{
    REFLECTED_OBJECT(AIAction_JetPack)

public:
    enum class FlightState : std::int32_t { InActive = 0, Launching = 1, InFlight = 2, Landing = 3 };

    float speed = 5;       ///< on the curve, in metres a second
    float startSpeed = -1; ///< as it takes off; below 0 the same

    std::string prop = "eqpJetPack"; ///< what it wears; enemies have "eqpJetPackEnemy". None with "NONE" in it
    std::string bone = "Shoulders";  ///< an AnimBoneID
    float zJetpackOffset = 0;        ///< in metres

    // It bobs up and down on the curve: in one way at speed1, in another one at speed2. Heights in metres, rates in radians a second.
    float speed1 = 0;
    float bobHeight1 = 0.25f;
    float bobRate1 = 2;
    float speed2 = 5;
    float bobHeight2 = 0;
    float bobRate2 = 0;
    float bobScale = 1;

    // It leans towards where it flies, unless that is a curve: fully from these distances on. In degrees and metres.
    float pitchForward = 30;
    float pitchBack = -30;
    float pitchMaxSpeed = 2;
    float bank = 20;
    float bankMaxSpeed = 2;
    // Which part of the way is done sixty times a second.
    float angleInterpAcc = 0.25f;
    float angleInterpDec = 0.25f;
    float animDepthInterpAcc = 0.25f;
    float animDepthInterpDec = 0.25f;

    // Those of enemies have "_NME" behind their names.
    std::string activateSFX = "Veh/Jetpack_Start"; ///< until it lands or waits
    std::string activePauseSFX = "Veh/Jetpack_Pause";
    std::string activeContinueSFX = "Veh/Jetpack_Continue";
    std::string deActivateSFX = "Veh/Jetpack_Stop";

    float maxPitchSpeed = 2; ///< only kept, like the next ones
    float maxPitch = 30;
    float strafeInterpTime = 0.1f;

    TRANSIENT Vector3 vTargetPosition; ///< towards which it leans

    FlightState GetFlightState() const { return flightState; }
    bool UsesSplineMovement() const { return useSplineMovement; }
    /// If it isn't flying. Without the sequence it is in the air at once.
    void CheckBeginFlight(bool useLaunchSequence);
    /// If it is.
    void CheckEndFlight();

    void InitialiseAction() override;
    void PostCharacterSetup() override;
    void OnRemove() override;
    int EvaluateWeight() override;
    void BrainAwakeUpdate() override;
    void BrainLateUpdate() override;
    void HandlePathArriveAt(SMk_Waypoint& waypoint, SMk_Waypoint* next) override;
    void OnAnimEvent_AIBrainHandler(std::string_view event) override;
    std::string ActionName() override { return "AIAction_JetPack"; }
    std::string ActionStatus() override;

protected:
    virtual void InitialiseSplineMovement();
    virtual void BeginFlight(bool useLaunchSequence);
    virtual void DoLand();
    /// What it does in the air besides following its curve.
    virtual void UpdateFlightMovement();

    TRANSIENT AIAction_MoveTo* actionMoveTo = nullptr; ///< null if it has none, like the next ones
    TRANSIENT AIAction_Patrol* actionPatrol = nullptr;
    TRANSIENT AIAction_PatrolPause* actionPatrolPause = nullptr;
    TRANSIENT Ref<SplineFollower> splineFollower;
    TRANSIENT bool useSplineMovement = false;

private:
    void AddJetPack();
    void FollowPath();
    void SwapPath();

    void DoAnimEndLaunch();
    void EndFlight();

    void UpdateSpline();
    /// Speeds up behind a waypoint, and slows down before the next one.
    void UpdatePathNodeSpeedMultiplier();
    void UpdatePitchAndBanking();

    int EvaluateDeath();
    /// Whether the dead one has come down.
    bool CheckForFallImpact();

    std::string GetSound(const std::string& name) const;
    void HandlePathPausedChange(bool isPaused);
    void DeactivateFlightSFX();

    AIAction_JetpackWeb* actionJetPackWeb = nullptr;
    Ref<JetPackTilt> jetpackController;
    bool hasAddedFollower = false; ///< to a figure that may ride on somebody else's in its next life
    FlightState flightState = FlightState::InActive;
    float stepTimer = 0; ///< until it is in the air, or on the ground, whatever its clips say; in seconds

    bool firstUpdate = true; ///< on this curve
    Vector3 vTakeOff;        ///< from the curve to where it took off
    float blendToFlight = 0; ///< how far it has come from there to the curve, from 0 to 1
    bool speedsUp = false;   ///< it has left a waypoint that says how
    bool slowsDown = false;  ///< the next one does
    bool pausedOnPath = false;
    float normalisedSpeed = 0; ///< of the bobbing: 0 at speed1
    float bobTimer = 0;        ///< in radians

    float pitch = 0; ///< in degrees
    float roll = 0;

    bool hasDisabledAudio = false;
    bool firstFloorImpact = true; ///< the dead one is still to come down
    float maxdropVelocity = 0;    ///< the fastest so far, in metres a second; below 0
};
