// What a mission counts when the player destroys a tank.
#include "ai/vehicles/AIAction_PathVehicle.h"
#include "ai/vehicles/TankDestructibles.h"
#include "flow/sessions/MissionCriteria.h"
#include "tests/support/KillShotTest.h"
#include "world/weapons/DestructionCollider.h"

namespace
{

// Shoots a tank apart in both possible orders and checks what the kill counter makes of it.
// MakeTank builds a figure with one destructible eye; the test seats a driver ten metres to the
// side, so that a shot at one part misses the other. The tank must outlive the first loss and die
// with the second, and each round must add two kills. Frames have to run between the steps,
// because deaths and counts are read after them.
class TankKillTest : public KillShotTest
{
protected:
    static AIBrain& MakeTank()
    {
        SceneObject& figure = SceneObject::Create("tank");
        figure.GetTransform().SetPosition({0, 0, 30});
        SceneObject& eye = SceneObject::Create("eye", &figure.GetTransform());
        eye.SetLayer(static_cast<int>(Layers::ShieldCollision));
        eye.AddComponent<SphereCollider>();
        eye.AddComponent<DestructionCollider>();
        eye.AddComponent<TankDestructibles>().destructibleType = TankDestructibles::TankDestructibleType::Eye;
        const auto spawn = std::make_shared<SMk_Spawn>();
        spawn->instanceID = "tank";
        spawn->classID = "enemy";
        AIBrain& tank = MakeBrain("addcomponent_charcontroller hit tank pathvehicle pathvehiclepause", figure, spawn);
        tank.PostCharacterSetup();
        World::Frame(0.01f);
        return tank;
    }
};

TEST_F(TankKillTest, CountsOnceWhateverPartGoesLast)
{
    constexpr Vector3 eye{0, 0, 30}, seat{10, 0, 30};
    for (const auto& [first, last] : {std::pair(eye, seat), std::pair(seat, eye)}) {
        SCOPED_TRACE(first.x);
        const std::int64_t kills = CountKills();
        const AIBrain& tank = MakeTank();
        AIBrain& driver = MakeEnemy(seat);
        tank.FindAction<AIAction_PathVehicle>()->AddDriver(driver);
        World::Frame(0.01f);
        ProjectileTraits atOnce = bullet;
        atOnce.instantHit = true;
        WeaponController& weapon = MakeWeapon(atOnce);
        RCHit anyHit, killingHit;
        MissionCriteriaUpdate expected;
        std::vector<MissionCriteria::Entry> entries;
        for (const Vector3 part : {first, last}) {
            EXPECT_FALSE(tank.IsDead());
            // A trial of the same shot comes first. Its results go unread, but the count below
            // would be off if asking alone added a kill.
            weapon.TestFireMissionCriteria({}, part, anyHit, killingHit, expected, entries);
            Fire(weapon, part);
            World::Frame(0.01f);
            World::Frame(0.01f);
        }
        EXPECT_TRUE(tank.IsDead());
        EXPECT_EQ(CountKills(), kills + 2) << "with the driver";
        Fire(weapon, eye);
        World::Frame(0.01f);
        EXPECT_EQ(CountKills(), kills + 2);
        // Both figures go before the other order starts, as it builds new ones in the same places.
        World::DestroyImmediate(&tank.GetSceneObject());
        World::DestroyImmediate(&driver.GetSceneObject());
    }
    EXPECT_EQ(mission->numKills, 4);
}

} // namespace
