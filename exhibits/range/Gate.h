// Gate.h: a gate that a timeline opens and closes.
#pragma once

#include "timeline/TimelineEventHandlers.h"

/// Makes a sound in its place at each event of a timeline.
class SoundAtEvent : public TimelineEventGameBase
{
    REFLECTED_OBJECT(SoundAtEvent)

public:
    std::string sound;

    void FireEvent(const TimelineEventCallbackData& data) override;
};
