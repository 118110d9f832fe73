// Who carries a bomb, and what it does to others.
#include "ai/bosses/AIAction_DroneCharge.h"
#include "ai/combat/AIAction_AimAndFire.h"
#include "cards/buffs/BuffManager.h"
#include "flow/sessions/MissionCriteria.h"
#include "missions/play/MissionCriteriaUpdate.h"
#include "tests/support/ShotTest.h"
#include "world/characters/CharController.h"

namespace
{

constexpr int bomb = 128; ///< the part of the body

class BomberTest : public ShotTest
{
protected:
    // Gives the figure a collider as well, so that it can be shot at and not only be hit through
    // Hit. The frame after the setup makes it vulnerable.
    static AIBrain& Make(std::string_view actions, Vector3 place = {})
    {
        SceneObject& figure = SceneObject::Create("figure");
        figure.SetLayer(static_cast<int>(Layers::CharHitZone));
        figure.GetTransform().SetPosition(place);
        figure.AddComponent<SphereCollider>();
        AIBrain& brain = MakeBrain(fmt::format("addcomponent_charcontroller brain sethealth {}", actions), figure);
        brain.PostCharacterSetup();
        World::Frame(0.001f);
        return brain;
    }
    // Sends a hit of 10 to one part of the body without a weapon or a flight. It goes through a
    // shell, so that explosions it sets off have one to belong to. The tag must be set inside the
    // callback, before HitBrain reads it, and the shell is released once all is done.
    static void Hit(AIBrain& brain, int part, HitTestType test = HitTestType::Normal)
    {
        const auto shell = ShellManager::Instance()->CreateShell(nullptr, test, true);
        shell->DummyInit("");
        shell->HitInfoExecute(DamageType::Normal, 10, nullptr, [&](HitInfo& hit) {
            hit.drcCollisionTag = part;
            brain.HitBrain(hit);
        });
        shell->DummyRelease();
    }
    static void Run(float seconds)
    {
        for (float time = 0; time < seconds; time += 1 / 60.f)
            World::Frame(1 / 60.f);
    }
};

} // namespace

TEST_F(BomberTest, AHitOnTheBombKillsItsBearerOnceAndWhoeverIsNear)
{
    // Each pair of actions that appears in both orders must behave alike, since either action may
    // be asked about the hit first.
    for (const char* actions :
         {"hit enemysuicidebomber:splashRadius=4:splashDamage=60", "enemysuicidebomber:splashRadius=4:splashDamage=60 hit",
          "zombiehit zombiesuicideboomer:splashRadius=4:splashDamage=60", "zombiesuicideboomer:splashRadius=4:splashDamage=60 zombiehit",
          "hit zombiesuicideboomer:splashRadius=4:splashDamage=60", "hitsponge enemysuicidebomber:splashRadius=4:splashDamage=60"}) {
        World::Reset();
        AIBrain& bomber = Make(actions);
        AIBrain& near = Make("hit", {0, 0, 2});
        AIBrain& far = Make("hit", {0, 0, 9});
        Hit(bomber, 2);
        // An ordinary hit on part 2 costs its 10 points and leaves the bomb alone.
        EXPECT_EQ(bomber.GetHealth(), 90) << actions << ": only the bomb explodes.";
        // Two test hits on the bomb: neither may explode, hurt anybody or use the bomb up for the
        // real hit below.
        for (int i = 0; i < 2; ++i)
            Hit(bomber, bomb, HitTestType::KillShotTest);
        EXPECT_EQ(bomber.GetHealth(), 90) << actions;
        EXPECT_EQ(near.GetHealth(), 100) << actions;
        Hit(bomber, bomb);
        EXPECT_TRUE(bomber.IsDead()) << actions;
        // At 2 metres he is within the radius of 4 and loses 60; the man at 9 metres isn't.
        EXPECT_EQ(near.GetHealth(), 40) << actions;
        // The bearer is dead by now, and his bomb must not go off a second time, which would take
        // the 40 that are left.
        Hit(bomber, bomb);
        EXPECT_EQ(near.GetHealth(), 40) << actions << ": it has gone off.";
        EXPECT_EQ(far.GetHealth(), 100) << actions;
    }
}

// Three explosives, six ways to take a hit and both orders of the actions give 36 combinations,
// among them a boss who rejects the shot and a civilian who takes one point at most.
TEST_F(BomberTest, WhoBlowsUpDiesAndCountsHoweverHeTakesOtherHits)
{
    const ProjectileTraits bullet{.instantHit = true, .bulletSpeed = 100, .bulletLifetime = 1, .blastCount = 1, .blastDamageCount = 1};
    const auto check = [&](const std::string& actions) {
        World::Reset();
        AIBrain& bearer = Make(actions, {0, 0, 10});
        // Two metres to the side, in reach of the blast but out of the bullet's way. The 20 damage
        // can't kill him, so the only kill to count is the bearer.
        const AIBrain& near = Make("hit", {2, 0, 10});
        SceneObject::Create("R_Hand_Prop", &bearer.GetTransform());
        // The lob's text names no damage; the expected 80 fits the 20 of this weapon, just as it
        // fits the splashDamage of the other two.
        bearer.OwnerChar()->AddWeapon(&MakeWeapon(bullet, 20, WeaponOwner::Enemy).GetSceneObject(), false);
        bearer.PostWeaponAdd();
        // Brings the lob under way, as explodeIfInLob needs; the other bearers don't depend on it.
        bearer.OnAnimEvent_AIBrainHandler("draw");
        // A damage of 1 makes sure that it is the explosion and not the bullet that kills.
        WeaponController& weapon = MakeWeapon(bullet, 1);
        MakeBrain("brain:isEnemy=false", weapon.GetSceneObject()); // Whose shots civilians bear.

        RCHit anyHit, killingHit;
        MissionCriteriaUpdate expected;
        std::vector<MissionCriteria::Entry> entries;
        weapon.TestFireMissionCriteria({}, {0, 0, 10}, anyHit, killingHit, expected, entries);
        EXPECT_EQ(expected.brainsKilled.size(), 1u) << actions;
        EXPECT_FALSE(bearer.IsDead()) << actions;
        EXPECT_EQ(Fire(weapon, {0, 0, 10})->GetCriteriaUpdate().brainsKilled.size(), 1u) << actions;
        EXPECT_TRUE(bearer.IsDead()) << actions;
        EXPECT_EQ(near.GetHealth(), 80) << actions;
    };
    for (const char* explosive :
         {"enemysuicidebomber:splashRadius=4:splashDamage=20:alwaysExplode=true",
          "zombiesuicideboomer:splashRadius=4:splashDamage=20:alwaysExplode=true", "attacklob:weaponBone=RightProp:explodeIfInLob=true"})
        for (const char* hit :
             {"hit", "hitsponge", "civilianhit", "hitvulnerable:rejectIfNotVulnerable=true", "zombiehit", "civiliantoalien"}) {
            check(fmt::format("{} {}", hit, explosive));
            check(fmt::format("{} {}", explosive, hit));
        }
}

TEST_F(BomberTest, EachTestShotFindsTheVictimsOfTheRealOne)
{
    WeaponController& weapon =
        MakeWeapon({.instantHit = true, .bulletSpeed = 100, .bulletLifetime = 1, .blastCount = 1, .blastDamageCount = 1}, 5);
    // All the others stand within its radius of 6, at 2.24, 3.16 and 5.10 metres. The destructible
    // one explodes in turn and reaches both men again, so each victim has to be counted once
    // though two blasts strike him.
    Make("hit enemysuicidebomber:splashRadius=6:splashDamage=100:alwaysExplode=true", {0, 0, 10});
    Make("hit", {1, 0, 12});
    Make("destructible:healthOverride=1:splashRadius=3:splashDamage=100", {3, 0, 11});
    Make("hit", {5, 0, 11});
    const auto test = [&] {
        RCHit anyHit, killingHit;
        MissionCriteriaUpdate expected;
        std::vector<MissionCriteria::Entry> entries;
        weapon.TestFireMissionCriteria({}, {0, 0, 10}, anyHit, killingHit, expected, entries);
        return expected.brainsKilled.size();
    };
    EXPECT_EQ(test(), 4u);
    EXPECT_EQ(test(), 4u) << "The last test hasn't used up the bomb.";
    EXPECT_EQ(Fire(weapon, {0, 0, 10})->GetCriteriaUpdate().brainsKilled.size(), 4u);
    // The real shot has killed all four, and the dead count no more.
    EXPECT_EQ(test(), 0u);
}

TEST_F(BomberTest, WhoExplodesByHimselfDiesToo)
{
    BuffManager& buffs = *BuffManager::Instance();
    // Lets bombs go off by themselves after a while; canExplodeEarly=false exempts a bearer.
    buffs.SetBuffList({{.friendlyID = "early", .modifyStats = {"EarlyExplode"}, .defaultValues = {1}, .effects = {"#[0]"}}});
    buffs.EquipBuff("early", {.sourceType = EquippedBuff::perk});
    AIBrain& hasty = Make("hit enemysuicidebomber:splashRadius=4:splashDamage=60");
    AIBrain& patient = Make("enemysuicidebomber:splashRadius=4:splashDamage=60:canExplodeEarly=false hit", {0, 0, 20});
    AIBrain& shot = Make("hit enemysuicidebomber:splashRadius=4:splashDamage=60", {0, 0, 60});
    const AIBrain& besideHim = Make("hit", {0, 0, 62});
    // With one point left the hit of 10 on an ordinary part kills him before his time comes, and
    // his bomb must not outlive him.
    shot.SetHealth(1);
    Hit(shot, 2);
    // The hasty one must still live after 0.9 seconds and be dead after 10.4. The bearers stand at
    // least 20 metres apart, so no blast of 4 metres reaches another.
    Run(0.9f);
    EXPECT_FALSE(hasty.IsDead());
    Run(9.5f);
    EXPECT_TRUE(hasty.IsDead());
    EXPECT_FALSE(patient.IsDead());
    EXPECT_TRUE(shot.IsDead());
    EXPECT_EQ(besideHim.GetHealth(), 100) << "His bomb ends with him.";
    // The message from his hit action still sets off the bomb that wouldn't go off early by
    // itself; manualExplode=true below blocks this way too.
    patient.SendCrossActionMessage("Action", *patient.FindAIAction("hit"));
    EXPECT_TRUE(patient.IsDead());

    AIBrain& careful = Make("hit enemysuicidebomber:splashRadius=4:splashDamage=60:manualExplode=true", {0, 0, 40});
    careful.SendCrossActionMessage("Action", *careful.FindAIAction("hit"));
    EXPECT_FALSE(careful.IsDead()) << "His bomb doesn't go off by that.";
}

TEST_F(BomberTest, DronesChargeOnceTheyHavePassedTheirWaypoints)
{
    AIBrain& victim = Make("hit", {0, 0, 30});
    AIBrain& drone = Make("destructible aimandfire dronecharge:splashRadius=4:splashDamage=60:chargeSwitchMin=2:chargeSwitchMax=3");
    // The charge flies at what the drone aims at, so the aiming action gets its target by hand.
    drone.FindAction<AIAction_AimAndFire>()->SetTargetTransform(&victim.GetTransform());
    auto& charge = *drone.FindAction<AIAction_DroneCharge>();
    Hit(drone, bomb);
    EXPECT_EQ(drone.GetHealth(), 90) << "It isn't armed yet.";
    // The state is read before each arrival: the drone must not charge after none, one or two
    // waypoints, but must after the third.
    for (int waypoint = 1; waypoint <= 3; ++waypoint) {
        EXPECT_FALSE(charge.chargeActive) << waypoint;
        charge.ArriveAt(1);
    }
    EXPECT_TRUE(charge.chargeActive);
    Run(1.4f);
    EXPECT_EQ(drone.GetTransform().GetPosition().z, 0) << "It announces itself.";
    // Adds up to 2.4 seconds since the charge began, the first 1.4 of them spent standing still.
    // One more second must bring it to the victim at 30, where the blast takes 60.
    Run(1);
    EXPECT_NEAR(drone.GetTransform().GetPosition().z, 18, 2.5f);
    Run(1);
    EXPECT_TRUE(drone.IsDead());
    EXPECT_EQ(victim.GetHealth(), 40);
}
