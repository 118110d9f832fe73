// TimelineEventHandlerCameraShake.h: rocks the player's camera at the events of a timeline.
#pragma once

#include "timeline/TimelineEventHandlers.h"

class TimelineEventHandlerCameraShake final : public TimelineEventGameBase
{
    REFLECTED_OBJECT(TimelineEventHandlerCameraShake)

public:
    // The names are the wrong way round, but levels are made for that.
    float duration = 1;  ///< how far it turns at most, in degrees
    float magnitude = 1; ///< for how long, in seconds
    std::string preset;  ///< takes the place of both: see CameraManager::ShakePreset

    void FireEvent(const TimelineEventCallbackData& data) override;
};
