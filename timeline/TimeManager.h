// TimeManager.h: moves all timelines and time modifiers, by a clock that it reads once per frame.
#pragma once

#include "core/Singletons.h"

class TimelineController;
class TimeModifier;

/// In each frame the timelines come first, then the time modifiers, then it reads the clock: they all move by the length of the frame
/// before.
class TimeManager : public MonoSingletonAuto<TimeManager>
{
    REFLECTED_OBJECT(TimeManager)

public:
    /// Before the components that look at what it moves, and after input and the interface, which decide what moves.
    static constexpr int frameOrder = -100;

    static inline Global<float> maximumDeltaTime = 1 / 15.f; ///< see TimeModifier::DeltaTimeModes::Clamp

    // As of the last reading, in seconds.
    static float GetTime() { return baseTime; }
    static float GetDeltaTime() { return baseDeltaTime; }
    static float GetRealtimeDeltaTime() { return realtimeDeltaTime; }
    static std::int32_t GetFrameCount() { return frameCount; }
    /// How long ago the device was switched on, in microseconds; the same throughout a frame.
    static std::int64_t SystemUptime();

    /// Above all others. Null only while the program quits.
    static TimeModifier* RootTimeModifier();

    /// Whether it is updated in each frame. It must leave before it ends.
    static void SetTimeModifierUpdateState(TimeModifier& modifier, bool isUpdated);
    static void SetTimelineControllerUpdateState(TimelineController& timeline, bool isUpdated);

    void WhenCreated() override { RootTimeModifier(); }
    void WhenStarted() override;
    void EachFrame() override;
    void WhenPaused(bool paused) override;

private:
    static inline Global<float> baseTime = 0;
    static inline Global<float> baseDeltaTime = 0;
    static inline Global<float> realtimeDeltaTime = 0;
    static inline Global<double> realTimePreviousTime = 0;
    static inline Global<std::int32_t> frameCount = 0;
    static inline Global<std::int64_t> systemUpTime = 0; ///< 0 until somebody asks in this frame
    static inline Global<bool> pausedState = false;      ///< the player has left the program
};
