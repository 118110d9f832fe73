/*
 * Checks in the running game which options a player's menu offers and that the chosen one acts on
 * the right player, and how a row of crowns lays itself out and explains itself when touched. The
 * fixture boots to the map and captures the log. Two options made here join those of the game;
 * their callbacks append to a shared string that the menu test reads at the end.
 */
#include "frontend/social/PlayerMenu.h"

#include "cards/kinds/MiscCardDefinition.h"
#include "engine/Assets.h"
#include "engine/Log.h"
#include "flow/menus/MenuController.h"
#include "frontend/social/ModalDialog_Crowns.h"
#include "frontend/social/XUIPanelCrowns.h"
#include "player/ProfileManager.h"
#include "tests/support/ProgramTest.h"
#include "ui/framework/panels/UIGrid.h"
#include "ui/framework/panels/UIStackPanel.h"
#include "ui/render/UIImage.h"
#include "ui/shell/dialogs/ModalDialog_ToolTip.h"

namespace
{

Global<std::string> heard;

// In another order than they are shown.
const PlayerMenuOption gift(
    PlayerMenuOption::Place::Gift, "Test gift", [](const PlayerMenuSubject& who) { return who.role == 77; },
    [](PlayerMenuSubject who) { *heard += "gift for " + who.name; });
// Neither option is named again below: making them is enough for ListPlayerMenu to offer them. A
// role of 77 meets both conditions, 78 just this one.
const PlayerMenuOption invite(
    PlayerMenuOption::Place::Invite, "Test invitation", [](const PlayerMenuSubject& who) { return who.role >= 77; },
    [](PlayerMenuSubject who) { *heard += "invitation for " + who.name; });

/// Lists with players on the map.
class PlayerMenuTest : public ProgramTest
{
protected:
    // EXPECT is used because ASSERT returns from its function, which a constructor doesn't allow.
    PlayerMenuTest()
    {
        Start();
        EXPECT_TRUE(AwaitMode(MenuModes::map));
    }
    static std::string GetOptions(const std::vector<ModalDialog_PopupMenu::Option>& options)
    {
        std::string texts;
        for (const auto& option : options)
            if (option.text.starts_with("Test") || option.text == "Own") // Features of the game have theirs.
                texts += option.text + ", ";
        return texts;
    }

    // As a member it is made before the constructor's body runs, so the log of the boot is
    // captured too.
    const LogCapture log;
};

} // namespace

TEST_F(PlayerMenuTest, HasWhatFeaturesOfferForThatPlayer)
{
    PlayerMenuSubject who{.player = MetaID("someone"), .name = "Ines", .role = 77};
    EXPECT_EQ(GetOptions(ListPlayerMenu(who)), "Test invitation, Test gift, ");
    EXPECT_EQ(GetOptions(ListPlayerMenu({.player = MetaID("someone"), .role = 78})), "Test invitation, ");
    EXPECT_FALSE(HasPlayerMenu({.player = ProfileManager::Instance()->GetAnalID(), .role = 77})) << "himself";

    UIElement& row = World::FindSceneObject("Element: Region Bar")->RequireComponent<UIElement>();
    ShowPlayerMenu(who, row, row, {{.text = "Own"}});
    // The gift must still go to Ines below, so the open menu has to keep a subject of its own.
    who.name = "Somebody else"; // The row shows another one by now.
    Run(0.4f);
    const auto* menu = World::FindObject<ModalDialog_PopupMenu>();
    ASSERT_TRUE(menu);
    EXPECT_EQ(GetOptions(menu->payload.optionList), "Own, Test invitation, Test gift, ");
    Touch(menu->uiGridOptionsLayout->GetChildren().back()->GetSceneObject());
    Run(0.4f);
    EXPECT_EQ(*heard, "gift for Ines");
    EXPECT_EQ(log.Count(LogLevel::Error), 0) << log.lines.back().second;
}

TEST_F(PlayerMenuTest, CrownsExplainThemselves)
{
    const auto* canvas = World::FindSceneObject("Element: Region Bar")->GetTransform().GetParent();
    auto& row =
        Widget::Make<XUIPanelCrowns>(*Assets::Load<SceneObject>("templates/players/Crowns.json"), canvas->GetSceneObject().GetTransform());
    row.GetSceneObject().RequireComponent<UIElement>().SetZIndex(100);
    const auto getPlaces = [&] {
        std::string places;
        for (const UIImage* image : row.imageSlots)
            if (image->GetVisibility() == UIElement::VisibilityType::Visible)
                places += fmt::format("{} ", image->GetMargin().left);
        return places;
    };
    EXPECT_EQ(getPlaces(), "");
    // A crown is 30 wide and the row at most 90. Up to three stand 30 apart; with more, the steps
    // shrink so that the last still starts at 60: 60 / 3 = 20 for four, 60 / 4 = 15 for five.
    row.widthCrown = 30;
    row.widthMaximum = 90;
    for (const char* places : {"0 ", "0 30 ", "0 30 60 ", "0 20 40 60 ", "0 15 30 45 60 ", "0 15 30 45 60 "}) {
        // One crown for each space in the text, and one more if the row already looks like that.
        // So the repeated last entry gives six crowns, which must look the same as five.
        const auto count = std::size_t(std::ranges::count(std::string_view(places), ' ')) + (getPlaces() == places);
        row.Populate(std::vector<CrownItem>(count), DialogLayout::RightItem);
        EXPECT_EQ(getPlaces(), places);
    }

    row.ShowCrowns(GetCrowns(std::uint64_t(1)));
    Run(0.1f);
    Touch(row.GetSceneObject());
    Run(0.4f);
    EXPECT_TRUE(World::FindObject<ModalDialog_ToolTip>());
    Press(KeyCode::Escape);
    Run(0.4f);
    // The value 1 gave a tool tip; 3 stands for two crowns, which open the dialog instead.
    row.ShowCrowns(GetCrowns(std::uint64_t(3)));
    Run(0.1f);
    Touch(row.GetSceneObject());
    Run(0.4f);
    const auto* dialog = World::FindObject<ModalDialog_Crowns>();
    ASSERT_TRUE(dialog);
    EXPECT_EQ(dialog->uiStackPanelCrowns->GetChildren().size(), 2u);
    Press(KeyCode::Escape);
    Run(0.4f);
    EXPECT_FALSE(World::FindObject<ModalDialog_Crowns>());
    EXPECT_EQ(log.Count(LogLevel::Error), 0) << log.lines.back().second;
}
