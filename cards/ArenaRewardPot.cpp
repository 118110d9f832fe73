/*
 * Works out what the arena pot holds from the amount and time stamp on the player's card and from
 * limits and top-ups tuned by region. Nothing is counted up in between: Get derives the top-ups
 * from the time that has passed since the stamp.
 */
#include "cards/ArenaRewardPot.h"

#include "player/ProfileManager.h"
#include "server/ServerClock.h"
#include "tuning/MetaConsts.h"

using namespace std::chrono;

namespace
{

/// Those after the last region are as the last.
std::int32_t GetOfRegion(const std::vector<std::int32_t>& values, std::int64_t region)
{
    // With three values, region 7 reads the third and a negative one the first. An empty list is
    // caught before, as the clamp needs an upper bound of at least 0.
    return values.empty() ? 0 : values[static_cast<std::size_t>(std::clamp<std::int64_t>(region, 0, std::ssize(values) - 1))];
}
std::int32_t GetOfRegion(const std::vector<std::int32_t>& values)
{
    return GetOfRegion(values, ProfileManager::Instance()->MaxUnlockedRegion());
}

SharedCard FindCard()
{
    return ProfileManager::Instance()->FindCard("commodityArenaPot");
}

} // namespace

ArenaRewardPot ArenaRewardPot::Get()
{
    return Get(FindCard().get(), ProfileManager::Instance()->MaxUnlockedRegion(), *MetaConstsManager::metaConsts,
               ServerClock::GetServerTime());
}

ArenaRewardPot ArenaRewardPot::Get(const MetaCard* card, std::int64_t region, const MetaConsts& consts, DateTime now)
{
    ArenaRewardPot pot{.total = GetOfRegion(consts.arenaPotMaxCash, region), .topUp = GetOfRegion(consts.arenaPotTopUpCash, region)};
    pot.current = pot.total;
    if (!card || card->timeStamps.size() != 1)
        return pot;
    std::int64_t content = std::min<std::int64_t>(card->value, pot.total);
    if (const minutes period(consts.arenaPotTopUpMinutes); period > minutes(0) && pot.topUp > 0) {
        const DateTime start = card->timeStamps.front().Time();
        // Whole periods count, and none if the clock is before the start. With 40 of 100 in the
        // pot, top-ups of 25 every 10 minutes and 25 minutes gone, count is 2, content 90, and the
        // next is due at minute 30.
        const std::int64_t count = std::max(now - start, DateTime::duration::zero()) / period;
        content += count * pot.topUp;
        pot.timeOfNextTopUp = ServerTime(start + (count + 1) * period);
    }
    // After 45 minutes, the same pot would come to 140 and is cut to 100. The inner max keeps the
    // bounds in order if total is negative.
    pot.current = static_cast<std::int32_t>(std::clamp<std::int64_t>(content, 0, std::max(pot.total, 0)));
    return pot;
}

std::optional<ServerTime> ArenaRewardPot::GetTimeTilPotFull()
{
    constexpr double longest = 100.0 * 366 * 24 * 60; // In minutes.

    const MetaConsts& consts = *MetaConstsManager::metaConsts;
    const std::int64_t topUp = GetOfRegion(consts.arenaPotTopUpCash);
    const SharedCard card = FindCard();
    if (!card || card->timeStamps.empty() || consts.arenaPotTopUpMinutes <= 0 || topUp <= 0)
        return std::nullopt;
    const double missing = static_cast<double>(GetOfRegion(consts.arenaPotMaxCash)) - static_cast<double>(card->value);
    // Top-ups are whole: 60 missing at 25 each take 3, so 30 minutes at 10 apiece. The wait stays
    // a double until it is checked against longest, so that the cast below can't overflow.
    const double wait = std::ceil(missing / static_cast<double>(topUp)) * consts.arenaPotTopUpMinutes;
    if (missing <= 0 || wait > longest)
        return std::nullopt;
    return ServerTime(card->timeStamps.front().Time() + minutes(static_cast<std::int64_t>(wait)));
}
