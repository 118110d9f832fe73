/*
 * Checks what a hit does to its victim's health and defence, which hits count as kills, and that a
 * test shot changes nothing while it foretells the real one. Some tests hand a HitInfo straight to
 * HitBrain, which writes the final damage back into it. Others send a bullet through Fire or
 * TestFireMissionCriteria and read the kills from the criteria update, so whatever that bullet is
 * to strike needs a collider on the CharHitZone layer. A victim has to be set up and then live
 * through a frame before it can be hurt, which is why the helpers end with a short World::Frame.
 */
#include "ai/hits/AIAction_Hit.h"

#include "ai/hits/AIAction_Destructible.h"
#include "cards/buffs/BuffManager.h"
#include "core/Rand.h"
#include "flow/sessions/MissionCriteria.h"
#include "missions/play/MissionCriteriaUpdate.h"
#include "tests/support/DescribeValue.h"
#include "tests/support/ShotTest.h"
#include "world/characters/CharController.h"

namespace
{

constexpr int head = 8, body = 2;

class HitTest : public ShotTest
{
protected:
    // No shell is involved, so such a hit reaches just the brain it is given to and no mission
    // criteria. It strikes the body unless the caller changes the tag afterwards.
    static std::shared_ptr<HitInfo> MakeHit(float damage, WeaponController* weapon = nullptr)
    {
        auto hit = std::make_shared<HitInfo>();
        hit->damage = damage;
        hit->attackingWeapon = weapon;
        hit->drcCollisionTag = body;
        return hit;
    }
    // The frame comes after PostCharacterSetup because a brain that has just been set up takes no
    // harm yet. Health is set last, so that it replaces what the setup chose; zero or less keeps
    // the setup's own value.
    static AIBrain& MakeVictim(std::string_view behaviour, float health = 100)
    {
        AIBrain& brain = MakeBrain(fmt::format("addcomponent_charcontroller brain sethealth {}", behaviour));
        brain.PostCharacterSetup();
        World::Frame(0.001f);
        if (health > 0)
            brain.SetFullHealth(health, health);
        return brain;
    }
    /// A row of them, two metres apart.
    static std::vector<AIBrain*> MakeBarrels(int count)
    {
        std::vector<AIBrain*> barrels;
        for (int i = 0; i < count; ++i) {
            SceneObject& object = SceneObject::Create("barrel");
            object.SetLayer(static_cast<int>(Layers::CharHitZone));
            // Barrel i stands at z = 10 + 2i, the last of a hundred at 208. With a splash radius
            // of 3 an explosion reaches the neighbours at 2 metres but not the next ones at 4, so
            // the row can only go off as a chain.
            object.GetTransform().SetPosition({0, 0, 10 + 2 * static_cast<float>(i)});
            object.AddComponent<SphereCollider>();
            barrels.push_back(&MakeBrain("brain:isEnemy=false destructible:splashRadius=3:splashDamage=10", object));
            barrels.back()->PostCharacterSetup();
        }
        World::Frame(0.001f);
        return barrels;
    }
};

const ProjectileTraits bullet{.instantHit = true, .bulletSpeed = 100, .bulletLifetime = 1, .blastCount = 1, .blastDamageCount = 1};

} // namespace

TEST_F(HitTest, VictimsSufferInTheirOwnWays)
{
    struct Case {
        const char* what;
        const char* behaviour;
        const char* weaponType;
        float damage;
        int part;
        float defence;
        // The damage left is what HitBrain leaves in the hit: multipliers show in it, while the
        // part that defence soaks up isn't taken off.
        float damageLeft, defenceLeft, healthLeft; ///< of 100
        // Does nothing by default, so that only rows with a special hit have to name a change.
        void (*change)(HitInfo& hit) = [](HitInfo&) {};
    };
    // Defence is used up before health. The head: 30 doubled is 60, defence 20 takes its share,
    // and the other 40 leave a health of 60. The body: defence 40 takes all 30 and keeps 10. The
    // sponge multiplies by weapon and part, 5 to 25 for the rifle and 2 to 21 for the shotgun at
    // its head, but leaves the damage of a weapon it doesn't know alone. The boss rejects the hit
    // without changing its damage, so 30 remains there although he loses nothing.
    const Case cases[] = {
        {"a head", "hit:headshotMultiplier=2", "rifle", 30, head, 20, 60, 0, 60},
        {"a body", "hit:headshotMultiplier=2", "rifle", 30, body, 40, 30, 10, 100},
        {"a friend", "brain:isEnemy=false hit", "rifle", 30, body, 0, 30, 0, 70},
        {"a friend whom the weapon spares", "brain:isEnemy=false hit", "rifle", 30, body, 0, 0, 0, 100,
         [](HitInfo& hit) { hit.aff = false; }},
        {"a friend whom a perk spares", "brain:isEnemy=false hit", "rifle", 30, body, 0, 0, 0, 100,
         [](HitInfo& hit) { hit.hitModifier.noFriendlyFire = true; }},
        {"an enemy whom neither spares", "hit", "rifle", 30, body, 0, 30, 0, 70,
         [](HitInfo& hit) { hit.hitModifier.noFriendlyFire = !(hit.aff = false); }},
        {"a sponge", "hitsponge", "rifle", 5, body, 0, 25, 0, 75},
        {"its head", "hitsponge", "shotgun", 2, head, 0, 21, 0, 79},
        {"a sponge against an unknown weapon", "hitsponge", "bow", 10, head, 0, 10, 0, 90},
        {"a civilian", "civilianhit", "rifle", 30, head, 0, 1, 0, 99},
        {"a boss behind his shell", "hitvulnerable:rejectIfNotVulnerable=true", "rifle", 30, head, 0, 30, 0, 100},
        {"a zombie's head", "zombiehit", "rifle", 10, head, 0, 50, 0, 50},
    };
    for (const Case& each : cases) {
        World::Reset();
        WeaponController& weapon = MakeWeapon(bullet);
        weapon.weaponType = each.weaponType;
        // The shooter is on the side that isn't the enemy's, which makes the victims with
        // isEnemy=false his friends and the others his foes.
        MakeBrain("brain:isEnemy=false", weapon.GetSceneObject()).weaponOwnerType = WeaponOwner::Player;
        AIBrain& victim = MakeVictim(each.behaviour);
        victim.SetDefence(each.defence);
        const auto hit = MakeHit(each.damage, &weapon);
        hit->drcCollisionTag = each.part;
        // Comes after the tag is set and before the hit lands, so a row may overrule anything
        // prepared above. The row of the enemy clears aff and sets noFriendlyFire in one
        // expression, to show that neither protects a foe.
        each.change(*hit);
        victim.HitBrain(*hit);
        EXPECT_FLOAT_EQ(hit->damage, each.damageLeft) << each.what;
        EXPECT_FLOAT_EQ(victim.Defence(), each.defenceLeft) << each.what;
        EXPECT_FLOAT_EQ(victim.GetHealth(), each.healthLeft) << each.what;
    }
}

TEST_F(HitTest, AShotThatABossRejectsCountsNoKill)
{
    AIBrain& boss = MakeVictim("hitvulnerable:rejectIfNotVulnerable=true");
    boss.GetSceneObject().SetLayer(static_cast<int>(Layers::CharHitZone));
    boss.GetTransform().SetPosition({0, 0, 10});
    boss.GetSceneObject().AddComponent<SphereCollider>();
    // The frame inside MakeVictim ran before the boss had his layer, place and collider, so
    // another one has to pass before he is shot at.
    World::Frame(0.001f);
    // 500 would kill a health of 100 five times over, so an empty list of kills can only come from
    // the rejection.
    WeaponController& weapon = MakeWeapon(bullet, 500);
    RCHit anyHit, killingHit;
    MissionCriteriaUpdate expected;
    std::vector<MissionCriteria::Entry> entries;
    weapon.TestFireMissionCriteria({}, {0, 0, 10}, anyHit, killingHit, expected, entries);
    EXPECT_TRUE(expected.brainsKilled.empty());
    const auto shell = Fire(weapon, {0, 0, 10});
    // The shot still counts as a hit, though it kills nobody.
    EXPECT_EQ(shell->GetCriteriaUpdate().numHits, 1);
    EXPECT_TRUE(shell->GetCriteriaUpdate().brainsKilled.empty());
    EXPECT_EQ(boss.GetHealth(), 100);
}

TEST_F(HitTest, AShotCountsAKillOnlyIfSomebodyDies)
{
    // The bullet does 120. Without defence that exceeds the health of 100; with a defence of 50
    // only 70 get through and 30 health remain. The decoy falls like the first figure but isn't
    // counted, so falling and counting are checked apart.
    const struct {
        const char* behaviour;
        float defence;
        bool isNew; ///< and can't be hit yet
        bool falls;
        std::size_t kills;
    } cases[] = {{"hit", 0, false, true, 1}, {"hit", 50, false, false, 0}, {"hit", 0, true, false, 0}, {"hit_decoy", 0, false, true, 0}};
    for (const auto& [behaviour, defence, isNew, falls, kills] : cases) {
        SCOPED_TRACE(fmt::format("{}, defence {}, new {}", behaviour, defence, isNew));
        SceneObject& figure = SceneObject::Create("figure");
        figure.SetLayer(static_cast<int>(Layers::CharHitZone));
        figure.GetTransform().SetPosition({0, 0, 10});
        figure.AddComponent<SphereCollider>();
        SceneObject::Create("Head", &figure.GetTransform());
        AIBrain& brain = MakeBrain(fmt::format("addcomponent_charcontroller brain sethealth {}", behaviour), figure);
        World::Frame(0.01f);
        // Setting the brain up after the frame leaves no frame between the setup and the shot,
        // which is what makes the figure new.
        if (isNew)
            brain.PostCharacterSetup();
        brain.SetFullHealth(100, 100);
        brain.SetDefence(defence);
        const auto shell = Fire(MakeWeapon(bullet, 120), {0, 0, 10});
        EXPECT_EQ(brain.IsDead(), falls);
        EXPECT_EQ(shell->GetCriteriaUpdate().brainsKilled.size(), kills);
        // All figures stand in the same place, so one that stayed would catch the bullet meant for
        // the next.
        World::DestroyImmediate(&figure);
    }
}

// Whoever adds state to an action that a hit changes has to leave it alone when hitTestType is
// KillShotTest; this test compares all the reflected fields before and after.
TEST_F(HitTest, ATestHitLeavesNoTrace)
{
    WeaponController& rifle = MakeWeapon(bullet);
    rifle.weaponType = "rifle";
    for (const char* behaviour : {"hit", "hitsponge", "civilianhit:nexthitAllowedTime=0.001:rejectDelay=100", "hitvulnerable",
                                  "zombiehit dissolvehit", "civiliantoalien", "destructible:splashRadius=3:splashDamage=10", "gatbot",
                                  "hit enemysuicidebomber:alwaysExplode=true:splashRadius=3:splashDamage=10"}) {
        // With no health left the victim is tested too, because a test hit on the dead mustn't
        // change them either.
        for (const float health : {100.f, 0.f}) {
            AIBrain& victim = MakeVictim(behaviour);
            World::Frame(0.1f);
            victim.SetHealth(health);
            // Goes through the fields by reflection, so a field added to an action later is
            // covered without touching this test, provided it is reflected.
            const auto describe = [&] {
                std::string text = fmt::format("{} {}\n", victim.GetHealth(), victim.Defence());
                victim.ForEachAction([&](AIAction& action) {
                    for (const reflect::Field* field : action.GetType().AllFields())
                        text += fmt::format("{}: {}\n", field->name, DescribeValue(*field->type, field->In(&action)));
                });
                return text;
            };
            const std::string before = describe();
            // Draws from a temporary generator that starts at the global state. If the same draw
            // gives the same number afterwards, no test hit has taken a random number from the
            // game.
            const std::uint32_t draw = Rand::RandClass(Rand::GetRandState()).Random32();
            // Three hits of 1000 against a health of 100: an effect that builds up, or that shows
            // only after the first hit, would be noticed.
            for (int i = 0; i < 3; ++i) {
                const auto hit = MakeHit(1000, &rifle);
                hit->hitTestType = HitTestType::KillShotTest;
                hit->drcCollisionTag = head;
                if (victim.CanHitBrain(*hit))
                    victim.HitBrain(*hit);
            }
            EXPECT_EQ(describe(), before) << behaviour;
            EXPECT_EQ(Rand::RandClass(Rand::GetRandState()).Random32(), draw) << behaviour;
            // Goes beyond comparing fields: a living victim must still accept a hit after the
            // tests, which it wouldn't if one of them had started a delay such as the civilian's.
            if (health > 0) {
                const auto hit = MakeHit(1000, &rifle);
                EXPECT_TRUE(victim.CanHitBrain(*hit)) << behaviour;
            }
        }
    }
}

TEST_F(HitTest, TheWoundedBleedOn)
{
    BuffManager& buffs = *BuffManager::Instance();
    // With 0.5 about half of a hit's damage follows as bleeding: the hit of 40 takes health to 60
    // at once, and the wound then takes 19 more, down to 41.
    buffs.SetBuffList({{.friendlyID = "bleed", .modifyStats = {"EnemyTimedDamage"}, .defaultValues = {0.5f}, .effects = {"#[0]"}}});
    buffs.EquipBuff("bleed", {.sourceType = EquippedBuff::perk});
    WeaponController& weapon = MakeWeapon(bullet);
    AIBrain& victim = MakeVictim("hit");
    victim.HitBrain(*MakeHit(40, &weapon));
    EXPECT_EQ(victim.GetHealth(), 60);
    const auto run = [](float seconds) {
        for (float time = 0; time < seconds; time += 0.05f)
            World::Frame(0.05f);
    };
    // The odd length keeps clear of a multiple of the 0.05 step, so that rounding in the sum can't
    // decide the number of frames.
    run(1.02f);
    EXPECT_NEAR(victim.GetHealth(), 56, 1) << "One point every quarter of a second.";
    run(10);
    EXPECT_NEAR(victim.GetHealth(), 41, 0.01f);

    // The hit leaves one point, so the first point of bleeding is enough to kill.
    victim.SetHealth(21);
    victim.HitBrain(*MakeHit(20, &weapon));
    run(1);
    EXPECT_TRUE(victim.IsDead());
    AIBrain& other = MakeVictim("hit");
    other.HitBrain(*MakeHit(40, &weapon));
    other.SetAIActions("hit"); // Its wound heals with that.
    run(1);
    // The first victim had lost about four points after as long a time.
    EXPECT_EQ(other.GetHealth(), 60);
}

TEST_F(HitTest, BarrelsSetOffEachOtherAndTheTestForetellsIt)
{
    // Long enough to show that the chain isn't cut short at some depth, neither in the test nor in
    // the real shot.
    constexpr int count = 100;
    const auto barrels = MakeBarrels(count);
    AIBrain& guard = MakeVictim("hit", 25);
    // The barrels at z = 58, 60 and 62 are 2.83, 2 and 2.83 metres away, within their radius of 3;
    // the next ones are 4.47 away. Three splashes of 10 exceed the guard's 25, while two would
    // leave him 5, so the test shot has to add up the damage of separate explosions to foresee his
    // death.
    guard.GetTransform().SetPosition({2, 0, 60});
    WeaponController& weapon = MakeWeapon(bullet);
    const auto countDead = [&] { return std::ranges::count_if(barrels, &AIBrain::IsDead); };

    RCHit anyHit, killingHit;
    MissionCriteriaUpdate expected;
    std::vector<MissionCriteria::Entry> entries;
    weapon.TestFireMissionCriteria({}, {0, 0, 10}, anyHit, killingHit, expected, entries);
    // The whole chain was worked out without hurting anybody.
    EXPECT_EQ(countDead(), 0);
    EXPECT_EQ(guard.GetHealth(), 25);
    EXPECT_EQ(expected.brainsKilled.size(), count + 1) << "The guard stands between three of them.";

    const auto shell = Fire(weapon, {0, 0, 10});
    EXPECT_EQ(countDead(), count);
    EXPECT_TRUE(guard.IsDead());
    EXPECT_EQ(shell->GetCriteriaUpdate().brainsKilled.size(), count + 1);
}
