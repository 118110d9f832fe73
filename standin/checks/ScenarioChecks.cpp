#include <set>

#include "ai/brain/BehaviourText.h"
#include "cards/MissionWords.h"
#include "cards/ThemeManager.h"
#include "content/game/LevelData.h"
#include "engine/Files.h"
#include "levelscript/markers/SMk_Cover.h"
#include "levelscript/markers/SMk_Interact.h"
#include "levelscript/markers/SMk_Message.h"
#include "levelscript/markers/SMk_Spawn.h"
#include "levelscript/markers/WayPointPath.h"
#include "missions/data/MetaMissionData.h"
#include "missions/data/RegionMissions.h"
#include "missions/data/ScoringData.h"
#include "missions/scenario/ScenarioData.h"
#include "missions/scenario/ScenarioInstance.h"
#include "missions/scenario/ScenarioUIData.h"
#include "player/MetaMissions.h"
#include "standin/ContentCheck.h"
#include "world/characters/EnemyDefinition.h"
#include "world/characters/EnemyManager.h"

namespace
{

using Names = std::set<std::string, std::less<>>;

bool HasPart(const Names& names, std::string_view part)
{
    return std::ranges::any_of(names, [part](const std::string& name) { return name.find(part) != name.npos; });
}

/// Of the objects that people have placed in a scene.
void AddObjectNames(const JsonValue& object, Names& names)
{
    if (const auto* list = object.TryGet<JsonValue::List>())
        for (const JsonValue& each : *list)
            AddObjectNames(each, names);
    const auto* members = object.TryGet<JsonValue::Members>();
    if (!members)
        return;
    if (const JsonValue* name = members->TryGet("name"); name && name->TryGet<std::string>())
        names.insert(*name->TryGet<std::string>());
    if (const JsonValue* children = members->TryGet("children"))
        AddObjectNames(*children, names);
}

Names GetLevelNames(ContentMistakes& mistakes, const std::string& level)
{
    Names names;
    for (const LevelDefinitionData& definition : mistakes.Read<LevelDefinitionData>("SceneAssets.JSON"))
        if (definition.groupID == level)
            for (const std::string& path : definition.assetPaths)
                AddObjectNames(JsonValue::Parse(Files::Read(mistakes.folder / ".." / path).value_or("null")), names);
    return names;
}

class ScenarioCheck
{
public:
    /// With scores, kills there bring points or medals.
    ScenarioCheck(ContentMistakes& mistakes, ScenarioData data, const std::string& level, bool hasScores)
        : mistakes(mistakes), data(std::move(data)), hasScores(hasScores), objects(GetLevelNames(mistakes, level))
    {
    }

    void Run()
    {
        const auto addAll = [this](const auto&... lists) { (AddNames(lists), ...); };
        addAll(data.playerMarkups, data.coverpoints, data.spawnPoints, data.interacts, data.emptyMarkUps, data.spawnControllers,
               data.dressings);
        for (const auto& path : data.paths) {
            AddName(path->pathID);
            AddNames(path->waypointList);
        }
        for (const auto& cover : data.coverpoints)
            covers.insert(cover->markupID);
        for (const auto& spawn : data.spawnPoints)
            CheckSpawn(*spawn);
        CheckLevel();
        CheckScript();
    }

private:
    void AddName(const std::string& name)
    {
        mistakes.id = name;
        if (name.empty() || !markers.insert(name).second)
            mistakes.Report("markupID", "another marker has that name, or it's empty");
    }
    template<class Record>
    void AddNames(const std::vector<std::shared_ptr<Record>>& records)
    {
        for (const auto& record : records)
            AddName(record->markupID);
    }

    void CheckSpawn(const SMk_Spawn& spawn)
    {
        mistakes.id = spawn.markupID;
        const auto& decks = mistakes.Read<EnemyDeckSet>("EnemyDecks.JSON");
        const auto set = std::ranges::find(decks, spawn.spawnDeckID, &EnemyDeckSet::deckSetID);
        mistakes.Expect(set != decks.end() && std::ranges::count(set->decks, "deck:" + spawn.spawnCardID) > 0, "spawnCardID", "deck",
                        spawn.spawnDeckID + ":" + spawn.spawnCardID);
        const std::string_view card = set == decks.end() ? std::string_view() : GetCard(*set, spawn.spawnCardID);
        if (hasScores && card.find("|WEP:") != card.npos)
            mistakes.Expect(std::ranges::count(mistakes.Read<EnemyScoringData>("EnemyScoring.JSON"), spawn.spawnCardID,
                                               &EnemyScoringData::deckName) > 0,
                            "spawnCardID", "score in EnemyScoring.JSON for", spawn.spawnCardID);
        const bool isAttached = spawn.moveType == SMk_Spawn::SMk_MoveType::ParentTo;
        mistakes.Expect(isAttached ? objects.contains(spawn.pathID)
                                   : std::ranges::any_of(data.paths, [&](const auto& path) { return path->pathID == spawn.pathID; }),
                        "pathID", isAttached ? "object" : "path", spawn.pathID);
        CheckCover(spawn);
        CheckBehaviour(spawn, card);
        if (!spawn.classID.empty())
            mistakes.ExpectText("TX_EnemyTag_" + spawn.classID); // Who looks at him through the scope reads it.
        const auto& presets = mistakes.Read<AIBehaviourData>("AIBehaviour.JSON");
        mistakes.Expect(std::ranges::count(presets, spawn.aiPreset, &AIBehaviourData::aiKey) > 0, "aiPreset", "behaviour", spawn.aiPreset);
    }

    /// The first of the deck, such as "enemy:guard|WEP:bow". Empty if there is none.
    static std::string_view GetCard(const EnemyDeckSet& set, std::string_view deck)
    {
        const auto name = std::ranges::find(set.decks, fmt::format("deck:{}", deck));
        return name != set.decks.end() && std::next(name) != set.decks.end() ? std::string_view(*std::next(name)) : std::string_view();
    }

    /// What a card says of behaviour only names it: a figure has that of its definition unless its spawn point has another.
    void CheckBehaviour(const SMk_Spawn& spawn, std::string_view card)
    {
        constexpr std::string_view enemy = "enemy:", behaviour = "|AI:";
        const std::size_t begin = card.find(behaviour);
        if (begin == card.npos || !card.starts_with(enemy) || !spawn.aiPreset.empty() || !spawn.aiOverride.empty())
            return;
        const std::string_view wanted = card.substr(begin + behaviour.size(), card.find('|', begin + 1) - begin - behaviour.size());
        const auto& definitions = mistakes.Read<EnemyDefinition>("EnemyDefsNew.JSON");
        const std::string_view id = card.substr(enemy.size(), card.find('|') - enemy.size());
        const auto definition = std::ranges::find(definitions, id, &EnemyDefinition::friendlyID);
        if (definition != definitions.end() && definition->aiString != fmt::format("PRESET:{}", wanted))
            mistakes.Report("aiPreset", fmt::format("without one it isn't the {} that its deck says", wanted));
    }

    /// See AIAction_SeekCover. Two of the words stand for the covers that share the name of the spawn point, up to its first "_".
    void CheckCover(const SMk_Spawn& spawn)
    {
        if (spawn.coverID == "NONE")
            return;
        const bool isFamily = spawn.coverID == "WILDCARD" || spawn.coverID == "COVERPATH";
        const std::string name = isFamily ? spawn.markupID.substr(0, spawn.markupID.find('_')) : spawn.coverID;
        mistakes.Expect(HasPart(covers, name), "coverID", "cover", name);
    }

    void CheckLevel()
    {
        mistakes.id = data.scenarioID;
        for (std::string_view rest = data.enableSets; !rest.empty();) {
            const std::string_view entry = rest.substr(0, rest.find_first_of(",\n"));
            mistakes.Expect(objects.contains(entry.substr(entry.starts_with('!'))), "enableSets", "section or object", entry);
            rest.remove_prefix(std::min(entry.size() + 1, rest.size()));
        }
        for (const std::string* films : {&data.cutsceneContainer, &data.cutsceneContainerReplay})
            mistakes.Expect(objects.contains(*films) || *films == "SKIP", "cutsceneContainer", "object", *films);
        const ScenarioUIData& menus = *data.scenarioUIData;
        for (const std::string& spawn : menus.spawnIDs)
            mistakes.Expect(data.FindSpawnByMarkupID(spawn, true) != nullptr, "spawnIDs", "spawn point", spawn);
        for (const auto& [field, entries] :
             {std::pair{"menuModes", &menus.menuModes}, {"spawnIDs", &menus.spawnIDs}, {"aiOverrides", &menus.aiOverrides}})
            if (std::ranges::count(*entries, "") > 0)
                mistakes.Report(field, "a figure in a menu has none");
        for (const auto& interact : data.interacts) {
            mistakes.id = interact->markupID;
            mistakes.Expect(objects.contains(interact->prefabName), "prefabName", "object", interact->prefabName);
        }
    }

    void CheckScript()
    {
        for (const auto& controller : data.spawnControllers) {
            mistakes.id = controller->markupID;
            for (const std::string& spawn : controller->spawnNodeNames)
                mistakes.Expect(data.FindSpawnByMarkupID(spawn, false) != nullptr, "spawnNodeNames", "spawn point", spawn);
            if (controller->spawnDelays.size() != controller->spawnNodeNames.size())
                mistakes.Report("spawnDelays", "each spawn point needs one");
        }
        for (const auto& message : data.messages) {
            mistakes.id = message->messageParams;
            for (const std::string* name : {&message->fromMarkupName, &message->toMarkupName})
                if (name->empty() || !(markers.contains(*name) || objects.contains(*name))) // The level has a marker or two itself.
                    mistakes.Report("fromMarkupName or toMarkupName", fmt::format("there is no marker \"{}\"", *name));
        }
    }

    ContentMistakes& mistakes;
    const ScenarioData data;
    const bool hasScores;
    const Names objects; ///< of the level
    Names markers;
    Names covers;
};

/// Whether the game finds the file where it looks for it.
void CheckPack(ContentMistakes& mistakes, const std::string& region, const std::string& file)
{
    if (file.empty())
        return;
    try {
        const std::string pack = "Common/MissionWAD/0/" + ScenarioInstance::BuildScenarioWadPath(region, file);
        const std::string members = "\n" + Files::Read(mistakes.folder / pack).value_or("") + "\n";
        if (members.find(fmt::format("\nMissions/{}/{}\n", region, file)) == members.npos)
            mistakes.Report("file", fmt::format("{} isn't in {}", file, pack));
    } catch (const std::invalid_argument& error) {
        mistakes.Report("file", error.what());
    }
}

void CheckScenario(ContentMistakes& mistakes, const std::string& region, const MetaMissionData& mission, bool hasScores)
{
    mistakes.id = mission.scenarioAsset;
    const std::string member = fmt::format("Missions/{}/{}.json", region, mission.scenarioAsset);
    const auto json = Files::Read(mistakes.folder / member);
    mistakes.Expect(json.has_value(), "scenarioAsset", "file", member);
    if (!json)
        return;
    mistakes.file = member;
    ScenarioData data;
    JsonFaults faults;
    ReadJson(*json, *reflect::TypeOf<ScenarioData>(), &data, {.file = mistakes.folder / member, .faults = &faults});
    for (const std::string& fault : faults.leftOut)
        mistakes.Report("record", fault);
    for (const std::string& key : faults.unknownKeys)
        mistakes.Report("key", key + " is unknown");
    for (const std::string& file : {mission.scenarioAsset + ".json", data.NavMeshFileName()})
        CheckPack(mistakes, region, file);
    ScenarioCheck(mistakes, std::move(data), mission.missionScene, hasScores).Run();
}

bool IsScored(const MetaMissionData& mission)
{
    return mission.resolvedMissionType == MissionWords::arenaMissionType ||
           ThemeManager::GetIsThemedMissionType(mission.resolvedMissionType);
}

const ContentCheck scenarios([](ContentMistakes& mistakes) {
    for (const MetaCampaignData& region : mistakes.Read<MetaCampaignData>("Campaign.JSON")) {
        const auto missions = mistakes.ReadMissions(region);
        if (!missions)
            continue;
        Names checked;
        for (const auto& mission : missions->missions) {
            mistakes.file = region.regionID + ".JSON";
            const bool hasScores = std::ranges::any_of(
                missions->missions, [&](const auto& each) { return each->scenarioAsset == mission->scenarioAsset && IsScored(*each); });
            if (checked.insert(mission->scenarioAsset).second)
                CheckScenario(mistakes, region.regionID, *mission, hasScores);
        }
    }
});

} // namespace
