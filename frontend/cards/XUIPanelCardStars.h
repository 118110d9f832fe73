// XUIPanelCardStars.h: a row of stars, some of which are lit.
#pragma once

#include "ui/framework/lookup/SafeUI.h"
#include "ui/framework/lookup/Widget.h"

class XUIPanelCardStars final : public Widget
{
    REFLECTED_OBJECT(XUIPanelCardStars)

public:
    /// The others are dark, or take no space.
    void Show(int stars, bool hideUnused) const;
    void Collapse() const { SetVisibility(UIElement::VisibilityType::Collapsed); }
    void Hide() const { SetVisibility(UIElement::VisibilityType::Hidden); }

    std::vector<Ref<UIImage>> uiImageStars; ///< from left to right

private:
    void SetVisibility(UIElement::VisibilityType visibility) const;
};
