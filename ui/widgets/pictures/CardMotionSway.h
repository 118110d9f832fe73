// CardMotionSway.h: lets a card sway gently about two axes, also while the game stands still.
#pragma once

#include "engine/Component.h"

class CardMotionSway final : public Component
{
    REFLECTED_OBJECT(CardMotionSway)

public:
    /// Where in the motion it begins, so that cards side by side differ. 0 until it's chosen.
    float GetRandom() const { return random; }
    void SetRandom(float value) { random = value; }
    /// It sways less to the side.
    void SetForLoadout();

    float random = 0;
    float timeScaleX = 0.8f; ///< radians a second, as the next one
    float timeScaleY = 1;
    float valueScaleX = 1; ///< degrees, as the next one
    float valueScaleY = 4;
    bool smallrotate = false; ///< begins unturned

    void WhenEnabled() override;
    void EachFrameLate() override;

private:
    float time = 0; ///< seconds since it was enabled
};
