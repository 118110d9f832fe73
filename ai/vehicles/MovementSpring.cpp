/*
 * Cuts each frame into steps of up to 1/60 s and moves the target along a straight line between
 * them, so that a long frame pulls the position much as several short ones would.
 */
#include "ai/vehicles/MovementSpring.h"

void MovementSpring::InitialiseSpringPosition(Vector3 target)
{
    targetPosition = position = target;
    velocity = {};
}

Vector3 MovementSpring::UpdateSpring(Vector3 target, float maxSpeed, float seconds)
{
    const float steps = 60 * seconds;
    if (steps <= 0)
        return position;
    const Vector3 from = targetPosition;
    // A frame of 1/40 s has 1.5 steps: a whole one with the target two thirds of the way, then
    // half a one with it at the end.
    for (float done = 0; done < steps;) {
        const float share = std::min(steps - done, 1.f);
        done += share;
        Step(Lerp(from, target, done / steps), maxSpeed, share);
    }
    targetPosition = target;
    return position;
}

void MovementSpring::Step(Vector3 to, float maxSpeed, float share)
{
    const Vector3 next = (velocity + (to - position) * springConstant) * springInertia;
    velocity = Lerp(velocity, next, share);
    if (const float speed = Length(velocity); speed > maxSpeed)
        velocity *= maxSpeed / speed;
    position += velocity * share;
    const Vector3 lag = position - to;
    if (const float distance = Length(lag); springMaxExtents > 0 && distance > springMaxExtents)
        position = to + lag * (springMaxExtents / distance);
}

#include "ai/vehicles/MovementSpring.described.h"
