// XUIMissionWeaponDuplicateMode.h: the panel of the armoury about further copies of a weapon: what they bring, and how to get another one.
#pragma once

#include "frontend/armory/XUIArmoryPanel.h"
#include "frontend/store/offers/OfferItemData.h"
#include "ui/framework/element/UIElement.h"

class UITextBlock;
class XUIButtonHelper;
class XUIPanelWeaponDuplicate;
class XUIPurchaseButton;

class XUIMissionWeaponDuplicateMode final : public XUIArmoryPanel
{
    REFLECTED_OBJECT(XUIMissionWeaponDuplicateMode)

public:
    /// Fills the button that opens the panel, and what is around it. They are hidden for a weapon that copies don't make better.
    static void PopulateModeButton(const WeaponCardDefinition& weapon, UIElement& uiModeRoot, XUIButtonHelper& button,
                                   UITextBlock& uiTextBlockTag);

    bool IsFor(const ArmoryView& view) const override { return view.panel == ArmoryPanel::Copies; }
    void Fill(const ArmoryView& view) override;
    void CleanUp() override;

    Ref<XUIPanelWeaponDuplicate> progress;
    Ref<UIElement> uiElementOption; ///< how he gets another one, if it's for sale
    Ref<UITextBlock> uiTextBlockOptionTag;
    Ref<XUIPurchaseButton> buttonOptionPurchase;
    Ref<XUIButtonHelper> buttonClose;

protected:
    void WhenBound() override;

private:
    void OnClickPurchase();
    /// For copies that have no price of their own.
    Task<> FindOffer(std::string itemID);
    Task<> Purchase(std::string weaponID, std::string itemID);
    static Task<> SellPack(std::string id);
    /// The screen may be left meanwhile.
    static Task<> ShowNewCopy(std::string weaponID, bool canEquip);

    std::string purchaseID;             ///< of a copy. Empty if none is for sale
    std::string packID;                 ///< else a pack that is for sale now and may bring one
    std::optional<OfferItemData> offer; ///< by which that copy is sold, if it has no price of its own
    std::string askedFor;               ///< its purchase, once it was asked for
    TaskHandle purchase;
};
