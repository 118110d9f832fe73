// TimelineEventMessageSend.h: lets the timelines of a level take part in its script.
#pragma once

#include "timeline/TimelineEventHandlers.h"

/// Sends a message to the markers of what the timeline moves.
class TimelineEventMessageSend final : public TimelineEventGameBase
{
    REFLECTED_OBJECT(TimelineEventMessageSend)

public:
    std::string message;

    void FireEvent(const TimelineEventCallbackData& data) override;
};
