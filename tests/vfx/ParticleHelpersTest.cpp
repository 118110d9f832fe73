/*
 * Checks small components that feed, move, collide, pool or place particle effects. The fixture
 * empties the world and gives one object a ParticleSystem; a test adds the helper, emits particles
 * by hand so that their number and lifetime are known, runs frames and reads the particles back.
 * Their positions are in the system's simulation space, which matters wherever the object isn't at
 * the origin. The last test concerns an effect that is instantiated as a child and looks at the
 * children instead.
 */
#include "vfx/ParticleHelpers.h"

#include <gtest/gtest.h>

#include "core/GameResourceHolder.h"
#include "core/ObjectPoolManager.h"
#include "engine/Time.h"
#include "engine/graphics/Mesh.h"
#include "engine/graphics/SkinnedMeshRenderer.h"
#include "vfx/VFXInstantiator.h"

namespace
{

class ParticleHelpersTest : public testing::Test
{
protected:
    SceneObject& object = (World::Reset(), SceneObject::Create("Effect"));
    ParticleSystem& system = object.AddComponent<ParticleSystem>();
};

TEST_F(ParticleHelpersTest, EachBurstSendsOneParticleOutwardsFromEachVertex)
{
    Mesh& mesh = World::CreateAsset<Mesh>();
    mesh.SetVertices(std::array<Vector3, 2>{{{1, 0, 0}, {0, -1, 2}}});
    // The expected speed is the vertex times this scale times 1.1: {0, -1, 2} is sent off with {0,
    // -2.2, 6.6}. The position remains the unscaled vertex.
    object.GetTransform().SetLocalScale({2, 2, 3});
    auto& spawn = object.AddComponent<ParticleMeshSpawn>();
    spawn.myMesh = &mesh;
    for (std::size_t burst = 0; burst < 2; ++burst) {
        spawn.DoEmit();
        // No frame runs between the bursts, so the particles of the first are still in front, and
        // burst * 2 skips them.
        const std::span<const Particle> particles = std::as_const(system).GetParticles().subspan(burst * 2);
        ASSERT_EQ(particles.size(), 2u);
        for (std::size_t i = 0; i < 2; ++i) {
            EXPECT_EQ(particles[i].position, mesh.GetVertices()[i]);
            EXPECT_TRUE(IsNear(particles[i].velocity, Scale(mesh.GetVertices()[i], {2.2f, 2.2f, 3.3f}))) << burst;
        }
        // Size and colour are shared by the particles of a burst; the size lies between 0.1 and
        // 0.2.
        EXPECT_EQ(particles[0].startSize, particles[1].startSize);
        EXPECT_EQ(particles[0].startColor, particles[1].startColor);
        EXPECT_TRUE(particles[0].startSize.x >= 0.1f && particles[0].startSize.x <= 0.2f);
    }
    EXPECT_TRUE(system.IsPlaying());
}

TEST_F(ParticleHelpersTest, AnEffectThatIsOverGoesBackToItsPool)
{
    SceneObject& prefab = SceneObject::CreateTemplate("Spark");
    prefab.AddComponent<PoolObject>();
    auto& sparks = prefab.AddComponent<ParticleSystem>();
    sparks.main.loop = false;
    // Much shorter than the 0.5 seconds the particle lives. After 0.3 seconds the duration is over
    // but the particle is still there, so the object has to stay active; after 0.6 it may go back.
    sparks.main.duration = 0.1f;
    prefab.AddComponent<ParticlePoolHandler>().mainPS = &sparks;

    SceneObject* first = ObjectPoolManager::Instantiate(&prefab);
    first->RequireComponent<ParticleSystem>().Emit({.startLifetime = 0.5f}, 1);
    World::Frame(0.3f);
    EXPECT_TRUE(first->IsActive());
    World::Frame(0.3f);
    EXPECT_FALSE(first->IsActive());
    // Getting the same object again shows that it was returned to the pool and not merely switched
    // off.
    EXPECT_EQ(ObjectPoolManager::Instantiate(&prefab), first);
}

TEST_F(ParticleHelpersTest, AttractedParticlesArriveAtTheEndOfTheirLives)
{
    auto& attractor = object.AddComponent<ParticlePositionAttractor>();
    // Without a speed of their own, the particles are moved by the attractor alone.
    system.main.startSpeed = 0;
    // In the linear case half a second of a life of 1 covers half the way. The other cases start
    // slowly: with a life of 1.35 the particle hasn't moved noticeably when 0.85 seconds are left,
    // and with 1.2 it has covered a tenth.
    const struct {
        bool linear, simple;
        float lifetime;
        float height; ///< after half a second, where 1 is the whole way
    } cases[] = {{true, false, 1, 0.5f}, {false, false, 1.35f, 0}, {false, false, 1.2f, 0.1f}, {false, true, 1.55f, 0.05f}};
    for (const auto& [linear, simple, lifetime, height] : cases) {
        attractor.linear = linear;
        attractor.simple = simple;
        attractor.targetGO = nullptr;
        system.Emit({.startLifetime = lifetime}, 1);
        // So short a frame lets the components run with hardly any ageing. The one after the two
        // long frames does the same, so the height belongs to an age of half a second.
        World::Frame(0.0001f);
        EXPECT_EQ(system.GetParticles()[0].position, Vector3::zero) << "There is no target.";
        Transform& target = SceneObject::Create("Target").GetTransform();
        target.SetPosition({0, 1, 0});
        attractor.targetGO = &target;
        World::Frame(0.25f);
        World::Frame(0.25f);
        World::Frame(0.0001f);
        EXPECT_NEAR(system.GetParticles()[0].position.y, height, 0.01f) << linear << simple << lifetime;
        // The next case reads particle 0 again, so this one has to be gone by then.
        system.Clear();
    }
}

TEST_F(ParticleHelpersTest, ParticlesMoveOnWhileTheGameStandsStill)
{
    object.AddComponent<ParticleUnscaledTime>();
    system.main.startSpeed = 1;
    system.Emit(1);
    // At speed 1 the two frames of 0.25 seconds move the particle by 0.5 although the game stands
    // still. At scale 0.5 they add just 0.25, so the slower game time counts again once it isn't
    // zero.
    for (const auto [scale, place] : {std::pair(0.f, 0.5f), std::pair(0.5f, 0.75f)}) {
        Time::scale = scale;
        World::Frame(0.25f);
        World::Frame(0.25f);
        EXPECT_NEAR(system.GetParticles()[0].position.z, place, 0.001f);
    }
}

TEST_F(ParticleHelpersTest, ParticlesBounceOffTheirOwnPlane)
{
    object.AddComponent<SetParticleCollision>();
    object.GetTransform().SetPosition({0, 3, 5});
    // Without a plane the particle would fall 10 * 0.5 = 5 from a height of 3 and end at -2.
    system.Emit({.velocity = Vector3{0, -10, 0}}, 1);
    for (int i = 0; i < 5; ++i)
        World::Frame(0.1f);
    // The particle's position is in simulation space, so it is taken to the world before its
    // height is judged.
    EXPECT_GT(system.GetSimulationToWorld().TransformPoint(system.GetParticles()[0].position).y, 0);
    EXPECT_GT(system.GetParticles()[0].velocity.y, 0);
}

TEST_F(ParticleHelpersTest, AnEffectCoversTheSkinOfAFigure)
{
    SceneObject& figure = SceneObject::Create("Figure");
    auto& skin = figure.AddComponent<SkinnedMeshRenderer>();
    Mesh& mesh = World::CreateAsset<Mesh>();
    mesh.SetVertices(std::array<Vector3, 3>{{{0, 0, 0}, {0, 1, 0}, {1, 0, 0}}});
    mesh.SetTriangles(std::array{0, 1, 2});
    // Each vertex hangs on bone 0 with its full weight, so the triangle moves as a whole with the
    // bone.
    mesh.SetBoneWeights(std::array<BoneWeight, 3>{{{{}, {1}}, {{}, {1}}, {{}, {1}}}});
    mesh.SetBindPoses(std::array{Matrix4x4{}});
    Transform& bone = SceneObject::Create("Bone").GetTransform();
    skin.mesh = &mesh;
    skin.bones = {&bone};

    auto& transition = SceneObject::Create("Transition").AddComponent<TransitionVFXController>();
    transition.GetSceneObject().SetActive(false);
    transition.surfaceEmitParticles = {&system, nullptr};
    // The system is stopped first, so that IsPlaying further down shows whether the controller
    // started it. The null entry beside it in the list has to be tolerated.
    system.Stop();
    system.shape = {.enabled = true, .shapeType = ParticleShape::Type::SkinnedMeshRenderer};
    // Without a skin to cover, the transition stays inactive and the particles stay stopped.
    transition.InitialiseTransitionVFX(nullptr);
    EXPECT_FALSE(transition.GetSceneObject().IsActive() || system.IsPlaying());
    transition.InitialiseTransitionVFX(&skin);
    EXPECT_TRUE(transition.GetSceneObject().IsActive() && system.IsPlaying());
    // The triangle is 1 high, so the particles belong between 7 and 8, then between 9 and 10. The
    // ranges don't overlap, so a pose kept from the first round would fail in the second.
    for (const float height : {7.f, 9.f}) {
        bone.SetPosition({0, height, 0});
        World::Frame(0.01f);
        // The playing system may have emitted during the frame, before the check; clearing leaves
        // just the three that follow.
        system.Clear();
        system.Emit(3);
        for (const Particle& particle : system.GetParticles())
            EXPECT_TRUE(particle.position.y >= height && particle.position.y <= height + 1) << particle.position.y;
    }
}

TEST_F(ParticleHelpersTest, AnEffectIsMadeOnceAsSoonAsItsTemplateIsKnown)
{
    auto& instantiator = object.AddComponent<VFXInstantiator>();
    instantiator.vfxPrefabID = "Smoke";
    object.GetTransform().SetPosition({1, 2, 3});
    // Enabling is what triggers the instantiation, so this gives the component another try and
    // counts the children afterwards.
    const auto reenable = [&] {
        instantiator.SetEnabled(false);
        instantiator.SetEnabled(true);
        return object.GetTransform().GetChildren().size();
    };
    // Nothing can supply the template yet. The failed try must not count as done, or the next
    // enabling would make nothing.
    EXPECT_EQ(reenable(), 0u);
    SceneObject& smoke = SceneObject::CreateTemplate("Smoke");
    // This offset of the template is dropped: the effect ends up exactly where its parent is.
    smoke.GetTransform().SetLocalPosition({5, 5, 5});
    SceneObject::Create("Resources").AddComponent<GameResourceHolder>().vfxPrefabReferences = {{"Smoke", &smoke}};
    EXPECT_EQ(reenable(), 1u);
    EXPECT_EQ(reenable(), 1u);
    EXPECT_EQ(object.GetTransform().GetChildren()[0]->GetPosition(), Vector3(1, 2, 3));
}

} // namespace
