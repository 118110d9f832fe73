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
#include "world/characters/ProfileIconManager.h"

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
    return match ? std::span(match->opponents).first(std::min(match->opponents.size(), maxOpponents)) : std::span<const MetaArenaScores>();
}

/// What he has reached at that part of the match.
void Move(MissionScorecardEntry& opponent, float time, int step)
{
    const ScoringEntry* found = opponent.scoringProfile ? opponent.scoringProfile->GetScoringEntryAtTime(time) : nullptr;
    const ScoringEntry part = found ? *found : ScoringEntry{time, time, time, time};
    const auto reach = [](float of, int end) { return ToInteger(of * static_cast<float>(end)); };
    const int score = ToInteger(std::floor(part.score * static_cast<float>(opponent.metaArenaScore.score) / static_cast<float>(step)) *
                                static_cast<float>(step));
    const int kills = reach(part.kills, opponent.metaArenaScore.kills);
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
    return std::tie(other.score, other.kills, deaths, uid) < std::tie(score, kills, other.deaths, other.uid);
}

void MissionInstance::CreateMissionScorecard()
{
    const float adjust = MetaConstsManager::metaConsts->arenaModeOpponentRandScoreTimeAdjust;
    missionScorecard.clear();
    for (const MetaArenaScores& opponent : GetOpponents(arenaMatch.get())) {
        const int index = static_cast<int>(missionScorecard.size());
        MissionScorecardEntry& entry = missionScorecard.emplace_back(MissionScorecardEntry{
            .uid = ToText(index), .name = ValidateScorecardName(opponent.name.text), .charID = index + 1, .metaArenaScore = opponent});
        if (adjust != 0)
            entry.scoreTimeAdjust = Rand::RandomFloat(-adjust / 2, adjust / 2);
        if (const auto& profiles = arenaMatch->scoringProfiles) // Which own the profile.
            entry.scoringProfile = {
                profiles, profiles->GetScoringProfile(fmt::format("{}_{}_{}", regionHash, missionHash, stageHash), opponent.score)};
    }

    const ProfileManager& player = *ProfileManager::Instance();
    MetaArenaScores own;
    own.headPack = ProfileIconManager::BuildCodex(GetLoadoutCard(MissionType(), CardStore::SquadCardType).get());
    own.league = ToInteger(static_cast<double>(player.Commodity("miscLeagueLevel")));
    if (arenaMatch) {
        own.cartelName = arenaMatch->cartelName;
        own.cartelIcon = arenaMatch->cartelIcon;
    }
    missionScorecard.push_back(
        {.uid = player.GetUID().Text(), .name = ValidateScorecardName(player.GetPlayerName()), .metaArenaScore = std::move(own)});
    MoveOpponents(GetChallengeTimer());
}

int MissionInstance::UpdateMissionScorecard()
{
    // A match that ends early is decided by what they have in the end.
    MoveOpponents(missionEnding ? 0 : timeLimit.secondsLeft.value_or(0));
    return GetPlayerScorecardIndex();
}

void MissionInstance::MoveOpponents(float secondsLeft)
{
    const MetaConsts& consts = *MetaConstsManager::metaConsts;
    const float finalPeriod = consts.arenaModeOpponentFinaliseScoresPeriod; // In which they have their final scores.
    const float span = GetChallengeTimer() - finalPeriod;
    for (MissionScorecardEntry& entry : missionScorecard) {
        if (entry.charID == 0) {
            entry.score = missionScore;
            entry.kills = numKills;
            entry.deaths = numDeaths;
            continue;
        }
        const bool isPlaying = secondsLeft > 0 && span > 0;
        const float time = isPlaying ? 1 - std::clamp((secondsLeft + entry.scoreTimeAdjust - finalPeriod) / span, 0.f, 1.f) : 1;
        Move(entry, time, std::max(consts.arenaModeOpponentScoreMinIncrement, 1));
    }
    std::ranges::stable_sort(missionScorecard, std::less());
    for (std::size_t i = 0; i < missionScorecard.size(); ++i)
        missionScorecard[i].rank = static_cast<int>(i);
}

int MissionInstance::GetMissionScorecardIndexByUID(std::string_view uid) const
{
    const auto found = std::ranges::find(missionScorecard, uid, &MissionScorecardEntry::uid);
    return found == missionScorecard.end() ? -1 : static_cast<int>(found - missionScorecard.begin());
}

int MissionInstance::GetPlayerScorecardIndex() const
{
    const auto found = std::ranges::find(missionScorecard, 0, &MissionScorecardEntry::charID);
    return found == missionScorecard.end() ? -1 : static_cast<int>(found - missionScorecard.begin());
}

const MissionScorecardEntry* MissionInstance::GetNextOpponent() const
{
    const int index = GetPlayerScorecardIndex();
    const auto next = static_cast<std::size_t>(index > 0 ? index - 1 : 1);
    return index >= 0 && next < missionScorecard.size() ? &missionScorecard[next] : nullptr;
}

std::vector<std::string> MissionInstance::GetOpponentNames() const
{
    std::vector<std::string> names;
    for (const MetaArenaScores& opponent : GetOpponents(arenaMatch.get()))
        names.push_back(ValidateScorecardName(opponent.name.text));
    return names;
}
