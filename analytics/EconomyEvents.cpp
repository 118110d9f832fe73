/*
 * Fills the tables of the economy events: purchases, store visits, offers, rewards and shortages.
 * Each Log method passes SendEvent an index, a name and a function that writes the fields into the
 * event's table. These functions hold their arguments by reference, so they are valid only until
 * the Log method returns. The helpers give shared parts one form, above all AddRewards.
 * PurchasePreCommodities stands apart: it keeps balances from before a purchase and later
 * subtracts the current ones.
 */
#include "analytics/AnalyticsDataManager.h"
#include "engine/NumberText.h"
#include "player/ProfileManager.h"

namespace
{

// Copies the table's fields with the suffix behind each key, so that "gold" with "_used" becomes
// "gold_used" and can't collide with a plain "gold". An empty key is skipped, and a field already
// there is overwritten.
void AddTable(EventTable& event, const EventTable& table, std::string_view suffix = "")
{
    for (const auto& [key, value] : table) {
        if (!key.empty())
            event[key + std::string(suffix)] = value;
    }
}

/// Whose values are numbers, which are reported apart from the cards.
bool IsNumericReward(std::string_view key)
{
    constexpr std::array<std::string_view, 7> names{"gold", "cash", "raiddiscovery", "raidvisibility", "raidlevel", "raidslot", "raidtime"};
    // Any key that begins with "commodity" counts, but the names must match in full, so "raidcode"
    // is no number.
    return key.starts_with("commodity") || std::ranges::count(names, key) > 0;
}

/// Of a text such as "5".
std::optional<std::int64_t> ReadNumber(const JsonValue& value)
{
    const std::string* text = value.TryGet<std::string>();
    return text ? FromText<std::int64_t>(*text) : std::nullopt;
}

/// The numbers stand under the key with "_dic" behind it, the cards in a list of pairs under the key itself. No table adds nothing.
void AddRewards(EventTable& event, const std::string& key, const std::optional<EventTable>& table)
{
    // A table that is there but empty still writes both fields, so the two cases can be told apart
    // in the report.
    if (!table)
        return;
    EventTable numbers;
    std::vector<JsonMember> cards;
    // Under the key "reward", {"gold": "5", "raidvisibility": true, "c1": 2} becomes reward_dic
    // {"gold": 5, "raidvisibility": 1} and reward [["c1", 2]]. A numeric name whose value is
    // neither a flag, a whole number nor such a text is logged and left out, and the rest still
    // goes in.
    for (const auto& [name, value] : *table) {
        if (name.empty())
            continue;
        if (!IsNumericReward(name))
            cards.push_back({name, value});
        else if (const bool* flag = value.TryGet<bool>())
            numbers[name] = *flag ? 1 : 0;
        else if (value.TryGet<std::int64_t>())
            numbers[name] = value;
        else if (const auto number = ReadNumber(value))
            numbers[name] = *number;
        else
            AnalyticsDataManager::LogError(fmt::format("Type of {} is not supported", name));
    }
    // Sorted by key, so that the list doesn't depend on the table's own order.
    std::ranges::stable_sort(cards, {}, &JsonMember::key);
    JsonValue::List pairs;
    for (const auto& [name, value] : cards)
        pairs.emplace_back(JsonValue::List{name, value});
    event[key + "_dic"] = numbers;
    event[key] = pairs;
}

/// The last part of an offer's id, as in "id;kind;5".
std::int32_t OfferAmount(std::string_view offerId)
{
    // Each pass cuts off one part with its semicolon: "id;kind;5" becomes "kind;5" and then "5".
    // An id with fewer than two semicolons gives 0.
    for (int part = 0; part < 2; ++part) {
        const std::size_t end = offerId.find(';');
        if (end == std::string_view::npos)
            return 0;
        offerId.remove_prefix(end + 1);
    }
    // Ends at a further semicolon, so "id;kind;5;x" gives 5 too; a third part that is no number
    // gives 0.
    return FromText<std::int32_t>(offerId.substr(0, offerId.find(';'))).value_or(0);
}

JsonValue ToList(const std::vector<std::string>& texts)
{
    return JsonValue::List(texts.begin(), texts.end());
}

void AddOffer(EventTable& event, const AnalyticsDataManager::Offer& offer)
{
    event["offer_type"] = offer.offerType;
    event["offer_id"] = offer.offerId;
    event["offer_amount"] = OfferAmount(offer.offerId);
}

// The part shared by the receive_item events for a plain item, a daily reward and the star bar,
// which then add their own fields.
void AddReceived(EventTable& event, const AnalyticsDataManager::ReceivedItem& item)
{
    AddRewards(event, "reward", item.reward);
    event["ad_boosted"] = item.adBoosted;
    event["reason"] = item.reason;
    event["context"] = item.context;
}

} // namespace

// To be called before the purchase: it reads the balances as they stand, and GetPurchaseDeltas
// measures against them.
PurchasePreCommodities PurchasePreCommodities::PrepareForPurchase()
{
    PurchasePreCommodities now;
    for (const std::string_view id : {ProfileManager::commodityCashS, ProfileManager::commodityHardS, ProfileManager::commodityCrystalsS,
                                      ProfileManager::commodityChestTokensS})
        now.amounts[id] = ProfileManager::Instance()->Commodity(id);
    return now;
}

// Before minus now, so spending is positive: 100 before and 70 now give 30, while a gain from 100
// to 150 gives -50. Unchanged balances are left out. It reads the current balances when called, so
// other changes made in between count as well.
EventTable PurchasePreCommodities::GetPurchaseDeltas() const
{
    EventTable deltas;
    for (const auto& [id, amount] : amounts) {
        if (const std::int64_t delta = amount - ProfileManager::Instance()->Commodity(id); delta != 0)
            deltas[AnalyticsDataManager::RemapFriendlyIdToName(id)] = delta;
    }
    return deltas;
}

void AnalyticsDataManager::LogCurrencySpent(const CurrencySpent& spent)
{
    // The key alone decides, whatever its amount: {"gold": 20, "cash": 500} is a currency_spent
    // with gold_used and cash_used, {"cash": 500} a currency_spent_soft. Index and name are chosen
    // by the same flag, so that they agree.
    const bool isHard = spent.currencyUsed.contains("gold");
    SendEvent(isHard ? EventIndexes::CurrencySpent : EventIndexes::CurrencySpentSoft, isHard ? "currency_spent" : "currency_spent_soft",
              [&](EventTable& event) {
                  event["purchase"] = spent.purchase;
                  AddTable(event, spent.currencyUsed, "_used");
                  event["quantity_purchased"] = spent.quantityPurchased;
                  event["context"] = spent.context;
                  event["weapon_id"] = spent.weaponId;
                  event["part_id"] = spent.partId;
                  event["perk_id"] = spent.perkId;
                  event["gear_id"] = spent.gearId;
                  event["time_upgrade"] = spent.timeUpgrade;
                  event["time_skipped"] = spent.timeSkipped;
                  event["perk_points"] = spent.perkPoints;
                  event["gold_slot"] = spent.goldSlot;
                  event["gold_level"] = spent.goldLevel;
                  event["gold_boost"] = static_cast<double>(spent.goldBoost);
                  event["item_rank"] = spent.itemRank;
                  event["item_level"] = spent.itemLevel;
                  event["offer_id"] = spent.offerId;
                  event["offer_amount"] = OfferAmount(spent.offerId);
              });
}

void AnalyticsDataManager::LogStoreInteraction(const StoreInteraction& interaction)
{
    SendEvent(EventIndexes::StoreInteraction, "store_interaction", [&](EventTable& event) {
        event["context"] = interaction.context;
        event["time_spent"] = RoundHalfToEven(interaction.timeSpent, 3);
        event["outcome"] = ToList(interaction.outcome);
        event["store_type"] = interaction.storeType;
    });
}

void AnalyticsDataManager::LogTopStripTap(const std::string& type)
{
    SendEvent(EventIndexes::TopStripTap, "top_strip_tap", [&](EventTable& event) { event["type"] = type; });
}

void AnalyticsDataManager::LogOfferShow(const Offer& offer)
{
    SendEvent(EventIndexes::OfferShown, "offer_shown", [&](EventTable& event) {
        AddOffer(event, offer);
        AddRewards(event, "reward", offer.reward);
        event["context"] = offer.context;
    });
}

void AnalyticsDataManager::LogOfferPopup(const Offer& offer)
{
    SendEvent(EventIndexes::OfferPopup, "offer_popup", [&](EventTable& event) {
        AddOffer(event, offer);
        event["outcome"] = offer.outcome;
        AddRewards(event, "reward", offer.reward);
        event["context"] = offer.context;
    });
}

void AnalyticsDataManager::LogOfferDeclined(const std::string& offerType, const std::string& outcome)
{
    SendEvent(EventIndexes::OfferDenied, "offer_denied", [&](EventTable& event) {
        event["offer_type"] = offerType;
        event["outcome"] = outcome;
    });
}

void AnalyticsDataManager::LogReceiveItem(const ReceivedItem& item)
{
    SendEvent(EventIndexes::ReceiveItem, "receive_item", [&](EventTable& event) {
        AddReceived(event, item);
        // Writes reward_levels and reward_levels_dic beside the reward's own two fields; without
        // such a table neither appears.
        AddRewards(event, "reward_levels", item.rewardLevels);
    });
}

void AnalyticsDataManager::LogReceiveItemDailyReward(const ReceivedItem& item, std::int64_t dayIndex, std::int64_t minutesSinceAvailable)
{
    SendEvent(EventIndexes::ReceiveItem, "receive_item", [&](EventTable& event) {
        AddReceived(event, item);
        // The day here, but the star in LogReceiveItemStarBar; both send the same event, so
        // "time_after" or "region" tells which it is.
        event["index"] = dayIndex;
        event["time_after"] = minutesSinceAvailable;
    });
}

void AnalyticsDataManager::LogReceiveItemStarBar(const ReceivedItem& item, std::int64_t regionIndex, std::int64_t starIndex)
{
    SendEvent(EventIndexes::ReceiveItem, "receive_item", [&](EventTable& event) {
        AddReceived(event, item);
        event["region"] = regionIndex;
        event["index"] = starIndex;
    });
}

void AnalyticsDataManager::LogReceiveItemRaidBoss(const ReceivedRaidBoss& boss)
{
    SendEvent(EventIndexes::ReceiveItem, "receive_item", [&](EventTable& event) {
        // Goes through AddRewards to be split like other rewards: "raidcode" isn't among the
        // numeric names and lands in the list as a pair, while the other five belong to
        // reward_dic.
        AddRewards(event, "reward",
                   EventTable{{"raiddiscovery", static_cast<std::int32_t>(boss.location)},
                              {"raidvisibility", boss.visible},
                              {"raidcode", boss.raidCode},
                              {"raidlevel", boss.level},
                              {"raidslot", boss.slot},
                              {"raidtime", boss.timeFound}});
        event["context"] = boss.context;
    });
}

void AnalyticsDataManager::LogReceiveItemPvp(const ReceivedItemPvp& item)
{
    SendEvent(EventIndexes::ReceiveItemPvp, "receive_item_pvp", [&](EventTable& event) {
        AddRewards(event, "reward", item.reward);
        event["context"] = item.context;
        event["time_skipped"] = item.timeSkipped;
        // Paid currencies get the same suffix as in LogCurrencySpent, which keeps them apart from
        // the reward.
        AddTable(event, item.currencyUsed, "_used");
    });
}

void AnalyticsDataManager::LogSupplyDrop(const SupplyDrop& drop)
{
    SendEvent(EventIndexes::SupplyDrop, "supply_drop", [&](EventTable& event) {
        AddRewards(event, "reward", drop.reward);
        event["supply_number"] = drop.supplyNumber;
        event["supply_type"] = drop.supplyType;
        event["supply_queued"] = drop.supplyQueued;
        event["time_after"] = static_cast<double>(drop.timeAfter);
        event["context"] = drop.context;
    });
}

void AnalyticsDataManager::LogOutOfResource(const MissingResource& missing)
{
    SendEvent(EventIndexes::OutOfResource, "out_of_resource", [&](EventTable& event) {
        event["resource_type"] = missing.resourceType;
        event["outcome"] = missing.outcome;
        // Needed and had go out side by side, such as 50 and 20, and the shortfall of 30 is left
        // to the reader; LogCantAffordUpgrade sends just the shortfall.
        event["resource_needed"] = static_cast<double>(missing.needed);
        event["resource_had"] = static_cast<double>(missing.had);
        event["context"] = missing.context;
    });
}

void AnalyticsDataManager::LogOutOfEnergy(const MissingEnergy& missing)
{
    SendEvent(EventIndexes::OutOfEnergy, "out_of_energy", [&](EventTable& event) {
        event["energy_type"] = missing.energyType;
        event["energy_needed"] = static_cast<double>(missing.needed);
        event["energy_had"] = static_cast<double>(missing.had);
        event["outcome"] = ToList(missing.outcome);
        event["context"] = missing.context;
    });
}

void AnalyticsDataManager::LogCantAffordUpgrade(const std::string& upgradeId, std::int64_t cashShortfall)
{
    SendEvent(EventIndexes::CantAffordUpgrade, "cant_afford_upgrade", [&](EventTable& event) {
        event["upgrade_id"] = upgradeId;
        event["cash_shortfall"] = cashShortfall;
    });
}

// Carries no upgrade id, unlike LogCantAffordUpgrade.
void AnalyticsDataManager::LogCantAffordOutcome(const std::string& outcome)
{
    SendEvent(EventIndexes::CantAffordOutcome, "cant_afford_outcome", [&](EventTable& event) { event["outcome"] = outcome; });
}
