/*
 * Draws the game's interface over a plain colour at two screen sizes and compares each result with
 * its stored picture. For each size the UI camera and the game camera are pointed at a new
 * texture, one frame is drawn into it, and both then get the UI camera's earlier target.
 */
#include "tests/support/HUDPictures.h"

#include "engine/World.h"
#include "engine/graphics/Camera.h"
#include "engine/graphics/Image.h"
#include "engine/graphics/Screen.h"
#include "engine/graphics/Texture.h"
#include "flow/menus/MenuController.h"
#include "tests/support/PictureTest.h"
#include "tests/support/ProgramTest.h"
#include "ui/render/UIMeshSpawner.h"

namespace
{

// The using declarations make protected static members public, so that a free function can call
// them.
struct StoredPictures : PictureTest {
    using PictureTest::ExpectPicture;
};
struct Program : ProgramTest {
    using ProgramTest::DrawFrame;
    using ProgramTest::Run;
};

} // namespace

void ExpectHUDPictures(const std::string& path)
{
    const int widthBefore = Screen::width, heightBefore = Screen::height;
    for (const auto& [width, height] : {std::pair(1136, 640), std::pair(1920, 1080)}) {
        SCOPED_TRACE(fmt::format("{} {}", path, width));
        Screen::width = width;
        Screen::height = height;
        // About five frames pass at the new size before the cameras are redirected.
        Program::Run(0.1f);
        Camera& camera = *MenuController::MainUICamera();
        const Ref<RenderTexture> target = camera.target;
        const auto flags = std::exchange(camera.clearFlags, Camera::ClearFlags::SolidColor);
        camera.backgroundColor = {0.3f, 0.4f, 0.5f, 1};
        camera.target = &World::CreateAsset<RenderTexture>(width / 2, height / 2);
        (*UIMeshSpawner::gameCamera)->target = camera.target; // Points find their place by its pixels.
        Program::DrawFrame();
        // The name takes the screen's height, not the texture's: 1136 x 640 is stored as
        // "...640.png", which is 568 x 320 pixels.
        StoredPictures::ExpectPicture(camera.target->ReadPixels(), fmt::format("{}{}.png", path, height));
        camera.target = (*UIMeshSpawner::gameCamera)->target = target;
        camera.clearFlags = flags;
    }
    Screen::width = widthBefore;
    Screen::height = heightBefore;
}
