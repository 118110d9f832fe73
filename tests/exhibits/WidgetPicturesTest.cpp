/*
 * Compares the pages of the widget gallery with stored pictures. For each page it selects the tab,
 * stops what would look different from run to run, waits until loading is over and then draws a
 * single frame into a texture. The camera stays off in between, so the picture must be read right
 * after that frame.
 */
#include "engine/InBackground.h"
#include "engine/graphics/Camera.h"
#include "engine/graphics/Image.h"
#include "engine/graphics/Screen.h"
#include "engine/graphics/Texture.h"
#include "engine/web/WebRequest.h"
#include "exhibits/widgets/GalleryPages.h"
#include "exhibits/widgets/GalleryPlayers.h"
#include "tests/support/PictureTest.h"
#include "tests/support/ProgramTest.h"
#include "ui/render/UIImage.h"
#include "ui/widgets/motion/XUIRosette.h"
#include "ui/widgets/options/XUICountdown.h"
#include "ui/widgets/options/XUITabBar.h"
#include "ui/widgets/players/XUIProfileIcon.h"

namespace
{

// Makes ExpectPicture callable from a test whose fixture isn't a PictureTest.
struct StoredPictures : PictureTest {
    using PictureTest::ExpectPicture;
};

/// The gallery, drawn into a texture, as the window of the tests is small.
class WidgetPicturesTest : public ProgramTest
{
protected:
    WidgetPicturesTest()
    {
        OpenWindow();
        // Set before a test starts the gallery, so that its pages are laid out for this size.
        Screen::width = 1136;
        Screen::height = 640;
    }
    // The size is shared by the whole program, so later tests would otherwise run with the one
    // from above.
    ~WidgetPicturesTest() override
    {
        Screen::width = 1280;
        Screen::height = 720;
    }
};

/// Without what moves all the time.
TEST_F(WidgetPicturesTest, PagesLookRight)
{
    Start("Widgets");
    ASSERT_TRUE(AwaitThat([] { return World::FindObject<XUITabBar>() && World::FindObject<XUIPanelPageBase>(); }));
    auto& tabs = World::FindSceneObject("Tab Bar: Pages")->RequireComponent<XUITabBar>();
    tabs.GetSceneObject().RequireComponent<UIElement>().SetVisibility(UIElement::VisibilityType::Hidden); // Their number grows.
    Camera& camera = *Camera::GetMain();
    // Half the screen: 1136 / 2 by 640 / 2 gives pictures of 568 by 320.
    camera.target = &World::CreateAsset<RenderTexture>(Screen::width / 2, Screen::height / 2);
    for (const char* page : {"Buttons", "Options", "Bars", "Motion", "Panels", "Large panels", "Pictures", "Cards", "Thumbnails",
                             "Large cards", "Stats", "Players", "Weapons", "Headquarters", "Missions", "Prices"}) {
        SCOPED_TRACE(page);
        camera.SetEnabled(false); // Drawing takes long.
        // Pages are found by name, so their order may change. An unknown name gives the number
        // behind the last tab, and the wait below then fails.
        tabs.SelectTab(int(std::ranges::find(tabs.buttonNames, page) - tabs.buttonNames.begin()), false);
        ASSERT_TRUE(AwaitThat([&] { return World::FindObject<XUIPanelPageBase>()->GetName() == page; }));
        if (auto* bars = World::FindObject<GalleryPageBars>())
            bars->countdown->GetSceneObject().SetActive(false);
        // Only the last rosette is told to stop turning by itself.
        if (auto* motion = World::FindObject<GalleryPageMotion>())
            motion->rosettes.back()->AutoAnimate(false);
        // Gives movements that end by themselves 1.5 seconds to do so.
        Run(1.5f);
        if (auto* players = World::FindObject<GalleryPagePlayers>())
            ASSERT_TRUE(AwaitThat([&] {
                return std::ranges::all_of(players->profileIcons, [](const XUIProfileIcon* each) {
                    return each->uiImageIcon->GetVisibility() == UIElement::VisibilityType::Visible;
                });
            }));
        // A picture still on its way from the web or being decoded would make the result depend on
        // timing.
        ASSERT_TRUE(AwaitThat([] { return !WebRequest::IsAnyOpen() && !IsWorkInBackground(); }));
        camera.SetEnabled(true);
        DrawFrame();
        StoredPictures::ExpectPicture(camera.target->ReadPixels(), fmt::format("exhibits/Gallery{}.png", page));
    }
}

} // namespace
