/*
 * Claims a zone's reward by playing an advert if the ad manager has one for it, and otherwise
 * through Obtain with a request of its own.
 */
#include "frontend/raids/AdvertOrPrice.h"

#include "frontend/cards/Obtain.h"
#include "player/CardRequests.h"

Task<std::optional<RewardTable>> ClaimForAdvertOrPrice(AdManager::Zone zone, Ref<UIElement> focus)
{
    if (AdManager::Instance()->GetHasItem(zone))
        co_return co_await AdManager::Instance()->Play(zone, focus);
    co_return co_await Obtain({.request = Bind([zone] { return RequestAdvertReward(AdManager::GetName(zone), true); }),
                               .spent = {.purchase = "adReplacement", .quantityPurchased = 1, .context = AdManager::GetName(zone)}});
}
