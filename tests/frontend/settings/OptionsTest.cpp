/*
 * Works through the options dialogs row by row and checks that choices reach the settings, the
 * server, the disk and the mission. ReadRows and ChangeRows treat the rows by their kind, so a
 * test can change whole pages and compare them without naming each option. A page has to be
 * showing before its rows are touched, so the tests go from page to page with the panel's buttons.
 * Panels belong to their dialog and are fetched again after it has been closed. Errors in the log
 * must match the number of refusals that a test says it has caused.
 */
#include "core/Hashes.h"
#include "data/ZubClipboard.h"
#include "engine/Log.h"
#include "engine/NumberText.h"
#include "engine/graphics/Camera.h"
#include "engine/input/Input.h"
#include "engine/platform/Application.h"
#include "engine/platform/Preferences.h"
#include "flow/boot/BootSettings.h"
#include "flow/menus/MenuController.h"
#include "flow/sessions/PauseManager.h"
#include "frontend/settings/ModalDialog_InGameOptions.h"
#include "frontend/settings/ModalDialog_Notifications.h"
#include "frontend/settings/ModalDialog_Options.h"
#include "frontend/settings/Page_Community.h"
#include "frontend/settings/Page_Controls.h"
#include "frontend/settings/Page_Keys.h"
#include "frontend/settings/Page_Privacy.h"
#include "frontend/settings/Page_Settings.h"
#include "frontend/settings/Page_Support.h"
#include "frontend/settings/XUIPanelSettings.h"
#include "platform/NotificationConsent.h"
#include "platform/OptionsHelpers.h"
#include "platform/SettingsManager.h"
#include "player/Profile.h"
#include "player/ProfileManager.h"
#include "server/BundleVersion.h"
#include "tests/support/MissionTest.h"
#include "tuning/MetaConsts.h"
#include "ui/framework/panels/UIGrid.h"
#include "ui/framework/panels/UIStackPanel.h"
#include "ui/framework/root/UIRoot.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/shell/dialogs/ModalDialog_GenericConfirmation.h"
#include "ui/shell/strip/MenuOverlay_TopStrip.h"
#include "ui/text/LanguageManager.h"
#include "ui/widgets/XUIButtonHelper.h"
#include "ui/widgets/buttons/XUIButtonSecondaryA.h"
#include "ui/widgets/options/XUIOptionPanelButton.h"
#include "ui/widgets/options/XUIOptionPanelButtonRibbon.h"
#include "ui/widgets/options/XUIOptionPanelCyclic.h"
#include "ui/widgets/options/XUIOptionPanelRadioButton.h"
#include "ui/widgets/options/XUIOptionPanelSlider.h"
#include "ui/widgets/options/XUIOptionPanelText.h"
#include "ui/widgets/options/XUIOptionPanelToggle.h"
#include "ui/widgets/options/XUISliderHelper.h"

namespace
{

/// The player of a phone that feels how firm he presses, with all rights there are.
class OptionsTest : public MissionTest
{
protected:
    // Errors are compared with an exact number, so a refusal that isn't logged fails the test just
    // as an unexpected error does.
    ~OptionsTest() override { EXPECT_EQ(log.Count(LogLevel::Error), refusals) << log.lines.back().second; }

    // Must run before the dialog opens, as pages choose their rows when they come up.
    static void AllowAll()
    {
        BootSettings::Instance()->supportGdpr = true;
        // Sets one bit and keeps the other rights.
        MetaConstsManager::metaConsts->permit0F |= 1 << static_cast<int>(MetaUserPermitIndex::SetAvailability);
        Input::touchPressureSupported = true;
    }
    static const XUIPanelSettings& GetPanel() { return *World::FindObject<XUIPanelSettings>(); }
    // The panel it returns lives as long as the dialog. After Close it has to be fetched again.
    static const XUIPanelSettings& OpenFromMenus()
    {
        AllowAll();
        Touch(MenuOverlay_TopStrip::GetInstance()->buttonSettings->GetSceneObject());
        EXPECT_TRUE(AwaitThat([] { return World::FindObject<ModalDialog_Options>() != nullptr; }));
        Run(0.5f);
        return GetPanel();
    }
    static void Close()
    {
        Press(KeyCode::Escape);
        Run(0.5f);
    }
    // Touches a button and waits until no answer from the server is pending, so the next step sees
    // the outcome. This overload would hide the inherited one for keys, hence the
    // using-declaration after it.
    static void Press(const Component& button)
    {
        Touch(button.GetSceneObject());
        EXPECT_TRUE(AwaitThat([] { return !UIHelper::IsWaitingForServer(); }));
        Run(0.1f);
    }
    using MissionTest::Press;

    // Pulls the puck 90 pixels to the right, with a stop at 30, and lets go there. Rightwards
    // means a higher value, which a later test relies on.
    static void Drag(const XUISliderHelper& slider)
    {
        const UIElement& puck = *slider.uiGridLayoutPuck;
        const Vector3 middle = puck.GetRoot()->GetActiveCamera()->WorldToScreen(puck.GetTransform().GetPosition());
        for (const auto& [phase, way] : {std::pair(TouchPhase::Began, 0.f), std::pair(TouchPhase::Moved, 30.f),
                                         std::pair(TouchPhase::Moved, 90.f), std::pair(TouchPhase::Ended, 90.f)}) {
            Input::Send(::Touch{.fingerId = 1, .position = {middle.x + way, middle.y}, .phase = phase});
            World::Frame(0.01f);
        }
    }

    /// Those of the dialog's pages that can be seen, each with what it says now.
    static Map<std::string, std::string> ReadRows()
    {
        const XUIPanelSettings& panel = GetPanel();
        // The settings page comes last, so it is the one showing when this returns. Callers use
        // that and change its rows without pressing its button.
        for (const auto& button : {panel.buttonControls, panel.buttonPrivacy, panel.buttonSettings})
            Press(*button); // Each page chooses its rows when it comes up.
        Map<std::string, std::string> values;
        for (XUIOptionPanelBase* row : panel.GetSceneObject().GetComponentsInChildren<XUIOptionPanelBase>(true)) {
            // The entry is made before the kind is known, so a row without a value to read, such
            // as a button, stays in the map with an empty text.
            std::string& value = values[row->GetSceneObject().GetName()];
            if (row->GetVisibility() != UIElement::VisibilityType::Visible)
                value = "hidden";
            else if (const auto* toggle = CastTo<XUIOptionPanelToggle>(row))
                value = toggle->GetActiveState() ? "on" : "off";
            else if (const auto* cyclic = CastTo<XUIOptionPanelCyclic>(row))
                value = ToText(cyclic->GetActiveIndex());
            else if (const auto* slider = CastTo<XUIOptionPanelSlider>(row))
                value = ToText(slider->GetActiveValue());
        }
        return values;
    }
    /// The next value of each row on the page that shows.
    static void ChangeRows(const SettingsPage& page)
    {
        // Rows are collected once, but whether one shows is asked when its turn comes. A row that
        // an earlier choice has hidden is thus skipped.
        for (XUIOptionPanelBase* row : page.GetSceneObject().GetComponentsInChildren<XUIOptionPanelBase>(true)) {
            SCOPED_TRACE(row->GetSceneObject().GetName());
            if (row->GetVisibility() != UIElement::VisibilityType::Visible)
                continue;
            // A toggle flips, a cyclic row goes one on, a slider is dragged and a radio row takes
            // its fourth button. Other kinds are left alone, since pressing them might lead away
            // from the page.
            if (const auto* toggle = CastTo<XUIOptionPanelToggle>(row))
                Press(*toggle->buttonToggle);
            else if (const auto* cyclic = CastTo<XUIOptionPanelCyclic>(row))
                Press(*cyclic->buttonNext);
            else if (const auto* slider = CastTo<XUIOptionPanelSlider>(row))
                Drag(*slider->slider);
            else if (const auto* radio = CastTo<XUIOptionPanelRadioButton>(row))
                Press(*radio->buttonList.at(3));
        }
    }

    int refusals = 0; ///< of the server, which are logged
    const LogCapture log;
};

TEST_F(OptionsTest, AllThatIsChosenLasts)
{
    // Loaded before the start, so the program begins with this test's own file. The second start
    // below reads the same path.
    Preferences::Load(folder.path / "preferences.json");
    Start();
    ASSERT_TRUE(AwaitMode(MenuModes::map));
    const XUIPanelSettings* panel = &OpenFromMenus();
    const auto before = ReadRows();
    ChangeRows(*panel->pageSettings);
    Press(*panel->buttonControls);
    ChangeRows(*panel->pageControls);
    Press(*panel->buttonPrivacy);
    ChangeRows(*panel->pagePrivacy);
    // Read from the pages after they have come up again, so it shows what the settings hold and
    // not just what the touch did to a row.
    const auto after = ReadRows();
    // Four rows stay hidden for this player. The others that have a value must differ from before,
    // which shows that ChangeRows got to them and that the change took.
    for (const auto& [row, value] : after) {
        if (row == "Option: ControlTips")
            EXPECT_EQ(value, "hidden") << "He has no keys.";
        else if (row == "Option: Notifications")
            EXPECT_EQ(value, "hidden") << "He doesn't want any.";
        else if (row == "Option: ChatMutes" || row == "Option: Unban")
            EXPECT_EQ(value, "hidden") << "Others have these.";
        else if (!value.empty())
            EXPECT_NE(value, before.at(row)) << row;
    }
    // The same choices seen from the settings, so a row that merely looks changed isn't enough.
    SettingsManager& settings = *SettingsManager::Instance();
    EXPECT_TRUE(settings.GetFlipControls() && settings.GetFlipZoomControl());
    EXPECT_EQ(settings.GetSpendLimit("commodityHard"), 1000);
    EXPECT_FALSE(settings.GetEnableMusic() || settings.GetEnableSFX());

    // The other language comes with another boot, if he agrees.
    Close();
    ASSERT_TRUE(ModalDialog_GenericConfirmation::IsActive());
    // The back key declines the other boot, and with it the language: the next opening shows
    // English again.
    Press(KeyCode::Escape);
    Run(0.5f);
    EXPECT_EQ(OpenFromMenus().pageSettings->optionLanguage->GetActiveInList(), "English");
    Press(*GetPanel().pageSettings->optionLanguage->buttonNext);
    Close();
    Touch(ModalDialog_GenericConfirmation::GetInstance()->buttonPositiveAction->GetSceneObject());
    // Leaving the map is awaited first. Otherwise the next line would be satisfied by the old
    // menus, before the boot has begun.
    ASSERT_TRUE(AwaitThat([] { return MenuController::GetMode() != MenuModes::map; }));
    ASSERT_TRUE(AwaitMode(MenuModes::map));
    EXPECT_EQ(LanguageManager::Instance()->GameLanguage(), "German");
    OpenFromMenus();
    const auto german = ReadRows();

    // Done before the program is begun anew, because the choices have to be in the file by then.
    World::SetPaused(true); // He leaves.
    BeginAnew();
    Preferences::Load(folder.path / "preferences.json");
    Start();
    ASSERT_TRUE(AwaitMode(MenuModes::map));
    OpenFromMenus();
    // Compares the whole maps, so a row that is missing or extra after the restart fails too.
    EXPECT_EQ(ReadRows(), german);
    // Neither the boot into another language nor the restart has changed a choice. The language
    // row agrees as well, since the same next one was chosen both times.
    for (const auto& [row, value] : after)
        EXPECT_EQ(value, german.at(row)) << row;
}

TEST_F(OptionsTest, ShowWhatIsTrueIfTheServerDeclines)
{
    Start();
    ASSERT_TRUE(AwaitMode(MenuModes::map));
    // Saves a flag that the notifications dialog has no row for. The last check wants it back
    // after that dialog has saved its own flags.
    World::StartTask([]() -> Task<> { // Of a kind that isn't offered now.
        co_await NotificationConsent::SaveServerProfileNotifFlags(ProfileManager::Instance()->GetProfile().pushNotifs |
                                                                  PushNotifType::ClanAlerts);
    }());
    const XUIPanelSettings& panel = OpenFromMenus();
    // Set after the options have opened, so what came before is still accepted.
    SetFaults(R"({"faults": [{"message": "ProfileNotAvailable", "error": "GracefulFail"},
                             {"message": "RegisterNotificationsFB", "error": "GracefulFail"}]})");
    Press(*panel.pageSettings->optionOutOfOffice->buttonToggle);
    // The server has refused, so the toggle is back where it was.
    EXPECT_FALSE(panel.pageSettings->optionOutOfOffice->GetActiveState());
    Run(0.5f);
    EXPECT_TRUE(ModalDialog_GenericConfirmation::IsActive()) << "He is told.";
    // Named in full to make plain that this is the key and not a button; it closes the message.
    ProgramTest::Press(KeyCode::Escape);
    Run(0.5f);
    Press(*panel.buttonPrivacy);
    Press(*panel.pagePrivacy->optionPersonalisedNotifications->buttonToggle);
    // Here the toggle was on, and the refusal leaves it on.
    EXPECT_TRUE(panel.pagePrivacy->optionPersonalisedNotifications->GetActiveState());

    ModalDialog_Notifications::Open();
    Run(0.5f);
    auto* dialog = World::FindObject<ModalDialog_Notifications>();
    const auto rows = dialog->uiStackPanelList->GetSceneObject().GetComponentsInChildren<XUIOptionPanelToggle>(true);
    // Asserted, because the first row is used next.
    ASSERT_EQ(rows.size(), 6u);
    Press(*rows.front()->buttonToggle);
    // This update is refused, and the dialog stays open with the choice in it.
    Press(*dialog->buttonUpdate);
    Run(0.5f);
    ASSERT_TRUE(World::FindObject<ModalDialog_Notifications>()) << "He can try again.";
    SetFaults("{}");
    // The row isn't touched again: the second try sends what was chosen before the first.
    Press(*dialog->buttonUpdate);
    Run(0.5f);
    EXPECT_FALSE(World::FindObject<ModalDialog_Notifications>());
    // The out-of-office toggle, the personalised notifications and the first update make three.
    // The number is compared when the test is torn down, so it may be set this late.
    refusals = 3;
    // The mask leaves out flags that aren't alerts, as they may have any value here.
    EXPECT_EQ(ProfileManager::Instance()->GetProfile().pushNotifs & PushNotifType::AlertsMask,
              PushNotifType::EnergyAlerts | PushNotifType::ClanAlerts);
}

TEST_F(OptionsTest, LeadToPagesOfTheWeb)
{
    Start();
    ASSERT_TRUE(AwaitMode(MenuModes::map));
    // Cleared before the dialog opens. An option without an address is collapsed, as the support
    // page shows below.
    MetaConstsManager::metaConsts->optionsURL_FAQs.clear();
    MetaConstsManager::metaConsts->optionsURL_Reddit.clear();
    const XUIPanelSettings& panel = OpenFromMenus();
    Press(*panel.buttonCommunity);
    const Page_Community& community = *panel.pageCommunity;
    const auto& networks = community.optionSocialRibbon->buttonList;
    for (const auto& [button, page] :
         {std::pair(community.optionForums->buttonAction, "forum"), std::pair(community.optionNewsAndUpdates->buttonAction, "news"),
          std::pair(networks.at(0), "players"), std::pair(networks.at(6), "links/youtube")}) {
        Press(*button);
        EXPECT_EQ(*Application::lastOpened, fmt::format("https://tolvo.example/{}", page));
    }
    Press(*panel.buttonSupport);
    const Page_Support& support = *panel.pageSupport;
    EXPECT_EQ(support.optionFAQs->GetVisibility(), UIElement::VisibilityType::Collapsed);
    Press(*support.optionTermsOfService->buttonAction);
    EXPECT_EQ(*Application::lastOpened, "https://tolvo.example/terms");
    Press(*support.optionHelpCentre->buttonAction);
    const std::string help = *Application::lastOpened;
    const std::string& player = ProfileManager::Instance()->GetProfile().adminID;
    // %2D is a hyphen, escaped for use in an address. Only the beginning is compared, as what
    // follows depends on the device.
    EXPECT_TRUE(help.starts_with(fmt::format("https://tolvo.example/help?player={}&version={}%2D", player, bundleVersion))) << help;
    // None of these characters may stand in an address as they are, so they must have been
    // escaped.
    EXPECT_EQ(help.find_first_of("<> |"), std::string::npos);
    // "&check=" has 7 characters, so this is where its number begins. The number runs to the end
    // of the address.
    const std::size_t check = help.find("&check=") + 7;
    // The hash covers the address up to and including "&check=", with a fixed text after it. As an
    // unsigned number a hash of -1 reads 4294967295, so no minus sign can appear.
    EXPECT_EQ(help.substr(check), ToText(std::uint32_t(StringHelper::GetHashCode(help.substr(0, check) + "<HASH>"))));
    // In the address the player's ID is followed by "&", so this finds a logged address without
    // tripping over other lines that name him.
    EXPECT_FALSE(log.Has(player + "&")) << "The log leaves the device.";

    Press(*World::FindObject<ModalDialog_Options>()->buttonCopyToClipboard);
    EXPECT_EQ(ZubClipboard::GetClipboard(), fmt::format("Player {}, version {}, A:0", player, OptionsHelpers::GetVersionText()));
}

TEST_F(OptionsTest, ChangeTheMissionThatIsPaused)
{
    ASSERT_TRUE(Play());
    // The dialog is opened from the mission here, not with OpenFromMenus, so the rights have to be
    // given by hand.
    AllowAll();
    const float sensitivity = SettingsManager::Instance()->GetTouchSensitivity();
    const float firmness = SettingsManager::Instance()->GetTouchPressureFireSensitivity();
    const auto& reload = *World::FindSceneObject("Button: Reload Region");
    // The column tells the side of the screen, and is read anew at each call. Flipping the
    // controls should bring the button over.
    const auto isLeft = [&] { return reload.RequireComponent<UIElement>().GetColumn() < 3; };
    EXPECT_FALSE(isLeft());
    Press(KeyCode::Escape);
    Run(0.5f);
    Touch("Button: Options");
    Run(0.5f);
    ASSERT_TRUE(World::FindObject<ModalDialog_InGameOptions>());
    const XUIPanelSettings& panel = GetPanel();
    // These pages and the language row don't exist in a mission, rather than being hidden, so they
    // mustn't be dereferenced here.
    EXPECT_FALSE(panel.pageCommunity || panel.pagePrivacy || panel.pageSettings->optionLanguage);
    ChangeRows(*panel.pageSettings);
    Press(*panel.buttonControls);
    ChangeRows(*panel.pageControls);
    Close();
    EXPECT_FALSE(SettingsManager::Instance()->GetEnableMusic());
    // The slider was dragged to the right, so the value must have grown. For the firmness it is
    // enough that it has changed.
    EXPECT_GT(SettingsManager::Instance()->GetTouchSensitivity(), sensitivity);
    EXPECT_NE(SettingsManager::Instance()->GetTouchPressureFireSensitivity(), firmness);
    // Closing the options goes back to the pause, not to the mission.
    EXPECT_TRUE(PauseManager::GamePaused());
    Touch("Button: Resume");
    Run(0.5f);
    // Checked after resuming, when the flipped layout has to be in effect.
    EXPECT_TRUE(isLeft());
}

TEST_F(OptionsTest, ListTheKeysForWhoUsesThem)
{
    Start();
    ASSERT_TRUE(AwaitMode(MenuModes::map));
    // Keys come first, then touch, so the second round also shows that the button goes away again
    // once he touches the screen.
    for (const bool usesKeys : {true, false}) {
        if (usesKeys) {
            Press(KeyCode::R);
            // Opened by a task, because a touch on the settings button would count as playing
            // without keys.
            World::StartTask(ModalDialog_Options::Open());
            Run(0.5f);
        } else {
            OpenFromMenus();
        }
        const XUIPanelSettings& panel = GetPanel();
        using enum UIElement::VisibilityType;
        EXPECT_EQ(panel.buttonKeys->GetSceneObject().RequireComponent<UIElement>().GetVisibility(), usesKeys ? Visible : Collapsed);
        // The page has its rows even when its button is collapsed, so the same texts are expected
        // in both rounds.
        const auto rows = panel.pageKeys->GetSceneObject().GetComponentsInChildren<XUIOptionPanelText>(true);
        ASSERT_EQ(rows.size(), 11u);
        // Two ways to do the same thing share a row, with a bar between them.
        EXPECT_EQ(rows[2]->uiTextBlockValue->GetText(), "Wheel up | Right click");
        EXPECT_EQ(rows.back()->uiTextBlockValue->GetText(), "F11");
        Close();
    }
}

} // namespace
