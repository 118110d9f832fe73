/*
 * Finds the player's running streak shield, works out which purchase would bring a new one, and
 * sells it. FetchShield stores the end time and the offer; PopulateShieldState reads both and
 * hands over to ShowProtected or ShowOffer of the derived panel, so the fetch has to come first.
 * EachFrame repeats the display about once a second while a shield runs, and Buy renews the end
 * time after a purchase.
 */
#include "frontend/pvp/XUIPanelStreakShield.h"

#include "cards/Consumables.h"
#include "cards/PurchaseItem.h"
#include "cards/TimedCard.h"
#include "engine/Time.h"
#include "frontend/cards/Obtain.h"
#include "player/CardRequests.h"
#include "player/ProfileManager.h"
#include "tuning/MetaConsts.h"
#include "ui/shell/XUIPurchaseButton.h"
#include "ui/shell/dialogs/ModalDialog_ToolTip.h"
#include "ui/text/TextManager.h"
#include "ui/text/TimeFormats.h"
#include "ui/widgets/XUIButtonHelper.h"

using namespace std::chrono;

std::optional<ServerTime> FindShieldEnd(std::string_view cardName)
{
    std::optional<ServerTime> latest;
    // An empty name would be a prefix of every id and so match all cards, hence the early return.
    // Otherwise cards whose ids differ only after the prefix count together, and the latest end
    // wins.
    if (cardName.empty() || !ProfileManager::ValidInstance())
        return latest;
    for (const SharedCard& card : ProfileManager::Instance()->MiscCards())
        if (card->fID.starts_with(cardName) && !card->timeStamps.empty() && card->timeStamps.front().IsInTheFuture())
            latest = std::max(latest.value_or(ServerTime()), card->timeStamps.front());
    return latest;
}

namespace
{

/// What is bought by using such a token. Empty if the player has none.
std::string FindTokenPurchase(std::string_view commodity)
{
    constexpr std::string_view command = "purchase=";

    const ConsumableDefinition* token =
        ProfileManager::Instance()->Commodity(commodity) > 0 ? ConsumableManager::GetDefFromCommodity(commodity) : nullptr;
    // With "purchase=abc:1" the colon is at 12, so 12 - 9 = 3 characters from position 9 give
    // "abc". Without a colon, npos - 9 is still longer than the text, and substr takes all the
    // rest.
    if (token)
        for (const std::string& action : token->action)
            if (action.starts_with(command))
                return action.substr(command.size(), action.find(':') - command.size());
    return "";
}

} // namespace

std::int64_t XUIPanelStreakShield::GetValue() const
{
    const ProfileManager& player = *ProfileManager::Instance();
    // While the full card is active the commodity's count doesn't matter: the value is the limit
    // itself, and thus 0 if the limit is 0.
    return player.IsMiscCardActive(GetKind().fullCard) ? valueLimit : player.Commodity(GetKind().commodity);
}

std::string XUIPanelStreakShield::GetPurchaseID() const
{
    const std::string ofToken = FindTokenPurchase(GetKind().token);
    return ofToken.empty() ? (*MetaConstsManager::metaConsts).*GetKind().purchase : ofToken;
}

void XUIPanelStreakShield::SetAllowsInteraction(bool allows)
{
    // Redraws only on a real change, since ShowOffer enables the button by this flag.
    if (std::exchange(allowsInteraction, allows) != allows)
        PopulateShieldState();
}

void XUIPanelStreakShield::WhenBound()
{
    if (buttonInfo)
        buttonInfo->WhenClicked(Bind<&XUIPanelStreakShield::OnClickInfo>(this));
    // The offer is tested here because Buy dereferences it, and a tap during a running purchase is
    // dropped so that it can't be started twice.
    buttonProtect->onClick = Bind(this, [](XUIPanelStreakShield& self) {
        if (self.offer && self.AllowsInteraction() && !self.purchase.IsRunning())
            self.purchase = self.StartRoutine(self.Buy());
    });
}

void XUIPanelStreakShield::FetchShield()
{
    // Cleared first, so that the early return below leaves no offer from an earlier call.
    offer.reset();
    shieldEndTime = FetchBestShieldEndTime();
    const std::string id = GetPurchaseID();
    const PurchaseItem* item = id.empty() ? nullptr : MetaPurchaseManager::GetPurchaseItem(id);
    if (!item || item->costs.empty() || item->items.empty())
        return;
    if (const std::optional<TimedCard> shield = TimedCard::Read(item->items.front()))
        offer = {.purchaseID = item->id, .cost = item->costs.front(), .duration = shield->duration};
}

std::string XUIPanelStreakShield::GetOfferedTime() const
{
    return FormatTimeShort(offer ? offer->duration : seconds(0));
}

void XUIPanelStreakShield::PopulateShieldState()
{
    isTimerShown = IsProtected();
    if (isTimerShown)
        ShowProtected(duration_cast<milliseconds>(GetTimeRemaining()));
    else if (offer)
        ShowOffer();
}

void XUIPanelStreakShield::EachFrame()
{
    monitorTimer -= Time::unscaledDelta;
    if (monitorTimer >= 0)
        return;
    monitorTimer = 1;
    // Goes by what was last shown, not by IsProtected, so that the first tick after the shield's
    // end still redraws and switches to the offer.
    if (isTimerShown)
        PopulateShieldState();
}

void XUIPanelStreakShield::OnClickInfo()
{
    if (AllowsInteraction())
        ModalDialog_ToolTip::Show(
            {.uiFocus = buttonInfo->GetUI(), .texts = {TextManager::Msg(GetKind().info)}, .layout = ModalDialog_ToolTip::Layout::LeftItem});
}

Task<> XUIPanelStreakShield::Buy()
{
    // The request holds its own copy of the id, so a FetchShield during the wait can't take it
    // away. The quantity is the duration in seconds: 3600 for an hour.
    const auto bought = co_await Obtain(
        {.request = Bind([id = offer->purchaseID] { return RequestPurchaseItem(id); }),
         .spent = {.purchase = GetKind().analyticName, .quantityPurchased = static_cast<std::int32_t>(offer->duration.count())}});
    if (!bought)
        co_return;
    shieldEndTime = FetchBestShieldEndTime();
    PopulateShieldState();
}

#include "frontend/pvp/XUIPanelStreakShield.described.h"
