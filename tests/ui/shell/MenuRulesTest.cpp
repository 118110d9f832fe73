/*
 * Follows one answer, whether adverts may show, through four states: constants not loaded, loaded
 * with their defaults, switched on by the server, and switched off again by owning one
 * commodityVIP.
 */
#include "ui/shell/MenuRules.h"

#include "cards/VIPManager.h"
#include "tests/support/CardsTest.h"
#include "tuning/MetaConsts.h"

class MenuRulesTest : public CardsTest
{
};

TEST_F(MenuRulesTest, WhoPaysForASubscriptionSeesNoAdverts)
{
    EXPECT_TRUE(GetAreInterstitialsEnabled()) << "The server's constants aren't known yet.";
    MetaConstsManager::isLoaded = true;
    EXPECT_FALSE(GetAreInterstitialsEnabled());
    MetaConstsManager::metaConsts->interstitialsEnabled = true;
    EXPECT_TRUE(GetAreInterstitialsEnabled());
    Own("commodityVIP", 1);
    EXPECT_FALSE(GetAreInterstitialsEnabled());
}
