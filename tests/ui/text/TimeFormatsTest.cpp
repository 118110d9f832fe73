/*
 * Checks how durations become texts: time left in a long, a short and a countdown form, time left
 * as digits, and time gone by. The formats choose a key by the size of the duration and fill its
 * values into the text. The fixture therefore loads made-up texts in which both the chosen key and
 * the values can be read.
 */
#include "ui/text/TimeFormats.h"

#include "engine/World.h"
#include "ui/text/TextManager.h"

using namespace std::chrono_literals;

class TimeFormatsTest : public testing::Test
{
protected:
    TimeFormatsTest()
    {
        World::Reset();
        TextManager::Texts texts;
        for (const std::string key :
             {"_DaysHours", "_Days", "_Day", "_HoursMins", "_Hours", "_Hour", "_MinsSecs", "_Mins", "_Min", "_Secs"}) {
            // All four values stand in the text, including those that the key doesn't name, to
            // show how the duration was split.
            texts["TX_TIME_Remaining" + key] = key + " <DAYS>d <HOURS>h <MINS>m <SECS>s";
            texts["TX_TIME_RemainingShort" + key] = key + " <DAYS> <HOURS> <MINS> <SECS>";
        }
        for (const std::string key : {"Ages", "Days", "Hours", "Minutes", "Seconds"})
            texts["TX_TIME_Ago_" + key] = key + " <VALUE>";
        TextManager::Load(texts, "en");
    }
};

TEST_F(TimeFormatsTest, ShowsTheLargestUnits)
{
    struct Case {
        std::chrono::milliseconds time;
        const char* text;
        const char* shortText;
    };
    // The second unit is named only if it isn't 0: 48h + 50min has no hours and gives days alone.
    // The short form has the plural even for 1. Fractions are cut, so 60999ms is one minute. A
    // negative time takes the seconds' key, and its parts are negative too.
    for (const Case& expected :
         {Case{51h + 4min, "_DaysHours 2d 3h 4m 0s", "_DaysHours 2 3 4 0"}, Case{48h + 50min, "_Days 2d 0h 50m 0s", "_Days 2 0 50 0"},
          Case{24h + 5min, "_Day 1d 0h 5m 0s", "_Days 1 0 5 0"}, Case{61min, "_HoursMins 0d 1h 1m 0s", "_HoursMins 0 1 1 0"},
          Case{1h + 10s, "_Hour 0d 1h 0m 10s", "_Hours 0 1 0 10"}, Case{2min, "_Mins 0d 0h 2m 0s", "_Mins 0 0 2 0"},
          Case{60999ms, "_Min 0d 0h 1m 0s", "_Mins 0 0 1 0"}, Case{0s, "_Secs 0d 0h 0m 0s", "_Secs 0 0 0 0"},
          Case{-61s, "_Secs 0d 0h -1m -1s", "_Secs 0 0 -1 -1"}}) {
        EXPECT_EQ(FormatTimeLong(expected.time), expected.text);
        EXPECT_EQ(FormatTimeShort(expected.time), expected.shortText);
    }
}

TEST_F(TimeFormatsTest, CountsDownInTheSameWidth)
{
    // The second unit is padded to two digits and stays even at 0, so 24h gives 1 00 with
    // _DaysHours, not _Day.
    for (const auto& [time, text] : {std::pair<std::chrono::seconds, const char*>(24h, "_DaysHours 1 00 0 0"),
                                     {2h + 5min + 9s, "_HoursMins 0 2 05 9"},
                                     {187s, "_MinsSecs 0 0 3 07"},
                                     {7s, "_Secs 0 0 0 7"}})
        EXPECT_EQ(FormatTimeCountdown(time), text);
    // Whole days are dropped: 26h shows as 02.
    EXPECT_EQ(FormatTimeDigitalCountdown(26h + 3min + 4s), "02:03:04");
}

TEST_F(TimeFormatsTest, TellsHowLongAgoItWas)
{
    // From 1825 days on, five times 365, the text for ages is returned with its tag unfilled.
    // Below that, values are rounded down, even under zero: -500ms gives -1.
    for (const auto& [time, text] : {std::pair<std::chrono::milliseconds, const char*>(1825 * 24h, "Ages <VALUE>"),
                                     {1825 * 24h - 1ms, "Days 1824"},
                                     {36h, "Days 1"},
                                     {119min, "Hours 1"},
                                     {60s, "Minutes 1"},
                                     {59900ms, "Seconds 59"},
                                     {-500ms, "Seconds -1"}})
        EXPECT_EQ(FormatTimeAgo(time), text);
    // The key passed along replaces the one for ages, and having no text it shows itself.
    EXPECT_EQ(FormatTimeAgo(2000 * 24h, "TX_LongGone"), "TX_LongGone");
}
