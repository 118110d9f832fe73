#include "tests/support/ScreenPictureTest.h"

#include "engine/InBackground.h"
#include "engine/animation/Animator.h"
#include "engine/graphics/Camera.h"
#include "engine/graphics/Image.h"
#include "engine/graphics/Screen.h"
#include "engine/graphics/Texture.h"
#include "engine/web/WebRequest.h"
#include "frontend/social/foldout/MenuOverlay_SocialFoldout.h"
#include "tests/support/PictureTest.h"
#include "ui/shell/strip/MenuOverlay_TopStrip.h"
#include "ui/widgets/XUINotifyIcon.h"
#include "world/characters/SpawnViewer.h"

namespace
{

/// Badges at the top count what the server tells in its own time.
std::vector<XUINotifyIcon*> FindBadgesAtTheTop()
{
    std::vector<XUINotifyIcon*> found;
    for (XUINotifyIcon* badge : World::FindAllLoaded<XUINotifyIcon>()) {
        const SceneObject& object = badge->GetSceneObject();
        if (object.GetComponentInParent<MenuOverlay_TopStrip>() || object.GetComponentInParent<MenuOverlay_SocialFoldout>())
            found.push_back(badge);
    }
    return found;
}

/// Whoever is still to come does so in several steps, between which nothing may be on its way for a frame or two.
bool AwaitFigures()
{
    constexpr int enough = 10; // In frames.

    return AwaitThat(
        [calm = 0]() mutable {
            calm = WebRequest::IsAnyOpen() || IsWorkInBackground() ? 0 : calm + 1;
            return calm > enough;
        },
        0);
}

/// Their gestures began when they had loaded, which takes any time. Here all stand as they do in the end, at the same moment of it.
void PoseFigures()
{
    constexpr float longEnough = 30; // In seconds: until each has walked in and looked around.
    constexpr float moment = 0.25f;  // In runs.

    for (const SpawnViewer* viewer : World::FindAllLoaded<SpawnViewer>())
        for (Animator* figure : viewer->GetSceneObject().GetComponentsInChildren<Animator>()) {
            figure->Advance(longEnough);
            for (int layer = 0; layer < figure->GetLayerCount(); ++layer)
                figure->Play(0, layer, moment);
        }
}

struct StoredPictures : PictureTest {
    using PictureTest::ExpectPicture;
};

} // namespace

ScreenPictureTest::ScreenPictureTest(bool isStarted)
{
    OpenWindow();
    for (const char* file : {"ChallengeSeason.JSON", "LBEvents.JSON"}) // The map would count them down, and look different each time.
        WriteDataFile(file, "[]");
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
        ASSERT_TRUE(AwaitFigures());
        PoseFigures();
        auto& target = World::CreateAsset<RenderTexture>(width / 2, height / 2);
        std::vector<Camera*> drawn;
        for (Camera* camera : Camera::GetEnabled())
            if (!camera->target)
                drawn.push_back(camera);
        for (Camera* camera : drawn)
            camera->target = &target;
        for (XUINotifyIcon* badge : FindBadgesAtTheTop())
            badge->SetVisibility(UIElement::VisibilityType::Hidden);
        DrawFrame();
        for (XUINotifyIcon* badge : FindBadgesAtTheTop())
            badge->SetVisibility(UIElement::VisibilityType::Visible);
        StoredPictures::ExpectPicture(target.ReadPixels(), fmt::format("{}{}.png", path, height));
        for (Camera* camera : drawn)
            camera->target = nullptr;
    }
}
