// How figures fight with their hands.
#include "levelscript/markers/MarkUp.h"
#include "tests/ai/combat/CombatTest.h"

namespace
{

class MeleeTest : public CombatTest
{
};

} // namespace

TEST_F(MeleeTest, FighterRunsToItsTargetAndLeavesTheCoverInItsPlace)
{
    Load(R"({
        "coverpoints": [{"markupID": "Wall", "markUpPos": {"x": 4, "z": 5}, "coverType": 9}],
        "spawnPoints": [{"markupID": "Victim", "markUpPos": {"x": 20, "z": 5}, "autoSpawn": false},
                        {"markupID": "Fighter", "markUpPos": {"x": 2, "z": 5}, "autoSpawn": false}]
    })");
    AIBrain& victim = MakeWalker({20, 0, 5}, "hit", scenario.spawnList.at(0));
    victim.SetFullHealth(250, 250);
    AIBrain& fighter = MakeFighter({2, 0, 5}, "enemymeleeattack:allowInstantKill=false:targetName=Victim enemyseekcover incover", 6,
                                   scenario.spawnList.at(1));
    const Transform& cover = scenario.GetCoverByName("Wall")->MarkUpVal()->GetTransform();
    Run(1);
    EXPECT_LT(Distance(cover.GetPosition(), {19, 0, 5}), 0.2f);
    EXPECT_EQ(victim.GetHealth(), 250) << "It isn't there yet.";
    for (const float left : {150.f, 50.f, 0.f}) {
        for (float time = 0; victim.GetHealth() > left && time < 15; time += 0.02f)
            World::Frame(0.02f);
        EXPECT_EQ(victim.GetHealth(), left);
        EXPECT_LT(Distance(fighter.GetTransform().GetPosition(), {19, 0, 5}), 0.5f);
    }
    fighter.KillMe();
    fighter.SetHealth(0);
    Run(0.1f);
    EXPECT_LT(Distance(cover.GetPosition(), {4, 0, 5}), 0.01f);
}
