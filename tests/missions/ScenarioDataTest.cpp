/*
 * Checks how ScenarioData is read from JSON, copied and searched, without building anything in a
 * level. Reading is lenient with single records and strict with the text as a whole: a bad record
 * is left out with a warning, while broken JSON throws. The searches run over two lists, spawn
 * points and player markups, and a flag decides whether the second one takes part.
 */
#include "missions/scenario/ScenarioData.h"

#include "core/CopyObj.h"
#include "engine/Json.h"
#include "engine/Log.h"
#include "engine/World.h"
#include "flow/sessions/GameSession.h"
#include "levelscript/markers/SMk_Spawn.h"
#include "levelscript/markers/WayPointPath.h"
#include "missions/scenario/ScenarioUIData.h"

namespace
{

using Names = std::vector<std::string>;

class ScenarioDataTest : public testing::Test
{
protected:
    ScenarioDataTest() { World::Reset(); }
};

TEST_F(ScenarioDataTest, ABadRecordCostsOnlyItself)
{
    const LogCapture log;
    const auto data = ScenarioData::Read(R"({
        "scenarioID": "sc_1", "locationPoints": [{}], "navmesh": "level3", "eqpList": " a, b,,a, ",
        "spawnPoints": [{"markupID": "A"}, null, {"markupID": 3}, {"markupID": "B"}, "C"],
        "paths": [{"pathID": "P", "waypointList": [{"markupID": "1"}, {"radius": "far"}, null]}],
        "scenarioUIData": {"menuModes": ["map", "shop"], "spawnIDs": ["A"], "vOffset": [{"x": 1}]}
    })",
                                         "sc_1.json");
    // Of five entries, the null, the numeric markupID and the bare string are dropped, and "B"
    // moves up to index 1. Waypoints inside a path are treated alike.
    ASSERT_EQ(data->spawnPoints.size(), 2u);
    EXPECT_EQ(data->spawnPoints[1]->markupID, "B");
    EXPECT_EQ(data->paths.at(0)->waypointList.size(), 1u);
    EXPECT_GE(log.Count(LogLevel::Warning), 3);
    EXPECT_EQ(data->NavMeshFileName(), "level3.bytes");
    // Spaces, empty parts and the repeated "a" are removed.
    EXPECT_EQ(data->GetScenarioEquipmentIDs(), (Names{"a", "b"}));

    const ScenarioUIData& uiData = *data->scenarioUIData;
    // Two modes share one spawn ID: "map" gets "A", while "shop" and the unknown mode give empty
    // strings.
    EXPECT_EQ(uiData.GetSpawnerForMode("map") + uiData.GetSpawnerForMode("shop") + uiData.GetAIOverrideForMode("?"), "A");
    // With one offset for two modes the lists don't match, so even the first mode gets zero.
    EXPECT_EQ(uiData.GetOffsetForMode("map"), Vector3()) << "Nobody knows whose offset is missing.";

    EXPECT_THROW(ScenarioData::Read("{\"scenarioID\": ", "broken.json"), JsonError);
    EXPECT_TRUE(ScenarioData::Read("{\"scenarioUIData\": null}", "")->scenarioUIData);
}

TEST_F(ScenarioDataTest, ACopyHasRecordsOfItsOwn)
{
    const auto data = ScenarioData::Read(R"({"playerMarkups": [{"markupID": "Start"}], "paths": [{"waypointList": [{}]}]})", "");
    const auto copy = CopyObj(data);
    copy->playerMarkups[0]->markupID = copy->paths[0]->waypointList[0]->markupID = "changed";
    // The waypoint had no ID, so "Start" alone shows that neither original record was changed. The
    // UI data, in contrast, is the same object in both.
    EXPECT_EQ(data->playerMarkups[0]->markupID + data->paths[0]->waypointList[0]->markupID, "Start");
    EXPECT_EQ(copy->scenarioUIData, data->scenarioUIData);
}

TEST_F(ScenarioDataTest, FindsSpawnPoints)
{
    const auto data = ScenarioData::Read(R"({
        "spawnPoints": [{"markupID": "gate1"}, {"markupID": "gate1"}, {"markupID": "oven"}],
        "playerMarkups": [{"markupID": "gate1", "teamID": 4}, {"markupID": "loft", "teamID": 4}, {"markupID": "roof", "teamID": 2}]
    })",
                                         "");
    EXPECT_EQ(data->SpawnNamesByPartialID("gate", false), (Names{"gate1", "gate1"}));
    // With the flag, player markups follow the spawn points, and the next check shows that a
    // repeated name is then listed once.
    EXPECT_EQ(data->SpawnNamesByPartialID("o", true), (Names{"oven", "loft", "roof"}));
    EXPECT_EQ(data->SpawnNamesByPartialID("gate", true), Names{"gate1"});
    // All three records named "gate1" match; the first spawn point goes before the player markup.
    EXPECT_EQ(data->FindSpawnByMarkupID("gate1", true), data->spawnPoints[0]);
    EXPECT_EQ(data->FindSpawnByMarkupID("loft", true), data->playerMarkups[1]);
    EXPECT_FALSE(data->FindSpawnByMarkupID("loft", false));

    const LogCapture log;
    // Team 4 has two markups and team 2 has one. For such uneven teams the count is 1, and an
    // error is logged.
    EXPECT_EQ(data->CountTeamSpawners(), 1);
    EXPECT_EQ(log.Count(LogLevel::Error), 1);
    // Comes before the lookups with GetPlayerSpawner, which ask for players by number.
    data->EnumerateAllPlayerSpawners();
    EXPECT_EQ(data->GetPlayerSpawner(2), data->playerMarkups[2]);
    EXPECT_FALSE(data->GetPlayerSpawner(3));
}

} // namespace
