// TimelineEventHandlerSniper.h: tells the level's script of the ranges of a timeline.
#pragma once

#include "timeline/TimelineEventHandlers.h"

/// Its lists have names of ranges. It listens to these in place of all others, but not for cutsceneEndMessageOnRangeEndList alone.
class TimelineEventHandlerSniper final : public TimelineEventHandlerGeneric
{
    REFLECTED_OBJECT(TimelineEventHandlerSniper)

public:
    bool messageOnRangeEnd = false; ///< each one ends with its name and "_END"
    bool disableOnRangeEnd = false; ///< only has it listen
    std::vector<std::string>
        disableOnRangeEndList; ///< the film ends with them, and the timeline's object is switched off in the next frame
    std::vector<std::string> messageOnRangeStartList;          ///< they begin with their name and "_START"
    std::vector<std::string> cutsceneEndMessageOnRangeEndList; ///< they end with "ENDOFCUTSCENE"
    std::vector<std::string> killCutsceneOnRangeEndList;       ///< the film ends with them

    void WhenEnabled() override
    {
        previousActiveRangeName.clear();
        turnMeOff = false;
    }
    void EachFrame() override;

protected:
    void Initialise() override;

private:
    void TimelineRangeCallback(const TimelineRangeCallbackData& data);

    std::string previousActiveRangeName;
    bool turnMeOff = false;
};
