/*
 * Lays children out one after the other along one axis. Measuring offers them endless space along
 * the stack, adds up what they want there and takes the largest across it. Arranging then gives
 * them places from a running sum. With pagination, a scroll viewer as the parent sets the size
 * limits of the children, which happens in the arrange pass just before the limits are read.
 */
#include "ui/framework/panels/UIStackPanel.h"

#include "ui/framework/controls/UIDragControl.h"
#include "ui/framework/controls/UIScrollViewer.h"
#include "ui/framework/view/UIUtility.h"

using Flags = UIElement::InvalidateFlags;

const UIPropertyHandlers<UIStackPanel> UIStackPanel::propertyHandlers{
    {UIProperty::Orientation, [](UIStackPanel& panel) { panel.Invalidate(Flags::Measure | Flags::Mesh); }},
    {UIProperty::Paginate, [](UIStackPanel& panel) { panel.OnPaginationChanged(); }},
};

namespace
{

/// The smallest size counts even if it's above the largest.
float Limit(float size, float smallest, float largest)
{
    // The order of the two calls matters: a size of 50 with a smallest of 80 and a largest of 60
    // gives 80. std::clamp doesn't allow such limits.
    return std::max(std::min(size, largest), smallest);
}

} // namespace

void UIStackPanel::OnPaginationChanged()
{
    if (paginate && CastTo<UIScrollViewer>(GetParent())) { // Then the children get their size when they are arranged.
        Invalidate(Flags::Measure | Flags::Arrange | Flags::Render);
        return;
    }
    // Without pages, the limits that the viewer put on the children would still hold them to its
    // window. These values lift them, whoever set them.
    VisitChildren([](UIElement& child) {
        child.SetMinWidth(0);
        child.SetMinHeight(0);
        child.SetMaxWidth(INFINITY);
        child.SetMaxHeight(INFINITY);
    });
    Invalidate(Flags::Measure | Flags::Arrange | Flags::Render);
}

Size UIStackPanel::MeasureOverride(Size available)
{
    const bool vertical = orientation == OrientationType::Vertical;
    const Size space = vertical ? Size{available.width, INFINITY} : Size{INFINITY, available.height};
    Size size;
    // In a column, children that want 100 x 20 and 80 x 30 make a size of 100 x 50.
    VisitChildren([&](UIElement& child) {
        child.Measure(space);
        const Size wanted = child.GetDesiredSize();
        if (vertical)
            size = {std::max(size.width, wanted.width), size.height + wanted.height};
        else
            size = {size.width + wanted.width, std::max(size.height, wanted.height)};
    });
    return size;
}

Size UIStackPanel::ArrangeOverride(Size size)
{
    // Has to come before the loop below, which reads the limits that are set here.
    if (const auto* viewer = paginate ? CastTo<UIScrollViewer>(GetParent()) : nullptr)
        VisitChildren([&](UIElement& child) { viewer->SetChildMinMaxForViewport(&child); });
    float place = 0;
    VisitChildren([&](UIElement& child) {
        const Size wanted = child.GetDesiredSize();
        // Layouts for HD screens reckon with it that the limits are scaled along the stack, and not across it.
        const Size smallest{child.GetMinWidth(), child.GetMinHeight()};
        const Size largest{child.GetMaxWidth(), child.GetMaxHeight()};
        const Size scaledSmallest = UIUtility::AdjustForDefinition(smallest);
        const Size scaledLargest = UIUtility::AdjustForDefinition(largest);
        if (orientation == OrientationType::Vertical) {
            // Across the stack a child gets at least the panel's size, and more if it wants more,
            // before its limits apply. Along the stack it gets what it wants within its limits.
            const float width = Limit(std::max(size.width, wanted.width), smallest.width, largest.width);
            const float height = Limit(wanted.height, scaledSmallest.height, scaledLargest.height);
            child.Arrange({0, place, width, height});
            // Advances by the limited size: a child that wants 60 but may have 40 lets the next
            // one begin 40 further on, without a gap.
            place += height;
        } else {
            const float width = Limit(wanted.width, scaledSmallest.width, scaledLargest.width);
            const float height = Limit(std::max(size.height, wanted.height), smallest.height, largest.height);
            child.Arrange({place, 0, width, height});
            place += width;
        }
    });
    return size;
}

#include "ui/framework/panels/UIStackPanel.described.h"
