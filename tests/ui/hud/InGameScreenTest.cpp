/*
 * Plays missions through their keys and buttons, and checks that pausing, restarting and leaving
 * keep the HUD, the pause and the price in energy right. One test walks a single path from the
 * start to quitting, in which each step builds on the state left by the one before. The other
 * restarts eight times at awkward moments and compares what is left over. A restart happens over
 * several frames, so both wait until another mission has started and no transition is active
 * before they check its outcome.
 */
#include "engine/Log.h"
#include "flow/menus/MenuController.h"
#include "flow/sessions/GameSessionController.h"
#include "flow/sessions/PauseManager.h"
#include "missions/data/MissionManager.h"
#include "player/ProfileManager.h"
#include "tests/support/MissionTest.h"
#include "ui/framework/lookup/UIHelper.h"
#include "ui/hud/GameHUDManager.h"
#include "ui/hud/MenuMode_InGame.h"
#include "ui/hud/XUIInGamePause.h"
#include "ui/shell/dialogs/ModalDialog_GenericConfirmation.h"
#include "world/player/PlayerController.h"
#include "world/player/PowerUp.h"

using enum UIElement::VisibilityType;

namespace
{

class InGameScreenTest : public MissionTest
{
protected:
    static bool IsPausePanelShown()
    {
        // The visibility is that of the element on the same object as pauseUI. Anything but
        // Visible counts as not shown.
        return MenuMode_InGame::Get()->Elements().pauseUI->GetSceneObject().RequireComponent<UIElement>().GetVisibility() == Visible;
    }
    static std::int64_t GetEnergy() { return ProfileManager::Instance()->Commodity("commodityEnergy"); }

    // Made with the fixture, so it listens before the test begins its mission.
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
    // The panel and the HUD take turns: while one is shown, the other must be hidden.
    EXPECT_TRUE(PauseManager::GamePaused() && IsPausePanelShown());
    EXPECT_FALSE(hud.IsHUDVisible() || hud.GetHUDFireVisible());
    Press(KeyCode::Escape);
    Run(0.5f);
    EXPECT_FALSE(PauseManager::GamePaused() || IsPausePanelShown());
    EXPECT_TRUE(hud.IsHUDVisible());
    Press(KeyCode::Escape);
    // No frame has passed since Escape, so the pause and the kill camera meet in the next one. The
    // camera has to win, and neither the panel nor the HUD may show.
    PlayerController::finalKillShotActive = true; // In the same frame.
    World::Frame(0.01f);
    World::Frame(0.01f);
    EXPECT_FALSE(PauseManager::GamePaused() || IsPausePanelShown() || hud.IsHUDVisible()) << "The kill camera shows.";
    PlayerController::finalKillShotActive = false;
    // The flag was set by hand, so the HUD is brought back by hand, too, before the next pause.
    hud.ShowHUD(true);
    Run(0.5f);

    const std::int64_t energy = GetEnergy();
    // Only the address is compared later. It must not be dereferenced once the mission has been
    // replaced.
    const MissionInstance* first = &GetMission();
    Press(KeyCode::Escape);
    Run(0.5f);
    Touch("Button: Restart");
    // One touch is enough to restart, as the other test shows. The second one must not cost
    // anything: with 5 energy before, 4 have to be left.
    Touch("Button: Restart");
    // There may be no current mission for a while, so that is asked first. A new one alone isn't
    // enough, as it must also have started and the transition must be over.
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
    EXPECT_NE(LeaveResult(), "");
    EXPECT_TRUE(AwaitMode(MenuModes::map));
    EXPECT_FALSE(UIHelper::IsWaitingForServer());

    // Quitting from the pause leads to the armory, while leaving the result of a lost mission led
    // to the map.
    ASSERT_TRUE(Play());
    Press(KeyCode::Escape);
    Run(0.5f);
    Touch("Button: Quit");
    EXPECT_TRUE(AwaitMode(MenuModes::armory));
    // The message is built only on failure, when at least one line has been logged, so back() has
    // something to return.
    EXPECT_EQ(log.Count(LogLevel::Error), 0) << log.lines.back().second;
}

/// Whatever happens in the moment in which the player begins anew, he gets the whole mission once more, and pays for it once.
TEST_F(InGameScreenTest, BeginsAnewAtAnyMoment)
{
    ASSERT_TRUE(Play());
    Run(1);
    // Counts every loaded component, as a measure of what a restart leaves behind.
    const auto countObjects = [] { return World::FindAllLoaded<Component>().size(); };
    const auto pause = [] {
        Press(KeyCode::Escape);
        Run(0.5f);
    };
    GameHUDManager& hud = *GameHUDManager::Instance();

    // While the end panel shows, he has to go on from its result.
    hud.ShowSnipedHUD("TX_ObjFail_Killed", false, true);
    pause();
    EXPECT_FALSE(PauseManager::GamePaused());
    EXPECT_NE(LeaveResult(), "");
    ASSERT_TRUE(Play());

    // Each entry brings the game into its state and touches Restart itself. Some add another event
    // right after that touch, so the order within an entry is what makes the moment.
    const std::array<std::pair<const char*, std::function<void()>>, 4> moments{{
        {"with a question open",
         [&] {
             pause();
             Touch("Button: Restart");
             ModalDialog_GenericConfirmation::ShowTwoButton({.title = "Really?"});
         }},
        {"before the end panel comes",
         [&] {
             hud.ShowSnipedHUD("TX_ObjFail_Killed", true, true);
             pause();
             Touch("Button: Restart");
         }},
        {"with the last hit",
         [&] {
             pause();
             Touch("Button: Restart");
             // The mission is reported as won after the restart was asked for. The new mission
             // must not inherit that ending.
             GameSessionController::OnMissionComplete(true, MenuModes::noMode, "");
         }},
        {"while he reloads, with a power-up, and somebody speaks",
         [&] {
             // Reloading, slow motion and chatter have all been started when he pauses. The checks
             // after the restart expect the last two to be gone.
             Press(KeyCode::R);
             Press(KeyCode::Alpha3);
             hud.DoMissionChatter("TX_INGAME_EnemySurvived", 30, 1);
             Run(0.1f);
             pause();
             Touch("Button: Restart");
         }},
    }};
    std::map<std::string_view, std::size_t> objects; ///< by moment, as other enemies have come by then
    // Eight rounds over four moments let each one come twice: round 5 repeats round 1, for
    // instance.
    for (int round = 0; round < 8; ++round) {
        const auto& [name, restart] = moments[std::size_t(round) % moments.size()];
        SCOPED_TRACE(name);
        // Read before the restart, so that the price is measured for this round alone.
        const std::int64_t energy = GetEnergy();
        const auto before = MissionManager::Instance()->currentMissionInstance;
        restart();
        ASSERT_TRUE(AwaitThat([&] {
            return MissionManager::Current() && MissionManager::Current() != before.get() && MissionManager::Current()->missionStarted &&
                   !MenuController::GenericTransitionActive();
        }));
        Run(4); // Longer than the end panel waits.
        EXPECT_EQ(GetEnergy(), energy - 1);
        EXPECT_FALSE(GetMission().missionEnding || PauseManager::GamePaused() || UIHelper::IsWaitingForServer());
        EXPECT_TRUE(hud.IsHUDVisible() && hud.GetHUDFireVisible());
        EXPECT_FALSE(hud.IsChatterShowing() || hud.IsPowerupActive(PowerUpType::SlowMo, false));
        // Only a new name is inserted. Rounds 0 to 3 thus store their count, and rounds 4 to 7 are
        // compared with the count stored for the same moment. Anything a restart leaves behind
        // makes the later count greater.
        const auto first = objects.try_emplace(name, countObjects()).first;
        EXPECT_EQ(countObjects(), first->second);
    }
}

} // namespace
