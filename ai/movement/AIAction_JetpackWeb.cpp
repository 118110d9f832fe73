/*
 * Flies a figure from waypoint to waypoint while its path has no curve to follow. AIAction_JetPack
 * keeps the flight state and calls InitialiseWebPath when it swaps to such a path;
 * BrainActiveUpdate then glides to the next waypoint, tells AIAction_JetPack where to lean and
 * reports the arrival to AIAction_Patrol. JetPackDestruction at the end handles projectiles that
 * hit the jetpack.
 */
#include "ai/movement/AIAction_JetpackWeb.h"

#include "ai/brain/AIBrain.h"
#include "ai/combat/AIAction_AimAndFire.h"
#include "ai/movement/AIAction_JetPack.h"
#include "ai/movement/AIAction_Patrol.h"
#include "ai/movement/AIAction_PatrolPause.h"
#include "core/ScalarMath.h"
#include "engine/Time.h"
#include "levelscript/markers/WayPointPath.h"
#include "world/weapons/HitInfo.h"

namespace
{

const AIActionRegistration<AIAction_JetpackWeb> jetpackWeb("jetpackweb");

} // namespace

void AIAction_JetpackWeb::PostCharacterSetup()
{
    AIBrain& brain = OwnerBrain();
    actionJetPack = brain.FindAction<AIAction_JetPack>();
    actionPatrol = brain.FindAction<AIAction_Patrol>();
    actionPatrolPause = brain.FindAction<AIAction_PatrolPause>();
    if (auto* aimAndFire = brain.FindAction<AIAction_AimAndFire>())
        aimAndFire->instantReload = true;
}

void AIAction_JetpackWeb::InitialiseWebPath()
{
    WayPointPath* path = actionPatrol ? actionPatrol->GetPath() : nullptr;
    if (!path)
        return;
    path->SetRandomWeb(-1, -1);
    path->SetWebPathRandomDelays(webMinDelay, webMaxDelay);
    // Negative means not worked out yet; BrainActiveUpdate does that from where the figure then
    // is.
    timeToNextNode = -1;
    reachedWaypoint = -1;
}

int AIAction_JetpackWeb::EvaluateWeight()
{
    // BrainActiveUpdate uses both pointers unchecked and relies on this test.
    const bool flies = actionJetPack && actionPatrol && !OwnerBrain().IsDead() && !actionJetPack->UsesSplineMovement() &&
                       actionJetPack->GetFlightState() == AIAction_JetPack::FlightState::InFlight;
    return flies ? Evaluation(ActionWeights::FLIGHTWEB, "FLIES") : Evaluation(ActionWeights::INACTIVE, "DOESN'T FLY");
}

void AIAction_JetpackWeb::BrainActiveUpdate()
{
    const int next = actionPatrol->GetNextPathIndex();
    const SMk_Waypoint* waypoint = actionPatrol->GetWayPoint_Next();
    if (!waypoint || Time::delta <= 0)
        return;
    if (std::exchange(currentWaypoint, next) != next)
        startDelayTimer = startDelay;
    const Vector3 target = waypoint->markUpPos;
    // Set before the returns below, so that it leans towards the waypoint even while it waits.
    actionJetPack->vTargetPosition = target;
    if (next == reachedWaypoint || (actionPatrolPause && actionPatrolPause->IsPatrolPaused()))
        return;
    if (startDelayTimer > 0) {
        startDelayTimer -= Time::delta;
        return;
    }
    Transform& place = OwnerBrain().GetTransform();
    // 6 m at a speed of 3 give 2 s. The lower limit of 0.1 keeps a speed of 0 from dividing by
    // zero.
    if (timeToNextNode < 0)
        timeToNextNode = Distance(place.GetPosition(), target) / std::max(speed, 0.1f);
    place.SetPosition(SmoothDamp(place.GetPosition(), target, vVelocity, timeToNextNode, Time::delta));
    constexpr float nearEnough = 0.05f; // Over the ground, in metres.
    if (Zub::Math::MagnitudeXZ(target - place.GetPosition()) >= nearEnough)
        return;
    // Noted before ArriveAt, which may swap the path and set this to -1 through InitialiseWebPath;
    // written afterwards, it could mark a waypoint of the new path as reached.
    reachedWaypoint = next;
    actionPatrol->ArriveAt(next);
}

void AIAction_JetpackWeb::DeactivateAction()
{
    // Or the next flight would start with the speed of this one.
    vVelocity = {};
    timeToNextNode = -1;
    currentWaypoint = reachedWaypoint = -1;
}

std::string AIAction_JetpackWeb::ActionStatus()
{
    return fmt::format("{}\nNON-SPLINE MOVEMENT\nTo waypoint {} in {:.1f} s", AIAction::ActionStatus(), currentWaypoint, timeToNextNode);
}

// ---- What it wears

void JetPackDestruction::OnProjectileHit(HitInfo& hit)
{
    // Hits from other kinds of test stay as they are.
    if (!hit.IsHitTestTypeNormal())
        return;
    hit.drcCollisionTag = HitTag::Armour | HitTag::Body;
    hit.drcHit = true;
}

AIBrain* JetPackDestruction::GetOwnerBrain() const
{
    return GetSceneObject().GetComponentInParent<AIBrain>();
}

#include "ai/movement/AIAction_JetpackWeb.described.h"
