/*
 * Checks what the game works out from a region's missions and the player's wins: the next boss and
 * what he waits for, the bosses' pictures, the strands of missions and the turn of the missions
 * for cash. The fixture loads the region Coast into MissionManager, and wins reach ProfileManager
 * as messages in the form of the server's responses; the lookups then combine the two. Sea is in
 * the campaign but gets no missions, which serves for the empty answers.
 * MissionSelection::regionID is static and has to be set before the lookups that aren't told a
 * region.
 */
#include "missions/data/BossLookup.h"

#include "data/PackageFileProvider.h"
#include "engine/Json.h"
#include "engine/World.h"
#include "flow/LessonServices.h"
#include "missions/data/BossStrandHelper.h"
#include "missions/data/MetaMissionData.h"
#include "missions/data/MissionManager.h"
#include "missions/data/MissionSelection.h"
#include "player/ProfileManager.h"
#include "server/CardMessage.h"
#include "tests/support/TemporaryFolder.h"
#include "ui/text/TextManager.h"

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
        // The campaign ties each type of mission to the name of a set, so "hills" counts as rifle
        // missions. This has to be in the cache before the boot data is loaded.
        Files::ReplaceInCache(
            package.path / "data/Campaign.JSON",
            R"([{"regionID": "Coast", "rifleMissions": "hills", "bossMissions": "bosses", "cashMissions": "night"}, {"regionID": "Sea"}])");
        PackageFileProvider provider("Boot");
        MissionManager::Instance()->LoadDataBoot(provider);
        const auto request = provider.Finalize();
        World::Frame(0);
        EXPECT_FALSE(request->AckResponse());
        // An entry without a UID belongs to the set named last before it. So "bosses" has three
        // missions and "night" two. The third boss mission asks for the fifth of the hills, though
        // the hills list only one; the wins alone decide about that.
        MissionManager::Instance()->OnRegionDataLoaded("Coast", R"({"data": [
            {"UID": "hills", "missionID": "1"},
            {"UID": "bosses", "missionID": "1", "storyBossName": "Ada", "storyBossImage": "ada", "storyBossImageRound": "adaRound",
                "storyUnlock": "Go!"},
            {"missionID": "2"},
            {"missionID": "3", "storyBossName": "Bob", "storyBossImageRound": "bobRound", "storyUnlock": "Go!",
                "showCriteria": "missionhills_5>=1"},
            {"UID": "night", "missionID": "1"},
            {"missionID": "2"}
        ]})");
    }

    /// The player has won these missions of the set.
    static void Win(const std::string& set, int count)
    {
        // For a count of 2 this gives "1": {"o": 1}, "2": {"o": 1}; for 0 it stays empty, and the
        // message then tells of no wins.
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
    // In the second case one boss mission is won. The next has no boss, so the lookup passes over
    // it to the third. That one waits for hills 5, and with 3 won, 2 are missing, of the type
    // rifle. While any are missing, the unlock message stays empty. In the third case all 5 are
    // won and the message is back.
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
    // With all three won there is no boss left to find.
    Win("bosses", 3);
    EXPECT_FALSE(FindNextBoss("Coast", true));
    EXPECT_FALSE(FindNextBoss("Sea", true)) << "It isn't loaded.";
}

TEST_F(BossLookupTest, ShowsWhichBossesAreBeaten)
{
    Win("bosses", 1);
    // The mission without a boss gives no picture, so there are two for three missions. Ada has
    // two pictures, of which the round one is taken.
    const std::vector<BossImage> images = FetchBossImages("Coast");
    ASSERT_EQ(images.size(), 2);
    EXPECT_EQ(images[0].image + images[1].image, "adaRoundbobRound");
    EXPECT_TRUE(images[0].isBeaten && !images[1].isBeaten);
    EXPECT_TRUE(FetchBossImages("Sea").empty());
}

/// "hills:2 playable, ..."
std::string Describe(const BossStrandHelper::Strand& strand)
{
    // Only the flags that are set are written, so an expected text also proves that the others are
    // not.
    std::string text;
    for (const CarouselItem& item : strand)
        text += fmt::format("{}{}:{}{}{}{}", text.empty() ? "" : ", ", item.setID, item.missionID, item.isPlayable ? " playable" : "",
                            item.isCompleted ? " completed" : "", item.showAsEliminated ? " eliminated" : "");
    return text;
}

TEST_F(BossLookupTest, AStrandBeginsWithWhatThePlayerHasWon)
{
    TextManager::Init();
    MissionSelection::regionID = "Coast";
    Win("hills", 1);
    Win("bosses", 2);
    // Asked for with false, a completed mission isn't shown as eliminated; the bosses below are
    // asked for with true, and theirs are.
    EXPECT_EQ(Describe(BossStrandHelper::GetBossStrand2("hills:1", false)), "hills:1 playable completed");
    const BossStrandHelper::Strand bosses = BossStrandHelper::GetBossStrand2("Coast", "bosses", true);
    // After two wins the third is playable, although only one of the hills is won and its
    // criterion asks for the fifth. The strand goes by the wins in its own set.
    EXPECT_EQ(Describe(bosses), "bosses:1 playable completed eliminated, bosses:2 playable completed eliminated, bosses:3 playable");
    EXPECT_EQ(bosses[1].title, "TX_MISSION_Mission_Stage 2") << "It has no name of its own.";
    EXPECT_EQ(BossStrandHelper::GetCompletedMissionCount(bosses), 2);
    // Mission numbers begin at 1 and the index at 0, so "bosses:3" is at 2. A number beyond the
    // set finds nothing.
    EXPECT_EQ(BossStrandHelper::GetBossStrandFromNonBossMissionID2("bosses:3")->index, 2);
    EXPECT_FALSE(BossStrandHelper::GetBossStrandFromNonBossMissionID2("bosses:4"));
    EXPECT_TRUE(BossStrandHelper::GetBossStrand2("Sea", "hills", true).empty()) << "It isn't loaded.";

    // The hook answers "1" for hideBoss and nothing for other keys. The set of bosses then drops
    // out of the list, and the other two stay.
    LessonServices::lessonValue = Bind([](std::string_view key) { return std::string(key == "hideBoss" ? "1" : ""); });
    EXPECT_EQ(BossStrandHelper::GetAllBossMissions2(), (std::vector<std::string>{"hills", "night"}));
}

TEST_F(BossLookupTest, MissionsForCashComeInTurn)
{
    // Here "w" holds how often each mission was won. The one with fewer wins is next, and the
    // first if they are equal. The second number is the sum of the wins: 2 and 1 give index 1 and
    // 3, while 2 and 2 lead back to index 0 with 4.
    const auto win = [](int first, int second) {
        ProfileManager::Instance()->HandleMessages(JsonValue::Members{
            {"CID", static_cast<int>(ResponseMetaMissionStats)},
            {"D", fmt::format(R"({{"Hash": "night", "StageData": {{"1": {{"w": {}}}, "2": {{"w": {}}}}}}})", first, second)}});
        // The strand is built after the message, so that it holds the new wins.
        const auto next = BossStrandHelper::GetNextCashMissionIndex(BossStrandHelper::GetBossStrand2("Coast", "night", false));
        return std::pair(next.index, next.displayIndex);
    };
    EXPECT_EQ(win(0, 0), std::pair(0, 0));
    EXPECT_EQ(win(2, 1), std::pair(1, 3));
    EXPECT_EQ(win(2, 2), std::pair(0, 4));
    const auto texts = BossStrandHelper::ExtractGrindTexts("<SPECIES:Crow><WANTED:theft>");
    EXPECT_EQ(texts.species + texts.wanted, "Crowtheft");
}

TEST_F(BossLookupTest, TheMapRemembersEachRegionAndType)
{
    MissionSelection::regionID = "Coast";
    EXPECT_EQ(MissionSelection::MissionType(), "rifle");
    // Writes to the setup of the region and type chosen at this moment, so the one for cash, asked
    // for next, is still empty.
    MissionSelection::ChangeSetup() = {.lastPlayable = 2, .setID = "hills"};
    MissionSelection::rawMissionType = "cash";
    EXPECT_EQ(MissionSelection::GetSetup().setID, "");
    MissionSelection::rawMissionType = "rifle";
    // Forgets the chosen set but keeps how far the player had come, as lastPlayable is still 2.
    MissionSelection::ClearTypeSelection();
    EXPECT_EQ(MissionSelection::GetSetup().setID, "");
    EXPECT_EQ(MissionSelection::GetSetup().lastPlayable, 2);
}

} // namespace
