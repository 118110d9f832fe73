/*
 * Keeps what the server told of one board: pages by the start of their season, and the player's
 * rank. A request is answered from these while they are fresh; otherwise it starts a fetch, or
 * joins the one that is running, and waits. Each answer is stored with an Age, the time and
 * version at which it was asked for, and freshness is judged by that. A page of the present season
 * brings the rank along, so both kinds of request feed the same rank.
 */
#include "frontend/boards/LeaderboardEntries.h"

#include "engine/World.h"
#include "frontend/boards/LeaderboardSeason.h"
#include "server/ServerClock.h"
#include "tuning/MetaConsts.h"

RecordRequest<MetaLB> RequestLB(std::string code, ServerTime seasonStart, bool ourRank, std::int32_t topCount, std::int32_t aroundUs,
                                RequestHandle::Listener listener)
{
    // The default ServerTime stands for a board without seasons and is sent as 0.
    const std::int64_t date = seasonStart == ServerTime() ? 0 : UnixTimeSeconds(seasonStart.Time());
    return SendRecordRequest<MetaLB>(
        "LBsQ", {.s = CardMessage::Texts{std::move(code), std::to_string(date)}, .i = CardMessage::Numbers{ourRank, topCount, aroundUs}},
        std::move(listener));
}

LeaderboardEntries::LeaderboardEntries(std::string code)
    : LeaderboardEntries(std::move(code), LeaderboardPeriod::Fixed, LeaderboardPeriod::Fixed)
{
}

LeaderboardEntries::LeaderboardEntries(std::string code, LeaderboardPeriod seasons, LeaderboardPeriod resets)
    : code(std::move(code)), seasons(seasons), resets(resets)
{
}

std::shared_ptr<const MetaLB> LeaderboardEntries::GetTopN(ServerTime seasonStart) const
{
    const auto page = pages.find(seasonStart);
    return page == pages.end() ? nullptr : page->second.content;
}

// ---- How old it is

LeaderboardEntries::Age LeaderboardEntries::GetNewAge() const
{
    return {ServerClock::GetServerTime(), GetVersion()};
}

bool LeaderboardEntries::IsPast(ServerTime seasonStart) const
{
    // For a Fixed board both sides are the default ServerTime, so its page is never past.
    return seasonStart < GetSeasonStart(seasons, ServerClock::GetServerTime());
}

bool LeaderboardEntries::IsFresh(const Age& age, std::int32_t minutes) const
{
    const DateTime now = ServerClock::GetServerTime();
    // Age alone isn't enough: with a daily reset, what was asked for at 23:58 is out of date at
    // 00:01, even if the interval allows more minutes.
    return age.version == GetVersion() && now - age.time <= std::chrono::minutes(minutes) &&
           GetSeasonStart(resets, age.time) == GetSeasonStart(resets, now);
}

bool LeaderboardEntries::IsFresh(const Page& page, ServerTime seasonStart, std::int32_t count) const
{
    // A page of 10 places won't do for 50. The other way round it does, and the caller gets more
    // than he asked for.
    if (page.count < count)
        return false;
    if (IsPast(seasonStart)) // For good, if it was over by then.
        return page.age.version == GetVersion() && GetSeasonStart(seasons, page.age.time) > seasonStart;
    return IsFresh(page.age, MetaConstsManager::metaConsts->leaderboardsFetchInterval_TopN);
}

// ---- The places

Task<std::shared_ptr<const MetaLB>> LeaderboardEntries::RequestTopN(ServerTime seasonStart, std::int32_t count)
{
    const auto self = shared_from_this(); // A boot may bring other boards meanwhile.
    const MetaConsts& consts = *MetaConstsManager::metaConsts;
    if (count < 0)
        count = IsPast(seasonStart) ? std::max(1, consts.leaderboardsDefaultHistoryFetchCount) : consts.leaderboardsDefaultFetchCount;
    if (count < 1)
        co_return GetTopN(seasonStart);
    // Elements of a std::map stay where they are when others are added, so this reference holds
    // across the waits below.
    Page& page = pages[seasonStart];
    if (page.running.IsRunning()) {
        // A copy, because another caller may put a new task into the page while this one waits.
        const TaskHandle running = page.running;
        co_await running;
        if (page.count >= count && page.age.version == GetVersion()) // Else it was out of date while it came.
            co_return page.content;
    }
    if (!IsFresh(page, seasonStart, count)) {
        // Another caller that waited for the same task may have gone on first and started the next
        // fetch; then that one is joined.
        if (!page.running.IsRunning())
            page.running = World::StartTask(FetchPage(seasonStart, count));
        const TaskHandle running = page.running;
        co_await running;
    }
    co_return page.content;
}

Task<> LeaderboardEntries::FetchPage(ServerTime seasonStart, std::int32_t count)
{
    const auto self = shared_from_this();
    const bool isCurrent = !IsPast(seasonStart);
    // Taken before the request goes out: if ForceOutOfDate is called meanwhile, the versions
    // differ and the answer is already out of date when it comes.
    const Age age = GetNewAge();
    // As a number isCurrent is 1 or 0, so for a past season neither the rank nor the places around
    // the player are asked for.
    auto reply = co_await Replied(RequestLB(code, seasonStart, isCurrent, count, isCurrent));
    // Content and age stay as they were, so the old page can still be shown and the next request
    // tries again.
    if (reply.outcome != Outcome::Done || !reply.result)
        co_return;
    Page& page = pages[seasonStart];
    page.content = std::make_shared<const MetaLB>(*std::move(reply.result));
    page.age = age;
    page.count = count;
    if (isCurrent)
        SetPlayerRank(page.content->rank, age, seasonStart);
}

// ---- The player

void LeaderboardEntries::SetPlayerRank(std::int32_t rank, const Age& age, ServerTime seasonStart)
{
    if (seasonStart < rankSeason) // The next season has begun since that was asked for.
        return;
    playerRank = rank;
    rankAge = age;
    rankSeason = seasonStart;
}

Task<std::int32_t> LeaderboardEntries::RequestPlayerRank(ServerTime seasonStart)
{
    const auto self = shared_from_this();
    if (rankRunning.IsRunning()) {
        const TaskHandle running = rankRunning;
        co_await running;
        if (rankSeason == seasonStart && rankAge.version == GetVersion()) // Else it was for the season before, or is out of date.
            co_return playerRank;
    }
    const bool isFresh = rankSeason == seasonStart && IsFresh(rankAge, MetaConstsManager::metaConsts->leaderboardsFetchInterval_PlayerRank);
    if (!isFresh && !rankRunning.IsRunning())
        rankRunning = World::StartTask(FetchPlayerRank(seasonStart));
    const TaskHandle running = rankRunning;
    co_await running;
    co_return playerRank;
}

Task<> LeaderboardEntries::FetchPlayerRank(ServerTime seasonStart)
{
    const auto self = shared_from_this();
    const Age age = GetNewAge();
    const auto reply = co_await Replied(RequestLB(code, seasonStart, true, 0, 0));
    const bool hasCome = reply.outcome == Outcome::Done && reply.result;
    // After a failure, a rank of this season is kept, but not one of another: 12 from last season
    // becomes -1, not known.
    const std::int32_t known = rankSeason == seasonStart ? playerRank : -1;
    SetPlayerRank(hasCome ? reply.result->rank : known, age, seasonStart); // Also if it failed, so that the next try waits, too.
}

#include "frontend/boards/LeaderboardEntries.described.h"
