// Pickups, decoys and bodies.
#include "ai/hits/ArenaPickup.h"
#include "cards/buffs/BuffManager.h"
#include "tests/support/BrainTest.h"
#include "tuning/MetaConsts.h"
#include "world/characters/CharController.h"
#include "world/weapons/HitInfo.h"
#include "world/weapons/WeaponController.h"

namespace
{

// Works on figures with 3 health that have been through setup and spawning, and hits them for 1
// damage at a time.
class ArenaHitTest : public BrainTest
{
protected:
    static AIBrain& MakeFigure(std::string_view behaviour, Vector3 place = {})
    {
        SceneObject& figure = SceneObject::Create("figure");
        figure.GetTransform().SetPosition(place);
        figure.AddComponent<CharController>();
        AIBrain& brain = MakeBrain(behaviour, figure);
        brain.PostCharacterSetup();
        brain.OnSpawned();
        brain.SetFullHealth(3, 3);
        // A brain ignores HitBrain in its first frame, so a very short one is run before the
        // figure is handed out.
        World::Frame(0.001f);
        return brain;
    }
    // Each hit comes from a new weapon, whose owner type says who shot.
    static void Hit(AIBrain& brain, HitTestType type = HitTestType::Normal, WeaponOwner shooter = WeaponOwner::Player)
    {
        auto& weapon = SceneObject::Create("gun").AddComponent<WeaponController>();
        weapon.ownerType = shooter;
        const auto hit = std::make_shared<HitInfo>();
        hit->attackingWeapon = &weapon;
        hit->damage = 1;
        hit->hitTestType = type;
        brain.HitBrain(*hit);
    }
    static void Run(float seconds)
    {
        // Run(0.1f) makes two frames. Over longer times the rounding of the sum may add one, so
        // the tests leave a margin.
        for (float time = 0; time < seconds; time += 0.05f)
            World::Frame(0.05f);
    }
};

} // namespace

TEST_F(ArenaHitTest, PickupsBringWhatTheirWeightsSay)
{
    MetaConstsManager::metaConsts->arenaPickupsWeights = "i=2,f=0,x#9";
    MetaConstsManager::metaConsts->arenaPickupInvulnerabilityTime = 5;
    BuffManager& buffs = *BuffManager::Instance();
    buffs.SetBuffList({{.friendlyID = "buffReduceDamage"}, {.friendlyID = "buffFrenzy"}});
    // Weights are written with "#" here, because "=" already parts a field from its value in a
    // behaviour's text.
    AIBrain& pickup = MakeFigure("arenapickup:pickupWeights=f#3,i#1,c#2#3");
    const Ref<SceneObject> object = &pickup.GetSceneObject();
    // With 3 health it takes three hits that count: the first, the fourth and the fifth. The test
    // of a kill shot and the enemy's hit don't, or the buff would be there before the last one.
    Hit(pickup);
    Hit(pickup, HitTestType::KillShotTest);
    Hit(pickup, HitTestType::Normal, WeaponOwner::Enemy);
    Hit(pickup);
    EXPECT_TRUE(buffs.GetEquippedBuffs().empty());
    Hit(pickup);
    ASSERT_EQ(buffs.GetEquippedBuffs().size(), 1u);
    EXPECT_NE(buffs.GetBuffEquippedValue("buffReduceDamage").buff, nullptr);
    Run(0.1f);
    // Either way of vanishing will do: a destroyed object makes the reference null, which has to
    // be asked first.
    EXPECT_FALSE(object && object->IsActive());
}

TEST_F(ArenaHitTest, BodiesGoAfterAWhileOrWhenTheyFlyOff)
{
    constexpr float farAway = 5000; // Further from the world's origin than a body may go in a frame.
    AIBrain& still = MakeFigure("arenadeathremoval", {farAway, 0, 0});
    AIBrain& flying = MakeFigure("arenadeathremoval", {farAway, 0, 0});
    const Ref<SceneObject> first = &still.GetSceneObject(), second = &flying.GetSceneObject();
    still.SetHealth(0);
    flying.SetHealth(0);
    Run(4);
    // Both have lain for 4 seconds far from the origin, so distance from there is no reason to
    // remove a body.
    EXPECT_TRUE(first && second);
    // A jump of 5000 within a frame, which counts as flying off; the other body, just as long
    // dead, stays.
    flying.GetTransform().SetPosition({0, 0, 0});
    Run(0.2f);
    EXPECT_TRUE(first);
    EXPECT_FALSE(second);
    // The still body has now been dead for about 5.7 seconds, and was there after 4.2.
    Run(1.5f);
    EXPECT_FALSE(first);
}

TEST_F(ArenaHitTest, DecoysShrinkOnceTheyAreHit)
{
    AIBrain& decoy = MakeFigure("hit_decoy");
    Hit(decoy, HitTestType::KillShotTest);
    EXPECT_FALSE(decoy.IsDead());
    // One hit kills it in spite of its 3 health.
    Hit(decoy);
    EXPECT_TRUE(decoy.IsDead());
    Run(0.2f);
    // It shrinks in width first: after 0.2 seconds x has arrived at 0.1 while y is still above
    // half, and y follows by 0.5 seconds.
    EXPECT_NEAR(decoy.GetTransform().GetLocalScale().x, 0.1f, 0.01f);
    EXPECT_GT(decoy.GetTransform().GetLocalScale().y, 0.5f);
    Run(0.3f);
    EXPECT_NEAR(decoy.GetTransform().GetLocalScale().y, 0.1f, 0.01f);
}
