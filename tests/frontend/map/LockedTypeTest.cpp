/*
 * Checks the sentence that tells the player what a locked mission type or a boss still needs. One
 * region and all the texts are put in by hand, won missions are reported as messages to the
 * profile, and DescribeLockedType has to choose the right text and fill in what remains. The world
 * is reset first, and what the loop reports as won stays for the checks after it.
 */
#include "frontend/map/LockedType.h"

#include "data/PackageFileProvider.h"
#include "engine/Json.h"
#include "engine/World.h"
#include "missions/data/MissionManager.h"
#include "player/ProfileManager.h"
#include "server/CardMessage.h"
#include "tests/support/TemporaryFolder.h"
#include "ui/text/TextManager.h"

namespace
{

TEST(LockedTypeTest, TellsWhatIsStillToBeDone)
{
    World::Reset();
    const TemporaryPackageFolder package;
    // This has to be in the cache before LoadDataBoot asks the provider for the boot data, so that
    // Coast is loaded with hills and bosses as its sets.
    Files::ReplaceInCache(package.path / "data/Campaign.JSON",
                          R"([{"regionID": "Coast", "rifleMissions": "hills", "bossMissions": "bosses"}])");
    PackageFileProvider provider("Boot");
    MissionManager::Instance()->LoadDataBoot(provider);
    const auto request = provider.Finalize();
    World::Frame(0);
    ASSERT_FALSE(request->AckResponse());
    MissionManager::Instance()->OnRegionDataLoaded("Coast", R"({"data": [
        {"UID": "hills", "missionID": "1"},
        {"UID": "bosses", "missionID": "1", "storyBossName": "Ada", "showCriteria": "missionhills_3>=1"}
    ]})");
    TextManager::Init();
    TextManager::Append({{"TX_MISSION_LockedType_rifle_Prompt", "Win <CRITERIA:2:missionhills_Total> more"},
                         {"TX_MISSION_LockedType_rifle_PromptSingular", "Win one more"},
                         {"TX_MISSION_LockedType_pistol_Prompt", "Buy a pistol"},
                         {"TX_MISSION_LockedType2_pistol_Prompt", "Find a pistol"},
                         {"TX_MISSION_LockedType_Generic", "Win some missions"},
                         {"TX_MISSION_Prompt_ProgressToBoss", "<VALUE> more with: <TYPE>"},
                         {"TX_MISSION_Prompt_ProgressToBossSingular", "One more with: <TYPE>"},
                         {"TX_WeaponType_rifle", "Rifle"}});
    // The count comes from the boss's showCriteria, missionhills_3: with none won 3 are left, with
    // two won 3 - 2 = 1 is left, and that takes the Singular texts.
    const struct {
        int won;
        const char* rifle;
        const char* boss;
    } cases[] = {{0, "Win 3 more", "3 more with: Rifle"}, {2, "Win one more", "One more with: Rifle"}};
    for (const auto& [won, rifle, boss] : cases) {
        std::string stages;
        // For two wins this gives "1": {"o": 1}, "2": {"o": 1}, with a comma only from the second
        // on. For none it stays empty, and StageData is an empty object.
        for (int i = 1; i <= won; ++i)
            stages += fmt::format(R"({}"{}": {{"o": 1}})", i > 1 ? ", " : "", i);
        ProfileManager::Instance()->HandleMessages(
            JsonValue::Members{{"CID", static_cast<int>(MetaMessageResponseID::ResponseMetaMissionStats)},
                               {"D", fmt::format(R"({{"Hash": "hills", "StageData": {{{}}}}})", stages)}});
        EXPECT_EQ(DescribeLockedType("Coast", "rifle"), rifle);
        EXPECT_EQ(DescribeLockedType("Coast", "boss"), boss);
    }
    // Coast takes the text with LockedType2 in its key, Sea, which isn't in the data, the one with
    // LockedType. A type with neither falls back to the Generic text.
    EXPECT_EQ(DescribeLockedType("Coast", "pistol"), "Find a pistol") << "It's the first region.";
    EXPECT_EQ(DescribeLockedType("Sea", "pistol"), "Buy a pistol");
    EXPECT_EQ(DescribeLockedType("Sea", "shotgun"), "Win some missions") << "It has no text of its own.";
}

} // namespace
