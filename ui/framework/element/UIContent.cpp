/*
 * Computes a ratio for each axis, adapts both to the stretch mode, and finally limits them to the
 * allowed direction.
 */
#include "ui/framework/element/UIContent.h"

Size UIContent::ComputeScaleFactor(Size available, Size content, Stretch stretch, StretchDirection direction)
{
    if (stretch == Stretch::None || (std::isinf(available.width) && std::isinf(available.height)))
        return {1, 1};
    float x = content.width == 0 ? 0 : available.width / content.width;
    float y = content.height == 0 ? 0 : available.height / content.height;
    // An endless axis has no ratio of its own and takes the other's: content of 100 by 50 in a
    // width of 200 without a limit in height gives 2 and 2.
    if (std::isinf(available.width))
        x = y;
    else if (std::isinf(available.height))
        y = x;
    else if (stretch == Stretch::Uniform)
        x = y = std::min(x, y);
    else if (stretch == Stretch::UniformToFill)
        x = y = std::max(x, y);
    // The height shrinks along but never grows: 0.5 across gives 0.5 for both, 2 across leaves the
    // height at 1.
    if (stretch == Stretch::FillHorizontal)
        y = std::min(x, 1.f);
    else if (stretch == Stretch::FillVertical)
        x = std::min(y, 1.f);
    if (direction == StretchDirection::UpOnly)
        return {std::max(x, 1.f), std::max(y, 1.f)};
    if (direction == StretchDirection::DownOnly)
        return {std::min(x, 1.f), std::min(y, 1.f)};
    return {x, y};
}
