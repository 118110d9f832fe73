/*
 * Tests the rules for cartels and the cache that fetches them from the server. The first fixture
 * calls the helper functions directly, after feeding them a profile, a fixed server time and
 * tuning values. The second runs CartelDataManager against canned replies, and its tests compare
 * the messages sent with those expected. Profile, clock and tuning values are reached through
 * global instances, so a test must set whatever its outcome depends on before it calls the code.
 */
#include "core/MenuModes.h"
#include "data/ZubJson.h"
#include "frontend/cartels/CartelDataManager.h"
#include "frontend/cartels/CartelHelpers.h"
#include "frontend/cartels/CartelMembership.h"
#include "player/InboxStore.h"
#include "player/ProfileManager.h"
#include "server/ServerClock.h"
#include "tests/support/AnswersTest.h"
#include "tuning/MetaConsts.h"
#include "ui/framework/lookup/UIHelper.h"
#include "ui/shell/BlackSpotMask.h"
#include "ui/text/LanguageManager.h"
#include "ui/text/TextManager.h"

using namespace std::chrono_literals;
using namespace CartelHelpers;
using enum MetaCartelPermitIndex;

namespace
{

// The expiry stamps in the tests are chosen around this moment: 1800000000 lies ahead of it,
// 1600000000 behind it.
constexpr std::int64_t now = 1'700'000'000;

// Takes the inside of a JSON object without its braces and hands it over as a profile response, so
// the profile is read the way a server message is.
void SetProfile(const std::string& members)
{
    ProfileManager::Instance()->HandleMessages(
        JsonValue::Members{{"CID", static_cast<int>(MetaMessageResponseID::ResponseProfile)}, {"D", "{" + members + "}"}});
}

class CartelRulesTest : public testing::Test
{
protected:
    CartelRulesTest()
    {
        World::Reset();
        ServerClock::SetServerTime(ServerTime::FromSeconds(now).Time());
        // "me" is the player's own ID from here on; a member with this profile ID stands for the
        // player.
        ProfileManager::Instance()->SetSession(MetaID("session"), MetaID("me"));
    }
    // A reference, so that what a test assigns reaches the functions it calls.
    MetaConsts& consts = *MetaConstsManager::metaConsts;
};

} // namespace

TEST_F(CartelRulesTest, SayWhoMayDoWhat)
{
    EXPECT_FALSE(GetIsPlayerCartelValid() || GetCanInvitePlayerToCartel(MetaID()));
    SetProfile(R"("CartelUID": "0")");
    EXPECT_FALSE(GetIsPlayerCartelValid());
    SetProfile(R"("CartelUID": "c1")");
    EXPECT_EQ(GetPlayerCartelID(), MetaID("c1"));
    // An empty ID, for somebody without a cartel, may be invited just like a member of another
    // cartel. Only the player's own cartel is ruled out.
    EXPECT_TRUE(GetCanInvitePlayerToCartel(MetaID()) && GetCanInvitePlayerToCartel(MetaID("c2")));
    EXPECT_FALSE(GetCanInvitePlayerToCartel(MetaID("c1")));
    EXPECT_TRUE(CheckCartelJoinCriteria(100, 100) && !CheckCartelJoinCriteria(99, 100));

    consts.cartelLeaderPermit = std::vector<bool>(16, true);
    // The permit's index picks the entry: PromoteToElder finds the true at index 2, while an index
    // of 3 or more has no entry and counts as refused.
    consts.cartelElderPermit = {false, false, true};
    EXPECT_TRUE(CheckCartelMemberPermit(MetaCartelRank::Elder, PromoteToElder));
    EXPECT_FALSE(CheckCartelMemberPermit(MetaCartelRank::Elder, DemoteToMember)) << "behind the end of its list";
    EXPECT_FALSE(CheckCartelMemberPermit(MetaCartelRank::Member, PromoteToLeader)) << "The server sent none.";
    EXPECT_FALSE(CheckCartelMemberPermit(MetaCartelRank::Banished, Invite) || CheckCartelMemberPermit(nullptr, Invite));

    CartelData cartel{.members = {{.rank = MetaCartelRank::Leader, .profileID = MetaID("me")}}};
    consts.uiBlackSpotMask = bsMaskCartelEdit;
    EXPECT_TRUE(GetCanEditCartel(&cartel));
    // The mask decides what the black spot forbids. The same marked leader may not edit under
    // bsMaskCartelEdit, yet may under bsMaskFriends.
    SetProfile(R"("CartelUID": "c1", "Specere": true)");
    EXPECT_FALSE(GetCanEditCartel(&cartel)) << "He has a black spot.";
    consts.uiBlackSpotMask = bsMaskFriends;
    EXPECT_TRUE(GetCanEditCartel(&cartel));
    // The mask still permits editing here, so the refusal comes from the player no longer being
    // among the members.
    cartel.members[0].profileID = MetaID("other");
    EXPECT_FALSE(GetCanEditCartel(&cartel) || GetCanEditCartel(nullptr));
}

TEST_F(CartelRulesTest, TellWhoIsThereAndWhatHeWears)
{
    consts.cartelMemberUpdateMinutes = 10;
    const auto isOnline = [](const char* player, std::int64_t seconds) {
        return GetIsOnline({.profileID = MetaID(player), .lastActive = ServerTime::FromSeconds(now - seconds)});
    };
    // With an update interval of 10 minutes, 900 seconds of silence still count as online and 901
    // don't.
    EXPECT_TRUE(isOnline("other", 15 * 60) && !isOnline("other", 15 * 60 + 1));
    EXPECT_TRUE(isOnline("other", -60)) << "Clocks differ.";
    // An hour is far beyond that limit, but the player's own entry counts as online whatever its
    // last activity says.
    EXPECT_TRUE(isOnline("me", 3600));
    EXPECT_EQ(FormatOnlineText({}), "");

    const auto getMask = [](std::string crowns) { return MetaCartelMember{.crowns = {std::move(crowns)}}.CrownsMask(); };
    // Each entry is a number and its expiry, joined by "&". Number 3 sets bit 3, 70 wraps at 64
    // and sets bit 6, and 5 has expired, which leaves 8 + 64 = 0b1001000.
    EXPECT_EQ(getMask("3:1800000000&70:1800000000&5:1600000000"), 0b1001000);
    // Empty entries, a number that isn't one and entries without an expiry are skipped without
    // spoiling the rest, so only the 4 sets its bit.
    EXPECT_EQ(getMask("&x:1800000000&2&1:&:&4:1800000000&"), 0b10000);
}

TEST_F(CartelRulesTest, SortCartelsAndKnowTheirLanguages)
{
    const auto make = [](const char* name, MetaCartelAccess access, int minTrophies, int members) {
        return MetaCartel{.name = {name}, .access = access, .numMembers = members, .minTrophies = minTrophies};
    };
    // Listed in reverse of the expected order. "e" comes last despite needing no trophies, so
    // access outweighs trophies; "d" follows the others despite its 50 members, so trophies
    // outweigh members; "a" leads with 8 members against 7; "B" and "c" differ in name alone.
    std::vector<MetaCartel> cartels{make("e", MetaCartelAccess::InviteOnly, 0, 50), make("d", MetaCartelAccess::AnyoneCanJoin, 9, 50),
                                    make("c", MetaCartelAccess::AnyoneCanJoin, 0, 7), make("B", MetaCartelAccess::AnyoneCanJoin, 0, 7),
                                    make("a", MetaCartelAccess::AnyoneCanJoin, 0, 8)};
    std::ranges::sort(cartels, [](const MetaCartel& x, const MetaCartel& y) { return Compare(x, y) < 0; });
    std::string order;
    for (const MetaCartel& cartel : cartels)
        order += cartel.name.text;
    EXPECT_EQ(order, "aBcde");

    TextManager::Init();
    auto& languages = *LanguageManager::Instance();
    // A language's mask is 1 shifted by its bit index: English is 1, German 8 and Thai 32. Thai
    // lacks the support flag, and "Latin" in the list below has no entry here.
    languages.SetLanguageDic({{"English", {.languageName = "English", .maskBitIndex = 0, .isSupported2 = 1}},
                              {"German", {.languageName = "German", .maskBitIndex = 3, .isSupported2 = 1}},
                              {"Thai", {.languageName = "Thai", .maskBitIndex = 5}}});
    consts.languageSortedAvailableList = {"German", "Latin", "Thai", "English"};
    languages.SetLanguage("German");
    EXPECT_TRUE(MatchesPlayerLanguage(8));
    EXPECT_FALSE(MatchesPlayerLanguage(1));
    EXPECT_EQ(GetResolvedSingleLanguageName(8), "TX_LANGUAGE_German");
    // 9 is German and English together. A mask that doesn't resolve to one supported language
    // gives 0 and is treated as international, which suits a German player too.
    for (const std::int64_t international : {9, 0, 2, 32}) { // Two, none, an unknown one, and one that isn't supported.
        EXPECT_EQ(ResolveSingleLanguage(international), 0) << international;
        EXPECT_TRUE(MatchesPlayerLanguage(international)) << international;
        EXPECT_EQ(GetResolvedSingleLanguageName(international), "TX_LANGUAGE_International");
    }
}

// ---- The cache

namespace
{

// Prepares a full set of replies for one cartel, so that a test replaces only those it is about.
// Counts the wait states as well, and each one pushed must have been popped by the time the
// fixture is destroyed.
class CartelCacheTest : public AnswersTest
{
protected:
    CartelCacheTest()
    {
        ProfileManager::Instance()->SetSession(MetaID("session"), MetaID("me")); // It gets the server's lines.
        consts.cartelMemberUpdateMinutes = 10;
        UIHelper::pushWaitState = Bind([this](float) { ++waits; });
        UIHelper::popWaitState = Bind([this] { --waits; });
        SetCartel("Millers");
        replies["CartelMembers"] = R"([{"CID": 12, "Members": [{"ProfileID": "me", "Rank": 2}]}])";
        SetCard("miscCrown_ClnRecruit");
        // The messages of this fetch are taken and the clock is put back to the fixed time
        // afterwards, so neither shows up in a test's expectations.
        World::StartTask(Manager().Fetch(MetaID("first"))); // The first one sets the clock.
        AwaitReplies();
        TakeSent();
        SetTime(0s);
    }
    ~CartelCacheTest() override { EXPECT_EQ(waits, 0); }

    static CartelDataManager& Manager() { return *CartelDataManager::Instance(); }
    static void SetTime(std::chrono::seconds time) { ServerClock::SetServerTime(ServerTime::FromSeconds(now).Time() + time); }
    // Changes only what the server will answer next. A cartel already cached keeps its old name
    // until it is asked for again.
    void SetCartel(const std::string& name)
    {
        replies["CartelDataQ"] =
            fmt::format(R"([{{"CID": 11, "CartelData": {{"InternalID": "c1", "Name": "{}", "Icon": 7}}}}])", MetaUTF8String::Encode(name));
    }
    // The card is nested twice: its JSON sits under "J" in a list, and that list travels as text
    // under "D". It expires an hour after the fixed time.
    void SetCard(const std::string& friendlyID)
    {
        const MetaCard card{.fID = friendlyID, .iID = MetaID("1"), .timeStamps = {ServerTime::FromSeconds(now + 3600)}};
        const JsonValue carriers(JsonValue::List{JsonValue::Members{{"J", ZubJson::ToJson(card, ZubJson::JsonLib::MapperJson)}}});
        replies["CartelCardsQ"] = JsonValue(JsonValue::List{JsonValue::Members{{"CID", 15}, {"D", carriers.ToText()}}}).ToText();
    }
    /// The cartel's name, its first card, and what was asked for.
    std::string Fetch(const char* id, bool anew = false)
    {
        const auto task = World::StartTask(Manager().Fetch(MetaID(id), anew));
        Await(task);
        // A failed fetch yields "-", still followed by the names of the messages sent, so one
        // string shows both the outcome and where the asking stopped.
        const CartelPtr cartel = task.GetResult() ? *task.GetResult() : nullptr;
        std::string text = cartel ? cartel->cartel.name.text + (cartel->cards.empty() ? "" : " " + cartel->cards[0]->fID) : "-";
        for (const std::string& message : TakeSent())
            text += " " + message.substr(0, message.find(' '));
        return text;
    }

    MetaConsts& consts = *MetaConstsManager::metaConsts;
    int waits = 0;
    // A refusal by the server, to be put in place of any reply.
    const std::string declined = R"([{"CID": 4, "Str": ")" + MetaUTF8String::Encode("GracefulFail:Gone") + R"("}])";
};

} // namespace

TEST_F(CartelCacheTest, AsksOnlyForWhatIsMissingOrOld)
{
    const std::string all = " CartelDataQ CartelMembers CartelCardsQ";
    EXPECT_EQ(Fetch("0"), "-") << "No cartel, no question.";
    EXPECT_EQ(Fetch("c1"), "Millers miscCrown_ClnRecruit" + all);
    // Rounding to hours allows for a small deviation from the 3600 seconds given to the card.
    EXPECT_EQ(std::chrono::round<std::chrono::hours>(Manager().GetCached(MetaID("c1"))->GetMiscCardTimeSpan("miscCrown_ClnRecruit")), 1h);
    EXPECT_EQ(Manager().GetCached(MetaID("c1"))->GetPlayer()->rank, MetaCartelRank::Elder);

    SetTime(5min);
    // At exactly 5 minutes everything still comes from the cache; one second more, below, and all
    // three parts are asked for again.
    EXPECT_EQ(Fetch("c1"), "Millers miscCrown_ClnRecruit");
    SetCartel("Bakers");
    SetCard("miscCrown_HeroBst");
    // Both replies have changed, but only the cards are dropped. The name therefore stays
    // "Millers" while the new card appears.
    Manager().DropCardsCache(MetaID("c1"));
    EXPECT_EQ(Fetch("c1"), "Millers miscCrown_HeroBst CartelCardsQ");
    SetTime(5min + 1s);
    EXPECT_EQ(Fetch("c1"), "Bakers miscCrown_HeroBst" + all);
    EXPECT_EQ(Fetch("c1", true), "Bakers miscCrown_HeroBst" + all);

    replies["CartelDataQ"] = declined;
    // The members and cards aren't asked for once the cartel itself has been refused.
    EXPECT_EQ(Fetch("c1", true), "- CartelDataQ");
    EXPECT_EQ(Manager().GetCached(MetaID("c1"))->cartel.name.text, "Bakers") << "What is known stays until there is something newer.";
    replies["CartelDataQ"] = "[]";
    EXPECT_EQ(Fetch("c2"), "- CartelDataQ") << "Nor does it take the cartel of an earlier reply.";
    Manager().DropAllCaches();
    EXPECT_EQ(Manager().GetCached(MetaID("c1")), nullptr);
}

TEST_F(CartelCacheTest, TheButtonFollowsWhatTheCartelHasWritten)
{
    consts.cartelMaxMembers = 50;
    replies["CartelDataQ"] = R"([{"CID": 11, "CartelData": {"InternalID": "c1", "Access": 1, "MinTrophies": 0}}])";
    Fetch("c1");
    // The second string is the cartel's ID, which ties the answer to the cartel whose button is
    // tested.
    const auto receive = [](const char* id, MetaMessageType type) {
        inboxStore->AddMessage({.internalID = MetaID(id), .msgType = type, .strs = {{"Millers"}, {"c1"}}});
    };
    const auto getButton = [] {
        const CartelJoinButton button = GetCartelJoinButton(CartelDataManager::Instance()->GetCached(MetaID("c1"))->cartel);
        return std::string(button.text) + (button.isEnabled ? "" : " off");
    };
    // Joins as the button would, then returns the names of the messages sent, followed by the
    // button's new text and " off" if it is disabled.
    const auto press = [&] {
        Await(World::StartTask(JoinCartel(MetaID("c1"))));
        std::string text;
        for (const std::string& message : TakeSent())
            text += message.substr(0, message.find(' ')) + ' ';
        return text + getButton();
    };
    EXPECT_EQ(press(), "CartelChatRequestJoin TX_CARTEL_Info_RequestJoinButton off");
    receive("no", MetaMessageType::MsgTypeCartelJoinDeny);
    EXPECT_EQ(getButton(), "TX_CARTEL_Info_RequestJoinButton") << "He may ask again.";
    // With a denial in the inbox, an ActionPost goes out ahead of the request, and afterwards the
    // denial no longer enables the button.
    EXPECT_EQ(press(), "ActionPost CartelChatRequestJoin TX_CARTEL_Info_RequestJoinButton off") << "The old answer is none to that.";

    receive("yes", MetaMessageType::MsgTypeCartelJoinAccept);
    EXPECT_EQ(getButton(), "TX_CARTEL_Info_JoinButton");
    replies["ActionPost"] = declined;
    // The refused ActionPost leaves the button as it was, so the player can press it again.
    EXPECT_EQ(press(), "ActionPost TX_CARTEL_Info_JoinButton");
}

TEST_F(CartelCacheTest, TellsScriptsTheEmblem)
{
    EXPECT_EQ(ProfileManager::GetCartelIcon(), -1);
    SetProfile(R"("CartelUID": "c1")");
    Fetch("c1");
    // 7 is the icon in the reply that SetCartel prepares; before the profile names a cartel, the
    // result is -1.
    EXPECT_EQ(ProfileManager::GetCartelIcon(), 7);
}

TEST_F(CartelCacheTest, KeepsTheNewestOfSeveralAnswers)
{
    const auto first = World::StartTask(Manager().Fetch(MetaID("c1"))), same = World::StartTask(Manager().Fetch(MetaID("c1")));
    Await(first);
    Await(same);
    // Compares the pointers: both callers get the same object, and three messages went out instead
    // of six.
    EXPECT_EQ(*first.GetResult(), *same.GetResult());
    EXPECT_EQ(TakeSent().size(), 3);

    const auto old = World::StartTask(Manager().Fetch(MetaID("c1"), true));
    // Dropped while the forced fetch is still under way, so its late answer mustn't fill the cache
    // again.
    Manager().DropCache(MetaID("c1"));
    Await(old);
    EXPECT_EQ(Manager().GetCached(MetaID("c1")), nullptr) << "It was asked for before something changed.";
}

TEST_F(CartelCacheTest, TellsTheServerThatThePlayerIsThere)
{
    // Lets the given time pass in a single frame and returns the names of the messages this
    // caused.
    const auto wait = [&](float seconds) {
        World::Frame(seconds);
        AwaitReplies();
        std::string text;
        for (const std::string& message : TakeSent())
            text += message.substr(0, message.find(' '));
        return text;
    };
    ProfileManager& player = *ProfileManager::Instance();
    player.logInStatus = ProfileManager::LogInStatus::Ended;
    replies["CartelMemberUpdate"] = R"([{"CID": 6, "D": "{\"Rank\": 1}"}])";
    SetProfile(R"("CartelUID": "c1")");
    Manager().Kick();
    currentMenuMode = MenuModes::inGame;
    // 601 seconds exceed the interval of 600, so an update is due but held back during the game.
    // It goes out in the first short frame on the map.
    EXPECT_EQ(wait(601), "") << "He mustn't be disturbed.";
    currentMenuMode = MenuModes::map;
    EXPECT_EQ(wait(0.1f), "CartelMemberUpdate");
    EXPECT_EQ(Manager().GetCachedPlayerCartelMember()->rank, MetaCartelRank::CoLeader);
    // Only 590 seconds have passed since the last update. The changed name then sends one without
    // waiting for the remaining ten.
    EXPECT_EQ(wait(590), "");
    SetProfile(R"("CartelUID": "c1", "Name": ")" + MetaUTF8String::Encode("Mila") + '"');
    EXPECT_EQ(wait(0.1f), "CartelMemberUpdate") << "He has another name.";
    // An interval of 0 turns the updates off, however long the wait. A profile with cartel "0"
    // does the same.
    consts.cartelMemberUpdateMinutes = 0;
    EXPECT_EQ(wait(9999), "");
    consts.cartelMemberUpdateMinutes = 10;
    SetProfile(R"("CartelUID": "0")");
    EXPECT_EQ(wait(9999), "");
}
