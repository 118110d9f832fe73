// MessagerAction_Timeline.h: plays the timelines of a level.
#pragma once

#include "levelscript/messages/MessagerAction.h"

class TimelineController;

/// On the marker of an object of the level. Events of the timeline are sent on as its messages.
class MessagerAction_Timeline final : public MessagerAction
{
    REFLECTED_OBJECT(MessagerAction_Timeline)

public:
    /// "Fall" plays that range of the timeline. Of several names, the last one shows.
    void Command_Default(std::string_view ranges, SceneObject& source) override;
    void Command_Awake(std::string_view parameters, SceneObject& source) override;
    void Stop();

private:
    /// That of the marker's object, or else the first one at the source or below it, which may be null. Null if there is none.
    TimelineController* FindTimeline(const SceneObject* source);

    Ref<TimelineController> timeline; ///< once it was found
};
