// CardRules.h: what players may do with their cards, and what it costs, as the data files say that the server also sends.
#pragma once

#include "server/MetaConsts.h"
#include "server/MetaOffers.h"
#include "standin/MessageRegistration.h"

/// The part of a card's definition that the server goes by.
struct ServerCard {
    REFLECTED(ServerCard)

    std::string friendlyID;
    std::string cardType;
    std::string levelUpID;
    std::vector<std::string> levelUpCost;
    std::vector<std::string> levelUpReward;
    std::int32_t level = 0;                  ///< of a weapon's part, at which its rank begins
    std::string baseWeaponID;                ///< of such a part
    std::vector<std::int32_t> deliveryTimes; ///< of a weapon: how long an upgrade of its parts takes at each level, in seconds
    std::int32_t levelUpTime = 0;            ///< of other cards
};

struct ServerPurchase {
    REFLECTED(ServerPurchase)

    std::string id;
    std::vector<std::string> items;
    std::vector<std::string> costs; ///< the first is what it costs
};

/// What only the server knows: the file server/Shop.json.
struct ServerShop {
    REFLECTED(ServerShop)

    Map<std::string, std::vector<MetaOffer>> offers; ///< by their types
    Map<std::string, MetaLootBoxProbs> lootBoxes;
    Map<std::string, std::vector<std::string>> adverts;  ///< the rewards for watching one
    std::vector<std::vector<std::string>> supplyDrops{}; ///< what is in a normal one, and what in an epic one
};

/// For one message. Whatever the player can't do, or can't pay, throws a ServerRefusal after which his game goes on.
class CardRules
{
public:
    /// Ends his upgrades whose time is over.
    explicit CardRules(ServerMessage& message) : CardRules(message, message.player) {}
    CardRules(const ServerMessage& message, ServerPlayer& player);

    const MetaConsts& GetConsts() const { return consts; }
    const ServerShop& GetShop() const { return shop; }
    const ServerPurchase& FindPurchase(std::string_view id) const;

    MetaCard& Find(const MetaID& id);
    void Remove(const MetaID& id);
    /// Takes "commodityCash:100" from the player, so many times.
    void Pay(std::string_view cost, std::int64_t times = 1);
    void Give(std::string_view reward, std::int64_t times = 1);

    void BeginUpgrade(MetaCard& card, bool immediate);
    /// What is left of its time has a price.
    void FinishUpgrade(MetaCard& card);

private:
    /// Null if there is none.
    const ServerCard* FindDefinition(std::string_view friendlyID) const;
    void Upgrade(MetaCard& card) const;
    /// In seconds.
    std::int32_t GetUpgradeTime(const MetaCard& card) const;

    ServerPlayer& player;
    const DateTime now;
    Map<std::string, ServerCard> definitions;
    std::vector<ServerPurchase> purchases;
    MetaConsts consts;
    ServerShop shop;
};
