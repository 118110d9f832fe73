/*
 * Fills one page of the shop, and looks after it while the player sees it. PopulateAsync clears
 * the shelves, puts the advert first, then walks the page's offer types and makes a tile, a pack
 * panel or an offer panel for what they bring. Offers and packs are noted in wares, where
 * ScrollToFocus finds the one to bring into view. isPopulated keeps the page from being filled
 * twice, until a bought offer or Shutdown resets it. OnGainFocus and OnLoseFocus enclose a visit,
 * whose length and outcome go to analytics.
 */
#include "frontend/store/shop/XUIPanelShopPage.h"

#include "analytics/AnalyticsDataManager.h"
#include "core/EnumHelper.h"
#include "engine/Time.h"
#include "flow/menus/MenuController.h"
#include "frontend/cards/LootDropManager.h"
#include "frontend/store/AdManager.h"
#include "frontend/store/StoreOffers.h"
#include "frontend/store/XUIPanelPurchaseCommodity.h"
#include "frontend/store/offers/OfferControllerGeneric.h"
#include "frontend/store/offers/OfferLayouts.h"
#include "frontend/store/offers/OfferUnavailable.h"
#include "frontend/store/packs/XUIPanelPurchaseCardPack.h"
#include "frontend/store/shop/ShopContent.h"
#include "frontend/store/shop/ShopNews.h"
#include "frontend/tutorial/TutorialManager.h"
#include "player/ProfileManager.h"
#include "ui/framework/controls/UIScrollViewer.h"
#include "ui/framework/lookup/UIHelper.h"
#include "ui/framework/lookup/UIPrefabContainer.h"
#include "ui/framework/lookup/Widget.h"
#include "ui/framework/panels/UIStackPanel.h"
#include "ui/shell/MenuRules.h"
#include "ui/shell/dialogs/ModalDialog_GenericConfirmation.h"
#include "ui/text/TextTokens.h"

using enum UIElement::VisibilityType;

namespace
{

constexpr std::string_view lesson = "supplyDrop";

/// Whether tiles show it. Others come with a layout of their own.
bool IsForTile(const MetaOffer& offer)
{
    return !GetCommaSeparatedProperty(offer.meta, "ci").empty() || !GetCommaSeparatedProperty(offer.meta, "cm").empty();
}

/// Also those that no layout has seen yet. None for no shelf.
std::span<Transform* const> GetPanels(const UIElement* shelf)
{
    return shelf ? shelf->GetTransform().GetChildren() : std::span<Transform* const>();
}

bool IsShown(const Transform& panel)
{
    return panel.GetSceneObject().RequireComponent<UIElement>().GetVisibility() == Visible;
}

} // namespace

Callback<void()> XUIPanelShopPage::GetTitleInfoAction()
{
    if (storeType != StoreType::Consumables_All)
        return {};
    return Bind([] {
        ModalDialog_GenericConfirmation::ShowOneButtonPositive({.title = "TX_DIALOG_PurchaseCommodity_Title_Consumables",
                                                                .prompts = {"TX_DIALOG_PurchaseCommodity_TitleTip_Consumables"},
                                                                .positivePrompt = "TX_GENERIC_OK",
                                                                .fader = DialogBasePayload::FaderType::Dark});
    });
}

// ---- What is on its shelves

Task<> XUIPanelShopPage::PopulateAsync()
{
    if (isPopulated)
        co_return;
    Clear(); // The player may have left it while it was being filled.
    AddAdvert();
    const std::vector<std::string> types = GetOfferTypes(storeType);
    // offers[i] is read as the answer to types[i], and is empty where there is no offer. Dynamic
    // offers and packs come from ShopContent, so their entries aren't read.
    const std::vector<std::optional<MetaOffer>> offers = co_await GetStoreOffers(types);
    for (std::size_t i = 0; i < types.size(); ++i) {
        if (types[i] == "Dynamic") {
            const std::vector<OfferItemData> dynamicOffers = GetShopOffers();
            // Each panel is awaited before the next is begun, so they keep the order of the list
            // even if one takes long to load.
            for (const OfferItemData& offer : dynamicOffers)
                co_await AddOffer(offer);
            if (uiStackPanel && !dynamicOffers.empty()) // A page without any says so itself.
                Widget::Make<OfferUnavailable>(*MenuController::uiPrefabs()->prefabPanelOfferUnavailable, uiStackPanel->GetTransform());
        } else if (types[i] == "Gacha") {
            // A pack without a value for "cp" is shown as an offer, but keeps its id so that links
            // find it.
            for (const CardEventManager::EventDetails& pack : GetShopPacks())
                if (GetCommaSeparatedProperty(pack.eventItem.metaData, "cp").empty())
                    co_await AddOffer(OfferItemData(pack), pack.eventItem.friendlyID);
                else
                    AddPack(pack);
        } else if (offers[i]) {
            if (IsForTile(*offers[i]))
                AddStoreOffer(types[i], *offers[i]);
            else
                co_await AddOffer(OfferItemData(types[i], *offers[i]));
        }
    }
    // Set only after the last await: a filling that was broken off leaves it false, and the next
    // one starts over with Clear.
    isPopulated = true;
}

/// What costs nothing comes first.
void XUIPanelShopPage::AddAdvert()
{
    const auto noteIt = Bind<&XUIPanelShopPage::NotePurchase>(this);
    const AdManager& adverts = *AdManager::Instance();
    if (storeType == StoreType::Cash && adverts.GetHasItem(AdManager::Zone::Cash)) {
        if (XUIPanelPurchaseCommodity* tile = AddTile(false))
            tile->PopulateFreeCash(noteIt);
    } else if (storeType == StoreType::Hard && adverts.GetHasItem(AdManager::Zone::Hard)) {
        if (XUIPanelPurchaseCommodity* tile = AddTile(false))
            tile->PopulateFreeGold(noteIt);
    }
}

/// Null if there is no room.
XUIPanelPurchaseCommodity* XUIPanelShopPage::AddTile(bool isGift)
{
    constexpr std::size_t mostTiles = 6;
    struct Size {
        float width, height; // In layout units.
    };
    constexpr Size inGrid{312, 262}, inList{312, 436};

    UIElement* shelf = uiGridLayout ? uiGridLayout.Get() : uiStackPanel.Get();
    // Only the grid is limited. The advert's tile counts as well, so beside it five offers find
    // room and a sixth is dropped.
    if (!shelf || (uiGridLayout && tileCount >= mostTiles))
        return nullptr;
    ++tileCount;
    auto& tile =
        isGift ? XUIPanelPurchaseCommodity::CreateForGift(shelf->GetTransform()) : XUIPanelPurchaseCommodity::Create(shelf->GetTransform());
    const Size size = uiGridLayout ? inGrid : inList;
    tile.GetUI().SetWidth(size.width);
    tile.GetUI().SetHeight(size.height);
    return &tile;
}

/// Gifts are on their own page, and nowhere else.
void XUIPanelShopPage::AddStoreOffer(const std::string& type, const MetaOffer& offer)
{
    const bool isGift = IsGift(offer);
    if (isGift != (storeType == StoreType::Gift))
        return;
    if (XUIPanelPurchaseCommodity* tile = AddTile(isGift)) {
        tile->Populate(type, offer, Bind<&XUIPanelShopPage::NotePurchase>(this));
        // The id is what stands before the colon: "a:5" gives "a". Without a colon find returns
        // npos, and the reward is taken whole.
        wares.push_back({offer.rewards.empty() ? "" : offer.rewards.front().substr(0, offer.rewards.front().find(':')), &tile->GetUI()});
    }
}

void XUIPanelShopPage::AddPack(const CardEventManager::EventDetails& pack)
{
    if (!uiStackPanel)
        return;
    auto& panel = XUIPanelPurchaseCardPack::Create(uiStackPanel->GetTransform());
    panel.Populate(pack, Bind<&XUIPanelShopPage::NotePurchase>(this));
    wares.push_back({pack.eventItem.friendlyID, &panel.GetUI()});
}

Task<> XUIPanelShopPage::AddOffer(OfferItemData offer, std::string packID)
{
    if (!uiStackPanel)
        co_return;
    const Ref<OfferController> panel =
        co_await OfferController::CreateDynamicUI(OfferController::ControllerType::Panel, std::move(offer), uiStackPanel);
    // Without a panel the offer is skipped, and the rest of the page still fills.
    if (!panel)
        co_return;
    // A bought offer makes the page fill again. A pack stays on its shelf, so there the purchase
    // is only noted.
    if (packID.empty())
        panel->onPurchase = Bind<&XUIPanelShopPage::WhenOfferBought>(this);
    else
        panel->onPurchase = Bind<&XUIPanelShopPage::NotePurchase>(this);
    wares.push_back({std::move(packID), panel->GetUIRoot()});
    if (auto* rewards = CastTo<OfferControllerGeneric>(panel.Get()))
        TakeTurns(*rewards);
}

/// Panels show their next rewards one after the other.
void XUIPanelShopPage::TakeTurns(OfferControllerGeneric& panel)
{
    constexpr double gap = 0.5; // In seconds.
    // At least the gap, as fmod by a cycle of 0 gives no number.
    const double cycle = std::max<double>(panel.timerCycle, gap);
    // Lines the turns up on the common clock, half a second apart, however late a panel was made.
    // With a cycle of 3, the first panel, made at 10, gets 6 - 1 = 5 and turns at 15. The second,
    // made at 11, gets 6 - 1.5 = 4.5 and turns at 15.5. fmod keeps the sign of a negative
    // argument, so two cycles are added to keep the timeout longer than one.
    panel.SetCycleTimeout(static_cast<float>(2 * cycle + std::fmod(gap * offerCount++ - Time::unscaledTime, cycle)));
}

/// Its panel is gone, but the server may sell it again, or another one in its place.
void XUIPanelShopPage::WhenOfferBought()
{
    NotePurchase();
    // exchange tells whether the page was full. If it is still being filled, no second filling
    // starts over the same shelves.
    if (std::exchange(isPopulated, false) && GetSceneObject().IsActive()) // Otherwise the next visit does.
        StartRoutine(Refill());
}

Task<> XUIPanelShopPage::Refill()
{
    // Lives in the coroutine until the filling ends, and the wait with it.
    const UIHelper::ServerWaitScope wait;
    co_await PopulateAsync();
}

void XUIPanelShopPage::Clear()
{
    offerCount = 0;
    wares.clear();
    tileCount = 0;
    for (const UIElement* shelf : {uiGridLayout.Get(), static_cast<UIElement*>(uiStackPanel.Get())}) {
        const std::span<Transform* const> panels = GetPanels(shelf);
        // Goes over a copy, because the span only looks at the shelf's own list of children, which
        // Destroy may change.
        for (Transform* panel : std::vector(panels.begin(), panels.end()))
            World::Destroy(&panel->GetSceneObject());
    }
}

// ---- While the player sees it

void XUIPanelShopPage::OnGainFocus()
{
    // Both start afresh for the visit that OnLoseFocus reports, so an earlier purchase isn't
    // reported again.
    shownSince = Time::unscaledTime;
    isPurchaseMade = false;
    if (storeType == StoreType::Offers || storeType == StoreType::Gacha)
        ShopNews::MarkAsSeen(storeType);
    ShowWhetherEmpty();
    ShowInterstitialPrompt();
}

void XUIPanelShopPage::OnLoseFocus()
{
    if (AnalyticsDataManager* hub = AnalyticsDataManager::NullableInstance())
        hub->LogStoreInteraction({.context = AnalyticsDataManager::BuildContextInformation(),
                                  .timeSpent = Time::unscaledTime - shownSince,
                                  .outcome = {isPurchaseMade ? "purchase_made" : "no_purchase"},
                                  .storeType = std::string(EnumHelper::EnumName(storeType))});
}

void XUIPanelShopPage::Update()
{
    // Asked at each update, since panels can hide or go without telling the page.
    ShowWhetherEmpty();
    if (cardsVersion != ProfileManager::CardsVersion())
        ShowInterstitialPrompt();
    if (!focusItem.empty())
        ScrollToFocus();
}

void XUIPanelShopPage::ShowWhetherEmpty() const
{
    const auto hasShown = [](const UIElement* shelf) {
        return std::ranges::any_of(GetPanels(shelf), [](const Transform* panel) { return IsShown(*panel); });
    };
    // Hidden panels don't count, so a shelf with nothing but collapsed ones still brings up the
    // text.
    const bool isEmpty = !hasShown(uiGridLayout) && !hasShown(uiStackPanel);
    uiTextBlockNothing->SetVisibility(isEmpty ? Visible : Collapsed);
}

void XUIPanelShopPage::ShowInterstitialPrompt()
{
    // Noted so that Update asks again just once after a change of the cards.
    cardsVersion = ProfileManager::CardsVersion();
    const bool isShown = (storeType == StoreType::Cash || storeType == StoreType::Hard) && GetAreInterstitialsEnabled() &&
                         AdManager::Instance()->GetHasItem(AdManager::Zone::Interstitial);
    SafeUI::SetVisibility(uiElementInterstitialPrompt, isShown ? Visible : Collapsed);
}

/// To the middle, once all that stands before it has its size.
void XUIPanelShopPage::ScrollToFocus()
{
    const auto ware = std::ranges::find_if(wares, [&](const Ware& each) { return each.id == focusItem && each.panel; });
    // Gives up on an item that isn't on this page or is hidden. Otherwise Update would look for it
    // again and again.
    if (ware == wares.end() || !uiScrollViewer || ware->panel->GetVisibility() != Visible) {
        focusItem.clear();
        return;
    }
    // Hidden panels may never get a size, so they don't hold up the scroll.
    const auto isPlaced = [](const UIElement& panel) { return panel.GetVisibility() != Visible || panel.GetRenderSize().width > 0; };
    bool isReady = uiScrollViewer->GetViewportSize().width > 0 && isPlaced(*ware->panel);
    for (const Transform* panel : GetPanels(uiStackPanel))
        isReady = isReady && isPlaced(panel->GetSceneObject().RequireComponent<UIElement>());
    // focusItem stays, so the next Update tries again.
    if (!isReady)
        return;
    const float middle = ware->panel->GetRenderOffset().x + ware->panel->GetRenderSize().width / 2;
    uiScrollViewer->ResetVelocity();
    // With a panel at 900 that is 300 wide, and a viewport of 1000, the middle is 1050 and the
    // target 550. A panel at 100 would give 250 - 500, which max turns into 0, the start of the
    // list.
    uiScrollViewer->SetTargetPosition({std::max(middle - uiScrollViewer->GetViewportSize().width / 2, 0.f), 0}, false);
    focusItem.clear();
}

void XUIPanelShopPage::Shutdown()
{
    isPopulated = false;
    focusItem.clear();
    Clear();
    ClearOfferLayouts();
    // The lesson ends with the shop once no chest is left to open. It is cleared first, so that
    // it's no longer the active one when CheckStartTutorial runs.
    if (TutorialManager& lessons = *TutorialManager::Instance();
        lessons.GetActiveTutorialID() == lesson && LootDropManager::Instance()->GetChestCount() == 0) {
        lessons.ConsumeAndClear(lesson);
        lessons.CheckStartTutorial();
    }
}

#include "frontend/store/shop/XUIPanelShopPage.described.h"
