/*
 * Runs the program in German and expects DescribeTextFaults to return an empty string wherever the
 * first two tests stop. They accept the GDPR dialog to get to the map, then go from there through
 * menu modes, options pages and dialogs, checking what they reach at two window sizes. The last
 * test stays at the GDPR dialog and spoils texts on purpose, so that an empty answer elsewhere
 * means something. The window size lives in static fields of Screen, which these tests change and
 * the fixture sets back.
 */
#include "devtools/TextFaults.h"
#include "cards/kinds/WeaponPartCardDefinition.h"
#include "core/EnumHelper.h"
#include "engine/graphics/Screen.h"
#include "flow/menus/MenuController.h"
#include "frontend/map/ModalDialog_NewWeaponRequired.h"
#include "frontend/map/ModalDialog_RegionCardUnlocks.h"
#include "frontend/rewards/ModalDialog_Consumables.h"
#include "frontend/settings/ModalDialog_Options.h"
#include "frontend/settings/XUIPanelSettings.h"
#include "tests/support/DeviceLocale.h"
#include "tests/support/ProgramTest.h"
#include "ui/framework/panels/UIGrid.h"
#include "ui/framework/root/UIRoot.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/shell/GDPRDialog.h"
#include "ui/shell/dialogs/ModalDialog_ContentDownload.h"
#include "ui/shell/dialogs/ModalDialog_RenamePlayer.h"
#include "ui/widgets/buttons/XUIButtonSecondaryA.h"

namespace
{

/// German texts are among the longest.
class TextFaultsTest : public ProgramTest
{
protected:
    // Screen's size is static and outlives the fixture, so the next test would otherwise start
    // with whatever size was set last.
    ~TextFaultsTest() override { SetScreen(1280, 720); }

    static void SetScreen(int width, int height)
    {
        Screen::width = width;
        Screen::height = height;
    }

    static void CheckWindows()
    {
        // The wide window comes second, so the loop leaves 1280 x 720 behind and the touches that
        // follow find the usual layout.
        for (const auto& [width, height] : {std::pair(700, 700), std::pair(1280, 720)}) {
            SCOPED_TRACE(fmt::format("{} x {}", width, height));
            SetScreen(width, height);
            // The new size has to go through some frames before the texts are laid out for it.
            Run(0.5f);
            EXPECT_EQ(DescribeTextFaults(), "");
        }
    }

    // As a member it is set up before the test body calls Start, so the program already starts in
    // German.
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
    for (const MenuModes mode : {map, loadout, perks, squad, armory, campaignMission, sampleCards}) {
        // Accepting the dialog leads to the map without help, so the first lap just waits for it.
        if (mode != map)
            MenuController::TransitionToMode(mode);
        ASSERT_TRUE(AwaitMode(mode));
        SCOPED_TRACE(EnumHelper::EnumName(mode));
        CheckWindows();
    }

    // The task isn't awaited here; the run below gives it the frames it needs before the panel is
    // looked up.
    World::StartTask(ModalDialog_Options::Open());
    Run(1);
    const XUIPanelSettings& panel = *World::FindObject<XUIPanelSettings>();
    for (const XUIButtonSecondaryA* page : {panel.buttonSettings.Get(), panel.buttonControls.Get(), panel.buttonKeys.Get(),
                                            panel.buttonPrivacy.Get(), panel.buttonCommunity.Get(), panel.buttonSupport.Get()}) {
        SCOPED_TRACE(page->GetSceneObject().GetName());
        Touch(page->GetSceneObject());
        CheckWindows();
    }
}

TEST_F(TextFaultsTest, SoDoesEachDialog)
{
    Start();
    ASSERT_TRUE(AwaitThat(&GDPRDialog::IsActive));
    Run(0.1f);
    Touch("Button: Accept");
    ASSERT_TRUE(AwaitMode(MenuModes::map));
    Run(1);
    // The lambdas capture nothing, so they turn into plain function pointers and the arguments
    // stay inside them.
    const std::pair<const char*, void (*)()> dialogs[] = {
        {"name", [] { ModalDialog_RenamePlayer::Show({}); }},
        {"download", [] { ModalDialog_ContentDownload::Show({"range"}, {}); }},
        {"perks", [] { ModalDialog_RegionCardUnlocks::Show(0); }},
        {"consumables", [] { ModalDialog_Consumables::Open(); }},
        {"weapons",
         [] {
             World::StartTask(ModalDialog_NewWeaponRequired::Ask({.weaponType = "rifle",
                                                                  .statID = WeaponStatID::Damage,
                                                                  .statValue = 250,
                                                                  .left = {.weaponID = "weaponRifleSparrow"},
                                                                  .right = {.weaponID = "weaponRifleHeavy", .splitRatio = 1.3f}}));
         }},
    };
    for (const auto& [name, show] : dialogs) {
        SCOPED_TRACE(name);
        show();
        Run(1);
        // Without this, a dialog that didn't open would pass unnoticed, as just the map would be
        // examined.
        ASSERT_TRUE(World::FindObject<ModalDialogPrefabBase>());
        CheckWindows();
        Press(KeyCode::Escape);
        // The old dialog must be gone before the next lap, whose own search could otherwise find
        // it and take it for the new one.
        ASSERT_TRUE(AwaitThat([] { return !World::FindObject<ModalDialogPrefabBase>(); }));
    }
}

TEST_F(TextFaultsTest, TellsWhatCannotBeRead)
{
    Start();
    ASSERT_TRUE(AwaitThat(&GDPRDialog::IsActive));
    GDPRDialog& dialog = *World::FindObject<GDPRDialog>();
    // A single word without spaces offers no place between words where the line could break.
    dialog.uiTextBlockTitle->SetText("Donaudampfschifffahrtsgesellschaftskapitänskajütentürschlossschlüssel");
    Run(0.1f);
    // Looking for the start of the word is enough, so the rest of the report's wording may change.
    EXPECT_NE(DescribeTextFaults().find("Donau"), std::string::npos);

    dialog.uiTextBlockTitle->SetText("");
    auto& window = UIElement::Create<UIGrid>(dialog.GetSceneObject().GetComponentInChildren<UIRoot>(true)->GetChild());
    window.SetHorizontalAlignment(UIElement::HorizontalAlignmentType::Center);
    window.SetVerticalAlignment(UIElement::VerticalAlignmentType::Center);
    // The second fault comes from a parent: the text block is 600 wide, but the window around it
    // clips at 120, so at most a fifth of the block can show.
    window.SetWidth(120);
    window.SetHeight(40);
    window.SetClipContents(true);
    auto& text = UIElement::Create<UITextBlock>(&window);
    text.SetWidth(600);
    text.SetFontStyle(dialog.uiTextBlockTitle->GetFontStyle());
    text.SetText("Nobody can read this line to its end.");
    Run(0.5f);
    EXPECT_NE(DescribeTextFaults().find("Nobody"), std::string::npos);
}

} // namespace
