/*
 * Fires shells at victims, walls and breakable things, and checks who was hurt and when the shell
 * ended. A test sets up targets, buffs and listeners first, then makes a weapon and fires it.
 * Instant shots have done their damage when Fire returns, whereas shots in flight need
 * World::Frame to carry them on. The results are read from the action recorded for each victim,
 * from health, or from the shell itself. Buffs are static state that a weapon takes up through
 * ProcessBuffs, so that call comes between equipping and firing.
 */
#include "ai/character/BrainHealth.h"
#include "cards/buffs/BuffManager.h"
#include "core/Rand.h"
#include "engine/Log.h"
#include "flow/sessions/MissionCriteria.h"
#include "missions/MatchServices.h"
#include "missions/play/MissionCriteriaUpdate.h"
#include "tests/support/ShotTest.h"
#include "tuning/MetaConsts.h"
#include "world/characters/CharController.h"
#include "world/weapons/DestructionBase.h"
#include "world/weapons/DestructionCollider.h"

namespace
{

// The base of the traits used here. At 100 units a second it covers 2 units in a frame of 0.02 s,
// and within its lifetime of 1 s it gets no further than about 100.
const ProjectileTraits bullet{.bulletSpeed = 100, .bulletLifetime = 1, .blastCount = 1, .blastDamageCount = 1};

// Changes a copy, so that no test alters the bullet that the others start from.
ProjectileTraits With(auto change)
{
    ProjectileTraits traits = bullet;
    change(traits);
    return traits;
}

// A breakable thing that loses health to normal hits only, so other kinds of hit test leave it as
// it was. Its health isn't held at zero, which lets a test see the whole damage that arrived.
class Crate final : public DestructionBase
{
    REFLECTED_OBJECT(Crate)

public:
    float GetHealth() const override { return health; }
    void OnProjectileHit(HitInfo& hit) override
    {
        if (hit.IsHitTestTypeNormal())
            health -= hit.damage;
    }
    bool CanShootThrough(HitTestType /*test*/) override { return isThin; }
    AIBrain* GetOwnerBrain() const override { return nullptr; }

    // Less than the damage of the shot that is fired at it, so that something is left for whoever
    // stands behind.
    float health = 30;
    bool isThin = true;
};
DESCRIBE(Crate, DestructionBase){.fields = {FIELD(health), FIELD(isThin)}};

} // namespace

TEST_F(ShotTest, LosesForceInThoseWhomItPasses)
{
    struct Case {
        const char* what;
        int potentialMultiKills;
        float damage;
        std::array<float, 3> taken;
    };
    // Victims have 100 health, and each one passed takes that much off the shot: 250, then 150,
    // then 50. With potentialMultiKills of 3 nothing is lost among three victims; with 2, the
    // third gets half, 125. A shot of 60 can't kill the first and so ends there.
    for (const Case& each : {Case{"no bonus", 0, 250, {250, 150, 50}}, Case{"a bonus for two kills", 3, 250, {250, 250, 250}},
                             Case{"after them, half is lost", 2, 250, {250, 250, 125}}, Case{"too weak", 0, 60, {60, 0, 0}}}) {
        // Both ways of travelling have to share out the damage alike, so each case runs once with
        // either.
        for (const bool isInstant : {true, false}) {
            // Clears away the victims of the round before, who would otherwise stand in the same
            // places and take part of the shot.
            World::Reset();
            std::vector<AIBrain*> victims;
            for (const float distance : {10.f, 20.f, 30.f})
                victims.push_back(&MakeVictim({0, 0, distance}));
            const auto shell = Fire(MakeWeapon(With([&](ProjectileTraits& traits) {
                                                   traits.instantHit = isInstant;
                                                   traits.potentialMultiKills = each.potentialMultiKills;
                                               }),
                                               each.damage));
            // An instant shell is already over here, while the other has not moved far enough to
            // be done.
            EXPECT_EQ(shell->IsActive(), !isInstant);
            // 60 frames of 0.02 s are 1.2 s, more than the lifetime of 1 s, so even a shell that
            // passed everybody must have ended.
            for (int i = 0; i < 60; ++i)
                World::Frame(0.02f);
            EXPECT_FALSE(shell->IsActive());
            std::array<float, 3> taken{};
            for (int i = 0; i < 3; ++i)
                taken[i] = Action(*victims[i]).taken;
            EXPECT_EQ(taken, each.taken) << each.what << (isInstant ? " at once" : " in flight");
        }
    }
}

TEST_F(ShotTest, OnlySomePelletsHurtTheSameVictim)
{
    // With 1000 health the victim outlives all the pellets, so none of them is wasted on the dead.
    AIBrain& victim = MakeVictim({0, 0, 5}, 1000);
    Fire(MakeWeapon(With([](ProjectileTraits& traits) {
                        traits.instantHit = true;
                        traits.blastCount = 8;
                        traits.blastDamageCount = 3;
                    }),
                    90));
    // The 90 damage is split among the three pellets that count, 30 each. The other five still
    // hit, but do only 1 each, which makes 95.
    EXPECT_EQ(Action(victim).taken, 3 * 30 + 5);
    EXPECT_EQ(victim.health->numHitsOnNewShell, 0) << "All of them are one shot.";
}

TEST_F(ShotTest, IsOverWhenAStepFails)
{
    const LogCapture log;
    MakeWall(10);
    // Throws from within the step in which the bullet meets the wall, after about 0.1 s of flight.
    MatchServices::conditionHit->Add(Bind([](RCHit&) { throw std::runtime_error("a listener's fault"); }));
    const auto shell = Fire(MakeWeapon(bullet));
    // These 0.2 s take the bullet beyond the wall at 10 but are far less than its lifetime, so
    // running out of time can't be what ended it.
    for (int i = 0; i < 10; ++i)
        World::Frame(0.02f);
    EXPECT_FALSE(shell->IsActive()) << "It would fly on for ever.";
}

TEST_F(ShotTest, StopsAtWallsAndTargets)
{
    const Vector3 behind{0, 0, 20};
    struct Case {
        const char* what;
        Layers layer;
        WeaponOwner owner;
        int flags;
        // Whether the victim behind the obstacle gets hurt, not the obstacle itself.
        bool hits;
    };
    // The wall stands at 10 and the victim at 20. SceneryNonBlocking opens the Default layer to
    // bullets but not VehicleCollision. The last case has nothing solid in its way, yet must do no
    // harm because of its flag.
    for (const Case& each :
         {Case{"a wall", Layers::Default, WeaponOwner::Player, 0, false}, Case{"glass", Layers::Water, WeaponOwner::Player, 0, true},
          Case{"a wall that doesn't matter", Layers::Default, WeaponOwner::Player, ProjectileCore::SceneryNonBlocking, true},
          Case{"a vehicle", Layers::VehicleCollision, WeaponOwner::Player, ProjectileCore::SceneryNonBlocking, false},
          Case{"a shot that misses", Layers::Water, WeaponOwner::Enemy, ProjectileCore::MissShot, false}}) {
        World::Reset();
        const AIBrain& victim = MakeVictim(behind);
        MakeWall(10, each.layer);
        WeaponController& weapon = MakeWeapon(bullet, 50, each.owner);
        weapon.SetProjectileFlags(each.flags);
        const auto shell = Fire(weapon, behind);
        // Taken while the shell is fresh, so that the bullet's last position can be read after the
        // flight.
        const auto core = shell->GetProjectileCore(0);
        for (int i = 0; i < 60; ++i)
            World::Frame(0.02f);
        EXPECT_EQ(Action(victim).taken > 0, each.hits) << each.what;
        // A missing shot ends exactly at the point it was aimed at, even though the victim stands
        // there.
        if (each.flags == ProjectileCore::MissShot)
            EXPECT_EQ(core->state.pos, behind);
    }
}

TEST_F(ShotTest, EnemiesHitWhomTheyAimAt)
{
    SceneObject& figure = SceneObject::Create("player");
    // The figure gets a controller but no collider, so no ray can find it; the hit has to come
    // from the weapon's target character.
    figure.AddComponent<CharController>();
    figure.GetTransform().SetPosition({0, 0, 20});
    AIBrain& brain = MakeBrain("sethealth testtarget", figure);
    brain.hasHitAction = true;
    World::Frame(0.001f);
    WeaponController& weapon = MakeWeapon(bullet, 30, WeaponOwner::Enemy);
    weapon.SetTargetChar(brain.OwnerChar(), false);
    Fire(weapon, {0, 0, 20});
    // After 0.1 s the bullet has gone 10 of the 20 units, so damage now would be too early. Three
    // more such frames take it well past the target.
    World::Frame(0.1f);
    EXPECT_EQ(Action(brain).taken, 0);
    for (int i = 0; i < 3; ++i)
        World::Frame(0.1f);
    EXPECT_EQ(Action(brain).taken, 30) << "It has no collider.";
}

TEST_F(ShotTest, ArmourAndBuffsChangeDamage)
{
    BuffManager& buffs = *BuffManager::Instance();
    // Gives every hit the same tag, so that the plain walls and victims of this test count as
    // armoured.
    MatchServices::conditionHit->Add(Bind([](RCHit& hit) { hit.collisionTag = 64 | 4; }));
    buffs.SetBuffList({{.friendlyID = "pierce", .modifyStats = {"ArmourPiercing"}, .defaultValues = {1}, .effects = {"[0]"}},
                       {.friendlyID = "half", .modifyStats = {"ArmourDamagePercent"}, .defaultValues = {50}, .effects = {"[0]"}},
                       {.friendlyID = "critical", .modifyStats = {"CriticalHit"}, .defaultValues = {1}, .effects = {"[0]"}}});
    WeaponController& weapon = MakeWeapon(With([](ProjectileTraits& traits) { traits.instantHit = true; }), 40);
    const float critical = MetaConstsManager::metaConsts->criticalHitScale;
    // Of 40 damage the armour lets 1 through in the first row; piercing restores all 40, and 50
    // percent makes 20. The critical scale multiplies the last two, but a hit that was cut down to
    // 1 stays 1.
    for (const auto& [buff, damage] : std::initializer_list<std::pair<const char*, float>>{{"", 1}, {"pierce", 40}, {"half", 20}}) {
        for (const bool isCritical : {false, true}) {
            AIBrain& victim = MakeVictim({0, 0, 5}, 1000);
            // Buffs outlive the round, so without this the earlier ones would add to the one under
            // test.
            buffs.ClearEquippedBuffs();
            buffs.EquipBuff(buff, {.sourceType = EquippedBuff::perk});
            if (isCritical)
                buffs.EquipBuff("critical", {.sourceType = EquippedBuff::perk});
            // The weapon has to take up the changed buffs before it fires, since it is the same
            // weapon in every round.
            weapon.ProcessBuffs();
            Fire(weapon);
            EXPECT_EQ(Action(victim).taken, damage * (isCritical && damage > 1 ? critical : 1)) << buff;
            // The next victim is put in the same place, and must not share the shot with this one.
            World::DestroyImmediate(&victim.GetSceneObject());
        }
    }
}

TEST_F(ShotTest, ExplodesAsItWasFired)
{
    BuffManager& buffs = *BuffManager::Instance();
    buffs.SetBuffList({{.friendlyID = "boom", .modifyStats = {"EventExplosiveRound"}, .defaultValues = {1}, .effects = {"[0]"}}});
    buffs.EquipBuff("boom", {.sourceType = EquippedBuff::perk});
    MakeWall(20);
    // The wall is hit at x = 0, so the victims are 4.9 and 5.1 away from the blast. With a reach
    // of 5 the nearer is just inside: 1 - 4.9 / 5 = 0.02, the normalised distance expected below.
    // The damage doesn't fade with it, and stays at 80.
    const AIBrain& near = MakeVictim({4.9f, 0, 20}, 1000);
    const AIBrain& far = MakeVictim({-5.1f, 0, 20}, 1000);
    WeaponController& weapon = MakeWeapon(bullet, 80);
    weapon.ProcessBuffs();
    Fire(weapon);
    RCHit aimedAt;
    // The real bullet needs 0.2 s to the wall and is still on its way. This test shot must neither
    // use it up nor change how it ends.
    EXPECT_TRUE(weapon.TestFire({}, Vector3::forward, aimedAt)) << "He aims at his next target, for which there is no such round.";
    EXPECT_NEAR(aimedAt.distance, 20, 1e-3);
    for (int i = 0; i < 30; ++i)
        World::Frame(0.02f);
    EXPECT_EQ(Action(near).taken, 80);
    EXPECT_NEAR(Action(near).lastHit->normalisedSplashDist, 0.02f, 1e-3);
    EXPECT_EQ(Action(near).lastHit->damageType, DamageType::Splash);
    EXPECT_EQ(Action(far).taken, 0);
}

TEST_F(ShotTest, ThingsThatBreakTakeTheirShare)
{
    const Collider& front = MakeWall(5);
    auto& crate = front.GetSceneObject().AddComponent<Crate>();
    front.GetSceneObject().AddComponent<DestructionCollider>();
    const AIBrain& victim = MakeVictim({0, 0, 10}, 1000);
    WeaponController& weapon = MakeWeapon(With([](ProjectileTraits& traits) { traits.instantHit = true; }), 100);
    Fire(weapon);
    // The crate takes all 100 and goes from 30 to -70, but the shot loses only the 30 that the
    // crate had. So 70 reach the victim.
    EXPECT_EQ(crate.health, -70);
    EXPECT_EQ(Action(victim).taken, 70);
    // What can't be shot through stops the rest, whatever its health, so the victim's total stays
    // the same.
    crate.isThin = false;
    Fire(weapon);
    EXPECT_EQ(Action(victim).taken, 70);
}

TEST_F(ShotTest, PelletsSpreadAsTheyShould)
{
    struct Case {
        int mode, count;
        std::vector<std::pair<float, float>> tilts; ///< the least and the most, in degrees
    };
    // How far, in degrees, a pellet may stray from its ring.
    constexpr float jitter = 0.27f;
    const std::pair<float, float> none{0, 0.01f}, outer{10 - jitter, 10 + jitter}, inner{5 - jitter, 5 + jitter}, half{0, 5}, all{0, 10};
    // With a blast angle of 10, mode 2 puts an odd pellet in the centre, half of the others on a
    // ring at 10 and then half at 5. Mode 1 scatters them anywhere up to 10. Mode 0 keeps the
    // first half within 5 and lets the rest go to 10.
    for (const Case& each : {Case{2, 5, {none, outer, outer, inner, inner}}, Case{2, 4, {outer, outer, inner, inner}},
                             Case{2, 3, {none, outer, inner}}, Case{1, 2, {all, all}}, Case{0, 4, {half, half, all, all}}}) {
        const auto shell = ShellManager::Instance()->CreateShell(&MakeWeapon(With([&](ProjectileTraits& traits) {
            traits.blastSpreadMode = each.mode;
            traits.blastCount = each.count;
            traits.blastAngle = 10;
        })),
                                                                 HitTestType::Normal, false);
        for (int i = 0; i < each.count; ++i) {
            // Turning the forward vector and measuring it against itself gives the tilt alone,
            // whatever direction the pellet went around the axis.
            const float tilt = AngleBetween(shell->ApplyBlastRotation(i, {}) * Vector3::forward, Vector3::forward);
            EXPECT_GE(tilt, each.tilts[i].first) << each.mode << ' ' << i;
            EXPECT_LE(tilt, each.tilts[i].second) << each.mode << ' ' << i;
        }
    }
}

TEST_F(ShotTest, TestsForetellTheShot)
{
    BuffManager& buffs = *BuffManager::Instance();
    // Both buffs make the outcome vary, one through its cooldown and one through chance, so a test
    // shot that used up either would change the real shot.
    buffs.SetBuffList(
        {{.friendlyID = "critical", .modifyStats = {"CriticalHit"}, .defaultValues = {1}, .effects = {"[0]"}, .cooldownTime = 0.05f},
         {.friendlyID = "freeze",
          .modifyStats = {"FreezeEnemyWeapon"},
          .defaultValues = {1},
          .conditions = {"Rand<%50"},
          .effects = {"[0]"}}});
    buffs.EquipBuff("critical", {.sourceType = EquippedBuff::perk});
    buffs.EquipBuff("freeze", {.sourceType = EquippedBuff::perk});
    std::vector<AIBrain*> victims;
    for (int i = 0; i < 6; ++i)
        victims.push_back(&MakeVictim({static_cast<float>(i % 3) - 1, 0, 10.f + i}, 150));
    WeaponController& weapon = MakeWeapon(With([](ProjectileTraits& traits) {
                                              traits.instantHit = true;
                                              traits.blastCount = 6;
                                              traits.blastDamageCount = 2;
                                              traits.blastAngle = 8;
                                          }),
                                          80);
    int kills = 0;
    for (int i = 0; i < 1000; ++i) {
        for (AIBrain* victim : victims) {
            // Each round starts with healthy victims and empty counts, so the comparisons below
            // concern this round alone.
            victim->ResetHealth();
            Action(*victim).tested = Action(*victim).taken = 0;
        }
        // One seed serves both the test and the shot after it. The test must leave the random
        // state such that the shot draws the same spread and the same chances.
        WeaponController::ForceRandomSeed(true, i);
        RCHit anyHit, killingHit;
        MissionCriteriaUpdate expected;
        std::vector<MissionCriteria::Entry> entries;
        const Vector3 target{0, 0, 10};
        const bool kill = weapon.TestFireMissionCriteria({}, target, anyHit, killingHit, expected, entries);
        for (const AIBrain* victim : victims)
            ASSERT_FALSE(victim->IsDead()) << "It was only a test.";
        const auto shell = Fire(weapon, target);
        ASSERT_EQ(kill, std::ranges::any_of(victims, [](const AIBrain* victim) { return victim->IsDead(); })) << i;
        ASSERT_EQ(expected.brainsKilled.size(), shell->GetCriteriaUpdate().brainsKilled.size()) << i;
        // Compares damage victim by victim, as equal numbers of kills could still hide pellets
        // that went elsewhere.
        for (const AIBrain* victim : victims)
            ASSERT_EQ(Action(*victim).tested, Action(*victim).taken) << i;
        kills += kill;
        // At 0.02 s a round, the cooldown of 0.05 s spans several rounds, so they fall both within
        // it and after it.
        World::Frame(0.02f);
    }
    // The forced seed is static and would otherwise go on into the tests that follow.
    WeaponController::ForceRandomSeed(false, 0);
    // Both kills and failures must be common among the 1000 rounds, or the equality above would
    // prove little.
    EXPECT_GT(kills, 100);
    EXPECT_LT(kills, 900) << "Nothing else was compared.";
}

TEST_F(ShotTest, ShotsKeepWhatOthersHoldOfThem)
{
    AIBrain& victim = MakeVictim({0, 0, 5}, 1000);
    WeaponController& weapon = MakeWeapon(With([](ProjectileTraits& traits) { traits.instantHit = true; }), 10);
    const int first = Fire(weapon)->id;
    const std::shared_ptr<HitInfo> hit = Action(victim).lastHit;
    // Drops the record's own reference, so that only the local one still holds the hit.
    Action(victim).lastHit = nullptr;
    // Shells are used again once they are free. These shots go upwards, past the victim, and would
    // take over the first shell if the hit didn't keep it.
    for (int i = 0; i < 5; ++i)
        Fire(weapon, {0, 50, 0});
    EXPECT_EQ(hit->attackingProjCore->shell.lock()->id, first) << "It tells the mission what became of this shot.";
    EXPECT_EQ(hit->attackingProjCore->initialState.dir, Vector3::forward);
    EXPECT_TRUE(hit->AttackerIsPlayer());
    EXPECT_GT(weapon.lastFiredShell->id, first);
}

TEST_F(ShotTest, WeaponsWithoutBulletsHarmNobody)
{
    WeaponController& weapon = MakeWeapon(bullet);
    // The weapon remains but has no stats, so the shell finds nothing to launch and must end
    // within Fire.
    weapon.SetWeaponStats(nullptr);
    const auto shell = ShellManager::Instance()->CreateShell(&weapon, HitTestType::Normal, false);
    shell->Fire({});
    EXPECT_FALSE(shell->IsActive()) << "It is free for others.";
}

TEST_F(ShotTest, DamageComesWithoutABullet)
{
    AIBrain& victim = MakeVictim({});
    // There is no weapon behind this shell, so DummyInit has to give it an owner before any hit is
    // made; the hit below carries that name.
    const auto shell = ShellManager::Instance()->CreateShell(nullptr, HitTestType::Normal, true);
    shell->DummyInit("script");
    shell->HitInfoExecute(DamageType::Splash, 25, nullptr, [&](HitInfo& hit) {
        EXPECT_TRUE(hit.IsExplosiveHit());
        EXPECT_EQ(hit.attackingProjCore->ownerID, "script");
        victim.HitBrain(hit);
    });
    // A frame must not end such a shell: it belongs to its user until DummyRelease.
    World::Frame(0.02f);
    EXPECT_TRUE(shell->IsActive());
    shell->DummyRelease();
    EXPECT_FALSE(shell->IsActive());
    EXPECT_EQ(victim.GetHealth(), 75);
    victim.KillMe();
    EXPECT_TRUE(victim.IsDead());
}
