/*
 * Splits its space into equal cells and fills them row by row. Both layout passes first have
 * UpdateComputedValues replace missing numbers of rows and columns, since they divide by them. The
 * child that wants most sets the cell size that is asked for, separately in width and height.
 */
#include "ui/framework/panels/UIUniformGrid.h"

const UIPropertyHandlers<UIUniformGrid> UIUniformGrid::propertyHandlers{
    {UIProperty::Rows, [](UIUniformGrid& grid) { grid.InvalidateMeasure(); }},
    {UIProperty::Columns, [](UIUniformGrid& grid) { grid.InvalidateMeasure(); }},
    {UIProperty::FirstColumn, [](UIUniformGrid& grid) { grid.InvalidateMeasure(); }},
};

void UIUniformGrid::UpdateComputedValues()
{
    // While columns is still 0, this resets any first column, so the cases below that compute the
    // columns needn't reckon with empty cells.
    if (firstColumn < 0 || firstColumn >= columns)
        SetFirstColumn(0);
    if (rows > 0 && columns > 0)
        return;
    int count = 0;
    VisitChildren([&](const UIElement& child) { count += child.GetVisibility() != VisibilityType::Collapsed; });
    // Without visible children there is still one cell, which keeps both numbers above 0.
    count = std::max(count, 1);
    // These divisions round up. Seven children in 3 rows need 3 columns. Five children in 4
    // columns, with 2 cells left empty, need 6 / 4 + 1 = 2 rows. With neither number given, five
    // children get a grid of 3 x 3.
    if (rows > 0)
        columns = (count - 1) / rows + 1;
    else if (columns > 0)
        rows = int((std::int64_t{firstColumn} + count - 1) / columns) + 1;
    else
        rows = columns = int(std::ceil(std::sqrt(count)));
}

Size UIUniformGrid::MeasureOverride(Size available)
{
    UpdateComputedValues();
    const Size cell{available.width / columns, available.height / rows};
    Size largest;
    VisitChildren([&](UIElement& child) {
        child.Measure(cell);
        const Size wanted = child.GetDesiredSize();
        largest = {std::max(largest.width, wanted.width), std::max(largest.height, wanted.height)};
    });
    return {largest.width * columns, largest.height * rows};
}

Size UIUniformGrid::ArrangeOverride(Size size)
{
    UpdateComputedValues(); // Neither number may be 0 here.
    const Size cell{size.width / columns, size.height / rows};
    std::int64_t place = firstColumn;
    VisitChildren([&](UIElement& child) {
        child.Arrange({int(place % columns) * cell.width, int(place / columns) * cell.height, cell.width, cell.height});
        // A collapsed child uses up no cell, so the next one is arranged in the same place.
        // Children beyond a fixed number of rows go on below the last one.
        place += child.GetVisibility() != VisibilityType::Collapsed;
    });
    return size;
}

#include "ui/framework/panels/UIUniformGrid.described.h"
