/*
 * Plays whole matches against a scripted opponent on a test server and checks the result, the
 * player's counts and what survives restarts and failed messages. In each test, edits to the
 * server's content come before RestartServer, and the map and lobby before EnterMatch. Faults are
 * set only once a round is on, so that they hit the match and not the way into it. Most of the
 * waiting runs in game time through Wait, which tests its condition before each frame.
 */
#include "tests/pvp/MatchVisit.h"
#include "engine/Log.h"
#include "engine/platform/MessageBox.h"
#include "player/MissionRequests.h"
#include "pvp/lobby/PvPRequests.h"
#include "pvp/match/VictoryTrophies.h"
#include "ui/widgets/XUIButtonHelper.h"

namespace
{

using MatchVisitTest = MatchVisit;

TEST_F(MatchVisitTest, EachMatchLeadsBackToTheLobbyAndPaysOnce)
{
    RestartServer(); // Which now has the sample's made-up players.
    Start();
    ASSERT_TRUE(AwaitMenu() && AwaitMode(MenuModes::map));
    ASSERT_TRUE(OpenLobby());
    struct Case {
        const char* plan;
        int hits;
        const char* result;
        int wins, chests;
    };
    int wins = 0, chests = 0;
    // The first case wins by up to two shots from Finish. The other two fire none, so there the
    // opponent's plan alone decides: he kills and wins, or falls silent and loses.
    for (const Case& each : {Case{R"({"players": ["madeupAda"], "killsAfter": [0]})", 2, "Victory", 1, 1},
                             {R"({"players": ["madeupAda"], "killsAfter": [5]})", 0, "Defeat", 0, 0},
                             {R"({"players": ["madeupAda"], "killsAfter": [0], "silentAfter": 20})", 0, "Victory", 1, 1}}) {
        // The same player goes through all three cases, so wins and chests add up to 1, 1 and 2,
        // while energy and trophies are compared with their values just before each match.
        Plan(each.plan);
        const std::int64_t energy = Count("commodityPvPEnergy"), trophies = Count("commodityLTrophy");
        const std::int64_t promised = VictoryTrophies::Find(1).GetSure();
        ASSERT_TRUE(EnterMatch()) << each.plan;
        EXPECT_EQ(Count("commodityPvPEnergy"), energy - 1);
        // Copied, because it is needed after Finish, when the match may be gone.
        const std::string uid = GetMatch()->MatchKey();
        EXPECT_EQ(GetMatch()->BuildPVPMissionEndData().healthEnd, 0) << "Only missions tell it.";
        EXPECT_EQ(Finish(each.hits), each.result) << each.plan;
        wins += each.wins;
        chests += each.chests;
        // Reports the same match's end a second time. The counts below are read after this, so
        // they would also show a second payment.
        const auto again = RequestPvPMatchEnd(uid, MetaEndMissionData());
        Await(*again);
        EXPECT_EQ(again->Acknowledge(), Outcome::Declined);
        const std::int64_t change = Count("commodityLTrophy") - trophies;
        EXPECT_EQ(change, each.wins ? promised : -10) << each.plan;
        // A negative number brings its own sign, so only a gain needs one added: -10 stays "-10".
        EXPECT_EQ(GetElements().uiTextBlockResultTrophies->GetText(), (change > 0 ? "+" : "") + std::to_string(change));
        EXPECT_EQ(Count("commodityWinPvP"), wins) << each.plan;
        EXPECT_EQ(std::ranges::count_if(ProfileManager::Instance()->MiscCards(),
                                        [](const SharedCard& card) { return PVPManager::GetIsChestCard(*card); }),
                  chests);
    }
}

TEST_F(MatchVisitTest, AMatchGoesOnAfterAnErrorOfTheServer)
{
    RestartServer();
    Plan(R"({"players": ["madeupAda"], "killsAfter": [5, 0]})");
    Start();
    ASSERT_TRUE(AwaitMenu() && AwaitMode(MenuModes::map));
    ASSERT_TRUE(OpenLobby());
    ASSERT_TRUE(EnterMatch());
    ASSERT_TRUE(AwaitRound(2));
    // Interrupt waits until GetMatch() is null, so the key must be copied before. The same key
    // afterwards means the old match was resumed, not a new one begun.
    const std::string uid = GetMatch()->CommonMatchKey();
    ASSERT_TRUE(Interrupt());
    EXPECT_EQ(GetMatch()->CommonMatchKey(), uid);
    EXPECT_TRUE(GetMatch()->IsResumed());
    EXPECT_EQ(Finish(2), "Victory");
}

TEST_F(MatchVisitTest, AMatchIsStillThereOnceTheServerCanBeReachedAgain)
{
    const LogCapture log;
    RestartServer();
    Plan(R"({"players": ["madeupAda"], "killsAfter": [60, 60]})");
    Start();
    ASSERT_TRUE(AwaitMenu() && AwaitMode(MenuModes::map) && OpenLobby() && EnterMatch() && AwaitRound(1));
    SetFaults(R"({"faults": [{"message": "PvPWatchQ", "failure": "RequestLost", "times": 5}]})");
    ErrorManager::Instance()->ScheduleRestart({.errorData = "Server refused"});
    // Without this the next Wait could succeed at once, on the match from before the restart.
    ASSERT_TRUE(Wait([] { return !GetMatch(); }, 20));
    EXPECT_TRUE(Wait(
        [] {
            // Asked before each frame, so further boxes are answered too.
            if (MessageBox::GetTop()) // That it can't be reached.
                MessageBox::Answer(0);
            return GetMatch() != nullptr;
        },
        120));
}

TEST_F(MatchVisitTest, WhatTheServerDeclinesOnceIsNotLost)
{
    RestartServer();
    Plan(R"({"players": ["madeupAda"], "killsAfter": [60]})");
    Start();
    ASSERT_TRUE(AwaitMenu() && AwaitMode(MenuModes::map) && OpenLobby() && EnterMatch() && AwaitRound(1));
    SetFaults(R"({"faults": [{"message": "PvPMatchUpdateQ", "error": "GracefulFail:Not now", "times": 1}]})");
    GetMatch()->SendTaunt(GetMatch()->MyKey(), GetMatch()->OpponentKey(), 1);
    GetMatch()->ReplicateShot(GetMatch()->MyKey(), GetMatch()->OpponentKey(), MetaPvPShotType::Hit, {.damage = 7});
    bool isTauntThere = false; // Until the next message.
    EXPECT_TRUE(Wait(
        [&] {
            const auto& said = GetMatch()->MyProfile()->clientData3;
            // Kept once seen, since later data may no longer hold the taunt.
            isTauntThere |= said && said->tauntIDs == std::vector{1};
            // Exactly one: a lost shot and a doubled one both fail here.
            return std::ranges::count(GetMatch()->PVPSearch()->shots, MetaPvPShotType::Hit, &MetaPvPShot::type) == 1;
        },
        3));
    EXPECT_TRUE(isTauntThere);
}

TEST_F(MatchVisitTest, OnTrucksAllThatIsSaidIsHeard)
{
    Give(R"({"fID": "weaponPistol"})");
    RestartServer();
    Plan(R"({"players": ["madeupAda"], "killsAfter": [60]})");
    Start();
    ASSERT_TRUE(AwaitMenu() && AwaitMode(MenuModes::map) && OpenLobby("yardTrucks") && EnterMatch() && AwaitRound(1));
    std::vector<int> heard; // By a game that asks once in a second, as it does between two rounds.
    for (int second = 0; second < 9; ++second) {
        if (second < 3)
            GetMatch()->SendTaunt(GetMatch()->MyKey(), GetMatch()->OpponentKey(), second);
        // Its condition is never true, so the full second passes between two looks. The last six
        // of the nine send nothing and leave time for late taunts.
        Pass(1);
        if (const auto& said = GetMatch()->MyProfile()->clientData3)
            for (const int id : said->tauntIDs)
                if (std::ranges::count(heard, id) == 0)
                    heard.push_back(id);
    }
    // Order counts too, while a taunt seen in several looks is entered once.
    EXPECT_EQ(heard, (std::vector{0, 1, 2}));
}

TEST_F(MatchVisitTest, WhoFallsWhileHisGameRestartsGoesOnWithTheNextRound)
{
    RestartServer();
    Plan(R"({"players": ["madeupAda"], "killsAfter": [2, 0]})");
    Start();
    ASSERT_TRUE(AwaitMenu() && AwaitMode(MenuModes::map) && OpenLobby() && EnterMatch());
    ASSERT_TRUE(Interrupt());
    // He fired nothing, so this death came from the opponent's plan during the restart. With round
    // one lost, Finish still has two hits for the rounds after it.
    EXPECT_EQ(GetMatch()->MyProfile()->deaths, 1);
    EXPECT_TRUE(Wait([] { return GetMatch()->MatchRound() == 2 && GetMatch()->MatchPlayModeActive(); }, 25));
    EXPECT_EQ(Finish(2), "Victory");
}

TEST_F(MatchVisitTest, OnTrucksWhoLeadsAfterThreeRoundsHasWon)
{
    Give(R"({"fID": "weaponPistol"})");
    // Three full rounds of 120 would take 360 seconds, beyond the 300 that Finish waits; at 8 they
    // take 24.
    Change("data/PVPMatchDefs1v1.JSON", R"("autoTagTime": 60, "roundTime": 120)", R"("autoTagTime": 4, "roundTime": 8)");
    RestartServer();
    Plan(R"({"players": ["madeupAda"], "killsAfter": [0]})");
    Start();
    ASSERT_TRUE(AwaitMenu() && AwaitMode(MenuModes::map) && OpenLobby("yardTrucks") && EnterMatch());
    for (const MetaPvPProfile& profile : GetMatch()->PVPSearch()->profiles)
        EXPECT_EQ(profile.ClientWeaponID(), "weaponPistol");
    // One hit wins a single round, so the lead must decide.
    EXPECT_EQ(Finish(1), "Victory");
    EXPECT_EQ(Count("commodityWinPvP"), 1);
    EXPECT_EQ(Count("commodityQuitPvP"), 0);
}

} // namespace
