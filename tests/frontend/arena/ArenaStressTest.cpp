/*
 * Leaves the arena at awkward moments and with failing requests, and checks that the program comes
 * to rest on the map again. A visit goes there with GoThere, does something, comes back with
 * GoHome, and ExpectRest then looks at what it could have left disturbed: time scale, waiting for
 * the server, top strip and loading session. One test repeats this for a table of moments and
 * counts objects after each round, the other sets a fault for each visit. Both end with a whole
 * match, which must still work after all that.
 */
#include "core/Rand.h"
#include "engine/Log.h"
#include "engine/Time.h"
#include "engine/platform/MessageBox.h"
#include "flow/sessions/GameSessionController.h"
#include "tests/frontend/arena/ArenaVisit.h"
#include "tests/support/ObjectsLeft.h"
#include "ui/framework/lookup/UIHelper.h"
#include "ui/framework/root/UIRoot.h"
#include "ui/shell/strip/MenuOverlay_TopStrip.h"

namespace
{

/// Somebody who leaves for the map whenever it suits least.
class ArenaStressTest : public ArenaVisitTest
{
protected:
    static bool GoHome()
    {
        // Each pass takes at most one step: it answers a box, else closes a modal, else asks for
        // the way home. In game no branch of the last kind acts, so there GoHome relies on the
        // program to leave that mode or to show something that it can answer.
        return AwaitThat([] {
            if (MessageBox::GetTop())
                MessageBox::Answer(0);
            else if (UIRoot::IsModalActive())
                Press(KeyCode::Escape);
            else if (MenuController::GetMode() != MenuModes::map && MenuController::GetMode() != MenuModes::inGame)
                MenuController::TransitionToHome();
            return MenuController::GetMode() == MenuModes::map && !MenuController::GenericTransitionActive() && !UIRoot::IsModalActive();
        });
    }
    static void ExpectRest()
    {
        Run(1);
        EXPECT_EQ(Time::scale, 1);
        EXPECT_FALSE(UIHelper::IsWaitingForServer());
        EXPECT_TRUE(MenuOverlay_TopStrip::GetInstance()->GetIsVisible());
        EXPECT_FALSE(GameSessionController::LoadingSession());
    }
    static void PlayMatch()
    {
        ASSERT_TRUE(Search());
        ASSERT_TRUE(Enter());
        // A failed ASSERT returns from this function only, so the caller still goes on to its next
        // line.
        ASSERT_TRUE(EndMatch(1000));
    }
};

TEST_F(ArenaStressTest, WhoeverLeavesComesBackToAllAsItWas)
{
    // All three come to each match. What a figure consists of stays loaded after his first picture, so a new face would look like a leak.
    WriteDataFile("ArenaMatchFakeOpponents.JSON", R"([{"name": "Otis", "seed": 1, "headpack": 1},
                                                      {"name": "Piet", "seed": 2, "headpack": 2},
                                                      {"name": "Ivo", "seed": 3, "headpack": 3}])");
    Start();
    // Plain function pointers, so the lambdas capture nothing and reach the screen through the
    // fixture's static helpers. Each starts at the intro, where GoThere ends, and may stop
    // anywhere.
    const std::pair<const char*, void (*)()> moments[] = {
        {"a whole match", [] { PlayMatch(); }},
        {"while opponents are looked for", [] { Touch(Elements().buttonActionRight->GetSceneObject()); }},
        {"while the level loads", [] { ASSERT_TRUE(Search()); }},
        {"before the match",
         [] {
             ASSERT_TRUE(Search());
             ASSERT_TRUE(AwaitThat([] { return Elements().buttonBegin->IsEnabled(); }));
         }},
        {"as the totals grow",
         [] {
             PlayMatch();
             Run(0.3f);
         }},
        {"as the pot drains",
         [] {
             PlayMatch();
             Touch(Elements().buttonContinue->GetSceneObject());
             Run(0.3f);
         }},
        {"as the match changes", [] { ArenaManager::SetScheduledMatchOverride("brickyardFinds"); }},
    };
    ObjectsLeft left;
    for (int round = 0; round < 2; ++round) {
        for (const auto& [name, happen] : moments) {
            SCOPED_TRACE(name);
            ASSERT_TRUE(GoThere());
            happen();
            ASSERT_TRUE(GoHome());
            ExpectRest();
            ArenaManager::SetScheduledMatchOverride("");
        }
        // Looked at after all seven moments, and with LE, so that a count below zero passes and
        // only objects too many fail.
        EXPECT_LE(left.Count(), 0) << left.Tell();
    }
    ASSERT_TRUE(GoThere());
    PlayMatch();
}

TEST_F(ArenaStressTest, EveryTenthRequestMayFail)
{
    Start();
    ASSERT_TRUE(AwaitMode(MenuModes::map));
    Rand::SetRandomSeed(7);
    for (int i = 0; i < 12; ++i) {
        SCOPED_TRACE(i);
        // The message goes by i % 3 and the kind of failure by i % 2, so the twelve visits meet
        // each of the six pairs twice. Visit 4 fails StartMission with the error, visit 5 fails
        // EndMission2 with ReplyLost.
        const std::string message = i % 3 == 0 ? "ArenaGetScoresQ" : i % 3 == 1 ? "StartMission" : "EndMission2";
        SetFaults(fmt::format(R"({{"faults": [{{"message": "{}", "times": 1, {}}}]}})", message,
                              i % 2 ? R"("failure": "ReplyLost")" : R"("error": "GracefulFail:Not now")"));
        ASSERT_TRUE(GoThere());
        Run(0.2f);
        Touch(Elements().buttonActionRight->GetSceneObject());
        // He plays as far as he gets, and goes home from wherever that is.
        float seconds = 0;
        // The result isn't looked at: wherever this stops, GoHome has to find the way from there.
        AwaitThat([&] {
            seconds += Time::unscaledDelta;
            MissionInstance* mission = MissionManager::Current();
            if (MessageBox::GetTop())
                MessageBox::Answer(0);
            else if (MenuController::GetMode() == MenuModes::inGame && mission && mission->missionStarted && !mission->missionEnding)
                mission->OnMissionTimeout();
            else if (GetScreen() && GetScreen()->GetInterfaceMode() == InterfaceMode::Matched && Elements().buttonBegin->IsEnabled() &&
                     !GetScreen()->TransitionOutActive())
                Touch(Elements().buttonBegin->GetSceneObject());
            const bool isOver = GetScreen() && GetScreen()->GetInterfaceMode() == InterfaceMode::Results;
            // Results or a modal end it at once, the map only after 2 s of unscaled time.
            return isOver || UIRoot::IsModalActive() || (MenuController::GetMode() == MenuModes::map && seconds > 2);
        });
        ASSERT_TRUE(GoHome());
        ExpectRest();
    }
    SetFaults("{}");
    ASSERT_TRUE(GoThere());
    PlayMatch();
}

} // namespace
