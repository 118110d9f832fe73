/*
 * Counts what is new on the shop's pages, so that badges don't list offers at each call. Get lets
 * Look refresh the numbers in counted, then reads the page's number from there. Look keeps two
 * layers: the slow count of offers and packs, redone when its state has changed or a minute is
 * over, and the quick sum with adverts and chests, redone after a second. MarkAsSeen stores the
 * ids now listed, and Recount only raises a version, which the next look notices.
 */
#include "frontend/store/shop/ShopNews.h"

#include "cards/PurchaseItem.h"
#include "core/EnumHelper.h"
#include "data/PlayerPrefsHelper.h"
#include "engine/Time.h"
#include "engine/platform/Preferences.h"
#include "flow/LessonServices.h"
#include "frontend/cards/LootDropManager.h"
#include "frontend/store/AdManager.h"
#include "frontend/store/StoreOffers.h"
#include "frontend/store/offers/DynamicOfferManager.h"
#include "frontend/store/shop/ShopContent.h"
#include "player/ProfileManager.h"
#include "player/ProfileRegistration.h"
#include "server/ServerClock.h"
#include "ui/shell/XUIPurchaseButton.h"

namespace
{

/// What the shop's content depends on, but for the time.
struct ContentState {
    // These start at -1 and Counted's version at 0, so the first look finds a difference and
    // counts the content.
    int version = -1;
    int cardsVersion = -1;
    int offersVersion = -1;

    bool operator==(const ContentState&) const = default;
};

struct Counted {
    Map<StoreType, std::int64_t> news;
    Map<StoreType, std::int64_t> newContent; ///< the part of it that takes long to count
    double nextLook = 0;                     ///< in unscaled time
    DateTime contentTime;                    ///< when that was counted, on the server's clock
    ContentState state;                      ///< as it was then
    int version = 0;
};
Global<Counted> counted;
// counted is global and would otherwise keep the former numbers for up to a minute.
const ProfileResetRegistration forget([] { ShopNews::Recount(); });

std::string GetKey(StoreType store)
{
    return fmt::format("UI_Shop_ShownContent_{}", EnumHelper::EnumName(store));
}

Set<std::string> ReadSeen(StoreType store)
{
    constexpr std::string_view formerKey = "UI_Shop_ShownOffers"; // Of all pages together.
    const std::string key = GetKey(store);
    // A page without a set of its own falls back to the shared one, until MarkAsSeen writes its
    // own.
    return PlayerPrefsHelper::ReadStringHashSet(PlayerPrefsHelper::GetHasStoredStringHashSet(key) ? key : formerKey);
}

ShopItem MakeItem(const std::string& id, const std::string& cost)
{
    // Other costs give 0 tokens, so being able to pay them doesn't raise the badge.
    const bool isToken = cost.starts_with("commodityTEpicChest") || cost.starts_with(ProfileManager::commodityCrystalsS);
    return {id, isToken ? XUIPurchaseButton::GetAffordableCount(cost).value_or(0) : 0};
}

std::vector<ShopItem> ListItems(StoreType store)
{
    std::vector<ShopItem> items;
    for (const std::string& type : GetOfferTypes(store)) {
        if (type == "Dynamic")
            for (const OfferItemData& offer : GetShopOffers())
                items.push_back(MakeItem(offer.id, offer.cost));
        // Packs of which the player has all cards are left out, as the server sells him none.
        // MarkAsSeen doesn't store them either, so one that is sold again counts as new.
        if (type == "Gacha")
            for (const CardEventManager::EventDetails& pack : GetShopPacks())
                if (!HasAllCardsOf(MetaPurchaseManager::GetPurchaseItem(pack.eventItem.BestPurchaseUID())))
                    items.push_back(MakeItem(pack.eventItem.friendlyID, pack.eventItem.BestPurchaseUIDCost()));
    }
    return items;
}

constexpr std::array pagesWithContent{StoreType::Gacha, StoreType::Offers};
constexpr std::array pagesWithNews{StoreType::Cash, StoreType::Hard, StoreType::Gacha, StoreType::Offers};

std::int64_t CountPage(StoreType store)
{
    const auto getAdvert = [](AdManager::Zone zone) { return AdManager::Instance()->AreViewCriteriaMet(zone) ? 1 : 0; };
    switch (store) {
    case StoreType::Cash:
        return getAdvert(AdManager::Zone::Cash);
    case StoreType::Hard:
        return getAdvert(AdManager::Zone::Hard);
    case StoreType::Gacha:
        // Chests are asked for at each look and not kept with the slow part, so a change in their
        // number shows within a second.
        return ShopNews::ArePacksKnown() ? counted->newContent[store] + LootDropManager::Instance()->GetChestCount() : 0;
    default:
        return counted->newContent[store];
    }
}

void Look()
{
    constexpr double pause = 1;
    constexpr std::chrono::minutes contentPause{1}; // Packs take turns, and downloads end.
    if (!ProfileManager::ProfileValid())
        return;
    const ContentState state{counted->version, ProfileManager::CardsVersion(), DynamicOfferManager::Instance()->GetVersion()};
    const DateTime now = ServerClock::GetServerTime();
    // The second test catches a server clock that went back, which would otherwise hold the old
    // count until it caught up. Counted at 12:00:00, content is old again from 12:01:00.
    const bool isContentOld = state != counted->state || now < counted->contentTime || now >= counted->contentTime + contentPause;
    // Old content gets past this pause, so a badge drops at once after MarkAsSeen.
    if (Time::unscaledTime < counted->nextLook && !isContentOld)
        return;
    counted->nextLook = Time::unscaledTime + pause;
    if (isContentOld) {
        counted->contentTime = now;
        counted->state = state;
        for (const StoreType store : pagesWithContent)
            counted->newContent[store] = CountNews(ListItems(store), ReadSeen(store));
    }
    for (const StoreType store : pagesWithNews)
        counted->news[store] = CountPage(store);
}

} // namespace

std::int64_t CountNews(const std::vector<ShopItem>& items, const Set<std::string>& seen)
{
    std::int64_t news = 0;
    // An unseen item with 2 tokens adds 3, a seen one with 2 adds 2, and a seen one without tokens
    // adds nothing.
    for (const ShopItem& item : items)
        news += item.tokens + (seen.contains(item.id) ? 0 : 1);
    return news;
}

UINotifyCounts ShopNews::Get(StoreType store)
{
    Look();
    const std::int64_t* news = counted->news.TryGet(store);
    return {.alert = news ? *news : 0};
}

UINotifyCounts ShopNews::GetTotal()
{
    UINotifyCounts sum;
    if (LessonServices::lessonValue("hideNotifications").empty())
        for (const StoreType store : pagesWithNews)
            sum.Add(Get(store));
    return sum;
}

void ShopNews::MarkAsSeen(StoreType store)
{
    // The new set replaces the stored one, so an offer that is missing at a later visit counts as
    // new when it returns.
    Set<std::string> ids;
    for (const ShopItem& item : ListItems(store))
        ids.insert(item.id);
    PlayerPrefsHelper::WriteStringHashSet(GetKey(store), ids);
    Preferences::Save();
    Recount();
}

bool ShopNews::ArePacksKnown()
{
    return LessonServices::isLessonDone("supplyDrop") || !LessonServices::lessonValue("supplyDrop").empty();
}

void ShopNews::Recount()
{
    ++counted->version;
}

int ShopNews::GetVersion()
{
    return counted->version;
}
