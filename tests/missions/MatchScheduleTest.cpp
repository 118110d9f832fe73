/*
 * Checks which match a repeating schedule has on at a given time, and when each match starts and
 * ends. The fixture fills one context with three matches that follow each other in rounds of 210
 * minutes. The tests set the server's clock to a minute counted from the first of March 2024, then
 * ask for the match or its times. Some add to the schedule, replace it or override it first.
 */
#include "engine/World.h"
#include "missions/schedule/MatchScheduleManager.h"
#include "missions/schedule/PVPMatchDefinition.h"
#include "server/ServerClock.h"

namespace
{

using std::chrono::minutes;

/// From the first of March on, "hour" is an hour long, "two" two hours, and then "half" half an hour.
class MatchScheduleTest : public testing::Test
{
protected:
    MatchScheduleTest()
    {
        World::Reset();
        std::vector<std::shared_ptr<MatchDefinition>> matches;
        for (const char* id : {"two", "hour", "half"})
            matches.emplace_back(std::make_shared<PVPMatchDefinition>())->friendlyID = id;
        // The matches are made known before the schedule names them, as an item with an unknown
        // name is left out.
        MatchScheduleManager::AddMatchDefinitions(context, std::move(matches));
        MatchScheduleManager::AddMatchScheduleItems(
            context, {{"hour", "2024-3-1", 0, 1, 0}, {"two", "2024-03-01", 0, 2, 0}, {"half", "2024-3-1", 0, 0, 30}});
    }

    static void SetTime(minutes sinceMarch) { ServerClock::SetServerTime(march + sinceMarch); }
    static std::string GetMatch()
    {
        const std::vector<std::string> on = MatchScheduleManager::ScheduledMatchList(context);
        return on.empty() ? "none" : on.front();
    }
    /// Since the beginning of March.
    static std::pair<minutes, minutes> GetTimes(std::string_view match)
    {
        // The name must be that of a known match, since the definition is dereferenced unchecked.
        const auto [start, end] = MatchScheduleManager::ScheduledMatchTimes(*MatchScheduleManager::GetMatchDefinition(context, match));
        // Floor rounds down before March as well, where the difference is negative.
        return {std::chrono::floor<minutes>(start.Time() - march), std::chrono::floor<minutes>(end.Time() - march)};
    }

    static constexpr const char* context = "test";
    static constexpr DateTime march = std::chrono::sys_days(std::chrono::year(2024) / 3 / 1);
};

TEST_F(MatchScheduleTest, MatchesTakeTurns)
{
    // A round takes 60 + 120 + 30 = 210 minutes. The minute at which one match hands over to the
    // next still belongs to the earlier one, so 60 is "hour" and 61 is "two". Yet 210 already
    // begins the next round. The last case is minute 90 of a much later round, and so "two".
    const std::pair<int, const char*> cases[] = {{-1, "none"},  {0, "hour"},   {60, "hour"},
                                                 {61, "two"},   {180, "two"},  {181, "half"},
                                                 {209, "half"}, {210, "hour"}, {210 * 500 + 90, "two"}};
    for (const auto& [time, match] : cases) {
        SetTime(minutes(time));
        EXPECT_EQ(GetMatch(), match) << time;
    }
    EXPECT_EQ(MatchScheduleManager::ScheduledMatch("other"), nullptr);
    EXPECT_EQ(MatchScheduleManager::ScheduledMatch<PVPMatchDefinition>(context)->context, context);
}

TEST_F(MatchScheduleTest, TheirTimesDontDependOnWhoAsksWhen)
{
    // These are turns of the second round, except for "half", whose turn in the first round ends
    // just as the second begins.
    const std::pair hour(minutes(210), minutes(270)), two(minutes(270), minutes(390)), half(minutes(180), minutes(210));
    for (const int time : {211, 269}) {
        SetTime(minutes(time));
        EXPECT_EQ(GetTimes("hour"), hour) << time;
        EXPECT_EQ(GetTimes("half"), half) << "the last time, as it's over";
    }
    SetTime(minutes(300));
    EXPECT_EQ(GetTimes("two"), two);
    EXPECT_EQ(GetTimes("hour"), hour);
    // The reference is kept while the clock moves on to 400, when the turn of "two" from 270 to
    // 390 is over: 390 - 400 gives the -10 below.
    const MatchDefinition& match = *MatchScheduleManager::ScheduledMatch(context);
    EXPECT_EQ(ScheduledTimeRemaining(match), minutes(90));
    EXPECT_EQ(ScheduledTimeUntilStart(match), minutes(-30));
    SetTime(minutes(400));
    EXPECT_EQ(ScheduledTimeRemaining(match), minutes(-10)) << "Who still looks at it learns that it's over.";
    SetTime(minutes(30));
    // The clock has gone back to the first round, so the turn still to come is given instead of a
    // past one.
    EXPECT_EQ(GetTimes("half"), half) << "It was never on yet.";
}

TEST_F(MatchScheduleTest, OneThatComesTwiceHasTheTimesOfItsPresentTurn)
{
    MatchScheduleManager::AddMatchScheduleItem(context, {"hour", "2024-3-1", 0, 1, 0});
    // The round now takes 270 minutes, with "hour" from 0 to 60 and from 210 to 270. At 100
    // neither turn is on, and the last one counts. At 290 the next round has begun.
    for (const auto& [time, start] : {std::pair(30, 0), {100, 0}, {215, 210}, {290, 270}}) {
        SetTime(minutes(time));
        EXPECT_EQ(GetTimes("hour").first, minutes(start)) << time;
    }
}

TEST_F(MatchScheduleTest, TheFirstStartThatHasComeCounts)
{
    MatchScheduleManager::AddMatchScheduleItem(context, {"half", "2024-3-1", 2, 5, 0});
    SetTime(minutes(180));
    // The round still counts from the beginning of March, and minute 180 is the last one of "two".
    EXPECT_EQ(GetMatch(), "two");
    MatchScheduleManager::AddMatchScheduleItem(context, {"half", "2024-2-29", 0, 5, 0});
    // Counted from the 29th of February, this is minute 1440 + 180 = 1620. The five items take 60
    // + 120 + 30 + 300 + 300 = 810 minutes, so two rounds have just passed and the earliest item
    // begins again.
    EXPECT_EQ(GetMatch(), "half");
}

TEST_F(MatchScheduleTest, ADeveloperSetsWhatIsOn)
{
    SetTime(minutes(30));
    MatchScheduleManager::SetScheduledMatchOverride(context, "half");
    EXPECT_EQ(GetMatch(), "half");
    // A match set by hand has no turn of its own: it began an hour before now, which is minute 30,
    // and ends an hour after.
    EXPECT_EQ(GetTimes("half"), std::pair(minutes(-30), minutes(90)));
    MatchScheduleManager::SetScheduledMatchOverride(context, "nothing");
    // An unknown name doesn't fall back on the schedule, which would have "hour" on.
    EXPECT_EQ(GetMatch(), "none");
    MatchScheduleManager::SetScheduledMatchOverride(context, "");
    EXPECT_EQ(GetMatch(), "hour");
}

TEST_F(MatchScheduleTest, FaultySchedulesDoNoHarm)
{
    SetTime(minutes(30));
    // One date that can't be read rejects the whole list, including the valid item before it.
    EXPECT_THROW(MatchScheduleManager::AddMatchScheduleItems(context, {{"two", "2024-3-1", 0, 1, 0}, {"half", "March", 0, 1, 0}}),
                 std::invalid_argument);
    EXPECT_EQ(GetMatch(), "hour") << "The earlier one is still there.";
    // A list replaces the schedule, while AddMatchScheduleItem adds to it. Otherwise the earlier
    // "hour" would still be on at minute 30.
    MatchScheduleManager::AddMatchScheduleItems(context, {{"hour", "2024-3-1", 0, 0, 0}});
    EXPECT_EQ(GetMatch(), "none") << "It takes no time.";
    MatchScheduleManager::AddMatchScheduleItems(context, {{"nothing", "2024-3-1", 0, 1, 0}, {"two", "2024-3-1", 0, 1, 0}});
    EXPECT_EQ(GetMatch(), "two") << "Nobody knows the other one.";
}

} // namespace
