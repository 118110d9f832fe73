// TimelineEventHandlers.h: what happens in the game at the events of a timeline, as its author has put it together.
#pragma once

#include "core/ObjectPool.h"
#include "timeline/TimelineCallbacks.h"

/// Does one thing at each event that reaches it. The features of the game derive from it.
class TimelineEventGameBase : public Component
{
    REFLECTED_OBJECT(TimelineEventGameBase)

public:
    virtual void FireEvent(const TimelineEventCallbackData& /*data*/) {}
};

/// Listens to the events of the first timeline at this object or below it, in place of all other listeners, and hands them to what stands
/// at the event's object and below that.
class TimelineEventHandlerGeneric : public Component, public IPoolRecycleable
{
    REFLECTED_OBJECT(TimelineEventHandlerGeneric)

public:
    bool processAtGameObjectLevel = false; ///< to what stands here and below, wherever the event is

    void WhenStarted() override { Initialise(); }
    void PoolObject_Start() override { Initialise(); }

protected:
    virtual void Initialise();

    TRANSIENT Ref<TimelineController> timelineController;

private:
    TimelineEventCallbackData::ReturnType EventCallback(const TimelineEventCallbackData& data);
};

/// Ends its own object, or gives it back to its pool, at the events of an object named "Destroy".
class TimelineEventHandlerDestroyObject final : public TimelineEventGameBase
{
    REFLECTED_OBJECT(TimelineEventHandlerDestroyObject)

public:
    void FireEvent(const TimelineEventCallbackData& data) override;
};

/// Does nothing, but stored objects have it.
class TimelineEventBroadcastMessage final : public Component
{
    REFLECTED_OBJECT(TimelineEventBroadcastMessage)
};
