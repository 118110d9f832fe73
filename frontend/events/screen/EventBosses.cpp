/*
 * Keeps what is known of an event's raid bosses in step with the server, and buys and collects
 * them. Poll lets FindNews decide what to ask for and leaves the asking to Fetch, which isFetching
 * keeps to one request at a time. Whatever brings news raises version, and a fetch of all raises
 * round as well. As others may change a boss during a wait, Buy and CanBeFought look at the
 * situation anew after it.
 */
#include "frontend/events/screen/EventBosses.h"

#include "analytics/AnalyticsDataManager.h"
#include "engine/Time.h"
#include "frontend/boards/LeaderboardEntries.h"
#include "frontend/cards/CardDialogs.h"
#include "frontend/cards/Obtain.h"
#include "frontend/cartels/CartelDataManager.h"
#include "frontend/chat/ChatRooms.h"
#include "frontend/raids/RaidFound.h"
#include "frontend/raids/RaidSlots.h"
#include "player/MissionRequests.h"
#include "player/ProfileManager.h"
#include "tuning/MetaConsts.h"
#include "ui/framework/lookup/UIHelper.h"
#include "ui/shell/MetagameUIManager.h"
#include "ui/widgets/XUIAudioHelper.h"

bool IsCollectable(const RaidBoss& boss)
{
    using enum RaidBossState;
    return boss.state == Escaped_XPToCollect || boss.state == Defeated_TokensToCollect || boss.state == Defeated_XPToCollect;
}

// ---- What the server tells

Task<bool> EventBosses::Fetch(std::string packs)
{
    // A second caller waits here and then sends its own request, while Poll gives up if one is
    // under way.
    while (isFetching)
        co_await NextFrame{};
    // The destructor clears the flag on every way out, also if the coroutine is destroyed while it
    // waits. If the flag stayed on, later callers would never get past the loop above.
    struct Fetching {
        bool& isOn;
        explicit Fetching(bool& value) : isOn(value) { isOn = true; }
        ~Fetching() { isOn = false; }
        Fetching(const Fetching&) = delete;
    } const fetching(isFetching);
    const bool isForAll = packs.empty();
    const Reply reply = co_await Replied(isForAll ? RequestRBGetAll() : RequestRBGetOne(std::move(packs)));
    const bool isDone = reply.outcome == Outcome::Done;
    // Set after a failure, too, so that what goes by the timer isn't asked for again at once.
    nextPoll = Time::unscaledTime + MetaConstsManager::metaConsts->raidBossCartelHealthUpdateTimer;
    if (isDone) {
        if (isForAll) {
            // Only a fetch of all may take over this count: one of a few packs says nothing of
            // bosses in other slots, and news of them would be lost.
            foundBosses = ChatRooms::Instance()->CountFoundBosses();
            if (event->leaderboard)
                event->leaderboard->ForceOutOfDate();
            ++round;
        }
        ++version;
        // The next FindNews then has nothing to compare with and only takes the states down, so
        // what this fetch itself changed isn't taken for news.
        knownStates.clear();
    }
    co_return isDone;
}

Task<> EventBosses::Poll(EventSituation situation)
{
    if (!situation.IsLive() || isFetching || UIHelper::IsWaitingForServer())
        co_return;
    if (std::optional<std::string> packs = FindNews(situation))
        co_await Fetch(*std::move(packs));
}

/// One whose time is over may have fallen in its last second.
std::optional<std::string> EventBosses::FindNews(const EventSituation& situation)
{
    const bool isTime = event->cat == LeaderboardCategory::Cartel && MetaConstsManager::metaConsts->raidBossCartelHealthUpdateTimer > 0 &&
                        Time::unscaledTime >= nextPoll;
    const bool hasNews = isTime && foundBosses != ChatRooms::Instance()->CountFoundBosses();
    std::string packs;
    std::vector<RaidBossState> states;
    for (int slot = 0; slot < situation.GetStageCount(); ++slot) {
        const RaidBoss* boss = situation.GetBoss(slot);
        const auto index = static_cast<std::size_t>(slot);
        states.push_back(boss ? boss->state : RaidBossState::Locked);
        const bool hasChanged = index < knownStates.size() && knownStates[index] != states[index];
        // A changed state is asked for at once, in events of either kind. Bosses that are still
        // active are asked for only when the cartel's timer is due, as others may have hit them.
        if (boss && boss->timeFoundRaw != 0 && (hasChanged || (isTime && boss->state == RaidBossState::Active)))
            packs += (packs.empty() ? "" : "&") + boss->BuildRBPack();
    }
    // Taken down before either return, or the same change would be found again at the next poll.
    knownStates = std::move(states);
    // The empty text makes Fetch ask for all, which covers the packs gathered above.
    if (hasNews)
        return "";
    return packs.empty() ? std::nullopt : std::optional(std::move(packs));
}

Task<bool> EventBosses::CanBeFought(std::string pack)
{
    // Only in a cartel's event can others have hit him, so only there is the server asked first.
    if (event->cat == LeaderboardCategory::Cartel) {
        const UIHelper::ServerWaitScope wait;
        if (!co_await Fetch(pack))
            co_return false;
    }
    const EventSituation now = EventSituation::Look(event);
    const RaidBoss* boss = FindRaidBoss(*now.slots, pack);
    co_return boss && boss->state == RaidBossState::Active;
}

// ---- What the player does

Task<EventBosses::Purchase> EventBosses::Buy(int slot)
{
    if (event->cat == LeaderboardCategory::Cartel) { // Others may have found it meanwhile.
        const UIHelper::ServerWaitScope wait;
        if (!co_await Fetch())
            co_return Purchase::None;
    }
    const EventSituation before = EventSituation::Look(event);
    if (before.IsOpen(slot) || GetStageCost(before, slot).empty())
        co_return Purchase::None;
    if (!co_await Obtain({.request = Bind([slot]() -> std::shared_ptr<RequestHandle> { return RequestRBBuy(slot); }),
                          .spent = {.purchase = "eventRBBuy", .quantityPurchased = 1}}))
        co_return Purchase::None;
    // Tells whether this player found the boss. If not, the cartel isn't told again, and the
    // purchase counts as KnownToCartel in a cartel's event.
    const bool wasFirst = ProfileManager::Instance()->iDidIt;
    ++version;
    const EventSituation now = EventSituation::Look(event);
    const RaidBoss* boss = now.GetBoss(slot);
    if (!boss || boss->state != RaidBossState::Active)
        co_return Purchase::None;
    AnalyticsDataManager::Instance()->LogReceiveItemRaidBoss(
        {.raidCode = boss->code, .level = boss->level, .slot = slot, .timeFound = boss->timeFoundRaw, .visible = true});
    // Whole minutes from his being found to his escape, with the rest cut off: 23 hours, 59
    // minutes and 30 seconds give 1439.
    const std::int32_t minutes = static_cast<std::int32_t>(
        std::chrono::duration_cast<std::chrono::minutes>(boss->timeEscapes->Time() - boss->timeFound.Time()).count());
    if (wasFirst)
        TellCartelOfBoss(*event, {.slot = slot, .level = boss->level, .time = minutes});
    co_return wasFirst || event->cat != LeaderboardCategory::Cartel ? Purchase::Found : Purchase::KnownToCartel;
}

Task<bool> EventBosses::Collect(std::string pack)
{
    {
        // Lives until the rewards have been shown, and ends with these braces, before the cartel
        // is fetched below.
        const MetagameUIManager::CommodityUpdateBlock block;
        const std::optional<RewardTable> rewards =
            co_await Obtain({.request = Bind([pack]() -> std::shared_ptr<RequestHandle> { return RequestRBClose(pack); })});
        if (!rewards)
            co_return false;
        XUIAudioHelper::Play(XUIAudioHelper::SFX::Collect);
        co_await ShowRewards({.packs = *rewards});
    }
    ++version;
    if (event->leaderboard)
        event->leaderboard->ForceOutOfDate();
    if (event->cat == LeaderboardCategory::Cartel) {
        CartelDataManager::Instance()->DropPlayerCardsCache();
        co_await CartelDataManager::Instance()->FetchPlayerCartel();
    }
    co_return true;
}
