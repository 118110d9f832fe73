// UIWrapPanel.h: a panel whose children follow each other like words in a text.
#pragma once

#include "ui/framework/panels/UIPanel.h"

template<class T>
class ScratchList;

class UIWrapPanel final : public UIPanel
{
    REFLECTED_OBJECT(UIWrapPanel)

public:
    enum class OrientationType {
        Horizontal, ///< lines from left to right, one below the other
        Vertical    ///< lines from top to bottom, side by side
    };

    CALLABLE OrientationType GetOrientation() const { return orientation; }
    CALLABLE void SetOrientation(OrientationType value) { Change(orientation, value, UIProperty::Orientation); }
    /// The size of every child, whatever it wants; NaN for none. In layout units.
    CALLABLE float GetItemWidth() const { return itemWidth; }
    CALLABLE void SetItemWidth(float value) { Change(itemWidth, value, UIProperty::ItemWidth); }
    CALLABLE float GetItemHeight() const { return itemHeight; }
    CALLABLE void SetItemHeight(float value) { Change(itemHeight, value, UIProperty::ItemHeight); }

protected:
    Size MeasureOverride(Size available) override;
    Size ArrangeOverride(Size size) override;

    OrientationType orientation = OrientationType::Horizontal;
    float itemWidth = NAN;
    float itemHeight = NAN;

private:
    struct Line {
        int count = 0; ///< of children
        float length = 0;
        float thickness = 0;
    };

    Size GetItemSize(const UIElement& child) const;
    ScratchList<Line> BreakLines(Size space) const;

    static const UIPropertyHandlers<UIWrapPanel> propertyHandlers;
};
