/*
 * Checks how server times are kept, converted, read and written. The clock test sets a server time
 * and lets simulated seconds pass, while the others compare single values against dates built by
 * At(). World, the clock and the time zone are shared by the whole process, so a test that depends
 * on them sets them first.
 */
#include "server/ServerTime.h"

#include "engine/Json.h"
#include "engine/Time.h"
#include "engine/World.h"
#include "server/ServerClock.h"

using namespace std::chrono;

namespace
{

// The result is dereferenced unchecked, so the day must be readable and the hour within 0 to 23.
DateTime At(const char* day, int hour, int minute = 0)
{
    return SafeExtractServerTime(day, hour)->Time() + minutes(minute);
}

} // namespace

TEST(ServerTimeTest, TheClockGoesOnFromWhatTheServerToldLast)
{
    World::Reset();
    EXPECT_EQ(ServerClock::GetServerTime(), At("2020-1-1", 0)) << "the device's time";
    ServerClock::SetServerTime(At("2024-3-1", 10));
    // 90 seconds after 10:00:00 it is 10:01:30, from which the spans below follow: 90 seconds back
    // to 10:00, 58:30 on to 11:00.
    World::Frame(90);
    EXPECT_EQ(ServerClock::GetServerTime(), At("2024-3-1", 10, 1) + seconds(30));
    Time::unixStart += 3'600'000;
    EXPECT_EQ(ServerClock::GetServerTime(), At("2024-3-1", 10, 1) + seconds(30)) << "The player has set the device's clock.";

    const ServerTime start(At("2024-3-1", 10));
    const ServerTime end(At("2024-3-1", 11));
    EXPECT_EQ(start.SpanFromServer(), seconds(90));
    EXPECT_EQ(end.SpanToServer(), minutes(58) + seconds(30));
    EXPECT_EQ(start.AbsSpanFromServer(), -start.SpanToServer());
    EXPECT_TRUE(start.IsInThePast());
    EXPECT_TRUE(end.IsInTheFuture());
    EXPECT_TRUE(ServerTime(ServerClock::GetServerTime()).IsInThePast()) << "now";
}

TEST(ServerTimeTest, KnowsTheTimeOfDayWhereTheDeviceIs)
{
    // In this notation a positive offset lies west, so local time is 5:30 behind: 02:00 on 1 March
    // becomes 20:30 on 29 February.
    setenv("TZ", "Somewhere5:30", 1); // West of Greenwich.
    tzset();
    EXPECT_EQ(ServerTime(At("2024-3-1", 2)).LocalTime(), At("2024-2-29", 20, 30));
    // The empty time isn't shifted by the zone.
    EXPECT_EQ(ServerTime().LocalTime(), ServerTime().Time());
    setenv("TZ", "UTC", 1); // As in all other tests.
    tzset();
}

TEST(ServerTimeTest, ReadsWhatTheServerWrites)
{
    const ServerTime summer(At("2017-7-14", 2, 40));
    // The text counts nanoseconds and the number seconds, yet both give the same moment. The other
    // four read as the empty time.
    const auto times = FromJson<std::vector<ServerTime>>(R"(["1500000000000000000", 1500000000, 0, "", "Empty", null])");
    EXPECT_EQ(times, (std::vector{summer, summer, ServerTime(), ServerTime(), ServerTime(), ServerTime()}));
    EXPECT_EQ(ServerTime().Time(), At("1-1-1", 0));
    EXPECT_EQ(FromJson<std::vector<ServerTime>>(ToJson(times)), times);
    // 64 bits of nanoseconds reach about 292 years either way from 1970, so these years need
    // another form to survive the round trip.
    const std::vector farAway{ServerTime(At("1-1-2", 0)), ServerTime(At("9999-12-31", 23))};
    EXPECT_EQ(FromJson<std::vector<ServerTime>>(ToJson(farAway)), farAway) << "too far for nanoseconds";
    EXPECT_THROW(ServerTime::FromText("14 July"), std::invalid_argument);
    // The second value is the summer time in milliseconds; taken as seconds it lies tens of
    // thousands of years ahead.
    for (const std::int64_t wrong : {std::numeric_limits<std::int64_t>::max(), std::int64_t(1'500'000'000'000), std::int64_t(-1) << 40})
        EXPECT_THROW(ServerTime::FromSeconds(wrong), std::invalid_argument) << wrong;
}

TEST(ServerTimeTest, ReadsDays)
{
    EXPECT_EQ(SafeExtractServerTime("29/2/2024", 23, '/', true), ServerTime(At("2024-02-29", 23)));
    EXPECT_EQ(SafeExtractServerTime("2024-3-1-and more", 0), ServerTime(At("2024-3-1", 0)));
    // 257 would become 1 in eight bits, and 67560 would become 2024 in sixteen, so the range has
    // to be checked before narrowing.
    for (const char* wrong : {"", "2024", "2024-3", "2024-3-", "2024-3-x", "2023-2-29", "2024-13-1", "2024-257-1", "2024-3-257", "0-1-1",
                              "67560-3-1", "2024--3-1"})
        EXPECT_EQ(SafeExtractServerTime(wrong, 0), std::nullopt) << wrong;
    EXPECT_EQ(SafeExtractServerTime("2024-3-1", 24), std::nullopt);
    EXPECT_EQ(SafeExtractServerTime("2024-3-1", -1), std::nullopt);
}

TEST(ServerTimeTest, WritesTimesForAnalytics)
{
    // Midnight is written as hour 00, noon as 12, and 13 becomes 01.
    EXPECT_EQ(ServerTime(At("2020-1-5", 0, 7)).SendString(), "2020-01-05 00:07 AM");
    EXPECT_EQ(ServerTime(At("2020-1-5", 12, 30)).SendString(), "2020-01-05 12:30 PM");
    EXPECT_EQ(ServerTime(At("2020-1-5", 13, 5)).SendString(), "2020-01-05 01:05 PM");
}
