/*
 * Feeds short lists of missions through RegionMissions::Read and checks what the records look like
 * once they are resolved. The helper wraps each list in the expected outer object and supplies a
 * campaign that says which set is for rifles, for cash and for duels. The tests cover what a
 * mission takes over from the one before it, which input is rejected as a whole, and how ranges of
 * earlier missions are expanded.
 */
#include "missions/data/RegionMissions.h"

#include "cards/CardCatalogue.h"
#include "cards/kinds/WeaponPartCardDefinition.h"
#include "engine/Json.h"
#include "missions/data/MetaMissionData.h"
#include "missions/data/MissionWeaponSpec.h"
#include "player/MetaMissions.h"

namespace
{

// The doubled braces are fmt's escapes for single ones, so the missions end up inside {"data":
// [...]}. The set names given here are the UIDs that the tests must use to get a mission type.
RegionMissions Read(std::string_view missions)
{
    const MetaCampaignData campaign{.region = 2, .rifleMissions = "hills", .cashMissions = "fields", .pvpMission = "duel"};
    return RegionMissions::Read(fmt::format(R"({{"data": [{}]}})", missions), &campaign, CardCatalogue());
}

TEST(RegionMissionsTest, AMissionHasFromTheOneBeforeWhatItLacks)
{
    const RegionMissions region = Read(R"(
        {"UID": "hills", "missionID": "1", "missionScene": "Hill", "costsb": ["commodityEnergy:2"], "headShotReward": "commodityCash:5",
         "recWeaponSpec6": ["Type:rifle", "Damage:37.9", "Zoom:2"], "missionAudioEventMap": ["Alert:Drums"]},
        {"missionID": "2", "missionScene": null, "recWeaponSpec6": ["Zoom:4"], "missionVars": ["enemyHealth:80"]},
        {"UID": "fields", "missionID": "1", "costsb": [], "recWeaponSpec6": ["Type:pistol"]},
        {"UID": "duel", "missionID": "1"})");
    // The second record has no UID and so belongs to "hills". Its null scene counts as missing and
    // becomes "Hill", while costs, reward and audio events come from mission 1 as well.
    const RegionMissions::Mission second = region.Find("hills", "2");
    ASSERT_TRUE(second);
    EXPECT_EQ(second->missionScene + second->costsb.at(0) + second->headShotReward, "HillcommodityEnergy:2commodityCash:5");
    EXPECT_EQ(*second->resolvedMissionAudioEventMap.TryGet("Alert"), "Drums");
    const auto weapon = second->resolvedRecommendedSpec;
    // Specs are merged stat by stat: the damage of 37.9 is from mission 1, but a zoom of 3 fails
    // against mission 2's own 4.
    EXPECT_TRUE(weapon->CompareStat(WeaponStatID::Damage, 37.9f) && !weapon->CompareStat(WeaponStatID::Zoom, 3));
    EXPECT_EQ(weapon->region, 3);
    // Mission 1 states no enemyHealth and gets its recommended damage of 37.9 without the
    // fraction; mission 2 states 80 and keeps it.
    EXPECT_EQ(region.Find("hills", "1")->resolvedMissionVariables.Var("enemyHealth"), 37);
    EXPECT_EQ(second->resolvedMissionVariables.Var("enemyHealth"), 80);

    const RegionMissions::Mission cash = region.Find("fields", "1");
    // An empty list counts as given, so no costs are taken over from "hills".
    EXPECT_TRUE(cash->costsb.empty());
    EXPECT_EQ(cash->resolvedMissionType, "cash");
    EXPECT_EQ(cash->resolvedRecommendedSpec->GetStat(WeaponStatID::Damage), 0) << "Other weapons have other numbers.";
    EXPECT_TRUE(region.Find("duel", "1")->isPVP);
}

TEST(RegionMissionsTest, AFaultyFileIsNoRegion)
{
    // In the second case the later record takes the UID "hills" from the one before, so mission 1
    // of that set would exist twice.
    for (const char* missions : {R"({"UID": "hills"})", R"({"UID": "hills", "missionID": "1"}, {"missionID": "1"})", "7",
                                 R"({"missionID": "1", "missionAudioEventMap": ["Alert"]})", R"({"missionID": "1", "costsb": 3})"})
        EXPECT_THROW(Read(missions), JsonError) << missions;
}

TEST(RegionMissionsTest, NoRangeOfMissionsIsLongerThanItsSet)
{
    const RegionMissions region = Read(
        R"({"UID": "hills", "missionID": "1"}, {"missionID": "2"}, {"missionID": "3", "prevMissions": ["hills:1:2000000000", "fields:4"]})");
    // The range from 1 to 2000000000 stops at the set's third mission, which keeps the list from
    // growing to billions of names. "fields:4" is passed on as it stands, although no such mission
    // was read.
    EXPECT_EQ(region.GetPrevMissions(*region.Find("hills", "3")), (std::vector<std::string>{"hills:1", "hills:2", "hills:3", "fields:4"}));
}

} // namespace
