/*
 * Writes small sets of content files with planted mistakes and compares what FindMistakes says of
 * the folder. The files refer to each other: the campaign names sets of missions, and these name
 * weapons, cards, texts and assets, so a mistake often shows only when two files are read
 * together. The first test asks whether certain lines are among the findings, the second for an
 * exact list, so that a mistake told twice would fail too.
 */
#include "engine/Files.h"
#include "standin/CardContent.h"
#include "tests/support/Mistakes.h"
#include "tests/support/TemporaryFolder.h"

/// What no player could end, or what would be of another kind than its author thinks.
TEST(MissionChecksTest, NamesSetsThatCantBeMeant)
{
    const TemporaryFolder folder;
    const auto write = [&](const char* file, std::string_view text) { Files::ReplaceInCache(folder.path / file, text); };
    // The set "hills" is given to two kinds of missions, and the order goes up to its mission 3,
    // though the set below ends with 2.
    write("Campaign.JSON", R"([{"regionID": "Coast", "rifleMissions": "hills", "pvpMission": "duel", "arenaMissions": "hills",
                               "missionOrder": ["hills:1:3"]}])");
    // "duel" is the match against other players, so an objective has no meaning there, and its
    // text asks for headshots where the objective counts kills. The two missions of "hills" each
    // wait for the other.
    write("Coast.JSON", R"([{"UID": "duel", "missionID": "1", "objective1": "enemyKills>=3", "objective1Text": "headshots:n|TX_Duel"},
        {"UID": "hills", "missionID": "1", "prevMissions": ["hills:2"]}, {"missionID": "2", "prevMissions": ["hills:1"]}])");
    const std::vector<std::string> mistakes = FindMistakes(folder.path);
    // Other findings may stand beside these, as the sets lack much else; hence a search for each
    // line and no comparison of the whole.
    for (const char* mistake : {"Campaign.JSON:1: Coast: missions: the set hills is named twice",
                                "Campaign.JSON:1: Coast: missionOrder: there is no mission hills:3",
                                "Coast.JSON:1: duel 1: objective1: a match ends with its rounds, and never by an objective",
                                "Coast.JSON:1: duel 1: objective1Text: objective1 doesn't ask for headshots",
                                "Coast.JSON:2: hills 1: prevMissions: it would have to be won before itself"})
        EXPECT_TRUE(std::ranges::count(mistakes, mistake)) << mistake << "\nis not among\n" << testing::PrintToString(mistakes);
}

/// With the place where it stands, and not those of the missions after it, which have it from there.
TEST(MissionChecksTest, NamesWhatNoWeaponReachesAndWhatIsntThere)
{
    const TemporaryFolder folder;
    const auto write = [&](const char* file, std::string_view text) { Files::ReplaceInCache(folder.path / file, text); };
    write("Campaign.JSON", R"([{"regionID": "Coast", "rifleMissions": "hills", "bossMissions": "cave"}])");
    // TX_Day names its speaker at the start and TX_Night doesn't, which is the whole difference
    // between a good and a bad storyIntro here.
    write("LocalisedText_en.JSON", R"({"TX_Night": "Who's there?", "TX_Day": "<NAME:TX_STORY_Orlo>It's me.", "TX_Chief": "Go away!"})");
    // At most 10 can be saved, so the price of 11 in mission 2 can never be paid.
    write("CommodityCards.JSON", R"([{"friendlyID": "energy", "produceFID": "energy", "produceCap": 10}])");
    write("SniperWeapon.JSON", R"([{"friendlyID": "rifle", "weaponType": "rifle"}, {"friendlyID": "bow", "weaponType": "bow"}])");
    // The bow's 300 must not help: the mission is for a rifle, whose best part has 80.
    write("SniperWeaponPart.JSON", R"([{"friendlyID": "ammo", "baseWeaponID": "rifle", "damage": 80},
        {"friendlyID": "arrow", "baseWeaponID": "bow", "damage": 300}])");
    // "Hlils" and "acrher" are misspelt on purpose. Mission 2 has no UID and belongs to the set
    // before it, so it is reported as "hills 2"; mission 3 takes over its fields but must not be
    // reported for them.
    write("Coast.JSON", R"([{"UID": "hills", "missionID": "1", "minWeaponSpec6": ["Type:rifle", "Damage:80"]},
        {"missionID": "2", "minWeaponSpec6": ["Damage:81"], "storyIntro": "TX_Night", "costsb": ["energy:11"], "cardIconPath": "materials/", "cardIcon": "Hlils", "loadingScreenEnemy": "acrher|bow"},
        {"missionID": "3", "storyIntro": "TX_Day"}, {"UID": "cave", "missionID": "1", "storyIntro": "TX_Chief"}])");
    std::vector<std::string> found;
    // Keeps the findings about the five fields tested here, as such a small folder can give
    // others.
    for (const std::string& line : FindMistakes(folder.path))
        for (const char* field : {": minWeaponSpec6: ", ": storyIntro: ", ": costsb: ", ": cardIcon: ", ": loadingScreenEnemy: "})
            if (line.starts_with("Coast.JSON") && line.find(field) != line.npos)
                found.push_back(line);
    EXPECT_EQ(found,
              (std::vector<std::string>{
                  "Coast.JSON:2: hills 2: cardIcon: there is no asset materials/Hlils.json",
                  "Coast.JSON:2: hills 2: costsb: energy:11 is more than players can save: 10",
                  "Coast.JSON:2: hills 2: loadingScreenEnemy: there is no enemy acrher",
                  "Coast.JSON:2: hills 2: minWeaponSpec6: no rifle has Damage:81, but 80 at most",
                  "Coast.JSON:2: hills 2: storyIntro: TX_Night is never told, as it lacks <NAME:TX_STORY_Orlo>: a boss speaks instead"}));
}
