/*
 * Connects a timeline's events to game components: the generic handler makes itself the timeline's
 * listener, gathers the handlers below the event's object and fires them, and one such handler
 * removes its own object.
 */
#include "timeline/TimelineEventHandlers.h"

#include "core/ObjectPoolManager.h"
#include "core/ScratchList.h"
#include "timeline/TimelineController.h"

void TimelineEventHandlerGeneric::Initialise()
{
    timelineController = GetSceneObject().GetComponentInChildren<TimelineController>(true);
    if (!timelineController)
        return;
    // This runs at the start and again from PoolObject_Start, so without clearing, a second
    // binding could pile up on the first.
    timelineController->eventCallback.Clear();
    timelineController->eventCallback.Add(Bind<&TimelineEventHandlerGeneric::EventCallback>(this));
}

TimelineEventCallbackData::ReturnType TimelineEventHandlerGeneric::EventCallback(const TimelineEventCallbackData& data)
{
    const Component* event = data.GetTimelineEvent();
    // Data without an event component also falls back to this object.
    const SceneObject& top = processAtGameObjectLevel || !event ? GetSceneObject() : event->GetSceneObject();
    for (const Ref<TimelineEventGameBase> handler : GetComponentsInChildren<TimelineEventGameBase>(top, true))
        if (handler)
            handler->FireEvent(data);
    return TimelineEventCallbackData::ReturnType::Continue;
}

void TimelineEventHandlerDestroyObject::FireEvent(const TimelineEventCallbackData& data)
{
    if (data.thread && data.thread->GetName() == "Destroy")
        ObjectPoolManager::Destroy(&GetSceneObject());
}

#include "timeline/TimelineEventHandlers.described.h"
