// AimBlend.h: how the player's aim is drawn to something, and given back.
#pragma once

#include <string_view>

#include "engine/Math.h"

struct AimBlend {
    float targetLag = 0.95f;       ///< the share of the way to the target that is left after a 60th of a second
    bool catchBeforeFinish = true; ///< once the target is let go, the aim still catches up with it
    Vector3 targetOffset;          ///< from the target to where he aims, in metres
    float forceAimTimer = 0;       ///< it ends after so many seconds; not by itself at 0

    float aimBlendInTime = 0; ///< in seconds, like the next
    float aimBlendOutTime = 0;
    bool aimReturn = false; ///< the aim goes back to where it was

    float opticalZoom = 0; ///< of the scope meanwhile, as its slider has it
    float opticalZoomBlendInTime = 0;
    float opticalZoomBlendOutTime = 0;
    bool opticalZoomReturn = false;
    bool opticalZoomReturnToZero = false; ///< not to what it was

    bool canReload = false; ///< meanwhile, as the next
    bool canFire = false;

    /// Sets the last two, as levels store them: "CANRELOAD;CANFIRE". Other words change nothing.
    void ParseControlOptions(std::string_view options);
};
