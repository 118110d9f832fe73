// AIBrainStatus.h: how alert a brain is, and who changes that.
#pragma once

#include <limits>

#include "ai/brain/AIStatus.h"
#include "engine/Component.h"
#include "engine/Math.h"

/// Beside its brain, whose actions hear of each change.
class AIBrainStatus final : public Component
{
    REFLECTED_OBJECT(AIBrainStatus)

public:
    static constexpr float noLimit = std::numeric_limits<float>::max();

    TRANSIENT AIStatus currentState = AIStatus::Unset;

    /// Only reaches brains within the radius around the source, in metres, and those asleep only if it wakes them.
    void NotifyStatusChange(AIStatus status, bool wakeFromAsleep, Vector3 source = {}, float radius = noLimit, bool initialisation = false);
    void ReceiveBeaconMessage(std::string_view message);
};
