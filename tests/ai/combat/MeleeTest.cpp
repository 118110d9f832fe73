// How figures fight with their hands.
#include "levelscript/markers/MarkUp.h"
#include "tests/ai/combat/CombatTest.h"

namespace
{

class MeleeTest : public CombatTest
{
};

} // namespace

// The fighter must claim a place beside its victim, strike from there, and give the cover back
// when it dies.
TEST_F(MeleeTest, FighterRunsToItsTargetAndLeavesTheCoverInItsPlace)
{
    Load(R"({
        "coverpoints": [{"markupID": "Wall", "markUpPos": {"x": 4, "z": 5}, "coverType": 9}],
        "spawnPoints": [{"markupID": "Victim", "markUpPos": {"x": 20, "z": 5}, "autoSpawn": false},
                        {"markupID": "Fighter", "markUpPos": {"x": 2, "z": 5}, "autoSpawn": false}]
    })");
    AIBrain& victim = MakeWalker({20, 0, 5}, "hit", scenario.spawnList.at(0));
    // Each blow takes 100: 250, 150, 50, and then 0 rather than -50.
    victim.SetFullHealth(250, 250);
    AIBrain& fighter = MakeFighter({2, 0, 5}, "enemymeleeattack:allowInstantKill=false:targetName=Victim enemyseekcover incover", 6,
                                   scenario.spawnList.at(1));
    const Transform& cover = scenario.GetCoverByName("Wall")->MarkUpVal()->GetTransform();
    Run(1);
    // Wall has moved from x = 4 to x = 19, 1 m short of the victim, while the fighter is still on
    // its way.
    EXPECT_LT(Distance(cover.GetPosition(), {19, 0, 5}), 0.2f);
    EXPECT_EQ(victim.GetHealth(), 250) << "It isn't there yet.";
    for (const float left : {150.f, 50.f, 0.f}) {
        // Stops at the first frame in which health has fallen to the mark, or after 15 s. The
        // exact comparison below would fail if two blows landed at once.
        for (float time = 0; victim.GetHealth() > left && time < 15; time += 0.02f)
            World::Frame(0.02f);
        EXPECT_EQ(victim.GetHealth(), left);
        EXPECT_LT(Distance(fighter.GetTransform().GetPosition(), {19, 0, 5}), 0.5f);
    }
    fighter.KillMe();
    fighter.SetHealth(0);
    Run(0.1f);
    // With the fighter dead, the cover is back at its own place.
    EXPECT_LT(Distance(cover.GetPosition(), {4, 0, 5}), 0.01f);
}

TEST_F(MeleeTest, WhoWalksAwayIsFollowedBeforeHeIsStruckAgain)
{
    Load(R"({
        "coverpoints": [{"markupID": "Wall", "markUpPos": {"x": 4, "z": 5}, "coverType": 9}],
        "spawnPoints": [{"markupID": "Victim", "markUpPos": {"x": 5, "z": 5}, "autoSpawn": false},
                        {"markupID": "Fighter", "markUpPos": {"x": 2, "z": 5}, "autoSpawn": false}]
    })",
         {"aaaaaaaaaaaaaaaa", "aaaaaaaaaaaaaaaa"});
    AIBrain& victim = MakeWalker({5, 0, 5}, "hit", scenario.spawnList.at(0));
    // So much health that no number of blows in this test ends it early.
    victim.SetFullHealth(1e6f, 1e6f);
    AIBrain& fighter = MakeFighter({2, 0, 5}, "enemymeleeattack:allowInstantKill=false:targetName=Victim enemyseekcover incover", 6,
                                   scenario.spawnList.at(1));
    const struct {
        float speed; ///< of the victim, in metres a second. The fighter runs at less than 6
        int leastBlows, mostBlows;
    } cases[] = {{0, 3, 20}, {6, 0, 2}, {1, 1, 20}, {0, 3, 20}};
    // The cases run on with the same pair, each starting where the last one stopped. At 6 m/s the
    // victim gains on the fighter for 15 s, which allows 2 blows at most; at 1 m/s the fighter
    // must first make up that lead and still land one.
    for (const auto& each : cases) {
        SCOPED_TRACE(each.speed);
        int blows = 0;
        for (float time = 0; time < 15; time += 0.02f) {
            const float health = victim.GetHealth();
            // The victim is pushed along x by hand before each frame, 0.12 m at 6 m/s.
            victim.GetTransform().SetPosition(victim.GetTransform().GetPosition() + Vector3{each.speed * 0.02f, 0, 0});
            World::Frame(0.02f);
            if (victim.GetHealth() == health)
                continue;
            ++blows;
            // Checked in the frame of the blow itself: health may fall only while the two are less
            // than 4 m apart.
            EXPECT_LT(Distance(victim.GetTransform().GetPosition(), fighter.GetTransform().GetPosition()), 4);
        }
        EXPECT_TRUE(blows >= each.leastBlows && blows <= each.mostBlows) << blows;
    }
}
