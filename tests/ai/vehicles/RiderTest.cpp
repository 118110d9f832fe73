// Who rides in a vehicle, and what becomes of him there.
#include "ai/vehicles/AIAction_Passenger.h"
#include "ai/vehicles/AIAction_PathVehiclePause.h"
#include "engine/physics/Collider.h"
#include "tests/ai/vehicles/VehicleTest.h"
#include "world/weapons/HitInfo.h"
#include "world/weapons/ProjectileCore.h"
#include "world/weapons/Shell.h"

namespace
{

// Seats a driver and two passengers in a car, and follows what happens as they leave, die, are
// shot at or rope down. Come makes a figure for a spawn point, Send lets that point hear a
// message, and Board uses both to fill the car. The level has to be loaded before either, because
// they look the points up by name. Whether somebody rides is read from the parents of his
// transform, and what the level hears from NotingAction::Take, which holds just the news since the
// last call.
constexpr float frame = 1 / 60.f;

// The riders' points pass their messages on to the car. First names no seat when he boards, but
// seat2 when he is to stay, and Second boards seat2. The way is 500 metres long, so at 10 a second
// no test comes to its end.
constexpr const char* boarding = R"({
    "paths": [{"pathID": "Way", "pathType": 5, "waypointList": [{"markupID": "a"}, {"markupID": "b", "markUpPos": {"z": 500}}]}],
    "spawnPoints": [{"markupID": "Car"}, {"markupID": "Driver"}, {"markupID": "First"}, {"markupID": "Second"}],
    "messages": [
        {"fromMarkupName": "Car", "toMarkupName": "Car", "messageParams": "ON:EMPTY->NOTE:empty ON:DEATH->NOTE:dead"},
        {"fromMarkupName": "Driver", "toMarkupName": "Car", "messageParams": "ON:BOARD->VEHICLE_DRIVER:seat1"},
        {"fromMarkupName": "First", "toMarkupName": "Car", "messageParams": "ON:BOARD->VEHICLE_PARENT ON:STAY->VEHICLE_PARENT:seat2,false"},
        {"fromMarkupName": "Second", "toMarkupName": "Car", "messageParams": "ON:BOARD->VEHICLE_PARENT:seat2"}]})";

/// A car with a driver, two passengers and a script that seats them.
class RiderTest : public VehicleTest
{
protected:
    // Holds references, so a Ride is of use just as long as its figures live.
    struct Ride {
        AIBrain &car, &driver, &first, &second;
    };

    // The default figure is made anew at each call, so riders never share one. The point has to be
    // in the loaded level, as it is used without a question.
    AIBrain& Come(std::string_view point, std::string_view actions, SceneObject& figure = SceneObject::Create("figure")) const
    {
        const auto spawn = scenario.FindSpawnByMarkupID(point);
        AIBrain& brain = MakeBrain(fmt::format("addcomponent_charcontroller {}", actions), figure, spawn);
        // Ties the point to the figure before setup, so that messages of the point find whom they
        // are about.
        spawn->MarkUpVal()->markupObject = &figure;
        brain.PostCharacterSetup();
        brain.OnSpawned();
        return brain;
    }
    void Send(std::string_view point, std::string_view message) const
    {
        Messager::Get(scenario.FindSpawnByMarkupID(point)->MarkUpVal()->GetSceneObject()).MessageSend(message);
    }
    // Loads the level, makes the car and then its riders, and lets them board, driver first. The
    // second afterwards gives the messages time to seat them and the car time to get going.
    Ride Board(std::string_view driverActions, std::string_view vehicleActions = "")
    {
        Load(boarding);
        constexpr const char* rider = "brain sethealth hit passenger";
        // Values in braces are evaluated from left to right, so the car exists before those who
        // board it.
        Ride ride{Come("Car", fmt::format("brain:isEnemy=false hit pathvehicle:pathName=Way:speed=10 {}", vehicleActions), MakeCar()),
                  Come("Driver", fmt::format("brain sethealth hit {}", driverActions)), Come("First", rider), Come("Second", rider)};
        World::Frame(frame);
        // The riders get 100 of health, and Hit deals 1000, so one real hit kills. The car gets
        // none here.
        for (AIBrain* each : {&ride.driver, &ride.first, &ride.second})
            each->SetFullHealth(100, 100);
        for (const char* point : {"Driver", "First", "Second"})
            Send(point, "BOARD");
        Run(1);
        return ride;
    }
    static bool IsIn(const AIBrain& rider, const AIBrain& car) { return rider.GetTransform().IsChildOf(&car.GetTransform()); }
    static float GetZ(const AIBrain& car) { return car.GetTransform().GetPosition().z; }
    // Hits the victim straight away, with no flight and no collider to meet: a shell is borrowed,
    // its hit is passed to the brain by the callback, and it is given back. The test type says
    // whether the hit counts or just asks what it would do.
    static void Hit(AIBrain& victim, HitTestType test, DamageType type)
    {
        const auto shell = ShellManager::Instance()->CreateShell(nullptr, test, true);
        shell->DummyInit("");
        shell->HitInfoExecute(type, 1000, nullptr, [&](HitInfo& hit) { hit.attackingProjCore->HitBrain(victim, hit, true); });
        shell->DummyRelease();
    }
};

// First gets out alive and Second dies. Just the second of these empties the car, and the level
// hears of it one time. The driver isn't counted: the car is empty while he still drives.
TEST_F(RiderTest, LevelHearsOnceThatAllHaveLeft)
{
    const Ride ride = Board("driver");
    EXPECT_EQ(Drive(ride.car).GetDriver(), &ride.driver);
    EXPECT_EQ(Drive(ride.car).GetPassengers().size(), 2) << "also who has named no seat";
    EXPECT_TRUE(IsIn(ride.first, ride.car));
    EXPECT_EQ(ride.second.GetTransform().GetParent()->GetName(), "seat2");
    EXPECT_EQ(NotingAction::Take(), "");
    ride.first.AnimEventUnparentBrain();
    EXPECT_FALSE(IsIn(ride.first, ride.car));
    EXPECT_FALSE(ride.first.FindAction<AIAction_Passenger>()->IsPassenger());
    Run(0.1f);
    EXPECT_EQ(NotingAction::Take(), "");
    ride.second.KillMe();
    Run(0.1f);
    EXPECT_FALSE(IsIn(ride.second, ride.car));
    EXPECT_EQ(NotingAction::Take(), "Car:empty ");
    // Another stretch of frames would show the message repeated.
    Run(0.1f);
    EXPECT_EQ(NotingAction::Take(), "");
    // It has driven for 1.3 seconds by now, 13 metres at most, so a car that stopped when it
    // became empty would fall short.
    EXPECT_GT(GetZ(ride.car), 10) << "It drives on.";
    Send("Second", "BOARD");
    EXPECT_FALSE(IsIn(ride.second, ride.car)) << "He is dead.";
    EXPECT_EQ(log.Count(LogLevel::Error), 0);
}

// First already rides when he is moved three metres aside and told to stay. His parent becomes
// seat2, but his place in the world is kept, where boarding that seat would be expected to move
// him.
TEST_F(RiderTest, MayBeAttachedWhereHeIs)
{
    const Ride ride = Board("driver");
    const Vector3 beside = ride.car.GetTransform().GetPosition() + Vector3{3, 0, 0};
    ride.first.GetTransform().SetPosition(beside);
    Send("First", "STAY");
    EXPECT_EQ(ride.first.GetTransform().GetParent()->GetName(), "seat2");
    EXPECT_LT(Distance(ride.first.GetTransform().GetPosition(), beside), 0.01f);
}

// The car outlives its driver and rolls for the deathDist of 8 metres, measured from where he was
// shot. After half a second it has made over 3, and after 3.5 it stands at 8. The passengers live
// and stay, so the level hears nothing.
TEST_F(RiderTest, WithoutDriverItRollsOut)
{
    const Ride ride = Board("driver:deathDist=8");
    const float z = GetZ(ride.car);
    Hit(ride.driver, HitTestType::Normal, DamageType::Normal);
    Run(0.5f);
    EXPECT_GT(GetZ(ride.car), z + 3);
    Run(3);
    EXPECT_NEAR(GetZ(ride.car), z + 8, 0.2f);
    EXPECT_FALSE(ride.car.IsDead());
    EXPECT_FALSE(ride.first.IsDead());
    EXPECT_EQ(NotingAction::Take(), "");
}

TEST_F(RiderTest, StandsWhereItsDriverIsShot)
{
    const Ride ride = Board("driver", "pathvehiclepause");
    // The pause has to come before the shot: a car that stands has no way to roll, and its place
    // is compared exactly.
    ride.car.FindAction<AIAction_PathVehiclePause>()->ForcePause(true);
    Run(0.1f);
    const float z = GetZ(ride.car);
    Hit(ride.driver, HitTestType::Normal, DamageType::Normal);
    Run(1);
    EXPECT_EQ(GetZ(ride.car), z);
}

// Figures are used again, so a car mustn't hold on to a former driver, nor a new brain to the
// riders of the former one.
TEST_F(RiderTest, FiguresServeOthersAfterwards)
{
    const Ride ride = Board("driver:deathDist=-1");
    Hit(ride.driver, HitTestType::Normal, DamageType::Normal);
    Run(0.1f);
    const float z = GetZ(ride.car);
    // Taking him out and giving him health again makes him a new figure, while the car still
    // stands from his death.
    ride.driver.GetTransform().SetParent(nullptr);
    ride.driver.SetFullHealth(100, 100);
    Run(0.5f);
    EXPECT_EQ(GetZ(ride.car), z) << "He is somebody else now.";
    // Splash on the car reaches First, who sits in it, but no longer the former driver.
    Hit(ride.car, HitTestType::Normal, DamageType::Splash);
    EXPECT_TRUE(ride.first.IsDead());
    EXPECT_FALSE(ride.driver.IsDead());

    const Ride other = Board("driver");
    // Drops what the ride has told so far, so that the last check hears the next car alone.
    NotingAction::Take();
    // A second brain is put on the same car. It has never had a passenger, so it mustn't call
    // itself empty.
    Come("Car", "brain:isEnemy=false hit pathvehicle:pathName=Way", other.car.GetSceneObject());
    Run(0.1f);
    EXPECT_EQ(NotingAction::Take(), "") << "Nobody has boarded the next one.";
}

// Death goes both ways: from the driver to the car through deathKillsVehicle, and from the car to
// those inside.
TEST_F(RiderTest, AllDieWithTheVehicle)
{
    for (const bool isDriverHit : {true, false}) {
        SCOPED_TRACE(isDriverHit);
        const Ride ride = Board("driver:deathKillsVehicle=true", "message");
        AIBrain& victim = isDriverHit ? ride.driver : ride.car;
        const auto isAnyDead = [&] { return ride.car.IsDead() || ride.driver.IsDead() || ride.first.IsDead() || ride.second.IsDead(); };
        // A test shot with the full damage leaves them alive and in their seats.
        Hit(victim, HitTestType::KillShotTest, DamageType::Splash);
        EXPECT_FALSE(isAnyDead()) << "by a test";
        EXPECT_EQ(Drive(ride.car).GetPassengers().size(), 2);
        // This step is for the car alone. A bullet does it no harm, but it would kill the driver
        // and end the case too early.
        if (!isDriverHit) {
            Hit(victim, HitTestType::Normal, DamageType::Normal);
            EXPECT_FALSE(isAnyDead()) << "by a bullet";
        }
        // No frame runs before the checks: one splash has to kill all four within the call.
        Hit(victim, HitTestType::Normal, DamageType::Splash);
        for (const AIBrain* each : {&ride.car, &ride.driver, &ride.first, &ride.second})
            EXPECT_TRUE(each->IsDead()) << each->GetMarkUpID();
        EXPECT_FALSE(IsIn(ride.first, ride.car));
        Run(0.2f);
        std::string told = NotingAction::Take();
        EXPECT_NE(told.find("Car:dead "), std::string::npos);
        // The first and the last find are the same place if the word is there once. Other news,
        // such as that of the empty car, may stand beside it.
        EXPECT_EQ(told.find("dead"), told.rfind("dead")) << "once";
    }
}

// The helicopter stops at x 9, beside the roof that begins at 10. The rider has to come down to
// the ground at zero and not to the roof's two metres.
TEST_F(RiderTest, AbseilsToTheGroundBesideARoof)
{
    SceneObject& ground = SceneObject::Create("ground");
    ground.GetTransform().SetPosition({0, -0.5f, 0});
    ground.AddComponent<BoxCollider>().SetSize({100, 1, 100});
    Load(R"({
        "paths": [{"pathID": "Way", "pathType": 5, "waypointList": [{"markupID": "a", "markUpPos": {"x": -20, "y": 6, "z": 5}},
            {"markupID": "b", "markUpPos": {"x": 9, "y": 6, "z": 5}, "radius": 9, "behaviourFlags": 512, "navigateType": 6},
            {"markupID": "c", "markUpPos": {"x": 20, "y": 6, "z": 5}}]}],
        "spawnPoints": [{"markupID": "Car"}, {"markupID": "Second"}],
        "messages": [{"fromMarkupName": "Second", "toMarkupName": "Car", "messageParams": "ON:BOARD->VEHICLE_ABSEILER:seat2"},
            {"fromMarkupName": "Second", "toMarkupName": "Second", "messageParams": "ON:OFF->SPAWN_ABSEIL"}]})",
         {"ab", "aa"}); // The roof is two metres high, and a metre away.
    const AIBrain& helicopter = Come("Car", "brain:isEnemy=false hit pathvehicle:pathName=Way:speed=10 pathvehiclepause", MakeCar());
    const auto spawn = scenario.FindSpawnByMarkupID("Second");
    // He is a walker and not a figure of Come, as his height on the rope comes from his clips.
    // MakeWalker doesn't tie him to his point, so the next line does.
    AIBrain& rider = MakeWalker({}, "hit passenger", spawn);
    spawn->MarkUpVal()->markupObject = &rider.GetSceneObject();
    rider.SetFullHealth(100, 100);
    Send("Second", "BOARD");
    // The 29 metres to b take about three seconds at 10 a second, and the rest is for sinking from
    // 6 metres to 3.
    Run(8);
    EXPECT_NEAR(helicopter.GetTransform().GetPosition().y, 3, 0.1f);
    EXPECT_NEAR(rider.GetTransform().GetPosition().y, 4, 0.1f) << "His clip holds on to the rope.";
    Send("Second", "OFF");
    // One second after the message he is still on his way and still belongs to the helicopter, so
    // he slides and isn't just put down.
    Run(1);
    EXPECT_GT(rider.GetTransform().GetPosition().y, 0.5f);
    EXPECT_TRUE(IsIn(rider, helicopter));
    Run(4);
    // On the ground he is let go, and just then the helicopter counts its passengers as gone.
    EXPECT_NEAR(rider.GetTransform().GetPosition().y, 0, 0.05f);
    EXPECT_FALSE(IsIn(rider, helicopter));
    EXPECT_TRUE(Drive(helicopter).PassengersDecamped());
}

} // namespace
