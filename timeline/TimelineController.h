// TimelineController.h: plays a timeline.
#pragma once

#include <optional>

#include "timeline/TimelineAnimation.h"
#include "timeline/TimelineCallbacks.h"
#include "timeline/TimelineThread.h"

/// A part of the timeline that can be played by name.
struct TimelineRangeEntry {
    std::string identifier;
    float startTime;
    float endTime;
    TimelineRange::EndAction endAction;
    TimelineRange::RangeFlags rangeFlags = TimelineRange::RangeFlags::None;
    Ref<TimelineRange> timelineRange = {}; ///< only listeners of ranges that have a marker are told about them

    bool HoldsTime(float time) const { return startTime <= time && time < endTime; }
};

/// Each thread below it is active for a span of the timeline, and is animated meanwhile. Spans with a marker are events, jumps, or ranges
/// that can be played by name (see TimelineMarkers.h). All times are in seconds.
///
/// It is updated by the time manager while it is enabled. Its time is that of a TimeModifier on the same object, which it adds if there is
/// none, and which can make it slower, or run from the end to the start. Listeners may do anything to it at any time.
///
/// One that has ended stays at its end when its object is switched on again. Who shows it once more calls SetLocalTime(0) before.
class TimelineController final : public Component, public IPoolRecycleable
{
    REFLECTED_OBJECT(TimelineController)

public:
    enum class OnEndActionType : std::uint8_t {
        Pause,   ///< unless somebody listens to events or ranges
        Destroy, ///< or back into the pool
        Disable,
        none
    };
    using EndAction = TimelineRange::EndAction;
    using RangeFlags = TimelineRange::RangeFlags;

    std::int32_t TimelineVersion = 0; ///< of the author's tool; only kept
    float startTime = 0;
    float endTime = 30;
    std::string defaultRangeIdentifer; ///< played whenever the timeline is enabled. Files spell it so
    OnEndActionType onEndAction = OnEndActionType::Pause;
    std::int32_t nextFreeThreadID = 1;
    std::vector<TimelineThreadAnimation> threadAnimations; ///< in no particular order

    TRANSIENT bool forceUpdateOnEnable = false; ///< it then shows itself at once, and not with the next frame

    // ---- Listeners. The last one's answer counts. A pool forgets them when it takes the timeline back.

    TRANSIENT Event<bool(const TimelineThreadCallbackData&)> threadCallback;
    TRANSIENT Event<TimelineEventCallbackData::ReturnType(const TimelineEventCallbackData&)> eventCallback;
    TRANSIENT Event<TimelineJumpCallbackData::ReturnType(const TimelineJumpCallbackData&)> jumpCallback;
    TRANSIENT Event<void(const TimelineRangeCallbackData&)> rangeCallback;
    /// The same listeners as the other timeline has, except for threads.
    void CopyDelegates(const TimelineController& source);

    // ---- Time

    /// As it is shown, or will be with the next update.
    float GetTime() { return GetTimeModifierComponent().GetTime(); }
    void SetTime(float time) { SetLocalTime(time); }
    /// Playing goes on there, whatever it waited for. Outside the active range, that is complete.
    void SetLocalTime(float time);
    /// Whether it has come to an end, or waits for a listener.
    bool IsEndPaused() const { return hold != Hold::None; }
    TimeModifier& GetTimeModifierComponent();

    // ---- Ranges. These also work before the object is active: the range then begins when it becomes so.

    /// From its start. Of several with the name, the first. False, and nothing changes, if there is none. An update shows it at once.
    bool PlayRange(std::string_view identifier, bool forceUpdate = false);
    bool PlayRange(std::string_view identifier, EndAction endAction, bool forceUpdate = false);
    void PlayRange(float startTime, float endTime, EndAction endAction, RangeFlags rangeFlags = RangeFlags::None, bool forceUpdate = false);
    void PlayRange(const TimelineRangeEntry& range, EndAction endAction, bool forceUpdate = false);
    /// Null if the whole timeline plays. It is a copy, of which only the end action can change.
    const TimelineRangeEntry* GetActiveRange() const { return activeRange.get(); }
    void SetActiveRangeEndAction(EndAction endAction);

    void AddRange(std::string identifier, float startTime, float endTime, EndAction endAction, RangeFlags rangeFlags = RangeFlags::None);
    /// Null if there is none.
    TimelineRangeEntry* GetTimelineRangeEntry(std::string_view identifier);
    TimelineRangeEntry* GetTimelineRangeEntry(const TimelineRange& range);
    /// Whether the time has reached the end of the range.
    bool RangeComplete(std::string_view identifier);
    float RangeLength(std::string_view identifier);
    /// Start and end: 0 and 1 if there is no such range.
    std::pair<float, float> RangeTimes(std::string_view identifier);

    // They play the range from there, and do nothing if there is none.
    void SetToEndOfRange(std::string_view identifier) { SetNormalisedRangeTime(identifier, 1); }
    /// From 0 at the start to 1 shortly before the end.
    void SetNormalisedRangeTime(std::string_view identifier, float time);

    /// Played whenever the timeline is enabled and no range is active yet.
    TimelineRange* GetDefaultRange();
    void SetDefaultRange(TimelineRange* range);
    float DefaultStartTime();

    // ---- Threads

    /// -1 if there is none.
    std::int32_t GetThreadAnimationIndex(std::int32_t threadID) const;
    /// Gives the thread an animation if there is none under its number, or a copy if it belongs to another thread. Returns the index.
    std::int32_t ValidateThreadID(TimelineThread& thread);
    /// A thread was hidden or shown, or one who listens to ranges has come: the next update looks, even if the time stands still.
    void UpdateThreads();
    /// Their objects stay as they are.
    void DisableThreads();

    /// One frame. Whoever calls it himself shows what he has changed at once.
    void DoUpdate();

    void WhenCreated() override;
    void WhenEnabled() override;
    void WhenDisabled() override;
    void PoolObject_OnDestroy() override;

private:
    template<class T>
    friend class UpdateList;

    /// What it waits for, while its time stands still.
    enum class Hold : std::uint8_t {
        None,
        Event, ///< a listener of events to let it go on
        Jump,  ///< or one of jumps
        End    ///< to be played again
    };
    /// A thread that isn't a range.
    struct Track {
        std::int32_t animation; ///< index
        float startTime;
        float endTime;
        Ref<TimelineThread> thread;
        Ref<TimelineEvent> event;     ///< null for most
        Ref<TimelineJump> jump;       ///< the same
        std::int32_t repeatCount = 0; ///< of the jumps that are left
        bool isListed = false;        ///< in activeTracks

        bool HoldsTime(float time) const { return startTime <= time && time < endTime; }
    };
    /// The start or the end of a thread.
    struct Command {
        float time;
        int depth; ///< of the object: a parent comes first
        std::int32_t threadID;
        std::int32_t track;
        bool isStart;
    };
    /// How the time has moved since the last update.
    struct Move {
        float time;
        TimeModifier::ClampModes mode;
        float start = 0; ///< of the window in which it moves
        float end = 0;
        std::int32_t incrementsBefore = 0;
        std::int32_t increments = 0;
        bool isOutside = false; ///< the modifier has left the active range, and must go back
    };

    // ---- TimelineController.cpp: threads and updates

    std::int32_t GetNextFreeThreadID();
    void SwitchThreadsOff();
    /// Tells the listeners, who may do anything, and goes on to the next range if this one is complete.
    void UpdateRange(const TimeModifier& modifier);
    Move FindMove(const TimeModifier& modifier);
    bool ProcessOnEndAction();
    /// At the very end of a span, its threads aren't active any more.
    static float JustBefore(float time);
    /// The nearest time that can be shown.
    float Limit(float time) const;

    // ---- TimelineCommands.cpp: going through the threads. What returns a bool is true once something has changed the time.

    void BuildCmdList();
    void CleanupArrays();
    void Activate(std::int32_t track);
    bool Walk(const Move& move, float time);
    bool DecodeCmdList(float time, bool isForward) { return isForward ? DecodeCmdListForward(time) : DecodeCmdListBackward(time); }
    bool DecodeCmdListForward(float time);
    bool DecodeCmdListBackward(float time);
    bool DecodeCmdListSetTime(float time);
    bool ProcessThreads(float time);
    bool ProcessTimeJump(std::int32_t track);
    bool UpdateTimejumps(float time);
    void ResetTimeJumps(float time);

    // ---- TimelineCallbacks.cpp: asking listeners, and waiting for them

    /// Whether somebody has set a time that isn't shown yet.
    bool IsMoved() { return GetTimeModifierComponent().GetUpdateMethod() == TimeModifier::UpdateMethods::SetLocal; }
    void StartHold(Hold newHold, std::int32_t track = -1);
    void EndHold();
    /// It is updated again, if it has rested at its end.
    void Wake();
    /// Asks again. True if it still waits.
    bool IsWaiting();
    bool InvokeEventCallback(std::int32_t track, TimelineEvent::EventTypes type);
    bool IsJumpRefused(std::int32_t track);
    void InvokeRangeCallback(TimelineRangeCallbackData::CallbackTypes type);

    // ---- TimelineRanges.cpp

    /// Tells the listeners. None is active then, unless one of them has played another.
    void CompleteActiveRange();

    Ref<TimeModifier> timeModifier;
    std::int32_t updatePlace = -1; ///< see UpdateList
    std::int32_t updateCount = 0;  ///< changes when an update begins, and when the timeline is enabled or disabled
    bool isPlaying = false;        ///< while it is enabled
    bool areThreadsChanged = false;

    bool isBuilt = false; ///< the next four, from threadAnimations
    std::vector<Track> tracks;
    std::vector<Command> commands; ///< by time
    std::vector<std::int32_t> jumps;
    std::vector<TimelineRangeEntry> ranges;

    std::vector<std::int32_t> activeTracks; ///< -1 for those that have just ended
    std::int32_t cursor = 0;                ///< the next command when the time goes on
    float prevTime = -1;                    ///< up to where commands were carried out
    std::int32_t prevIncrements = 0;

    Hold hold = Hold::None;
    std::int32_t holdTrack = -1; ///< whose event or jump it is
    TimelineEvent::EventTypes holdEvent = TimelineEvent::EventTypes::OnEnable;

    std::shared_ptr<TimelineRangeEntry> activeRange;
    bool isRangeComplete = false; ///< the listeners know it
    Ref<TimelineRange> defaultRange;
};
