/*
 * Keeps what the server has told of cartels and of the player's own membership, and fetches it
 * again when it's old. A fetch returns a fresh value at once, joins a request that is under way,
 * or starts one. Full fetches take a rising number from lastFetch when they start, by which Store
 * refuses an answer that a later one has overtaken. Besides that, EachFrame sends the server an
 * update about the player after each period.
 */
#include "frontend/cartels/CartelDataManager.h"

#include "core/MenuModes.h"
#include "engine/Time.h"
#include "frontend/cartels/CartelHelpers.h"
#include "player/CartelRequests.h"
#include "player/ProfileManager.h"
#include "player/ProfileRegistration.h"
#include "server/ServerClock.h"
#include "server/ServerDataManager.h"
#include "tuning/MetaConsts.h"
#include "ui/framework/lookup/UIHelper.h"
#include "ui/shell/SocialServices.h"

namespace
{

const ServiceRegistration<CartelDataManager> service;

const HookFiller<CartelDataManager> icon(ProfileManager::findCartelIcon, [](const CartelDataManager& cartels) {
    // This looks only at what is cached and starts no request. Without a cartel there, the icon is
    // -1.
    const CartelPtr cartel = cartels.GetCachedPlayerCartel();
    return cartel ? cartel->cartel.icon : -1;
});

const ProfileResetRegistration forget([] {
    // The record from the boot goes as well, or OnBootComplete could store it for the next
    // profile. The manager itself may not exist at this time.
    bootCartelMember->reset();
    if (auto* cartels = CartelDataManager::NullableInstance())
        cartels->DropAllCaches();
});

/// The ordinary screens, in which nothing goes on that a request could disturb.
bool CanTellServer()
{
    // This relies on the order of the enumerators: a mode placed between these two counts as an
    // ordinary screen.
    const MenuModes mode = currentMenuMode;
    return (mode >= MenuModes::missionComplete && mode <= MenuModes::campaignMission) || mode == MenuModes::loadout;
}

// The cards are moved out of the reply, which isn't to be used for them afterwards. Without a list
// an empty one is made, and the result is empty.
SharedCards Share(std::optional<std::vector<MetaCard>>& cards)
{
    SharedCards shared;
    for (MetaCard& card : cards ? *cards : cards.emplace())
        shared.push_back(std::make_shared<const MetaCard>(std::move(card)));
    return shared;
}

} // namespace

template<class T>
void CartelDataManager::Cached<T>::Store(std::shared_ptr<const T> newValue, std::int32_t newNumber)
{
    // Answers can come in another order than their requests went out. If fetch 6 is stored and
    // fetch 5 answers late, 5 is ignored.
    if (newNumber <= number)
        return;
    value = std::move(newValue);
    number = newNumber;
    fetched = ServerClock::GetServerTime();
}

CartelPtr CartelDataManager::GetCached(const MetaID& cartel) const
{
    const CachedCartel* cached = cartels.TryGet(cartel);
    return cached ? cached->value : nullptr;
}

CartelPtr CartelDataManager::GetCachedPlayerCartel() const
{
    return GetCached(CartelHelpers::GetPlayerCartelID());
}

bool CartelDataManager::IsOld(const MetaID& cartel) const
{
    // Only the age of the cartel counts here, not that of its cards, which Fetch checks
    // separately.
    const CachedCartel* cached = cartels.TryGet(cartel);
    return !cached || !cached->value || !IsFresh(cached->fetched);
}

// ---- Fetching

bool CartelDataManager::IsFresh(DateTime fetched)
{
    return ServerClock::GetServerTime() - fetched <= GetCacheLifetime();
}

Task<CartelPtr> CartelDataManager::Fetch(MetaID cartel, bool anew)
{
    if (!cartel.Valid())
        co_return nullptr;
    // This makes an entry for a cartel that is asked for the first time, so that later callers
    // find the running request.
    CachedCartel& cached = cartels[cartel];
    const bool isFresh = cached.value && !anew && IsFresh(cached.fetched);
    if (isFresh && IsFresh(cached.cardsFetched))
        co_return cached.value;
    // If just the cards are old, they alone are fetched. With anew a new request starts even while
    // another runs, and that one still finishes for those who wait for it.
    if (anew || !cached.running.IsRunning())
        cached.running = World::StartTask(isFresh ? FetchCards(cartel) : FetchCartel(cartel));
    // A copy of the handle is awaited, because a call with anew can replace the one in the entry
    // meanwhile.
    const auto running = cached.running;
    co_return co_await running;
}

Task<CartelPtr> CartelDataManager::FetchPlayerCartel(bool anew)
{
    return Fetch(CartelHelpers::GetPlayerCartelID(), anew);
}

Task<CartelPtr> CartelDataManager::FetchCartel(MetaID cartel)
{
    // It lives until the coroutine ends, so it spans all three requests and also ends on an early
    // return.
    const UIHelper::ServerWaitScope wait;
    // The number is taken before the first request, so the order in which fetches began decides,
    // not the order in which they finish.
    const std::int32_t number = ++lastFetch;
    auto data = co_await Replied(RequestCartelData(cartel));
    // If one of the three requests fails, the result is null and the cached value stays as it was.
    // Missing cartel data counts as a failure, while missing members or cards become empty lists.
    if (data.outcome != Outcome::Done || !data.result)
        co_return nullptr;
    auto members = co_await Replied(RequestCartelMembers(cartel));
    if (members.outcome != Outcome::Done)
        co_return nullptr;
    auto cards = co_await Replied(RequestCartelCards(cartel));
    if (cards.outcome != Outcome::Done)
        co_return nullptr;

    CartelPtr fetched = std::make_shared<const CartelData>(
        std::move(*data.result), members.result ? std::move(*members.result) : std::vector<MetaCartelMember>(), Share(cards.result));
    // The entry is looked up only now, as the map may have changed during the requests.
    CachedCartel& cached = cartels[cartel];
    // This has to come before Store, which raises the number, so that the comparison would fail
    // afterwards.
    if (number > cached.number)
        cached.cardsFetched = ServerClock::GetServerTime();
    cached.Store(fetched, number);
    co_return fetched;
}

Task<CartelPtr> CartelDataManager::FetchCards(MetaID cartel)
{
    const UIHelper::ServerWaitScope wait;
    auto cards = co_await Replied(RequestCartelCards(cartel));
    CachedCartel& cached = cartels[cartel];
    // The value may have been dropped while the cards were on their way, and then there is nothing
    // to put them into.
    if (cards.outcome != Outcome::Done || !cached.value)
        co_return nullptr;
    // Others may hold the old data, so a copy is changed and put in its place. The time of the
    // cartel itself stays, so new cards don't make its members look fresh.
    auto changed = std::make_shared<CartelData>(*cached.value);
    changed->cards = Share(cards.result);
    cached.value = std::move(changed);
    cached.cardsFetched = ServerClock::GetServerTime();
    co_return cached.value;
}

Task<CartelDataManager::MemberPtr> CartelDataManager::FetchPlayerCartelMember(bool anew)
{
    if (!CartelHelpers::GetIsPlayerCartelValid())
        co_return nullptr;
    if (playerMember.value && !anew && IsFresh(playerMember.fetched))
        co_return playerMember.value;
    if (anew || !playerMember.running.IsRunning())
        playerMember.running = World::StartTask(FetchMember(false));
    const auto running = playerMember.running;
    co_return co_await running;
}

Task<CartelDataManager::MemberPtr> CartelDataManager::FetchMember(bool tellsOthers)
{
    // The regular update from EachFrame runs without the wait scope; a fetch that somebody waits
    // for has it until the end.
    std::optional<UIHelper::ServerWaitScope> wait;
    if (!tellsOthers)
        wait.emplace();
    const std::int32_t number = ++lastFetch;
    auto reply = co_await Replied(tellsOthers ? RequestCartelMemberUpdate() : RequestCartelMember());
    if (reply.outcome != Outcome::Done || !reply.result)
        co_return nullptr;
    MemberPtr member = std::make_shared<const MetaCartelMember>(std::move(*reply.result));
    playerMember.Store(member, number);
    co_return member;
}

// ---- Forgetting

void CartelDataManager::DropCache(const MetaID& cartel)
{
    if (CachedCartel* cached = cartels.TryGet(cartel))
        cached->Drop(lastFetch);
    // The player's own record belongs to his cartel, so it's dropped together with that.
    if (cartel.Valid() && cartel == CartelHelpers::GetPlayerCartelID())
        playerMember.Drop(lastFetch);
}

void CartelDataManager::DropPlayerCache()
{
    DropCache(CartelHelpers::GetPlayerCartelID());
    // Without a valid cartel id DropCache leaves the player's record alone, so it's dropped here
    // in any case.
    playerMember.Drop(lastFetch);
}

void CartelDataManager::AgePlayerCache()
{
    // The values stay and can still be read from the cache, but the next fetch asks the server.
    // The broadcast comes last, so listeners that fetch in answer to it find the data old.
    if (CachedCartel* cached = cartels.TryGet(CartelHelpers::GetPlayerCartelID()))
        cached->fetched = {};
    playerMember.fetched = {};
    SocialServices::playerCartelChanged->Broadcast("SocialServices::playerCartelChanged");
}

void CartelDataManager::DropAllCaches()
{
    for (auto& [id, cached] : cartels)
        cached.Drop(lastFetch);
    playerMember.Drop(lastFetch);
}

void CartelDataManager::DropCardsCache(const MetaID& cartel)
{
    // If the cartel itself is still fresh, the next Fetch then asks for the cards alone.
    if (CachedCartel* cached = cartels.TryGet(cartel))
        cached->cardsFetched = {};
}

void CartelDataManager::DropPlayerCardsCache()
{
    DropCardsCache(CartelHelpers::GetPlayerCartelID());
}

// ---- Telling the server of the player

ServerTime::Span CartelDataManager::GetRefreshMemberPeriod()
{
    // A negative setting becomes zero, and with zero EachFrame doesn't tell the server at all.
    return std::chrono::minutes(std::max(0, MetaConstsManager::metaConsts->cartelMemberUpdateMinutes));
}

void CartelDataManager::Kick()
{
    // Begins the period again and takes the present name as told. It sends nothing itself.
    refreshMemberDataTimer = std::chrono::duration<double>(GetRefreshMemberPeriod()).count();
    toldName = ProfileManager::Instance()->GetPlayerName();
}

void CartelDataManager::OnBootComplete(int /*bootCount*/)
{
    // The record is taken out, so it's used for one boot only. It gets a number like a fetch, so
    // answers to earlier requests can't replace it.
    if (std::optional<MetaCartelMember> record = std::exchange(*bootCartelMember, std::nullopt))
        playerMember.Store(std::make_shared<const MetaCartelMember>(std::move(*record)), ++lastFetch);
    Kick();
}

void CartelDataManager::EachFrame()
{
    if (!CartelHelpers::GetIsPlayerCartelValid() || GetRefreshMemberPeriod() == ServerTime::Span::zero())
        return;
    refreshMemberDataTimer -= Time::unscaledDelta;
    // The names differ until Kick takes over the new one, so a change isn't forgotten while the
    // update has to wait.
    if (ProfileManager::Instance()->GetPlayerName() != toldName)
        ForceCartelMemberUpdate();
    // The timer runs on below zero while something stands in the way, so the update goes out on
    // the first frame that allows it.
    if (refreshMemberDataTimer > 0 || !CanTellServer() || !ProfileManager::ProfileValid() ||
        ServerDataManager::Instance()->RequestsInQueue() > 0)
        return;
    // The period begins again before the request starts, or the next frame would send another.
    Kick();
    World::StartTask(FetchMember(true));
}

#include "frontend/cartels/CartelDataManager.described.h"
