// XUIProgressBar.h: a value within a range, as a bar and as a text such as "3 / 10".
#pragma once

#include "ui/framework/lookup/SafeUI.h"
#include "ui/framework/lookup/Widget.h"

class UIBorder;
class UIGrid;

/// The bar is an image that is filled, the first of two columns, or both.
class XUIProgressBar final : public Widget
{
    REFLECTED_OBJECT(XUIProgressBar)

public:
    /// The smallest value may also be the greater number. A bar without a range is empty, and keeps its text.
    void SetRange(double min, double max);
    void SetValue(double newValue);
    /// With the number for "<VALUE>", and the end of the range for "<MAX>".
    void SetTextTemplate(const std::string& textTemplate);

    void SetVisibility(UIElement::VisibilityType visibility);
    void ShowText(bool show);
    void SetTextColour(Color colour);
    void SetValueBarColour(Color colour);
    void SetValueBarAtlasSprite(const std::string& sprite);

    MARKED(SafeUIAttribute) Ref<UIImage> uiImageValue;
    MARKED(SafeUIAttribute) Ref<UIBorder> uiBorderValue; ///< in the first column
    MARKED(SafeUIAttribute) Ref<UITextBlock> uiTextBlockValue;
    MARKED(SafeUIAttribute) Ref<UIGrid> uiGridValueLayout;
    bool useMinimalNumbers = false; ///< "1.9K"
    std::string valueTextTemplate = "<VALUE> / <MAX>";

    void EachFrame() override;

private:
    void Repaint();

    double rangeMin = 0;
    double rangeMax = 0;
    double value = 0;
    bool needsToRepaint = true;
};
