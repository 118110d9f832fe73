/*
 * Passes a timeline's events on to a brain. One handler lets its actions hear them, together with
 * the name of the active range; the other ends the brain through InstantDestroy. Either does
 * nothing if its source isn't set.
 */
#include "ai/character/BrainEventHandlers.h"

#include "ai/brain/AIBrain.h"
#include "timeline/TimelineController.h"

void AIBrain::RelayTimelineMessageToAIActions(std::string_view range, const TimelineEvent& event)
{
    ForEachAction([&](AIAction& action) { action.HandleTimelineMessage(range, event); });
}

void TimelineEventHandlerBrain::FireEvent(const TimelineEventCallbackData& data)
{
    const TimelineEvent* event = data.GetTimelineEvent();
    if (!brainSource || !event)
        return;
    const TimelineRangeEntry* range = data.timeline.GetActiveRange();
    // Outside a range the actions get an empty name.
    brainSource->RelayTimelineMessageToAIActions(range ? std::string(range->identifier) : "", *event);
}

void TimelineEventHandlerKillBrain::FireEvent(const TimelineEventCallbackData& /*data*/)
{
    if (auto* brain = brainSource ? brainSource->GetComponent<AIBrain>() : nullptr)
        brain->InstantDestroy();
}

#include "ai/character/BrainEventHandlers.described.h"
