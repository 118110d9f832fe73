/*
 * Lays tab headers out in rows or in a column, depending on the side they are on. Measuring breaks
 * the rows greedily and keeps their number and common height, which arranging relies on. If there
 * were several rows, BreakTabRows spreads the headers anew over the final width and widens them.
 * Collapsed children are left out of both passes, and sizes count without margins.
 */
#include "ui/framework/panels/UITabPanel.h"

#include "ui/framework/panels/UITabRows.h"

const UIPropertyHandlers<UITabPanel> UITabPanel::propertyHandlers{
    {UIProperty::TabAlignment, [](UITabPanel& panel) { panel.InvalidateMeasure(); }},
};

namespace
{

/// Headers may overlap by their margins.
Size GetSizeWithoutMargin(const UIElement& header)
{
    // A desired width of 100 with 10 of horizontal margin counts as 90. Margins larger than the
    // header give 0 and not a negative size, which would pull the next header back.
    const Size size = header.GetDesiredSize();
    const RectOffset margin = header.GetMargin();
    return {std::max(size.width - float(margin.GetHorizontal()), 0.f), std::max(size.height - float(margin.GetVertical()), 0.f)};
}

} // namespace

template<class Visitor>
void UITabPanel::VisitHeaders(Visitor visit) const
{
    VisitChildren([&](UIElement& child) {
        if (child.GetVisibility() != VisibilityType::Collapsed)
            visit(child);
    });
}

Size UITabPanel::MeasureOverride(Size available)
{
    rowCount = 1;
    rowHeight = 0;
    bool isRowEmpty = true;
    float rowWidth = 0;
    float widestRow = 0;
    Size column;
    VisitHeaders([&](UIElement& header) {
        header.Measure(available);
        const Size size = GetSizeWithoutMargin(header);
        column = {std::max(column.width, size.width), column.height + size.height};
        rowHeight = std::max(rowHeight, size.height);
        // A header that is wider than the space stays in a row that is still empty, or else there
        // would be a row without headers. With a space of 100, widths of 60, 50 and 30 make two
        // rows, as 60 + 50 is too much, and the widest is 80.
        if (!isRowEmpty && rowWidth + size.width > available.width) {
            rowWidth = 0;
            ++rowCount;
        }
        isRowEmpty = false;
        rowWidth += size.width;
        widestRow = std::max(widestRow, rowWidth);
    });
    return HasRows() ? Size{std::min(widestRow, available.width), rowHeight * float(rowCount)} : column;
}

Size UITabPanel::ArrangeOverride(Size size)
{
    if (HasRows())
        ArrangeRows(size.width);
    else
        ArrangeColumn(size.width);
    return size;
}

void UITabPanel::ArrangeRows(float width)
{
    ScratchList<float> widths;
    VisitHeaders([&](const UIElement& header) { widths.push_back(GetSizeWithoutMargin(header).width); });
    ScratchList<int> rowEnds;
    // Also widens the entries of widths in place. After a measure with a single row, rowEnds stays
    // empty and the headers keep their own widths.
    if (rowCount > 1)
        rowEnds = BreakTabRows(width, widths);

    std::size_t number = 0;
    std::size_t row = 0;
    Vector2 place;
    // At the top, the first row is the lowest. Three rows of 20 start at 40, and the rows after it
    // go to 0 and 20.
    if (tabAlignment == UIDockType::Top && !rowEnds.empty())
        place.y = rowHeight * float(rowEnds.size() - 1);
    VisitHeaders([&](UIElement& header) {
        if (number == widths.size())
            return; // It came while the others were arranged, and so will be in the next pass.
        const float headerWidth = widths[number++];
        // The number has been raised already, so it equals the row's end at the row's last header.
        // Without row ends, all headers take this branch.
        if (row == rowEnds.size() || int(number) < rowEnds[row]) {
            header.Arrange({place.x, place.y, headerWidth, rowHeight});
            place.x += headerWidth;
            return;
        }
        // The last header takes what is left of the width, so rounding in the widened sizes can't
        // leave a gap at the edge.
        header.Arrange({place.x, place.y, width - place.x, rowHeight});
        place = {0, tabAlignment == UIDockType::Top && row == 0 ? 0 : place.y + rowHeight};
        ++row;
    });
}

void UITabPanel::ArrangeColumn(float width)
{
    float y = 0;
    VisitHeaders([&](UIElement& header) {
        // The same height as in the measure, so the column comes out as long as was asked for.
        const float height = GetSizeWithoutMargin(header).height;
        header.Arrange({0, y, width, height});
        y += height;
    });
}

#include "ui/framework/panels/UITabPanel.described.h"
