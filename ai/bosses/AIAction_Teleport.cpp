/*
 * Takes a figure from one place to another in timed phases: prepping, transitionOut, moving,
 * transitionIn, complete. ActivateTransitionState enters a phase, sets its delay and animator
 * flags and runs its callback; BrainAwakeUpdate waits for the delay and enters the next. The base
 * class gives its patrol action a path and node noted beforehand, AIAction_TeleportWeb steps along
 * the patrol's current path and can go on by itself, and AIAction_Phase glides straight to a
 * location. Callbacks and path changes may cost the action its brain, so HasBrain is asked after
 * several of them.
 */
#include "ai/bosses/AIAction_Teleport.h"

#include "ai/brain/AIBrain.h"
#include "ai/movement/AIAction_Patrol.h"
#include "ai/movement/AIAction_PatrolPause.h"
#include "core/Rand.h"
#include "engine/Time.h"
#include "levelscript/markers/WayPointPath.h"
#include "missions/scenario/ScenarioManager.h"
#include "world/characters/animation/AnimationConstants.h"
#include "world/weapons/WeaponEffects.h"

namespace
{

namespace Names = AnimationConstants;

const AIActionRegistration<AIAction_Teleport> teleport("teleport");
const AIActionRegistration<AIAction_TeleportWeb> teleportWeb("teleportweb");
const AIActionRegistration<AIAction_Phase> phaseGlide("phase");

// Without an Animator the phases run all the same, so callers needn't ask for one.
void SetFlag(AIBrain& brain, std::int32_t parameter, bool value = true)
{
    if (Animator* animator = brain.OwnerAnim())
        animator->SetFlag(parameter, value);
}

bool LeadsOn(WayPointPath& path, int node)
{
    using enum WayPointPath::PathType;
    // Web always leads on, WebOnce until its end; the others do unless the next node is the same
    // one again.
    return path.pathType == WebOnce ? !path.AtPathEnd() : path.pathType == Web || path.GetNextPathNodeIndex(node) != node;
}

} // namespace

void AIAction_Teleport::PostCharacterSetup()
{
    patrol = OwnerBrain().FindAction<AIAction_Patrol>();
    patrolPause = OwnerBrain().FindAction<AIAction_PatrolPause>();
    doneInitialTeleport = false;
}

int AIAction_Teleport::EvaluateWeight()
{
    const bool isAlive = !OwnerBrain().IsDead();
    // The evaluation itself starts the first arrival. The flag is set before the call, so this
    // happens once per setup; after that isTeleporting decides the weight.
    if (isAlive && startWithTeleportIn && !std::exchange(doneInitialTeleport, true)) {
        InitialiseTeleport();
        return Evaluation(ActionWeights::INACTIVE, "COMES");
    }
    return isAlive && isTeleporting ? Evaluation(ActionWeights::BASE, "TELEPORTING") : Evaluation(ActionWeights::INACTIVE, "IS THERE");
}

void AIAction_Teleport::InitialiseTeleport()
{
    // It arrives at the patrol's initial node, and goes into transitionIn without the phases
    // before it.
    if (patrol) {
        patrol->SetInitialPathNodeIndex();
        if (const SMk_Waypoint* waypoint = patrol->GetWayPoint_Current())
            OwnerBrain().GetTransform().SetPosition(waypoint->markUpPos);
    }
    ActivateTransitionIn();
}

// ---- From phase to phase

void AIAction_Teleport::BeginTeleport()
{
    ActivateTransitionState(TeleportPhase::prepping);
    SetFlag(OwnerBrain(), Names::animVAR_TeleportOut);
}

void AIAction_Teleport::ActivateTransitionIn()
{
    // Set here as well, since ActivateTransitionState does nothing if transitionIn is already the
    // phase.
    SetFlag(OwnerBrain(), Names::animVAR_TeleportIn);
    ActivateTransitionState(TeleportPhase::transitionIn);
}

void AIAction_Teleport::ActivateTransitionState(TeleportPhase phase)
{
    // Entering the current phase again neither restarts its delay nor repeats its callback.
    if (phase == teleportPhase)
        return;
    // Both are set before PhaseBegins, so callbacks find the new phase.
    teleportPhase = phase;
    isTeleporting = phase != TeleportPhase::Inactive && phase != TeleportPhase::complete;
    switch (phase) {
    case TeleportPhase::Inactive:
        return;
    case TeleportPhase::prepping:
        transitionDelay = transitionOutDelay;
        break;
    case TeleportPhase::transitionOut:
        transitionDelay = transitionOutDuration;
        break;
    case TeleportPhase::moving:
        transitionDelay = moveDelay;
        break;
    case TeleportPhase::transitionIn:
        transitionDelay = fadeInDelay;
        SetFlag(OwnerBrain(), Names::animVAR_TeleportIn);
        break;
    case TeleportPhase::complete:
        break;
    }
    SetFlag(OwnerBrain(), Names::animVAR_Teleporting, isTeleporting);
    PhaseBegins(phase);
    // Comes after PhaseBegins, so that onBeginMoving can still choose another node.
    if (phase == TeleportPhase::moving && teleportType == TeleportType::ToPathNode && HasBrain())
        PutOnWaypoint(pathID, pathNodeIndex);
}

void AIAction_Teleport::PhaseBegins(TeleportPhase phase)
{
    // In the order of TeleportPhase, whose value is the index.
    const Callback<void()>* const callbacks[] = {nullptr,        &onBeginPrepping,     &onBeginTransitionOut,
                                                 &onBeginMoving, &onBeginTransitionIn, &onTeleportComplete};
    if (const Callback<void()>* callback = callbacks[static_cast<std::size_t>(phase)]; callback && *callback)
        (*callback)();
}

void AIAction_Teleport::BrainAwakeUpdate()
{
    switch (teleportPhase) {
    case TeleportPhase::prepping:
        if (!IsPhaseOver())
            break;
        if (onTeleportPrepComplete)
            onTeleportPrepComplete();
        ActivateTransitionState(TeleportPhase::transitionOut);
        break;
    case TeleportPhase::transitionOut:
        if (IsPhaseOver())
            ActivateTransitionState(TeleportPhase::moving);
        break;
    case TeleportPhase::moving:
        Moving();
        break;
    case TeleportPhase::transitionIn:
        if (!IsPhaseOver())
            break;
        // The message follows onTeleportComplete. An initial arrival passes through here too, and
        // so is reported as well.
        ActivateTransitionState(TeleportPhase::complete);
        SendNodeScriptCompleteMessage();
        break;
    default:
        break;
    }
}

bool AIAction_Teleport::IsPhaseOver()
{
    // Asking also counts down, so it must be asked once per update. The test comes first: 0.5
    // seconds at 0.25 an update give false, false, true, and a delay of 0 is over at the first
    // call.
    if (transitionDelay <= 0)
        return true;
    transitionDelay -= Time::delta;
    return false;
}

void AIAction_Teleport::Moving()
{
    // While haltTeleportIn is set, IsPhaseOver isn't asked and the countdown stands still.
    if (!haltTeleportIn && IsPhaseOver())
        ActivateTransitionState(TeleportPhase::transitionIn);
}

bool AIAction_Teleport::IsTeleportPhaseHittable() const
{
    // During prepping it can still be hit, as it hasn't begun to leave.
    return teleportPhase != TeleportPhase::transitionOut && teleportPhase != TeleportPhase::moving &&
           teleportPhase != TeleportPhase::transitionIn;
}

// ---- Where to

bool AIAction_Teleport::CalculateTeleportPathNode(std::string_view pathWildcard, int startIndex, int endIndex,
                                                  const WayPointPath* currentPath, bool allowTeleportToCurrentPath)
{
    const ScenarioManager* scenario = ScenarioManager::Instance();
    if (!patrol || !scenario || scenario->pathList.empty())
        return false;
    // Without a wildcard the current path is taken, whatever allowTeleportToCurrentPath says.
    const WayPointPath* path = pathWildcard.empty() ? currentPath : nullptr;
    const std::size_t count = scenario->pathList.size();
    // The search starts at a random path and goes round: with five paths and first at 3, the order
    // is 3, 4, 0, 1, 2. The first match wins.
    const auto first = static_cast<std::size_t>(Rand::RandomInt(static_cast<int>(count)));
    for (std::size_t i = 0; !path && !pathWildcard.empty() && i < count; ++i) {
        const WayPointPath* each = scenario->pathList[(first + i) % count].get();
        if (each->pathID.find(pathWildcard) != std::string::npos && (allowTeleportToCurrentPath || each != currentPath))
            path = each;
    }
    const int nodes = path ? static_cast<int>(path->waypointList.size()) : 0;
    // A negative startIndex asks for a node from the whole path. An endIndex below startIndex is
    // raised to it: 3 and 1 become RandomInt(3, 4).
    const int node = startIndex < 0 ? Rand::RandomInt(nodes) : Rand::RandomInt(startIndex, std::max(startIndex, endIndex) + 1);
    // Without a path nodes is 0 and no number passes, so path isn't null below. A node beyond the
    // path is refused, not trimmed, and the earlier destination stays.
    if (node < 0 || node >= nodes)
        return false;
    // The destination is only noted; the figure is put there when moving begins.
    pathID = path->pathID;
    pathNodeIndex = node;
    teleportType = TeleportType::ToPathNode;
    return true;
}

void AIAction_Teleport::PutOnWaypoint(const std::string& path, int node) const
{
    const Transform* target = OwnerBrain().GetAttackTargetTransform();
    // Needs a patrol: CalculateTeleportPathNode and TeleportToNewPointOnCurrentPath both refuse
    // without one.
    patrol->SetNewPath(path, node, true, target, target ? target->GetPosition() : Vector3());
}

// ---- For its clips, and for developers

void AIAction_Teleport::OnAnimEvent_AIBrainHandler(std::string_view event)
{
    const std::string* effect = event == "waypointVFX1"   ? &waypointVFX1
                                : event == "waypointVFX2" ? &waypointVFX2
                                : event == "waypointVFX3" ? &waypointVFX3
                                                          : nullptr;
    if (effect && !effect->empty())
        WeaponEffects::CreateSpotVFX(*effect, OwnerBrain().GetTransform().GetPosition(), {});
}

std::string AIAction_Teleport::ActionStatus()
{
    constexpr std::string_view names[] = {"Inactive", "prepping", "transitionOut", "moving", "transitionIn", "complete"};
    return fmt::format("{}\nTeleport phase {}\nDelay:{:.1f}", AIAction::ActionStatus(), names[static_cast<std::size_t>(teleportPhase)],
                       transitionDelay);
}

// ---- Along its path

void AIAction_TeleportWeb::PostCharacterSetup()
{
    AIAction_Teleport::PostCharacterSetup();
    if (patrol)
        patrol->autoAdvanceOnNodeReached = false; // It doesn't walk on.
}

void AIAction_TeleportWeb::PhaseBegins(TeleportPhase phase)
{
    // Prepping switches it off again, so BrainUpdate doesn't begin the same teleport twice.
    doCheckForGo = phase == TeleportPhase::complete;
    if (phase == TeleportPhase::moving)
        TeleportToNewPointOnCurrentPath();
    if (HasBrain())
        AIAction_Teleport::PhaseBegins(phase);
}

bool AIAction_TeleportWeb::TeleportToNewPointOnCurrentPath()
{
    if (!patrol || !patrol->GetPath())
        return false;
    patrol->GotoNextPathNode(true);
    if (HasBrain()) // Scripts may give it others.
        PutOnWaypoint(std::string(patrol->GetPath()->pathID), patrol->GetCurrentPathIndex());
    return true;
}

void AIAction_TeleportWeb::InitialiseTeleport()
{
    // Unlike the base class, it moves on a node before it arrives. Without a path it comes in
    // where it stands.
    TeleportToNewPointOnCurrentPath();
    if (HasBrain())
        ActivateTransitionIn();
}

void AIAction_TeleportWeb::BrainUpdate()
{
    // Without a patrolPause action it doesn't go on by itself; with one, it stays as long as
    // WaitingForCondition holds.
    if (!teleportOnGo || !doCheckForGo || OwnerBrain().IsDead() || !patrolPause || patrolPause->WaitingForCondition())
        return;
    WayPointPath* path = patrol ? patrol->GetPath() : nullptr;
    if (path && LeadsOn(*path, patrol->GetCurrentPathIndex())) // Otherwise he would arrive there for ever.
        BeginTeleport();
}

std::string AIAction_TeleportWeb::ActionStatus()
{
    return fmt::format("{}\nGoes on: {}", AIAction_Teleport::ActionStatus(), doCheckForGo);
}

// ---- To a place

void AIAction_Phase::ActivatePhaseToLocation(Vector3 target)
{
    // This type keeps ActivateTransitionState from putting it on a waypoint as moving begins.
    teleportType = TeleportType::ToLocation;
    phaseTarget = target;
    ActivateTeleport();
}

int AIAction_Phase::EvaluateWeight()
{
    // Replaces the evaluation of the base class, so startWithTeleportIn has no effect here.
    return !OwnerBrain().IsDead() && IsTeleporting() ? Evaluation(ActionWeights::BASE, "GLIDES")
                                                     : Evaluation(ActionWeights::INACTIVE, "IS THERE");
}

void AIAction_Phase::Moving()
{
    AIBrain& brain = OwnerBrain();
    Transform& place = brain.GetTransform();
    const Vector3 way = phaseTarget - place.GetPosition();
    const float step = phaseSpeed * Time::delta;
    brain.KillPathSpeed();
    // If no time has passed, a figure already at its target would get through the test below, and
    // Normalize would be given a way without length.
    if (step <= 0)
        return;
    // At a speed of 10 and 0.02 seconds a step is 0.2: a way of 0.5 shrinks to 0.3, then 0.1,
    // which is less than a step, so the target is taken exactly. Arrival ends the phase; moveDelay
    // and haltTeleportIn play no part.
    if (Length(way) >= step) {
        place.SetPosition(place.GetPosition() + Normalize(way) * step);
        return;
    }
    place.SetPosition(phaseTarget);
    ActivateTransitionState(TeleportPhase::transitionIn);
}

#include "ai/bosses/AIAction_Teleport.described.h"
