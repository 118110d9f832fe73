#include "flow/sessions/GameSession.h"
#include "engine/World.h"
#include "flow/sessions/GameSessionController.h"

namespace
{

TEST(GameSessionTest, WithoutALevelItIsReadyAtOnceAndCanBeReleased)
{
    World::Reset();
    const auto session = std::make_shared<GameSession>("");
    GameSessionController::SetNextSession(session);
    EXPECT_FALSE(GameSessionController::WaitForPendingSession());
    const auto start = GameSessionController::ProcessPendingSession(nullptr);
    ASSERT_TRUE(start->KeepWaiting());
    for (int frame = 0; frame < 10 && start->KeepWaiting(); ++frame)
        World::Frame(0.1f);
    EXPECT_EQ(GameSessionController::ActiveSession(), session);
    EXPECT_FALSE(session->KeepWaiting() || session->Error() || session->Fail());

    GameSessionController::ReleaseSession(true);
    EXPECT_EQ(GameSessionController::ActiveSession(), nullptr);
    ASSERT_TRUE(session->KeepWaiting());
    for (int frame = 0; frame < 10 && session->KeepWaiting(); ++frame)
        World::Frame(0.1f);
    EXPECT_FALSE(session->KeepWaiting());
}

} // namespace
