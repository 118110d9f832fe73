/*
 * Checks the margin that UIDeviceBorder sets from the screen's cutouts, its orientation and the
 * adjustments asked for. Each case builds an interface of its own in the matching shape, sets the
 * screen, and compares the margin after a frame with the expected one.
 */
#include "ui/render/UIDeviceBorder.h"

#include "tests/ui/framework/Interface.h"
#include "ui/framework/input/InputManager.h"

TEST(UIDeviceBorderTest, KeepsClearOfNotchAndCorners)
{
    using enum ScreenOrientation;
    using enum UIDeviceBorder::NotchLocation;
    struct Case {
        const char* name;
        ScreenOrientation orientation;
        RectOffset cutouts;
        UIDeviceBorder::NotchLocation notch;
        UIDeviceBorder::AdjustmentInformation adjustment;
        RectOffset margin;
    };
    // Margins are half the pixels of a cutout: 88 gives 44 and 102 gives 51. A corner takes 66,
    // scaled by its percentage: 50 gives 33, less than the notch's 44, and 10 gives 6 without the
    // fraction. Where both apply to a side, the larger one counts and they aren't added.
    const Case cases[] = {
        {"nothing is cut out", LandscapeLeft, {}, Top, {.notch = true, .cornerLeft = true, .cornerTop = true}, {}},
        {"the notch is larger than the corner",
         LandscapeLeft,
         {.left = 88},
         Top,
         {.notch = true, .cornerLeft = true, .cornerPercentage = 50},
         {.left = 44}},
        {"the corner is larger than the notch", LandscapeRight, {.right = 88}, Top, {.notch = true, .cornerRight = true}, {.right = 66}},
        {"the notch below",
         Portrait,
         {.bottom = 102},
         Bottom,
         {.notch = true, .cornerTop = true, .cornerPercentage = 10},
         {.top = 6, .bottom = 51}},
        {"upside down", PortraitUpsideDown, {.bottom = 102}, Top, {.notch = true}, {.bottom = 51}},
        {"only at other sides", Portrait, {.left = 88}, Top, {.notch = true, .cornerTop = true}, {}},
    };
    for (const Case& each : cases) {
        SCOPED_TRACE(each.name);
        const bool isWide = each.orientation == LandscapeLeft || each.orientation == LandscapeRight;
        const Interface ui(isWide ? 2436 : 1125, isWide ? 1125 : 2436); // HD.
        Screen::orientation = each.orientation;
        Screen::cutouts = each.cutouts;
        Zub::InputManager::Create();
        auto& border = UIElement::Create<UIDeviceBorder>(ui.root);
        border.SetMargin({1, 2, 3, 4});
        World::Frame(0.1f);
        // Without adjustments the margin set by hand stays; with them it is replaced, even by
        // zeros.
        EXPECT_EQ(border.GetMargin(), (RectOffset{1, 2, 3, 4})) << "Nobody asked for another one.";
        border.layoutInformation[0].notchLocation = each.notch;
        border.adjustmentInformation = {each.adjustment};
        World::Frame(0.1f);
        EXPECT_EQ(border.GetMargin(), each.margin);
    }
    // These values are static and would otherwise reach the tests that run later.
    Screen::orientation = Unknown;
    Screen::cutouts = {};
}
