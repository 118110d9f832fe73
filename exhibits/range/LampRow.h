// LampRow.h: lamps that jump.
#pragma once

#include "engine/Component.h"

/// Copies of one lamp, whose graph they share. Each hears when a target is hit, and waits as long as its place in the row demands, so that
/// a wave runs along them.
class LampRow final : public Component
{
    REFLECTED_OBJECT(LampRow)

public:
    Ref<SceneObject> lamp;
    std::int32_t count = 40;
    float distance = 0.2f; ///< in metres

    void WhenCreated() override;
};
