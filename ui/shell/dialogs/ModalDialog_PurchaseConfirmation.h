// ModalDialog_PurchaseConfirmation.h: asks who is about to spend much whether he means it. XUIPurchaseButton opens it.
#pragma once

#include "ui/shell/dialogs/ModalDialogPrefabBase.h"

class XUIPurchaseButton;

class ModalDialog_PurchaseConfirmation final : public ModalDialogPrefabBase
{
    REFLECTED_OBJECT(ModalDialog_PurchaseConfirmation)

public:
    struct Payload {
        std::string commodity; ///< "commodityHard:100"
    };
    using Answer = bool;
    static Task<bool> Ask(std::string cost);

    Ref<XUIPurchaseButton> buttonPurchase; ///< only shows the price: otherwise it would ask, too
    TRANSIENT Payload payload;
    TRANSIENT Answer answer = false;

protected:
    void WhenBound() override;
    void Populate() override;
    void OnAndroidBackButton() override { HideI(); }

private:
    void OnClickPurchase();
};
