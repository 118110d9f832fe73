#include "frontend/store/shop/ShopContent.h"

#include "cards/CardDefinitionManager.h"
#include "cards/GachaManager.h"
#include "cards/PurchaseItem.h"
#include "cards/buffs/BuffManager.h"
#include "cards/kinds/EquippableBaseCardDefinition.h"
#include "cards/kinds/WeaponCardDefinition.h"
#include "cards/loadouts/LoadoutCards.h"
#include "frontend/store/offers/DynamicOfferManager.h"
#include "player/CardAmount.h"
#include "player/ProfileManager.h"

namespace
{

constexpr std::string_view tokenPrefix = "commodityTGacha"; ///< a token for each pack that the player has bought

/// Whether another such card would bring the player nothing.
bool HasEnough(const std::string& friendlyID)
{
    if (const auto* wanted = CardDefinitionManager::CardDefinition<EquippableBaseCardDefinition>(friendlyID)) {
        const SharedCard card = GetEquippableCard(wanted->baseID);
        return card && !CardDefinitionManager::CardDefinition<EquippableBaseCardDefinition>(card->fID)->NeedsCards(*card);
    }
    const SharedCard card = ProfileManager::Instance()->FindCard(friendlyID);
    const auto* weapon = CardDefinitionManager::CardDefinition<WeaponCardDefinition>(friendlyID);
    const WeaponLevelBuff* buff = weapon ? BuffManager::Instance()->GetWeaponLevelBuff(weapon->levelBuffID) : nullptr;
    return card && !(buff && buff->HasMore(card->value));
}

/// A pack is, unless the player has enough of all its cards. A token for the next one isn't.
bool IsReasonToBuy(const std::string& item)
{
    const GachaManager::GachaItem* pack = GachaManager::Get(item);
    const GachaManager::GachaDeck* deck = pack ? GachaManager::GetDeck(pack->deckOverride) : nullptr;
    const auto cards = deck ? deck->GetCards(ProfileManager::Instance()->MaxUnlockedRegion()) : std::vector<std::string>();
    return !item.starts_with(tokenPrefix) && (cards.empty() || !std::ranges::all_of(cards, &HasEnough));
}

} // namespace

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

const PurchaseItem* ChoosePackPurchase(const std::string& usualID, const std::string& guaranteedID, std::int64_t* untilGuaranteed)
{
    const PurchaseItem* usual = MetaPurchaseManager::GetPurchaseItem(usualID);
    const PurchaseItem* guaranteed = MetaPurchaseManager::GetPurchaseItem(guaranteedID);
    for (const std::string& cost : guaranteed ? guaranteed->costs : std::vector<std::string>())
        if (const auto tokens = CardAmount::Read(cost); tokens && tokens->count >= 0 && tokens->friendlyID.starts_with(tokenPrefix)) {
            // A round ends with the purchase that takes the tokens. Who has more than it takes is in a later one.
            const std::int64_t round = tokens->count + 1;
            const std::int64_t left = round - ProfileManager::Instance()->Commodity(tokens->friendlyID) % round;
            if (untilGuaranteed)
                *untilGuaranteed = left;
            return left == 1 ? guaranteed : usual;
        }
    return usual;
}

bool HasAllCardsOf(const PurchaseItem* purchase)
{
    return purchase && std::ranges::none_of(purchase->items, &IsReasonToBuy);
}
