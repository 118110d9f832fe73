/*
 * Tells which season, challenges and ranks hold at the server's present time, and how far the
 * player has come. Boot files fill the tables and the list of seasons, from which GetSeason picks
 * one. Progress is read from the player's card by Read, which keeps its result until the profile's
 * version or the period changes. The period in told is the one the cards were last fetched for:
 * once the clock has left it, Read discards what has expired, and KeepUpWithTime updates the poll.
 * Renew fetches the cards and moves told on.
 */
#include "frontend/challenges/ChallengeManager.h"

#include "analytics/UserProperties.h"
#include "cards/VIPManager.h"
#include "data/DataTable.h"
#include "player/AccountRequests.h"
#include "player/ProfileManager.h"
#include "server/ServerClock.h"
#include "ui/text/TimeFormats.h"

namespace
{

const ServiceRegistration<ChallengeManager> service;

const DataTable<ChallengeSetDefinition> sets(ProfileManager::idBoot4, "Challenges.JSON", &ChallengeSetDefinition::id);
const DataTable<ChallengeDefinition> definitions(ProfileManager::idBoot4, "ChallengePool.JSON", &ChallengeDefinition::id);
const DataTable<ChallengeRewards> tracks(ProfileManager::idBoot4, "ChallengeRewards.JSON", &ChallengeRewards::id);

/// Screens ask for it in each frame.
struct KnownSeason {
    ChallengeSeason season;
    // Both are worked out once on loading, since GetDate parses its text at each call.
    DateTime start;
    DateTime end;
};
// GetSeason returns pointers into this list, so they mustn't be kept beyond the next loading of
// the file.
Global<std::vector<KnownSeason>> seasons;
const BootFiles seasonFile(ProfileManager::idBoot4, [](IDataFileProvider& provider) {
    static constexpr const char* file = "ChallengeSeason.JSON";
    provider.RequestDataFile2(file, Bind([](const std::string& json) {
                                  seasons->clear();
                                  for (const ChallengeSeason& season : ZubJson::ToRecords<ChallengeSeason>(json, file)) {
                                      // This has to come before GetDate, which throws on a faulty
                                      // date. One bad season is left out and the others stay.
                                      if (const std::string fault = season.FindFault(); !fault.empty())
                                          Log::Warning(fmt::format("{}: \"{}\" is left out: {}.", file, season.name, fault));
                                      else
                                          seasons->push_back({season, season.GetDate(), season.GetEnd()});
                                  }
                              }));
});

const UserPropertySource passes([](UserProperties& user) {
    if (!ProfileManager::ProfileValid())
        return;
    user.battlePass = ChallengeManager::HasBattlePass();
    user.goldPass = ChallengeManager::HasGoldPass();
});

std::optional<ChallengeInstance> FindInstance(std::string_view id)
{
    // The last colon divides the two, so "winMissions:M" gives the definition "winMissions" and
    // level 1, and a definition's own ID may contain colons.
    const std::size_t colon = id.rfind(':');
    if (colon == std::string_view::npos)
        return std::nullopt;
    const ChallengeDefinition* definition = definitions.Find(id.substr(0, colon));
    const std::optional<std::size_t> level = ChallengeInstance::FindLevel(id.substr(colon + 1));
    return definition && level ? ChallengeInstance::Make(*definition, *level) : std::nullopt;
}

} // namespace

// ---- The season

bool SeasonChallenge::IsLocked() const
{
    return ServerClock::GetServerTime() < start;
}

DateTime::duration SeasonChallenge::TimeToUnlock() const
{
    return std::max(start - ServerClock::GetServerTime(), DateTime::duration::zero());
}

const ChallengeSeason* ChallengeManager::GetSeason()
{
    const DateTime now = ServerClock::GetServerTime();
    // The end is exclusive, so a season can begin at the very moment another ends. If two overlap,
    // the one that comes first in the file wins.
    const auto found = std::ranges::find_if(*seasons, [&](const KnownSeason& each) { return each.start <= now && now < each.end; });
    return found == seasons->end() ? nullptr : &found->season;
}

bool ChallengeManager::IsChallengeSeasonActive()
{
    const ChallengeSeason* season = GetSeason();
    // A season with pools but no daily sets doesn't count as active.
    return season && !season->GetDailySet(ServerClock::GetServerTime()).empty();
}

DateTime::duration ChallengeManager::DailyChallengeTimeRemaining()
{
    const DateTime now = ServerClock::GetServerTime();
    // At 22:30 this gives an hour and a half, and at midnight exactly a full day, not zero.
    return QuantiseToDay(now) + std::chrono::days(1) - now;
}

std::vector<SeasonChallenge> ChallengeManager::GetSeasonChallenges(const ChallengeSeason& season)
{
    std::vector<SeasonChallenge> challenges;
    // Pools that haven't opened yet are included too; their start is what IsLocked and
    // TimeToUnlock go by.
    for (std::size_t pool = 0; pool < season.season.size(); ++pool)
        for (ChallengeInstance& challenge : GetChallengeInstances(season.season[pool]))
            challenges.push_back({.challenge = std::move(challenge),
                                  .set = season.season[pool],
                                  .place = {static_cast<int>(pool)},
                                  .start = season.GetPoolStart(pool)});
    return challenges;
}

std::vector<SeasonChallenge> ChallengeManager::GetDailyChallenges(const ChallengeSeason& season)
{
    const DateTime now = ServerClock::GetServerTime();
    const std::string set = season.GetDailySet(now);
    std::vector<SeasonChallenge> challenges;
    for (ChallengeInstance& challenge : GetChallengeInstances(set))
        challenges.push_back({.challenge = std::move(challenge), .set = set, .place = {}, .start = QuantiseToDay(now)});
    return challenges;
}

std::vector<ChallengeInstance> ChallengeManager::GetChallengeInstances(std::string_view setID)
{
    std::vector<ChallengeInstance> challenges;
    // An unknown set gives an empty list, and challenges without a definition or level are
    // skipped, so there may be fewer than the set names.
    if (const ChallengeSetDefinition* set = sets.Find(setID))
        for (const std::string& id : set->challenges)
            if (std::optional<ChallengeInstance> challenge = FindInstance(id))
                challenges.push_back(std::move(*challenge));
    return challenges;
}

const ChallengeRewards* ChallengeManager::GetChallengeRewards(std::string_view id)
{
    return tracks.Find(id);
}

std::vector<ChallengeRewards::Rank> ChallengeManager::GetRanks()
{
    const ChallengeSeason* season = GetSeason();
    const ChallengeRewards* rewards = season ? GetChallengeRewards(season->rewards) : nullptr;
    return rewards ? rewards->GetRanks() : std::vector<ChallengeRewards::Rank>();
}

// ---- Passes

bool ChallengeManager::HasGoldPass()
{
    return ProfileManager::Instance()->IsMiscCardActive("miscCrown_GoldPass");
}

bool ChallengeManager::HasBattlePass()
{
    const VIPManager& vip = *VIPManager::Instance();
    return vip.GetIsEnabled() && vip.GetIsVIP();
}

// ---- How far he has come

ChallengeManager::Period ChallengeManager::GetPeriod()
{
    const ChallengeSeason* season = GetSeason();
    // The number of the day is part of the period, so each midnight of the server begins a new
    // one, even within a season or between two.
    return {.season = season ? season->name : "",
            .day = std::chrono::floor<std::chrono::days>(ServerClock::GetServerTime()).time_since_epoch().count()};
}

ChallengeManager::State ChallengeManager::Read()
{
    const ProfileManager& player = *ProfileManager::Instance();
    Period now = GetPeriod();
    // A new version means that the cards may have changed, a new period that the same cards mean
    // something else.
    if (cardsVersion == player.Version() && knownIn == now)
        return known;
    cardsVersion = player.Version();
    const SharedCard card = player.FindCard("miscChallengeData");
    CardChallengeData state;
    // The card's progress belongs to the season it was fetched in. If another has begun since, the
    // player starts from an empty state until Renew has brought new cards.
    if (card && !card->genericStringA.empty() && now.season == told.season)
        state = CardChallengeData::Read(card->genericStringA.front(), player.Commodity("commodityChallenge"));
    if (now.day != told.day)
        state.daily = {}; // That was yesterday.
    // A new object each time, so that current and previous keep the state they were given and can
    // differ from it.
    known = std::make_shared<CardChallengeData>(std::move(state));
    knownIn = std::move(now);
    return known;
}

void ChallengeManager::KeepUpWithTime()
{
    const std::int64_t second = UnixTimeSeconds(ServerClock::GetServerTime());
    // Screens may call this in each frame, but periods are compared at most once for each second
    // of the clock. As long as told lags behind, the poll is updated again every second.
    if (std::exchange(lookedAt, second) != second && told != GetPeriod())
        poll.Update();
}

Task<bool> ChallengeManager::Renew()
{
    // Taken before the request: if midnight passes before the reply, told still names the old day,
    // and KeepUpWithTime notices the difference.
    const Period asked = GetPeriod();
    const Reply reply = co_await Replied(RequestGetCards());
    // The manager may be gone after the wait, so it's looked up anew. On failure told stays as it
    // was, which leaves the cards due.
    ChallengeManager* self = NullableInstance();
    if (!self || reply.outcome != Outcome::Done)
        co_return false;
    self->told = asked;
    // Forces Read to work again, because told has changed and the version alone might not show it.
    self->cardsVersion = -1;
    self->RefreshProfileChallengeState();
    co_return true;
}

const CardChallengeData& ChallengeManager::GetProfileChallengeData()
{
    // The reference stays good after the returned pointer is gone, as known holds the same object,
    // but only until a later Read replaces it.
    return *Read();
}

void ChallengeManager::RefreshProfileChallengeState()
{
    current = Read();
}

void ChallengeManager::OnBootComplete(int /*bootCount*/)
{
    // Set before Read, which would otherwise measure the cards just booted with against an older
    // period and drop their progress. current and previous start out equal, so nothing looks newly
    // earned.
    told = GetPeriod();
    cardsVersion = -1;
    current = previous = Read();
}

int ChallengeManager::CountRewardsWaiting(bool withPassLine)
{
    const ChallengeSeason* season = GetSeason();
    const ChallengeRewards* rewards = season ? GetChallengeRewards(season->rewards) : nullptr;
    if (!rewards)
        return 0;
    const CardChallengeData& state = GetProfileChallengeData();
    int count = 0;
    for (const ChallengeRewards::Rank& rank : rewards->GetRanks())
        for (const ChallengeLine line : {ChallengeLine::Free, ChallengeLine::Pass}) {
            const bool isPass = line == ChallengeLine::Pass;
            const bool hasReward =
                std::ranges::any_of(rank.tiers, [&](const RewardTier& tier) { return tier.vip == isPass && !tier.reward.empty(); });
            // Each rank counts at most once for each line, however many tiers it has there. The
            // score is that of current, which this call doesn't renew, while what has been claimed
            // comes from the latest state.
            count += hasReward && (withPassLine || !isPass) && rank.points <= current->score && !state.RewardClaimed(line, rank.points);
        }
    return count;
}

// ---- Ranks

int ChallengeManager::ChallengeRankFromScore(std::int32_t score)
{
    // The index of the highest rank reached: with ranks at 10, 20 and 30 points, a score of 25
    // gives 1, and one of 5 gives -1.
    return static_cast<int>(std::ranges::count_if(GetRanks(), [&](const auto& rank) { return rank.points <= score; })) - 1;
}

int ChallengeManager::NextChallengeRank() const
{
    // From -1 this leads to the first rank, and on the last one it stays there. The inner max
    // keeps the upper bound from falling below 0 without ranks, for which std::clamp is undefined.
    return std::clamp(ChallengeRank() + 1, 0, std::max(static_cast<int>(GetRanks().size()) - 1, 0));
}

std::int32_t ChallengeManager::NextChallengeRankScore() const
{
    const std::vector<ChallengeRewards::Rank> ranks = GetRanks();
    // Without ranks NextChallengeRank still gives 0, which would be no valid index, hence the
    // test.
    return ranks.empty() ? 0 : ranks[static_cast<std::size_t>(NextChallengeRank())].points;
}

#include "frontend/challenges/ChallengeManager.described.h"
