// Whom players meet in the arena.
#include <random>

#include "cards/MissionWords.h"
#include "missions/data/MetaMissionData.h"
#include "player/MissionRequests.h"
#include "standin/CardRules.h"
#include "standin/StandIn.h"
#include "standin/messages/ArenaPot.h"
#include "standin/messages/MissionMessages.h"
#include "standin/players/ArenaEnd.h"
#include "standin/players/PlayerLook.h"
#include "standin/players/ServerCartel.h"

namespace
{

constexpr std::size_t maxOpponents = 3;

// Scores are stored and looked up under this key, so ArenaSetScoreQ and ArenaGetScoresQ have to
// build it in the same way.
std::string GetKey(const std::string& set, const std::string& mission)
{
    return set + ":" + mission;
}

/// Nothing if he hasn't played that mission. A made-up player has played all of them.
std::optional<ArenaScore> FindScore(const ServerMessage& message, const ServerPlayer& player, const std::string& mission)
{
    // His one score stands for every mission, and a score of 0 means that he can't be met.
    if (player.madeUpPace > 0)
        return player.arenaScore > 0 ? std::optional(ArenaScore{player.arenaScore, player.arenaKills, player.arenaDeaths}) : std::nullopt;
    // For real players only the record of this very mission counts, not the latest score that
    // their profile holds.
    const std::optional<ArenaScores> scores = message.records.Find<ArenaScores>(player.publicID);
    const ArenaScore* score = scores ? scores->byMission.TryGet(mission) : nullptr;
    return score ? std::optional(*score) : std::nullopt;
}

MetaArenaScores Describe(const ServerMessage& message, const ServerPlayer& player, const ArenaScore& score, const CardCatalogue& catalogue)
{
    const PlayerLook look(player, catalogue);
    // Without a cartel a default one stands in, so that the fields below can be filled without
    // asking each time.
    const ServerCartel cartel = ServerCartel::Find(message, player.GetText("CartelUID")).value_or(ServerCartel());
    return {.internalID2 = MetaID(player.publicID),
            .name = MetaUTF8String::Decode(player.GetText("Name")),
            .score = score.score,
            .kills = score.kills,
            .deaths = score.deaths,
            .headPack = look.headPack,
            .cartelID = MetaID(cartel.id),
            .cartelName = {cartel.name},
            .cartelIcon = cartel.icon,
            .league = look.league,
            .weapon = look.weapon,
            .level = look.level,
            .xp = look.totalXP};
}

/// Those who have really played come first.
const MessageRegistration getScores("ArenaGetScoresQ", [](ServerMessage& message) {
    const CardRules rules(message);
    const std::string mission = GetKey(message.s.at(0), message.s.at(1));
    std::vector<std::pair<const ServerPlayer*, ArenaScore>> others;
    // The sender himself and those without a score are left out, so there may be fewer opponents
    // than three, or none.
    for (const auto& [id, player] : message.server.GetPlayers().GetAll())
        if (const auto score = id == message.player.id ? std::nullopt : FindScore(message, player, mission))
            others.emplace_back(&player, *score);
    // Shuffling has to come before sorting: the stable sort keeps the random order within both
    // groups, and the cut then takes the front. With two real players and five made-up ones, both
    // real ones stay and one made-up player is drawn by chance.
    std::ranges::shuffle(others, std::mt19937(std::random_device()()));
    std::ranges::stable_sort(others, {}, [](const auto& other) { return other.first->madeUpPace > 0; });
    others.resize(std::min(others.size(), maxOpponents));
    std::vector<MetaArenaScores> opponents;
    for (const auto& [player, score] : others)
        opponents.push_back(Describe(message, *player, score, rules.GetCatalogue()));
    // Asking for opponents also fixes the pot: at the end of the match no more than its content of
    // now is paid.
    PromiseArenaPot(message, rules);
    message.ReplyRecord(opponents);
});

// This note is what ArenaSetScoreQ is checked against. A match that was quit leaves none, and the
// next one that ends replaces it.
const MissionEndRegistration noteMatch([](ServerMessage& message, const MetaMissionData& mission, const MetaEndMissionData& end) {
    if (mission.resolvedMissionType == MissionWords::arenaMissionType && end.reason != MetaReason::Quit)
        message.records.Get<ArenaEnd>(message.player.publicID) = {mission.UID, mission.missionID, end.score};
});

/// The game tells it after the end of a match, and perhaps twice.
const MessageRegistration setScore("ArenaSetScoreQ", [](ServerMessage& message) {
    constexpr std::int32_t maxScore = 1'000'000, maxKills = 1000; // Nobody reaches them in the time that a match has.

    const std::int32_t score = message.i.at(0), kills = message.i.at(1), deaths = message.i.at(2);
    // Set, mission and score must be those of the match that ended last. The note isn't removed,
    // so a second telling passes too and writes to the same place.
    const std::optional<ArenaEnd> match = message.records.Find<ArenaEnd>(message.player.publicID);
    if (!match || match->set != message.s.at(0) || match->mission != message.s.at(1) || match->score != score)
        throw Declined("The player hasn't ended such a match");
    // One look at the smallest of the three finds any negative number. Kills and deaths share a
    // limit, the score has its own.
    if (std::min({score, kills, deaths}) < 0 || score > maxScore || std::max(kills, deaths) > maxKills)
        throw Declined("Nobody can reach that");
    // The profile holds the latest score of any mission, the record below one for each mission. In
    // both the new score replaces the old one, even a better one.
    message.player.arenaScore = score;
    message.player.arenaKills = kills;
    message.player.arenaDeaths = deaths;
    message.records.Get<ArenaScores>(message.player.publicID).byMission[GetKey(match->set, match->mission)] = {score, kills, deaths};
});

} // namespace
