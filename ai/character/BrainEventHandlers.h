// BrainEventHandlers.h: what the events of a timeline do to a brain.
#pragma once

#include "timeline/TimelineEventHandlers.h"

class AIBrain;

/// Its actions hear of them.
class TimelineEventHandlerBrain final : public TimelineEventGameBase
{
    REFLECTED_OBJECT(TimelineEventHandlerBrain)

public:
    Ref<AIBrain> brainSource;

    void FireEvent(const TimelineEventCallbackData& data) override;
};

/// They end it, without a hit.
class TimelineEventHandlerKillBrain final : public TimelineEventGameBase
{
    REFLECTED_OBJECT(TimelineEventHandlerKillBrain)

public:
    Ref<SceneObject> brainSource;

    void FireEvent(const TimelineEventCallbackData& data) override;
};
