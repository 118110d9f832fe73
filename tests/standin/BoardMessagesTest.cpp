/*
 * Sends requests to a server running on files in a temporary folder, and checks its leader boards
 * and cartels by what comes back. Answers arrive in two ways: Ask() reads the record from the
 * request's own line, while lines for the whole game collect in `lines` until TakeLine() empties
 * it. Those lines also go to the player's profile, so a test can look at his state after a
 * request. Seasons are named by the day they begin, counted from `today` and `sunday`.
 */
#include "engine/Files.h"
#include "player/AccountRequests.h"
#include "player/CardRequests.h"
#include "player/InboxStore.h"
#include "player/ProfileManager.h"
#include "player/ServerBoot.h"
#include "server/ServerDataManager.h"
#include "standin/DataTimes.h"
#include "tests/support/StandInTest.h"
#include "tuning/MetaConsts.h"

using namespace std::chrono;
using Texts = CardMessage::Texts;
using Numbers = CardMessage::Numbers;

namespace
{

/// A new player among the made-up ones, with boards of each schedule.
class BoardMessagesTest : public StandInTest
{
protected:
    // The files come first and the restart after them, since the server brings its players along
    // when it starts. The line handler is registered after the boot, so `lines` begins without
    // what the boot brought.
    BoardMessagesTest()
    {
        std::filesystem::copy_file("sample/server/Players.json", serverFolder.path / "content/server/Players.json");
        WriteDataFile("LeaderBoards.JSON", R"([
            {"Code": "day", "FID": "commodityCash", "Cat": "Personal", "ResetSched": "Daily"},
            {"Code": "week", "FID": "commodityCash", "Cat": "Personal", "ResetSched": "Fixed", "RewardSched": "Weekly",
             "RewardCrown": "miscCrown_0"},
            {"Code": "cartels", "FID": "commodityCash", "Cat": "Cartel", "RewardSched": "Monthly"},
            {"Code": "ever", "FID": "commodityCash", "Cat": "Personal", "ResetSched": "Fixed"}])");
        // Both events share one code, so the date in a question has to tell them apart. The second
        // began yesterday and lasts two days, so it is running today.
        WriteDataFile(
            "LBEvents.JSON",
            R"([{"Code": "event", "Type": "PointsTarget", "FID": "commodityHard", "Cat": "Personal", "Date": "<date-9d>", "Days": 2},
                {"Code": "event", "Type": "PointsTarget", "FID": "commodityCash", "Cat": "Personal", "Date": "<date-1d>", "Days": 2}])");
        WriteDataFile("CommodityCards.JSON", R"([{"friendlyID": "commodityCash", "cardType": "commodity"}])");
        // Bought cash comes from two sources, this purchase and the shop's offer, so that a test
        // can show that neither counts as a gain.
        WriteDataFile("Purchase.JSON", R"([{"id": "cash", "items": ["commodityCash:5000"], "costs": ["commodityHard:1"]}])");
        Files::ReplaceInCache(
            serverFolder.path / "content/server/Shop.json",
            R"({"offers": {"Cash": [{"ID": "cash", "Cost": "commodityHard:1", "Rewards": ["commodityCash:9000"], "Meta": "cm:Cash"}]}})");
        Files::ReplaceInCache(serverFolder.path / "Testers.txt", "all"); // For Earn.
        RestartServer();                                                 // The made-up players come with the server.
        MetaConstsManager::isLoaded = true;
        Player().BootReset();
        Await(World::StartTask(ServerBoot::BootServer({})));
        ServerDataManager::Instance()->RegisterLineHandler(Bind([&](const JsonValue& line) {
            lines.push_back(line);
            // Without this the profile wouldn't learn of a joined or left cartel, and checks of
            // cartelUID would see old values.
            Player().HandleMessages(line);
        }));
    }

    /// What the server says to the request; null if it has declined it.
    static JsonValue Ask(const std::string& type, CardMessage message)
    {
        JsonValue record;
        // The handler writes into a local variable. That works because Await() comes before the
        // return.
        const auto request =
            SendRequest(type, std::move(message), {}, {.line = Bind([&](const JsonValue& line) { record = ReadRecord<JsonValue>(line); })});
        Await(*request);
        // Being declined is no error: such a request passes here and leaves the record null.
        EXPECT_FALSE(request->ResponseError()) << type << request->ResponseErrorString();
        return record;
    }
    // The three numbers say whether the rank is wanted, how many places from the top, and how many
    // neighbours. {1, 100, 1} asks for his rank, up to 100 places and one neighbour.
    static JsonValue AskBoard(const std::string& code, DateTime season, Numbers what)
    {
        return Ask("LBsQ", {.s = Texts{code, std::to_string(UnixTimeSeconds(season))}, .i = std::move(what)});
    }
    static bool Does(const std::shared_ptr<RequestHandle>& request)
    {
        Await(*request);
        return request->ResponseState() == ResponseStatus::success;
    }
    static bool Earn(int cash) { return Does(SendRequest("DebugAddReward", {.s = Texts{fmt::format("commodityCash:{}", cash)}})); }
    /// The member of a line that came for the whole game.
    JsonValue TakeLine(MetaMessageResponseID kind, const char* member)
    {
        // The exchange empties the whole list, lines of other kinds included. A second call for
        // the same request finds nothing, and an old line can't answer for a new one.
        for (const JsonValue& line : std::exchange(lines, {}))
            if (line["CID"] == JsonValue(static_cast<int>(kind)))
                return line[member];
        // Null when no line of this kind has come.
        return {};
    }
    static std::string GetName(const JsonValue& record) { return record["Name"].As<MetaUTF8String>().text; }
    static ProfileManager& Player() { return *ProfileManager::Instance(); }

    std::vector<JsonValue> lines;
    const sys_days today = floor<days>(beginning);
    // The difference of weekdays is 0 to 6 days: on a Wednesday it goes back three days, on a
    // Sunday none. It needs `today`, which therefore stands before it.
    const sys_days sunday = today - (weekday(today) - Sunday);
};

TEST_F(BoardMessagesTest, RanksPlayersByWhatTheyGain)
{
    // Rank 0 means that he has no place on the board.
    EXPECT_EQ(AskBoard("week", sunday, {1, 0, 0})["Rank"], JsonValue(0)) << "What he began with is no gain.";
    ASSERT_TRUE(Earn(5000));
    // These purchases and the offer below bring three packs of 5000 and another 9000. The board
    // must still show the 5000 from Earn().
    ASSERT_TRUE(Does(RequestPurchaseItem("cash")) && Does(RequestPurchaseItemMultiple("cash", 2)));
    ASSERT_TRUE(Does(RequestOffer("Cash", {})) && Does(RequestOfferBuy("cash"))) << "Nobody can buy a place.";
    const JsonValue page = AskBoard("week", sunday, {1, 100, 1});
    const auto top = page["TopN"].As<std::vector<JsonValue>>();
    ASSERT_EQ(page["Rank"], JsonValue(1));
    // The made-up players fill the board, so his first place is one among many.
    ASSERT_GT(top.size(), 10U);
    // Boards name players by GetAnalID(). GetUID() belongs to the login and must not turn up here.
    EXPECT_EQ(top[0]["ProfileID"].As<MetaID>(), Player().GetAnalID());
    EXPECT_EQ(top[0]["Value"], JsonValue(5000));
    EXPECT_EQ(page["AroundUs"].As<std::vector<JsonValue>>().size(), 2U) << "himself, and who follows him";
    // Equal neighbours are allowed; a later place may just not have more than the one before it.
    for (std::size_t k = 1; k < top.size(); ++k)
        EXPECT_LE(top[k]["Value"].As<std::int64_t>(), top[k - 1]["Value"].As<std::int64_t>());
    // The season is the day the running event began, which selects the cash event and not the
    // earlier one.
    EXPECT_EQ(AskBoard("event", today - days(1), {0, 1, 0})["TopN"][0]["Value"], JsonValue(5000));
    EXPECT_EQ(AskBoard("ever", DateTime(), {0, 1, 0})["TopN"].As<std::vector<JsonValue>>().size(), 1U);

    // What has been stays as it was.
    const JsonValue last = AskBoard("week", sunday - days(7), {0, 50, 0});
    EXPECT_FALSE(last["TopN"].As<std::vector<JsonValue>>().empty());
    // 604800 seconds are 7 days. The week beginning on `sunday` is now over with his 5000 in it,
    // and he has no place yet in the one that follows.
    SetFaults(R"({"secondsAhead": 604800})");
    EXPECT_EQ(AskBoard("week", sunday, {0, 1, 0})["TopN"][0]["Value"], JsonValue(5000));
    EXPECT_EQ(AskBoard("week", sunday + days(7), {1, 0, 0})["Rank"], JsonValue(0));
    EXPECT_EQ(AskBoard("week", sunday - days(7), {0, 50, 0}), last);

    // Asking twice gives the server the chance to send the prize a second time, which the count
    // below would show.
    for (int time = 0; time < 2; ++time)
        ASSERT_TRUE(Does(RequestPostBox()));
    const auto& post = inboxStore->GetMessages(MetaMessage::InBoxGroup::Rewards);
    // The message is recognised by the key of its description, which doesn't depend on the
    // language.
    const auto tellsOfBoard = [](const MetaMessage& each) { return each.Text(1) == "TX_INBOXMESSAGE_BoardWon_Desc"; };
    EXPECT_EQ(std::ranges::count_if(post, tellsOfBoard), 1) << "Whoever has won the week hears of it once.";
}

TEST_F(BoardMessagesTest, DeclinesWhatNoClientNeeds)
{
    // As a number of neighbours or cartels this is far more than there can be, and adding to it
    // overflows 32 bits.
    constexpr auto largest = std::numeric_limits<std::int32_t>::max();
    // The board questions name an unknown board, counts that are too large or negative, and
    // seasons that lie far ahead, begin at no midnight or don't fit into 64 bits. The others have
    // an empty id, one shaped like a path, an id of no cartel, and a player who leaves without
    // being in a cartel.
    const std::pair<const char*, CardMessage> questions[] = {
        {"LBsQ", {.s = Texts{"nothing", "0"}, .i = Numbers{1, 1, 1}}},
        {"LBsQ", {.s = Texts{"ever", "0"}, .i = Numbers{1, 100'000, 1}}},
        {"LBsQ", {.s = Texts{"ever", "0"}, .i = Numbers{1, 1, largest}}},
        {"LBsQ", {.s = Texts{"ever", "0"}, .i = Numbers{1, -1, 1}}},
        {"LBsQ", {.s = Texts{"day", "253370764800"}, .i = Numbers{1, 1, 1}}}, // In the year 9999.
        {"LBsQ", {.s = Texts{"day", "1"}, .i = Numbers{1, 1, 1}}},
        {"LBsQ", {.s = Texts{"day", "99999999999999999999"}, .i = Numbers{1, 1, 1}}},
        {"CartelDataQ", {.u = CardMessage::Ids{MetaID()}}},
        {"CartelMembers", {.u = CardMessage::Ids{MetaID("../../players")}}},
        {"JoinCartel", {.u = CardMessage::Ids{MetaID("0")}}},
        {"LeaveCartel", {}},
        {"RandomCartels", {.i = Numbers{largest}}},
        {"ProfilePeek", {.u = CardMessage::Ids{Player().GetUID()}}}, // By that one only he himself logs in.
    };
    for (const auto& [type, message] : questions) {
        const auto request = SendRequest(type, message);
        Await(*request);
        // ResponseFail() tells that the server has answered and said no.
        EXPECT_TRUE(request->ResponseFail()) << type << " " << &message - &questions[0].second << " " << request->ResponseErrorString();
    }
}

TEST_F(BoardMessagesTest, PlayersComeToCartelsAndLeaveThem)
{
    // Without overwrite_existing, copy_file throws if the server's folder already has this file.
    std::filesystem::copy_file("sample/server/Cartels.json", serverFolder.path / "content/server/Cartels.json",
                               std::filesystem::copy_options::overwrite_existing);
    const CardMessage owls{.u = CardMessage::Ids{MetaID("cartelOwls")}};
    // The answer comes as a line for the whole game, so it is read with TakeLine() and not from
    // the request.
    ASSERT_TRUE(Does(SendRequest("RandomCartels", {.i = Numbers{2}})));
    EXPECT_EQ(TakeLine(MetaMessageResponseID::ResponseCartelOverview, "Cartels").As<std::vector<JsonValue>>().size(), 2U);
    // The odd capitals show that case doesn't matter, and that a part of the name is enough to
    // find "Night Owls".
    ASSERT_TRUE(Does(SendRequest("CartelSearch2", {.s = Texts{MetaUTF8String::Encode("oWl")}, .i = Numbers{5}})));
    EXPECT_EQ(GetName(TakeLine(MetaMessageResponseID::ResponseCartelOverview, "Cartels")[0]), "Night Owls");

    // He is in no cartel yet, so the question is declined and leaves no record.
    EXPECT_TRUE(Ask("CartelMemberQ", {}).IsNull());
    EXPECT_FALSE(Does(SendRequest("JoinCartel", {.u = CardMessage::Ids{MetaID("cartelLastTrain")}}))) << "They invite whom they want.";
    ASSERT_TRUE(Does(SendRequest("JoinCartel", owls)));
    EXPECT_EQ(Player().GetProfile().cartelUID, MetaID("cartelOwls"));
    // He is already a member; a second entry would also spoil the count of 1 further down.
    EXPECT_FALSE(Does(SendRequest("JoinCartel", owls)));
    EXPECT_EQ(Ask("CartelMemberUpdate", {})["Rank"], JsonValue(static_cast<int>(MetaCartelRank::Member)));

    // From here on the membership has to come from what the server has saved, not from its memory.
    RestartServer();
    ASSERT_TRUE(Does(SendRequest("CartelDataQ", owls)));
    EXPECT_EQ(TakeLine(MetaMessageResponseID::ResponseCartel, "CartelData")["NumMembers"], JsonValue(4));
    ASSERT_TRUE(Does(SendRequest("CartelMembers", owls)));
    const auto members = TakeLine(MetaMessageResponseID::ResponseCartelMembers, "Members").As<std::vector<JsonValue>>();
    EXPECT_EQ(std::ranges::count(members, Player().GetAnalID(), [](const JsonValue& each) { return each["ProfileID"].As<MetaID>(); }), 1);
    ASSERT_TRUE(Does(SendRequest("CartelCardsQ", owls)));
    // The cards travel as a text that itself holds JSON, so no cards are the text "[]" and not an
    // empty array.
    EXPECT_EQ(TakeLine(MetaMessageResponseID::ResponseCartelCards, "D"), JsonValue("[]"));

    ASSERT_TRUE(Earn(5000));
    const year_month_day date(today);
    // A monthly season begins on the first: for the 17th of March the question names the 1st. His
    // 5000 count for the cartel, since he was in it when he earned them.
    const JsonValue board = AskBoard("cartels", sys_days(date.year() / date.month() / 1), {1, 3, 0});
    EXPECT_EQ(board["Rank"], JsonValue(1));
    EXPECT_EQ(board["TopN"][0]["CartelName"].As<MetaUTF8String>().text, "Night Owls");

    ASSERT_TRUE(Does(SendRequest("LeaveCartel")));
    EXPECT_FALSE(Player().GetProfile().cartelUID.Valid());
}

TEST_F(BoardMessagesTest, WhatACartelHasIsTheSameEverywhere)
{
    std::filesystem::copy_file("sample/server/Cartels.json", serverFolder.path / "content/server/Cartels.json",
                               std::filesystem::copy_options::overwrite_existing);
    // The trophy board, the raid and the hunt take the place of the constructor's boards and
    // events, so questions about "week" or "event" have no place in this test.
    WriteDataFile("LeaderBoards.JSON", R"([{"Code": "month", "FID": "commodityTrophy", "Cat": "Cartel", "RewardSched": "Monthly"}])");
    WriteDataFile("LBEvents.JSON",
                  R"([{"Code": "raid", "Type": "RaidBoss", "FID": "commodityRBPoints", "Cat": "Cartel", "Date": "<date-1d>", "Days": 3},
                      {"Code": "hunt", "Type": "HiddenTarget", "FID": "commodityHTarget", "Cat": "Personal", "Date": "<date-1d>", "Days": 3,
                       "missions": ["mdeRifle:1", "mdeRifle:2"]}])");
    const year_month_day date(today);
    const JsonValue month = AskBoard("month", sys_days(date.year() / date.month() / 1), {0, 50, 0});
    const JsonValue raid = AskBoard("raid", today - days(1), {0, 50, 0});
    const auto cartels = raid["TopN"].As<std::vector<JsonValue>>();
    ASSERT_GT(cartels.size(), 5U);
    // Both questions allow 50 places, more than are needed, so the same cartels can appear on both
    // boards and their numbers must agree.
    ASSERT_EQ(month["TopN"].As<std::vector<JsonValue>>().size(), cartels.size());
    for (const JsonValue& place : month["TopN"].As<std::vector<JsonValue>>()) {
        ASSERT_TRUE(Does(SendRequest("CartelDataQ", {.u = CardMessage::Ids{place["ProfileID"].As<MetaID>()}})));
        const JsonValue cartel = TakeLine(MetaMessageResponseID::ResponseCartel, "CartelData");
        // The board counts what was won this month, while the cartel's own figure may include
        // earlier trophies. So it may be larger but never smaller.
        EXPECT_LE(place["Value"].As<std::int64_t>(), cartel["Trophies"].As<std::int64_t>()) << "They own what they have won.";
    }
    for (const JsonValue& place : cartels) {
        ASSERT_TRUE(Does(SendRequest("CartelCardsQ", {.u = CardMessage::Ids{place["ProfileID"].As<MetaID>()}})));
        const auto cards = FromJson<std::vector<MetaCard>>(TakeLine(MetaMessageResponseID::ResponseCartelCards, "D").As<std::string>());
        // One card each, as the raid is the one cartel event in the file. Its first value has to
        // repeat the board's.
        ASSERT_EQ(cards.size(), 1U);
        EXPECT_EQ(cards.front().Unwrap().lBValues.at(0).value, place["Value"].As<std::int64_t>());
    }
    const JsonValue hunt = AskBoard("hunt", today - days(1), {0, 50, 0});
    // The hunt has two missions, so the best possible value is 2, and the first place reaches it.
    // at() throws on an empty board, which fails the test too.
    EXPECT_EQ(hunt["TopN"].As<std::vector<JsonValue>>().at(0)["Value"].As<std::int64_t>(), 2) << "Nobody finds more than there are.";
}

} // namespace
