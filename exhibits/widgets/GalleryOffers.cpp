/*
 * Fills small offer panels with sample texts and then creates one tile for each scheduled pack,
 * one after another. Creating a tile suspends the coroutine, so the page may be gone when it
 * resumes.
 */
#include "exhibits/widgets/GalleryOffers.h"

#include "frontend/store/offers/OfferController.h"
#include "frontend/store/offers/XUIPanelBlackMarketMini.h"
#include "frontend/store/offers/XUIPanelOfferLink.h"
#include "ui/framework/panels/UIStackPanel.h"
#include "ui/shell/XUIPurchaseButton.h"

Task<> GalleryPageOffers::PopulateAsync()
{
    // Lets the loop notice that the page was destroyed during a wait.
    const Ref<GalleryPageOffers> self = this;
    marketsBoth->PopulateTexts("Black market", "Have a look");
    marketsBoth->ShowNotifyWidget(2, XUINotifyIcon::Badge::Red, true);
    marketsPrompt->PopulateTexts("Black market", "");
    marketsAction->PopulateTexts("", "Have a look");
    // A local copy in the coroutine, so the loop's references stay valid across the waits. It may
    // be empty, in which case the link gets an empty ID.
    const std::vector<CardEventManager::EventDetails> packs = CardEventManager::Instance()->ScheduledEventItems();
    link->Populate(packs.empty() ? "" : packs.front().eventItem.friendlyID, "Three perks in each", true,
                   Bind(this, [](GalleryPageOffers& page, const std::string& pack) { page.marketsAction->PopulateTexts("", pack); }));
    for (const CardEventManager::EventDetails& pack : packs) {
        // Must come before tiles is read, since that is a member of the page. After the wait, the
        // rest of the pass touches only the tile.
        if (!self)
            co_return;
        const Ref<OfferController> tile =
            co_await OfferController::CreateDynamicUI(OfferController::ControllerType::Panel, OfferItemData(pack), tiles.Get());
        // Covers both a tile that could not be created and one without a purchase button.
        if (auto* purchase = tile ? tile->GetSceneObject().GetComponentInChildren<XUIPurchaseButton>(true) : nullptr)
            purchase->isValid = Bind([] { return false; }); // Other pages give him money that the server knows nothing of.
    }
}

#include "exhibits/widgets/GalleryOffers.described.h"
