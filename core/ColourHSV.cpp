/*
 * Converts colours between red, green, blue and hue, saturation, value, and blends them in the
 * latter form. Hue counts in sixths of the circle, and colours without a hue are handled apart on
 * each path.
 */
#include "core/ColourHSV.h"

ColourHSV ColourHSV::FromColour(Color colour)
{
    const auto [r, g, b, alpha] = colour;
    const float max = std::max({r, g, b});
    const float range = max - std::min({r, g, b});
    // Black and greys leave here, before the divisions by range and max below.
    if (IsNear(max, 0) || IsNear(max, max - range))
        return {-1, 0, max, alpha};
    // The strongest channel sets the base of 0, 2 or 4. For (1, 0, 0.5) this is -0.5, so the hue
    // is -30 + 360 = 330.
    const float sixth = max == r ? (g - b) / range : max == g ? 2 + (b - r) / range : 4 + (r - g) / range;
    return {sixth * 60 + (sixth < 0 ? 360 : 0), range / max, max, alpha};
}

Color ColourHSV::ToColour() const
{
    if (s == 0)
        return {v, v, v, a};
    // Only one turn is corrected, so 360 becomes 0 but 800 would stay beyond the circle.
    const float sixth = (h < 0 ? h + 360 : h >= 360 ? h - 360 : h) / 60;
    const float saturation = std::clamp(s, 0.f, 1.f);
    const float value = std::clamp(v, 0.f, 1.f);
    const float sector = std::floor(sixth);
    const float fraction = sixth - sector;
    const float low = value * (1 - saturation);
    const float falling = value * (1 - saturation * fraction);
    const float rising = value * (1 - saturation * (1 - fraction));
    switch (static_cast<int>(sector)) {
    case 0:
        return {value, rising, low, a};
    case 1:
        return {falling, value, low, a};
    case 2:
        return {low, value, rising, a};
    case 3:
        return {low, falling, value, a};
    case 4:
        return {rising, low, value, a};
    default:
        return {value, low, falling, a};
    }
}

ColourHSV ColourHSV::Lerp(ColourHSV from, ColourHSV to, float t)
{
    ColourHSV result;
    if (from.v == 0 || to.v == 0) {
        const ColourHSV& coloured = from.v == 0 ? to : from;
        result.h = coloured.h;
        result.s = coloured.s;
    } else {
        const float hue = LerpAngle(from.h, to.h, t);
        // A grey's hue of -1 must not be blended in. Between two real hues, a result of 365
        // becomes 5.
        result.h = from.s == 0 ? to.h : to.s == 0 ? from.h : hue < 0 ? hue + 360 : hue > 360 ? hue - 360 : hue;
        result.s = ::Lerp(from.s, to.s, t);
    }
    result.v = ::Lerp(from.v, to.v, t);
    result.a = ::Lerp(from.a, to.a, t);
    return result;
}
