/*
 * Runs the checker for card data over the sample and over small folders with planted mistakes, and
 * compares its findings as lines of text. A line names the file, often the line in it, then the
 * card, the field and what is wrong. The planted files also hold correct entries, which must not
 * be reported. Where a small folder causes findings that a test isn't about, these are removed
 * before the comparison.
 */
#include "standin/CardContent.h"

#include "engine/Json.h"
#include "tests/support/Mistakes.h"
#include "tests/support/TemporaryFolder.h"

TEST(CardContentTest, TheSampleHasNoMistakes)
{
    const CardContent content("sample/data");
    EXPECT_EQ(content.FindMistakes(), std::vector<std::string>());
    // A folder that wasn't read would have no mistakes either; the size shows that there was
    // something to check.
    EXPECT_GT(content.catalogue.GetAll().size(), 200);
}

TEST(CardContentTest, NamesWhereAMistakeIs)
{
    const TemporaryFolder folder;
    const auto write = [&](const char* file, std::string_view text) { Files::ReplaceInCache(folder.path / file, text); };
    write("PerkCards.JSON", R"([
        {"friendlyID": "perkCalm_1_0", "cardType": "perk", "baseID": "perkCalm_1_0", "rank": 1, "levelUpID": "perkClam_1_4",
            "levelUpCost": ["commodityCash"], "buffs": ["buffCalm"], "gachaID": "Perks", "cardIcon": "cards/Calm"},
        {"friendlyID": "perkCalm_1", "cardType": "perk", "baseID": "perkCalm_1_0", "rank": 2, "levelUpReward": ["commodityCash:5"]}
    ])");
    // The second item exists, so just Perks may be reported.
    write("Purchase.JSON", R"([{"id": "buy", "items": ["Perks", "perkCalm_1_0"], "costs": []}])");
    // The perk has its name but no description, which is why the missing text is
    // TX_Perk_perkCalm_Desc and not the name.
    write("LocalisedText_en.JSON", R"({"TX_Perk_perkCalm_Name": "Calm", "TX_LOADOUT_Mode_all": "All",
        "TX_MISSION_Coast_Location": "Coast", "TX_MISSION_Coast_hills_1_Name": "Hills"})");
    // The first condition lacks its closing bracket. The second is reported three times: for
    // missing brackets, for holding from the start and for the unknown `kills`.
    write("Campaign.JSON", R"([{"regionID": "Coast", "rifleMissions": "hills", "unlockCriteria": "(missionhills_1>=1"},
        {"regionID": "Cove", "unlockCriteria": "heroLevel>=2&&kills>=1"}])");
    // The superfluous comma is on the second line, and that is the line the report must name.
    write("RegionISL.JSON", "[\n{\"name\": 1,}]");
    // Of the two texts for failing, TX_Perk_perkCalm_Name exists, so TX_Escaped alone is missing.
    // Likewise `Type:rifle` is accepted and wpartBow_1 is not.
    write(
        "Coast.JSON",
        R"-([{"UID": "hills", "missionID": "1", "missionScene": "Hill", "missionAmbience": "Amb/Hil", "objective1": "enemyKills>=5&&time<=60",
        "objective1Fail": "exit>=1", "objective1FailText": "exit:TX_Escaped|playerSniped:TX_Perk_perkCalm_Name",
        "recWeaponSpec6": ["Type:rifle", "Damage:wpartBow_1:3"], "prevMissions": ["hills:7"]}])-");
    const std::vector<std::string> mistakes{
        "Campaign.JSON:1: Coast: mapPrefabAsset: without its model, the map has no places for its missions",
        "Campaign.JSON:1: Coast: unlockCriteria: Mis-matched parentheses in expression",
        "Campaign.JSON:2: Cove: name: there is no text TX_MISSION_Cove_Location",
        "Campaign.JSON:2: Cove: regionID: there is no file Cove.JSON",
        "Campaign.JSON:2: Cove: unlockCriteria: heroLevel>=2&&kills>=1 holds before anything is done",
        "Campaign.JSON:2: Cove: unlockCriteria: there is no card or mission kills",
        "Campaign.JSON:2: the comparisons in heroLevel>=2&&kills>=1 need brackets",
        "Coast.JSON:1: hills 1: missionAmbience: there is no sound Amb/Hil",
        "Coast.JSON:1: hills 1: missionScene: there is no level Hill",
        "Coast.JSON:1: hills 1: name: there is no text TX_Escaped",
        "Coast.JSON:1: hills 1: objective1: enemyKills>=5&&time<=60 holds before anything is done",
        "Coast.JSON:1: hills 1: prevMissions: there is no mission hills:7",
        "Coast.JSON:1: hills 1: recWeaponSpec6: there is no part wpartBow_1",
        "Coast.JSON: sc_sn1: scenarioAsset: there is no file Missions/Coast/sc_sn1.json",
        "Coast.JSON:1: the comparisons in enemyKills>=5&&time<=60 need brackets",
        "PerkCards.JSON:4: perkCalm_1: baseID: from there no chain leads through the beginning of this rank",
        "PerkCards.JSON:4: perkCalm_1: friendlyID: it isn't made of name, rank and level",
        "PerkCards.JSON:4: perkCalm_1: levelUpReward: there is no card commodityCash",
        "PerkCards.JSON:4: perkCalm_1: name: there is no text TX_Perk_perkCalm_Desc",
        "PerkCards.JSON:2: perkCalm_1_0: buffs: there is no buff buffCalm",
        "PerkCards.JSON:2: perkCalm_1_0: cardIcon: there is no asset cards/Calm.json",
        "PerkCards.JSON:2: perkCalm_1_0: gachaID: there is no pack Perks",
        "PerkCards.JSON:2: perkCalm_1_0: levelUpCost: commodityCash is no amount",
        "PerkCards.JSON:2: perkCalm_1_0: levelUpID: there is no perk perkClam_1_4",
        "PerkCards.JSON:2: perkCalm_1_0: name: there is no text TX_Perk_perkCalm_Desc",
        "Purchase.JSON:1: buy: items: there is no card Perks",
        "RegionISL.JSON:2: [0].name: The JSON document has an improper structure: missing or superfluous commas, braces, missing keys, "
        "etc.",
    };
    // A file that can't be parsed gives a line of its own here, and the other files are still
    // checked.
    EXPECT_EQ(FindMistakes(folder.path), mistakes);

    write("PerkCards.JSON", R"([{"friendlyID": "perkCalm_1_0", "levelUpId": "perkCalm_1_4"}])");
    EXPECT_THROW(CardContent(folder.path), JsonError) << "No perk has such a field.";
}

TEST(CardContentTest, AnEventNamesItsBoosterByTheChain)
{
    const TemporaryFolder folder;
    Files::ReplaceInCache(folder.path / "PerkCards.JSON",
                          R"([{"friendlyID": "perkCalm_1_0", "cardType": "perk", "baseID": "perkCalm_1_0"}])");
    // A booster is named by the chain, without rank and level. "perkCalm" fits the perk above,
    // while "perkCalm_1_0" is one step of it and is refused.
    Files::ReplaceInCache(folder.path / "LBEvents.JSON", R"([{"Code": "chain", "pointBoosterGear": "perkCalm"},
                                                             {"Code": "step", "pointBoosterGear": "perkCalm_1_0"}])");
    std::vector<std::string> mistakes = FindMistakes(folder.path);
    // So small a folder lacks much else; what remains are the lines about this field.
    std::erase_if(mistakes, [](const std::string& line) { return line.find("pointBoosterGear") == line.npos; });
    EXPECT_EQ(mistakes, std::vector<std::string>{"LBEvents.JSON:2: step: pointBoosterGear: there is no chain of cards perkCalm_1_0"});
}

TEST(CardContentTest, NamesMistakesInEnemies)
{
    const TemporaryFolder folder;
    const auto write = [&](const char* file, std::string_view text) { Files::ReplaceInCache(folder.path / file, text); };
    write("CharacterSkins.JSON", R"([{"friendlyID": "calm"}])");
    // TOKENS defines $HEAD as the skin calm, so `SK:$HEAD+clam` has one good part and one misspelt
    // one. The bare "calm" names an existing skin but lacks the prefix, and is reported
    // differently.
    write("EnemyDefsNew.JSON", R"([
        {"friendlyID": "TOKENS", "baseAssetInfo": ["any:$HEAD:calm"]},
        {"friendlyID": "guard", "baseAssetInfo": ["SK:$HEAD+clam", "calm"], "variantDecorators": ["snow:$HEAD", "rain:cape"]}
    ])");
    // The first and last entries are right. The second has two mistakes, the enemy and its weapon,
    // and gives two lines.
    write("EnemyDecks.JSON", R"([{"deckSetID": "yard", "decks": ["deck:a", "enemy:gaurd|WEP:none", "enmy:guard", "enemy:guard"]}])");
    std::vector<std::string> mistakes = FindMistakes(folder.path);
    std::erase_if(mistakes, [](const std::string& line) { return line.starts_with("CharacterSkins.JSON"); });
    const std::vector<std::string> expected{
        "EnemyDecks.JSON:1: yard: decks: enmy:guard is neither a deck nor an enemy",
        "EnemyDecks.JSON:1: yard: decks: there is no enemy gaurd",
        "EnemyDecks.JSON:1: yard: decks: there is no weapon none",
        "EnemyDefsNew.JSON: guard: baseAssetInfo: nobody makes calm",
        "EnemyDefsNew.JSON: guard: baseAssetInfo: there is no skin clam",
        "EnemyDefsNew.JSON: guard: variantDecorators: there is no skin cape",
    };
    // erase_if returns how many lines it has removed, so this counts them and clears them away at
    // once. It has to run before the comparison below.
    EXPECT_EQ(std::erase_if(mistakes, [](const std::string& line) { return line.find(": all: ") != line.npos; }), 28)
        << "The figures that the game needs";
    EXPECT_EQ(mistakes, expected);
}
