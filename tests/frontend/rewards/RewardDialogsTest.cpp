/*
 * Plays through the dialogs for rewards, boosts and prizes as a player would, with touches and
 * keys, and reads what they show. The fixture brings the program to the map before a test body
 * runs. A test then opens a dialog, takes it from the world with Find, lets time pass with Run and
 * compares texts, counts or visibility. Dialogs with an answer are started as tasks, whose handles
 * tell whether they have ended and with what. An error in the log fails the test, even if its own
 * checks pass.
 */
#include "cards/StarBarManager.h"
#include "cards/loadouts/PerkSlots.h"
#include "core/Helper.h"
#include "engine/Assets.h"
#include "engine/Log.h"
#include "frontend/cards/CardDialogs.h"
#include "frontend/cards/Obtain.h"
#include "frontend/cards/XUIMiniCard.h"
#include "frontend/cards/XUIPanelUpgradeGearPerkCardStat.h"
#include "frontend/cards/XUIStarBar.h"
#include "frontend/rewards/ModalDialog_CardLevelUp.h"
#include "frontend/rewards/ModalDialog_CardReward_V2.h"
#include "frontend/rewards/ModalDialog_Consumables.h"
#include "frontend/rewards/ModalDialog_GachaPrizes.h"
#include "frontend/rewards/ModalDialog_MiniCardOptions.h"
#include "frontend/rewards/ModalDialog_PurchaseGoldSquare.h"
#include "player/CardRequests.h"
#include "player/MetaCard.h"
#include "player/ProfileManager.h"
#include "tests/support/ProgramTest.h"
#include "ui/framework/panels/UIStackPanel.h"
#include "ui/framework/root/UIRoot.h"
#include "ui/render/UIImage.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/shell/XUIPurchaseButton.h"
#include "ui/shell/strip/MenuOverlay_TopStrip.h"
#include "ui/widgets/XUIButtonHelper.h"
#include "ui/widgets/players/XUICommodityTotal.h"

namespace
{

/// The player is in the menus.
class RewardDialogsTest : public ProgramTest
{
protected:
    // EXPECT rather than ASSERT, since a fatal assertion returns from its function and can't be
    // used in a constructor.
    RewardDialogsTest()
    {
        Start();
        EXPECT_TRUE(AwaitMode(MenuModes::map));
        Run(0.5f);
    }
    // The message is put together only if the check fails, so back() isn't called on a log without
    // lines when all went well.
    ~RewardDialogsTest() override { EXPECT_EQ(log.Count(LogLevel::Error), 0) << log.lines.back().second; }

    // Gives the dialog half a second to come up, then takes it from the world. It must have been
    // opened before the call, as the result is dereferenced at once.
    template<class Dialog>
    static Dialog& Find()
    {
        Run(0.5f);
        return *World::FindObject<Dialog>();
    }

    // Constructed before the constructor's body runs, so errors during the start count too.
    const LogCapture log;
};

TEST_F(RewardDialogsTest, AnUpgradeCountsToItsNewNumbers)
{
    const SharedCard card = ProfileManager::Instance()->FindCard("perkCalm_1_0");
    // The handle is kept because the task ends when the dialog closes, which the last check relies
    // on.
    const auto showing = World::StartTask(ModalDialog_CardLevelUp::Present(
        {.card = card,
         .statList = {
             {.name = "Reward", .spriteName = "Cash", .deltaValue = 5, .isReward = true},
             {.name = "Same", .spriteName = "Cash", .value = 4},
             {.name = "Reload", .spriteName = "Cash", .value = 10, .deltaValue = 2.5f, .displayType = DisplayType::Percent_1DP_Trim},
             {.commodityType = "commodityGearPts", .name = "Points", .spriteName = "Cash", .value = 7, .deltaValue = 20}}}));
    const auto& dialog = Find<ModalDialog_CardLevelUp>();
    // Rows that don't show are left out. That is how the test sees that "Reward", which is marked
    // as a reward, and "Same", which has no gain, get no line.
    const auto getTexts = [&] {
        std::string texts;
        for (const auto& row : dialog.detailsStats)
            if (row->GetSceneObject().RequireComponent<UIElement>().GetVisibility() == UIElement::VisibilityType::Visible)
                texts += row->uiTextBlockName->GetText() + ": " + row->uiTextBlockValue->GetText() + "; ";
        return texts;
    };
    // Half a second has passed in Find: the first row still has its old number with the gain
    // beside it, and the second has nothing yet.
    EXPECT_TRUE(getTexts().starts_with("Reload: 10% ")) << getTexts();
    EXPECT_TRUE(getTexts().ends_with("+2.5%; Points: ; ")) << getTexts();
    Run(2.5f);
    // The gain has gone into the number, 10 + 2.5 = 12.5. The points show what was added, +20, and
    // not the 7 they started from.
    EXPECT_EQ(getTexts(), "Reload: 12.5%; Points: +20; ");
    Touch(dialog.uiTextBlockTitle->GetSceneObject()); // Wherever he touches it.
    Run(0.5f);
    EXPECT_FALSE(showing.IsRunning());
}

TEST_F(RewardDialogsTest, ATokenIsUsedUpAndAnotherIsBoughtFirst)
{
    ModalDialog_Consumables::Open();
    auto& dialog = Find<ModalDialog_Consumables>();
    // Picks a card by its place among the dialog's mini cards, counted from 0. The cards are
    // looked up again at each call, so no pointer outlives a change of the list.
    const auto choose = [&](std::size_t index) {
        Touch(dialog.GetSceneObject().GetComponentsInChildren<XUIMiniCard>()[index]->GetButton().GetSceneObject());
        Run(0.1f);
    };
    const auto getCount = [](const char* id) { return ProfileManager::Instance()->Commodity(id); };
    // Nothing has been chosen yet, so the dialog comes up with this one selected.
    EXPECT_EQ(dialog.uiTextBlockName->GetText(), "Cash boost");
    Touch(dialog.buttonUse->GetSceneObject());
    EXPECT_TRUE(AwaitThat([] { return ProfileManager::Instance()->IsMiscCardActive("miscCrown_CashBst"); }));
    Run(0.1f);
    // One is left, so the disabled button below can't be due to an empty stock.
    EXPECT_EQ(getCount("commodityCashBst"), 1);
    EXPECT_FALSE(dialog.buttonUse->IsEnabled()) << "It still does something.";

    choose(4);
    EXPECT_EQ(dialog.uiTextBlockName->GetText(), "Experience boost");
    // The space in front matters: without it a price of 160 would pass as well.
    EXPECT_TRUE(dialog.buttonUse->GetUITextBlock()->GetText().ends_with(" 60")) << "He sees what it costs.";
    // Read before the touch, so that the difference afterwards is the price alone.
    const std::int64_t cash = getCount("commodityCash");
    Touch(dialog.buttonUse->GetSceneObject());
    EXPECT_TRUE(AwaitThat([] { return ProfileManager::Instance()->IsMiscCardActive("miscXPBst"); }));
    EXPECT_EQ(getCount("commodityCash"), cash - 60);
    // One touch has bought the token and used it: the cash is down by 60, the boost is active and
    // none is left over.
    EXPECT_EQ(getCount("commodityXPBst"), 0);
    choose(1);
    EXPECT_FALSE(dialog.buttonUse->IsEnabled()) << "It's for missions.";
    Press(KeyCode::Escape);
    Run(0.5f);
    EXPECT_FALSE(ModalDialog_Consumables::IsOpen());
}

TEST_F(RewardDialogsTest, ABoostGrowsWithEachPurchase)
{
    // The request is made in the capture, so it is sent once, while the body is run again at each
    // poll. The purchase must be complete before the dialog asks for payment.
    ASSERT_TRUE(AwaitThat([request = RequestPurchaseItemMultiple("crystals5", 2)] { return request->ResponseComplete(); }));
    const auto buying = World::StartTask(ModalDialog_PurchaseGoldSquare::Ask(0));
    auto& dialog = Find<ModalDialog_PurchaseGoldSquare>();
    EXPECT_EQ(dialog.uiTextBlockLevel->GetText() + dialog.uiTextBlockValueCurrent->GetText(), "Boosts its perk by 5%");
    // One press buys one level. The loop waits for the level itself and then gives the dialog a
    // moment to show it, so a second press can't come before the first has counted.
    for (const std::int32_t level : {1, 2}) {
        dialog.buttonPurchase->Press();
        EXPECT_TRUE(AwaitThat([&] { return GetPerkBoost(0).level == level; }));
        Run(0.2f);
        EXPECT_EQ(dialog.uiTextBlockLevel->GetText(), fmt::format("Level {}", level));
    }
    // A level is worth 5%: two give 10%, and the third would give 15%.
    EXPECT_EQ(dialog.uiTextBlockValueCurrent->GetText() + ", " + dialog.uiTextBlockValueNext->GetText(), "10% stronger, Next: 15%");
    Press(KeyCode::Escape);
    Run(0.5f);
    // The result is there once the dialog has closed. It is asserted first because the next line
    // dereferences it.
    ASSERT_TRUE(buying.GetResult());
    EXPECT_EQ(*buying.GetResult(), 2);
}

TEST_F(RewardDialogsTest, OptionsLieOverTheirCard)
{
    std::string chosen;
    // Each choice adds its name to the text, so the text tells which options ran, in what order
    // and how often. The name is held by value and the text by reference, so the options mustn't
    // be used after this test.
    const auto choose = [&](const char* name) { return Bind([&chosen, name] { chosen += name; }); };
    ModalDialog_MiniCardOptions::Options options;
    ModalDialog_MiniCardOptions::AddDefault(options, "One", choose("one"));
    ModalDialog_MiniCardOptions::AddDefault(options, "Two", choose("two"));
    // An option without a caption takes up a place in the list, but its button is collapsed, as
    // the loop checks.
    ModalDialog_MiniCardOptions::Add(options, "", choose("nothing"));
    const SceneObject& focus = *World::FindSceneObject("Button: Ground");
    // The three rounds are: the first option, the second, and the back key. The last leaves
    // "onetwo" as it was, since closing the dialog chooses nothing.
    for (const char* answer : {"one", "onetwo", "onetwo"}) {
        ModalDialog_MiniCardOptions::Show(focus.GetComponent<UIElement>(), options);
        auto& dialog = Find<ModalDialog_MiniCardOptions>();
        EXPECT_EQ(dialog.buttonOptions[2]->GetVisibility(), UIElement::VisibilityType::Collapsed);
        const auto getPlace = [](const SceneObject& object) { return UIHelper::GetRegionRect(object.RequireComponent<UIElement>()); };
        EXPECT_NEAR(getPlace(dialog.uiCanvasItem->GetSceneObject()).GetCenter().y, getPlace(focus).GetCenter().y, 2);
        // What has been chosen so far decides what this round does.
        if (chosen.empty())
            Touch(dialog.buttonOptions[0]->GetSceneObject());
        else if (chosen == "one")
            Touch(dialog.buttonOptions[1]->GetSceneObject());
        else
            Press(KeyCode::Escape);
        Run(0.5f);
        EXPECT_EQ(chosen, answer);
    }
}

TEST_F(RewardDialogsTest, TheStripCountsWhatHasBeenSeen)
{
    const UITextBlock& counter = *MenuOverlay_TopStrip::GetInstance()->commodityCashUI->uiTextBlockValue;
    // Lets the counter come to rest, so the text kept for comparison isn't one from the middle of
    // a count.
    Run(2);
    const std::string before = counter.GetText();
    // The lambda captures nothing, and it mustn't: its closure is gone after this statement, while
    // the coroutine goes on running.
    const auto buying = World::StartTask([]() -> Task<> {
        const auto rewards = co_await Obtain({.request = Bind([] { return RequestPurchaseItem("cash1000"); })});
        if (rewards)
            co_await ShowRewards({.packs = *rewards});
    }());
    ASSERT_TRUE(AwaitThat([] { return World::FindObject<ModalDialog_CardReward_V2>() != nullptr; }));
    Run(2);
    // The purchase is through, but its card is still on show, so the strip keeps the old amount.
    EXPECT_EQ(counter.GetText(), before);
    // At most 100 rounds of 0.1 seconds, so a dialog that doesn't end fails the test instead of
    // hanging it. The dialog is looked up in each round because it may have closed since the last
    // one.
    for (int i = 0; i < 100 && buying.IsRunning(); ++i) {
        if (auto* dialog = World::FindObject<ModalDialog_CardReward_V2>())
            dialog->ForceNextCard();
        Run(0.1f);
    }
    Run(2);
    EXPECT_NE(counter.GetText(), before);
}

TEST_F(RewardDialogsTest, TwoPacksOfOneDeckListEachCardOnce)
{
    ModalDialog_GachaPrizes::ShowPacks({.packs = {"Supply", "Epic"}, .highestRegion = 1});
    Map<std::string, int> counts;
    // The count goes up before it is compared: a card gives 1 at first sight and 2 at the next,
    // which fails with its ID.
    for (const XUIMiniCard* card : Find<ModalDialog_GachaPrizes>().GetSceneObject().GetComponentsInChildren<XUIMiniCard>())
        EXPECT_EQ(++counts[card->GetMetaCard()->fID], 1) << card->GetMetaCard()->fID;
    // Without this, a dialog that shows no cards would pass.
    EXPECT_FALSE(counts.empty());
}

TEST_F(RewardDialogsTest, ChancesAddUpTo100Percent)
{
    for (const char* pack : {"Epic", "Supply", "Squad"}) {
        ModalDialog_GachaPrizes::ShowPacks({.packs = {pack}, .highestRegion = 1, .chance = ModalDialog_GachaPrizes::Chance::Flat});
        const auto& dialog = Find<ModalDialog_GachaPrizes>();
        // The chances may come later than the dialog, so their panel is awaited before they are
        // read.
        ASSERT_TRUE(AwaitThat([&] { return dialog.uiElementChances->GetVisibility() == UIElement::VisibilityType::Visible; }));
        int sum = 0;
        for (std::size_t i = 0; i < dialog.uiElementRarities.size(); ++i)
            if (dialog.uiElementRarities[i]->GetVisibility() == UIElement::VisibilityType::Visible) {
                // The number follows the last space, and stoi stops at the percent sign: a text
                // ending in " 12%" adds 12. The numbers are whole, so they must have been rounded
                // in a way that still gives exactly 100.
                const std::string& text = dialog.uiTextBlockRarities[i]->GetText();
                sum += std::stoi(text.substr(text.rfind(' ') + 1));
            }
        EXPECT_EQ(sum, 100) << pack;
        Press(KeyCode::Escape);
        // The dialog needs time to go, or the next round's Find could return this one.
        Run(1);
    }
}

TEST_F(RewardDialogsTest, ABarCountsSmallGainsOnLargeAmounts)
{
    StarBarManager::StoreRewards(StarBarManager::Usage::PointsTarget,
                                 {{.region = 0, .index = 0, .stars = 50'000'000, .rewards = {"commodityCash:200"}}});
    auto& bar =
        Widget::Make<XUIStarBar>(*Assets::Load<SceneObject>("templates/cards/StarBar.json"), World::FindObject<UIRoot>()->GetTransform());
    bar.Setup({.usage = StarBarManager::Usage::PointsTarget});
    // The first amount is where the bar starts. A float can't hold it, since above 16,777,216 it
    // no longer has every whole number, so a gain of 10 is easily lost in such arithmetic.
    bar.Show({.collected = 20'000'001});
    Run(0.2f);
    bar.Show({.collected = 20'000'011});
    // Far longer than a count should take. A bar that is still animating now would be one that
    // doesn't reach its amount.
    Run(10);
    EXPECT_FALSE(bar.GetIsAnimating());

    const auto* gain = Helper::FindInChildren<UIImage>(&bar.GetSceneObject(), "Image: Star Delta");
    EXPECT_EQ(gain->GetVisibility(), UIElement::VisibilityType::Visible);
    // The same amount again is a gain of nothing, so the number from before must not stay.
    bar.Show({.collected = 20'000'011});
    EXPECT_EQ(gain->GetVisibility(), UIElement::VisibilityType::Hidden) << "Its number has gone.";
}

} // namespace
