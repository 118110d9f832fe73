#include "flow/menus/MenuController.h"
#include "frontend/missionflow/MenuMode_MugShot_LineUp.h"
#include "frontend/missionflow/MenuMode_StoryBoard.h"
#include "missions/play/MissionInstance.h"
#include "player/MetaCard.h"
#include "player/ProfileManager.h"
#include "tests/support/ScreenPictureTest.h"

namespace
{

class StoryPicturesTest : public ScreenPictureTest
{
};

} // namespace

TEST_F(StoryPicturesTest, AStory)
{
    MenuMode_StoryBoard::SetStory("TX_STORY_RegionMDE_First", MenuMode_StoryBoard::StoryType::Intro);
    MenuController::TransitionToMode(MenuModes::storyBoard);
    ASSERT_TRUE(AwaitMode(MenuModes::storyBoard));
    Run(2);
    ExpectPictures("frontend/missionflow/Story");
}

TEST_F(StoryPicturesTest, BossesInALine)
{
    MenuMode_MugShot_LineUp::SetStory(std::make_shared<MissionInstance>("RegionMDE", "mdeBoss", "1"),
                                      MenuMode_MugShot_LineUp::StoryType::Win);
    MenuController::TransitionToMode(MenuModes::mugShotLineUp);
    ASSERT_TRUE(AwaitMode(MenuModes::mugShotLineUp));
    Run(1);
    ExpectPictures("frontend/missionflow/LineUpBeaten");
    Run(4);
    ExpectPictures("frontend/missionflow/LineUpNext");
}

TEST_F(StoryPicturesTest, TheFilmOfARegion)
{
    MetaCard region;
    region.fID = "commoditySniperRgn";
    region.value = 1;
    ProfileManager::Instance()->AddCard(region);
    MenuController::TransitionToMode(MenuModes::cutsceneNewRegion);
    ASSERT_TRUE(AwaitMode(MenuModes::cutsceneNewRegion));
    Run(11.5f);
    ExpectPictures("frontend/missionflow/Film");
}
