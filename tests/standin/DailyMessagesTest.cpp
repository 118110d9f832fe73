#include "cards/LeagueManager.h"
#include "devtools/DebugRequests.h"
#include "engine/Files.h"
#include "player/CardRequests.h"
#include "player/MissionRequests.h"
#include "player/ProfileManager.h"
#include "player/ServerBoot.h"
#include "server/ServerClock.h"
#include "tests/support/StandInTest.h"
#include "tuning/MetaConsts.h"

using namespace std::chrono;

namespace
{

/// A player of the sample, in time that passes as the test wants.
class DailyMessagesTest : public StandInTest
{
protected:
    DailyMessagesTest()
    {
        UseSample();
        Files::ReplaceInCache(serverFolder.path / "Testers.txt", "all");
        RestartServer();
        MetaConstsManager::isLoaded = true;
        ProfileManager::Instance()->BootReset();
        Await(World::StartTask(ServerBoot::BootServer({})));
    }

    /// Noon of so many days from now.
    void GoTo(int day) { SetFaults(fmt::format(R"({{"secondsAhead": {}}})", day * 86'400)); }
    // False means that the server has declined, which many tests expect. An error in the response
    // fails the test here, so the two can't be mixed up.
    static bool Does(const std::shared_ptr<RequestHandle>& request)
    {
        Await(*request);
        EXPECT_FALSE(request->ResponseError()) << request->ResponseErrorString();
        return request->Acknowledge() == Outcome::Done;
    }
    static std::int64_t GetCash() { return ProfileManager::Instance()->Cash(); }
    // Gives a copy, which later requests don't change, or an empty card if the player has none of
    // that id.
    static MetaCard GetCard(const char* id)
    {
        const SharedCard card = ProfileManager::Instance()->FindCard(id);
        return card ? *card : MetaCard();
    }

    const sys_days today = floor<days>(beginning);
};

} // namespace

TEST_F(DailyMessagesTest, EachDayIsPaidOnceForTwoMonths)
{
    int logins = 0, events = 0, adverts = 0;
    for (int day = 0; day < 60; ++day) {
        GoTo(day);
        SCOPED_TRACE(day);
        const bool isLoginPaid = Does(RequestDailyReward());
        EXPECT_EQ(isLoginPaid, day < 14);
        EXPECT_FALSE(Does(RequestDailyReward())) << "Nothing can be had twice.";
        logins += isLoginPaid;

        const bool isPaid = Does(RequestDailyEvent());
        const bool isPaidByAdvert = Does(RequestAdvertReward("DailyEvent", false));
        // Together these two ask for exactly one payment a day, either at once or for an advert.
        // So the totals below must add up to the number of days: 52 + 8 = 60.
        EXPECT_FALSE(isPaid && isPaidByAdvert);
        EXPECT_TRUE(isPaid || isPaidByAdvert) << "Another event follows.";
        EXPECT_FALSE(Does(RequestDailyEvent()));
        events += isPaid;
        adverts += isPaidByAdvert;
    }
    EXPECT_EQ(logins, 14);
    EXPECT_EQ(events, 52);
    EXPECT_EQ(adverts, 8);
    EXPECT_EQ(GetCard("miscDailyLogin").value, 14);
    EXPECT_EQ(GetCard("miscDailyEvent").genericIntA.size(), 60U);
}

TEST_F(DailyMessagesTest, OnlyWhatIsOnOfferCanBeChosen)
{
    GoTo(0);
    const std::pair<int, int> wrong[] = {{1, 0}, {7, 0}, {2, -1}, {2, 3}, {-5, 0}};
    for (const auto& [day, index] : wrong)
        EXPECT_FALSE(Does(RequestPickDailyReward(day, index))) << day << " " << index;
    ASSERT_TRUE(Does(RequestDailyReward()));
    ASSERT_TRUE(Does(RequestPickDailyReward(2, 0)));
    ASSERT_TRUE(Does(RequestPickDailyReward(2, 1))) << "He can change his mind.";
    GoTo(1);
    const std::int64_t cash = GetCash();
    ASSERT_TRUE(Does(RequestDailyReward()));
    EXPECT_EQ(GetCash(), cash + 150);
    EXPECT_FALSE(Does(RequestPickDailyReward(2, 0))) << "He has it already.";
    EXPECT_FALSE(Does(RequestCollectRewards({GetCard("miscDailyLogin").iID}))) << "His choices aren't rewards that wait.";
}

TEST_F(DailyMessagesTest, AMonthInALeagueIsRewardedOnce)
{
    const auto* league = "miscLeagueLevel";
    const year_month_day date = today;
    // The first exists in each month, so adding a month to it gives a valid date, also from
    // December to January. Seen from 14 November it's 1 December, and left is 17.
    const sys_days nextMonth = sys_days(date.year() / date.month() / 1 + months(1));
    const int left = static_cast<int>((nextMonth - today).count());
    ASSERT_TRUE(Does(DebugRequestAddReward({"commodityTrophy:2100"})));
    EXPECT_EQ(GetCard(league).value, 5);
    EXPECT_EQ(GetCard(league).genericI, 2100);
    EXPECT_TRUE(GetCard(league).rewards.empty());

    GoTo(left);
    ASSERT_TRUE(Does(DebugRequestAddReward({"commodityCash:1"})));
    // Kept as a copy, since its id is needed again after the rewards have gone from the player's
    // card.
    const MetaCard card = GetCard(league);
    EXPECT_EQ(card.value, 4) << "He begins the month with 1200.";
    EXPECT_EQ(card.genericI, 1200);
    EXPECT_EQ(card.genericI2, 5);
    const std::int64_t cash = GetCash();
    ASSERT_TRUE(Does(RequestCollectRewards({card.iID})));
    EXPECT_EQ(GetCash(), cash + 4000);
    Does(RequestCollectRewards({card.iID}));
    EXPECT_EQ(GetCash(), cash + 4000);
    EXPECT_TRUE(GetCard(league).rewards.empty());
}
