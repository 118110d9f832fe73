// ArmatureAim.h: how far to turn a joint so that an eye beside it looks at something.
#pragma once

#include <optional>

#include "engine/Math.h"

/// On one plane, seen from the joint.
struct ArmatureEye {
    Vector2 position;
    Vector2 direction; ///< of any length
};

/// In radians, from the first axis of the plane to the second. Nothing if the eye can't see it however the joint turns, or if it is in the
/// joint itself.
std::optional<float> FindArmatureTurn(const ArmatureEye& eye, Vector2 target);
