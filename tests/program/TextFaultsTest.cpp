/*
 * Walks through the consent dialog, the main screens and the pages of the options dialog in
 * German, and expects DescribeTextFaults to return an empty text at two window sizes. A last test
 * puts in a title that can't fit and expects it to be reported, which gives the empty results
 * their meaning. The language belongs to the fixture, while the window size is shared static
 * state.
 */
#include "devtools/TextFaults.h"
#include "core/EnumHelper.h"
#include "engine/graphics/Screen.h"
#include "flow/menus/MenuController.h"
#include "frontend/settings/ModalDialog_Options.h"
#include "frontend/settings/XUIPanelSettings.h"
#include "tests/support/DeviceLocale.h"
#include "tests/support/ProgramTest.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/shell/GDPRDialog.h"
#include "ui/widgets/buttons/XUIButtonSecondaryA.h"

namespace
{

/// German texts are among the longest.
class TextFaultsTest : public ProgramTest
{
protected:
    // The screen size outlives the test, so it is put back even when a check fails halfway.
    ~TextFaultsTest() override { SetScreen(1280, 720); }

    static void SetScreen(int width, int height)
    {
        Screen::width = width;
        Screen::height = height;
    }

    // Set up with the fixture, before a test calls Start, so the boot already meets the German
    // locale.
    const DeviceLocale locale{"de_DE"};
};

TEST_F(TextFaultsTest, EachScreenHoldsGermanTextsInEachWindow)
{
    using enum MenuModes;
    Start();
    ASSERT_TRUE(AwaitThat(&GDPRDialog::IsActive));
    Run(0.1f);
    EXPECT_EQ(DescribeTextFaults(), "");
    Touch("Button: Accept");
    const auto checkWindows = [] {
        // The wide size comes last, so each following touch or transition begins at 1280 x 720.
        for (const auto& [width, height] : {std::pair(700, 700), std::pair(1280, 720)}) {
            SCOPED_TRACE(fmt::format("{} x {}", width, height));
            SetScreen(width, height);
            Run(0.5f);
            EXPECT_EQ(DescribeTextFaults(), "");
        }
    };
    for (const MenuModes mode : {map, loadout, perks, squad, armory, campaignMission, challenge, challenge_B}) {
        // Accepting the dialog already leads to the map, so there is only the wait.
        if (mode != map)
            MenuController::TransitionToMode(mode);
        ASSERT_TRUE(AwaitMode(mode));
        SCOPED_TRACE(EnumHelper::EnumName(mode));
        checkWindows();
    }

    World::StartTask(ModalDialog_Options::Open());
    // The dialog opens in a task and needs frames before its panel can be found.
    Run(1);
    const XUIPanelSettings& panel = *World::FindObject<XUIPanelSettings>();
    for (const XUIButtonSecondaryA* page : {panel.buttonSettings.Get(), panel.buttonControls.Get(), panel.buttonKeys.Get(),
                                            panel.buttonPrivacy.Get(), panel.buttonCommunity.Get(), panel.buttonSupport.Get()}) {
        SCOPED_TRACE(page->GetSceneObject().GetName());
        Touch(page->GetSceneObject());
        checkWindows();
    }
}

TEST_F(TextFaultsTest, TellsWhatCannotBeRead)
{
    Start();
    ASSERT_TRUE(AwaitThat(&GDPRDialog::IsActive));
    GDPRDialog& dialog = *World::FindObject<GDPRDialog>();
    // A single long word offers no space to break the line at.
    dialog.uiTextBlockTitle->SetText("Donaudampfschifffahrtsgesellschaftskapitänskajütentürschlossschlüssel");
    Run(0.1f);
    EXPECT_NE(DescribeTextFaults().find("Donau"), std::string::npos);
}

} // namespace
