// AIAction_DroneMove.h: a drone that hovers from waypoint to waypoint.
#pragma once

#include <memory>

#include "ai/brain/AIAction.h"
#include "ai/vehicles/MovementSpring.h"

class AIAction_AimAndFire;
class AIAction_DroneCharge;
class SMk_Waypoint;
class WayPointPath;

/// It flies straight to each one, tells its script "ARRIVE@", and waits there as that says. Without a path it stays where it is. What one
/// sees of it is the object "Drone" below its figure, which carries its weapon.
class AIAction_DroneMove final : public AIAction
{
    REFLECTED_OBJECT(AIAction_DroneMove)

public:
    std::string pathName;      ///< with "AUTOPATH" in it, the one whose name contains that of the figure's spawn point
    int moveStyle = 0;         ///< 0: it gets slower on the last metres to a waypoint
    float maxSpeed = 2;        ///< in metres a second
    float velocityLerp = 0.1f; ///< which part of the way to its new speed it makes in 1/60 s
    float waitMin = 1;         ///< at a waypoint that doesn't say it, in seconds
    float waitMax = 2;

    // How it goes up and down while it waits.
    float bobAmount = 0.01f; ///< in metres each 1/60 s, at most
    float bobRate = 2;       ///< in radians a second

    // How its animator learns of its motion: by its velocity, or by how far a spring is behind it.
    bool useTilt = true;
    bool useSpring = true;
    float eSpringConst = 0.15f; ///< see MovementSpring, like the next two
    float eSpringInertia = 0.5f;
    float eSpringMaxExtent = 0.5f;

    void LateInit() override;
    void PostWeaponAdd() override;
    int EvaluateWeight() override;
    void BrainAwakeUpdate() override;
    void BrainActiveUpdate() override;
    std::string ActionName() override { return "AIAction_DroneMove"; }
    std::string ActionStatus() override;

private:
    void FindPath();
    /// Null without a path.
    SMk_Waypoint* GetWaypoint() const;
    void FeedAnimator();
    void Move(const SMk_Waypoint& waypoint);
    void Bob();
    void FaceTarget() const;
    void CheckArrival(const SMk_Waypoint& waypoint);
    void DrawWait(const SMk_Waypoint& waypoint);

    TRANSIENT AIAction_AimAndFire* actionAimAndFire = nullptr; ///< has the target that it faces. These two may be null
    TRANSIENT AIAction_DroneCharge* actionDroneCharge = nullptr;
    TRANSIENT std::shared_ptr<WayPointPath> wpPath;
    TRANSIENT int pathNodeIndex = 0;
    TRANSIENT bool arrivalMessageSent = false; ///< it is at that waypoint
    TRANSIENT float waitDelay = 0;             ///< that is left there, in seconds
    TRANSIENT bool firstAwake = true;
    TRANSIENT Vector3 vCurrentVelocity; ///< in metres a second
    TRANSIENT MovementSpring moveSpring;
    TRANSIENT Ref<Transform> tDrone; ///< null if the figure has none
    TRANSIENT float bobWeight = 0;   ///< from 0 to 1 while it waits
    TRANSIENT float bobCounter = 0;  ///< in radians
};
