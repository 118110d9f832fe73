/*
 * Starts the program, opens the shop from the map and uses it by touch: it turns the carousel,
 * answers the purchase question, goes through the rewards and stacks dialogs. Each test begins
 * with Open(), which waits for the map and then for the shop. Dialogs and counters need time to
 * move, so most touches are followed by Run() or a wait before the result is checked.
 */
#include "exhibits/menus/ShopScreen.h"
#include "core/Helper.h"
#include "engine/Log.h"
#include "engine/graphics/Camera.h"
#include "engine/input/Input.h"
#include "flow/menus/MenuController.h"
#include "frontend/rewards/ModalDialog_CardReward_V2.h"
#include "player/ProfileManager.h"
#include "tests/support/ProgramTest.h"
#include "ui/framework/root/UIRoot.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/shell/XUIPurchaseButton.h"
#include "ui/shell/dialogs/ModalDialog_GenericConfirmation.h"
#include "ui/shell/strip/MenuOverlay_TopStrip.h"
#include "ui/text/NumberFormats.h"
#include "ui/widgets/XUIButtonHelper.h"
#include "ui/widgets/players/XUICommodityTotal.h"

namespace
{

/// The player looks at what is for sale.
class ShopScreenTest : public ProgramTest
{
protected:
    static void Open()
    {
        Start();
        ASSERT_TRUE(AwaitMode(MenuModes::map));
        Touch("Button: Commodities");
        ASSERT_TRUE(AwaitMode(MenuModes::sampleShop));
    }
    static std::vector<XUIWareRow*> GetRows() { return World::FindSceneObject("StackPanel: Wares")->GetComponentsInChildren<XUIWareRow>(); }
    static ModalDialog_GenericConfirmation* FindQuestion() { return ModalDialog_GenericConfirmation::GetInstance(); }

    const LogCapture log;
};

TEST_F(ShopScreenTest, ThePlayerBuysWhatHeCanPayFor)
{
    Open();
    const std::size_t all = GetRows().size();
    ProfileManager& player = *ProfileManager::Instance();
    const std::int64_t cash = player.Cash();
    Run(0.1f);
    Touch("Button: Carousel Next");
    EXPECT_LT(GetRows().size(), all);
    Touch("Button: Carousel Previous");
    EXPECT_EQ(GetRows().size(), all);

    // The two refusals come first, since only the last answer buys. Cash is compared before each
    // touch, so each round also proves that the answer before it cost nothing.
    for (const char* answer : {"Button: Negative Action", "Button: Header Close", "Button: Positive Action"}) {
        Touch(GetRows().at(0)->purchaseButtonWare->GetSceneObject());
        ASSERT_TRUE(FindQuestion());
        Run(0.3f);
        EXPECT_EQ(player.Cash(), cash) << "The other answers change nothing.";
        Touch(answer);
        Run(0.3f);
        EXPECT_FALSE(FindQuestion());
    }
    // The purchase goes on after the question has closed, so the lower cash has to be awaited.
    EXPECT_TRUE(AwaitThat([&] { return player.Cash() < cash; }));
    ASSERT_TRUE(AwaitThat([] { return ModalDialog_CardReward_V2::IsActive(); }));
    // Asks for the next card at each check until the dialog is done. The dialog is looked up anew
    // each time, as it may vanish between two frames.
    EXPECT_TRUE(AwaitThat([] {
        if (auto* rewards = World::FindObject<ModalDialog_CardReward_V2>())
            rewards->ForceNextCard();
        return !ModalDialog_CardReward_V2::IsActive();
    }));
    const UITextBlock& counter = *MenuOverlay_TopStrip::GetInstance()->commodityCashUI->uiTextBlockValue;
    Run(0.5f);
    // Half a second later the display is still on its way to the new sum; after one more second it
    // must show it exactly.
    EXPECT_NE(counter.GetText(), FormatNumber(player.Cash())) << "It counts.";
    Run(1);
    EXPECT_EQ(counter.GetText(), FormatNumber(player.Cash()));

    // Puts a price of 100,000 crystals on the first row's button, so that the question names the
    // price and what the player has.
    GetRows().at(0)->purchaseButtonWare->Show({.cost = "commodityCrystals:100000"});
    Touch(GetRows().at(0)->purchaseButtonWare->GetSceneObject());
    ASSERT_TRUE(GetRows().at(0)->purchaseButtonWare->IsAsking());
    EXPECT_EQ(FindQuestion()->uiTextBlockPrompts[0]->GetText(),
              fmt::format("It costs 100,000, and you have {}.", FormatNumber(player.Crystals())));
    Run(0.3f);
    Touch("Button: Positive Action");
    Run(0.3f);
    EXPECT_FALSE(GetRows().at(0)->purchaseButtonWare->IsAsking());
    EXPECT_EQ(log.Count(LogLevel::Error), 0) << log.lines.back().second;
}

TEST_F(ShopScreenTest, DialogsLieAboveEachOtherAndGoWithTheirScreen)
{
    Open();
    std::string answers;
    // The name is taken by value, since the task lives on after the call. The captures belong to
    // ask itself, so ask and answers must outlive every open dialog; the last one ends before the
    // test does.
    const auto ask = [&](std::string name) -> Task<> {
        const bool answer = co_await ModalDialog_GenericConfirmation::Ask(
            {.title = name, .prompts = {"Sure?"}, .positivePrompt = "Yes", .negativePrompt = "No"});
        answers += fmt::format("{} {}, ", name, answer);
    };
    World::StartTask(ask("first"));
    Run(0.3f);
    const int height = FindQuestion()->GetSceneObject().GetComponent<UIRoot>()->GetZIndex();
    for (int i = 0; i < 100; ++i) {
        World::StartTask(ask(""));
        Run(0.3f);
        Press(KeyCode::Escape);
        Run(0.3f);
    }
    // Each unnamed dialog adds " false, ", 8 characters, so 100 of them make 800. The text of
    // "first" is missing because that dialog is still open.
    EXPECT_EQ(answers.size(), 100 * std::string(" false, ").size()) << "The back key closes the newest, and that is no answer.";
    answers.clear();
    World::StartTask(ask("second"));
    Run(0.3f);
    // A hundred dialogs have come and gone, and the height must not have climbed with them: the
    // newest lies at most 4 above the first.
    EXPECT_LE(FindQuestion()->GetSceneObject().GetComponent<UIRoot>()->GetZIndex(), height + 4);

    // Beside the box, but not on its text.
    Touch("TextBlock: Prompts");
    Run(0.3f);
    EXPECT_EQ(answers, "");
    // The fixture's Touch() aims at a named object, so a touch beside the box is sent as raw
    // input. The :: picks the input type over that function.
    Input::Send(::Touch{.fingerId = 1, .position = {5, 5}, .phase = TouchPhase::Began});
    Run(0.3f);
    EXPECT_EQ(answers, "second false, ");

    // Leaving the screen also closes "first", open since the start, and its waiting task ends with
    // false.
    MenuController::TransitionToPreviousMode();
    ASSERT_TRUE(AwaitMode(MenuModes::map));
    EXPECT_EQ(answers, "second false, first false, ");
    EXPECT_FALSE(FindQuestion());
    Run(0.6f); // What was dimmed comes back.
    EXPECT_FALSE(MenuController::Instance()->GetUIHelper()->FaderActive());
    EXPECT_FALSE(MenuController::GetUICamera(MenuController::UICameraID::Confirmation)->GetSceneObject().IsActive());
    Touch("Button: Commodities");
    EXPECT_TRUE(AwaitMode(MenuModes::sampleShop)) << "No dialog takes the touches any more.";
    EXPECT_EQ(log.Count(LogLevel::Error), 0) << log.lines.back().second;
}

} // namespace
