// What moves on a weapon, and what flies out of it.
#include "engine/Assets.h"
#include "engine/graphics/Mesh.h"
#include "engine/particles/ParticleSystem.h"
#include "tests/support/ShotTest.h"
#include "timeline/GameTimeManager.h"
#include "timeline/TimelineController.h"
#include "vfx/ParticleHelpers.h"
#include "world/weapons/looks/EjectedRounds.h"
#include "world/weapons/looks/MuzzleFlash.h"
#include "world/weapons/looks/WeaponAnims.h"

namespace
{

// A template with one bolt and two movements for it. The source of BoltAction stands at -0.1 and
// that of BoltIdle at 0, so the bolt's place tells which one it follows.
SceneObject& MakeModel()
{
    SceneObject& model = SceneObject::CreateTemplate("model");
    // The target names its part by text, while the sources below use an ID; the two have to be
    // matched for the bolt to move.
    SceneObject::Create("bolt", &model.GetTransform()).AddComponent<WeaponAnimTarget>().animComponentName = "boltHandle";
    for (const WeaponAnimTypeID type : {WeaponAnimTypeID::BoltIdle, WeaponAnimTypeID::BoltAction}) {
        SceneObject& root = SceneObject::Create("movement", &model.GetTransform());
        // Both movements start hidden, and SetWeaponAnims picks the one that shows.
        root.SetActive(false);
        root.AddComponent<TimelineController>();
        root.AddComponent<WeaponAnimRoot>().animTypeID = type;
        SceneObject& source = SceneObject::Create("source", &root.GetTransform());
        source.AddComponent<WeaponAnimSource>().animComponentID = WeaponAnimPart::WeaponAnimComponentID::BoltHandle;
        source.GetTransform().SetLocalPosition({0, 0, type == WeaponAnimTypeID::BoltAction ? -0.1f : 0});
    }
    model.AddComponent<WeaponController>();
    return model;
}

} // namespace

TEST(WeaponLooksTest, PartsFollowTheMovementThatShows)
{
    World::Reset();
    SceneObject& object = World::Instantiate(MakeModel());
    auto& weapon = object.RequireComponent<WeaponController>();
    const Transform& bolt = object.GetComponentInChildren<WeaponAnimTarget>()->GetTransform();
    weapon.SetWeaponAnims(std::array{WeaponAnimTypeID::BoltAction});
    WeaponAnimRoot* action = weapon.GetWeaponAnimByID(WeaponAnimTypeID::BoltAction);
    ASSERT_TRUE(action) << "Copies know their own.";
    // Sets the movement's time, so that the check after the next frame can tell going on from
    // starting anew.
    weapon.SynchroniseWeaponAnims(0.5f);
    World::Frame(0.02f);
    EXPECT_EQ(bolt.GetLocalPosition().z, -0.1f);
    EXPECT_NEAR(action->GetTimeline()->GetTime(), 0.5167f, 0.001f);
    // Asking for the movement that already shows mustn't start it again. No frame runs in between,
    // so the time has to be the same.
    weapon.SetWeaponAnims(std::array{WeaponAnimTypeID::BoltAction});
    EXPECT_NEAR(action->GetTimeline()->GetTime(), 0.5167f, 0.001f) << "It goes on.";
    weapon.SetWeaponAnims(std::array{WeaponAnimTypeID::BoltIdle});
    // The bolt follows its source in a frame, not in the call itself.
    World::Frame(0.02f);
    EXPECT_EQ(bolt.GetLocalPosition().z, 0);
}

TEST(WeaponLooksTest, NothingFlashesWithoutAShotWhenSlowMotionEnds)
{
    World::Reset();
    SceneObject& flash = SceneObject::Create("flash");
    SceneObject& sparks = SceneObject::Create("sparks", &flash.GetTransform());
    auto& particles = sparks.AddComponent<ParticleSystem>();
    // The system gives off nothing by itself, so any particle comes from the flash.
    particles.emission.rateOverTime = 0.f;
    auto& mesh = World::CreateAsset<Mesh>();
    // A single triangle is enough of a surface for particles to start from.
    mesh.SetVertices(std::vector<Vector3>{{0, 0, 0}, {1, 0, 0}, {0, 1, 0}});
    mesh.SetTriangles(std::vector<int>{0, 1, 2});
    sparks.AddComponent<ParticleMeshSpawn>().myMesh = &mesh;
    auto& muzzle = flash.AddComponent<MuzzleFlashController>();
    // 500 frames of 0.02 are 10 seconds, long enough for the particles of a flash to die.
    const auto run = [](float speed) {
        GameTimeManager::Instance()->SetTimeScale(GameTimeManager::projectileTimeContextID, speed);
        for (int i = 0; i < 500; ++i)
            World::Frame(0.02f);
    };
    run(1);
    muzzle.Start();
    // They are there at once, before any frame has run.
    EXPECT_GT(particles.GetParticleCount(), 0);
    run(1);
    run(0.1f);
    // The jump from 0.1 back to 1 is the moment in question. The flash was over long before, so no
    // particle may appear in the two frames that follow.
    GameTimeManager::Instance()->SetTimeScale(GameTimeManager::projectileTimeContextID, 1);
    World::Frame(0.02f);
    World::Frame(0.02f);
    EXPECT_EQ(particles.GetParticleCount(), 0);
}

TEST(WeaponLooksTest, CasesFlyAndAreTakenBackAlsoAfterAPause)
{
    World::Reset();
    auto& port = SceneObject::Create("port").AddComponent<EjectedRounds>();
    port.shellObject = &SceneObject::CreateTemplate("case");
    port.numberOfShells = 2;
    World::Frame(0.02f);
    // A frame without length: a speed got by dividing by it would throw the cases far away, which
    // the limit of 1 below would show.
    World::Frame(0); // The game stands still.
    // One more than numberOfShells, so that the third has to take back a case already in use.
    for (int i = 0; i < 3; ++i)
        port.spawnShell();
    World::Frame(0.1f);
    int cases = 0;
    // Copies are found by the beginning of their name. The template has the same one and must be
    // left out, or there would be three.
    for (const Transform* each : World::FindAllLoaded<Transform>())
        if (each->GetName().starts_with("case") && !each->GetSceneObject().IsTemplate()) {
            ++cases;
            // After 0.1 seconds they have moved to the side, but not far.
            EXPECT_GT(each->GetPosition().x, 0.05f);
            EXPECT_LT(Length(each->GetPosition()), 1);
        }
    EXPECT_EQ(cases, 2);
}
