/*
 * Boots the program to the map, starts sessions on the range and breaks them off in several ways:
 * by a restart while paused or loading, by repeated completion, and by a mission that refuses or
 * fails to start. Afterwards the map must be back, the range gone and, where objects are counted,
 * their number steady. The tests share one mission script, which they change before PlayMission
 * hands it to a new session. Restarts are scheduled through ErrorManager and then awaited by
 * running frames.
 */
#include "engine/Log.h"
#include "engine/Scene.h"
#include "engine/Time.h"
#include "engine/platform/MessageBox.h"
#include "exhibits/range/Balloons.h"
#include "exhibits/range/RangeVisit.h"
#include "flow/FlowServices.h"
#include "flow/boot/GameFlowController.h"
#include "flow/menus/MenuController.h"
#include "flow/sessions/GameSession.h"
#include "flow/sessions/GameSessionController.h"
#include "flow/sessions/PauseManager.h"
#include "player/ErrorManager.h"
#include "tests/flow/sessions/MadeUpMission.h"
#include "tests/support/ProgramTest.h"
#include "ui/shell/dialogs/ModalDialog_GenericConfirmation.h"

namespace
{

using enum MenuModes;

/// Sessions that don't end as the player would expect.
class SessionFlowTest : public ProgramTest
{
protected:
    // The level is set before the boot, and each test body begins on the map. EXPECT stands here
    // because the ASSERT macros can't be used in a constructor.
    SessionFlowTest()
    {
        script->level = "Range";
        Start();
        EXPECT_TRUE(AwaitMode(map));
    }

    static void AwaitRestart()
    {
        // Waiting for the menu to stop comes first. The mode could still be the map from before
        // the restart, and the second wait would then end at once.
        ASSERT_TRUE(AwaitThat([] { return !MenuController::MenuRunning(); }));
        ASSERT_TRUE(AwaitMode(map));
    }
    void PlayMission() const
    {
        GameSessionController::SetNextSession(std::make_shared<GameSession>(MadeUpMission(script)));
        MenuController::TransitionToMode(inGame);
    }
    // "Rail" stands for the whole range: its presence in the world tells whether the scene is
    // there.
    static bool IsRangeShown() { return World::FindSceneObject("Rail"); }

    const std::shared_ptr<MissionScript> script = std::make_shared<MissionScript>();
    // Built before the constructor's body runs, so it is already there during the boot.
    const LogCapture log;
};

TEST_F(SessionFlowTest, ARestartEndsThePausedRange)
{
    std::size_t objects = 0;
    for (int visit = 0; visit < 3; ++visit) {
        VisitRange();
        ASSERT_TRUE(AwaitMode(inGame));
        EXPECT_TRUE(IsRangeShown());
        Press(KeyCode::Escape);
        ASSERT_TRUE(MessageBox::GetTop() && PauseManager::GamePaused());
        ErrorManager::Instance()->ScheduleRestart({.errorData = "test"});
        AwaitRestart();
        // The box that Escape opened is answered only after the restart. That late answer must
        // neither bring the range back nor leave time stopped.
        MessageBox::Answer(1);
        World::Frame(0.01f);
        World::Frame(0.01f);
        EXPECT_TRUE(MenuController::GetMode() == map && !IsRangeShown());
        EXPECT_TRUE(Time::scale == 1 && !PauseManager::GamePaused());
        const std::size_t now = World::FindAllLoaded<SceneObject>().size();
        // std::exchange stores the new count and returns the last one. The first visit therefore
        // compares 0 with 0, and each later one compares its count with that of the visit before.
        EXPECT_EQ(std::exchange(objects, now), visit == 0 ? 0 : now);
    }
}

TEST_F(SessionFlowTest, ARestartEndsASessionThatLoads)
{
    // The first delay could still run out within a long wait, while the second stands for a load
    // that practically never ends.
    for (const float seconds : {8.f, 1'000'000.f}) {
        FlowServices::loadMiscWeapons = Bind([=]() -> Task<> { co_await Seconds{seconds}; });
        GameSessionController::StartSession(std::make_shared<GameSession>("Range"), nullptr);
        // The scene is found while the weapons step still waits, so the restart strikes in the
        // middle of loading.
        ASSERT_TRUE(AwaitThat([] { return Scene::Find("Range") != nullptr; }));
        // Taken away before the restart, so that later loads don't wait on it.
        FlowServices::loadMiscWeapons = nullptr;
        ErrorManager::Instance()->ScheduleRestart({.errorData = "test"});
        AwaitRestart();
        EXPECT_FALSE(Scene::Find("Range"));
        EXPECT_FALSE(GameSessionController::LoadingSession());
    }
}

TEST_F(SessionFlowTest, MissionsLeaveNothingBehind)
{
    std::size_t objects = 0;
    FlowServices::showMissionEnd = Bind([]() -> Task<> { co_return; }); // What happens in the range meanwhile goes by chance.
    PlayMission();
    for (int round = 0; round < 3; ++round) {
        ASSERT_TRUE(AwaitMode(inGame));
        EXPECT_TRUE(IsRangeShown());
        GameSessionController::OnMissionComplete(true, map, "");
        ASSERT_TRUE(AwaitMode(map));
        for (Balloon* balloon : World::FindAllLoaded<Balloon>()) // Some come and go by themselves.
            if (balloon->GetName().ends_with("(Clone)"))
                World::DestroyImmediate(&balloon->GetSceneObject());
        const std::size_t now = World::FindAllLoaded<Object>().size();
        EXPECT_EQ(std::exchange(objects, now), round == 0 ? 0 : now);

        // The next round plays the same session object again instead of a new one, so the later
        // counts also cover a replay.
        const auto replay = GameSessionController::ActiveSession();
        replay->PromoteMissionInstance();
        replay->PromoteScenarioInstance();
        GameSessionController::SetNextSession(replay);
        MenuController::TransitionToMode(inGame);
    }
    // The message is put together only when the check fails, and then the log holds at least one
    // line.
    EXPECT_EQ(log.Count(LogLevel::Error), 0) << log.lines.back().second;
}

TEST_F(SessionFlowTest, TellsOnceWhyAMissionCantBegin)
{
    script->refusesStart = true;
    PlayMission();
    // Set by hand so that the check below can show that a refused start clears it.
    MenuController::Instance()->gamePlayGameSession = GameSessionController::PendingSession();
    ASSERT_TRUE(AwaitThat([] { return ModalDialog_GenericConfirmation::IsActive(); }));
    Run(0.5f);
    Touch("Button: Positive Action");
    ASSERT_TRUE(AwaitMode(map));
    EXPECT_FALSE(MenuController::Instance()->gamePlayGameSession) << "The map would load it again.";
    EXPECT_FALSE(IsRangeShown());

    // This time a step fails, which leads to a question box and a restart instead of the dialog.
    // The script still has refusesStart set.
    script->failingStep = "start";
    PlayMission();
    ASSERT_TRUE(AwaitQuestion());
    // Three seconds pass without an answer, time enough for a restart that doesn't wait for the
    // player.
    for (int frame = 0; frame < 300; ++frame)
        World::Frame(0.01f);
    MessageBox::Answer(0);
    AwaitRestart();
    EXPECT_FALSE(MessageBox::GetTop());
    // One boot comes from Start and one from the restart, so a further one would make it 3.
    EXPECT_EQ(GameFlowController::Instance()->FlowStageCount("Boot"), 2) << "It doesn't begin before the player has read that.";
}

} // namespace
