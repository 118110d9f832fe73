/*
 * Checks the small functions that turn cards, commodities, stats, ranks and leagues into text keys
 * and sprite names. They are called directly with a value and a look, and no screen is involved.
 * The tables of cases also pin down what comes back for unknown, malformed or extreme input.
 */
#include "ui/shell/NamesAndIcons.h"

#include "cards/kinds/PerkCardDefinition.h"
#include "cards/kinds/WeaponCardDefinition.h"
#include "cards/kinds/WeaponPartCardDefinition.h"
#include "player/MetaProfiles.h"
#include "tests/support/CardsTest.h"
#include "ui/text/TextManager.h"

namespace
{

/// There are no texts, and so their keys are shown.
class NamesAndIconsTest : public CardsTest
{
protected:
    // The language has to exist even without entries. A lookup then gives back its key, which the
    // tests can compare.
    NamesAndIconsTest() { TextManager::Load(R"({"en": {}})"); }
};

TEST_F(NamesAndIconsTest, CardsAreCalledByTheirKindOrRarity)
{
    Define<WeaponCardDefinition>(R"([{"friendlyID": "weaponFox", "cardType": "weapon", "starRating": 4}])");
    Define<PerkCardDefinition>(R"([{"friendlyID": "perkAim", "cardType": "perk"}])");
    UseDefinitions();
    // Starts with a value that none of the calls should leave behind, and the expected rarity
    // changes from call to call, which shows that it's written each time.
    CardRarity rarity = CardRarity::Unknown;
    EXPECT_EQ(GetRarityText(Own("weaponFox").get(), &rarity), "TX_FULLSCREENCARD_Type_Weapon");
    EXPECT_EQ(rarity, CardRarity::Common);
    // A definition with four stars is called by its rarity, while the owned card above and the
    // perk without stars are called by their kind.
    EXPECT_EQ(GetRarityText(Get<WeaponCardDefinition>("weaponFox"), &rarity), "TX_RARITY_Legendary");
    EXPECT_EQ(rarity, CardRarity::Legendary);
    EXPECT_EQ(GetRarityText(Get<PerkCardDefinition>("perkAim"), &rarity), "TX_FULLSCREENCARD_Type_Perk");
    EXPECT_EQ(rarity, CardRarity::Common);
    EXPECT_EQ(GetRarityText(nullptr), "");
    // A value without a name ends up as its number in the key.
    EXPECT_EQ(GetRarityText(static_cast<CardRarity>(9)), "TX_RARITY_9");
}

TEST_F(NamesAndIconsTest, CommoditiesHaveAnIconForEachUse)
{
    struct Case {
        std::string_view type;
        CommodityLook look;
        std::string_view sprite;
    };
    // The plain look keeps the type's name, less the T at the end of commodityTrophyT. The other
    // looks choose a sprite of their own, and for commodityZombKills the theme and event decide.
    for (const Case& each :
         {Case{"commodityCash", {}, "MET_commodityCash"}, Case{"commodityTrophyT", {}, "MET_commodityTrophy"},
          Case{"commodityTrophyT", {.ensureGreyscale = true}, "Icon_Points_Trophy"},
          Case{"commodityXP", {.useLegacy = true}, "Icon_Points_XP"}, Case{"commoditySlowMo", {.ensure3D = true}, "MET_Icon_Slow_Mo_3D"},
          Case{"commodityZombKills", {}, "MET_Commodity_Kill_Medal"},
          Case{"commodityZombKills",
               {.theme = ThemeManager::Theme::Robot, .eventType = LeaderboardEventType::RaidBoss},
               "MET_Commodity_BossPoints"}}) {
        SCOPED_TRACE(each.type);
        EXPECT_EQ(GetCommodityAtlasSprite(each.type, each.look), each.sprite);
    }
    EXPECT_EQ(FormatCommodityAsText("commodityCash:1250", false), "1,250");
    EXPECT_EQ(FormatCommodityAsText("commodityCash:1250", true), "<?MET_commodityCash> 1,250");
    // No text at all, no amount, an amount that isn't a number, and one part too many.
    for (const char* noAmount : {"", "commodityCash", "commodityCash:many", "commodityCash:1:2"})
        EXPECT_EQ(FormatCommodityAsText(noAmount, true), "") << noAmount;
}

TEST_F(NamesAndIconsTest, PartsStandForTheStatsThatTheyChange)
{
    EXPECT_EQ(GetStatIDAsPartType(WeaponStatID::Mag), "magsize");
    // Both directions have an answer for what they don't know: an empty text for a stat, None for
    // a part.
    EXPECT_EQ(GetStatIDAsPartType(WeaponStatID::MissShots), "");
    EXPECT_EQ(GetStatIDFromPartType("thermal"), WeaponStatID::Thermal);
    EXPECT_EQ(GetStatIDFromPartType("scope"), WeaponStatID::None);
}

TEST_F(NamesAndIconsTest, RanksAndLeaguesOfPlayers)
{
    EXPECT_EQ(GetRankName(5, 5), "RANKNAME_MAX");
    EXPECT_EQ(GetRankName(5, -1), "RANKNAME_5");
    // A highest rank of -1 means that there is none. Even a rank of -1, though equal to it, isn't
    // called MAX.
    EXPECT_EQ(GetRankName(-1, -1), "RANKNAME_-1");
    EXPECT_EQ(GetCartelRankAsText(MetaCartelRank::CoLeader), "TX_CARTEL_Stature_CoLeader");
    EXPECT_EQ(GetCartelRankAsText(MetaCartelRank::Unknown), "TX_CARTEL_Stature_New");

    struct Case {
        std::int64_t index;
        std::string_view league;
        std::string_view level;
    };
    // Indices 1 to 21 form seven leagues of three levels, with the level counting down. Index 4 is
    // the first of the second group, so it gives league 2 and LVL3, and 21 is the last of the
    // seventh, with LVL1. Index 0 and those from 22 on have no level, and 99 is held at league 8.
    for (const Case& each : {Case{0, "LeagueLarge_0", ""}, Case{1, "LeagueLarge_1", "LeagueLarge_LVL3"},
                             Case{3, "LeagueLarge_1", "LeagueLarge_LVL1"}, Case{4, "LeagueLarge_2", "LeagueLarge_LVL3"},
                             Case{21, "LeagueLarge_7", "LeagueLarge_LVL1"}, Case{22, "LeagueLarge_8", ""}, Case{99, "LeagueLarge_8", ""}}) {
        SCOPED_TRACE(each.index);
        const LeagueIcons icons = GetLeagueIconsFromIndex(each.index);
        EXPECT_EQ(icons.majorIcon, each.league);
        EXPECT_EQ(icons.minorIcon, each.level);
    }
}

} // namespace
