/*
 * Finds the event of a mission again by code and date, and passes the mission's difficulty on as
 * the stage.
 */
#include "frontend/events/EventRequest.h"

#include "frontend/events/LeaderboardManager.h"
#include "missions/play/MissionEvent.h"
#include "missions/play/MissionInstance.h"

EventRequest GetEventRequest(const MissionInstance& mission)
{
    if (!mission.event)
        return {};
    return {.event = LeaderboardManager::Instance()->FindEvent(mission.event->code, mission.event->date),
            .stage = mission.event->difficulty};
}
