// Figures of the sample that are shot, blown away, and used again.
#include "world/characters/death/RagdollDeath2.h"

#include "core/Helper.h"
#include "core/LayerTable.h"
#include "core/ObjectPoolManager.h"
#include "engine/Assets.h"
#include "engine/animation/Animator.h"
#include "engine/graphics/Material.h"
#include "engine/graphics/SkinnedMeshRenderer.h"
#include "engine/physics/Collider.h"
#include "tests/support/ShotTest.h"
#include "tests/world/characters/SampleFigures.h"
#include "timeline/GameTimeManager.h"
#include "timeline/TimelineController.h"
#include "world/characters/CharController.h"
#include "world/characters/CharacterSkinFactory.h"
#include "world/characters/CharacterSkinInstance.h"
#include "world/characters/animation/AnimationConstants.h"
#include "world/characters/death/DeathAnimatorController.h"
#include "world/characters/death/DeathMatrixManager.h"
#include "world/characters/death/RagdollManager.h"
#include "world/weapons/HitInfo.h"

namespace
{

// Sets up a floor, the game's resources and a factory for one kind of guard. A test makes a guard,
// kills him through a hit with Kill or starts a death's effect directly with Die, and lets time
// pass with Run. Figures come from a pool, so a guard that was removed can be handed out again by
// the next MakeGuard.
class RagdollTest : public ShotTest
{
protected:
    RagdollTest() : factory(std::make_shared<CharacterSkinFactory>("guard_1"))
    {
        ApplyLayerTable();
        World::Instantiate(*Assets::Load<SceneObject>("menus/GameResources.json"));
        SampleFigures::Await(*factory->Load());
        auto& floor = SceneObject::Create("floor").AddComponent<BoxCollider>();
        // The box is 1 m thick and centred half a metre down, so its top lies at height 0.
        floor.SetSize({100, 1, 100});
        floor.GetTransform().SetPosition({0, -0.5f, 0});
        RagdollManager& manager = RagdollManager::Get(); // As in the game.
        manager.forceMagnitude = 600;
        manager.forcExplosiveInner = 700;
        manager.forcExplosiveOuter = 500;
        manager.forceExplosive_UpBoostInner = 400;
        manager.forceExplosive_UpBoostOuter = 300;
    }

    // The brain needs the figure with its layers set, and OnSpawned comes after
    // PostCharacterSetup. The frame at the end lets the figure take its pose before a test
    // measures it.
    AIBrain& MakeGuard() const
    {
        SceneObject& figure = factory->Instantiate()->GetRoot();
        Zub::SceneManager::AddToPartition(figure, PartitionID::Spawned);
        Helper::SetLayer(figure, static_cast<int>(Layers::CharHitZone), static_cast<int>(Layers::PuppetCollision), true);
        AIBrain& brain = *AIBrainManager::Instance()->CreateBrain(
            nullptr, figure, "PRESET: addcomponent_charcontroller brain sethealth hit:flyUpBoost=0:deathEffectExplosionDelay=0");
        Helper::SetLayer(figure, static_cast<int>(Layers::CharHitZone), static_cast<int>(Layers::PuppetCollision), true);
        brain.PostCharacterSetup();
        brain.OnSpawned();
        World::Frame(0.02f);
        return brain;
    }
    // The hit lands on the chest and comes from 2 m behind the origin, so a guard standing there
    // is thrown towards positive z. 1000 points of damage are meant to kill at once.
    static void Kill(AIBrain& brain, DamageType type)
    {
        const Rigidbody* chest = brain.GetRagdollDeath()->GetRigidbodyByName("Shoulders");
        const auto hit = std::make_shared<HitInfo>();
        hit->damage = 1000;
        hit->damageType = type;
        hit->hitPoint = chest->GetPosition();
        hit->receivingCollider = chest->GetSceneObject().GetComponent<Collider>();
        hit->hitOwnerPos = {0, 0, -2};
        hit->splashRadius = 5;
        brain.HitBrain(*hit);
    }
    /// As the table of deaths may want it.
    static void Die(AIBrain& brain, DeathMatrixManager::DeathOverrideTypes death)
    {
        // This goes past HitBrain and the table, so no hit pushes the body and the health stays as
        // it was.
        brain.GetDeathAnimatorController()->ActivateDeathEffect(nullptr, nullptr, static_cast<int>(death));
    }
    static void Run(float seconds)
    {
        // With 0 seconds no frame runs at all, which the test of interrupted deaths relies on.
        for (float time = 0; time < seconds; time += 0.02f)
            World::Frame(0.02f);
    }
    static Vector3 GetHips(AIBrain& brain) { return brain.OwnerChar()->GetAnimBone(AnimBoneID::Root)->GetPosition(); }

    const SampleFigures sample;
    std::shared_ptr<CharacterSkinFactory> factory;
};

} // namespace

TEST_F(RagdollTest, FallsAwayFromWhatHasKilledIt)
{
    struct Case {
        DamageType type;
        float nearest, furthest; ///< in metres
    };
    // A shot drops him between 0.5 and 3 m away, a blast between 3 and 20 m. The ranges meet at 3
    // without overlapping, so a blast has to throw further than a shot.
    for (const Case& each : {Case{DamageType::Normal, 0.5f, 3}, Case{DamageType::Splash, 3, 20}}) {
        AIBrain& guard = MakeGuard();
        Run(0.5f);
        EXPECT_NEAR(GetHips(guard).y, 0.95f, 0.1f) << "It stands.";
        Kill(guard, each.type);
        EXPECT_TRUE(guard.IsDead());
        Run(6);
        const Vector3 hips = GetHips(guard);
        // Hips at 0.95 m mean that he stands. Below 0.4 m he lies, and above 0 he hasn't sunk
        // through the floor.
        EXPECT_TRUE(hips.y > 0 && hips.y < 0.4f) << hips.y;
        EXPECT_TRUE(hips.z > each.nearest && hips.z < each.furthest) << hips.z;
        EXPECT_TRUE(guard.GetRagdollDeath()->HasComeToRest());
        // The figure has to be gone before the next guard is made at the same place.
        guard.RemoveBrainAndRagdoll();
        Run(0.1f);
    }
}

TEST_F(RagdollTest, ComesToRestOnWhateverItFallsHoweverSlowTheFramesAre)
{
    Transform& well = World::Instantiate(*Assets::Load<SceneObject>("templates/yard/Cistern.json")).GetTransform();
    // Frames of 0.2 s are ten times as long as those in Run. Only the fall uses them: the guard is
    // set up and removed with short ones.
    for (const float frame : {0.2f, 0.02f})
        for (const Vector3 place : {Vector3{0, 0, 2.4f}, {0, 0, 1.1f}, {1.2f, 0, 1.1f}}) { // In the last two, his legs stick in it.
            SCOPED_TRACE(fmt::format("{} s, at {} {}", frame, place.x, place.z));
            well.SetPosition(place);
            AIBrain& guard = MakeGuard();
            Run(0.5f);
            Kill(guard, DamageType::Normal);
            for (float time = 0; time < 10; time += frame)
                World::Frame(frame);
            const Vector3 head = guard.OwnerChar()->GetHeadPos();
            EXPECT_TRUE(guard.GetRagdollDeath()->HasComeToRest());
            Run(2);
            // HasComeToRest has to be true of the body too: in 2 more seconds the head may move by
            // less than a millimetre.
            EXPECT_LT(Distance(guard.OwnerChar()->GetHeadPos(), head), 0.001f);
            guard.RemoveBrainAndRagdoll();
            Run(0.1f);
        }
}

TEST_F(RagdollTest, WhoCrouchesInSlowMotionSinksDownAndThenFalls)
{
    // At a tenth of the speed, 5 s of frames are only half a second in the game. The waits in this
    // test are long for that reason.
    GameTimeManager::Instance()->SetTimeScale(GameTimeManager::slowMoPowerTimeContextID, 0.1f);
    AIBrain& guard = MakeGuard();
    guard.OwnerAnim()->SetController(Assets::Load<AnimatorController>("animations/Enemy.json"));
    // 0 makes him crouch, and his height is measured only once he has settled into it.
    guard.OwnerAnim()->SetNumber(AnimationConstants::animVAR_Standing, 0);
    Run(5);
    const float height = GetHips(guard).y;
    Kill(guard, DamageType::Normal);
    const RagdollDeath2& ragdoll = *guard.GetRagdollDeath();
    // These 1.5 s are 0.15 s in the game. That long the animation still leads the body, so the
    // mode is Kinematic, and the hips may go down but not up.
    for (int i = 0; i < 3; ++i) {
        Run(0.5f);
        EXPECT_EQ(ragdoll.ragwalker->GetMode(), PuppetController::Mode::Kinematic);
        EXPECT_LT(GetHips(guard).y, height + 0.01f) << "He doesn't stand up for it.";
    }
    // 30 s are 3 s in the game, enough for physics to take over and for the body to settle.
    Run(30);
    EXPECT_EQ(ragdoll.ragwalker->GetMode(), PuppetController::Mode::Active);
    EXPECT_TRUE(ragdoll.HasComeToRest());
    EXPECT_LT(Distance(GetHips(guard), {}), 1) << "He lies where he has been.";
}

TEST_F(RagdollTest, AClosedGateStopsWhoFalls)
{
    SceneObject& gate = World::Instantiate(*Assets::Load<SceneObject>("templates/Gate.json"));
    gate.GetTransform().SetPosition({0, 0, 0.8f});
    for (const bool isOpen : {true, false}) {
        // Open means here that the gate is switched off as a whole. That round shows that he does
        // fall past 0.8 m when nothing is in his way, without which the closed round would prove
        // little.
        gate.SetActive(!isOpen);
        gate.GetComponent<TimelineController>()->PlayRange("Inactive");
        AIBrain& guard = MakeGuard();
        Run(0.5f);
        Kill(guard, DamageType::Normal);
        Run(4);
        EXPECT_EQ(GetHips(guard).z > 0.8f, isOpen) << GetHips(guard).z;
        guard.RemoveBrainAndRagdoll();
        Run(0.1f);
    }
}

TEST_F(RagdollTest, AShotPushesWhatItHits)
{
    struct Case {
        const char* bone;
        const char* ahead; ///< what is fastest then
    };
    // The end of a limb swings out fastest: a shot in the shoulders whips the head forward, and
    // one in the lower leg the foot.
    for (const auto& [bone, ahead] : {Case{"Head", "Head"}, Case{"Shoulders", "Head"}, Case{"L_Leg_Lower", "L_Foot"}}) {
        AIBrain& guard = MakeGuard();
        guard.GetTransform().SetPosition({0, 0, 10});
        // The bodies follow the moved guard in this frame. The target is read only afterwards, or
        // the shot would go to where he was.
        World::Frame(0.02f);
        WeaponController& weapon =
            MakeWeapon({.instantHit = true, .bulletSpeed = 100, .bulletLifetime = 1, .blastCount = 1, .blastDamageCount = 1}, 1000);
        const Vector3 target = guard.GetRagdollDeath()->GetRigidbodyByName(bone)->GetWorldCenterOfMass();
        // At the same x and y as the target the shot flies straight along z, so the speed along z
        // is what it adds.
        weapon.GetTransform().SetPosition({target.x, target.y, 0});
        Fire(weapon, target);
        World::Frame(0.02f);
        EXPECT_TRUE(guard.IsDead()) << bone;
        Run(0.1f);
        // Starting at 0 leaves out parts that move towards the weapon. If nothing moves away, the
        // name stays empty and the check fails.
        float fastest = 0;
        std::string name;
        for (const PuppetMuscle& muscle : guard.GetRagdollDeath()->ragwalker->muscles)
            if (muscle.body->GetVelocity().z > fastest) {
                fastest = muscle.body->GetVelocity().z;
                name = muscle.body->GetName();
            }
        EXPECT_EQ(name, ahead) << bone;
        guard.RemoveBrainAndRagdoll();
        Run(0.1f);
    }
}

TEST_F(RagdollTest, FreezesAndDissolvesUntilItIsGone)
{
    AIBrain& guard = MakeGuard();
    // Die doesn't take any health, so it is set to 0 first.
    guard.SetHealth(0);
    Die(guard, DeathMatrixManager::DeathOverrideTypes::Freeze);
    // The times add up: at 0.9 s he is frozen and still whole, at 1.7 s about half dissolved, and
    // by 2.7 s switched off.
    Run(0.9f);
    EXPECT_EQ(guard.OwnerAnim()->speed, 0);
    EXPECT_NEAR(GetHips(guard).y, 0.95f, 0.1f) << "It stands frozen.";
    // The material is fetched anew at each call, so the value is that of the one shown at the
    // moment.
    const auto getDissolved = [&] { return guard.GetFirstSkinnedMeshRenderer()->materials[0]->GetFloat("_DissolveValue"); };
    EXPECT_NEAR(getDissolved(), 0, 0.01f);
    Run(0.8f);
    EXPECT_NEAR(getDissolved(), 0.45f, 0.15f);
    Run(1);
    EXPECT_FALSE(guard.GetSceneObject().IsActive());
}

TEST_F(RagdollTest, TheEndOfADeathWaitsForTheFloor)
{
    AIBrain& guard = MakeGuard();
    DeathAnimatorController& death = *guard.GetDeathAnimatorController();
    // From 5 m up he is still in the air after a tenth of a second, in which he falls only a few
    // centimetres.
    guard.GetTransform().SetPosition({0, 5, 0});
    Run(0.1f);
    Kill(guard, DamageType::Normal);
    const auto hasEnded = [&] {
        return death.GetSceneObject().GetComponent<Animator>()->GetFlag(AnimationConstants::animTR_ActivateDeathEnd);
    };
    // In the second round he lies on the floor already. The wait has to end then too, although no
    // fall is left to end it.
    for (const bool liesAlready : {false, true}) {
        death.PauseAtDeathEnd();
        death.DAC_WaitForCollision();
        if (!liesAlready) {
            Run(0.1f);
            EXPECT_FALSE(hasEnded());
        }
        Run(5);
        EXPECT_TRUE(hasEnded()) << liesAlready;
    }
}

// Each way to die is broken off at several moments, and the figure that comes back from the pool
// must show no trace of it: visible, upright, at normal speed, undissolved, at full size and led
// by its animation.
TEST_F(RagdollTest, WhoWasInterruptedInHisDeathIsWholeInTheNextLife)
{
    using Death = DeathMatrixManager::DeathOverrideTypes;
    struct Case {
        const char* name;
        // A plain function pointer is enough, as none of the lambdas captures anything.
        void (*kill)(AIBrain& guard);
    };
    const Case cases[] = {
        {"shot", [](AIBrain& guard) { Kill(guard, DamageType::Normal); }},
        {"blown away", [](AIBrain& guard) { Kill(guard, DamageType::Splash); }},
        {"frozen", [](AIBrain& guard) { Die(guard, Death::Freeze); }},
        {"made of light", [](AIBrain& guard) { Die(guard, Death::Holo); }},
        {"appearing", [](AIBrain& guard) { Die(guard, Death::Appear); }},
        {"shrunk", [](AIBrain& guard) { guard.GetDeathAnimatorController()->rootBoneScaleValue = 0.1f; }},
    };
    const Ref<AIBrain> first = &MakeGuard();
    const auto end = [&] {
        // A death that ran to its end may have switched the figure off already, and it isn't
        // removed twice then.
        if (first->GetSceneObject().IsActive())
            first->RemoveBrainAndRagdoll();
        Run(0.1f);
        ASSERT_FALSE(first->GetSceneObject().IsActive());
    };
    const auto check = [&](AIBrain& guard, const std::string& what) {
        // An ASSERT in a lambda leaves only the lambda, so the loops go on after a failure.
        ASSERT_EQ(&guard, first.Get()) << "It is the same figure again.";
        EXPECT_TRUE(guard.IsRendering()) << what;
        EXPECT_NEAR(Distance(GetHips(guard), {0, 0.95f, 0}), 0, 0.1f) << what;
        EXPECT_EQ(guard.OwnerAnim()->speed, 1) << what;
        EXPECT_LT(guard.GetFirstSkinnedMeshRenderer()->materials[0]->GetFloat("_DissolveValue"), 0.02f) << what;
        EXPECT_NEAR(guard.OwnerChar()->GetHead()->GetWorldScale().x, 1, 1e-3f) << what;
        const RagdollDeath2& ragdoll = *guard.GetRagdollDeath();
        EXPECT_EQ(ragdoll.ragwalker->GetMode(), PuppetController::Mode::Kinematic) << what;
        EXPECT_FALSE(ragdoll.IsRagdolled()) << what;
        // The bodies of the ragdoll must be back at the bones, or the next death would start from
        // where the last one lay.
        EXPECT_LT(Distance(ragdoll.GetRigidbodyByName("Head")->GetPosition(), guard.OwnerChar()->GetHeadPos()), 0.1f) << what;
    };
    // Two speeds, six deaths and four moments make 48 lives. The slow speed is still set in the
    // loop below.
    for (const float speed : {1.f, 0.2f}) {
        GameTimeManager::Instance()->SetTimeScale(GameTimeManager::slowMoPowerTimeContextID, speed);
        for (const Case& each : cases)
            for (const float seconds : {0.f, 0.1f, 1.f, 5.f}) {
                each.kill(*first);
                Run(seconds);
                end();
                check(MakeGuard(), fmt::format("{} for {} s at {}", each.name, seconds, speed));
            }
    }
    std::size_t objects = 0;
    for (int death = 0; death < 60; ++death) {
        cases[death % std::size(cases)].kill(*first);
        Run(0.1f);
        end();
        MakeGuard();
        // By the sixth death each kind has happened once more, so what they create on first use
        // exists. The 54 that follow may not add a single object.
        if (death == 5)
            objects = World::FindAllLoaded<Object>().size();
    }
    EXPECT_EQ(World::FindAllLoaded<Object>().size(), objects);
}

TEST_F(RagdollTest, TheOldestDeadGoWhereThereAreTooMany)
{
    // The floor and the resources aren't needed here, and the manager is fetched again after the
    // reset.
    World::Reset();
    RagdollManager& manager = RagdollManager::Get();
    manager.maxDeadBodies = 2;
    std::vector<Ref<SceneObject>> figures;
    for (int i = 0; i < 5; ++i) {
        SceneObject& figure = SceneObject::Create("figure");
        figures.emplace_back(&figure);
        AIBrain& brain = *AIBrainManager::Instance()->CreateBrain(nullptr, figure, "PRESET: addcomponent_charcontroller brain");
        manager.RegisterDeath(brain);
        // The same brain is registered twice but may count only once. Otherwise the queue would be
        // too long and more figures would go.
        manager.RegisterDeath(brain);
    }
    AIBrain& second = *figures[1]->GetComponent<AIBrain>();
    // Figure 1 is out of the queue and stays, although it is older than those that go. Of figures
    // 0, 2, 3 and 4 two are too many.
    manager.RemoveBrainFromDeathQueue(second);
    const auto look = [&] {
        std::string there;
        // A destroyed figure and one that is switched off both show as 0.
        for (const Ref<SceneObject>& figure : figures)
            there += figure && figure->IsActive() ? '1' : '0';
        return there;
    };
    // One body goes per round, the oldest first: figure 0, then figure 2. The last two strings are
    // equal because the two that are left are allowed.
    for (const char* expected : {"11111", "01111", "01011", "01011"}) {
        EXPECT_EQ(look(), expected);
        World::Frame(0.02f);
        World::Frame(0); // Who is flagged goes in the next frame.
    }
}
