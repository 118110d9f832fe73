#include "tests/support/ScreenPictureTest.h"

#include "engine/InBackground.h"
#include "engine/graphics/Camera.h"
#include "engine/graphics/Image.h"
#include "engine/graphics/Screen.h"
#include "engine/graphics/Texture.h"
#include "engine/web/WebRequest.h"
#include "tests/support/PictureTest.h"

namespace
{

struct StoredPictures : PictureTest {
    using PictureTest::ExpectPicture;
};

} // namespace

ScreenPictureTest::ScreenPictureTest(bool isStarted)
{
    OpenWindow();
    WriteDataFile("ChallengeSeason.JSON", "[]"); // The map would count it down, and look different each time.
    if (!isStarted)
        return;
    Start();
    EXPECT_TRUE(AwaitMode(MenuModes::map));
}

ScreenPictureTest::~ScreenPictureTest()
{
    SetScreen(1280, 720);
}

void ScreenPictureTest::SetScreen(int width, int height)
{
    Screen::width = width;
    Screen::height = height;
}

void ScreenPictureTest::ExpectPictures(const std::string& path)
{
    for (const auto& [width, height] : {std::pair(1136, 640), std::pair(1920, 1080)}) {
        SCOPED_TRACE(fmt::format("{} {}", path, width));
        SetScreen(width, height);
        Run(0.1f);
        ASSERT_TRUE(AwaitThat([] { return !WebRequest::IsAnyOpen() && !IsWorkInBackground(); }));
        auto& target = World::CreateAsset<RenderTexture>(width / 2, height / 2);
        std::vector<Camera*> drawn;
        for (Camera* camera : Camera::GetEnabled())
            if (!camera->target)
                drawn.push_back(camera);
        for (Camera* camera : drawn)
            camera->target = &target;
        DrawFrame();
        StoredPictures::ExpectPicture(target.ReadPixels(), fmt::format("{}{}.png", path, height));
        for (Camera* camera : drawn)
            camera->target = nullptr;
    }
}
