/*
 * Decides whether a vehicle has to stand at a waypoint. HandleSplineNodeReached notes what holds
 * it there, and EvaluateWeight turns that into PATROLPAUSE from frame to frame. Once the
 * waypoint's Messager no longer holds it, EvaluateWeight lets go and sends "PATHGO".
 */
#include "ai/vehicles/AIAction_PathVehiclePause.h"

#include "ai/brain/AIBrain.h"
#include "levelscript/markers/MarkUp.h"
#include "levelscript/markers/WayPointPath.h"
#include "levelscript/messages/Messager.h"

namespace
{

const AIActionRegistration<AIAction_PathVehiclePause> pathVehiclePause("pathvehiclepause");

using Type = SMk_Waypoint::SMk_WayPointType;

} // namespace

bool AIAction_PathVehiclePause::IsPaused() const
{
    // With pauseConditionMet false it waits while messagerConditionMet is false, and goes on once
    // that is true. With pauseConditionMet true it is the other way round.
    return isForEver || (activeTriggerMessage && activeTriggerMessage->messagerConditionMet == pauseConditionMet);
}

bool AIAction_PathVehiclePause::HandleSplineNodeReached(SMk_Waypoint& waypoint)
{
    const auto stop = [&] { activeWaypoint = std::static_pointer_cast<SMk_Waypoint>(waypoint.shared_from_this()); };
    activeWaypoint = nullptr;
    switch (waypoint.navigateType) {
    case Type::PauseOption:
    case Type::PauseForced: // These stop figures only.
        stop();
        return true;
    case Type::PauseConditional: {
        const MarkUp* marker = waypoint.MarkUpVal();
        activeTriggerMessage = marker ? marker->GetSceneObject().GetComponent<Messager>() : nullptr;
        // If the condition already lets it through, activeWaypoint stays null but the Messager is
        // kept, so that EvaluateWeight can still send "PATHGO".
        if (IsPaused())
            stop();
        return true;
    }
    case Type::PauseForever:
        stop();
        isForEver = true;
        return true;
    default:
        return false;
    }
}

int AIAction_PathVehiclePause::EvaluateWeight()
{
    if (forcePause)
        return Evaluation(ActionWeights::PATROLPAUSE, "IS HELD");
    if (std::exchange(startPaused, false))
        return Evaluation(ActionWeights::PATROLPAUSE, "BEGINS");
    if (isForEver)
        return Evaluation(ActionWeights::PATROLPAUSE, "STAYS FOR EVER");
    if (!activeTriggerMessage)
        return Evaluation(ActionWeights::INACTIVE, "NOTHING HOLDS IT");
    if (IsPaused())
        return Evaluation(ActionWeights::PATROLPAUSE, "WAITS FOR THE LEVEL");
    // Both are cleared before the message, so that what the script sets in answer isn't wiped out
    // afterwards.
    activeWaypoint = nullptr;
    Messager& script = *activeTriggerMessage;
    activeTriggerMessage = nullptr;
    script.MessageSend("PATHGO");
    return Evaluation(ActionWeights::PATROLPAUSE, "THE LEVEL LETS IT GO ON");
}

#include "ai/vehicles/AIAction_PathVehiclePause.described.h"
