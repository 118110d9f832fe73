// Shields, who carries them, and what becomes of both.
#include "ai/hits/ShieldDestruction.h"

#include "ai/combat/AIAction_AimAndFireShield.h"
#include "ai/hits/AIAction_EnergyShield.h"
#include "cards/buffs/BuffManager.h"
#include "engine/physics/Rigidbody.h"
#include "tests/ai/combat/CombatTest.h"
#include "tests/world/characters/SampleFigures.h"
#include "world/characters/EnemyManager.h"
#include "world/characters/animation/AnimationConstants.h"
#include "world/weapons/DestructionCollider.h"

namespace
{

// Shots are fired along the z axis, so a shield at 5 metres stands in front of whoever is placed
// at 10.
class ShieldTest : public ShotTest
{
protected:
    /// Two metres wide, at that distance.
    static ShieldDestruction& MakeShield(float distance, float health, AIBrain* owner = nullptr, float delay = 0)
    {
        SceneObject& object = SceneObject::Create("shield");
        object.SetLayer(static_cast<int>(Layers::ShieldCollision));
        object.GetTransform().SetPosition({0, 0, distance});
        object.AddComponent<BoxCollider>();
        object.AddComponent<DestructionCollider>();
        auto& shield = object.AddComponent<ShieldDestruction>();
        // Comes once the layer and both colliders are in place. The owner may be null for a shield
        // that belongs to nobody, and the delay puts off its breaking. The frame afterwards lets
        // it settle before the first shot.
        shield.InitialiseShield(health, owner, nullptr, delay);
        World::Frame(0.001f);
        return shield;
    }
    static WeaponController& MakeRifle(float damage)
    {
        return MakeWeapon({.instantHit = true, .bulletSpeed = 100, .bulletLifetime = 1, .blastCount = 1, .blastDamageCount = 1}, damage);
    }
};

} // namespace

TEST_F(ShieldTest, StopsShotsUntilItBreaksAndAgainOnceItIsSwitchedOn)
{
    WeaponController& rifle = MakeRifle(40);
    ShieldDestruction& shield = MakeShield(5, 100);
    const AIBrain& behind = MakeVictim({0, 0, 10}, 1000);
    // Each shot does 40. The third meets a shield with 20 left and breaks it, but the other 20 are
    // lost instead of hurting the man behind; only the fourth gets through and takes him from 1000
    // to 960.
    const struct {
        float shield, behind;
    } shots[] = {{60, 1000}, {20, 1000}, {0, 1000}, {0, 960}};
    for (const auto& after : shots) {
        Fire(rifle);
        EXPECT_EQ(shield.health, after.shield);
        EXPECT_EQ(behind.GetHealth(), after.behind);
    }
    // Switching on restores the full 100, of which the next shot leaves 60.
    shield.PlayTimelineIntro();
    Fire(rifle);
    EXPECT_EQ(shield.health, 60);
    shield.PlayTimelineOutro();
    Fire(rifle);
    // The shield still had 60 but was switched off, so the shot passed: 960 less 40. It also shows
    // that the shot before it had been stopped.
    EXPECT_EQ(behind.GetHealth(), 920);
}

TEST_F(ShieldTest, LuckyShotsPassAndDestroyIt)
{
    BuffManager& buffs = *BuffManager::Instance();
    // A value of 1 makes the lucky shot certain, so the test doesn't depend on chance.
    buffs.SetBuffList({{.friendlyID = "pierce", .modifyStats = {"PenetrateShield"}, .defaultValues = {1}, .effects = {"#[0]"}}});
    buffs.EquipBuff("pierce", {.sourceType = EquippedBuff::perk});
    const ShieldDestruction& shield = MakeShield(5, 500);
    const AIBrain& behind = MakeVictim({0, 0, 10});
    Fire(MakeRifle(40));
    // One shot of 40 ends a shield of 500, and the man behind still takes the full 40.
    EXPECT_EQ(shield.health, 0);
    EXPECT_NEAR(behind.GetHealth(), 60, 0.01f);
}

TEST_F(ShieldTest, TakesItsOwnerAndHisBombWithIt)
{
    // The near man is 2 metres from the owner, within the splash radius of 4, and the shield hangs
    // a metre in front of the owner.
    const auto make = [](const char* actions, Vector3 place) -> AIBrain& {
        AIBrain& brain = MakeBrain(fmt::format("addcomponent_charcontroller brain sethealth {}", actions));
        brain.GetTransform().SetPosition(place);
        return brain;
    };
    AIBrain& owner = make("hit enemysuicidebomber:splashRadius=4:splashDamage=60:alwaysExplode=true", {0, 0, 6});
    const AIBrain& near = make("hit", {0, 0, 8});
    ShieldDestruction& shield = MakeShield(5, 100, &owner, 0.2f);
    // Makes any hit fatal to the shield and through it to the owner, so a shot of 1 is enough
    // against 100.
    shield.killOwnerOnHit = shield.oneHitKill = true;
    Fire(MakeRifle(1));
    // The bomb goes off at the moment of the hit, 100 less 60, while the owner lives on until the
    // delay of 0.2 seconds has passed.
    EXPECT_EQ(near.GetHealth(), 40);
    EXPECT_FALSE(owner.IsDead()) << "The shield breaks a moment later.";
    // These 0.4 seconds are twice the delay.
    for (int i = 0; i < 20; ++i)
        World::Frame(0.02f);
    EXPECT_TRUE(owner.IsDead());
    // The owner's death mustn't set off his bomb again; a second blast of 60 would have killed the
    // near man.
    EXPECT_EQ(near.GetHealth(), 40);
}

TEST_F(ShieldTest, SparesThePlayerAsLongAsItLasts)
{
    AIBrain& player = MakeBrain("addcomponent_playercontroller brain:isEnemy=false sethealth player");
    const float full = player.GetHealth();
    ShieldDestruction& shield = MakeShield(5, 50, &player);
    // Without this the shield would merely stand there; as a prop of the player it takes the hits
    // that are given to his brain.
    player.RegisterPropObject(shield.GetSceneObject());
    // Returns the damage that is left in the hit, which is 0 if the shield took it.
    const auto hit = [&](HitTestType test) {
        const auto shot = std::make_shared<HitInfo>();
        shot->damage = 30;
        shot->hitTestType = test;
        player.HitBrain(*shot);
        return shot->damage;
    };
    // A test hit is absorbed like a real one but costs the shield nothing.
    EXPECT_EQ(hit(HitTestType::KillShotTest), 0);
    EXPECT_EQ(shield.health, 50);
    // The second hit of 30 finds only 20 left and is still absorbed whole, so the player first
    // suffers from the third.
    for (const float left : {20.f, 0.f}) {
        EXPECT_EQ(hit(HitTestType::Normal), 0);
        EXPECT_EQ(shield.health, left);
        EXPECT_EQ(player.GetHealth(), full);
    }
    hit(HitTestType::Normal);
    EXPECT_EQ(player.GetHealth(), full - 30);
}

namespace
{

/// With the sample's shield.
class ShieldBearerTest : public testing::Test
{
protected:
    ShieldBearerTest() : scenario(MakeScenarioLevel())
    {
        // The figure has to be loaded before anybody is made from it, because loading otherwise
        // takes some frames.
        SampleFigures::Await(*EnemyManager::Instance()->GetEnemyAssetFactory("shield", "")->Load());
        LoadScenario(scenario, R"({"emptyMarkUps": [{"markupID": "Well", "markUpPos": {"x": 10, "z": 16}}]})", {"aaa", "aaa"});
        marker->eqp = "shield";
    }

    /// Alert, with a weapon of six shots.
    AIBrain& MakeBearer(std::string_view actions) const
    {
        // The using declaration makes the helper of the other fixture public here, so this one
        // needn't derive from it.
        struct Fighter : CombatTest {
            using CombatTest::MakeFighter;
        };
        AIBrain& brain = Fighter::MakeFighter({10, 0, 5}, "", 6, marker);
        // Replaces the actions of the fighter, who was made without any, so both setup calls have
        // to follow for the new ones to learn of weapon and character.
        brain.SetAIActions(fmt::format("sethealth {}", actions));
        brain.PostWeaponAdd();
        brain.PostCharacterSetup();
        return brain;
    }

    // Members are initialised in the order of their declaration, so the figures exist before the
    // scenario is made.
    const SampleFigures figures;
    ScenarioManager& scenario;
    const std::shared_ptr<SMk_Spawn> marker = std::make_shared<SMk_Spawn>();
};

} // namespace

TEST_F(ShieldBearerTest, HidesReloadsAndFiresUntilHeLosesTheShield)
{
    AIBrain& brain = MakeBearer("hit aimandfireshield:targetName=Well:shieldInvulnerable=false:hideDelayMax=2");
    ShieldDestruction* shield = brain.GetShield();
    ASSERT_TRUE(shield);
    EXPECT_EQ(shield->GetOwnerBrain(), &brain);
    EXPECT_EQ(shield->health, 100);
    int hidden = 0, fired = 0;
    // Twenty seconds. Hiding must fill more than 200 of the 1200 frames, and twelve shots from
    // clips of six take at least one reload.
    for (int i = 0; i < 1200; ++i) {
        const int before = brain.GetShotsLeft();
        World::Frame(1 / 60.f);
        const bool hides = brain.OwnerAnim()->GetNumber(AnimationConstants::animVAR_AimHide) > 0.5f;
        hidden += hides;
        // Only a falling count is a shot; a reload raises it and is passed over.
        if (brain.GetShotsLeft() < before) {
            ++fired;
            EXPECT_FALSE(hides);
        }
    }
    EXPECT_GT(hidden, 200);
    EXPECT_GE(fired, 12);

    // Fetched while he still holds the shield, because GetShield gives null after his death. The
    // body is kinematic as long as he carries it and is then left to physics.
    auto& body = shield->GetSceneObject().RequireComponent<Rigidbody>();
    EXPECT_TRUE(body.GetIsKinematic());
    brain.KillMe();
    World::Frame(0.02f);
    EXPECT_FALSE(body.GetIsKinematic());
    EXPECT_FALSE(brain.GetShield()) << "It lies there, whoever lives next.";
    for (int i = 0; i < 60; ++i)
        World::Frame(0.02f);
    // Dropped, not flung away: a second later it still lies in his neighbourhood.
    EXPECT_LT(Distance(body.GetPosition(), {10, 0, 5}), 20);
}

TEST_F(ShieldBearerTest, ClipsAreAsLongAsTheTextSays)
{
    AIBrain& brain = MakeBearer("aimandfireshield:targetName=Well:clipMin=3:clipMax=4:reloadOnHide=true");
    // Three comes from clipMin, not from the six shots the weapon was made with.
    EXPECT_EQ(brain.GetShotsLeft(), 3);
    brain.GetWeapon()->EmptyClipAmmo();
    World::Frame(0.02f);
    // The refilled clip has to keep to the text as well.
    EXPECT_EQ(brain.GetShotsLeft(), 3);
}

TEST_F(ShieldBearerTest, EnergyShieldsGoOnAndOffAndEndWithTheirBearer)
{
    AIBrain& brain = MakeWalker({10, 0, 5}, "hit energyshield:shieldHealthOverride=50:yOffset=1", marker);
    auto& action = *brain.FindAction<AIAction_EnergyShield>();
    ShieldDestruction* shield = brain.GetShield();
    ASSERT_TRUE(shield);
    World::Frame(0.02f);
    // With a spine the shield hangs a metre above that bone, so at about 2; without one it hangs a
    // metre above the figure's origin.
    EXPECT_NEAR(shield->GetTransform().GetPosition().y, brain.OwnerChar()->GetAnimBone(AnimBoneID::Spine) ? 2 : 1, 0.5f);
    EXPECT_EQ(shield->health, 50);
    action.SetShieldActive(false);
    EXPECT_FALSE(action.GetShieldActive());
    // Switched off, the shield still exists but lets shots through, so callers have to ask it
    // instead of checking for null.
    EXPECT_TRUE(shield->CanShootThrough(HitTestType::Normal));
    action.SetShieldActive(true);
    EXPECT_TRUE(action.GetShieldActive());
    EXPECT_FALSE(shield->CanShootThrough(HitTestType::Normal));
    brain.KillMe();
    World::Frame(0.02f);
    EXPECT_TRUE(shield->InShutdown());
    // Once the bearer is dead there is nothing left for the action to drop.
    EXPECT_FALSE(action.DropShield());
}
