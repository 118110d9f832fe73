// KilledTarget.h: a victim that the kill camera shows after the impact.
#pragma once

#include <limits>

#include "engine/Math.h"
#include "engine/Ref.h"

class AIBrain;

struct KilledTarget {
    explicit KilledTarget(AIBrain* brain) : brain(brain) {}

    Ref<AIBrain> brain;
    float focusTime = std::numeric_limits<float>::max(); ///< in seconds after the impact; never, while no visit is planned
    bool valid = true;                                   ///< it is worth looking at
    bool inFocus = false;
    Vector3 targetPos; ///< its middle

    /// In each frame. The first place is where the tracks of the shot end, the other two are the camera's.
    void Update(Vector3 testedFrom, Vector3 cameraPosition, Quaternion cameraRotation, bool testOnScreen);

private:
    /// The answer holds until the target has moved by a third of a metre.
    bool TestLOS(Vector3 cameraPosition);

    bool testedLOS = false;
    bool hasLOS = true;
    Vector3 lastTestedPosLOS;
    float blockedLOSTimer = 0; ///< in seconds
    float onScreenTimer = 0;
};
