#include "timeline/TimelineController.h"

void TimelineController::CopyDelegates(const TimelineController& source)
{
    eventCallback = source.eventCallback;
    jumpCallback = source.jumpCallback;
    rangeCallback = source.rangeCallback;
}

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
    if (index >= 0) {
        animation = threadAnimations[index].DeepClone(thread);
    } else {
        animation.startTime = startTime;
        animation.endTime = endTime;
    }
    animation.threadComponent = &thread;
    animation.threadID = thread.threadID = GetNextFreeThreadID();
    threadAnimations.push_back(std::move(animation));
    return static_cast<std::int32_t>(threadAnimations.size()) - 1;
}

std::int32_t TimelineController::GetNextFreeThreadID()
{
    std::int32_t id = nextFreeThreadID;
    for (const TimelineThreadAnimation& animation : threadAnimations)
        id = std::max(id, animation.threadID + 1);
    nextFreeThreadID = id + 1;
    return id;
}

#include "timeline/TimelineController.described.h"
