// Size.h: how large an element is, or may be.
#pragma once

#include "engine/Math.h"

/// In layout units times the definition scalar (see UIManager), unless said otherwise.
struct Size {
    REFLECTED(Size)

    float width = 0;
    float height = 0;

    constexpr bool operator==(const Size&) const = default;
    constexpr Size operator*(float factor) const { return {width * factor, height * factor}; }
};
