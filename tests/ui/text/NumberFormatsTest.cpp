/*
 * Checks how numbers become text: by culture, by pattern, shortened, rounded and as percentages,
 * along with the server's rounding and bit counting. Separators come from the culture, while the
 * shortened forms and one of the percentages are filled into texts from TextManager, which those
 * tests load after the reset. FormatFPNumber1DP rounds halves away from zero, ServerRoundToInt
 * rounds them up.
 */
#include "ui/text/NumberFormats.h"

#include "engine/World.h"
#include "ui/text/TextManager.h"

TEST(NumberFormatsTest, FollowsTheCulture)
{
    World::Reset();
    struct Case {
        const char* culture;
        const char* whole;
        const char* decimal;
    };
    // Egyptian Arabic has a left-to-right mark, U+200E, in front of its minus. The unknown culture
    // xx writes as en-US does.
    for (const Case& expected :
         {Case{"en-US", "-1,234,567", "1,234.5"}, Case{"de-DE", "-1.234.567", "1.234,5"}, Case{"es-ES", "-1.234.567", "1.234,5"},
          Case{"ar-EG", "\u200E-1,234,567", "1,234.5"}, Case{"xx", "-1,234,567", "1,234.5"}, Case{"", "-1,234,567", "1,234.5"}}) {
        gameCulture = expected.culture;
        EXPECT_EQ(FormatNumber(-1234567), expected.whole) << expected.culture;
        EXPECT_EQ(FormatFPNumber1DP(1234.5f, false), expected.decimal) << expected.culture;
        // With true a decimal of zero is left out, so a whole number reads the same from both
        // functions.
        EXPECT_EQ(FormatFPNumber1DP(1234, true), FormatNumber(1234)) << expected.culture;
    }
    // A culture passed along goes before gameCulture. Hindi has groups of two digits above the
    // last three.
    EXPECT_EQ(FormatNumber(1234567, "hi-IN"), "12,34,567");
    EXPECT_EQ(FormatNumber(1234567, "en-US-u-va-posix"), "1,234,567");
    // INT64_MIN has no positive counterpart in 64 bits, so its sign can't be taken off by negating
    // it.
    EXPECT_EQ(FormatNumber(INT64_MIN), "-9,223,372,036,854,775,808");
}

TEST(NumberFormatsTest, FollowsPatterns)
{
    World::Reset();
    struct Case {
        float number;
        const char* pattern;
        const char* text;
    };
    // A # drops a zero and a 0 forces one: 3.04 gives 3 with 0.#, and -7.25 gives -007.250 with
    // 000.000. Rounding can carry into a new group, as 999.996 becomes 1,000. What rounds to zero
    // loses its minus.
    for (const Case& expected :
         {Case{1234.5f, "0", "1235"}, Case{0.25f, "0.#", "0.3"}, Case{3.04f, "0.#", "3"}, Case{-0.04f, "0.0", "0.0"},
          Case{999.996f, "##,0.##", "1,000"}, Case{0.996f, "0.##", "1"}, Case{0.005f, "0.##", "0.01"}, Case{0.0049f, "0.##", "0"},
          Case{1e-30f, "0.##", "0"}, Case{1e20f, "##,0.##", "100,000,000,000,000,000,000"}, Case{-7.25f, "000.000", "-007.250"},
          Case{std::numeric_limits<float>::quiet_NaN(), "0", "NaN"}})
        EXPECT_EQ(FormatFPNumber(expected.number, expected.pattern), expected.text) << expected.number;
    EXPECT_EQ(FormatFPNumber2DP(10.5f, true) + " " + FormatFPNumber2DP(10.5f, false), "10.5 10.50");
    // The width counts digits alone, so the minus comes on top of the four. A longer number isn't
    // cut.
    EXPECT_EQ(FormatNumberPadded(-42, 4) + " " + FormatNumberPadded(12345, 4), "-0042 12345");
}

TEST(NumberFormatsTest, ShortensLargeNumbers)
{
    World::Reset();
    // A unit needs two texts, as the fraction is dropped from 100 on: 99.9K, but 100K.
    TextManager::Load(R"({"en": {"MINIMALNUMBER_Thousands": "<WHOLE>.<FRACTION>K", "MINIMALNUMBER_Thousands_NoFraction": "<WHOLE>K",
                                 "MINIMALNUMBER_Millions": "<WHOLE>.<FRACTION>M", "MINIMALNUMBER_Millions_NoFraction": "<WHOLE>M"}})");
    // Digits are cut, not rounded: 1999 gives 1.9K, and 999,999 stays at 999K instead of becoming
    // 1000K.
    for (const auto& [number, text] : {std::pair(999, "999"),
                                       {-999, "-999"},
                                       {1000, "1.0K"},
                                       {-1999, "-1.9K"},
                                       {99'999, "99.9K"},
                                       {100'000, "100K"},
                                       {999'999, "999K"},
                                       {1'000'000, "1.0M"},
                                       {99'999'999, "99.9M"},
                                       {123'456'789, "123M"}})
        EXPECT_EQ(FormatNumberToMinimal(number), text);
    EXPECT_EQ(FormatNumberToMinimal(5'000'000'000), "5000M");
}

TEST(NumberFormatsTest, RoundsTheDigitsThatAFloatShows)
{
    World::Reset();
    // 1.15f is stored as slightly less than 1.15, yet gives 1.2, because the digits that it shows
    // are rounded and not the stored value.
    for (const auto& [number, text] : {std::pair(0.25f, "0.3"),
                                       {-0.25f, "-0.3"},
                                       {1.15f, "1.2"},
                                       {0.04f, "0"},
                                       {-0.04f, "0"},
                                       {10, "10"},
                                       {2.5f, "2.5"},
                                       {2e7f, "20,000,000"}})
        EXPECT_EQ(FormatFPNumber1DP(number, true), text) << number;
    EXPECT_EQ(FormatFPNumber1DP(2, false), "2.0");
}

TEST(NumberFormatsTest, WritesPercentages)
{
    World::Reset();
    TextManager::Load(R"({"en": {"TX_UNITSVALUE_Percent": "<VALUE>%"}})");
    EXPECT_EQ(FormatNumberAsPercentage(1045), "1,045%");
    // This function takes a share, unlike the one above, whose 1045 is a percentage already. The
    // culture places the sign: behind a no-break space in German, in front in Turkish.
    for (const auto& [culture, text] : {std::pair("en-US", "13%"), {"de-DE", "13\u00A0%"}, {"tr-TR", "%12"}}) {
        gameCulture = culture;
        EXPECT_EQ(FormatFPNumberPercentForGameCulture(0.125f), text);
    }
}

TEST(NumberFormatsTest, RoundsAndCountsAsTheServer)
{
    // 0.49999997f is the largest float below a half. Adding 0.5 to it as a float gives 1, so
    // rounding by the floor of that sum would fail here.
    for (const auto& [number, rounded] : {std::pair(2.5f, 3), {-2.5f, -2}, {-2.6f, -3}, {0.49999997f, 0}})
        EXPECT_EQ(ServerRoundToInt(number), rounded) << number;
    // The widest value decides: 5 is 101 in binary and takes 3 bits, 2 takes fewer.
    EXPECT_EQ(CountBitWidth(std::array{5u, 2u}), 3);
    EXPECT_EQ(CountBitWidth(std::array{1u << 31}), 32);
    EXPECT_EQ(CountBitWidth({}), 0);
}
