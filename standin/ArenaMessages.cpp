// Whom players meet in the arena: others, by what they have last reached there.
#include "cards/MissionWords.h"
#include "cards/kinds/HeroCardDefinition.h"
#include "cards/loadouts/LoadoutCards.h"
#include "player/MissionRequests.h"
#include "standin/CardRules.h"
#include "standin/StandIn.h"
#include "world/characters/ProfileIconManager.h"

namespace
{

constexpr std::size_t maxOpponents = 3;

// Gathers what others get to see of a player from his cards and his profile. What no card tells
// keeps the default of MetaArenaScores.
MetaArenaScores Describe(const ServerPlayer& player, const CardCatalogue& catalogue)
{
    // The calls below take shared cards, so they get copies, and the player's own cards stay as
    // they are.
    SharedCards cards;
    for (const MetaCard& card : player.cards)
        cards.push_back(std::make_shared<MetaCard>(card));
    const JsonValue* name = player.profile.TryGet("Name");
    MetaArenaScores scores{.internalID2 = MetaID(player.id),
                           .name = name ? name->As<MetaUTF8String>() : MetaUTF8String(),
                           .score = player.arenaScore,
                           .kills = player.arenaKills,
                           .deaths = player.arenaDeaths,
                           .headPack = ProfileIconManager::BuildCodex(
                               GetLoadoutCard(cards, MissionWords::arenaMissionType, CardStore::SquadCardType).get(), cards, catalogue)};
    for (const MetaCard& card : player.cards) {
        // With several heroes the last one sets the level, whereas the weapon is the first card
        // whose id begins with "weapon".
        if (const auto* hero = catalogue.Find<HeroCardDefinition>(card.fID))
            scores.level = hero->level;
        else if (card.fID == "commodityXP")
            scores.xp = card.value;
        else if (card.fID == "miscLeagueLevel")
            scores.league = static_cast<std::int32_t>(card.value);
        else if (scores.weapon.empty() && card.fID.starts_with("weapon"))
            scores.weapon = card.fID;
    }
    return scores;
}

const MessageRegistration getScores("ArenaGetScoresQ", [](ServerMessage& message) {
    // Made once, before the loop, because it reads the card files.
    const CardRules rules(message);
    std::vector<MetaArenaScores> opponents;
    // Takes the first ones in the order of the player list, not those with the closest score. Who
    // has no score yet is left out.
    for (const auto& [id, player] : message.server.GetPlayers().GetAll())
        if (id != message.player.id && player.arenaScore > 0 && opponents.size() < maxOpponents)
            opponents.push_back(Describe(player, rules.GetCatalogue()));
    message.ReplyRecord(opponents);
});

const MessageRegistration setScore("ArenaSetScoreQ", [](ServerMessage& message) {
    // The numbers come in a fixed order: score, kills, deaths. They replace the old ones even if
    // they are lower.
    message.player.arenaScore = message.i.at(0);
    message.player.arenaKills = message.i.at(1);
    message.player.arenaDeaths = message.i.at(2);
});

} // namespace
