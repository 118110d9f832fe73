/*
 * Runs the menus with made-up screens and checks how they change from one to the next, also when a
 * screen refuses, fails, can't be loaded or is interrupted by a restart. The fixture writes
 * templates into a pack and registers the screens, and Start() then brings the menus up to the
 * first one. Screens add "+name" and "-name" to a shared string as they begin and end, and tests
 * compare it with the expected order. Switches such as letsGo, hasCover and place are static, as
 * the screens are created by the menus and not by the tests; hasCover and tellsEnds must be set
 * before Start().
 */
#include "flow/menus/MenuController.h"

#include "core/EnumHelper.h"
#include "core/Helper.h"
#include "core/Restart.h"
#include "engine/graphics/Camera.h"
#include "engine/input/Input.h"
#include "engine/platform/MessageBox.h"
#include "flow/menus/ManagedMenuModeController.h"
#include "flow/menus/MenuModeType.h"
#include "flow/menus/ScreenSteps.h"
#include "flow/screens/MenuMode_ErrorTrampoline.h"
#include "flow/sessions/GameSession.h"
#include "flow/sessions/GameSessionController.h"
#include "platform/DeviceSettings.h"
#include "player/ErrorManager.h"
#include "server/ServerClock.h"
#include "server/ServerTime.h"
#include "tests/content/game/InstalledPack.h"
#include "tests/flow/sessions/MadeUpMission.h"
#include "tests/support/AwaitThat.h"
#include "tests/timeline/Timelines.h"
#include "tuning/MetaConsts.h"
#include "tuning/MetaHotConsts.h"
#include "ui/framework/input/OSKHelper.h"
#include "ui/framework/panels/UIGrid.h"
#include "ui/framework/root/UIRoot.h"
#include "ui/render/UIMeshSpawner.h"
#include "ui/shell/links/LinkTarget.h"

/// A widget that listens only during a visit.
class RankBell final : public Component, public IUIEventHandlers
{
    REFLECTED_OBJECT(RankBell)

public:
    void InstallEventHandlers() override { ++*listeners; }
    void RemoveEventHandlers() override { --*listeners; }

    // Static, as a new template brings a new bell. It is 1 during a visit if handlers are
    // installed once, and 0 again after it.
    static inline Global<int> listeners = 0;
};
DESCRIBE(RankBell, Component){};

class UIElementCollection_Ranks final : public UIElementCollection
{
    REFLECTED_OBJECT(UIElementCollection_Ranks)

public:
    Ref<UIRoot> uiRootBest;
    Ref<UIRoot> uiRootOwn;
    Ref<UIRoot> uiRootForgotten;
    Ref<RankBell> bell;
};
// The marker on bell has the screen install its handlers for a visit and remove them afterwards.
DESCRIBE(UIElementCollection_Ranks, UIElementCollection){
    .fields = {FIELD(uiRootBest), FIELD(uiRootOwn), FIELD(uiRootForgotten), FIELD(bell, .marker = reflect::TypeOf<BindEventHandlers>())}};

class MenuMode_ElementCollection_Ranks final : public MenuMode_ElementCollectionBase
{
    REFLECTED_OBJECT(MenuMode_ElementCollection_Ranks)

public:
    UIElementCollection* GetElements() override { return &elements; }
    UIElementCollection_Ranks elements;
};
DESCRIBE(MenuMode_ElementCollection_Ranks, MenuMode_ElementCollectionBase){.fields = {FIELD(elements)}};

namespace
{

using enum MenuModes;

// For armory it is "Assets/armory.prefab". The fixture writes its templates under the same paths.
std::string AssetOf(MenuModes mode)
{
    return fmt::format("Assets/{}.prefab", EnumHelper::EnumName(mode));
}

/// Writes down what happens to screens.
std::string events;

// The mode is part of the class, so each screen has its own letsGo and a test can hold the player
// on just one. Without an asset the screen has no template to load.
template<MenuModes mode, bool hasAsset = true>
class Screen : public MenuMode
{
public:
    void Begin(int prevMode) override
    {
        MenuMode::Begin(prevMode);
        events += fmt::format("+{} ", EnumHelper::EnumName(mode));
    }
    void End(int nextMode) override
    {
        MenuMode::End(nextMode);
        events += fmt::format("-{} ", EnumHelper::EnumName(mode));
    }
    bool IsChangeAllowed(MenuModes /*nextMode*/) override { return letsGo; }

    static inline Global<bool> letsGo = true;

protected:
    std::vector<std::string> DoEnumerateAssets() const override
    {
        return hasAsset ? std::vector{AssetOf(mode)} : std::vector<std::string>();
    }
};

/// Has the cover of the menus in its template, as far as these tests need one.
class BootScreen final : public Screen<boot>
{
public:
    void Awake() override
    {
        // The cover is built while boot awakes, so a test has to choose it before it starts the
        // menus.
        if (!hasCover)
            return;
        AddCover("Grid: Transition");
        AddCover("Grid: WhiteFlashTransition");
    }
    void Begin(int prevMode) override
    {
        Screen::Begin(prevMode);
        MenuController::TransitionToMode(booted);
        MenuController::Activate(true);
    }

    static inline Global<bool> hasCover = false;
    static inline Global<bool> tellsEnds = true;

private:
    void AddCover(std::string_view name) const
    {
        auto& cover = SceneObject::Create(std::string(name), &ModeRoot()->GetTransform()).AddComponent<UIGrid>();
        TimelineController& timeline = MakeTimeline(1);
        timeline.SetName("Timeline Controller");
        timeline.GetTransform().SetParent(&cover.GetTransform());
        // Each range pauses at its end, so the cover keeps its last look until the next range is
        // played.
        AddRange(timeline, "Pause", 0, 0.1f, TimelineRange::EndAction::Pause);
        AddRange(timeline, "TransitionIn", 0.1f, 0.4f, TimelineRange::EndAction::Pause);
        AddRange(timeline, "TransitionIn_armory", 0.1f, 0.4f, TimelineRange::EndAction::Pause);
        AddRange(timeline, "TransitionOut", 0.5f, 0.9f, TimelineRange::EndAction::Pause);
        if (tellsEnds) {
            // Both times lie inside their ranges, 0.2 in 0.1 to 0.4 and 0.89 in 0.5 to 0.9, so the
            // end is told before the pause stops the timeline.
            AddEnd(timeline, 0.2f, "OnTransitionInEnd");
            AddEnd(timeline, 0.89f, "OnTransitionOutEnd");
        }
        // Switched on last, when its ranges and events are complete.
        timeline.GetSceneObject().SetActive(true);
    }
    static void AddEnd(TimelineController& timeline, float time, const std::string& id)
    {
        // A very short thread whose start raises the event.
        TimelineThread& thread = AddThread(timeline, time, time + 0.01f, id);
        AddEvent(thread, {TimelineEvent::EventTypes::OnStartTime});
        thread.GetSceneObject().AddComponent<TimelineEventData>().eventID = id;
    }
};

/// Throws in one of its functions, or asks for another screen there.
class TroubledScreen final : public Screen<challenge>
{
public:
    void Awake() override
    {
        Screen::Awake();
        GetIntoTrouble("Awake");
    }
    void Begin(int prevMode) override
    {
        Screen::Begin(prevMode);
        GetIntoTrouble("Begin");
    }
    bool CanBeginTransitionIn() override
    {
        GetIntoTrouble("CanBeginTransitionIn");
        return true;
    }
    void OnBeginTransitionIn() override { GetIntoTrouble("OnBeginTransitionIn"); }
    void OnEndTransitionIn() override { GetIntoTrouble("OnEndTransitionIn"); }
    void OnBeginTransitionOut() override { GetIntoTrouble("OnBeginTransitionOut"); }
    Task<> ProcessExit_Async() override
    {
        GetIntoTrouble("ProcessExit_Async");
        co_return;
    }
    void End(int nextMode) override
    {
        // Comes before the call of the base, so a throw here leaves "-challenge" unwritten.
        GetIntoTrouble("End");
        Screen::End(nextMode);
    }
    void Shutdown() override { GetIntoTrouble("Shutdown"); }

    // Name of the function that makes trouble. The others compare it with their own name and go
    // on.
    static inline Global<std::string> place;
    static inline Global<bool> wantsOtherScreen = false;

private:
    static void GetIntoTrouble(std::string_view where)
    {
        if (*place != where)
            return;
        if (!*wantsOtherScreen)
            throw std::runtime_error("Trouble");
        // Cleared first, so that the other screen is asked for once. A throw leaves the place as
        // it is, and the function fails again when it's called again.
        place->clear();
        MenuController::TransitionToMode(armory);
    }
};

// Needs no template, so it gets as far as Begin(). It throws before the base is called and writes
// nothing to the events.
class UnstartableScreen final : public Screen<inGame, false>
{
public:
    void Begin(int /*prevMode*/) override { throw std::runtime_error("Trouble"); }
};

class RanksScreen final : public MenuModeWith<UIElementCollection_Ranks>
{
public:
    using MenuModeWith::elements;

protected:
    std::vector<std::string> DoEnumerateAssets() const override { return {AssetOf(leaderboard)}; }
};

class MenuControllerTest : public testing::Test
{
protected:
    MenuControllerTest()
    {
        // Templates for the screens that can be loaded. perks is registered but left out here, so
        // loading it fails.
        for (const MenuModes mode : {boot, map, armory, loadout, squad, challenge})
            pack.WriteObject(AssetOf(mode), EnumHelper::EnumName(mode), "UIRoot");
        // Written by hand, as the elements refer to components by number: 4 and 6 are the roots, 7
        // is the bell. uiRootForgotten is not set and stays null.
        pack.Write(AssetOf(leaderboard), R"({"root": true, "g": [
            {"n": "Ranks", "i": 1, "c": [{"t": "MenuMode_ElementCollection_Ranks", "i": 2, "p": {"elements": {"uiRootBest": 4, "uiRootOwn": 6, "bell": 7}}},
                {"t": "RankBell", "i": 7}]},
            {"n": "Best", "i": 3, "p": 1, "l": "ZubUI", "c": [{"t": "UIRoot", "i": 4}]}, {"n": "Own", "i": 5, "p": 1, "c": [{"t": "UIRoot", "i": 6}]}]})");
        pack.Bind();
        MetaConstsManager::metaConsts->devCapsMemDefaultLevelMax = 1; // So that screens needn't make room for each other.
        DeviceSettings::Instance()->ApplyTweakSheetProperties();
        UIManager::Create();
        // Notes the question and returns at once, so the error screen moves on without anybody
        // answering.
        MenuMode_ErrorTrampoline::dialog = Bind(+[](std::string, std::string, std::string) -> Task<> {
            events += "question ";
            co_return;
        });
        events.clear();
    }

    static MenuController& Create()
    {
        // Cameras and controller hang below one object, so End() can destroy them together.
        SceneObject& root = SceneObject::Create("Menus");
        for (const char* camera : {"uiCameraMain", "uiCameraOverlay", "uiCameraTransition"})
            SceneObject::Create(camera, &SceneObject::Create("Holder", &root.GetTransform()).GetTransform()).AddComponent<Camera>();
        auto& menus = SceneObject::Create("Controller", &root.GetTransform()).AddComponent<MenuController>();
        MenuController::Instance();
        return menus;
    }
    /// Up to the first screen.
    static MenuController& Start(MenuModes firstScreen = map)
    {
        MenuController& menus = Create();
        // The boot screen asks for booted by itself. Only then can the first screen be asked for.
        RunUntil(booted);
        EXPECT_TRUE(MenuController::MenuRunning());
        const TaskHandle first = World::StartTask(menus.SetFrontendInitialMode(0));
        RunUntil(firstScreen);
        // RunUntil() stops as soon as the mode is there. These frames let the cover finish, and
        // what happened up to here is then cleared from the events.
        Run();
        EXPECT_FALSE(first.IsRunning());
        events.clear();
        return menus;
    }
    /// As a restart does.
    static void End(const MenuController& menus)
    {
        // Destroys the parent of the controller and with it the cameras. The frame lets the
        // destruction take effect.
        World::Destroy(&menus.GetTransform().GetParent()->GetSceneObject());
        World::Frame(0.02f);
    }
    // 60 frames make 1.2 seconds, more than the 0.9 that the cover's timeline lasts.
    static void Run(int frames = 60)
    {
        for (int i = 0; i < frames; ++i)
            World::Frame(0.02f);
    }
    // Makes a step due at each change. Steps are shared by all menus, so a test that starts them
    // again has to clear what the next round must not meet.
    static void ComeBetweenScreens(ScreenStep& step, auto show)
    {
        step.isDue = Bind([](MenuModes, MenuModes) { return true; });
        step.show = Bind([show](MenuModes, MenuModes) { return show(); });
    }
    static void RunUntil(MenuModes mode)
    {
        // Up to 300 frames, or 6 seconds. It returns in the very frame in which the mode is
        // reached, while a cover may still be closed.
        for (int i = 0; i < 300 && MenuController::GetMode() != mode; ++i)
            World::Frame(0.02f);
        EXPECT_EQ(MenuController::GetMode(), mode);
    }
    static void GoTo(MenuModes mode, const std::string& user = {})
    {
        MenuController::TransitionToMode(mode, MetaID(user));
        // Waits until input is handled again, thus for the end of the whole change. Asking for
        // another screen earlier could be ignored.
        for (int i = 0; i < 300 && !UIManager::GetProcessControlEvents(); ++i)
            World::Frame(0.02f);
        EXPECT_EQ(MenuController::GetMode(), mode);
    }
    static std::string GetStack()
    {
        // Writes the mode and what it was opened for without a space between them, as in "armoryA
        // loadout ".
        std::string text;
        for (const MenuModeData& each : MenuController::GetModeStack())
            text += fmt::format("{}{} ", EnumHelper::EnumName(each.mode), each.userMetaID.Text());
        return text;
    }

    const InstalledPack pack{R"("Assets")"};
    const LogCapture log;
    const MenuModeRegistration<BootScreen> bootScreen{boot};
    const MenuModeRegistration<Screen<booted, false>> bootedScreen{booted};
    const MenuModeRegistration<Screen<MenuModes::exit, false>> exitScreen{MenuModes::exit};
    const MenuModeRegistration<Screen<map>> mapScreen{map};
    const MenuModeRegistration<Screen<armory>> armoryScreen{armory};
    const MenuModeRegistration<Screen<loadout>> loadoutScreen{loadout};
    const MenuModeRegistration<Screen<squad>> squadScreen{squad};
    const MenuModeRegistration<RanksScreen> ranksScreen{leaderboard};
    const MenuModeRegistration<TroubledScreen> troubledScreen{challenge};
    const MenuModeRegistration<Screen<perks>> missingScreen{perks}; ///< no pack has its template
};

} // namespace

TEST_F(MenuControllerTest, FindsTheWayBack)
{
    Start();
    EXPECT_EQ(*UIMeshSpawner::interfaceCamera, MenuController::MainUICamera());
    GoTo(armory, "A");
    GoTo(loadout);
    GoTo(armory, "B");
    GoTo(armory, "A");
    GoTo(squad);
    // The map, where the player started, isn't in it. The armory for "B" is an entry of its own,
    // and so is the second visit for "A".
    EXPECT_EQ(GetStack(), "armoryA loadout armoryB armoryA squad ");
    EXPECT_EQ(MenuController::GetPreviousMode(), armory);
    MenuController::TransitionToPreviousMode(); // To where the player had been before.
    RunUntil(armory);
    // The entry before squad is armoryA, which is also the first one. The list is cut back to that
    // first visit, so the next way back leads to the map and not to loadout.
    EXPECT_EQ(GetStack(), "armoryA ");
    MenuController::TransitionToPreviousMode();
    RunUntil(map);
    EXPECT_EQ(GetStack(), "");
    MenuController::TransitionToPreviousMode();
    Run();
    // With nothing left in the list, going back changes nothing.
    EXPECT_EQ(MenuController::GetMode(), map);
}

TEST_F(MenuControllerTest, AScreenKeepsWhatThePlayerCameFor)
{
    struct Book {
        int page = 1;
    };
    // Returns a reference, so a test can also change what the current screen was opened with.
    // Without a request a fresh Book is found, with page 1.
    const auto getPage = []() -> int& { return MenuController::RequestOf<Book>().page; };
    Start();
    MenuController::TransitionToMode(armory, Book{2});
    RunUntil(armory);
    Run();
    // Reads the 2 that came with the change and leaves a 3, as a screen does that remembers where
    // the player is.
    EXPECT_EQ(std::exchange(getPage(), 3), 2);
    MenuController::TransitionToMode(squad);
    EXPECT_EQ(getPage(), 3) << "He is still there.";
    RunUntil(squad);
    Run();
    EXPECT_EQ(getPage(), 1) << "He came for nothing.";
    MenuController::TransitionToPreviousMode();
    RunUntil(armory);
    Run();
    // The 3 was kept with the armory's place in the list while another screen was shown.
    EXPECT_EQ(getPage(), 3);

    Screen<armory>::letsGo = false;
    // The armory refuses, so nothing changes yet. The Book must survive until the refused change
    // is made up for below, where page 4 is expected.
    MenuController::TransitionToMode(loadout, Book{4});
    Screen<armory>::letsGo = true;
    MenuController::TransitionToRefusedMode(loadout);
    RunUntil(loadout);
    EXPECT_EQ(getPage(), 4);

    Run();
    Screen<loadout>::letsGo = false;
    MenuController::TransitionToPreviousMode();
    Screen<loadout>::letsGo = true;
    // The refused change was a way back. It has to shorten the list even now, so the map comes
    // before the armory, not loadout.
    MenuController::TransitionToRefusedMode(armory);
    RunUntil(armory);
    EXPECT_EQ(MenuController::GetPreviousMode(), map) << "He went back, not on.";
}

TEST_F(MenuControllerTest, ScreensHoldThePlayer)
{
    Start();
    Screen<map>::letsGo = false;
    MenuController::TransitionToMode(armory);
    Run();
    EXPECT_EQ(MenuController::GetMode(), map);
    // A refused change must not leave an entry in the list either.
    EXPECT_EQ(GetStack(), "");
    Screen<map>::letsGo = true;
    // No screen is registered for debug. It's reported at once, and the list stays as it was.
    MenuController::TransitionToMode(debug);
    EXPECT_TRUE(log.Has("There is no screen for the mode \"debug\".", LogLevel::Error));
    EXPECT_EQ(GetStack(), "");
}

TEST_F(MenuControllerTest, BeforeAMaintenanceAllWaysLeadToTheMap)
{
    Start();
    GoTo(armory);
    ErrorManager::Create();
    ServerClock::SetServerTime(ServerTime::FromSeconds(1'700'000'000).Time()); // 22:13:20.
    MetaHotConstsManager::metaConsts->scheduleDownDate = "2023-11-14";
    // 22:20:00, which is 6 minutes and 40 seconds after the time set above. That is within the 30
    // minutes of warning, so a message appears in both rounds.
    MetaHotConstsManager::metaConsts->scheduleDownTime = 22 * 3600 + 20 * 60;
    MetaConstsManager::metaConsts->scheduleDownWarning = 30;
    // With a lockout of 1 minute, 6:40 are still enough to go to squad. With 10 minutes they
    // aren't, and the player ends on the map with an empty list.
    for (const int lockout : {1, 10}) {
        MetaConstsManager::metaConsts->scheduleDownLockout = lockout;
        MenuController::TransitionToMode(squad);
        AwaitThat([] { return MessageBox::GetTop() != nullptr; });
        MessageBox::Answer(0);
        RunUntil(lockout == 1 ? squad : map);
        Run();
        EXPECT_EQ(GetStack(), lockout == 1 ? "armory squad " : "");
    }
}

TEST_F(MenuControllerTest, RoutinesOfAScreenEndWithItsTemplate)
{
    // The screens behind the bar may stay loaded while the one before it is shown: the map
    // survives the armory, but on squad just the armory does.
    MetaConstsManager::metaConsts->uiModeCompatibilityOverridesH = {"armory|map", "squad|armory"};
    Start();
    const TaskSource<> reply;
    // The source is passed as a parameter, which is copied into the coroutine. A capture would
    // live in the lambda, which is gone after this statement while the routine still waits.
    const TaskHandle routine = MenuController::RawLogicMode(map)->StartCoroutine([](TaskSource<> reply) -> Task<> {
        co_await reply;
        events += MenuController::RawLogicMode(map) ? "reply " : "reply for nobody ";
    }(reply));
    GoTo(armory);
    EXPECT_TRUE(routine.IsRunning());
    GoTo(squad);
    EXPECT_FALSE(routine.IsRunning());
    EXPECT_TRUE(!MenuController::RawLogicMode(map) && LinkTarget::CanGoTo(map)) << "A link works though the screen isn't loaded.";
    // The answer comes too late, and neither "reply" nor "reply for nobody" appears below.
    reply.Set();
    Run();
    EXPECT_EQ(events, "-map +armory -armory +squad ");
}

TEST_F(MenuControllerTest, WhatThePlayerCantComeToIsNotPlayed)
{
    BootScreen::hasCover = true;
    const auto script = std::make_shared<MissionScript>();
    // Tries to play a mission, leaves for a screen other than the current one and returns the
    // steps that the mission has been through. After that the mission must get no more updates.
    const auto play = [&] {
        GameSessionController::SetNextSession(std::make_shared<GameSession>(MadeUpMission(script)));
        MenuController::TransitionToMode(inGame);
        Run(200);
        Screen<armory>::letsGo = true;
        GoTo(MenuController::GetMode() == armory ? squad : armory);
        script->updates = 0;
        Run();
        EXPECT_EQ(script->updates, 0);
        return std::exchange(script->steps, "");
    };
    // The steps of a mission that was really begun. Leaving it adds "unload".
    const std::string whole = "data, rifle in coast, start, assets, sets, ";
    {
        // Each block registers its own screen for inGame. It does so before Start() and ends the
        // menus before the registration goes.
        const MenuModeRegistration<Screen<inGame>> withoutTemplate{inGame};
        const MenuController& menus = Start();
        EXPECT_EQ(play(), "");
        EXPECT_TRUE(events.find("question") != std::string::npos) << events;
        // The first call of play() has left the player in the armory, so it's the armory that has
        // to refuse. play() lets him go again afterwards.
        Screen<armory>::letsGo = false;
        EXPECT_EQ(play(), "") << "The screen didn't let the player go.";
        End(menus);
    }
    {
        const MenuModeRegistration<Screen<inGame, false>> level{inGame};
        const MenuController& menus = Start();
        MenuController::TransitionToMode(armory);
        // The session is set while the change to the armory is already running. The change to
        // inGame comes too late, and the mission must not start with the armory.
        GameSessionController::SetNextSession(std::make_shared<GameSession>(MadeUpMission(script)));
        MenuController::TransitionToMode(inGame); // As when a match is found.
        RunUntil(armory);
        Run();
        EXPECT_EQ(std::exchange(script->steps, ""), "") << "He was on the way elsewhere.";
        End(menus);
    }
    {
        const MenuModeRegistration<UnstartableScreen> faulty{inGame};
        const MenuController& menus = Start();
        // The screen fails in Begin(), when the mission is already there, so it has to be unloaded
        // again.
        EXPECT_EQ(play(), whole + "unload, ") << "It had begun.";
        End(menus);
    }
}

TEST_F(MenuControllerTest, TellsThatALevelCantBeLoaded)
{
    const MenuModeRegistration<Screen<inGame, false>> level{inGame};
    BootScreen::hasCover = true;
    Start();
    Run();
    // No level of this name is in the pack. The player is asked and lands on the map, and no
    // restart is forced.
    GameSessionController::SetNextSession(std::make_shared<GameSession>("Nowhere"));
    MenuController::TransitionToMode(inGame);
    RunUntil(errorTrampoline);
    RunUntil(map);
    EXPECT_EQ(events, "-map question +map ");
    EXPECT_FALSE(*Restart::forced);
}

TEST_F(MenuControllerTest, AMissionMayEndBeforeItsScreenIsThere)
{
    const MenuModeRegistration<Screen<inGame, false>> level{inGame};
    BootScreen::hasCover = true;
    Start();
    Run();
    const auto mission = std::make_shared<GameSession>(MadeUpMission(std::make_shared<MissionScript>()));
    GameSessionController::SetNextSession(mission);
    MenuController::TransitionToMode(inGame);
    // Stops between two screens: the session is active, but no mode is set yet.
    for (int frame = 0; frame < 300 && GameSessionController::ActiveSession() != mission; ++frame)
        World::Frame(0.02f);
    EXPECT_EQ(MenuController::GetMode(), noMode);
    GameSessionController::OnMissionComplete(false, armory, "");
    RunUntil(armory);
    // The level's screen still begins and ends in order, though the way on to the armory was asked
    // for before it began.
    EXPECT_EQ(events, "-map +inGame -inGame +armory ");
}

TEST_F(MenuControllerTest, CoversTheScreenWhileItChanges)
{
    BootScreen::hasCover = true;
    for (const bool tellsEnds : {true, false}) { // A timeline that forgets to tell its end stops nobody.
        SCOPED_TRACE(tellsEnds);
        BootScreen::tellsEnds = tellsEnds;
        MenuController& menus = Start();
        Run(100);
        EXPECT_FALSE(MenuController::GenericTransitionActive());
        EXPECT_TRUE(UIManager::GetProcessControlEvents());
        // The first child of the root is the content of the screen. It is switched off after the
        // change, while the template can stay loaded.
        SceneObject* mapContent = &MenuController::ModeRoot(map)->GetTransform().GetChildren()[0]->GetSceneObject();
        EXPECT_TRUE(mapContent->IsActive());

        MenuController::TransitionToMode(armory);
        // Cover and lock are there in the same call, with no frame in between. Otherwise a second
        // press could start another change.
        EXPECT_TRUE(MenuController::GenericTransitionActive());
        EXPECT_FALSE(UIManager::GetProcessControlEvents());
        MenuController::TransitionToMode(squad); // Too late.
        RunUntil(armory);
        // The new screen has begun behind the cover, which still has to open.
        EXPECT_TRUE(MenuController::GenericTransitionActive());
        EXPECT_FALSE(mapContent->IsActive());
        Run(100);
        EXPECT_EQ(MenuController::GetMode(), armory);
        EXPECT_FALSE(MenuController::GenericTransitionActive());
        EXPECT_TRUE(UIManager::GetProcessControlEvents());
        EXPECT_EQ(events, "-map +armory ");
        End(menus);
    }
}

TEST_F(MenuControllerTest, TypingEndsWithItsScreen)
{
    Start();
    OSKHelper::Instance()->BeginEdit("Ann", {.delReject = Bind([](const std::string&) { events += "rejected "; })});
    MenuController::TransitionToMode(armory);
    // No frame has passed since the change was asked for. Typing ends within that call, and its
    // refusal is noted before the map ends.
    EXPECT_FALSE(OSKHelper::Instance()->GetIsActive()) << "Keys pressed there would go into the text of the screen before.";
    EXPECT_TRUE(events.starts_with("rejected "));
}

TEST_F(MenuControllerTest, AFlashCallsBackAtItsEnd)
{
    const auto finish = Bind([] { events += "finished "; });
    for (const bool hasFlash : {true, false}) {
        SCOPED_TRACE(hasFlash);
        BootScreen::hasCover = hasFlash;
        MenuController& menus = Start();
        Run();
        // Null when the boot screen has no cover, hence the checks for it below.
        const auto* flash = Helper::FindInChildren<UIGrid>(MenuController::ModeRoot(boot), "Grid: WhiteFlashTransition");
        for (const bool fadeToWhite : {true, false}) {
            events.clear();
            menus.StartWhiteOutTransition(fadeToWhite, finish);
            // Without a flash the callback runs within the call itself. With one it has to wait
            // for the end of the timeline.
            EXPECT_EQ(events, hasFlash ? "" : "finished ");
            EXPECT_TRUE(!flash || flash->GetVisibility() == UIElement::VisibilityType::Visible);
            Run();
            EXPECT_EQ(events, "finished ");
            EXPECT_TRUE(!flash || flash->GetVisibility() == UIElement::VisibilityType::Hidden);
        }
        End(menus);
    }
}

TEST_F(MenuControllerTest, AScreenThatCantBeLoadedEndsInAQuestion)
{
    Start();
    GoTo(armory);
    MenuController::TransitionToMode(perks);
    RunUntil(errorTrampoline);
    RunUntil(map);
    // The armory has ended before the failure shows, and the player is led to the map, not back to
    // the armory.
    EXPECT_EQ(events, "-map +armory -armory question +map ");
    EXPECT_EQ(GetStack(), "") << "No way leads back there";
    EXPECT_TRUE(UIManager::GetProcessControlEvents());
    EXPECT_TRUE(log.Has("The screen \"perks\" can't be loaded: Assets/perks.prefab", LogLevel::Error));
}

TEST_F(MenuControllerTest, NoFaultOfAScreenHoldsThePlayer)
{
    BootScreen::hasCover = true;
    // Nothing may stay loaded beside the armory. The troubled screen is thus unloaded on the way
    // there, which is what calls its Shutdown().
    MetaConstsManager::metaConsts->uiModeCompatibilityOverridesH = {"armory|"};
    struct Case {
        const char* place;
        // Whether the failure leads to the question. Where it doesn't, it is just logged and the
        // change goes on.
        bool isTold;
    };
    for (const Case& each : {Case{"Awake", true}, Case{"Begin", true}, Case{"CanBeginTransitionIn", false},
                             Case{"OnBeginTransitionIn", false}, Case{"OnEndTransitionIn", false}, Case{"OnBeginTransitionOut", false},
                             Case{"ProcessExit_Async", true}, Case{"End", false}, Case{"Shutdown", false}}) {
        SCOPED_TRACE(each.place);
        const MenuController& menus = Start();
        Run();
        TroubledScreen::place = each.place;
        MenuController::TransitionToMode(challenge);
        // 6 seconds, enough for the failure, the question and the way to the map.
        Run(300);
        MenuController::TransitionToMode(armory);
        Run(300);
        EXPECT_EQ(events.find("question") != std::string::npos, each.isTold) << events;
        MenuController::TransitionToMode(armory); // If the question was on the way there.
        Run(300);
        EXPECT_EQ(MenuController::GetMode(), armory);
        EXPECT_FALSE(MenuController::GenericTransitionActive());
        EXPECT_TRUE(UIManager::GetProcessControlEvents());
        EXPECT_TRUE(log.Has("Trouble"));
        // The root is null when the template has been unloaded. If it's still there, its content
        // has to be switched off.
        const SceneObject* troubled = MenuController::ModeRoot(challenge);
        EXPECT_FALSE(troubled && troubled->GetTransform().GetChildren()[0]->GetSceneObject().IsActive());
        End(menus);
    }
}

TEST_F(MenuControllerTest, AScreenMayLeadOnAtAnyTime)
{
    TroubledScreen::wantsOtherScreen = true;
    struct Case {
        const char* place;
        bool hasCover;
    };
    // The two functions of the transition are tried with a cover, Begin() also without one.
    for (const Case& each :
         {Case{"Begin", false}, Case{"Begin", true}, Case{"OnBeginTransitionIn", true}, Case{"OnEndTransitionIn", true}}) {
        SCOPED_TRACE(fmt::format("{} {}", each.place, each.hasCover));
        BootScreen::hasCover = each.hasCover;
        const MenuController& menus = Start();
        Run();
        TroubledScreen::place = each.place;
        MenuController::TransitionToMode(challenge);
        Run(100);
        // The screen ends before the next begins, even if it asked for it within its own Begin().
        EXPECT_EQ(events, "-map +challenge -challenge +armory ");
        EXPECT_EQ(MenuController::GetMode(), armory);
        EXPECT_FALSE(each.hasCover && MenuController::GenericTransitionActive());
        EXPECT_TRUE(UIManager::GetProcessControlEvents());
        End(menus);
    }
}

TEST_F(MenuControllerTest, ARestartDuringAChangeIsNotForgotten)
{
    Start();
    // The restart is asked for by the first step between the screens, when the change to the
    // armory has already been accepted.
    ComeBetweenScreens(ScreenSteps::dailyRewards, []() -> Task<> {
        MenuController::PanicExit();
        co_return;
    });
    ComeBetweenScreens(ScreenSteps::vipOffer, []() -> Task<> {
        ADD_FAILURE() << "Who has to leave is shown no offer";
        co_return;
    });
    MenuController::SetMode(armory);
    RunUntil(MenuModes::exit);
    // The mode itself is registered, but without a root its template was not loaded.
    EXPECT_EQ(MenuController::RawLogicMode(armory)->ModeRoot(), nullptr) << "It was loaded all the same";
    // From the exit no way leads back, neither by a transition nor by setting the mode.
    MenuController::TransitionToMode(map);
    MenuController::SetMode(map);
    Run();
    EXPECT_EQ(MenuController::GetMode(), MenuModes::exit);
}

TEST_F(MenuControllerTest, ARestartWaitsForALimitedTime)
{
    // Nobody keeps the source to set it, so the wait doesn't end by itself.
    const auto waitForEver = []() -> Task<> { co_await TaskSource<>(); };
    // The change is held up once by a dialog between the screens and once by a routine of the map.
    for (const bool isDialog : {true, false}) {
        SCOPED_TRACE(isDialog);
        const MenuController& menus = Start();
        if (isDialog)
            ComeBetweenScreens(ScreenSteps::vipOffer, waitForEver);
        else
            MenuController::RawLogicMode(map)->StartModeCoroutine(waitForEver());
        MenuController::TransitionToMode(armory);
        Run(100);
        EXPECT_EQ(MenuController::GetMode(), map);
        MenuController::PanicExit();
        // One frame per second, up to one second before the patience ends: the player still has to
        // be on the map. The 100 short frames below add 2 seconds and pass the limit.
        for (int seconds = 0; seconds < MenuController::exitPatience - 1; ++seconds)
            World::Frame(1);
        EXPECT_EQ(MenuController::GetMode(), map) << "It may be something that the player pays for.";
        Run(100);
        EXPECT_EQ(MenuController::GetMode(), MenuModes::exit);
        EXPECT_TRUE(UIManager::GetProcessControlEvents());
        // The step would otherwise hold up the next round, which is about the routine alone.
        ScreenSteps::vipOffer.isDue = nullptr;
        End(menus);
    }
}

TEST_F(MenuControllerTest, ARestartBeforeTheMenusBeginEndsThemWhenTheyDo)
{
    Create();
    // After one frame the menus haven't booted. The wish to leave has to be remembered until they
    // have.
    Run(1);
    MenuController::PanicExit();
    RunUntil(MenuModes::exit);
}

TEST_F(MenuControllerTest, MenusCanBeLeftAndEndInTheMiddleOfAChange)
{
    BootScreen::hasCover = true;
    // Breaks the change off after 0 to 39 frames, up to 0.78 seconds, and so in its different
    // phases. Even numbers leave through the exit first, odd ones destroy the menus right in the
    // change.
    for (int frames = 0; frames < 40; ++frames) {
        SCOPED_TRACE(frames);
        const MenuController& menus = Start();
        MenuController::TransitionToMode(armory);
        Run(frames);
        if (frames % 2 == 0) {
            MenuController::PanicExit();
            RunUntil(MenuModes::exit);
        }
        End(menus);
        Run();
        EXPECT_TRUE(UIManager::GetProcessControlEvents());
        EXPECT_FALSE(*Restart::forced);
        // However far loading had come, nothing may still hold the armory's template.
        EXPECT_EQ(pack.References(AssetOf(armory)), 0);
    }
    EXPECT_EQ(log.Count(LogLevel::Error), 0);
}

TEST_F(MenuControllerTest, KeepsOnlyScreensThatMayStay)
{
    MenuController& menus = Start();
    GoTo(armory);
    GoTo(loadout);
    EXPECT_EQ(pack.References(AssetOf(map)), 1);
    // The first entry lets the armory and boot stay beside squad. The other two name no valid pair
    // of screens and must not disturb it.
    MetaConstsManager::metaConsts->uiModeCompatibilityOverridesH = {"squad|armory+boot", "nonsense", "armory|nobody"};
    End(menus);
    EXPECT_EQ(pack.References(AssetOf(map)), 0) << "A restart begins anew";
    Start();
    GoTo(armory);
    GoTo(squad);
    EXPECT_EQ(pack.References(AssetOf(armory)), 1);
    EXPECT_EQ(pack.References(AssetOf(map)), 0);
    // An unloaded screen isn't found any more, although its mode is still registered.
    EXPECT_EQ(MenuController::RawLogicMode(map), nullptr);
}

TEST_F(MenuControllerTest, ShowsWhatComesBetweenScreens)
{
    const auto note = [](const char* name) {
        return [name]() -> Task<> {
            events += fmt::format("{} ", name);
            co_return;
        };
    };
    Start();
    ComeBetweenScreens(ScreenSteps::dailyRewards, note("rewards"));
    ComeBetweenScreens(ScreenSteps::vipOffer, note("vip"));
    // Replaces the condition set one line above. This step is due on the way to the armory and not
    // on the way to squad.
    ScreenSteps::vipOffer.isDue = Bind([](MenuModes, MenuModes to) { return to == armory; });
    ComeBetweenScreens(ScreenSteps::scriptedOffer, note("offer"));
    GoTo(armory);
    GoTo(squad);
    // The steps run one after another before the old screen ends, so the player still sees it
    // behind them.
    EXPECT_EQ(events, "rewards vip offer -map +armory rewards offer -armory +squad ");
}

TEST_F(MenuControllerTest, ThePlayerCanPressWhatComesBetweenScreens)
{
    BootScreen::hasCover = true;
    Start();
    Run();
    // The player can press something if input is handled and no cover lies over the screen.
    const auto isFree = [] { return UIManager::GetProcessControlEvents() && !MenuController::GenericTransitionActive(); };
    const auto open = []() -> SceneObject& {
        SceneObject& dialog = SceneObject::Create("Dialog");
        dialog.AddComponent<UIRoot>().SetModal(true);
        return dialog;
    };
    const TaskSource<> found, answer;
    // The step first waits, as for an answer of the server, and then shows a dialog until it's
    // answered. The test moves it on by setting the two sources.
    ComeBetweenScreens(ScreenSteps::vipOffer, [open, found, answer]() -> Task<> {
        co_await found;
        SceneObject& dialog = open();
        co_await answer;
        World::Destroy(&dialog);
    });
    // This dialog is open before the change and must not be taken for one that the step shows, or
    // input would be free too early.
    open(); // On the map, which he leaves from there.
    MenuController::TransitionToMode(armory);
    Run();
    EXPECT_FALSE(isFree()) << "It may find nothing to show.";
    found.Set();
    Run();
    // With the dialog open, the cover and the lock have to give way, or nobody could answer it.
    EXPECT_TRUE(isFree());
    answer.Set();
    // Once it's answered, both return for the rest of the change.
    RunUntil(noMode);
    EXPECT_FALSE(UIManager::GetProcessControlEvents());
    EXPECT_TRUE(MenuController::GenericTransitionActive());
    RunUntil(armory);
    Run();
    EXPECT_TRUE(isFree());
}

TEST_F(MenuControllerTest, WhatComesBeforeTheFirstScreenMayLeadToAnother)
{
    ComeBetweenScreens(ScreenSteps::dailyRewards, []() -> Task<> {
        // Asked for while the menus are still on their way to the map, which is the first screen
        // otherwise.
        MenuController::TransitionToMode(armory);
        co_return;
    });
    Start(armory);
    EXPECT_EQ(MenuController::GetMode(), armory);
}

TEST_F(MenuControllerTest, ScreensWorkWithTheElementsOfTheirTemplate)
{
    // Only the map stays beside the armory. The template of the ranks is unloaded there, so the
    // second visit gets a new one.
    MetaConstsManager::metaConsts->uiModeCompatibilityOverridesH = {"armory|map"};
    Start();
    for (int visit = 0; visit < 2; ++visit) { // With a new template each time.
        GoTo(leaderboard);
        // Taken anew on each visit, as the elements belong to the template of that visit.
        const UIElementCollection_Ranks& elements = MenuController::RawLogicMode<RanksScreen>()->elements;
        const std::vector<UIRoot*> roots = MenuController::ModeUIRoots(leaderboard);
        // The order is that of the fields, and the root that isn't set is left out instead of
        // appearing as null.
        EXPECT_EQ(roots, (std::vector<UIRoot*>{elements.uiRootBest, elements.uiRootOwn}));
        for (const UIRoot* root : roots)
            EXPECT_TRUE(root->GetSceneObject().IsActive() && !root->IsDeactivated());
        EXPECT_EQ(elements.uiRootBest->GetCameraUI(), MenuController::MainUICamera());
        EXPECT_EQ(*RankBell::listeners, 1);
        GoTo(armory);
        EXPECT_EQ(*RankBell::listeners, 0);
        // One error per visit, about the root that the template doesn't set.
        EXPECT_EQ(log.Count(LogLevel::Error), visit + 1);
    }
    EXPECT_TRUE(log.Has("MenuMode_ElementCollection_Ranks : uiRootForgotten is NULL"));
}

TEST_F(MenuControllerTest, NothingHappensWithoutMenus)
{
    // No menus have been created here. The calls have to return without effect, and the queries
    // give an empty list, the map as previous mode and undefined as the current one.
    MenuController::PushMode(armory);
    EXPECT_EQ(GetStack(), "");
    EXPECT_EQ(MenuController::GetPreviousMode(), map);
    EXPECT_FALSE(MenuController::GetHasPushedMode(armory));
    MenuController::RemovePreviousMode();
    EXPECT_EQ(MenuController::RemovePreviousMode(armory), 0);
    MenuController::TransitionToMode(inGame);
    MenuController::TransitionToPreviousMode();
    MenuController::OnUIModeBeginTransitionOut(inGame);
    MenuController::ProcessTransitionOut(map, armory);
    MenuController::ForceRestart();
    EXPECT_EQ(MenuController::GetMode(), undefined);
}

TEST_F(MenuControllerTest, GivesTheBackKeyToTheLastWhoWantsIt)
{
    MenuController& menus = Start();
    // Presses and releases the key and returns what that has called, leaving the events empty for
    // the next press.
    const auto press = [] {
        for (const bool down : {true, false}) {
            Input::Send(KeyChange{KeyCode::Escape, down});
            World::Frame(0.02f);
        }
        return std::exchange(events, {});
    };
    const MenuController::BackButtonDelegate first = Bind([] { events += "first"; }), second = Bind([] { events += "second"; });
    menus.PushBackButtonDelegate(first);
    menus.PushBackButtonDelegate(second);
    // The same callback may be pushed twice. A press calls just the one pushed last, not all
    // three.
    menus.PushBackButtonDelegate(first);
    EXPECT_EQ(press(), "first");
    menus.PopBackButtonDelegate(first);
    EXPECT_EQ(press(), "second");
    // With the pop above these are three for two pushes, so at least one finds nothing to take.
    // The second callback must not suffer from that.
    menus.PopBackButtonDelegate(first);
    menus.PopBackButtonDelegate(first);
    EXPECT_EQ(press(), "second");
}

TEST_F(MenuControllerTest, CamerasAreOnWhileSomebodyUsesThem)
{
    MenuController& menus = Start();
    using ID = MenuController::UICameraID;
    const SceneObject& camera = MenuController::GetUICamera(ID::Overlay)->GetSceneObject();
    SceneObject& other = SceneObject::Create("Other");
    MenuController::PushCameraUsage(ID::Overlay, menus);
    MenuController::PushCameraUsage(ID::Overlay, other);
    // One of two users has left, so the camera has to stay on.
    MenuController::PopCameraUsage(ID::Overlay, menus);
    EXPECT_TRUE(camera.IsActive());
    // This user goes without giving the camera back. A destroyed user must not keep it on.
    World::Destroy(&other);
    World::Frame(0.02f);
    MenuController::PopCameraUsage(ID::Overlay, menus);
    EXPECT_FALSE(camera.IsActive());
    // Layer 12 is drawn by the overlay camera, and layer 9 has none.
    EXPECT_EQ(MenuController::GetLayerCamera(12), MenuController::GetUICamera(ID::Overlay));
    EXPECT_EQ(MenuController::GetLayerCamera(9), nullptr);
    // Create() makes no camera for the background, so none is found.
    EXPECT_EQ(MenuController::GetUICamera(ID::Background), nullptr);
}
