// UIEasedValue.h: a number that goes from one value to another along a curve, after a delay.
#pragma once

#include "timeline/EaseValue.h"

/// Times are in seconds of the interface.
class UIEasedValue
{
public:
    UIEasedValue() = default;
    UIEasedValue(EasingFunctions::EaseType type, float start, float end, float duration, float delay);

    /// Once in each frame. Returns whether it has come to its end just now.
    bool Advance();
    float Get() const { return easeValue.Calculate(timer, start, end - start, duration); }
    float GetStart() const { return start; }
    float GetEnd() const { return end; }
    /// It is at its end, and Advance has said so, or never will.
    bool IsOver() const { return isOver; }
    void End();

private:
    float GetStep() const;

    EaseValue easeValue;
    float start = 0;
    float end = 1;
    float duration = 1;
    float delay = 0;    ///< what is left of it
    float timer = 0;    ///< since the delay
    int firstFrame = 0; ///< in which it began
    bool isOver = false;
};
