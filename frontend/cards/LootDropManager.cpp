/*
 * Keeps the player's supply drops in step with the server and opens them for him. EachFrame starts
 * Sync when a drop is due, and Sync sends an update request with -1; Collect syncs first and then
 * sends the place of the chest to open. Chests, times and the count until an epic one are read
 * anew from the miscSupplyDrop card, so the members hold only the state of asking and of the
 * display. Reset clears that state at the start of a boot and again when the profile is ready.
 */
#include "frontend/cards/LootDropManager.h"

#include "core/ScopedFlag.h"
#include "engine/NumberText.h"
#include "engine/Time.h"
#include "flow/LessonServices.h"
#include "frontend/cards/CardDialogs.h"
#include "frontend/cards/Obtain.h"
#include "platform/NotificationConsent.h"
#include "platform/ZubNotificationManager.h"
#include "platform/ZubNotificationTask.h"
#include "player/CardRequests.h"
#include "player/ProfileManager.h"
#include "tuning/LiveTweaksManager.h"
#include "tuning/MetaConsts.h"
#include "ui/framework/lookup/UIHelper.h"
#include "ui/shell/ShopServices.h"

namespace
{

const ServiceRegistration<LootDropManager> service;

const ZubNotificationTask
    notification(ZubNotificationTask::Order::LootDrop, PushNotifType::RewardAlerts, [](ZubNotificationManager& manager) {
        if (const auto ready = LootDropManager::Instance()->GetReadyNotification())
            manager.ScheduleLocalNotification({.userID = ready->id,
                                               .titleText = ZubNotificationTask::GetTitleTextID(ready->bodyKey),
                                               .bodyText = ready->bodyKey,
                                               .userInfo = ready->payload,
                                               .quietTimePriority = ready->quietTimePriority},
                                              static_cast<double>(ready->delay.count()));
    });

constexpr std::int64_t epicChest = 2; ///< in a place of the card; 1 is a normal one, and 0 none

std::chrono::seconds GetInterval()
{
    return std::chrono::seconds(LootDropManager::GetLootDropTime());
}

// Names the chest that Collect would open, which is the last one. With the card but no chest it's
// the normal name, and without the card it's empty.
const HookFiller<LootDropManager> waitingDrop(ShopServices::waitingSupplyDrop, [](LootDropManager& drops) -> std::string {
    if (!drops.GetIsActive())
        return "";
    const auto chests = drops.GetChests();
    return !chests.empty() && chests.back() == LootDropManager::ChestType::Epic ? "gachaSupplyDropE" : "gachaSupplyDrop";
});

} // namespace

std::int32_t LootDropManager::GetLootDropTime()
{
    const std::int32_t seconds = MetaConstsManager::metaConsts->lootDropTime;
    const std::optional<float> factor = LiveTweaksManager::Instance()->GetActiveFreeChestMult();
    // The scaled time is rounded down: 1001 seconds with a factor of 0.5 give 500.
    return factor ? ToInteger(std::floor(*factor * static_cast<float>(seconds))) : seconds;
}

SharedCard LootDropManager::FindCard()
{
    return ProfileManager::Instance()->FindCard("miscSupplyDrop");
}

ServerTime::Span LootDropManager::GetTimeSinceLastDrop(const MetaCard& card)
{
    return card.lastCollectTime.value_or(ServerTime()).AbsSpanFromServer();
}

// Zero without the card, which would look like a drop about to come; IsDropDue therefore deals
// with a missing card before it asks for this.
ServerTime::Span LootDropManager::GetTimeUntilNextDrop() const
{
    const SharedCard card = FindCard();
    return card ? GetInterval() - GetTimeSinceLastDrop(*card) : ServerTime::Span::zero();
}

ServerTime LootDropManager::GetTimeOfNextDrop() const
{
    const SharedCard card = FindCard();
    return card ? ServerTime(card->lastCollectTime.value_or(ServerTime()).Time() + GetInterval()) : ServerTime();
}

std::int64_t LootDropManager::GetDropsUntilEpic() const
{
    const SharedCard card = FindCard();
    return card ? card->value : -1;
}

// Every number above zero takes up room, even one that GetChests doesn't know and leaves out.
std::int32_t LootDropManager::GetChestCount() const
{
    const SharedCard card = FindCard();
    return card ? static_cast<std::int32_t>(std::ranges::count_if(card->genericIntA, [](std::int64_t chest) { return chest > 0; })) : 0;
}

std::vector<LootDropManager::ChestType> LootDropManager::GetChests() const
{
    std::vector<ChestType> chests;
    const SharedCard card = FindCard();
    for (const std::int64_t chest : card ? card->genericIntA : std::vector<std::int64_t>())
        if (chest == 1 || chest == epicChest)
            chests.push_back(chest == epicChest ? ChestType::Epic : ChestType::Normal);
    return chests;
}

bool LootDropManager::IsDropDue() const
{
    constexpr std::chrono::seconds tolerance(1); // By which the server's clock may be behind ours.

    if (!GetIsActive()) // He gets his first one as soon as a lesson tells what it is.
        return LessonServices::isLessonDone("supplyDrop") || !LessonServices::lessonValue("supplyDrop").empty();
    // With an interval of 3600 seconds, a drop isn't due at exactly 3601 seconds after the last
    // one, as -1 isn't below -1, but it is just after that.
    return GetTimeUntilNextDrop() < -tolerance && GetChestCount() < maxChestCount;
}

// Besides a due drop, this needs that the server hasn't denied one, that the pause since the last
// request is over and that this request has been answered.
bool LootDropManager::IsUpdateDue() const
{
    return IsDropDue() && !hasNone && Time::unscaledTime >= noUpdateBefore && (!update || update->ResponseComplete());
}

Task<> LootDropManager::Sync()
{
    constexpr double pause = 60;

    // Collect calls this without asking first, so it mostly ends here if no drop is due.
    if (!IsUpdateDue())
        co_return;
    std::optional<UIHelper::ServerWaitScope> wait;
    if (!GetIsActive() && !LessonServices::lessonValue("supplyDrop").empty())
        wait.emplace();                          // The lesson is about to point at it.
    noUpdateBefore = Time::unscaledTime + pause; // Or the next frame could ask again before this goes on.
    const auto request = update = RequestUpdateLootDrop(-1);
    const Reply reply = co_await Replied(request);
    wait.reset();
    const bool failed = reply.outcome == Outcome::Failed;
    // Reset sets update to null, so a difference shows that this answer belongs to the time before
    // it. The members have started afresh and mustn't be touched.
    if (request != update)
        co_return; // The game has booted meanwhile.
    // Adds 1 after an answer and 0 after a failure, so that those who compare the number see no
    // change when a request fails.
    dataVersion += !failed;
    // Lifting the pause lets the next drop be asked for as soon as it's due. If one is still due,
    // the 60 seconds stand, or EachFrame would ask again at once.
    if (!failed && !IsDropDue()) // Otherwise it has brought nothing.
        noUpdateBefore = 0;
    // An answer that leaves him without the card stops the asking until the map next begins or
    // Reset runs.
    hasNone = !failed && !GetIsActive();
}

void LootDropManager::EachFrame()
{
    const MenuModes mode = *currentMenuMode;
    // The mode is stored in every frame, so the flag is cleared only in the frame in which the map
    // begins, not all the while it lasts.
    if (std::exchange(lastMode, mode) != mode && mode == MenuModes::map)
        hasNone = false;
    if (IsInMenus() && ProfileManager::ProfileValid() && IsUpdateDue())
        StartRoutine(Sync());
}

Task<bool> LootDropManager::Collect()
{
    UIHelper::ServerWaitScope wait;
    co_await Sync();
    const SharedCard card = FindCard();
    const std::vector<std::int64_t> chests = card ? card->genericIntA : std::vector<std::int64_t>();
    std::size_t place = chests.size();
    // Walks back to the last place that holds a 1 or a 2. The variable is one more than the index,
    // so 0 means none: for 1, 2, 0 it stops at 2, and index 1 is sent.
    while (place > 0 && chests[place - 1] != 1 && chests[place - 1] != epicChest)
        --place;
    if (place == 0)
        co_return false;

    // Set before the request, since the answer can change the chests on display, and held until
    // the rewards have been shown.
    const ScopedFlag stall(stallUIRefresh);
    // Taken before the request, while the card still holds the chest: the count includes the one
    // being opened.
    Opened opened{.type = chests[place - 1] == epicChest ? ChestType::Epic : ChestType::Normal,
                  .queued = GetChestCount(),
                  .sinceLastDrop = std::chrono::duration_cast<std::chrono::seconds>(GetTimeSinceLastDrop(*card))};
    // A place of 0 has been turned away above, so this never sends the -1 with which Sync asks for
    // a drop.
    const auto rewards =
        co_await Obtain({.request = Bind([place] { return RequestUpdateLootDrop(static_cast<std::int32_t>(place - 1)); })});
    if (!rewards)
        co_return false;
    // Dismissed by hand, because the scope would otherwise last until he has seen all the rewards.
    wait.Dismiss();
    opened.rewards = GetVeryRawRewardsList(*rewards);
    opened.openDrops = ProfileManager::Instance()->Commodity("commodityOpenDrops");
    chestOpened->Broadcast("LootDropManager::chestOpened", opened);
    co_await ShowRewards({.packs = *rewards,
                          .pack = {.packType = CardLayout::PackType::Cardpack_Supply, .mergeDuplicates = true},
                          .bragText = "TX_CARTELMESSAGE_Brag_SupplyDrop",
                          .advertZone = "SupplyChestExtra"});
    co_return true;
}

std::optional<LootDropManager::ReadyNotification> LootDropManager::GetReadyNotification() const
{
    const SharedCard card = FindCard();
    // A 0 in the list is a free place; if there is none, no drop will come and there's nothing to
    // announce.
    if (!card || !card->lastCollectTime || *card->lastCollectTime == ServerTime() || std::ranges::count(card->genericIntA, 0) == 0)
        return std::nullopt;
    const auto delay = std::chrono::duration_cast<std::chrono::seconds>(GetInterval() - card->lastCollectTime->SpanFromServer());
    if (delay <= std::chrono::seconds::zero())
        return std::nullopt;
    // With one drop to go, the next is the epic one. The bool also counts as 1 in the priority
    // below, so a base of 5 becomes 6.
    const bool isEpic = card->value == 1;
    return ReadyNotification{.id = isEpic ? "LootDropEpic-Ready" : "LootDrop-Ready",
                             .bodyKey = isEpic ? "TX_NOTIF_LootDropEpic_Body" : "TX_NOTIF_LootDrop_Body",
                             .payload = {{"CO", isEpic ? "REWARD_LootDropEpicReady" : "REWARD_LootDropReady"}},
                             .quietTimePriority = MetaConstsManager::metaConsts->qtNotifPriorityLootDropChest + isEpic,
                             .delay = delay};
}

void LootDropManager::Reset()
{
    update = nullptr;
    noUpdateBefore = 0;
    hasNone = false;
    dataVersion = 0;
    stallUIRefresh = false;
}

Task<> LootDropManager::OnBootStart(int /*bootCount*/)
{
    Reset();
    co_return;
}

Task<> LootDropManager::OnProfileReady(int /*bootCount*/)
{
    Reset();
    co_return;
}

#include "frontend/cards/LootDropManager.described.h"
