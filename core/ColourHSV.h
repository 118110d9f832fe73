// ColourHSV.h: colours by hue, saturation and value.
#pragma once

#include "engine/Math.h"

struct ColourHSV {
    float h = 0; ///< hue: 0 to 360 degrees, or -1 for a grey, which has none
    float s = 0; ///< saturation
    float v = 0; ///< value: that of the strongest of red, green and blue
    float a = 1; ///< alpha

    static ColourHSV FromColour(Color colour);
    Color ToColour() const;

    /// The hue goes the shorter way round; black and greys take over the hue of the other colour.
    static ColourHSV Lerp(ColourHSV from, ColourHSV to, float t);
    static Color Lerp(Color from, Color to, float t) { return Lerp(FromColour(from), FromColour(to), t).ToColour(); }
};
