#include "standin/CardContent.h"
#include "tests/support/TemporaryFolder.h"

TEST(ScenarioChecksTest, NamesWhatAScenarioLacks)
{
    const TemporaryFolder folder;
    const auto write = [&](const std::string& file, std::string_view text) { Files::ReplaceInCache(folder.path / "data" / file, text); };
    write("Campaign.JSON", R"([{"regionID": "Coast", "arenaMissions": "hills"}])");
    write("Coast.JSON", R"([{"UID": "hills", "missionID": "1", "missionScene": "Hills", "scenarioAsset": "sc_1"},
        {"missionID": "2", "scenarioAsset": "sc_2"}])");
    write("EnemyDecks.JSON",
          R"([{"deckSetID": "bandits", "decks": ["deck:archer", "enemy:archer|WEP:bow|AI:shooter", "deck:crate", "enemy:crate"]}])");
    write("EnemyDefsNew.JSON", R"([{"friendlyID": "archer", "aiString": "PRESET:guard"}])");
    write("SceneAssets.JSON", R"([{"groupID": "Hills", "assetPaths": ["scenes/Hills.json"]}])");
    write("../scenes/Hills.json", R"([{"name": "Hills", "children": [{"name": "Tents"}]}])");
    write("Common/MissionWAD/0/Coast/sc__1_5.wad", "Missions/Coast/sc_1.json\nMissions/Coast/sc_2.json\n");
    write("Missions/Coast/sc_1.json", R"({"enableSets": "Tents,!Market", "navmesh": "sc", "colour": 1,
        "scenarioUIData": {"menuModes": ["map"], "spawnIDs": ["Camp"], "aiOverrides": [""]},
        "coverpoints": [{"markupID": "Rock"}, {"markupID": "Rock"}, {"markupID": 1}],
        "spawnPoints": [{"markupID": "Camp", "spawnDeckID": "bandits", "spawnCardID": "chief", "pathID": "Trail", "coverID": "Tree", "aiPreset": "shy"},
            {"markupID": "Hut", "classID": "hermit", "spawnDeckID": "bandits", "spawnCardID": "archer"}],
        "messages": [{"fromMarkupName": "Camp", "toMarkupName": "Tent", "messageParams": "ON:DEATH->TIMELINE:Fall"}],
        "interacts": [{"markupID": "Tent 1", "prefabName": "Tent"}],
        "spawnControllers": [{"markupID": "Waves", "spawnNodeNames": ["Cave"]}]})");
    const std::vector<std::string> mistakes = CardContent(folder.path / "data").FindMistakes();
    for (const char* mistake : {
             "Coast.JSON: sc_2: scenarioAsset: there is no file Missions/Coast/sc_2.json",
             "Missions/Coast/sc_1.json: : enableSets: there is no section or object !Market",
             "Missions/Coast/sc_1.json: : aiOverrides: a figure in a menu has none",
             "Missions/Coast/sc_1.json: sc_1: file: No pack has \"sc.bytes\": its name needs a number from 0 to 100.",
             "Missions/Coast/sc_1.json: sc_1: key: ScenarioData.colour is unknown",
             "Missions/Coast/sc_1.json: sc_1: record: coverpoints[2].markupID: a text is expected",
             "Missions/Coast/sc_1.json: Rock: markupID: another marker has that name, or it's empty",
             "Missions/Coast/sc_1.json: Camp: spawnCardID: there is no deck bandits:chief",
             "Missions/Coast/sc_1.json: Hut: spawnCardID: there is no score in EnemyScoring.JSON for archer",
             "Missions/Coast/sc_1.json: Hut: aiPreset: without one it isn't the shooter that its deck says",
             "Missions/Coast/sc_1.json: Hut: name: there is no text TX_EnemyTag_hermit",
             "Missions/Coast/sc_1.json: Camp: pathID: there is no path Trail",
             "Missions/Coast/sc_1.json: Camp: coverID: there is no cover Tree",
             "Missions/Coast/sc_1.json: Camp: aiPreset: there is no behaviour shy",
             "Missions/Coast/sc_1.json: ON:DEATH->TIMELINE:Fall: fromMarkupName or toMarkupName: there is no marker \"Tent\"",
             "Missions/Coast/sc_1.json: Tent 1: prefabName: there is no object Tent",
             "Missions/Coast/sc_1.json: Waves: spawnNodeNames: there is no spawn point Cave",
             "Missions/Coast/sc_1.json: Waves: spawnDelays: each spawn point needs one",
         })
        EXPECT_TRUE(std::ranges::count(mistakes, mistake)) << mistake << "\nis not among\n" << testing::PrintToString(mistakes);
}
