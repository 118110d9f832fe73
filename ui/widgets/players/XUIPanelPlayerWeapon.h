// XUIPanelPlayerWeapon.h: the weapon with which a player takes part in a match.
#pragma once

#include "ui/framework/lookup/SafeUI.h"
#include "ui/framework/lookup/Widget.h"

class XUIPanelPlayerWeapon final : public Widget
{
    REFLECTED_OBJECT(XUIPanelPlayerWeapon)

public:
    /// By its friendly id. Empty for none.
    void Populate(const std::string& weaponID);

    Ref<UITextBlock> uiTextBlockName;
    Ref<UITextBlock> uiTextBlockRegion;
    Ref<UITextBlock> uiTextBlockWeaponType;
    Ref<UIElement> uiElementNonPremiumGradient;
    Ref<UIElement> uiElementPremiumGradient; ///< for those with more than one star
};
