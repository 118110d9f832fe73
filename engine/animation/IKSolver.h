// IKSolver.h: bends an arm so that its hand comes to a place.
#pragma once

#include <array>

#include "engine/Transform.h"

/// Call Solve after the animation, in each frame in which a weight is set. The arm keeps the plane in which it is bent.
class IKSolver
{
    REFLECTED(IKSolver)

public:
    Ref<Transform> bone1; ///< the upper arm
    Ref<Transform> bone2; ///< the forearm
    Ref<Transform> bone3; ///< the wrist, which is to come to effectorPos
    Vector3 effectorPos;
    float effectorPosWeight = 0; ///< from 0 to 1, as is the other
    Quaternion effectorRot;
    float effectorRotWeight = 0;
    float maxBoneStretchScale = 1.25f; ///< so much longer the arm can become if its target is out of reach
    bool solveRequired = false;        ///< a weight was set since the last Solve

    void SetChain(Transform* upperArm, Transform* forearm, Transform* wrist);
    void SetIKPosition(Vector3 position) { effectorPos = position; }
    void SetIKRotation(Quaternion rotation) { effectorRot = rotation; }
    void SetIKPositionWeight(float weight) { SetWeight(effectorPosWeight, weight); }
    void SetIKRotationWeight(float weight) { SetWeight(effectorRotWeight, weight); }
    void Solve();

private:
    /// Clips that only turn bones don't undo this.
    struct Stretch {
        Vector3 before;
        Vector3 after;
    };

    void SetWeight(float& weight, float newWeight);
    void StretchBones(float scale);
    void UndoStretch();

    TRANSIENT std::array<Stretch, 2> stretches; ///< of the forearm's and the wrist's local positions
    TRANSIENT bool isStretched = false;
};
