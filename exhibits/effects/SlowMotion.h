// SlowMotion.h: everything is slow while the player holds S.
#pragma once

#include "engine/Component.h"

class SlowMotion final : public Component
{
    REFLECTED_OBJECT(SlowMotion)

public:
    float speed = 0.15f; ///< compared with the usual one

    void EachFrame() override;
};
