/*
 * Checks how a card, or the promise of one written as text, is turned into what the player sees:
 * kind, name, rarity, pictures, count and progress. It also checks which card he owns now stands
 * for one seen earlier. The first test goes through the sample catalogue with one promise per
 * case. The other two define small chains of perks, put them to use and then add and remove cards,
 * because progress and the search depend on what is owned at that moment.
 */
#include "frontend/cards/CardLook.h"

#include "cards/CardDefinitionManager.h"
#include "cards/FriendlyIDData.h"
#include "cards/kinds/BulletSkinCardDefinition.h"
#include "cards/kinds/PerkCardDefinition.h"
#include "engine/World.h"
#include "player/MetaCard.h"
#include "standin/CardContent.h"
#include "tests/support/CardsTest.h"
#include "ui/text/TextManager.h"

namespace
{

using Kind = CardLook::Kind;

TEST(CardLookTest, TellsWhatEachKindLooksLike)
{
    // This test has no fixture, so it resets the world and sets catalogue and texts itself, before
    // the first look is taken.
    World::Reset();
    CardDefinitionManager::SetCatalogue(std::move(CardContent("sample/data").catalogue));
    TextManager::Init();
    TextManager::Append(TextManager::Texts{{"TX_MINICARD_Count", "x<VALUE>"}, {"TX_MINICARD_CommodityCount", "+<VALUE>"}});

    struct Case {
        const char* promise;
        Kind kind;
        const char* name;
        const char* kindText;
        CardRarity rarity;
        const char* picture;
        const char* largePicture;
        const char* count;
    };
    // For cards the number after the colon counts those beyond the first: ":2" gives "x3", and no
    // number gives "x1". For commodities it is the amount itself, so 1250 stays 1250. An ID that
    // isn't in the catalogue and an empty one both give Unknown instead of failing.
    for (const Case& expected : std::initializer_list<Case>{
             {"perkHunter_2_0:2", Kind::Perk, "TX_Perk_perkHunter_Name", "TX_FULLSCREENCARD_Type_Perk", CardRarity::Rare, "Hunter",
              "Hunter", "x3"},
             {"squadMila_1_0", Kind::Squad, "TX_Squad_squadMila_Name", "TX_FULLSCREENCARD_Type_Squad", CardRarity::Common, "Mila", "Mila",
              "x1"},
             {"wpnskinWalnut", Kind::WeaponSkin, "TX_WeaponSkinName_wpnskinWalnut", "TX_FULLSCREENCARD_Type_WeaponSkin", CardRarity::Rare,
              "Walnut_UI", "Walnut_UI", "x1"},
             {"commodityCash:1250", Kind::Commodity, "TX_commodityCash", "1,250", CardRarity::Common, "Cash", "Cash", "1250"},
             {"commoditySlowMo:3", Kind::Commodity, "", "x3", CardRarity::Common, "", "", "3"},
             {"boostPerk0_1", Kind::Other, "", "", CardRarity::Common, "", "", "x1"},
             {"perkUnheardOf_1_0", Kind::Unknown, "", "", CardRarity::Common, "", "", "x1"},
             {"", Kind::Unknown, "", "", CardRarity::Common, "", "", "x1"},
         }) {
        const CardLook look = CardLook::Of(FriendlyIDData(expected.promise));
        EXPECT_EQ(look.kind, expected.kind) << expected.promise;
        EXPECT_EQ(look.kindText, expected.kindText) << expected.promise;
        EXPECT_EQ(look.rarity, expected.rarity) << expected.promise;
        // Just the end of the path is compared. An empty expectation therefore matches any picture
        // and checks nothing.
        EXPECT_TRUE(look.picture.ends_with(expected.picture)) << expected.promise << ": " << look.picture;
        EXPECT_TRUE(look.largePicture.ends_with(expected.largePicture)) << expected.promise << ": " << look.largePicture;
        EXPECT_EQ(look.GetCountText(), expected.count) << expected.promise;
        // An empty name in a case means that the name isn't checked, not that it has to be empty.
        if (*expected.name)
            EXPECT_EQ(look.name, expected.name);
        // A look has a card unless its kind is Unknown; even Other, as for boostPerk0_1, has one.
        EXPECT_EQ(look.card != nullptr, look.kind != Kind::Unknown) << expected.promise;
    }

    // A promise of any card of a rarity has a count that is a text, so a range such as "2-4" is
    // shown as it is.
    const CardLook any = CardLook::Of(FriendlyIDData(CardRarity::Epic, "2-4"));
    EXPECT_EQ(any.kind, Kind::AnyOfRarity);
    EXPECT_EQ(any.rarity, CardRarity::Epic);
    EXPECT_EQ(any.GetCountText(), "x2-4");
    // A null card is allowed and gives Unknown.
    EXPECT_EQ(CardLook::Of(SharedCard()).kind, Kind::Unknown);
    EXPECT_EQ(CardLook::Of(std::make_shared<const MetaCard>(MetaCard{.fID = "wpnskinWalnut:2"})).kind, Kind::WeaponSkin);
}

using FindCardAgainTest = CardsTest;
using CardPromiseTest = CardsTest;

TEST_F(CardPromiseTest, TellsOfACardThatHeHasHowFarHeHasCome)
{
    // The chain runs from 1_0 over 1_2 to rank 2 with 2_0 and 2_4. The last step of each rank sets
    // its highest level: 2 for rank 1 and 4 for rank 2.
    Define<PerkCardDefinition>(R"([
        {"friendlyID": "perkCalm_1_0", "cardType": "perk", "baseID": "perkCalm_1_0", "rank": 1, "unlockRank": 1, "levelUpID": "perkCalm_1_2"},
        {"friendlyID": "perkCalm_1_2", "cardType": "perk", "baseID": "perkCalm_1_0", "rank": 1, "level": 2, "levelUpID": "perkCalm_2_0",
         "levelUpCost": ["commodityCash:100"]},
        {"friendlyID": "perkCalm_2_0", "cardType": "perk", "baseID": "perkCalm_1_0", "rank": 2, "levelUpID": "perkCalm_2_4"},
        {"friendlyID": "perkCalm_2_4", "cardType": "perk", "baseID": "perkCalm_1_0", "rank": 2, "level": 4}
    ])");
    // Definitions take part only once this is called, so it comes after the last Define and before
    // any card is owned.
    UseDefinitions();
    const auto describe = [] {
        // The look is taken anew with each call, as it reflects what is owned at that time. The
        // promise stays the same, so the count is 2 throughout.
        const CardLook look = CardLook::Of(FriendlyIDData("perkCalm_1_0:1"));
        return fmt::format("{}/{} at {}, {} more", look.progress.level, look.progress.maxLevel, look.progress.rank, look.count);
    };
    // Without the card the level is 0, measured against the rank that the promise names.
    EXPECT_EQ(describe(), "0/2 at 1, 2 more");
    Own("perkCalm_1_0", 2);
    EXPECT_EQ(describe(), "2/2 at 1, 2 more");
    // The card of rank 1 goes before that of rank 2 comes. The promise still names perkCalm_1_0,
    // yet progress follows the owned card of the same chain: rank 2, level 1 of 4.
    Lose("perkCalm_1_0");
    Own("perkCalm_2_0", 1);
    EXPECT_EQ(describe(), "1/4 at 2, 2 more");
}

TEST_F(FindCardAgainTest, OnlyStepsOfAChainTakeEachOthersPlace)
{
    // Both Calm perks share a baseID, which makes them steps of one chain. Hunter has another, and
    // the skins below have none at all.
    Define<PerkCardDefinition>(R"([
        {"friendlyID": "perkCalm_1_0", "cardType": "perk", "baseID": "perkCalm_1_0", "levelUpID": "perkCalm_2_0"},
        {"friendlyID": "perkCalm_2_0", "cardType": "perk", "baseID": "perkCalm_1_0"},
        {"friendlyID": "perkHunter_1_0", "cardType": "perk", "baseID": "perkHunter_1_0"}
    ])");
    Define<BulletSkinCardDefinition>(R"([
        {"friendlyID": "bltskin_Frost", "cardType": "bltskin"},
        {"friendlyID": "bltskin_Fire", "cardType": "bltskin"}
    ])");
    UseDefinitions();
    // Hunter is owned throughout, as a perk that must not be taken for Calm merely because it is
    // of the same type.
    Own("perkHunter_1_0");
    const SharedCard perk = Own("perkCalm_1_0");
    const SharedCard skin = Own("bltskin_Frost");
    const SharedCard newer = Own("bltskin_Frost", 2);
    // The search goes by what the card is, not by the object handed in: the older Frost leads to
    // the newer one.
    EXPECT_EQ(FindCardAgain(skin), newer);

    for (const char* gone : {"perkCalm_1_0", "bltskin_Frost"})
        Lose(gone);
    const SharedCard next = Own("perkCalm_2_0");
    Own("bltskin_Fire");
    // The perk's own ID is gone, but the next step has the same baseID and takes its place.
    EXPECT_EQ(FindCardAgain(perk), next);
    // Fire is owned, but two skins without a baseID are not a chain: a missing baseID must not
    // count as an equal one, so nothing is found.
    EXPECT_FALSE(FindCardAgain(skin));
}

} // namespace
