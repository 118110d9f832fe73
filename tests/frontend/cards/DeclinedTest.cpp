// What the player reads when the server declines what he wants.
#include "flow/menus/MenuController.h"
#include "frontend/cards/StarBarRewards.h"
#include "frontend/cartels/CartelMembership.h"
#include "frontend/challenges/ChallengeClaims.h"
#include "frontend/chat/ChatMutes.h"
#include "frontend/friends/FriendManager.h"
#include "frontend/profiles/ModalDialog_ProfileView.h"
#include "frontend/pvp/PvPChests.h"
#include "tests/support/ProgramTest.h"
#include "ui/framework/lookup/UIHelper.h"
#include "ui/framework/root/UIRoot.h"
#include "ui/shell/dialogs/ModalDialog_GenericConfirmation.h"

namespace
{

class DeclinedTest : public ProgramTest
{
};

// Each row pairs a server message with an action that sends it. The loop has the server decline
// that message, starts the action, and expects a confirmation and, once that is closed, no task,
// dialog or waiting state.
TEST_F(DeclinedTest, WhateverHeWantedHeIsToldAndNothingWaits)
{
    using Usage = StarBarManager::Usage;
    // Static, so the lambdas below can use it without a capture; with a capture they wouldn't
    // convert to plain function pointers.
    static const MetaID other("madeupFreya");
    const struct {
        const char* message;
        // Starts the task only when called, which the loop does after the game is up. Returning a
        // TaskHandle lets tasks with different results share one array.
        TaskHandle (*want)();
    } wishes[] = {
        {"CFRequest", [] { return TaskHandle(World::StartTask(FriendManager::Instance()->InvitePlayer(other))); }},
        {"CFAccept", [] { return TaskHandle(World::StartTask(FriendManager::Instance()->AcceptFriend(other))); }},
        {"CFRemove", [] { return TaskHandle(World::StartTask(FriendManager::Instance()->RemoveFriend(other))); }},
        {"CFAction", [] { return TaskHandle(World::StartTask(FriendManager::Instance()->AcceptAndSendGift(other))); }},
        {"CFActionAll", [] { return TaskHandle(World::StartTask(FriendManager::Instance()->AcceptAndSendGiftsToAll())); }},
        {"ProfilePeek", [] { return TaskHandle(World::StartTask(ModalDialog_ProfileView::ShowPlayer(other))); }},
        {"ChatUpdateMutes", [] { return TaskHandle(World::StartTask(AddMute(other, "Freya"))); }},
        {"JoinCartel", [] { return TaskHandle(World::StartTask(JoinCartel(MetaID("cartelOwls")))); }},
        {"LevelUp", [] { return TaskHandle(World::StartTask(PvPChests::Unlock(other, false))); }},
        {"FinishLevelUp", [] { return TaskHandle(World::StartTask(PvPChests::FinishUnlocking(other))); }},
        {"StarBarReward", [] { return TaskHandle(World::StartTask(CollectStarBarReward(Usage::Missions, {}))); }},
        {"FriendBarReward", [] { return TaskHandle(World::StartTask(CollectStarBarReward(Usage::Friends, {}))); }},
        {"EventBarReward", [] { return TaskHandle(World::StartTask(CollectStarBarReward(Usage::KillCount, {}))); }},
        {"ClngePoints", [] { return TaskHandle(World::StartTask(CollectChallengePoints("wins", {}))); }},
        {"CFCreateLinkQ", [] { return TaskHandle(World::StartTask(FriendManager::Instance()->ShowInviteContactUI())); }},
        {"ClngeReward", [] { return TaskHandle(World::StartTask(ClaimChallengeReward({}, 1, {}))); }},
    };
    Start();
    ASSERT_TRUE(AwaitMode(MenuModes::map));
    for (const auto& [message, want] : wishes) {
        SCOPED_TRACE(message);
        // Doubled braces come out of the format as single ones, so the first round sets {"faults":
        // [{"message": "CFRequest", "error": "GracefulFail:No"}]}.
        SetFaults(fmt::format(R"({{"faults": [{{"message": "{}", "error": "GracefulFail:No"}}]}})", message));
        const TaskHandle wish = want();
        // Both conditions have to hold at once: the player is told, and the waiting state is
        // already gone while he reads.
        ASSERT_TRUE(AwaitThat([] { return ModalDialog_GenericConfirmation::IsActive() && !UIHelper::IsWaitingForServer(); }));
        Run(0.5f);
        Press(KeyCode::Escape);
        // An EXPECT, so that a wish which leaves something behind doesn't keep the remaining ones
        // from being tried.
        EXPECT_TRUE(AwaitThat([&] { return !wish.IsRunning() && !UIRoot::IsModalActive() && !UIHelper::IsWaitingForServer(); }));
    }
}

} // namespace
