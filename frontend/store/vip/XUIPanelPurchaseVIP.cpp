#include "frontend/store/vip/XUIPanelPurchaseVIP.h"

#include "cards/VIPManager.h"
#include "flow/menus/MenuController.h"
#include "frontend/cards/CardDialogs.h"
#include "frontend/cards/Obtain.h"
#include "player/CardRequests.h"
#include "ui/framework/lookup/UIPrefabContainer.h"
#include "ui/shell/XUIPurchaseButton.h"
#include "ui/text/TextManager.h"
#include "ui/text/TextTokens.h"

XUIPanelPurchaseVIP& XUIPanelPurchaseVIP::Create(Transform& parent)
{
    return Make<XUIPanelPurchaseVIP>(*MenuController::uiPrefabs()->prefabPanelPurchaseVIPv3, parent);
}

void XUIPanelPurchaseVIP::WhenBound()
{
    buttonPurchase->onClick = Bind(this, [](XUIPanelPurchaseVIP& self) { World::StartTask(self.Buy()); });
}

void XUIPanelPurchaseVIP::Populate(MetaOffer newOffer, Callback<void()> whenBought)
{
    offer = std::move(newOffer);
    onPurchase = std::move(whenBought);
    // Nobody gives it for an advert.
    isForSale = offer.cost != XUIPurchaseButton::viewAd && buttonPurchase->Show({.cost = offer.cost});
    if (isForSale) {
        const std::string_view text = GetCommaSeparatedProperty(offer.meta, "prd"); // "TX_OFFER_VIP_Days|7"
        const std::size_t bar = std::min(text.find('|'), text.size());
        const std::string value(text.substr(std::min(bar + 1, text.size())));
        if (!text.empty())
            buttonPurchase->SetCustomText(TextManager::Msg(text.substr(0, bar), {{"<VALUE>", value}}));
    } else {
        buttonPurchase->ShowText(TextManager::Msg("TX_OFFER_Panel_Unavailable"));
    }
    ShowWhetherForSale();
}

void XUIPanelPurchaseVIP::ShowWhetherForSale()
{
    vipVersion = VIPManager::Instance()->GetCacheVersion();
    buttonPurchase->Enable(isForSale && !VIPManager::Instance()->GetIsVIP());
}

void XUIPanelPurchaseVIP::EachFrame()
{
    if (vipVersion >= 0 && vipVersion != VIPManager::Instance()->GetCacheVersion())
        ShowWhetherForSale();
}

Task<> XUIPanelPurchaseVIP::Buy()
{
    const Ref<XUIPanelPurchaseVIP> self = this;
    if (std::exchange(isBusy, true))
        co_return;
    const auto rewards = co_await Obtain(
        {.request = Bind([id = offer.iD] { return RequestOfferBuy(id); }), .spent = {.purchase = "vip", .offerId = offer.iD}});
    if (self)
        isBusy = false;
    if (!rewards)
        co_return;
    if (const Callback<void()> action = self ? self->onPurchase : Callback<void()>())
        action();
    co_await ShowRewards({.packs = *rewards});
}

#include "frontend/store/vip/XUIPanelPurchaseVIP.described.h"
