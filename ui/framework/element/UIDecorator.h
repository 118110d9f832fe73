// UIDecorator.h: an element around another one.
#pragma once

#include "ui/framework/element/UISingleChildElement.h"

class UIDecorator : public UISingleChildElement
{
    REFLECTED_OBJECT(UIDecorator)

public:
    /// Only classes that draw one add it to their size.
    CALLABLE RectOffset GetBorder() const { return border; }
    CALLABLE void SetBorder(RectOffset value) { Change(border, value, UIProperty::Border); }
    CALLABLE RectOffset GetPadding() const { return padding; }
    CALLABLE void SetPadding(RectOffset value) { Change(padding, value, UIProperty::Padding); }
    /// Whether the child is clipped to what border and padding leave.
    CALLABLE bool GetClipToInside() const { return clipToInside; }
    CALLABLE void SetClipToInside(bool value) { Change(clipToInside, value, UIProperty::ClipToInside); }

protected:
    void RenderOverride() override;
    /// For classes that draw a frame: the child's size with border and padding around it.
    Size MeasureWithFrame(Size available);
    /// Arranges the child within them, and returns the whole size.
    Size ArrangeWithinFrame(Size size);

    RectOffset border;
    RectOffset padding;
    bool clipToInside = true;

private:
    static const UIPropertyHandlers<UIDecorator> propertyHandlers;
};
