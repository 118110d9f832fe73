/*
 * Intersects the eye's line of sight with the circle the target would run along round the joint,
 * and returns the angle from that point to the target.
 */
#include "world/player/ArmatureAim.h"

#include <cmath>

#include "core/ScalarMath.h"

std::optional<float> FindArmatureTurn(const ArmatureEye& eye, Vector2 target)
{
    constexpr float tiny = 0.000001f;
    const float reach = Length(eye.position);
    const float distance = Length(target);
    const float ahead = Length(eye.direction);
    if (reach < tiny || ahead < tiny)
        return {};
    // Its line of sight passes the joint at the same distance, however that turns.
    const Vector2 direction = eye.direction / ahead;
    const float passes = eye.position.x * direction.y - eye.position.y * direction.x;
    const float begins = Dot(eye.position, direction);
    if (distance < std::abs(passes) + tiny)
        return {};
    const float reaches = std::sqrt(distance * distance - passes * passes);
    if (reaches <= begins) // Behind the eye.
        return {};
    // With the eye at (0, 1) looking along (1, 0) and the target at (0, 2), passes is -1, seen is
    // 30 degrees and the turn is 60.
    const float seen = std::atan2(direction.y, direction.x) - std::atan2(passes, reaches);
    return Zub::Math::MakeAngleBiPolar(std::atan2(target.y, target.x) - seen);
}
