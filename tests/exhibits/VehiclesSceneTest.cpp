/*
 * Watches the helicopter, the tank and the drone of the "Vehicles" scene run their course, and
 * checks places and deaths at the moments that matter. The fixture waits until the helicopter has
 * come; after that, figures are found by the marker they came from. Two tests play the scene twice
 * with the R key in between, so that the second round shows that everything starts over.
 */
#include "ai/brain/AIBrain.h"
#include "engine/Log.h"
#include "engine/input/Input.h"
#include "levelscript/markers/SMk_Spawn.h"
#include "levelscript/markers/SplineFollower.h"
#include "missions/scenario/ScenarioManager.h"
#include "tests/support/ProgramTest.h"

namespace
{

class VehiclesSceneTest : public ProgramTest
{
protected:
    VehiclesSceneTest()
    {
        Start("Vehicles");
        EXPECT_TRUE(AwaitThat([] { return Find("Helicopter"); }));
    }

    /// Null if nobody has come there.
    static AIBrain* Find(std::string_view marker)
    {
        ScenarioManager* scenario = ScenarioManager::NullableInstance();
        const auto spawn = scenario ? scenario->FindSpawnByMarkupID(marker) : nullptr;
        return spawn ? spawn->GetBrain() : nullptr;
    }
    // Somebody must have come at the marker, as the result of Find() is used unchecked.
    static Vector3 GetPlace(std::string_view marker) { return Find(marker)->GetTransform().GetPosition(); }

    const LogCapture log;
};

} // namespace

TEST_F(VehiclesSceneTest, AHelicopterLetsTwoMenDownAndCrashes)
{
    for (int round = 0; round < 2; ++round) {
        SCOPED_TRACE(round);
        ASSERT_TRUE(Find("Helicopter"));
        // Fetched anew in each round, since the helicopter may be another object after the R key.
        const SceneObject& body = *Find("Helicopter")->GetSceneObject().RequireComponent<SplineFollower>().driftObject;
        EXPECT_TRUE(body.IsActive());
        const auto isDown = [] { return GetPlace("Rope 1").y < 0.1f && GetPlace("Rope 2").y < 0.1f; };
        ASSERT_TRUE(AwaitThat(isDown));
        EXPECT_NEAR(GetPlace("Helicopter").y, 5.5f, 0.2f) << "Its ropes are as long.";
        ASSERT_TRUE(AwaitThat([] { return Find("Helicopter")->IsDead(); }));
        EXPECT_FALSE(Find("Rope 1")->IsDead());
        // The helicopter is dead before its body disappears, so its last place is checked only
        // after this second wait.
        ASSERT_TRUE(AwaitThat([&] { return !body.IsActive(); }));
        EXPECT_LT(Distance(GetPlace("Helicopter"), {13, 0, 16}), 1.6f);
        Press(KeyCode::R);
        Run(1);
    }
    EXPECT_EQ(log.Count(LogLevel::Error), 0) << log.lines.back().second;
}

TEST_F(VehiclesSceneTest, ATankFiresOnceAtEachBarrelAndDiesWithItsDriverAndItsEye)
{
    for (int round = 0; round < 2; ++round) {
        SCOPED_TRACE(round);
        // A missing figure counts as dead, too. The assert that follows therefore makes sure that
        // both marks are there before their deaths are awaited.
        const auto isDead = [](std::string_view marker) { return !Find(marker) || Find(marker)->IsDead(); };
        ASSERT_FALSE(isDead("Mark1") || isDead("Mark2"));
        ASSERT_TRUE(AwaitThat([&] { return isDead("Mark1"); }));
        EXPECT_LT(Distance(GetPlace("Tank"), {8, 0, 1}), 0.1f);
        EXPECT_FALSE(isDead("Mark2"));
        ASSERT_TRUE(AwaitThat([&] { return isDead("Mark2"); }));
        EXPECT_LT(Distance(GetPlace("Tank"), {8, 0, -10}), 0.1f);
        // After both shots the tank drives on, and it must arrive alive, so that its death below
        // comes from the K key.
        ASSERT_TRUE(AwaitThat([] { return Distance(GetPlace("Tank"), {-1, 0, -11}) < 0.2f; }));
        EXPECT_FALSE(isDead("Tank") || isDead("Tank driver"));
        Press(KeyCode::K); // It shoots all figures, and the eye.
        EXPECT_TRUE(AwaitThat([&] { return isDead("Tank"); }));
        Press(KeyCode::R);
        Run(1);
    }
    EXPECT_EQ(log.Count(LogLevel::Error), 0) << log.lines.back().second;
}

TEST_F(VehiclesSceneTest, ADroneHoversUntilItFliesIntoSomeBarrels)
{
    ASSERT_TRUE(Find("Drone") && Find("Stack"));
    ASSERT_TRUE(AwaitThat([] { return Find("Drone")->IsDead(); }));
    EXPECT_LT(Distance(GetPlace("Drone"), {-16, 0, -4}), 3);
    // Barrels may be removed once they are destroyed, so a missing one passes like a dead one.
    EXPECT_TRUE(!Find("Stack 2") || Find("Stack 2")->IsDead());
    EXPECT_EQ(log.Count(LogLevel::Error), 0) << log.lines.back().second;
}
