// AimInputs.h: how far the player has moved his fingers or the mouse, for what turns with them.
#pragma once

#include <cstdint>
#include <span>
#include <vector>

#include "engine/Math.h"

/// Positions are in the units of their source. What moved while nobody asked, or by fingers that have changed, is no movement.
struct AimInputs {
    bool aimValid = false;
    bool aimHeld = false;
    Vector2 aimDeltaRaw; ///< in this frame
    Vector2 aimDelta;    ///< the same, smoothed

    bool pinchZoomValid = false;
    float pinchZoomScalar = 1; ///< above 1 if two fingers have moved apart in this frame

    bool pressureFireValid = false;
    bool pressureFirePressed = false;
    bool pressureFireHeld = false;

    struct Finger {
        std::int32_t id;
        Vector2 position;
        bool operator==(const Finger&) const = default;
    };

    void Init() { *this = {}; }
    void Invalidate() { aimValid = pinchZoomValid = pressureFireValid = false; }
    /// Once in a frame. The damping is the share of a movement that is followed within a 60th of a second, from 0 to 1.
    void UpdateFromTouches(std::span<const Finger> touches, float damping);
    /// Once in a frame, with the way of the mouse in it.
    void UpdateFromMouse(bool valid, bool held, Vector2 movement, float damping);

private:
    /// Whether it has to begin anew, as nobody asked in the last frame.
    bool WasInterrupted();
    void Restart(Vector2 position);
    void Follow(Vector2 position, float damping);

    std::vector<std::int32_t> fingers; ///< of the last frame, in their order
    int lastFrame = -1;                ///< by Time::frameCount
    Vector2 aimPosCurrRaw;
    Vector2 aimPosCurr;
    Vector2 fakeMousePos;
    float pinchZoomCurr = 0;
};
