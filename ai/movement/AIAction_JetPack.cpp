/*
 * Takes a figure off the ground, flies it along its patrol path, lands it again, and lets it fall
 * when it dies. Waypoints drive it: HandlePathArriveAt starts or ends a flight, and flightState
 * goes from InActive over Launching, InFlight and Landing back to InActive. In the air
 * UpdateSpline moves it along a curve and reports the nodes it passes to AIAction_Patrol, which
 * may pause it, land it or swap its path in the middle of that loop. Off a curve
 * AIAction_JetpackWeb moves it and sets vTargetPosition, towards which BrainLateUpdate leans it.
 * PostCharacterSetup has to run before any of this.
 */
#include "ai/movement/AIAction_JetPack.h"

#include "ai/brain/AIBrain.h"
#include "ai/combat/AIAction_AimAndFire.h"
#include "ai/movement/AIAction_JetpackWeb.h"
#include "ai/movement/AIAction_MoveAnim.h"
#include "ai/movement/AIAction_MoveTo.h"
#include "ai/movement/AIAction_Patrol.h"
#include "ai/movement/AIAction_PatrolPause.h"
#include "ai/movement/AIPathBrain.h"
#include "core/ScalarMath.h"
#include "engine/Time.h"
#include "engine/World.h"
#include "engine/sound/Sound.h"
#include "levelscript/markers/SMk_Spawn.h"
#include "levelscript/markers/SplineFollower.h"
#include "levelscript/markers/WayPointPath.h"
#include "missions/scenario/ScenarioManager.h"
#include "world/characters/CharController.h"
#include "world/characters/animation/AnimationConstants.h"
#include "world/characters/death/RagdollDeath2.h"

namespace
{

namespace Names = AnimationConstants;
using Flags = SMk_Waypoint::WPBehaviourFlags;
using Type = SMk_Waypoint::SMk_WayPointType;

const AIActionRegistration<AIAction_JetPack> jetpack("jetpack");

constexpr float framesPerSecond = 60; ///< for which its rates are meant
constexpr float longestStep = 10;     ///< taking off or landing, in seconds

void SetFlag(AIBrain& brain, std::int32_t parameter, bool value = true)
{
    if (Animator* animator = brain.OwnerAnim())
        animator->SetFlag(parameter, value);
}

} // namespace

// ---- Its life

void AIAction_JetPack::InitialiseAction()
{
    if (AIPathBrain* path = OwnerBrain().PathBrain())
        path->DoClampChecks(-1);
}

void AIAction_JetPack::PostCharacterSetup()
{
    AIBrain& brain = OwnerBrain();
    actionPatrol = brain.FindAction<AIAction_Patrol>();
    actionPatrolPause = brain.FindAction<AIAction_PatrolPause>();
    actionMoveTo = brain.FindAction<AIAction_MoveTo>();
    actionJetPackWeb = brain.FindAction<AIAction_JetpackWeb>();
    if (auto* aimAndFire = brain.FindAction<AIAction_AimAndFire>())
        aimAndFire->instantReload = true;
    // Without both of them it gets neither a jetpack nor a follower, and HandlePathArriveAt
    // ignores its waypoints.
    if (!actionPatrol || !actionPatrolPause)
        return;
    AddJetPack();
    if (const WayPointPath* path = actionPatrol->GetPath()) {
        useSplineMovement = path->pathType == WayPointPath::PathType::Flight;
        // A path of any type gets a follower, as SwapPath may later lead to a Flight path and only
        // uses one that is already there.
        InitialiseSplineMovement();
        const SMk_Waypoint* start = actionPatrol->GetWayPoint_Current();
        if (AIPathBrain* feet = start && start->IsFlagSet(Flags::Flight) ? brain.PathBrain() : nullptr)
            feet->CheckLocationReached(); // It begins in the air, and mustn't fall.
    }
}

void AIAction_JetPack::AddJetPack()
{
    AIBrain& brain = OwnerBrain();
    const auto& spawn = brain.MarkUpSpawner();
    if (prop.empty())
        return;
    // The longer name stays in prop, so the search keeps a second setup from making
    // "eqpJetPackEnemyEnemy" of it.
    if (spawn && spawn->classID != "friendly" && brain.IsEnemy(false, false) && prop.find("Enemy") == std::string::npos)
        prop += "Enemy";
    // It searches instead of comparing, because an enemy's "NONE" has just become "NONEEnemy".
    SceneObject* object = prop.find("NONE") == std::string::npos ? brain.AddPropObject(prop, bone) : nullptr;
    if (!object)
        return;
    jetpackController = object->GetComponent<JetPackTilt>();
    object->GetTransform().SetLocalPosition({0, 0, zJetpackOffset});
    brain.RegisterPropObject(*object);
}

void AIAction_JetPack::OnRemove()
{
    // Only a follower that InitialiseSplineMovement added goes; one it found on the figure stays.
    // Clearing the flag makes a second call harmless.
    if (std::exchange(hasAddedFollower, false) && splineFollower)
        World::DestroyImmediate(std::exchange(splineFollower, nullptr));
}

// ---- Its path

void AIAction_JetPack::InitialiseSplineMovement()
{
    SceneObject& figure = OwnerBrain().GetSceneObject();
    splineFollower = figure.GetComponentInChildren<SplineFollower>(true);
    if (!splineFollower) {
        splineFollower = &figure.AddComponent<SplineFollower>();
        hasAddedFollower = true;
    }
    splineFollower->driftObject = &figure;
    splineFollower->ObjTransform = &figure.GetTransform();
    FollowPath();
}

void AIAction_JetPack::FollowPath()
{
    Transform& place = OwnerBrain().GetTransform();
    // The follower drives this very transform, so setting up the path may move the figure. Its
    // place is put back below, for UpdateSpline to blend from there to the curve.
    const Vector3 position = place.GetPosition();
    const Quaternion rotation = place.GetRotation();
    WayPointPath& path = *actionPatrol->GetPath();
    path.useCurveFacing = true;
    splineFollower->InitialisePath(std::static_pointer_cast<WayPointPath>(path.shared_from_this()),
                                   path.pathType == WayPointPath::PathType::SplineLoop);
    place.SetPosition(position); // It isn't there yet.
    place.SetRotation(rotation);
    firstUpdate = true;
}

void AIAction_JetPack::SwapPath()
{
    const Vector3 position = OwnerBrain().GetTransform().GetPosition();
    const ScenarioManager* scenario = ScenarioManager::Instance();
    std::shared_ptr<WayPointPath> path;
    // The nearest other path wins, measured to its own marker and not to its waypoints; of two
    // equally near the first is kept. Empty ones are left out, as the search for a waypoint below
    // needs at least one.
    for (const auto& each : scenario ? scenario->pathList : std::vector<std::shared_ptr<WayPointPath>>())
        if (each.get() != actionPatrol->GetPath() && !each->waypointList.empty() &&
            (!path || SquaredLength(each->markUpPos - position) < SquaredLength(path->markUpPos - position)))
            path = each;
    if (!path)
        return;
    const auto nearest =
        std::ranges::min_element(path->waypointList, {}, [&](const auto& node) { return SquaredLength(node->markUpPos - position); });
    // The patrol wants an index, so the iterator becomes its distance from the start: the third
    // waypoint gives 2.
    actionPatrol->SetNewPath(path->pathID, static_cast<int>(nearest - path->waypointList.begin()), false, false, {});
    // This flag decides who moves it from now on, since AIAction_JetpackWeb bids only while it is
    // false.
    useSplineMovement = path->pathType == WayPointPath::PathType::Flight;
    if (useSplineMovement && splineFollower) {
        FollowPath();
    } else if (!useSplineMovement && actionJetPackWeb) {
        actionJetPackWeb->InitialiseWebPath();
    }
}

void AIAction_JetPack::HandlePathArriveAt(SMk_Waypoint& waypoint, SMk_Waypoint* /*next*/)
{
    if (!actionPatrol || !actionPatrolPause)
        return;
    // Read before SwapPath, which gives the patrol another index. Arriving at index 0 means it
    // begins in the air, so it skips the launch sequence.
    const int index = actionPatrol->GetCurrentPathIndex();
    if (waypoint.navigateType == Type::SwapPath)
        SwapPath();
    if (waypoint.IsFlagSet(Flags::Flight))
        CheckBeginFlight(index != 0);
    else
        CheckEndFlight();
}

// ---- From the ground to the air, and back

void AIAction_JetPack::CheckBeginFlight(bool useLaunchSequence)
{
    // Only from the ground: further Flight waypoints in the air change nothing, nor does one
    // during launch or landing.
    if (flightState == FlightState::InActive)
        BeginFlight(useLaunchSequence);
}

void AIAction_JetPack::CheckEndFlight()
{
    if (flightState == FlightState::InFlight)
        DoLand();
}

void AIAction_JetPack::BeginFlight(bool useLaunchSequence)
{
    AIBrain& brain = OwnerBrain();
    flightState = FlightState::Launching;
    stepTimer = longestStep;
    // Two switches of the path brain overlap: heightClamp is off from here to DoLand, doUpdate
    // from DoAnimEndLaunch to EndFlight. So the path brain still updates during both the launch
    // and the landing.
    if (AIPathBrain* feet = brain.PathBrain())
        feet->heightClamp = false;
    if (jetpackController)
        jetpackController->Activate();
    if (actionMoveTo)
        actionMoveTo->moveToActive = false;
    if (auto* moveAnim = brain.FindAction<AIAction_MoveAnim>())
        moveAnim->DoStop(); // Or it would walk on as it lands.
    SetFlag(brain, Names::animTR_SetOff, false);
    SetFlag(brain, Names::animVAR_FlyActive);
    if (useLaunchSequence)
        SetFlag(brain, Names::animTR_FlyLaunch);
    // Others wait for the "launched" event or for stepTimer. A player gets both launch flags and
    // is in the air within this call.
    if (useLaunchSequence && !brain.IsPlayer())
        return; // Its clip tells when it is in the air.
    SetFlag(brain, Names::animTR_FlyLaunchImmediate);
    DoAnimEndLaunch();
}

void AIAction_JetPack::DoAnimEndLaunch()
{
    AIBrain& brain = OwnerBrain();
    flightState = FlightState::InFlight;
    if (AIPathBrain* feet = brain.PathBrain())
        feet->doUpdate = false;
    Sound::Play(GetSound(activateSFX), &brain.GetSceneObject());
    if (splineFollower) {
        splineFollower->vehicleSpeed = speed;
        splineFollower->InitialiseSplineFollower(speed, 0, startSpeed);
    }
    // UpdateSpline then measures its blend from where the launch has ended, not from where it
    // began.
    firstUpdate = true;
}

void AIAction_JetPack::DoLand()
{
    AIBrain& brain = OwnerBrain();
    flightState = FlightState::Landing;
    stepTimer = longestStep;
    SetFlag(brain, Names::animVAR_FlyActive, false);
    if (jetpackController)
        jetpackController->Deactivate();
    if (AIPathBrain* feet = brain.PathBrain())
        feet->heightClamp = true;
    // A player is down at once; others wait for the "landed" event or for stepTimer.
    if (brain.IsPlayer())
        EndFlight();
}

void AIAction_JetPack::EndFlight()
{
    AIBrain& brain = OwnerBrain();
    flightState = FlightState::InActive;
    if (AIPathBrain* feet = brain.PathBrain())
        feet->doUpdate = true;
    DeactivateFlightSFX();
    Sound::Play(GetSound(deActivateSFX), &brain.GetSceneObject());
    if (!actionMoveTo)
        return;
    // Reset before it is switched on again, so that walking doesn't go on with what was left at
    // take-off.
    actionMoveTo->ResetMoveTo();
    actionMoveTo->moveToActive = true;
}

void AIAction_JetPack::OnAnimEvent_AIBrainHandler(std::string_view event)
{
    // The state has to match, or an event that comes after stepTimer has ended the step would
    // start the flight, its sound and its speed a second time.
    if (event == "launched" && flightState == FlightState::Launching)
        DoAnimEndLaunch();
    else if (event == "landed" && flightState == FlightState::Landing)
        EndFlight();
}

// ---- Its frame

int AIAction_JetPack::EvaluateWeight()
{
    if (OwnerBrain().IsDead())
        return EvaluateDeath();
    return flightState == FlightState::InActive ? Evaluation(ActionWeights::INACTIVE, "ON THE GROUND")
                                                : Evaluation(ActionWeights::FLIGHT, "FLIES");
}

void AIAction_JetPack::BrainAwakeUpdate()
{
    AIBrain& brain = OwnerBrain();
    if (brain.IsDead() || Time::delta <= 0)
        return;
    if (flightState == FlightState::InFlight) {
        const SMk_Waypoint* waypoint = actionPatrol->GetWayPoint_Current();
        if (waypoint && waypoint->navigateType == Type::PauseTimed && actionPatrolPause->IsPatrolPaused())
            actionPatrolPause->SetPauseActive(); // It never stands there, from when the time would run.
        if (Animator* animator = brain.OwnerAnim())
            animator->SetNumber(Names::animVAR_AimWeight, 1);
        if (useSplineMovement && splineFollower)
            UpdateSpline();
        // UpdateSpline may have landed it or cost it its brain by arriving at a waypoint, so both
        // are asked again.
        if (HasBrain() && flightState == FlightState::InFlight)
            UpdateFlightMovement();
        return;
    }
    brain.KillPathSpeed();
    stepTimer -= Time::delta;
    if (stepTimer > 0) // Its clips end it.
        return;
    if (flightState == FlightState::Launching)
        DoAnimEndLaunch();
    else if (flightState == FlightState::Landing)
        EndFlight();
}

void AIAction_JetPack::UpdateSpline()
{
    constexpr float blendFrames = 10;
    Transform& place = OwnerBrain().GetTransform();
    std::vector<int> passed;
    if (std::exchange(firstUpdate, false)) {
        // This becomes the way from the curve back to the figure: taking off at a height of 2 with
        // the curve at 5 gives 2 - 5 = -3. With blendToFlight at 0 the last line adds all of it,
        // so it starts at 2 without a jump.
        vTakeOff = place.GetPosition();
        splineFollower->JumpToWaypointIndex(actionPatrol->GetCurrentPathIndex());
        passed = splineFollower->DoSplineFollowerInitialUpdate();
        vTakeOff -= place.GetPosition();
        blendToFlight = 0;
        speedsUp = slowsDown = true;
    } else {
        passed = splineFollower->DoSplineFollowerUpdate(-1);
        // That is 6 times the delta, so the curve is reached after ten frames at 60 a second, a
        // sixth of a second.
        blendToFlight = std::min(blendToFlight + framesPerSecond / blendFrames * Time::delta, 1.f);
    }
    for (const int node : passed) {
        actionPatrol->ArriveAt(node);
        // The exchange above has cleared firstUpdate, so if it is set here, FollowPath has run for
        // a new path. The other nodes and vTakeOff belong to the old one and mustn't be used any
        // more.
        if (!HasBrain() || firstUpdate || !useSplineMovement) // It has another path.
            return;
        speedsUp = slowsDown = true;
        // Several nodes can pass in one long frame. With 3 and 4 passed and a pause at 3, it is
        // set back to 3 and 4 isn't reported yet.
        if (flightState == FlightState::InFlight && !actionPatrolPause->IsPatrolPaused())
            continue;
        splineFollower->JumpToWaypointIndex(node); // What lies behind it comes later.
        break;
    }
    UpdatePathNodeSpeedMultiplier();
    place.SetPosition(place.GetPosition() + vTakeOff * (1 - blendToFlight));
}

void AIAction_JetPack::UpdatePathNodeSpeedMultiplier()
{
    constexpr float usualDistance = 2;
    const bool isPaused = actionPatrolPause->IsPatrolPaused();
    HandlePathPausedChange(isPaused);
    if (isPaused) {
        splineFollower->Stop();
        return;
    }
    const SMk_Waypoint* current = actionPatrol->GetWayPoint_Current();
    // After a pause the follower has been stopped and speedsUp may be used up already. Standing
    // therefore counts as a reason to speed up, even at a waypoint without a radius2.
    const bool stands = splineFollower->speed <= 0 && splineFollower->targetSpeed <= 0;
    if (std::exchange(speedsUp, false) || stands) {
        if (current && (current->radius2 > 0 || stands)) {
            // A value2 of 0.5 and a radius2 of 4 ask for half the speed over 4 m. Without them it
            // is the full speed over 2 m.
            const float part = current->value2 > 0 ? current->value2 : 1;
            splineFollower->CalculateAcceleration_Distance_SpeedNorm(part, current->radius2 > 0 ? current->radius2 : usualDistance);
            return;
        }
    }
    const SMk_Waypoint* next = slowsDown ? actionPatrol->GetWayPoint_Next() : nullptr;
    const float distance = splineFollower->DistanceToWaypoint(actionPatrol->GetNextPathIndex());
    // With a radius of 6 and a value1 of 0.3, nothing happens at 7 m; the first frame within 6 m,
    // say at 5.8, asks for 0.3 over those 5.8 m. A value1 of 0 counts, a negative one doesn't.
    // Clearing slowsDown makes it happen once for each waypoint.
    if (!next || next->radius <= 0 || next->value1 < 0 || distance <= 0 || distance > next->radius)
        return;
    slowsDown = false;
    splineFollower->CalculateAcceleration_Distance_SpeedNorm(next->value1, distance);
}

void AIAction_JetPack::UpdateFlightMovement()
{
    if (!splineFollower)
        return;
    // Fast ones bob, too, as only the difference is limited: their settings rely on it.
    normalisedSpeed = speed1 == speed2 ? 0 : std::clamp(splineFollower->speed - speed1, 0.f, 1.f) / (speed2 - speed1);
    // With the default settings and the follower at 5 m/s, normalisedSpeed is 1 / 5 = 0.2. So the
    // bobbing runs at 1.6 radians a second and reaches 0.2 m. Equal speeds give 0 above, as they
    // would divide by zero.
    bobTimer += std::lerp(bobRate1, bobRate2, normalisedSpeed) * Time::delta;
    const float height = std::lerp(bobHeight1, bobHeight2, normalisedSpeed) * std::sin(bobTimer) * bobScale;
    // The curve gives its place anew in each frame. Otherwise it drifts.
    constexpr float drift = 0.05f;
    // Off the curve the offsets add up, so each frame takes only a share: 0.05 at 60 frames a
    // second, 0.1 at 30, which drifts about equally fast.
    const float share = useSplineMovement ? 1 : drift * framesPerSecond * Time::delta;
    Transform& place = OwnerBrain().GetTransform();
    place.SetPosition(place.GetPosition() + Vector3::up * (height * share));
}

void AIAction_JetPack::BrainLateUpdate()
{
    // After landing it goes on until pitch and roll are back at 0. They do get there, because
    // approach snaps to a target nearer than 0.01.
    const bool leans = flightState == FlightState::InFlight && !useSplineMovement;
    if ((leans || pitch != 0 || roll != 0) && !OwnerBrain().IsDead())
        UpdatePitchAndBanking();
}

void AIAction_JetPack::UpdatePitchAndBanking()
{
    AIBrain& brain = OwnerBrain();
    // Growing values use the first rate and falling ones the second, by sign and not by size:
    // going from 0 to -30 takes the second.
    const auto approach = [](float& value, float target, float faster, float slower) {
        value = Zub::Math::Interp(value, target, target > value ? faster : slower, framesPerSecond * Time::delta);
        if (std::abs(value - target) < 0.01f)
            value = target;
    };
    float ahead = 0, right = 0;
    if (flightState == FlightState::InFlight) {
        // In the figure's own space z is ahead and x to the right. With pitchMaxSpeed at 2, a
        // target 1 m ahead gives 0.5 and a pitch of 15 degrees; from 2 m on it is the full 30. On
        // the ground both stay 0, which levels it.
        const Vector3 way = brain.GetTransform().InverseTransformPoint(vTargetPosition);
        ahead = std::clamp(way.z / pitchMaxSpeed, -1.f, 1.f);
        right = std::clamp(way.x / bankMaxSpeed, -1.f, 1.f);
    }
    approach(pitch, std::max(-ahead, 0.f) * pitchBack + std::max(ahead, 0.f) * pitchForward, angleInterpAcc, angleInterpDec);
    approach(roll, -bank * right, angleInterpAcc, angleInterpDec);
    if (Animator* animator = brain.OwnerAnim())
        for (const auto& [parameter, target] : {std::pair(Names::animVAR_DirLR, right), {Names::animVAR_DirFB, ahead}}) {
            // Read back from the animator, so these two need no fields of their own between
            // frames.
            float depth = animator->GetNumber(parameter);
            approach(depth, target, animDepthInterpAcc, animDepthInterpDec);
            animator->SetNumber(parameter, depth);
        }
    CharController* figure = brain.OwnerChar();
    if (Transform* hips = figure ? figure->GetAnimBone(AnimBoneID::Root) : nullptr)
        hips->SetLocalRotation(Quaternion::Euler(pitch, 0, roll));
}

// ---- Its death

int AIAction_JetPack::EvaluateDeath()
{
    AIBrain& brain = OwnerBrain();
    if (!std::exchange(hasDisabledAudio, true))
        DeactivateFlightSFX();
    if (!firstFloorImpact)
        return Evaluation(ActionWeights::INACTIVE, "DEAD");
    // The ragdoll has to come first, because CheckForFallImpact takes a missing one for a fall
    // that is over. Until it has come down, the end of its death is held back and its weight stays
    // high.
    brain.ActivateRagdollFromAnim(1);
    brain.PauseAtDeathEnd();
    if (!CheckForFallImpact())
        return Evaluation(ActionWeights::IMPENDINGDEATH, "FALLS");
    firstFloorImpact = false;
    brain.ProceedToDeathEnd();
    if (jetpackController)
        jetpackController->DestroyProp();
    return Evaluation(ActionWeights::INACTIVE, "HAS COME DOWN");
}

bool AIAction_JetPack::CheckForFallImpact()
{
    constexpr float fast = -2, slow = -1; // In metres a second.
    const RagdollDeath2* ragdoll = OwnerBrain().GetRagdollDeath();
    if (!ragdoll || ragdoll->HasComeToRest())
        return true;
    const float fall = ragdoll->YSpeed();
    // Falling speeds are negative. In a fall with -0.5, -3 and -0.4, the first is slow but nothing
    // fast came before it, the second is still fast, and the third counts as the impact.
    maxdropVelocity = std::min(maxdropVelocity, fall);
    return fall > slow && maxdropVelocity < fast;
}

// ---- Its sounds

std::string AIAction_JetPack::GetSound(const std::string& name) const
{
    // Everybody but the player gets the ending, friends included.
    return OwnerBrain().IsPlayer() ? name : name + "_NME";
}

void AIAction_JetPack::HandlePathPausedChange(bool isPaused)
{
    // It is asked in each frame on the curve, but the sounds change only when the pause begins or
    // ends.
    if (std::exchange(pausedOnPath, isPaused) == isPaused)
        return;
    SceneObject& figure = OwnerBrain().GetSceneObject();
    if (!isPaused) {
        Sound::Play(GetSound(activeContinueSFX), &figure);
        return;
    }
    Sound::Play(GetSound(activePauseSFX), &figure);
    Sound::Stop(GetSound(activateSFX), &figure);
    Sound::Stop(GetSound(activeContinueSFX), &figure);
}

void AIAction_JetPack::DeactivateFlightSFX()
{
    for (const std::string* sound : {&activateSFX, &activePauseSFX, &activeContinueSFX})
        Sound::Stop(GetSound(*sound), &OwnerBrain().GetSceneObject());
}

std::string AIAction_JetPack::ActionStatus()
{
    // Indexed by the value of FlightState, so the order has to stay the same as there.
    constexpr std::string_view states[] = {"InActive", "Launching", "InFlight", "Landing"};
    return fmt::format("{}\n{}, {}\nSpeed {:.1f} m/s, bobs by {:.2f}\nPitch {:.0f}, roll {:.0f}\nFell at {:.1f} m/s",
                       AIAction::ActionStatus(), states[static_cast<std::size_t>(flightState)],
                       useSplineMovement ? "along a curve" : "NO CURVE", splineFollower ? splineFollower->speed : 0, normalisedSpeed, pitch,
                       roll, maxdropVelocity);
}

#include "ai/movement/AIAction_JetPack.described.h"
