// RotateObject.h: turns its object about its own vertical axis.
#pragma once

#include "engine/Component.h"

class RotateObject final : public Component
{
    REFLECTED_OBJECT(RotateObject)

public:
    float speed = 90;       ///< degrees a second
    bool inRealTime = true; ///< also while the game stands still

    void EachFrame() override;
};
