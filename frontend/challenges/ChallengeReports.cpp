/*
 * Compares what the player has now with a JSON file of what was told before, and sends analytics
 * the difference. ReportChallenges loads that file, lets FindCompleted note open challenges in it
 * and pick those newly complete, sends an event for each of them and for each reward newly
 * reached, and writes the file back at the end. It reads the manager's current state, so that has
 * to be refreshed before the call.
 */
#include "frontend/challenges/ChallengeReports.h"

#include "analytics/AnalyticsDataManager.h"
#include "data/ZubJson.h"
#include "engine/Files.h"
#include "engine/Log.h"
#include "frontend/challenges/ChallengeManager.h"
#include "player/PlayerFile.h"
#include "server/ServerClock.h"

/// One that was open when he looked.
struct TrackedChallenge {
    REFLECTED(TrackedChallenge)

    std::string id;
    std::string si;      ///< its set
    std::int32_t st = 0; ///< when it was noted, in seconds of all his sessions
    std::int32_t cs = 0; ///< 1 once its completion was told
    std::string iid;     ///< by which it's known here: "winMissions:E|firstWeek|0", with the day of a daily one
};
DESCRIBE(TrackedChallenge){.fields = {FIELD(id), FIELD(si), FIELD(st), FIELD(cs), FIELD(iid)}};

/// The file.
struct AnalyticsTrackingData {
    REFLECTED(AnalyticsTrackingData)

    static constexpr std::int32_t dataVersion = 0;

    std::int32_t dv = dataVersion;
    std::string sn;      ///< the season's name
    std::int32_t sc = 0; ///< up to this score, rewards were told
    std::vector<TrackedChallenge> cs;
};
DESCRIBE(AnalyticsTrackingData){.fields = {FIELD(dv), FIELD(sn), FIELD(sc), FIELD(cs)}};

namespace
{

constexpr const char* fileName = "chtrack";

AnalyticsTrackingData Load(const std::string& season)
{
    try {
        if (const std::optional<std::string> text = Files::Read(GetPlayerFile(fileName))) {
            auto data = ZubJson::ToObject<AnalyticsTrackingData>(*text, ZubJson::JsonLib::MapperJson);
            // A file of another season or data version counts for nothing: the player then starts
            // with score 0 and no challenges noted. This is also how old entries go away, since
            // none are removed while a season lasts.
            if (data.sn == season && data.dv == AnalyticsTrackingData::dataVersion)
                return data;
        }
    } catch (const std::exception& error) {
        Log::Warning(fmt::format("Challenges are reported anew: {}", error.what()));
    }
    AnalyticsTrackingData fresh;
    fresh.sn = season;
    return fresh;
}

/// Notes what is open, and returns what is complete and wasn't told yet.
std::vector<SeasonChallenge> FindCompleted(AnalyticsTrackingData& data, const ChallengeSeason& season, int day, std::int32_t now,
                                           std::vector<std::int32_t>& elapsed)
{
    const CardChallengeData& state = ChallengeManager::Instance()->GetCurrent();
    std::vector<SeasonChallenge> challenges = ChallengeManager::GetSeasonChallenges(season);
    std::ranges::move(ChallengeManager::GetDailyChallenges(season), std::back_inserter(challenges));
    std::vector<SeasonChallenge> completed;
    for (SeasonChallenge& each : challenges) {
        // Locked ones aren't noted yet, so their time starts with the first visit that finds them
        // open.
        if (each.IsLocked())
            continue;
        // The day makes a daily challenge a new entry when it returns: "x|daily|4" doesn't hide
        // "x|daily|5". The others get 0 and stay one entry for the whole season.
        const std::string id = fmt::format("{}|{}|{}", each.challenge.id, each.set, each.place.IsDaily() ? day : 0);
        auto noted = std::ranges::find(data.cs, id, &TrackedChallenge::iid);
        if (noted == data.cs.end()) {
            data.cs.push_back({.id = each.challenge.id, .si = each.set, .st = now, .iid = id});
            // Adding may move the whole list, so the iterator is taken again.
            noted = std::prev(data.cs.end());
        }
        if (noted->cs == 1 || !IsComplete(state, each.challenge, each.place))
            continue;
        noted->cs = 1;
        // Goes in step with the list of completed ones: the same index belongs to the same
        // challenge. One that is first seen when already complete gets 0.
        elapsed.push_back(now - noted->st);
        completed.push_back(std::move(each));
    }
    return completed;
}

} // namespace

void ReportChallenges(const ChallengeSeason& season)
{
    AnalyticsDataManager& hub = *AnalyticsDataManager::Instance();
    const std::int32_t score = ChallengeManager::Instance()->GetCurrent().score;
    const int day = season.GetDay(ServerClock::GetServerTime());
    AnalyticsTrackingData data = Load(season.name);

    // As if he had completed one after the other, the last one just now.
    std::vector<std::int32_t> elapsed;
    const std::vector<SeasonChallenge> completed =
        FindCompleted(data, season, day, static_cast<std::int32_t>(hub.TotalSessionTime()), elapsed);
    // With a score of 100 and two new ones of 10 and 20 points, this starts at 70. The events then
    // carry 70 and 80, each the total before its own points, and it ends at 100 again.
    std::int32_t total = score;
    for (const SeasonChallenge& each : completed)
        total -= each.challenge.points;
    for (std::size_t i = 0; i < completed.size(); ++i) {
        const ChallengeInstance& challenge = completed[i].challenge;
        hub.LogChallengeComplete({.challengeSet = completed[i].set,
                                  .challenge = challenge.id,
                                  .pointsReceived = challenge.points,
                                  .totalPoints = total,
                                  .triggerValue = challenge.value,
                                  .dayOfSeason = day,
                                  .timeElapsed = elapsed[i]});
        total += challenge.points;
    }
    // Rewards above the score noted last, up to and including the present one: with 100 noted and
    // 250 now, those at 150 and 250 are told, the one at 100 isn't.
    if (const ChallengeRewards* rewards = ChallengeManager::GetChallengeRewards(season.rewards))
        for (const ChallengeRewards::Rank& rank : rewards->GetRanks())
            for (const RewardTier& tier : rank.tiers)
                if (data.sc < tier.points && tier.points <= score)
                    hub.LogChallengeRewardMet({.pointsThreshold = tier.points,
                                               .reward = tier.vip ? "" : tier.reward,
                                               .rewardVip = tier.vip ? tier.reward : "",
                                               .season = season.name});
    data.sc = score;
    try {
        // If this fails, the older file stays the measure, and the next visit tells the same
        // things again.
        Files::Replace(GetPlayerFile(fileName), ZubJson::ToJson(data, ZubJson::JsonLib::MapperJson));
    } catch (const std::exception& error) {
        Log::Warning(fmt::format("What was reported of challenges can't be kept: {}", error.what()));
    }
}
