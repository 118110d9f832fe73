/*
 * Checks the rules of a match between two seats without a server or a real clock. The whole state
 * is in one lobby and one moment, which the tests move by hand; a MatchRules is made afresh over
 * both for each step. A match goes through Join, Start and SetFirstRound, then through shots and
 * restarts until somebody has two victories or leaves. The last tests let a rival play by a plan
 * in the same lobby and look at what he did and when.
 */
#include "standin/matches/MatchRules.h"
#include "standin/MessageRegistration.h"
#include "standin/matches/Rival.h"

using namespace std::chrono_literals;

namespace
{

class MatchRulesTest : public testing::Test
{
protected:
    MatchRulesTest()
    {
        // The members below have their initial values before this body runs, so now is already
        // set.
        lobby.search = {.uid = "match", .createTime = ServerTime(now), .numTeams = 2, .numMembers = 1};
        lobby.roundSeconds = 120;
        // The order of joining gives the seats: "a" gets 0 and "b" gets 1. Their secrets are "key
        // of a" and "key of b", which the test of FindSeat uses.
        for (const char* player : {"a", "b"})
            Rules().Join({.profileID = MetaID(player)}, {.secret = std::string("key of ") + player, .publicID = player});
    }
    // Holds no state that must last: it is made for one call, so it sees the present value of now.
    MatchRules Rules() { return {lobby, now}; }
    /// Both are in the first round.
    void Begin()
    {
        Rules().Start(0);
        now += 10s;
        Rules().SetFirstRound(0, now);
        // One second more puts the present inside the round and not on its first moment.
        now += 1s;
    }
    /// So many seconds after the start of the match. The server hears of it at once, or later.
    void Kill(std::size_t seat, std::chrono::milliseconds ago = 0ms)
    {
        // The target is the other seat, 1 - seat, and the round is counted from 1 here, though the
        // search counts from 0.
        Rules().Update(seat, {}, {},
                       {{.time = std::to_string(UnixTimeMilliseconds(now - ago)),
                         .round = lobby.search.round + 1,
                         .targetSeat = static_cast<std::int32_t>(1 - seat),
                         .type = MetaPvPShotType::Kill}});
    }
    void NextRound()
    {
        Rules().Restart();
        Rules().Restart(); // Both ask.
        now += 10s;
    }
    // A player's points are the deaths of the other, hence the crossed indices: after Kill(0),
    // seat 1 has one death and this gives "1:0".
    std::string GetScore() const { return fmt::format("{}:{}", lobby.search.profiles[1].deaths, lobby.search.profiles[0].deaths); }

    MatchLobby lobby;
    // A fixed moment, so that no result depends on when the tests run.
    DateTime now = DateTime(std::chrono::seconds(1'700'000'000));
};

// The score goes 1:0, 1:1, 1:2, and seat 1 has won only with the second victory.
TEST_F(MatchRulesTest, TwoVictoriesDecideIt)
{
    Begin();
    Kill(0);
    Kill(0); // Nobody falls twice in a round.
    EXPECT_EQ(GetScore(), "1:0");
    EXPECT_FALSE(Rules().GetWinner());
    NextRound();
    EXPECT_EQ(lobby.search.round, 1);
    Kill(1);
    NextRound();
    Kill(1);
    EXPECT_EQ(GetScore(), "1:2");
    EXPECT_EQ(Rules().GetWinner(), 1u);
}

TEST_F(MatchRulesTest, WhoFiredFirstDecidesWhoeverTellsFirst)
{
    Begin();
    Kill(0, 100ms);
    Kill(1); // He had fallen by then.
    EXPECT_EQ(GetScore(), "1:0");
    NextRound();
    // Makes it 1:1. The shot told next was fired 100 ms earlier, when its shooter still stood, so
    // it counts as well; the kill told before isn't taken back, which gives 2:1.
    Kill(1);
    Kill(0, 100ms); // The server hears of the first shot only now.
    EXPECT_EQ(GetScore(), "2:1");
}

TEST_F(MatchRulesTest, BothCanFallInTheLastRound)
{
    Begin();
    Kill(0);
    NextRound();
    Kill(1);
    NextRound();
    // 1:2 would decide the match for seat 1, but the shot fired 5 ms earlier brings 2:2. So a
    // match can be complete and have no winner.
    Kill(1);
    Kill(0, 5ms);
    EXPECT_TRUE(Rules().IsComplete());
    EXPECT_FALSE(Rules().GetWinner());
}

TEST_F(MatchRulesTest, ARoundWithoutAVictoryEndsByItsTime)
{
    Begin();
    // One second into the round nobody has fallen and its time isn't up, so asking changes
    // nothing.
    Rules().Restart();
    EXPECT_EQ(lobby.search.round, 0);
    // Now 121 seconds of the 120 have gone, and the next round comes without a point for anybody.
    now += 120s;
    NextRound();
    EXPECT_EQ(lobby.search.round, 1);
    EXPECT_EQ(GetScore(), "0:0");
}

TEST_F(MatchRulesTest, WhoLeavesLosesOnceItHasBegun)
{
    // Before the start, leaving just frees the seat, and one player alone can't start. After the
    // start, it gives the match to the other.
    Rules().Leave(1);
    EXPECT_EQ(lobby.search.profiles.size(), 1u);
    EXPECT_THROW(Rules().Start(0), ServerRefusal);
    Rules().Join({.profileID = MetaID("b")}, {.secret = "key of b", .publicID = "b"});
    Begin();
    Rules().Leave(0);
    EXPECT_EQ(Rules().GetWinner(), 1u);
}

TEST_F(MatchRulesTest, WhoHasLostCantShootOn)
{
    // Tries to go on after the defeat, in a new round and with a kill. The score must stay 0:2,
    // whichever way the match was lost.
    const auto avenge = [&] {
        NextRound();
        Kill(0);
        EXPECT_EQ(GetScore(), "0:2");
        EXPECT_EQ(Rules().GetWinner(), 1u);
    };
    Begin();
    // A copy of the lobby as the match begins, so that both ways of losing start from the same
    // state. The time isn't set back with it.
    const MatchLobby first = lobby;
    Rules().Leave(0);
    Kill(0);
    avenge();
    lobby = first;
    Kill(1);
    NextRound();
    Kill(1);
    avenge();
}

TEST_F(MatchRulesTest, HoweverLongSomebodyHasWaitedBothAreThereAtTheStart)
{
    now += 10min;
    Rules().Start(0);
    // Ten minutes of waiting would otherwise look like silence, for which a player counts as gone.
    for (const MetaPvPProfile& profile : lobby.search.profiles)
        EXPECT_EQ(profile.updated.Time(), now);
}

TEST_F(MatchRulesTest, WhoIsHeardOfNoMoreHasLeft)
{
    Begin();
    // Seat 1 gives a sign every 15 seconds, seat 0 none. Even after 30 seconds the match is open
    // until seat 1's next sign, which is what settles it.
    for (int i = 0; i < 2; ++i) {
        now += 15s;
        EXPECT_FALSE(Rules().IsComplete());
        Rules().NoteSign(1);
    }
    EXPECT_EQ(Rules().GetWinner(), 1u);
    // Who was away himself can't tell.
    lobby.search.profiles[0].deaths = 0;
    // With his deaths undone the match is open again. Seat 0 has been silent longer than seat 1,
    // so his sign can't make the other the one who left.
    now += 100s;
    Rules().NoteSign(0);
    EXPECT_FALSE(Rules().IsComplete());
}

TEST_F(MatchRulesTest, WhatNobodyCanDoChangesNothing)
{
    // A key is the id of the match, a space and the player's secret, and it must fit the player
    // named beside it. The other's secret, no secret and an empty one are refused.
    EXPECT_THROW(lobby.FindSeat("match key of a", "b"), ServerRefusal);
    EXPECT_THROW(lobby.FindSeat("match", "a"), ServerRefusal);
    EXPECT_THROW(lobby.FindSeat("match ", "a"), ServerRefusal);
    EXPECT_EQ(lobby.FindSeat("match key of b", "b"), 1u);
    // Only seat 0 may start the match, and the first round is set by him as well.
    EXPECT_THROW(Rules().Start(1), ServerRefusal);
    EXPECT_THROW(Rules().Join({}, {}), ServerRefusal);
    Begin();
    // The whole lobby as text, so that any trace of a refused message shows at the end.
    const std::string before = ToJson(lobby);
    const std::string time = std::to_string(UnixTimeMilliseconds(now));
    const std::string future = std::to_string(UnixTimeMilliseconds(now + 1min));
    using enum MetaPvPShotType;
    // A minute ahead, an unreadable time, seats 2 and -1, and the shooter's own seat. Each comes
    // after a correct miss and with a new text, so an Update that stored something before it had
    // checked everything would be noticed.
    for (const MetaPvPShotRequest& shot : {MetaPvPShotRequest{future, 1, 1, 0, Kill},
                                           {"soon", 1, 1, 0, Kill},
                                           {time, 1, 2, 0, Kill},
                                           {time, 1, -1, 0, Kill},
                                           {time, 1, 0, 0, Kill}})
        EXPECT_THROW(Rules().Update(0, {"text"}, {}, {{time, 1, 1, 0, Miss}, shot}), ServerRefusal);
    EXPECT_THROW(Rules().Update(0, {}, {std::numeric_limits<float>::infinity(), 0}, {}), ServerRefusal);
    EXPECT_THROW(Rules().SetFirstRound(1, now), ServerRefusal);
    EXPECT_THROW(Rules().SetFirstRound(0, now + 1h), ServerRefusal);
    EXPECT_EQ(ToJson(lobby), before);
}

TEST(RivalTest, ThoseNearThePlayersLevelTakeTurns)
{
    const std::vector<std::int32_t> levels{1, 2, 3, 4, 5, 7, 9};
    const auto choose = [&](std::int32_t level) {
        std::vector<std::int32_t> chosen;
        // Three rivals take turns, so the fourth match brings the first one again. For level 3
        // these are 2, 3 and 4, beginning with 4; for level 30 the three highest.
        for (int matches = 0; matches < 4; ++matches)
            chosen.push_back(levels[ChooseRival(levels, level, matches)]);
        return chosen;
    };
    using List = std::vector<std::int32_t>;
    EXPECT_EQ(choose(1), (List{1, 2, 3, 1}));
    EXPECT_EQ(choose(3), (List{4, 2, 3, 4}));
    EXPECT_EQ(choose(30), (List{9, 5, 7, 9}));
    // With one rival the index is 0, whatever the count of matches.
    EXPECT_EQ(ChooseRival({4}, 1, 5), 0u);
}

TEST_F(MatchRulesTest, TheRivalFollowsHisPlan)
{
    // In killsAfter there is one entry for each round: 0 means no kill in the first, 40 a kill
    // after 40 seconds in the second.
    const RivalPlan plan{.killsAfter = {0, 40}, .missesEvery = 7, .tauntsEvery = 20, .silentAfter = 150};
    lobby.seats[1].rivalUpdate = UnixTimeMilliseconds(now);
    Begin();
    // Moves the time on in steps and lets the rival act after each, so the same span can be played
    // finely or in one leap.
    const auto play = [&](std::chrono::seconds time, std::chrono::seconds step) {
        for (const DateTime end = now + time; now < end;) {
            now += step;
            PlayRival(lobby, plan, now);
        }
    };
    play(60s, 1s);
    EXPECT_EQ(lobby.search.shots.size(), 8u); // After 7, 14 ... 56 seconds.
    EXPECT_EQ(GetScore(), "0:0");
    const auto taunts = PVPClientData3::Read(lobby.search.profiles[1].data3, 2);
    ASSERT_TRUE(taunts);
    EXPECT_EQ(taunts->GetTaunts().size(), 1u);

    // 121 seconds into the round, past its 120, so the restart is granted.
    now += 60s;
    Rules().Restart();
    now = Rules().GetRoundStart();
    PlayRival(lobby, plan, now);
    lobby.search.shots.clear();
    const DateTime start = now;
    play(12s, 4s);
    EXPECT_EQ(GetScore(), "0:0");
    play(20s, 20s); // He has lost his connection by then.
    // His last sign stands at 150 seconds exactly and not at the later moment of the call, so a
    // long step doesn't prolong his stay.
    EXPECT_EQ(lobby.search.profiles[1].updated.Time(), DateTime(std::chrono::milliseconds(lobby.startedAt)) + 150s);
    now = start + 41s;
    // Moving the start forward puts the 150 seconds beyond this moment, so he is there again and
    // can fire.
    lobby.startedAt += 100'000; // He hasn't.
    PlayRival(lobby, plan, now);
    EXPECT_EQ(GetScore(), "0:1");
    // Called at 41 seconds, he still stamps the shot with 40, as the plan says.
    EXPECT_EQ(lobby.search.shots.back().time.Time(), start + 40s);
}

TEST_F(MatchRulesTest, InVehiclesTheRivalHurtsBeforeHeKills)
{
    lobby.isVehicle = true;
    // 800 health for a kill at 40 seconds: three hits of 200 at 10, 20 and 30 leave 200, and the
    // fourth kills.
    lobby.search.profiles[0].data = PVPClientData{.health = 800}.ToJson();
    lobby.seats[1].rivalUpdate = UnixTimeMilliseconds(now);
    Begin();
    const DateTime start = Rules().GetRoundStart();
    while (now < start + 45s)
        PlayRival(lobby, {.killsAfter = {40}}, now += 3s);
    std::string told;
    for (const MetaPvPShot& shot : lobby.search.shots)
        told += fmt::format("{}:{} ", (shot.time.Time() - start) / 1s,
                            shot.type == MetaPvPShotType::Kill ? "kill" : std::to_string(shot.GetData().damage));
    EXPECT_EQ(told, "10:200 20:200 30:200 40:kill ");
}

} // namespace
