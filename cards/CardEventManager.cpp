/*
 * Works out which pack each group has on sale at the server's present time. SetItems and
 * SetSchedule fill two maps that the whole file shares, packs by friendly id and groups by name.
 * GetDetails picks the running turn of a group and joins it to its pack anew on each call, so
 * nothing has to be updated as time passes; ScheduledEventItem, ScheduledEventItems and Find all
 * rest on it. CardEventItem turns the purchase ids of a pack into costs, numbers of cards and the
 * better of two purchases.
 */
#include "cards/CardEventManager.h"

#include "cards/FriendlyIDData.h"
#include "cards/PurchaseItem.h"
#include "cards/kinds/EquippableBaseCardDefinition.h"
#include "data/BootFiles.h"
#include "data/DataFileProvider.h"
#include "data/ZubJson.h"
#include "player/CardAmount.h"
#include "player/ProfileManager.h"
#include "server/ServerClock.h"
#include "server/ServerTime.h"
#include "tuning/MetaConsts.h"

namespace
{

using EventDetails = CardEventManager::EventDetails;

const BootFiles files(ProfileManager::idBoot4, &CardEventManager::LoadData);

struct Turn {
    CardEventScheduleItem item;
    DateTime start;
};

// One damaged turn silences the whole group, because the place of each turn in the cycle depends
// on the lengths of those before it.
struct Group {
    std::vector<Turn> turns; ///< in the order of the file
    bool isDamaged = false;
};

Global<Map<std::string, CardEventItem>> packs;
Global<Map<std::string, Group>> groups;

/// The pack of the turn for the player's region.
const std::string& GetPackID(const CardEventScheduleItem& turn)
{
    // The size is taken as signed, so that an empty list gives -1, which hasOwn then refuses. A
    // player in region 5, with a maximum of 4 and three ids in the list, gets index 2.
    const std::int64_t region =
        std::min({ProfileManager::Instance()->MaxUnlockedRegion(), std::int64_t{MetaConstsManager::metaConsts->uiMissionMaxPlayableRegion},
                  std::ssize(turn.regionFriendlyIDs) - 1});
    // An empty entry means that the region has no pack of its own, and the turn's usual one is
    // used.
    const bool hasOwn = region >= 0 && !turn.regionFriendlyIDs[static_cast<std::size_t>(region)].empty();
    return hasOwn ? turn.regionFriendlyIDs[static_cast<std::size_t>(region)] : turn.friendlyID;
}

// The turns that share the latest start already reached form a cycle, which repeats without end.
// Take turns of 60 and 30 minutes that began 200 minutes ago: the cycle is 90, so left is 20.
// Taking off the first 60 gives -40, so the first turn is running and ends 40 minutes from now.
std::optional<EventDetails> GetDetails(const std::string& groupName, const Group& group)
{
    const DateTime now = ServerClock::GetServerTime();
    std::optional<DateTime> start; // Of the latest turns that have begun: they take the place of those before.
    for (const Turn& turn : group.turns)
        if (turn.start <= now && (!start || turn.start > *start))
            start = turn.start;
    if (!start || group.isDamaged)
        return std::nullopt;

    std::vector<const Turn*> running;
    std::chrono::minutes cycle{0};
    for (const Turn& turn : group.turns)
        if (turn.start == *start) {
            running.push_back(&turn);
            cycle += std::chrono::minutes(turn.item.TotalMinutes());
        }
    // Turns without any length would make the remainder below a division by zero.
    if (cycle <= cycle.zero())
        return std::nullopt;
    auto left = (now - *start) % cycle;
    for (const Turn* turn : running) {
        left -= std::chrono::minutes(turn->item.TotalMinutes());
        // This turn is over, and left now counts from the start of the next one.
        if (left > left.zero())
            continue;
        const CardEventItem* pack = packs->TryGet(GetPackID(turn->item));
        // A running turn whose pack is unknown leaves the group without an offer; the next turn
        // isn't moved forward.
        if (!pack)
            return std::nullopt;
        // Here left is what the turn still has to run, with a minus sign, so subtracting it gives
        // a time ahead of now.
        return EventDetails{
            .groupName = groupName, .eventItem = *pack, .durationMinutes = turn->item.TotalMinutes(), .endTime = now - left};
    }
    return std::nullopt;
}

const std::string& GetAt(const std::vector<std::string>& texts, std::size_t index)
{
    // Static, so that the reference returned for an index past the end stays valid.
    static const std::string none;
    return index < texts.size() ? texts[index] : none;
}

} // namespace

// ---- CardEventItem

std::string CardEventItem::PurchaseUID(std::size_t index) const
{
    return GetAt(purchaseUIDs, index);
}

std::string CardEventItem::PurchaseGuaranteedUID(std::size_t index) const
{
    return GetAt(purchaseGuaranteedUIDs, index);
}

std::string CardEventItem::Commodity(std::size_t index) const
{
    const PurchaseItem* purchase = MetaPurchaseManager::GetPurchaseItem(GetAt(purchaseUIDs, index));
    return purchase ? std::string(purchase->Commodity()) : std::string();
}

std::size_t CardEventItem::NumCardPulls(std::size_t index) const
{
    const PurchaseItem* purchase = MetaPurchaseManager::GetPurchaseItem(GetAt(purchaseUIDs, index));
    return purchase ? purchase->items.size() : 0;
}

// Falls back to id when the alternative is empty, unknown or has no costs. One cost that the
// player can't meet is enough as well: if the alternative takes "commodityHard:50", a player with
// 49 gets id.
std::string CardEventItem::BestPurchaseID(const std::string& id, const std::string& alternative)
{
    const PurchaseItem* purchase = alternative.empty() ? nullptr : MetaPurchaseManager::GetPurchaseItem(alternative);
    if (!purchase || purchase->costs.empty())
        return id;
    for (const std::string& cost : purchase->costs)
        if (const auto amount = CardAmount::Read(cost))
            if (ProfileManager::Instance()->Commodity(amount->friendlyID) < amount->count)
                return id;
    return alternative;
}

std::string CardEventItem::BestPurchaseUIDCost() const
{
    const PurchaseItem* purchase = MetaPurchaseManager::GetPurchaseItem(BestPurchaseUID());
    return purchase ? std::string(purchase->Commodity()) : std::string();
}

std::vector<std::string> CardEventItem::GetExampleRewardsForRegion() const
{
    std::vector<std::string> rewards = exampleRewards;
    // Works on a copy, so the pack keeps its full list and the next call can judge the regions
    // afresh. Empty texts are sorted out before FriendlyIDData would have to read them.
    std::erase_if(rewards, [](const std::string& reward) {
        return reward.empty() || EquippableBaseCardDefinition::GetIsRegionLocked(FriendlyIDData(reward).cardID);
    });
    return rewards;
}

// ---- CardEventManager

void CardEventManager::LoadData(IDataFileProvider& provider)
{
    // As constants, these names can be used in the callbacks without a capture, even after
    // LoadData has returned.
    constexpr const char *definitions = "CardEventDefinitions.JSON", *schedule = "CardEventSchedule.JSON";
    provider.RequestDataFile2(definitions,
                              Bind([](const std::string& json) { SetItems(ZubJson::ToRecords<CardEventItem>(json, definitions)); }));
    provider.RequestDataFile2(
        schedule, Bind([](const std::string& json) { SetSchedule(ZubJson::ToRecords<CardEventScheduleItem>(json, schedule)); }));
}

void CardEventManager::SetItems(std::vector<CardEventItem> items)
{
    packs->clear();
    for (CardEventItem& item : items) {
        // Copied before the move, which may take the text out of item. If two packs share an id,
        // the later one stays.
        const std::string id = item.friendlyID;
        (*packs)[id] = std::move(item);
    }
}

void CardEventManager::SetSchedule(const std::vector<CardEventScheduleItem>& schedule)
{
    // Without this, a schedule that is loaded again would add its turns to the old ones and
    // lengthen each cycle.
    groups->clear();
    for (const CardEventScheduleItem& item : schedule) {
        Group& group = (*groups)[item.groupName];
        const std::optional<ServerTime> start = SafeExtractServerTime(item.startDate, item.startTime);
        // The first mistake that applies is the one named, so a turn without a date isn't also
        // reported for its length.
        const char* mistake = !start                     ? "begins at no date"
                              : item.TotalMinutes() < 0  ? "ends before it begins"
                              : item.TotalMinutes() == 0 ? "takes no time"
                                                         : nullptr;
        if (mistake)
            Log::Error(fmt::format("The turn of {} in the group {} {}.", item.friendlyID, item.groupName, mistake));
        std::vector<std::string> ids = item.regionFriendlyIDs;
        ids.push_back(item.friendlyID);
        // Empty ids are passed over, as a region without a pack of its own is no mistake.
        for (const std::string& id : ids)
            if (!id.empty() && !packs->empty() && !packs->TryGet(id)) // The packs may still be on their way.
                Log::Error(fmt::format("The group {} offers nothing in place of {}, which is no pack.", item.groupName, id));
        // A turn of no length is logged but does no damage, since it adds nothing to the cycle. A
        // turn without a start is still stored, with a default time that GetDetails won't use
        // because of this flag.
        group.isDamaged |= !start || item.TotalMinutes() < 0;
        group.turns.push_back({item, start ? start->Time() : DateTime()});
    }
}

std::optional<CardEventManager::EventDetails> CardEventManager::ScheduledEventItem(std::string_view groupName) const
{
    const Group* group = groups->TryGet(groupName);
    return group ? GetDetails(std::string(groupName), *group) : std::nullopt;
}

std::vector<CardEventManager::EventDetails> CardEventManager::ScheduledEventItems() const
{
    std::vector<EventDetails> all;
    for (const auto& [name, group] : *groups)
        if (auto details = GetDetails(name, group))
            all.push_back(std::move(*details));
    return all;
}

// Searches what is on sale now, not all packs. An id that matches a pack wins; only otherwise is
// it looked up as a purchase, whose items are then tried in order until one is a pack on sale.
std::optional<CardEventManager::EventDetails> CardEventManager::Find(std::string_view id) const
{
    if (id.empty())
        return std::nullopt;
    const std::vector<EventDetails> all = ScheduledEventItems();
    const auto findPack = [&](std::string_view pack) {
        return std::ranges::find(all, pack, [](const EventDetails& details) { return std::string_view(details.eventItem.friendlyID); });
    };
    auto found = findPack(id);
    if (const PurchaseItem* purchase = found == all.end() ? MetaPurchaseManager::GetPurchaseItem(id) : nullptr)
        for (auto item = purchase->items.begin(); item != purchase->items.end() && found == all.end(); ++item)
            if (!item->empty())
                found = findPack(*item);
    // Copies the entry, as the list it stands in ends with this function.
    return found == all.end() ? std::nullopt : std::optional(*found);
}

bool CardEventManager::GetIsInfiniteEvent(std::string_view groupName) const
{
    const Group* group = groups->TryGet(groupName);
    // A single turn is its own whole cycle, so it is followed by itself. Turns that haven't begun
    // count too: a group with one of those beside the running one isn't infinite.
    return group && group->turns.size() == 1;
}

#include "cards/CardEventManager.described.h"
