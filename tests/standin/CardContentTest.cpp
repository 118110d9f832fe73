#include "standin/CardContent.h"

#include "engine/Json.h"
#include "tests/support/TemporaryFolder.h"

TEST(CardContentTest, TheSampleHasNoMistakes)
{
    const CardContent content("sample/data");
    EXPECT_EQ(content.FindMistakes(), std::vector<std::string>());
    EXPECT_GT(content.catalogue.GetAll().size(), 200);
}

TEST(CardContentTest, NamesWhereAMistakeIs)
{
    const TemporaryFolder folder;
    const auto write = [&](const char* file, std::string_view text) { Files::ReplaceInCache(folder.path / file, text); };
    write("PerkCards.JSON", R"([
        {"friendlyID": "perkCalm_1_0", "cardType": "perk", "baseID": "perkCalm_1_0", "rank": 1, "levelUpID": "perkClam_1_4",
            "levelUpCost": ["commodityCash"], "buffs": ["buffCalm"], "gachaID": "Perks"},
        {"friendlyID": "perkCalm_1", "cardType": "perk", "baseID": "perkCalm_1_0", "rank": 2, "levelUpReward": ["commodityCash:5"]}
    ])");
    write("Purchase.JSON", R"([{"id": "buy", "items": ["Perks", "perkCalm_1_0"], "costs": []}])");
    write("LocalisedText_en.JSON", R"({"TX_Perk_perkCalm_Name": "Calm"})");
    const std::vector<std::string> mistakes{
        "PerkCards.JSON: perkCalm_1: baseID: from there no chain leads through the beginning of this rank",
        "PerkCards.JSON: perkCalm_1: friendlyID: it isn't made of name, rank and level",
        "PerkCards.JSON: perkCalm_1: levelUpReward: there is no card commodityCash:5",
        "PerkCards.JSON: perkCalm_1: name: there is no text TX_Perk_perkCalm_Desc",
        "PerkCards.JSON: perkCalm_1_0: buffs: there is no buff buffCalm",
        "PerkCards.JSON: perkCalm_1_0: gachaID: there is no pack Perks",
        "PerkCards.JSON: perkCalm_1_0: levelUpCost: commodityCash is no amount",
        "PerkCards.JSON: perkCalm_1_0: levelUpID: there is no perk perkClam_1_4",
        "PerkCards.JSON: perkCalm_1_0: name: there is no text TX_Perk_perkCalm_Desc",
        "Purchase.JSON: buy: items: there is no card Perks",
    };
    EXPECT_EQ(CardContent(folder.path).FindMistakes(), mistakes);

    write("PerkCards.JSON", R"([{"friendlyID": "perkCalm_1_0", "levelUpId": "perkCalm_1_4"}])");
    EXPECT_THROW(CardContent(folder.path), JsonError) << "No perk has such a field.";
}

TEST(CardContentTest, NamesMistakesInEnemies)
{
    const TemporaryFolder folder;
    const auto write = [&](const char* file, std::string_view text) { Files::ReplaceInCache(folder.path / file, text); };
    write("CharacterSkins.JSON", R"([{"friendlyID": "calm"}])");
    write("EnemyDefsNew.JSON", R"([
        {"friendlyID": "TOKENS", "baseAssetInfo": ["any:$HEAD:calm"]},
        {"friendlyID": "guard", "baseAssetInfo": ["SK:$HEAD+clam", "calm"], "variantDecorators": ["snow:$HEAD", "rain:cape"]}
    ])");
    write("EnemyDecks.JSON", R"([{"deckSetID": "yard", "decks": ["deck:a", "enemy:gaurd|WEP:none", "enmy:guard", "enemy:guard"]}])");
    std::vector<std::string> mistakes = CardContent(folder.path).FindMistakes();
    std::erase_if(mistakes, [](const std::string& line) { return line.starts_with("CharacterSkins.JSON"); });
    const std::vector<std::string> expected{
        "EnemyDecks.JSON: yard: decks: enmy:guard is neither a deck nor an enemy",
        "EnemyDecks.JSON: yard: decks: there is no enemy gaurd",
        "EnemyDecks.JSON: yard: decks: there is no weapon none",
        "EnemyDefsNew.JSON: guard: baseAssetInfo: nobody makes calm",
        "EnemyDefsNew.JSON: guard: baseAssetInfo: there is no skin clam",
        "EnemyDefsNew.JSON: guard: variantDecorators: there is no skin cape",
    };
    EXPECT_EQ(std::erase_if(mistakes, [](const std::string& line) { return line.find(": all: ") != line.npos; }), 9)
        << "The figures that the game needs";
    EXPECT_EQ(mistakes, expected);
}
