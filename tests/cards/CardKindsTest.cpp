/*
 * Checks what the kinds of cards tell about themselves, along with the packs, purchases, themes
 * and graph nodes that refer to them. Most tests define cards as JSON and call UseDefinitions
 * before they look them up, while packs, decks and purchases go straight to their managers. Many
 * cases feed in text that is damaged or unknown, to pin down which fallback is used.
 */
#include "cards/FriendlyIDData.h"
#include "cards/GachaManager.h"
#include "cards/PurchaseItem.h"
#include "cards/ThemeManager.h"
#include "cards/kinds/BoostCardDefinition.h"
#include "cards/kinds/CommodityCardDefinition.h"
#include "cards/kinds/HeroCardDefinition.h"
#include "cards/kinds/PerkCardDefinition.h"
#include "cards/kinds/SquadCardDefinition.h"
#include "cards/kinds/WeaponCardDefinition.h"
#include "tests/graph/TestGraph.h"
#include "tests/support/CardsTest.h"
#include "ui/text/TextManager.h"

namespace
{

// Adds nothing to CardsTest; it only gives these tests a suite of their own.
class CardKindsTest : public CardsTest
{
};

} // namespace

TEST_F(CardKindsTest, PerksTellWhatTheyDo)
{
    // Only the first level of "calm" has values and a stat type; the others leave them out to show
    // what is taken over.
    Define<PerkCardDefinition>(R"([
        {"friendlyID": "calm_1_0", "baseID": "calm_1_0", "levelUpID": "calm_1_4", "buffValues": [10, 2], "statType": "Seconds"},
        {"friendlyID": "calm_1_4", "baseID": "calm_1_0", "levelUpID": "calm_2_0"},
        {"friendlyID": "calm_2_0", "baseID": "calm_1_0"},
        {"friendlyID": "slow", "baseID": "slow", "buffValues": [10], "decreaseStat": true, "statType": "percentage"}
    ])");
    UseDefinitions();
    const auto& calm = Get<PerkCardDefinition>("calm_1_4");
    // The 50 is a percentage and acts on the first value alone: 10 * 1.5 = 15, while the 2 stays.
    EXPECT_EQ(calm.GetBuffValues(50), (std::vector<float>{15, 2})) << "those of the level before";
    // The level before this one, calm_1_4, has no values itself, and those of the base aren't
    // taken either.
    EXPECT_TRUE(Get<PerkCardDefinition>("calm_2_0").GetBuffValues(0).empty());
    // With decreaseStat the percentage lowers the value: 10 * 0.5 = 5.
    EXPECT_EQ(Get<PerkCardDefinition>("slow").GetBuffValues(50), std::vector<float>{5});
    EXPECT_EQ(Get<PerkCardDefinition>("slow").GetStatType(), DisplayType::Integer) << "Case matters.";

    // The keys hold "calm" without the rank and level that follow it in the id, so the steps share
    // their texts.
    TextManager::Load(
        {{"TX_Perk_calm_Name", "Calm"}, {"TX_Perk_calm_Desc", "<VALUE0>, <VALUE1> and <VALUE0>"}, {"TX_UNITSVALUE_Seconds", "<VALUE>s"}},
        "en");
    EXPECT_EQ(calm.GetName(), "Calm");
    // 10 * 1.25 = 12.5. The unit comes from the stat type of the first level and is put on the
    // first value only, in both places where it appears.
    EXPECT_EQ(calm.GetDescription(25), "12.5s, 2 and 12.5s");
}

TEST_F(CardKindsTest, SquadMembersHaveSkillsAndSkins)
{
    const auto member = FromJson<SquadCardDefinition>(R"({
        "skills": ["damage:10", "health:20", "lost"], "skillConditions": ["GameMode=$story", "HP<%50"],
        "skinParts": ["Head:PF_Head", "Body:PF_BodyFP", "Body:PF_Body", "Head:PF_Hat"]})");
    const auto skills = member.GetBuffValues(10);
    // "lost" has no number and is left out. Here, unlike with perks, the percentage raises each
    // value: 10 to 11 and 20 to 22.
    ASSERT_EQ(skills.values.size(), 2);
    EXPECT_FLOAT_EQ(skills.values[0], 11);
    EXPECT_FLOAT_EQ(skills.values[1], 22);
    // The bare number from the second condition, without the sign.
    EXPECT_EQ(skills.condition, "50");
    // The last part given for a slot wins, but the slot keeps its place: PF_Hat replaces PF_Head
    // and still comes before the body.
    EXPECT_EQ(member.ResolvedSkinPartsList(false), (std::vector<std::string>{"PF_Hat", "PF_Body"}));
}

TEST_F(CardKindsTest, ShowsCardsThatThePlayerDoesNotHave)
{
    Define<CommodityCardDefinition>(R"([{"friendlyID": "commodityCash"}])");
    Define<PerkCardDefinition>(R"([{"friendlyID": "calm", "rarity": "RARE"}])");
    Define<HeroCardDefinition>(R"([{"friendlyID": "hero"}])");
    Define<WeaponCardDefinition>(
        R"([{"friendlyID": "rifle", "starRating": 4, "rarity": "common"}, {"friendlyID": "odd", "starRating": 6}])");
    UseDefinitions();

    struct Case {
        const char* id;
        const char* friendlyID;
        std::int64_t value;
    };
    // Each dummy card gets an id of its own, counting down from -2, so the order of the cases
    // matters.
    int number = -2;
    // Only a commodity is split at the colon, and an amount that can't be read becomes 0. The perk
    // keeps "calm:3" whole as its id, and the hero gets an empty one.
    for (const Case& expected : std::initializer_list<Case>{{"commodityCash:250", "commodityCash", 250},
                                                            {"commodityCash:much", "commodityCash", 0},
                                                            {"calm:3", "calm:3", 0},
                                                            {"hero", "", 0}}) {
        const std::optional<MetaCard> card = CardDefinitionManager::DummyCardFromFriendlyID(expected.id);
        ASSERT_TRUE(card) << expected.id;
        EXPECT_EQ(card->fID, expected.friendlyID);
        EXPECT_EQ(card->value, expected.value) << expected.id;
        EXPECT_EQ(card->iID.Text(), std::to_string(number--));
    }
    EXPECT_FALSE(CardDefinitionManager::DummyCardFromFriendlyID("unheardOf"));

    // The second argument of GetRarity is what comes back if nothing is found. commodityGem and
    // commodityTicketA have a rarity though no such cards are defined. For the rifle 4 stars
    // outweigh the written "common"; 6 stars give nothing. With "calm" the capital letters of
    // "RARE" don't matter.
    for (const auto& [id, rarity] : std::initializer_list<std::pair<const char*, CardRarity>>{{"commodityGem", CardRarity::Legendary},
                                                                                              {"commodityTicketA", CardRarity::Epic},
                                                                                              {"calm", CardRarity::Rare},
                                                                                              {"calm:3", CardRarity::Unknown},
                                                                                              {"rifle", CardRarity::Legendary},
                                                                                              {"odd", CardRarity::Unknown},
                                                                                              {"hero", CardRarity::Unknown},
                                                                                              {"", CardRarity::Unknown}})
        EXPECT_EQ(CardDefinitionManager::GetRarity(id, CardRarity::Unknown), rarity) << id;
}

TEST_F(CardKindsTest, PacksTellWhatTheyMayHave)
{
    // Of the six commodities two can be read: a range in brackets and a plain number. One number
    // in brackets, no amount, empty brackets and letters are dropped.
    GachaManager::SetGachas({FromJson<GachaManager::SSGachaInfo>(R"({
        "name": "epic", "override": "deck", "commodities": ["commodityCash:[100-250]", "commodityHard:25", "commodityHard:[5]", "commodityHard",
        "commodityHard:[]", "commodityHard:[a-b]"], "nFixed": [0, 0, 1], "nRandom": 3, "random": [0.7, 0.3, 0], "dups": [0, 0, 2, 1]})")});
    const GachaManager::GachaItem& pack = *GachaManager::Get("epic");
    EXPECT_EQ(pack.deckOverride, "deck");
    ASSERT_EQ(pack.commodities.size(), 2);
    // 100 + 250, and below 25 + 25, as a plain number is both the least and the most.
    EXPECT_EQ(pack.commodities[0].min + pack.commodities[0].max, 350);
    EXPECT_EQ(pack.commodities[1].min + pack.commodities[1].max, 50);

    std::string items;
    for (const auto& [rarity, item] : pack.pullItems)
        items += fmt::format("{}: {}-{} ", static_cast<int>(rarity), item.guarenteed, item.possibleMaximum);
    // Rarity 3 has one fixed card and two dups, so 3 are certain, and with a chance of 0 no random
    // one joins them. Rarities 1 and 2 have none for certain but could get the 3 random ones. The
    // fourth entry of dups has no rarity to go with and adds nothing.
    EXPECT_EQ(items, "1: 0-3 2: 0-3 3: 3-3 ");
    EXPECT_EQ(pack.GetFixedCardRarities(), (Map<CardRarity, std::int32_t>{{CardRarity::Epic, 3}}));
    // The 3 certain cards and the 3 random ones.
    EXPECT_EQ(pack.GetTotalCardsMin(), 6);

    GachaManager::SetDecks({FromJson<GachaManager::GachaDeck>(R"({"name": "deck", "region1": ["a"], "region3": ["b", "c"]})")});
    EXPECT_EQ(GachaManager::GetDeck("deck")->GetCards(1), std::vector<std::string>{"a"});
    // A region also has the cards of those before it, the highest first. Region 20 has no list of
    // its own and gets what there is up to it.
    EXPECT_EQ(GachaManager::GetDeck("deck")->GetCards(20), (std::vector<std::string>{"b", "c", "a"}));
}

TEST_F(CardKindsTest, FindsWhatSellsACard)
{
    MetaPurchaseManager::SetPurchaseItems({{.items = {"rifle", "rifle"}, .costs = {"commodityHard:1", "commodityCash:50"}, .id = "a"},
                                           {.items = {"rifle"}, .id = "b", .context = "sale"},
                                           {.costs = {"commodityCash:much", "commodityCash:5"}, .id = "a"}});
    // A purchase is listed once for each time it holds the card: "a" twice and "b" once.
    EXPECT_EQ(MetaPurchaseManager::GetPurchaseItemsByCardID("rifle").size(), 3);
    EXPECT_EQ(MetaPurchaseManager::GetPurchaseItemsByCardIDAndContext("rifle", "sale").at(0)->id, "b");
    const PurchaseItem& first = MetaPurchaseManager::GetPurchaseItems()[0];
    EXPECT_EQ(first.CashCost(), 50);
    EXPECT_FALSE(first.CanBuyWithGold());
    // Its first cash cost can't be read, and the 5 after it isn't used instead.
    EXPECT_FALSE(MetaPurchaseManager::GetPurchaseItem("a")->CanBuyWithCash()) << "The last of that id has no price.";
    EXPECT_EQ(MetaPurchaseManager::GetPurchaseItem(""), nullptr);
}

TEST_F(CardKindsTest, EventsHaveThemes)
{
    using Manager = ThemeManager;
    using enum ThemeManager::Theme;

    // Upper and lower case matter, so "Zombie" has no theme, while "robot_boss" has that of the
    // robots.
    for (const auto& [type, theme] : std::initializer_list<std::pair<const char*, Manager::Theme>>{
             {"", Unknown}, {"story", Unknown}, {"Zombie", Unknown}, {"dobo", Dobo}, {"robot_boss", Robot}, {"zombie", Zombie}})
        EXPECT_EQ(Manager::GetThemeFromMissionType(type), theme) << type;
    // "story" has no theme and is skipped, so the second type decides.
    EXPECT_EQ(Manager::GetFirstThemeFromMissionTypes({"story", "polar", "alien"}), Polar);
    // Without a theme the mission type falls back to "zombie", whereas the two names after it stay
    // empty.
    EXPECT_EQ(Manager::GetMissionType(Unknown), "zombie");
    EXPECT_EQ(Manager::GetMatchContext_KillCount(Unknown), "");
    EXPECT_EQ(Manager::GetWeaponStatName(Unknown, "Coins"), "");
    EXPECT_EQ(Manager::GetTextKey_WeaponStat(Zombie, "Coins"), "TX_WEAPON_Statistic_ZombieCoins");
    EXPECT_EQ(Manager::GetThemeFromPerkGroupName("Robot"), Robot);
    EXPECT_EQ(Manager::GetThemeFromPerkGroupName(""), Unknown);
}

TEST_F(CardKindsTest, GraphsFindWeapons)
{
    TestGraph graph;
    Define<WeaponCardDefinition>(R"([{"friendlyID": "rifle", "starRating": 3}])");
    UseDefinitions();
    const auto& rifle = graph.Add("GraphNodeMakeWeaponCardDefinition", {{"ID", std::string("rifle")}});
    const auto& pistol = graph.Add("GraphNodeMakeWeaponCardDefinition", {{"ID", std::string("pistol")}});
    // The nodes give their values only once the graph has begun, so both are added and the
    // definitions in use before this.
    graph.Begin();
    EXPECT_EQ(rifle.FindOutputConnector("OUT")->GetValue().As<std::shared_ptr<const WeaponCardDefinition>>()->starRating, 3);
    // An unknown id leaves the output without a value, and so without a type, rather than with a
    // null pointer of the card's type.
    EXPECT_EQ(pistol.FindOutputConnector("OUT")->GetValue().GetType(), nullptr);
}
