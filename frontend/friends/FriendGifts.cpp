/*
 * Works out whether a friend may get a present now, what one is worth and how many can still be
 * sent today. Nothing is kept between calls: each answer comes from the tuning constants, the
 * shared friend data and the server's clock, so it can change with time alone.
 */
#include "frontend/friends/FriendGifts.h"

#include "player/FriendRequests.h"
#include "player/ProfileManager.h"
#include "server/ServerClock.h"
#include "tuning/MetaConsts.h"
#include "ui/text/TimeFormats.h"

GiftState GetGiftState(const MetaCashFriend& player)
{
    using enum GiftState::Status;
    if (!(player.gConnected || player.lConnected) || player.counter < 1)
        return {Disabled};
    if (!player.sendTime)
        return {Allowed};
    // With friendsPingMinutes at 60 and a present sent 45 minutes ago, 15 minutes are left. At
    // exactly 60 nothing is left and he is Allowed again.
    const auto left = std::chrono::minutes(MetaConstsManager::metaConsts->friendsPingMinutes) - player.sendTime->SpanFromServer();
    if (left <= ServerTime::Span::zero())
        return {Allowed};
    return {Waiting, std::chrono::floor<std::chrono::seconds>(left)};
}

std::string_view GetGiftCommodity()
{
    return MetaConstsManager::metaConsts->friendsGiveFriendPoints ? ProfileManager::commodityCrystalsS : ProfileManager::commodityCashS;
}

std::int64_t GetGiftValue()
{
    const MetaConsts& consts = *MetaConstsManager::metaConsts;
    if (consts.friendsGiveFriendPoints)
        return consts.friendsCreditsPerPing;
    const std::vector<std::int32_t>& values = consts.friendsCommodityPerRegion;
    const std::int64_t region = ProfileManager::Instance()->MaxUnlockedRegion();
    // For {100, 200, 300}, region 1 gives 200 and region 7 the last value, 300. A negative region
    // must be caught before the cast, which would make it huge and pick the last value too.
    return values.empty() || region < 0 ? 0 : values[std::min(static_cast<std::size_t>(region), values.size() - 1)];
}

std::int64_t GetWaitingValue(const MetaCashFriend& player)
{
    constexpr std::int64_t most = std::numeric_limits<std::int32_t>::max(); // Nobody can have sent more.
    return GetGiftValue() * std::min(player.commodity, most);
}

std::int32_t GetSendCount()
{
    const std::shared_ptr<const MetaCashFriends> data = *cashFriendData;
    // A count from an earlier server day is taken as 0, so the new day begins with the full
    // allowance even before fresh data has come.
    const bool isOver = data && data->sendPeriod && QuantiseToDay(data->sendPeriod->Time()) != QuantiseToDay(ServerClock::GetServerTime());
    return data && !isOver ? data->sendCount : 0;
}

std::int32_t GetSendsLeft()
{
    return std::max(MetaConstsManager::metaConsts->friendsSendPerDay - GetSendCount(), 0);
}

std::string GetValueAsGiftedCommodity(std::int64_t value)
{
    return fmt::format("{}:{}", GetGiftCommodity(), value);
}
