#include "engine/Log.h"
#include "engine/Time.h"
#include "engine/web/WebRequest.h"
#include "flow/menus/MenuController.h"
#include "frontend/pvp/MenuMode_PvP_1v1_Lobby.h"
#include "player/ErrorManager.h"
#include "player/MissionRequests.h"
#include "player/ProfileManager.h"
#include "pvp/PVPManager.h"
#include "pvp/lobby/PvPRequests.h"
#include "pvp/match/PVPMatch.h"
#include "server/ServerClock.h"
#include "tests/support/MissionTest.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/widgets/XUIButtonHelper.h"

namespace
{

/// From the map into matches with the made-up opponent. The server's clock goes on with the game's.
class MatchVisitTest : public MissionTest
{
protected:
    static PVPMatch* GetMatch() { return PVPManager::Instance()->SessionMatch().get(); }
    static std::int64_t Count(std::string_view commodity) { return ProfileManager::Instance()->Commodity(commodity); }
    void Plan(std::string_view json) const { Files::ReplaceInCache(serverFolder.path / "Rival.json", json); }

    /// False if that takes too long, in seconds of the game.
    bool Wait(const std::function<bool()>& isSo, float limit)
    {
        constexpr float step = 0.04f;

        for (float time = 0; time < limit; time += step) {
            if (isSo())
                return true;
            AwaitThat([] { return !WebRequest::IsAnyOpen(); });
            World::Frame(step);
            played += step;
            const auto gone = std::chrono::duration<double>(std::chrono::steady_clock::now() - begin).count();
            if (const auto ahead = aheadBefore + std::lround(played - gone); std::exchange(secondsAhead, ahead) != ahead)
                SetFaults(fmt::format(R"({{"secondsAhead": {}}})", ahead));
        }
        return isSo();
    }
    void BeginClocks()
    {
        begin = std::chrono::steady_clock::now();
        played = 0;
        aheadBefore = secondsAhead;
        ServerClock::SetServerTime(server->GetTime());
    }

    /// Into the first round.
    bool EnterMatch()
    {
        const auto isButton = [](const char* name) {
            const SceneObject* button = World::FindSceneObject(name);
            return button && button->IsActive();
        };
        if (!AwaitMode(MenuModes::pvp1v1Lobby) || !isButton("Button: Find"))
            return false;
        Run(0.5f);
        BeginClocks();
        Touch("Button: Find");
        return Wait([] { return GetMatch() && GetMatch()->MatchPlayModeActive(); }, 60);
    }
    /// Hits the opponent once in each round, if he may, and goes on until the player is back in the lobby. What stands there.
    std::string Finish(int hits)
    {
        const bool isBack = Wait(
            [&] {
                if (GetMatch() && GetMatch()->CanReplicateShots() && hits > 0 &&
                    GetMatch()->Times().GetSecondsLeft(MatchTime::IntroEnd) < -2) {
                    --hits;
                    GetMatch()->ReplicateShot(GetMatch()->MyKey(), GetMatch()->OpponentKey(), MetaPvPShotType::Kill, {.damage = 255});
                }
                return MenuController::GetMode() == MenuModes::pvp1v1Lobby;
            },
            300);
        return isBack && AwaitMode(MenuModes::pvp1v1Lobby)
                   ? World::FindObject<MenuMode_ElementCollection_PvP_1v1_Lobby>()->elements.uiTextBlockState->GetText()
                   : "";
    }

private:
    std::chrono::steady_clock::time_point begin;
    double played = 0;
    long secondsAhead = 0, aheadBefore = 0;
};

TEST_F(MatchVisitTest, EachMatchLeadsBackToTheLobbyAndPaysOnce)
{
    RestartServer(); // Which now has the sample's made-up players.
    Start();
    ASSERT_TRUE(AwaitMenu() && AwaitMode(MenuModes::map));
    Run(1);
    Touch("Match");
    struct Case {
        const char* plan;
        int hits;
        const char* result;
        int trophies, wins, chests;
    };
    int trophies = 0, wins = 0, chests = 0;
    for (const Case& each :
         {Case{R"({"player": "madeupAda", "killsAfter": [0]})", 2, "You won the last match.", 20, 1, 1},
          {R"({"player": "madeupAda", "killsAfter": [5]})", 0, "You lost the last match.", -10, 0, 0},
          {R"({"player": "madeupAda", "killsAfter": [0], "silentAfter": 20})", 0, "You won the last match.", 20, 1, 1}}) {
        Plan(each.plan);
        const std::int64_t energy = Count("commodityPvPEnergy");
        ASSERT_TRUE(EnterMatch()) << each.plan;
        EXPECT_EQ(Count("commodityPvPEnergy"), energy - 1);
        const std::string uid = GetMatch()->MatchKey();
        EXPECT_EQ(Finish(each.hits), each.result) << each.plan;
        trophies += each.trophies;
        wins += each.wins;
        chests += each.chests;
        const auto again = RequestPvPMatchEnd(uid, MetaEndMissionData());
        Await(*again);
        EXPECT_EQ(again->Acknowledge(), Outcome::Declined);
        EXPECT_EQ(Count("commodityLTrophy"), trophies) << each.plan;
        EXPECT_EQ(Count("commodityWinPvP"), wins) << each.plan;
        EXPECT_EQ(std::ranges::count_if(ProfileManager::Instance()->MiscCards(),
                                        [](const SharedCard& card) { return PVPManager::GetIsChestCard(*card); }),
                  chests);
    }
}

TEST_F(MatchVisitTest, WhoGivesUpTheSearchHasHisStakeBack)
{
    Plan(R"({"player": ""})");
    Start();
    ASSERT_TRUE(AwaitMenu() && AwaitMode(MenuModes::map));
    Run(1);
    Touch("Match");
    ASSERT_TRUE(AwaitMode(MenuModes::pvp1v1Lobby));
    const std::int64_t energy = Count("commodityPvPEnergy");
    Run(0.5f);
    BeginClocks();
    Touch("Button: Find");
    ASSERT_TRUE(Wait([] { return GetMatch() != nullptr; }, 5));
    MenuController::TransitionToMode(MenuModes::map);
    Wait([] { return false; }, 2);
    EXPECT_EQ(MenuController::GetMode(), MenuModes::pvp1v1Lobby) << "The server must hear first that he leaves.";
    EXPECT_EQ(Count("commodityPvPEnergy"), energy - 1);
    Touch("Button: Cancel");
    ASSERT_TRUE(Wait([] { return GetMatch() == nullptr; }, 5));
    EXPECT_EQ(Count("commodityPvPEnergy"), energy);
    MenuController::TransitionToMode(MenuModes::map);
    EXPECT_TRUE(AwaitMode(MenuModes::map));
}

TEST_F(MatchVisitTest, AMatchGoesOnAfterAnErrorOfTheServer)
{
    RestartServer();
    Plan(R"({"player": "madeupAda", "killsAfter": [5, 0]})");
    Start();
    ASSERT_TRUE(AwaitMenu() && AwaitMode(MenuModes::map));
    Run(1);
    Touch("Match");
    ASSERT_TRUE(EnterMatch());
    ASSERT_TRUE(Wait([] { return GetMatch()->MatchPlayModeActive() && GetMatch()->MatchRound() == 2; }, 60));
    const std::string uid = GetMatch()->CommonMatchKey();
    ErrorManager::Instance()->ScheduleRestart({.errorData = "Server refused"});
    ASSERT_TRUE(Wait([] { return !GetMatch(); }, 20));
    ASSERT_TRUE(Wait([] { return GetMatch() && GetMatch()->MatchPlayModeActive(); }, 60));
    EXPECT_EQ(GetMatch()->CommonMatchKey(), uid);
    EXPECT_EQ(GetMatch()->MatchRound(), 2);
    EXPECT_TRUE(GetMatch()->IsResumed());
    EXPECT_EQ(Finish(2), "You won the last match.");
}

} // namespace
