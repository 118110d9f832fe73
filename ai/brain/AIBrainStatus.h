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

    bool IsAlert() const { return currentState == AIStatus::Alert; }
    /// Passive, unless all brains of the level are alerted already.
    void InitialiseBrainStatus();
    /// Only reaches brains within the radius around the source, in metres, and those asleep only if it wakes them.
    void NotifyStatusChange(AIStatus status, bool wakeFromAsleep, Vector3 source = {}, float radius = noLimit, bool initialisation = false);
    /// By its name, in any case of letters. It doesn't wake anybody.
    void NotifyStatusChange(std::string_view status, Vector3 source = {}, float radius = noLimit);
    void ReceiveBeaconMessage(std::string_view message);

    void WhenEnabled() override { InitialiseBrainStatus(); }
};
