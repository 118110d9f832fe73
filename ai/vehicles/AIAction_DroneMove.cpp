/*
 * Flies a drone along a path of waypoints. In each active frame it steers for the current
 * waypoint, adds its bobbing, turns to its target and then looks whether it has arrived. An
 * arrival draws a wait, and the end of the wait picks the next waypoint. arrivalMessageSent and
 * waitDelay carry this from frame to frame, and the bobbing depends on them too. LateInit has to
 * run first, since it finds the path, the parts and the other actions that the rest uses.
 */
#include "ai/vehicles/AIAction_DroneMove.h"

#include <limits>

#include "ai/bosses/AIAction_DroneCharge.h"
#include "ai/brain/AIBrain.h"
#include "ai/combat/AIAction_AimAndFire.h"
#include "ai/movement/AIPathBrain.h"
#include "ai/vehicles/DroneJetControl.h"
#include "core/Helper.h"
#include "core/Rand.h"
#include "core/ScalarMath.h"
#include "engine/Time.h"
#include "engine/animation/Animator.h"
#include "levelscript/markers/MarkUp.h"
#include "levelscript/markers/WayPointPath.h"
#include "levelscript/messages/Messager.h"
#include "missions/scenario/ScenarioManager.h"
#include "world/characters/animation/AnimationConstants.h"
#include "world/weapons/WeaponController.h"

namespace
{

const AIActionRegistration<AIAction_DroneMove> droneMove("dronemove");

using Type = SMk_Waypoint::SMk_WayPointType;

constexpr float noLimit = 99999.9f;

/// Of what changes by such a part in 1/60 s.
float GetShareOfFrame(float share)
{
    // The last argument counts steps of 1/60 s: it is 1 at 60 frames a second and 2 at 30.
    return Zub::Math::Interp(0, 1, std::clamp(share, 0.f, 1.f), 60 * Time::delta);
}

Vector3 GetPlace(const SMk_Waypoint& waypoint)
{
    // Asked anew at each call, so a waypoint with a marker moves along with it.
    const MarkUp* marker = waypoint.MarkUpVal();
    return marker ? marker->GetTransform().GetPosition() : waypoint.markUpPos;
}

/// Of the waypoint, or null.
Messager* GetScript(const SMk_Waypoint& waypoint)
{
    const MarkUp* marker = waypoint.MarkUpVal();
    return marker ? marker->GetSceneObject().GetComponent<Messager>() : nullptr;
}

/// Not the figure itself, which may have the same name.
Transform* FindPart(const Transform& figure, std::string_view name)
{
    for (const Transform* child : figure.GetChildren())
        if (auto* part = Helper::FindInChildren<Transform>(child, name))
            return part;
    return nullptr;
}

} // namespace

// ---- Its life

void AIAction_DroneMove::LateInit()
{
    AIBrain& brain = OwnerBrain();
    SceneObject& figure = brain.GetSceneObject();
    actionAimAndFire = brain.FindActionOfKind<AIAction_AimAndFire>();
    actionDroneCharge = brain.FindAction<AIAction_DroneCharge>();
    if (auto* walking = figure.GetComponent<AIPathBrain>()) {
        walking->strafeMovement = true;
        walking->useBasicMovement = false;
    }
    FindPath();
    // The spring starts where the drone is, so it doesn't begin with a lag from some other place.
    moveSpring.InitialiseSpringPosition(brain.GetTransform().GetPosition());
    tDrone = FindPart(brain.GetTransform(), "Drone");
    for (Transform* part : {tDrone.Get(), FindPart(brain.GetTransform(), "Explosion")})
        if (part)
            part->SetLocalPosition({});
    // A random start keeps drones from bobbing in step. Bob brings the value below one full turn
    // in its first frame.
    bobCounter = Rand::RandomFloat(0, 1000);
    for (DroneJetControl* jet : figure.GetComponentsInChildren<DroneJetControl>(true))
        jet->SetTransformSource(brain.GetTransform());
}

void AIAction_DroneMove::PostWeaponAdd()
{
    WeaponController* weapon = OwnerBrain().GetWeapon();
    // tDrone comes from LateInit. A weapon added before that stays where it is.
    if (!weapon || !tDrone)
        return;
    weapon->GetTransform().SetParent(tDrone);
    weapon->GetTransform().SetLocalPosition({});
}

int AIAction_DroneMove::EvaluateWeight()
{
    return OwnerBrain().IsDead() ? Evaluation(ActionWeights::INACTIVE, "DEAD") : Evaluation(ActionWeights::PATROL, "Drone Moving");
}

// ---- Its path

void AIAction_DroneMove::FindPath()
{
    const bool isAutomatic = pathName.find("AUTOPATH") != std::string::npos;
    // This overwrites the name, so a second call would take the path for an automatic one only if
    // the ID contained that word as well.
    if (isAutomatic)
        pathName = OwnerBrain().GetMarkUpID();
    ScenarioManager* scenario = ScenarioManager::Instance();
    wpPath = scenario ? scenario->GetPathByName(pathName, isAutomatic) : nullptr;
}

SMk_Waypoint* AIAction_DroneMove::GetWaypoint() const
{
    const bool isOnPath = wpPath && pathNodeIndex >= 0 && pathNodeIndex < std::ssize(wpPath->waypointList);
    return isOnPath ? wpPath->waypointList[pathNodeIndex].get() : nullptr;
}

void AIAction_DroneMove::DrawWait(const SMk_Waypoint& waypoint)
{
    constexpr float passingBy = 0.01f;
    switch (waypoint.navigateType) {
    case Type::PauseOption:
        waitDelay = Rand::RandomFloat(waitMin, waitMax);
        break;
    case Type::PauseForced:
    case Type::PauseConditional:
    case Type::PauseForever:
        // Taking a frame's time from the largest float leaves it unchanged, so this wait never
        // runs out by itself. CheckArrival ends it for PauseConditional when the script's
        // condition is met.
        waitDelay = std::numeric_limits<float>::max();
        break;
    case Type::PauseTimed:
        waitDelay = waypoint.value1 >= 0 ? Rand::RandomFloat(waypoint.value1, waypoint.value2) : Rand::RandomFloat(waitMin, waitMax);
        break;
    default:
        waitDelay = passingBy;
    }
}

void AIAction_DroneMove::CheckArrival(const SMk_Waypoint& waypoint)
{
    const float radius = waypoint.GetRadius();
    // The distance must be below the radius, so a radius of 0 is never reached. The wait, too,
    // only runs down while the drone is inside.
    if (SquaredLength(GetPlace(waypoint) - OwnerBrain().GetTransform().GetPosition()) >= radius * radius)
        return;
    if (!std::exchange(arrivalMessageSent, true)) {
        DrawWait(waypoint);
        const float chargeChance = waypoint.radius2;
        if (Messager* script = GetScript(waypoint))
            script->MessageSend("ARRIVE@");
        // The message may have cost this action its brain, and then it must not go on.
        if (!HasBrain())
            return;
        if (actionDroneCharge)
            actionDroneCharge->ArriveAt(chargeChance);
    }
    // This already counts in the frame of arrival. The 0.01 s for passing by is used up at once at
    // 60 frames a second, where a frame lasts about 0.017 s.
    waitDelay -= Time::delta;
    const Messager* script = waypoint.navigateType == Type::PauseConditional ? GetScript(waypoint) : nullptr;
    if (script && script->messagerConditionMet)
        waitDelay = 0;
    if (waitDelay > 0)
        return;
    // The path gives the same index again where it ends. The flag then stays set, so the script
    // gets no second ARRIVE@ and no new wait is drawn.
    const int next = wpPath->GetNextPathNodeIndex(pathNodeIndex);
    arrivalMessageSent = next == pathNodeIndex; // Where its way ends, it arrives only once.
    pathNodeIndex = next;
}

// ---- Its frame

void AIAction_DroneMove::BrainAwakeUpdate()
{
    if (Time::delta <= 0)
        return;
    // Only in the first frame in which time passes. A search that is already running isn't
    // interrupted.
    if (std::exchange(firstAwake, false))
        if (auto* walking = OwnerBrain().GetSceneObject().GetComponent<AIPathBrain>())
            walking->ForcePathRecalc(false);
    if (useTilt)
        FeedAnimator();
}

void AIAction_DroneMove::FeedAnimator()
{
    const Transform& place = OwnerBrain().GetTransform();
    Vector3 lag = -vCurrentVelocity;
    if (useSpring) {
        moveSpring.springConstant = eSpringConst;
        moveSpring.springInertia = eSpringInertia;
        moveSpring.springMaxExtents = eSpringMaxExtent;
        // The lag is from the drone to the spring, in the drone's own directions. With a maximum
        // extent above 0 it becomes a share of that: 0.5 m of 2 m gives 0.25.
        lag = place.InverseTransformDirection(moveSpring.UpdateSpring(place.GetPosition(), noLimit, Time::delta) - place.GetPosition());
        if (eSpringMaxExtent > 0)
            lag /= eSpringMaxExtent;
    }
    if (Animator* animator = OwnerBrain().OwnerAnim()) {
        animator->SetNumber(AnimationConstants::animVAR_DirFB, lag.z);
        animator->SetNumber(AnimationConstants::animVAR_DirLR, lag.x);
    }
}

void AIAction_DroneMove::BrainActiveUpdate()
{
    if (Time::delta <= 0)
        return;
    // Fetched once, so that the drone moves to and checks the same waypoint. The check comes last
    // because it may change the index, and its message may take the brain away.
    const SMk_Waypoint* waypoint = GetWaypoint();
    if (waypoint)
        Move(*waypoint);
    Bob();
    FaceTarget();
    if (waypoint)
        CheckArrival(*waypoint);
}

void AIAction_DroneMove::Move(const SMk_Waypoint& waypoint)
{
    Transform& place = OwnerBrain().GetTransform();
    const Vector3 way = GetPlace(waypoint) - place.GetPosition();
    // The distance in metres serves as the speed in metres a second, so the drone slows down as it
    // comes near. Style 0 limits it only after the easing and so gets going faster: from a
    // standstill, 100 m away, with a share of 0.1 and maxSpeed 5, it has 5 m/s at once, the other
    // styles 0.5.
    const Vector3 wanted = moveStyle == 0 ? way : ClampLength(way, maxSpeed);
    vCurrentVelocity = ClampLength(Lerp(vCurrentVelocity, wanted, GetShareOfFrame(velocityLerp)), maxSpeed);
    place.SetPosition(place.GetPosition() + vCurrentVelocity * Time::delta);
}

void AIAction_DroneMove::Bob()
{
    constexpr float getGoing = 0.05f;
    // The bobbing fades in while the drone waits and fades out when it flies on, so it doesn't
    // jump.
    bobWeight = Lerp(bobWeight, arrivalMessageSent && waitDelay > 0 ? 1 : 0, GetShareOfFrame(getGoing));
    bobCounter = std::fmod(bobCounter + bobRate * Time::delta, Zub::Math::TWOPI);
    Transform& place = OwnerBrain().GetTransform();
    // This adds to the height instead of setting it, so Move and Bob can both change the place.
    // bobAmount is the most it moves in 1/60 s: 0.01 means up to 0.6 m/s.
    place.SetPosition(place.GetPosition() + Vector3::up * (std::sin(bobCounter) * bobWeight * bobAmount * 60 * Time::delta));
}

void AIAction_DroneMove::FaceTarget() const
{
    const Transform* target = actionAimAndFire ? actionAimAndFire->GetTargetTrans(false) : nullptr;
    Transform& place = OwnerBrain().GetTransform();
    // Without the height the drone stays level. With no target, or one straight above or below,
    // there is no direction to look in and it keeps its heading.
    const Vector3 way = target ? Zub::Math::XZ(target->GetPosition() - place.GetPosition()) : Vector3();
    if (Normalize(way) != Vector3::zero)
        place.SetRotation(Quaternion::LookRotation(way));
}

std::string AIAction_DroneMove::ActionStatus()
{
    return fmt::format("{}\nWait: {:.1f}\nMax Speed {}\nSpring Move? : {}\nPath Node Index: {}", AIAction::ActionStatus(), waitDelay,
                       maxSpeed, useSpring, pathNodeIndex);
}

#include "ai/vehicles/AIAction_DroneMove.described.h"
