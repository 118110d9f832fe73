/*
 * Bends a chain of three transforms so that the last one comes to a wanted position and rotation.
 * The setters store the goal, and a weight above 0 allows one Solve. Solve first takes back the
 * stretch of the call before, then lengthens the chain if the goal is out of reach, bends the
 * middle joint and at last swings the first one.
 */
#include "engine/animation/IKSolver.h"

namespace
{

constexpr float shortest = 1e-5f;

float FindAngle(float cosine)
{
    // Rounding or a goal out of reach can take the cosine beyond 1, where acos gives NaN. With a =
    // b = 1 and c = 3 it is -3.5, which becomes -1: a straight arm.
    return std::acos(std::clamp(cosine, -1.f, 1.f)) * RadiansToDegrees;
}

void Turn(Transform& bone, float degrees, Vector3 axis, float weight)
{
    const Quaternion rotation = bone.GetRotation();
    bone.SetRotation(Slerp(rotation, Quaternion::AngleAxis(degrees, Normalize(axis)) * rotation, weight));
}

} // namespace

void IKSolver::SetChain(Transform* upperArm, Transform* forearm, Transform* wrist)
{
    // The stretch belongs to the old bones, so it must go before the pointers change.
    UndoStretch();
    bone1 = upperArm;
    bone2 = forearm;
    bone3 = wrist;
}

void IKSolver::SetWeight(float& weight, float newWeight)
{
    weight = std::clamp(newWeight, 0.f, 1.f);
    solveRequired |= weight > 0;
}

void IKSolver::Solve()
{
    UndoStretch();
    if (!std::exchange(solveRequired, false) || !bone1 || !bone2 || !bone3)
        return;
    const Vector3 upper = bone1->GetPosition() - bone2->GetPosition();
    const Vector3 lower = bone3->GetPosition() - bone2->GetPosition();
    const float a = Length(upper), b = Length(lower), c = Distance(effectorPos, bone1->GetPosition());
    if (a < shortest || b < shortest)
        return;
    if (c > a + b)
        StretchBones(std::min(c / (a + b), maxBoneStretchScale));

    // The law of cosines gives the wanted angle at the elbow, less the one it has. For a = b = c =
    // 1 that is 60 degrees, so an elbow at 90 turns by -30.
    const float bend = FindAngle((b * b + a * a - c * c) / (2 * a * b)) - FindAngle(Dot(upper, lower) / (a * b));
    Turn(*bone2, bend, Cross(upper, lower), effectorPosWeight);
    // Read anew, as the turn of bone2 has moved the wrist.
    const Vector3 hand = Normalize(bone3->GetPosition() - bone1->GetPosition());
    const Vector3 target = Normalize(effectorPos - bone1->GetPosition());
    Turn(*bone1, FindAngle(Dot(hand, target)), Cross(hand, target), effectorPosWeight);
    bone3->SetRotation(Slerp(bone3->GetRotation(), effectorRot, effectorRotWeight));
}

void IKSolver::StretchBones(float scale)
{
    const std::array<Transform*, 2> bones{bone2, bone3};
    for (std::size_t i = 0; i < bones.size(); ++i) {
        const Vector3 before = bones[i]->GetLocalPosition();
        stretches[i] = {before, before * scale};
        bones[i]->SetLocalPosition(stretches[i].after);
    }
    isStretched = true;
}

void IKSolver::UndoStretch()
{
    if (!std::exchange(isStretched, false))
        return;
    const std::array<Transform*, 2> bones{bone2, bone3};
    for (std::size_t i = 0; i < bones.size(); ++i)
        if (bones[i] && bones[i]->GetLocalPosition() == stretches[i].after) // Otherwise a clip has moved it since.
            bones[i]->SetLocalPosition(stretches[i].before);
}

#include "engine/animation/IKSolver.described.h"
