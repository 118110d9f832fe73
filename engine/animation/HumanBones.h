// HumanBones.h: the bones of a figure by what they are, to correct a pose that clips have made.
#pragma once

#include "engine/animation/IKSolver.h"

/// Its functions change the bones at once, so they are called when the pose is there: see Component::WhenPosed. Bones that a figure lacks
/// are left out.
struct HumanBones {
    REFLECTED(HumanBones)

    Ref<Transform> hips;
    Ref<Transform> spine;
    Ref<Transform> chest;
    Ref<Transform> head; ///< which looks along its z axis
    Ref<Transform> leftUpperArm;
    Ref<Transform> leftLowerArm;
    Ref<Transform> leftHand;

    /// Turns the figure so that its head looks there. Body and head are the parts that they take in it, from 0 to 1, and the weight is
    /// how much of it all is done. What is behind the figure is followed no further than a quarter turn.
    void LookAt(Vector3 target, float weight, float body = 0, float head = 1) const;
    /// Brings the left hand to a place, as far as the arm reaches, and turns it.
    void ReachLeft(Vector3 position, Quaternion rotation, float weight) const;
};
