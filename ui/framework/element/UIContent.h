// UIContent.h: how pictures fill the space that they have.
#pragma once

#include "ui/framework/element/Size.h"

struct UIContent {
    enum class Stretch : std::uint8_t {
        None,
        Fill,          ///< the proportions change
        Uniform,       ///< as large as fits
        UniformToFill, ///< as small as fills it
        FillHorizontal,
        FillVertical
    };
    enum class StretchDirection : std::uint8_t { UpOnly, DownOnly, Both };

    /// By how much to scale the content's width and height.
    static Size ComputeScaleFactor(Size available, Size content, Stretch stretch, StretchDirection direction);
};
