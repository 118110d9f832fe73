// ModalDialog_PurchaseGoldSquare.h: the player buys the boost of a slot for perks, and makes it stronger.
#pragma once

#include "ui/shell/dialogs/ModalDialogPrefabBase.h"

class XUIPurchaseButton;

class ModalDialog_PurchaseGoldSquare final : public ModalDialogPrefabBase
{
    REFLECTED_OBJECT(ModalDialog_PurchaseGoldSquare)

public:
    struct Payload {
        std::int32_t slotIndex = 0; ///< see PerkSlots.h
    };
    using Answer = std::int32_t; ///< how often he has bought something
    /// Ends when he has closed it, or at once if the slot has no boost.
    static Task<std::int32_t> Ask(std::int32_t slotIndex);

    Ref<UITextBlock> uiTextBlockLevel;
    Ref<UITextBlock> uiTextBlockValueCurrent;
    Ref<UITextBlock> uiTextBlockValueNext;
    Ref<XUIPurchaseButton> buttonPurchase;
    TRANSIENT Payload payload;
    TRANSIENT Answer answer = 0;

protected:
    Layers GetLayer() const override { return Layers::ZubUI_Overlay; }
    void WhenBound() override;
    void Populate() override { ShowDetails(); }
    void OnAndroidBackButton() override { HideI(); }

private:
    void ShowDetails() const;
    Task<> Purchase();
};
