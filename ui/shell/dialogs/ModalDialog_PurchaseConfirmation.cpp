/*
 * Shows a cost on a purchase button and tells whether the player pressed it. The answer starts as
 * false and only the click changes it, so leaving with the back key counts as a refusal. Nothing
 * is charged here.
 */
#include "ui/shell/dialogs/ModalDialog_PurchaseConfirmation.h"

#include "ui/framework/lookup/UIPrefabContainer.h"
#include "ui/shell/XUIPurchaseButton.h"

Task<bool> ModalDialog_PurchaseConfirmation::Ask(std::string cost)
{
    co_return co_await Await<ModalDialog_PurchaseConfirmation>(&UIPrefabContainer::prefabDialogPurchaseConfirmation, {std::move(cost)},
                                                               {.fader = DialogBasePayload::FaderType::Dark});
}

void ModalDialog_PurchaseConfirmation::WhenBound()
{
    buttonPurchase->onClick = Bind<&ModalDialog_PurchaseConfirmation::OnClickPurchase>(this);
}

void ModalDialog_PurchaseConfirmation::Populate()
{
    buttonPurchase->Show({.cost = payload.commodity});
}

void ModalDialog_PurchaseConfirmation::OnClickPurchase()
{
    // A click while busy must not change the answer.
    if (IsBusy())
        return;
    answer = true;
    HideI();
}

#include "ui/shell/dialogs/ModalDialog_PurchaseConfirmation.described.h"
