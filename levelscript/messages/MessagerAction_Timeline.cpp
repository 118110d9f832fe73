/*
 * Plays named ranges of a level's timelines when messages ask for it, and stops their time. Two
 * actions do this, one for TIMELINE and one for DRESSING. Both look for their controller only when
 * a command needs it and keep it once found, so later commands reach the same one. Both start a
 * range through Play, which also ends an earlier stop.
 */
#include "levelscript/messages/MessagerAction_Timeline.h"

#include "engine/SceneObject.h"
#include "levelscript/markers/SMk_Interact.h"
#include "levelscript/messages/CommandValues.h"
#include "levelscript/messages/LevelObjects.h"
#include "timeline/TimelineController.h"

namespace
{

void Play(TimelineController& timeline, std::string_view range)
{
    // STOP may have halted the time. Unless it goes on first, the new range would stand still.
    LevelObjects::LetTimeGoOn(timeline.GetTimeModifierComponent());
    timeline.PlayRange(range);
}

/// On the marker of what dresses the level.
class MessagerAction_Dressing final : public MessagerAction
{
    REFLECTED_OBJECT(MessagerAction_Dressing)

public:
    void PlayRange(std::string_view range)
    {
        // On any other kind of marker the search is skipped, and the command does nothing. A
        // search that finds nothing is made again at the next command.
        if (!timeline && dynamic_cast<SMk_Dressing*>(GetRecord()))
            timeline = GetSceneObject().GetComponentInChildren<TimelineController>(true);
        if (timeline)
            Play(*timeline, range);
    }

private:
    Ref<TimelineController> timeline;
};
DESCRIBE(MessagerAction_Dressing, MessagerAction){};

using Timeline = MessagerAction_Timeline;
using Dressing = MessagerAction_Dressing;

const MessagerKeyword<Timeline> timeline("TIMELINE",
                                         {
                                             // Its time stands still until it plays another range.
                                             {"STOP", [](Timeline& timeline, std::string_view, SceneObject&) { timeline.Stop(); }},
                                         });
// TRIGGER passes its whole text on as one name, so "Fall,Rise" isn't split here as it is for
// TIMELINE. The other words ignore their parameters.
const MessagerKeyword<Dressing>
    dressing("DRESSING", {
                             // Plays the range "Inactive".
                             {"INACTIVE", [](Dressing& dressing, std::string_view, SceneObject&) { dressing.PlayRange("Inactive"); }},
                             // Plays the range "Active".
                             {"ACTIVE", [](Dressing& dressing, std::string_view, SceneObject&) { dressing.PlayRange("Active"); }},
                             // Plays the range "Active", too.
                             {"ACTIVATE", [](Dressing& dressing, std::string_view, SceneObject&) { dressing.PlayRange("Active"); }},
                             // Plays the range "Activated".
                             {"ACTIVATED", [](Dressing& dressing, std::string_view, SceneObject&) { dressing.PlayRange("Activated"); }},
                             // "Fall": plays that range.
                             {"TRIGGER", [](Dressing& dressing, std::string_view range, SceneObject&) { dressing.PlayRange(range); }},
                         });

} // namespace

TimelineController* MessagerAction_Timeline::FindTimeline(const SceneObject* source)
{
    // The marker's own timeline goes before one at the source. Once either is stored, a different
    // source no longer changes it.
    if (auto* interact = timeline ? nullptr : dynamic_cast<SMk_Interact*>(GetRecord()))
        timeline = interact->GetTimeline();
    if (!timeline && source)
        timeline = source->GetComponentInChildren<TimelineController>(true);
    return timeline;
}

void MessagerAction_Timeline::Command_Default(std::string_view ranges, SceneObject& source)
{
    // "Fall,Rise" starts Fall and then at once Rise, without waiting in between.
    for (const std::string_view range : CommandValues(ranges))
        if (TimelineController* found = FindTimeline(&source))
            Play(*found, range);
}

void MessagerAction_Timeline::Command_Awake(std::string_view parameters, SceneObject& source)
{
    MessagerAction::Command_Awake(parameters, source);
    if (const Transform* parent = GetTransform().GetParent())
        LevelObjects::SetActive(parent->GetSceneObject(), true);
    // This also stores the timeline, so that Stop can find it later without a source.
    if (TimelineController* found = FindTimeline(&source))
        LevelObjects::SetActive(found->GetSceneObject(), true);
}

void MessagerAction_Timeline::Stop()
{
    // Without a source, this reaches only a timeline already stored or that of the marker's
    // object.
    if (TimelineController* found = FindTimeline(nullptr))
        LevelObjects::StopTime(found->GetTimeModifierComponent());
}

#include "levelscript/messages/MessagerAction_Timeline.described.h"
