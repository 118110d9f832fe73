// TimelineMarkers.h: components beside a TimelineThread that give its span a meaning.
#pragma once

#include "engine/Component.h"

/// The span can be played by name. The thread's own object is then not animated.
class TimelineRange final : public Component
{
    REFLECTED_OBJECT(TimelineRange)

public:
    /// What happens at the end.
    enum class EndAction : std::uint8_t {
        Continue, ///< the range is complete, and the time goes on
        Pause,
        Loop
    };
    enum class RangeFlags : std::uint8_t { None, RandomStartTime };

    std::string identifier;
    EndAction endAction = EndAction::Loop;
    RangeFlags rangeFlags = RangeFlags::None;
    Ref<TimelineRange> endPlayRange; ///< played once this one is complete

    /// Names it after its thread.
    void AssignUniqueIdentifier();
};

/// The timeline's listeners are told what happens to the thread.
class TimelineEvent final : public Component
{
    REFLECTED_OBJECT(TimelineEvent)

public:
    enum class EventTypes {
        OnEnable,    ///< the object became active
        OnDisable,   ///< and inactive
        OnStartTime, ///< the time crossed the beginning of the span, in any direction
        OnEndTime,   ///< and its end
        totalTypes
    };
    enum class EventTypesMask { None, OnEnable = 1, OnDisable = 2, OnStartTime = 4, OnEndTime = 8 };

    EventTypesMask eventType = EventTypesMask::None;
    std::string eventDataComponentType; ///< a class of which this object has a component, with more about the event

    bool HasEvent(EventTypes type) const { return static_cast<int>(eventType) >> static_cast<int>(type) & 1; }
    /// Null if there is none.
    Component* GetEventDataComponent() const;
};

/// The time leaves the span by its start once it reaches the end, or skips the span.
class TimelineJump final : public Component
{
    REFLECTED_OBJECT(TimelineJump)

public:
    enum class JumpType { Backward, Forward };

    JumpType jumpType = JumpType::Backward;
    std::int32_t repeatCount = 0;      ///< how often it jumps before the time may pass: a negative one never lets it
    std::string jumpDataComponentType; ///< as in TimelineEvent

    Component* GetJumpDataComponent() const;
};

/// Names an event for those who listen to several.
class TimelineEventData final : public Component
{
    REFLECTED_OBJECT(TimelineEventData)

public:
    std::string eventID;
};
