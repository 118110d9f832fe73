// How a timeline finds the threads that are active at a time, without looking at all of them in each frame.
#include "timeline/TimelineController.h"

using ClampModes = TimeModifier::ClampModes;
using EventTypes = TimelineEvent::EventTypes;

namespace
{

/// A time that is set so close to an event counts as exactly there.
constexpr float tolerance = 0.001f;
/// More wraps in one update, as after a frame of some seconds, look no different.
constexpr std::int64_t mostSweeps = 100;

int DepthOf(const Transform& transform)
{
    const Transform* parent = transform.GetParent();
    return parent ? DepthOf(*parent) + 1 : 0;
}

} // namespace

void TimelineController::BuildCmdList()
{
    if (std::exchange(isBuilt, true))
        return;
    for (std::size_t i = 0; i < threadAnimations.size(); ++i) {
        const TimelineThreadAnimation& animation = threadAnimations[i];
        if (!animation.threadComponent)
            continue;
        const SceneObject& object = animation.threadComponent->GetSceneObject();
        if (auto* range = object.GetComponent<TimelineRange>()) {
            ranges.push_back({range->identifier, animation.startTime, animation.endTime, range->endAction, range->rangeFlags, range});
            // The marker of a range gets no track and no commands: it is neither animated nor
            // asked about events.
            continue;
        }
        const auto track = static_cast<std::int32_t>(tracks.size());
        auto* jump = object.GetComponent<TimelineJump>();
        if (jump)
            jumps.push_back(track);
        tracks.push_back({.animation = static_cast<std::int32_t>(i),
                          .startTime = animation.startTime,
                          .endTime = animation.endTime,
                          .thread = animation.threadComponent,
                          .event = object.GetComponent<TimelineEvent>(),
                          .jump = jump,
                          .repeatCount = jump ? jump->repeatCount : 0});
        const int depth = DepthOf(object.GetTransform());
        for (const float time : {animation.startTime, animation.endTime})
            commands.push_back({time, depth, animation.threadID, track, time == animation.startTime});
    }
    // At the same time a parent comes before its children, since a child can't be active in the
    // hierarchy until its parent is. A root and its child that both start at 2 are listed, and
    // then animated, in this order.
    std::ranges::stable_sort(commands, {}, [](const Command& each) { return std::tuple(each.time, each.depth, each.threadID); });
}

void TimelineController::CleanupArrays()
{
    // commands, jumps and activeTracks hold indexes into tracks, so they are cleared together with
    // it.
    isBuilt = false;
    tracks.clear();
    commands.clear();
    jumps.clear();
    ranges.clear();
    activeTracks.clear();
}

void TimelineController::Activate(std::int32_t track)
{
    // DecodeCmdListSetTime comes past the same commands again and again; the flag keeps a thread
    // from being listed twice. ProcessThreads takes it back.
    if (!std::exchange(tracks[track].isListed, true))
        activeTracks.push_back(track);
}

bool TimelineController::Walk(const Move& move, float time)
{
    // In 64 bits, the difference of the two counts can't overflow.
    const std::int64_t wraps = std::int64_t{move.increments} - move.incrementsBefore;
    if (wraps == 0 || move.mode <= ClampModes::Clamp)
        return time != prevTime && DecodeCmdList(time, time > prevTime);

    // Every thread in between is shown, if only for a moment.
    const float first = Limit(move.start);
    // At the end itself a thread that ends there is off already, so the turn is just before it.
    // The max keeps a very short window from turning inside out.
    const float last = std::max(first, Limit(JustBefore(move.end)));
    std::int64_t sweeps = std::abs(wraps);
    // 101 sweeps become 1, and 102 become 2: PingPong changes its direction with each sweep, so an
    // odd count must stay odd.
    if (sweeps > mostSweeps)
        sweeps = 2 - sweeps % 2; // The direction at the end stays the same.
    if (move.mode == ClampModes::PingPong) {
        // Even passes run forwards while the local time grows, and backwards while it falls. From
        // pass 0 to 1 it walks to the end, then back to the time; from 0 to -1, to the start, then
        // forwards.
        bool isForward = (move.incrementsBefore % 2 == 0) == (wraps > 0);
        for (; sweeps > 0; --sweeps, isForward = !isForward) {
            const float turn = isForward ? last : first;
            if (DecodeCmdList(turn, isForward) || ProcessThreads(turn))
                return true;
        }
        return DecodeCmdList(time, isForward);
    }
    const bool isForward = wraps > 0;
    const float from = isForward ? first : last;
    const float to = isForward ? last : first;
    // In a window from 0 to 10, a step from 9 to 12 walks to just before 10, is set to 0, and
    // walks on to 2.
    for (; sweeps > 0; --sweeps)
        if (DecodeCmdList(to, isForward) || ProcessThreads(to) || DecodeCmdListSetTime(from) || ProcessThreads(from))
            return true;
    return DecodeCmdList(time, isForward) || (!isForward && DecodeCmdListForward(time));
}

bool TimelineController::DecodeCmdListForward(float time)
{
    const float before = prevTime;
    for (cursor = std::max(cursor, 0); cursor < std::ssize(commands); ++cursor) {
        const auto [commandTime, depth, threadID, track, isStart] = commands[cursor];
        if (time < commandTime)
            break;
        // A thread that is over by this time isn't listed, but its events are still asked about:
        // one from 2 to 2.1, when a frame goes from 1.9 to 2.2.
        if (isStart && time < tracks[track].endTime)
            Activate(track);
        // If a listener pauses here, the time is set to this event; DecodeCmdListSetTime then sees
        // that it stood there already and doesn't ask again.
        prevTime = commandTime;
        // After a change of direction the cursor stands at a command that was carried out.
        if ((!isStart || commandTime > before) && InvokeEventCallback(track, isStart ? EventTypes::OnStartTime : EventTypes::OnEndTime))
            return true;
        const TimelineJump* jump = tracks[track].jump;
        // A forward jump is taken at the start of its thread, another at the end.
        if (jump && (jump->jumpType == TimelineJump::JumpType::Forward) == isStart && ProcessTimeJump(track))
            return true;
    }
    prevTime = time;
    return UpdateTimejumps(time);
}

bool TimelineController::DecodeCmdListBackward(float time)
{
    for (cursor = std::min(cursor, static_cast<std::int32_t>(commands.size()) - 1); cursor >= 0; --cursor) {
        const auto [commandTime, depth, threadID, track, isStart] = commands[cursor];
        // A thread is on at its start but off at its end, so going back to exactly 5 still passes
        // a start at 5, but not an end.
        if (isStart ? commandTime < time : commandTime <= time)
            break;
        if (!isStart && tracks[track].startTime <= time)
            Activate(track);
        prevTime = commandTime;
        if (InvokeEventCallback(track, isStart ? EventTypes::OnStartTime : EventTypes::OnEndTime))
            return true;
    }
    prevTime = time;
    return UpdateTimejumps(time);
}

bool TimelineController::DecodeCmdListSetTime(float time)
{
    for (cursor = 0; cursor < std::ssize(commands) && commands[cursor].time <= time; ++cursor)
        if (commands[cursor].isStart && time < tracks[commands[cursor].track].endTime)
            Activate(commands[cursor].track);

    const float before = std::exchange(prevTime, time);
    const auto isReached = [&](float eventTime) {
        // Set to 1.9995 from 1, the time reaches an event at 2. Coming from 2.0005, it was there
        // already.
        return std::abs(eventTime - time) < tolerance && std::abs(eventTime - before) >= tolerance;
    };
    for (std::int32_t i = 0; i < cursor; ++i) {
        const Track& track = tracks[commands[i].track];
        if (!track.event || !commands[i].isStart || !track.HoldsTime(time))
            continue;
        const float end = track.endTime;
        if ((isReached(track.startTime) && InvokeEventCallback(commands[i].track, EventTypes::OnStartTime)) ||
            (isReached(end) && InvokeEventCallback(commands[i].track, EventTypes::OnEndTime)))
            return true;
    }
    return UpdateTimejumps(time);
}

bool TimelineController::ProcessThreads(float time)
{
    std::erase(activeTracks, -1);
    const std::int32_t update = updateCount;
    bool isChanged = false;
    // Threads that leave are marked with -1 until the next call, and those added meanwhile wait
    // for it, so the places in the list don't shift under the loop.
    const std::size_t count = activeTracks.size();
    for (std::size_t i = 0; i < count; ++i) {
        const std::int32_t index = activeTracks[i];
        TimelineThread* thread = tracks[index].thread;
        const bool wasActive = thread && thread->IsActiveInHierarchy();
        const bool isActive = thread && thread->Animate(time);
        if (updateCount != update)
            return true;
        // A hidden thread stays here: it may be shown again.
        if (!isActive && !(tracks[index].HoldsTime(time) && threadAnimations[tracks[index].animation].isHidden)) {
            tracks[index].isListed = false;
            activeTracks[i] = -1;
        }
        if (thread && thread->IsActiveInHierarchy() != wasActive) {
            isChanged |= InvokeEventCallback(index, wasActive ? EventTypes::OnDisable : EventTypes::OnEnable);
            if (updateCount != update)
                return true;
        }
    }
    return isChanged || IsMoved();
}

bool TimelineController::ProcessTimeJump(std::int32_t track)
{
    const std::int32_t update = updateCount;
    if (!jumpCallback.IsEmpty() && IsJumpRefused(track))
        return updateCount != update || IsMoved();
    const Ref<TimelineJump> jump = tracks[track].jump;
    std::int32_t& repeatCount = tracks[track].repeatCount;
    // A count of 2 goes to 1 and then 0 over two jumps; the third arrival passes on. If the jump's
    // own count is negative, it is loaded anew each time and doesn't run out.
    if (repeatCount == 0) {
        repeatCount = -1; // The next time it begins anew.
        return false;
    }
    repeatCount = repeatCount < 0 ? jump->repeatCount : repeatCount - 1;
    SetLocalTime(jump->jumpType == TimelineJump::JumpType::Forward ? tracks[track].endTime : tracks[track].startTime);
    return true;
}

bool TimelineController::UpdateTimejumps(float time)
{
    if (jumpCallback.IsEmpty())
        return false;
    for (const std::int32_t track : jumps) {
        const TimelineJump* jump = tracks[track].jump;
        // The start itself belongs to the command there. A listener that refused the jump then is
        // asked again in later updates while the time is inside.
        if (jump && jump->jumpType == TimelineJump::JumpType::Forward && tracks[track].startTime < time && time < tracks[track].endTime &&
            ProcessTimeJump(track))
            return true;
    }
    return false;
}

void TimelineController::ResetTimeJumps(float time)
{
    for (const std::int32_t track : jumps)
        if (const TimelineJump* jump = tracks[track].jump; jump && !tracks[track].HoldsTime(time))
            tracks[track].repeatCount = jump->repeatCount;
}
