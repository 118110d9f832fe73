/*
 * Measures how far a position has come between start and end, and offsets it along vUp
 * accordingly.
 */
#include "ai/brain/AICurve.h"

Vector3 AICurve::GetWorldPosition(Vector3 start, Vector3 end, Vector3 position, float distance) const
{
    const float length = Length(end - start);
    // A way without length counts as finished, which also avoids dividing by zero.
    const float progress = length > 0 ? std::min(Length(position - start) / length, 1.f) : 1;
    return position + vUp * (distance * curve.Evaluate(progress));
}

#include "ai/brain/AICurve.described.h"
