/*
 * Checks the shop as a player meets it during a mission: he runs out of a power-up, touches its
 * button and gets to the page that sells it. The helpers of the fixture spend his scanners, look
 * at what the button says and open the shop. The tests then expect that the game pauses and goes
 * on after a purchase, that the shop closes when the mission is left, and that the button in the
 * arena doesn't invite to buy.
 */
#include "flow/menus/MenuController.h"
#include "flow/sessions/PauseManager.h"
#include "frontend/rewards/ModalDialog_CardReward_V2.h"
#include "frontend/store/shop/MenuOverlay_ShopFoldout.h"
#include "missions/data/MissionManager.h"
#include "player/CardRequests.h"
#include "player/ProfileManager.h"
#include "server/RequestHandle.h"
#include "tests/support/MissionTest.h"
#include "ui/framework/lookup/UIHelper.h"
#include "ui/hud/GameHUDManager.h"
#include "ui/hud/MenuMode_InGame.h"
#include "ui/hud/XUIInGamePowerUpButton.h"
#include "ui/shell/XUIPurchaseButton.h"
#include "ui/shell/dialogs/ModalDialog_GenericConfirmation.h"
#include "ui/text/TextManager.h"

namespace
{

using Foldout = MenuOverlay_ShopFoldout;

class ShopInMissionTest : public MissionTest
{
protected:
    static std::int64_t CountScanners() { return ProfileManager::Instance()->Commodity("commodityScanner"); }
    static void LoseScanners()
    {
        // Consumes the whole stock in one request, so the card must exist and the count is read
        // before the request goes out.
        const auto use =
            RequestConsume(ProfileManager::Instance()->FindCard("commodityScanner")->iID, static_cast<std::int32_t>(CountScanners()));
        // The outcome is asked for only once the response is complete. A failed ASSERT leaves this
        // helper alone, not the test that calls it.
        ASSERT_TRUE(AwaitThat([&] { return use->ResponseComplete(); }) && use->Acknowledge() == Outcome::Done);
    }
    static bool InvitesToBuy()
    {
        XUIInGamePowerUpButton& button = *GameHUDManager::Instance()->GetPowerupButton(PowerUpType::Scanner);
        // Without this, the button could still show the count from before the scanners were spent.
        button.Refresh();
        return button.uiTextBlockValue->GetText() == TextManager::Msg("TX_POWERUP_Count_Purchase");
    }
    /// He has no scanner left, and touches its button.
    static void AskForScanner()
    {
        LoseScanners();
        EXPECT_TRUE(InvitesToBuy());
        for (XUIInGamePowerUpButton* button : World::FindAllLoaded<XUIInGamePowerUpButton>())
            if (button->GetPowerup() && button->GetPowerup()->GetFacts().commodity == "commodityScanner")
                button->onPurchase(*button);
        ASSERT_TRUE(AwaitThat([] { return Foldout::GetPage() == StoreType::Consumables_All && !UIHelper::IsWaitingForServer(); }));
        Run(0.5f);
    }
};

TEST_F(ShopInMissionTest, NothingInvitesToBuyInTheArena)
{
    ASSERT_TRUE(PlayArena());
    LoseScanners();
    EXPECT_FALSE(InvitesToBuy()) << "It can't be paused.";
}

TEST_F(ShopInMissionTest, SellsAPowerUpAndTheMissionGoesOn)
{
    ASSERT_TRUE(Play());
    AskForScanner();
    EXPECT_TRUE(PauseManager::GamePaused());
    for (const XUIPurchaseButton* button :
         Foldout::GetInstance()->uiElementPages->GetSceneObject().GetComponentsInChildren<XUIPurchaseButton>())
        if (button->GetCost() == "commodityCash:200")
            Touch(button->GetSceneObject());
    AwaitThat([] { return ModalDialog_CardReward_V2::IsActive(); });
    // The condition turns the cards itself: with each check the dialog goes one card further,
    // until it has closed and nothing is awaited from the server.
    AwaitThat([] {
        if (auto* rewards = World::FindObject<ModalDialog_CardReward_V2>())
            rewards->ForceNextCard();
        return !ModalDialog_CardReward_V2::IsActive() && !UIHelper::IsWaitingForServer();
    });
    Run(0.5f);
    // These are all from this purchase, as he had spent the rest before.
    EXPECT_EQ(CountScanners(), 3);
    Touch("Button: Back");
    // The way back from the shop leads to this dialog, and the game is expected to run again only
    // after Escape.
    ASSERT_TRUE(AwaitThat([] { return ModalDialog_GenericConfirmation::IsActive(); }));
    EXPECT_FALSE(Foldout::IsOpen());
    Run(0.5f);
    Press(KeyCode::Escape);
    EXPECT_TRUE(AwaitThat([] { return !PauseManager::GamePaused(); }));
    EXPECT_TRUE(MissionManager::Current() && !GetMission().missionEnding);
    EXPECT_TRUE(MenuMode_InGame::Get()->IsHUDVisible());
}

TEST_F(ShopInMissionTest, ClosesWithTheMission)
{
    ASSERT_TRUE(Play());
    AskForScanner();
    MenuController::SetMode(MenuModes::map);
    ASSERT_TRUE(AwaitMode(MenuModes::map));
    EXPECT_FALSE(Foldout::IsOpen() || UIHelper::IsWaitingForServer());
    Run(0.5f);
    // A new visit has to work after that, so the forced closing may leave nothing behind that
    // blocks the shop.
    const TaskHandle visit = World::StartTask(ShopServices::openShop(StoreType::Unknown, ""));
    EXPECT_TRUE(Foldout::IsOpen() && visit.IsRunning());
}

} // namespace
