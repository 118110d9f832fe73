/*
 * Checks leaderboards from the arithmetic of their seasons through requests and cached answers to
 * the rows on screen. The request tests set the server's clock and a prepared reply, start tasks
 * on a LeaderboardEntries and compare both the result and the exact messages sent, which shows
 * when a cached page is used and when a new one is fetched. Boards are also read from a small file
 * written by the test. The row tests use no server: they fill widgets from templates directly and
 * read their texts and visibility.
 */
#include "data/PackageFileProvider.h"
#include "frontend/boards/LeaderboardEntries.h"
#include "frontend/boards/LeaderboardItem.h"
#include "frontend/boards/XUIPanelLeaderboardEntryItem.h"
#include "frontend/boards/XUIPanelLeaderboardRewardItem.h"
#include "player/ProfileManager.h"
#include "server/ServerClock.h"
#include "tests/support/AnswersTest.h"
#include "tests/ui/widgets/WidgetScreen.h"
#include "tuning/MetaConsts.h"
#include "ui/render/UIBorder.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/text/TextManager.h"
#include "ui/widgets/XUIButtonHelper.h"
#include "ui/widgets/players/XUIPanelPlayerInfo.h"

using namespace std::chrono;
using namespace std::chrono_literals;
using Period = LeaderboardPeriod;

// Each case gives a moment and how many seasons to go back, and expects the day on which that
// season began. Weeks run from Sunday to Saturday: on Saturday 9 March the current week is still
// that of the 3rd, and two weeks back is 18 February.
TEST(LeaderboardSeasonTest, BeginsByTheDaysOfTheServer)
{
    const struct {
        const char* name;
        Period period;
        DateTime time;
        int seasonsBack;
        sys_days start;
    } cases[] = {
        {"day", Period::Daily, sys_days(2024y / 3 / 1) + 23h, 0, 2024y / 3 / 1},
        {"yesterday, over a leap day", Period::Daily, sys_days(2024y / 3 / 1), 1, 2024y / 2 / 29},
        {"on Sunday the week is new", Period::Weekly, sys_days(2024y / 3 / 3), 0, 2024y / 3 / 3},
        {"on Saturday it's still the old one", Period::Weekly, sys_days(2024y / 3 / 9) + 23h, 0, 2024y / 3 / 3},
        {"weeks ago", Period::Weekly, sys_days(2024y / 3 / 9), 2, 2024y / 2 / 18},
        {"month", Period::Monthly, sys_days(2024y / 1 / 31), 0, 2024y / 1 / 1},
        {"in January the last month is of another year", Period::Monthly, sys_days(2024y / 1 / 31), 1, 2023y / 12 / 1},
    };
    for (const auto& each : cases)
        EXPECT_EQ(GetSeasonStart(each.period, each.time, each.seasonsBack), ServerTime(each.start)) << each.name;
    // The end of a season is the start of the next, so December ends on 1 January of the following
    // year.
    EXPECT_EQ(GetSeason(Period::Monthly, sys_days(2024y / 12 / 5))->end, ServerTime(sys_days(2025y / 1 / 1)));
    // A fixed period has no seasons, so the result is empty and must be tested before use.
    EXPECT_FALSE(GetSeason(Period::Fixed, sys_days(2024y / 12 / 5)));
}

namespace
{

class LeaderboardTest : public AnswersTest
{
protected:
    LeaderboardTest()
    {
        RequestLB("", {}, false, 0, 0); // The first one sets the clock.
        // The reply must be in before SetTime, or it would set the clock again afterwards.
        // TakeSent then discards this first message, so that the tests see only their own.
        AwaitReplies();
        TakeSent();
        SetTime(monday);
        MetaConsts& consts = *MetaConstsManager::metaConsts;
        // The tests below rely on these numbers: answers stay good for five minutes, and 20 is the
        // count sent when the caller names none.
        consts.leaderboardsFetchInterval_TopN = 5;
        consts.leaderboardsFetchInterval_PlayerRank = 5;
        consts.leaderboardsDefaultFetchCount = 20;
        SetLeader("Ines");
    }

    static void SetTime(DateTime time) { ServerClock::SetServerTime(time); }
    void SetLeader(const std::string& name, int rank = 7)
    {
        // The reply carries its data as JSON inside a JSON string, hence the escaped quotes; the
        // doubled braces are those fmt needs for a literal one. It holds a rank and a single
        // entry, and stays in use until a test sets another.
        reply = fmt::format(R"([{{"CID": 6, "D": "{{\"Rank\": {}, \"TopN\": [{{\"Name\": \"{}\", \"Value\": 9}}]}}"}}])", rank,
                            MetaUTF8String::Encode(name));
    }
    /// Who leads, or "-", and what was asked for that.
    std::string Ask(LeaderboardEntries& board, ServerTime season, std::int32_t count = -1)
    {
        const auto task = World::StartTask(board.RequestTopN(season, count));
        Await(task);
        // The task may end without a page, so both the result and the page it points to can be
        // empty.
        const auto page = task.GetResult() ? *task.GetResult() : nullptr;
        std::string text = page ? page->topN.at(0).name.text : "-";
        // Messages follow the name, so a bare name such as "Ines" proves that the answer came from
        // the cache and nothing was sent.
        for (const std::string& message : TakeSent())
            text += " " + message;
        return text;
    }

    // Monday noon lies in the week that began on the Sunday below, which is the 1709424000 in the
    // expected messages.
    static constexpr DateTime monday = sys_days(2024y / 3 / 4) + 12h;
    static constexpr DateTime sunday = sys_days(2024y / 3 / 3);
    // The period is weekly, so a page of this board belongs to one week and is kept apart from
    // those of other weeks.
    const std::shared_ptr<LeaderboardEntries> thisWeek = std::make_shared<LeaderboardEntries>("Week", Period::Weekly, Period::Weekly);
};

} // namespace

TEST_F(LeaderboardTest, WhatIsOutOfDateWhenItComesIsAskedForAgain)
{
    const auto board = std::make_shared<LeaderboardEntries>("Event");
    const auto before = World::StartTask(board->RequestTopN({}));
    // The first request is still on its way here. Its answer is out of date before it arrives, so
    // the second request may not settle for it and sends its own message.
    board->ForceOutOfDate();
    Await(World::StartTask(board->RequestTopN({})));
    EXPECT_EQ(TakeSent().size(), 2U);
}

TEST_F(LeaderboardTest, AsksOnlyForWhatIsMissingOrOld)
{
    const ServerTime now(sunday), lastWeek(sunday - 7 * 24h);
    // The message names the board, the start of the season in seconds and, as the middle number,
    // the count: 20 by default.
    EXPECT_EQ(Ask(*thisWeek, now), R"(Ines LBsQ {"s":["Week","1709424000"],"i":[1,20,1],"u":null})");
    // The rank came along with the page, so no request of its own is needed.
    EXPECT_EQ(thisWeek->GetPlayerRank(), 7);
    SetLeader("Jun", 3);
    // Five minutes is the last moment at which the page is good; one second later it is fetched
    // again.
    SetTime(monday + 5min);
    EXPECT_EQ(Ask(*thisWeek, now), "Ines") << "That old it's still good.";
    SetTime(monday + 5min + 1s);
    EXPECT_EQ(Ask(*thisWeek, now), R"(Jun LBsQ {"s":["Week","1709424000"],"i":[1,20,1],"u":null})");
    // The page is fresh, but it was asked for with 20 entries, so 50 need a new request.
    EXPECT_EQ(Ask(*thisWeek, now, 50), R"(Jun LBsQ {"s":["Week","1709424000"],"i":[1,50,1],"u":null})") << "More than there were.";

    // A week that is over is asked for in another form: [0,1,0] in place of [1,20,1].
    EXPECT_EQ(Ask(*thisWeek, lastWeek), R"(Jun LBsQ {"s":["Week","1708819200"],"i":[0,1,0],"u":null})");
    // Three days are far beyond the five minutes, yet nothing is sent: a page fetched after its
    // season ended can't change any more.
    SetTime(monday + 3 * 24h);
    EXPECT_EQ(Ask(*thisWeek, lastWeek), "Jun") << "What is over stays.";
    SetLeader("Kofi");
    // The week of the 3rd has ended by now, but its page was fetched on Monday while it was still
    // running. It needs one more request, in the form for past seasons.
    SetTime(monday + 7 * 24h);
    EXPECT_EQ(Ask(*thisWeek, now), R"(Kofi LBsQ {"s":["Week","1709424000"],"i":[0,1,0],"u":null})") << "It went on after the last look.";

    // This works on all boards at once, even on pages of past seasons, so both weeks below are
    // asked for again.
    LeaderboardEntries::ForceAllOutOfDate();
    // With this reply the requests fail. Boards that have a page go on returning it, while a new
    // board has nothing to fall back on and gives "-".
    reply = R"([{"CID": 4, "Str": ")" + MetaUTF8String::Encode("GracefulFail") + R"("}])";
    EXPECT_TRUE(Ask(*thisWeek, now).starts_with("Kofi LBsQ")) << "It's shown until something better comes.";
    EXPECT_TRUE(Ask(*thisWeek, lastWeek).starts_with("Jun LBsQ"));
    EXPECT_EQ(Ask(*std::make_shared<LeaderboardEntries>("Event"), now), R"(- LBsQ {"s":["Event","1709424000"],"i":[1,20,1],"u":null})");
}

TEST_F(LeaderboardTest, SeveralWhoAskAtOnceShareTheAnswer)
{
    const auto other = std::make_shared<LeaderboardEntries>("Day", Period::Daily, Period::Daily);
    const ServerTime season(sunday);
    // Both start before a reply is in, so the second has to join the request of the first.
    const auto first = World::StartTask(thisWeek->RequestTopN(season)), second = World::StartTask(thisWeek->RequestTopN(season));
    const auto rank = World::StartTask(thisWeek->RequestPlayerRank(season));
    const auto today = World::StartTask(other->RequestTopN(GetSeasonStart(Period::Daily, monday)));
    AwaitReplies();
    for (const TaskHandle& task : std::initializer_list<TaskHandle>{first, second, rank, today})
        Await(task);
    // Pointers are compared: both callers get the very same page, not two equal ones. The other
    // board must have a page of its own.
    EXPECT_EQ(*first.GetResult(), *second.GetResult());
    EXPECT_EQ(*rank.GetResult(), 7);
    EXPECT_NE(*first.GetResult(), *today.GetResult());
    // The rank is asked for separately, though a page under way will bring one too.
    EXPECT_EQ(TakeSent().size(), 3) << "Two pages and a rank.";
}

TEST_F(LeaderboardTest, ARankIsThatOfItsSeason)
{
    const ServerTime thisOne(sunday), nextOne(sunday + 7 * 24h);
    const auto old = World::StartTask(thisWeek->RequestPlayerRank(thisOne));
    // The clock moves into the next week while the first request is unanswered. The second is for
    // another season, so it must not share that answer but send a message with its own start,
    // 1710028800.
    SetTime(monday + 7 * 24h);
    const auto next = World::StartTask(thisWeek->RequestPlayerRank(nextOne)); // The answer for the last one is still on its way.
    Await(next);
    // Only the second task was awaited, yet the first must be done by then and hold its result.
    EXPECT_EQ(*old.GetResult(), 7);
    EXPECT_EQ(TakeSent(), (std::vector<std::string>{R"(LBsQ {"s":["Week","1709424000"],"i":[1,0,0],"u":null})",
                                                    R"(LBsQ {"s":["Week","1710028800"],"i":[1,0,0],"u":null})"}));

    SetTime(monday + 14 * 24h);
    reply = R"([{"CID": 4, "Str": ")" + MetaUTF8String::Encode("GracefulFail") + R"("}])";
    const auto unknown = World::StartTask(thisWeek->RequestPlayerRank(ServerTime(sunday + 14 * 24h)));
    Await(unknown);
    // The request fails, and the 7 known from the earlier weeks must not be passed off as the rank
    // of this one; -1 means unknown.
    EXPECT_EQ(*unknown.GetResult(), -1) << "That of the week before says nothing.";
}

TEST_F(LeaderboardTest, ABoardLivesUntilItsAnswerHasCome)
{
    auto board = std::make_shared<LeaderboardEntries>("Event");
    // A weak pointer watches the board without keeping it alive.
    const std::weak_ptr<LeaderboardEntries> living = board;
    const auto rank = World::StartTask(board->RequestPlayerRank(ServerTime(sunday)));
    board = nullptr; // A boot has brought other events.
    // The last pointer held by the test is gone, so it is the running task that keeps the board.
    // Without that, the answer would arrive at a destroyed object.
    ASSERT_FALSE(living.expired());
    Await(rank);
    EXPECT_EQ(*rank.GetResult(), 7);
    // Once the task is done it must let go too, or boards would pile up.
    EXPECT_TRUE(living.expired());
}

TEST_F(LeaderboardTest, ReadsBoardsFromTheirFile)
{
    TextManager::Init();
    const TemporaryFolder package;
    Files::packageFolder = package.path;
    // The second "A" must be dropped. The last entry tests leniency: "personal" in small letters
    // is no known category, "Hourly" gives no seasons, and an unknown field doesn't stop the
    // reading.
    Files::ReplaceInCache(package.path / "data/LeaderBoards.JSON", R"([
        {"Code": "A", "FID": "commodityXP", "Cat": "Personal", "RewardSched": "Weekly", "RewardCrown": "miscCrown_1:gold:5"},
        {"Code": "A", "FID": "commodityCash", "Cat": "Cartel"},
        {"Code": "B", "FID": "commodityHard", "Cat": "personal", "ResetSched": "Hourly", "Unknown": 1}
    ])");
    const auto provider = PackageFileProvider::Create("");
    LeaderboardItem::LoadData(*provider);
    // The folder may be cleared only after this, since the data are read through the provider
    // until Finalize is done.
    Await(*provider->Finalize());
    Files::packageFolder.clear();
    ASSERT_EQ(LeaderboardItem::GetAll().size(), 2) << "Of two with the same code the first counts.";

    const auto a = LeaderboardItem::Find("A"), b = LeaderboardItem::FindByCommodity("commodityHard");
    // Just the part before the first colon is the ID; "gold" and 5 are left out.
    EXPECT_EQ(a->ExtractRewardCrownID(), "miscCrown_1");
    // Asking for nine weeks back is cut to six, and -1 below is raised to the current week.
    EXPECT_EQ(a->GetLBFetchDate(9), ServerTime(sunday - 6 * 7 * 24h)) << "Six weeks back, and no further.";
    EXPECT_EQ(a->GetLBFetchDate(-1), ServerTime(sunday));
    // From Monday noon to the start of next Sunday it is five and a half days. Rounding to hours
    // keeps moments that pass during the test from mattering.
    EXPECT_EQ(round<hours>(a->GetTimeRemaining().value()), 5 * 24h + 12h);
    EXPECT_EQ(a->GetHistoryText(2), "TX_LEADERBOARD_Session_WeeklyPlural");
    EXPECT_EQ(b->cat, LeaderboardCategory::Unknown);
    EXPECT_EQ(b->GetLBFetchDate(3), ServerTime()) << "It has no seasons.";
    EXPECT_EQ(b->GetTimeRemainingAsText(), "");
    EXPECT_EQ(LeaderboardItem::Find(""), nullptr);
}

// ---- Rows

namespace
{

class LeaderboardRowTest : public testing::Test
{
protected:
    LeaderboardRowTest()
    {
        TextManager::Init();
        // These texts hold little more than their placeholders, so the rows show bare numbers that
        // are easy to compare.
        TextManager::Append(TextManager::Texts{{"TX_LEADERBOARD_Item_Position", "<VALUE>"},
                                               {"TX_TIME_RemainingShort_Days", "<DAYS>d"},
                                               {"TX_TIME_RemainingShort_Hours", "<HOURS>h"},
                                               {"TX_TIME_RemainingShort_Mins", "<MINS>m"},
                                               {"TX_TIME_RemainingShort_Secs", "<SECS>s"}});
        // "me" becomes the player's own profile, by which a row tells him from others.
        ProfileManager::Instance()->SetSession(MetaID("session"), MetaID("me"));
    }

    template<class Row>
    Row& Make(const char* name)
    {
        return Widget::Make<Row>(*Assets::Load<SceneObject>(fmt::format("templates/boards/{}.json", name)), ui.desk.GetTransform());
    }
    // A widget can hide an element by its visibility or by switching off its object. The two are
    // independent, so each check must use the way the row uses for that element.
    static bool IsVisible(const UIElement* element) { return element->GetVisibility() == UIElement::VisibilityType::Visible; }
    static bool IsActive(const UIElement* element) { return element->GetSceneObject().IsActive(); }

    WidgetScreen ui;
};

} // namespace

TEST_F(LeaderboardRowTest, ShowsWhoStandsThere)
{
    auto& row = Make<XUIPanelLeaderboardEntryItem>("Place");
    // The name looks like a text tag on purpose: it has to come back unchanged from the player
    // info.
    const MetaLBSlot jun{.name = {"Jun <C:R>"}, .profileID = MetaID("jun"), .cartelName = {"Millers"}, .value = 1234};
    row.Populate({.slot = jun, .position = 1, .commodityType = "commodityCash"});
    EXPECT_EQ(row.uiTextBlockPosition->GetText(), "01");
    EXPECT_EQ(row.uiTextBlockCommodity->GetText(), "1,234");
    EXPECT_EQ(row.playerInfoUI->GetPlayerName(), "Jun <C:R>");
    EXPECT_TRUE(IsVisible(row.uiBorderPosition));
    EXPECT_TRUE(row.buttonMenu->IsEnabled()) << "He has a profile.";
    // Selection is shown by one of two elements: the plain one for others, the glow for the player
    // himself. The other one must stay off.
    row.SetSelected(true);
    EXPECT_TRUE(IsActive(row.uiElementSelected) && !IsActive(row.uiElementGlow));

    // The row is filled again without being made anew, so the border of position 1 must be hidden
    // for position 4 and the menu button disabled.
    row.Populate({.slot = {.profileID = MetaID("me")}, .position = 4});
    EXPECT_FALSE(row.buttonMenu->IsEnabled()) << "For himself there is nothing to choose.";
    row.SetSelected(true);
    EXPECT_TRUE(IsActive(row.uiElementGlow) && !IsActive(row.uiElementSelected));
    EXPECT_FALSE(IsVisible(row.uiBorderPosition));

    row.Populate({.slot = {.profileID = MetaID("c"), .cartelName = {"Millers"}}, .position = 2, .category = LeaderboardCategory::Cartel});
    EXPECT_TRUE(row.GetIsDisbanded()) << "It has a name, but no members.";
    // The cartel's name goes into a text block that reads tags, so it is expected in escaped form.
    EXPECT_EQ(row.uiTextBlockName->GetText(), UITextBlock::EscapeTags("Millers", true));
    EXPECT_FALSE(row.playerInfoUI->GetSceneObject().IsActive());
}

TEST_F(LeaderboardRowTest, TellsHowMuchLaterEqualsCame)
{
    auto& row = Make<XUIPanelLeaderboardEntryItem>("PlaceSmall");
    const ServerTime base = ServerTime::FromSeconds(1'700'000'000);
    const struct {
        milliseconds own, previous;
        const char* text;
    } cases[] = {
        {51h, 24h, "2d"}, {51h, 49h, "2d 3h"}, {65min, 60min, "1h 5m"}, {65s, 60s, "1m 5s"}, {5250ms, 5100ms, "5.250s"},
    };
    // Own and previous times count from the base, and the text stops at the first unit in which
    // they differ. 51h is 2d 3h: against 24h, which is 1d, the days differ and "2d" is enough;
    // against 49h, which is 2d 1h, the hours are needed. 5250ms and 5100ms share the second, so
    // milliseconds are shown.
    for (const auto& each : cases) {
        row.ShowTime(ServerTime(base.Time() + each.own), ServerTime(base.Time() + each.previous), base);
        EXPECT_EQ(row.uiTextBlockCommodityInfo->GetText(), std::string("<?MET_Icon_Clock:c> +") + each.text);
    }
}

TEST_F(LeaderboardRowTest, NamesAllRewards)
{
    auto& row = Make<XUIPanelLeaderboardRewardItem>("Reward");
    // The first reward gets the large display, and the others are joined into one line of icons
    // and amounts.
    row.Populate(10, {"commodityCash:1500", "commodityHard:5", "commodityXP:20"});
    EXPECT_EQ(row.uiTextBlockPositionL2->GetText(), "10");
    EXPECT_EQ(row.uiTextBlockCommodity->GetText(), "1,500");
    EXPECT_TRUE(IsVisible(row.uiElementCommodity) && !IsVisible(row.uiElementCard) && !IsVisible(row.uiElementGacha));
    EXPECT_EQ(row.uiTextBlockFurtherRewards->GetText(), "+ <?MET_commodityHard> 5 + <?MET_Commodity_XP> 20");
    // Without rewards the display of the earlier ones must vanish, and the touch below has to pass
    // without trouble.
    row.Populate(20, {});
    EXPECT_FALSE(IsVisible(row.uiElementCommodity));
    ui.Touch(row); // There is nothing to tell.
}
