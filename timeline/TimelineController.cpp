/*
 * Runs a timeline from its creation to its return to the pool, and in its updates brings the
 * threads to the time of its TimeModifier. DoUpdate first settles a wait and the active range,
 * then works out the move, walks the commands up to the new time and animates the listed threads,
 * over again while listeners move the time. updateCount goes up with each update and each switch
 * on or off; if it has changed after a callback, the running update must stop. The walk needs
 * BuildCmdList, which WhenEnabled calls.
 */
#include "timeline/TimelineController.h"

#include "core/Helper.h"
#include "core/ObjectPoolManager.h"
#include "timeline/TimeManager.h"

namespace
{

using ClampModes = TimeModifier::ClampModes;
using UpdateMethods = TimeModifier::UpdateMethods;

/// So often listeners may move the time within one update. What comes then waits for the next.
constexpr int mostChanges = 10;

} // namespace

// ---- Threads

std::int32_t TimelineController::GetThreadAnimationIndex(std::int32_t threadID) const
{
    const auto found = std::ranges::find(threadAnimations, threadID, &TimelineThreadAnimation::threadID);
    return found == threadAnimations.end() ? -1 : static_cast<std::int32_t>(found - threadAnimations.begin());
}

std::int32_t TimelineController::ValidateThreadID(TimelineThread& thread)
{
    const std::int32_t index = GetThreadAnimationIndex(thread.threadID);
    if (index >= 0 && threadAnimations[index].threadComponent == &thread)
        return index;
    TimelineThreadAnimation animation;
    // The ID belongs to another thread, as after an object was copied: this one gets a copy of
    // that animation, under a new ID.
    if (index >= 0) {
        animation = threadAnimations[index].DeepClone(thread);
    } else {
        animation.startTime = startTime;
        animation.endTime = endTime;
    }
    animation.threadComponent = &thread;
    animation.threadID = thread.threadID = GetNextFreeThreadID();
    // Added at the end, since tracks hold indexes into this list.
    threadAnimations.push_back(std::move(animation));
    return static_cast<std::int32_t>(threadAnimations.size()) - 1;
}

std::int32_t TimelineController::GetNextFreeThreadID()
{
    // With the counter at 3 and an ID of 7 in use, it gives 8, and the counter goes to 9.
    std::int32_t id = nextFreeThreadID;
    for (const TimelineThreadAnimation& animation : threadAnimations)
        id = std::max(id, animation.threadID + 1);
    nextFreeThreadID = id + 1;
    return id;
}

void TimelineController::DisableThreads()
{
    // Goes through a copy, as switching a thread off may change the list.
    for (const std::int32_t track : std::vector(activeTracks))
        if (TimelineThread* thread = track < 0 ? nullptr : tracks[track].thread.Get())
            thread->SetEnabled(false);
}

void TimelineController::UpdateThreads()
{
    areThreadsChanged = true;
    Wake();
}

void TimelineController::SwitchThreadsOff()
{
    for (std::size_t i = 0; i < threadAnimations.size(); ++i)
        if (TimelineThread* thread = threadAnimations[i].threadComponent; thread && thread->GetSceneObject().IsActiveSelf())
            thread->SetIsLocalActive(false);
}

// ---- Life

TimeModifier& TimelineController::GetTimeModifierComponent()
{
    if (!timeModifier) {
        timeModifier = &Helper::GetOrAddComponent<TimeModifier>(GetSceneObject());
        // The window is written when the modifier is first looked up, not in later calls.
        timeModifier->clampStartTime = startTime;
        timeModifier->clampEndTime = endTime;
    }
    return *timeModifier;
}

void TimelineController::WhenCreated()
{
    GetTimeModifierComponent();
    SwitchThreadsOff();
}

void TimelineController::WhenEnabled()
{
    ++updateCount;
    isPlaying = true;
    // Lies away from 0, so that an event there counts as newly reached in the first update, which
    // takes the time as set.
    prevTime = -1;
    prevIncrements = 0;
    BuildCmdList();
    SwitchThreadsOff();

    TimeManager::SetTimelineControllerUpdateState(*this, true);
    GetTimeModifierComponent().SetAutoUpdate(true);
    GetTimeModifierComponent().SetUpdateMethod(UpdateMethods::SetLocal);
    if (const TimelineRange* range = activeRange ? nullptr : GetDefaultRange())
        PlayRange(range->identifier);
    if (forceUpdateOnEnable)
        DoUpdate();
}

void TimelineController::WhenDisabled()
{
    ++updateCount;
    // Must come before EndHold, which would otherwise switch the modifier on again and wake the
    // timeline.
    isPlaying = false;
    TimeManager::SetTimelineControllerUpdateState(*this, false);
    GetTimeModifierComponent().SetAutoUpdate(false);
    EndHold();
    activeRange = nullptr;
    for (const std::int32_t track : std::exchange(activeTracks, {})) {
        if (track < 0)
            continue;
        tracks[track].isListed = false;
        if (TimelineThread* thread = tracks[track].thread)
            thread->SetIsLocalActive(false);
    }
}

void TimelineController::PoolObject_OnDestroy()
{
    CleanupArrays();
    activeRange = nullptr;
    defaultRange = nullptr;
    threadCallback.Clear();
    eventCallback.Clear();
    jumpCallback.Clear();
    rangeCallback.Clear();
}

// ---- Updates

void TimelineController::DoUpdate()
{
    if (!isPlaying)
        return;
    const std::int32_t update = ++updateCount;
    if (hold == Hold::End && !areThreadsChanged && rangeCallback.IsEmpty() && timeModifier &&
        timeModifier->GetUpdateMethod() != UpdateMethods::SetLocal)
        return TimeManager::SetTimelineControllerUpdateState(*this, false); // It rests, as most do, until somebody wakes it.

    const auto isOver = [&] { return updateCount != update; }; // A listener disabled it, or had it updated meanwhile.

    const bool isWaiting = IsWaiting();
    if (isOver())
        return;
    TimeModifier& modifier = GetTimeModifierComponent();
    if (isWaiting && !IsMoved()) {
        // While it waits, threads may still be shown or hidden, at the time where it stands.
        const bool isChanged = std::exchange(areThreadsChanged, false) && ProcessThreads(prevTime);
        if (isOver() || (!isChanged && hold != Hold::None))
            return;
    }
    modifier.CalculateValues();
    // The mark that the time was set stays, for the first update after the delay.
    if (modifier.IsDelayed())
        return;
    if (activeRange && !IsMoved()) {
        UpdateRange(modifier);
        if (isOver())
            return;
    }

    // Read before the mark is taken away. From here on, IsMoved tells of listeners that move the
    // time during this update.
    const bool isSet = IsMoved();
    modifier.SetUpdateMethod(UpdateMethods::Update);
    const Move move = isSet ? Move{.time = modifier.GetTime(), .mode = modifier.GetClampMode()} : FindMove(modifier);
    // Just before the end, an active range still decides what follows.
    const bool isInRange = activeRange && activeRange->HoldsTime(move.time) && move.time < endTime;
    if (move.time > Limit(endTime) && !isInRange && modifier.GetClampMode() <= ClampModes::Clamp && ProcessOnEndAction())
        return;

    float time = Limit(move.time);
    // If the walk was stopped, the threads aren't animated at the old time; the loop below does it
    // at the new one.
    bool isChanged = (isSet ? DecodeCmdListSetTime(time) : Walk(move, time)) || ProcessThreads(time);
    // The modifier doesn't know the range's window, so its time is put back: in a loop from 2 to
    // 4, 4.5 becomes 2.5. That is no move by a listener, hence Update.
    if (!isChanged && move.isOutside) {
        modifier.SetLocalTime((modifier.GetClampMode() <= ClampModes::Clamp ? move.time : time) - modifier.clampStartTime);
        modifier.SetUpdateMethod(UpdateMethods::Update);
    }
    for (int changes = 0; isChanged && !isOver() && changes < mostChanges; ++changes) {
        modifier.SetUpdateMethod(UpdateMethods::Update);
        time = Limit(modifier.GetTime());
        isChanged = DecodeCmdListSetTime(time) || ProcessThreads(time);
    }
    if (isOver())
        return;
    areThreadsChanged = false;
    prevIncrements = modifier.GetIncrements();
    ResetTimeJumps(time);
}

void TimelineController::UpdateRange(const TimeModifier& modifier)
{
    InvokeRangeCallback(TimelineRangeCallbackData::CallbackTypes::OnUpdate);
    // Ranges that pause or loop don't end here; FindMove keeps the time inside them.
    if (!activeRange || activeRange->endAction != EndAction::Continue || IsMoved() ||
        activeRange->HoldsTime(modifier.clampStartTime + modifier.GetLocalTime()))
        return;
    const TimelineRange* completed = activeRange->timelineRange;
    // Read first, as completing the range can change activeRange. If a listener then starts
    // another range or disables the timeline, the next one isn't played.
    const Ref<TimelineRange> next = completed ? completed->endPlayRange : nullptr;
    CompleteActiveRange();
    if (const TimelineRangeEntry* range = next && isPlaying && !activeRange ? GetTimelineRangeEntry(*next) : nullptr) {
        PlayRange(*range, range->endAction);
        defaultRange = next;
    }
}

TimelineController::Move TimelineController::FindMove(const TimeModifier& modifier)
{
    if (!activeRange || activeRange->endAction == EndAction::Continue)
        return {.time = modifier.GetTime(),
                .mode = modifier.GetClampMode(),
                .start = modifier.clampStartTime,
                .end = modifier.clampEndTime,
                .incrementsBefore = prevIncrements,
                .increments = modifier.GetIncrements()};

    // The modifier's own window doesn't count.
    const float start = activeRange->startTime;
    const float end = activeRange->endTime;
    const ClampModes mode = activeRange->endAction == EndAction::Pause ? ClampModes::Clamp : ClampModes::Loop;
    const float wanted = modifier.clampStartTime + modifier.GetLocalTime();
    const auto [time, increments] = TimeModifier::DecodeTime(start, end, mode, wanted - start);
    // It stops when moving outwards: in a range from 2 to 4, at 4.2 coming from 3.9, but not when
    // running back from 5.
    if (mode == ClampModes::Clamp && ((wanted > end && wanted > prevTime) || (wanted < start && wanted < prevTime)))
        StartHold(Hold::End);
    // incrementsBefore is left out: DoUpdate puts the time back into the range after such a move,
    // so the passes count from there.
    return {.time = time,
            .mode = mode,
            .start = start,
            .end = end,
            .increments = increments,
            .isOutside = wanted < start || wanted > end || increments != 0};
}

bool TimelineController::ProcessOnEndAction()
{
    switch (onEndAction) {
    case OnEndActionType::Pause:
        // With such a listener the time isn't held, and the updates go on.
        if (eventCallback.IsEmpty() && rangeCallback.IsEmpty())
            StartHold(Hold::End);
        return false;
    case OnEndActionType::Destroy:
        ObjectPoolManager::Destroy(&GetSceneObject());
        return true;
    case OnEndActionType::Disable:
        GetSceneObject().SetActive(false);
        return true;
    case OnEndActionType::none:
        return false;
    }
    return false;
}

// 10 gives 9.9999. Near 10000, neighbouring floats lie about 0.001 apart, so there the next lower
// one is taken.
float TimelineController::JustBefore(float time)
{
    return std::min(time - 0.0001f, std::nextafter(time, -1.f)); // Late in a long timeline, the difference alone would vanish.
}

float TimelineController::Limit(float time) const
{
    // Stops short of the end, so that threads which end with the timeline are still on at its last
    // moment.
    return std::max(std::min(time, JustBefore(endTime)), startTime);
}

#include "timeline/TimelineController.described.h"
