#include "flow/menus/MenuController.h"
#include "frontend/map/MenuMode_Map.h"
#include "tests/support/ScreenPictureTest.h"

namespace
{

using CampaignMissionPicturesTest = ScreenPictureTest;

} // namespace

TEST_F(CampaignMissionPicturesTest, TheMissionsUpToTheLastOne)
{
    ASSERT_TRUE(AwaitThat([] { return MenuMode_Map::GetInstance()->GetShownDetails() != nullptr; }));
    MenuController::TransitionToMode(MenuModes::campaignMission);
    ASSERT_TRUE(AwaitMode(MenuModes::campaignMission));
    for (int i = 0; i < 30; ++i)
        World::Frame(0.1f);
    ExpectPictures("frontend/map/CampaignMission");
}
