/*
 * Follows the way from the map to a mission's loading screen and compares three stops with stored
 * pictures. At each stop ExpectPictures waits until nothing is loading, then draws the same moment
 * at two screen sizes into a texture. Whatever moves or is chosen by chance has to be stopped
 * before, or the pictures would differ from run to run.
 */
#include "engine/InBackground.h"
#include "engine/graphics/Camera.h"
#include "engine/graphics/Image.h"
#include "engine/graphics/Screen.h"
#include "engine/graphics/Texture.h"
#include "engine/graphics/Window.h"
#include "engine/web/WebRequest.h"
#include "flow/FlowServices.h"
#include "frontend/map/MenuMode_Map.h"
#include "frontend/map/XUIMapPin.h"
#include "frontend/map/XUIPanelMissionLoadingScreen.h"
#include "tests/support/PictureTest.h"
#include "tests/support/ProgramTest.h"
#include "ui/framework/motion/UIMotions.h"
#include "ui/widgets/XUIButtonHelper.h"

namespace
{

// The using declaration makes the comparison callable from outside, as the fixture below derives
// from ProgramTest and not from PictureTest.
struct StoredPictures : PictureTest {
    using PictureTest::ExpectPicture;
};

class MapPicturesTest : public ProgramTest
{
protected:
    MapPicturesTest()
    {
        // The window may already be open from an earlier test. Its size doesn't matter for the
        // pictures, which are drawn into a texture.
        if (!Window::IsOpen())
            Window::Open("Test", 160, 96, Window::Place::Offscreen);
        SetScreen(1136, 640);
    }
    // The size is static, so it is put back for the tests that follow.
    ~MapPicturesTest() override { SetScreen(1280, 720); }

    static void SetScreen(int width, int height)
    {
        Screen::width = width;
        Screen::height = height;
    }

    /// On a small screen and on a large one, half as large.
    static void ExpectPictures(const std::string& name)
    {
        ASSERT_TRUE(AwaitThat([] { return !WebRequest::IsAnyOpen() && !IsWorkInBackground(); }));
        for (const auto& [width, height] : {std::pair(1136, 640), std::pair(1920, 1080)}) {
            SCOPED_TRACE(fmt::format("{} {}", name, width));
            SetScreen(width, height);
            // Gives the interface time to arrange itself for the new size.
            Run(0.2f);
            auto& target = World::CreateAsset<RenderTexture>(width / 2, height / 2);
            for (Camera* camera : Camera::GetEnabled())
                camera->target = &target;
            // A frame of no length draws without moving anything on.
            World::Frame(0);
            // The height tells the two pictures apart: MapDetails640.png is 568 by 320 pixels,
            // MapDetails1080.png 960 by 540.
            StoredPictures::ExpectPicture(target.ReadPixels(), fmt::format("program/pictures/{}{}.png", name, height));
            for (Camera* camera : Camera::GetEnabled())
                camera->target = nullptr;
        }
    }
};

TEST_F(MapPicturesTest, TheWayToAMissionLooksRight)
{
    Start();
    ASSERT_TRUE(AwaitMode(MenuModes::map));
    const MenuMode_Map& map = *MenuMode_Map::GetInstance();
    ASSERT_TRUE(AwaitThat([&] { return map.GetShownDetails() != nullptr; }));
    Run(3);
    const XUIMapPin& pin = *World::FindSceneObject("Pin Canvas")->GetComponentInChildren<XUIMapPin>();
    pin.uiRotate3D->GetSceneObject().SetActive(false); // It never stands still.
    ExpectPictures("MapDetails");
    Touch("Button: Ground");
    Run(0.5f);
    ExpectPictures("Map");

    auto& screen = *World::FindSceneObject("UIRoot:Map")->GetComponentInChildren<XUIPanelMissionLoadingScreen>(true);
    // With one name left, the loading screen has no choice, and its picture stays the same.
    screen.loadingScreenNames_Campaign.resize(1);
    (*FlowServices::checkAndSetStoryDone)("TX_STORY_RegionMDE_First"); // It would come before the mission.
    Touch(pin.button->GetSceneObject());
    Run(0.5f);
    Touch("Button: Continue");
    // Once the button can be used, the loading screen has come to its last state.
    ASSERT_TRUE(AwaitThat([&] { return screen.buttonOverlayContinue->IsEnabled(); }));
    ExpectPictures("MapLoading");
}

} // namespace
