// Move_SimpleStrafe.h: the arrow keys let a figure walk in all directions without turning.
#pragma once

#include "engine/Component.h"
#include "engine/Math.h"

class Animator;

/// Beside an animator whose controller has the parameters "moveLR" and "moveFB". They are 1 to the left and ahead.
class Move_SimpleStrafe final : public Component
{
    REFLECTED_OBJECT(Move_SimpleStrafe)

public:
    float smoothTime = 1; ///< in seconds, until it moves as the keys say. 0 for at once

    void WhenStarted() override;
    void EachFrame() override;

private:
    Ref<Animator> anim;
    Vector2 currentMove;
    Vector2 velMove; ///< see SmoothDamp
};
