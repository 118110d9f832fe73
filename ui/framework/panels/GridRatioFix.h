// GridRatioFix.h: scales an object by the proportions that the screen has at the start.
#pragma once

#include "engine/Component.h"

class GridRatioFix final : public Component
{
    REFLECTED_OBJECT(GridRatioFix)

public:
    void WhenStarted() override;

    float maxFov = 0; ///< the scale on a screen that is at most as wide as high
    float minFov = 0; ///< and on one at least twice as wide
};
