#include "engine/graphics/Camera.h"
#include "engine/graphics/Image.h"
#include "engine/graphics/Screen.h"
#include "engine/graphics/Texture.h"
#include "engine/graphics/Window.h"
#include "flow/menus/MenuController.h"
#include "frontend/missionflow/MenuMode_MugShot_LineUp.h"
#include "frontend/missionflow/MenuMode_StoryBoard.h"
#include "missions/play/MissionInstance.h"
#include "player/MetaCard.h"
#include "player/ProfileManager.h"
#include "tests/support/PictureTest.h"
#include "tests/support/ProgramTest.h"

namespace
{

struct StoredPictures : PictureTest {
    using PictureTest::ExpectPicture;
};

class StoryPicturesTest : public ProgramTest
{
protected:
    StoryPicturesTest()
    {
        if (!Window::IsOpen())
            Window::Open("Test", 160, 96, Window::Place::Offscreen);
        Start();
        EXPECT_TRUE(AwaitMode(MenuModes::map));
    }
    ~StoryPicturesTest() override { SetScreen(1280, 720); }

    static void SetScreen(int width, int height)
    {
        Screen::width = width;
        Screen::height = height;
    }

    /// The whole screen on a small device and on a large one, as it is after so many seconds, half as large.
    static void ExpectPictures(const std::string& name)
    {
        for (const auto& [width, height] : {std::pair(1136, 640), std::pair(1920, 1080)}) {
            SCOPED_TRACE(fmt::format("{} {}", name, width));
            SetScreen(width, height);
            Run(0.1f);
            auto& target = World::CreateAsset<RenderTexture>(width / 2, height / 2);
            std::vector<Camera*> drawn;
            for (Camera* camera : Camera::GetEnabled())
                if (!camera->target)
                    drawn.push_back(camera);
            for (Camera* camera : drawn)
                camera->target = &target;
            World::Frame(0);
            StoredPictures::ExpectPicture(target.ReadPixels(), fmt::format("frontend/missionflow/{}{}.png", name, height));
            for (Camera* camera : drawn)
                camera->target = nullptr;
        }
    }
};

} // namespace

TEST_F(StoryPicturesTest, AStory)
{
    MenuMode_StoryBoard::SetStory("TX_STORY_RegionMDE_First", MenuMode_StoryBoard::StoryType::Intro);
    MenuController::TransitionToMode(MenuModes::storyBoard);
    ASSERT_TRUE(AwaitMode(MenuModes::storyBoard));
    Run(2);
    ExpectPictures("Story");
}

TEST_F(StoryPicturesTest, BossesInALine)
{
    MenuMode_MugShot_LineUp::SetStory(std::make_shared<MissionInstance>("RegionMDE", "mdeBoss", "1"),
                                      MenuMode_MugShot_LineUp::StoryType::Win);
    MenuController::TransitionToMode(MenuModes::mugShotLineUp);
    ASSERT_TRUE(AwaitMode(MenuModes::mugShotLineUp));
    Run(1);
    ExpectPictures("LineUpBeaten");
    Run(4);
    ExpectPictures("LineUpNext");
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
    ExpectPictures("Film");
}
