// What players can do with cartels, and what a hostile client can't.
#include <set>

#include "frontend/cartels/CartelOverviews.h"
#include "player/AccountRequests.h"
#include "player/CartelRequests.h"
#include "player/LoginRequests.h"
#include "player/PostRequests.h"
#include "player/ProfileManager.h"
#include "player/ServerBoot.h"
#include "server/RequestHandle.h"
#include "tests/support/StandInTest.h"
#include "tuning/MetaConsts.h"

namespace
{

using Texts = CardMessage::Texts;
using Numbers = CardMessage::Numbers;
using Ids = CardMessage::Ids;
using enum MetaCartelRank;

// Names and texts travel encoded; the server declines a name sent without it, as the founding test
// shows.
const auto encode = &MetaUTF8String::Encode;

/// Several players take turns on this device. Each has 1000 cash, which is what a cartel costs.
class CartelMessagesTest : public StandInTest
{
protected:
    CartelMessagesTest()
    {
        // Both files have to be in place before the restart, because the server loads its players
        // as it starts.
        for (const char* file : {"Players.json", "Cartels.json"})
            std::filesystem::copy_file(fmt::format("sample/server/{}", file), serverFolder.path / "content/server" / file,
                                       std::filesystem::copy_options::overwrite_existing);
        // The founding test goes past these limits: a name of more than 20 letters and 2001
        // trophies where 2000 is the most. The price is exactly what a new player has.
        WriteDataFile("TweakG_WW500061.JSON", R"({
            "cartelMaxMembers": 50, "cartelMaxNameLength": 20, "cartelMaxMottoLength": 100, "cartelCostToCreate2": "commodityCash:1000",
            "cartelCreateMaxPlayerTrophy": 2000, "cartelIconColours": ["FF0000", "00FF00", "0000FF", "FFFFFF", "000000", "888888"],
            "cartelIconBackgroundCount": 12, "cartelIconForegroundCount": 12, "cartelMemberPermit": [],
            "cartelElderPermit": [false, false, false, false, false, false, false, true, true],
            "cartelCoLeaderPermit": [false, false, true, true, false, false, true, true, true, true, true, true, true, true],
            "cartelLeaderPermit": [true, true, true, true, true, true, true, true, true, true, true, true, true, true, true, true]
        })");
        RestartServer(); // The made-up players come with the server.
        MetaConstsManager::isLoaded = true;
        Boot();
    }

    // Logs in whoever the saved identity names, or a new player if there is none. BootReset()
    // comes first so that nothing of the previous player is left in the profile.
    static void Boot()
    {
        Player().BootReset();
        const auto boot = World::StartTask(ServerBoot::BootServer({}));
        Await(boot);
        // The boot must have ended, and its result must be empty, which means that nothing went
        // wrong.
        EXPECT_TRUE(boot.GetResult() && !*boot.GetResult());
    }
    static PlayerIdentity GetIdentity() { return {.profileID = Player().GetUID(), .profileSecret = Player().GetSecret()}; }
    // Without the saved identity the boot makes a new player. The one before is lost to the test
    // unless GetIdentity() was called first; the new one's identity is returned for later use with
    // BootPlayer().
    static PlayerIdentity BootAnother()
    {
        PlayerIdentity::DeleteUIDFile();
        Boot();
        return GetIdentity();
    }
    static void BootPlayer(const PlayerIdentity& identity)
    {
        // Saved before the boot, which reads it from there.
        identity.SaveUID();
        Boot();
    }

    static ProfileManager& Player() { return *ProfileManager::Instance(); }
    static MetaID Cartel() { return Player().GetProfile().cartelUID; }
    // False means that the server has declined. A request that ended in an error also fails the
    // test, so a broken connection can't pass for a refusal.
    static bool Does(const std::string& type, CardMessage message)
    {
        const auto request = SendRequest(type, std::move(message));
        Await(*request);
        EXPECT_FALSE(request->ResponseError()) << type << " " << request->ResponseErrorString();
        return request->Acknowledge() == Outcome::Done;
    }
    static bool Join(const MetaID& cartel) { return Does("JoinCartel", {.u = Ids{cartel}}); }
    static bool ChangeRank(const MetaID& member, MetaCartelRank rank)
    {
        return Does("ChangeCartelMemberRank", {.i = Numbers{static_cast<std::int32_t>(rank)}, .u = Ids{member}});
    }
    // The second number is the access, 0 here, so that others can join without an invitation.
    static CardMessage Describe(const std::string& name, const std::string& motto, std::int32_t icon = 0, std::int32_t minTrophies = 0)
    {
        return {.s = Texts{encode(name), encode(motto), "1"}, .i = Numbers{icon, 0, minTrophies}};
    }
    // One digit for each member, sorted so that the server's order doesn't matter: a leader (0)
    // and an elder (2) give "02". The length is the number of members, and a cartel that is gone
    // gives "". This needs ranks of a single digit.
    static std::string GetRanks(const MetaID& cartel)
    {
        const auto members = RequestCartelMembers(cartel);
        Await(*members);
        std::string ranks;
        if (members->Acknowledge() == Outcome::Done && members->returnParam)
            for (const MetaCartelMember& member : *members->returnParam)
                ranks += std::to_string(static_cast<int>(member.rank));
        std::ranges::sort(ranks);
        return ranks;
    }
};

} // namespace

TEST_F(CartelMessagesTest, FoundersPayAndLead)
{
    // Each row has one thing wrong: an empty, blank or overlong name, no motto, an icon out of
    // range, or a number of trophies below 0 or above the limit.
    for (const auto& [name, motto, icon, minTrophies] :
         {std::tuple("", "motto", 0, 0), std::tuple("   ", "motto", 0, 0), std::tuple("A name that is longer than 20", "motto", 0, 0),
          std::tuple("Name", "", 0, 0), std::tuple("Name", "motto", -1, 0), std::tuple("Name", "motto", 12 << 25, 0),
          std::tuple("Name", "motto", 0, -1), std::tuple("Name", "motto", 0, 2001)})
        EXPECT_FALSE(Does("CreateCartel4", Describe(name, motto, icon, minTrophies))) << name << icon << minTrophies;
    EXPECT_FALSE(Does("CreateCartel4", {.s = Texts{"\"no Base85\"", encode("motto"), "1"}, .i = Numbers{0, 0, 0}}));
    // None of the refusals has cost him anything.
    EXPECT_EQ(Player().Cash(), 1000);

    ASSERT_TRUE(Does("CreateCartel4", Describe("Bakers", "We rise early.")));
    EXPECT_EQ(Player().Cash(), 0);
    const MetaID own = Cartel();
    // He already leads a cartel, and has no cash for a second one.
    EXPECT_FALSE(Does("CreateCartel4", Describe("Millers", "Again")));
    EXPECT_EQ(GetRanks(own), "0");
    // These details are the motto, the icon, the access and the trophies needed. The name isn't
    // among them and must stay.
    EXPECT_TRUE(Does("ChangeCartelDetails4", {.s = Texts{encode("New"), "1"}, .i = Numbers{5, 1, 100}}));
    // The change has to survive in what the server saves.
    RestartServer();
    const auto data = RequestCartelData(own);
    Await(*data);
    ASSERT_TRUE(data->returnParam);
    // The old name and the new motto in one comparison.
    EXPECT_EQ(data->returnParam->name.text + data->returnParam->motto.text, "BakersNew");
    EXPECT_EQ(data->returnParam->access, MetaCartelAccess::InviteOnly);

    EXPECT_TRUE(Does("LeaveCartel", {}));
    EXPECT_EQ(GetRanks(own), "") << "Without members it's no more.";
    EXPECT_FALSE(Does("CreateCartel4", Describe("Bakers", "Again"))) << "He has no money left.";
}

TEST_F(CartelMessagesTest, RanksDecide)
{
    // Taken before BootAnother() deletes the saved identity; without it nobody could log in as the
    // leader again.
    const PlayerIdentity leader = GetIdentity();
    const MetaID leaderID = Player().GetAnalID();
    ASSERT_TRUE(Does("CreateCartel4", Describe("Bakers", "We rise early.")));
    const MetaID own = Cartel();
    const PlayerIdentity anna = BootAnother();
    const MetaID annaID = Player().GetAnalID();
    ASSERT_TRUE(Join(own));
    // She is a plain member: she can neither banish the leader, nor promote herself, nor change
    // the details.
    EXPECT_FALSE(ChangeRank(leaderID, Banished));
    EXPECT_FALSE(ChangeRank(annaID, Leader)) << "himself";
    EXPECT_FALSE(Does("ChangeCartelDetails4", {.s = Texts{encode("New"), "1"}, .i = Numbers{0, 0, 0}}));
    // He never joins. He is needed as a stranger to the cartel, and later for his post.
    const PlayerIdentity ben = BootAnother();
    const MetaID benID = Player().GetAnalID();

    BootPlayer(leader);
    EXPECT_FALSE(ChangeRank(benID, Elder)) << "He isn't in it.";
    EXPECT_FALSE(ChangeRank(annaID, Unknown));
    EXPECT_TRUE(ChangeRank(annaID, Elder));
    EXPECT_EQ(GetRanks(own), "02");
    // Each invitation is accepted, but his box at the end must hold just one.
    for (int i = 0; i < 3; ++i)
        EXPECT_TRUE(Does("CartelInviteMember", {.s = Texts{encode("")}, .u = Ids{benID}}));
    // Handing over the lead makes her 0 and moves the old leader to 1, so he can no longer banish
    // her.
    EXPECT_TRUE(ChangeRank(annaID, Leader));
    EXPECT_EQ(GetRanks(own), "01") << "There is one leader.";
    EXPECT_FALSE(ChangeRank(annaID, Banished));

    BootPlayer(anna);
    EXPECT_TRUE(ChangeRank(leaderID, Banished));
    EXPECT_EQ(GetRanks(own), "0");
    BootPlayer(leader);
    // He learns of it when he logs in again. Being banished doesn't keep him from joining once
    // more.
    EXPECT_FALSE(Cartel().Valid());
    EXPECT_TRUE(Join(own));
    BootPlayer(anna);
    // The leader goes while a member is left, so that one moves up to 0 and the cartel stays.
    EXPECT_TRUE(Does("LeaveCartel", {}));
    EXPECT_EQ(GetRanks(own), "0") << "The next one leads.";

    BootPlayer(ben);
    const auto post = RequestPostBoxNum();
    Await(*post);
    EXPECT_EQ(post->returnParam, 1) << "Nobody can fill his box with invitations.";
}

/// Also those whose names have other letters than ids may have.
TEST_F(CartelMessagesTest, EachMemberHasAProfile)
{
    // One set for both cartels, so an id may occur neither twice in one nor in both.
    std::set<std::string> ids;
    for (const char* cartel : {"cartelFalcons", "cartelOwls"}) {
        const auto request = RequestCartelMembers(MetaID(cartel));
        Await(*request);
        ASSERT_TRUE(request->returnParam);
        EXPECT_GE(request->returnParam->size(), 3u);
        for (const MetaCartelMember& member : *request->returnParam) {
            // insert() reports false for an id that is already there.
            EXPECT_TRUE(ids.insert(member.profileID.Text()).second) << member.name.text;
            const auto peek = RequestPeekProfile(member.profileID);
            Await(*peek);
            ASSERT_TRUE(peek->returnParam) << member.name.text;
            // The list of members and the profile must agree on the name.
            EXPECT_EQ(peek->returnParam->name.text, member.name.text);
        }
    }
}

TEST_F(CartelMessagesTest, MadeUpOnesLetPlayersIn)
{
    EXPECT_FALSE(Join(MetaID("cartelMillers"))) << "It's full.";
    EXPECT_FALSE(Join(MetaID("cartelSummit"))) << "He has too few trophies.";
    // GetRanks() gives one digit for each member, so this is a cartel of four.
    EXPECT_EQ(GetRanks(MetaID("cartelFalcons")).size(), 4);
    // This cartel takes nobody without asking, so he sends a request instead of joining.
    const auto ask = [] { return Does("CartelChatRequestJoin", {.s = Texts{encode("")}, .u = Ids{MetaID("cartelLastTrain")}}); };
    ASSERT_TRUE(ask());
    // Joining another cartel cancels the open request, even though he leaves again at once.
    EXPECT_TRUE(Join(MetaID("cartelOwls")) && Does("LeaveCartel", {}));
    // The cartel's answer arrives with a later request, so this one gives it the occasion. Without
    // it the check below would prove nothing.
    ASSERT_TRUE(Does("RandomCartels", {.i = Numbers{20}}));
    EXPECT_FALSE(Cartel().Valid()) << "He has found another one since he asked.";
    ASSERT_TRUE(ask());
    // Right after asking he is still outside; the next request brings him in.
    EXPECT_FALSE(Cartel().Valid());
    ASSERT_TRUE(Does("RandomCartels", {.i = Numbers{20}}));
    EXPECT_EQ(Cartel(), MetaID("cartelLastTrain"));
    // Up to 20 were asked for, but there are 8, and asking repeatedly hasn't made the list longer.
    EXPECT_EQ(GetCartelOverviews().size(), 8);
}
