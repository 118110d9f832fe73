/*
 * Checks how rewards are read, filtered and summed up for display. One test takes them from the
 * last reply held by the profile manager, one applies the server's filter lists to single cards,
 * and one opens packs into lines of text and into totals. Rewards are given as a friendly ID,
 * mostly with an amount after a colon.
 */
#include "ui/shell/RewardLists.h"

#include "cards/GachaManager.h"
#include "cards/kinds/CommodityCardDefinition.h"
#include "cards/kinds/HeroCardDefinition.h"
#include "cards/kinds/MiscCardDefinition.h"
#include "cards/kinds/WeaponCardDefinition.h"
#include "tests/support/CardsTest.h"
#include "tuning/MetaConsts.h"
#include "ui/text/TextManager.h"

namespace
{

class RewardListsTest : public CardsTest
{
};

TEST_F(RewardListsTest, ComeFromTheLastReply)
{
    EXPECT_TRUE(GetVeryRawRewardsTable(false).empty());
    auto& reply = ProfileManager::Instance()->veryRawRewards.emplace();
    reply.friendlyIDs2["gold"] = {"x", ""};
    reply.friendlyIDs2["iron"] = {"y"};
    EXPECT_EQ(GetVeryRawRewardsTable(false).size(), 2);
    // The flat form puts the IDs from all rows under the one key "1" and drops empty ones: "x", ""
    // and "y" become "x" and "y".
    const RewardTable flat = GetVeryRawRewardsTable(true);
    ASSERT_EQ(flat.size(), 1);
    EXPECT_EQ(flat.at("1"), (std::vector<std::string>{"x", "y"}));
    reply.friendlyIDs2 = {};
    reply.friendlyIDs2["gold"] = {""};
    // When nothing but empty IDs is left, the row itself is missing too.
    EXPECT_TRUE(GetVeryRawRewardsTable(true).empty());
}

TEST_F(RewardListsTest, LeaveOutWhatTheServerFilters)
{
    Define<WeaponCardDefinition>(
        R"([{"friendlyID": "weaponFox", "cardType": "weapon"}, {"friendlyID": "weaponOwl", "cardType": "weapon"}])");
    Define<HeroCardDefinition>(R"([{"friendlyID": "hero1", "cardType": "hero"}])");
    Define<MiscCardDefinition>(R"([{"friendlyID": "miscSub2", "cardType": "misc"}, {"friendlyID": "miscNote", "cardType": "misc"}])");
    Define<CommodityCardDefinition>(R"([{"friendlyID": "commoditySubsBought", "cardType": "commodity"}])");
    UseDefinitions();
    MetaConsts& consts = MetaConstsManager::metaConsts;
    EXPECT_TRUE(ShouldShowCard("weaponFox:3"));
    // The lists hold beginnings of IDs, and the checks add them one by one to show which wins.
    // This one hides weaponFox, until an argument of the call or the forced-in list brings it
    // back.
    consts.filterRewardCards = {"weapon", "commodity"};
    EXPECT_FALSE(ShouldShowCard("weaponFox:3"));
    EXPECT_TRUE(ShouldShowCard("weaponFox:3", {"weaponF"}));
    consts.filterRewardCards_ForceIn = {"weapon", "hero"};
    EXPECT_TRUE(ShouldShowCard("weaponFox:3"));
    // Forcing out beats both the forced-in list and the argument. The owl doesn't begin with
    // weaponFox and stays.
    consts.filterRewardCards_ForceOut = {"weaponFox"};
    EXPECT_FALSE(ShouldShowCard("weaponFox:3", {"weaponFox"}));
    EXPECT_TRUE(ShouldShowCard("weaponOwl"));

    // These two are shown although "commodity" is filtered and neither is forced in.
    EXPECT_TRUE(ShouldShowCard("commoditySubsBought:1") && ShouldShowCard("miscSub2"));
    // Being forced in doesn't help hero1, nor weaponElk, which has no definition. An amount is
    // enough to hide miscSub2.
    for (const char* hidden : {"hero1", "miscNote", "miscSub2:1", "weaponElk", ""})
        EXPECT_FALSE(ShouldShowCard(hidden)) << hidden;
}

TEST_F(RewardListsTest, TellWhatPacksHold)
{
    TextManager::Load({{"TX_TOOLTIP_ChestRewards_Commodity_TextPlural", "<VALUE> to <LIMIT>"},
                       {"TX_TOOLTIP_ChestRewards_Commodity_TextSingle", "<VALUE>"},
                       {"TX_TOOLTIP_ChestRewards_CardCount_Text", "<VALUE> cards"}},
                      "en");
    GachaManager::SetGachas({{.name = "chest", .commodities = {"commodityCash:[1000-2000]"}, .nFixed = {3}, .cardPack = "Gold"},
                             {.name = "purse", .commodities = {"commodityCash:[3-4]", "commodityHard:5"}, .cardPack = "Leather"}});
    const std::vector<std::string> rewards{"chest", "purse", "commodityHard:7", "weaponFox:2", "nonsense"};

    const RewardLines lines = BuildForRewards(rewards);
    // The chest gives a range and a count of cards, the purse two commodities, and the single
    // commodity its amount. The last two rewards add no line.
    EXPECT_EQ(lines.texts, (std::vector<std::string>{"1,000 to 2,000", "3 cards", "3 to 4", "5", "7"}));
    EXPECT_EQ(lines.sprites.at(1), "<C:W>MET_Icon_Cards");
    EXPECT_EQ(lines.sprites.size(), lines.texts.size());
    EXPECT_TRUE(BuildForRewards({}).texts.empty());

    Define<WeaponCardDefinition>(R"([{"friendlyID": "weaponFox", "cardType": "weapon"}])");
    UseDefinitions();
    const ExtractedRewards found = ExtractRewards(rewards);
    // Lower and upper ends are added up separately: 1000 + 3 and 2000 + 4. The fixed amounts 5 and
    // 7 give a range of 12 to 12.
    EXPECT_EQ(found.commodities.at("commodityCash"), (ExtractedRewards::Range{1003, 2004}));
    EXPECT_EQ(found.commodities.at("commodityHard"), (ExtractedRewards::Range{12, 12}));
    EXPECT_EQ(found.cardCount, 3 + 3);
    // Both packs name a card pack, and the later one is kept.
    EXPECT_EQ(found.cardPack, "Leather");
}

} // namespace
