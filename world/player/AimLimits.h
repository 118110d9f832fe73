// AimLimits.h: how far the player may turn one way and the other.
#pragma once

/// In degrees. New limits come gradually.
class AimLimits
{
public:
    /// The rate is the share of the way in a 60th of a second; up to 0 they hold at once.
    void Set(float newMinimum, float newMaximum, float newRate);
    /// After so many 60ths of a second.
    void Approach(float steps);
    /// The nearest angle within them, whatever turns it counts. The weight makes them narrower: 0 for straight ahead.
    /// He turns by so much from there: however quick that is, he stops at the limit on that side.
    float Clamp(float angle, float weight, float turn = 0) const;

    float GetMiddle() const { return (minimum + maximum) / 2; }
    float GetTargetMiddle() const { return (targetMinimum + targetMaximum) / 2; }
    bool AreEqual() const { return minimum == maximum; }

private:
    float minimum = 0;
    float maximum = 0;
    float targetMinimum = 0;
    float targetMaximum = 0;
    float rate = 1;
};
