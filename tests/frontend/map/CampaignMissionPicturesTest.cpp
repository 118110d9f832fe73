/*
 * Feeds changed region data in before the map shows its details, then goes straight to the mission
 * screen and hands it to ExpectPictures.
 */
#include "engine/Files.h"
#include "flow/menus/MenuController.h"
#include "frontend/map/MenuMode_Map.h"
#include "missions/data/MissionManager.h"
#include "tests/support/ScreenPictureTest.h"

namespace
{

using CampaignMissionPicturesTest = ScreenPictureTest;

} // namespace

/// His rifle isn't good enough, and a boss waits at the end.
TEST_F(CampaignMissionPicturesTest, TheMissionsUpToTheLastOne)
{
    std::string region = Files::Read("sample/data/RegionMDE.JSON").value();
    // Each searched text has to stand in the sample word for word, as replace throws
    // std::out_of_range when find returns npos.
    const auto replace = [&](std::string_view old, std::string_view text) { region.replace(region.find(old), old.size(), text); };
    // The longer list asks for 120 damage and a range of 200 besides the type.
    replace(R"("minWeaponSpec6": ["Type:rifle"])", R"("minWeaponSpec6": ["Type:rifle", "Damage:120", "Range:200"])");
    replace(R"("storyFail": "TX_STORY_RegionMDE_Escaped")", R"("storyBossImage": "materials/bosses/Foreman")");
    MissionManager::Instance()->OnRegionDataLoaded("RegionMDE", R"({"data": )" + region + "}");

    ASSERT_TRUE(AwaitThat([] { return MenuMode_Map::GetInstance()->GetShownDetails() != nullptr; }));
    MenuController::TransitionToMode(MenuModes::campaignMission);
    ASSERT_TRUE(AwaitMode(MenuModes::campaignMission));
    ExpectPictures("frontend/map/CampaignMission");
}
