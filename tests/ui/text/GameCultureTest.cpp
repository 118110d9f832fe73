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
    EXPECT_EQ(CompareStringsForGameCulture(" \u3000name", "name"), 0);
    EXPECT_LT(CompareStringsForGameCulture("apple", "Banana"), 0) << "Capitals don't come first.";
    EXPECT_LT(CompareStringsForGameCulture("ö", "z"), 0);
    gameCulture = "sv-SE";
    EXPECT_GT(CompareStringsForGameCulture("ö", "z"), 0);
    gameCulture = "xx";
    EXPECT_LT(CompareStringsForGameCulture("ö", "z"), 0);
}
