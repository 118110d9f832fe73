// UIUniformGrid.h: a panel of equal cells, filled row by row.
#pragma once

#include "ui/framework/panels/UIPanel.h"

class UIUniformGrid final : public UIPanel
{
    REFLECTED_OBJECT(UIUniformGrid)

public:
    /// 0 asks for as many as the children need. The next layout replaces it by their number, which then stays, however many children
    /// there are later.
    CALLABLE int GetRows() const { return rows; }
    CALLABLE void SetRows(int value) { Change(rows, value, UIProperty::Rows); }
    CALLABLE int GetColumns() const { return columns; }
    CALLABLE void SetColumns(int value) { Change(columns, value, UIProperty::Columns); }
    /// How many cells of the first row stay empty.
    CALLABLE int GetFirstColumn() const { return firstColumn; }
    CALLABLE void SetFirstColumn(int value) { Change(firstColumn, value, UIProperty::FirstColumn); }

protected:
    Size MeasureOverride(Size available) override;
    Size ArrangeOverride(Size size) override;

    int rows = 0;
    int columns = 0;
    int firstColumn = 0;

private:
    void UpdateComputedValues();

    static const UIPropertyHandlers<UIUniformGrid> propertyHandlers;
};
