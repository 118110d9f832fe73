/*
 * Checks when weapons may fire, how many rounds they use and how pairs, bolts, heat and
 * supercharge change that. Weapons are made from a few stats, and time passes only through
 * World::Frame, so the expected shots follow from frames and rates. StartFiring and FireBurst
 * leave the shooting to those frames, whereas FireNow makes one attempt at once. Shots are mostly
 * counted by what is missing from the clip.
 */
#include "core/Layers.h"
#include "engine/Time.h"
#include "engine/World.h"
#include "engine/physics/Rigidbody.h"
#include "tuning/MetaConsts.h"
#include "world/characters/IKMode.h"
#include "world/weapons/HitTypes.h"
#include "world/weapons/ProjectileInfo.h"
#include "world/weapons/Shell.h"
#include "world/weapons/WeaponControllerDualWield.h"
#include "world/weapons/WeaponManager.h"
#include "world/weapons/WeaponStats.h"

namespace
{

class WeaponFiringTest : public testing::Test
{
protected:
    // The world is static, and each test gets a new fixture, so no weapon of an earlier test is
    // still there to fire.
    WeaponFiringTest() { World::Reset(); }

    /// With a tip from which it can fire.
    template<class T = WeaponController>
    static T& Make(WeaponStats stats)
    {
        SceneObject& object = SceneObject::Create("weapon");
        auto& weapon = object.AddComponent<T>();
        // The weapon's own transform serves as the tip; without a tip, FireNow refuses.
        weapon.weaponTipLocator = &object.GetTransform();
        weapon.SetWeaponStats(std::make_shared<WeaponStats>(std::move(stats)));
        return weapon;
    }
    /// How many shots leave it in so many frames.
    static int Fire(const WeaponController& weapon, int frames, float seconds)
    {
        // Counts by the clip, so a reload in between makes the result smaller, even negative.
        const int before = weapon.currentClipAmmo;
        for (int i = 0; i < frames; ++i)
            World::Frame(seconds);
        return before - weapon.currentClipAmmo;
    }
    static bool FireNow(WeaponController& weapon) { return weapon.FireNow(*weapon.GetWeaponStats(), nullptr, HitTestType::Normal); }
};

TEST_F(WeaponFiringTest, KeepsItsRate)
{
    WeaponController& weapon = Make({.firingMode = WeaponStats::FiringMode::Auto, .rateOfFire = 10, .clipCapacity = 30});
    int heard = 0;
    weapon.onPostFireEvent.Add(Bind([&](int shots, WeaponController&) { heard += shots; }));
    weapon.StartFiring();
    // Ten frames of 0.05 s are half a second, which at 10 shots a second makes 5.
    EXPECT_EQ(Fire(weapon, 10, 0.05f), 5);
    // 0.9 s hold nine intervals of 0.1 s, but frames come every 0.03 s. The time left over has to
    // carry on to the next shot: waiting four whole frames, 0.12 s, for each would give only 7 or
    // so.
    EXPECT_EQ(Fire(weapon, 30, 0.03f), 9) << "though no frame falls on an interval";
    EXPECT_EQ(heard, 14);
    weapon.FreezeWeapon(0.5f);
    // The four frames take 0.4 s, less than the 0.5 s of the freeze.
    EXPECT_LE(Fire(weapon, 4, 0.1f), 0) << "It is frozen.";
    weapon.StopFiring(true);
    World::Frame(1);
    EXPECT_TRUE(weapon.CanFire());
    weapon.Reload(-1);
    weapon.SetTimeScalar(0.5f);
    weapon.StartFiring();
    // At half speed the interval is 0.2 s, so one second gives 5 shots instead of 10.
    EXPECT_EQ(Fire(weapon, 20, 0.05f), 5);
}

TEST_F(WeaponFiringTest, FiresWhatItWasAskedFor)
{
    WeaponController& weapon = Make({.firingMode = WeaponStats::FiringMode::Auto, .rateOfFire = 100, .clipCapacity = 5});
    EXPECT_TRUE(weapon.FireBurst(2, {0, 0, 9}));
    EXPECT_FALSE(weapon.FireBurst(2, {0, 0, 9})) << "It is firing.";
    EXPECT_EQ(Fire(weapon, 10, 0.02f), 2);
    EXPECT_TRUE(weapon.FireBurst(9, {0, 0, 9}));
    // Two of the five rounds are gone, so the burst of nine is accepted but ends after the
    // remaining three.
    EXPECT_EQ(Fire(weapon, 10, 0.02f), 3) << "all that it had";
    EXPECT_FALSE(weapon.FireAutomatic());
    weapon.StartFiring();
    EXPECT_EQ(Fire(weapon, 3, 0.02f), 0);
    EXPECT_FALSE(weapon.IsFiring());
    FireNow(weapon);
    EXPECT_EQ(weapon.currentClipAmmo, 0) << "and not -1, which would count as loaded";

    weapon.Reload(-1);
    // With manual firing the trigger alone does nothing in the frames; only FireNow takes a round.
    weapon.SetManualFiring(true);
    weapon.StartFiring();
    EXPECT_EQ(Fire(weapon, 10, 0.02f), 0);
    FireNow(weapon);
    EXPECT_EQ(weapon.currentClipAmmo, 4);
    // A refused shot must not cost a round either.
    weapon.weaponTipLocator = nullptr;
    EXPECT_FALSE(FireNow(weapon));
    EXPECT_EQ(weapon.currentClipAmmo, 4) << "There is nowhere to fire from.";
}

TEST_F(WeaponFiringTest, BoltsAndHeatHoldItBack)
{
    WeaponController& rifle = Make({.firingMode = WeaponStats::FiringMode::Bolt, .rateOfFire = 0, .clipCapacity = 5});
    FireNow(rifle);
    EXPECT_FALSE(rifle.IsBulletInChamber());
    // This brings the next round into the chamber, but the time since the last shot still counts:
    // after 0.3 s and 0.9 s it is too early, and after 1.2 s it may fire.
    rifle.SetBoltActionRequired(false);
    EXPECT_TRUE(rifle.IsBulletInChamber());
    World::Frame(0.3f);
    EXPECT_FALSE(rifle.CanFireNow()) << "Without a rate, it takes a second.";
    for (int i = 0; i < 2; ++i)
        World::Frame(0.3f);
    EXPECT_FALSE(rifle.CanFireNow());
    World::Frame(0.3f);
    EXPECT_TRUE(rifle.CanFireNow());

    WeaponController& gun =
        Make({.rateOfFire = 100, .clipCapacity = 50, .canOverheat = true, .overheatPerShot = 0.4f, .invOverheatCoolDownTime = 0.5f});
    // The results fit heat that rises by 0.4 a shot, falls by 0.05 in each frame of 0.1 s and
    // blocks from 1 on. After the three frames it is 0.35, 0.7 and 1.05; the next two bring it to
    // 1, which still blocks, and 0.95.
    for (int i = 0; i < 3; ++i) {
        FireNow(gun);
        World::Frame(0.1f);
    }
    EXPECT_FALSE(gun.CanFireNow()) << gun.AHLoadInfo();
    World::Frame(0.1f);
    EXPECT_FALSE(gun.CanFireNow());
    EXPECT_TRUE(gun.CanFireAfterTimestep());
    World::Frame(0.1f);
    EXPECT_TRUE(gun.CanFireNow());
}

TEST_F(WeaponFiringTest, ASuperchargeEndsAsItBegan)
{
    WeaponController& weapon = Make({.firingMode = WeaponStats::FiringMode::Bolt, .rateOfFire = 2, .clipCapacity = 5, .shotDamage = 10});
    FireNow(weapon);
    weapon.StartWeaponSupercharge();
    // Starting twice must count once: the damage is doubled to 20, not to 40, and the normal rate
    // is still known as 2.
    weapon.StartWeaponSupercharge();
    EXPECT_TRUE(weapon.IsSupercharged());
    EXPECT_EQ(weapon.GetDamagePerBlast(), 20);
    EXPECT_EQ(weapon.ARLoadInfo().current, 10);
    EXPECT_EQ(weapon.ARLoadInfo().normal, 2);
    FireNow(weapon);
    // While supercharged the clip holds the endless value, and a shot takes nothing from it.
    EXPECT_EQ(weapon.currentClipAmmo, WeaponController::endlessClip);
    weapon.StopWeaponSupercharge();
    // The clip ends up full, though one round had been fired before the supercharge.
    EXPECT_EQ(weapon.currentClipAmmo, 5);
    EXPECT_EQ(weapon.GetDamagePerBlast(), 10);
}

TEST_F(WeaponFiringTest, PairsTakeTurns)
{
    auto& first = Make<WeaponControllerDualWield>({.rateOfFire = 10, .clipCapacity = 12});
    WeaponController& second = Make({.rateOfFire = 10, .clipCapacity = 12});
    first.SetAltWeapon(&second, true);
    // The shots go first, second, first: two from one clip of 12 and one from the other, leaving
    // 21 of 24 together. The next turn is the second's, so the launch point is its transform.
    for (int i = 0; i < 3; ++i)
        FireNow(first);
    EXPECT_EQ(first.currentClipAmmo, 10);
    EXPECT_EQ(second.currentClipAmmo, 11);
    EXPECT_EQ(first.ACLoadInfo().clip, 21);
    EXPECT_EQ(first.ACLoadInfo().capacity, 24);
    EXPECT_EQ(first.GetBulletLaunchTransform(), &second.GetTransform());
    // Three shots at 0.1 s each block both weapons for 0.3 s: 0.2 s is too early, 0.4 s is enough.
    World::Frame(0.2f);
    EXPECT_FALSE(second.CanFireNow()) << "They share three intervals.";
    World::Frame(0.2f);
    EXPECT_TRUE(second.CanFireNow());
    // Reloading fills both clips and gives the turn back to the first.
    first.Reload(-1);
    EXPECT_FALSE(first.GetAltFire());
    EXPECT_EQ(first.ACLoadInfo().clip, 24);
}

TEST_F(WeaponFiringTest, ABurstOfAPairIsOneAtTheSameTarget)
{
    const auto bullet = std::make_shared<ProjectileInfo>();
    // So slow and long-lived that the shells are still flying when their target is checked.
    bullet->bulletSpeed = 1;
    bullet->bulletLifetime = 60;
    const WeaponStats stats{.rateOfFire = 100, .clipCapacity = 2, .projectileInfo = bullet};
    auto& first = Make<WeaponControllerDualWield>(stats);
    WeaponController& second = Make(stats);
    first.SetAltWeapon(&second, true);
    const auto shoot = [&](int shots) {
        EXPECT_TRUE(first.FireBurst(shots, {0, 0, 50}));
        for (int i = 0; i < 8; ++i)
            World::Frame(0.02f);
        return first.ACLoadInfo().clip;
    };
    // The pair holds 2 + 2 rounds. A burst of three takes two from the first and one from the
    // second, so the next burst finds one round, and not in the weapon that was asked.
    EXPECT_EQ(shoot(3), 1);
    ASSERT_TRUE(second.lastFiredShell);
    EXPECT_EQ(second.lastFiredShell->GetProjectileCore(0)->targetPos, Vector3(0, 0, 50));
    EXPECT_EQ(shoot(3), 0) << "The last one is in the second.";
    EXPECT_FALSE(first.CanFire()) << "or nobody would ever reload them";

    first.Reload(-1);
    // While frozen, the attempt below uses no round but passes the turn on, so the burst of four
    // begins with the second weapon. The frame after it lets the freeze run out.
    first.FreezeWeapon(0.01f);
    FireNow(first); // It only changes turns.
    World::Frame(0.02f);
    EXPECT_EQ(shoot(4), 0) << "whoever begins";
}

TEST_F(WeaponFiringTest, EnemiesMissInARhythm)
{
    WeaponController& weapon = Make({.numMissShots = 3});
    std::string shots;
    // Each call moves the rhythm on by one: with 3, two misses are followed by a shot that hits,
    // and then it starts again.
    for (int i = 0; i < 7; ++i)
        shots += weapon.IsMissShot() ? 'o' : 'x';
    EXPECT_EQ(shots, "ooxooxo");
    EXPECT_FALSE(Make({}).IsMissShot());
}

TEST_F(WeaponFiringTest, LiesWhereItFalls)
{
    WeaponController& weapon = Make({});
    // This reference turns false once the object is destroyed, which the end of the test relies
    // on.
    const Ref<SceneObject> object = &weapon.GetSceneObject();
    weapon.Drop({0, 0, 1});
    World::Frame(0.02f);
    // The drop was given a speed of 1 forwards, and has to add some of its own.
    EXPECT_GT(weapon.GetSceneObject().RequireComponent<Rigidbody>().GetVelocity().z, 1);
    EXPECT_EQ(object->GetLayer(), static_cast<int>(Layers::WeaponCollision));
    EXPECT_FALSE(weapon.CanFire());
    object->GetTransform().SetPosition({0, -300, 0});
    World::Frame(0.02f);
    World::Frame(0.02f);
    EXPECT_FALSE(object) << "Nobody can see it any more.";
}

TEST_F(WeaponFiringTest, ScreensDecideWhereItIsHeld)
{
    const auto settings = std::make_shared<WeaponTypeSettings>();
    settings->ikMode = "WeaponAimingDual";
    settings->ikNormalOffset_4_3 = {0, 0, 1};
    settings->ikNormalOffset_16_9 = {0, 0, 3};
    const WeaponController& weapon = Make({.weaponTypeSettings = settings});
    EXPECT_EQ(weapon.GetIKMode(), IKMode::WeaponAimingDual);
    // Screens narrower than 4:3 or wider than 16:9 get the offset of the nearer end. In between it
    // is blended: 14:9 lies halfway between 12:9 and 16:9, so 1 and 3 give 2.
    EXPECT_EQ(weapon.GetIKNormalOffset(1).z, 1);
    EXPECT_NEAR(weapon.GetIKNormalOffset(14 / 9.f).z, 2, 1e-4);
    EXPECT_EQ(weapon.GetIKNormalOffset(3).z, 3);
}

} // namespace
