/*
 * Drives the VIP dialog as a player would, with keys, touches and offer requests, and checks when
 * it comes up by itself, which taps buy, what a purchase changes and how the dialog looks. Each
 * test calls Open() to reach the map before it shows the dialog, through ShopServices or
 * Dialog::Open, and AwaitDialog() then waits until it can be used. LetPass() moves the server's
 * clock and the client's together, so that both agree on the day.
 */
#include "cards/VIPManager.h"
#include "engine/graphics/Camera.h"
#include "engine/input/Input.h"
#include "flow/menus/MenuController.h"
#include "flow/menus/ScreenSteps.h"
#include "frontend/rewards/ModalDialog_CardReward_V2.h"
#include "frontend/store/vip/ModalDialog_PurchaseVIP.h"
#include "frontend/store/vip/XUIPanelPurchaseCommodityVIPInfo.h"
#include "frontend/store/vip/XUIPanelPurchaseVIP.h"
#include "frontend/tutorial/TutorialManager.h"
#include "platform/SettingsManager.h"
#include "player/CardRequests.h"
#include "player/ProfileManager.h"
#include "server/RequestHandle.h"
#include "server/ServerClock.h"
#include "tests/support/ScreenPictureTest.h"
#include "timeline/TimelineController.h"
#include "tuning/MetaConsts.h"
#include "ui/framework/lookup/UIHelper.h"
#include "ui/framework/root/UIRoot.h"
#include "ui/render/UIImage.h"
#include "ui/shell/ShopServices.h"
#include "ui/shell/XUIPurchaseButton.h"
#include "ui/shell/dialogs/ModalDialog_GenericConfirmation.h"
#include "ui/widgets/XUIButtonHelper.h"

namespace
{

using enum MenuModes;
using Dialog = ModalDialog_PurchaseVIP;

class VIPTest : public ScreenPictureTest
{
protected:
    VIPTest() : ScreenPictureTest(false) {}

    void Open()
    {
        Start();
        ASSERT_TRUE(AwaitMode(map));
        SettingsManager::Instance()->SetSpendLimit("commodityHard", 100); // He isn't asked whether he means it.
    }
    static Dialog* AwaitDialog()
    {
        // An open dialog isn't enough: while the client still waits for the server, a touch would
        // come too early.
        AwaitThat([] { return Dialog::IsOpen() && !UIHelper::IsWaitingForServer(); });
        Run(0.5f);
        return ModalDialogPrefabBase::FindOpen<Dialog>();
    }
    void LetPass(std::chrono::seconds time)
    {
        // The server takes the whole distance from the real time, not a step, so the steps are
        // summed here: a day and then 31 days send 86400 and then 2764800. The client's clock is
        // read from the server afterwards, so the order matters.
        ahead += time;
        SetFaults(fmt::format(R"({{"secondsAhead": {}}})", ahead.count()));
        ServerClock::SetServerTime(server->GetTime());
    }
    // True only if the answer came in time and was acknowledged as Done. A refusal and a timeout
    // both give false, and after a timeout nothing is acknowledged.
    static bool Does(const std::shared_ptr<RequestHandle>& request)
    {
        return AwaitThat([&] { return request->ResponseComplete(); }) && request->Acknowledge() == Outcome::Done;
    }

    // Sum of all LetPass() calls of one test. It starts at zero each time, as googletest makes a
    // new fixture for every test.
    std::chrono::seconds ahead{};
};

TEST_F(VIPTest, ComesOnceADay)
{
    Open();
    TutorialManager::enableTutorial = true;
    EXPECT_FALSE(Dialog::GetAutoShowVIP(noMode, map, false)) << "First he learns other things.";
    TutorialManager::Instance()->Consume("vipTriggerE");
    const auto isDue = [](MenuModes from, MenuModes to, bool insists = false) { return Dialog::GetAutoShowVIP(from, to, insists); };
    EXPECT_TRUE(isDue(map, armory)) << "He has never seen it.";
    const TaskHandle offer = World::StartTask(Dialog::Open(true));
    ASSERT_TRUE(AwaitDialog());
    EXPECT_FALSE(isDue(noMode, map)) << "It's open.";
    Press(KeyCode::Escape);
    Run(0.5f);
    EXPECT_FALSE(offer.IsRunning());
    EXPECT_TRUE(ScreenSteps::scriptedOffer.isDue(inGame, map));
    // On the same day even the call that insists gets nothing, though the scripted offer above is
    // due.
    EXPECT_FALSE(isDue(noMode, map) || isDue(pvp1v1Lobby, pvp1v1Lobby, true));
    LetPass(std::chrono::days(1));
    MetaConstsManager::metaConsts->vipPopupRepeatDays = 3; // It has no say.
    EXPECT_TRUE(isDue(noMode, map));
    constexpr std::chrono::days month{31}; // The same day of another one counts, too.
    LetPass(month);
    EXPECT_TRUE(isDue(noMode, map) && isDue(pvp1v1Lobby, pvp1v1Lobby, true));
    // This way was due at first because he had never seen the dialog. Now that he has, a new day
    // alone doesn't make it due here.
    EXPECT_FALSE(isDue(map, armory));
    MetaConstsManager::metaConsts->uiVIPEnabled = false;
    EXPECT_FALSE(isDue(noMode, map));
}

TEST_F(VIPTest, WhoTouchesOnceTooOftenBuysNothing)
{
    Open();
    const auto open = [] {
        ShopServices::openVIPOffer();
        return AwaitDialog()->vipInfoUI->GetSceneObject().GetComponentInChildren<XUIPanelPurchaseVIP>();
    };
    const SceneObject& price = open()->uiTextBlockSubtext->GetSceneObject(); // All of the panel sells.
    // Only the numbers of the point are kept. The first dialog is closed below, and the later taps
    // meet the second one in the same place without touching the old price object.
    const Vector3 point =
        price.RequireComponent<UIElement>().GetRoot()->GetActiveCamera()->WorldToScreen(price.GetTransform().GetPosition());
    const auto tap = [&] {
        // Began and Ended get 0.04 s each, so that they don't fall into the same frame.
        for (const TouchPhase phase : {TouchPhase::Began, TouchPhase::Ended}) {
            Input::Send(::Touch{.fingerId = 1, .position = {point.x, point.y}, .phase = phase});
            Run(0.04f);
        }
    };
    Press(KeyCode::Escape);
    Run(1);
    const TaskHandle before = World::StartTask(ModalDialog_GenericConfirmation::Tell("Result", "Won"));
    Run(1);
    tap();
    Press(KeyCode::Escape);
    ASSERT_TRUE(AwaitThat([&] { return !before.IsRunning(); }));

    // AwaitDialog() has let 0.5 s pass when the first tap comes, and that one must not buy. The
    // second begins at least 0.58 s later, after the 0.08 s of the first tap and the 0.5 s below,
    // and must buy.
    ASSERT_TRUE(open());
    tap();
    Run(0.5f);
    // Both are asked, since a purchase still on its way would not have made him a VIP yet.
    EXPECT_FALSE(VIPManager::Instance()->GetIsVIP() || UIHelper::IsWaitingForServer());
    tap();
    EXPECT_TRUE(AwaitThat([] { return VIPManager::Instance()->GetIsVIP(); })) << "Now he has seen it.";
}

TEST_F(VIPTest, LastsAWeekAndBringsWhatItPromises)
{
    Open();
    const auto getHard = [] { return ProfileManager::Instance()->Hard(); };
    const std::int64_t hard = getHard();
    ShopServices::openVIPOffer();
    const Dialog* dialog = AwaitDialog();
    ASSERT_TRUE(dialog);
    EXPECT_TRUE(ShopServices::isVIPDialogShown());
    const auto* panel = dialog->vipInfoUI->GetSceneObject().GetComponentInChildren<XUIPanelPurchaseVIP>();
    ASSERT_TRUE(panel);
    EXPECT_EQ(panel->buttonPurchase->GetRosette(), "7-day VIP");
    Touch(panel->buttonPurchase->GetSceneObject());
    ASSERT_TRUE(AwaitThat([] { return VIPManager::Instance()->GetIsVIP() && !UIHelper::IsWaitingForServer(); }));
    Run(0.1f);
    EXPECT_FALSE(panel->buttonPurchase->GetSceneObject().RequireComponent<XUIButtonHelper>().IsEnabled());
    EXPECT_FALSE(panel->animationTimelines.front()->IsActiveAndEnabled());
    EXPECT_NEAR(CastTo<UIImage>(panel->colouredElements.front().Get())->GetVertexColour().r, 0.5f, 0.001f);
    EXPECT_NE(dialog->vipInfoUI->uiTextBlockVIPInfo->GetText().find("You're a VIP for another "), std::string::npos);
    // So he has 15 less than before. This is read before the refused second purchase.
    EXPECT_EQ(getHard(), hard - 25 + 10) << "What it costs, and what he gets at once.";
    EXPECT_FALSE(Does(RequestOfferBuy("vip7"))) << "He is one already.";
    EXPECT_TRUE(VIPManager::Instance()->GetFourthPerkSlot(false));
    EXPECT_TRUE(AwaitThat([] { return ModalDialog_CardReward_V2::IsActive(); })) << "He sees what he got.";
    // The condition itself presses Escape, once per try, because the reward may lie over the VIP
    // dialog and one press needn't close both.
    EXPECT_TRUE(AwaitThat([] {
        Press(KeyCode::Escape);
        Run(0.5f);
        return !Dialog::IsOpen() && !UIRoot::IsModalActive();
    }));
    EXPECT_FALSE(Dialog::GetAutoShowVIP(noMode, map, true));

    // The extra hour puts the clock clearly beyond the end of the seven days.
    LetPass(std::chrono::days(7) + std::chrono::hours(1));
    ASSERT_TRUE(Does(RequestOfferClick("any")) && Does(RequestUpdateLootDrop(-1)));
    Run(0.1f);
    EXPECT_FALSE(VIPManager::Instance()->GetIsVIP());
    // Nine more have come since the last look, so he ends 6 below where he began.
    EXPECT_EQ(getHard(), hard - 25 + 10 + 3 * 3);
}

TEST_F(VIPTest, LooksRight)
{
    OpenWindow();
    Open();
    ShopServices::openVIPOffer();
    ASSERT_TRUE(AwaitDialog());
    // With the half second of AwaitDialog() the dialog has had at least 1.5 s to settle before its
    // picture is compared.
    Run(1);
    ExpectPictures("frontend/store/VIP");
}

} // namespace
