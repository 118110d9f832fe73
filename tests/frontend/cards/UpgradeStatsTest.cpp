/*
 * Tests how the stats of a card are gathered into rows and how those rows are shown. The fixture
 * builds a small catalogue by hand, with a perk and a squad member whose definitions are linked
 * from level to level, plus a buff and the texts with placeholders. The first test compares the
 * gathered items as strings, the second one reads the texts of the widgets, where numbers are
 * shortened further. The expected numbers follow from the catalogue, so a change there changes
 * both.
 */
#include "frontend/cards/UpgradeStats.h"

#include "cards/CardDefinitionManager.h"
#include "cards/buffs/BuffManager.h"
#include "cards/kinds/PerkCardDefinition.h"
#include "cards/kinds/SquadCardDefinition.h"
#include "frontend/cards/XUIPanelGearPerkStatSlider.h"
#include "player/MetaCard.h"
#include "pvp/taunts/XUITauntIcon.h"
#include "tests/ui/widgets/WidgetScreen.h"
#include "ui/framework/panels/UIStackPanel.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/text/TextManager.h"
#include "ui/widgets/XUIButtonHelper.h"

namespace
{

SharedCard MakeCard(const char* friendlyID)
{
    return std::make_shared<const MetaCard>(MetaCard{.fID = friendlyID});
}

/// "name value change", and where its tooltip says something, that.
std::string Describe(const UpgradeStatItem& item)
{
    // The format g keeps six significant digits and drops trailing zeros, so a float such as
    // 2.6999998 reads 2.7. The sign is written always, so no change reads +0.
    std::string text = fmt::format("{}{} {:g} {:+g}", item.isReward ? "reward " : "", item.name, item.value, item.deltaValue);
    // A tooltip that starts with TX_ is a bare key of a text and is left out, which keeps the rows
    // short.
    return item.toolTip.empty() || item.toolTip.starts_with("TX_") ? text : text + ": " + item.toolTip;
}

class UpgradeStatsTest : public testing::Test
{
protected:
    UpgradeStatsTest()
    {
        TextManager::Init();
        TextManager::Append(TextManager::Texts{{"calmer", "Calmer by <VALUE0>"},
                                               {"health", "Below <CONDITION>: <VALUE>"},
                                               {"why", "<SOURCE>\nGives <VALUE0> for <VALUE1> s"},
                                               {"TX_LOADOUT_Buff_Locked", "none"},
                                               {"TX_STAT_Percentage", "<VALUE>%"}});
        // A skill such as buffShield:5 replaces the first default value and keeps the second,
        // which gives "Gives 5 for 2.5 s".
        BuffManager::Instance()->SetBuffList(
            {{.friendlyID = "buffShield", .defaultValues = {1, 2.5f}, .desc = "why", .buffIcon = "Shield"}});
        CardCatalogue catalogue;
        const auto addPerk = [&](int rank, int level, std::vector<float> values, int points, const char* next) {
            PerkCardDefinition perk;
            perk.friendlyID = fmt::format("perkCalm_{}_{}", rank, level);
            perk.cardType = "perk";
            perk.baseID = "perkCalm_1_0";
            perk.rank = rank;
            perk.level = level;
            // The perk starts at rank 1 but is unlocked at rank 2, so its stats at unlocking are
            // those of perkCalm_2_0: 15 and not 12.37.
            perk.unlockRank = 2;
            perk.statType = "Units";
            perk.buffDescs = {"calmer", "second"};
            perk.buffValues = std::move(values);
            perk.perkPoints = points;
            perk.levelUpID = next;
            // Only perkCalm_1_2 gets a reward: the others are at level 0 or have nothing next. Its
            // two lots of XP must add up to one row of 25, and the weapon between them gives no
            // row.
            if (level > 0 && *next)
                perk.levelUpReward = {"commodityXP:20", "weaponRifle", "commodityXP:5"};
            catalogue.Add(std::move(perk));
        };
        // The links run from 1_0 to 1_2, 2_0 and 2_4, where the empty id ends them. What the next
        // rank adds is found by following them.
        addPerk(1, 0, {12.37f, 0.7f}, 10, "perkCalm_1_2");
        addPerk(1, 2, {}, 40, "perkCalm_2_0");
        addPerk(2, 0, {15, 0.7f}, 50, "perkCalm_2_4");
        addPerk(2, 4, {}, 80, "");
        const auto addMember = [&](int rank, int level, std::vector<std::string> skills, int points, const char* next) {
            SquadCardDefinition member;
            member.friendlyID = fmt::format("squadMila_{}_{}", rank, level);
            member.cardType = "squad";
            member.baseID = "squadMila_1_0";
            member.rank = rank;
            member.level = level;
            member.unlockRank = 1;
            member.health = 100;
            member.gearPoints = points;
            member.skills = std::move(skills);
            // The skills, conditions, types and descriptions belong together by their index. The
            // first skill has an empty description and so gets no row; the second one's condition
            // supplies the 50 in "Below 50".
            member.skillConditions = {"TRUE", "HP<%50"};
            member.skillStatTypes = {"Units", "Units"};
            member.skillDescs = {"", "health"};
            member.levelUpID = next;
            catalogue.Add(std::move(member));
        };
        addMember(1, 0, {"buffOther:1", "buffShield:5"}, 10, "squadMila_1_2");
        addMember(1, 2, {}, 40, "squadMila_2_0");
        addMember(2, 0, {"buffOther:1", "buffShield:8"}, 50, "");
        CardDefinitionManager::SetCatalogue(std::move(catalogue));
    }

    WidgetScreen ui;
};

TEST_F(UpgradeStatsTest, TellWhatACardGivesAndWhatTheNextRankAdds)
{
    using enum UpgradeStatsType;
    using Texts = std::vector<std::string>;

    struct Case {
        const char* card;
        UpgradeStatsChoice choice;
        Texts rows;
    };
    const std::string reward = "reward TX_commodityXP 25 +0";
    // The value 12.37 is cut to 12.3, and the change is counted from there: 15 - 12.3 = 2.7. The
    // points of rank 2 are 50, thus +40 on the 10 of rank 1. From perkCalm_1_2 the points are
    // still 10, not the 40 of its own definition. With maxRank or showUnlockStats the buffs are
    // those of rank 2, where nothing more is added. A card that the catalogue doesn't know has no
    // rows.
    for (const Case& expected : std::initializer_list<Case>{
             {"perkCalm_1_0", {}, {reward, "Calmer by 12.37 12.3 +2.7", "second 0.7 +0", "TX_commodityPerkPts 10 +40"}},
             {"perkCalm_1_2", {.type = DetailsOnly}, {reward, "TX_commodityPerkPts 10 +40"}},
             {"perkCalm_1_0", {.type = BuffsOnly, .maxRank = true}, {"Calmer by 15 15 +0", "second 0.7 +0"}},
             {"perkCalm_1_0", {.showUnlockStats = true}, {"Calmer by 15 15 +0", "second 0.7 +0", "TX_commodityPerkPts 10 +40"}},
             {"squadMila_1_0", {}, {"Below 50: 5 5 +3: Gives 5 for 2.5 s", "TX_Perk_Health 100 +0", "TX_commodityGearPts 10 +40"}},
             {"squadMila_2_0", // He is unlocked below that rank.
              {.showUnlockStats = true},
              {"Below 50: 5 5 +0: Gives 5 for 2.5 s", "TX_Perk_Health 100 +0", "TX_commodityGearPts 10 +0"}},
             {"perkUnheardOf_1_0", {}, {}},
         }) {
        Texts rows;
        for (const UpgradeStatItem& item : GatherUpgradeStats(MakeCard(expected.card), expected.choice))
            rows.push_back(Describe(item));
        EXPECT_EQ(rows, expected.rows) << expected.card;
    }
    EXPECT_TRUE(GatherUpgradeStats(nullptr).empty());
    // With one decimal, -0.25 is written like -0.3 and not like -0.2.
    EXPECT_EQ(FormatValue(-0.25f, DisplayType::Percent_1DP_Trim), FormatValue(-0.3f, DisplayType::Percent_1DP_Trim));
    // An integer that a float just misses must not be cut to 62.
    EXPECT_EQ(FormatValue(62.9999f, DisplayType::Integer), "63");
}

TEST_F(UpgradeStatsTest, ShowInRows)
{
    auto& column =
        Widget::Make<XUIPanelGearPerkStatSlider>(*Assets::Load<SceneObject>("templates/cards/StatColumn.json"), ui.desk.GetTransform());
    // Joins the texts that can be seen, each followed by a bar, so that a collapsed row or a
    // missing second value shows in the string.
    const auto describe = [&](const XUIPanelGearPerkStatSlider::Setup& setup) {
        column.Populate(MakeCard("perkCalm_1_0"), setup);
        std::string text;
        for (const auto& stat : column.detailsStats)
            if (stat->GetSceneObject().RequireComponent<UIElement>().GetVisibility() == UIElement::VisibilityType::Visible)
                for (const UITextBlock* block : {stat->uiTextBlockValue.Get(), stat->uiTextBlockAltValue.Get()})
                    if (block->GetVisibility() == UIElement::VisibilityType::Visible)
                        text += block->GetText() + "|";
        return text;
    };
    // The column shows whole numbers and cuts the rest off: 12.37 gives 12, and 0.7 gives 0.
    EXPECT_EQ(describe({}), "12|0|10|");
    // The change of 2.7 is cut to 2. The second buff stays at 0.7, so nothing is written after its
    // 0.
    EXPECT_EQ(describe({.canUpgrade = true}), "12 <#44FFFF>+2|0|10 <#44FFFF>+40|");
    EXPECT_EQ(describe({.showOnlyDelta = true}), "+2|+40|") << "Rows without a change leave no gap.";
    // The row of the points is gone, and the override stands in both rows that are left.
    EXPECT_EQ(describe({.hideStat = "commodityPerkPts", .valueOverride = "?"}), "?|?|");
    column.Toggle();
    EXPECT_EQ(column.detailsStats.front()->uiTextBlockValue->GetVisibility(), UIElement::VisibilityType::Collapsed);
    // Filling with no card collapses the rows of the card before.
    column.Populate(nullptr, {});
    EXPECT_EQ(column.detailsStats.front()->GetSceneObject().RequireComponent<UIElement>().GetVisibility(),
              UIElement::VisibilityType::Collapsed);

    // What it lets him say in matches, for two seconds after a touch.
    World::Instantiate(*Assets::Load<SceneObject>("templates/match/TauntAssets.json"));
    XUIPanelUpgradeGearPerkCardStat& stat = *column.detailsStats.front();
    // Counts the icons after the touch. A second touch while one is shown must not add another.
    const auto touch = [&] {
        WidgetScreen::Touch(*stat.buttonInfo);
        return std::ssize(stat.GetSceneObject().GetComponentsInChildren<XUITauntIcon>());
    };
    stat.ShowTaunt({.tauntIcon = "TauntLaugh"});
    World::Frame(0.01f);
    EXPECT_EQ(touch(), 1);
    EXPECT_EQ(touch(), 1);
    // The 21 frames make 2.1 s, just over the two seconds.
    for (int i = 0; i < 21; ++i)
        World::Frame(0.1f);
    EXPECT_FALSE(stat.GetSceneObject().GetComponentInChildren<XUITauntIcon>());
    EXPECT_EQ(touch(), 1);
    // Showing the row again removes the icon at once, with no frame in between.
    stat.Show(true);
    EXPECT_FALSE(stat.GetSceneObject().GetComponentInChildren<XUITauntIcon>());
}

} // namespace
