#include "missions/data/BossLookup.h"

#include "data/PackageFileProvider.h"
#include "engine/Json.h"
#include "engine/World.h"
#include "missions/data/MetaMissionData.h"
#include "missions/data/MissionManager.h"
#include "player/ProfileManager.h"
#include "server/CardMessage.h"
#include "tests/support/TemporaryFolder.h"

using enum MetaMessageResponseID;

namespace
{

/// Two bosses, of which the second comes after five missions, and a mission without a boss's name between them.
class BossLookupTest : public testing::Test
{
protected:
    BossLookupTest()
    {
        World::Reset();
        Files::ReplaceInCache(package.path / "data/Campaign.JSON",
                              R"([{"regionID": "Coast", "rifleMissions": "hills", "bossMissions": "bosses"}, {"regionID": "Sea"}])");
        PackageFileProvider provider("Boot");
        MissionManager::Instance()->LoadDataBoot(provider);
        const auto request = provider.Finalize();
        World::Frame(0);
        EXPECT_FALSE(request->AckResponse());
        MissionManager::Instance()->OnRegionDataLoaded("Coast", R"({"data": [
            {"UID": "hills", "missionID": "1"},
            {"UID": "bosses", "missionID": "1", "storyBossName": "Ada", "storyBossImage": "ada", "storyBossImageRound": "adaRound",
                "storyUnlock": "Go!"},
            {"missionID": "2"},
            {"missionID": "3", "storyBossName": "Bob", "storyBossImageRound": "bobRound", "storyUnlock": "Go!",
                "showCriteria": "missionhills_5>=1"}
        ]})");
    }

    /// The player has won these missions of the set.
    static void Win(const std::string& set, int count)
    {
        std::string stages;
        for (int i = 1; i <= count; ++i)
            stages += fmt::format(R"({}"{}": {{"o": 1}})", i > 1 ? ", " : "", i);
        ProfileManager::Instance()->HandleMessages(
            JsonValue::Members{{"CID", static_cast<int>(ResponseMetaMissionStats)},
                               {"D", fmt::format(R"({{"Hash": "{}", "StageData": {{{}}}}})", set, stages)}});
    }

private:
    const TemporaryPackageFolder package;
};

TEST_F(BossLookupTest, FindsTheNextBossAndWhatHeWaitsFor)
{
    const struct {
        int bossesWon;
        int missionsWon;
        const char* mission;
        const char* image;
        const char* type;
        int missing;
        const char* message;
    } cases[] = {{0, 0, "1", "adaRound", "", 0, "Go!"}, {1, 3, "3", "bobRound", "rifle", 2, ""}, {2, 5, "3", "bobRound", "", 0, "Go!"}};
    for (const auto& [bossesWon, missionsWon, mission, image, type, missing, message] : cases) {
        Win("bosses", bossesWon);
        Win("hills", missionsWon);
        const std::optional<NextBossData> boss = FindNextBoss("Coast", true);
        ASSERT_TRUE(boss) << bossesWon;
        EXPECT_EQ(boss->md->missionID, mission);
        EXPECT_EQ(boss->image, image);
        EXPECT_EQ(boss->unlockMissionType, type);
        EXPECT_EQ(boss->unlockMissionCount, missing);
        EXPECT_EQ(boss->unlockMsg, message);
    }
    Win("bosses", 3);
    EXPECT_FALSE(FindNextBoss("Coast", true));
    EXPECT_FALSE(FindNextBoss("Sea", true)) << "It isn't loaded.";
}

TEST_F(BossLookupTest, ShowsWhichBossesAreBeaten)
{
    Win("bosses", 1);
    const std::vector<BossImage> images = FetchBossImages("Coast");
    ASSERT_EQ(images.size(), 2);
    EXPECT_EQ(images[0].image + images[1].image, "adaRoundbobRound");
    EXPECT_TRUE(images[0].isBeaten && !images[1].isBeaten);
    EXPECT_TRUE(FetchBossImages("Sea").empty());
}

} // namespace
