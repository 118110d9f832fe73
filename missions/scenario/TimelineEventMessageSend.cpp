/*
 * Passes the timeline of a fired event, together with the message, to the scenario manager;
 * without a manager or a message nothing happens.
 */
#include "missions/scenario/TimelineEventMessageSend.h"

#include "missions/scenario/ScenarioManager.h"

void TimelineEventMessageSend::FireEvent(const TimelineEventCallbackData& data)
{
    ScenarioManager* scenario = ScenarioManager::Instance();
    if (scenario && !message.empty())
        scenario->FireOffMessageFromTimeline(data.timeline, message);
}

#include "missions/scenario/TimelineEventMessageSend.described.h"
