/*
 * Shows a GearMarker in front of a game camera and checks its layout and its clicks. The
 * constructor hands the marker both cameras and a place in the world, which puts it over the
 * middle of the screen. Each test then calls Show with the texts, reads the marker's elements
 * directly and touches the screen where its buttons lie.
 */
#include "frontend/loadout/GearMarker.h"

#include "tests/ui/widgets/WidgetScreen.h"
#include "ui/framework/panels/UIGrid.h"
#include "ui/render/UIBorder.h"
#include "ui/render/UIImage.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/widgets/XUIButtonHelper.h"

using enum UIElement::VisibilityType;

namespace
{

/// The marker floats over the middle of a screen of 1136 by 640 pixels.
class GearMarkerTest : public testing::Test, protected WidgetScreen
{
protected:
    GearMarkerTest()
    {
        auto& camera = SceneObject::Create("Game Camera").AddComponent<Camera>();
        marker.SetGameCamera(&camera);
        marker.SetUICamera(root->GetCameraUI());
        marker.SetWorldPosition({0, 0, 10});
        marker.uiRootMarker->SetCameraUI(root->GetCameraUI());
    }

    // Made before the constructor's body runs, which already uses it.
    GearMarker& marker = Widget::Make<GearMarker>(*Assets::Load<SceneObject>("templates/loadout/GearMarker.json"),
                                                  SceneObject::Create("Scene").GetTransform());
};

TEST_F(GearMarkerTest, ItsLineReachesTheEdgeWhateverItTells)
{
    marker.Show({.header = "Head", .footer = "Helmet", .rarity = "Rare"});
    World::Frame(0.1f);
    World::Frame(0.1f);
    EXPECT_TRUE(marker.uiBorderRarity->GetVisibility() == Visible && marker.uiBorderWeaponRarity->GetVisibility() == Collapsed);
    // Half the screen is 568 pixels wide, so the line is stretched to 268, its offset is 158 and
    // the button is 383 wide.
    EXPECT_EQ(marker.uiGridStretch->GetScale().x, 568 - 210 - 90);
    EXPECT_EQ(marker.uiGridOffsetter->GetOffset(), (Vector2{568 - 210 - 200, 36}));
    EXPECT_EQ(marker.buttonRectAction->GetUI()->GetWidth(), 568 - 210 + 25);
    // Set before Show, as the offset is expected on the other side without another frame: -(568 -
    // 240 - 200) = -128. The weapon's rarity sprite makes the weapon border take the place of the
    // plain one.
    marker.isLeftAligned = true;
    marker.Show({.header = "Rifle", .rarity = "Epic", .weaponRaritySprite = "Pennant"});
    EXPECT_TRUE(marker.uiBorderRarity->GetVisibility() == Collapsed && marker.uiBorderWeaponRarity->GetVisibility() == Visible);
    EXPECT_EQ(marker.uiTextBlockWeaponRarity->GetText(), "Epic");
    EXPECT_EQ(marker.uiGridOffsetter->GetOffset(), (Vector2{-(568 - 240 - 200), 36}));
}

TEST_F(GearMarkerTest, EitherButtonClicksUntilItsGroupIsHidden)
{
    int clicks = 0;
    marker.WhenClicked(Bind([&clicks] { ++clicks; }));
    marker.Show({});
    World::Frame(0.1f);
    World::Frame(0.1f);
    Press(middle);
    EXPECT_EQ(marker.uiImageOuterCircle->GetScale().x, 0.7f);
    Lift(middle);
    EXPECT_EQ(marker.uiImageOuterCircle->GetScale().x, 1);
    EXPECT_EQ(clicks, 1);
    // This point lies away from the circle, on the second button, which must call the same
    // handler.
    Tap(middle + Vector2{200, 30});
    EXPECT_EQ(clicks, 2);

    marker.SetGroupAlpha(0, 0.5f);
    EXPECT_EQ(marker.uiTextBlockHeader->GetFontColour().a, 0.5f);
    // Runs a frame before the tap, so that a change of the group has taken effect, and returns the
    // new clicks alone.
    const auto countTaps = [&] {
        World::Frame(0.1f);
        const int before = clicks;
        Tap(middle);
        return clicks - before;
    };
    marker.EnableGroupButtons(0, false);
    EXPECT_EQ(countTaps(), 0);
    marker.SetGroupVisibility(0, Collapsed);
    // Enabling the buttons of a collapsed group must not make them clickable. They count again
    // once the group is visible.
    marker.EnableGroupButtons(0, true);
    EXPECT_EQ(countTaps(), 0);
    marker.SetGroupVisibility(0, Visible);
    EXPECT_EQ(countTaps(), 1);
    // Nothing is expected of a group with this number, except that the calls return.
    marker.SetGroupAlpha(7, 0);
    marker.SetGroupVisibility(7, Visible);
    marker.EnableGroupButtons(7, false);
}

} // namespace
