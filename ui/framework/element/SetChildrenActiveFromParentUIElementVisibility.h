// SetChildrenActiveFromParentUIElementVisibility.h: switches off what belongs to an element that can't be seen.
#pragma once

#include "ui/framework/element/UIElement.h"

/// The objects directly below its own are active while the nearest element, from its own object upwards, is visible.
class SetChildrenActiveFromParentUIElementVisibility final : public Component
{
    REFLECTED_OBJECT(SetChildrenActiveFromParentUIElementVisibility)

public:
    void WhenStarted() override;
    void EachFrame() override;

private:
    void UpdateActiveState();

    Ref<UIElement> parent;
    UIElement::VisibilityType visibility = UIElement::VisibilityType::Visible;
};
