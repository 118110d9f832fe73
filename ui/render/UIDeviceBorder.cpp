/*
 * Turns the cutouts and round corners of the screen into a margin, afresh on each call, so a
 * turned device is followed in the next frame. UpdateMargin works in pixels, lets FindNotch pick
 * the side for the current orientation, and converts to layout units at the end.
 */
#include "ui/render/UIDeviceBorder.h"

#include "ui/framework/input/InputManager.h"
#include "ui/framework/root/UIManager.h"

namespace
{

using Side = std::int32_t RectOffset::*;

/// Where the notch is while the device is held so; null if that isn't known.
Side FindNotch(UIDeviceBorder::NotchLocation location, ScreenOrientation orientation)
{
    const bool isTop = location == UIDeviceBorder::NotchLocation::Top;
    switch (orientation) {
    case ScreenOrientation::Portrait:
        return isTop ? &RectOffset::top : &RectOffset::bottom;
    case ScreenOrientation::PortraitUpsideDown:
        return isTop ? &RectOffset::bottom : &RectOffset::top;
    case ScreenOrientation::LandscapeLeft:
        return isTop ? &RectOffset::left : &RectOffset::right;
    case ScreenOrientation::LandscapeRight:
        return isTop ? &RectOffset::right : &RectOffset::left;
    default:
        return nullptr;
    }
}

} // namespace

void UIDeviceBorder::UpdateMargin()
{
    if (adjustmentInformation.empty())
        return;
    const ScreenOrientation orientation = Zub::InputManager::Orientation();
    const bool isLandscape = orientation == ScreenOrientation::LandscapeLeft || orientation == ScreenOrientation::LandscapeRight;
    const RectOffset& cutouts = Screen::cutouts;
    // Only the two sides at the ends of the device's long axis count: in landscape, a cutout at
    // the top or bottom alone doesn't.
    const bool isCut = isLandscape ? cutouts.left > 0 || cutouts.right > 0 : cutouts.top > 0 || cutouts.bottom > 0;
    RectOffset sides;
    if (isCut && !layoutInformation.empty()) {
        const AdjustmentInformation& adjustment = adjustmentInformation.front();
        const LayoutInformation& layout = layoutInformation.front();
        // A radius of 132 at 50 percent gives 66 pixels.
        const int corner = int(adjustment.cornerPercentage * float(layout.cornerRadius) / 100);
        sides = {adjustment.cornerLeft ? corner : 0, adjustment.cornerRight ? corner : 0, adjustment.cornerTop ? corner : 0,
                 adjustment.cornerBottom ? corner : 0};
        // Notch and corner share the space instead of adding up: a corner of 66 and a cutout of
        // 102 give 102. In an unknown orientation the corners alone count.
        if (const Side notch = adjustment.notch ? FindNotch(layout.notchLocation, orientation) : nullptr)
            sides.*notch = std::max(sides.*notch, cutouts.*notch);
    }
    // Fractions are dropped: 132 pixels at a scalar of 2.5 become 52.
    const auto toLayout = [](int pixels) { return int(float(pixels) / UIManager::GetDefinitionScalar()); };
    SetMargin({toLayout(sides.left), toLayout(sides.right), toLayout(sides.top), toLayout(sides.bottom)});
}

void UIDeviceBorder::WhenCreated()
{
    UIDecorator::WhenCreated();
    UpdateMargin();
}

#include "ui/render/UIDeviceBorder.described.h"
