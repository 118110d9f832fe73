/*
 * Looks up ranges by name or marker and plays them. The overloads of PlayRange end in the one that
 * takes an entry, which makes a private copy the active range and then moves the time to its
 * start. CompleteActiveRange later tells the listeners and drops that copy, unless they have put
 * another in its place. Lookups call BuildCmdList before they search the list.
 */
#include "core/Rand.h"
#include "timeline/TimelineController.h"

namespace
{

/// How far before its end a range is "at its end", so that it's still being played.
constexpr float endDistance = 1 / 30.f;

} // namespace

bool TimelineController::PlayRange(std::string_view identifier, bool forceUpdate)
{
    const TimelineRangeEntry* range = GetTimelineRangeEntry(identifier);
    if (range)
        PlayRange(*range, range->endAction, forceUpdate);
    return range;
}

bool TimelineController::PlayRange(std::string_view identifier, EndAction endAction, bool forceUpdate)
{
    const TimelineRangeEntry* range = GetTimelineRangeEntry(identifier);
    if (range)
        PlayRange(*range, endAction, forceUpdate);
    return range;
}

void TimelineController::PlayRange(float rangeStart, float rangeEnd, EndAction endAction, RangeFlags rangeFlags, bool forceUpdate)
{
    PlayRange({"<no name>", rangeStart, rangeEnd, endAction, rangeFlags}, endAction, forceUpdate);
}

// A start before the timeline's own is raised to it: with startTime 2, a range from 1 to 5 plays
// from 2. The end isn't limited here.
void TimelineController::PlayRange(const TimelineRangeEntry& range, EndAction endAction, bool forceUpdate)
{
    const auto played = std::make_shared<TimelineRangeEntry>(range);
    played->startTime = std::max(played->startTime, startTime);
    played->endAction = endAction;
    activeRange = played;
    isRangeComplete = false;
    float time = played->startTime;
    // The end itself no longer belongs to the range, so a random time that falls on it is moved
    // just before it.
    if (played->rangeFlags == RangeFlags::RandomStartTime)
        time = std::min(Rand::RandomFastFloat(time, played->endTime), JustBefore(played->endTime));
    // The range must be active by now, because a time outside the active range would complete it.
    SetLocalTime(time);
    if (forceUpdate)
        DoUpdate();
}

void TimelineController::SetActiveRangeEndAction(EndAction endAction)
{
    if (activeRange)
        activeRange->endAction = endAction;
}

void TimelineController::CompleteActiveRange()
{
    // The flag is set before the listeners are called, so a call that comes back here through them
    // doesn't tell them twice.
    if (std::exchange(isRangeComplete, true))
        return; // A listener has moved the time.
    const auto completed = activeRange;
    InvokeRangeCallback(TimelineRangeCallbackData::CallbackTypes::OnComplete);
    // PlayRange makes a new copy each time, so even the same range, played again by a listener,
    // differs from the completed one and stays active.
    if (activeRange == completed)
        activeRange = nullptr;
}

void TimelineController::AddRange(std::string identifier, float rangeStart, float rangeEnd, EndAction endAction, RangeFlags rangeFlags)
{
    BuildCmdList();
    // Growing the vector can invalidate pointers that GetTimelineRangeEntry has returned.
    ranges.push_back({std::move(identifier), rangeStart, rangeEnd, endAction, rangeFlags});
}

TimelineRangeEntry* TimelineController::GetTimelineRangeEntry(std::string_view identifier)
{
    BuildCmdList();
    const auto found = std::ranges::find(ranges, identifier, &TimelineRangeEntry::identifier);
    return found == ranges.end() ? nullptr : &*found;
}

TimelineRangeEntry* TimelineController::GetTimelineRangeEntry(const TimelineRange& range)
{
    BuildCmdList();
    const auto found = std::ranges::find(ranges, &range, [](const TimelineRangeEntry& each) { return each.timelineRange.Get(); });
    return found == ranges.end() ? nullptr : &*found;
}

bool TimelineController::RangeComplete(std::string_view identifier)
{
    const TimelineRangeEntry* range = GetTimelineRangeEntry(identifier);
    // Looks at the time alone: a range that was skipped counts too once the time is past it.
    return range && GetTime() >= range->endTime;
}

float TimelineController::RangeLength(std::string_view identifier)
{
    const TimelineRangeEntry* range = GetTimelineRangeEntry(identifier);
    return range ? range->endTime - range->startTime : 0;
}

std::pair<float, float> TimelineController::RangeTimes(std::string_view identifier)
{
    const TimelineRangeEntry* range = GetTimelineRangeEntry(identifier);
    return range ? std::pair(range->startTime, range->endTime) : std::pair(0.f, 1.f);
}

void TimelineController::SetNormalisedRangeTime(std::string_view identifier, float time)
{
    const TimelineRangeEntry* range = GetTimelineRangeEntry(identifier);
    if (!range)
        return;
    // For a range from 2 to 4, 0.5 gives about 2.98 and 1 gives about 3.97, which is still inside.
    const float newTime = std::lerp(range->startTime, range->endTime - endDistance, time);
    PlayRange(*range, range->endAction);
    // Replaces the start, possibly a random one, that PlayRange has just set.
    SetLocalTime(newTime);
}

TimelineRange* TimelineController::GetDefaultRange()
{
    // A range from AddRange has no marker, so its name leads to null here.
    if (!defaultRange && !defaultRangeIdentifer.empty())
        if (const TimelineRangeEntry* range = GetTimelineRangeEntry(defaultRangeIdentifer))
            defaultRange = range->timelineRange;
    return defaultRange;
}

void TimelineController::SetDefaultRange(TimelineRange* range)
{
    defaultRange = range;
    // Choosing a default also plays it at once, and its name is kept only if the timeline has such
    // a range.
    if (!range)
        defaultRangeIdentifer.clear();
    else if (PlayRange(range->identifier))
        defaultRangeIdentifer = range->identifier;
}

float TimelineController::DefaultStartTime()
{
    const TimelineRange* range = GetDefaultRange();
    const TimelineRangeEntry* entry = range ? GetTimelineRangeEntry(*range) : nullptr;
    return entry ? entry->startTime : 0;
}
