// Surroundings.h: what stands around the range, in scenes of its own.
#pragma once

#include "engine/Component.h"

/// Adds the scenes of the SceneCollection beside it.
class Surroundings : public Component
{
    REFLECTED_OBJECT(Surroundings)

public:
    void WhenStarted() override;
};
