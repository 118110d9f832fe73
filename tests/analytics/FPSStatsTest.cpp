/*
 * Feeds frame times to FPSStats and compares the totals, then checks that ZubAnalyticsManager
 * writes back the times it reads.
 */
#include "analytics/FPSStats.h"

#include "analytics/ZubAnalyticsManager.h"

TEST(FPSStatsTest, SumsUpHowSmoothlyItRan)
{
    struct Frames {
        int count;
        float rate;
    };
    // The first total is the mean of the frames' rates, at most 60: (5 * 8 + 4 * 30) / 9 gives 18.
    // The last is the percentage of smooth frames: 4 of 9 at a rate of 30 give 44, while 20 is too
    // slow to count.
    const struct {
        std::vector<Frames> frames;
        FPSStats::FPSTotals totals;
    } cases[] = {
        {{}, {}},
        {{{5, 200}, {5, 2}}, {}},
        {{{10, 30}, {10, 60}}, {45, 45, 30, 60, 100}},
        {{{3, 20}}, {20, 20, 20, 20, 0}},
        {{{9, 90}}, {60, 90, 90, 90, 100}},
        {{{5, 8}, {4, 30}}, {18, 8, 8, 30, 44}},    // A hitch counts,
        {{{9, 8}, {4, 30}}, {30, 30, 30, 30, 100}}, // but not a longer one.
    };
    for (const auto& [frames, totals] : cases) {
        FPSStats stats;
        // A frame of no length has no rate and must leave no trace.
        stats.AddTimeDelta(0);
        for (const Frames& each : frames) {
            for (int i = 0; i < each.count; ++i)
                stats.AddTimeDelta(1 / each.rate);
        }
        EXPECT_EQ(stats.ProcessStats(true), totals) << (frames.empty() ? 0 : frames.front().rate);
        stats.AddTimeDelta(0.1f);
        // Still 60 in the third case if ProcessStats(true) kept the old frames.
        EXPECT_EQ(stats.ProcessStats(false).max, 10);
        stats.AddTimeDelta(0.125f);
        stats.ResetStats();
        EXPECT_EQ(stats.ProcessStats(true), FPSStats::FPSTotals()) << "The next mission has had no frame yet.";
    }
}

TEST(FPSStatsTest, TimesAreWrittenAsOthersReadThem)
{
    for (const char* text : {"2020-03-04T05:06:07.089Z", "1969-12-31T23:59:59.999Z", "0001-01-01T00:00:00.000Z"})
        EXPECT_EQ(ZubAnalyticsManager::ToISO8601(ZubAnalyticsManager::FromISO8601(text)), text);
    // Unreadable text gives the earliest time, not an error.
    for (const char* text : {"", "2020-03-04", "2020-02-30T05:06:07Z", "2020-03-04T24:06:07Z", "2020-03-04T05:06:07+01:00"})
        EXPECT_EQ(ZubAnalyticsManager::ToISO8601(ZubAnalyticsManager::FromISO8601(text)), "0001-01-01T00:00:00.000Z") << text;
}
