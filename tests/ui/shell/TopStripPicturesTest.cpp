/*
 * Compares the top strip in three views with stored pictures, at two screen sizes. The test first
 * turns off the map's own interface and the other cameras, then sets up one view after another on
 * the same strip. ExpectPictures draws each of them into a texture and keeps the upper part, so
 * the size of the real window doesn't matter.
 */
#include "engine/graphics/Camera.h"
#include "engine/graphics/Image.h"
#include "engine/graphics/Screen.h"
#include "engine/graphics/Texture.h"
#include "flow/menus/MenuController.h"
#include "tests/support/PictureTest.h"
#include "tests/support/ProgramTest.h"
#include "ui/shell/strip/MenuOverlay_TopStrip.h"

namespace
{

// The using declaration makes ExpectPicture public here, so a fixture that derives from
// ProgramTest can call it too.
struct StoredPictures : PictureTest {
    using PictureTest::ExpectPicture;
};

/// The upper part of the menus, drawn into a texture, as the window of the tests is small.
class TopStripPicturesTest : public ProgramTest
{
protected:
    TopStripPicturesTest() { OpenWindow(); }
    ~TopStripPicturesTest() override { SetScreen(1280, 720); }

    static void SetScreen(int width, int height)
    {
        Screen::width = width;
        Screen::height = height;
    }

    /// On a small screen and on a large one: the upper tenth, half as large.
    static void ExpectPictures(const std::string& name)
    {
        Camera& camera = *MenuController::MainUICamera();
        for (const auto& [width, height] : {std::pair(1136, 640), std::pair(1920, 1080)}) {
            SCOPED_TRACE(fmt::format("{} {}", name, width));
            SetScreen(width, height);
            Run(0.1f);
            // Half of 1136 x 640 is 568 x 320, and half of 1920 x 1080 is 960 x 540.
            camera.target = &World::CreateAsset<RenderTexture>(width / 2, height / 2);
            DrawFrame();
            Image picture = camera.target->ReadPixels();
            picture.height /= 10;
            // The rows run from the bottom up, so the top of the screen is at the end. With four
            // values per pixel, a texture of 568 x 320 keeps its last 32 rows, 4 * 568 * 32 =
            // 72704 values.
            picture.pixels.erase(picture.pixels.begin(), picture.pixels.end() - std::ptrdiff_t(4) * picture.width * picture.height);
            StoredPictures::ExpectPicture(picture, fmt::format("ui/shell/Strip{}{}.png", name, height));
        }
        camera.target = nullptr;
    }
};

TEST_F(TopStripPicturesTest, ViewsLookRight)
{
    Start();
    ASSERT_TRUE(AwaitMode(MenuModes::map));
    MenuController::EnableModeUIRoot(MenuModes::map, false); // Which reaches up to the strip.
    // The list is copied first, as turning cameras off can change the one that GetEnabled returns.
    for (Camera* camera : std::vector(Camera::GetEnabled().begin(), Camera::GetEnabled().end()))
        camera->SetEnabled(camera == MenuController::MainUICamera()); // Drawing takes long.
    MenuOverlay_TopStrip& strip = *MenuOverlay_TopStrip::GetInstance();
    ExpectPictures("Overview");
    strip.ShowBackButton("Back");
    strip.SetupView(MenuOverlay_TopStrip::View::Campaign);
    strip.SetupTitle("test", {.text = "Missions"});
    ExpectPictures("Campaign");
    strip.SetupView(MenuOverlay_TopStrip::View::Title);
    strip.SetupTitle("test", {.text = "Cards", .usesState = true});
    strip.PopulateTitleState("test", "34 cards");
    ExpectPictures("Title");
}

} // namespace
