/*
 * Plays a mission and prints, for each quarter of a second, where the active guards are, how they
 * move and what their animators do. The output is there to be read: the one assertion is that the
 * mission starts.
 */
#include "ai/brain/AIBrain.h"
#include "ai/movement/AIAction_MoveTo.h"
#include "ai/movement/AIPathBrain.h"
#include "levelscript/markers/SMk_Spawn.h"
#include "missions/scenario/ScenarioManager.h"
#include "tests/support/MissionTest.h"
#include "engine/animation/Animator.h"
#include "engine/Time.h"
#include "engine/Log.h"
#include "ai/brain/AIBrainStatus.h"

namespace
{

class GuardRoundsTest : public MissionTest
{
};

TEST_F(GuardRoundsTest, Explore)
{
    const LogCapture log;
    ASSERT_TRUE(Play());
    Run(38.5);
    // 100 samples of 0.25 seconds, so 25 seconds of game time after the first 38.5.
    for (int i = 0; i < 100; ++i) {
        Run(0.25f);
        // Alerts the brains at the third sample, so the output shows them both before and after.
        if (i == 2) for (AIBrain* b : World::FindAllLoaded<AIBrain>()) if (b->BrainStatus()) b->BrainStatus()->NotifyStatusChange(AIStatus::Alert, true);
        fmt::print("---- {:.1f}\n", Time::time);
        for (AIBrain* guard : World::FindAllLoaded<AIBrain>()) {
            if (!guard->GetSceneObject().IsActive()) continue;
        const Vector3 p = guard->GetTransform().GetPosition();
        auto* move = guard->FindAction<AIAction_MoveTo>();
        if (!move) { continue; }
        Animator* a = guard->OwnerAnim();
        std::string st;
        // Lists just the actions that weigh more than 999.
        guard->ForEachAction([&](AIAction& x) { if (x.ActionWeight() > 999) st += fmt::format(" {}:{}", x.ActionTokenName(), x.ActionWeight()); });
        std::string state = "?";
        // States are compared by hash, so the known names are hashed in turn; one that isn't
        // listed prints as a question mark.
        for (const char* n : {"Move", "Idle", "Aim", "Halt", "SetOff", "React", "Busy"}) if (a->GetCurrentState(0).name == Animator::HashOf(n)) state = n;
        fmt::print("{} ({:.2f} {:.2f} {:.2f}) yaw {:.0f} status {} target {} speed {:.2f} motion {} turn {} stood {:.1f} {}{}\n", guard->GetName(), p.x, p.y, p.z,
                   guard->GetTransform().GetRotation().GetEuler().y, int(move->Status()), move->GetSMkTarget() ? move->GetSMkTarget()->markupID : "-",
                   guard->CurrentMoveSpeed(), a->GetNumber(Animator::HashOf("animMotionType")), a->GetNumber(Animator::HashOf("turnMult")), a->GetNumber(Animator::HashOf("stoodUp")), state, st);
        }
    }
}

} // namespace
