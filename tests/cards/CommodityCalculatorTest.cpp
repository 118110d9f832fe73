/*
 * Checks sums of costs written as "name:amount" and what the player still lacks to pay them. The
 * calculator adds up amounts by name. The missing ones are found by comparing such sums with the
 * owned cards, and can then be priced in hard currency.
 */
#include "cards/CommodityCalculator.h"

#include "tests/support/CardsTest.h"
#include "tuning/MetaConsts.h"

using Texts = std::vector<std::string>;

TEST(CommodityCalculatorTest, AddsUpCommodities)
{
    CommodityCalculator sum;
    EXPECT_EQ(sum.FetchLargestTotal().ToText(), ":0");
    // The last four texts aren't one name with one number and are skipped. The cash cancels out to
    // 0: it is still known, but FetchTotals leaves it out.
    sum.Add(Texts{"commodityCash:100", "commodityHard:5", "commodityCash:-100", "", "commodityCash", "commodityCash:1:2",
                  "commodityCash:much"});
    EXPECT_EQ(sum.FetchTotals(), Texts{"commodityHard:5"});
    EXPECT_TRUE(sum.HasTotal("commodityCash"));
    EXPECT_EQ(sum.FetchTotal("commodityCash"), "commodityCash:0");
    EXPECT_FALSE(sum.HasTotal("commodityGold"));

    // The amount doesn't fit into 32 bits, and adding the sum to itself must double it while it is
    // being read.
    sum.Add("commodityGold:3000000000");
    sum.Add(sum);
    EXPECT_EQ(sum.FetchLargestTotal().ToText(), "commodityGold:6000000000");
    sum.Reset();
    sum.Add(Texts{"commodityCash:5", "commodityHard:5"});
    EXPECT_EQ(sum.FetchLargestTotal().friendlyID, "commodityCash") << "the first of equal ones";
}

class MissingCommoditiesTest : public CardsTest
{
};

TEST_F(MissingCommoditiesTest, HaveAPriceInHardCurrency)
{
    // Equal commodities are added before comparing: 300 + 200 against 450 leaves 50.
    Own("commodityCash", 450);
    const Texts costs{"commodityCash:300", "commodityCrystals:5", "commodityCash:200"};
    EXPECT_EQ(MissingCommoditiesList(costs), (Texts{"commodityCash:50", "commodityCrystals:5"}));
    MetaConstsManager::metaConsts->cashToHard = {0, 0, 100, 10};
    EXPECT_EQ(MissingCommoditiesToHard(costs), 5);
    EXPECT_EQ(MissingCommoditiesToHard({"commodityCash:10000", "commodityGold:0"}), -1) << "The server doesn't sell so much.";
    EXPECT_EQ(MissingCommoditiesToHard({"commodityCash:500", "commodityGold:5"}), -1) << "Gold isn't for sale.";
    // Having exactly the price leaves nothing missing.
    Own("commodityCash", 500);
    EXPECT_EQ(MissingCommoditiesList({"commodityCash:500"}), Texts());
}
