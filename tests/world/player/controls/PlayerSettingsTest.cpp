/*
 * Checks how tuning numbers become player settings and how the screen's measures are derived.
 * Screen holds static values that other tests share, so the fixture puts them back.
 */
#include "world/player/controls/PlayerSettings.h"

#include <gtest/gtest.h>

#include "engine/World.h"
#include "engine/graphics/Screen.h"
#include "tuning/MetaConsts.h"
#include "world/player/controls/ScreenInfo.h"

namespace
{

TEST(PlayerSettingsTest, TakesTheServersNumbersOnce)
{
    World::Reset();
    MetaConsts& consts = *MetaConstsManager::metaConsts;
    consts.playerSettings_baseFOV = 40;
    consts.playerSettings_aimSensitivityMouseMin = 0.2f;
    consts.playerSettings_aimSensitivityMouseMid = 1;
    consts.playerSettings_aimSensitivityMouseMax = 3;
    consts.playerSettings_pinchZoomSensitivityPadMid = 2;
    PlayerSettings settings;
    settings.Initialise();
    consts.playerSettings_baseFOV = 50;
    consts.playerSettings_aimSensitivityMouseMid = 9;
    // The second call must change nothing, though two numbers have changed since the first.
    settings.Initialise();

    EXPECT_EQ(settings.baseFOV, 40);
    const ControlSensitivity& mouse = settings.AimSensitivity(false);
    EXPECT_FLOAT_EQ(mouse.At(0), 0.2f);
    // Each half is a straight line of its own: halfway from 0.2 to 1 is 0.6, and halfway from 1 to
    // 3 is 2.
    EXPECT_FLOAT_EQ(mouse.At(0.25f), 0.6f);
    EXPECT_FLOAT_EQ(mouse.At(0.5f), 1);
    EXPECT_FLOAT_EQ(mouse.At(0.75f), 2);
    EXPECT_FLOAT_EQ(mouse.At(1), 3);
    EXPECT_FLOAT_EQ(settings.AimSensitivity(true).At(0.5f), 3.875f);
    EXPECT_FLOAT_EQ(settings.PinchZoomSensitivity(true).At(0.5f), 2);
    EXPECT_FLOAT_EQ(settings.PinchZoomSensitivity(false).At(0.5f), 1);
}

class ScreenInfoTest : public testing::Test
{
protected:
    ScreenInfoTest() { World::Reset(); }
    ~ScreenInfoTest() override { SetScreen(before.width, before.height, before.density); }

    static void SetScreen(int width, int height, float density)
    {
        Screen::width = width;
        Screen::height = height;
        Screen::density = density;
    }

private:
    // Filled before the constructor's body runs, so it holds the values from before the reset.
    const struct {
        int width = Screen::width;
        int height = Screen::height;
        float density = Screen::density;
    } before;
};

TEST_F(ScreenInfoTest, MeasuresTheScreen)
{
    SetScreen(2048, 1536, 264);
    ScreenInfo screen;
    EXPECT_EQ(screen.size, (Vector2{2048, 1536})) << "The aim is divided by it, perhaps before the first frame";
    // The diagonal is 2560 pixels, and 2560 / 264 is about 9.7.
    EXPECT_NEAR(screen.diagonalInches, 9.7f, 0.01f);
    EXPECT_TRUE(screen.sizePad);

    // A width of 0 is passed over and the last good size stays. A new ScreenInfo has none to keep,
    // but still must not start with 0, as it is a divisor.
    SetScreen(0, 1536, 264);
    screen.Update();
    EXPECT_EQ(screen.size, (Vector2{2048, 1536}));
    EXPECT_GT(ScreenInfo().size.x, 0);

    SetScreen(1000, 500, 0);
    screen.Update();
    EXPECT_EQ(screen.ooSize, (Vector2{0.001f, 0.002f}));
    EXPECT_EQ(screen.aspectRatio, 2);
    // Without a density the diagonal can't be computed, and 4 inches are assumed.
    EXPECT_EQ(screen.diagonalInches, 4);
    EXPECT_FALSE(screen.sizePad);
}

} // namespace
