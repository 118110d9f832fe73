// UIGrid.h: a panel of columns and rows, in which each child says which cells it covers.
#pragma once

#include "ui/framework/panels/UIGridLines.h"
#include "ui/framework/panels/UIPanel.h"

template<class T>
class ScratchList;

/// A child beyond the last column or row stands in that one. Without definitions there is one column, or row, of the whole size.
class UIGrid final : public UIPanel
{
    REFLECTED_OBJECT(UIGrid)

public:
    CALLABLE const std::vector<UIGridColumn>& GetColumnDefinitions() const { return columnDefinitions; }
    CALLABLE void SetColumnDefinitions(const std::vector<UIGridColumn>& value)
    {
        Change(columnDefinitions, value, UIProperty::ColumnDefinitions);
    }
    CALLABLE const std::vector<UIGridRow>& GetRowDefinitions() const { return rowDefinitions; }
    CALLABLE void SetRowDefinitions(const std::vector<UIGridRow>& value) { Change(rowDefinitions, value, UIProperty::RowDefinitions); }

    /// The upper left corner of a cell as of the last layout, in layout units from that of the grid. Zero if there is no such cell.
    Vector2 CellOffset(int row, int column) const;

protected:
    Size MeasureOverride(Size available) override;
    Size ArrangeOverride(Size size) override;
    void OnChildCellChanged() override { InvalidateMeasure(); }

    std::vector<UIGridRow> rowDefinitions;
    std::vector<UIGridColumn> columnDefinitions;

private:
    /// What a cell covers. Cells are measured in groups, as what some need decides what is left for others.
    enum class Group : std::uint8_t {
        Fixed,       ///< no stars
        StarRows,    ///< stars in its rows, and automatic columns without stars
        StarColumns, ///< stars in its columns, and none in its rows
        Rest
    };
    struct Cell {
        Ref<UIElement> child;
        UIGridLines::Range columns;
        UIGridLines::Range rows;
        Group group;
    };

    void DefineLines(Size available);
    ScratchList<Cell> FindCells() const;
    void MeasureGroup(std::span<const Cell> cells, Group group, bool ignoreWidths = false, bool endlessHeight = false);

    static const UIPropertyHandlers<UIGrid> propertyHandlers;

    TRANSIENT UIGridLines columns;
    TRANSIENT UIGridLines rows;
};
