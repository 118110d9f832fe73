// RCHit.h: where a shot meets a collider.
#pragma once

#include "engine/Math.h"
#include "engine/Ref.h"

class AIBrain;
class Collider;
class DestructionBase;

/// Kept by the hundred in lists that are used again. One without a collider stands for no hit.
struct RCHit {
    Ref<Collider> collider;
    Vector3 point;
    Vector3 normal{0, 1, 0};
    float distance = 0;               ///< from where the ray begins; for a kill shot, from where it was fired
    bool consumed = false;            ///< a kill shot that flies again has dealt with it
    bool blockingHit = false;         ///< the shot ends here
    bool drcAvailable = false;        ///< it was looked for among the triangles of the figure
    bool drcValid = false;            ///< it counts: the figure's triangles were hit, or it is no figure
    bool drcHit = false;              ///< a triangle was hit
    int collisionTag = 0;             ///< what that belongs to: see HitTag
    int blastIndex = 0;               ///< of the shell's blasts
    Ref<AIBrain> aiBrain;             ///< whose collider it is, if it is a figure's
    Ref<DestructionBase> destruction; ///< the same for what can break
};
