// Whom players meet in the arena: those others whose last scores there are the nearest.
#include "cards/MissionWords.h"
#include "missions/data/MetaMissionData.h"
#include "player/MissionRequests.h"
#include "standin/CardRules.h"
#include "standin/StandIn.h"
#include "standin/messages/MissionMessages.h"
#include "standin/players/ArenaEnd.h"
#include "standin/players/PlayerLook.h"
#include "standin/players/ServerCartel.h"

namespace
{

constexpr std::size_t maxOpponents = 3;

MetaArenaScores Describe(const ServerMessage& message, const ServerPlayer& player, const CardCatalogue& catalogue)
{
    const PlayerLook look(player, catalogue);
    const ServerCartel cartel = ServerCartel::Find(message, player.GetText("CartelUID")).value_or(ServerCartel());
    return {.internalID2 = MetaID(player.publicID),
            .name = MetaUTF8String::Decode(player.GetText("Name")),
            .score = player.arenaScore,
            .kills = player.arenaKills,
            .deaths = player.arenaDeaths,
            .headPack = look.headPack,
            .cartelID = MetaID(cartel.id),
            .cartelName = {cartel.name},
            .cartelIcon = cartel.icon,
            .league = look.league,
            .weapon = look.weapon,
            .level = look.level,
            .xp = look.xp};
}

const MessageRegistration getScores("ArenaGetScoresQ", [](ServerMessage& message) {
    const CardRules rules(message);
    std::vector<const ServerPlayer*> others;
    for (const auto& [id, player] : message.server.GetPlayers().GetAll())
        if (id != message.player.id && player.arenaScore > 0)
            others.push_back(&player);
    std::ranges::stable_sort(others, {}, [&](const ServerPlayer* each) { return std::abs(each->arenaScore - message.player.arenaScore); });
    others.resize(std::min(others.size(), maxOpponents));
    std::ranges::stable_sort(others, std::greater(), &ServerPlayer::arenaScore);
    std::vector<MetaArenaScores> opponents;
    for (const ServerPlayer* player : others)
        opponents.push_back(Describe(message, *player, rules.GetCatalogue()));
    message.ReplyRecord(opponents);
});

const MissionEndRegistration noteMatch([](ServerMessage& message, const MetaMissionData& mission, const MetaEndMissionData& end) {
    if (mission.resolvedMissionType == MissionWords::arenaMissionType && end.reason != MetaReason::Quit)
        message.records.Get<ArenaEnd>(message.player.publicID) = {mission.UID, mission.missionID, end.score};
});

/// The game tells it after the end of a match, and perhaps twice.
const MessageRegistration setScore("ArenaSetScoreQ", [](ServerMessage& message) {
    constexpr std::int32_t maxScore = 1'000'000, maxKills = 1000; // Nobody reaches them in the time that a match has.

    const std::int32_t score = message.i.at(0), kills = message.i.at(1), deaths = message.i.at(2);
    const std::optional<ArenaEnd> match = message.records.Find<ArenaEnd>(message.player.publicID);
    if (!match || match->set != message.s.at(0) || match->mission != message.s.at(1) || match->score != score)
        throw ServerRefusal("GracefulFail:The player hasn't ended such a match");
    if (std::min({score, kills, deaths}) < 0 || score > maxScore || std::max(kills, deaths) > maxKills)
        throw ServerRefusal("GracefulFail:Nobody can reach that");
    message.player.arenaScore = score;
    message.player.arenaKills = kills;
    message.player.arenaDeaths = deaths;
});

} // namespace
