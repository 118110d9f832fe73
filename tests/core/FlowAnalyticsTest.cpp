/*
 * Checks which analytics events are recorded and how their times are written. The fixture resets
 * the World and collects what FlowAnalytics announces, while World::Frame moves the clock by exact
 * amounts, so the expected times are sums of the frames.
 */
#include "core/FlowAnalytics.h"

#include "engine/Log.h"
#include "engine/World.h"

namespace
{

class FlowAnalyticsTest : public testing::Test
{
protected:
    FlowAnalyticsTest()
    {
        World::Reset();
        FlowAnalytics::logged->Add(Bind([this](const FlowEvent& event) { events.push_back(event); }));
    }

    std::vector<FlowEvent> events;
    const LogCapture log;
};

} // namespace

TEST_F(FlowAnalyticsTest, DropsRepetitionsWithinTwoSecondsOfTheLast)
{
    const FlowAnalytics::Details once{.checkEventDelta = true};
    World::Frame(1);
    FlowAnalytics::LogAnalyticsEvent("error", "a", once);
    FlowAnalytics::LogAnalyticsEvent("start", "b", {.seconds = 65, .filter = 7, .checkEventDelta = true});
    // Passes at the same moment as b because it doesn't ask for the check.
    FlowAnalytics::LogAnalyticsEvent("start", "c");
    World::Frame(1.5f);
    FlowAnalytics::LogAnalyticsEvent("error", "dropped", once);
    // At 4 s this is 3 s after the recorded error but 1.5 s after the one dropped at 2.5 s, so it
    // is dropped as well. At 6 s exactly two seconds have passed, which is enough.
    World::Frame(1.5f);
    FlowAnalytics::LogAnalyticsEvent("error", "dropped, since the dropped one counts, too", once);
    World::Frame(2);
    FlowAnalytics::LogAnalyticsEvent("error", "d", once);

    ASSERT_EQ(events.size(), 4);
    EXPECT_EQ(events[0].data + events[1].data + events[2].data + events[3].data, "abcd");
    EXPECT_EQ(events[1].period, "01:05:00");
    EXPECT_EQ(events[1].filter, 7);
    EXPECT_EQ(events[3].time, "00:06:00");
}

TEST_F(FlowAnalyticsTest, TimeInTheBackgroundDoesNotCount)
{
    World::Frame(10);
    FlowAnalytics::OnApplicationPause(true);
    World::Frame(100);
    FlowAnalytics::OnApplicationPause(false);
    // A second return without a pause adds no event.
    FlowAnalytics::OnApplicationPause(false);
    ASSERT_EQ(events.size(), 2);
    EXPECT_EQ(events[0].data, "RT : 00:10:00");
    EXPECT_EQ(events[1].data, "E : 01:40:00 A : 01:40:00");
    EXPECT_EQ(events[1].time, "00:10:00");
}

TEST_F(FlowAnalyticsTest, LinesWaitUntilTheServerWantsThem)
{
    // While echo is undecided, lines are held; true writes them out, false discards them.
    FlowAnalytics::LogAnalyticsEvent("early", "0");
    EXPECT_FALSE(log.Has("early"));
    FlowAnalytics::echo = true;
    FlowAnalytics::LogAnalyticsEvent("late", "1", {.filter = 3});
    EXPECT_TRUE(log.Has("[GFA] 00:00:00 : early : 0"));
    EXPECT_TRUE(log.Has("[GFA] 00:00:00 : late : 1  3"));
    FlowAnalytics::echo = std::nullopt;
    FlowAnalytics::LogAnalyticsEvent("unwanted", "2");
    FlowAnalytics::echo = false;
    FlowAnalytics::LogAnalyticsEvent("unwanted", "3");
    EXPECT_FALSE(log.Has("unwanted"));
}

TEST_F(FlowAnalyticsTest, WritesTimes)
{
    // Minutes, seconds and hundredths, which are cut, not rounded; hours come first when there are
    // any: 3725.5 is 1 h 2 min 5.5 s.
    for (const auto& [seconds, text] : std::initializer_list<std::pair<double, const char*>>{
             {0, "00:00:00"}, {59.999, "00:59:99"}, {65.25, "01:05:25"}, {3725.5, "01:02:05:50"}})
        EXPECT_EQ(FlowAnalytics::FormatTime(seconds), text);
}
