// CardEventManager.h: packs of cards that are for sale in turns. Each place that offers one is a group: a page of the shop, an event, an
// offer.
//
//     if (const auto event = CardEventManager::Instance()->Find("packSquad"))
//         panel->Populate(OfferItemData(*event));
#pragma once

#include <optional>

#include "core/Singletons.h"
#include "core/UnixTime.h"

class IDataFileProvider;

/// A pack, and the ways to buy it.
struct CardEventItem {
    REFLECTED(CardEventItem)

    std::string friendlyID;
    std::string uid;
    std::vector<std::string> purchaseUIDs;           ///< ids of purchases: the usual one, and a larger one
    std::vector<std::string> purchaseGuaranteedUIDs; ///< the same for packs with a certain reward
    std::vector<std::string> exampleRewards;         ///< friendly ids of cards that may be in it
    std::string metaData;                            ///< how to show it: see OfferMeta in frontend/store/offers/

    // ---- Empty, or 0, for an index without a purchase

    std::string PurchaseUID(std::size_t index) const;
    std::string PurchaseGuaranteedUID(std::size_t index) const;
    /// "commodityHard:50"
    std::string Commodity(std::size_t index) const;
    std::size_t NumCardPulls(std::size_t index) const;

    /// The alternative if there is one and the player can pay all that it costs.
    static std::string BestPurchaseID(const std::string& id, const std::string& alternative);
    std::string BestPurchaseUID() const { return BestPurchaseID(PurchaseUID(0), PurchaseUID(1)); }
    std::string BestPurchaseGuaranteedUID() const { return BestPurchaseID(PurchaseGuaranteedUID(0), PurchaseGuaranteedUID(1)); }
    /// Empty if there is no such purchase.
    std::string BestPurchaseUIDCost() const;
    /// Those that the player can get where he is.
    std::vector<std::string> GetExampleRewardsForRegion() const;
};

/// A turn of a pack.
struct CardEventScheduleItem {
    REFLECTED(CardEventScheduleItem)

    std::string friendlyID; ///< of the pack
    std::string startDate;  ///< "2024-03-01": when the turns begin
    std::int32_t startTime = 0;
    std::int32_t durationHours = 0;
    std::int32_t durationMinutes = 0;
    std::string groupName;
    std::vector<std::string> regionFriendlyIDs; ///< other packs, by the region that the player has reached

    std::int64_t TotalMinutes() const { return durationMinutes + std::int64_t{60} * durationHours; }
};

class CardEventManager final : public MonoSingletonAuto<CardEventManager>
{
    REFLECTED_OBJECT(CardEventManager)

public:
    /// What a group offers now.
    struct EventDetails {
        std::string groupName;
        CardEventItem eventItem;
        std::int64_t durationMinutes = 0; ///< of the turn
        DateTime endTime;                 ///< of the turn, on the server's clock
    };

    /// Requests the files.
    static void LoadData(IDataFileProvider& provider);
    static void SetItems(std::vector<CardEventItem> items);
    static void SetSchedule(const std::vector<CardEventScheduleItem>& schedule);

    /// Nothing if the group has no turn now.
    std::optional<EventDetails> ScheduledEventItem(std::string_view groupName) const;
    /// Of all groups, in the order of their first turns.
    std::vector<EventDetails> ScheduledEventItems() const;
    /// What is offered now, by the pack's id, or else by that of a purchase that brings the pack.
    std::optional<EventDetails> Find(std::string_view id) const;
    /// It always offers the same: its end means nothing.
    bool GetIsInfiniteEvent(std::string_view groupName) const;
};
