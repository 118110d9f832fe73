// UIDockPanel.h: a panel whose children each take a side of the space that those before them left.
#pragma once

#include "ui/framework/panels/UIPanel.h"

class UIDockPanel final : public UIPanel
{
    REFLECTED_OBJECT(UIDockPanel)

public:
    /// Whether the last child gets all that is left, whatever its side.
    CALLABLE bool GetLastChildFill() const { return lastChildFill; }
    CALLABLE void SetLastChildFill(bool value) { Change(lastChildFill, value, UIProperty::LastChildFill); }

protected:
    Size MeasureOverride(Size available) override;
    Size ArrangeOverride(Size size) override;

    bool lastChildFill = true;

private:
    static const UIPropertyHandlers<UIDockPanel> propertyHandlers;
};
