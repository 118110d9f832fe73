// BrainTargetPositions.h: where others aim at a figure.
#pragma once

#include <vector>

#include "engine/Component.h"

/// On the figure or below it. Without any places it counts as if it weren't there.
class BrainTargetPositions final : public Component
{
    REFLECTED_OBJECT(BrainTargetPositions)

public:
    std::vector<Ref<Transform>> targetTransforms;
};
