/*
 * Checks two armory widgets: a row that shows the level of a weapon part in five coloured blocks,
 * and a large card whose fill shows how many parts of a weapon are at their best. Both are loaded
 * from templates onto a shared test screen after the catalogue and the texts are set. Block
 * colours are turned into letters, so that a whole bar, and its blinking during an upgrade, can be
 * compared as a string.
 */
#include "cards/CardDefinitionManager.h"
#include "cards/kinds/WeaponCardDefinition.h"
#include "engine/Time.h"
#include "frontend/armory/XUIMissionWeaponMode_DetailsV3.h"
#include "frontend/armory/XUIPanelWeaponStat.h"
#include "frontend/armory/XUIWeaponPartProgressBars.h"
#include "standin/CardContent.h"
#include "tests/support/CardsTest.h"
#include "tests/ui/widgets/WidgetScreen.h"
#include "ui/render/UIBorder.h"
#include "ui/render/UIImage.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/text/TextManager.h"
#include "ui/text/UIPalette.h"
#include "ui/widgets/XUIButtonHelper.h"

namespace
{

using State = CriteriaPanelData::State;

class WeaponWidgetsTest : public CardsTest
{
protected:
    WeaponWidgetsTest()
    {
        CardDefinitionManager::SetCatalogue(std::move(CardContent("sample/data").catalogue));
        TextManager::Init();
        // Appended after Init, so that percentages come out as a number and a sign, such as "50%",
        // which the test can compare.
        TextManager::Append(TextManager::Texts{{"TX_UNITSVALUE_Percent", "<VALUE>%"}});
    }

    template<class T>
    T& Make(const std::string& name)
    {
        return Widget::Make<T>(*Assets::Load<SceneObject>("templates/armory/" + name + ".json"), screen.desk.GetTransform());
    }

    /// A letter for each block: it's there, missing or off.
    static std::string Describe(const std::vector<Ref<UIBorder>>& blocks)
    {
        std::string text;
        for (const UIBorder* block : blocks) {
            const Color colour = block->GetVertexColour();
            // The colours must match exactly; one that is none of these three counts as off.
            text += colour == UIPalette::cW ? '#' : colour == UIPalette::cRequired ? 'R' : colour == UIPalette::cRecommended ? 'S' : '.';
        }
        return text;
    }

    WidgetScreen screen;
};

TEST_F(WeaponWidgetsTest, ARowTellsHowFarAPartIsAndShouldBe)
{
    struct Case {
        CriteriaPanelData data;
        const char* missionType;
        const char* text;
        const char* name;
        const char* bars;
    };
    const auto* rifle = CardDefinitionManager::CardDefinition<WeaponCardDefinition>("weaponRifleHeron"); // For events with zombies.
    auto& row = Make<XUIPanelWeaponStat>("WeaponStat");
    // In the first case level 2 gives two filled blocks, two upgrades give two required ones, and
    // the fifth stays off. In the second, 999 upgrades are cut at the end of the bar: one filled
    // and four suggested. In the third, the current value 0.5 is a fraction and becomes 50%, while
    // the next value 56 is taken as a percentage already. The name depends on the mission too:
    // damage is called ammo for "rifle" but ZombieDamage for "zombie".
    for (const Case& expected : std::initializer_list<Case>{
             {{.statID = WeaponStatID::Damage, .statValue = 105, .state = State::Required, .currentLevel = 2, .numUpgrades = 2},
              "rifle",
              "105",
              "TX_WeaponPart_ammo",
              "##RR."},
             {{.statID = WeaponStatID::Damage, .statValue = 105, .state = State::Suggested, .currentLevel = 1, .numUpgrades = 999},
              "zombie",
              "105",
              "TX_WEAPON_Statistic_ZombieDamage",
              "#SSSS"},
             {{.statID = WeaponStatID::Stability, .statValue = 0.5f, .statValueNext = 56, .state = State::Met, .currentLevel = 5},
              "zombie",
              "50%>56%",
              "TX_WeaponPart_grip",
              "#####"},
         }) {
        SCOPED_TRACE(expected.text);
        row.Show(expected.data, 1, expected.missionType, rifle);
        EXPECT_EQ(row.button->GetUITextBlock()->GetText(), expected.text);
        EXPECT_EQ(row.uiTextBlockStatName->GetText(), expected.name);
        EXPECT_EQ(Describe(row.uiBorderProgressBars), expected.bars);
        // The upgrade mark goes with a demand that isn't met yet, so it must be hidden in the last
        // case.
        EXPECT_EQ(row.uiImageUpgrade->GetVisibility() == UIElement::VisibilityType::Visible, expected.data.state != State::Met);
    }
    // A row has to work without a weapon and without a mission type as well.
    row.Show({.statID = WeaponStatID::Mag, .currentLevel = 1}, 1, "", nullptr);
    row.SetIsUpgrading(true);
    int changes = 0;
    // Until the clock reaches 4, each frame of 0.25 must show one of two pictures: the level he
    // has, or one block more. Four changes in that time mean that the next block goes on or off
    // about once a second, not with each frame.
    for (std::string before = Describe(row.uiBorderProgressBars), now; Time::time < 4; before = now) {
        World::Frame(0.25f);
        now = Describe(row.uiBorderProgressBars);
        EXPECT_TRUE(now == "#...." || now == "##...") << now;
        changes += now != before;
    }
    EXPECT_EQ(changes, 4);
    // Ending the upgrade must leave the bar at level 1, whichever half of the blinking it was in.
    row.SetIsUpgrading(false);
    EXPECT_EQ(Describe(row.uiBorderProgressBars), "#....");
}

TEST_F(WeaponWidgetsTest, AWeaponWithoutPartsHasNoProgress)
{
    const auto find = [](const char* id) { return CardDefinitionManager::CardDefinition<WeaponCardDefinition>(id); };
    Own("weaponGadgetScanner");
    auto& card = Make<XUIMissionWeaponMode_DetailsV3>("LargeCard");
    card.Populate(*find("weaponGadgetScanner"));
    // With no parts to count the fill has to be a plain 0. This would also fail for NaN, which
    // dividing zero by zero gives.
    EXPECT_EQ(card.uiImageProgress->GetFillAmount(), 0);
    Own("weaponRifle");
    Own("wpartRifleBarrel_1");
    // The same card is filled a second time, so the 0 from before must be replaced: one part of
    // five gives 0.2.
    card.Populate(*find("weaponRifle"));
    EXPECT_FLOAT_EQ(card.uiImageProgress->GetFillAmount(), 0.2f) << "One of five parts is at its best.";
}

} // namespace
