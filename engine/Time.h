// Time.h: the clocks of the frame loop.
#pragma once

#include <cstdint>

/// All in seconds. Game code reads these; the frame loop and tests write them.
struct Time {
    static inline float delta = 0;              ///< the length of this frame in game time
    static inline float unscaledDelta = 0;      ///< the length of this frame in real time
    static inline float smoothDelta = 0;        ///< delta without its jumps: it follows within some frames
    static inline double time = 0;              ///< game time since the start; in a physics step, that of the step
    static inline double unscaledTime = 0;      ///< real time since the start, as of this frame's beginning
    static inline float scale = 1;              ///< game seconds in a real second
    static inline float fixedStep = 0.02f;      ///< game time between two physics steps
    static inline float maximumDelta = 1 / 3.f; ///< a longer frame counts as this in game time
    static inline std::int32_t frameCount = 0;

    /// Real time since the start, read now. Without StartClock, as in tests, it stands still during a frame.
    static double RealtimeSinceStart();
    /// What the device's clock shows now, in milliseconds since 1970, UTC. Its owner can set it.
    static std::int64_t UnixMilliseconds();
    /// How long ago the device was switched on, in milliseconds, also those in which it slept. Nobody can set it.
    static std::int64_t UptimeMilliseconds();
    /// Without StartClock, as in tests, the device's clock showed this when the program began: the first moment of 2020.
    static inline std::int64_t unixStart = 1'577'836'800'000;
    static void StartClock();

    /// Puts everything back to how the program begins.
    static void Reset();
};
