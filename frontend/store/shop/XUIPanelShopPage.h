// XUIPanelShopPage.h: a page of the shop, whose shelves the server fills. Which part of the shop it is, its template says.
#pragma once

#include "frontend/store/offers/OfferItemData.h"
#include "ui/framework/lookup/SafeUI.h"
#include "ui/shell/ShopServices.h"
#include "ui/widgets/pages/XUIPanelPageBase.h"

class OfferControllerGeneric;
class UIScrollViewer;
class UIStackPanel;
class XUIPanelPurchaseCommodity;

/// It's filled when the player first sees it, and stays as it is until the shop closes or an offer is bought: other things that are sold
/// change or go by themselves.
class XUIPanelShopPage final : public XUIPanelPageBase
{
    REFLECTED_OBJECT(XUIPanelShopPage)

public:
    /// What it brings into view: a pack, or a commodity of which the player has none.
    void FocusOn(std::string item) { focusItem = std::move(item); }

    Callback<void()> GetTitleInfoAction() override;
    Task<> PopulateAsync() override;
    void OnGainFocus() override;
    void OnLoseFocus() override;
    void Update() override;
    void Shutdown() override;

    StoreType storeType = StoreType::Unknown;
    MARKED(SafeUIAttribute) Ref<UIElement> uiGridLayout; ///< for six tiles at most. Without it they are in the list
    MARKED(SafeUIAttribute) Ref<UIScrollViewer> uiScrollViewer;
    MARKED(SafeUIAttribute) Ref<UIStackPanel> uiStackPanel; ///< for offers and packs
    Ref<UIElement> uiTextBlockNothing;                      ///< shows while there is nothing to buy
    MARKED(SafeUIAttribute) Ref<UIElement> uiElementInterstitialPrompt;

private:
    /// Something for sale, by its pack or commodity.
    struct Ware {
        std::string id;
        Ref<UIElement> panel;
    };

    void AddAdvert();
    XUIPanelPurchaseCommodity* AddTile(bool isGift);
    void AddStoreOffer(const std::string& type, const MetaOffer& offer);
    void AddPack(const CardEventManager::EventDetails& pack);
    /// Links find it by its pack, if it is one.
    Task<> AddOffer(OfferItemData offer, std::string packID = {});
    void TakeTurns(OfferControllerGeneric& panel);
    void WhenOfferBought();
    Task<> Refill();
    void Clear();
    void ShowWhetherEmpty() const;
    void ShowInterstitialPrompt();
    void ScrollToFocus();
    void NotePurchase() { isPurchaseMade = true; }

    bool isPopulated = false;
    std::vector<Ware> wares;
    std::size_t tileCount = 0;      ///< the shelf still has those from before until the frame ends
    int offerCount = 0;             ///< of those that show their rewards in turn
    std::string focusItem;          ///< empty for none
    bool isPurchaseMade = false;    ///< since the player sees it
    double shownSince = 0;          ///< in unscaled time
    std::int32_t cardsVersion = -1; ///< for which the prompt is shown
};
