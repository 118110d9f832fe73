// The mission in which thieves come with a truck.
#include "ai/brain/AIBrain.h"
#include "ai/vehicles/AIAction_PathVehicle.h"
#include "engine/Log.h"
#include "exhibits/range/Marksman.h"
#include "levelscript/markers/SMk_Spawn.h"
#include "levelscript/markers/SplineFollower.h"
#include "missions/scenario/ScenarioManager.h"
#include "tests/support/MissionTest.h"
#include "tests/support/ObjectsLeft.h"
#include "world/characters/CharController.h"

namespace
{

// The tests find everybody by the marker he came at. These helpers dereference what they find
// without a check, so the mission must be in play and the spawn must have come before one of them
// is called.
class CashMissionTest : public MissionTest
{
protected:
    static AIBrain& Find(std::string_view point) { return *ScenarioManager::Instance()->FindSpawnByMarkupID(point)->GetBrain(); }
    static float GetSpeed() { return Find("Truck").GetSceneObject().RequireComponent<SplineFollower>().speed; }
    static int CountRiders() { return int(Find("Truck").FindAction<AIAction_PathVehicle>()->GetPassengers().size()); }
    static void Shoot(std::string_view point)
    {
        const Vector3 chest = Find(point).OwnerChar()->GetAnimBone(AnimBoneID::Shoulders)->GetPosition();
        // The shot begins only 0.7 short of the chest along z, which leaves little room for
        // anything to stop it.
        World::FindObject<Marksman>()->Shoot({chest + Vector3{0, 0, -0.7f}, Vector3::forward});
        EXPECT_TRUE(Find(point).IsDead()) << point;
    }
    static void Win()
    {
        EXPECT_EQ(GetMission().numKills, 3) << "The truck is none of them.";
        EXPECT_TRUE(LeaveResult().starts_with("Mission complete"));
        EXPECT_TRUE(AwaitMode(MenuModes::map));
    }

    const LogCapture log;
};

TEST_F(CashMissionTest, TheTruckBringsThemAndDrivesOnAgainAndAgain)
{
    WriteDataFile("LBEvents.JSON", "[]"); // The map counts the rewards that wait.
    ObjectsLeft left;
    for (int round = 0; round < 3; ++round) {
        SCOPED_TRACE(round);
        ASSERT_TRUE(Play("mdeCash"));
        EXPECT_EQ(CountRiders(), 2);
        EXPECT_GT(GetSpeed(), 3);
        ASSERT_TRUE(AwaitThat([] { return CountRiders() == 0; }));
        EXPECT_NEAR(GetSpeed(), 0, 0.01f);
        // Taken while the truck stands, as soon as nobody rides any more. The checks below measure
        // from here: first that it has driven more than 3 away, then that it's back within 1. In
        // the other order, the wait for its return would end at once.
        const Vector3 stop = Find("Truck").GetTransform().GetPosition();
        Run(3);
        EXPECT_GT(Distance(Find("Truck").GetTransform().GetPosition(), stop), 3);
        for (const char* rider : {"Left", "Right"}) {
            // A child moves with its parent, so a rider who remained one would be carried off when
            // the truck drives on.
            EXPECT_FALSE(Find(rider).GetTransform().IsChildOf(&Find("Truck").GetTransform()));
            EXPECT_NEAR(Find(rider).GetTransform().GetPosition().y, 0, 0.1f);
        }
        ASSERT_TRUE(AwaitThat([&] { return Distance(Find("Truck").GetTransform().GetPosition(), stop) < 1; })) << "It comes round.";
        for (const char* thief : {"Left", "Right", "Driver"})
            Shoot(thief);
        Win();
        EXPECT_EQ(left.Count(), 0) << left.Tell();
    }
    EXPECT_EQ(log.Count(LogLevel::Error), 0) << log.lines.back().second;
}

TEST_F(CashMissionTest, WithoutDriverTheTruckRollsOut)
{
    ASSERT_TRUE(Play("mdeCash"));
    Run(1);
    // Taken before the shot, so the 6 below are the whole way the truck still rolls without its
    // driver.
    const Vector3 place = Find("Truck").GetTransform().GetPosition();
    Shoot("Driver");
    Run(4);
    EXPECT_EQ(GetSpeed(), 0);
    EXPECT_NEAR(Distance(Find("Truck").GetTransform().GetPosition(), place), 6, 0.3f);
    EXPECT_EQ(CountRiders(), 0) << "They get off.";
    // Both still have to die, as Win expects three kills and the driver is just one.
    Shoot("Left");
    Shoot("Right");
    Win();
}

} // namespace
