// LampRow.h: lamps that a graph lets jump.
#pragma once

#include "engine/Component.h"

/// Copies of one lamp, which share one graph. Each hears when a target is hit, and waits as long as its place in the row demands, so that a
/// wave runs along them.
class LampRow final : public Component
{
    REFLECTED_OBJECT(LampRow)

public:
    Ref<SceneObject> lamp;
    std::string graph; ///< the path of its text. Object 0 is the lamp's transform, object 1 its timeline
    std::int32_t count = 40;
    float distance = 0.2f; ///< in metres

    void WhenCreated() override;
};
