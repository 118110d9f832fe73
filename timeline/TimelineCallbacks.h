// TimelineCallbacks.h: what a timeline asks its listeners, and what they can answer.
#pragma once

#include "engine/Callback.h"
#include "timeline/TimelineMarkers.h"

class TimelineController;
class TimelineThread;

struct TimelineCallbackData {
    TimelineController& timeline;
    TimelineThread* thread = nullptr; ///< null for jumps
};

/// The thread is about to switch. The answer false keeps it as it is, for this update.
struct TimelineThreadCallbackData : TimelineCallbackData {
    enum class CallbackTypes : std::uint8_t { OnEnable, OnDisable };
    CallbackTypes callbackType;
};

struct TimelineEventCallbackData : TimelineCallbackData {
    enum class ReturnType {
        Continue,
        Pause,        ///< the time waits here, and the listener is asked again in each frame
        TimeModified, ///< the listener has moved the time
        Restart       ///< the time goes to 0
    };
    TimelineEvent::EventTypes eventType;

    /// The marker, on whose object more can stand about the event.
    TimelineEvent* GetTimelineEvent() const;
};

struct TimelineJumpCallbackData : TimelineCallbackData {
    enum class ReturnType {
        Default, ///< takes a jump backward, but none forward
        ProcessJump,
        IgnoreJump,
        Pause ///< the time waits here, and the listener is asked again in each frame
    };
    TimelineJump& timelineJump;
};

struct TimelineRangeCallbackData : TimelineCallbackData {
    enum class CallbackTypes { OnUpdate, OnComplete };
    CallbackTypes callbackType;
};
