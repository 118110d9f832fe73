// How a lesson has the player win in the arena what he needs for a mission.
#include "frontend/tutorial/ArenaTarget.h"
#include "engine/Files.h"
#include "engine/Log.h"
#include "flow/LessonServices.h"
#include "frontend/tutorial/LessonPrompts.h"
#include "frontend/tutorial/TutorialManager.h"
#include "tests/frontend/arena/ArenaVisit.h"
#include "ui/render/text/UITextBlock.h"

namespace
{

// Writes the arena's lessons as data, wins a match by touches, and then asks the lesson manager
// and the screen how far the player has come. SetTarget comes before Start, so that the lessons
// are in place when the program begins.
class ArenaTargetTest : public ArenaVisitTest
{
protected:
    /// He has 1000 at first.
    void SetTarget(int cash)
    {
        TutorialManager::enableTutorial = true;
        // Only arenaSave names the map as a mode to start in. arenaRepeat and arenaPotEmpty have
        // "none" there, and the tests see them become active after a match instead. The braces of
        // the JSON are doubled because fmt fills in the cash.
        WriteDataFile("TutorialData.JSON", fmt::format(R"([
            {{"onBoardingSet": [1], "friendlyID": "arenaSave", "profileID": "arenaSave", "activateModes": ["map"],
              "cancelModes": ["arenaMission"], "data2": ["arenaTargetCash={}", "arenaTargetMission=RegionMDE:mdeRifle:1"]}},
            {{"onBoardingSet": [1], "friendlyID": "arenaRepeat", "profileID": "arenaRepeat", "activateModes": ["none"]}},
            {{"onBoardingSet": [1], "friendlyID": "arenaPotEmpty", "profileID": "arenaPotEmpty", "activateModes": ["none"]}},
            {{"onBoardingSet": [1], "friendlyID": "arenaUnlock", "profileID": "arenaUnlock", "skipCriteria4": ["TRUE"]}}
        ])",
                                                       cash));
    }
    static bool AwaitFinger(const std::string& target)
    {
        return AwaitThat([&] {
            const TutorialPrompt* prompt = LessonPrompts::Instance()->GetPrompt();
            return prompt && prompt->targets == std::vector{target};
        });
    }
    static std::string_view GetLesson() { return TutorialManager::Instance()->GetActiveTutorialID(); }
    // Stops at the first step that fails, as Search and Enter reach for elements that exist only
    // with the arena's screen.
    static bool WinMatch() { return GoThere() && Search() && Enter() && EndMatch(100'000); }

    const LogCapture log;
};

TEST_F(ArenaTargetTest, ThenTheFingerPointsAtTheMission)
{
    // With 1000 at first he lacks only 10, so a single match is enough to reach the target.
    SetTarget(1'010);
    Start();
    ASSERT_TRUE(AwaitMode(MenuModes::map) && AwaitFinger("arena"));
    ASSERT_TRUE(WinMatch());
    EXPECT_EQ(GetLesson(), "arenaRepeat");
    EXPECT_EQ(GetScreen()->GetTutorialState(), "resultsComplete");
    Touch(Elements().buttonContinue->GetSceneObject());
    ASSERT_TRUE(AwaitState(InterfaceMode::Intro));
    EXPECT_EQ(GetScreen()->GetTutorialState(), "introComplete");
    MenuController::TransitionToMode(MenuModes::map);
    ASSERT_TRUE(AwaitMode(MenuModes::map) && AwaitFinger("mission:mdeRifle:1"));

    BeginAnew();
    Start();
    ASSERT_TRUE(AwaitMode(MenuModes::map) && AwaitFinger("mission:mdeRifle:1")) << "It outlasts the program.";
    // The same mission and number as in the target, "mdeRifle:1". Choosing it is what clears the
    // target.
    LessonServices::missionChosen->Broadcast("missionChosen", "mdeRifle", "1");
    EXPECT_FALSE(HasArenaTargetCash());
    // The text behind << is evaluated only if the check fails, and then at least one line was
    // logged, so back() has something to return.
    EXPECT_EQ(log.Count(LogLevel::Error), 0) << log.lines.back().second;
}

TEST_F(ArenaTargetTest, AnEmptyPotEndsIt)
{
    std::string tweaks = Files::Read(serverFolder.path / "content/data/TweakG_WW500061.JSON").value();
    const std::string_view pot = R"("arenaPotMaxCash": [)";
    // Puts 40 in front of the list's first value, so that [a, b] becomes [40, a, b]. He lacks
    // 99'000 for the target below, so a pot as small as this is empty long before he gets there.
    tweaks.insert(tweaks.find(pot) + pot.size(), "40, ");
    WriteDataFile("TweakG_WW500061.JSON", tweaks);
    SetTarget(100'000);
    Start();
    ASSERT_TRUE(AwaitMode(MenuModes::map) && WinMatch());
    EXPECT_EQ(GetScreen()->GetTutorialState(), "OutOfCash");
    EXPECT_TRUE(Elements().resultsUI->uiTextBlockResultPotEmpty->GetIsVisibleInHierarchy());
    Touch(Elements().buttonContinue->GetSceneObject());
    ASSERT_TRUE(AwaitState(InterfaceMode::Intro));
    EXPECT_EQ(GetLesson(), "arenaPotEmpty");
    EXPECT_FALSE(HasArenaTargetCash());
    MenuController::TransitionToMode(MenuModes::map);
    ASSERT_TRUE(AwaitMode(MenuModes::map));
    // The lesson was active at the intro and counts as complete once he is on the map. The target
    // was gone before that.
    EXPECT_TRUE(TutorialManager::Instance()->IsComplete("arenaPotEmpty"));
    EXPECT_EQ(log.Count(LogLevel::Error), 0) << log.lines.back().second;
}

} // namespace
