/*
 * Checks the slow motion of a breach and the message sent when it is complete. The fixture
 * registers two enemies and begins the breach, so each test starts with time about to slow down.
 * Time goes from 1 to 0.2 within a second, stays there for up to ten seconds and takes another
 * second to return. The message depends on the enemies or on an explicit end, not on the slow
 * motion running out.
 */
#include "engine/sound/Sound.h"
#include "flow/sessions/PauseManager.h"
#include "levelscript/BreachModeManager.h"
#include "levelscript/markers/MarkUp.h"
#include "levelscript/markers/SMk_Spawn.h"
#include "levelscript/messages/Messager.h"
#include "tests/levelscript/messages/NotingAction.h"
#include "tests/support/BrainTest.h"
#include "timeline/GameTimeManager.h"

namespace
{

class BreachTest : public BrainTest
{
protected:
    BreachTest()
    {
        Messager::Get(marker.GetSceneObject()).SetTriggerMessage("NOTE:BREACHCOMPLETE", nullptr);
        breach.RegisterBreachEnemy(first);
        breach.RegisterBreachEnemy(second);
        // Registered twice, but counted once.
        breach.RegisterBreachEnemy(first);
        breach.BeginBreach(&marker, &player);
    }

    /// In real time.
    static void Run(float seconds)
    {
        // Counts whole frames, twenty to a second, so that no rounding errors of a summed time add
        // a frame.
        for (int i = 0; i < std::lround(seconds * 20); ++i)
            World::Frame(0.05f);
    }
    static float GetTimeScale() { return GameTimeManager::Instance()->TimeScale(GameTimeManager::slowMoBreachTimeContextID); }

    BreachModeManager& breach = *BreachModeManager::Instance();
    MarkUp& marker = SceneObject::Create("Door").AddComponent<MarkUp>();
    SMk_Player player;
    AIBrain& first = MakeBrain("sethealth");
    AIBrain& second = MakeBrain("sethealth", SceneObject::Create("second"));
};

TEST_F(BreachTest, TimeIsSlowUntilTheLastEnemyHasFallen)
{
    EXPECT_EQ(breach.GetNumBreachEnemies(), 2);
    Run(0.5f);
    // Half of the way from 1 to 0.2 is 0.6.
    EXPECT_NEAR(GetTimeScale(), 0.6f, 0.05f);
    EXPECT_NEAR(breach.GetBreachTransitionTimerNormalised(), 0.5f, 0.06f);
    Run(5.5f);
    EXPECT_NEAR(GetTimeScale(), 0.2f, 0.01f);
    // Of the 6 seconds so far, 1 went into the transition and 5 of 10 into the breach.
    EXPECT_NEAR(breach.GetBreachTimerNormalised(), 0.5f, 0.02f);
    first.InstantDestroy();
    Run(0.5f);
    EXPECT_NEAR(GetTimeScale(), 0.2f, 0.01f);
    // An enemy that is switched off counts as fallen, just like the destroyed one.
    second.GetSceneObject().SetActive(false);
    Run(0.1f);
    EXPECT_EQ(GetTimeScale(), 1);
    EXPECT_EQ(NotingAction::Take(), "Door:BREACHCOMPLETE ");
    // The message must not come a second time.
    Run(3);
    EXPECT_EQ(NotingAction::Take(), "");
}

TEST_F(BreachTest, ItLastsTenSecondsAtMostButStandsStillInThePause)
{
    Run(6);
    PauseManager::PauseGame(true, false);
    Run(30);
    // Still at 5 of 10 seconds, although 30 have passed in the pause.
    EXPECT_NEAR(breach.GetBreachTimerNormalised(), 0.5f, 0.02f);
    PauseManager::PauseGame(false, false);
    Run(5.5f);
    // 11.5 seconds have run outside the pause. That is 1 + 10 and half of the way back, hence 0.6
    // again.
    EXPECT_NEAR(GetTimeScale(), 0.6f, 0.1f);
    Run(1);
    EXPECT_EQ(GetTimeScale(), 1);
    EXPECT_EQ(breach.GetNumBreachEnemies(), 2);
    EXPECT_EQ(NotingAction::Take(), "") << "They still live.";
    first.InstantDestroy();
    second.InstantDestroy();
    Run(0.1f);
    EXPECT_EQ(GetTimeScale(), 1);
    EXPECT_EQ(NotingAction::Take(), "Door:BREACHCOMPLETE ");
}

TEST_F(BreachTest, ItCanEndAtAnyMomentAndBeginAgain)
{
    // The moments fall at the very start, in the transition, in full slow motion, on the way back
    // and after the breach has run out by itself.
    for (const float moment : {0.f, 0.5f, 2.f, 11.5f, 14.f}) {
        SCOPED_TRACE(moment);
        breach.RegisterBreachEnemy(first);
        breach.BeginBreach(&marker, nullptr);
        Run(moment);
        breach.EndBreachMode();
        // Slightly longer than the transition of one second, so that time is back to normal
        // wherever the breach was ended.
        Run(1.1f);
        EXPECT_EQ(GetTimeScale(), 1);
        EXPECT_EQ(NotingAction::Take(), "Door:BREACHCOMPLETE ");
        EXPECT_EQ(breach.GetNumBreachEnemies(), 0);
    }
}

} // namespace
