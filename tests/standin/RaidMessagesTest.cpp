// Raid bosses that members of a cartel fight together.
#include "engine/Files.h"
#include "frontend/raids/RaidSlots.h"
#include "player/CardRequests.h"
#include "player/InboxStore.h"
#include "player/MissionRequests.h"
#include "player/PostRequests.h"
#include "player/ProfileManager.h"
#include "player/ServerBoot.h"
#include "tests/support/StandInTest.h"
#include "tuning/MetaConsts.h"

namespace
{

/// Each player has 30 diamonds, and a boss costs 10. He has 500 health, and brings 10 points and 50 experience.
class RaidMessagesTest : public StandInTest
{
protected:
    RaidMessagesTest()
    {
        UseSample();
        Files::ReplaceInCache(serverFolder.path / "Testers.txt", "all");
        Files::ReplaceInCache(serverFolder.path / "content/server/Post.json", "[]");
        WriteEvent(R"("bosses": ["bellows"])");
        MetaConstsManager::isLoaded = true;
        Join();
    }

    // Puts the given JSON members, without outer braces, at the end of the one event; fmt prints
    // the doubled braces as single ones. The event began a day ago and lasts two, so about a day
    // of it is left. The server restarts with each new event.
    void WriteEvent(std::string_view bosses)
    {
        WriteDataFile("LBEvents.JSON",
                      fmt::format(R"([{{"Code": "raid", "Type": "RaidBoss", "Theme": "Zombie", "Cat": "Cartel", "ClanHop": true,
            "pinIndex": 1, "Date": "<date-1d>", "StartHour": "<hour-1d>", "Days": 2, "FID": "commodityRBPoints", "localTextID": "BellowsRaid",
            "payUnlockRB": true, {}}}])",
                                  bosses));
        RestartServer();
    }
    static ProfileManager& Player() { return *ProfileManager::Instance(); }
    // An error in the answer fails the test, but a mere refusal just returns false, so
    // EXPECT_FALSE(Does(...)) demands a refusal without an error.
    static bool Does(const std::shared_ptr<RequestHandle>& request)
    {
        Await(*request);
        EXPECT_FALSE(request->ResponseError()) << request->ResponseErrorString();
        return request->Acknowledge() == Outcome::Done;
    }
    // Starts the game anew for the player whose identity is saved. The tests use it to change
    // players, or to close a game in the middle of a mission.
    static void Boot()
    {
        Player().BootReset();
        Await(World::StartTask(ServerBoot::BootServer({})));
    }
    static void Join()
    {
        Boot();
        ASSERT_TRUE(Does(SendRequest("JoinCartel", {.u = CardMessage::Ids{MetaID("cartelOwls")}})));
    }
    // SetFaults gets the whole lead, not the step, so the steps are summed in ahead: Pass(85'800)
    // and then Pass(660) send 86'460.
    void Pass(int seconds)
    {
        ahead += seconds;
        SetFaults(fmt::format(R"({{"secondsAhead": {}}})", ahead));
    }
    // Buys a boss, who is then the last in the list, and gives the key that Begin and
    // RequestRBClose take: code:level:slot:foundTime.
    static std::string FindBoss()
    {
        EXPECT_TRUE(Does(RequestRBBuy(0)));
        const MetaRaidBoss& boss = raidBossData->bosses.back();
        return fmt::format("{}:{}:{}:{}", boss.code, boss.level, boss.slot, boss.foundTime);
    }
    static void Begin(const std::string& boss) { ASSERT_TRUE(Does(RequestStartMission("mdeNight", "9", "", boss, 1))); }
    static void End(std::int64_t damage)
    {
        ASSERT_TRUE(Does(RequestEndMission2({.win = true, .objectives = std::vector{true}, .raidBossDamage = damage}, "", "")));
    }
    static std::int64_t GetPoints() { return Player().Commodity("commodityRBPoints"); }
    /// Of all his fights with the boss that was found last.
    static std::int64_t GetOwnDamage()
    {
        // RequestRBGetAll comes first to renew raidBossData. The attacks are a JSON text within
        // the boss, and without an entry under his own AnalID the damage is 0.
        EXPECT_TRUE(Does(RequestRBGetAll()));
        for (const auto& attack : FromJson<std::vector<MetaRBAttack>>(raidBossData->bosses.back().attacks))
            if (attack.profile == Player().GetAnalID().Text())
                return attack.damage;
        return 0;
    }

private:
    int ahead = 0;
};

} // namespace

// Two players begin while the boss lives. The second fells him; the first, who ends his mission
// only after that, still has his 105 counted and gets the full 10 points.
TEST_F(RaidMessagesTest, WhoBeganWhileTheBossLivedHasHisShare)
{
    const std::string boss = FindBoss();
    Begin(boss);
    const PlayerIdentity slower{.profileID = Player().GetUID(), .profileSecret = Player().GetSecret()};

    // Without the identity file Join makes a new player, so the first one's identity had to be
    // kept in slower before this.
    PlayerIdentity::DeleteUIDFile();
    Join();
    Begin(boss);
    Pass(60);
    End(1'000'000'000);
    EXPECT_EQ(GetOwnDamage(), 500) << "More than the boss had counts for nothing.";
    EXPECT_TRUE(Does(RequestRBClose(boss)));
    EXPECT_EQ(GetPoints(), 10);

    // The identity has to be saved before Boot, which then loads the first player again. His
    // mission from the start of the test is still open, so End needs no new Begin.
    slower.SaveUID();
    Boot();
    End(105);
    EXPECT_EQ(GetOwnDamage(), 105);
    EXPECT_TRUE(Does(RequestRBClose(boss)));
    EXPECT_FALSE(Does(RequestRBClose(boss)));
    EXPECT_EQ(GetPoints(), 10);
    EXPECT_FALSE(Does(RequestStartMission("mdeNight", "9", "", boss, 1))) << "Now he is gone.";
}

TEST_F(RaidMessagesTest, WhoseGameIsClosedInAFightHearsThatItDidntCount)
{
    // Joins what follows the last underscore in each message about a lost fight, with a space
    // after it. Old messages stay in the post, so a later call gives the earlier news too.
    const auto getNews = [] {
        Does(RequestPostBox());
        std::string news;
        for (const MetaMessage& message : inboxStore->GetMessages(MetaMessage::InBoxGroup::Default))
            if (message.Text(0) == "TX_INBOXMESSAGE_FightLost_Title")
                news += message.Text(1).substr(message.Text(1).rfind('_') + 1) + " ";
        return news;
    };
    const std::string boss = FindBoss();
    Begin(boss);
    End(105);
    ASSERT_TRUE(Does(RequestStartMission("mdeRifle", "1", "", "", 0)));
    Boot();
    EXPECT_EQ(getNews(), "") << "A mission can be played again, and cost him little.";

    Begin(boss);
    Boot();
    EXPECT_EQ(getNews(), "Raid ");
    ASSERT_TRUE(Does(RequestStartMission("mdeArena", "1", "", "", 1)));
    Boot();
    // The second start shows that the same fight is told of just once.
    Boot();
    EXPECT_EQ(getNews(), "Raid Arena ");
}

/// The wheel turns after each mission. A miss raises the chance, and can be tried again once.
TEST_F(RaidMessagesTest, VIPsAreLuckier)
{
    // Takes the result out of foundRaidBoss, so that a later call can't mistake it for its own.
    // Without a result it gives a default MetaRBFound.
    const auto play = [] {
        EXPECT_TRUE(Does(RequestStartMission("mdeRifle", "1", "", "", 0)));
        EXPECT_TRUE(Does(RequestEndMission2({.win = true, .objectives = std::vector{true}, .raidBossChance = 100}, "", "")));
        return std::exchange(*foundRaidBoss, std::nullopt).value_or(MetaRBFound());
    };
    WriteEvent(R"("bosses": ["bellows", "ferryman"], "bossChances": [0, 100, 0, 0, 0, 0])");
    ASSERT_TRUE(Does(RequestRBGetAll()));
    const MetaRBFound miss = play();
    EXPECT_EQ(miss.rbPack, "");
    // A miss is a spin that isn't below chanceTotal. The 100 in bossChances then shows up as
    // chanceStory, and the retry by advert finds the boss.
    EXPECT_GE(miss.spun, miss.chanceTotal);
    ASSERT_TRUE(Does(RequestRBGetAll()));
    EXPECT_EQ(raidBossData->chanceStory, 100);
    ASSERT_TRUE(Does(RequestAdvertReward("RBSpin", false)));
    ASSERT_TRUE(*foundRaidBoss);
    EXPECT_TRUE((*foundRaidBoss)->rbPack.starts_with("bellows:"));
    EXPECT_FALSE(Does(RequestAdvertReward("RBSpin", false)));

    WriteEvent(R"("bosses": ["bellows", "ferryman"], "bossChances": [90, 0, 0, 0, 0, 0])");
    WriteDataFile("Purchase.JSON", R"([{"id": "vip", "items": ["miscSub2"], "costs": ["commodityCash:0"]}])");
    ASSERT_TRUE(Does(RequestPurchaseItem("vip")));
    const MetaRBFound roll = play();
    // A base of 90 and 10 for the VIP make 100, which leaves no room for a miss.
    EXPECT_EQ(roll.chanceBase, 90);
    EXPECT_EQ(roll.chancePerk, 0) << "He has no perk for that.";
    EXPECT_EQ(roll.chanceVIP, 10);
    EXPECT_TRUE(roll.rbPack.starts_with("ferryman:")) << "Now it's certain.";
}

TEST_F(RaidMessagesTest, AFelledBossPaysAfterTheRaid)
{
    constexpr int untilEnd = 24 * 3600;
    // The boss is found ten minutes before the raid ends. The next step, of 660 seconds, leads to
    // one minute after the end, with the mission still open.
    Pass(untilEnd - 600);
    const std::string boss = FindBoss();
    Begin(boss);
    Pass(660); // He may finish.
    End(500);
    ASSERT_TRUE(Does(RequestPostBox()));
    const auto& post = inboxStore->GetMessages(MetaMessage::InBoxGroup::Rewards);
    ASSERT_EQ(post.size(), 1u);
    EXPECT_EQ(post.front().rewards, (std::vector<std::string>{"commodityRBPoints:10", "commodityXP:50"}));
    EXPECT_FALSE(Does(RequestRBClose(boss))) << "It comes once.";
    ASSERT_TRUE(Does(RequestPostBox()));
    EXPECT_EQ(inboxStore->GetMessages(MetaMessage::InBoxGroup::Rewards).size(), 1u);
}
