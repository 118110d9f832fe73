// AIAction_PathVehiclePause.h: holds a vehicle at the waypoints of its path.
#pragma once

#include <memory>

#include "ai/brain/AIAction.h"

class Messager;

/// For ever, or until the condition of the waypoint's script changes. That is told "PATHGO" then.
class AIAction_PathVehiclePause final : public AIAction
{
    REFLECTED_OBJECT(AIAction_PathVehiclePause)

public:
    bool pauseConditionMet = false; ///< it waits while the condition is met, not until then
    bool startPaused = false;       ///< it stands for its first frame
    bool autorespawn = false;       ///< only kept

    /// Whether it knows what to do there.
    bool HandleSplineNodeReached(SMk_Waypoint& waypoint);
    /// As long as somebody else wants it.
    void ForcePause(bool pause) { forcePause = pause; }
    /// The waypoint holds it.
    bool IsPaused() const;
    /// It won't drive in the next frame. True, too, where it stops only to tell that it may go on.
    bool IsHeld() const { return forcePause || isForEver || activeTriggerMessage; }
    /// At which it has stopped, or null.
    const std::shared_ptr<SMk_Waypoint>& ActiveWaypoint() const { return activeWaypoint; }

    int EvaluateWeight() override;

private:
    TRANSIENT bool forcePause = false;
    TRANSIENT bool isForEver = false;
    TRANSIENT std::shared_ptr<SMk_Waypoint> activeWaypoint;
    TRANSIENT Ref<Messager> activeTriggerMessage; ///< of the waypoint, until it goes on
};
