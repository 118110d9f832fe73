/*
 * Checks the exact text of the requests that go to the server, and what becomes of its replies.
 * The first two tests make many requests, wait once, and compare the sent texts with the expected
 * ones by position. The others set the reply first, make a request and wait before they look at
 * its result. A reply's record is JSON inside a JSON text, and some results also change shared
 * state, such as the saved identity or the raid bosses.
 */
#include "devtools/DebugRequests.h"
#include "engine/Json.h"
#include "engine/Time.h"
#include "player/AccountRequests.h"
#include "player/CardRequests.h"
#include "player/CartelRequests.h"
#include "player/FriendRequests.h"
#include "player/LoginRequests.h"
#include "player/MissionRequests.h"
#include "player/PostRequests.h"
#include "player/ProfileManager.h"
#include "tests/support/AnswersTest.h"

using Texts = CardMessage::Texts;
using Ids = CardMessage::Ids;

using RequestsTest = AnswersTest;

TEST_F(RequestsTest, HaveTheFormThatTheServerReads)
{
    const MetaID a("a"), b("b"), c("c");
    std::vector<std::string> expected;
    // Its first argument is unused: evaluating it makes the request, and only the expected text is
    // kept. The calls must stay in the order of sending, since the texts are compared by position.
    const auto expect = [&](const auto&, std::string message) { expected.push_back(std::move(message)); };
    // Names travel encoded: the four UTF-8 bytes of Zoë become five ASCII characters.
    expect(RequestProfileRename("Zoë"), R"(ProfileRename {"s":["cE_,G"],"i":null,"u":null})");
    // The mask goes as text among the strings, since 2 to the power of 40 doesn't fit a 32-bit
    // number.
    expect(RequestProfileLanguageChange(1LL << 40), R"(ProfileLanguageChange {"s":["1099511627776"],"i":null,"u":null})");
    expect(RequestProfileNotAvailable(true), R"(ProfileNotAvailable {"s":null,"i":[1],"u":null})");
    // A request without values has no object at all, just the closing brace after its name. The
    // server's form includes it, so it must stay.
    expect(RequestGetCards(), "GetCards }");
    expect(RequestServerTime(), "Time }");
    expect(RequestPostBox(), "PostBox2 }");
    expect(RequestGlobalPost(), "GlobalPostBoxQ }");
    expect(RequestCFInfo(), "CFInfoQ }");
    expect(RequestCFActionAll(), "CFActionAll }");
    expect(RequestCFCreateLink(), "CFCreateLinkQ }");
    expect(RequestCFUseLink(), "CFUseLink }");
    expect(RequestDebugCFReset(), "DebugCFReset }");
    expect(RequestCartelMemberOffline(), "CartelMemberOffline }");
    expect(RequestCartelUpdateChat({a, b}), R"(CartelChatGetItems {"s":null,"i":null,"u":["a","b"]})");
    expect(RequestCartelMotdPut("Zoë"), R"(CartelMotdPut {"s":["cE_,G"],"i":null,"u":null})");
    expect(RequestCartelDonate({"perkCalm"}), R"(CartelDonate {"s":["perkCalm"],"i":null,"u":null})");
    // Indices and texts belong together by position: x goes with 2 and y with 0. Without indices,
    // as in the next request, the field is null and not an empty list.
    expect(RequestSetClientDataIndex(std::vector{ClientDataIndex::UAC, ClientDataIndex::Tutorial}, {"x", "y"}),
           R"(SetClientData2 {"s":["x","y"],"i":[2,0],"u":null})");
    expect(RequestSetClientDataIndex(std::nullopt, {"x"}), R"(SetClientData2 {"s":["x"],"i":null,"u":null})");
    expect(RequestRegisterNotificationsFB(5, "id", "UTC", -60), R"(RegisterNotificationsFB {"s":["id","UTC"],"i":[5,-60],"u":null})");
    // An empty list and null differ on the wire: here the texts are [], in the next request null.
    // Changing one to the other changes the message.
    expect(RequestBanProfile(a, 1, 7), R"(BanProfile {"s":[],"i":[1,7],"u":["a"]})");
    expect(RequestAdminRenameBan(a, 1), R"(AdminRenameBan {"s":null,"i":[1],"u":["a"]})");
    expect(RequestAdminUnban({}), R"(AdminUnban {"s":null,"i":[],"u":[]})");
    // Each ban puts one entry into both lists, so that they stay in step; b has no type set and
    // sends 0.
    expect(RequestAdminUnban({{.profileID = a, .banType = 1}, {.profileID = b}}), R"(AdminUnban {"s":null,"i":[1,0],"u":["a","b"]})");
    expect(RequestGiftOtherUser(a, "commodityCash:5"), R"(GiftOtherUser {"s":["commodityCash:5"],"i":null,"u":["a"]})");

    expect(RequestConsume(a, 1), R"(Consume {"s":null,"i":[1],"u":["a"]})");
    // The flag goes before the level, against the order of the parameters.
    expect(RequestLevelUp(a, 3, true), R"(LevelUp {"s":[],"i":[1,3],"u":["a"]})");
    // The card to be raised comes first, then the cards that were picked for it.
    expect(RequestLevelUpSpecific(a, {b, c}, false), R"(LevelUpSpecific {"s":[],"i":[0],"u":["a","b","c"]})");
    expect(RequestAttachIIDs(a, {}), R"(AssignIIDs {"s":null,"i":null,"u":["a"]})");
    expect(RequestAttachIIDs(a, {c, b}), R"(AssignIIDs {"s":null,"i":null,"u":["a","c","b"]})");
    expect(RequestOffer("Starter", {}), R"(Offer {"s":["Starter"],"i":null,"u":null})");
    expect(RequestOffer("Starter", {"o1"}), R"(Offer {"s":["Starter","o1"],"i":null,"u":null})");
    expect(RequestLootProb("Gold"), R"(LootProbQ {"s":["Gold"],"i":null,"u":null})");
    expect(RequestTargetBoost(), "PurchaseTB }");
    AwaitReplies();
    // Stops here if the counts differ, as the loop would otherwise read past the shorter list.
    ASSERT_EQ(sent.size(), expected.size());
    for (std::size_t k = 0; k < sent.size(); ++k)
        EXPECT_EQ(sent[k], expected[k]);
}

TEST_F(RequestsTest, ThoseForTestingHaveTheirFormToo)
{
    const MetaID a("a");
    std::vector<std::string> expected;
    const auto expect = [&](const auto&, std::string message) { expected.push_back(std::move(message)); };
    expect(DebugRequestAddReward({"x", "y"}), R"(DebugAddReward {"s":["x","y"],"i":null,"u":null})");
    // Both flags go into one list, the first parameter before the last. Further texts follow the
    // three fixed ones.
    expect(DebugRequestAddPost(true, "t", "b", "u", {}, false), R"(DebugAddPost {"s":["t","b","u"],"i":[1,0],"u":null})");
    expect(DebugRequestAddPost(false, "t", "b", "u", {"x", "y"}, true), R"(DebugAddPost {"s":["t","b","u","x","y"],"i":[0,1],"u":null})");
    using enum MetaDebugFunction;
    expect(DebugRequestTestFunctionUber(LootDrop), R"(DebugTestFunctionUber {"s":null,"i":[0],"u":null})");
    // The function's number leads the list, and its arguments follow: 4, then 7 and 9. The chat
    // request below shares this message and puts 6 in front.
    expect(DebugRequestTestFunctionUber(ZapRaidBoss, Texts{"x"}, {7, 9}), R"(DebugTestFunctionUber {"s":["x"],"i":[4,7,9],"u":null})");
    expect(DebugRequestSpamChatRoom(a, {"Zoë"}, 10, 3), R"(DebugTestFunctionUber {"s":["cE_,G"],"i":[6,10,3],"u":["a"]})");
    // The text isn't an argument: the request adds it by itself.
    expect(DebugRequestGetProfileCloneList(), R"(DebugGetProfileCloneList {"s":["ExternalProduction1"],"i":null,"u":null})");
    expect(DebugRequestStoreProfileCloneData(2, "n"), R"(DebugStoreProfileCloneData {"s":["n"],"i":[2],"u":[]})");
    expect(DebugRequestApplyProfileCloneData("n", 2, a, 1), R"(DebugApplyProfileCloneData {"s":["n"],"i":[2,1],"u":["a"]})");
    expect(DebugRequestDeleteProfileCloneData(2, a), R"(DebugDeleteProfileCloneData {"s":[],"i":[2],"u":["a"]})");
    AwaitReplies();
    ASSERT_EQ(sent.size(), expected.size());
    for (std::size_t k = 0; k < sent.size(); ++k)
        EXPECT_EQ(sent[k], expected[k]);
}

TEST_F(RequestsTest, OnlyAWholeReplyMakesTheDeviceAnotherPlayers)
{
    PlayerIdentity{MetaID("me"), MetaID("secret")}.SaveUID();
    for (const char* texts : {R"(["you"])", R"(["you", ""])", R"(["you", "other"])"}) {
        // Looks at what the round before has left behind: after a reply with one text, and after
        // one with an empty secret, the old identity must still be saved.
        EXPECT_EQ(PlayerIdentity::LoadUID().value().profileID, MetaID("me")) << texts;
        reply = fmt::format(R"([{{"CID": 6, "S": {}}}])", texts);
        // The first two rounds end in an error, which is cleared so that it doesn't weigh on the
        // next request.
        ServerDataManager::Instance()->ClearServerError();
        const auto request = DebugRequestApplyNewProfileCloneData("", 0, MetaID("a"), 0);
        AwaitReplies();
        // True for the two incomplete replies, false for the one that has both an ID and a secret.
        EXPECT_EQ(request->ResponseError(), std::string_view(texts).find("other") == std::string_view::npos) << texts;
    }
    EXPECT_EQ(PlayerIdentity::LoadUID().value().profileSecret, MetaID("other"));
}

TEST_F(RequestsTest, BringWhatWasAskedFor)
{
    // Three layers of JSON: the reply holds D as text, and the card in it holds J as text again,
    // hence the triple backslashes. The card is already unpacked when the result is read.
    reply = R"([{"CID": 6, "D": "{\"Rank\": 1, \"Cards\": [{\"IID\": \"1\", \"J\": \"{\\\"FID\\\": \\\"weaponRifle\\\"}\"}]}"}])";
    const auto peek = RequestPeekProfile(MetaID("a"));
    AwaitReplies();
    ASSERT_TRUE(peek->returnParam);
    EXPECT_EQ(peek->returnParam->rank, MetaCartelRank::CoLeader);
    EXPECT_EQ(peek->returnParam->cards.at(0).fID, "weaponRifle");

    reply = R"([{"CID": 6, "D": "[{\"ID\": \"o1\", \"Cost\": \"commodityHard:5\", \"EndTime\": \"1577836800000000000\"}]"}])";
    const auto offers = RequestOffers({"Starter"});
    AwaitReplies();
    ASSERT_EQ(offers->returnParam.value().size(), 1);
    // EndTime is in nanoseconds: 1577836800000000000 / 1000000000 = 1577836800 seconds.
    EXPECT_EQ(offers->returnParam->front().endTime, ServerTime::FromSeconds(1577836800));
    reply = R"([{"CID": 6, "D": "[]"}])";
    const auto bans = RequestAdminRecentBans();
    AwaitReplies();
    // An empty list is an answer, so the result is there and has no entries; null below means that
    // there is no result.
    EXPECT_TRUE(bans->returnParam && bans->returnParam->empty());

    // One reply serves both requests. A null record leaves the result unset, and the peek doesn't
    // count as acknowledged either.
    reply = R"([{"CID": 6, "D": "null"}])";
    const auto noPeek = RequestPeekProfile(MetaID("b"));
    const auto noOffer = RequestOffer("Starter", {});
    AwaitReplies();
    EXPECT_FALSE(noPeek->AckResponse());
    EXPECT_FALSE(noPeek->returnParam || noOffer->returnParam);
}

TEST_F(RequestsTest, AnswersAboutRaidBossesAddUp)
{
    // Each boss is his slot, when he was found, and his health.
    const auto hear = [&](std::int64_t event, const std::vector<std::array<std::int32_t, 3>>& bosses, const auto& ask) {
        // The time stamp names the event that these bosses belong to.
        MetaRBData told{.timeStamp = event};
        for (const auto& [slot, found, health] : bosses)
            told.bosses.push_back({.foundTime = found, .slot = slot, .health = health});
        // The reply must be in place before ask makes its request, which is why ask is passed as a
        // function and not as a finished request.
        reply = ToJson(std::vector{JsonValue(JsonValue::Members{{"CID", 6}, {"D", ToJson(told)}})});
        Await(*ask());
        std::string known;
        // Reads the shared list and not the request, so the text shows what has added up over the
        // calls so far, in the list's order.
        for (const MetaRaidBoss& boss : raidBossData->bosses)
            known += fmt::format("{}:{} ", boss.slot, boss.health);
        return known;
    };
    const auto askAll = [] { return RequestRBGetAll(); };
    const auto askOne = [] { return RequestRBGetOne("any"); };
    EXPECT_EQ(hear(500, {{0, 600, 90}, {1, 700, 80}}, askAll), "0:90 1:80 ");
    // Slot and time found together tell which boss is meant: slot 1 found at 700 is known, so its
    // health changes in place from 80 to 0.
    EXPECT_EQ(hear(500, {{1, 700, 0}}, askOne), "0:90 1:0 ");
    // The same slot found at 800 is another boss, so it is added at the end and the old one stays.
    EXPECT_EQ(hear(500, {{1, 800, 70}}, [] { return RequestRBBuy(1); }), "0:90 1:0 1:70 ");
    EXPECT_EQ(hear(500, {{1, 700, -1}}, [] { return RequestRBClose("any"); }), "0:90 1:-1 1:70 ") << "The newest stays the last.";
    // Even an answer about all bosses is merged: slot 0 falls to 60, and the two it doesn't
    // mention remain.
    EXPECT_EQ(hear(500, {{0, 600, 60}}, askAll), "0:60 1:-1 1:70 ");
    // The stamp changes from 500 to 900, so the three old bosses go and the new one stands alone.
    EXPECT_EQ(hear(900, {{1, 950, 40}}, askOne), "1:40 ") << "Another event.";
}
