// How tanks turn, fire and die piece by piece.
#include "ai/vehicles/AIAction_Tank.h"
#include "ai/vehicles/TankControl.h"
#include "ai/vehicles/TankDestructibles.h"
#include "ai/vehicles/TankMove.h"
#include "ai/vehicles/TankTurret.h"
#include "core/Rand.h"
#include "engine/Time.h"
#include "engine/input/Input.h"
#include "tests/ai/vehicles/VehicleTest.h"
#include "tests/support/ShotTest.h"
#include "tests/timeline/Timelines.h"

namespace
{

// Builds a tank from bare scene objects and a small scenario, lets frames pass and compares
// angles, positions and deaths with worked-out values. ComeTank loads the scenario and must run
// before Board, which looks up the rider's spawn point there and sends the message that seats the
// rider. Events of the tank come back as text: the scenario answers them with notes, which Take
// hands over and empties, so a test must read them in step with what it does. Some tests use
// MakeHull alone, without a scenario.
constexpr float frame = 1 / 60.f;

// The path runs from a at the origin 20 m along z to b, then 30 m along x to c, so b is a
// right-angled corner. A note shows up as the marker's name and the word, such as "Tank:aims ",
// with a space behind.
constexpr const char* level = R"({
    "paths": [{"pathID": "Way", "pathType": 5, "waypointList": [{"markupID": "a"},
        {"markupID": "b", "markUpPos": {"z": 20}, "behaviourFlags": 4096}, {"markupID": "c", "markUpPos": {"x": 30, "z": 20}}]}],
    "spawnPoints": [{"markupID": "Tank"}, {"markupID": "Driver"}, {"markupID": "Gunner"}],
    "messages": [
        {"fromMarkupName": "b", "toMarkupName": "b", "messageParams": "ON:ARRIVE@->NOTE:turn"},
        {"fromMarkupName": "Driver", "toMarkupName": "Tank", "messageParams": "ON:BOARD->VEHICLE_DRIVER:seat1"},
        {"fromMarkupName": "Gunner", "toMarkupName": "Tank", "messageParams": "ON:BOARD->VEHICLE_PARENT:seat2"},
        {"fromMarkupName": "Tank", "toMarkupName": "Tank",
         "messageParams": "ON:PREPPINGFIRE->NOTE:aims ON:FIRECOMPLETE->NOTE:fired ON:TANKDISABLED->NOTE:stands ON:CANNONDISABLED->NOTE:blind ON:DEATH->NOTE:dead"}]})";

/// A tank of boxes, with a turret, an eye and two seats.
class TankTest : public VehicleTest
{
protected:
    static SceneObject& MakeHull()
    {
        SceneObject& hull = MakeCar();
        hull.AddComponent<TankMove>();
        auto& turret = hull.AddComponent<TankTurret>();
        turret.tankHull = &hull.GetTransform();
        turret.turret = &SceneObject::Create("turret", &hull.GetTransform()).GetTransform();
        turret.cannon = &SceneObject::Create("cannon", turret.turret).GetTransform();
        SceneObject::Create("eye", turret.turret).AddComponent<TankDestructibles>().destructibleType =
            TankDestructibles::TankDestructibleType::Eye;
        return hull;
    }
    AIBrain& Come(std::string_view point, std::string_view actions, SceneObject& figure) const
    {
        const auto spawn = scenario.FindSpawnByMarkupID(point);
        AIBrain& brain = MakeBrain(fmt::format("addcomponent_charcontroller {}", actions), figure, spawn);
        spawn->MarkUpVal()->markupObject = &figure;
        brain.PostCharacterSetup();
        brain.OnSpawned();
        return brain;
    }
    // The level has no path called "None", so a test that passes it gets a tank that stays where
    // it is.
    AIBrain& ComeTank(std::string_view actions = "tank", std::string_view path = "Way")
    {
        Load(level);
        AIBrain& tank =
            Come("Tank", fmt::format("brain:isEnemy=false message hit {} pathvehicle:pathName={}:speed=5 pathvehiclepause", actions, path),
                 MakeHull());
        World::Frame(frame);
        return tank;
    }
    // BOARD goes out from the rider's own marker; the scenario turns it into VEHICLE_DRIVER or
    // VEHICLE_PARENT for the tank, with the seat to take.
    AIBrain& Board(std::string_view point, std::string_view actions)
    {
        AIBrain& rider = Come(point, fmt::format("brain sethealth hit {}", actions), SceneObject::Create("rider"));
        World::Frame(frame);
        rider.SetFullHealth(100, 100);
        Messager::Get(scenario.FindSpawnByMarkupID(point)->MarkUpVal()->GetSceneObject()).MessageSend("BOARD");
        World::Frame(frame);
        return rider;
    }
    static AIBrain& MakeTarget(Vector3 place)
    {
        AIBrain& target = MakeBrain("addcomponent_charcontroller brain sethealth hit");
        target.GetTransform().SetPosition(place);
        World::Frame(frame);
        target.SetFullHealth(100, 100);
        return target;
    }
    // Hands the eye a hit of 10 damage directly, with no flight or collision; MakeHull gives the
    // eye no collider. The test type tells a trial from a real hit.
    static void HitEye(const AIBrain& tank, HitTestType test = HitTestType::Normal)
    {
        const auto shell = ShellManager::Instance()->CreateShell(nullptr, test, true);
        shell->DummyInit("");
        shell->HitInfoExecute(DamageType::Normal, 10, nullptr, [&](HitInfo& hit) {
            tank.GetSceneObject().GetComponentInChildren<TankDestructibles>()->OnProjectileHit(hit);
        });
        shell->DummyRelease();
    }
    static AIAction_Tank& Action(const AIBrain& tank) { return *tank.FindAction<AIAction_Tank>(); }
    // Reads from 0 to 360, so a turn of 60 degrees to the left comes out as 300.
    static float GetYaw(const Transform& place) { return place.GetRotation().GetEuler().y; }
};

TEST_F(TankTest, TurretTurnsBeforeItsCannonRises)
{
    for (const float length : {frame, 0.1f}) {
        SCOPED_TRACE(length);
        auto& turret = MakeHull().RequireComponent<TankTurret>();
        // The hull faces 30 and the target lies at -60, which leaves the turret 90 degrees to
        // turn, a second's work at the rate below.
        turret.GetTransform().SetRotation(Quaternion::Euler(0, 30, 0));
        turret.autoTurnRate = turret.cannonPitchRate = 90;
        turret.pitchAdjustRateByFacing = 5;
        Transform& target = SceneObject::Create("target").GetTransform();
        target.SetPosition(Quaternion::Euler(0, -60, 0) * Vector3{0, 10, 10}); // A quarter to its left, and 45 degrees up.
        World::Frame(length);
        turret.SetTargetItem(&target);
        Run(0.49f, length);
        // Half a second at 90 degrees a second gives 45. The tolerance of 9 is what the turret
        // turns in one frame of 0.1 s.
        EXPECT_NEAR(DeltaAngle(0, turret.turret->GetLocalRotation().GetEuler().y), -45, 9);
        EXPECT_NEAR(turret.cannon->GetLocalRotation().GetEuler().x, 0, 0.01f);
        EXPECT_FALSE(turret.OKToFire());
        // About 2.1 s have passed by the end of this: one for the turn, half of one to raise the
        // cannon by 45 degrees, and some to spare.
        Run(1.6f, length);
        EXPECT_NEAR(GetYaw(*turret.turret), 300, 0.1f);
        EXPECT_NEAR(DeltaAngle(0, turret.cannon->GetLocalRotation().GetEuler().x), -45, 0.1f);
        EXPECT_TRUE(turret.OKToFire());
        turret.ClearTargetItem();
        EXPECT_FALSE(turret.OKToFire());
        Run(0.49f, length);
        EXPECT_NEAR(DeltaAngle(0, turret.turret->GetLocalRotation().GetEuler().y), -45, 9);
        Run(1, length);
        EXPECT_NEAR(DeltaAngle(0, turret.turret->GetLocalRotation().GetEuler().y), 0, 0.1f);
    }
}

TEST_F(TankTest, TurretFiresItsWeaponOnceItPointsAtItsTarget)
{
    // Makes ShotTest's MakeWeapon public, so the weapon can be had here without that fixture as a
    // base.
    struct Armoury : ShotTest {
        using ShotTest::MakeWeapon;
    };
    AIBrain& gun = MakeBrain("addcomponent_charcontroller turret:turretTurn=90", MakeHull());
    gun.SetFullHealth(100, 100);
    WeaponController& weapon = Armoury::MakeWeapon({.instantHit = true, .bulletSpeed = 100, .bulletLifetime = 1, .blastCount = 1});
    WeaponStats stats = *weapon.GetWeaponStats();
    stats.rateOfFire = 20;
    weapon.SetWeaponStats(std::make_shared<WeaponStats>(stats));
    gun.OwnerChar()->AddWeapon(&weapon.GetSceneObject(), false);
    gun.PostWeaponAdd();
    AIBrain& target = MakeTarget({30, 0, 0});
    auto& action = *gun.FindAction<AIAction_Turret>();
    // Clears the last shell as it looks, so a call tells whether a shot came since the call
    // before. Calls that drop the result just wipe the slate.
    const auto hasFired = [&] { return std::exchange(weapon.lastFiredShell, nullptr) != nullptr; };
    EXPECT_TRUE(action.SetTarget(&target, 0.5f));
    // The quarter turn takes 1 s at 90 degrees a second, and the 0.5 given with the target brings
    // the first shot to about 1.5 s, between the two checks.
    Run(1.4f);
    EXPECT_FALSE(hasFired());
    Run(0.2f);
    EXPECT_TRUE(hasFired());
    // From the right to straight behind is another quarter turn. The 0.8 s run until the check are
    // too short for it.
    target.GetTransform().SetPosition({0, 0, -30});
    Run(0.3f); // The rest of its burst.
    hasFired();
    Run(0.5f);
    EXPECT_FALSE(hasFired()) << "It has to turn again.";
    Run(2);
    EXPECT_TRUE(hasFired());
    gun.SetHealth(0);
    Run(0.3f);
    hasFired();
    Run(1);
    EXPECT_FALSE(hasFired());
}

TEST_F(TankTest, FiresOnceAtEachTarget)
{
    AIBrain& tank = ComeTank("tank:fireDelay=0.5:postFireDelay=0.2:turretTurn=90", "None");
    AIBrain& first = MakeTarget({50, 0, 0});
    AIBrain& second = MakeTarget({60, 0, 0}); // Behind the first.
    EXPECT_TRUE(Action(tank).SetTarget(&first, -1));
    // The turn takes 1 s and fireDelay another 0.5: at 0.8 s there is no sign yet, at 1.2 s the
    // warning, by 1.5 s the shot.
    Run(0.8f);
    EXPECT_EQ(NotingAction::Take(), "") << "It still turns.";
    Run(0.4f);
    EXPECT_EQ(NotingAction::Take(), "Tank:aims ");
    EXPECT_FALSE(first.IsDead());
    Run(0.3f);
    EXPECT_TRUE(first.IsDead());
    EXPECT_EQ(NotingAction::Take(), "");
    EXPECT_TRUE(Action(tank).SetTarget(&second, 0)) << "The next one comes before the first shot is complete.";
    Run(0.3f);
    EXPECT_TRUE(second.IsDead());
    Run(0.5f);
    // Two shots but one "fired": the second target arrived before postFireDelay had run out after
    // the first shot, so the first went unreported.
    EXPECT_EQ(NotingAction::Take(), "Tank:aims Tank:fired ");
    first.SetFullHealth(100, 100);
    Run(2);
    EXPECT_FALSE(first.IsDead());
    EXPECT_FALSE(Action(tank).SetTrackTarget(nullptr));
    EXPECT_TRUE(Action(tank).SetTrackTarget(&first));
    Run(0.1f);
    EXPECT_TRUE(first.IsDead());
    Run(0.5f);
    EXPECT_EQ(NotingAction::Take(), "Tank:fired ") << "without a warning";
    EXPECT_TRUE(Action(tank).SetTarget(&second, 5));
    // The target vanishes well before the 5 s are up, and the tank has to end its sequence at
    // once.
    World::Destroy(&second.GetSceneObject());
    Run(0.1f);
    EXPECT_EQ(NotingAction::Take(), "Tank:aims Tank:fired ") << "The script doesn't wait for ever.";
}

TEST_F(TankTest, DiesOnceAllItsPartsAreDestroyed)
{
    // One letter for each part in the order of its loss: d is the driver, e the eye, g the gunner.
    // A third letter also means that a gunner comes aboard.
    for (const std::string order : {"de", "ed", "deg", "gde", "egd"}) {
        SCOPED_TRACE(order);
        AIBrain& tank = ComeTank("tank:splashDamageRadius=5");
        AIBrain& driver = Board("Driver", "driver:deathDist=3");
        AIBrain* gunner = order.size() > 2 ? &Board("Gunner", "passenger") : nullptr;
        AIBrain& near = MakeTarget({0, 0, 3});
        // As a child of the tank it stays 3 m away while the tank drives, within the splash radius
        // of 5.
        near.GetTransform().SetParent(&tank.GetTransform());
        // A mere trial must leave the eye whole; otherwise "blind" would come ahead of "stands"
        // where the driver goes first.
        HitEye(tank, HitTestType::KillShotTest);
        std::string expected;
        for (const char part : order) {
            EXPECT_FALSE(tank.IsDead());
            if (part == 'e') {
                HitEye(tank);
                HitEye(tank);
                expected += "Tank:blind ";
            } else
                (part == 'd' ? driver : *gunner).KillMe();
            if (part == 'd')
                expected += "Tank:stands ";
            Run(0.1f);
        }
        EXPECT_TRUE(tank.IsDead());
        EXPECT_TRUE(near.IsDead()) << "It explodes.";
        Run(1);
        EXPECT_EQ(NotingAction::Take(), expected + "Tank:dead ");
        EXPECT_EQ(log.Count(LogLevel::Error), 0);
        World::DestroyImmediate(&tank.GetSceneObject());
    }
}

TEST_F(TankTest, GunnerComesOutOfTheHatch)
{
    // Holds the tank's actions and the hatch range expected once the gunner sits, once the eye is
    // gone and after ActivateGunner.
    struct Case {
        const char *actions, *atFirst, *afterEye, *afterCommand;
    };
    for (const auto& [actions, atFirst, afterEye, afterCommand] :
         {Case{"tank", "", "Open", "Open"}, Case{"tank:autoActivateOnTurretDisable=false", "", "", "Open"},
          Case{"tank:startGunnerActive=true", "Opened", "Opened", "Opened"}}) {
        SCOPED_TRACE(actions);
        const AIBrain& tank = ComeTank(actions);
        TimelineController& hatch = MakeTimeline(2);
        AddRange(hatch, "Open", 0, 1, TimelineRange::EndAction::Pause);
        AddRange(hatch, "Opened", 1, 2, TimelineRange::EndAction::Pause);
        hatch.GetSceneObject().SetActive(true);
        tank.GetSceneObject().RequireComponent<TankTurret>().tlcHatch = &hatch;
        const auto getRange = [&] { return hatch.GetActiveRange() ? hatch.GetActiveRange()->identifier : ""; };
        Board("Gunner", "passenger");
        Run(0.1f);
        EXPECT_EQ(getRange(), atFirst);
        Board("Driver", "driver");
        Run(0.1f);
        HitEye(tank);
        EXPECT_EQ(getRange(), afterEye);
        Action(tank).ActivateGunner();
        EXPECT_EQ(getRange(), afterCommand);
        World::DestroyImmediate(&tank.GetSceneObject());
    }
}

TEST_F(TankTest, RollsOutWithoutItsDriver)
{
    const AIBrain& tank = ComeTank();
    AIBrain& driver = Board("Driver", "driver:deathDist=3");
    Run(0.5f);
    const float z = tank.GetTransform().GetPosition().z;
    driver.KillMe();
    Run(3);
    // At speed 5 the tank had done about 2.5 m when the driver died, so the 3 m of deathDist end
    // well before the corner at 20. It lives on because its eye is whole.
    EXPECT_NEAR(tank.GetTransform().GetPosition().z, z + 3, 0.2f);
    EXPECT_FALSE(tank.IsDead());
}

TEST_F(TankTest, TurnsOnTheSpotAtACorner)
{
    for (const float length : {frame, 0.011f, 0.25f}) {
        SCOPED_TRACE(length);
        const AIBrain& tank = ComeTank();
        tank.GetSceneObject().RequireComponent<TankMove>().autoTurnRate = 45;
        const Transform& place = tank.GetTransform();
        // Looks at the notes without taking them, and gives up after 10 s; the 20 m to the corner
        // need about 4.
        for (float time = 0; time < 10 && *NotingAction::notes == ""; time += length)
            World::Frame(length);
        EXPECT_EQ(NotingAction::Take(), "b:turn ");
        float previousYaw = 0;
        for (float time = 0; time < 1; time += length) {
            EXPECT_LT(Distance(place.GetPosition(), {0, 0, 20}), 0.01f);
            EXPECT_GE(GetYaw(place), previousYaw - 0.1f);
            // 45 degrees a second make about 45 within this second, so 75 leaves room for a long
            // frame but catches a jump to the 90 of the next leg.
            EXPECT_LT(GetYaw(place), 75);
            previousYaw = GetYaw(place);
            World::Frame(length);
        }
        EXPECT_GT(previousYaw, 5);
        Run(8, length);
        EXPECT_GT(place.GetPosition().x, 10);
        EXPECT_NEAR(place.GetPosition().z, 20, 0.5f);
        EXPECT_EQ(NotingAction::Take(), "") << "It has been told once.";
        World::DestroyImmediate(&tank.GetSceneObject());
    }
}

TEST_F(TankTest, DrivesWithoutABrain)
{
    SceneObject& hull = MakeHull();
    auto& mover = hull.RequireComponent<TankMove>();
    const Transform& place = hull.GetTransform();
    mover.tankControlMode = TankMove::TankControlMode::Manual;
    mover.moveSpeed = 3;
    mover.rotationForce = 0.5f;
    Input::Send(KeyChange{KeyCode::UpArrow, true});
    Run(1);
    EXPECT_NEAR(place.GetPosition().z, 3, 0.1f);
    Input::Send(KeyChange{KeyCode::UpArrow, false});
    Input::Send(KeyChange{KeyCode::LeftArrow, true});
    Run(1);
    EXPECT_NEAR(GetYaw(place), 330, 1);
    Input::ReleaseAll();

    Transform& goal = SceneObject::Create("goal").GetTransform();
    // The goal shares the hull's z of 3, so the way there is along x, at a yaw of 90.
    goal.SetPosition({20, 0, 3});
    mover.tankControlMode = TankMove::TankControlMode::Auto;
    mover.moveTo = &goal;
    mover.moveToChanged = true;
    Run(0.5f);
    EXPECT_NEAR(place.GetPosition().x, 0, 0.01f) << "It turns first.";
    Run(4);
    EXPECT_NEAR(GetYaw(place), 90, 1);
    EXPECT_GT(place.GetPosition().x, 1);

    auto& control = hull.AddComponent<TankControl>();
    // TankTurret would go on steering the same turret and cannon, so it is switched off before
    // TankControl takes them over.
    hull.RequireComponent<TankTurret>().SetEnabled(false);
    control.turret = hull.RequireComponent<TankTurret>().turret;
    control.cannon = hull.RequireComponent<TankTurret>().cannon;
    control.target = &goal;
    goal.SetPosition(control.turret->GetPosition() + Vector3{10, 10, 0});
    mover.SetEnabled(false);
    Run(6);
    EXPECT_NEAR(control.turret->GetLocalRotation().GetEuler().y, 90, 1);
    // 10 m along and 10 m up make 45 degrees; raising the barrel is a negative pitch, which reads
    // as 315.
    EXPECT_NEAR(control.cannon->GetLocalRotation().GetEuler().x, 315, 1);
}

TEST_F(TankTest, ShowsOnlyTheNamedParts)
{
    SceneObject& hull = MakeHull();
    auto& mover = hull.RequireComponent<TankMove>();
    for (const char* name : {"flag", "skirts"})
        mover.targetComponents.emplace_back(&SceneObject::Create(name, &hull.GetTransform()));
    const AIBrain& tank = MakeBrain("addcomponent_charcontroller hit tank", hull);
    const auto isShown = [&](int part) { return mover.targetComponents[part]->IsActive(); };
    EXPECT_FALSE(isShown(0) || isShown(1));
    // No part is called "horn"; the name has to be passed over without effect on the others.
    Action(tank).SetActiveComponents({"skirts", "horn"});
    EXPECT_TRUE(!isShown(0) && isShown(1));
}

} // namespace
