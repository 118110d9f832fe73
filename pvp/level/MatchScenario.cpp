/*
 * Fits a scenario to the match before its figures come. It first silences the level's own spawns,
 * then gives each player a set of figure names and binds them, with his key, name and behaviour
 * text, to the points of his team. The numbers of those points go back to the caller, who picks
 * one per round. Looks are set by figure name in EnemyManager, not by point, so they don't depend
 * on which point is drawn.
 */
#include "pvp/level/MatchScenario.h"

#include "cards/CardDefinitionManager.h"
#include "cards/kinds/BulletSkinCardDefinition.h"
#include "cards/loadouts/FigureLook.h"
#include "engine/Log.h"
#include "levelscript/markers/SMk_Spawn.h"
#include "missions/scenario/ScenarioData.h"
#include "missions/schedule/PVPMatchDefinition.h"
#include "pvp/lobby/SeatLook.h"
#include "pvp/match/PVPMatch.h"
#include "world/characters/CharacterSkinFactory.h"
#include "world/characters/EnemyManager.h"

namespace
{

constexpr int mostFigures = 16;
constexpr std::string_view plainBullets = "bltskinDefault";

/// The player's own: his body, as the kill camera shows it, and his arms.
struct LocalFigure {
    std::string name;
    bool includeFP;
};
const std::array<LocalFigure, 2> localFigures{{{"playerFullPVP", false}, {"playerArmsFullPVPLocal", true}}};

/// One that he sees, and one that fires the last shot.
std::vector<std::string> GetReplicaNames(int number, bool isPlayedHere)
{
    const std::string name = fmt::format("playerReplica{}", number);
    std::vector<std::string> names{name, name};
    if (isPlayedHere)
        names.emplace_back("playerBot");
    return names;
}

/// Whatever the other game has sent goes into a text that brains read: only what there is may stand there.
std::string GetWeaponText(const MetaPvPProfile& profile)
{
    const std::string skin = GetWeaponSkinID(profile);
    return "brain:weaponID=" + GetWeaponID(profile) + (skin.empty() ? "" : ":weaponSkinID=" + skin);
}

std::string GetBehaviour(std::string_view ofPoint, const MetaPvPProfile& profile)
{
    std::string bullets = profile.ClientBulletSkinIDWithDefault();
    if (!CardDefinitionManager::GetCatalogue().Find<BulletSkinCardDefinition>(bullets))
        bullets = plainBullets;
    // The point's own override stays in front; without one the text starts with a plus. So another
    // player's may read "+brain:bulletSkinID=bltskinDefault brain:weaponID=x hit:fallForward=TRUE
    // ". The player of this device gets no weapon term.
    std::string text = ofPoint.empty() ? "+" : std::string(ofPoint) + ' ';
    text += fmt::format("brain:bulletSkinID={} ", bullets);
    if (!profile.IsMe())
        text += GetWeaponText(profile) + ' ';
    return text + "hit:fallForward=TRUE ";
}

bool IsCrownOrMedal(std::string_view part)
{
    return part.starts_with("skPropCrown") || part.starts_with("skPropMedal");
}

void SetLooks(const std::vector<std::string>& figures, const MetaPvPProfile& profile, const PVPMatch& match)
{
    EnemyManager& enemies = *EnemyManager::Instance();
    if (profile.IsMe()) {
        for (const LocalFigure& figure : localFigures)
            enemies.SetEnemySkinParts(figure.name, CharacterSkinFactory::keyPrefix,
                                      GetGearSkinPartsList(match.Definition()->loadoutType, {.includeFP = figure.includeFP}));
        return;
    }
    std::vector<std::string> parts = GetSkinParts(profile);
    if (!match.ShowCrowns())
        std::erase_if(parts, &IsCrownOrMedal);
    // Both replica names are the same, so setting the first serves for both.
    enemies.SetEnemySkinParts(figures.front(), CharacterSkinFactory::keyPrefix, parts);
}

} // namespace

std::vector<std::string> FindLinkedItems(const ScenarioData& scenario, const SMk_Player& point)
{
    // A point named "north_!2" has the group "_!2", by which its items are looked up. A name
    // without "_!" has no items, rather than being searched for with an empty group.
    const std::size_t group = point.markupID.find("_!");
    return group == point.markupID.npos ? std::vector<std::string>()
                                        : scenario.SpawnNamesByPartialID(std::string_view(point.markupID).substr(group), false);
}

MatchPlaces ConditionForPVP(ScenarioData& scenario, const PVPMatch& match)
{
    const std::string& variant = match.Definition()->missionRegion;
    for (const auto& spawn : scenario.spawnPoints) {
        // Nothing in the level may come by itself: MatchLevel asks for figures and items when a
        // round needs them.
        spawn->enabled = spawn->autoSpawn = false;
        spawn->variantKey = variant;
    }
    scenario.InvalidateAllPlayerSpawners();
    scenario.EnumerateAllPlayerSpawners();

    std::vector<const MetaPvPProfile*> players;
    for (const MetaPvPProfile& profile : match.PVPSearch()->profiles)
        players.push_back(&profile);
    // Stable, so players of one team keep the order of their seats, on which the figure numbers
    // below depend.
    std::ranges::stable_sort(players, {}, &MetaPvPProfile::team);

    MatchPlaces places;
    int nextReplica = 0, nextBot = 0;
    for (const MetaPvPProfile* profile : players) {
        // Each player uses up a bot number and a replica number. For the lobby's owner they count
        // separately: 0 and 0, then 1 and 1, so 16 players fit. Elsewhere both come from one
        // count: 0 and 1, then 2 and 3, so the ninth would get 16 and 17 and is left out.
        const int bot = match.LobbyOwner() ? nextBot++ : nextReplica++, replica = nextReplica++;
        if (std::max(bot, replica) >= mostFigures) {
            Log::Error(fmt::format("There are figures for only {} of {} players", places.size(), players.size()));
            break;
        }
        std::vector<std::string> figures = profile->IsBot() ? GetReplicaNames(bot, match.LobbyOwner()) : GetReplicaNames(replica, false);
        if (profile->IsMe())
            figures = {localFigures[0].name, localFigures[1].name};
        // The entry is made even if no point fits his team; OnScenarioDataLoaded throws on such an
        // empty list.
        std::vector<int>& ofPlayer = places[profile->ReplicaKey()];
        ofPlayer.clear();
        for (const auto& point : scenario.playerMarkups) {
            if (point->teamID != profile->team)
                continue;
            ofPlayer.push_back(point->markupPointID);
            point->Bind(figures, profile->ReplicaKey(), profile->ClientName(), GetBehaviour(point->aiOverride, *profile));
            point->variantKey = variant;
            for (const std::string& item : FindLinkedItems(scenario, *point))
                if (const auto spawn = scenario.FindSpawnByMarkupID(item, false))
                    spawn->replicaKey = profile->ReplicaKey();
        }
        SetLooks(figures, *profile, match);
    }
    return places;
}
