/*
 * Plays the mission with its opening film and checks that skipping the film, interrupting it or
 * having seen it before leaves the rounds alike. PlayWithFilm starts a round, ShootWhoeverComes
 * carries it to its end and LeaveResult leads back to the map. IsPictureClear tells whether the
 * film has given the screen back. FirstPlays clears the replay flag at session start, so a test
 * that creates it gets the film in later rounds too.
 */
#include "ai/brain/AIBrain.h"
#include "core/Rand.h"
#include "engine/Log.h"
#include "engine/SceneObject.h"
#include "exhibits/range/Marksman.h"
#include "flow/sessions/PauseManager.h"
#include "levelscript/cutscenes/CutsceneManager.h"
#include "levelscript/markers/SMk_Spawn.h"
#include "missions/scenario/ScenarioManager.h"
#include "tests/support/MissionTest.h"
#include "tests/support/ObjectsLeft.h"
#include "ui/hud/MenuMode_InGame.h"
#include "ui/hud/UIElementCollection_InGame.h"
#include "ui/render/UIBorder.h"
#include "world/characters/CharController.h"
#include "world/player/cameras/CameraManager.h"

namespace
{

/// Each play is the first one, for the level: it shows its film.
class FirstPlays final : public MonoSingletonAuto<FirstPlays>, public IGameSession
{
    REFLECTED_OBJECT(FirstPlays)

public:
    int SortWeight(std::string_view /*key*/) const override { return 1; }
    void OnSessionStart(GameSession& /*session*/) override
    {
        if (ScenarioManager* scenario = ScenarioManager::Instance())
            scenario->isScenarioReplay = false;
    }
};
DESCRIBE(FirstPlays, MonoSingletonBase){};

class MissionRoundsTest : public MissionTest
{
protected:
    /// Whoever appears falls, until the mission is over. Their spawn points in the order of the alphabet.
    static std::string ShootWhoeverComes()
    {
        auto* marksman = World::FindObject<Marksman>();
        std::vector<std::string> fallen;
        for (int i = 0; i < 200 && !GetMission().MissionEndRequested(); ++i) {
            Run(0.3f);
            for (const char* point : {"Guard", "Left", "Right"}) {
                // Asked again in each pass, since another figure may have come to the point after
                // the last one fell.
                const AIBrain* enemy = ScenarioManager::Instance()->FindSpawnByMarkupID(point)->GetBrain();
                // A figure already dead was counted in the pass where it fell. The end of the
                // mission stops the shots even halfway through the points.
                if (!enemy || enemy->IsDead() || GetMission().MissionEndRequested())
                    continue;
                const Vector3 chest = enemy->OwnerChar()->GetAnimBone(AnimBoneID::Shoulders)->GetPosition();
                // The ray starts one unit short of the chest, so cover further out isn't in its
                // way.
                marksman->Shoot({chest + Vector3{0, 0, -1}, Vector3::forward});
                if (enemy->IsDead())
                    fallen.emplace_back(point);
            }
        }
        // Sorted, as the order in which they fall may differ from round to round.
        std::ranges::sort(fallen);
        std::string text;
        for (const std::string& point : fallen)
            text += point + " ";
        return text;
    }
    /// Nothing of the film is left in it.
    static bool IsPictureClear()
    {
        return !CutsceneManager::IsPlaying() && !World::FindSceneObject("Through the bars") && !World::FindSceneObject("Over the yard") &&
               !World::FindSceneObject("Into his eye") && CameraManager::Instance()->CameraShowing(CameraManager::cameraMainGame) &&
               MenuMode_InGame::Get()->Elements().globalFader->GetVisibility() != UIElement::VisibilityType::Visible;
    }

    const LogCapture log;
};

TEST_F(MissionRoundsTest, EachRoundIsLikeTheFirstWheneverTheFilmIsSkipped)
{
    FirstPlays::Create();
    ObjectsLeft left;
    for (int round = 0; round < 5; ++round) {
        ASSERT_TRUE(PlayWithFilm());
        EXPECT_TRUE(CutsceneManager::IsPlaying());
        Run(Rand::RandomFloat(6));
        CutsceneManager::Instance()->SkipClicked();
        Run(0.1f);
        EXPECT_TRUE(IsPictureClear()) << round;
        EXPECT_EQ(ShootWhoeverComes(), "Guard Left Left Right Right ");
        EXPECT_TRUE(GetMission().missionSuccess);
        EXPECT_TRUE(LeaveResult().starts_with("Mission complete"));
        ASSERT_TRUE(AwaitMode(MenuModes::map));
        // Checked in each round, so objects left behind show up in the round that left them.
        EXPECT_EQ(left.Count(), 0) << round << ": " << left.Tell();
    }
    // The message is built only on failure, so back() is reached only when at least one error was
    // captured.
    EXPECT_EQ(log.Count(LogLevel::Error), 0) << log.lines.back().second;
}

TEST_F(MissionRoundsTest, AfterACallTheBackKeyGoesOnWithTheFilm)
{
    ASSERT_TRUE(PlayWithFilm());
    Run(1);
    const auto getTime = [] { return CutsceneManager::Instance()->GetActivePlayTime(); };
    World::SetPaused(true);
    Run(0.1f);
    World::SetPaused(false);
    // The game stays paused after the call, so the film must still stand at exactly this time a
    // second later.
    const float reached = getTime();
    Run(1);
    EXPECT_TRUE(PauseManager::GamePaused());
    EXPECT_EQ(getTime(), reached);
    Press(KeyCode::Escape);
    Run(0.5f);
    EXPECT_FALSE(PauseManager::GamePaused());
    EXPECT_NEAR(getTime(), reached + 0.5f, 0.2f);
    // The first Escape ended the pause. Now that the film runs, the same key skips it.
    Press(KeyCode::Escape);
    Run(0.1f);
    EXPECT_TRUE(IsPictureClear());
}

TEST_F(MissionRoundsTest, WhoPlaysAgainDoesNotSeeTheFilm)
{
    ASSERT_TRUE(PlayWithFilm());
    EXPECT_TRUE(CutsceneManager::IsPlaying());
    // Nobody skips here: the film ends by itself within these ten seconds. FirstPlays isn't
    // created, so the second play counts as a replay.
    Run(10);
    EXPECT_TRUE(IsPictureClear());
    EXPECT_EQ(ShootWhoeverComes(), "Guard Left Left Right Right ");
    LeaveResult();
    ASSERT_TRUE(AwaitMode(MenuModes::map));
    ASSERT_TRUE(PlayWithFilm());
    EXPECT_TRUE(IsPictureClear());
    EXPECT_EQ(ShootWhoeverComes(), "Guard Left Left Right Right ");
}

} // namespace
