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
    for (const Case& expected :
         {Case{"en-US", "-1,234,567", "1,234.5"}, Case{"de-DE", "-1.234.567", "1.234,5"}, Case{"es-ES", "-1.234.567", "1.234,5"},
          Case{"ar-EG", "\u200E-1,234,567", "1,234.5"}, Case{"xx", "-1,234,567", "1,234.5"}, Case{"", "-1,234,567", "1,234.5"}}) {
        numberCulture = expected.culture;
        EXPECT_EQ(FormatNumber(-1234567), expected.whole) << expected.culture;
        EXPECT_EQ(FormatFPNumber1DP(1234.5f, false), expected.decimal) << expected.culture;
        EXPECT_EQ(FormatFPNumber1DP(1234, true), FormatNumber(1234)) << expected.culture;
    }
}

TEST(NumberFormatsTest, RoundsTheDigitsThatAFloatShows)
{
    World::Reset();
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
}
