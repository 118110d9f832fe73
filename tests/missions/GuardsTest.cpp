#include "ai/brain/AIBrain.h"
#include "ai/brain/AIBrainStatus.h"
#include "ai/movement/AIAction_InCover.h"
#include "ai/movement/AIAction_MoveTo.h"
#include "levelscript/markers/SMk_Spawn.h"
#include "missions/scenario/ScenarioManager.h"
#include "tests/support/MissionTest.h"
#include "tuning/MetaConsts.h"

namespace
{

/// The enemies of the first mission.
class GuardsTest : public MissionTest
{
protected:
    /// Who has last come at that marker.
    static AIBrain* FindGuard(std::string_view marker) { return ScenarioManager::Instance()->FindSpawnByMarkupID(marker)->GetBrain(); }
    static bool AreInCover()
    {
        return std::ranges::all_of(std::array{"Guard", "Left", "Right"}, [](const char* marker) {
            const AIBrain* brain = FindGuard(marker);
            return brain && brain->FindAction<AIAction_InCover>()->IsInCover();
        });
    }
};

TEST_F(GuardsTest, OneWalksHisRoundsUntilAllRunForCover)
{
    ASSERT_TRUE(Play());
    GetMission().SetAlertTimer(120); // He walks longer than the player may remain unnoticed here.
    const AIBrain* guard = FindGuard("Guard");
    ASSERT_TRUE(guard);
    std::vector<std::string> targets;
    for (int i = 0; i < 100 && targets.size() < 2; ++i) {
        const auto& target = guard->FindAction<AIAction_MoveTo>()->GetSMkTarget();
        if (target && (targets.empty() || targets.back() != target->markupID))
            targets.push_back(target->markupID);
        Run(0.5f);
    }
    EXPECT_EQ(targets, (std::vector<std::string>{"Rounds 1", "Rounds 2"}));

    MetaConstsManager::metaConsts->breachSlowMoScale = 1; // The level slows time with the alert.
    for (const char* marker : {"Guard", "Left", "Right"})
        FindGuard(marker)->BrainStatus()->NotifyStatusChange(AIStatus::Alert, true);
    for (int i = 0; i < 150 && !AreInCover(); ++i) // The alarm slows time at first.
        Run(0.2f);
    EXPECT_TRUE(AreInCover());
}

} // namespace
