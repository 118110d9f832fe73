// ScreenInfo.h: how large the screen is, for aiming and pinching.
#pragma once

#include "engine/Math.h"

struct ScreenInfo {
    /// Measures at once, as the aim is divided by the size.
    ScreenInfo() { Update(); }
    /// Once in each frame. Keeps what it has while the screen has no size.
    void Update();

    Vector2 size{1, 1};   ///< in pixels
    Vector2 ooSize{1, 1}; ///< 1 / size
    float aspectRatio = 1;
    float dpi = 0;            ///< pixels per inch; 0 if nobody knows
    float diagonalInches = 4; ///< 4 if nobody knows
    bool sizePad = false;     ///< otherwise it's a phone
};
