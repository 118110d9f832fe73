// What can happen to somebody in a raid while the server fails and declines.
#include "engine/platform/MessageBox.h"
#include "flow/boot/GameFlow.h"
#include "frontend/events/EventEntry.h"
#include "frontend/raids/RaidSlots.h"
#include "server/ServerClock.h"
#include "standin/messages/RaidBosses.h"
#include "tests/frontend/events/EventVisit.h"
#include "ui/shell/dialogs/ModalDialog_GenericConfirmation.h"

namespace
{

enum class Trouble { Leaves, Restarts, EventEnds, BossFallsElsewhere };
// Serves as the suffix of the test's name. The array follows the order of the enum, and at()
// throws if a value has no name here.
std::string GetName(Trouble trouble)
{
    constexpr std::array names{"Leaves", "Restarts", "EventEnds", "BossFallsElsewhere"};
    return names.at(static_cast<std::size_t>(trouble));
}

/// How far he gets.
enum class Point { Entering, Overview, Buying, Loadout, Starting, Loading, Fight, Result, Return, Collecting };
// In the order of his way through the event. A new Point has to be added here too, or it isn't
// visited.
constexpr std::array allPoints{Point::Entering, Point::Overview, Point::Buying, Point::Loadout, Point::Starting,
                               Point::Loading,  Point::Fight,    Point::Result, Point::Return,  Point::Collecting};

// Drives the real screens by polling: GoTo repeats GoOn until IsAt holds, Meet brings the trouble
// at that moment, and GoHome leads back to the map.
class EventTroubleTest : public EventVisitTest, public testing::WithParamInterface<Trouble>
{
protected:
    static constexpr std::int64_t diamonds = 300, price = 10;

    static bool IsWaiting() { return UIHelper::IsWaitingForServer(); }
    static bool IsOnTheWay() { return MenuController::GenericTransitionActive() || MenuController::IsLeavingScreen(); }
    // The mode changes before the mission has started, so both are asked, and there may be no
    // mission yet.
    static bool IsFighting()
    {
        return MenuController::GetMode() == MenuModes::inGame && MissionManager::Current() && MissionManager::Current()->missionStarted;
    }

    /// Each tenth message is lost, and each tenth is declined.
    void SetTrouble(bool isThere, int daysAhead = 0) const
    {
        // Faults and time shift are sent together, so a call without days also sets the shift to
        // 0. Four days are 4 * 86400 = 345600 seconds.
        SetFaults(fmt::format(R"({{"secondsAhead": {}, "faults": [{}]}})", daysAhead * 86'400,
                              isThere ? R"({"every": 10, "failure": "RequestLost"}, {"every": 10, "error": "GracefulFail:No"})" : ""));
    }
    void SetDay(bool isThere, int ahead) const
    {
        SetTrouble(isThere, ahead);
        // Read after the shift has been set, so that the game's clock follows the server's.
        ServerClock::SetServerTime(server->GetTime());
    }
    // Without a change this only reads and writes nothing back. The record is returned by value
    // because the changes it lives in end with the function.
    RaidRecord ChangeBosses(const std::function<void(MetaRaidBoss&)>& change = {}) const
    {
        const ServerRecords records(serverFolder.path);
        ServerRecords::Changes changes(records);
        auto& record = changes.Get<RaidRecord>("cartelOwls");
        if (change) {
            std::ranges::for_each(record.bosses, change);
            changes.Write().Keep(serverFolder.path);
        }
        return record;
    }

    /// What he has reached, if it is this.
    static bool IsAt(Point point)
    {
        MenuMode_EventMission* screen = GetScreen();
        const auto isIn = [&](InterfaceMode state) { return screen && screen->GetInterfaceMode() == state; };
        // Points may overlap: Overview doesn't ask whether the server is being waited for, so it
        // can hold together with Buying. What sets Buying and Starting apart is the waiting.
        switch (point) {
        case Point::Entering:
            return screen && !screen->CanBeginTransitionIn();
        case Point::Overview:
            return isIn(InterfaceMode::Overview) && !screen->TransitionInActive();
        case Point::Buying:
            return isIn(InterfaceMode::Overview) && IsWaiting();
        case Point::Loadout:
            return isIn(InterfaceMode::Loadout) && !screen->TransitionInActive();
        case Point::Starting:
            return isIn(InterfaceMode::Loadout) && IsWaiting();
        case Point::Loading:
            return isIn(InterfaceMode::Loading);
        case Point::Fight:
            return IsFighting();
        case Point::Result:
            return ModalDialog_MissionComplete::IsShowing();
        case Point::Return:
            return screen && screen->GetSituation().GetBoss(0) && screen->GetSituation().GetBoss(0)->hasAttacked;
        case Point::Collecting:
            return screen && IsWaiting() && screen->GetSituation().GetBoss(0) && screen->GetSituation().GetBoss(0)->hasOpenAttack;
        }
        return false;
    }
    /// One step on his way to the reward of a boss.
    void GoOn()
    {
        if (MessageBox::GetTop())
            return MessageBox::Answer(0); // After it the game boots again.
        if (ModalDialog_MissionComplete* result =
                ModalDialog_MissionComplete::IsShowing() ? World::FindObject<ModalDialog_MissionComplete>() : nullptr)
            return Touch(result->buttonContinue->GetSceneObject());
        if (IsFighting()) {
            if (CutsceneManager::IsPlaying())
                CutsceneManager::Instance()->SkipClicked();
            else if (!GetMission().MissionEndRequested())
                ShootOnce();
            return;
        }
        if (IsWaiting())
            return;
        if (UIRoot::IsModalActive())
            return ModalDialogPrefabBase::OnExitUI();
        MenuMode_EventMission* screen = GetScreen();
        if (IsOnTheWay() || (screen && screen->TransitionInActive()))
            return;
        if (!screen) {
            // Opening takes several frames, so a second task must not be started while the first
            // one runs.
            if (MenuController::GetMode() == MenuModes::map && !opening.IsRunning())
                opening = World::StartTask(OpenEvent(FindEvent(LeaderboardEventType::RaidBoss)));
            else if (MenuController::GetMode() != MenuModes::map)
                MenuController::TransitionToHome();
        } else if (screen->GetInterfaceMode() == InterfaceMode::Overview) {
            // The one button used in the overview, so buying, going on to the loadout and
            // collecting all have to come from it.
            Touch(Stage(0).buttonAction->GetSceneObject());
        } else if (screen->GetInterfaceMode() == InterfaceMode::Loadout) {
            Touch(Elements().buttonActionRight->GetSceneObject());
        } else if (Elements().loadingScreenUI->buttonOverlayContinue->IsEnabled()) {
            Touch(Elements().loadingScreenUI->buttonOverlayContinue->GetSceneObject());
        }
    }
    bool GoTo(Point point)
    {
        // Looks before each step, so as not to walk past a point already reached, and again after
        // it.
        return AwaitThat([&] {
            if (!IsAt(point))
                GoOn();
            return IsAt(point);
        });
    }
    /// Whatever he was doing. A fight has to be ended.
    bool GoHome()
    {
        // He is home only on the map with no dialog, transition, request or opening under way. A
        // loading screen isn't left but followed into the fight, which GoOn then ends.
        return AwaitThat([&] {
            if (IsFighting() || UIRoot::IsModalActive() || MessageBox::GetTop())
                GoOn();
            else if (!IsOnTheWay() && !IsWaiting() && !opening.IsRunning()) {
                if (MenuController::GetMode() == MenuModes::map)
                    return true;
                if (!GetScreen() || GetScreen()->GetInterfaceMode() != InterfaceMode::Loading)
                    MenuController::TransitionToHome();
                else
                    GoOn();
            }
            return false;
        });
    }
    void Meet(Trouble trouble)
    {
        switch (trouble) {
        case Trouble::Leaves:
            // A fight isn't left here; GoHome plays it to its end.
            if (!IsFighting())
                MenuController::TransitionToHome();
            break;
        case Trouble::Restarts: {
            // Taken before the restart, as a higher count is the sign that the shell has started
            // anew.
            const auto count = GameFlow::ShellCycleCount();
            SetTrouble(false); // What can go wrong in a boot has tests of its own.
            MenuController::ForceRestart();
            ASSERT_TRUE(AwaitThat([&] { return GameFlow::ShellCycleCount() > count; }));
            ASSERT_TRUE(AwaitMode(MenuModes::map));
            SetTrouble(true);
            break;
        }
        case Trouble::EventEnds:
            // The faults stay on while the day moves, so the end of the event has to be learnt
            // through a failing server.
            SetDay(true, 4);
            Run(2.5f);
            break;
        case Trouble::BossFallsElsewhere:
            // Changes all bosses in the server's records, behind the back of the running game.
            ChangeBosses([](MetaRaidBoss& boss) { boss.health = 0; });
            Run(2.5f);
            break;
        }
    }

    // Kept between calls, since GoOn and GoHome both ask whether the event is still being opened.
    TaskHandle opening;
};

TEST_P(EventTroubleTest, CatchesNobody)
{
    Start();
    ASSERT_TRUE(EnterCartel());
    // Goes home twice: first with the trouble still there, then with faults off and the day set
    // back, in case the recovery brings up something more. The count of loaded components is what
    // the check for growth compares.
    const auto visit = [this](Point point) {
        SCOPED_TRACE(static_cast<int>(point));
        SetTrouble(true);
        EXPECT_TRUE(GoTo(point));
        Meet(GetParam());
        EXPECT_TRUE(GoHome());
        SetDay(false, 0);
        Run(1);
        EXPECT_TRUE(GoHome());
        return World::FindAllLoaded<Component>().size();
    };
    for (const Point point : allPoints) {
        visit(point);
        // Later points would start from a broken state and only repeat the failure.
        if (HasFailure())
            return;
    }
    std::size_t objects = visit(Point::Overview);
    bool grows = true;
    for (int i = 0; i < 4 && grows; ++i) { // What an answer that was lost has kept away may come once.
        // Passes as soon as one visit adds nothing: 500, 503, 503 is fine after two rounds, while
        // 500, 501, 502, 503, 504 fails.
        const std::size_t before = std::exchange(objects, visit(Point::Overview));
        grows = objects > before;
    }
    EXPECT_FALSE(grows) << "Each visit leaves something.";
    const RaidRecord record = ChangeBosses();
    // Lost answers and repeated requests must not charge twice: with three bosses at least 300 - 3
    // * 10 = 270 have to be left.
    EXPECT_GE(Get("commodityHard"), diamonds - price * std::ssize(record.bosses));
}

INSTANTIATE_TEST_SUITE_P(All, EventTroubleTest,
                         testing::Values(Trouble::Leaves, Trouble::Restarts, Trouble::EventEnds, Trouble::BossFallsElsewhere),
                         [](const auto& info) { return GetName(info.param); });

} // namespace
