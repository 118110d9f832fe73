// ModalDialog_PurchaseEventItem.h: offers something of an event that the player can have at once, such as a stage.
//
//     if (co_await ModalDialog_PurchaseEventItem::Ask({.title = "TX_...", .prompt = "TX_...", .purchaseCommodity = "commodityHard:20"}))
//         ... // He can pay it, and wants to. Whoever has asked buys it.
#pragma once

#include "ui/shell/dialogs/ModalDialogPrefabBase.h"

class XUIPurchaseButton;

class ModalDialog_PurchaseEventItem final : public ModalDialogPrefabBase
{
    REFLECTED_OBJECT(ModalDialog_PurchaseEventItem)

public:
    struct Payload {
        // Both may be keys.
        std::string title = {};
        std::string prompt = {};         ///< with colours: see UIPalette
        std::string purchasePrompt = {}; ///< above the button, and no key
        std::string purchaseCommodity = {};
    };
    using Answer = bool;
    static Task<bool> Ask(Payload payload);

    Ref<UITextBlock> uiTextBlockPrompt;
    Ref<UITextBlock> uiTextBlockPurchasePrompt;
    Ref<XUIPurchaseButton> buttonPurchase;

    TRANSIENT Payload payload;
    TRANSIENT Answer answer = false;

protected:
    Layers GetLayer() const override { return Layers::ZubUI_Overlay; }
    void WhenBound() override;
    void Populate() override;
    void OnAndroidBackButton() override { HideI(); }

private:
    void OnClickPurchase();
};
