// AimFade.h: what shows while the player aims at somebody fades in and out.
#pragma once

#include <algorithm>

#include "engine/Time.h"

/// In real time, also in slow motion.
class AimFade
{
public:
    /// In each frame in which he does.
    void Show() { isWanted = true; }
    bool IsShown() const { return isWanted || time > 0; }
    /// Once in each frame, after whoever shows it. Returns how opaque it is, from 0 to 1.
    float Update()
    {
        constexpr float fadeTime = 0.125f; // in seconds
        const float part = time / fadeTime;
        time = std::clamp(time + (isWanted ? Time::unscaledDelta : -Time::unscaledDelta), 0.f, fadeTime);
        isWanted = false;
        return part * part;
    }

private:
    bool isWanted = false;
    float time = 0; ///< for which it has faded in, in seconds
};
