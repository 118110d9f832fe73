/*
 * Goes through the children in order and lets each cut a strip off the space that is left.
 * Measuring adds up the strips to what the panel asks for; arranging places them from the four
 * edges inwards, and the last child gets the remainder if lastChildFill is set.
 */
#include "ui/framework/panels/UIDockPanel.h"

// Measuring doesn't look at lastChildFill, so arranging anew is enough.
const UIPropertyHandlers<UIDockPanel> UIDockPanel::propertyHandlers{
    {UIProperty::LastChildFill, [](UIDockPanel& panel) { panel.InvalidateArrange(); }},
};

Size UIDockPanel::MeasureOverride(Size available)
{
    Size taken;
    Size size;
    VisitChildren([&](UIElement& child) {
        child.Measure({std::max(available.width - taken.width, 0.f), std::max(available.height - taken.height, 0.f)});
        const Size wanted = child.GetDesiredSize();
        if (child.GetDock() == UIDockType::Top || child.GetDock() == UIDockType::Bottom) {
            // After a Left child of 30 by 50, a Top child of 40 by 20 makes this 30 + 40 = 70, and
            // the panel asks for 70 by 50.
            size.width = std::max(size.width, taken.width + wanted.width);
            taken.height += wanted.height;
        } else {
            size.height = std::max(size.height, taken.height + wanted.height);
            taken.width += wanted.width;
        }
    });
    return {std::max(size.width, taken.width), std::max(size.height, taken.height)};
}

Size UIDockPanel::ArrangeOverride(Size size)
{
    const UIElement* filler = nullptr;
    if (lastChildFill)
        VisitChildren([&](const UIElement& child) { filler = &child; });
    float left = 0, top = 0, right = size.width, bottom = size.height; // of the space that is left
    VisitChildren([&](UIElement& child) {
        const Size wanted = child.GetDesiredSize();
        // Starts as the whole remainder, which the filler keeps; a docked child then replaces one
        // dimension by its own.
        Rect place{left, top, std::max(right - left, 0.f), std::max(bottom - top, 0.f)};
        if (&child != filler) {
            switch (child.GetDock()) {
            case UIDockType::Left:
                left += place.width = wanted.width;
                break;
            case UIDockType::Top:
                top += place.height = wanted.height;
                break;
            case UIDockType::Right:
                right -= place.width = wanted.width;
                place.x = std::max(right, 0.f);
                break;
            case UIDockType::Bottom:
                bottom -= place.height = wanted.height;
                place.y = std::max(bottom, 0.f);
                break;
            }
        }
        child.Arrange(place);
    });
    return size;
}

#include "ui/framework/panels/UIDockPanel.described.h"
