/*
 * Takes pictures of the story board, the line-up of bosses, the end of a region and the film, and
 * checks them by name. Each test opens its mode directly, waits for it and lets a fixed time run,
 * because these screens move and another moment gives another picture.
 */
#include "flow/menus/MenuController.h"
#include "frontend/missionflow/MenuMode_MugShot_LineUp.h"
#include "frontend/missionflow/StoryRequest.h"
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
    MenuController::TransitionToMode(MenuModes::storyBoard, StoryRequest{.key = "TX_STORY_RegionMDE_First"});
    ASSERT_TRUE(AwaitMode(MenuModes::storyBoard));
    Run(2);
    ExpectPictures("frontend/missionflow/Story");
}

TEST_F(StoryPicturesTest, BossesInALine)
{
    MenuController::TransitionToMode(MenuModes::mugShotLineUp,
                                     MenuMode_MugShot_LineUp::Story{std::make_shared<MissionInstance>("RegionMDE", "mdeBoss", "1"),
                                                                    MenuMode_MugShot_LineUp::StoryType::Win});
    ASSERT_TRUE(AwaitMode(MenuModes::mugShotLineUp));
    Run(1);
    ExpectPictures("frontend/missionflow/LineUpBeaten");
    // Five seconds in all, enough for the line to have moved from the beaten guard to the next
    // boss.
    Run(4);
    ExpectPictures("frontend/missionflow/LineUpNext");
}

TEST_F(StoryPicturesTest, TheEndOfARegion)
{
    // "2" is the last boss, so winning shows the end of the region and nobody after him.
    MenuController::TransitionToMode(MenuModes::mugShotLineUp,
                                     MenuMode_MugShot_LineUp::Story{std::make_shared<MissionInstance>("RegionMDE", "mdeBoss", "2"),
                                                                    MenuMode_MugShot_LineUp::StoryType::Win});
    ASSERT_TRUE(AwaitMode(MenuModes::mugShotLineUp));
    Run(1);
    ExpectPictures("frontend/missionflow/RegionEnd");
}

TEST_F(StoryPicturesTest, TheFilmOfARegion)
{
    MetaCard region;
    // Without this card the film would be about the first region, which has no picture.
    region.fID = "commoditySniperRgn";
    region.value = 1;
    ProfileManager::Instance()->AddCard(region);
    MenuController::TransitionToMode(MenuModes::cutsceneNewRegion);
    ASSERT_TRUE(AwaitMode(MenuModes::cutsceneNewRegion));
    // Falls within the film, which is still running after 13 seconds.
    Run(11.5f);
    ExpectPictures("frontend/missionflow/Film");
}
