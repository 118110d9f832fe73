#include "frontend/store/shop/ShopContent.h"

#include "frontend/store/offers/DynamicOfferManager.h"
#include "player/CardAmount.h"

std::vector<OfferItemData> GetShopOffers()
{
    std::vector<OfferItemData> offers = DynamicOfferManager::Instance()->GetActiveOffers();
    std::erase_if(offers, [](const OfferItemData& offer) {
        return offer.id.empty() || offer.rewards.empty() || !CardAmount::Read(offer.cost) ||
               !DynamicOfferManager::Instance()->IsAvailable(offer.metaType);
    });
    return offers;
}

std::vector<CardEventManager::EventDetails> GetShopPacks()
{
    std::vector<CardEventManager::EventDetails> packs = CardEventManager::Instance()->ScheduledEventItems();
    Set<std::string> listed; // What takes turns with others may also be there all the time.
    std::erase_if(packs, [&](const CardEventManager::EventDetails& pack) {
        return !DynamicOfferManager::HasRequiredAssets(OfferItemData(pack)) || !listed.insert(pack.eventItem.friendlyID).second;
    });
    return packs;
}
