/*
 * Lets time pass in the world without input and checks what the inactivity test makes of it. The
 * steps share one controller and its clock, so their order counts.
 */
#include "flow/boot/GameFlowController.h"

#include "engine/input/Input.h"
#include "ui/framework/input/InputManager.h"

using enum GameFlowController::InactivityTimeOutResult;

TEST(GameFlowControllerTest, TellsWhenThePlayerIsGone)
{
    World::Reset();
    const auto test = [](int seconds) { return GameFlowController::TestInactivityTimeOut(seconds); };
    GameFlowController::enableInactivityTimeOut = true;
    EXPECT_EQ(test(30), noRestart) << "There is no game yet";

    Zub::InputManager::Create();
    auto& flow = SceneObject::Create("Boot").AddComponent<GameFlowController>();
    flow.SetEnabled(false); // It would start the game.
    GameFlowController::InitInactivityTimeOut();
    World::Frame(29);
    EXPECT_EQ(test(30), noRestart);
    Input::Send(Touch{.fingerId = 1, .phase = TouchPhase::Began});
    // 29 + 2 = 31 seconds exceed the limit of 30, as the touch in between doesn't count yet. A
    // limit of 0 turns the test off.
    World::Frame(2);
    EXPECT_EQ(test(0), noRestart) << "Never";
    EXPECT_EQ(test(30), notifyRestart) << "The touch counts from the next time on";
    EXPECT_EQ(test(30), noRestart);

    // The forced result needs no waiting, but the switch below still overrules it.
    flow.forceTimeoutResult = silentRestart;
    EXPECT_EQ(test(30), silentRestart);
    GameFlowController::enableInactivityTimeOut = false;
    EXPECT_EQ(test(30), noRestart);
}
