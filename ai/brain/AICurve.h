// AICurve.h: makes an arc of a straight way.
#pragma once

#include "engine/AnimationCurve.h"
#include "engine/Component.h"
#include "engine/Math.h"

class AICurve final : public Component
{
    REFLECTED_OBJECT(AICurve)

public:
    AnimationCurve curve; ///< from 0 at the start of the way to 1 at its end
    std::string debugInfo;
    Vector3 vUp = Vector3::up; ///< where the arc leads

    /// The position, moved by the curve's value there times the distance in metres.
    Vector3 GetWorldPosition(Vector3 start, Vector3 end, Vector3 position, float distance) const;
};
