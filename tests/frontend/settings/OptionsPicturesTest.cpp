/*
 * Compares three pages of the options with stored pictures, at a small and a large window size.
 * One camera is left on and draws into a texture, whose pixels are handed to the comparison.
 * Whatever differs from run to run must be replaced before drawing, as the player's ID is.
 */
#include "core/Layers.h"
#include "engine/graphics/Camera.h"
#include "engine/graphics/Image.h"
#include "engine/graphics/Screen.h"
#include "engine/graphics/Texture.h"
#include "flow/menus/MenuController.h"
#include "frontend/settings/ModalDialog_Options.h"
#include "tests/support/PictureTest.h"
#include "tests/support/ProgramTest.h"
#include "ui/render/text/UITextBlock.h"

namespace
{

// Makes the comparison public under this name, so a test with another fixture can call it.
struct StoredPictures : PictureTest {
    using PictureTest::ExpectPicture;
};

class OptionsPicturesTest : public ProgramTest
{
protected:
    OptionsPicturesTest() { OpenWindow(); }
    ~OptionsPicturesTest() override
    {
        Screen::width = 1280;
        Screen::height = 720;
    }
};

TEST_F(OptionsPicturesTest, PagesLookRight)
{
    Start();
    ASSERT_TRUE(AwaitMode(MenuModes::map));
    World::StartTask(ModalDialog_Options::Open());
    Run(0.5f);
    World::FindObject<ModalDialog_Options>()->uiTextBlockPlayerID->SetText("1a2b3c4d"); // The next run has another one.
    Camera& camera = *MenuController::GetLayerCamera(static_cast<int>(Layers::ZubUI_Confirmation));
    // Goes through a copy, because switching a camera off may change the list of enabled ones.
    for (Camera* each : std::vector(Camera::GetEnabled().begin(), Camera::GetEnabled().end()))
        each->SetEnabled(each == &camera); // Drawing takes long.
    for (const char* page : {"Settings", "Controls", "Keys"})
        for (const auto& [width, height] : {std::pair(1136, 640), std::pair(1920, 1080)}) {
            SCOPED_TRACE(fmt::format("{} {}", page, width));
            // The size comes first and gets a moment to take effect, since the button to touch may
            // lie elsewhere afterwards.
            Screen::width = width;
            Screen::height = height;
            Run(0.1f);
            Touch(fmt::format("Button: {}", page));
            Run(0.5f);
            // Half the window's size, so 1136 x 640 is drawn as 568 x 320. The file is still named
            // after the full height.
            camera.target = &World::CreateAsset<RenderTexture>(width / 2, height / 2);
            DrawFrame();
            StoredPictures::ExpectPicture(camera.target->ReadPixels(), fmt::format("frontend/settings/Options{}{}.png", page, height));
            camera.target = nullptr;
        }
}

} // namespace
