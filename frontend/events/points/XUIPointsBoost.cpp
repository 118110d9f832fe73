/*
 * Offers a boost for an advert or a purchase, and shows how long it lasts or how long the next
 * advert is away. Populate fills the offers and ends with ShowTimes, which can then be called
 * alone to keep the countdowns going. Both buttons go through Get, which holds a single routine,
 * so that a second click can't start another while an advert or a purchase is under way. If either
 * succeeds, the times are drawn again.
 */
#include "frontend/events/points/XUIPointsBoost.h"

#include "frontend/cards/Obtain.h"
#include "frontend/raids/AdvertOrPrice.h"
#include "player/CardRequests.h"
#include "player/ProfileManager.h"
#include "tuning/MetaConsts.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/shell/XUIPurchaseButton.h"
#include "ui/text/NumberFormats.h"
#include "ui/text/TextManager.h"
#include "ui/text/TimeFormats.h"

namespace
{

constexpr AdManager::Zone zone = AdManager::Zone::TPBoost;
constexpr ServerTime::Span none = ServerTime::Span::zero();

std::string GetBoostText(std::int32_t minutes)
{
    // 59 stays in minutes and 60 becomes 1 hour. The division drops the rest, so 90 is also shown
    // as 1.
    return minutes > 59 ? TextManager::Msg("TX_DIALOG_HiddenTargetEvent_PointsTarget_BoostHours", {{"<VALUE>", FormatNumber(minutes / 60)}})
                        : TextManager::Msg("TX_DIALOG_HiddenTargetEvent_PointsTarget_BoostMinutes", {{"<VALUE>", FormatNumber(minutes)}});
}

/// Until the player can watch the next advert.
ServerTime::Span GetWait()
{
    // genericI2 of this card is read as a time in seconds, from which the pause is counted.
    // Without the card there is no pause of this kind.
    const SharedCard card = ProfileManager::Instance()->FindCard(AdManager::GetZoneCommodity(zone));
    const std::chrono::minutes pause(MetaConstsManager::metaConsts->pointsTargetEventBoostAdCooldown);
    const auto own = card ? ServerTime(ServerTime::FromSeconds(card->genericI2).Time() + pause).SpanToServer() : none;
    const std::optional<ServerTime> next = AdManager::Instance()->GetZoneCooldownUntil(zone);
    // Both waits have to be over, so the longer one counts: 5 and 8 minutes give 8. The third
    // value keeps the result at zero once both lie in the past.
    return std::max({own, next ? next->SpanToServer() : none, none});
}

} // namespace

void XUIPointsBoost::WhenBound()
{
    buttonAdvert->SetHeading(*uiTextBlockAdvertHeading, false);
    buttonPurchase->SetHeading(*uiTextBlockPurchaseHeading, false);
    buttonAdvert->onClick = Bind(this, [](XUIPointsBoost& self) { self.Get(self.Watch()); });
    buttonPurchase->onClick = Bind(this, [](XUIPointsBoost& self) { self.Get(self.Buy()); });
}

void XUIPointsBoost::Populate()
{
    const MetaConsts& consts = *MetaConstsManager::metaConsts;
    const std::string advert = GetBoostText(consts.pointsTargetEventBoostAdDuration);
    if (AdManager::Instance()->GetHasItem(zone))
        buttonAdvert->Show({.cost = std::string(XUIPurchaseButton::viewAd), .heading = advert});
    else
        buttonAdvert->Show({.cost = std::string(AdManager::adCost), .heading = advert});
    const bool isOnSale = buttonPurchase->Show(
        {.cost = consts.pointsTargetEventBoostPurchaseCost, .heading = GetBoostText(consts.pointsTargetEventBoostPurchaseDuration)});
    // Show tells whether there is an offer to buy. If not, the button goes and the advert remains.
    buttonPurchase->SetVisibility(isOnSale ? UIElement::VisibilityType::Visible : UIElement::VisibilityType::Collapsed);
    // Comes last, since it may replace the advert's heading that was just set by a countdown, and
    // decides which buttons can be pressed.
    ShowTimes();
}

void XUIPointsBoost::ShowTimes()
{
    const MetaConsts& consts = *MetaConstsManager::metaConsts;
    // The time left on this card is what tells whether a boost is on.
    const ServerTime::Span left = ProfileManager::Instance()->GetMiscCardTimeSpan("miscCrown_749837");
    const bool isOn = left > none;
    uiTextBlockPrompt->SetText(
        TextManager::Msg(isOn ? "TX_DIALOG_HiddenTargetEvent_PointsTarget_ActiveFor" : "TX_LBEVENT_Panel_PointsBoostPrompt",
                         {{"<VALUE>", FormatFPNumber2DP(consts.pointsTargetEventBoostMult, true)}}));
    uiTextBlockTime->SetText(isOn ? FormatTimeCountdown(left) : "");
    // No purchase while a boost is running. The advert goes by its wait alone, so it can be
    // watched during a boost.
    buttonPurchase->Enable(!isOn);

    const ServerTime::Span wait = GetWait();
    uiTextBlockAdvertHeading->SetText(
        wait > none ? TextManager::Msg("TX_DIALOG_HiddenTargetEvent_PointsTarget_WaitFor", {{"<VALUE>", FormatTimeCountdown(wait)}})
                    : GetBoostText(consts.pointsTargetEventBoostAdDuration));
    buttonAdvert->Enable(wait <= none);
}

void XUIPointsBoost::Get(Task<> task)
{
    // A task that comes while another is running is let go, not queued.
    if (!running.IsRunning())
        running = StartRoutine(std::move(task));
}

Task<> XUIPointsBoost::Watch()
{
    if (co_await ClaimForAdvertOrPrice(zone, &buttonAdvert->GetSceneObject().RequireComponent<UIElement>()))
        ShowTimes();
}

Task<> XUIPointsBoost::Buy()
{
    if (co_await Obtain(
            {.request = Bind([] { return RequestTargetBoost(); }), .spent = {.purchase = "pointsTargetBoost", .quantityPurchased = 1}}))
        ShowTimes();
}

#include "frontend/events/points/XUIPointsBoost.described.h"
