/*
 * Keeps the table of the player and up to three opponents while a match runs. The opponents'
 * results are known beforehand; MoveOpponents reveals them bit by bit, along a recorded profile or
 * else evenly, and then sorts the table. CreateMissionScorecard must come first, and
 * UpdateMissionScorecard repeats the move with the time that is left. As each move may reorder the
 * entries, an index holds only until the next one, and the player is found by his charID of 0.
 */
#include "missions/play/arena/MissionScorecard.h"

#include <algorithm>
#include <cmath>

#include "cards/loadouts/LoadoutCards.h"
#include "core/Rand.h"
#include "engine/NumberText.h"
#include "missions/play/MissionInstance.h"
#include "missions/play/arena/ArenaMatch.h"
#include "missions/play/arena/MissionScoringProfile.h"
#include "player/ProfileManager.h"
#include "tuning/MetaConsts.h"
#include "ui/text/UIPalette.h"
#include "ui/widgets/players/ProfileIconManager.h"

namespace
{

constexpr std::size_t maxOpponents = 3;

std::string ValidateScorecardName(const std::string& name)
{
    return name.empty() ? "????????" : name;
}

/// Those who take part.
std::span<const MetaArenaScores> GetOpponents(const ArenaMatch* match)
{
    // A view into the match's own list, so it must not outlive the match. Without a match it's
    // empty.
    return match ? std::span(match->opponents).first(std::min(match->opponents.size(), maxOpponents)) : std::span<const MetaArenaScores>();
}

/// What he has reached at that part of the match.
void Move(MissionScorecardEntry& opponent, float time, int step)
{
    // The time is the share of the match that is over, from 0 to 1. Without a recording, all
    // values grow in proportion to it.
    const ScoringEntry* found = opponent.scoringProfile ? opponent.scoringProfile->GetScoringEntryAtTime(time) : nullptr;
    // Recordings end a moment before the match does, and the last death would be missing.
    const ScoringEntry part = found && time < 1 ? *found : ScoringEntry{time, time, time, time};
    const auto reach = [](float of, int end) { return ToInteger(of * static_cast<float>(end)); };
    // Rounds down to whole steps: a third of the way to 1000 with steps of 50, 333 becomes 300.
    // The final score is cut to a step in the same way.
    const int score = ToInteger(std::floor(part.score * static_cast<float>(opponent.metaArenaScore.score) / static_cast<float>(step)) *
                                static_cast<float>(step));
    const int kills = reach(part.kills, opponent.metaArenaScore.kills);
    // Compares with the kills shown so far, so they may only be replaced after this. A score that
    // falls is taken at once.
    if (time == 1 || score < opponent.score || kills != opponent.kills) // It jumps with each kill, as the player's does.
        opponent.score = score;
    opponent.kills = kills;
    opponent.deaths = reach(part.deaths, opponent.metaArenaScore.deaths);
}

} // namespace

Color MissionScorecardEntry::GetBackgroundColour(int charID)
{
    switch (charID) {
    case 0:
        return UIPalette::cArenaPlr1;
    case 1:
        return UIPalette::cArenaEnm1;
    case 2:
        return UIPalette::cArenaEnm2;
    case 3:
        return UIPalette::cArenaEnm3;
    default:
        return Color::white;
    }
}

bool MissionScorecardEntry::operator<(const MissionScorecardEntry& other) const
{
    // The lesser entry is the better one: more score, then more kills, then fewer deaths. The uid
    // settles ties, so that equals don't change places from one update to the next.
    return std::tie(other.score, other.kills, deaths, uid) < std::tie(score, kills, other.deaths, other.uid);
}

void MissionScorecard::CreateMissionScorecard()
{
    const float adjust = MetaConstsManager::metaConsts->arenaModeOpponentRandScoreTimeAdjust;
    entries.clear();
    for (const MetaArenaScores& opponent : GetOpponents(mission.arenaMatch.get())) {
        const int index = static_cast<int>(entries.size());
        MissionScorecardEntry& entry = entries.emplace_back(MissionScorecardEntry{
            .uid = ToText(index), .name = ValidateScorecardName(opponent.name.text), .charID = index + 1, .metaArenaScore = opponent});
        if (adjust != 0)
            entry.scoreTimeAdjust = Rand::RandomFloat(-adjust / 2, adjust / 2);
        if (const auto& profiles = mission.arenaMatch->scoringProfiles) // Which own the profile.
            entry.scoringProfile = {
                profiles, profiles->GetScoringProfile(fmt::format("{}_{}_{}", mission.regionHash, mission.missionHash, mission.stageHash),
                                                      opponent.score)};
    }

    const ProfileManager& player = *ProfileManager::Instance();
    MetaArenaScores own;
    own.headPack = ProfileIconManager::BuildCodex(GetLoadoutCard(mission.MissionType(), CardStore::SquadCardType).get());
    own.league = ToInteger(static_cast<double>(player.Commodity("miscLeagueLevel")));
    if (mission.arenaMatch) {
        own.cartelName = mission.arenaMatch->cartelName;
        own.cartelIcon = mission.arenaMatch->cartelIcon;
    }
    // His charID is left out, as 0 is what marks him; opponents begin at 1.
    entries.push_back(
        {.uid = player.GetUID().Text(), .name = ValidateScorecardName(player.GetPlayerName()), .metaArenaScore = std::move(own)});
    MoveOpponents(mission.GetChallengeTimer());
}

int MissionScorecard::UpdateMissionScorecard()
{
    // A match that ends early is decided by what they have in the end.
    MoveOpponents(mission.missionEnding ? 0 : mission.timeLimit.secondsLeft.value_or(0));
    return GetPlayerScorecardIndex();
}

void MissionScorecard::MoveOpponents(float secondsLeft)
{
    const MetaConsts& consts = *MetaConstsManager::metaConsts;
    const float finalPeriod = consts.arenaModeOpponentFinaliseScoresPeriod; // In which they have their final scores.
    const float span = mission.GetChallengeTimer() - finalPeriod;
    for (MissionScorecardEntry& entry : entries) {
        // The player's row mirrors the mission's counts and is never simulated.
        if (entry.charID == 0) {
            entry.score = mission.missionScore;
            entry.kills = mission.numKills;
            entry.deaths = mission.numDeaths;
            continue;
        }
        // Also keeps the division below from a span of 0, when the final period is as long as the
        // match.
        const bool isPlaying = secondsLeft > 0 && span > 0;
        // With 180 seconds, a final period of 30 and 105 left, it's 1 - 75 / 150 = 0.5. An
        // adjustment of -15 makes that 0.6, so a negative one puts the opponent ahead. From 30
        // seconds left on, the unadjusted value stays at 1.
        const float time = isPlaying ? 1 - std::clamp((secondsLeft + entry.scoreTimeAdjust - finalPeriod) / span, 0.f, 1.f) : 1;
        // At least 1, since Move divides by the step.
        Move(entry, time, std::max(consts.arenaModeOpponentScoreMinIncrement, 1));
    }
    std::ranges::stable_sort(entries, std::less());
    for (std::size_t i = 0; i < entries.size(); ++i)
        entries[i].rank = static_cast<int>(i);
}

int MissionScorecard::GetMissionScorecardIndexByUID(std::string_view uid) const
{
    const auto found = std::ranges::find(entries, uid, &MissionScorecardEntry::uid);
    return found == entries.end() ? -1 : static_cast<int>(found - entries.begin());
}

int MissionScorecard::GetPlayerScorecardIndex() const
{
    const auto found = std::ranges::find(entries, 0, &MissionScorecardEntry::charID);
    return found == entries.end() ? -1 : static_cast<int>(found - entries.begin());
}

const MissionScorecardEntry* MissionScorecard::GetNextOpponent() const
{
    const int index = GetPlayerScorecardIndex();
    // The one just above the player, or the runner-up if he leads. Null if he is alone or not in
    // the table.
    const auto next = static_cast<std::size_t>(index > 0 ? index - 1 : 1);
    return index >= 0 && next < entries.size() ? &entries[next] : nullptr;
}

std::vector<std::string> MissionScorecard::GetOpponentNames() const
{
    std::vector<std::string> names;
    // Read from the match, not from the entries, so it works before the scorecard exists, and the
    // order is that of the match, not of the ranks.
    for (const MetaArenaScores& opponent : GetOpponents(mission.arenaMatch.get()))
        names.push_back(ValidateScorecardName(opponent.name.text));
    return names;
}
