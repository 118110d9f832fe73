/*
 * Checks what an armory panel shows for weapons that are owned, equipped, for sale or locked, how
 * long its upgrade countdown runs, and which statistics are listed for a weapon. The fixture gives
 * the player an equipped rifle and loads one panel, which the tests fill again and again through
 * Populate. The marks are read back as a short string of letters, so one comparison covers both
 * those that must be there and those that must not. The statistics need no panel and are compared
 * as one line of text per weapon.
 */
#include "cards/kinds/WeaponCardDefinition.h"
#include "cards/loadouts/EquippedWeapons.h"
#include "flow/LessonServices.h"
#include "frontend/armory/WeaponStatistics.h"
#include "frontend/armory/XUIPanelArmory.h"
#include "missions/data/MissionWeaponSpec.h"
#include "standin/CardContent.h"
#include "tests/support/CardsTest.h"
#include "tests/ui/widgets/WidgetScreen.h"
#include "ui/render/UIBorder.h"
#include "ui/render/UIImage.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/shell/Colours.h"
#include "ui/text/TextManager.h"
#include "ui/widgets/XUIButtonHelper.h"
#include "ui/widgets/options/XUICountdown.h"

namespace
{

/// The player has a rifle, which he takes along.
class WallPanelTest : public CardsTest
{
protected:
    // The catalogue has to be set before the rifle is owned and equipped, since both go by its ID.
    WallPanelTest()
    {
        CardDefinitionManager::SetCatalogue(std::move(CardContent("sample/data").catalogue));
        TextManager::Init();
        Own("weaponRifle");
        EquipWeaponLocal("rifle", "rifle", "weaponRifle");
    }

    /// What it shows, by the first letters: locked, owned, equipped, alert.
    std::string Describe() const
    {
        const auto isShown = [](const UIElement* element) { return element->GetVisibility() == UIElement::VisibilityType::Visible; };
        std::string text;
        // Letters are added in this order whatever the panel does, so "OE" means owned and
        // equipped with neither lock nor alert, and an empty string means that all four are
        // hidden.
        for (const auto& [element, letter] : std::initializer_list<std::pair<const UIElement*, char>>{
                 {panel.uiImageLocked, 'L'}, {panel.uiElementOwned, 'O'}, {panel.uiImageEquipped, 'E'}, {panel.uiImageAlert, 'A'}})
            if (isShown(element))
                text += letter;
        return text;
    }
    // Neither required nor recommended statistics are set here; a test that needs them adds them
    // to the returned setup.
    XUIPanelArmory::Setup Show(const char* weapon) const
    {
        return {.weapon = &Get<WeaponCardDefinition>(weapon), .missionType = "rifle", .showEquippedState = true};
    }
    // A demand names one statistic alone, so the outcome hangs on the damage of the weapon.
    static std::shared_ptr<const MissionWeaponSpec> Demand(float damage)
    {
        auto spec = std::make_shared<MissionWeaponSpec>();
        spec->type = "rifle";
        spec->stats[WeaponStatID::Damage] = damage;
        return spec;
    }

    // The order of these two members matters: the panel is made under the desk of the screen, so
    // the screen must be there first. Both are made before the constructor's body runs, so the
    // panel exists before the catalogue is set and gets its content later from Populate.
    WidgetScreen screen;
    XUIPanelArmory& panel =
        Widget::Make<XUIPanelArmory>(*Assets::Load<SceneObject>("templates/armory/WallPanel.json"), screen.desk.GetTransform());
};

TEST_F(WallPanelTest, TellsWhoseAWeaponIsAndWhetherItIsGoodEnough)
{
    panel.Populate(Show("weaponRifle"));
    EXPECT_EQ(Describe(), "OE");
    // The same panel is filled again, so the marks of the rifle have to vanish, not just fail to
    // be set.
    panel.Populate(Show("weaponRifleHeavy"));
    EXPECT_EQ(Describe(), "");
    EXPECT_TRUE(panel.button->IsEnabled()) << "He can buy it.";
    panel.Populate(Show("weaponRiflePhoenix"));
    EXPECT_EQ(Describe(), "L");
    EXPECT_EQ(panel.uiTextBlockZone->GetText(), TextManager::Msg("TX_WeaponPurchase_ComingSoon")) << "He is told why.";
    EXPECT_EQ(panel.uiBorderRarity->GetVertexColour(), colourRarityUnknownBG1);

    XUIPanelArmory::Setup setup = Show("weaponRifle");
    setup.recommendedStats = Demand(1000);
    panel.Populate(setup);
    EXPECT_EQ(Describe(), "OE") << "Nothing is required.";
    // A required damage of 10 is met while the recommended 1000 is not, which gives the alert in
    // its milder form. The alert takes the place of the equipped mark: "OA", not "OEA".
    setup.requiredStats = Demand(10);
    panel.Populate(setup);
    EXPECT_EQ(Describe(), "OA");
    // The colour is kept because the letters are the same in both cases; missing the requirement
    // differs from missing the recommendation by colour alone.
    const Color recommended = panel.uiImageAlert->GetVertexColour();
    setup.requiredStats = Demand(1000);
    panel.Populate(setup);
    EXPECT_EQ(Describe(), "OA");
    EXPECT_NE(panel.uiImageAlert->GetVertexColour(), recommended);

    // From here on the lesson wants weaponRifleHeavy bought and the others hidden. Even the rifle
    // he owns then shows as locked with its button off, while the wanted weapon looks as before.
    LessonServices::lessonValue = Bind(+[](std::string_view key) {
        return std::string(key == "hideOtherWeapons" ? "yes" : key == "buyWeapon" ? "weaponRifleHeavy" : "");
    });
    panel.Populate(setup);
    EXPECT_EQ(Describe(), "L");
    EXPECT_FALSE(panel.button->IsEnabled());
    panel.Populate(Show("weaponRifleHeavy"));
    EXPECT_EQ(Describe(), "");
}

TEST_F(WallPanelTest, CountsDownToTheLastDelivery)
{
    // Puts a card into the profile whose upgrade ends the given time from now.
    const auto upgrade = [](const std::string& part, std::chrono::seconds duration) {
        ProfileManager::Instance()->AddCard({.fID = part, .iID = MetaID(part), .levelUpTime = ServerTime(ServerTime().Time() + duration)});
    };
    // The barrel's 30 seconds are expected as the maximum, though the thermal takes 300. So the
    // result is not simply the latest time among all his cards: the thermal part doesn't count for
    // this rifle.
    upgrade("wpartRifleGrip_0", std::chrono::seconds(5));
    upgrade("wpartRifleBarrel_0", std::chrono::seconds(30));
    upgrade("wpartRifleThermal_0", std::chrono::seconds(300));
    panel.Populate(Show("weaponRifle"));
    EXPECT_TRUE(panel.countdownUpgrade->IsRunning());
    EXPECT_EQ(XUIPanelArmory::MaximumWeaponStatUpgradeTime(Get<WeaponCardDefinition>("weaponRifle")),
              ProfileManager::Instance()->FindCard("wpartRifleBarrel_0")->levelUpTime);
    // Forty frames of one second go past the 30 of the barrel but stay far below 300, so the
    // countdown would still be there if it followed the thermal.
    for (int i = 0; i < 40; ++i)
        World::Frame(1);
    EXPECT_FALSE(panel.countdownUpgrade->GetSceneObject().IsActive());
}

TEST_F(WallPanelTest, StatisticsAreThoseOfHisWeaponOrOfWhatHeCouldHave)
{
    struct Case {
        const char* weapon;
        bool isOwned;
        const char* lines;
    };
    // For a weapon he doesn't own, the five ranges are listed, in the order 0, 1, 4, 2, 3; for one
    // he owns, WeaponPoints stands in their place. The order of the lines counts too: the win
    // streaks for PvP and Arena change places between the first two cases.
    for (const Case& expected : std::initializer_list<Case>{
             {"weaponRifleKestrel", false, "@0 @1 @4 @2 @3 PvPWinStreaks=3 ArenaWinStreaks=5 ArenaKillStreak=14 RateOfFire ReloadTime"},
             {"weaponRifleKestrel", true, "WeaponPoints ArenaWinStreaks=5 PvPWinStreaks=3 ArenaKillStreak=14 RateOfFire ReloadTime"},
             {"weaponRifleBadger", false, "*RobotDamage RobotDamage=255-390 @0 @1 @4 @2 @3 RateOfFire ReloadTime"},
             {"weaponRifleHeron", true,
              "*ZombieDamage ZombieDamage=165 WeaponPoints ArenaWinStreaks=5 PvPWinStreaks=2 ArenaKillStreak=12 RateOfFire ReloadTime"},
             {"weaponPistol", true, "WeaponPoints RateOfFire ReloadTime"},
         }) {
        std::string lines;
        for (const WeaponStatistic& line : GetWeaponStatistics(Get<WeaponCardDefinition>(expected.weapon), expected.isOwned)) {
            lines += lines.empty() ? "" : " ";
            // Values are compared just for damage and streaks. WeaponPoints, RateOfFire and
            // ReloadTime are checked by name and place, so their numbers may change without
            // breaking the test.
            const bool hasNumber = line.name.ends_with("Damage") || line.name.ends_with("Streaks") || line.name.ends_with("Streak");
            lines += line.kind == WeaponStatistic::Kind::Range       ? "@" + std::to_string(int(line.stat))
                     : line.kind == WeaponStatistic::Kind::Specialty ? "*" + line.name
                                                                     : line.name + (hasNumber ? "=" + line.value : "");
        }
        EXPECT_EQ(lines, expected.lines) << expected.weapon;
    }
}

} // namespace
