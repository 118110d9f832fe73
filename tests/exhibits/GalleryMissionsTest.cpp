/*
 * Tests the card of a mission on the "Missions" page: the figure that belongs to it, its texts and
 * colours, and its growth to full size. ShowPage changes pages through the tab bar, and GetCard
 * and GetPose read what is there at that moment. Figures stand in places shared through
 * CharacterViewers, which a card must give back when its page goes. Loading and typing take time,
 * so the tests wait for a condition before they look.
 */
#include "exhibits/widgets/GalleryMissions.h"

#include "ai/brain/AIBrain.h"
#include "engine/Log.h"
#include "engine/animation/Animator.h"
#include "engine/graphics/Camera.h"
#include "flow/menus/CharacterViewers.h"
#include "frontend/map/XUIPanelMissionGlobeMission.h"
#include "frontend/map/XUIPanelMissionObjective.h"
#include "frontend/map/XUIPanelMissionOpponent.h"
#include "missions/data/MissionManager.h"
#include "missions/play/MissionEvent.h"
#include "missions/play/MissionInstance.h"
#include "tests/support/ProgramTest.h"
#include "ui/framework/controls/UIButton.h"
#include "ui/framework/viewport/UIViewport3D.h"
#include "ui/render/UIBorder.h"
#include "ui/render/UIImage.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/render/text/UITextTyper.h"
#include "ui/widgets/XUIButtonHelper.h"
#include "ui/widgets/options/XUITabBar.h"
#include "world/characters/SpawnViewer.h"
#include "world/characters/animation/AnimationConstants.h"

namespace
{

class GalleryMissionsTest : public ProgramTest
{
protected:
    GalleryMissionsTest()
    {
        Start("Widgets");
        EXPECT_TRUE(AwaitThat([] { return World::FindObject<XUITabBar>() && World::FindObject<XUIPanelPageBase>(); }));
        ShowPage("Missions");
    }
    // Runs after the test's body, so an error logged anywhere in it fails the test.
    ~GalleryMissionsTest() override { EXPECT_EQ(log.Count(LogLevel::Error), 0) << log.lines.back().second; }

    static void ShowPage(const std::string& name)
    {
        auto& tabs = World::FindSceneObject("Tab Bar: Pages")->RequireComponent<XUITabBar>();
        tabs.SelectTab(int(std::ranges::find(tabs.buttonNames, name) - tabs.buttonNames.begin()), false);
        EXPECT_TRUE(AwaitThat([&] { return World::FindObject<XUIPanelPageBase>()->GetName() == name; }));
        Run(0.1f);
    }
    // Looked up at each call, because another page may have come and gone since the last.
    static XUIPanelMissionGlobeMission& GetCard() { return *World::FindObject<GalleryPageMissions>()->card; }
    static bool AwaitFigure()
    {
        return AwaitThat([] { return GetCard().uiParallaxViewport->GetVisibility() == UIElement::VisibilityType::Visible; });
    }
    /// Of who stands in the first place for figures. 0 if nobody does.
    static int GetPose()
    {
        // Needs at least one viewer in the place; a viewer without a brain gives 0.
        AIBrain* brain = CharacterViewers::Instance()->SpawnViewerCollection(0).front()->RequireComponent<SpawnViewer>().Brain();
        return brain ? int(brain->OwnerAnim()->GetNumber(AnimationConstants::animVAR_poseSelect)) : 0;
    }

    // Made before the constructor's body runs, so it also catches what Start logs.
    const LogCapture log;
};

TEST_F(GalleryMissionsTest, TheLeaderStandsAsHisWeaponWantsItAndGoesWithTheCard)
{
    const std::string region = GetCard().GetRegionID();
    // One kind of mission and the poses its leader may take; "mdeCash", for instance, passes with
    // 7 or 8 and fails with 1.
    struct Case {
        const char* set;
        std::vector<int> poses;
    };
    for (const auto& [set, poses] : {Case{"mdeRifle", {1, 2}}, Case{"mdeBoss", {1, 2}}, Case{"mdeCash", {7, 8}}}) {
        SCOPED_TRACE(set);
        const MissionInstance mission(region, set, "1");
        GetCard().SpawnCharacters(mission);
        ASSERT_TRUE(AwaitFigure());
        const int pose = GetPose();
        EXPECT_TRUE(std::ranges::count(poses, pose)) << pose;
        // Spawned again from the same mission, he must take the same one of the two poses, so the
        // choice can't be left to chance.
        GetCard().SpawnCharacters(mission);
        ASSERT_TRUE(AwaitFigure());
        EXPECT_EQ(GetPose(), pose) << "It's always the same.";
    }

    for (int i = 0; i < 8; ++i) { // Faster than he can be loaded.
        Touch("Button: Next");
        // On rounds 0, 3 and 6 the page goes away while a figure may still be loading; on the
        // others ShowPage("Missions") finds it already there.
        if (i % 3 == 0)
            ShowPage("Buttons");
        ShowPage("Missions");
    }
    ShowPage("Buttons");
    Run(1);
    EXPECT_EQ(GetPose(), 0);
    CharacterViewers& places = *CharacterViewers::Instance();
    // Getting 0, 1 and 2 in order shows that no place was kept by a card that has gone. The test
    // now holds them itself and must release them at the end.
    for (int place = 0; place < 3; ++place)
        EXPECT_EQ(places.AllocateSpawnViewerCollection(), place) << "All are free again.";

    ShowPage("Missions"); // Now none is.
    Run(1);
    // With the places taken, the card must do without a figure but still show its mission.
    EXPECT_EQ(GetPose(), 0);
    EXPECT_FALSE(GetCard().GetMissionID().empty());
    for (int place = 0; place < 3; ++place)
        places.ReleaseSpawnViewerCollection(place);
}

TEST_F(GalleryMissionsTest, AMissionForCashTellsWhoIsWantedAndIsPaleUntilItCanBePlayed)
{
    const MissionInstance mission(GetCard().GetRegionID(), "mdeCash", "1");
    for (const bool isPlayable : {true, false, true}) { // The picture stays the same.
        GetCard().Populate(mission, isPlayable);
        Run(0.1f);
        // White leaves a picture's colours as they are, so another colour means pale. The second
        // true checks that the paleness is taken back.
        EXPECT_EQ(GetCard().uiImageBackground->GetVertexColour() == Color::white, isPlayable);
    }
    EXPECT_EQ(GetCard().uiTextBlockObjectiveInfo->GetText(), "Magpies, in pairs\nWanted for everything that shines");
}

TEST_F(GalleryMissionsTest, ACardHasTextsOfItsOwnAndMayTypeThem)
{
    const auto isTyping = [](const UITextBlock* text) { return text->GetSceneObject().RequireComponent<UITextTyper>().IsTyping(); };
    XUIPanelMissionGlobeMission& card = GetCard();
    card.Populate(MissionInstance(card.GetRegionID(), "mdeRifle", "1"), true, true);
    // GetText gives the whole text at once, although the typing has just been asked for.
    EXPECT_EQ(card.uiTextBlockObjectiveInfo->GetText(), "Five thieves, and none of them expecting you.");
    EXPECT_TRUE(AwaitThat([&] { return isTyping(card.uiTextBlockTitle); }));

    XUIPanelMissionObjective& row = *card.missionObjectiveUIs[0];
    row.Populate("Hit five", {"commodityCash:100"}, false, {.useTeleTyper = true});
    // While the row is being typed its icon is still transparent; it comes to full alpha later.
    EXPECT_EQ(row.uiImageCommodity->GetVertexColour().a, 0);
    EXPECT_FALSE(row.uiBorderStrikeThrough->GetIsVisibleInHierarchy());
    EXPECT_TRUE(AwaitThat([&] { return row.uiImageCommodity->GetVertexColour().a == 1; }));
    // Populated again as done and without typing, the same row must show the line through it at
    // once.
    row.Populate("Hit five", {"commodityCash:100"}, true);
    EXPECT_TRUE(row.uiBorderStrikeThrough->GetIsVisibleInHierarchy());

    const XUIPanelMissionOpponent* opponent = XUIPanelMissionOpponent::Create(card.uiElementObjectives->GetTransform());
    ASSERT_TRUE(opponent);
    opponent->Populate("Mila", "", Color::white, true);
    EXPECT_TRUE(AwaitThat([&] { return isTyping(opponent->uiTextBlockTitle); }));
    EXPECT_FALSE(opponent->uiTextBlockScore->GetIsVisibleInHierarchy());

    MissionInstance night(card.GetRegionID(), "mdeNight", "1");
    // An event with nothing set is enough to put the event's info in place of the title.
    night.event = std::make_shared<MissionEvent>();
    card.Populate(night, true);
    EXPECT_EQ(card.uiTextBlockObjectiveTitle->GetText(), "Night watch");
    EXPECT_TRUE(card.uiElementEventInfo->GetIsVisibleInHierarchy() && !card.uiTextBlockTitle->GetIsVisibleInHierarchy());
}

TEST_F(GalleryMissionsTest, ACardGrowsUntilATouchShrinksIt)
{
    const auto getSize = [] {
        // Gives the layout time to follow, and counts towards the growth: the first size after the
        // touch is taken at least 0.3 seconds into it, the full one at least 0.9.
        Run(0.1f);
        const Size size = GetCard().GetUI().GetRenderSize();
        return Vector2{size.width, size.height};
    };
    const Vector2 small = getSize();
    Touch("Button: Enlarge");
    Run(0.2f);
    EXPECT_GT(getSize().x, small.x);
    Run(0.5f);
    const Vector2 full = getSize();
    EXPECT_GT(full.y, 639); // It keeps its proportions, and may reach beyond one pair of edges.
    EXPECT_GT(full.x, 1100);
    const Vector3 middle = Camera::GetMain()->WorldToViewport(GetCard().GetUI().GetTransform().GetPosition());
    EXPECT_NEAR(middle.x, 0.5f, 0.01f);
    EXPECT_NEAR(middle.y, 0.5f, 0.01f);

    const std::string mission = GetCard().GetMissionID();
    Touch("Button: Next"); // The card lies over it.
    EXPECT_EQ(GetCard().GetMissionID(), mission);
    EXPECT_EQ(getSize(), small);
    int filled = 0;
    // No frame passes between these two calls and the check, so both callbacks must have run by
    // the time the second call returns.
    GetCard().ScaleToFill(false, Bind([&] { ++filled; }));
    GetCard().ScaleToFill(true, Bind([&] { ++filled; }));
    EXPECT_EQ(filled, 2) << "Nobody waits for the rest of the growth.";
    EXPECT_EQ(getSize(), full);
    GetCard().Shutdown();
    EXPECT_EQ(getSize(), small);
}

} // namespace
