// SampleStore.h: a store for this machine: a folder of the game, which the game server fills.
#pragma once

#include "engine/Component.h"

/// Stands in the scene Boot.
class SampleStore final : public Component
{
    REFLECTED_OBJECT(SampleStore)

public:
    void WhenCreated() override;
};
