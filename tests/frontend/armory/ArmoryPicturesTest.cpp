/*
 * Compares the armory's views of a weapon, a part and the skins with stored pictures.
 * ExpectPictures waits until no request or background work is open, then sets a screen size, lets
 * the screen come to rest, draws one frame into a texture and passes its pixels, halved by Shrink,
 * to the comparison. The rest must be awaited after the size is set, as the layout has to settle
 * at that size.
 */
#include "engine/InBackground.h"
#include "engine/Time.h"
#include "engine/graphics/Camera.h"
#include "engine/graphics/Image.h"
#include "engine/graphics/Screen.h"
#include "engine/graphics/Texture.h"
#include "engine/web/WebRequest.h"
#include "flow/menus/MenuController.h"
#include "frontend/armory/MenuMode_Armory.h"
#include "tests/support/PictureTest.h"
#include "tests/support/ProgramTest.h"

namespace
{

// The using makes ExpectPicture public here, so that the fixture below can call it without
// deriving from PictureTest.
struct StoredPictures : PictureTest {
    using PictureTest::ExpectPicture;
};

class ArmoryPicturesTest : public ProgramTest
{
protected:
    ArmoryPicturesTest() { OpenWindow(); }
    // The screen's size is static and would otherwise stay changed for the tests that follow.
    ~ArmoryPicturesTest() override { SetScreen(1280, 720); }

    static void SetScreen(int width, int height)
    {
        Screen::width = width;
        Screen::height = height;
    }
    /// All has come to rest then, but for what blinks once in two seconds.
    static void AwaitRest()
    {
        constexpr float step = 0.1f;
        // At least 20 steps, or 2 s, and then on until the time modulo 2 lies between 0.2 and 0.8,
        // so that what blinks is always caught in the same phase. At 7.3 s the remainder is 1.3,
        // and it waits until about 8.2 s.
        for (int i = 0; i < 20 || std::fmod(Time::time, 2.0) > 0.8 || std::fmod(Time::time, 2.0) < 0.2; ++i)
            World::Frame(step);
    }
    /// Half as large.
    static Image Shrink(const Image& image)
    {
        Image small{.width = image.width / 2, .height = image.height / 2};
        for (int y = 0; y < small.height; ++y)
            for (int x = 0; x < small.width; ++x)
                for (int channel = 0; channel < 4; ++channel) {
                    const auto get = [&](int right, int down) {
                        return image.pixels[static_cast<std::size_t>(((2 * y + down) * image.width + 2 * x + right) * 4 + channel)];
                    };
                    // The mean of a block of two by two pixels, for each channel by itself. The
                    // sum is an int, so four times 255 makes 1020 without overflow and 255 again
                    // after the division.
                    small.pixels.push_back(static_cast<std::uint8_t>((get(0, 0) + get(1, 0) + get(0, 1) + get(1, 1)) / 4));
                }
        return small;
    }
    /// On a small screen and on a large one. The marks follow the weapon, so they are drawn in full size.
    static void ExpectPictures(const std::string& name)
    {
        ASSERT_TRUE(AwaitThat([] { return !WebRequest::IsAnyOpen() && !IsWorkInBackground(); }));
        for (const auto& [width, height] : {std::pair(1136, 640), std::pair(1920, 1080)}) {
            SCOPED_TRACE(fmt::format("{} {}", name, width));
            SetScreen(width, height);
            AwaitRest();
            auto& target = World::CreateAsset<RenderTexture>(width, height);
            for (Camera* camera : Camera::GetEnabled())
                camera->target = &target;
            DrawFrame();
            // Named after the screen's height, though the picture is half of it: Armory640.png
            // holds 568 by 320 pixels.
            StoredPictures::ExpectPicture(Shrink(target.ReadPixels()), fmt::format("frontend/armory/{}{}.png", name, height));
            for (Camera* camera : Camera::GetEnabled())
                camera->target = nullptr;
        }
    }
};

TEST_F(ArmoryPicturesTest, AWeaponItsPartsAndItsSkinsLookRight)
{
    Start();
    ASSERT_TRUE(AwaitMode(MenuModes::map));
    MenuController::TransitionToMode(MenuModes::armory);
    ASSERT_TRUE(AwaitMode(MenuModes::armory));
    ExpectPictures("Armory");
    MenuMode_Armory::GetInstance()->ShowPart("barrel");
    ExpectPictures("ArmoryPart");
    MenuMode_Armory::GetInstance()->ShowPanel(ArmoryPanel::Skins);
    ExpectPictures("ArmorySkins");
}

} // namespace
