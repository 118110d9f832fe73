#include "ui/text/TextManager.h"

#include "engine/Json.h"
#include "engine/World.h"

TEST(TextManagerTest, FindsTextsInTheCurrentLanguage)
{
    World::Reset();
    EXPECT_EQ(TextManager::Msg("TX_TAP"), "TextManager.Msg(\"TX_TAP\") : no language set!");
    TextManager::Load(R"({"de": {"TX_TAP": "Tippen"}, "en": {"TX_TAP": "Tap", "TX_TIMES": "<N> or <N> of <MOST>"}})");
    EXPECT_EQ(TextManager::Msg("TX_TAP"), "Tap");
    EXPECT_EQ(TextManager::Msg("TX_TIMES", {{"<N>", "<N>"}, {"<MOST>", "9"}}), "<N> or <N> of 9");
    TextManager::SetLanguage("de");
    TextManager::SetLanguage("fr");
    EXPECT_EQ(TextManager::Msg("TX_TAP"), "Tippen");
    EXPECT_EQ(TextManager::Msg("TX_TIMES"), "TX_TIMES");
}

TEST(TextManagerTest, KeepsWhatItHasUntilThereIsBetter)
{
    World::Reset();
    TextManager::Load(R"({"en": {"TX_TAP": "Tap"}})");
    EXPECT_THROW(TextManager::Load(R"({"en": {"TX_TAP": 1}})"), JsonError);
    EXPECT_THROW(TextManager::Load(""), JsonError);
    TextManager::SetLanguage("en");
    EXPECT_EQ(TextManager::Msg("TX_TAP"), "Tap");
    TextManager::Load(R"({"de": {"TX_TAP": "Tippen"}})");
    EXPECT_EQ(TextManager::Msg("TX_TAP"), "Tap") << "Nobody chose the other language yet.";
}
