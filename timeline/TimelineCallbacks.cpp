// How a timeline asks its listeners, and waits for them.
#include "timeline/TimeManager.h"
#include "timeline/TimelineController.h"

using EventTypes = TimelineEvent::EventTypes;

TimelineEvent* TimelineEventCallbackData::GetTimelineEvent() const
{
    return thread->GetSceneObject().GetComponent<TimelineEvent>();
}

void TimelineController::CopyDelegates(const TimelineController& source)
{
    eventCallback = source.eventCallback;
    jumpCallback = source.jumpCallback;
    rangeCallback = source.rangeCallback;
}

void TimelineController::SetLocalTime(float time)
{
    EndHold();
    TimeModifier& modifier = GetTimeModifierComponent();
    // The modifier counts from 0 at the start of its window: with a start of 2, the time 5 becomes
    // 3.
    modifier.SetLocalTime(time - modifier.clampStartTime);
    // The jump itself mustn't count as a wrap in the next update.
    prevIncrements = modifier.GetIncrements();
    if (activeRange && !activeRange->HoldsTime(time))
        CompleteActiveRange();
}

void TimelineController::StartHold(Hold newHold, std::int32_t track)
{
    hold = newHold;
    holdTrack = track;
    TimeModifier& modifier = GetTimeModifierComponent();
    modifier.SetHeld(true);
    modifier.SetAutoUpdate(hold != Hold::End); // At the end it rests: only setting its time moves it, and whoever asks updates it.
}

void TimelineController::EndHold()
{
    if (std::exchange(hold, Hold::None) == Hold::None)
        return;
    TimeModifier& modifier = GetTimeModifierComponent();
    modifier.SetHeld(false);
    // When WhenDisabled calls this, isPlaying is false already: the modifier stays off, and Wake
    // does nothing.
    modifier.SetAutoUpdate(isPlaying);
    Wake();
}

void TimelineController::Wake()
{
    if (isPlaying && updatePlace < 0)
        TimeManager::SetTimelineControllerUpdateState(*this, true);
}

// Asks the listener again while the time is held for an event or a jump. The callbacks end the
// hold themselves if the answer isn't Pause, so the hold gives the result, not what they return.
bool TimelineController::IsWaiting()
{
    // Nobody is left to let it go on.
    if ((hold == Hold::Event && (eventCallback.IsEmpty() || !tracks[holdTrack].thread || !tracks[holdTrack].event)) ||
        (hold == Hold::Jump && (jumpCallback.IsEmpty() || !tracks[holdTrack].jump)))
        EndHold();

    switch (hold) {
    case Hold::None:
        return false;
    case Hold::Event:
        InvokeEventCallback(holdTrack, holdEvent);
        break;
    case Hold::Jump:
        ProcessTimeJump(holdTrack);
        break;
    case Hold::End:
        // A range listener is called from DoUpdate, so with one the update must go on even at the
        // end.
        return rangeCallback.IsEmpty();
    }
    return hold != Hold::None;
}

// Returns true if the caller must stop its walk: the time waits, it was moved, or another update
// has taken over.
bool TimelineController::InvokeEventCallback(std::int32_t track, EventTypes type)
{
    const TimelineEvent* event = tracks[track].event;
    if (!event || !event->HasEvent(type) || eventCallback.IsEmpty())
        return false;
    const std::int32_t update = updateCount;
    const auto answer = eventCallback({{*this, tracks[track].thread}, type});
    // The listener had the timeline updated or disabled, so this walk is over and its track isn't
    // touched again.
    if (updateCount != update)
        return true;

    using ReturnType = TimelineEventCallbackData::ReturnType;
    if (answer == ReturnType::Pause) {
        if (hold == Hold::Event)
            return true;
        // A frame may overshoot the event: on the way from 1.9 to 2.1, the time goes back to a
        // start at 2. This comes before StartHold, since SetLocalTime ends a hold.
        if (type == EventTypes::OnStartTime)
            SetLocalTime(tracks[track].startTime);
        else if (type == EventTypes::OnEndTime)
            SetLocalTime(tracks[track].endTime);
        holdEvent = type;
        StartHold(Hold::Event, track);
        return true;
    }
    if (hold == Hold::Event)
        EndHold();
    if (answer == ReturnType::Restart)
        SetLocalTime(0);
    return answer == ReturnType::TimeModified || IsMoved() || updateCount != update;
}

bool TimelineController::IsJumpRefused(std::int32_t track)
{
    const std::int32_t update = updateCount;
    TimelineJump& jump = *tracks[track].jump;
    const auto answer = jumpCallback({{*this}, jump});
    if (updateCount != update)
        return true;

    using ReturnType = TimelineJumpCallbackData::ReturnType;
    if (answer == ReturnType::Pause) {
        if (hold != Hold::Jump)
            StartHold(Hold::Jump, track);
        return true;
    }
    if (hold == Hold::Jump)
        EndHold();
    // With a listener, a forward jump needs the answer ProcessJump; without one, ProcessTimeJump
    // takes it unasked.
    return answer == ReturnType::IgnoreJump || (answer == ReturnType::Default && jump.jumpType == TimelineJump::JumpType::Forward);
}

void TimelineController::InvokeRangeCallback(TimelineRangeCallbackData::CallbackTypes type)
{
    // activeRange must be set here. A range without a marker has no object to hand over, so it
    // stays silent.
    if (const TimelineRange* marker = activeRange->timelineRange; marker && !rangeCallback.IsEmpty())
        rangeCallback({{*this, marker->GetSceneObject().GetComponent<TimelineThread>()}, type});
}
