// TimelineEventHandlerSniper.h: tells the level's script of the ranges of a timeline.
#pragma once

#include "timeline/TimelineEventHandlers.h"

/// Its lists have names of ranges. It listens to these in place of all others, but not for cutsceneEndMessageOnRangeEndList alone.
class TimelineEventHandlerSniper final : public TimelineEventHandlerGeneric
{
    REFLECTED_OBJECT(TimelineEventHandlerSniper)

public:
    bool messageOnRangeEnd = false;                            ///< each one ends with its name and "_END"
    bool disableOnRangeEnd = false;                            ///< only has it listen
    std::vector<std::string> disableOnRangeEndList;            ///< the timeline's object is switched off; if it is the film, that ends
    std::vector<std::string> messageOnRangeStartList;          ///< they begin with their name and "_START"
    std::vector<std::string> cutsceneEndMessageOnRangeEndList; ///< they end with "ENDOFCUTSCENE"
    std::vector<std::string> killCutsceneOnRangeEndList;       ///< the film ends with them

    void WhenEnabled() override
    {
        activeRanges.clear();
        turnMeOff = false;
    }
    void EachFrame() override;

protected:
    void Initialise() override;

private:
    void TimelineRangeCallback(const TimelineRangeCallbackData& data);

    Map<std::int32_t, std::string> activeRanges; ///< their names, by the timeline's instance id: nested ones tell of theirs, too
    bool turnMeOff = false;
};
