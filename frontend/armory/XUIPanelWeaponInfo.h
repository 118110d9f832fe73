// XUIPanelWeaponInfo.h: the name, type and regions of a weapon that the player gets, or two lines about something else.
#pragma once

#include "ui/framework/element/UIElement.h"
#include "ui/framework/lookup/Widget.h"

class UITextBlock;
struct WeaponCardDefinition;

class XUIPanelWeaponInfo final : public Widget
{
    REFLECTED_OBJECT(XUIPanelWeaponInfo)

public:
    void Populate(const WeaponCardDefinition& weapon) const;
    void Populate(const std::string& textMain, const std::string& textSub) const;

    UIElement::VisibilityType GetVisibility() const { return GetUI().GetVisibility(); }
    void SetVisibility(UIElement::VisibilityType visibility) const { GetUI().SetVisibility(visibility); }

    Ref<UITextBlock> uiTextBlockName;
    Ref<UITextBlock> uiTextBlockType;
    Ref<UIElement> uiElementRegion;
    Ref<UITextBlock> uiTextBlockRegion;
    Ref<UIElement> uiElementPremiumGradient; ///< behind weapons with two stars or more
    Ref<UIElement> uiElementNonPremiumGradient;

private:
    UIElement& GetUI() const { return GetSceneObject().RequireComponent<UIElement>(); }
};
