#include "engine/Files.h"
#include "standin/CardContent.h"
#include "tests/support/Mistakes.h"
#include "tests/support/TemporaryFolder.h"

/// What no player could end, or what would be of another kind than its author thinks.
TEST(MissionChecksTest, NamesSetsThatCantBeMeant)
{
    const TemporaryFolder folder;
    const auto write = [&](const char* file, std::string_view text) { Files::ReplaceInCache(folder.path / file, text); };
    write("Campaign.JSON", R"([{"regionID": "Coast", "rifleMissions": "hills", "pvpMission": "duel", "arenaMissions": "hills",
                               "missionOrder": ["hills:1:3"]}])");
    write("Coast.JSON", R"([{"UID": "duel", "missionID": "1", "objective1": "enemyKills>=3"}])");
    const std::vector<std::string> mistakes = FindMistakes(folder.path);
    for (const char* mistake : {"Campaign.JSON:1: Coast: missions: the set hills is named twice",
                                "Campaign.JSON:1: Coast: missionOrder: there is no mission hills:3",
                                "Coast.JSON:1: duel 1: objective1: a match ends with its rounds, and never by an objective"})
        EXPECT_TRUE(std::ranges::count(mistakes, mistake)) << mistake << "\nis not among\n" << testing::PrintToString(mistakes);
}
