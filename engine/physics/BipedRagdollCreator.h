// BipedRagdollCreator.h: gives the bones of a figure with two legs what it needs to fall.
#pragma once

#include "engine/Component.h"
#include "engine/Math.h"

/// It stands on the figure's object, whose forward and up are those of the figure. The bones may have any axes.
class BipedRagdollCreator : public Component
{
    REFLECTED_OBJECT(BipedRagdollCreator)

public:
    Ref<Transform> root; ///< that of all bones, which gets nothing itself
    Ref<Transform> pelvis;
    Ref<Transform> spine;
    Ref<Transform> chest;
    Ref<Transform> head;
    Ref<Transform> leftUpperLeg;
    Ref<Transform> leftLowerLeg;
    Ref<Transform> leftFoot;
    Ref<Transform> rightUpperLeg;
    Ref<Transform> rightLowerLeg;
    Ref<Transform> rightFoot;
    Ref<Transform> leftUpperArm;
    Ref<Transform> leftLowerArm;
    Ref<Transform> leftHand;
    Ref<Transform> rightUpperArm;
    Ref<Transform> rightLowerArm;
    Ref<Transform> rightHand;

    /// Adds a body, a collider and a joint to each bone but the root, measured by the distances between the bones. In kilograms.
    /// Bones that are missing are left out; without a pelvis nothing happens.
    void Create(float mass = 75);

private:
    struct Part;

    Vector3 ToLocal(const Transform& bone, Vector3 size) const;
    void AddTorso(Transform& bone, Vector3 top, float width) const;
    static void AddLimb(Transform& bone, Vector3 end);
};
