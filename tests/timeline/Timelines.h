// Timelines.h: timelines that are made in code.
#pragma once

#include "engine/World.h"
#include "timeline/TimelineController.h"

/// An inactive timeline of that length, so that threads can be added to it.
inline TimelineController& MakeTimeline(float endTime, float startTime = 0)
{
    SceneObject& object = SceneObject::Create("timeline");
    // Switched off before the component is added, so that nothing plays before the caller has set
    // up the threads and calls SetActive(true).
    object.SetActive(false);
    auto& timeline = object.AddComponent<TimelineController>();
    timeline.startTime = startTime;
    timeline.endTime = endTime;
    return timeline;
}

inline TimelineThread& AddThread(TimelineController& timeline, float startTime, float endTime, const std::string& name = "thread")
{
    // The thread sits on a child of the timeline's object, so copying or destroying the timeline
    // takes it along. The object's name is also what an event handler reads from the thread.
    auto& thread = SceneObject::Create(name, &timeline.GetTransform()).AddComponent<TimelineThread>();
    thread.GetThreadAnimation()->startTime = startTime;
    thread.GetThreadAnimation()->endTime = endTime;
    return thread;
}

inline TimelineRange& AddRange(TimelineController& timeline, const std::string& name, float startTime, float endTime,
                               TimelineRange::EndAction endAction)
{
    // The range shares its object with a new thread, whose times are its bounds. The one name
    // serves both the object and the identifier.
    auto& range = AddThread(timeline, startTime, endTime, name).GetSceneObject().AddComponent<TimelineRange>();
    range.identifier = name;
    range.endAction = endAction;
    return range;
}

inline TimelineEvent& AddEvent(TimelineThread& thread, std::initializer_list<TimelineEvent::EventTypes> types)
{
    auto& event = thread.GetSceneObject().AddComponent<TimelineEvent>();
    int mask = 0;
    for (const TimelineEvent::EventTypes type : types)
        mask |= 1 << static_cast<int>(type);
    event.eventType = static_cast<TimelineEvent::EventTypesMask>(mask);
    return event;
}

inline TimelineJump& AddJump(TimelineController& timeline, TimelineJump::JumpType type, float startTime, float endTime, int repeatCount)
{
    auto& jump = AddThread(timeline, startTime, endTime, "jump").GetSceneObject().AddComponent<TimelineJump>();
    jump.jumpType = type;
    jump.repeatCount = repeatCount;
    return jump;
}
