/*
 * Walks the campaign regions and checks the scenario of each of their missions against the level
 * it is played in and the content files around it. Missions of a region that share a scenario
 * share one check object: it is built and run once, then asked about the objective of each
 * mission. Building it gathers the object names of the level, and running it first collects the
 * marker names that later steps look up. Findings go to the shared ContentMistakes, whose file and
 * id say whom the next report is about, so both must be set before a check that may report.
 */
#include <fmt/ranges.h>

#include "ai/brain/BehaviourText.h"
#include "cards/MissionWords.h"
#include "cards/ThemeManager.h"
#include "content/game/LevelData.h"
#include "core/StringHelper.h"
#include "engine/Files.h"
#include "engine/navigation/NavigationGraph.h"
#include "flow/sessions/MissionCriteria.h"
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
#include "scripting/expressions/ExpressionContext.h"
#include "standin/ContentCheck.h"
#include "standin/WrittenJson.h"
#include "standin/checks/LinkCheck.h"
#include "world/characters/EnemyDefinition.h"
#include "world/characters/EnemyManager.h"

namespace
{

// An empty part is found in any name, so it fails only if there are no names at all.
bool HasPart(const Names& names, std::string_view part)
{
    return std::ranges::any_of(names, [part](const std::string& name) { return name.find(part) != name.npos; });
}

/// Finds the objects that people have placed in a scene.
class LevelReader
{
public:
    // Asset paths count from the folder above the content folder, hence the "..".
    LevelReader(ContentMistakes& mistakes, const std::string& level) : package(mistakes.folder / "..")
    {
        // More than one definition may have the same groupID; the objects of all of them end up in
        // one map. A file that can't be read counts as a JSON null, which adds no objects and
        // stops nothing.
        for (const LevelDefinitionData& definition : mistakes.Read<LevelDefinitionData>("SceneAssets.JSON"))
            if (definition.groupID == level)
                for (const std::string& path : definition.assetPaths)
                    Read(JsonValue::Parse(Files::Read(package / path).value_or("null")), objects);
    }

    // Keyed by the name of the object, with the identifiers of the timeline ranges in it or below
    // it. Objects of the same name pool their ranges under one key.
    LevelNames objects;

private:
    /// Returns the ranges of all that was read.
    Names Read(const JsonValue& json, LevelNames& found)
    {
        // Works from the leaves upwards: what a call returns is added to the ranges of its caller.
        // If a nameless child has the range "intro" and its parent is named "Door", "intro" ends
        // up under "Door", and under each named ancestor of it too.
        Names ranges;
        const auto add = [&ranges](const Names& more) { ranges.insert(more.begin(), more.end()); };
        // A list has no members, so after its entries the function leaves by the next return.
        if (const auto* list = json.TryGet<JsonValue::List>())
            for (const JsonValue& each : *list)
                add(Read(each, found));
        const auto* members = json.TryGet<JsonValue::Members>();
        if (!members)
            return ranges;
        // Either key may name another file. The ranges in that file count for this object, but the
        // names in it don't become objects of the level.
        for (const char* key : {"template", "link"})
            if (const std::string path = GetText(*members, key); !path.empty())
                add(ReadTemplate(path));
        // Each step down tests the type first, as a value of another kind simply means that there
        // is no range here. A range without a text as identifier goes in as an empty string.
        if (const JsonValue* components = members->TryGet("components"))
            if (const auto* byClass = components->TryGet<JsonValue::Members>())
                if (const JsonValue* range = byClass->TryGet("TimelineRange"); range && range->TryGet<JsonValue::Members>())
                    ranges.insert(GetText(*range->TryGet<JsonValue::Members>(), "identifier"));
        // The children must come before the name is stored, since the entry takes the ranges
        // collected up to that point.
        if (const JsonValue* children = members->TryGet("children"))
            add(Read(*children, found));
        // The entry is made even if there are no ranges, because ScenarioCheck asks the map
        // whether an object exists at all.
        if (const std::string name = GetText(*members, "name"); !name.empty())
            found[name].insert(ranges.begin(), ranges.end());
        return ranges;
    }

    const Names& ReadTemplate(const std::string& path)
    {
        // The empty entry goes in before the file is read. A file that leads back to itself then
        // finds that entry and gets no ranges from it, where it would otherwise recurse without
        // end. Entries that nested calls add leave this iterator valid, as std::map doesn't move
        // its nodes.
        const auto [ranges, isNew] = templates.try_emplace(path);
        LevelNames itsOwn; // Nobody has placed them here.
        if (isNew)
            ranges->second = Read(JsonValue::Parse(Files::Read(package / path).value_or("null")), itsOwn);
        return ranges->second;
    }

    // A missing key and a value that isn't text both give an empty string, which the callers that
    // look for a path or a name take as absent.
    static std::string GetText(const JsonValue::Members& members, const char* key)
    {
        const JsonValue* value = members.TryGet(key);
        const auto* text = value ? value->TryGet<std::string>() : nullptr;
        return text ? *text : std::string();
    }

    const std::filesystem::path package;
    std::map<std::string, Names> templates; ///< the ranges in each file
};

// Holds one scenario with the names found in its level. The data doesn't change after
// construction, and CheckObjective doesn't touch the sets that Run fills, so it can be called for
// any number of missions.
class ScenarioCheck
{
public:
    /// With scores, kills there bring points or medals.
    ScenarioCheck(ContentMistakes& mistakes, ScenarioData data, std::string region, const std::string& level, bool hasScores)
        : mistakes(mistakes), data(std::move(data)), region(std::move(region)), hasScores(hasScores),
          objects(LevelReader(mistakes, level).objects)
    {
    }

    // The order matters: CheckScript looks up names in markers, and CheckSpawn looks for covers,
    // so both sets must be full before the first of those checks.
    void Run()
    {
        const auto addAll = [this](const auto&... lists) { (AddNames(lists), ...); };
        // The lists hold records of different types, so the fold calls AddNames once for each of
        // them.
        addAll(data.playerMarkups, data.coverpoints, data.spawnPoints, data.interacts, data.emptyMarkUps, data.spawnControllers,
               data.dressings);
        // A path goes by its pathID, but shares one set of names with all other markers: a path
        // and a cover of the same name are reported as duplicates.
        for (const auto& path : data.paths) {
            AddName(path->pathID);
            AddNames(path->waypointList);
        }
        // These names are in markers as well. The separate set lets CheckCover match parts of
        // names among covers alone.
        for (const auto& cover : data.coverpoints)
            covers.insert(cover->markupID);
        for (const auto& spawn : data.spawnPoints)
            CheckSpawn(*spawn);
        CheckLevel();
        CheckPlaces();
        CheckScript();
    }

    /// Whether enough come for it.
    void CheckObjective(const MetaMissionData& mission)
    {
        // Stands for "as many as you like" where a count has no limit.
        constexpr std::int64_t endless = 999'999;
        // An objective is met if its expression gives 1. One that can't be evaluated counts as not
        // met in both contexts, so nothing is reported about it here.
        const auto holds = [&mission](ExpressionContext& counts) {
            try {
                return DynamicExpressionEval(mission.objective1, counts).Evaluate() == 1;
            } catch (const std::invalid_argument&) { // Who checks its words tells that.
                return false;
            }
        };
        // Both passes below add the same texts; the set keeps one of each for the message.
        Set<std::string> limits;
        bool canBeMet = false, couldBeMet = false; // By those who come, and by any number of them.
        // Names without a limit are tried with 0 and then with the endless number, as a condition
        // may want them low or high. Say an objective asks for at least 12 of something that
        // CountTargets limits to 8: "here" gets 8 and fails, "anywhere" gets 999999 and holds, so
        // it is reported.
        for (const std::int64_t rest : {std::int64_t{0}, endless}) {
            ExpressionContext here, anywhere;
            for (const std::string& name : Expression::NamesIn(mission.objective1)) {
                const std::optional<std::int64_t> limit = CountTargets(name);
                here.SetParameterValue(name, limit.value_or(rest)); // It may also ask for few shots, or for much time.
                anywhere.SetParameterValue(name, limit ? endless : rest);
                if (limit)
                    limits.insert(fmt::format("{} is {}", name, *limit));
            }
            canBeMet = canBeMet || holds(here);
            couldBeMet = couldBeMet || holds(anywhere);
        }
        // If it fails even with endless targets, their number isn't the cause, and this message
        // would mislead.
        if (couldBeMet && !canBeMet)
            mistakes.Report("objective1", fmt::format("{} can't be reached in {}, where {} at most", mission.objective1,
                                                      mission.scenarioAsset, fmt::join(limits, " and ")));
    }

private:
    void AddName(const std::string& name)
    {
        // The id is set first, so that the report names the marker. For a duplicate, the second
        // and later ones are reported, as insert only fails once the name is there.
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
        // CheckCover, CheckComing and CheckBehaviour set no id themselves and rely on this one.
        mistakes.id = spawn.markupID;
        const auto& decks = mistakes.Read<EnemyDeckSet>("EnemyDecks.JSON");
        const auto set = std::ranges::find(decks, spawn.spawnDeckID, &EnemyDeckSet::deckSetID);
        // A deck is found by its heading in the list of the set: the card "guard" needs an entry
        // "deck:guard". The test for end() must come first, as there may be no set to look into.
        mistakes.Expect(set != decks.end() && std::ranges::count(set->decks, "deck:" + spawn.spawnCardID) > 0, "spawnCardID", "deck",
                        spawn.spawnDeckID + ":" + spawn.spawnCardID);
        const std::string_view card = GetCard(spawn);
        // Only a card with a weapon part needs a score, and only where some mission with this
        // scenario is scored.
        if (hasScores && card.find("|WEP:") != card.npos)
            mistakes.Expect(mistakes.Read<EnemyScoringData>("EnemyScoring.JSON"), "spawnCardID", "score in EnemyScoring.JSON for",
                            spawn.spawnCardID, &EnemyScoringData::deckName);
        // The same field has two meanings: a figure attached to something names an object of the
        // level in pathID, any other names a path of the scenario.
        const bool isAttached = spawn.moveType == SMk_Spawn::SMk_MoveType::ParentTo;
        if (isAttached)
            mistakes.Expect(std::views::keys(objects), "pathID", "object", spawn.pathID);
        else
            mistakes.Expect(data.paths, "pathID", "path", spawn.pathID, [](const auto& path) { return path->pathID; });
        CheckCover(spawn);
        CheckComing(spawn);
        CheckBehaviour(spawn, card);
        // The sign only tells how the text is used, so it is cut off before the rest is checked.
        if (spawn.aiOverride.starts_with('+')) // It adds to the behaviour of its figure.
            mistakes.ExpectBehaviour("aiOverride", std::string_view(spawn.aiOverride).substr(1));
        if (!spawn.classID.empty())
            mistakes.ExpectText("TX_EnemyTag_" + spawn.classID); // Who looks at him through the scope reads it.
        const auto& presets = mistakes.Read<AIBehaviourData>("AIBehaviour.JSON");
        mistakes.Expect(presets, "aiPreset", "behaviour", spawn.aiPreset, &AIBehaviourData::aiKey);
    }

    /// The first of its deck, such as "enemy:guard|WEP:bow". Empty if there is none.
    std::string_view GetCard(const SMk_Spawn& spawn) const
    {
        // A set is one flat list in which a "deck:" entry is followed by its cards, so the first
        // card is the entry right after the heading. If the heading comes last, the search goes on
        // with the next set. The result is a view into the records that Read hands out, and needs
        // them to stay in place.
        for (const EnemyDeckSet& set : mistakes.Read<EnemyDeckSet>("EnemyDecks.JSON")) {
            const auto name = std::ranges::find(set.decks, fmt::format("deck:{}", spawn.spawnCardID));
            if (set.deckSetID == spawn.spawnDeckID && name != set.decks.end() && std::next(name) != set.decks.end())
                return *std::next(name);
        }
        return {};
    }

    /// Null if there is none.
    const EnemyDefinition* FindDefinition(std::string_view card) const
    {
        constexpr std::string_view enemy = "enemy:";
        const auto& all = mistakes.Read<EnemyDefinition>("EnemyDefsNew.JSON");
        // In "enemy:guard|WEP:bow" the bar is at 11 and the prefix is 6 long, so 5 characters
        // remain: "guard". Without a bar the length becomes huge, and substr stops at the end of
        // the card. A card of another kind gives an empty id.
        const std::string_view id = card.starts_with(enemy) ? card.substr(enemy.size(), card.find('|') - enemy.size()) : std::string_view();
        const auto found = std::ranges::find(all, id, &EnemyDefinition::friendlyID);
        return found == all.end() ? nullptr : &*found;
    }

    /// What a card says of behaviour only names it: a figure has that of its definition unless its spawn point has another.
    void CheckBehaviour(const SMk_Spawn& spawn, std::string_view card)
    {
        constexpr std::string_view behaviour = "|AI:";
        const std::size_t begin = card.find(behaviour);
        // A preset or override at the spawn point replaces or changes the behaviour on purpose, so
        // the card has nothing to contradict then.
        if (begin == card.npos || !spawn.aiPreset.empty() || !spawn.aiOverride.empty())
            return;
        // The search for the closing bar starts one further on, or it would find the bar of "|AI:"
        // itself. In "enemy:guard|AI:sniper|WEP:bow" the part begins at 11 and the next bar is at
        // 21, which leaves 21 - 11 - 4 = 6 characters: "sniper".
        const std::string_view wanted = card.substr(begin + behaviour.size(), card.find('|', begin + 1) - begin - behaviour.size());
        const EnemyDefinition* definition = FindDefinition(card);
        // For "sniper" the definition must say "PRESET:sniper". A card without a definition isn't
        // reported here.
        if (definition && definition->aiString != fmt::format("PRESET:{}", wanted))
            mistakes.Report("aiPreset", fmt::format("without one it isn't the {} that its deck says", wanted));
    }

    /// See AIAction_SeekCover. Two of the words stand for the covers that share the name of the spawn point, up to its first "_".
    void CheckCover(const SMk_Spawn& spawn)
    {
        if (spawn.coverID == "NONE")
            return;
        const bool isFamily = spawn.coverID == "WILDCARD" || spawn.coverID == "COVERPATH";
        // With "WILDCARD", a spawn point "Tower_Left_2" looks for "Tower", which a cover
        // "Cover_Tower_1" satisfies, since a part of the name is enough. A name without "_" is
        // used whole, because substr takes npos as the full length.
        const std::string name = isFamily ? spawn.markupID.substr(0, spawn.markupID.find('_')) : spawn.coverID;
        mistakes.Expect(HasPart(covers, name), "coverID", "cover", name);
    }

    void CheckComing(const SMk_Spawn& spawn)
    {
        // Being listed by a controller is enough here; whether anything wakes that controller is
        // checked in CheckScript.
        const bool isInWaves = std::ranges::any_of(data.spawnControllers, [&](const auto& controller) {
            return std::ranges::count(controller->spawnNodeNames, spawn.markupID) > 0;
        });
        if (!spawn.autoSpawn && !isInWaves && !IsScripted(spawn) && !IsBrought(spawn))
            mistakes.Report("autoSpawn", "nobody lets it come, as SPAWN:SPAWN or a spawn controller does");
    }

    /// Whether a menu shows its figure, it comes with a player of a match, or another figure becomes it or summons it.
    bool IsBrought(const SMk_Spawn& spawn) const
    {
        // "Guard_Transform" is fine if there is also a spawn point "Guard" to turn into it. If the
        // suffix isn't there, the name comes back unchanged, and the comparison keeps a spawn
        // point from vouching for itself.
        const std::string_view disguised = StringHelper::RemoveSuffix(spawn.markupID, "_Transform");
        return std::ranges::count(data.scenarioUIData->spawnIDs, spawn.markupID) > 0 || spawn.markupID.find("_!") != std::string::npos ||
               (disguised != spawn.markupID && HasSpawn(disguised)) || IsNamedByFigure("summonSpawnName=", spawn.markupID);
    }

    bool HasSpawn(std::string_view name) const
    {
        return std::ranges::any_of(data.spawnPoints, [&](const auto& spawn) { return spawn->markupID == name; });
    }

    /// Whether a behaviour has a part of the name in that field: some figures let others come.
    bool IsNamedByFigure(std::string_view field, std::string_view name) const
    {
        // The value runs from the field to the next colon, space or the end. With
        // "summonSpawnName=Minion:" the part is "Minion", which names "Minion_3" too. An empty
        // value is passed over, as it would be found in any name. Moving past the field each time
        // makes the loop end.
        const auto namesIt = [&](std::string_view behaviour) {
            for (std::size_t at = 0; (at = behaviour.find(field, at)) != behaviour.npos;) {
                at += field.size();
                const std::string_view part = behaviour.substr(at, behaviour.find_first_of(": ", at) - at);
                if (!part.empty() && name.find(part) != name.npos)
                    return true;
            }
            return false;
        };
        // All presets are searched, whether or not a figure of this scenario uses them, and then
        // the overrides of its own spawn points.
        return std::ranges::any_of(mistakes.Read<AIBehaviourData>("AIBehaviour.JSON"), namesIt, &AIBehaviourData::aiString) ||
               std::ranges::any_of(data.spawnPoints, [&](const auto& spawn) { return namesIt(spawn->aiOverride); });
    }

    void CheckLevel()
    {
        mistakes.id = data.scenarioID;
        // Entries are separated by commas or newlines. "Walls,!Crates" gives "Walls" and
        // "!Crates", and the latter is looked up as "Crates": starts_with yields 1 or 0, which is
        // the number of characters to skip. An empty entry between two separators is reported,
        // since LevelReader stores no empty names.
        for (std::string_view rest = data.enableSets; !rest.empty();) {
            const std::string_view entry = rest.substr(0, rest.find_first_of(",\n"));
            mistakes.Expect(objects.contains(entry.substr(entry.starts_with('!'))), "enableSets", "section or object", entry);
            // The one more is the separator. The last entry has none, and removing more than is
            // left would be undefined behaviour.
            rest.remove_prefix(std::min(entry.size() + 1, rest.size()));
        }
        // Both must name an object of the level, unless they say "SKIP".
        for (const std::string* films : {&data.cutsceneContainer, &data.cutsceneContainerReplay})
            mistakes.Expect(objects.contains(*films) || *films == "SKIP", "cutsceneContainer", "object", *films);
        const ScenarioUIData& menus = *data.scenarioUIData;
        for (const std::string& spawn : menus.spawnIDs)
            mistakes.Expect(data.FindSpawnByMarkupID(spawn, true) != nullptr, "spawnIDs", "spawn point", spawn);
        // One empty entry is enough, and each list is reported once however many it has.
        for (const auto& [field, entries] :
             {std::pair{"menuModes", &menus.menuModes}, {"spawnIDs", &menus.spawnIDs}, {"aiOverrides", &menus.aiOverrides}})
            if (std::ranges::count(*entries, "") > 0)
                mistakes.Report(field, "a figure in a menu has none");
        for (const auto& interact : data.interacts) {
            mistakes.id = interact->markupID;
            mistakes.Expect(std::views::keys(objects), "prefabName", "object", interact->prefabName);
        }
    }

    void CheckScript()
    {
        // A controller needs existing spawn points, as many delays as spawn points, and something
        // that wakes it.
        for (const auto& controller : data.spawnControllers) {
            mistakes.id = controller->markupID;
            for (const std::string& spawn : controller->spawnNodeNames)
                mistakes.Expect(data.spawnPoints, "spawnNodeNames", "spawn point", spawn,
                                [](const auto& point) { return point->markupID; });
            if (controller->spawnDelays.size() != controller->spawnNodeNames.size())
                mistakes.Report("spawnDelays", "each spawn point needs one");
            // A nest is known by a spawn point with the name of the controller plus "_container",
            // or by a behaviour that names the controller. It needs no message to wake it.
            const bool isNest = HasSpawn(controller->markupID + "_container") || IsNamedByFigure("controllerName=", controller->markupID);
            // A link may wake it at its own marker, where any command with "_AWAKE" will do, or
            // from anywhere if the command contains its name.
            if (!controller->startActive && !isNest && !HasLink(controller->markupID, "_AWAKE") &&
                !HasLink("", "LEVEL_AWAKENAMED:" + controller->markupID))
                mistakes.Report("startActive", "nobody wakes it, as SPAWNCONTROLLER_AWAKE does");
        }
        for (const auto& message : data.messages) {
            // Messages have no markupID, so their text serves as id. CheckScenario notes the lines
            // of these texts for the same reason.
            mistakes.id = message->messageParams;
            for (const std::string* name : {&message->fromMarkupName, &message->toMarkupName})
                if (name->empty())
                    mistakes.Report("fromMarkupName or toMarkupName", "a link needs both");
                else if (!objects.contains(*name)) // The level has a marker or two itself.
                    mistakes.Expect(markers, "fromMarkupName or toMarkupName", "marker", *name);
        }
        // The checks above use only the names of the objects. Their timeline ranges are passed on
        // here.
        CheckLinks(mistakes, data, objects);
    }

    /// Whoever stands, hides or walks far from all ground is nowhere to be seen. Only vehicles come from there, with their riders: they
    /// begin where a way does.
    void CheckPlaces()
    {
        // Without a navigation mesh there is no ground to measure from, so places aren't checked
        // at all.
        const auto json = data.navmesh.empty() ? std::nullopt : Files::Read(mistakes.folder / "Missions" / region / data.NavMeshFileName());
        if (!json)
            return;
        const auto ground = NavigationGraph::FromJson(*json);
        // Distance on the map is tested first, and height only for markers near enough. A marker
        // at height 2 whose nearest ground is at 5 is 3 metres below and is reported; one at
        // height 8 passes, as being above the ground is no mistake. If the graph finds no nearest
        // point, both values are 0 and nothing is reported.
        const auto check = [&](const SMk_Base& marker) {
            constexpr float furthest = 10; // In metres.
            const auto nearest = ground->FindNearest(marker.markUpPos);
            const float distance = nearest ? DistanceOnMap(nearest->position, marker.markUpPos) : 0;
            mistakes.id = marker.markupID;
            if (distance > furthest)
                mistakes.Report("markUpPos", fmt::format("it is outside the level, {:.0f} metres from its ground", distance));
            else if (const float depth = nearest ? nearest->position.y - marker.markUpPos.y : 0; depth > 1)
                mistakes.Report("markUpPos", fmt::format("it is {:.0f} metres below the ground", depth));
        };
        for (const auto& cover : data.coverpoints)
            check(*cover);
        Names ways; // On which somebody walks.
        for (const auto& spawn : data.spawnPoints)
            if (!BeginsOnWay(*spawn)) {
                // A figure that doesn't begin on a way has to walk its path, so the points of that
                // path are checked below. Paths that only vehicles use are left out.
                check(*spawn);
                ways.insert(spawn->pathID);
            }
        for (const auto& path : data.paths)
            if (ways.contains(path->pathID))
                for (const auto& point : path->waypointList)
                    check(*point);
        CheckWays(*ground);
    }

    /// Whoever stands within a house can shoot, and nobody sees him. The ground there is an island of its own.
    void CheckWays(const NavigationGraph& ground)
    {
        // Markers count as connected if their nearest ground has the same island number. With no
        // ground found, the number is 0.
        const auto findIsland = [&ground](const auto& marker) {
            const auto nearest = ground.FindNearest(marker->markUpPos);
            return nearest ? nearest->island : 0;
        };
        std::set<std::int32_t> withCover, withFigure;
        std::ranges::transform(data.coverpoints, std::inserter(withCover, withCover.end()), findIsland);
        std::ranges::transform(data.spawnPoints, std::inserter(withFigure, withFigure.end()), findIsland);
        // If covers lie on islands 1 and 2 but figures only on 1, each cover on 2 is reported.
        for (const auto& cover : data.coverpoints) {
            mistakes.id = cover->markupID;
            if (!withFigure.contains(findIsland(cover)))
                mistakes.Report("markUpPos", "it is closed in, so that nobody can take cover there");
        }
        for (const auto& spawn : data.spawnPoints) {
            mistakes.id = spawn->markupID;
            // The behaviour includes the override of the spawn point, so "seekcover" may come from
            // either.
            const bool seeksCover = spawn->coverID != "NONE" && GetBehaviour(*spawn).find("seekcover") != std::string::npos;
            // In a scenario without any cover this would report each figure that seeks one, so it
            // is skipped there.
            if (seeksCover && !withCover.empty() && !withCover.contains(findIsland(spawn)))
                mistakes.Report("markUpPos", "it is closed in, with no way to any cover");
        }
    }

    bool BeginsOnWay(const SMk_Spawn& spawn) const
    {
        constexpr float near = 1; // In metres.
        // The first point of any path counts, not just of the one that the spawn point names.
        // Empty paths must be ruled out first, as front() needs an element.
        return std::ranges::any_of(data.paths, [&](const auto& path) {
            return !path->waypointList.empty() && DistanceOnMap(path->waypointList.front()->markUpPos, spawn.markUpPos) < near;
        });
    }

    /// Without their heights: some fly.
    static float DistanceOnMap(Vector3 a, Vector3 b) { return std::hypot(a.x - b.x, a.z - b.z); }

    // ---- How many come

    /// The highest number that a mission can count here by that name. Nothing if there is no end, or if it counts something else.
    std::optional<std::int64_t> CountTargets(std::string_view name) const
    {
        using Criteria = MissionCriteria;
        // The last word of a counted name is looked up in these lists: the first counts figures of
        // any kind, the second enemies only. The third repeats those of both that need an
        // explosion.
        constexpr std::array ofAll{Criteria::criteriaState_kills,  Criteria::criteriaState_headshots, Criteria::criteriaState_splash,
                                   Criteria::criteriaState_rifle,  Criteria::criteriaState_pistol,    Criteria::criteriaState_automatic,
                                   Criteria::criteriaState_shotgun};
        constexpr std::array ofEnemies{Criteria::criteriaState_multi,
                                       Criteria::criteriaState_enemyKills,
                                       Criteria::criteriaState_enemySplashKills,
                                       Criteria::criteriaState_plyKilledEnemies,
                                       Criteria::criteriaState_plySplashKilledEnemies,
                                       Criteria::criteriaState_gatbotKilledEnemies};
        constexpr std::array byExplosions{Criteria::criteriaState_splash, Criteria::criteriaState_enemySplashKills,
                                          Criteria::criteriaState_plySplashKilledEnemies};
        const std::size_t underscore = name.rfind('_');
        // "Guard_kills" gives the state "kills" and the id "Guard". Without an underscore, npos +
        // 1 wraps round to 0, so the whole name is the state and the id is empty.
        const std::string_view state = name.substr(underscore + 1), id = name.substr(0, underscore == name.npos ? 0 : underscore);
        const bool areEnemies = std::ranges::count(ofEnemies, state) > 0;
        // If the script sets the count itself, the number of figures is no limit to it.
        if ((!areEnemies && std::ranges::count(ofAll, state) == 0) || HasLink("", fmt::format("LEVEL_SETCRITERIA:{}", name)))
            return {};
        // Zero is a limit, unlike the empty result above: nobody can fall to an explosion if
        // nothing explodes.
        if (std::ranges::count(byExplosions, state) > 0 && !HasExplosions())
            return 0;

        std::int64_t count = 0;
        // A set, because several spawn points may belong to one controller: two of them in waves
        // of 10 add 10 in all, not 20.
        std::set<const SMk_SpawnController*> waves;
        for (const auto& spawn : data.spawnPoints) {
            // An id may match either the instance or the class of the figure; with an empty id all
            // figures count. Those with a hiddenTargetID are left out.
            if (!spawn->hiddenTargetID.empty() || (!id.empty() && id != spawn->instanceID && id != spawn->classID) ||
                (areEnemies && !IsEnemy(*spawn)))
                continue;
            const bool isSingle = spawn->spawnType == SMk_Spawn::SMk_SpawnType::Single;
            // Spawn points that are neither single nor counted are limited only by their
            // controllers. If FindWaves gives none, there is no limit, and so no total either.
            if (!isSingle && spawn->spawnType != SMk_Spawn::SMk_SpawnType::Count) {
                const auto own = FindWaves(*spawn);
                if (own.empty())
                    return {};
                waves.insert(own.begin(), own.end());
            } else if (!isSingle && spawn->spawnCount < 0) {
                return {};
            } else {
                count += isSingle ? 1 : spawn->spawnCount;
            }
        }
        // One single figure, a spawn point with a count of 4 and a wave of 10 make 15. The whole
        // wave is added even if only some of its spawn points matched, so the result is an upper
        // bound.
        for (const SMk_SpawnController* wave : waves) {
            if (wave->totalSpawns <= 0)
                return {};
            count += wave->totalSpawns;
        }
        return count;
    }

    /// The controllers by which alone its figures come. None if there are other ways.
    std::set<const SMk_SpawnController*> FindWaves(const SMk_Spawn& spawn) const
    {
        // The pointers belong to data and are valid as long as this check is.
        std::set<const SMk_SpawnController*> waves;
        for (const auto& controller : data.spawnControllers)
            if (std::ranges::count(controller->spawnNodeNames, spawn.markupID) > 0)
                waves.insert(controller.get());
        // Figures that also come by themselves or by script aren't bounded by the totals of the
        // waves, so the result must be empty.
        if (spawn.autoSpawn || IsScripted(spawn) || HasLink("", "SPAWNCONTROLLER_INIT"))
            waves.clear();
        return waves;
    }

    /// Whether the script lets its figures come.
    bool IsScripted(const SMk_Spawn& spawn) const
    {
        return std::ranges::any_of(std::array{"SPAWN:SPAWN", "VEHICLE:SPAWN", "SPAWN_SPAWN"},
                                   [&](const char* command) { return HasLink(spawn.markupID, command); });
    }

    /// At that marker, or anywhere if it's empty.
    bool HasLink(std::string_view marker, std::string_view command) const
    {
        // Either end of the link will do, and the command may be any part of its text.
        return std::ranges::any_of(data.messages, [&](const auto& link) {
            return (marker.empty() || marker == link->fromMarkupName || marker == link->toMarkupName) &&
                   link->messageParams.find(command) != std::string::npos;
        });
    }

    /// With what the spawn point adds to it. Empty if it's unknown.
    std::string GetBehaviour(const SMk_Spawn& spawn) const
    {
        const EnemyDefinition* definition = FindDefinition(GetCard(spawn));
        // A preset at the spawn point wins. Otherwise the definition decides: "PRESET:sniper"
        // leads to the preset with the key "sniper". If no preset fits, only the override is left.
        for (const AIBehaviourData& preset : mistakes.Read<AIBehaviourData>("AIBehaviour.JSON"))
            if (spawn.aiPreset.empty() ? definition && definition->aiString == fmt::format("PRESET:{}", preset.aiKey)
                                       : preset.aiKey == spawn.aiPreset)
                return preset.aiString + " " + spawn.aiOverride;
        return spawn.aiOverride;
    }

    bool IsEnemy(const SMk_Spawn& spawn) const
    {
        // Any override makes the figure count as an enemy, whatever its behaviour says. That can
        // only raise the limit in CountTargets, so it can't cause a report that an objective is
        // out of reach.
        return GetBehaviour(spawn).find("isEnemy=false") == std::string::npos || !spawn.aiOverride.empty();
    }

    /// Whether anybody there can explode, throws what does, drives what blows up with him, or is a pickup that may be a bomb.
    bool HasExplosions() const
    {
        // One of these words anywhere in the behaviour or override of one figure is enough.
        // CountTargets then goes on to its usual count.
        constexpr std::array words{"splash", "suicide", "charge", "attacklob", "pathvehicle", "arenapickup"};
        return std::ranges::any_of(data.spawnPoints, [&](const auto& spawn) {
            const std::string behaviour = GetBehaviour(*spawn);
            return std::ranges::any_of(words, [&](const char* word) { return behaviour.find(word) != behaviour.npos; });
        });
    }

    // Kept by reference, so it must outlive the check.
    ContentMistakes& mistakes;
    const ScenarioData data;
    const std::string region;
    const bool hasScores;
    const LevelNames objects;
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
        // The pack is listed with one member on each line. The newlines added at both ends let the
        // first and last line match as whole lines too, so a longer path that merely contains this
        // one doesn't count. A pack that can't be read is like an empty one.
        const std::string members = "\n" + Files::Read(mistakes.folder / pack).value_or("") + "\n";
        if (members.find(fmt::format("\nMissions/{}/{}\n", region, file)) == members.npos)
            mistakes.Report("file", fmt::format("{} isn't in {}", file, pack));
    } catch (const std::invalid_argument& error) {
        mistakes.Report("file", error.what());
    }
}

/// Null if there is no such file.
std::unique_ptr<ScenarioCheck> CheckScenario(ContentMistakes& mistakes, const std::string& region, const MetaMissionData& mission,
                                             bool hasScores)
{
    mistakes.id = mission.scenarioAsset;
    const std::string member = fmt::format("Missions/{}/{}.json", region, mission.scenarioAsset);
    const auto json = Files::Read(mistakes.folder / member);
    mistakes.Expect(json.has_value(), "scenarioAsset", "file", member);
    // The caller keeps the null and then leaves out the objectives of this scenario.
    if (!json)
        return nullptr;
    // From here on reports belong to the scenario file. The caller sets the file back to that of
    // the region.
    mistakes.file = member;
    ScenarioData data;
    JsonFaults faults;
    // Records left out and keys unknown are collected in faults, so one reading can bring many
    // reports.
    ReadJson(*json, *reflect::TypeOf<ScenarioData>(), &data, {.file = mistakes.folder / member, .faults = &faults});
    for (const std::string& fault : faults.leftOut)
        mistakes.Report("record", fault);
    for (const std::string& key : faults.unknownKeys)
        mistakes.Report("key", key + " is unknown");
    // Has to stay between reading and the move below: the name of the navigation mesh comes from
    // data, which is given away then.
    for (const std::string& file : {mission.scenarioAsset + ".json", data.NavMeshFileName()})
        CheckPack(mistakes, region, file);
    auto check = std::make_unique<ScenarioCheck>(mistakes, std::move(data), region, mission.missionScene, hasScores);
    check->Run();
    // These two values are what most checks of markers and messages use as id, so each is noted
    // with the line where it is written.
    for (const WrittenValue& value : WrittenJson(*json).values)
        if (value.key == "markupID" || value.key == "messageParams")
            mistakes.NoteLine(member, value.text, value.line);
    return check;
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
        // One map for each region, as scenario files lie in the folder of their region.
        std::map<std::string, std::unique_ptr<ScenarioCheck>> checks;
        for (const auto& mission : missions->missions) {
            mistakes.file = region.regionID + ".JSON";
            // All missions with this scenario are asked, not just the current one, because the
            // check is built only once. If the first is plain and the third is scored, the scores
            // must be checked all the same.
            const bool hasScores = std::ranges::any_of(
                missions->missions, [&](const auto& each) { return each->scenarioAsset == mission->scenarioAsset && IsScored(*each); });
            // A scenario without a file stays in the map as null, so it is reported for its first
            // mission only.
            const auto [check, isNew] = checks.try_emplace(mission->scenarioAsset);
            if (isNew)
                check->second = CheckScenario(mistakes, region.regionID, *mission, hasScores);
            // CheckScenario may have changed the file and the id, and the objective is written in
            // the file of the region.
            mistakes.file = region.regionID + ".JSON";
            mistakes.id = fmt::format("{} {}", mission->UID, mission->missionID);
            if (check->second)
                check->second->CheckObjective(*mission);
        }
    }
});

} // namespace
