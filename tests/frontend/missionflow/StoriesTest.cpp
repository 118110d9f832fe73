#include "engine/Log.h"
#include "engine/sound/Sound.h"
#include "flow/menus/MenuController.h"
#include "flow/sessions/GameSession.h"
#include "flow/sessions/GameSessionController.h"
#include "frontend/map/MenuMode_Map.h"
#include "frontend/missionflow/MenuMode_MugShot_LineUp.h"
#include "frontend/missionflow/MenuMode_StoryBoard.h"
#include "frontend/missionflow/ModalDialog_NewRegionUnlocked.h"
#include "frontend/missionflow/MugShotUI.h"
#include "frontend/missionflow/NewRegion.h"
#include "missions/data/MissionManager.h"
#include "missions/data/MissionSelection.h"
#include "player/MetaCard.h"
#include "player/ProfileManager.h"
#include "tests/support/MissionTest.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/widgets/XUIButtonHelper.h"
#include "world/characters/SpawnViewer.h"

namespace
{

using StoryType = MenuMode_StoryBoard::StoryType;

/// What the player is told before and after missions.
class StoriesTest : public MissionTest
{
protected:
    StoriesTest()
    {
        Start();
        EXPECT_TRUE(AwaitMode(MenuModes::map));
    }

    static std::string GetText(std::string_view name) { return World::FindSceneObject(name)->RequireComponent<UITextBlock>().GetText(); }
    static void Tell(const std::string& key, StoryType type)
    {
        MenuMode_StoryBoard::SetStory(key, type);
        MenuController::TransitionToMode(MenuModes::storyBoard);
        ASSERT_TRUE(AwaitMode(MenuModes::storyBoard));
    }
    static void ShowBoss(const std::string& mission, MenuMode_MugShot_LineUp::StoryType type)
    {
        MenuMode_MugShot_LineUp::SetStory(std::make_shared<MissionInstance>("RegionMDE", "mdeBoss", mission), type);
        MenuController::TransitionToMode(MenuModes::mugShotLineUp);
        ASSERT_TRUE(AwaitMode(MenuModes::mugShotLineUp));
    }
    /// "name: scale" of those that are seen, and whether one can go on.
    static std::string GetBosses()
    {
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
    const auto touchStart = [] {
        ASSERT_TRUE(AwaitThat([] { return MenuMode_Map::GetInstance()->GetShownDetails() != nullptr; }));
        Run(1);
        Touch("Button: Continue");
    };
    touchStart();
    ASSERT_TRUE(AwaitMode(MenuModes::storyBoard));
    Run(2);
    EXPECT_EQ(GetText("TextBlock: Character Name"), "Orlo");
    EXPECT_EQ(GetText("TextBlock: Story").substr(0, 4), "Good");
    EXPECT_TRUE(World::FindObject<SpawnViewer>()->Brain());
    Touch("Button: Continue");
    Run(0.1f);
    Press(KeyCode::Escape); // Too soon for another page.
    Run(1.2f);
    EXPECT_EQ(GetText("TextBlock: Story").substr(0, 4), "They");
    Press(KeyCode::Escape);
    Run(1.2f);
    EXPECT_EQ(GetText("TextBlock: Story").substr(0, 4), "Take");
    Touch("Button: Continue");
    ASSERT_TRUE(AwaitMode(MenuModes::map));
    EXPECT_EQ(MenuMode_Map::GetInstance()->GetState(), MenuMode_Map::State::Loading) << "He goes on to the mission.";
    EXPECT_FALSE(World::FindObject<SpawnViewer>() && World::FindObject<SpawnViewer>()->Brain());

    MenuController::TransitionToMode(MenuModes::perks);
    ASSERT_TRUE(AwaitMode(MenuModes::perks));
    MenuController::TransitionToHome();
    ASSERT_TRUE(AwaitMode(MenuModes::map));
    touchStart();
    EXPECT_TRUE(AwaitThat([] { return MenuMode_Map::GetInstance()->GetState() == MenuMode_Map::State::Loading; })) << "He knows it.";
    EXPECT_EQ(log.Count(LogLevel::Error), 0) << log.lines.back().second;
}

TEST_F(StoriesTest, TheFirstDefeatHasAStory)
{
    for (const bool isFirst : {true, false}) {
        ASSERT_TRUE(Play("mdeRifle", "3"));
        MissionManager::LoseMission({"TX_ObjFail_Escaped", "escaped"});
        if (!isFirst)
            break;
        ASSERT_TRUE(AwaitMode(MenuModes::storyBoard));
        Run(2);
        EXPECT_EQ(GetText("TextBlock: Story").substr(0, 8), "They got");
        Press(KeyCode::Escape);
        Run(1.2f);
        Press(KeyCode::Escape);
        ASSERT_TRUE(AwaitMode(MenuModes::map));
        EXPECT_FALSE(GameSessionController::PendingSession());
        EXPECT_EQ(GameSessionController::ActiveSession()->MissionInstance(), nullptr) << "The level isn't loaded once more.";
    }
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
    Run(4.5f);
    EXPECT_EQ(GetBosses(), std::string(second) + " next OK ");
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
    for (int i = 0; i < 5; ++i) {
        Run(0.2f);
        EXPECT_FALSE(IsAnySoundLeft());
    }
    EXPECT_EQ(log.Count(LogLevel::Error), 0) << log.lines.back().second;
}

TEST_F(StoriesTest, ANewRegionHasAFilmAndADialog)
{
    MetaCard region;
    region.fID = "commoditySniperRgn";
    region.value = 1;
    ProfileManager::Instance()->AddCard(region);
    const auto closeDialog = [] {
        ASSERT_TRUE(AwaitThat([] { return ModalDialogPrefabBase::FindOpen<ModalDialog_NewRegionUnlocked>() != nullptr; }));
        Run(1);
        EXPECT_EQ(GetText("TextBlock: Title"), "Region 2 is open");
        Press(KeyCode::Escape);
        Run(1);
        EXPECT_FALSE(ModalDialogPrefabBase::FindOpen<ModalDialog_NewRegionUnlocked>());
        EXPECT_TRUE(AwaitThat([] { return GetText("TextBlock: Mission Region Name") == "Chalk Islands"; }));
    };

    MissionManager::Instance()->newRegion = 1; // The server has answered late: the player is on the map.
    closeDialog();

    for (const bool skips : {true, false}) {
        MissionManager::Instance()->newRegion = 1;
        LeaveForMap();
        ASSERT_TRUE(AwaitMode(MenuModes::cutsceneNewRegion));
        if (skips) {
            Run(1);
            Press(KeyCode::Escape);
        } else {
            Run(13);
            EXPECT_EQ(GetText("TextBlock_Name"), "Chalk Islands");
            Run(7);
        }
        ASSERT_TRUE(AwaitMode(MenuModes::map));
        EXPECT_FALSE(IsAnySoundLeft());
        closeDialog();
    }
    LeaveForMap();
    Run(1);
    EXPECT_EQ(MenuController::GetMode(), MenuModes::map) << "It's told once.";
    EXPECT_EQ(log.Count(LogLevel::Error), 0) << log.lines.back().second;
}
