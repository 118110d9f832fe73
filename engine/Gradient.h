// Gradient.h: a colour that changes from 0 to 1.
#pragma once

#include "engine/Math.h"

struct Gradient {
    REFLECTED(Gradient)

    struct AlphaKey {
        REFLECTED(AlphaKey)

        float alpha = 1;
        float time = 0;
        bool operator==(const AlphaKey&) const = default;
    };
    struct ColorKey {
        REFLECTED(ColorKey)

        Color color = Color::white; ///< its alpha doesn't count
        float time = 0;
        bool operator==(const ColorKey&) const = default;
    };
    /// Whether colours run into each other or each reaches back to the key before it.
    enum class Mode { Blend = 0, Fixed = 1 };

    // In the order of their times.
    std::vector<AlphaKey> alphaKeys{{1, 0}, {1, 1}};
    std::vector<ColorKey> colorKeys{{Color::white, 0}, {Color::white, 1}};
    Mode mode = Mode::Blend;

    /// White where there are no keys.
    Color Evaluate(float time) const;
    bool operator==(const Gradient&) const = default;
};
