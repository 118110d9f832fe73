// TimelineController.h: plays a timeline.
#pragma once

#include "timeline/TimelineAnimation.h"
#include "timeline/TimelineCallbacks.h"
#include "timeline/TimelineThread.h"

/// Each thread below it is active for a span of the timeline, and is animated meanwhile. Spans with a marker are events, jumps, or ranges
/// that can be played by name (see TimelineMarkers.h). All times are in seconds.
class TimelineController final : public Component, public IPoolRecycleable
{
    REFLECTED_OBJECT(TimelineController)

public:
    enum class OnEndActionType : std::uint8_t {
        Pause,
        Destroy, ///< or back into the pool
        Disable,
        none
    };

    std::int32_t TimelineVersion = 0; ///< of the author's tool; only kept
    float startTime = 0;
    float endTime = 30;
    std::string defaultRangeIdentifer; ///< played whenever the timeline is enabled. Files spell it so
    OnEndActionType onEndAction = OnEndActionType::Pause;
    std::int32_t nextFreeThreadID = 1;
    std::vector<TimelineThreadAnimation> threadAnimations; ///< in no particular order

    // Who listens. The last listener's answer counts.
    TRANSIENT Event<bool(const TimelineThreadCallbackData&)> threadCallback;
    TRANSIENT Event<TimelineEventCallbackData::ReturnType(const TimelineEventCallbackData&)> eventCallback;
    TRANSIENT Event<TimelineJumpCallbackData::ReturnType(const TimelineJumpCallbackData&)> jumpCallback;
    TRANSIENT Event<void(const TimelineRangeCallbackData&)> rangeCallback;
    /// The same listeners as the other timeline has, except for threads.
    void CopyDelegates(const TimelineController& source);

    /// -1 if there is none.
    std::int32_t GetThreadAnimationIndex(std::int32_t threadID) const;
    /// Gives the thread an animation if there is none under its number, or a copy if it belongs to another thread. Returns the index.
    std::int32_t ValidateThreadID(TimelineThread& thread);

    /// One frame. The time manager calls this.
    void DoUpdate() {}

private:
    template<class T>
    friend class UpdateList;

    std::int32_t GetNextFreeThreadID();

    TRANSIENT std::int32_t updatePlace = -1; ///< see UpdateList
};
