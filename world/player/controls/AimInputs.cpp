/*
 * Turns fingers or mouse movement into one aim position and reports how far it moved in a frame,
 * raw and damped, with a pinch factor for fingers. Both Update methods hand their position to
 * Follow; WasInterrupted and Restart keep a gap in the calls or a change of fingers from counting
 * as movement.
 */
#include "world/player/controls/AimInputs.h"

#include <algorithm>

#include "engine/Time.h"

bool AimInputs::WasInterrupted()
{
    // Ask only once per frame: a second call would find this frame's own number and report an
    // interruption.
    return std::exchange(lastFrame, Time::frameCount) != Time::frameCount - 1;
}

void AimInputs::Restart(Vector2 position)
{
    aimPosCurrRaw = aimPosCurr = position;
}

void AimInputs::Follow(Vector2 position, float damping)
{
    // A damping of 1 follows at once and 0 not at all. Unscaled time keeps this the same in slow
    // motion.
    const float share = 1 - std::pow(1 - std::clamp(damping, 0.f, 1.f), Time::unscaledDelta * 60);
    const Vector2 next = Lerp(aimPosCurr, position, share);
    aimDelta = next - aimPosCurr;
    aimPosCurr = next;
    aimDeltaRaw = position - aimPosCurrRaw;
    aimPosCurrRaw = position;
}

void AimInputs::UpdateFromTouches(std::span<const Finger> touches, float damping)
{
    aimHeld = aimValid = !touches.empty();
    pinchZoomValid = touches.size() > 1;
    aimDelta = aimDeltaRaw = {};
    pinchZoomScalar = 1;
    // Asked before the return below, so that frames without fingers are noted, too.
    const bool isInterrupted = WasInterrupted();
    const bool areOthers = !std::ranges::equal(touches, fingers, {}, &Finger::id);
    if (areOthers) {
        fingers.clear();
        std::ranges::transform(touches, std::back_inserter(fingers), &Finger::id);
    }
    if (touches.empty())
        return;

    Vector2 middle;
    for (const Finger& finger : touches)
        middle += finger.position / static_cast<float>(touches.size());
    const float distance = pinchZoomValid ? Distance(touches[0].position, middle) : 0;
    if (isInterrupted || areOthers) {
        Restart(middle);
        pinchZoomCurr = distance;
    }
    Follow(middle, damping);
    // If the distance grows from 50 to 60, the factor is 1.2. A single finger has distance 0 and
    // keeps 1.
    if (pinchZoomCurr > 0)
        pinchZoomScalar = distance / pinchZoomCurr;
    pinchZoomCurr = distance;
}

void AimInputs::UpdateFromMouse(bool valid, bool held, Vector2 movement, float damping)
{
    aimValid = valid;
    aimHeld = valid && held;
    pinchZoomValid = pressureFireValid = pressureFirePressed = pressureFireHeld = false;
    // Makes the next touch count as new fingers, so it starts afresh instead of jumping from the
    // mouse's position.
    fingers.clear();
    // Whenever it rests it begins at 0 again, where the numbers are most exact.
    if (WasInterrupted() || !valid || Dot(aimDelta, aimDelta) < 1e-6f) {
        fakeMousePos = {};
        Restart({});
    }
    aimDelta = aimDeltaRaw = {};
    if (!valid)
        return;
    fakeMousePos += movement;
    Follow(fakeMousePos, damping);
}
