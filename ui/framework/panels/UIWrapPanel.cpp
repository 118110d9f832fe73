/*
 * Lays children out one after another and opens a new line where the next one would pass the
 * limit. Measuring and arranging both get a child's size from GetItemSize and the lines from
 * BreakLines, so they agree as long as the space is the same. Nothing is stored between the two
 * passes. Children must be measured before lines are broken, since their desired sizes go into
 * them.
 */
#include "ui/framework/panels/UIWrapPanel.h"

#include "core/ScratchList.h"
#include "ui/framework/view/UIUtility.h"

const UIPropertyHandlers<UIWrapPanel> UIWrapPanel::propertyHandlers{
    {UIProperty::Orientation, [](UIWrapPanel& panel) { panel.InvalidateMeasure(); }},
    {UIProperty::ItemWidth, [](UIWrapPanel& panel) { panel.InvalidateMeasure(); }},
    {UIProperty::ItemHeight, [](UIWrapPanel& panel) { panel.InvalidateMeasure(); }},
};

Size UIWrapPanel::GetItemSize(const UIElement& child) const
{
    // Each axis is decided for itself: a fixed width can go with a height that the child chooses.
    const Size wanted = child.GetDesiredSize();
    return {std::isnan(itemWidth) ? wanted.width : UIUtility::AdjustForDefinition(itemWidth),
            std::isnan(itemHeight) ? wanted.height : UIUtility::AdjustForDefinition(itemHeight)};
}

ScratchList<UIWrapPanel::Line> UIWrapPanel::BreakLines(Size space) const
{
    const bool horizontal = orientation == OrientationType::Horizontal;
    const float limit = horizontal ? space.width : space.height;
    ScratchList<Line> lines;
    // True at first, so that the first child opens a line before lines.back() is looked at.
    bool isFull = true;
    VisitChildren([&](const UIElement& child) {
        const Size item = GetItemSize(child);
        const float length = horizontal ? item.width : item.height;
        // With a limit of 100, lengths of 60 and 30 share a line; a further 20 would make 110 and
        // opens the next. Filling the limit exactly still fits.
        if (isFull || lines.back().length + length > limit)
            lines.emplace_back();
        Line& line = lines.back();
        ++line.count;
        line.length += length;
        line.thickness = std::max(line.thickness, horizontal ? item.height : item.width);
        isFull = length > limit;
    });
    return lines;
}

Size UIWrapPanel::MeasureOverride(Size available)
{
    const Size space{std::isnan(itemWidth) ? available.width : UIUtility::AdjustForDefinition(itemWidth),
                     std::isnan(itemHeight) ? available.height : UIUtility::AdjustForDefinition(itemHeight)};
    VisitChildren([&](UIElement& child) { child.Measure(space); });
    float length = 0;
    float thickness = 0;
    // Broken by the available size, not by the space offered to each child. Horizontal lines of 90
    // by 10 and 20 by 15 give 90 by 25; no children give zero.
    for (const Line& line : BreakLines(available)) {
        length = std::max(length, line.length);
        thickness += line.thickness;
    }
    return orientation == OrientationType::Horizontal ? Size{length, thickness} : Size{thickness, length};
}

Size UIWrapPanel::ArrangeOverride(Size size)
{
    const bool horizontal = orientation == OrientationType::Horizontal;
    // Broken anew, because the final size may differ from the one measured with.
    const ScratchList<Line> lines = BreakLines(size);
    auto line = lines.begin();
    int count = 0; // of the line's children so far
    float along = 0;
    float across = 0;
    VisitChildren([&](UIElement& child) {
        if (line != lines.end() && count == line->count) {
            across += line->thickness;
            along = 0;
            count = 0;
            ++line;
        }
        if (line == lines.end())
            return; // It came while the others were arranged, and so will be in the next pass.
        const Size item = GetItemSize(child);
        // Across the line a child gets the thickness of the whole line, not just its own.
        child.Arrange(horizontal ? Rect{along, across, item.width, line->thickness} : Rect{across, along, line->thickness, item.height});
        along += horizontal ? item.width : item.height;
        ++count;
    });
    return size;
}

#include "ui/framework/panels/UIWrapPanel.described.h"
