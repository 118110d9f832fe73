/*
 * Puts the purchase panel for one pack into a dialog and answers whether something was bought. The
 * panel calls NotePurchase after a purchase, which sets the answer but doesn't close the dialog.
 */
#include "frontend/store/packs/ModalDialog_CardPack.h"

#include "frontend/store/packs/XUIPanelPurchaseCardPack.h"
#include "ui/framework/lookup/UIPrefabContainer.h"

Task<bool> ModalDialog_CardPack::Sell(CardEventManager::EventDetails pack)
{
    co_return co_await Await<ModalDialog_CardPack>(&UIPrefabContainer::prefabDialogCardPack, {std::move(pack)},
                                                   {.fader = DialogBasePayload::FaderType::Dark});
}

void ModalDialog_CardPack::Populate()
{
    XUIPanelPurchaseCardPack::Create(uiElementPack->GetTransform()).Populate(payload.pack, Bind<&ModalDialog_CardPack::NotePurchase>(this));
}

#include "frontend/store/packs/ModalDialog_CardPack.described.h"
