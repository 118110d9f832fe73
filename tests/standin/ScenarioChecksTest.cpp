/*
 * Lays out a small campaign in a temporary folder for each test, lets FindMistakes read it, and
 * checks the lines that come back. The campaign names a region, the region's file names a mission
 * and the mission names its scenario, so all three are written even where only the scenario
 * matters. A line holds the file, sometimes a line number, then the marker, the field and the
 * reason, parted by colons. The first test asks that certain lines are among the results; the
 * others pick lines by field, and the last two compare the whole list in order.
 */
#include "standin/CardContent.h"
#include "tests/support/Mistakes.h"
#include "tests/support/TemporaryFolder.h"

TEST(ScenarioChecksTest, NamesWhatAScenarioLacks)
{
    const TemporaryFolder folder;
    // Paths start in the data folder, so "../scenes/Hills.json" lands beside it, where the entry
    // in assetPaths leads.
    const auto write = [&](const std::string& file, std::string_view text) { Files::ReplaceInCache(folder.path / "data" / file, text); };
    write("Campaign.JSON", R"([{"regionID": "Coast", "arenaMissions": "hills"}])");
    // sc_2.json is never written, though both this file and the pack's list below name it, which
    // gives the first mistake.
    write("Coast.JSON", R"([{"UID": "hills", "missionID": "1", "missionScene": "Hills", "scenarioAsset": "sc_1"},
        {"missionID": "2", "scenarioAsset": "sc_2"}])");
    // The archer's deck brings the AI shooter along. Hut uses that deck without an aiPreset of its
    // own, hence the mistake about the shooter.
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
            {"markupID": "Hut", "classID": "hermit", "spawnDeckID": "bandits", "spawnCardID": "archer"},
            {"markupID": "Cabin", "aiOverride": "+PRESET:shy aimandfire:aimTme=5"}],
        "messages": [{"fromMarkupName": "Camp", "toMarkupName": "Tent", "messageParams": "ON:DEATH->TIMELINE:Fall"}],
        "interacts": [{"markupID": "Tent 1", "prefabName": "Tent"}],
        "spawnControllers": [{"markupID": "Waves", "spawnNodeNames": ["Cave"]}]})");
    const std::vector<std::string> mistakes = FindMistakes(folder.path / "data");
    // Each text must equal a whole line, file and reason included. Other lines may come too and
    // the order doesn't matter, so a further check breaks nothing here unless it changes one of
    // these texts.
    for (const char* mistake : {
             "Coast.JSON: sc_2: scenarioAsset: there is no file Missions/Coast/sc_2.json",
             "Missions/Coast/sc_1.json: : enableSets: there is no section or object !Market",
             "Missions/Coast/sc_1.json: : aiOverrides: a figure in a menu has none",
             "Missions/Coast/sc_1.json: sc_1: file: No pack has \"sc.bytes\": its name needs a number from 0 to 100.",
             "Missions/Coast/sc_1.json: sc_1: key: ScenarioData.colour is unknown",
             "Missions/Coast/sc_1.json: sc_1: record: coverpoints[2].markupID: a text is expected",
             "Missions/Coast/sc_1.json:3: Rock: markupID: another marker has that name, or it's empty",
             "Missions/Coast/sc_1.json:4: Camp: spawnCardID: there is no deck bandits:chief",
             "Missions/Coast/sc_1.json:5: Hut: spawnCardID: there is no score in EnemyScoring.JSON for archer",
             "Missions/Coast/sc_1.json:5: Hut: aiPreset: without one it isn't the shooter that its deck says",
             "Missions/Coast/sc_1.json:5: Hut: name: there is no text TX_EnemyTag_hermit",
             "Missions/Coast/sc_1.json:4: Camp: pathID: there is no path Trail",
             "Missions/Coast/sc_1.json:4: Camp: coverID: there is no cover Tree",
             "Missions/Coast/sc_1.json:4: Camp: aiPreset: there is no behaviour shy",
             "Missions/Coast/sc_1.json:6: Cabin: aiOverride: there is no preset shy",
             "Missions/Coast/sc_1.json:6: Cabin: aiOverride: aimandfire has no aimTme",
             "Missions/Coast/sc_1.json:7: ON:DEATH->TIMELINE:Fall: fromMarkupName or toMarkupName: there is no marker Tent",
             "Missions/Coast/sc_1.json:8: Tent 1: prefabName: there is no object Tent",
             "Missions/Coast/sc_1.json:9: Waves: spawnNodeNames: there is no spawn point Cave",
             "Missions/Coast/sc_1.json:9: Waves: spawnDelays: each spawn point needs one",
         })
        EXPECT_TRUE(std::ranges::count(mistakes, mistake)) << mistake << "\nis not among\n" << testing::PrintToString(mistakes);
}

// The scenario is written anew for each row of a table, with the row's message, objective and
// number of spawns put in. The row says whether FindMistakes should complain that the message
// can't work or the objective can't be reached.
TEST(ScenarioChecksTest, NamesWhatAMissionWouldAwaitInVain)
{
    const TemporaryFolder folder;
    const auto write = [&](const std::string& file, std::string_view text) { Files::ReplaceInCache(folder.path / file, text); };
    write("data/Campaign.JSON", R"([{"regionID": "Coast", "rifleMissions": "hills"}])");
    write("data/EnemyDecks.JSON", R"([{"deckSetID": "bandits", "decks": ["deck:archer", "enemy:archer", "deck:crate", "enemy:crate"]}])");
    // The crate's preset says isEnemy=false, so the crate doesn't raise the highest enemyKills
    // that the mission can reach.
    write("data/EnemyDefsNew.JSON", R"([{"friendlyID": "archer"}, {"friendlyID": "crate", "aiString": "PRESET:crate"}])");
    write("data/AIBehaviour.JSON", R"([{"aiKey": "crate", "aiString": "brain:isEnemy=false"}])");
    write("data/SceneAssets.JSON", R"([{"groupID": "Hills", "assetPaths": ["scenes/Hills.json"]}])");
    write("scenes/Hills.json",
          R"([{"name": "Hills", "children": [{"name": "Level"}, {"name": "Gate", "template": "templates/Gate.json"}]}])");
    // The range Open is found by way of the scene: its object Gate has this template, whose child
    // carries the TimelineRange.
    write("templates/Gate.json", R"({"children": [{"components": {"TimelineRange": {"identifier": "Open"}}}]})");

    // An empty mistake means that neither field may be complained about. Camp gives one enemy and
    // Hut as many as inWaves says, so with 2 the most is 1 + 2 = 3, and enemyKills>=4 is out of
    // reach. With 0 the waves have no end, and SPAWN:SPAWN to Hut lifts the limit too. Only Camp
    // is a chief, so chief_kills stops at 1, which does no harm when || offers a goal within
    // reach. A space ends a command, which is why "ON:DEATH -> SPAWN_ALERT" falls apart.
    const struct {
        const char *from, *to, *script, *objective;
        int inWaves;
        const char* mistake; ///< how it begins, after the field
    } missions[] = {
        {"Camp", "Gate", "ON:DEATH->2->TIMELINE:Open", "enemyKills>=3", 2, ""},
        {"Camp", "Gate", "ON:DEATH->TIMELINE:Close", "", 2, "Gate has no range Close, only Open"},
        {"Camp", "Camp", "ON:DEATH->TIMELINE:Open", "", 2, "Camp has no range Open, nor any other"},
        {"Camp", "Gate", "ON:DEAD->TIMELINE:Open", "", 2, "nobody sends DEAD to Camp, which gets ACTION, "},
        {"Camp", "Hut", "ON:EXPIRE->SPAWN_ALERT", "", 2, "nobody sends EXPIRE to Camp, "},
        {"Camp", "Hut", "TIMER_INIT:5 ON:EXPIRE->SPAWN_ALERT", "", 2, ""},
        {"Camp", "Hut", "TIMER_INITMSG@:2,5 ON:MSG@2->SPAWN_ALERT", "", 2, ""},
        {"Camp", "Hut", "TIMER_TRIGGER:ten", "", 2, "ten is no number"},
        {"Camp", "Hut", "ON:DEATH->GO_REPATH:Nowhere", "", 2, "there is no path Nowhere"},
        {"Camp", "Hut", "ON:DEATH->SPAWN_MOVECOVER:Nowhere", "", 2, "there is no cover Nowhere"},
        {"Camp", "Hut", "ON:DEATH->SPAWN_SPAWNANIM:l_corer", "", 2, "there is no way to come l_corer"},
        {"Camp", "Hut", "ON:DEATH->SPAWN_SPAWNANIM:l_corner COUNTER_INIT:GETVAR[lives]", "", 2, ""},
        {"Camp", "Hut", "ON:DEATH -> SPAWN_ALERT", "", 2, "ON:DEATH does nothing: "},
        {"Camp", "Hut", "ON:DEATH->SPAWN_ALERT->2", "", 2, "ON:DEATH->SPAWN_ALERT->2 does nothing: "},
        {"Waves", "Camp", "ON:Death@2->SPAWN_ALERT", "", 2, ""},
        {"Waves", "Camp", "ON:DEATH@two->SPAWN_ALERT", "", 2, "nobody sends DEATH@two to Waves, "},
        {"Level", "Camp", "ON:ALERT->SPAWN_ALERT", "", 2, ""},
        {"Camp", "Gate", "", "enemyKills>=4", 2, "enemyKills>=4 can't be reached in sc_1, where enemyKills is 3 at most"},
        {"Camp", "Gate", "", "(enemyKills>=4)&&(shots<=5)", 2, "(enemyKills>=4)&&(shots<=5) can't be reached in sc_1, "},
        {"Camp", "Gate", "", "enemyKills>=4", 0, ""}, // Without an end.
        {"Camp", "Hut", "ON:DEATH->SPAWN:SPAWN", "enemyKills>=4", 2, ""},
        {"Camp", "Gate", "", "kills>=4", 2, ""},
        {"Camp", "Gate", "", "chief_kills>=2", 2, "chief_kills>=2 can't be reached in sc_1, where chief_kills is 1 at most"},
        {"Camp", "Gate", "", "(chief_kills>=2)||(enemyKills>=2)", 2, ""},
        {"Camp", "Gate", "", "enemySplashKills>=1", 2, "enemySplashKills>=1 can't be reached in sc_1, where enemySplashKills is 0 at most"},
    };
    for (const auto& [from, to, script, objective, inWaves, mistake] : missions) {
        SCOPED_TRACE(fmt::format("{} {}", script, objective));
        write("data/Coast.JSON", fmt::format(R"([{{"UID": "hills", "missionID": "1", "missionScene": "Hills", "scenarioAsset": "sc_1",
            "objective1": "{}"}}])",
                                             objective));
        // Hut doesn't come by itself, since its autoSpawn is false. It comes through Waves, whose
        // totalSpawns is the row's inWaves.
        write("data/Missions/Coast/sc_1.json", fmt::format(R"({{"spawnPoints": [
            {{"markupID": "Camp", "instanceID": "chief", "spawnDeckID": "bandits", "spawnCardID": "archer"}},
            {{"markupID": "Hut", "spawnDeckID": "bandits", "spawnCardID": "archer", "spawnType": "Continual", "autoSpawn": false}},
            {{"markupID": "Crate", "spawnDeckID": "bandits", "spawnCardID": "crate"}}],
            "spawnControllers": [{{"markupID": "Waves", "spawnNodeNames": ["Hut"], "spawnDelays": [0], "totalSpawns": {}}}],
            "interacts": [{{"markupID": "Gate", "prefabName": "Gate"}}],
            "messages": [{{"fromMarkupName": "{}", "toMarkupName": "{}", "messageParams": "{}"}}]}})",
                                                           inWaves, from, to, script));
        // Gathers what follows either field's name, so that the expected text has to stand at the
        // very beginning. Mistakes in other fields are passed over.
        std::string found;
        for (const std::string& line : FindMistakes(folder.path / "data"))
            for (const std::string field : {": messageParams: ", ": objective1: "})
                if (const std::size_t at = line.find(field); at != line.npos)
                    found += line.substr(at + field.size());
        EXPECT_TRUE(*mistake ? found.starts_with(mistake) : found.empty()) << found;
    }
    // The files of the last row are still there, and its objective is enemySplashKills>=1. With a
    // crate that explodes the mistake has to vanish. If another row came after that one, this
    // check would have nothing left to find.
    write("data/AIBehaviour.JSON", R"([{"aiKey": "crate", "aiString": "brain:isEnemy=false zombiesuicideboomer"}])");
    for (const std::string& line : FindMistakes(folder.path / "data"))
        EXPECT_EQ(line.find("enemySplashKills"), line.npos) << "Now somebody explodes. " << line;
}

TEST(ScenarioChecksTest, NamesWhoNeverComesOrCantBeSeen)
{
    const TemporaryFolder folder;
    const auto write = [&](const std::string& file, std::string_view text) { Files::ReplaceInCache(folder.path / file, text); };
    write("Campaign.JSON", R"([{"regionID": "Coast", "rifleMissions": "hills"}])");
    write("Coast.JSON", R"([{"UID": "hills", "missionID": "1", "scenarioAsset": "sc_1"}])");
    // The ground is a square from -20 to 20 along x and z, at height 0. Distances count from its
    // edge: x = 250 gives 230 metres, x = 50 gives 30 and z = -55 gives 35. Rock, 5 metres
    // outside, is let pass.
    write("Missions/Coast/sc_1.bytes",
          R"({"vertices": [{"x": -20, "y": 0, "z": -20}, {"x": -20, "y": 0, "z": 20}, {"x": 20, "y": 0, "z": 20},
        {"x": 20, "y": 0, "z": -20}], "polygons": [[0, 1, 2, 3]]})");
    // Many of these are here to be left alone. Balloon may hang in the air, though Mole may not be
    // under the ground, and Truck may start far outside on its path Road. Second comes through
    // Waves, Third through a message, Teller through spawnIDs and Air 1 through the Boss, who
    // summons "Air"; Forgotten has nobody. Woken waves and Named waves are woken by messages, and
    // Waves by nobody, but Second isn't blamed for that.
    write("Missions/Coast/sc_1.json", R"({"navmesh": "sc_1", "scenarioUIData": {"spawnIDs": ["Teller"]},
        "coverpoints": [{"markupID": "Rock", "markUpPos": {"x": 25, "y": 0, "z": 0}}, {"markupID": "Far rock", "markUpPos": {"x": 250, "y": 0, "z": 0}}],
        "paths": [{"pathID": "Rounds", "waypointList": [{"markupID": "Here"}, {"markupID": "There", "markUpPos": {"x": 0, "y": 0, "z": -55}}]},
            {"pathID": "Road", "waypointList": [{"markupID": "Bend", "markUpPos": {"x": 90, "y": 0, "z": 0}}, {"markupID": "End"}]}],
        "spawnPoints": [{"markupID": "Guard", "markUpPos": {"x": 5, "y": 0, "z": 5}, "pathID": "Rounds"},
            {"markupID": "Balloon", "markUpPos": {"x": 5, "y": 15, "z": 5}},
            {"markupID": "Truck", "markUpPos": {"x": 90, "y": 0, "z": 0}, "pathID": "Road"},
            {"markupID": "Lost", "markUpPos": {"x": 50, "y": 0, "z": 0}}, {"markupID": "Mole", "markUpPos": {"x": 5, "y": -3, "z": 5}},
            {"markupID": "Second", "autoSpawn": false}, {"markupID": "Third", "autoSpawn": false}, {"markupID": "Forgotten", "autoSpawn": false},
            {"markupID": "Guard_Transform", "autoSpawn": false}, {"markupID": "Air 1", "autoSpawn": false},
            {"markupID": "Teller", "autoSpawn": false}, {"markupID": "Crate_!1", "autoSpawn": false},
            {"markupID": "Boss", "aiOverride": "+summon:summonSpawnName=Air"}, {"markupID": "Nest_container"}],
        "spawnControllers": [{"markupID": "Waves", "spawnNodeNames": ["Second"], "spawnDelays": [0], "startActive": false},
            {"markupID": "Woken waves", "startActive": false}, {"markupID": "Named waves", "startActive": false},
            {"markupID": "Nest", "startActive": false}],
        "messages": [{"fromMarkupName": "Guard", "toMarkupName": "Third", "messageParams": "ON:DEATH->SPAWN:SPAWN"},
            {"fromMarkupName": "Guard", "toMarkupName": "Woken waves", "messageParams": "ON:DEATH->SPAWNCONTROLLER_AWAKE"},
            {"fromMarkupName": "Guard", "toMarkupName": "Guard", "messageParams": "ON:DEATH->LEVEL_AWAKENAMED:Named waves"}]})");
    // Keeps the three fields under test and cuts each line after its first colon with a space,
    // which takes off the file's name and a line number with it. What is left is compared as a
    // whole, so an extra mistake or another order fails.
    std::vector<std::string> found;
    for (const std::string& line : FindMistakes(folder.path))
        for (const char* field : {": markUpPos: ", ": autoSpawn: ", ": startActive: "})
            if (line.find(field) != line.npos)
                found.push_back(line.substr(line.find(": ") + 2));
    EXPECT_EQ(found, (std::vector<std::string>{"Far rock: markUpPos: it is outside the level, 230 metres from its ground",
                                               "Forgotten: autoSpawn: nobody lets it come, as SPAWN:SPAWN or a spawn controller does",
                                               "Lost: markUpPos: it is outside the level, 30 metres from its ground",
                                               "Mole: markUpPos: it is 3 metres below the ground",
                                               "There: markUpPos: it is outside the level, 35 metres from its ground",
                                               "Waves: startActive: nobody wakes it, as SPAWNCONTROLLER_AWAKE does"}));
}

/// Each room has ground of its own, from which no way leads out.
TEST(ScenarioChecksTest, NamesWhoIsClosedIn)
{
    const TemporaryFolder folder;
    const auto write = [&](const std::string& file, std::string_view text) { Files::ReplaceInCache(folder.path / file, text); };
    write("Campaign.JSON", R"([{"regionID": "Coast", "rifleMissions": "hills"}])");
    write("Coast.JSON", R"([{"UID": "hills", "missionID": "1", "scenarioAsset": "sc_1"}])");
    // The thief's behaviour looks for cover and the sniper's doesn't, so being closed in matters
    // to the thief alone.
    write("AIBehaviour.JSON", R"([{"aiKey": "thief", "aiString": "enemyseekcover"}, {"aiKey": "sniper", "aiString": "aimandfire"}])");
    // Three rooms, from x = 0 to 9, from 10 to 14 and from 15 to 19. No two polygons share a
    // corner, and a metre lies between them, so nobody can walk from one to another.
    write("Missions/Coast/sc_1.bytes", R"({"vertices": [{"x": 0, "z": 0}, {"x": 0, "z": 9}, {"x": 9, "z": 9}, {"x": 9, "z": 0},
        {"x": 10, "z": 0}, {"x": 10, "z": 9}, {"x": 14, "z": 9}, {"x": 14, "z": 0}, {"x": 15, "z": 0}, {"x": 15, "z": 9}, {"x": 19, "z": 9},
        {"x": 19, "z": 0}], "polygons": [[0, 1, 2, 3], [4, 5, 6, 7], [8, 9, 10, 11]]})");
    // Free is in the first room with Rock, so he has his cover. Cellar is alone in the second. The
    // other three stand at x = 17 in the third, which has no cover: Prisoner is blamed, but
    // Waiting wants none, by coverID NONE, and Tower is a sniper.
    write("Missions/Coast/sc_1.json", R"({"navmesh": "sc_1",
        "coverpoints": [{"markupID": "Rock", "markUpPos": {"x": 5, "z": 5}}, {"markupID": "Cellar", "markUpPos": {"x": 12, "z": 5}}],
        "spawnPoints": [{"markupID": "Free", "aiPreset": "thief", "markUpPos": {"x": 5, "z": 2}},
            {"markupID": "Prisoner", "aiPreset": "thief", "markUpPos": {"x": 17, "z": 5}},
            {"markupID": "Waiting", "aiPreset": "thief", "coverID": "NONE", "markUpPos": {"x": 17, "z": 5}},
            {"markupID": "Tower", "aiPreset": "sniper", "markUpPos": {"x": 17, "z": 5}}]})");
    std::vector<std::string> found;
    for (const std::string& line : FindMistakes(folder.path))
        if (line.find(": markUpPos: ") != line.npos)
            found.push_back(line.substr(line.find(": ") + 2));
    EXPECT_EQ(found, (std::vector<std::string>{"Cellar: markUpPos: it is closed in, so that nobody can take cover there",
                                               "Prisoner: markUpPos: it is closed in, with no way to any cover"}));
}
