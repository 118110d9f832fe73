/*
 * Sells one currency in a small dialog, so that a player who can't pay for something needn't leave
 * it for the full shop. Others reach it through the hooks of ShopServices that are filled here.
 * Populate sets the texts; Populate_Async adds the free advert tile, then waits for the offers and
 * adds theirs. Tiles report back in two ways: a change updates the note that there is nothing to
 * buy, and a purchase goes to NotePurchase, which closes the dialog once the cost can be paid.
 */
#include "frontend/store/ModalDialog_PurchaseCommodityLite.h"

#include "analytics/AnalyticsDataManager.h"
#include "engine/Time.h"
#include "frontend/store/AdManager.h"
#include "frontend/store/StoreOffers.h"
#include "frontend/store/XUIPanelPurchaseCommodity.h"
#include "ui/framework/lookup/UIPrefabContainer.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/shell/MenuRules.h"
#include "ui/shell/ShopServices.h"
#include "ui/shell/XUIPurchaseButton.h"
#include "ui/text/TextManager.h"
#include "ui/text/TextTokens.h"

using enum UIElement::VisibilityType;

namespace
{

// The advert tile counts too: with one there is room for five offers.
constexpr std::size_t mostTiles = 6;

// Serves both the title's message and the analytics, so a new name changes both. Whatever isn't
// Hard counts as Cash.
const char* GetStoreName(StoreType store)
{
    return store == StoreType::Hard ? "Hard" : "Cash";
}

// The hook for opening returns nothing, so the lambda drops whether something was bought.
const HookFiller<> smallShop[]{
    {ShopServices::hasSmallShop, &ModalDialog_PurchaseCommodityLite::CanOpen},
    {ShopServices::openSmallShop,
     [](StoreType store, std::string cost) -> Task<> { co_await ModalDialog_PurchaseCommodityLite::Open(store, std::move(cost)); }},
};

} // namespace

bool ModalDialog_PurchaseCommodityLite::CanOpen(StoreType store)
{
    // Looks at the list of types, not at what the server has for them, so the dialog can still
    // turn out empty. Stores other than cash and diamonds have no such list.
    return !GetCurrencyOfferTypes(store).empty() && !FindOpen<ModalDialog_PurchaseCommodityLite>();
}

Task<bool> ModalDialog_PurchaseCommodityLite::Open(StoreType store, std::string cost)
{
    // The result is also false if it couldn't open, so a caller can't tell that from a player who
    // bought nothing.
    if (!CanOpen(store))
        co_return false;
    co_return co_await Await<ModalDialog_PurchaseCommodityLite>(&UIPrefabContainer::prefabDialogPurchaseCommodityLite,
                                                                {store, std::move(cost)}, {.fader = DialogBasePayload::FaderType::Dark});
}

void ModalDialog_PurchaseCommodityLite::Populate()
{
    openedAt = Time::unscaledTime;
    const std::string title = "TX_DIALOG_PurchaseCommodityLite_Title";
    // For diamonds this tries the title ending in "_Hard", and falls back to the common title if
    // there is no such message.
    const std::string own = fmt::format("{}_{}", title, GetStoreName(payload.store));
    SafeUI::SetText(uiTextBlockHeaderTitle, TextManager::Msg(TextManager::GetHasMessage(own) ? own : title));
    uiTextBlockInterstitialPrompt->SetVisibility(
        GetAreInterstitialsEnabled() && AdManager::Instance()->GetHasItem(AdManager::Zone::Interstitial) ? Visible : Collapsed);
}

Task<> ModalDialog_PurchaseCommodityLite::Populate_Async()
{
    const Ref<ModalDialog_PurchaseCommodityLite> self = this;
    const auto noteIt = Bind<&ModalDialog_PurchaseCommodityLite::NotePurchase>(this);
    const AdManager& adverts = *AdManager::Instance();
    // Added before the wait, so the free tile comes first and doesn't depend on the request.
    if (payload.store == StoreType::Cash && adverts.GetHasItem(AdManager::Zone::Cash))
        AddTile().PopulateFreeCash(noteIt);
    if (payload.store == StoreType::Hard && adverts.GetHasItem(AdManager::Zone::Hard))
        AddTile().PopulateFreeGold(noteIt);
    const std::vector<std::string> types = GetCurrencyOfferTypes(payload.store);
    // The result has one entry for each type in the same order, which lets the loop pair offers[i]
    // with types[i].
    const auto offers = co_await GetStoreOffers(types);
    if (!self)
        co_return;
    // Passes over types without an offer, gifts, and offers whose meta text has neither "ci" nor
    // "cm". Those don't use up a place.
    for (std::size_t i = 0; i < offers.size() && tiles.size() < mostTiles; ++i)
        if (const auto& offer = offers[i];
            offer && !IsGift(*offer) &&
            !(GetCommaSeparatedProperty(offer->meta, "ci").empty() && GetCommaSeparatedProperty(offer->meta, "cm").empty()))
            AddTile().Populate(types[i], *offer, noteIt);
    // Needed even if the loop added nothing, as then no tile would report a change.
    ShowWhetherEmpty();
}

// The tile comes back empty, and the caller has to populate it. It already counts towards the
// limit.
XUIPanelPurchaseCommodity& ModalDialog_PurchaseCommodityLite::AddTile()
{
    auto& tile = XUIPanelPurchaseCommodity::Create(layout->GetTransform());
    tiles.emplace_back(&tile);
    tile.onChange.Add(Bind<&ModalDialog_PurchaseCommodityLite::ShowWhetherEmpty>(this));
    return tile;
}

void ModalDialog_PurchaseCommodityLite::ShowWhetherEmpty()
{
    // Tiles stay in the list when they are hidden or gone, so its size doesn't tell. With no tiles
    // at all this is true as well.
    const bool isEmpty = std::ranges::none_of(tiles, [](const XUIPanelPurchaseCommodity* tile) { return tile && tile->IsShown(); });
    uiTextBlockNothing->SetVisibility(isEmpty ? Visible : Collapsed);
}

void ModalDialog_PurchaseCommodityLite::NotePurchase()
{
    // Stays true if the cost is still out of reach and he closes the dialog himself, so the result
    // and the analytics count the purchase.
    answer = true;
    if (XUIPurchaseButton::CanAfford(payload.cost))
        HideI();
}

void ModalDialog_PurchaseCommodityLite::OnHideComplete()
{
    if (AnalyticsDataManager* hub = AnalyticsDataManager::NullableInstance())
        hub->LogStoreInteraction({.context = AnalyticsDataManager::BuildContextInformation(),
                                  .timeSpent = Time::unscaledTime - openedAt,
                                  .outcome = {answer ? "purchase_made" : "no_purchase"},
                                  .storeType = GetStoreName(payload.store)});
    ModalDialogPrefabBase::OnHideComplete();
}

#include "frontend/store/ModalDialog_PurchaseCommodityLite.described.h"
