/*
 * Checks how the culture in gameCulture steers the capitals, the comparison and the sort keys of
 * texts. The tests reset the world, then change the culture between calls and ask again, so a
 * result mustn't be kept from the culture before. The last test ties the sort keys to the
 * comparison, pair by pair.
 */
#include "ui/text/GameCulture.h"

#include "engine/World.h"

TEST(GameCultureTest, WritesCapitalsAsTheCultureDoes)
{
    World::Reset();
    EXPECT_EQ(ToUpperForGameCulture("title é"), "TITLE É");
    gameCulture = "tr-TR";
    EXPECT_EQ(ToUpperForGameCulture("title"), "TİTLE");
}

TEST(GameCultureTest, ComparesTextsAsTheCultureDoes)
{
    World::Reset();
    // White space at the start doesn't count, and U+3000, the ideographic space, is white space
    // too.
    EXPECT_EQ(CompareStringsForGameCulture(" \u3000name", "name"), 0);
    EXPECT_LT(CompareStringsForGameCulture("apple", "Banana"), 0) << "Capitals don't come first.";
    EXPECT_LT(CompareStringsForGameCulture("ö", "z"), 0);
    gameCulture = "sv-SE";
    EXPECT_GT(CompareStringsForGameCulture("ö", "z"), 0);
    gameCulture = "xx";
    EXPECT_LT(CompareStringsForGameCulture("ö", "z"), 0);
}

TEST(GameCultureTest, SortKeysHaveTheOrderOfTheirTexts)
{
    World::Reset();
    // The two long texts differ only behind 300 equal letters, so a key cut short would make them
    // equal.
    const std::vector<std::string> texts{
        "", " apple", "apple", "Apple", "Banana", "ö", "z", "日本", std::string(300, 'b'), std::string(300, 'b') + "c"};
    const auto sign = [](int order) { return (order > 0) - (order < 0); };
    for (const char* culture : {"en-US", "sv-SE"}) {
        gameCulture = culture;
        for (const std::string& a : texts)
            for (const std::string& b : texts)
                EXPECT_EQ(sign(GetSortKeyForGameCulture(a).compare(GetSortKeyForGameCulture(b))), sign(CompareStringsForGameCulture(a, b)))
                    << culture << ": " << a << ", " << b;
    }
}
