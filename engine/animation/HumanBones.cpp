#include "engine/animation/HumanBones.h"

namespace
{

/// A place in the same direction, or the nearest to it that the head can look at.
Vector3 FindVisible(const Transform& head, Vector3 target)
{
    constexpr float furthest = 90;
    const Vector3 forward = head.GetForward(), wanted = target - head.GetPosition();
    const float angle = AngleBetween(forward, wanted);
    return angle <= furthest ? target : head.GetPosition() + Slerp(forward, Normalize(wanted), furthest / angle) * Length(wanted);
}

/// By a part of the way on which the head comes to look at the target.
void TurnTo(const Ref<Transform>& bone, const Transform& head, Vector3 target, float part)
{
    if (!bone || !(part > 0))
        return;
    const Quaternion turn = Quaternion::FromTo(head.GetForward(), target - head.GetPosition());
    bone->SetRotation(Slerp(Quaternion::identity, turn, part) * bone->GetRotation());
}

} // namespace

void HumanBones::LookAt(Vector3 target, float weight, float bodyPart, float headPart) const
{
    if (!head)
        return;
    const float body = std::clamp(weight, 0.f, 1.f) * std::clamp(bodyPart, 0.f, 1.f);
    target = FindVisible(*head, target);
    // The spine bends evenly: half of the way below the chest, and in it what is left of the whole.
    TurnTo(spine, *head, target, chest ? body / 2 : body);
    TurnTo(chest, *head, target, spine ? body / (2 - body) : body);
    TurnTo(head, *head, target, std::clamp(weight, 0.f, 1.f) * std::clamp(headPart, 0.f, 1.f));
}

void HumanBones::ReachLeft(Vector3 position, Quaternion rotation, float weight) const
{
    IKSolver solver;
    solver.SetChain(leftUpperArm, leftLowerArm, leftHand);
    solver.maxBoneStretchScale = 1;
    solver.SetIKPosition(position);
    solver.SetIKRotation(rotation);
    solver.SetIKPositionWeight(weight);
    solver.SetIKRotationWeight(weight);
    solver.Solve();
}

#include "engine/animation/HumanBones.described.h"
