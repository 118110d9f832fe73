/*
 * Turns the records of the challenge files into what the game works with: a definition and a level
 * become an instance, a season's date becomes days and sets, and two lists of thresholds become
 * ranks. Nothing is stored between calls. A season should pass FindFault before its other methods
 * are used, since those that reckon with its start go through GetDate, which throws on a date it
 * can't read.
 */
#include "frontend/challenges/ChallengeData.h"

#include <array>

#include "server/ServerClock.h"
#include "server/ServerTime.h"
#include "tuning/MetaConsts.h"
#include "ui/text/TextManager.h"
#include "ui/text/TextTokens.h"

namespace
{

// The position is the level and the index into a definition's values and points: "M" is 1 and so
// takes values[1].
constexpr std::array<std::string_view, 3> levelCodes{"E", "M", "H"};

} // namespace

// ---- Challenges

std::optional<std::size_t> ChallengeInstance::FindLevel(std::string_view code)
{
    const auto found = std::ranges::find(levelCodes, code);
    return found == levelCodes.end() ? std::nullopt : std::optional(static_cast<std::size_t>(found - levelCodes.begin()));
}

std::optional<ChallengeInstance> ChallengeInstance::Make(const ChallengeDefinition& definition, std::size_t level)
{
    if (level >= levelCodes.size() || level >= definition.values.size() || level >= definition.points.size())
        return std::nullopt;
    return ChallengeInstance{.id = fmt::format("{}:{}", definition.id, levelCodes[level]),
                             .definition = definition,
                             .value = definition.values[level],
                             .points = definition.points[level]};
}

std::string ChallengeInstance::ResolvedDescription() const
{
    std::string text = MsgForCount(definition.textInfo, value);
    ReplaceAll(text, "<VALUE>", std::to_string(value));
    return text;
}

std::string ChallengeInstance::ResolvedActionText() const
{
    return TextManager::Msg(definition.textAction);
}

std::string ChallengeInstance::MaterialPath() const
{
    return MetaConstsManager::TokenizePath(definition.challengeIcon);
}

// ---- Seasons

std::string ChallengeSeason::FindFault() const
{
    if (!SafeExtractServerTime(date, 0))
        return fmt::format("\"{}\" is no day", date);
    // GetPoolStart looks up an offset for each pool and would throw if that list were shorter.
    if (season.size() != seasonOffset.size())
        return "Incorrectly specified season or season offset (length mismatch) in ChallengeSeason sheet";
    return days > 0 ? "" : "it has no days";
}

DateTime ChallengeSeason::GetDate() const
{
    const std::optional<ServerTime> start = SafeExtractServerTime(date, 0);
    if (!start)
        throw std::invalid_argument(fmt::format("\"{}\" is no day.", date));
    return start->Time();
}

DateTime::duration ChallengeSeason::TimeRemaining() const
{
    return std::max(GetEnd() - ServerClock::GetServerTime(), DateTime::duration::zero());
}

int ChallengeSeason::GetDay(DateTime now) const
{
    // Rounded down and not towards zero: an hour before the start is day -1, and 25 hours after it
    // is day 1.
    return static_cast<int>(std::chrono::floor<std::chrono::days>(now - GetDate()).count());
}

std::string ChallengeSeason::GetDailySet(DateTime now) const
{
    const int day = GetDay(now);
    // With three sets, days 0 to 2 have their own and day 5 has the third. The season's end isn't
    // looked at.
    return daily.empty() || day < 0 ? "" : daily[std::min(static_cast<std::size_t>(day), daily.size() - 1)];
}

// ---- Rewards

std::vector<ChallengeRewards::Rank> ChallengeRewards::GetRanks() const
{
    // The map both merges equal thresholds and sorts them. Free thresholds 10 and 20 with pass
    // thresholds 20 and 30 give three ranks, of which that for 20 has two tiers. The free line is
    // added first and so comes first in each.
    std::map<std::int32_t, Rank> ranks;
    const auto add = [&](bool vip, const std::vector<std::int32_t>& thresholds, const std::vector<std::string>& names) {
        for (std::size_t i = 0; i < thresholds.size(); ++i) {
            Rank& rank = ranks[thresholds[i]];
            rank.points = thresholds[i];
            // A threshold without a reward still makes a rank, with an empty name.
            rank.tiers.push_back({.vip = vip, .points = thresholds[i], .reward = i < names.size() ? names[i] : ""});
        }
    };
    add(false, points, rewards);
    add(true, vipPoints, vipRewards);
    std::vector<Rank> sorted;
    for (auto& [threshold, rank] : ranks)
        sorted.push_back(std::move(rank));
    return sorted;
}

#include "frontend/challenges/ChallengeData.described.h"
