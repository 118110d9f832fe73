/*
 * Drives the ProfileManager with server messages and checks what it then knows of the player:
 * profile, cards, missions, permits and the values of criteria. Most tests feed it through
 * Receive, which wraps a record as the server would, and some add cards directly. Card kinds come
 * from a catalogue that Define replaces, and limits from MetaConstsManager. The manager, the
 * clock, the preferences and these tables are global, so the fixture resets the world and sets the
 * clock before each test.
 */
#include "player/ProfileManager.h"

#include "cards/CardDefinitionManager.h"
#include "cards/ProfileCardsHelper.h"
#include "data/PlayerPrefsHelper.h"
#include "data/ZubJson.h"
#include "engine/platform/Preferences.h"
#include "player/ProfileRegistration.h"
#include "scripting/expressions/ExpressionContext.h"
#include "server/ServerClock.h"
#include "tuning/MetaConsts.h"

using enum MetaMessageResponseID;

namespace
{

std::string found;
// Registered when the program starts, as a feature would be. It is handed the whole message line
// and keeps the record in D, so that a test can see that the message arrived.
const ResponseRegistration find(ResponseRBFound, [](const JsonValue& line) { found = line["D"].As<std::string>(); });
// Runs on a profile reset. Without it, found would carry its text from one player to the next.
const ProfileResetRegistration forget([] { found.clear(); });

class ProfileManagerTest : public testing::Test
{
protected:
    static constexpr std::int64_t now = 1'700'000'000;

    ProfileManagerTest()
    {
        World::Reset();
        // The reset must come first, as the tests count ages and end times from this moment.
        ServerClock::SetServerTime(ServerTime::FromSeconds(now).Time());
    }

    static ProfileManager& Player() { return *ProfileManager::Instance(); }

    // Hands over one message line: CID tells its kind as a number and D carries the record as
    // text, even where that text is itself JSON.
    static void Receive(MetaMessageResponseID kind, std::string record)
    {
        Player().HandleMessages(JsonValue::Members{{"CID", static_cast<int>(kind)}, {"D", std::move(record)}});
    }
    /// As messages carry it.
    static JsonValue Wrap(const MetaCard& card) { return JsonValue::Members{{"J", ZubJson::ToJson(card, ZubJson::JsonLib::MapperJson)}}; }
    /// Cards of these kinds, whose definitions tell nothing else.
    static void Define(const std::map<std::string, std::string>& kinds)
    {
        CardCatalogue catalogue;
        for (const auto& [id, kind] : kinds) {
            CardDefinition definition;
            definition.friendlyID = id;
            definition.cardType = kind;
            catalogue.Add(definition);
        }
        // Takes the place of the whole catalogue, so a second call doesn't add to the first.
        CardDefinitionManager::SetCatalogue(std::move(catalogue));
    }
};

} // namespace

TEST_F(ProfileManagerTest, LearnsWhatThePlayerHas)
{
    EXPECT_EQ(ProfileManager::CardsVersion(), 0);
    Receive(ResponseProfile,
            R"({"Name": ")" + MetaUTF8String::Encode("Zoë") + R"(", "NGC4826": 4730, "ABRnds": [0.25], "CartelUID": null})");
    EXPECT_EQ(Player().GetPlayerName(), "Zoë");
    // The profile carries a single number, so index 1 lies past its end, and the sum must still be
    // 0.25.
    EXPECT_FLOAT_EQ(Player().Random(0) + Player().Random(1), 0.25f);

    const JsonValue cash = Wrap({.fID = "commodityCash", .iID = MetaID("c1"), .value = 5});
    const JsonValue points = Wrap({.fID = "commodityGearPts", .iID = MetaID("c2"), .value = 7});
    Receive(ResponseCards, JsonValue(JsonValue::List{cash, points}).ToText());
    EXPECT_EQ(ProfileManager::CardsVersion(), 1) << "once for them all";
    EXPECT_EQ(Player().Cash(), 5);
    EXPECT_EQ(Player().SquadPoints(), 7);
    Receive(ResponseCard, Wrap({.fID = "commodityCash", .iID = MetaID("c1"), .value = 6}).ToText());
    // An update and a removal each raise the version by one, so it goes from 1 to 3, unlike the
    // list above, which raised it once for two cards.
    Receive(ResponseRemoveCard, R"({"IID": "c2"})");
    EXPECT_EQ(ProfileManager::CardsVersion(), 3);
    EXPECT_EQ(Player().Cash(), 6);
    EXPECT_EQ(Player().SquadPoints(), 0);

    const JsonValue more = Wrap({.fID = "commodityCash", .iID = MetaID("c1"), .value = 9});
    // Three kinds of damage: a J that isn't JSON, a card without fields, and a number where an
    // object belongs. The sound card comes first in the list, so its 9 would show if cards were
    // stored as they are read.
    for (const JsonValue& damaged : {JsonValue(JsonValue::Members{{"J", "["}}), JsonValue(JsonValue::Members{}), JsonValue(7)})
        EXPECT_THROW(Receive(ResponseCards, JsonValue(JsonValue::List{more, damaged}).ToText()), JsonError);
    EXPECT_EQ(Player().Cash(), 6) << "All or nothing.";

    Receive(ResponseMetaMissionStats, R"({"Hash": "m1", "StageData": {"s1": {"o": 1}}})");
    // The same hash again: the later figure takes the place of the earlier one, so 3 and not 1 +
    // 3.
    Receive(ResponseMetaMissionStats, R"({"Hash": "m1", "StageData": {"s1": {"o": 3}}})");
    EXPECT_EQ(Player().GetMissionStat("m1")->stageData.at("s1").objectives, 3);
    // This command drops the mission records, so the lookup below gives null instead of an empty
    // record.
    Receive(ResponseCommand, "CAMSD");
    EXPECT_EQ(Player().GetMissionStat("m1"), nullptr);

    Preferences::SetInt("tip", 1);
    // Commands are matched with their case: the small letters leave the preferences alone, the
    // capitals clear them.
    Receive(ResponseCommand, "cprefs");
    EXPECT_TRUE(Preferences::Has("tip"));
    Receive(ResponseCommand, "CPREFS");
    EXPECT_FALSE(Preferences::Has("tip"));

    Receive(ResponseVeryRawRewards, R"({"FriendlyIDs2": {"chest": ["commodityCash:5"]}})");
    EXPECT_EQ(Player().veryRawRewards->friendlyIDs2.at("chest").size(), 1);
    Receive(ResponseRBFound, "{}");
    EXPECT_EQ(found, "{}") << "Features take the other kinds.";
    // An empty record is no error here: the test would fail if this threw.
    Receive(ResponseBattleLog, "");
}

TEST_F(ProfileManagerTest, ForgetsThePlayerWhenTheGameBoots)
{
    // The profile ID is also copied to the preferences, so a reset has two places to clear.
    Player().SetIdentity({.profileID = MetaID("p1"), .profileSecret = MetaID("secret")});
    EXPECT_EQ(*PlayerPrefsHelper::profileID, "p1");
    Receive(ResponseCard, Wrap({.fID = "commodityCash", .iID = MetaID("c1"), .value = 5}).ToText());
    Receive(ResponseRBFound, "{}");
    Player().logInStatus = ProfileManager::LogInStatus::Ended;
    EXPECT_TRUE(ProfileManager::ProfileValid());

    // Must clear the identity, its copy in the preferences, the cards and, through the registered
    // reset, what the features keep.
    Player().BootReset();
    EXPECT_FALSE(ProfileManager::ProfileValid());
    EXPECT_FALSE(Player().GetUID().Valid() || Player().GetSecret().Valid());
    EXPECT_EQ(*PlayerPrefsHelper::profileID, "");
    EXPECT_EQ(Player().Cash(), 0);
    EXPECT_EQ(found, "");
    // One card was received, which made the version 1. Falling back to 0 would let the next
    // player's first card bring it to 1 again, and whoever remembers 1 would miss that change.
    EXPECT_EQ(ProfileManager::CardsVersion(), 1) << "It never falls, so that others see the next change.";
}

TEST_F(ProfileManagerTest, KnowsHowLongCardsGoOn)
{
    Define({{"miscCrown_5", "misc"}, {"miscCrown_7", "misc"}, {"miscCrown_64", "misc"}, {"miscCrown_CashBst", "misc"}});
    // The counter lives in the lambda, which is why it is mutable: two cards of one kind need
    // different IDs to exist side by side.
    auto add = [number = 0](const char* id, std::vector<ServerTime> times) mutable {
        Player().AddCard({.fID = id, .iID = MetaID(std::to_string(++number)), .timeStamps = std::move(times)});
    };
    const ServerTime past = ServerTime::FromSeconds(now - 60);
    const ServerTime future = ServerTime::FromSeconds(now + 60);
    add("miscCrown_5", {future});
    add("miscCrown_7", {past, future});
    add("miscCrown_7", {});
    add("miscCrown_64", {future});
    add("miscCrown_CashBst", {past});
    add("miscCrown_CashBst", {future});
    // The number after miscCrown_ names the bit. Only 5 counts: one card for 7 has a first time
    // that is past, the other has no time at all, 64 gets no bit, and CashBst isn't a number.
    EXPECT_EQ(ProfileManager::GetCrownMask(Player().MiscCards()), 1 << 5);
    // Of two cards of this kind one has run out, and the other has 60 seconds left; the one that
    // still runs decides.
    EXPECT_NEAR(std::chrono::duration<double>(Player().GetMiscCardTimeSpan("miscCrown_CashBst")).count(), 60, 5);
    // A later second time doesn't keep a card going once its first is past.
    EXPECT_FALSE(Player().IsMiscCardActive("miscCrown_7"));
}

TEST_F(ProfileManagerTest, ARoleAllowsWhatItsMaskSays)
{
    // Each role has its own mask, with one bit for each permit. Role 0 gets bit 9 alone, which the
    // checks below pair with ChangeRole, and role 8514 gets bit 2, paired with Shout.
    MetaConstsManager::metaConsts->permit0F = 1 << 9;
    MetaConstsManager::metaConsts->permit8514F = 1 << 2;
    const auto allows = [](int role, MetaUserPermitIndex index) {
        Receive(ResponseProfile, fmt::format(R"({{"NGC4826": {}}})", role));
        return ProfileManager::CheckPermit(index);
    };
    EXPECT_TRUE(allows(0, MetaUserPermitIndex::ChangeRole));
    EXPECT_FALSE(allows(0, MetaUserPermitIndex::Shout));
    EXPECT_TRUE(allows(8514, MetaUserPermitIndex::Shout));
    // No mask is set for role 1 here, so it is refused what role 0 may do.
    EXPECT_FALSE(allows(1, MetaUserPermitIndex::ChangeRole));
}

TEST_F(ProfileManagerTest, NewPlayersMayNotBeginPrivateChats)
{
    // Sends a profile whose first login lies that many days before the clock: 3 days give now -
    // 259200. The profile is sent anew on each call, so changed limits take effect with it.
    const auto mayChatAfterDays = [](int days, int role = 0) {
        Receive(ResponseProfile, fmt::format(R"({{"FirstLogin": {}, "NGC4826": {}}})", now - days * 86'400, role));
        return Player().CanDirectPM();
    };
    // The limit hasn't been set yet, so even the first day is allowed.
    EXPECT_TRUE(mayChatAfterDays(0));
    MetaConstsManager::metaConsts->chatDirectPMHideDays = 7;
    // With a limit of 7 days, an age of 3 is refused and one of 8 passes; role 4730 passes at 3,
    // too.
    EXPECT_FALSE(mayChatAfterDays(3));
    EXPECT_TRUE(mayChatAfterDays(3, 4730));
    EXPECT_TRUE(mayChatAfterDays(8));
    Define({{"miscCrown_DirectPM", "misc"}});
    Player().AddCard({.fID = "miscCrown_DirectPM", .iID = MetaID("c1"), .timeStamps = {ServerTime::FromSeconds(now + 60)}});
    EXPECT_TRUE(mayChatAfterDays(8));
    MetaConstsManager::metaConsts->chatDirectPMRestrictDays = 1;
    // Eight days still pass the first limit, so it is the second that refuses here, while the card
    // is running. The card alone refused nothing above.
    EXPECT_FALSE(mayChatAfterDays(8));
}

TEST_F(ProfileManagerTest, EvaluatesCriteria)
{
    // miscToken and weaponPistol are left out, so that criteria also meet cards without a
    // definition.
    Define({{"commodityCash", "commodity"}, {"weaponRifle", "weapon"}});
    Receive(ResponseProfile, fmt::format(R"({{"FirstLogin": {}}})", now - 3 * 86'400));
    Receive(ResponseCards, JsonValue(JsonValue::List{Wrap({.fID = "commodityCash", .iID = MetaID("c1"), .value = 200}),
                                                     Wrap({.fID = "weaponRifle", .iID = MetaID("c2"), .value = 5}),
                                                     Wrap({.fID = "miscToken", .iID = MetaID("c3"), .value = 4})})
                               .ToText());
    // A plain name gives the card's value, but a card of the weapon kind gives 1 though its value
    // is 5. With a backtick the answer is about having the card, so `miscToken is 1 while
    // miscToken is 4. Names without a card, and an empty text, give 0.
    for (const auto& [expression, value] : std::initializer_list<std::pair<const char*, float>>{
             {"", 0},
             {"commodityCash", 200},
             {"weaponRifle", 1},
             {"miscToken", 4},
             {"`miscToken", 1},
             {"`weaponPistol", 0},
             {"weaponPistol", 0},
             {"daysSinceFirstLogin", 3},
             {"build", 500061},
             {"RegionALL_Total", 0},
         })
        EXPECT_EQ(Player().EvaluateExpression(expression), value) << expression;

    ServerClock::SetServerTime(ServerTime::FromSeconds(now + 86'400).Time());
    EXPECT_EQ(Player().EvaluateExpression("daysSinceFirstLogin"), 4) << "without a change of the profile";

    // No criteria means nothing can fail. "name:amount" asks for at least that amount, so 200
    // passes with 200 in hand and 201 doesn't.
    EXPECT_TRUE(Player().EvaluateExpressionBool(std::vector<std::string>{}));
    EXPECT_TRUE(Player().EvaluateExpressionBool(std::vector<std::string>{"commodityCash:200", "TRUE"}));
    EXPECT_FALSE(Player().EvaluateExpressionBool(std::vector<std::string>{"commodityCash:201", "TRUE"}));
    std::vector<std::string> failed{"an earlier one"};
    // The list is emptied before it is filled, and checking goes on after the first failure, so
    // both failed criteria are reported in their order.
    EXPECT_FALSE(Player().EvaluateExpressionBool({"commodityCash:201", "TRUE", "weaponRifle>1"}, failed));
    EXPECT_EQ(failed, (std::vector<std::string>{"commodityCash:201", "weaponRifle>1"}));
    // Gives what is missing and not what was asked: 500 - 200 = 300. The token is covered, so it
    // doesn't appear. A criterion without an amount can't be counted and throws.
    EXPECT_EQ(Player().CheckCriteria({"commodityCash:500", "miscToken:4"}), std::vector<std::string>{"commodityCash:300"});
    EXPECT_THROW(Player().CheckCriteria({"commodityCash"}), std::invalid_argument);

    Receive(ResponseCard, Wrap({.fID = "weaponPistol", .iID = MetaID("c4"), .value = 7}).ToText());
    // Both names gave 0 before this card came, so its arrival must reach the parameters. Without a
    // definition it isn't known as a weapon, so its value counts: 7 + 1 = 8.
    EXPECT_EQ(Player().EvaluateExpression("weaponPistol + `weaponPistol"), 8);
}

TEST_F(ProfileManagerTest, CriteriaKnowTheCampaign)
{
    // Stands in for the campaign: boss belongs to the Docks, lost to no region and the rest to the
    // City. The regions are static because the caller gets pointers to them.
    ProfileManager::findRegion = Bind([](const std::string& hash) -> const MetaCampaignData* {
        static const MetaCampaignData city{.regionID = "City", .cashMissions = "cash"}, docks{.regionID = "Docks"};
        return hash == "lost" ? nullptr : hash == "boss" ? &docks : &city;
    });
    // Lets a feature add its own names to the expressions, here heroLevel.
    ProfileManager::addingParameters->Add(Bind([](ExpressionContext& context) { context.SetParameterValue("heroLevel", 9); }));
    // A known region without any mission record counts as 0.
    EXPECT_EQ(Player().EvaluateExpression("City_Total"), 0);
    Receive(ResponseMetaMissionStats, R"({"Hash": "cash", "StageData": {"1": {"o": 1, "w": 12}}})");
    Receive(ResponseMetaMissionStats,
            R"({"Hash": "main", "StageData": {"b": {"o": 1}, "a": {"o": 6}, "c": {"o": 0, "w": 3}, "d": {"o": 1}}})");
    Receive(ResponseMetaMissionStats, R"({"Hash": "boss", "StageData": {"1": {"o": 1}}})");
    Receive(ResponseMetaMissionStats, R"({"Hash": "lost", "StageData": {"1": {"o": 1}}})");
    // A cash mission's stage gives w (12), another's gives o (6). A total counts the stages whose
    // o isn't 0: a, b and d make 3 for main. The City stays at 3 because its cash mission is left
    // out, and RegionALL is 3 + 1 = 4, as a mission without a region belongs to no sum.
    for (const auto& [expression, value] : std::initializer_list<std::pair<const char*, float>>{
             {"missioncash_1", 12},
             {"missionmain_a", 6},
             {"missionmain_Total", 3},
             {"missionlost_Total", 1},
             {"City_Total", 3},
             {"Docks_Total", 1},
             {"RegionALL_Total", 4},
             {"heroLevel", 9},
         })
        EXPECT_EQ(Player().EvaluateExpression(expression), value) << expression;
    // Counting stops at the first stage that isn't done: a and b are, c isn't, so d no longer
    // counts and the result is 2, not the total of 3. A mission without a record gives 0.
    EXPECT_EQ(Player().GetNextMissionNum("main"), 2);
    EXPECT_EQ(Player().GetNextMissionNum("lost"), 1);
    EXPECT_EQ(Player().GetNextMissionNum("none"), 0);
}

TEST_F(ProfileManagerTest, ScreensKeepTheCardsThatTheyWereFilledWith)
{
    Define({{"weaponRifle", "weapon"}, {"gearVest", "gear"}});
    ProfileCardsHelper cards;
    EXPECT_EQ(cards.GetCard("weaponRifle"), nullptr);
    Player().AddCard({.fID = "weaponRifle", .iID = MetaID("c1"), .value = 3});
    Player().AddCard({.fID = "gearVest", .iID = MetaID("c2")});
    Player().AddCard({.fID = "unheardOf", .iID = MetaID("c3")});
    Player().AddCard({.fID = "equipment", .iID = MetaID("c4"), .assignedIIDs = {MetaID("c3"), MetaID("c2"), MetaID("c9")}});
    // Takes the cards as they are now. The removal that follows changes the manager but not this
    // copy, so the rifle keeps its value of 3.
    cards.FetchProfileCards();
    Player().RemoveCard(MetaID("c1"));
    EXPECT_EQ(cards.GetCardValue("weaponRifle"), 3);
    EXPECT_EQ(cards.GetCardValue("weaponPistol"), 0);
    EXPECT_EQ(cards.GetCardsOfType("gear"), SharedCards{cards.GetCard("gearVest")});

    const SharedCard equipment = cards.GetCard("equipment");
    const SharedCard vest = cards.GetCard("gearVest");
    // Of the three assigned IDs, c3 is a card without a definition and c9 is no card, so the vest
    // alone is left.
    EXPECT_EQ(ProfileCardsHelper::ExtractAssignedIIDs(equipment, cards.Cards(), false), SharedCards{vest});
    // With true the gaps stay as null, so the place in the result still matches the place in
    // assignedIIDs. Callers must expect null there.
    EXPECT_EQ(ProfileCardsHelper::ExtractAssignedIIDs(equipment, cards.Cards(), true), (SharedCards{nullptr, vest, nullptr}));
    // Without a card there are no places to keep, so the result is empty even with true.
    EXPECT_EQ(ProfileCardsHelper::ExtractAssignedIIDs(nullptr, cards.Cards(), true), SharedCards{});
}

TEST_F(ProfileManagerTest, BringsValuesIntoOtherForms)
{
    EXPECT_EQ(ProfileManager::GetNumericClientVersion(), 500061);
    // The whole text has to be a number; a prefix makes it 0 and isn't skipped.
    EXPECT_EQ(ProfileManager::GetNumericClientVersion("G_500061"), 0);
    Player().SetIdentity({.profileID = MetaID("p1"), .profileSecret = MetaID("secret")});
    Receive(ResponseProfile,
            R"({"CartelUID": "k1", "PushNotifs": 5, "PMStatus": 2, "FirstLogin": 1500000000, "ConsumedOffers": ["a", "b"]})");
    const std::string text = Player().GetProfile().ToString();
    EXPECT_NE(text.find("ProfID p1\n"), text.npos);
    // The number 5 is followed by its bits, 101, and each consumed offer gets a line of its own.
    EXPECT_TRUE(text.ends_with("Push Notifications 5 (101)\nPrivate Messaging 2 (ApproveFirst)\nConsumedOffers a\nConsumedOffers b\n"))
        << text;
    EXPECT_EQ(text.find("secret"), text.npos) << text;

    // 15 lies halfway between 10 and 20, so it lands halfway between 100 and 200. The third bound
    // has no partner and isn't needed.
    EXPECT_EQ(ProfileManager::AttributeRemapValue(15, {10, 20, 30}, {100, 200}), 150);
    // The upper end belongs to no span, so 20 comes back as it was instead of becoming 200.
    EXPECT_EQ(ProfileManager::AttributeRemapValue(20, {10, 20}, {100, 200}), 20);
}
