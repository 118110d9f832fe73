// CardRules.h: what players may do with their cards, and what it costs, as the data files say that the server also sends.
#pragma once

#include "cards/VIPManager.h"
#include "cards/buffs/BuffDefinition.h"
#include "core/Rand.h"
#include "player/MetaOffers.h"
#include "standin/CardContent.h"
#include "standin/MessageRegistration.h"
#include "tuning/MetaConsts.h"

struct EquippableBaseCardDefinition;

struct ServerOffer : MetaOffer {
    REFLECTED(ServerOffer)

    bool isRepeatable = false; ///< can be bought again and again
    std::int32_t seconds = 0;  ///< it ends that long after the player has first been offered it; 0 for never
};

/// What only the server knows: the file server/Shop.json. Its times may count from when the server began: see DataTimes.h.
struct ServerShop {
    REFLECTED(ServerShop)

    Map<std::string, std::vector<ServerOffer>> offers;   ///< by their types
    Map<std::string, std::vector<std::string>> adverts;  ///< the rewards for watching one
    std::vector<std::vector<std::string>> supplyDrops{}; ///< what is in a normal one, and what in an epic one
    Map<std::string, std::int32_t> tokenTimes{};         ///< for how many seconds tokens and passes do something, by their cards
};

/// For one message. Whatever the player can't do, or can't pay, throws a ServerRefusal after which his game goes on.
class CardRules
{
public:
    /// Ends his upgrades whose time is over. The reply tells what he is given.
    explicit CardRules(ServerMessage& message) : CardRules(message, message.player) { given = &message.rewards; }
    CardRules(const ServerMessage& message, ServerPlayer& player);

    const MetaConsts& GetConsts() const { return consts; }
    const ServerShop& GetShop() const { return shop; }
    const CardCatalogue& GetCatalogue() const { return content.catalogue; }

    MetaCard& Find(const MetaID& id);
    void Remove(const MetaID& id);
    /// That of a weapon's part. The player has none of a part that he hasn't upgraded yet: he gets it, if he has the weapon.
    MetaCard& GetPart(const std::string& friendlyID);
    /// Gives what is in it.
    void OpenChest(const MetaID& id);
    /// What the upgrades of a weapon's part have brought, or a month in a league.
    void CollectRewards(const MetaID& id);
    /// From now on these belong to the card, in this order, and no others. Ids that aren't valid keep a place empty.
    void Attach(const MetaID& id, std::span<const MetaID> attached);
    /// One of the commodities that Consumables.JSON lists.
    void UseToken(const MetaID& id);
    /// Whether what such a card brings him still goes on.
    bool IsActive(std::string_view friendlyID) const;
    /// Whether one of his cards changes that number of the game, one of BuffStats.
    bool HasBuff(std::int32_t stat) const;
    /// What buffs add to it, of which only his game knows how much. Nothing if no card of his does.
    std::int32_t CountBuff(std::int32_t stat, std::int32_t told, std::int32_t most) const;
    /// In per cent; 0 for who is no VIP.
    float GetVIPBenefit(float VIPManager::SSVIPData::* benefit) const;
    /// Takes "commodityCash:100" from the player, so many times.
    void Pay(std::string_view cost, std::int64_t times = 1);
    /// "commodityCash:100", a card of which he may have copies, or a pack. In place of cards that bring him nothing any more he gets what
    /// the shop takes for them.
    void Give(std::string_view reward, std::int64_t times = 1);
    void Buy(std::string_view purchaseID, std::int64_t times);
    /// Whether another such card, or a pack, brings the player anything.
    bool IsOfUse(std::string_view item) const;
    /// Throws a ServerRefusal if none of these does, or if he can't have one of them yet.
    void CheckUse(const std::vector<std::string>& items) const;

    /// By so many levels, or ranks. What takes time can be had at once for hard currency.
    void Upgrade(const MetaID& id, std::int32_t steps, bool immediate);
    /// What is left of its time has a price.
    void FinishUpgrade(MetaCard& card);

    /// Energy that has been produced meanwhile is the player's own from now on, and more begins to come.
    void Collect(MetaCard& card) const;

    /// How likely the cards of a pack are. Nothing if there is no such pack.
    std::optional<MetaLootBoxProbs> GetChances(std::string_view pack) const;
    /// The ratings of his weapons, perks and squad, which are commodities, too.
    void AddUpRatings();

private:
    void RenewSubscription();
    /// What VIPs get.
    VIPManager::SSVIPData GetVIPData() const;
    /// Whether such a card may have the other one in that place.
    bool HasPlaceFor(const MetaCard& holder, std::size_t place, const MetaCard& card) const;
    /// Throws a ServerRefusal if there is none.
    const CardDefinition& Define(const MetaCard& card) const;
    void RaiseRanks(const MetaID& id, std::int32_t ranks);
    void BeginUpgrade(const MetaID& id, bool immediate);
    void PayForTime(std::int64_t seconds, const CardDefinition& definition);
    void PayHard(std::int64_t amount, const std::vector<std::int32_t>& prices);

    /// A card that does something for a while goes on for so long after its end, or from now on.
    void Prolong(std::string_view friendlyID, std::chrono::seconds time);
    void GiveSeasonPass();
    void GiveCard(const CardDefinition& definition, std::int64_t count);
    /// Of whatever step it is. Null if he has none.
    MetaCard* FindSameChain(const EquippableBaseCardDefinition& step) const;
    /// "commodityCash:100"
    std::string_view GetWorth(const std::string& friendlyID) const;
    void Open(const GachaManager::SSGachaInfo& pack);
    /// The highest that he has opened, counted from 0.
    std::int64_t GetRegion() const;
    /// The cards that can be in a pack.
    std::vector<std::string> GetDeck(const GachaManager::SSGachaInfo& pack) const;
    /// The same by their rarities, from common on. Those are missing of which he has all that he can use, unless he has all of all.
    std::array<std::vector<std::string>, 5> GetCards(const GachaManager::SSGachaInfo& pack) const;

    const StandIn& server;
    ServerPlayer& player;
    const DateTime now;
    const std::filesystem::path folder; ///< of the data files
    CardContent content;
    MetaConsts consts;
    ServerShop shop;
    std::vector<WeaponLevelBuff> levelBuffs;
    Rand::RandClass random;
    std::vector<std::vector<std::string>>* given = nullptr; ///< what the reply will tell; null if it is another player's
    std::size_t openPack = 0;                               ///< to which of these that belongs which he is given now
};
