/*
 * Turns the range callbacks of a timeline into messages to the scenario, and can end the film or
 * switch the timeline's object off. Initialise takes the callback over if a setting asks for it.
 * TimelineRangeCallback compares the active range with the one noted for that timeline to tell a
 * start, and goes through the lists on completion. Switching off is only noted there, in
 * turnMeOff, and done by the next EachFrame.
 */
#include "levelscript/cutscenes/TimelineEventHandlerSniper.h"

#include "levelscript/cutscenes/CutsceneManager.h"
#include "levelscript/messages/LevelObjects.h"
#include "missions/scenario/ScenarioManager.h"
#include "timeline/TimelineController.h"

namespace
{

void Send(TimelineController& timeline, std::string_view message)
{
    if (ScenarioManager* scenario = ScenarioManager::Instance())
        scenario->FireOffMessageFromTimeline(timeline, message);
}

} // namespace

void TimelineEventHandlerSniper::Initialise()
{
    TimelineEventHandlerGeneric::Initialise();
    // disableOnRangeEndList isn't asked here: it needs disableOnRangeEnd or another of these
    // settings to have an effect.
    const bool listens = messageOnRangeEnd || disableOnRangeEnd || !messageOnRangeStartList.empty() || !killCutsceneOnRangeEndList.empty();
    if (!timelineController || !listens)
        return;
    timelineController->rangeCallback.Clear();
    timelineController->rangeCallback.Add(Bind<&TimelineEventHandlerSniper::TimelineRangeCallback>(this));
    timelineController->UpdateThreads();
}

void TimelineEventHandlerSniper::EachFrame()
{
    // The exchange makes each request count once. Waiting until here keeps the object active while
    // its own callback still runs.
    if (std::exchange(turnMeOff, false) && timelineController)
        LevelObjects::SetActive(timelineController->GetSceneObject(), false); // The next mission needs it again.
}

void TimelineEventHandlerSniper::TimelineRangeCallback(const TimelineRangeCallbackData& data)
{
    const TimelineRangeEntry* active = data.timeline.GetActiveRange();
    const std::string range = active ? active->identifier : "";
    // An unknown timeline starts with an empty name, so its first named range is new. Callbacks in
    // the ranges "a", "a", "b" give a start at the first and the third.
    const bool isNew = range != std::exchange(activeRanges[data.timeline.GetInstanceId()], range);
    if (isNew && std::ranges::count(messageOnRangeStartList, range) > 0)
        Send(data.timeline, range + "_START");
    if (data.callbackType != TimelineRangeCallbackData::CallbackTypes::OnComplete)
        return;
    activeRanges.erase(data.timeline.GetInstanceId()); // It may be played again before any other.
    if (messageOnRangeEnd)
        Send(data.timeline, range + "_END");
    if (std::ranges::count(cutsceneEndMessageOnRangeEndList, range) > 0)
        Send(data.timeline, "ENDOFCUTSCENE");
    const bool isDisabled = std::ranges::count(disableOnRangeEndList, range) > 0;
    turnMeOff |= isDisabled;
    CutsceneManager* films = CutsceneManager::Instance();
    const bool endsFilm = std::ranges::count(killCutsceneOnRangeEndList, range) > 0;
    // A range in the kill list ends whatever film plays; one in the disable list does so only if
    // the film is this handler's own timeline.
    if (films && (endsFilm || (isDisabled && films->IsFilm(*timelineController))))
        films->DeactivateCutscene();
}

#include "levelscript/cutscenes/TimelineEventHandlerSniper.described.h"
