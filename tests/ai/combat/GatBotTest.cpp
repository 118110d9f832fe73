/*
 * Checks a robot that sleeps until the player shoots it, fires for a while and goes back to sleep.
 * The fixture supplies two targets, a way to hit the robot as player or enemy, and a question
 * whether it has fired since last asked. The test repeats the cycle until the fourth hit leaves a
 * ruin.
 */
#include "ai/combat/AIAction_GatBot.h"

#include "tests/ai/combat/CombatTest.h"

namespace
{

class GatBotTest : public CombatTest
{
protected:
    GatBotTest()
    {
        Load(
            R"({"emptyMarkUps": [{"markupID": "Near", "markUpPos": {"x": 10, "z": 12}}, {"markupID": "Far", "markUpPos": {"x": 10, "z": 19}}]})");
    }

    static void Hit(AIBrain& robot, WeaponOwner attacker, HitTestType test)
    {
        auto& rifle = SceneObject::Create("rifle").AddComponent<WeaponController>();
        rifle.ownerType = attacker;
        const auto hit = std::make_shared<HitInfo>();
        hit->attackingWeapon = &rifle;
        hit->hitTestType = test;
        hit->damage = 1000;
        robot.HitBrain(*hit);
    }
    // Asking also clears the shell, so each answer covers only the time since the last call.
    static bool HasFired(AIBrain& robot) { return std::exchange(robot.GetWeapon()->lastFiredShell, nullptr) != nullptr; }
};

} // namespace

TEST_F(GatBotTest, WakesThreeTimesForThePlayersShots)
{
    AIBrain& robot = MakeFighter({10, 0, 5}, "gatbot:targetList=Far,Near");
    SceneObject& head = SceneObject::Create("Head_Lower", &robot.GetTransform());
    SceneObject& ruin = SceneObject::Create("DeadEffects", &robot.GetTransform());
    // MakeFighter made this call before the two parts existed, so it is repeated.
    robot.PostWeaponAdd();
    Hit(robot, WeaponOwner::Player, HitTestType::KillShotTest);
    Hit(robot, WeaponOwner::Enemy, HitTestType::Normal);
    Run(1);
    EXPECT_FALSE(HasFired(robot));
    for (int time = 1; time <= 4; ++time) {
        Hit(robot, WeaponOwner::Player, HitTestType::Normal);
        robot.OnAnimEvent_AIBrainHandler("startfiring");
        Run(4.5f);
        EXPECT_EQ(HasFired(robot), time <= 3) << time;
        EXPECT_EQ(ruin.IsActiveSelf(), time > 3) << time;
        Run(2);
        // Throws away shells from the last two seconds; the next second must bring none.
        HasFired(robot);
        Run(1);
        EXPECT_FALSE(HasFired(robot)) << time;
        EXPECT_LT(AngleBetween(head.GetTransform().GetForward(), Vector3::forward), 1) << "It sleeps with its head to the front.";
    }
    EXPECT_FALSE(robot.IsDead());
}
