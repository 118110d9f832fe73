/*
 * Times and watches the covers that lie between screens, with the real program running. Hooks slow
 * down or replace single steps, so that a state that usually passes quickly lasts long enough to
 * be seen. One test measures a plain change of screen, one follows the boot screen past an offer
 * into a game, and one holds up the server while the player leaves a screen.
 */
#include "cards/loadouts/EquippedWeapons.h"
#include "core/Core.h"
#include "engine/SceneObject.h"
#include "engine/Time.h"
#include "flow/FlowServices.h"
#include "flow/boot/GameFlowController.h"
#include "flow/menus/MenuController.h"
#include "flow/menus/ScreenSteps.h"
#include "flow/screens/BootUI.h"
#include "flow/sessions/GameSession.h"
#include "flow/sessions/GameSessionController.h"
#include "program/Managers.h"
#include "server/ServerDataManager.h"
#include "tests/support/ProgramTest.h"
#include "tuning/MetaConsts.h"
#include "ui/framework/lookup/UIHelper.h"
#include "ui/render/UIImage.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/text/TextManager.h"

namespace
{

using enum MenuModes;

/// What the player sees between two screens of the sample, and before the first one.
using ScreenChangesTest = ProgramTest;

TEST_F(ScreenChangesTest, TheCoverStaysNoLongerThanItHasTo)
{
    Start();
    ASSERT_TRUE(AwaitMode(map));
    // Unscaled, so that a paused or slowed game can't make the wait look shorter.
    const double start = Time::unscaledTime;
    MenuController::TransitionToMode(sampleCards);
    ASSERT_TRUE(AwaitMode(sampleCards));
    EXPECT_LT(Time::unscaledTime, start + 0.6);
}

TEST_F(ScreenChangesTest, TheBootScreenGoesOnAfterTheFirstOffer)
{
    // Static, so that the hooks below can use it without capturing it.
    static const auto getScreen = []() -> const BootUI& { return *GameFlowController::Instance()->GetBootUI(); };
    // The hooks are set as part of making the managers, after CreateManagers() has run.
    Core::createManagers = Bind([] {
        CreateManagers();
        ScreenSteps::isFirstVipDue = Bind([] {
            MetaConstsManager::metaConsts->expm08Data = {}; // The sample has no offer there.
            return true;
        });
        ScreenSteps::vipOffer.show = Bind([](MenuModes, MenuModes) -> Task<> {
            // The boot screen must be out of the way while the offer is up. The session set next
            // sends the player into a game instead of to the map.
            EXPECT_FALSE(getScreen().GetSceneObject().IsActive());
            GameSessionController::SetNextSession(std::make_shared<GameSession>("Range"));
            co_return;
        });
    });
    // Three seconds of loading keep the boot screen up after the offer, long enough for the checks
    // on its text and progress.
    FlowServices::loadMiscWeapons = Bind(+[]() -> Task<> { co_await Seconds{3}; });
    Start();
    ASSERT_TRUE(AwaitThat([] { return World::FindSceneObject("Windmill") != nullptr; }));
    EXPECT_TRUE(getScreen().GetSceneObject().IsActive());
    EXPECT_EQ(getScreen().uiTextBlock_loadingAA->GetText(), TextManager::Msg("TX_BOOT_Loading"));
    EXPECT_GT(getScreen().uiImage_progressFill->GetFillAmount(), 0.3f);
    EXPECT_TRUE(AwaitMode(inGame));
    EXPECT_FALSE(getScreen().GetSceneObject().IsActive());
}

TEST_F(ScreenChangesTest, WhoLeavesTheArmourySeesThatTheServerIsSlow)
{
    Start();
    ASSERT_TRUE(AwaitMode(map));
    MenuController::TransitionToMode(armory);
    ASSERT_TRUE(AwaitMode(armory));
    // Set before the weapon is equipped, so that the one delayed message is still under way when
    // Escape is pressed.
    SetFaults(R"({"faults": [{"message": "AssignIIDs", "delay": 0.5, "times": 1}]})");
    EquipWeaponLocal("story", "rifle", "");
    Press(KeyCode::Escape);
    EXPECT_TRUE(AwaitThat([] { return UIHelper::IsWaitingForServer() && ServerDataManager::Instance()->RequestsInQueue() > 0; }));
    EXPECT_TRUE(AwaitMode(map));
    EXPECT_FALSE(UIHelper::IsWaitingForServer());
}

} // namespace
