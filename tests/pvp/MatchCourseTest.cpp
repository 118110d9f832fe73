/*
 * Plays whole matches between two players in one process. The game's own PVPMatch sends web
 * requests to a loopback server, which answers them with MatchRules applied to a lobby in memory.
 * Meet() seats both players and has the match started; Play() then runs the frames, fires for
 * either side and returns the modes as a string of digits. The second player has no game of his
 * own: PlayOther() applies his moves to the same lobby. The web server answers on its own thread,
 * so the lobby, the time and the pending trouble are shared under a mutex.
 */
#include <mutex>

#include "cards/MissionWords.h"
#include "data/Settings.h"
#include "data/ZubJson.h"
#include "engine/Log.h"
#include "engine/NumberText.h"
#include "engine/World.h"
#include "engine/web/WebRequest.h"
#include "missions/schedule/PVPMatchDefinition.h"
#include "player/ProfileManager.h"
#include "pvp/PVPManager.h"
#include "pvp/match/MatchStage.h"
#include "pvp/match/PVPMatch.h"
#include "server/BootTweaks.h"
#include "server/GameServer.h"
#include "server/ServerClock.h"
#include "standin/LoopbackServer.h"
#include "standin/MessageRegistration.h"
#include "standin/SealedRequest.h"
#include "standin/ServerReply.h"
#include "standin/matches/MatchRules.h"
#include "tests/support/AwaitThat.h"
#include "tests/support/TemporaryFolder.h"
#include "tuning/MetaConsts.h"

using namespace std::chrono_literals;

namespace
{

// ReplyLost changes the lobby but sends no answer, Declined sends a refusal and leaves the lobby
// as it was, and OpponentSilent stops the other player for the rest of the match while requests
// are answered as usual.
enum class Trouble { None, ReplyLost, Declined, OpponentSilent };

/// One game against the rules of the server, which another player follows as well: by a script, as his game would.
class MatchCourseTest : public testing::Test
{
protected:
    MatchCourseTest()
    {
        World::Reset();
        Settings::Load("sample/settings.json");
        // The loopback server is a member, so it already runs when the constructor's body begins,
        // and its host can be named here.
        Settings::Set("serverAddresses", fmt::format("http://{}/", web.GetHost()));
        GameServer::SelectServer();
        BootTweaks::Deserialize("{}");
        // The same moment as the initial value of now, so that the game and the rules start from
        // one time.
        ServerClock::SetServerTime(DateTime(1'700'000'000s));
        ProfileManager::Instance()->SetSession(MetaID("session"), MetaID("me"));
        MetaConsts& consts = *MetaConstsManager::metaConsts;
        consts.pvpMatchUpdateFrequency = 500;
        consts.pvpLobbyUpdateFrequency = 1000;
        consts.pvpBaseWinTrophies = 20;
        consts.pvpBaseLoseTrophies = 10;
        definition->matchModes = "StandardBestOf3";
        definition->autoTagTime = 10;
        definition->roundTime = 30;
        definition->canRejoin = true;
        lobby.search = {.uid = "match", .numTeams = 2, .numMembers = 1};
        // The same 30 seconds as definition->roundTime. The rules read the lobby and the game
        // reads its definition, so the two have to agree.
        lobby.roundSeconds = 30;
    }

    /// Until the match has begun.
    void Meet(std::size_t mySeat)
    {
        // Seats are given in the order of joining. For seat 1 the other player has to join first,
        // which also makes him the lobby's owner.
        seat = mySeat;
        if (seat == 1)
            Join("other");
        // The definition goes in as a parameter, so the coroutine's own frame holds a copy of the
        // pointer.
        Await(World::StartTask([](Definition match) -> Task<> {
            EXPECT_EQ(co_await PVPManager::Instance()->CreateJoinLobby({.match = match}), Outcome::Done);
        }(definition)));
        match = PVPManager::Instance()->SessionMatch();
        ASSERT_TRUE(match);
        EXPECT_EQ(match->LobbyOwner(), seat == 0);
        // As the owner, the player finalizes the lobby through his own game, but not before that
        // game has seen the second player. As the guest he waits for seat 0, for which the rules
        // are called directly.
        if (seat == 0) {
            Join("other");
            ASSERT_TRUE(AwaitThat([&] { return match->EmptySlots() == 0; }));
            Await(World::StartTask([]() -> Task<> { EXPECT_EQ(co_await PVPManager::Instance()->FinalizeLobby({}), Outcome::Done); }()));
        } else {
            const std::lock_guard lock(mutex);
            MatchRules(lobby, now).Start(0);
        }
        ASSERT_TRUE(AwaitThat([&] { return match->LobbyMatchStarted(); }));
        match->OnMissionStart();
        match->OnSessionStart();
        // Each round overwrites the result, so after Play() it is that of the last round.
        MatchStage::roundEnded->Add(Bind([this](PVPMatch&, const RoundResult& result) { lastRound = result; }));
    }

    /// To its end: the first and the third round are won, the second one is lost. Returns the modes and how long the longest wait was.
    std::string Play(Trouble trouble = Trouble::None, int troubledMode = -1)
    {
        constexpr float step = 0.05f;

        std::string modes;
        // No mode has this number, so the mode in which the match stands at the first pass counts
        // as a change and gets its digit.
        int mode = -1;
        float modeTime = 0, roundTime = 0;
        longestWait = 0;
        // The limit of 400 seconds is in game time, which makes about 8000 frames. A match that
        // hangs leaves the loop too, and shows by a string that doesn't end in 6.
        for (float time = 0; time < 400 && !match->IsInMode(PVPMatch::matchMode_missionMatchEnd); time += step) {
            if (const int current = match->Modes().CurrentMode(); std::exchange(mode, current) != current) {
                // With no 2 in the string yet, this is the first time that play begins.
                // GetSecondsLeft() is negative once the moment has passed, so a round that begins
                // 0.2 seconds late gives -(-0.2) = 0.2.
                if (current == PVPMatch::matchMode_missionPlay && match->MatchRound() == 1 && modes.find('2') == modes.npos)
                    lateness = -match->Times().GetSecondsLeft(MatchTime::IntroEnd);
                modes += std::to_string(current);
                modeTime = 0;
                // Done once, at the first outro, because the flag is cleared as it is read. The
                // date is changed in the game's own copy of the search, not in the server's lobby.
                if (current == PVPMatch::matchMode_missionOutro && std::exchange(isStartFarAhead, false))
                    const_cast<MetaPvPSearch&>(*match->PVPSearch()).startTime = ServerTime(ServerClock::GetServerTime() + 100'000h);
                // The trouble is set up as the mode begins and strikes the next request. Setting
                // troubledMode to -1 keeps it from coming back when a later round enters the same
                // mode.
                if (current == troubledMode && trouble != Trouble::None) {
                    const std::lock_guard lock(mutex);
                    isSilent |= trouble == Trouble::OpponentSilent;
                    next = trouble;
                    troubledMode = -1;
                }
            }
            modeTime += step;
            // During play this follows the time in the mode; outside of play it keeps its last
            // value. The other branch finds the longest unbroken stay in a single mode without
            // play.
            if (match->MatchPlayModeActive())
                roundTime = modeTime;
            else
                longestWait = std::max(longestWait, modeTime);
            // Odd rounds are the player's, so he wins the first and the third, and the other one
            // fires in the second.
            const bool isMyRound = match->MatchRound() % 2 == 1;
            const bool isShot = match->CanReplicateShots() && (isMyRound || match->MatchRound() == roundOfBoth) && roundTime > 5;
            if (isShot)
                match->ReplicateShot(match->MyKey(), match->OpponentKey(), MetaPvPShotType::Kill, {.damage = 100});
            // Clearing nextOther lifts the pause of half a second between two turns of the other
            // player. Without it PlayOther() could return early, and the two shots would fall into
            // different frames.
            if (isShot && match->MatchRound() == roundOfBoth) {
                nextOther = {};
                PlayOther(true);
            }
            PlayOther(!isMyRound && match->MatchPlayModeActive() && roundTime > 5);
            // Waits in real time until no request is open, so that replies arrive between two
            // frames and the course of the match doesn't depend on how fast the machine is.
            AwaitThat([] { return !WebRequest::IsAnyOpen(); });
            World::Frame(step);
        }
        // The loop ends before the last mode gets its digit, so it is added here. If the time has
        // run out instead, the digit of the current mode usually comes twice.
        return modes + std::to_string(match->Modes().CurrentMode());
    }

    std::shared_ptr<PVPMatch> match;
    float longestWait = 0; ///< outside of play, in seconds
    RoundResult lastRound; ///< as the player saw it end
    float lateness = 0;    ///< of the first round, after the moment on which both have agreed; in seconds
    MatchLobby lobby;
    int roundOfBoth = 0;          ///< in which both fire at once; 0 for none
    bool isOtherLeaving = false;  ///< in place of his shot
    bool isStartFarAhead = false; ///< as the server has named that of the second round

private:
    using Definition = std::shared_ptr<PVPMatchDefinition>;

    // Takes the mutex itself, and a std::mutex can't be locked twice by one thread. Callers must
    // not hold it.
    std::size_t Join(const std::string& player, std::string data = {})
    {
        const std::lock_guard lock(mutex);
        return MatchRules(lobby, now)
            .Join({.profileID = MetaID(player), .data = std::move(data)}, {.secret = "key of " + player, .publicID = player});
    }

    /// What his game does in a frame.
    void PlayOther(bool shoots)
    {
        const std::lock_guard lock(mutex);
        // The rules see this time also when they answer the web server, so it has to move on even
        // in frames in which the other player does nothing.
        now = ServerClock::GetServerTime();
        if (isSilent || lobby.search.state != MetaPvPState::Playing || now < nextOther)
            return;
        // Half a second, the same pace as pvpMatchUpdateFrequency gives the player's own game.
        nextOther = now + 500ms;
        const std::size_t other = 1 - seat;
        MatchRules rules(lobby, now);
        PVPClientData2 data;
        // Chosen once, two seconds after his first turn, and then repeated unchanged in each of
        // his updates. The default value means that it hasn't been chosen yet.
        if (otherReady == DateTime())
            otherReady = now + 2s;
        data.AddMatchSync(otherReady);
        // A shot names its round from 1 while the lobby counts from 0: in the first round 0 + 1
        // gives 1. Whoever is leaving sends no shot.
        std::vector<MetaPvPShotRequest> shots;
        if (shoots && isOtherLeaving)
            rules.Leave(other);
        else if (shoots)
            shots.push_back({.time = std::to_string(UnixTimeMilliseconds(now)),
                             .round = lobby.search.round + 1,
                             .targetSeat = static_cast<std::int32_t>(seat),
                             .type = MetaPvPShotType::Kill});
        // A silent player has returned above, so the rules get no sign of him from then on.
        rules.NoteSign(other);
        rules.Update(other, {"", data.ToJson()}, {}, shots);
        // As the owner he names the start of the first round, once the player's game has received
        // data for its own seat. It is one second after the later of the two: if he is ready at
        // second 12 and the player at 10.5, the round begins at 13.
        if (other == 0 && lobby.search.round == 0 && !lobby.hasFirstRound && match->PVPSearch()->profiles[seat].clientData2)
            rules.SetFirstRound(0, std::max(otherReady, match->PVPSearch()->profiles[seat].MatchSyncTime().value_or(now)) + 1s);
        // Going on to the next round is also the owner's task. When the player has seat 0, his
        // game asks for it with PvPMatchRestart.
        if (other == 0 && rules.IsRoundOver() && !rules.IsComplete())
            rules.Restart();
    }

    /// On the server's thread.
    std::string Answer(const std::string& type, const CardMessage& message)
    {
        const std::vector<std::string> s = message.s.value_or(CardMessage::Texts());
        // This comes before the lock below, because Join() locks the mutex itself.
        if (type == "PvPFind")
            Join("me", s.at(0));
        const std::lock_guard lock(mutex);
        MatchRules rules(lobby, now);
        rules.NoteSign(seat);
        // What the message asks for is applied first. A type that isn't listed changes nothing
        // here and still gets the current state.
        if (type == "PvPUpdate")
            rules.Start(seat);
        else if (type == "PvPMatchInfo")
            rules.SetFirstRound(seat, DateTime(std::chrono::milliseconds(*FromText<std::int64_t>(s.at(1)))));
        else if (type == "PvPMatchRestart")
            rules.Restart();
        else if (type.starts_with("PvPMatchUpdate"))
            rules.Update(seat, {s.at(1), s.at(2), s.at(6), s.at(7)}, {},
                         ZubJson::ToObject<std::vector<MetaPvPShotRequest>>(s.at(5), ZubJson::JsonLib::MapperJson));
        // Whatever was asked, the answer is the whole lobby as it looks from the player's seat.
        return Line(MetaMessageResponseID::ResponsePvP, "D", ZubJson::ToJson(lobby.ShowTo(seat), ZubJson::JsonLib::MapperJson));
    }
    // Makes a list of one object, with the kind as a number and the content as text. The lobby is
    // therefore JSON inside a JSON string.
    static std::string Line(MetaMessageResponseID kind, const char* member, std::string text)
    {
        return JsonValue(JsonValue::List{JsonValue::Members{{"CID", static_cast<int>(kind)}, {member, std::move(text)}}}).ToText();
    }
    static std::string Refuse(const char* reason)
    {
        return Line(MetaMessageResponseID::ResponseError, "Str", MetaUTF8String::Encode(reason));
    }
    // Reading the trouble also clears it, so that it strikes a single request.
    Trouble TakeTrouble()
    {
        const std::lock_guard lock(mutex);
        return std::exchange(next, Trouble::None);
    }

    const TemporaryPersistentFolder folder;
    const Definition definition = std::make_shared<PVPMatchDefinition>();
    std::mutex mutex; ///< the rest is also the server's
    std::size_t seat = 0;
    DateTime now = DateTime(1'700'000'000s);
    DateTime nextOther, otherReady;
    bool isSilent = false;
    Trouble next = Trouble::None;
    // As the last member, the server is made after the mutex and the state that its callback uses,
    // and is destroyed before them.
    LoopbackServer web{[this](const WebServerRequest& request, LoopbackConnection& connection) {
        const std::string type = GetMessageType(request);
        // Answered before TakeTrouble(), so that this message can't use up a trouble meant for the
        // match. Its answer isn't sealed either.
        if (type == "TC2")
            return connection.Write(HttpAnswer("200 OK", Settings::Get("serverProbeAnswer") + "|17000000000"));
        const Trouble trouble = TakeTrouble();
        std::string reply;
        // Answer() isn't called for a declined request. If the rules refuse one themselves, their
        // exception becomes the same kind of error reply.
        try {
            reply =
                trouble == Trouble::Declined ? Refuse("GracefulFail") : Answer(type, FromJson<CardMessage>(OpenRequest(request).value()));
        } catch (const ServerRefusal& refusal) {
            reply = Refuse(refusal.what());
        }
        // By now the request has taken effect in the lobby; the player merely isn't told.
        if (trouble != Trouble::ReplyLost)
            connection.Write(HttpAnswer("200 OK", SealReply(reply)));
    }};
};

TEST_F(MatchCourseTest, TheOwnerGoesThroughItsRounds)
{
    const LogCapture log;
    Meet(0);
    // There are three rounds: 12345 is won by the player's shot, 1245 is lost, and 12346 is won
    // and ends the match. In the strings expected here, a 3 stands where the player has fired, a 5
    // where another round follows and a 6 at the end.
    EXPECT_EQ(Play(), "12345124512346");
    EXPECT_TRUE(match->MatchWon());
    EXPECT_LT(longestWait, 12);
    EXPECT_LT(lateness, 0.25f) << "Both come into the level within half a second.";
}

TEST_F(MatchCourseTest, SoDoesWhoHasJoined)
{
    const LogCapture log;
    Meet(1);
    EXPECT_EQ(Play(), "12345124512346");
    EXPECT_TRUE(match->MatchWon());
    EXPECT_LT(lateness, 0.25f);
}

TEST_F(MatchCourseTest, NobodyWinsIfBothFall)
{
    const LogCapture log;
    // Each has won one round by then, so a third in which both fall leaves them level: the match
    // is complete, but has no winner.
    roundOfBoth = 3;
    Meet(1);
    EXPECT_EQ(Play(), "12345124512346");
    EXPECT_TRUE(match->MatchComplete());
    EXPECT_TRUE(match->MatchDrawn());
    EXPECT_FALSE(match->MatchWon());
}

TEST_F(MatchCourseTest, WhoLeadsWinsTheLastRoundIfBothFall)
{
    const LogCapture log;
    // The player leads by one round when both fall in the second. That decides the match, so no
    // third round is expected.
    roundOfBoth = 2;
    Meet(0);
    EXPECT_EQ(Play(), "1234512346");
    EXPECT_TRUE(match->MatchWon());
    EXPECT_EQ(match->MyProfile()->deaths, 1);
    EXPECT_TRUE(lastRound.isWon && !lastRound.isDraw);
}

TEST_F(MatchCourseTest, WhoLeavesIsNoHeadShot)
{
    const LogCapture log;
    isOtherLeaving = true;
    Meet(0);
    EXPECT_EQ(Play(), "123451246");
    EXPECT_TRUE(match->MatchWon());
    EXPECT_TRUE(lastRound.isBannerShown) << "There is no shot to see.";
    EXPECT_EQ(lastRound.reason, "TX_PVP_OpponentLeft");
    EXPECT_EQ(match->LocalNumHeadShots(), 1) << "That of the first round.";
}

TEST_F(MatchCourseTest, AStartFarAheadKeepsNobodyForGood)
{
    const LogCapture log;
    isStartFarAhead = true;
    Meet(0);
    EXPECT_TRUE(Play().ends_with('6'));
    // Waiting for the start that was named would take 100,000 hours, so the game has to give up on
    // it by itself.
    EXPECT_LT(longestWait, 65);
}

TEST_F(MatchCourseTest, ThePlayerCanBeDoneWithItBeforeTheServerAnswers)
{
    const LogCapture log;
    Meet(0);
    // Gives the match up to five seconds to send a request, and stops at the frame in which one is
    // open.
    for (int i = 0; i < 100 && !WebRequest::IsAnyOpen(); ++i)
        World::Frame(0.05f);
    ASSERT_TRUE(WebRequest::IsAnyOpen());
    match->OnMissionEnd();
    const std::weak_ptr<PVPMatch> left = match;
    // The test's own pointer has to go, or it would keep the match alive and the weak pointer
    // would tell nothing about the open request.
    match = nullptr;
    PVPManager::Instance()->EndPVPSession();
    EXPECT_FALSE(left.expired()) << "The answer is still to be taken.";
    EXPECT_TRUE(AwaitThat([&] { return left.expired(); }));
}

/// In each mode something goes wrong, for either of the players.
class TroubledMatchTest : public MatchCourseTest, public testing::WithParamInterface<std::tuple<int, Trouble, int>>
{
};
TEST_P(TroubledMatchTest, NobodyWaitsLongerThanAMinute)
{
    // The local seat hides the fixture's member of the same name, which Meet() sets.
    const auto [seat, trouble, mode] = GetParam();
    const LogCapture log;
    Meet(static_cast<std::size_t>(seat));
    const std::string modes = Play(trouble, mode);
    EXPECT_TRUE(modes.ends_with('6')) << modes;
    // He wins in each of these cases. A silent opponent fires no shot, so he can't win the second
    // round.
    EXPECT_TRUE(match->MatchWon()) << modes;
    EXPECT_LT(longestWait, 63) << modes;
}
// Range() leaves out its end, so each mode before the match's end is combined with both seats and
// the three troubles.
INSTANTIATE_TEST_SUITE_P(AllOf, TroubledMatchTest,
                         testing::Combine(testing::Values(0, 1),
                                          testing::Values(Trouble::ReplyLost, Trouble::Declined, Trouble::OpponentSilent),
                                          testing::Range<int>(PVPMatch::matchMode_missionIntro, PVPMatch::matchMode_missionMatchEnd)));

} // namespace
