/*
 * Sells one VIP offer through a purchase button, with the panel around it passing its clicks on to
 * that button. Populate sets price and state, and Buy sends the request, tells the owner and shows
 * the rewards. Once the player is a VIP, FollowVIP switches the panel off for good, either while
 * it is populated or from EachFrame when the VIP manager's cache version changes.
 */
#include "frontend/store/vip/XUIPanelPurchaseVIP.h"

#include "cards/VIPManager.h"
#include "core/ScopedFlag.h"
#include "flow/menus/MenuController.h"
#include "frontend/cards/CardDialogs.h"
#include "frontend/cards/Obtain.h"
#include "frontend/store/StoreOffers.h"
#include "player/CardRequests.h"
#include "timeline/TimelineController.h"
#include "ui/framework/controls/UIButton.h"
#include "ui/framework/lookup/UIPrefabContainer.h"
#include "ui/render/UIBorder.h"
#include "ui/render/UIImage.h"
#include "ui/shell/Colours.h"
#include "ui/shell/XUIPurchaseButton.h"
#include "ui/shell/XUIPurchaseButtonGlow.h"
#include "ui/text/TextManager.h"
#include "ui/widgets/XUIButtonHelper.h"

namespace
{

void TurnGrey(UIElement* element)
{
    // The colour loses its hue and then half its value, so each further call would darken the
    // element again. DisablePanel must therefore run just once for each panel.
    const auto grey = [](Color colour) { return ScaleValue(SetToGrey(colour), 0.5f); };
    if (auto* border = CastTo<UIBorder>(element)) {
        border->SetVertexColour(grey(border->GetVertexColour()));
    } else if (auto* image = CastTo<UIImage>(element)) {
        image->SetVertexColour(grey(image->GetVertexColour()));
    } else if (auto* text = CastTo<UITextBlock>(element)) {
        text->SetFontColour(grey(text->GetFontColour()));
        text->SetFontSecondaryColour(grey(text->GetFontSecondaryColour()));
        text->SetFontTertiaryColour(grey(text->GetFontTertiaryColour()));
    }
}

} // namespace

XUIPanelPurchaseVIP& XUIPanelPurchaseVIP::Create(Transform& parent)
{
    return Make<XUIPanelPurchaseVIP>(*MenuController::uiPrefabs()->prefabPanelPurchaseVIPv3, parent);
}

void XUIPanelPurchaseVIP::WhenBound()
{
    // The panel's click is passed on to the purchase button, so it makes no sound of its own.
    buttonPanel->SetClickSFX(XUIAudioHelper::SFX::None);
    // It may open under the player's finger, too.
    buttonPanel->GetUIButton()->reactionTime = buttonPurchase->GetSceneObject().RequireComponent<UIButton>().reactionTime;
    buttonPanel->WhenClicked(Bind<&XUIPurchaseButton::SimulateButtonClick>(buttonPurchase.Get()));
    buttonPurchase->onClick = Bind(this, [](XUIPanelPurchaseVIP& self) { World::StartTask(self.Buy()); });
}

void XUIPanelPurchaseVIP::Populate(MetaOffer newOffer, Callback<void()> whenBought)
{
    offer = std::move(newOffer);
    onPurchase = std::move(whenBought);
    uiTextBlockSubtext->SetText("");
    // An offer that the button can't show, or that would be paid for by an advert, counts as
    // unavailable.
    const bool isForSale =
        buttonPurchase->Show(
            {.cost = offer.cost, .heading = TextManager::Msg("TX_OFFER_Panel_PurchaseText"), .rosette = GetPromotionText(offer)}) &&
        !buttonPurchase->IsForAdvert(); // No advert brings it.
    if (!isForSale)
        buttonPurchase->ShowText(TextManager::Msg("TX_OFFER_Panel_Unavailable"));
    // The flag matters when a panel is populated again: FollowVIP won't switch it off a second
    // time, so without this test the button would come back to life for a VIP.
    buttonPurchase->Enable(isForSale && !playerIsVIP);
    if (buttonGlow)
        buttonGlow->SetGlowType(buttonPurchase->GetCost());
    FollowVIP();
}

void XUIPanelPurchaseVIP::EachFrame()
{
    if (vipVersion >= 0 && vipVersion != VIPManager::Instance()->GetCacheVersion())
        FollowVIP();
}

void XUIPanelPurchaseVIP::FollowVIP()
{
    vipVersion = VIPManager::Instance()->GetCacheVersion();
    // The exchange runs only for a VIP and gives the old value, so DisablePanel is called the
    // first time alone. Nothing sets the flag back.
    if (VIPManager::Instance()->GetIsVIP() && !std::exchange(playerIsVIP, true))
        DisablePanel();
}

void XUIPanelPurchaseVIP::DisablePanel()
{
    buttonPanel->DisableButton();
    buttonPurchase->Enable(false);
    for (TimelineController* timeline : animationTimelines)
        if (timeline)
            timeline->SetEnabled(false);
    for (UIElement* element : colouredElements)
        TurnGrey(element);
}

Task<> XUIPanelPurchaseVIP::Buy()
{
    const Ref<XUIPanelPurchaseVIP> self = this;
    if (isBusy)
        co_return;
    // Held until the rewards have been shown, so a second tap during the request or the rewards
    // does nothing.
    const ScopedFlag busy(isBusy);
    // The request holds its own copy of the offer's ID and doesn't need the panel for it.
    const auto rewards = co_await Obtain(
        {.request = Bind([id = offer.iD] { return RequestOfferBuy(id); }), .spent = {.purchase = "vip", .offerId = offer.iD}});
    if (!rewards)
        co_return;
    // The callback is copied out before the call, and skipped if the panel has gone. It comes
    // before the rewards, so the purchase is noted even while they are still on show. The rewards
    // appear either way.
    if (const Callback<void()> action = self ? self->onPurchase : Callback<void()>())
        action();
    co_await ShowRewards({.packs = *rewards});
}

#include "frontend/store/vip/XUIPanelPurchaseVIP.described.h"
