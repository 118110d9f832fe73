/*
 * Turns the purchase file into a catalogue with two indices, one by card and one by purchase id,
 * from which the lookups are answered. Each load builds a new catalogue aside and puts it in place
 * of the old one only when it is complete. What lookups hand out points into the catalogue itself,
 * so it must not be kept across a load.
 */
#include "cards/PurchaseItem.h"

#include "data/BootFiles.h"
#include "data/DataFileProvider.h"
#include "data/ZubJson.h"
#include "engine/GlobalState.h"
#include "player/CardAmount.h"
#include "player/ProfileManager.h"
#include "server/ServerTime.h"

namespace
{

const BootFiles files(ProfileManager::idBoot3, &MetaPurchaseManager::LoadData);

// Both maps point into the vector beside them. It must not grow or be reordered once they are
// filled, and a copy of the whole would still point into the original.
struct Catalogue {
    std::vector<PurchaseItem> metaPurchaseItems;
    Map<std::string, MetaPurchaseManager::Items> metaPurchaseIDToItemMap; ///< by the friendly ids of cards
    Map<std::string, const PurchaseItem*> metaPurchaseUIDToItemMap;
};

Global<std::shared_ptr<const Catalogue>> catalogue = std::make_shared<const Catalogue>();
// Lookups by card return a reference, so the empty answer needs an object that outlives the call.
const MetaPurchaseManager::Items noItems;

} // namespace

std::int64_t PurchaseItem::CommodityCost(std::string_view commodity, std::int64_t notFound) const
{
    // The name may stand anywhere in the text: "commodityCash" matches "commodityCash:50", which
    // gives 50. Only the first match is read, so if its amount is unreadable the result is
    // notFound, even if a later cost would match as well.
    const auto cost = std::ranges::find_if(costs, [&](const std::string& each) { return each.find(commodity) != each.npos; });
    const std::optional<CardAmount> amount = cost == costs.end() ? std::nullopt : CardAmount::Read(*cost);
    return amount ? amount->count : notFound;
}

void MetaPurchaseManager::LoadData(IDataFileProvider& provider)
{
    provider.RequestDataFile2(
        "Purchase.JSON", Bind([](const std::string& json) { SetPurchaseItems(ZubJson::ToRecords<PurchaseItem>(json, "Purchase.JSON")); }));
}

void MetaPurchaseManager::SetPurchaseItems(std::vector<PurchaseItem> items)
{
    auto made = std::make_shared<Catalogue>();
    // The items have to be in their final place before the loop takes their addresses.
    made->metaPurchaseItems = std::move(items);
    for (const PurchaseItem& item : made->metaPurchaseItems) {
        for (const std::string& card : item.items)
            made->metaPurchaseIDToItemMap[card].push_back(&item);
        // An item without an id can still be found by its cards. Assigning, rather than inserting,
        // lets the last of several equal ids win.
        if (!item.id.empty())
            made->metaPurchaseUIDToItemMap[item.id] = &item;
    }
    catalogue = std::move(made);
}

const std::vector<PurchaseItem>& MetaPurchaseManager::GetPurchaseItems()
{
    return (*catalogue)->metaPurchaseItems;
}

const PurchaseItem* MetaPurchaseManager::GetPurchaseItem(std::string_view uid)
{
    const PurchaseItem* const* item = (*catalogue)->metaPurchaseUIDToItemMap.TryGet(uid);
    return item ? *item : nullptr;
}

const MetaPurchaseManager::Items& MetaPurchaseManager::GetPurchaseItemsByCardID(std::string_view friendlyID)
{
    const Items* items = (*catalogue)->metaPurchaseIDToItemMap.TryGet(friendlyID);
    return items ? *items : noItems;
}

MetaPurchaseManager::Items MetaPurchaseManager::GetPurchaseItemsByCardIDAndContext(std::string_view friendlyID, std::string_view context)
{
    // A copy, so that erasing from it leaves the shared index as it was.
    Items items = GetPurchaseItemsByCardID(friendlyID);
    std::erase_if(items, [&](const PurchaseItem* item) { return item->context != context; });
    return items;
}

bool CountsAsSoldOut(std::string_view hintDate)
{
    const std::optional<ServerTime> date = SafeExtractServerTime(hintDate, 0);
    return !date || date->IsInThePast();
}

#include "cards/PurchaseItem.described.h"
