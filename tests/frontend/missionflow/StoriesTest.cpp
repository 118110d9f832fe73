/*
 * Runs the game through its story screens: the story board, the line-up of bosses, the film or
 * dialog of a new region, and the ways between them, the map and the missions. The fixture starts
 * the game and waits for the map. From there a test opens a mode or plays a mission, lets time
 * pass with Run, presses or touches something and awaits the next mode. The tests steer the game
 * through shared singletons such as MenuController, MissionManager and ProfileManager. Most end by
 * counting the logged errors, so a screen that works but complains fails as well.
 */
#include "engine/Log.h"
#include "engine/sound/Sound.h"
#include "flow/menus/MenuController.h"
#include "flow/sessions/GameSession.h"
#include "flow/sessions/GameSessionController.h"
#include "flow/sessions/MissionCriteria.h"
#include "frontend/map/MenuMode_Map.h"
#include "frontend/missionflow/BossUnlock.h"
#include "frontend/missionflow/MenuMode_MugShot_LineUp.h"
#include "frontend/missionflow/MenuMode_StoryBoard.h"
#include "frontend/missionflow/MissionStories.h"
#include "frontend/missionflow/ModalDialog_MissionComplete.h"
#include "frontend/missionflow/ModalDialog_NewRegionUnlocked.h"
#include "frontend/missionflow/MugShotUI.h"
#include "frontend/missionflow/NewRegion.h"
#include "frontend/missionflow/XUIRegionEnd.h"
#include "frontend/rewards/ModalDialog_CardReward_V2.h"
#include "frontend/tutorial/TutorialManager.h"
#include "missions/data/MissionManager.h"
#include "missions/data/MissionSelection.h"
#include "player/MetaCard.h"
#include "player/MissionRequests.h"
#include "player/ProfileManager.h"
#include "tests/support/MissionTest.h"
#include "tuning/MetaConsts.h"
#include "ui/framework/lookup/UIHelper.h"
#include "ui/framework/root/UIRoot.h"
#include "ui/render/UIImage.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/widgets/XUIButtonHelper.h"
#include "world/characters/CharacterSkinInstance.h"
#include "world/characters/SpawnViewer.h"

namespace
{

/// What the player is told before and after missions.
class StoriesTest : public MissionTest
{
protected:
    // ASSERT_TRUE can't be used in a constructor because it returns, so a start that fails is only
    // recorded and the test's body still runs.
    StoriesTest()
    {
        Start();
        EXPECT_TRUE(AwaitMode(MenuModes::map));
    }

    static std::string GetText(std::string_view name) { return World::FindSceneObject(name)->RequireComponent<UITextBlock>().GetText(); }
    static void Tell(const std::string& key, StoryType type)
    {
        MenuController::TransitionToMode(MenuModes::storyBoard, StoryRequest{.key = key, .type = type});
        ASSERT_TRUE(AwaitMode(MenuModes::storyBoard));
    }
    // The mission is the ID within mdeBoss: "1" is the guard at the gate, "2" the foreman. A
    // failed ASSERT leaves only this helper, not the test that called it.
    static void ShowBoss(const std::string& mission, MenuMode_MugShot_LineUp::StoryType type)
    {
        MenuController::TransitionToMode(
            MenuModes::mugShotLineUp,
            MenuMode_MugShot_LineUp::Story{std::make_shared<MissionInstance>("RegionMDE", "mdeBoss", mission), type});
        ASSERT_TRUE(AwaitMode(MenuModes::mugShotLineUp));
    }
    /// "name: scale" of those that are seen, and whether one can go on.
    static std::string GetBosses()
    {
        // Each entry ends with a blank, which expected texts must have too. The foreman at scale
        // 1.5, marked as the next boss and with a visible button, gives "The foreman ×1.5 next OK
        // ".
        std::string bosses;
        for (const MugShotUI* boss : World::FindSceneObject("Element: Carousel")->GetComponentsInChildren<MugShotUI>()) {
            const auto& element = boss->GetSceneObject().RequireComponent<UIElement>();
            if (element.GetVisibility() != UIElement::VisibilityType::Visible)
                continue;
            bosses += fmt::format("{} ×{:.1f}{}{} ", boss->uiTextBlockCharacterName->GetText(), element.GetScale().x,
                                  boss->uiGridNextBoss->GetVisibility() == UIElement::VisibilityType::Visible ? " next" : "",
                                  boss->buttonContinue->GetVisibility() == UIElement::VisibilityType::Visible ? " OK" : "");
        }
        return bosses;
    }
    // Covers the sounds of the line-up and of the region film. Call it after leaving such a
    // screen, since the loop is meant to play while the line-up is open.
    static bool IsAnySoundLeft()
    {
        return Sound::IsActive("Hud/BossTauntPanel_Loop") || Sound::IsActive("Hud/BossTauntPanel_Intro") ||
               Sound::IsActive("Music/CS/Satellite");
    }

    const LogCapture log;
};

} // namespace

TEST_F(StoriesTest, AStoryComesBeforeTheFirstMission)
{
    // The details must be shown before the button can start their mission. As a lambda it returns
    // on a failed ASSERT without ending the test.
    const auto touchStart = [] {
        ASSERT_TRUE(AwaitThat([] { return MenuMode_Map::GetInstance()->GetShownDetails() != nullptr; }));
        Run(1);
        Touch("Button: Continue");
    };
    const auto scenario = folder.path / "Common_MissionWAD_0_RegionMDE_sc_yard_1_5.wad";
    // Were the file there already, finding it during the story would prove nothing.
    EXPECT_FALSE(std::filesystem::exists(scenario));
    touchStart();
    ASSERT_TRUE(AwaitMode(MenuModes::storyBoard));
    EXPECT_TRUE(AwaitThat([&] { return std::filesystem::exists(scenario); })) << "It comes while he reads.";
    Run(2);
    EXPECT_EQ(GetText("TextBlock: Character Name"), "Orlo");
    EXPECT_EQ(GetText("TextBlock: Story").substr(0, 4), "Thos");
    EXPECT_TRUE(World::FindObject<SpawnViewer>()->Brain());
    Touch("Button: Continue");
    Run(0.1f);
    Press(KeyCode::Escape); // Too soon for another page.
    Run(1.2f);
    // The press after 0.1 seconds must have been ignored. Had it counted, the text would already
    // be the third page, "Take".
    EXPECT_EQ(GetText("TextBlock: Story").substr(0, 4), "They");
    Press(KeyCode::Escape);
    Run(1.2f);
    EXPECT_EQ(GetText("TextBlock: Story").substr(0, 4), "Take");
    Touch("Button: Continue");
    ASSERT_TRUE(AwaitMode(MenuModes::map));
    EXPECT_EQ(MenuMode_Map::GetInstance()->GetState(), MenuMode_Map::State::Loading) << "He goes on to the mission.";
    // Either the viewer has gone with the story board or it remains without a Brain; both mean
    // that the speaker was cleared away.
    EXPECT_FALSE(World::FindObject<SpawnViewer>() && World::FindObject<SpawnViewer>()->Brain());

    // A visit to another mode takes the map out of Loading. The same touch must then lead to
    // Loading again, this time without a story board between.
    MenuController::TransitionToMode(MenuModes::perks);
    ASSERT_TRUE(AwaitMode(MenuModes::perks));
    MenuController::TransitionToHome();
    ASSERT_TRUE(AwaitMode(MenuModes::map));
    touchStart();
    EXPECT_TRUE(AwaitThat([] { return MenuMode_Map::GetInstance()->GetState() == MenuMode_Map::State::Loading; })) << "He knows it.";
    // The message is evaluated only on a failure, when at least one error was caught, so back()
    // has a line to return. The tests that expect a number of errors leave it out, as there might
    // be none.
    EXPECT_EQ(log.Count(LogLevel::Error), 0) << log.lines.back().second;
}

TEST_F(StoriesTest, SomebodyOfTheMissionMaySpeak)
{
    // Replaces the region's data with a single mission that brings its own texts. <SPAWN:7> names
    // the speaker by a spawn of the mission instead of a skin, and the check below expects a
    // character whose fid begins with "guard".
    MissionManager::Instance()->OnRegionDataLoaded("RegionMDE", R"({"data": [
        {"UID": "mdeRifle", "missionID": "1", "missionScene": "Yard", "scenarioAsset": "sc_yard1", "objective1": "enemyKills>=1",
         "storyIntro": "Nobody reads this.", "storyIntro2": "<NAME:TX_STORY_Orlo><SPAWN:7>I'm the guard.",
         "storyFail": "<SPAWN:7>You have lost."}]})");
    MissionInstance mission("RegionMDE", "mdeRifle", "1");
    // Set before the story is told, so that the map has a mission to go on with afterwards. The
    // button touched there starts it.
    MenuController::Instance()->gamePlayGameSession = std::make_shared<GameSession>(mission);
    ASSERT_TRUE(MissionStories::TellIntro(mission));
    ASSERT_TRUE(AwaitMode(MenuModes::storyBoard));
    Run(2);
    const auto* guard = dynamic_cast<CharacterSkinInstance*>(World::FindObject<SpawnViewer>()->AssetInstance(0));
    ASSERT_TRUE(guard);
    EXPECT_TRUE(guard->fid.starts_with("guard")) << guard->fid;
    Touch("Button: Continue");
    ASSERT_TRUE(AwaitMode(MenuModes::map));
    const auto& start = World::FindSceneObject("Button: Overlay Continue")->RequireComponent<XUIButtonHelper>();
    // The button can exist before it is enabled, so finding it is not enough for a touch.
    ASSERT_TRUE(AwaitThat([&] { return start.IsEnabled(); }));
    Touch(start.GetSceneObject());
    ASSERT_TRUE(AwaitMode(MenuModes::inGame) && AwaitThat([] { return GetMission().missionStarted; }));
    MissionManager::LoseMission({"TX_ObjFail_Escaped", "escaped"});
    // storyFail names <SPAWN:7> as well, so the speaker has to be found again after the mission is
    // over.
    ASSERT_TRUE(AwaitMode(MenuModes::storyBoard));
    Run(2);
    EXPECT_TRUE(World::FindObject<SpawnViewer>()->Brain()) << "Also after a defeat.";
    EXPECT_EQ(log.Count(LogLevel::Error), 0) << log.lines.back().second;
}

TEST_F(StoriesTest, TheFirstDefeatHasAStory)
{
    // The same mission is lost twice. The first round goes through the story and back to the map,
    // the second leaves the loop right after the defeat.
    for (const bool isFirst : {true, false}) {
        ASSERT_TRUE(Play("mdeRifle", "3"));
        MissionManager::LoseMission({"TX_ObjFail_Escaped", "escaped"});
        if (!isFirst)
            break;
        ASSERT_TRUE(AwaitMode(MenuModes::storyBoard));
        Run(2);
        EXPECT_EQ(GetText("TextBlock: Story").substr(0, 8), "They got");
        // The first press turns to the next page and the second leaves. The pause between them is
        // needed, as a press too soon after a page is ignored.
        Press(KeyCode::Escape);
        Run(1.2f);
        Press(KeyCode::Escape);
        ASSERT_TRUE(AwaitMode(MenuModes::map));
        EXPECT_FALSE(GameSessionController::PendingSession());
        EXPECT_EQ(GameSessionController::ActiveSession()->MissionInstance(), nullptr) << "The level isn't loaded once more.";
        ASSERT_TRUE(AwaitThat([] { return MenuMode_Map::GetInstance()->GetShownDetails() != nullptr; }));
        EXPECT_EQ(MissionSelection::GetSetup().setID, "mdeRifle") << "He can try again.";
    }
    // The mode is inGame already, so waiting for it would pass at once. Eight seconds give a
    // second story the time to appear, if one were told.
    Run(8);
    EXPECT_EQ(MenuController::GetMode(), MenuModes::inGame) << "The result is shown.";
    EXPECT_EQ(log.Count(LogLevel::Error), 0) << log.lines.back().second;
}

TEST_F(StoriesTest, BossesArePresentedAndCrossedOut)
{
    using enum MenuMode_MugShot_LineUp::StoryType;
    const char *first = "The guard at the gate ×1.5", *second = "The foreman ×1.5";
    ShowBoss("2", Intro);
    EXPECT_TRUE(Sound::IsActive("Hud/BossTauntPanel_Loop"));
    Run(2);
    EXPECT_EQ(GetBosses(), std::string(second) + " OK ");
    Press(KeyCode::Escape);
    ASSERT_TRUE(AwaitMode(MenuModes::map));

    ShowBoss("1", Win);
    EXPECT_EQ(GetBosses(), std::string(first) + " ") << "He can't go on yet.";
    // After 4.5 seconds the line has moved on from the beaten guard to the foreman, who is marked
    // as next and has the button.
    Run(4.5f);
    EXPECT_EQ(GetBosses(), std::string(second) + " next OK ");
    // The list holds every boss, hidden ones too, so the foreman stays at index 1 although he
    // alone is seen now.
    Touch(World::FindSceneObject("Element: Carousel")->GetComponentsInChildren<MugShotUI>()[1]->buttonContinue->GetSceneObject());
    ASSERT_TRUE(AwaitMode(MenuModes::storyBoard)) << "Winning has a story.";
    MenuController::TransitionToHome();
    ASSERT_TRUE(AwaitMode(MenuModes::map));

    ShowBoss("2", Win);
    Run(4.5f);
    EXPECT_EQ(GetBosses(), std::string(second) + " OK ") << "Nobody comes after the last one.";

    MenuController::TransitionToHome();
    ASSERT_TRUE(AwaitMode(MenuModes::map));
    ShowBoss("1", Intro);
    Press(KeyCode::Escape);
    ASSERT_TRUE(AwaitMode(MenuModes::map));
    // The line-up was left at once, while its sounds were still starting. One look could miss a
    // sound that comes late, so it listens five times within a second.
    for (int i = 0; i < 5; ++i) {
        Run(0.2f);
        EXPECT_FALSE(IsAnySoundLeft());
    }
    EXPECT_EQ(log.Count(LogLevel::Error), 0) << log.lines.back().second;
}

TEST_F(StoriesTest, ANewRegionHasAFilmOrADialog)
{
    // Owning this card with a value of 1 opens the second region. newRegion, set further down,
    // only says that the player has still to be told.
    MetaCard region;
    region.fID = "commoditySniperRgn";
    region.value = 1;
    ProfileManager::Instance()->AddCard(region);
    const auto closeDialog = [] {
        ASSERT_TRUE(AwaitThat([] { return ModalDialogPrefabBase::FindOpen<ModalDialog_NewRegionUnlocked>() != nullptr; }));
        Run(1);
        // newRegion counts from zero and the title from one, so 1 is shown as "Region 2".
        EXPECT_EQ(GetText("TextBlock: Title"), "Region 2 is open");
        Press(KeyCode::Escape);
        Run(1);
        EXPECT_FALSE(ModalDialogPrefabBase::FindOpen<ModalDialog_NewRegionUnlocked>());
        EXPECT_TRUE(AwaitThat([] { return GetText("TextBlock: Mission Region Name") == "Chalk Islands"; }));
    };

    // The dialog would open on the map, so a second passes there before its absence counts. The
    // name shows that the map has moved to the new region all the same.
    const auto expectToldAlready = [] {
        ASSERT_TRUE(AwaitMode(MenuModes::map));
        EXPECT_TRUE(AwaitThat([] { return GetText("TextBlock: Mission Region Name") == "Chalk Islands"; }));
        Run(1);
        EXPECT_FALSE(ModalDialogPrefabBase::FindOpen<ModalDialog_NewRegionUnlocked>()) << "The film has told it.";
    };

    MissionManager::Instance()->newRegion = 1; // The server has answered late: the player is on the map.
    closeDialog();

    for (const bool skips : {true, false}) {
        // Set anew in each round, because telling the player uses it up. The end of the test
        // leaves it alone and expects no film.
        MissionManager::Instance()->newRegion = 1;
        LeaveForMap();
        ASSERT_TRUE(AwaitMode(MenuModes::cutsceneNewRegion));
        if (skips) {
            Run(1);
            Press(KeyCode::Escape);
        } else {
            // The name is on the screen after 13 seconds. After 26 the film should be ending, and
            // expectToldAlready waits for whatever is left of it.
            Run(13);
            EXPECT_EQ(GetText("TextBlock_Name"), "Chalk Islands");
            Run(13);
        }
        expectToldAlready();
        EXPECT_FALSE(IsAnySoundLeft());
    }

    constexpr float longFrame = 2.5f; // In which an event of the film begins and ends.
    MissionManager::Instance()->newRegion = 1;
    LeaveForMap();
    ASSERT_TRUE(AwaitMode(MenuModes::cutsceneNewRegion));
    // The second argument is the length of a frame, which is why AwaitMode isn't used. The film
    // must reach its end even when it jumps over whole events.
    EXPECT_TRUE(AwaitThat([] { return MenuController::GetMode() == MenuModes::map; }, longFrame));
    expectToldAlready();

    LeaveForMap();
    Run(1);
    EXPECT_EQ(MenuController::GetMode(), MenuModes::map) << "It's told once.";
    EXPECT_EQ(log.Count(LogLevel::Error), 0) << log.lines.back().second;
}

TEST_F(StoriesTest, TheFilmMayEndInAMission)
{
    // The second pair names a lesson with its own mission, mdeRifle:1, which must win over the
    // mdeCash of the session. In the first pair the session decides.
    for (const auto& [keys, mission] : {std::pair("", "mdeCash"), {"skipIntro=1,region=RegionMDE,mission=mdeRifle:1", "mdeRifle"}}) {
        MenuController::TransitionToMode(MenuModes::cutsceneNewRegion);
        ASSERT_TRUE(AwaitMode(MenuModes::cutsceneNewRegion));
        MenuController::Instance()->gamePlayGameSession = std::make_shared<GameSession>(MissionInstance("RegionMDE", "mdeCash", "1"));
        TutorialManager::Instance()->RegisterAliasedKeys(keys);
        Run(1);
        Press(KeyCode::Escape);
        // No time passes between the two presses. Leaving the film twice must still start one
        // mission, the right one.
        Press(KeyCode::Escape);
        // Current() comes first because there is no mission to ask until one has been set up.
        ASSERT_TRUE(AwaitMode(MenuModes::inGame) && AwaitThat([] { return MissionManager::Current() && GetMission().missionStarted; }));
        EXPECT_EQ(GetMission().missionHash, mission);
        // The session is used up by the start; left in place, it would lead into the same mission
        // again.
        EXPECT_FALSE(MenuController::Instance()->gamePlayGameSession);
    }
}

TEST_F(StoriesTest, AfterABossComeTheLineUpItsStoryAndTheMap)
{
    ASSERT_TRUE(Play("mdeBoss", "1"));
    // Reports the kill straight to the objectives, which wins the mission without a fight.
    GetMission().objectives.AddToCriteria(std::array{MissionCriteria::Entry{.state = "guard_kills"}});
    EXPECT_TRUE(LeaveResult().starts_with("Mission complete"));
    ASSERT_TRUE(AwaitMode(MenuModes::mugShotLineUp));
    for (const MenuModes next : {MenuModes::storyBoard, MenuModes::map}) {
        Run(1);
        // In the line-up the four presses follow each other without a pause, yet none may skip the
        // story behind it. On the story board a second passes after each pair, so that the next
        // pair isn't too soon for another page.
        for (int i = 0; i < 2; ++i) { // He's impatient.
            Press(KeyCode::Escape);
            Press(KeyCode::Escape);
            if (next == MenuModes::map)
                Run(1);
        }
        ASSERT_TRUE(AwaitMode(next));
    }
    // Missions and not Loading: the map must offer a choice, not start the beaten boss again.
    EXPECT_EQ(MenuMode_Map::GetInstance()->GetState(), MenuMode_Map::State::Missions);
    EXPECT_FALSE(GameSessionController::ActiveSession()->MissionInstance());
    EXPECT_EQ(log.Count(LogLevel::Error), 0) << log.lines.back().second;
}

TEST_F(StoriesTest, AfterTheLastBossTheRegionEndsAndTheWayLeadsToTheNext)
{
    // Beats the first boss by requests alone, without a level or its screens. Only then is the
    // foreman, played below, the last one.
    ASSERT_TRUE(Await(*RequestStartMission("mdeBoss", "1", "", "", 0)));
    ASSERT_TRUE(Await(*RequestEndMission2({.win = true, .objectives = std::vector{true}}, "", "")));
    ASSERT_TRUE(Play("mdeBoss", "2"));
    GetMission().objectives.AddToCriteria(std::array{MissionCriteria::Entry{.state = "foreman_kills"}});
    ASSERT_TRUE(AwaitThat(&ModalDialog_MissionComplete::IsShowing));
    Run(1);
    EXPECT_TRUE(GetText("TextBlock: Last Word").starts_with("“Take the list"));
    EXPECT_EQ(GetText("TextBlock: Next Name"), "Chalk Islands");
    LeaveResult();

    ASSERT_TRUE(AwaitMode(MenuModes::mugShotLineUp)) << "Although a region is open, too.";
    const auto& end = *World::FindObject<XUIRegionEnd>();
    EXPECT_EQ(end.uiTextBlockTitle->GetText(), "The yard is quiet again");
    // One star for each of the two bosses, out of six in the region.
    EXPECT_EQ(end.uiTextBlockStars->GetText(), "2 of 6");
    // Read before the region's end is left, because the reward is paid on the way to the film.
    const std::int64_t cash = ProfileManager::Instance()->Commodity("commodityCash");
    Press(KeyCode::Escape);
    Press(KeyCode::Escape);
    // The condition also acts: at each look it moves on any open reward card, which would
    // otherwise hold up the film for good.
    ASSERT_TRUE(AwaitThat([] {
        if (auto* rewards = ModalDialogPrefabBase::FindOpen<ModalDialog_CardReward_V2>())
            rewards->ForceNextCard();
        return MenuController::GetMode() == MenuModes::cutsceneNewRegion;
    }));
    EXPECT_EQ(ProfileManager::Instance()->Commodity("commodityCash"), cash + 200) << "The first star has earned it.";
    EXPECT_EQ(log.Count(LogLevel::Error), 0) << log.lines.back().second;
}

TEST_F(StoriesTest, StarsThatComeAfterTheEndOfTheirRegionPayAtOnce)
{
    // Both bosses are beaten by requests, so the region is over before the mission below brings
    // the third star.
    for (const char* boss : {"1", "2"}) {
        ASSERT_TRUE(Await(*RequestStartMission("mdeBoss", boss, "", "", 0)));
        ASSERT_TRUE(Await(*RequestEndMission2({.win = true, .objectives = std::vector{true}}, "", "")));
    }
    ASSERT_TRUE(Play());
    ShootEnemies(5);
    LeaveResult();
    // Three stars reach rewards 0 and 1 but not 2, so the comparison yields true, true and false.
    for (const int reward : {0, 1, 2})
        EXPECT_EQ(StarBarManager::GetHasRewardBeenCollected(StarBarManager::Usage::Missions, 0, reward), reward < 2)
            << reward << ": he has three of six stars.";
    EXPECT_EQ(log.Count(LogLevel::Error), 0) << log.lines.back().second;
}

TEST_F(StoriesTest, WhoLeavesTheGameAtTheEndOfARegionGetsItsRewardsAtTheNextStart)
{
    for (const char* boss : {"1", "2"}) {
        ASSERT_TRUE(Await(*RequestStartMission("mdeBoss", boss, "", "", 0)));
        ASSERT_TRUE(Await(*RequestEndMission2({.win = true, .objectives = std::vector{true}}, "", "")));
    }
    MissionManager::WriteProfileMission("rifle", "RegionISL"); // Where he may have been since.
    for (const bool isFirst : {true, false}) {
        MenuController::ForceRestart();
        // The old menu may still be on the map. Without waiting for it to stop, the next line
        // could pass before the restart has begun.
        ASSERT_TRUE(AwaitThat([] { return !MenuController::MenuRunning(); }));
        ASSERT_TRUE(AwaitMode(MenuModes::map));
        bool hasCome = false;
        // Runs the full 15 seconds even after the rewards have come, since the second start must
        // show that none come again.
        for (int i = 0; i < 15; ++i) {
            Run(1);
            if (auto* rewards = ModalDialogPrefabBase::FindOpen<ModalDialog_CardReward_V2>()) {
                rewards->ForceNextCard();
                hasCome = true;
            } else if (UIRoot::IsModalActive()) { // The new region, and a new level.
                Press(KeyCode::Escape);
            }
        }
        EXPECT_EQ(hasCome, isFirst);
        EXPECT_TRUE(StarBarManager::GetHasRewardBeenCollected(StarBarManager::Usage::Missions, 0, 0));
    }
    EXPECT_EQ(log.Count(LogLevel::Error), 0) << log.lines.back().second;
}

TEST_F(StoriesTest, TheGameMayBootAnewFromEachOfThem)
{
    // Counts every loaded object, to find what a restart leaves behind.
    const auto count = [] { return World::FindAllLoaded<Object>().size(); };
    const std::any story = StoryRequest{.key = "TX_STORY_RegionMDE_First"};
    const std::any bosses = MenuMode_MugShot_LineUp::Story{std::make_shared<MissionInstance>("RegionMDE", "mdeBoss", "2")};
    // The requests have different types, so std::any lets them share one tuple type. The film
    // needs none.
    for (const auto& [mode, request, sound] : {std::tuple(MenuModes::storyBoard, story, ""),
                                               {MenuModes::mugShotLineUp, bosses, "Hud/BossTauntPanel_Loop"},
                                               {MenuModes::cutsceneNewRegion, {}, "Music/CS/Satellite"}}) {
        SCOPED_TRACE(static_cast<int>(mode));
        std::vector<std::size_t> objects;
        for (int i = 0; i < 3; ++i) {
            MenuController::TransitionToMode(mode, request);
            ASSERT_TRUE(AwaitMode(mode));
            Run(0.3f);
            EXPECT_TRUE(*sound == 0 || Sound::IsActive(sound));
            MenuController::ForceRestart();
            ASSERT_TRUE(AwaitThat([] { return !MenuController::MenuRunning(); }));
            ASSERT_TRUE(AwaitMode(MenuModes::map));
            Run(2);
            EXPECT_FALSE(IsAnySoundLeft() || UIHelper::IsWaitingForServer());
            objects.push_back(count());
        }
        // The first round may load things that are kept for good, so it isn't compared. From the
        // second to the third the number must stay the same.
        EXPECT_EQ(objects[2], objects[1]);
    }
    // The film is shown in three rounds and logs one error in each; the other two modes must log
    // none.
    EXPECT_EQ(log.Count(LogLevel::Error), 3) << "The first region has no picture for its film.";
}

TEST_F(StoriesTest, StoriesSendThePlayerToABoss)
{
    for (const StoryType type : {StoryType::NewOrders, StoryType::Unlock}) {
        // The tags in front must not show up in the text. Region and missionType tell the map
        // where to send the player: to the boss of RegionMDE.
        MenuController::TransitionToMode(MenuModes::storyBoard, StoryRequest{.key = "<SKIN:nobody><ENEMY:1>The guard is awake.",
                                                                             .type = type,
                                                                             .bossImage = "materials/bosses/Gatekeeper",
                                                                             .region = "RegionMDE",
                                                                             .missionType = "boss"});
        ASSERT_TRUE(AwaitMode(MenuModes::storyBoard)) << "It's told without who can't be loaded.";
        Run(2);
        EXPECT_EQ(GetText("TextBlock: Story"), "The guard is awake.");
        const SceneObject* boss = World::FindSceneObject("MugShot");
        // Only new orders show the picture of the boss. For an unlock the object may be missing or
        // have no material; both give false.
        EXPECT_EQ(boss && boss->RequireComponent<UIImage>().GetImageMaterial(), type == StoryType::NewOrders);
        Touch(type == StoryType::NewOrders ? "Timeline Parent" : "Button: Continue"); // The whole screen lets him go.
        ASSERT_TRUE(AwaitMode(MenuModes::map));
        ASSERT_TRUE(AwaitThat([] { return MenuMode_Map::GetInstance()->GetShownDetails() != nullptr; }));
        EXPECT_EQ(GetText("TextBlock: Mission Name"), "The guard at the gate");
    }
    // One error for each of the two stories, as both ask for the skin.
    EXPECT_EQ(log.Count(LogLevel::Error), 2) << "There is no skin for nobody.";
}

TEST_F(StoriesTest, TheNextBossIsAnnouncedOnce)
{
    // Visited before the armoury so that Escape leads back to a list of missions, which is where
    // the story has to cut in.
    MenuController::TransitionToMode(MenuModes::campaignMission);
    ASSERT_TRUE(AwaitMode(MenuModes::campaignMission));
    MenuController::TransitionToMode(MenuModes::armory);
    ASSERT_TRUE(AwaitMode(MenuModes::armory));
    // The boss asks for a rifle with a damage of 9999, more than the player has.
    MissionManager::Instance()->OnRegionDataLoaded("RegionMDE", R"({"data": [
        {"UID": "mdeBoss", "missionID": "1", "missionScene": "Yard", "objective1": "enemyKills>=1", "storyBossName": "Guard",
         "minWeaponSpec6": ["Type:rifle", "Damage:9999"], "storyUnlock": "He's awake."}]})");
    // At "open" the missing weapon holds the story back. At "closed" the same boss with the same
    // demand is announced.
    MetaConstsManager::metaConsts->exp19Data = MetaABTestString(JsonValue("open"));
    EXPECT_FALSE(CheckBossUnlock()) << "No weapon of the player's is good enough.";
    MetaConstsManager::metaConsts->exp19Data = MetaABTestString(JsonValue("closed"));
    Press(KeyCode::Escape);
    ASSERT_TRUE(AwaitMode(MenuModes::storyBoard)) << "On the way to any list of missions.";
    EXPECT_EQ(MenuController::RequestOf<StoryRequest>().type, StoryType::Unlock);
    // Nothing has changed since but that the story was told, and that alone must keep it from
    // coming again.
    EXPECT_FALSE(CheckBossUnlock());
}
