/*
 * Follows one trooper of the "Vehicles" scene by the height of his head: he rises above 6 and
 * lands below 2, and after the R key he rises again and is shot down in the air.
 */
#include "ai/brain/AIBrain.h"
#include "engine/input/Input.h"
#include "levelscript/markers/SMk_Spawn.h"
#include "missions/scenario/ScenarioManager.h"
#include "tests/support/ProgramTest.h"
#include "world/characters/CharController.h"

namespace
{

class TrooperSceneTest : public ProgramTest
{
protected:
    TrooperSceneTest()
    {
        Start("Vehicles");
        EXPECT_TRUE(AwaitThat([] { return Find(); }));
    }

    /// Null if he hasn't come.
    static AIBrain* Find()
    {
        ScenarioManager* scenario = ScenarioManager::NullableInstance();
        const auto spawn = scenario ? scenario->FindSpawnByMarkupID("Trooper") : nullptr;
        return spawn ? spawn->GetBrain() : nullptr;
    }
    // Uses Find() unchecked, so he must be there; where he may be missing, callers ask Find()
    // first.
    static float GetHeight() { return Find()->OwnerChar()->GetHeadPos().y; }
};

} // namespace

TEST_F(TrooperSceneTest, FliesALoopAndLandsUnlessHeIsShotDown)
{
    ASSERT_TRUE(AwaitThat([] { return GetHeight() > 6; }));
    ASSERT_TRUE(AwaitThat([] { return GetHeight() < 2; }));
    EXPECT_FALSE(Find()->IsDead());
    Press(KeyCode::R);
    Run(1);
    ASSERT_TRUE(AwaitThat([] { return Find() && GetHeight() > 6; }));
    Press(KeyCode::K);
    EXPECT_TRUE(Find()->IsDead());
    EXPECT_GT(GetHeight(), 4);
    Run(4);
    // Four seconds after the shot he may already be gone, which counts as down.
    EXPECT_TRUE(!Find() || GetHeight() < 1);
}
