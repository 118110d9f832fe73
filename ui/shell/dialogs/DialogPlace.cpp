/*
 * Computes the upper left corner of a box from a target rectangle and a side, clamps it to the
 * part of the root that the cutouts leave free, and applies the result as the box's offset.
 */
#include "ui/shell/dialogs/DialogPlace.h"

#include "engine/graphics/Screen.h"
#include "ui/framework/lookup/UIHelper.h"
#include "ui/framework/root/UIManager.h"
#include "ui/framework/root/UIRoot.h"

namespace
{

/// What is too long begins at the start.
float Clamp(float start, float length, float from, float to)
{
    // With length 300 between 0 and 200, to - length is -100, and the outer max lifts the result
    // to 0. std::clamp would demand an upper bound that isn't below the lower one.
    return std::max(std::min(start, to - length), from);
}

} // namespace

std::optional<Vector2> PlaceBeside(const UIElement* element, Vector2 point, DialogLayout layout, UIElement& box)
{
    const Size size = box.GetRenderSize();
    const Size screen = box.GetRoot() ? box.GetRoot()->GetRenderSize() : Size{};
    const auto isValid = [](Size each) { return each.width > 0 && each.height > 0; };
    if (!isValid(size) || !isValid(screen))
        return {};

    const Rect target = element ? UIHelper::GetRegionRect(*element) : Rect{point.x * screen.width - 1, point.y * screen.height - 1, 2, 2};
    Vector2 place = target.GetCenter() - Vector2{size.width, size.height} / 2;
    switch (layout) {
    case DialogLayout::AboveItem:
        place.y = target.y - size.height;
        break;
    case DialogLayout::BelowItem:
        // Y grows downwards here, so GetTop, the larger y, is the edge that lies lower on the
        // screen.
        place.y = target.GetTop();
        break;
    case DialogLayout::LeftItem:
        place.x = target.x - size.width;
        break;
    case DialogLayout::RightItem:
        place.x = target.GetRight();
        break;
    case DialogLayout::OnItem:
        break;
    }
    const RectOffset& cutouts = Screen::cutouts;
    // Cutouts come in screen pixels: a root 1000 wide on 2000 pixels gives 0.5, so a notch of 80
    // takes 40.
    const float perPixel = screen.width / float(Screen::width);
    place.x = Clamp(place.x, size.width, float(cutouts.left) * perPixel, screen.width - float(cutouts.right) * perPixel);
    place.y = Clamp(place.y, size.height, float(cutouts.top) * perPixel, screen.height - float(cutouts.bottom) * perPixel);

    const float scale = UIManager::GetDefinitionScalar();
    box.SetOffset((place - box.GetFinalRect().GetMinimum()) / scale);
    // For AboveItem, x is 0 unless Clamp has moved the box: target centre 20, width 100 and place
    // 0 give 20 - 0 - 50 = -30 at scale 1.
    return (target.GetCenter() - place - Vector2{size.width, size.height} / 2) / scale;
}
