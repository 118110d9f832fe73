/*
 * Decides which node follows which, and lays a spline through the nodes. SetupSplinePath turns
 * their positions into points and notes the segment that begins at each node; from these come the
 * distances, and from the distances the rotation curves that GetRotation reads. It has to run
 * before either is asked for, and again once markers have moved.
 */
#include "levelscript/markers/MarkUpPath.h"

#include "core/Rand.h"
#include "core/ScalarMath.h"
#include "engine/SceneObject.h"
#include "levelscript/markers/MarkUp.h"
#include "levelscript/markers/SplinePath.h"

namespace
{

/// A rotation and its negative are the same turn. Curves between them need them on one side.
Quaternion FixQuaternionSpace(Quaternion q)
{
    // Each part has a curve of its own. Halfway between (0, 0, 0, 1) and (0, 0, 0, -1) all parts
    // would be 0, which is no rotation.
    return q.w < 0 ? Quaternion{-q.x, -q.y, -q.z, -q.w} : q;
}

} // namespace

Quaternion MarkUpPath::GetNodeRotation(const SMk_Base& node)
{
    const MarkUp* marker = node.MarkUpVal();
    return marker ? marker->GetTransform().GetRotation() : Quaternion::Euler(node.markupRot);
}

int MarkUpPath::GetRandomNext(int nodeIndex, int count)
{
    // The step stops short of the one that would wrap round to the node before. Of 5 nodes, node 2
    // leads to 3, 4 or 0; of 2 nodes, each leads to the other.
    return Zub::Math::Wrap(nodeIndex + Rand::RandomInt(1, std::max(2, count - 1)), 0, count);
}

int MarkUpPath::GetNextPathNodeIndex(int nodeIndex)
{
    const int count = static_cast<int>(GetNodes().size());
    if (count == 0)
        return nodeIndex;
    switch (pathType) {
    case PathType::Loop:
        return Zub::Math::Wrap(nodeIndex + 1, 0, count);
    case PathType::Web:
    case PathType::WebOnce:
        return GetRandomNext(nodeIndex, count);
    case PathType::OneWay:
    case PathType::Flight:
        // Stops at the end: of 4 nodes, 2 leads to 3, and 3 to itself.
        return std::min(nodeIndex + 1, count - 1);
    case PathType::Destination:
        return Zub::Math::Wrap(nodeIndex, 0, count);
    default:
        return nodeIndex;
    }
}

void MarkUpPath::SetupSplinePath(bool isLooping)
{
    const MarkUp* marker = MarkUpVal();
    if (!marker)
        return;
    SceneObject& object = marker->GetSceneObject();
    SplinePath* path = object.GetComponent<SplinePath>();
    splinePath = path ? path : &object.AddComponent<SplinePath>();
    splinePath->spline.SetClosed(isLooping);
    const ScratchList<SMk_Base*> nodes = GetNodes();
    if (nodes.empty())
        return;

    std::vector<Vector3> points;
    nodeSegments.clear();
    for (int i = 0; i < static_cast<int>(nodes.size()); ++i) {
        SMk_Base& node = *nodes[i];
        if (const MarkUp* nodeMarker = node.MarkUpVal())
            node.markUpPos = nodeMarker->GetTransform().GetPosition();
        // Three equal points make a corner. The node's segment is the one that leaves it.
        points.insert(points.end(), IsCorner(i) ? 3 : 1, node.markUpPos);
        // Of three nodes with a corner at the second, the segments are 0, 3 and 4. They stay right
        // when an open curve gets a point in front, as that point begins no segment.
        nodeSegments.push_back(static_cast<int>(points.size()) - 1);
    }
    if (!isLooping && nodes.size() > 1) {
        const Vector3 last = points.back(), ahead = GetNodeRotation(*nodes.back()) * Vector3::forward;
        points.insert(points.begin(), points.front() - GetNodeRotation(*nodes.front()) * Vector3::forward);
        points.push_back(last + ahead);
        points.push_back(last + ahead * 2);
    }
    // Comes last, since the nodes' positions and rotations above are in world space.
    for (Vector3& point : points)
        point = object.GetTransform().InverseTransformPoint(point);
    splinePath->points = std::move(points);
    splinePath->Refresh();
    SetupRotationCurves();
}

std::vector<float> MarkUpPath::GetNodeDistances() const
{
    std::vector<float> distances;
    if (splinePath)
        for (const int segment : nodeSegments)
            distances.push_back(splinePath->spline.GetLengthBefore(segment));
    return distances;
}

void MarkUpPath::SetupRotationCurves()
{
    AnimationCurve* const curves[] = {&rotCurveX, &rotCurveY, &rotCurveZ, &rotCurveW};
    for (AnimationCurve* curve : curves)
        curve->keys.clear();
    if (!useCurveFacing)
        return;

    const ScratchList<SMk_Base*> nodes = GetNodes();
    const std::vector<float> distances = GetNodeDistances();
    const float length = splinePath->spline.GetLength();
    // The keys are repeated a length before and behind, so that the curves go on past both ends.
    // With nodes at 0, 10 and 20 m and a length of 21 m, they lie at -21, -11, 0, 10, 21 and 31:
    // the last node gives none. A single node gives no key at all, and okToRotate is then false.
    for (const float offset : {-length, 0.f, length})
        for (std::size_t i = 0; i + 1 < nodes.size(); ++i) {
            const Quaternion rotation = FixQuaternionSpace(GetNodeRotation(*nodes[i]));
            const float place = offset + distances[i];
            rotCurveX.AddKey(place, rotation.x);
            rotCurveY.AddKey(place, rotation.y);
            rotCurveZ.AddKey(place, rotation.z);
            rotCurveW.AddKey(place, rotation.w);
        }
    for (AnimationCurve* curve : curves)
        for (std::size_t key = 0; key < curve->keys.size(); ++key)
            curve->SmoothTangents(key, tangentSmooth);
}

bool MarkUpPath::okToRotate() const
{
    return useCurveFacing && !rotCurveX.keys.empty();
}

Quaternion MarkUpPath::GetRotation(float distance) const
{
    // The four curves are evaluated apart, so the result must be brought back to unit length. Ask
    // okToRotate first.
    return Normalize(FixQuaternionSpace(
        {rotCurveX.Evaluate(distance), rotCurveY.Evaluate(distance), rotCurveZ.Evaluate(distance), rotCurveW.Evaluate(distance)}));
}

#include "levelscript/markers/MarkUpPath.described.h"
