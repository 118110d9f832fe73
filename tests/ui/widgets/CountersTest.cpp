/*
 * Tests the counters for cash, experience and energy, and a panel that shows energy in its header.
 * Most steps take the same path: Own sets an amount outright, without adding to the old one, Run
 * lets time pass, and the text, fill or scale of the widget is read back. The length of each Run
 * matters, because widgets count towards a new amount over time or notice it only after a while.
 * The definitions in CountersTest supply the numbers that the expected values are worked out from.
 */
#include "cards/kinds/CommodityCardDefinition.h"
#include "cards/kinds/HeroCardDefinition.h"
#include "data/PlayerPrefsHelper.h"
#include "engine/Time.h"
#include "engine/sound/AudioClip.h"
#include "engine/sound/Sound.h"
#include "engine/sound/SoundBank.h"
#include "flow/MissionServices.h"
#include "flow/menus/MenuController.h"
#include "server/ServerClock.h"
#include "tests/support/CardsTest.h"
#include "tests/ui/widgets/WidgetScreen.h"
#include "timeline/TimelineController.h"
#include "tuning/MetaConsts.h"
#include "ui/framework/panels/UIGrid.h"
#include "ui/render/UIImage.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/shell/MetagameUIManager.h"
#include "ui/shell/ShopServices.h"
#include "ui/text/TextManager.h"
#include "ui/widgets/XUINotifyIcon.h"
#include "ui/widgets/panels/XUIPanelTypeB.h"
#include "ui/widgets/players/XUICommodityTotal.h"
#include "ui/widgets/players/XUICommodityXP.h"
#include "ui/widgets/players/XUITopStripEnergy.h"

namespace
{

/// The counters of the sample, for a player whose first levels take 10, 20 and 30 points of experience.
class CountersTest : public CardsTest
{
protected:
    CountersTest()
    {
        ui.emplace(); // It resets the world.
        // With a produceRate of 0 the energy changes only when a test calls Own. The produceCap of
        // 10 is the amount at which it counts as full.
        Define<CommodityCardDefinition>(R"([
            {"friendlyID": "commodityCash", "cardType": "commodity"},
            {"friendlyID": "commodityXP", "cardType": "commodity"},
            {"friendlyID": "commodityEnergy", "cardType": "commodity", "produceFID": "commodityEnergy", "produceRate": 0, "produceCap": 10}
        ])");
        Define<HeroCardDefinition>(R"([
            {"friendlyID": "heroHero_1_1", "cardType": "hero", "level": 1, "levelUpID": "heroHero_1_2", "levelUpCost": ["commodityXP:10"]},
            {"friendlyID": "heroHero_1_2", "cardType": "hero", "level": 2, "levelUpID": "heroHero_1_3", "levelUpCost": ["commodityXP:20"]},
            {"friendlyID": "heroHero_1_3", "cardType": "hero", "level": 3, "levelUpID": "heroHero_1_4", "levelUpCost": ["commodityXP:30"]},
            {"friendlyID": "heroHero_1_4", "cardType": "hero", "level": 4}
        ])");
        UseDefinitions();
        Own("heroHero_1_1");
        Own("commodityXP", 5);
        Own("commodityCash", 100);
        Own("commodityEnergy", 4);
    }

    template<class T>
    T& Make(const char* name)
    {
        return Widget::Make<T>(*Assets::Load<SceneObject>(fmt::format("templates/players/{}.json", name)), ui->desk.GetTransform());
    }
    static void Run(float seconds)
    {
        // Twenty frames make a second. Rounding keeps a product that lands just below a whole
        // number, as 0.9f * 20 might, from losing a frame.
        for (int i = 0; i < std::lround(seconds * 20); ++i)
            World::Frame(0.05f);
    }

    std::optional<WidgetScreen> ui;
};

} // namespace

TEST_F(CountersTest, AmountsRunToTheNewOne)
{
    auto& counter = Make<XUICommodityTotal>("CommodityTotal");
    const auto getText = [&] { return counter.uiTextBlockValue->GetText(); };
    Run(0.05f);
    EXPECT_EQ(getText(), "100") << "It begins with what there is.";
    Run(1);

    // A run takes one second at an even pace: from 100 to 250 it is at 175 after half of it.
    Own("commodityCash", 250);
    Run(0.5f);
    EXPECT_EQ(getText(), "175");
    EXPECT_EQ(counter.timelineEffectIncrease->GetActiveRange()->identifier, "NumberIncrease");
    Own("commodityXP", 6);
    Run(0.5f);
    EXPECT_EQ(getText(), "250") << "Other cards don't make it begin again.";

    {
        // While the block lives the counter stays at 250, though there are only 50. The run begins
        // when the scope ends, so half a second later it is halfway, at 150.
        const MetagameUIManager::CommodityUpdateBlock block;
        Own("commodityCash", 50);
        Run(0.5f);
        EXPECT_EQ(getText(), "250");
    }
    Run(0.5f);
    EXPECT_EQ(getText(), "150");
    Run(0.5f);
    EXPECT_EQ(getText(), "50");

    // More than 32 bits can hold, so neither the text nor the steps in between may be cut down to
    // them.
    std::int64_t points = 9'000'000'000;
    counter.SetSource(Bind([&] { return points; }));
    Run(1);
    EXPECT_EQ(getText(), "9,000,000,000");
    // The previous value shows at once, without a frame, and the run starts from it: halfway
    // between 5 and 9 thousand million is 7. A negative one, as below, shows as 0.
    counter.SetPreviousValue(5'000'000'000, true);
    EXPECT_EQ(getText(), "5,000,000,000");
    Run(0.5f);
    EXPECT_EQ(getText(), "7,000,000,000");
    counter.SetPreviousValue(-5, true);
    EXPECT_EQ(getText(), "0");
}

TEST_F(CountersTest, ExperienceFillsLevelAfterLevel)
{
    TextManager::Load(R"({"en": {"TX_TOPSTRIP_PlayerLevel": "Level <VALUE>"}})");
    auto& counter = Make<XUICommodityXP>("CommodityXP");
    const auto getFill = [&] { return counter.uiGridProgressLayout->GetColumnDefinitions().at(0).width.value; };
    const auto getLevel = [&] { return counter.uiTextBlockLevel->GetText(); };
    Run(0.05f);
    // 5 of the 10 points for the first level.
    EXPECT_FLOAT_EQ(getFill(), 0.5f);
    EXPECT_EQ(getLevel(), "Level 1");

    counter.SetUpdateDelay(1);
    // 45 points use up the levels of 10 and 20 and leave 15 of 30, so level 3 is half full as
    // well. The fill ends where it began, and only the level text tells the two apart.
    Own("commodityXP", 10 + 20 + 15);
    // Counted from Own, with a delay of one second: at 0.9 nothing has moved, at 1.3 the first
    // level is filling, at 1.7 the next has begun, and at 4.2 everything is at rest.
    Run(0.9f);
    EXPECT_FLOAT_EQ(getFill(), 0.5f) << "It waits.";
    Run(0.4f);
    EXPECT_GT(getFill(), 0.6f);
    EXPECT_EQ(getLevel(), "Level 1");
    EXPECT_NE(counter.uiImage->GetScale(), Vector2::one) << "The icon pulses.";
    Run(0.4f);
    EXPECT_LT(getFill(), 0.5f) << "The next level begins empty.";
    Run(2.5f);
    EXPECT_FLOAT_EQ(getFill(), 0.5f);
    EXPECT_EQ(getLevel(), "Level 3");
    EXPECT_EQ(counter.uiImage->GetScale(), Vector2::one);

    // Nobody has to look at his profile until there is a reason, and no longer than he has done so.
    const auto hasBadge = [&] { return counter.notifyIcon->uiElementContent->GetSceneObject().IsActive(); };
    const auto hasChest = [&] { return counter.uiImageChest->GetVisibility() == UIElement::VisibilityType::Visible; };
    EXPECT_FALSE(hasBadge());
    MetaConstsManager::isLoaded = true;
    // The player is at level 3 by now, so just reaching the prompt level is enough for the badge.
    MetaConstsManager::metaConsts->playerProfilePromptXPLevel = 3;
    // Nothing tells the counter of this change, so it gets a little over a second to notice.
    Run(1.1f);
    EXPECT_TRUE(hasBadge());
    EXPECT_FALSE(hasChest());
    PlayerPrefsHelper::WriteBool(ExperienceFollower::prefKeyProfileViewed, true);
    Run(3);
    EXPECT_FALSE(hasBadge());
    // The profile still counts as viewed, yet this value brings the badge back, now together with
    // the chest.
    MetaConstsManager::metaConsts->exp18Data = MetaABTestString(JsonValue("user"));
    Run(1.1f);
    EXPECT_TRUE(hasBadge());
    EXPECT_TRUE(hasChest());
}

TEST_F(CountersTest, EnergyTellsWhatHasComeSinceItWasSeen)
{
    auto& counter = Make<XUITopStripEnergy>("TopStripEnergy");
    const auto isPulsing = [&] { return counter.uiTextBlockValue->GetScale() != Vector2::one; };
    counter.Show("commodityEnergy");
    // An unknown commodity is ignored, and the counter goes on showing energy.
    counter.Show("commodityUnknown");
    Run(0.2f);
    EXPECT_EQ(counter.uiTextBlockValue->GetText(), "4");
    // An amount beyond 32 bits is shown as the largest signed 32-bit number and doesn't wrap
    // round.
    Own("commodityEnergy", std::numeric_limits<std::int64_t>::max());
    counter.Show("commodityEnergy");
    EXPECT_EQ(counter.uiTextBlockValue->GetText(), "2,147,483,647");
    Own("commodityEnergy", 4);
    counter.Show("commodityEnergy");
    const float fill = counter.uiImageEnergy->GetFillAmount();
    EXPECT_FALSE(isPulsing());
    // A loss changes text and fill but doesn't pulse; the rise from 3 to 10 below does. That
    // reaches the cap, so the fill is exactly 1.
    Own("commodityEnergy", 3);
    Run(1.2f);
    EXPECT_EQ(counter.uiTextBlockValue->GetText(), "3");
    EXPECT_FALSE(isPulsing());
    EXPECT_NE(counter.uiImageEnergy->GetFillAmount(), fill);
    Own("commodityEnergy", 10);
    Run(1.2f);
    EXPECT_TRUE(isPulsing());
    EXPECT_EQ(counter.uiImageEnergy->GetFillAmount(), 1);
    Run(1);

    // Another player has seen nothing yet.
    Own("commodityEnergy", 11);
    // Going from 10 to 11 is a rise too, but the profile changes before a frame runs. What the
    // first player has seen must not be held against the second.
    ProfileManager::Instance()->SetIdentity({.profileID = MetaID("another")});
    counter.Show("commodityEnergy");
    Run(0.2f);
    EXPECT_FALSE(isPulsing());
}

TEST_F(CountersTest, ATouchOffersEnergyWhereThereIsRoom)
{
    std::vector<std::string> offered;
    // Both hooks capture locals by reference: offers are collected in the vector, and a change of
    // isIdle counts from the next touch on.
    ShopServices::lookAtEnergy = Bind([&](const std::string& commodity) { offered.push_back(commodity); });
    bool isIdle = true;
    MissionServices::isScreenIdle = Bind([&] { return isIdle; });
    auto& counter = Make<XUITopStripEnergy>("TopStripEnergy");
    Run(0.1f);
    WidgetScreen::Touch(counter);
    EXPECT_TRUE(offered.empty()) << "It shows nothing.";
    counter.Show("commodityEnergy");
    Run(0.1f);
    // Energy is offered in the first case alone: on the map, with an idle screen and 4 below the
    // cap of 10. The second is full, the third has a busy screen in another mode, and the fourth
    // is idle but in a game.
    const struct {
        MenuModes mode;
        bool isIdle;
        std::int64_t amount;
        bool isOffered;
    } cases[] = {{MenuModes::map, true, 4, true},
                 {MenuModes::map, true, 10, false},
                 {MenuModes::arenaMission, false, 4, false},
                 {MenuModes::inGame, true, 4, false}};
    for (const auto& each : cases) {
        currentMenuMode = each.mode;
        isIdle = each.isIdle;
        Own("commodityEnergy", each.amount);
        // Emptied in each round, so that an earlier offer can't pass for a new one.
        offered.clear();
        WidgetScreen::Touch(counter);
        EXPECT_EQ(offered, each.isOffered ? std::vector<std::string>{"commodityEnergy"} : std::vector<std::string>()) << each.amount;
    }
}

TEST_F(CountersTest, APanelTellsTheEnergyUntilItSaysSomethingElse)
{
    auto& panel = ui->Make<XUIPanelTypeB>("PanelTypeB");
    const auto getText = [&] { return panel.uiTextBlockHeaderSubLeft->GetText(); };
    const Color colour = panel.uiTextBlockHeaderSubLeft->GetFontColour();
    panel.PopulateHeaderEnergy("commodityEnergy", true);
    EXPECT_EQ(getText(), "4");
    EXPECT_EQ(panel.uiImageHeader->GetAtlasSprite(), "MET_Stamina_Empty");
    // The panel keeps following the amount, so 7 appears without another call to
    // PopulateHeaderEnergy.
    Own("commodityEnergy", 7);
    Run(1.1f);
    EXPECT_EQ(getText(), "7");
    // A text of its own ends the following, so 8 must not appear. The unknown commodity after it
    // changes nothing either, and the font colour is back to what it was before the energy was
    // shown.
    panel.PopulateHeaderSubText("Closed");
    Own("commodityEnergy", 8);
    panel.PopulateHeaderEnergy("commodityOfTomorrow", false);
    Run(1.1f);
    EXPECT_EQ(getText(), "Closed");
    EXPECT_EQ(panel.uiTextBlockHeaderSubLeft->GetFontColour(), colour);
    EXPECT_EQ(panel.uiImageHeader->GetVisibility(), UIElement::VisibilityType::Collapsed);

    // Ratios are brought into the range from 0 to 1. NAN needs its own case because comparisons
    // with it are false, so std::clamp would hand it through; here it must give 0. All pairs hold
    // floats, as the list needs a single type.
    for (const auto& [ratio, fill] : {std::pair(1.7f, 1.f), std::pair(-0.2f, 0.f), std::pair(NAN, 0.f)}) {
        panel.ShowProgress(ratio, false);
        EXPECT_EQ(panel.uiImageProgress->GetFillAmount(), fill);
    }
}
