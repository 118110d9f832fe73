// Windmill.h: a windmill whose sails turn.
#pragma once

#include "engine/Component.h"
#include "engine/Math.h"

/// Turns without end.
class Spinner : public Component
{
    REFLECTED_OBJECT(Spinner)

public:
    Vector3 degreesPerSecond;

    void EachFrame() override;
};
