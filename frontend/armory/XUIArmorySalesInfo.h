// XUIArmorySalesInfo.h: what the weapon in view is good for: a list that the player opens, and with what it's offered to him. While a
// lesson asks him to buy it, the list is open and compares it with his own.
#pragma once

#include "frontend/armory/WeaponStatistics.h"
#include "frontend/armory/XUIArmoryPanel.h"

class UIElement;
class UIImage;
class UIStackPanel;
class UITextBlock;
class XUIButtonHelper;

class XUIArmorySalesInfo final : public XUIArmoryPanel
{
    REFLECTED_OBJECT(XUIArmorySalesInfo)

public:
    bool IsFor(const ArmoryView& view) const override { return view.IsWholeWeapon(); }
    void Fill(const ArmoryView& view) override;
    /// The next time it's closed again.
    void CleanUp() override;

    Ref<XUIButtonHelper> buttonSalesInfo;
    Ref<UIImage> uiImageArrow;
    Ref<UIElement> uiElementSalesInfo;
    Ref<UIStackPanel> uiStackPanelSalesInfoStats;
    Ref<UIElement> uiElementSpecialOffer;
    Ref<UITextBlock> uiTextBlockSpecialOfferInfo;
    Ref<UITextBlock> uiTextBlockSpecialOfferInfoE1;
    Ref<UITextBlock> uiTextBlockSpecialOfferInfoE2;

protected:
    void WhenBound() override;

private:
    void OnClickSalesInfo();
    void ShowIsOpen() const;
    void ShowOffer() const;
    void ShowStatistics(const WeaponCardDefinition& weapon, std::vector<WeaponStatistic> newStatistics);

    bool isOpen = false;
    bool isCompared = false;
    const WeaponCardDefinition* shownWeapon = nullptr; ///< whose statistics these are. Null for none
    std::vector<WeaponStatistic> statistics;
    WeaponOffer offer;
};
