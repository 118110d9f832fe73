/*
 * Puts an offer before the player and turns his reaction into a bool. The payload passed to Ask
 * fills the texts and the button in Populate; a click on the button sets the answer and hides the
 * dialog. Nothing is bought here.
 */
#include "frontend/events/screen/ModalDialog_PurchaseEventItem.h"

#include "ui/framework/lookup/UIPrefabContainer.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/shell/XUIPurchaseButton.h"
#include "ui/text/TextManager.h"
#include "ui/text/UIPalette.h"

Task<bool> ModalDialog_PurchaseEventItem::Ask(Payload payload)
{
    return Await<ModalDialog_PurchaseEventItem>(&UIPrefabContainer::prefabDialogPurchaseEventItem, std::move(payload),
                                                {.fader = DialogBasePayload::FaderType::Dark, .delayBeforePossibleClosing = 0.4f});
}

void ModalDialog_PurchaseEventItem::WhenBound()
{
    buttonPurchase->onClick = Bind<&ModalDialog_PurchaseEventItem::OnClickPurchase>(this);
}

void ModalDialog_PurchaseEventItem::Populate()
{
    SafeUI::SetText(uiTextBlockHeaderTitle, TextManager::Msg(payload.title));
    uiTextBlockPrompt->SetText(UIPalette::Expand(TextManager::Msg(payload.prompt)));
    uiTextBlockPurchasePrompt->SetText(payload.purchasePrompt);
    // Show's result decides whether the button is there at all: if it returns false for this cost,
    // the button collapses.
    buttonPurchase->SetVisibility(buttonPurchase->Show({.cost = payload.purchaseCommodity}) ? UIElement::VisibilityType::Visible
                                                                                            : UIElement::VisibilityType::Collapsed);
}

void ModalDialog_PurchaseEventItem::OnClickPurchase()
{
    if (IsBusy())
        return;
    // Set before hiding, since the back button also calls HideI but leaves the answer at false.
    answer = true;
    HideI();
}

#include "frontend/events/screen/ModalDialog_PurchaseEventItem.described.h"
