/*
 * Plays the Boss scene and watches a figure, found by its marker, move from one side of x = 0 to
 * the other and back. Await runs the program in small steps until a condition holds and reports
 * the most missiles that were in flight together. Both rounds begin and end on the negative side,
 * which lets the loop repeat the same checks.
 */
#include "ai/brain/AIBrain.h"
#include "levelscript/markers/SMk_Spawn.h"
#include "missions/scenario/ScenarioManager.h"
#include "tests/support/ProgramTest.h"
#include "world/weapons/HitInfo.h"

namespace
{

class BossSceneTest : public ProgramTest
{
protected:
    BossSceneTest()
    {
        Start("Boss");
        // The manager has to be there first, since Find uses its instance; the order of the two
        // conditions sees to that.
        EXPECT_TRUE(AwaitThat([] { return ScenarioManager::NullableInstance() && Find("Twin"); }));
    }

    /// Null if nobody has come there.
    static AIBrain* Find(std::string_view marker)
    {
        const auto spawn = ScenarioManager::Instance()->FindSpawnByMarkupID(marker);
        return spawn ? spawn->GetBrain() : nullptr;
    }
    static int CountMissiles()
    {
        return static_cast<int>(std::ranges::count_if(ScenarioManager::Instance()->spawnList, [](const auto& spawn) {
            return spawn->spawnCardID == "missile" && spawn->NumberActiveBrains() > 0;
        }));
    }
    static float GetX() { return Find("Twin")->GetTransform().GetPosition().x; }
    /// The most missiles at a time until the condition holds, or for a minute.
    template<class Condition>
    static int Await(Condition condition)
    {
        int most = 0;
        // 600 steps of 0.1 seconds make the minute. The condition is asked once more afterwards,
        // so running out of time fails the test.
        for (int i = 0; i < 600 && !condition(); ++i) {
            Run(0.1f);
            most = std::max(most, CountMissiles());
        }
        EXPECT_TRUE(condition());
        return most;
    }
};

} // namespace

TEST_F(BossSceneTest, HisWaypointsLetHimSummonAndTeleportAgainAndAgain)
{
    const float healthy = Find("Dummy")->GetHealth();
    for (int round = 0; round < 2; ++round) {
        EXPECT_LT(GetX(), 0);
        EXPECT_EQ(Await([] { return GetX() > 0; }), 3) << "Three wait for each other.";
        // Health is compared with that from before the first round, so the second round doesn't
        // prove another hit.
        EXPECT_LT(Find("Dummy")->GetHealth(), healthy);
        EXPECT_FALSE(Find("Twin")->CanHitBrain(*std::make_shared<HitInfo>())) << "Nobody sees him.";
        EXPECT_GE(Await([] { return GetX() < 0; }), 1);
    }
}
