/*
 * Decides whether figures stop at a waypoint, which way its marker faces and which node of a path
 * comes next. WebOnce follows a shuffled order, in which randomPathNodeIndex marks the node to
 * hand out, until that runs out. A web with limits picks its nodes at random between them, and
 * other paths leave the choice to MarkUpPath.
 */
#include "levelscript/markers/WayPointPath.h"

#include <numeric>

#include "core/Collections.h"
#include "core/Rand.h"
#include "core/ScalarMath.h"
#include "engine/SceneObject.h"
#include "levelscript/markers/MarkUp.h"
#include "levelscript/markers/SMk_Interact.h"
#include "levelscript/messages/Messager.h"

bool SMk_Waypoint::StopAtNode() const
{
    switch (navigateType) {
    case SMk_WayPointType::PauseOption:
    case SMk_WayPointType::PauseForced:
    case SMk_WayPointType::Action:
    case SMk_WayPointType::PauseForever:
    case SMk_WayPointType::Interact:
    case SMk_WayPointType::PauseTimed:
    case SMk_WayPointType::FireThenMove:
    case SMk_WayPointType::MeleeAttack:
        return true;
    case SMk_WayPointType::PauseConditional: {
        const MarkUp* marker = MarkUpVal();
        const auto* messager = marker ? marker->GetSceneObject().GetComponent<Messager>() : nullptr;
        // Without a messager there is no condition that could be met, so the figure stops.
        return !messager || !messager->messagerConditionMet;
    }
    default:
        return false;
    }
}

void SMk_Waypoint::FaceTowardsTargetPosition(Vector3 target)
{
    MarkUp* marker = MarkUpVal();
    if (!marker)
        return;
    Transform& transform = marker->GetTransform();
    // The height is dropped so that the marker doesn't tilt. A target straight above or below
    // leaves no direction, and the rotation stays.
    const Vector3 direction = Zub::Math::XZ(target - transform.GetPosition());
    if (direction != Vector3::zero)
        transform.SetRotation(Quaternion::LookRotation(direction));
    markupRot = transform.GetRotation().GetEuler();
}

void SMk_Waypoint::UpdateTargetFacing(Vector3 target)
{
    if (IsFlagSet(WPBehaviourFlags::FaceTargetDir))
        FaceTowardsTargetPosition(target);
}

ScratchList<SMk_Base*> WayPointPath::GetNodes() const
{
    ScratchList<SMk_Base*> nodes;
    for (const auto& waypoint : waypointList)
        nodes.push_back(waypoint.get());
    return nodes;
}

bool WayPointPath::IsCorner(int node) const
{
    return waypointList[node]->IsFlagSet(SMk_Waypoint::WPBehaviourFlags::TankTurn);
}

int WayPointPath::GetWaypointIndex(const MarkUp& waypoint) const
{
    const auto found = std::ranges::find(waypointList, &waypoint, [](const auto& node) { return node->MarkUpVal(); });
    return found == waypointList.end() ? -1 : static_cast<int>(found - waypointList.begin());
}

int WayPointPath::SetInitialPathNodeIndex()
{
    // Only looks at the node without moving on, so the first GetNextPathNodeIndex returns the same
    // one.
    if (pathType == PathType::WebOnce)
        return GetNodeInOrder();
    if (pathType != PathType::Web || waypointList.empty())
        return 0;
    return HasWebLimits() ? GetNextPathNodeIndex(minWebIndex) : GetRandomNext(0, GetCount());
}

int WayPointPath::GetNextPathNodeIndex(int nodeIndex)
{
    if (waypointList.empty())
        return nodeIndex;
    if (pathType == PathType::WebOnce) {
        const int node = GetNodeInOrder();
        // At the end the index stays put, so further calls keep giving -1.
        if (node >= 0)
            ++randomPathNodeIndex;
        return node;
    }
    if (pathType == PathType::Web && HasWebLimits()) {
        const int range = maxWebIndex - minWebIndex;
        // Steps ahead and wraps: with limits 2 and 6, node 5 plus 2 is 7 and becomes 3. The lower
        // bound of 2 keeps the random range valid for a web of one node, which then returns
        // itself.
        return Zub::Math::Wrap(nodeIndex + Rand::RandomInt(1, std::max(2, range)), minWebIndex, maxWebIndex);
    }
    return MarkUpPath::GetNextPathNodeIndex(nodeIndex);
}

int WayPointPath::GetNodeInOrder()
{
    if (randomPathNodeIndex < 0 || randomPathNodeOrder.empty())
        CreateRandomPathNodeOrder();
    // The end is tested before the order is indexed, which also covers a path without waypoints.
    return AtPathEnd() ? -1 : randomPathNodeOrder[randomPathNodeIndex];
}

bool WayPointPath::AtPathEnd() const
{
    return pathType == PathType::WebOnce && randomPathNodeIndex >= static_cast<int>(randomPathNodeOrder.size());
}

void WayPointPath::CreateRandomPathNodeOrder()
{
    randomPathNodeOrder.resize(waypointList.size());
    std::iota(randomPathNodeOrder.begin(), randomPathNodeOrder.end(), 0);
    Shuffle(randomPathNodeOrder, Rand::GetRandState());
    randomPathNodeIndex = 0;
}

void WayPointPath::SetWebPathRandomDelays(float minimum, float maximum)
{
    if (pathType != PathType::Web && pathType != PathType::WebOnce)
        return;
    for (const auto& waypoint : waypointList) {
        // A node with its own upper value keeps both. Given 1 and 3, a node with neither value
        // gets 1 and 3, while one with only value1 = 2 gets 2 for both, a fixed pause.
        if (waypoint->value2 >= 0)
            continue;
        const bool isOpen = waypoint->value1 < 0;
        waypoint->value2 = isOpen ? maximum : waypoint->value1;
        if (isOpen)
            waypoint->value1 = minimum;
    }
}

void WayPointPath::SetRandomWeb(int minIndex, int maxIndex)
{
    pathType = PathType::Web;
    minWebIndex = std::max(minIndex, 0);
    // The upper limit is cut to the number of nodes: 3 and 10 on a path of 8 give nodes 3 to 7.
    maxWebIndex = minIndex < maxIndex ? std::min(maxIndex, GetCount()) : GetCount();
}

#include "levelscript/markers/WayPointPath.described.h"
