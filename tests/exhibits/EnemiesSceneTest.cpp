/*
 * Runs the "Enemies" program and watches, by the names of their spawn markers, who fires, who dies
 * and who returns. The fixture waits for the enemies to arrive; the test then presses A, K and R
 * and looks at the brains after each. The stages build on each other, since those who die after A
 * and K are among the ones R must bring back.
 */
#include "ai/brain/AIBrain.h"
#include "engine/Time.h"
#include "engine/input/Input.h"
#include "levelscript/markers/SMk_Spawn.h"
#include "missions/scenario/ScenarioManager.h"
#include "tests/support/ProgramTest.h"
#include "world/weapons/WeaponController.h"

namespace
{

class EnemiesSceneTest : public ProgramTest
{
protected:
    EnemiesSceneTest()
    {
        Start("Enemies");
        // The instance is asked for first because Find dereferences it.
        EXPECT_TRUE(AwaitThat([] { return ScenarioManager::NullableInstance() && Find("Fuel 2"); }));
        Run(0.5f);
    }

    /// Null if nobody has come there.
    static AIBrain* Find(std::string_view marker)
    {
        const auto spawn = ScenarioManager::Instance()->FindSpawnByMarkupID(marker);
        return spawn ? spawn->GetBrain() : nullptr;
    }
    // False both for a dead brain and for a marker without one.
    static bool Lives(std::string_view marker)
    {
        const AIBrain* brain = Find(marker);
        return brain && !brain->IsDead();
    }
};

} // namespace

TEST_F(EnemiesSceneTest, EachKindAttacksInItsOwnWayDiesAndComesBack)
{
    const float healthy = Find("Dummy")->GetHealth();
    Press(KeyCode::A);
    std::set<std::string> haveFired;
    // Looks on for 25 seconds, ten times in each. The set keeps a marker once it has been seen
    // with a fired shell, so they needn't fire at the same time.
    for (int i = 0; i < 250; ++i) {
        Run(0.1f);
        for (const char* marker : {"Rifleman", "Sniper", "Thrower", "Shield bearer", "Robot"})
            if (AIBrain* brain = Find(marker); brain && brain->GetWeapon() && brain->GetWeapon()->lastFiredShell)
                haveFired.insert(marker);
    }
    EXPECT_EQ(haveFired, (std::set<std::string>{"Rifleman", "Sniper", "Thrower", "Shield bearer", "Robot"}));
    EXPECT_LT(Find("Dummy")->GetHealth(), healthy);
    for (const char* marker : {"Bomber", "Fuel 1", "Fuel 2"})
        EXPECT_FALSE(Lives(marker)) << marker << ": the bomber has gone to the barrels.";

    for (int shots = 1; shots <= 5; ++shots) {
        // Checked before each press: the hostage must outlast four and fall to the fifth.
        EXPECT_TRUE(Lives("Hostage")) << shots;
        Press(KeyCode::K);
        Run(0.1f);
    }
    for (const char* marker : {"Hostage", "Rifleman", "Fighter", "Zombie", "Disguised"})
        EXPECT_FALSE(Lives(marker)) << marker;
    EXPECT_TRUE(Lives("Robot")) << "Nothing hurts it.";

    Press(KeyCode::R);
    Run(1);
    for (const char* marker : {"Rifleman", "Sniper", "Thrower", "Shield bearer", "Fighter", "Zombie", "Bomber", "Robot", "Hostage",
                               "Disguised", "Fuel 1", "Fuel 2"})
        EXPECT_TRUE(Lives(marker)) << marker;
}
