/*
 * Plays the beginning of the campaign in one go: map, story, first mission, result, level-up,
 * armory and map again, then a second mission and back. The helpers each handle one screen,
 * waiting for it first and then going on, so they have to be called in the order in which the game
 * shows the screens. The whole run is repeated for each Hand, which decides whether GoOn()
 * touches, presses the back key or does both twice. Cash is compared along the way, so that a
 * reward paid twice shows up.
 */
#include "engine/Files.h"
#include "engine/Log.h"
#include "engine/sound/Sound.h"
#include "flow/menus/MenuController.h"
#include "flow/transitions/TransitionManager.h"
#include "frontend/map/MenuMode_Map.h"
#include "frontend/map/XUIPanelMissionLoadingScreen.h"
#include "frontend/missionflow/ModalDialog_MissionComplete.h"
#include "frontend/missionflow/ModalDialog_NewRegionUnlocked.h"
#include "frontend/missionflow/XUIMissionTally.h"
#include "frontend/rewards/ModalDialog_CardReward_V2.h"
#include "frontend/rewards/ModalDialog_LevelUp.h"
#include "levelscript/cutscenes/CutsceneManager.h"
#include "player/ProfileManager.h"
#include "tests/support/MissionTest.h"
#include "timeline/GameTimeManager.h"
#include "ui/framework/lookup/UIHelper.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/widgets/XUIButtonHelper.h"

namespace
{

/// How the player goes on where both a button and the back key do.
enum class Hand { Touches, BackKey, EverythingTwice };

class CampaignTest : public MissionTest, public testing::WithParamInterface<Hand>
{
protected:
    // EverythingTwice makes four inputs: touch, Escape, touch, Escape. The later ones arrive when
    // the screen may already be closing, and must neither pay again nor skip what comes next. The
    // button's object has to outlast them.
    static void GoOn(const SceneObject& button)
    {
        for (int i = 0; i < (GetParam() == Hand::EverythingTwice ? 2 : 1); ++i) {
            if (GetParam() != Hand::BackKey)
                Touch(button);
            if (GetParam() != Hand::Touches)
                Press(KeyCode::Escape);
        }
    }
    static void GoOn(std::string_view button) { GoOn(*World::FindSceneObject(button)); }
    static std::string GetText(std::string_view name) { return World::FindSceneObject(name)->RequireComponent<UITextBlock>().GetText(); }
    static std::int64_t GetCash() { return ProfileManager::Instance()->Commodity("commodityCash"); }

    /// Until another screen is there.
    static void ReadStory()
    {
        // A failed ASSERT in a helper ends that helper only, not the test that called it.
        ASSERT_TRUE(AwaitMode(MenuModes::storyBoard));
        // The number of pages doesn't matter, as the loop turns them until the screen changes. It
        // also stops while the screen is leaving, so that no further input goes to a story that is
        // over.
        while (MenuController::GetMode() == MenuModes::storyBoard && !MenuController::IsLeavingScreen()) {
            Run(1.2f);
            GoOn("Button: Continue");
        }
    }
    static void BeginMission()
    {
        ASSERT_TRUE(AwaitMode(MenuModes::map));
        const auto& screen = *World::FindSceneObject("UIRoot:Map")->GetComponentInChildren<XUIPanelMissionLoadingScreen>(true);
        ASSERT_TRUE(AwaitThat([&] { return screen.buttonOverlayContinue->IsEnabled(); }));
        // Touched twice whatever the Hand: the second one arrives when the start is already under
        // way.
        Touch(screen.buttonOverlayContinue->GetSceneObject());
        Touch(screen.buttonOverlayContinue->GetSceneObject());
        ASSERT_TRUE(AwaitMode(MenuModes::inGame) && AwaitThat([] { return GetMission().missionStarted; }));
    }
    /// Once all is counted. Returns the total.
    static std::string GoOnAfterResult()
    {
        // ASSERT can't be used in a function that returns a string. The empty text makes the
        // caller's comparison fail instead, since a number is never printed as nothing.
        if (!AwaitThat(&ModalDialog_MissionComplete::IsShowing))
            return {};
        // The tally counts up on screen, so the total is read only after it has had time to
        // finish.
        Run(2.5f);
        const auto& result = *World::FindObject<ModalDialog_MissionComplete>();
        std::string total = result.missionTally->uiTextBlockTotalCash->GetText();
        GoOn(result.buttonContinue->GetSceneObject());
        // The dialog is still used after its first button, so it must not be gone by now. With an
        // advert on offer, a second button has to be used before it closes.
        if (result.buttonMissOut->GetUI()->GetIsVisibleInHierarchy()) { // He doesn't want to double it by an advert.
            Run(1);
            GoOn(result.buttonMissOut->GetSceneObject());
        }
        Run(0.5f);
        return total;
    }
    static void CelebrateLevel()
    {
        ASSERT_TRUE(AwaitThat([] { return ModalDialogPrefabBase::FindOpen<ModalDialog_LevelUp>() != nullptr; }));
        Run(0.5f);
        GoOn(World::FindObject<ModalDialog_LevelUp>()->buttonCollect->GetSceneObject());
        ASSERT_TRUE(AwaitThat([] { return ModalDialog_CardReward_V2::IsActive(); }));
        // Rewards may come one after another. IsActive() can still hold when no open dialog is
        // found, hence the test for null before the button is used.
        while (ModalDialog_CardReward_V2::IsActive()) {
            Run(0.5f);
            if (auto* rewards = ModalDialogPrefabBase::FindOpen<ModalDialog_CardReward_V2>())
                GoOn(rewards->uiButtonDismiss->GetSceneObject());
        }
    }
    static void LeaveArmory()
    {
        ASSERT_TRUE(AwaitMode(MenuModes::armory));
        Run(0.5f);
        Touch("Button: Post Mission Missions");
        Touch("Button: Post Mission Missions");
    }
    /// Nothing of what was shown is left.
    static void ExpectPeace()
    {
        // Waiting, sounds, muting and slowed time are each begun by some screen on the way and
        // must have been undone by the time the map is back.
        EXPECT_FALSE(UIHelper::IsWaitingForServer());
        for (const char* sound : {"Music/MissionCompleteScreenSuccess", "Hud/BossTauntPanel_Loop", "Music/CS/Satellite"})
            EXPECT_FALSE(Sound::IsActive(sound)) << sound;
        EXPECT_FALSE(Sound::IsPresetActive("Mute_Sfx"));
        EXPECT_EQ(GameTimeManager::Instance()->TimeScale(GameTimeManager::globalTimeContextID), 1);
        EXPECT_EQ(TransitionManager::Instance()->TimeScale(), 1);
    }

    const LogCapture log;
};

TEST_P(CampaignTest, LeadsFromTheFirstStoryToTheThirdMission)
{
    Start();
    ASSERT_TRUE(AwaitMode(MenuModes::map));
    ASSERT_TRUE(AwaitThat([] { return MenuMode_Map::GetInstance()->GetShownDetails() != nullptr; }));
    Run(1);
    Touch("Button: Continue");
    Touch("Button: Continue");
    ReadStory();
    BeginMission();
    // Taken before the first shot, so that the difference covers what the mission itself brings.
    const std::int64_t cash = GetCash();
    if (CutsceneManager* films = CutsceneManager::Instance())
        films->SkipClicked();
    ASSERT_TRUE(AwaitThat([] { return !CutsceneManager::IsPlaying(); }));
    Run(0.1f);
    ShootEnemies(5);
    const std::string total = GoOnAfterResult();
    // Compared as text, so the total has to be shown as bare digits. This comes before the
    // level-up, whose reward isn't part of the total.
    EXPECT_EQ(std::to_string(GetCash() - cash), total);
    CelebrateLevel();
    // With a total of 250, cash must now be up by 350, and 350 - 100 gives 250 again. A reward
    // collected twice would leave 350 and fail.
    EXPECT_EQ(std::to_string(GetCash() - cash - 100), total) << "The new level brings 100, once.";
    LeaveArmory();
    ASSERT_TRUE(AwaitMode(MenuModes::map));
    ASSERT_TRUE(AwaitThat([] { return MenuMode_Map::GetInstance()->GetShownDetails() != nullptr; }));
    EXPECT_EQ(GetText("TextBlock: Mission Name"), "Keep your head");
    ExpectPeace();

    ASSERT_TRUE(Play("mdeRifle", "2"));
    // Each poll fires one shot until the result appears, and asks again after the shot so as not
    // to fire into the dialog.
    ASSERT_TRUE(AwaitThat([] { // Three hits in the head, of however many thieves.
        if (!ModalDialog_MissionComplete::IsShowing())
            ShootOnce();
        return ModalDialog_MissionComplete::IsShowing();
    }));
    // The total isn't needed this time, and no level-up is expected: the armory must follow
    // directly.
    GoOnAfterResult();
    LeaveArmory();
    ASSERT_TRUE(AwaitMode(MenuModes::map));
    EXPECT_EQ(log.Count(LogLevel::Error), 0) << log.lines.back().second;
}

// The enum isn't read from here by itself, so a new Hand runs only if it is added to this list.
INSTANTIATE_TEST_SUITE_P(By, CampaignTest, testing::Values(Hand::Touches, Hand::BackKey, Hand::EverythingTwice));

} // namespace
