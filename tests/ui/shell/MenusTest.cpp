/*
 * Runs the whole program against the sample and its server, and drives the menus by touches, keys
 * and faults made on purpose. The tests start the program themselves, then wait for a menu mode
 * before they act, since a change of mode takes frames to happen. Between them they cover the ways
 * between screens, waits for the server, restarts at awkward moments, errors shown to the player,
 * and what a second run fetches again. Log captures serve as a second witness for what the screens
 * don't tell.
 */
#include "engine/Files.h"
#include "engine/Log.h"
#include "engine/Time.h"
#include "engine/graphics/Camera.h"
#include "engine/graphics/Mesh.h"
#include "engine/graphics/Screen.h"
#include "engine/input/Input.h"
#include "engine/platform/MessageBox.h"
#include "flow/menus/MenuController.h"
#include "flow/menus/ScreenCleanup.h"
#include "flow/screens/MenuMode_ErrorTrampoline.h"
#include "player/ErrorManager.h"
#include "player/ProfileManager.h"
#include "tests/support/ProgramTest.h"
#include "ui/framework/lookup/UIHelper.h"
#include "ui/shell/MenuRules.h"
#include "ui/shell/WaitUIManager.h"
#include "ui/shell/dialogs/ModalDialog_GenericConfirmation.h"

namespace
{

using enum MenuModes;

/// A player in the menus of the sample.
class MenusTest : public ProgramTest
{
protected:
    // Sends the touches and returns before the new screen is there, so callers still have to await
    // loadout.
    static void GoToLoadout()
    {
        Touch("Button: Ground"); // A mission's details lie over the button.
        Run(0.5f);
        Touch("Button: Customise");
    }

    // Built before the test's body runs, so it hears the start of the program too.
    const LogCapture log;
};

TEST_F(MenusTest, TouchesLeadToScreensAndBackAsTheBackKeyDoes)
{
    Start();
    ASSERT_TRUE(AwaitMode(map));
    // The first round goes back by the key, the second by the button, and both must end on the
    // map.
    for (const bool byKey : {true, false}) {
        GoToLoadout();
        ASSERT_TRUE(AwaitMode(loadout));
        byKey ? Press(KeyCode::Escape) : Touch("Button: Back");
        ASSERT_TRUE(AwaitMode(map));
    }
    MenuController::ForceRestart();
    // The old controller has to be seen gone first. Otherwise the wait for the map below could be
    // met by the screen from before the restart.
    ASSERT_TRUE(AwaitThat([] { return !MenuController::NullableInstance(); }));
    EXPECT_EQ(MenuController::Instance(), nullptr) << "The template stays loaded, but is no controller.";
    ASSERT_TRUE(AwaitMode(map));
    GoToLoadout();
    EXPECT_TRUE(AwaitMode(loadout));
    // The message is put together only on failure, when there is at least one line for back() to
    // return.
    EXPECT_EQ(log.Count(LogLevel::Error), 0) << log.lines.back().second;
}

TEST_F(MenusTest, ASignShowsLongWaitsForTheServer)
{
    Start();
    // In this short phase the controller exists but has no mode yet, and the back button must find
    // nothing to do.
    ASSERT_TRUE(AwaitThat([] { return MenuController::GetMode() == noMode; }));
    EXPECT_FALSE(TestForAndroidBackButton());
    ASSERT_TRUE(AwaitMode(map));
    GoToLoadout();
    ASSERT_TRUE(AwaitMode(loadout));
    const auto isSignShown = [] { return World::FindSceneObject("Border:Wait") != nullptr; };
    // The short round ends after one second without a sign, the long one gives it up to three
    // seconds to appear.
    for (const bool isLong : {false, true}) {
        SCOPED_TRACE(isLong);
        const double start = Time::unscaledTime;
        // Held in optionals so that each wait can end at a chosen moment, the first one before the
        // second.
        std::optional<UIHelper::ServerWaitScope> first(-1);
        std::optional<UIHelper::ServerWaitScope> second(0);
        EXPECT_FALSE(isSignShown());
        // The result is ignored, as running out of time is the expected end of the short round.
        // The checks below decide.
        AwaitThat([&] { return isSignShown() || Time::unscaledTime > start + (isLong ? 3 : 1); });
        EXPECT_EQ(isSignShown(), isLong);
        EXPECT_EQ(WaitUIManager::Instance()->SpinnerUIIsShowing(), isLong);
        first.reset();
        EXPECT_EQ(isSignShown(), isLong) << "Another one still waits.";
        // Both ways back are tried while a wait is open. That they had no effect shows after the
        // loop, where the mode must still be loadout.
        Press(KeyCode::Escape);
        Touch("Button: Back");
        EXPECT_TRUE(UIHelper::IsWaitingForServer());
        second.reset();
        EXPECT_FALSE(isSignShown() || UIHelper::IsWaitingForServer());
        // The dismissal without a wait in the short round mustn't upset the long round, which
        // opens two new ones.
        UIHelper::DismissServerWaitDialog(); // Once too often.
    }
    EXPECT_TRUE(AwaitMode(loadout)) << "Neither touches nor the back key counted.";
    Press(KeyCode::Escape);
    EXPECT_TRUE(AwaitMode(map));
}

TEST_F(MenusTest, TheGameRestartsWhateverStillRunsInTheMenus)
{
    Start();
    ASSERT_TRUE(AwaitMode(map));
    // A routine without an end, which the restart can't wait out.
    const auto waitForEver = []() -> Task<> {
        for (;;)
            co_await NextFrame{};
    };
    const TaskHandle routine = MenuController::Instance()->StartCoroutine(waitForEver());
    MenuController::ForceRestart();
    // Adds up to 29 seconds, one less than the 30 in the logged error, so the menus and the
    // routine must both still be running.
    for (int seconds = 0; seconds < 29; ++seconds)
        World::Frame(1);
    EXPECT_TRUE(routine.IsRunning() && MenuController::MenuRunning());
    ASSERT_TRUE(AwaitThat([] { return !MenuController::MenuRunning(); }));
    EXPECT_TRUE(log.Has("Waiting for resources to finish (30)s.", LogLevel::Error));
    ASSERT_TRUE(AwaitMode(map));
}

TEST_F(MenusTest, ARestartMayComeWhileTheMenusAreLoaded)
{
    Start();
    // Catches the menus after their controller is made but before their first mode, which is when
    // the restart is to strike.
    ASSERT_TRUE(AwaitThat([] { return MenuController::GetMode() == noMode; }));
    const Ref<MenuController> first = MenuController::Instance();
    ErrorManager::Instance()->ScheduleRestart({});
    ASSERT_TRUE(AwaitMode(map));
    // The reference turns false once its object is destroyed, so the map belongs to a second
    // controller.
    EXPECT_FALSE(first);
    EXPECT_FALSE(log.Has("it should leave the event"));
}

TEST_F(MenusTest, AScreenGivesBackWhatItIsDrawnWithAndGetsItAgain)
{
    Start();
    ASSERT_TRUE(AwaitMode(map));
    const auto countDrawn = [] { return World::FindAllLoaded<Mesh>().size(); };
    Run(1);
    const auto drawn = countDrawn();
    const auto cleaning = World::StartTask(ForceCleanupUIElements(map));
    // Counted before another frame runs, so the meshes must go within StartTask itself, up to the
    // task's first pause.
    const auto left = countDrawn();
    EXPECT_LT(left, drawn);
    ASSERT_TRUE(Await(cleaning));
    // Nothing is touched here: the screen has to build its meshes again by itself in the frames
    // that follow.
    EXPECT_TRUE(AwaitThat([&] { return countDrawn() > left; }));
}

TEST_F(MenusTest, TellsOnceWhyAScreenCantBeHad)
{
    Start();
    ASSERT_TRUE(AwaitMode(map));
    auto& trampoline = *MenuController::RawLogicMode<MenuMode_ErrorTrampoline>();
    // The target and its texts are set before the mode, because the trampoline shows them when
    // it's entered.
    trampoline.SetErrorTarget(loadout, "TX_MissionStartFail_Title", "TX_MissionStartFail_Body", "TX_MissionStartFail_Btn");
    MenuController::SetMode(errorTrampoline);
    ASSERT_TRUE(AwaitThat([] { return ModalDialog_GenericConfirmation::IsActive(); }));
    const Ref<ModalDialog_GenericConfirmation> dialog = ModalDialog_GenericConfirmation::GetInstance();
    EXPECT_EQ(dialog->uiTextBlockPrompts[0]->GetText(), "The mission couldn't start.");
    // Called once more by hand while the dialog stands. A second dialog would still be active
    // after the one Escape below.
    trampoline.OnEndTransitionIn();
    Run(0.5f);
    Press(KeyCode::Escape);
    ASSERT_TRUE(AwaitMode(loadout));
    EXPECT_FALSE(ModalDialog_GenericConfirmation::IsActive());

    trampoline.SetErrorTarget(MenuModes::exit, "", "", "");
    MenuController::SetMode(errorTrampoline);
    // This target leads out of the menus, so the test waits for them to stop instead of for a
    // mode.
    ASSERT_TRUE(AwaitThat([] { return !MenuController::MenuRunning(); }));
    EXPECT_FALSE(ModalDialog_GenericConfirmation::IsActive());
}

TEST_F(MenusTest, MenusThatCantBeginAreTriedAgain)
{
    const std::string names = Files::Read("sample/names.json").value();
    const std::filesystem::path file = serverFolder.path / "content/names.json";
    std::string otherNames = names;
    // Cuts "PF_" off the name, so the overlays can't be found under it. If the sample lost that
    // name, find would return npos and erase would throw std::out_of_range.
    otherNames.erase(otherNames.find("PF_MenuScene_Overlays"), 3);
    Files::Replace(file, otherNames);
    RestartServer();
    Start();
    ASSERT_TRUE(AwaitQuestion());
    // The file is mended and the server restarted before the question is answered, since the
    // answer sets off the next try.
    Files::Replace(file, names);
    RestartServer();
    MessageBox::Answer(0);
    EXPECT_TRUE(AwaitMode(map));
}

TEST_F(MenusTest, TheNextRunOnlyFetchesWhatHasChanged)
{
    // Maps the name of each .JSON file to the time of its last write. A file written again with
    // the same content therefore counts as changed.
    const auto getTimes = [&] {
        std::map<std::string, std::filesystem::file_time_type> times;
        for (const auto& file : std::filesystem::directory_iterator(folder.path))
            if (file.path().extension() == ".JSON")
                times[file.path().filename()] = file.last_write_time();
        return times;
    };
    Start();
    ASSERT_TRUE(AwaitMenu());
    const MetaID player = ProfileManager::Instance()->GetUID();
    const auto first = getTimes();
    // Makes sure that there is something to leave alone: with 21 files or more, three changed ones
    // are a small part.
    ASSERT_GT(first.size(), 20);

    BeginAnew();
    // Begins to listen after the first run, whose fetches of the content would otherwise spoil the
    // last check.
    const LogCapture second;
    WriteDataFile("LiveTweaks.JSON", "[ ]");
    Start();
    ASSERT_TRUE(AwaitMenu());
    EXPECT_EQ(ProfileManager::Instance()->GetUID(), player);
    std::string changed;
    // The map is sorted by name, which fixes the order of the names in the expected text.
    for (const auto& [name, time] : getTimes())
        if (!first.contains(name) || first.at(name) != time)
            changed += name + " ";
    EXPECT_EQ(changed, "LiveTweaks.JSON SuInd.JSON TweakG_WW500061.JSON ") << "The last two come before the login, always.";
    EXPECT_TRUE(log.Has("/common/"));
    EXPECT_FALSE(second.Has("/common/")) << "The content is still there.";
}

} // namespace
