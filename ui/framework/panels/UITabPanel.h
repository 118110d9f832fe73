// UITabPanel.h: a panel for the headers of tabs, along one side of what they switch.
#pragma once

#include "ui/framework/panels/UIPanel.h"

/// At the top or the bottom the headers fill as many rows as they need. The first row is the one next to the content. On the left and
/// the right they stand in a column.
class UITabPanel final : public UIPanel
{
    REFLECTED_OBJECT(UITabPanel)

public:
    CALLABLE UIDockType GetTabAlignment() const { return tabAlignment; }
    CALLABLE void SetTabAlignment(UIDockType value) { Change(tabAlignment, value, UIProperty::TabAlignment); }

protected:
    Size MeasureOverride(Size available) override;
    Size ArrangeOverride(Size size) override;

    UIDockType tabAlignment = UIDockType::Top;

private:
    bool HasRows() const { return tabAlignment == UIDockType::Top || tabAlignment == UIDockType::Bottom; }
    /// Visits the children that aren't collapsed.
    template<class Visitor>
    void VisitHeaders(Visitor visit) const;
    void ArrangeRows(float width);
    void ArrangeColumn(float width);

    static const UIPropertyHandlers<UITabPanel> propertyHandlers;

    // As of the last measure.
    TRANSIENT int rowCount = 1;
    TRANSIENT float rowHeight = 0;
};
