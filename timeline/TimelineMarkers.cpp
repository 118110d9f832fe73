/*
 * Finds what belongs to a marker: a component whose class is stored as text, or the entry that a
 * timeline keeps for a range.
 */
#include "timeline/TimelineMarkers.h"

#include <fmt/core.h>

#include "engine/SceneObject.h"
#include "timeline/TimelineController.h"

namespace
{

Component* FindComponent(const Component& marker, std::string_view className)
{
    // An unknown class name gives null, just as a missing component does.
    const reflect::Type* type = reflect::Type::Find(className);
    return type ? marker.GetSceneObject().GetComponent(*type) : nullptr;
}

} // namespace

void TimelineRange::AssignUniqueIdentifier()
{
    auto& thread = GetSceneObject().RequireComponent<TimelineThread>();
    identifier = fmt::format("[rg:{}]", thread.threadID);
    TimelineController* timeline = thread.GetTimelineController();
    // The timeline's entry has its own copy of the name, which PlayRange searches, so both must
    // change.
    if (TimelineRangeEntry* entry = timeline ? timeline->GetTimelineRangeEntry(*this) : nullptr)
        entry->identifier = identifier;
}

Component* TimelineEvent::GetEventDataComponent() const
{
    return FindComponent(*this, eventDataComponentType);
}

Component* TimelineJump::GetJumpDataComponent() const
{
    return FindComponent(*this, jumpDataComponentType);
}

#include "timeline/TimelineMarkers.described.h"
