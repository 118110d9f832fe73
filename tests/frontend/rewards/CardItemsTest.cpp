/*
 * Checks how a list of rewards becomes cards with a count before and a count after. The fixture
 * installs a catalogue, the test gives the player his cards, and BuildCardItems then gets packs
 * whose contents he already holds. Describe turns the result into one line, so a table of cases
 * can be compared as text. The order of the Own calls matters, because PrepareForCardRewards
 * divides what he had from what he got.
 */
#include "frontend/rewards/CardItems.h"

#include "cards/CardUIStateManager.h"
#include "cards/kinds/PerkCardDefinition.h"
#include "standin/CardContent.h"
#include "tests/support/CardsTest.h"

namespace
{

class CardItemsTest : public CardsTest
{
protected:
    CardItemsTest()
    {
        CardCatalogue catalogue = std::move(CardContent("sample/data").catalogue);
        // A copy, so the changes below make a second perk and don't touch the one that was found.
        PerkCardDefinition perk = *catalogue.Find<PerkCardDefinition>("perkCalm_1_0");
        perk.friendlyID = perk.baseID = "perkLuck"; // It has only one step.
        perk.levelUpID.clear();
        catalogue.Add(std::move(perk));
        CardDefinitionManager::SetCatalogue(std::move(catalogue));
    }

    /// "commodityCash 800-900", with a bar between packs.
    static std::string Describe(const CardItemGroups& groups)
    {
        std::string text;
        for (const std::vector<CardItem>& pack : groups.packs) {
            // The bar depends on the text so far, so packs without items at the start leave no
            // trace.
            text += text.empty() ? "" : " | ";
            for (const CardItem& item : pack)
                text += fmt::format("{}{} {}-{}", &item == pack.data() ? "" : ", ", item.card->fID, item.oldCount, item.newCount);
        }
        return text;
    }
};

TEST_F(CardItemsTest, TellWhatThePlayerHadBefore)
{
    // Owned before the next call, which is why it isn't among the new cards at the end.
    Own("weaponRifle");
    CardUIStateManager::PrepareForCardRewards();
    Own("commodityCash", 1000);
    Own("perkCalm_1_0", 5);
    Own("perkLuck", 1);
    Own("weaponRifleHeavy", 1);
    Own("bltskinFrost");
    struct Case {
        RewardTable packs;
        bool merge;
        const char* items;
    };
    // Counts run back from what he owns now. With 1000 in cash, two rewards of 100 give 800-900
    // and 900-1000; merging joins them to 800-1000 within a pack, but not across two packs.
    for (const Case& expected : std::initializer_list<Case>{
             {{{"1", {"commodityCash:100", "commodityCash:100"}}}, false, "commodityCash 800-900, commodityCash 900-1000"},
             {{{"1", {"commodityCash:100", "commodityCash:100"}}}, true, "commodityCash 800-1000"},
             {{{"1", {"commodityCash:100"}}, {"2", {"commodityCash:100"}}}, true, "commodityCash 800-900 | commodityCash 900-1000"},
             {{{"1", {"perkCalm_1_0:1", "commodityCash:100"}}}, false, "commodityCash 900-1000, perkCalm_1_0 3-5"},
             {{{"1", {"perkCalm_1_0", "perkCalm_2_0:1"}}}, true, "perkCalm_1_0 2-3, perkCalm_1_0 3-5"},
             {{{"1", {"perkLuck"}}}, false, "perkLuck 0-1"},
             {{{"1", {"weaponRifleHeavy:1", "bltskinFrost"}}}, false, "weaponRifleHeavy 0-2, bltskinFrost 0-1"},
             {{{"1", {"miscCrown_GoldPass"}}}, false, "miscCrown_GoldPass -1--1"},
             {{{"1",
                {"commodityCash:0", "commodityCash:-5", "commodityCash:many", "cardOfTomorrow", "", "miscCrown_GoldPass:1", "perkFocus_1_0",
                 "weaponPistol"}},
               {"2", {}}},
              false,
              ""},
         }) {
        SCOPED_TRACE(expected.items);
        EXPECT_EQ(Describe(BuildCardItems(expected.packs, expected.merge)), expected.items);
    }

    // The heavy rifle is listed twice but is new once, and the new cards keep the order of the
    // rewards.
    const CardItemGroups groups =
        BuildCardItems({{"1", {"weaponRifleHeavy", "weaponRifle", "weaponRifleHeavy", "perkCalm_1_0", "bltskinFrost"}}}, false);
    ASSERT_EQ(groups.newCards.size(), 2) << "The rifle isn't new, and perks have told all.";
    EXPECT_EQ(groups.newCards[0]->fID, "weaponRifleHeavy");
    EXPECT_EQ(groups.newCards[1]->fID, "bltskinFrost");
}

} // namespace
