/*
 * Checks how a friendly id in text form is split into an exclusive mark, a card id and an amount,
 * and how a text for a custom card is decoded. The parse looks ids up in the catalogue that the
 * first test installs, so the same suffix means different things for a weapon, a perk and a
 * commodity.
 */
#include "cards/FriendlyIDData.h"

#include "cards/CardDefinitionManager.h"
#include "engine/World.h"

TEST(FriendlyIDDataTest, ReadsWhatRewardsPromise)
{
    World::Reset();
    CardCatalogue catalogue;
    // The kinds matter as much as the ids: they decide below whether a number is read as
    // duplicates or kept as text.
    for (const auto& [id, kind] : std::initializer_list<std::pair<const char*, const char*>>{
             {"weaponRifle", "weapon"}, {"perkCalm_1", "perk"}, {"commodityCash", "commodity"}}) {
        CardDefinition definition;
        definition.friendlyID = id;
        definition.cardType = kind;
        catalogue.Add(definition);
    }
    CardDefinitionManager::SetCatalogue(std::move(catalogue));

    struct Case {
        const char* text;
        bool isExclusive;
        const char* cardID;
        std::int64_t count;
        std::int64_t duplicates;
        const char* countAsString;
    };
    // For a weapon the number tells the duplicates, and the card itself comes on top: 3 gives a
    // count of 4. A perk's range and a commodity's amount stay text, with a count of -1. A
    // commodity and an unknown id keep the whole text as cardID.
    for (const Case& expected : std::initializer_list<Case>{
             {"weaponRifle:3", false, "weaponRifle", 4, 3, ""},
             {"E:weaponRifle:0", true, "weaponRifle", 1, 0, ""},
             {"E:weaponRifle", true, "weaponRifle", 1, 0, ""},
             {"perkCalm_1:2-4", false, "perkCalm_1", -1, 0, "2-4"},
             {"commodityCash:100", false, "commodityCash:100", -1, 0, "100"},
             {"unheardOf:3", false, "unheardOf:3", 1, 0, ""},
             {"", false, "", 1, 0, ""},
         }) {
        const FriendlyIDData data(expected.text);
        EXPECT_TRUE(data.isGuaranteed);
        EXPECT_EQ(data.isExclusive, expected.isExclusive) << expected.text;
        EXPECT_EQ(data.cardID, expected.cardID);
        EXPECT_EQ(data.cardCount, expected.count) << expected.text;
        EXPECT_EQ(data.cardDuplicates, expected.duplicates) << expected.text;
        EXPECT_EQ(data.cardCountAsString, expected.countAsString);
    }
    EXPECT_EQ(FriendlyIDData("commodityCash:100").GetCommodityValue()->value, 100);
    EXPECT_EQ(FriendlyIDData("commodityCash:100").GetCommodityValue()->commodity, "commodityCash");
    // No amount, an amount that isn't a number, and a card that isn't a commodity.
    for (const char* other : {"commodityCash", "commodityCash:much", "weaponRifle:3"})
        EXPECT_FALSE(FriendlyIDData(other).GetCommodityValue()) << other;
}

TEST(FriendlyIDDataTest, DecodesCustomCards)
{
    const std::optional<FriendlyIDData> epic = FriendlyIDData::DecodeCustomCard("CardRarity:Epic:2");
    ASSERT_TRUE(epic);
    EXPECT_EQ(epic->cardType, FriendlyIDData::CardType::Rarity);
    EXPECT_EQ(epic->cardRarity, CardRarity::Epic);
    EXPECT_EQ(epic->cardCountAsString, "2");
    EXPECT_EQ(FriendlyIDData::DecodeCustomCard("CardFID:E:weaponRifle")->cardID, "weaponRifle");
    // Fails for a missing prefix, an unknown rarity, and one part too few or too many.
    for (const char* other : {"", "weaponRifle", "CardRarity:Mythical:2", "CardRarity:Epic", "CardRarity:Epic:2:3"})
        EXPECT_FALSE(FriendlyIDData::DecodeCustomCard(other)) << other;
}
