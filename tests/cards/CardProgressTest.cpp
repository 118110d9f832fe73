/*
 * Checks how a perk's chain of ranks and levels becomes the state, level, limit and cost shown to
 * the player, and where such a card can be had. The fixture builds two chains alike but for the
 * rank that unlocks them. Tests look at steps within a chain, at the progress of owned cards, and
 * at regions and sales, which are read from the first step of the chain.
 */
#include "cards/CardProgress.h"

#include "cards/PurchaseItem.h"
#include "cards/kinds/PerkCardDefinition.h"
#include "tests/support/CardsTest.h"
#include "tuning/MetaConsts.h"

using enum CardProgress::State;

namespace
{

/// Two ranks below the one that unlocks "hidden", and three of "open", which is unlocked from the beginning.
class CardProgressTest : public CardsTest
{
protected:
    CardProgressTest()
    {
        // Both chains run 1_0, 1_4, 2_0, 2_3, 3_0, 3_2, linked by levelUpID, and 3_2 ends them by
        // having none. The level of a rank's last step is the number of cards the rank takes: 4, 3
        // and 2. The costs stand on the last steps too. Icon, rarity, region and sale names are
        // given only for 1_0, which the other steps name as their baseID. fmt replaces {0} and
        // {1}; doubled braces are literal ones.
        for (const auto& [name, unlockRank] : {std::pair("open", 1), std::pair("hidden", 3)})
            Define<PerkCardDefinition>(fmt::format(R"([
                {{"friendlyID": "{0}_1_0", "baseID": "{0}_1_0", "rank": 1, "level": 0, "unlockRank": {1}, "levelUpID": "{0}_1_4",
                    "minRegion": 4, "gachaID": "Perks", "purchaseID": "buy", "cardIcon": "icon", "rarity": "EPIC"}},
                {{"friendlyID": "{0}_1_4", "baseID": "{0}_1_0", "rank": 1, "level": 4, "levelUpID": "{0}_2_0",
                    "levelUpCost": ["commodityCash:100", "commodityCrystals:5"]}},
                {{"friendlyID": "{0}_2_0", "baseID": "{0}_1_0", "rank": 2, "level": 0, "levelUpID": "{0}_2_3"}},
                {{"friendlyID": "{0}_2_3", "baseID": "{0}_1_0", "rank": 2, "level": 3, "levelUpID": "{0}_3_0",
                    "levelUpCost": ["commodityCash:250"]}},
                {{"friendlyID": "{0}_3_0", "baseID": "{0}_1_0", "rank": 3, "level": 0, "levelUpID": "{0}_3_2"}},
                {{"friendlyID": "{0}_3_2", "baseID": "{0}_1_0", "rank": 3, "level": 2}}
            ])",
                                                   name, unlockRank));
        UseDefinitions();
    }
};

} // namespace

TEST_F(CardProgressTest, ChainsHaveRanksOfLevels)
{
    const auto& first = Get<PerkCardDefinition>("open_1_0");
    const auto& last = Get<PerkCardDefinition>("open_2_3");
    // The rank's base is its own first step, unlike baseID, which leads back to rank 1.
    EXPECT_EQ(last.GetRankBaseDef()->friendlyID, "open_2_0");
    EXPECT_EQ(first.GetLastLevelDef().friendlyID, "open_1_4");
    EXPECT_EQ(first.GetMaxRankDef().friendlyID, "open_3_2");
    EXPECT_EQ(last.GetIcon(), "icon") << "that of the base";
    EXPECT_EQ(CardDefinitionManager::GetRarity("open_2_3", CardRarity::Unknown), CardRarity::Epic) << "the same";
}

TEST_F(CardProgressTest, ShowsWhatTheNextStepNeeds)
{
    struct Case {
        const char* card;
        // Cards collected towards the next rank. The level shown may exceed the limit, as 6 of 4
        // does below.
        std::int64_t value;
        CardProgress::State state;
        std::int32_t rank;
        std::int32_t level;
        std::int32_t maxLevel;
        const char* cost;
        bool needsCards; ///< until he has enough for the highest rank
    };
    // An unlocked perk is measured by its own rank, a locked one by the whole way to its
    // unlockRank. So hidden_2_0 with 2 cards shows 4 + 2 = 6 of 7 and becomes CanUnlock with the
    // third. Costs add up likewise, 100 + 250 = 350 from rank 1, and the crystals of the first
    // step are left out. The last rank is Maxed even with fewer cards than its level says.
    for (const Case& expected : std::initializer_list<Case>{
             {"open_1_0", 3, CollectToLevelUp, 1, 3, 4, "commodityCash:100", true},
             {"open_1_0", 6, CanLevelUp, 1, 6, 4, "commodityCash:100", true},
             {"open_1_0", 7, CanLevelUp, 1, 7, 4, "commodityCash:100", false},
             {"open_3_0", 1, Maxed, 3, 1, 2, "", false},
             {"hidden_1_0", 3, Locked, 3, 3, 7, "commodityCash:350", true}, // Four levels of the first rank, three of the second.
             {"hidden_2_0", 2, Locked, 3, 6, 7, "commodityCash:250", true},
             {"hidden_2_0", 3, CanUnlock, 3, 7, 7, "commodityCash:250", false},
             {"hidden_3_0", 0, Maxed, 3, 0, 2, "", false},
             {"unheardOf", 1, Locked, 0, 0, 0, "", false},
         }) {
        const SharedCard card = Own(expected.card, expected.value);
        const CardProgress progress = CardProgress::Create(card.get());
        EXPECT_EQ(progress.state, expected.state) << expected.card << expected.value;
        EXPECT_EQ(progress.rank, expected.rank) << expected.card;
        EXPECT_EQ(progress.level, expected.level) << expected.card << expected.value;
        EXPECT_EQ(progress.maxLevel, expected.maxLevel) << expected.card;
        EXPECT_EQ(progress.cost, expected.cost) << expected.card << expected.value;
        // A card without a definition gives null here, so the pointer is tested before NeedsCards
        // is asked.
        const auto* step = CardDefinitionManager::CardDefinition<PerkCardDefinition>(expected.card);
        EXPECT_EQ(step && step->NeedsCards(*card), expected.needsCards) << expected.card << expected.value;
        // Several cases use the same friendly ID with other values, so the card goes before the
        // next one comes.
        Lose(expected.card);
    }
    EXPECT_EQ(CardProgress::Create(nullptr).state, Locked);
}

TEST_F(CardProgressTest, CardsCanBeHadInTheirRegions)
{
    using Equippable = EquippableBaseCardDefinition;

    // The perk's first step asks for region 4, and the player is at 5. The game's own limit of 3
    // still locks the perk.
    MetaConstsManager::metaConsts->uiMissionMaxPlayableRegion = 3;
    Own("commoditySniperRgn", 5);
    std::int32_t minRegion = 0;
    EXPECT_TRUE(Equippable::GetIsRegionLocked("open_2_3", &minRegion)) << "because the game goes no further yet";
    EXPECT_EQ(minRegion, 4);
    MetaConstsManager::metaConsts->uiMissionMaxPlayableRegion = 4;
    EXPECT_FALSE(Equippable::GetIsRegionLocked("open_2_3"));

    // The second flag alone suffices before anything is on sale. The first one alone needs an item
    // with the purchaseID of the chain's first step, "buy".
    EXPECT_TRUE(Equippable::GetCanBeObtained("open_2_3", false, true));
    EXPECT_FALSE(Equippable::GetCanBeObtained("open_2_3", true, false)) << "Nothing of that name is for sale.";
    MetaPurchaseManager::SetPurchaseItems({{.id = "buy"}});
    EXPECT_TRUE(Equippable::GetCanBeObtained("open_2_3", true, false));
    EXPECT_FALSE(Equippable::GetCanBeObtained("unheardOf", true, true));
}
