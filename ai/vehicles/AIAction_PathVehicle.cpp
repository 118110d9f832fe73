/*
 * Drives a figure along a path of waypoints with the help of a SplineFollower. Each step returns
 * the waypoints it has passed, and VisitWaypoints takes them in order: the script is told, the
 * pause and tank actions get their turn, the waypoint's own effect follows, and the speed is set
 * anew. Any of this may swap the path or take the brain away, so the callers check pathCount,
 * HasBrain and hasLeft before they go on. Around this it finds the floor for those who abseil,
 * switches its sounds, and passes its own death on to its riders.
 */
#include "ai/vehicles/AIAction_PathVehicle.h"

#include "ai/brain/AIBrain.h"
#include "ai/hits/AIAction_Hit.h"
#include "ai/movement/AIPathBrain.h"
#include "ai/vehicles/AIAction_PathVehiclePause.h"
#include "ai/vehicles/AIAction_Tank.h"
#include "core/Helper.h"
#include "core/Layers.h"
#include "core/ScalarMath.h"
#include "engine/Time.h"
#include "engine/navigation/NavigationGraph.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "engine/sound/Sound.h"
#include "levelscript/cutscenes/CutsceneManager.h"
#include "levelscript/markers/MarkUp.h"
#include "levelscript/markers/SMk_Spawn.h"
#include "levelscript/markers/SplineFollower.h"
#include "levelscript/markers/SplinePath.h"
#include "levelscript/markers/WayPointPath.h"
#include "levelscript/messages/Messager.h"
#include "missions/scenario/ScenarioManager.h"
#include "world/weapons/HitInfo.h"
#include "world/weapons/ProjectileCore.h"

namespace
{

const AIActionRegistration<AIAction_PathVehicle> pathVehicle("pathvehicle");

using Type = SMk_Waypoint::SMk_WayPointType;
using Flags = SMk_Waypoint::WPBehaviourFlags;

/// In seconds. A slow frame is driven in several steps, so that the speed still changes where the waypoints want it.
constexpr float longestStep = 1 / 30.f;

/// These only tell what a helicopter is.
class AIAction_HeliBoss final : public AIAction
{
    REFLECTED_OBJECT(AIAction_HeliBoss)
};
DESCRIBE(AIAction_HeliBoss, AIAction){};

class AIAction_HeliMiniGun final : public AIAction
{
    REFLECTED_OBJECT(AIAction_HeliMiniGun)
};
DESCRIBE(AIAction_HeliMiniGun, AIAction){};

const AIActionRegistration<AIAction_HeliBoss> heliBoss("heliBoss");
const AIActionRegistration<AIAction_HeliMiniGun> heliMiniGun("heliMiniGun");

} // namespace

// ---- Its life

void AIAction_PathVehicle::LateInit()
{
    AIBrain& brain = OwnerBrain();
    SceneObject& vehicle = brain.GetSceneObject();
    ScenarioManager* scenario = ScenarioManager::Instance();
    // The path has to be set before the follower is initialised with it below. A null path is
    // allowed: BrainActiveUpdate then does nothing.
    SetupPath(scenario ? scenario->GetPathByName(pathName, false) : nullptr);
    splineFollower = vehicle.GetComponentInChildren<SplineFollower>(true);
    brain.hasPathBrainHint = false;
    if (auto* walking = vehicle.GetComponent<AIPathBrain>())
        walking->SetEnabled(false);
    pause = brain.FindAction<AIAction_PathVehiclePause>();
    tank = brain.FindAction<AIAction_Tank>();
    if (splineFollower) {
        // AdjustHeight later adds to this same offset, so it is only the height at the start.
        splineFollower->heightOffset = heightOffset + heightAdjust;
        splineFollower->InitialisePath(path, path && path->pathType == WayPointPath::PathType::SplineLoop);
        splineFollower->Stop();
        splineFollower->InitialiseSplineFollower(speed, driftAngle, startSpeed);
    }
    floorMarker = Helper::FindInChildren<Transform>(&vehicle, floorMarkerName);
    brain.SetFullHealth(1, 1);
    isStatic = brain.MarkUpSpawner() && brain.MarkUpSpawner()->moveType == SMk_Spawn::SMk_MoveType::Static;
    // Hands the distance its own value, which leaves it as it is, but notes how many films have
    // ended by now. DriveWithFilm compares with that.
    DriveWithNextFilm(cutsceneDriveDistance);
}

void AIAction_PathVehicle::PostCharacterSetup()
{
    SceneObject& vehicle = OwnerBrain().GetSceneObject();
    if (splineFollower && splineFollower->driftObject)
        splineFollower->driftObject->SetLayer(static_cast<int>(Layers::Default));
    vehicle.SetLayer(static_cast<int>(Layers::VehicleCollision));
    for (Transform* part : vehicle.GetComponentsInChildren<Transform>(true)) {
        SceneObject& item = part->GetSceneObject();
        const auto isIn = [&](const std::string& text) { return item.GetName().find(text) != std::string::npos; };
        // Items that are visible already are left out of shownItems, so OnRemove hides only what
        // was switched on here.
        if (item.IsActiveSelf() || std::ranges::none_of(showItems, isIn))
            continue;
        item.SetActive(true);
        shownItems.push_back(&item);
    }
}

void AIAction_PathVehicle::OnRemove()
{
    // The list is emptied first, so a second removal hides nothing. An item may be gone by then,
    // hence the check for null.
    for (SceneObject* item : std::exchange(shownItems, {}))
        if (item)
            item->SetActive(false);
}

int AIAction_PathVehicle::EvaluateWeight()
{
    if (OwnerBrain().IsDead())
        return Evaluation(ActionWeights::INACTIVE, "DEAD");
    if (driver && driver->IsDead()) {
        driver = nullptr; // His figure may come back from its pool as somebody else.
        hasLostDriver = true;
    }
    // A vehicle that never had a driver drives all the same. Only one whose driver died, or that
    // is rolling out, stops here, and AddDriver lifts both.
    if (isRollingOut || hasLostDriver)
        return Evaluation(ActionWeights::INACTIVE, "NOBODY DRIVES");
    return Evaluation(ActionWeights::BASE, "DRIVES");
}

// ---- Its path

void AIAction_PathVehicle::SetupPath(std::shared_ptr<WayPointPath> newPath)
{
    path = std::move(newPath);
    // No waypoint is reached yet: GetWaypoint gives null for -1, and the first one is ahead.
    pathNodeIndex = -1;
    nextNodeIndex = 0;
    setAccelerationToNode = setAccelerationFromNode = false;
    // Tells VisitWaypoints and HandleArriveAtNode that the path was replaced while they were at
    // work, even if the new one is the same object.
    ++pathCount;
}

void AIAction_PathVehicle::SwapPath(std::shared_ptr<WayPointPath> newPath, bool forceToStartOfPath)
{
    if (!newPath)
        return;
    SetupPath(std::move(newPath));
    if (!splineFollower)
        return;
    const Vector3 place = OwnerBrain().GetTransform().GetPosition();
    const bool isLooping = path->pathType == WayPointPath::PathType::SplineLoop;
    splineFollower->InitialisePath(path, isLooping);
    // Unless it is forced to the start, it joins the new path at the point of the spline nearest
    // to where it is. Without a spline, or without such a point, it stays as InitialisePath has
    // set it.
    if (const auto nearest = forceToStartOfPath || !path->splinePath ? std::nullopt : splineFollower->GetNearestPointOnSpline(place))
        splineFollower->SetSplinePath(*path->splinePath, isLooping, nearest->progress);
}

SMk_Waypoint* AIAction_PathVehicle::GetWaypoint(int index) const
{
    // The list owns the waypoint. The pointer is good only as long as the path is, so fetch it
    // again after a call that may swap the path. Indices before the start or past the end give
    // null, which the callers rely on.
    return path && index >= 0 && index < std::ssize(path->waypointList) ? path->waypointList[index].get() : nullptr;
}

void AIAction_PathVehicle::SendPathNodeMessage(int index, std::string_view message) const
{
    // A waypoint without a marker, or a marker without a Messager, simply gets no message.
    const SMk_Waypoint* waypoint = GetWaypoint(index);
    const MarkUp* marker = waypoint ? waypoint->MarkUpVal() : nullptr;
    if (auto* script = marker ? marker->GetSceneObject().GetComponent<Messager>() : nullptr)
        script->MessageSend(message);
}

bool AIAction_PathVehicle::IsCurrentPathNodeTankTurn() const
{
    const SMk_Waypoint* waypoint = GetWaypoint(pathNodeIndex);
    return waypoint && waypoint->IsFlagSet(Flags::TankTurn);
}

// ---- Its frame

void AIAction_PathVehicle::BrainUpdate()
{
    if (OwnerBrain().IsDead())
        OwnerBrain().TellDeath();
    // HasBrain is asked again because telling the death may have taken the brain away.
    // EvaluateWeight reports a vehicle that rolls out as inactive, so it is moved here, and the
    // waypoints it passes are ignored: no messages, no pauses.
    if (HasBrain() && isRollingOut && splineFollower && path)
        splineFollower->DoSplineFollowerUpdate(Time::delta);
}

void AIAction_PathVehicle::BrainAwakeUpdate()
{
    if (player)
        Sound::SetParameter("Speed", splineFollower ? splineFollower->NormalisedSpeed() : 0);
}

void AIAction_PathVehicle::BrainActiveUpdate()
{
    if (!splineFollower || !path || hasLeft || Time::delta <= 0)
        return;
    // The starting sound waits for the first frame in which it really drives. After a pause the
    // sound changes as soon as the pause action lets go.
    if (audioState == AudioState::Unset)
        SetAudioState(AudioState::Start);
    else if (audioState == AudioState::Paused && !(pause && pause->IsPaused()))
        SetAudioState(AudioState::Continue);
    // The first update drives nowhere by the frame's time; it reports the waypoints at the start,
    // so that they get their arrival too. Later frames are cut up: 0.05 s becomes a step of 0.033
    // and one of 0.017. When Drive returns false, the rest of the frame is dropped.
    if (std::exchange(isFirstStep, false))
        VisitWaypoints(splineFollower->DoSplineFollowerInitialUpdate());
    else if (cutsceneDriveDistance > 0)
        DriveWithFilm();
    else
        for (float left = Time::delta; left > 0 && Drive(std::min(left, longestStep));)
            left -= longestStep;
}

bool AIAction_PathVehicle::Drive(float seconds)
{
    // Comes first, as it looks at the next waypoint, which the step may pass.
    AdjustHeight(seconds);
    return VisitWaypoints(splineFollower->DoSplineFollowerUpdate(seconds));
}

void AIAction_PathVehicle::DriveWithNextFilm(float distance)
{
    const CutsceneManager* films = CutsceneManager::Instance();
    cutsceneDriveDistance = distance;
    // A film that ends later raises the count above this, even if it was skipped between two
    // frames.
    filmsBefore = films ? films->filmsEnded : 0;
}

void AIAction_PathVehicle::DriveWithFilm()
{
    AdjustHeight(Time::delta);
    const CutsceneManager* films = CutsceneManager::Instance();
    const float progress = films ? films->cutsceneProgressNorm : 0;
    const bool isOver = films && films->filmsEnded != filmsBefore; // It may have been skipped before anybody saw it.
    const float speedBefore = splineFollower->speed;
    // The film's progress sets the place on the path: with a distance of 40 m, a quarter of the
    // film puts it at 10 m. Until the film plays it stays where it is.
    if (isOver || CutsceneManager::IsPlaying())
        splineFollower->SetSplinePathDistance(cutsceneDriveDistance * progress);
    // A film's last frame needn't land exactly on 1, so anything above 0.99 counts as its end. The
    // distance of -1 sends BrainActiveUpdate back to its usual steps.
    if (isOver || (CutsceneManager::IsPlaying() && progress > 0.99f)) {
        cutsceneDriveDistance = -1;
        splineFollower->speed = speedBefore > 0 ? speedBefore : speed; // Its last step may have been a leap to the end, or none.
    }
    // No time passes in this step, so it adds no driving of its own. It is there for the waypoints
    // that the film's move has passed.
    VisitWaypoints(splineFollower->DoSplineFollowerUpdate(0));
}

void AIAction_PathVehicle::RollOut(float distance)
{
    // From now on EvaluateWeight gives up the wheel and BrainUpdate moves the vehicle. If it was
    // driving, it slows down to 0 over the distance; otherwise it is stopped at once.
    isRollingOut = true;
    if (splineFollower && !isDriving)
        splineFollower->Stop(); // Its speed is that with which it would drive on.
    else if (splineFollower)
        splineFollower->CalculateAcceleration_Distance(0, distance);
}

// ---- Its waypoints

bool AIAction_PathVehicle::VisitWaypoints(const std::vector<int>& passed)
{
    for (const int waypoint : passed) {
        // Compared after the arrival. If the path was swapped, the other indices in the list
        // belong to the old one and mustn't be used.
        const int currentPath = pathCount;
        pathNodeIndex = waypoint;
        nextNodeIndex = waypoint + 1;
        // On a loop of 5 waypoints, 4 is followed by 0. On an open path the index stays 5, for
        // which GetWaypoint gives null, so nothing is awaited any more.
        if (path && path->pathType == WayPointPath::PathType::SplineLoop && nextNodeIndex >= std::ssize(path->waypointList))
            nextNodeIndex = 0;
        HandleArriveAtNode();
        if (!HasBrain() || hasLeft || isRollingOut || pathCount != currentPath)
            return false;
        const bool isStopped = IsStoppedByWaypoint();
        if (isStopped)
            splineFollower->JumpToWaypointIndex(waypoint); // It tells the others when it drives on.
        // Done for each waypoint, not just once at the end: the arrival at the next one would
        // overwrite the flags, and the speed change of this one would be lost.
        UpdateSpeed();
        if (isStopped)
            return false;
    }
    // Needed even if no waypoint was passed, as the radius of the next one may begin anywhere on
    // the way to it.
    UpdateSpeed();
    return true;
}

bool AIAction_PathVehicle::IsStoppedByWaypoint() const
{
    return (pause && pause->IsHeld()) || (tank && IsCurrentPathNodeTankTurn());
}

void AIAction_PathVehicle::HandleArriveAtNode()
{
    const int currentPath = pathCount;
    // The script hears of it first and may swap the path or remove the vehicle. That is why the
    // waypoint is fetched only afterwards, and why the brain and pathCount are checked before it
    // is used.
    SendPathNodeMessage(pathNodeIndex, "ARRIVE@");
    SMk_Waypoint* waypoint = GetWaypoint(pathNodeIndex);
    if (!HasBrain() || pathCount != currentPath || !waypoint)
        return;
    const SMk_Waypoint* next = GetWaypoint(nextNodeIndex);
    // A radius of 0 or a negative value means that the waypoint asks for no change of speed. The
    // first pair applies on the way to a waypoint, the second on the way from it.
    setAccelerationToNode = next && next->radius > 0 && next->value1 >= 0;
    setAccelerationFromNode = waypoint->radius2 > 0 && waypoint->value2 >= 0;
    // The pause action goes first. What it takes for itself doesn't reach HandleWaypoint.
    if (!pause || !pause->HandleSplineNodeReached(*waypoint))
        HandleWaypoint(*waypoint);
    if (pause && pause->IsPaused()) {
        if (audioState != AudioState::Unset)
            SetAudioState(AudioState::Paused);
        if (waypoint->value1 > 0 || (waypoint->value1 == 0 && waypoint->radius > 0))
            splineFollower->speed = waypoint->value1;
    }
    if (!tank || hasLeft)
        return;
    if (IsCurrentPathNodeTankTurn())
        splineFollower->JumpToWaypointIndex(pathNodeIndex); // The last step may have led past it.
    tank->HandleArriveAtNode(IsCurrentPathNodeTankTurn());
}

void AIAction_PathVehicle::HandleWaypoint(const SMk_Waypoint& waypoint)
{
    AIBrain& brain = OwnerBrain();
    switch (waypoint.navigateType) {
    case Type::Remove:
        // Set before the removal, so that neither BrainActiveUpdate nor VisitWaypoints drives it
        // any further.
        hasLeft = true;
        brain.HandleTriggeredRemoval();
        brain.GetSceneObject().SetActive(false);
        break;
    case Type::ExitMessage:
        // Counts as an exit while the vehicle drives on. An ExitPoint counts in the same way but
        // ends the drive and returns the figure to its pool.
        if (brain.MarkUpSpawner())
            brain.UpdateCriteriaExit();
        break;
    case Type::ExitPoint:
        hasLeft = true;
        if (brain.MarkUpSpawner())
            brain.UpdateCriteriaExit();
        brain.SetReturnToPool(autorespawn);
        break;
    default:
        break;
    }
}

void AIAction_PathVehicle::UpdateSpeed()
{
    if (const SMk_Waypoint* next = setAccelerationToNode ? GetWaypoint(nextNodeIndex) : nullptr) {
        float distance = splineFollower->DistanceToWaypoint(nextNodeIndex);
        // An example: on a loop of 200 m it is at 190 m and the next waypoint at 5 m. The distance
        // of -185 becomes 15.
        if (nextNodeIndex < pathNodeIndex && path->splinePath) // The end of a loop is still before it.
            distance += path->splinePath->spline.GetLength();
        // The flag is cleared so that this is worked out once per approach. It takes the distance
        // that is really left: with a radius of 20 m, a step that ends at 19.5 m changes its speed
        // over 19.5 m and so is right at the waypoint.
        if (distance <= next->radius) {
            setAccelerationToNode = false;
            splineFollower->CalculateAcceleration_Distance_SpeedNorm(next->value1, distance);
        }
    }
    // It has just passed that one.
    if (const SMk_Waypoint* last = std::exchange(setAccelerationFromNode, false) ? GetWaypoint(pathNodeIndex) : nullptr)
        splineFollower->CalculateAcceleration_Distance_SpeedNorm(last->value2, last->radius2);
}

// ---- Where it lets people down

void AIAction_PathVehicle::MeasureFloor(Vector3 from)
{
    constexpr float deepest = 1000, nearby = 1; // In metres.
    // The flag is set before the cast, so a cast that finds no floor isn't repeated at every step.
    // floorHeight then stays empty.
    if (std::exchange(calculatedFloorHeight, true))
        return;
    const Transform& vehicle = OwnerBrain().GetTransform();
    std::vector<CastHit> hits;
    Physics::CastAll({from, -Vector3::up}, deepest, Physics::allLayers, hits);
    // The vehicle's own colliders, and those of whatever hangs on it, are no floor.
    const auto floor = std::ranges::find_if(hits, [&](const CastHit& hit) { return !hit.collider->GetTransform().IsChildOf(&vehicle); });
    if (floor == hits.end())
        return;
    floorHeight = floor->point.y;
    const auto graph = NavigationGraph::GetActive();
    const auto ground = graph ? graph->FindNearest(floor->point) : std::nullopt;
    // The navigation ground is preferred, as that is where people will walk, but only within 1 m
    // of the hit. A point farther off may belong to another floor: a hit at 10 m takes ground at
    // 10.2 m, but not at 14 m.
    if (ground && Distance(ground->position, floor->point) < nearby)
        floorHeight = ground->position.y;
}

void AIAction_PathVehicle::AdjustHeight(float seconds)
{
    // Only a vehicle with a floor marker does this, and only on its way to a waypoint with the
    // AutoHeight flag.
    const SMk_Waypoint* next = floorMarker ? GetWaypoint(nextNodeIndex) : nullptr;
    if (!next || !next->IsFlagSet(Flags::AutoHeight))
        return;
    const MarkUp* marker = next->MarkUpVal();
    const Vector3 target = marker ? marker->GetTransform().GetPosition() : next->markUpPos;
    MeasureFloor(target);
    if (!floorHeight)
        return;
    Transform& vehicle = OwnerBrain().GetTransform();
    const float distance = Zub::Math::MagnitudeXZ(target - vehicle.GetPosition());
    // Grows as it comes closer: with a radius of 20 m it is 0 from 20 m outwards, 0.25 at 15 m and
    // 1 at the waypoint. Without a radius it is 1 from anywhere.
    const float share = next->radius > 0 ? 1 - std::min(distance / next->radius, 1.f) : 1;
    // The gap is between the floor and the marker, not the vehicle's origin, so it is the marker
    // that ends up on the floor. 60 * seconds counts the step in sixtieths of a second.
    const float change = Zub::Math::Interp(0, *floorHeight - floorMarker->GetPosition().y, share, 60 * seconds);
    // The offset keeps the change for the follower's later steps. The position takes it over at
    // once, so the marker is already in its new place when the next step measures it.
    splineFollower->heightOffset += change;
    vehicle.SetPosition(vehicle.GetPosition() + Vector3::up * change);
}

// ---- Its sounds

void AIAction_PathVehicle::SetAudioState(AudioState state)
{
    // Asking for the state it is in already doesn't start its sound again.
    if (isStatic || state == audioState)
        return;
    audioState = state;
    const std::string& next = state == AudioState::Start ? audioStart : state == AudioState::Paused ? audioPause : audioContinue;
    // A state without a sound of its own is still noted, but the sound before it plays on.
    if (next.empty())
        return;
    SceneObject& vehicle = OwnerBrain().GetSceneObject();
    if (!audioPlaying.empty())
        Sound::Stop(audioPlaying, &vehicle);
    audioPlaying = next;
    Sound::Play(audioPlaying, &vehicle);
}

// ---- Who rides in it

void AIAction_PathVehicle::AddPassenger(AIBrain& passenger)
{
    const auto* hit = passenger.FindActionOfKind<AIAction_Hit>();
    // Someone whose hit action doesn't have reparentOnDeath isn't listed, and nobody is listed
    // twice. KillRiders and PassengersDecamped know only those on this list.
    if ((!hit || hit->reparentOnDeath) && std::ranges::find(passengers, &passenger, &Ref<AIBrain>::Get) == passengers.end())
        passengers.push_back(&passenger);
}

void AIAction_PathVehicle::AddDriver(AIBrain& newDriver)
{
    driver = &newDriver;
    // A new driver also ends a roll-out, so EvaluateWeight lets the vehicle drive again.
    hasLostDriver = isRollingOut = false;
}

void AIAction_PathVehicle::DecampPassenger(AIBrain& passenger, bool reparent)
{
    // Does nothing for one who isn't on the list. Without reparent the figure leaves the list but
    // still hangs on the vehicle.
    std::erase_if(passengers, [&](const AIBrain* each) { return each == &passenger; });
    if (reparent)
        passenger.UnparentBrain(true, 0, false);
}

bool AIAction_PathVehicle::IsSeated(const AIBrain* rider) const
{
    // The list may hold riders who are gone, dead or attached to something else by now, so the
    // hierarchy decides who really sits here.
    return rider && !rider->IsDead() && rider->GetTransform().IsChildOf(&OwnerBrain().GetTransform());
}

bool AIAction_PathVehicle::PassengersDecamped() const
{
    // True for an empty list too, so a vehicle that never had passengers counts as left.
    return std::ranges::none_of(passengers, [this](const AIBrain* rider) { return IsSeated(rider); });
}

// ---- Hits

bool AIAction_PathVehicle::CanActionProcessHit(HitInfo& hit)
{
    // A damage as large as a float can hold is taken as the mark of a script's hit. Apart from
    // those, only forced kills, splash damage and homing weapons count; other shots don't.
    const bool isByScript = hit.damage >= std::numeric_limits<float>::max();
    return isByScript || hit.damageType == DamageType::ForceKill || hit.damageType == DamageType::Splash || hit.GetWeaponType() == "homing";
}

bool AIAction_PathVehicle::ActionProcessHit(HitInfo& hit)
{
    if (!CanActionProcessHit(hit))
        return false;
    // A hit that is only a test works out what would happen to the riders. A real one reaches them
    // only when the vehicle is already dead. The result is false either way.
    if (!hit.IsHitTestTypeNormal())
        TestRiders(hit);
    else if (OwnerBrain().IsDead())
        KillRiders(hit);
    return false;
}

void AIAction_PathVehicle::DeathByPilotKilled(HitInfo& hit)
{
    // Unlike ActionProcessHit, this asks neither for the kind of hit nor whether the vehicle is
    // dead.
    if (hit.IsHitTestTypeNormal())
        KillRiders(hit);
    else
        TestRiders(hit);
}

void AIAction_PathVehicle::KillRiders(HitInfo& hit)
{
    if (!audioPlaying.empty())
        Sound::Stop(audioPlaying, &OwnerBrain().GetSceneObject());
    // The riders are gathered first and killed together at the end. The exchange empties the list
    // beforehand, so a rider who reports back through DecampPassenger can't change what is being
    // walked through, and a second call finds nobody to kill again.
    std::vector<Ref<AIBrain>> riders;
    for (AIBrain* passenger : std::exchange(passengers, {}))
        if (IsSeated(passenger)) {
            // Has to happen before the kill, while the passenger still hangs on the vehicle.
            passenger->UnparentBrain(true, 0, hidePassengersOnDeath);
            riders.emplace_back(passenger);
        }
    // The driver needn't hang on the vehicle, so IsSeated isn't asked.
    if (AIBrain* last = std::exchange(driver, nullptr); last && !last->IsDead())
        riders.emplace_back(last);
    if (riders.empty())
        return;
    // Without a projectile behind the hit an empty one stands in, so that all deaths take the same
    // way.
    const auto shot = hit.attackingProjCore ? hit.attackingProjCore : std::make_shared<ProjectileCore>();
    const auto kill = shot->CreateHitInfo({}, DamageType::Normal, nullptr, hit.hitTestType);
    kill->kill = true;
    shot->DoManualKills(*kill, riders, DamageType::Splash);
}

void AIAction_PathVehicle::TestRiders(HitInfo& hit)
{
    const auto shot = hit.attackingProjCore;
    // If the vehicle would survive the hit, its riders would too, and there is nothing to test.
    if (!shot || shot->shell.expired() || !hit.DoesThisHitKill(&OwnerBrain())) // The shell keeps the books of the test.
        return;
    // A copy, so that the marks made for the riders stay out of the caller's hit. Unlike
    // KillRiders, this leaves the list, the driver and the seats as they are, since nobody really
    // dies.
    const auto kill = hit.CopyForAnother();
    kill->ClearDRCInfo();
    for (AIBrain* passenger : passengers)
        if (IsSeated(passenger))
            shot->DoManualKill(*kill, *passenger);
    if (driver && !driver->IsDead())
        shot->DoManualKill(*kill, *driver);
}

// ---- For developers

std::string AIAction_PathVehicle::ActionStatus()
{
    // The state's number is the index, so the order must be that of AudioState.
    constexpr std::array audioStates{"Unset", "Start", "Paused", "Continue"};
    std::string status = fmt::format("{}\nAudio {} '{}'\nPath '{}'", AIAction::ActionStatus(), audioStates[static_cast<int>(audioState)],
                                     audioPlaying, path ? path->pathID : pathName);
    // Ends at the first index that GetWaypoint has nothing for, which is 0 if there is no path.
    for (int i = 0; const SMk_Waypoint* waypoint = GetWaypoint(i); ++i) {
        status += fmt::format("\n{}{}", i == pathNodeIndex ? "(CURRENT) " : i == nextNodeIndex ? "(NEXT) " : "", waypoint->markupID);
        if (waypoint->radius > 0)
            status += fmt::format(" to {} within {} m", waypoint->value1, waypoint->radius);
        if (waypoint->radius2 > 0)
            status += fmt::format(" from {} within {} m", waypoint->value2, waypoint->radius2);
    }
    if (splineFollower)
        status += fmt::format("\n{:.1f} m/s to {:.1f}, next in {:.1f} m", splineFollower->speed, splineFollower->targetSpeed,
                              splineFollower->DistanceToWaypoint(nextNodeIndex));
    if (floorHeight)
        status += fmt::format("\nFloor at {:.2f}", *floorHeight);
    status += fmt::format("\nPassengers {}", passengers.size());
    for (const AIBrain* passenger : passengers)
        status += fmt::format("\n{}", passenger ? passenger->GetName() : "GONE");
    return status;
}

#include "ai/vehicles/AIAction_PathVehicle.described.h"
