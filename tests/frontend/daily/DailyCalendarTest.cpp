/*
 * Sets the server's clock, puts a card into the player's profile, builds a calendar from a plan
 * and compares the states of its days, written as a string of letters. An event's calendar follows
 * the date, so days pass by uncollected, while that of the login follows the number of days
 * collected. Clock, profile, MetaConsts and texts are shared by the whole program, so a test sets
 * them before it builds a calendar or calls Renew. The last test stands apart and checks how theme
 * colours are shifted.
 */
#include "frontend/daily/DailyCalendar.h"

#include "frontend/daily/BackgroundTheme.h"
#include "server/ServerClock.h"
#include "tests/support/CardsTest.h"
#include "tuning/MetaConsts.h"
#include "ui/text/TextManager.h"

using namespace std::chrono;

namespace
{

// The same day as the date of the event below. Both must change together, or the day numbers in
// the tests no longer fit the event's days.
constexpr sys_days start = 2031y / 5 / 1;

/// Two weeks in May.
class DailyCalendarTest : public CardsTest
{
protected:
    DailyCalendarTest()
    {
        event.reward.resize(14, "commodityCash:100");
        GoTo(0);
    }

    static void GoTo(int day, hours hour = 1h) { ServerClock::SetServerTime(start + days(day) + hour); }
    // Reads the event as it is at the moment of the call, so a test may change its fields between
    // two calls. The record must be valid, since value() needs a plan.
    DailyCalendar Make() const { return DailyCalendar(DailyPlan::OfEvent(event).value()); }
    // Each day is stored as the Unix time of its midnight. The list is the whole truth: the case
    // {20, {}} comes after {13, {13}} and expects no collected day, so the new card has to take
    // the place of the one before.
    static void CollectDays(const std::vector<int>& collected)
    {
        MetaCard card{.fID = "miscDailyEvent", .iID = MetaID("event")};
        for (const int day : collected)
            card.genericIntA.push_back(UnixTimeSeconds(start + days(day)));
        ProfileManager::Instance()->AddCard(card);
    }
    // The time of the next reward counts from the server's present time. A negative span means
    // that it has been waiting: -3h gives 180 minutes.
    static void SetLogin(std::int64_t collected, hours untilNext, std::vector<std::string> chosen = {})
    {
        ProfileManager::Instance()->AddCard({.fID = "miscDailyLogin",
                                             .iID = MetaID("login"),
                                             .value = collected,
                                             .rewards = std::move(chosen),
                                             .timeStamps = {ServerTime(ServerClock::GetServerTime() + untilNext)}});
    }
    /// A letter for each day: Collected, Missed, Available, Next, Upcoming.
    static std::string Write(const DailyCalendar& calendar)
    {
        std::string letters;
        // The enum's number is the index into the text, so the letters must keep the enum's order.
        // A state of 0 would show as a question mark.
        for (const DailyCalendar::RewardState state : calendar.GetRewardStates())
            letters += "?CMANU"[static_cast<int>(state)];
        return letters;
    }

    DailyEventRecord event{.id = "may", .date = "2031-5-1"};
};

} // namespace

TEST_F(DailyCalendarTest, ADayOfAnEventThatIsMissedIsLost)
{
    struct Case {
        int today;
        std::vector<int> collected;
        const char* states;
        std::int64_t week;
    };
    // On day 3 with days 0 and 2 collected, day 1 is missed and day 3 is available. Once day 3 is
    // collected too, day 4 is the next. The week is that of the day to look forward to: on day 6
    // with all seven collected it's already 1. After the end it stays at the last week.
    const Case cases[] = {
        {0, {}, "AUUUUUUUUUUUUU", 0},
        {3, {0, 2}, "CMCAUUUUUUUUUU", 0},
        {3, {0, 2, 3}, "CMCCNUUUUUUUUU", 0},
        {7, {6}, "MMMMMMCAUUUUUU", 1},
        {13, {13}, "MMMMMMMMMMMMMC", 1},
        {20, {}, "MMMMMMMMMMMMMM", 1},
        {6, {0, 1, 2, 3, 4, 5, 6}, "CCCCCCCNUUUUUU", 1},
    };
    for (const auto& [today, collected, states, week] : cases) {
        GoTo(today);
        CollectDays(collected);
        const DailyCalendar calendar = Make();
        EXPECT_EQ(Write(calendar), states);
        EXPECT_EQ(calendar.GetCurrentWeek(), week) << states;
        EXPECT_EQ(calendar.GetIsScheduled(), today < 14);
    }
    GoTo(13);
    CollectDays({13});
    EXPECT_FALSE(Make().GetTimeOfNextCollect());
    EXPECT_FALSE(Make().GetShowForInspection());

    GoTo(3);
    CollectDays({});
    DailyCalendar calendar = Make();
    EXPECT_FALSE(calendar.Renew()) << "Nothing has changed.";
    // Midnight itself belongs to the new day.
    GoTo(4, 0h);
    EXPECT_TRUE(calendar.Renew());
    EXPECT_EQ(calendar.GetDayToCollect(), 4);
    CollectDays({4});
    EXPECT_TRUE(calendar.Renew());
    EXPECT_EQ(calendar.GetDayToCollect(), std::nullopt);
    EXPECT_EQ(calendar.GetTimeOfNextCollect(), ServerTime(start + days(5)));
}

TEST_F(DailyCalendarTest, ThatOfTheLoginWaitsForThePlayer)
{
    MetaConsts& consts = *MetaConstsManager::metaConsts;
    consts.dailyLoginRewards.assign(14, "commodityHard:1");
    EXPECT_FALSE(DailyPlan::OfLogin());
    consts.dailyLoginEnabled.FromJson(JsonValue(true));
    consts.dailyLoginAllowRewardChoice.FromJson(JsonValue(true));
    const auto make = [] { return DailyCalendar(DailyPlan::OfLogin().value()); };
    EXPECT_EQ(Write(make()), "AUUUUUUUUUUUUU");
    SetLogin(8, -3h);
    EXPECT_EQ(Write(make()), "CCCCCCCCAUUUUU");
    EXPECT_EQ(make().GetMinutesSinceRewardWasAvailable(), 180);
    SetLogin(14, -3h);
    EXPECT_EQ(Write(make()), "CCCCCCCCCCCCCC");
    EXPECT_FALSE(make().GetShowForInspection());

    // The first choice belongs to day 1, the second to day 2. An empty choice leaves the standard
    // reward, and day 0 has none. Day 14 is past the end and gives an empty text.
    SetLogin(1, 5h, {"", "weaponRifle"});
    DailyCalendar calendar = make();
    EXPECT_EQ(Write(calendar), "CNUUUUUUUUUUUU");
    EXPECT_EQ(calendar.GetDayToEdit(), 1);
    EXPECT_EQ(calendar.GetReward(0), "commodityHard:1");
    EXPECT_EQ(calendar.GetReward(1), "commodityHard:1");
    EXPECT_EQ(calendar.GetReward(2), "weaponRifle");
    EXPECT_EQ(calendar.GetReward(14), "");
    // The card was made at one o'clock with five hours to wait, so the reward is due at six.
    GoTo(0, 7h);
    EXPECT_TRUE(calendar.Renew());
    EXPECT_EQ(calendar.GetDayToCollect(), 1);

    consts.dailyLoginRewards.pop_back();
    EXPECT_FALSE(DailyPlan::OfLogin()) << "It has no whole weeks.";
}

TEST_F(DailyCalendarTest, ItsTextsArePickedByEventDayAndPrice)
{
    const auto expect = [&](std::int64_t day, std::string_view text) { EXPECT_EQ(Make().GetResolvedDayLabel(day), text); };
    TextManager::Init();
    TextManager::Append(TextManager::Texts{{"TX_DAILYREWARDS_DayLabel", "Day <VALUE>"}, {"TX_DAILYREWARDS_TItle", "All"}});
    // Day 0 is free, day 1 costs hard currency, day 2 an advert and day 3 cash. The first two
    // kinds of price pick the label with "_Gold", cash doesn't. For day 3 the event's own label
    // goes before the general one with the same number.
    event.cost = {"", "commodityHard:5", "ADVERT", "commodityCash:5"};
    expect(0, "Day 1");
    EXPECT_EQ(Make().GetResolvedTitle(), "All");
    TextManager::Append(TextManager::Texts{{"TX_DAILYREWARDS_DayLabel_02_Gold", "Gold"},
                                           {"TX_DAILYREWARDS_DayLabel_03_Gold", "Without a film"},
                                           {"TX_DAILYREWARDS_DayLabel_04", "Fourth"},
                                           {"TX_DAILYREWARDS_DayLabel_may_04", "May 4"},
                                           {"TX_DAILYREWARDS_may_Title", "May"}});
    expect(1, "Gold");
    expect(2, "Without a film");
    expect(3, "May 4");
    EXPECT_EQ(Make().GetResolvedTitle(), "May");

    event.date = "2031-13-1";
    EXPECT_FALSE(DailyPlan::OfEvent(event));
}

TEST(BackgroundThemeTest, ColoursComeBackWhateverCameBetween)
{
    const Color blue{0.4f, 0.7f, 0.94f, 1}, red{0.9f, 0.1f, 0.1f, 1}, dark{0.02f, 0, 0.05f, 0.5f};
    const auto expectNear = [](Color one, Color other) {
        EXPECT_NEAR(one.r, other.r, 0.01f);
        EXPECT_NEAR(one.g, other.g, 0.01f);
        EXPECT_NEAR(one.b, other.b, 0.01f);
        EXPECT_EQ(one.a, other.a);
    };
    // The first colour is moved by the way from the second to the third. Blue, moved from blue to
    // red, becomes red, and equal themes leave a colour as it was. Small differences are allowed
    // in the colour but not in alpha.
    expectNear(BackgroundTheme::Adjust(blue, blue, red), red);
    expectNear(BackgroundTheme::Adjust(dark, blue, blue), dark);
    EXPECT_GE(BackgroundTheme::Adjust(red, blue, Color{0.1f, 0.9f, 0.1f, 1}).r, 0) << "A hue goes round.";
}
