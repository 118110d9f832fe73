// What becomes of a match while the player's game is closed.
#include "data/ZubJson.h"
#include "missions/schedule/PVPMatchDefinition.h"
#include "player/CardRequests.h"
#include "player/InboxStore.h"
#include "player/MetaMissions.h"
#include "player/MissionRequests.h"
#include "player/ProfileManager.h"
#include "player/ServerBoot.h"
#include "pvp/lobby/PvPRequests.h"
#include "tests/support/StandInTest.h"
#include "tuning/MetaConsts.h"

namespace
{

// Plays matches through the same requests as the game, against a server whose clock is moved by
// Pass. The order is Search, Start, Hit; BeginMatch and Win bundle these steps. GetKey and Hit
// read the global pvpSearch, so a search must have succeeded before them.
class MatchMessagesTest : public StandInTest
{
protected:
    MatchMessagesTest()
    {
        UseSample();
        // One opponent in the list, so who comes doesn't differ from run to run. It has to be
        // written before the restart below.
        Files::ReplaceInCache(serverFolder.path / "Rival.json", R"({"players": ["madeupAda"]})");
        RestartServer(); // Which now has the made-up players.
        MetaConstsManager::isLoaded = true;
        Boot();
    }
    // ASSERT needs a function that returns void, and the constructor couldn't hold one itself. A
    // failure leaves this function, not the test that called it.
    static void Boot()
    {
        ProfileManager::Instance()->BootReset();
        const auto boot = World::StartTask(ServerBoot::BootServer({}));
        Await(boot);
        ASSERT_TRUE(boot.GetResult() && !*boot.GetResult());
    }
    // For requests that must succeed. One that is to be declined is awaited and acknowledged by
    // hand, as in the test of the stake.
    static void Do(const std::shared_ptr<RequestHandle>& request)
    {
        Await(*request);
        ASSERT_EQ(request->Acknowledge(), Outcome::Done) << request->RequestID() << ": " << request->ResponseErrorString();
    }
    void Pass(int seconds)
    {
        // The server is told its whole lead and not a step, so the sum is kept: Pass(6) twice
        // sends 6 and then 12.
        ahead += seconds;
        SetFaults(fmt::format(R"({{"secondsAhead": {}}})", ahead));
    }
    static std::string GetKey() { return (*pvpSearch)->uid; }
    // The server's clock and not the device's, since Pass moves the former alone; shots stamped
    // with the device's time would lie in the past.
    std::string GetNow() const { return std::to_string(UnixTimeMilliseconds(server->GetTime())); }

    static PVPMatchDefinition FindMatch()
    {
        return FromJsonFile<std::vector<PVPMatchDefinition>>("sample/data/PVPMatchDefs1v1.JSON").front();
    }
    static std::int32_t GetMap(const PVPMatchDefinition& match)
    {
        std::vector<std::string> regions;
        // The map is found from the list of region ids, which therefore keeps the order of the
        // campaign file.
        for (const MetaCampaignData& region : FromJsonFile<std::vector<MetaCampaignData>>("sample/data/Campaign.JSON"))
            regions.push_back(region.regionID);
        return match.MatchMap(regions);
    }
    /// His own one is for bots.
    void Search(bool ownLobby = false) const
    {
        const PVPMatchDefinition match = FindMatch();
        // One energy is the stake: without it the server declines the search, and with it
        // commodityPvPEnergy falls by one.
        Do(RequestPvPFind(
            {.type = MetaPvPType::TimedTeam, .modes = match.MatchModes(), .map = GetMap(match), .create = ownLobby, .energy = 1}, {}));
    }
    void BeginMatch()
    {
        Search();
        Pass(6);
        Do(RequestPvPWatch(GetKey())); // The made-up opponent has come.
        Start();
    }
    // Six seconds lie between the start and the message with the server's time, and six more
    // before anybody shoots, so that the first hit falls into a running round.
    void Start()
    {
        Do(RequestPvPUpdate(GetKey(), {}, {.start = true}));
        Pass(6);
        Do(RequestPvPMatchInfo(GetKey(), GetNow()));
        Pass(6);
    }
    void Hit()
    {
        // The search counts rounds from 0 and a shot counts them from 1, so in the first round
        // this sends 1. The player sits in seat 0 and his opponent in seat 1.
        Do(RequestPvPMatchUpdate(GetKey(), {}, {},
                                 {{.time = GetNow(), .round = (*pvpSearch)->round + 1, .targetSeat = 1, .type = MetaPvPShotType::Kill}}));
    }
    // Two rounds decide a match. The 15 seconds after the restart let the second round begin
    // before the next hit.
    void Win()
    {
        Hit();
        Pass(6);
        Do(RequestPvPMatchRestart(GetKey()));
        Pass(15);
        Hit();
    }
    /// Titles and texts of messages about it.
    static std::string GetNews()
    {
        // Fetches the post first, so that the store holds what the server has now.
        Do(RequestPostBox());
        std::string news;
        for (const MetaMessage& message : inboxStore->GetMessages(MetaMessage::InBoxGroup::Default))
            if (message.Text(0) == "TX_INBOXMESSAGE_MatchOver_Title")
                news += message.Text(1).substr(message.Text(1).rfind('_') + 1) + " ";
        return news;
    }
    static std::int64_t Count(const char* commodity) { return ProfileManager::Instance()->Commodity(commodity); }

private:
    int ahead = 0;
};

TEST_F(MatchMessagesTest, WhoseGameIsClosedInAMatchHearsHowItEnded)
{
    const std::int64_t energy = Count("commodityPvPEnergy");
    Search();
    EXPECT_EQ(Count("commodityPvPEnergy"), energy - 1);
    // Booting stands for a game that was closed and opened again; here it happens while the search
    // is still open, so the stake comes back.
    Boot();
    EXPECT_EQ(Count("commodityPvPEnergy"), energy) << "There was no match yet.";
    EXPECT_EQ(GetNews(), "");

    BeginMatch();
    Win();
    const std::int64_t trophies = Count("commodityTrophy");
    // The match was won but RequestPvPMatchEnd was never sent, so the trophies can come only from
    // the server settling it at the next login.
    Boot();
    const std::int64_t more = Count("commodityTrophy");
    EXPECT_GT(more, trophies);
    EXPECT_EQ(Count("commodityWinPvP"), 1);
    EXPECT_EQ(GetNews(), "Won ");

    // Now the game is closed in the middle of a match, which costs trophies and counts as
    // quitting.
    BeginMatch();
    Boot();
    const std::int64_t less = Count("commodityTrophy");
    EXPECT_LT(less, more);
    EXPECT_EQ(Count("commodityQuitPvP"), 1);
    // The message of the victory is still there, so both are listed, the older one first.
    EXPECT_EQ(GetNews(), "Won Lost ");
    Boot();
    // Another login and a new search follow, and neither may take the trophies of the same defeat
    // again.
    Search();
    EXPECT_EQ(Count("commodityTrophy"), less) << "It counts once.";
}

TEST_F(MatchMessagesTest, AVictoryBringsNoMoreThanItCan)
{
    const PVPMatchDefinition match = FindMatch();
    const auto unpaid = RequestPvPFind({.type = MetaPvPType::TimedTeam, .modes = match.MatchModes(), .map = GetMap(match)}, {});
    Await(*unpaid);
    EXPECT_EQ(unpaid->Acknowledge(), Outcome::Declined) << "Nobody plays without a stake.";

    // Plays and wins a match, then claims 1600 trophies in five fields. What really came is the
    // difference, so a second call isn't disturbed by the first.
    const auto lie = [this] {
        const std::int64_t before = Count("commodityTrophy");
        BeginMatch();
        Win();
        Do(RequestPvPMatchEnd(
            GetKey(), {.trophiesWon = 800, .buffTrophies = 200, .perkTrophies = 200, .squadTrophies = 200, .headShotTrophies = 200}));
        return Count("commodityTrophy") - before;
    };
    EXPECT_EQ(lie(), 20) << "He has no perk that brings any.";
    Do(RequestPurchaseItem("perkGlory"));
    // 20 for the match and at most 20 for the perk, though 200 were claimed for it.
    EXPECT_EQ(lie(), 40) << "This one brings no more than the match itself.";
}

TEST_F(MatchMessagesTest, AgainstHisOwnBotNobodyWinsAnything)
{
    const std::int64_t trophies = Count("commodityTrophy");
    // The lobby is created rather than found, so nobody but the bot that joins below can take the
    // other seat.
    Search(true);
    // Kept from before the bot joins: GetKey() reads the latest search, and the answer to the Join
    // is about the bot.
    const std::string key = GetKey();
    PVPClientData bot{.name = {"Bot"}, .weaponID = "weaponRifle", .publicID = "BOT", .health = 1000};
    // Has to come before ToJson(), or the mark wouldn't be in the data that the server gets.
    bot.SetBotID(1);
    Do(RequestPvPJoin(key, {bot.ToJson()}, 0, true));
    Do(RequestPvPWatch(key)); // Since the last answer the bot's key is known.
    Start();
    Win();
    // Shows that the hits did count, so the missing trophies below are due to the bot and not to a
    // match that never ran.
    EXPECT_EQ((*pvpSearch)->profiles[1].deaths, 2);
    Do(RequestPvPMatchEnd(key, MetaEndMissionData()));
    EXPECT_EQ(Count("commodityTrophy"), trophies);
    EXPECT_EQ(Count("commodityWinPvP"), 0);
}

} // namespace
