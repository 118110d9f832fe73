/*
 * Lays children out in cells of columns and rows whose sizes two UIGridLines work out. Measuring
 * defines the lines anew, sorts the children into groups by the kinds of lines they cover, and
 * measures group by group, so that the wishes of one group settle sizes that later ones are
 * measured with. Arranging hands the final size to the same lines and reads offsets and sizes
 * back, so it needs a measuring before it.
 */
#include "ui/framework/panels/UIGrid.h"

#include "core/ScratchList.h"
#include "ui/framework/root/UIManager.h"

const UIPropertyHandlers<UIGrid> UIGrid::propertyHandlers{
    {UIProperty::RowDefinitions, [](UIGrid& grid) { grid.InvalidateMeasure(); }},
    {UIProperty::ColumnDefinitions, [](UIGrid& grid) { grid.InvalidateMeasure(); }},
};

Vector2 UIGrid::CellOffset(int row, int column) const
{
    if (row < 0 || row >= rows.GetCount() || column < 0 || column >= columns.GetCount())
        return {};
    return Vector2{columns.GetOffset(column), rows.GetOffset(row)} / UIManager::GetDefinitionScalar();
}

void UIGrid::DefineLines(Size available)
{
    // Callers count on finding the column and the row that there always are.
    if (columnDefinitions.empty())
        columnDefinitions.emplace_back();
    if (rowDefinitions.empty())
        rowDefinitions.emplace_back();
    columns.Clear();
    // In endless space there is nothing to share, so stars are then measured as automatic.
    for (const UIGridColumn& column : columnDefinitions)
        columns.Add(column.width, column.minWidth, column.maxWidth, std::isinf(available.width));
    rows.Clear();
    for (const UIGridRow& row : rowDefinitions)
        rows.Add(row.height, row.minHeight, row.maxHeight, std::isinf(available.height));
}

ScratchList<UIGrid::Cell> UIGrid::FindCells() const
{
    ScratchList<Cell> cells;
    VisitChildren([&](UIElement& child) {
        const UIGridLines::Range inColumns = columns.Clip(child.GetColumn(), child.GetColumnSpan());
        const UIGridLines::Range inRows = rows.Clip(child.GetRow(), child.GetRowSpan());
        const std::uint8_t columnTypes = columns.GetSizeTypes(inColumns);
        const bool hasStarColumns = columnTypes & UIGridLines::Star;
        Group group = hasStarColumns ? Group::StarColumns : Group::Fixed;
        // Stars both ways go to Rest, as do star rows in columns of fixed width only. They are
        // measured last, when both directions are resolved.
        if (rows.GetSizeTypes(inRows) & UIGridLines::Star)
            group = !hasStarColumns && (columnTypes & UIGridLines::Auto) ? Group::StarRows : Group::Rest;
        cells.push_back({&child, inColumns, inRows, group});
    });
    return cells;
}

void UIGrid::MeasureGroup(std::span<const Cell> cells, Group group, bool ignoreWidths, bool endlessHeight)
{
    for (const Cell& cell : cells) {
        if (cell.group != group || !cell.child)
            continue;
        cell.child->Measure({columns.GetMeasureSize(cell.columns), endlessHeight ? INFINITY : rows.GetMeasureSize(cell.rows)});
        // A child that doesn't contribute is still measured, but makes no line larger.
        const Size wanted = cell.child->GetContributeToMeasure() ? cell.child->GetDesiredSize() : Size{};
        if (!ignoreWidths)
            columns.Demand(cell.columns, wanted.width);
        if (!endlessHeight)
            rows.Demand(cell.rows, wanted.height);
    }
    // Demands of cells over several lines wait until the whole group has been measured.
    columns.MeetDemands();
    rows.MeetDemands();
}

Size UIGrid::MeasureOverride(Size available)
{
    // Must come before FindCells, which clips to the lines and reads their types.
    DefineLines(available);
    const ScratchList<Cell> cells = FindCells();
    const bool hasStarRows = std::ranges::find(cells, Group::StarRows, &Cell::group) != cells.end();
    const bool hasAutoRowsOfStarColumns = std::ranges::any_of(
        cells, [&](const Cell& cell) { return cell.group == Group::StarColumns && (rows.GetSizeTypes(cell.rows) & UIGridLines::Auto); });

    MeasureGroup(cells, Group::Fixed);
    if (!hasAutoRowsOfStarColumns) {
        // Here no automatic row waits for the star columns, so rows go first. Cells in star rows
        // may then widen automatic columns: if these need 80 of 300, the star columns share 220.
        rows.ResolveStars(available.height);
        MeasureGroup(cells, Group::StarRows);
        columns.ResolveStars(available.width);
        MeasureGroup(cells, Group::StarColumns);
    } else if (!hasStarRows) {
        // The other way round: cells in star columns settle the automatic rows first, and the star
        // rows share what is left.
        columns.ResolveStars(available.width);
        MeasureGroup(cells, Group::StarColumns);
        rows.ResolveStars(available.height);
    } else {
        // Each of the two groups needs to know what the other takes. So the first one begins with its widths alone.
        MeasureGroup(cells, Group::StarRows, false, true);
        columns.ResolveStars(available.width);
        MeasureGroup(cells, Group::StarColumns);
        rows.ResolveStars(available.height);
        // The widths are ignored this time, as the star columns have already been shared out by
        // them.
        MeasureGroup(cells, Group::StarRows, true);
    }
    MeasureGroup(cells, Group::Rest);
    return {columns.GetDesiredSize(), rows.GetDesiredSize()};
}

Size UIGrid::ArrangeOverride(Size size)
{
    columns.SetFinalSize(size.width);
    rows.SetFinalSize(size.height);
    VisitChildren([&](UIElement& child) {
        const UIGridLines::Range inColumns = columns.Clip(child.GetColumn(), child.GetColumnSpan());
        const UIGridLines::Range inRows = rows.Clip(child.GetRow(), child.GetRowSpan());
        child.Arrange({columns.GetOffset(inColumns.start), rows.GetOffset(inRows.start), columns.GetSize(inColumns), rows.GetSize(inRows)});
    });
    return size;
}

#include "ui/framework/panels/UIGrid.described.h"
