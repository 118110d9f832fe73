#include "engine/Log.h"
#include "flow/menus/MenuController.h"
#include "flow/sessions/PauseManager.h"
#include "missions/data/MissionManager.h"
#include "player/ProfileManager.h"
#include "tests/support/MissionTest.h"
#include "ui/framework/lookup/UIHelper.h"
#include "ui/hud/GameHUDManager.h"
#include "ui/hud/MenuMode_InGame.h"
#include "ui/hud/XUIInGamePause.h"

using enum UIElement::VisibilityType;

namespace
{

class InGameScreenTest : public MissionTest
{
protected:
    static bool IsPausePanelShown()
    {
        return MenuMode_InGame::Get()->Elements().pauseUI->GetSceneObject().RequireComponent<UIElement>().GetVisibility() == Visible;
    }
    static std::int64_t GetEnergy() { return ProfileManager::Instance()->Commodity("commodityEnergy"); }

    const LogCapture log;
};

TEST_F(InGameScreenTest, PausesBeginsAnewAndLeaves)
{
    ASSERT_TRUE(Play());
    Run(1.5f);
    GameHUDManager& hud = *GameHUDManager::Instance();
    EXPECT_TRUE(hud.HasScreen() && hud.IsHUDVisible() && hud.GetHUDFireVisible());
    hud.SetClipInfoText(4, 5, false);
    hud.ShowHealth(0.5f);

    Press(KeyCode::Escape);
    Run(0.5f);
    EXPECT_TRUE(PauseManager::GamePaused() && IsPausePanelShown());
    EXPECT_FALSE(hud.IsHUDVisible() || hud.GetHUDFireVisible());
    Press(KeyCode::Escape);
    Run(0.5f);
    EXPECT_FALSE(PauseManager::GamePaused() || IsPausePanelShown());
    EXPECT_TRUE(hud.IsHUDVisible());

    const std::int64_t energy = GetEnergy();
    const MissionInstance* first = &GetMission();
    Press(KeyCode::Escape);
    Run(0.5f);
    Touch("Button: Restart");
    Touch("Button: Restart");
    ASSERT_TRUE(AwaitThat([&] {
        return MissionManager::Current() && MissionManager::Current() != first && MissionManager::Current()->missionStarted &&
               !MenuController::GenericTransitionActive();
    }));
    EXPECT_EQ(GetEnergy(), energy - 1);
    EXPECT_TRUE(hud.IsHUDVisible());

    MissionManager::LoseMission({"TX_ObjFail_Killed", "killed:"});
    Run(1);
    Press(KeyCode::Escape);
    EXPECT_FALSE(PauseManager::GamePaused()) << "It's over.";
    EXPECT_NE(Answer(), "");
    EXPECT_TRUE(AwaitMode(MenuModes::map));
    EXPECT_FALSE(UIHelper::IsWaitingForServer());

    ASSERT_TRUE(Play());
    Press(KeyCode::Escape);
    Run(0.5f);
    Touch("Button: Quit");
    EXPECT_TRUE(AwaitMode(MenuModes::map));
    EXPECT_EQ(log.Count(LogLevel::Error), 0) << log.lines.back().second;
}

} // namespace
