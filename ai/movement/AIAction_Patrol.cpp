/*
 * Leads a figure from waypoint to waypoint along a path that is looked up by name and copied into
 * patrolPath. Arriving only chooses the following waypoint and notes it in nextPathNodeIndex; the
 * next active frame sees that it differs from pathNodeIndex, sends the figure there and moves the
 * indices on. The path brain gets the target for finding the way, the move action gets it for
 * braking and facing. While a pause, a cover or the clips have the figure, the weight is inactive,
 * and the indices keep its place for later. The view pitch is worked out separately, in the awake
 * update.
 */
#include "ai/movement/AIAction_Patrol.h"

#include "ai/brain/AIBrain.h"
#include "ai/brain/AIBrainStatus.h"
#include "ai/movement/AIAction_MoveTo.h"
#include "ai/movement/AIAction_PatrolPause.h"
#include "ai/movement/AIAction_SeekCover.h"
#include "ai/movement/AIPathBrain.h"
#include "core/ScalarMath.h"
#include "engine/Time.h"
#include "levelscript/markers/MarkUp.h"
#include "levelscript/markers/MarkUpManager.h"
#include "levelscript/markers/WayPointPath.h"
#include "levelscript/messages/Messager.h"
#include "missions/scenario/ScenarioManager.h"
#include "world/characters/animation/AnimationConstants.h"
#include "world/player/cameras/CameraManager.h"

namespace
{

using Flags = SMk_Waypoint::WPBehaviourFlags;

const AIActionRegistration<AIAction_Patrol> patrol("enemypatrol");

} // namespace

// ---- Its path

void AIAction_Patrol::FindPath()
{
    // Has to be known before pathName is overwritten, because the spawn point's ID need not
    // contain the word, and the lookup still has to be told which kind of name it gets.
    const bool isAutomatic = pathName.find("AUTOPATH") != std::string::npos;
    if (isAutomatic)
        pathName = OwnerBrain().GetMarkUpID();
    ScenarioManager* scenario = ScenarioManager::Instance();
    wpPath = scenario ? scenario->GetPathByName(pathName, isAutomatic) : nullptr;
    // Without a path the list is empty, so a list with something in it proves that wpPath isn't
    // null. ChooseNextNode and SetInitialPathNodeIndex rely on that when they test only the list.
    patrolPath = wpPath ? wpPath->waypointList : std::vector<std::shared_ptr<SMk_Waypoint>>();
}

// Without instantMove no target is set here: BrainActiveUpdate notices that the path brain still
// heads for something else and corrects it. On false, the name and the indices have changed all
// the same.
bool AIAction_Patrol::SetNewPath(std::string_view newPathName, int newPathIndex, bool instantMove, bool faceTarget, Vector3 target)
{
    pathName = newPathName;
    FindPath();
    // With 5 waypoints an index of 9 becomes 4. The inner max keeps the upper bound at 0 for an
    // empty list, as std::clamp must not get a bound below its lower one.
    pathNodeIndex = std::clamp(newPathIndex, 0, std::max(static_cast<int>(patrolPath.size()) - 1, 0));
    nextPathNodeIndex = pathNodeIndex;
    // No waypoint has this index, so the first arrival on the new path counts as a new one and
    // sends its message.
    previousNodeIndex = -1;
    SMk_Waypoint* waypoint = GetWayPoint_Current();
    if (!waypoint)
        return false;
    if (instantMove) {
        // Comes before the marker's rotation is read, so that the figure takes over the facing as
        // it is after this call.
        if (faceTarget)
            waypoint->UpdateTargetFacing(target);
        Transform& place = OwnerBrain().GetTransform();
        place.SetPosition(waypoint->markUpPos);
        if (const MarkUp* marker = waypoint->MarkUpVal())
            place.SetRotation(marker->GetTransform().GetRotation());
        ArriveAt(pathNodeIndex);
    }
    return true;
}

// The target is set before the arrival is announced, because HandleLocationReached ignores an
// arrival while the path brain heads for anything but the current marker.
void AIAction_Patrol::ArriveAt(int index)
{
    // Arriving at 3 while 3 is already current keeps the old previous index. If both became 3,
    // GetNextPathNode would take it for no arrival and send no message.
    if (index != pathNodeIndex)
        previousNodeIndex = std::exchange(pathNodeIndex, index);
    nextPathNodeIndex = pathNodeIndex;
    SetNewPathNodeTarget(-1);
    if (AIPathBrain* path = OwnerBrain().PathBrain())
        path->ArriveAnew(); // Whoever goes on from here doesn't arrive once more.
    else
        Arrive();
}

void AIAction_Patrol::SetInitialPathNodeIndex()
{
    // A negative index from the path becomes 0.
    if (!patrolPath.empty())
        pathNodeIndex = std::max(wpPath->SetInitialPathNodeIndex(), 0);
}

SMk_Waypoint* AIAction_Patrol::GetWayPoint_Index(int index) const
{
    // std::ssize is signed, so the comparison also holds for negative indices. The -1 of a missing
    // previous waypoint gives null.
    return index >= 0 && index < std::ssize(patrolPath) ? patrolPath[index].get() : nullptr;
}

// Takes the nearest waypoint from which the path leads on in about the direction the figure would
// have to go, so that it doesn't walk back first. If none qualifies, it is the first one.
int AIAction_Patrol::GetBestInitialPathNode() const
{
    const int count = static_cast<int>(patrolPath.size());
    const Vector3 position = OwnerBrain().GetTransform().GetPosition();
    int best = 0;
    float nearest = std::numeric_limits<float>::max();
    for (int i = 0; i < count; ++i) {
        const Vector3 node = patrolPath[i]->markUpPos;
        // The last waypoint is paired with the first, whether or not the path is a loop.
        const Vector3 next = patrolPath[(i + 1) % count]->markUpPos;
        // Above 0.5 the two directions are less than 60 degrees apart. With a node at x = 0 and
        // the next at x = 10, a figure at x = 4 gets 1 and may take the node; one at x = 12 gets
        // -1, as it has passed that leg.
        const bool leadsOn = Dot(Normalize(next - node), Normalize(next - position)) > 0.5f;
        const float distance = SquaredLength(node - position);
        if (leadsOn && distance < nearest) {
            nearest = distance;
            best = i;
        }
    }
    return best;
}

// ---- From node to node

void AIAction_Patrol::SetNewPathNodeTarget(int index)
{
    AIBrain& brain = OwnerBrain();
    SMk_Waypoint* waypoint = GetWayPoint_Index(index < 0 ? pathNodeIndex : index);
    const MarkUp* marker = waypoint ? waypoint->MarkUpVal() : nullptr;
    AIPathBrain* path = brain.PathBrain();
    // Leaves the old target in place if there is no marker or no path brain.
    if (!marker || !path)
        return;
    Transform& target = marker->GetTransform();
    path->SetNewTarget(target, waypoint->GetRadius(), -1, -1, false);
    // The path brain has its target by now, so a figure without a move action is still given its
    // way.
    if (!actionMoveTo)
        return;
    const AIBrainStatus* status = brain.BrainStatus();
    actionMoveTo->SetNewSMkTarget(waypoint->shared_from_this(), waypoint->StopAtNode(), waypoint->BlendToPosition(),
                                  waypoint->BlendToFacing(status && status->IsAlert()), waypoint->radius2, waypoint->GetRadius());
    const Vector3 direction = Normalize(target.GetPosition() - brain.GetTransform().GetPosition());
    // The direction has length 1, so 0.2 is a slope of about 11.5 degrees. A rise of 1 m over 10 m
    // gives 0.1 and is level; 3 m over 10 m gives 0.29 and isn't.
    const bool isLevel = std::abs(direction.y) < 0.2f;
    path->EnableRaycastModifier(isLevel);
    path->repathInterval = isLevel ? lowRPRate : 0.2f;
}

std::optional<int> AIAction_Patrol::ChooseNextNode()
{
    // If nothing follows, next and current stay the same, which BrainActiveUpdate takes as having
    // nowhere to go.
    nextPathNodeIndex = pathNodeIndex;
    const int next = patrolPath.empty() ? -1 : wpPath->GetNextPathNodeIndex(pathNodeIndex);
    return next >= 0 && next < std::ssize(patrolPath) ? std::optional(next) : std::nullopt;
}

void AIAction_Patrol::GetNextPathNode(bool sendMessage)
{
    std::optional<int> next = ChooseNextNode();
    // An empty choice never equals an index, so wpPath is used here only after a waypoint was
    // found.
    if (next == pathNodeIndex && wpPath->pathType == WayPointPath::PathType::WebOnce)
        next = ChooseNextNode(); // Its order also has the one where the figure stands, to which it can't go.
    if (!next)
        return;
    nextPathNodeIndex = *next;
    // The current index is still the waypoint just reached, since BrainActiveUpdate moves it on
    // later. Going from 2 to 3, the message goes to 2.
    if (sendMessage && pathNodeIndex != previousNodeIndex)
        SendPathNodeMessage(pathNodeIndex, "ARRIVE@");
}

// Unlike GetNextPathNode it moves the indices at once: from 2 to 3, previous becomes 2, current 3,
// and the message goes to 3. As next and current are then equal, BrainActiveUpdate finds the new
// target by comparing markers.
void AIAction_Patrol::GotoNextPathNode(bool sendMessage)
{
    const std::optional<int> next = ChooseNextNode();
    if (!next)
        return;
    nextPathNodeIndex = *next;
    if (pathNodeIndex == previousNodeIndex)
        return;
    previousNodeIndex = std::exchange(pathNodeIndex, *next);
    if (sendMessage)
        SendPathNodeMessage(pathNodeIndex, "ARRIVE@");
}

void AIAction_Patrol::SendPathNodeMessage(int index, std::string_view message) const
{
    const SMk_Waypoint* waypoint = GetWayPoint_Index(index);
    const MarkUp* marker = waypoint ? waypoint->MarkUpVal() : nullptr;
    if (auto* messager = marker ? marker->GetSceneObject().GetComponent<Messager>() : nullptr)
        messager->MessageSend(message);
}

void AIAction_Patrol::HandleLocationReached()
{
    const SMk_Waypoint* waypoint = GetWayPoint_Current();
    const MarkUp* marker = waypoint ? waypoint->MarkUpVal() : nullptr;
    const AIPathBrain* path = OwnerBrain().PathBrain();
    if (marker && path && path->GetTarget() == &marker->GetTransform()) // And not a cover.
        Arrive();
}

void AIAction_Patrol::Arrive()
{
    // Comes first, because the handlers below are given the waypoint that follows. Without it,
    // next stays the current one until somebody else chooses.
    if (autoAdvanceOnNodeReached)
        GetNextPathNode(true);
    SMk_Waypoint* current = GetWayPoint_Current();
    if (!current || !HasBrain()) // Scripts may give it others.
        return;
    SMk_Waypoint* next = GetWayPoint_Next();
    OwnerBrain().HandlePathArriveAt(*current, next);
    // The handlers of the arrival may have taken the brain away as well, so it is asked for again.
    if (actionPatrolPathPause && HasBrain())
        actionPatrolPathPause->HandleLocationReached(*current, next);
}

// ---- Its life

void AIAction_Patrol::InitialiseAction()
{
    if (MarkUpManager* markers = MarkUpManager::Instance())
        markers->ReEvaluateMarkUps("Initialised From AIAction_Patrol");
}

void AIAction_Patrol::LateInit()
{
    AIBrain& brain = OwnerBrain();
    actionMoveTo = brain.FindAction<AIAction_MoveTo>();
    actionPatrolPathPause = brain.FindAction<AIAction_PatrolPause>();
    actionSeekCover = brain.FindAction<AIAction_SeekCover>();
    steersCamera = brain.FindAIAction("playermovement") != nullptr;
    initialUpdate = true;
    FindPath();
    if (patrolPath.empty() || !brain.PathBrain())
        return;
    pathNodeIndex = GetBestInitialPathNode();
    nextPathNodeIndex = pathNodeIndex;
    SetNewPathNodeTarget(-1);
}

// ---- Its frame

int AIAction_Patrol::EvaluateWeight()
{
    // The first reason that applies decides, and its text is what shows up as the status.
    AIBrain& brain = OwnerBrain();
    if (brain.IsDead())
        return Evaluation(ActionWeights::INACTIVE, "DEAD");
    if (patrolPath.empty())
        return Evaluation(ActionWeights::INACTIVE, "NO PATH");
    if (actionPatrolPathPause && actionPatrolPathPause->IsPatrolPaused())
        return Evaluation(ActionWeights::INACTIVE, "PAUSED");
    const Animator* animator = brain.OwnerAnim();
    if (animator && animator->GetNumber(AnimationConstants::animVAR_MotionType) == 1) {
        // Takes the path's speed away, so that it doesn't move the figure along with the clips.
        brain.KillPathSpeed();
        return Evaluation(ActionWeights::INACTIVE, "CLIPS LEAD IT");
    }
    if (actionSeekCover && actionSeekCover->HasCover())
        return Evaluation(ActionWeights::INACTIVE, "SEEKS COVER");
    return Evaluation(ActionWeights::PATROL, "PATROLLING");
}

void AIAction_Patrol::BrainAwakeUpdate()
{
    UpdatePitchFacing();
}

void AIAction_Patrol::BrainActiveUpdate()
{
    if (actionSeekCover && actionSeekCover->HasCover()) // Since this frame.
        return;
    AIBrain& brain = OwnerBrain();
    AIPathBrain* path = brain.PathBrain();
    // The indices differ from the choice of a waypoint until the exchange below makes them equal,
    // so this runs once for each step.
    if (const SMk_Waypoint* next = GetWayPoint_Next(); next && pathNodeIndex != nextPathNodeIndex) {
        SetNewPathNodeTarget(nextPathNodeIndex);
        const bool fires = next->IsFlagSet(Flags::MoveAndFire);
        if (path)
            path->moveAndFire = fires;
        if (Animator* animator = brain.OwnerAnim())
            animator->SetFlag(AnimationConstants::animVAR_RunAndGun, fires);
        previousNodeIndex = std::exchange(pathNodeIndex, nextPathNodeIndex);
    }
    const SMk_Waypoint* current = GetWayPoint_Current();
    const MarkUp* marker = current ? current->MarkUpVal() : nullptr;
    if (!marker)
        return;
    const Transform& target = marker->GetTransform();
    if (path && path->GetTarget() != &target) // It has another path, or comes back from elsewhere.
        SetNewPathNodeTarget(-1);
    Animator* animator = brain.OwnerAnim();
    // The exchange stands first so that the flag is used up whatever the other conditions say.
    // Whoever begins within the radius of a crouching waypoint crouches at once, without a blend.
    if (std::exchange(initialUpdate, false) && animator && current->Crouch() &&
        Zub::Math::MagnitudeXZ(target.GetPosition() - brain.GetTransform().GetPosition()) < current->GetRadius())
        animator->SetNumber(AnimationConstants::animVAR_Standing, 0);
}

void AIAction_Patrol::UpdatePitchFacing()
{
    AIBrain& brain = OwnerBrain();
    const SMk_Waypoint* next = GetWayPoint_Next();
    const SMk_Waypoint* current = GetWayPoint_Current();
    const Vector3 position = brain.GetTransform().GetPosition();
    // Multiplying by 60 makes the factor 1 at 60 frames a second, so the view turns about equally
    // fast at other rates.
    const auto approach = [this](float target) { pitchFacing = Zub::Math::Interp(pitchFacing, target, 0.1f, 60 * Time::delta); };
    if (next && next->IsFlagSet(Flags::PitchFacing | Flags::AutomatePitch)) {
        // Positive if the figure is above the waypoint: 3 m higher and 4 m away gives about 37
        // degrees.
        const Vector3 way = position - next->markUpPos;
        approach(std::atan2(way.y, Zub::Math::MagnitudeXZ(way)) * RadiansToDegrees);
    } else {
        // The next waypoint goes before the current one. If neither asks for a pitch, the view
        // returns to level.
        const SMk_Waypoint* reference = next && next->IsFlagSet(Flags::PitchFacing) ? next : current;
        const MarkUp* marker = reference && reference->IsFlagSet(Flags::PitchFacing) ? reference->MarkUpVal() : nullptr;
        if (marker && reference->radius2 > 0) {
            const Transform& place = marker->GetTransform();
            const float distance = Zub::Math::MagnitudeXZ(place.GetPosition() - position);
            // A marker pitch of 350 counts as -10. With a radius2 of 10 m and 4 m to go it is -10
            // * 0.6 = -6, and 0 from 10 m on. The distance already fades it, so it isn't smoothed
            // over time.
            pitchFacing = DeltaAngle(0, place.GetRotation().GetEuler().x) * (1 - std::min(distance / reference->radius2, 1.f));
        } else
            approach(0);
    }
    if (steersCamera)
        CameraManager::Instance()->pitchCentre = pitchFacing;
}

std::string AIAction_Patrol::ActionStatus()
{
    std::string nodes;
    for (int i = 0; i < std::ssize(patrolPath); ++i)
        nodes += fmt::format("{}{} R1:{} R2:{}{}\n", i == pathNodeIndex ? "<color=red>" : "", patrolPath[i]->markupID,
                             patrolPath[i]->radius, patrolPath[i]->radius2, i == pathNodeIndex ? "</color>" : "");
    // The path counts as OK as soon as it has a waypoint.
    return fmt::format("{}\nPATROL {}\n{}From {} to {}\nView pitch {:.1f}\nPath OK? {}", AIAction::ActionStatus(), pathName, nodes,
                       pathNodeIndex, nextPathNodeIndex, pitchFacing, !patrolPath.empty());
}

#include "ai/movement/AIAction_Patrol.described.h"
