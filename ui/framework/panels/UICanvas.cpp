#include "ui/framework/panels/UICanvas.h"

#include "ui/framework/view/UIUtility.h"

Size UICanvas::MeasureOverride(Size /*available*/)
{
    VisitChildren([](UIElement& child) { child.Measure({INFINITY, INFINITY}); });
    return {};
}

Size UICanvas::ArrangeOverride(Size size)
{
    VisitChildren([&](UIElement& child) {
        const Size wanted = child.GetDesiredSize();
        // Layouts for HD screens reckon with it that only the offsets from the far edges are scaled.
        Vector2 place = child.GetOffsetXY();
        if (child.GetHorizontalOffset() == HorizontalOffsetType::Right)
            place.x = size.width - wanted.width - UIUtility::AdjustForDefinition(place.x);
        if (child.GetVerticalOffset() == VerticalOffsetType::Bottom)
            place.y = size.height - wanted.height - UIUtility::AdjustForDefinition(place.y);
        child.Arrange({place.x, place.y, wanted.width, wanted.height});
    });
    return size;
}

#include "ui/framework/panels/UICanvas.described.h"
