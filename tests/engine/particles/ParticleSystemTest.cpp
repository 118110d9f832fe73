/*
 * Checks the particle system without drawing: when it emits and ends, how its modules move
 * particles, where its shapes place them, and how sizes, colours and lights follow. Each test
 * takes a system that is silent until told otherwise and flies its particles forward at 1 m/s, so
 * that a place after some time can be worked out by hand. Time passes either through frames of the
 * world, which also run listeners and lights, or by simulating the one system directly. Tests that
 * go through several cases destroy each system before they make the next.
 */
#include "engine/particles/ParticleSystem.h"

#include <gtest/gtest.h>

#include "engine/SceneObject.h"
#include "engine/Time.h"
#include "engine/World.h"
#include "engine/graphics/Light.h"
#include "engine/graphics/Mesh.h"
#include "engine/graphics/MeshRenderer.h"
#include "engine/physics/Physics.h"

namespace
{

// Counts how often the system on the same object reports its end.
class Listener final : public Component, public ParticleListener
{
    REFLECTED_OBJECT(Listener)

public:
    void WhenParticlesStopped() override { ++calls; }
    TRANSIENT int calls = 0;
};
DESCRIBE(Listener, Component, ParticleListener){};

class ParticleSystemTest : public testing::Test
{
protected:
    ParticleSystemTest() { World::Reset(); }

    /// Emits nothing by itself; what it is told to emit flies forward at 1 m/s.
    static ParticleSystem& Make()
    {
        auto& system = SceneObject::Create("Sparks").AddComponent<ParticleSystem>();
        system.main.startSpeed = 1;
        // Without a random seed the bounds on averages and counts below give the same result in
        // each run.
        system.useAutoRandomSeed = false;
        return system;
    }
    static void ExpectNear(Vector3 actual, Vector3 expected, const char* what)
    {
        EXPECT_LT(Distance(actual, expected), 0.01f) << what << ": " << actual.x << " " << actual.y << " " << actual.z;
    }
};

// The parent waits 0.5 seconds, emits for 1 and its last particle lives 0.25 longer, so particles
// exist until 1.75. The child emits nothing but lasts 3 seconds, and the end is reported when both
// are over.
TEST_F(ParticleSystemTest, EmitsForItsDurationAndTellsWhenAllIsOver)
{
    ParticleSystem& system = Make();
    auto& listener = system.GetSceneObject().AddComponent<Listener>();
    auto& child = SceneObject::Create("Smoke", &system.GetTransform()).AddComponent<ParticleSystem>();
    system.main.loop = child.main.loop = false;
    system.main.duration = 1;
    system.main.startDelay = 0.5f;
    system.main.startLifetime = 0.25f;
    system.main.stopAction = ParticleMain::StopAction::Callback;
    system.emission.enabled = true;
    system.emission.rateOverTime = 20;
    child.main.duration = 3;
    // Starts afresh, so that the delay and duration just set hold from the beginning.
    system.Stop();
    system.Play();

    // A particle lives for 0.25 seconds and is seen in more than one frame of 0.1. The set counts
    // it once: 20 per second for one second makes 20.
    std::set<std::uint32_t> ids;
    for (float time = 0; time < 2.5f; time += 0.1f) {
        EXPECT_EQ(system.GetParticleCount() > 0, time > 0.55f && time < 1.75f) << time;
        for (const Particle& particle : system.GetParticles()) {
            ids.insert(particle.id);
            // At 1 m/s its place equals its age, also for those born between two frames.
            EXPECT_NEAR(particle.position.z, 0.25f - particle.remainingLifetime, 0.001f) << "It moves from the moment of its birth on.";
        }
        World::Frame(0.1f);
    }
    EXPECT_NEAR(double(ids.size()), 20, 1);
    EXPECT_EQ(listener.calls, 0) << "The system below still runs.";
    // These 0.9 seconds take the time from about 2.5 past the 3 of the child.
    World::Frame(0.3f);
    World::Frame(0.3f);
    World::Frame(0.3f);
    EXPECT_EQ(listener.calls, 1);
    EXPECT_FALSE(system.IsPlaying());

    // Five frames of 0.1 seconds outlast the lifetime of 0.25, so this burst ends too and is
    // reported once more.
    system.Emit(5);
    for (int i = 0; i < 5; ++i)
        World::Frame(0.1f);
    EXPECT_EQ(listener.calls, 2) << "Particles that somebody emits fly and end without it playing.";
}

/// Where one particle is after a second.
TEST_F(ParticleSystemTest, ModulesMoveParticles)
{
    const auto none = [](ParticleSystem&) {};
    // Expected places come from motion over one second. Half the gravity of 9.81 gives 9.81 / 4
    // downwards. The growing velocity is 10 times the age over a lifetime of 5, so 2t, which adds
    // up to 1 metre. A force of 2 gives 2 / 2 = 1 metre. A limit of 0.5 with full damping halves
    // the way.
    const struct {
        const char* what;
        void (*change)(ParticleSystem&);
        Vector3 place;
    } cases[] = {
        {"alone", none, {0, 0, 1}},
        {"gravity", [](ParticleSystem& s) { s.main.gravityModifier = 0.5f; }, {0, -9.81f / 4, 1}},
        {"simulation speed", [](ParticleSystem& s) { s.main.simulationSpeed = 3; }, {0, 0, 3}},
        {"velocity that grows with age",
         [](ParticleSystem& s) { s.velocityOverLifetime = {.enabled = true, .x = {AnimationCurve::Linear(0, 0, 1, 1), 10}}; },
         {1, 0, 1}},
        {"force", [](ParticleSystem& s) { s.forceOverLifetime = {.enabled = true, .x = 2}; }, {1, 0, 1}},
        {"limit", [](ParticleSystem& s) { s.limitVelocityOverLifetime = {.dampen = 1, .enabled = true, .limit = 0.5f}; }, {0, 0, 0.5f}},
        {"a plane",
         [](ParticleSystem& s) {
             // The particle touches the wall at z = 0.5, a tenth of a metre early because of its
             // radius. It bounces back at full speed and is at 0 again after the second half.
             Transform& wall = SceneObject::Create("Wall").GetTransform();
             wall.SetPosition({0, 0, 0.6f});
             wall.SetRotation(Quaternion::Euler(-90, 0, 0)); // Its up direction is back.
             s.collision = {.enabled = true, .planes = {&wall}, .radiusScale = 0.2f};
         },
         {0, 0, 0}},
    };
    for (const auto& [what, change, place] : cases) {
        ParticleSystem& system = Make();
        // Longer than the second that is measured, and the base for the curve that runs over the
        // lifetime.
        system.main.startLifetime = 5;
        change(system);
        system.Emit(1);
        // Steps this small keep the error of adding up motion step by step below the tolerance.
        // For gravity it is about 0.012 metres; steps ten times as long would miss.
        for (int i = 0; i < 200; ++i)
            World::Frame(0.005f);
        ASSERT_EQ(system.GetParticleCount(), 1);
        EXPECT_LT(Distance(system.GetParticles()[0].position, place), 0.03f)
            << what << ": " << system.GetParticles()[0].position.x << " " << system.GetParticles()[0].position.y << " "
            << system.GetParticles()[0].position.z;
        World::DestroyImmediate(&system.GetSceneObject());
    }
}

TEST_F(ParticleSystemTest, ParticlesMoveWithTheObjectOrStayInTheWorld)
{
    // The object is scaled by 2 and moves by 10 after the particle is born. In local space the
    // particle comes along, and its metre becomes two unless the scale is for the shape alone. In
    // the world it stays behind, but still flies at the doubled speed.
    for (const auto [space, scaling, place] : {std::tuple(ParticleSpace::Local, ParticleMain::ScalingMode::Hierarchy, Vector3{10, 0, 2}),
                                               std::tuple(ParticleSpace::Local, ParticleMain::ScalingMode::Shape, Vector3{10, 0, 1}),
                                               std::tuple(ParticleSpace::World, ParticleMain::ScalingMode::Hierarchy, Vector3{0, 0, 2})}) {
        ParticleSystem& system = Make();
        system.main.simulationSpace = space;
        system.main.scalingMode = scaling;
        system.GetTransform().SetLocalScale({2, 2, 2});
        system.Emit(1);
        system.GetTransform().SetPosition({10, 0, 0});
        system.Simulate(1, true, false);
        // Places are kept in the space of the simulation, so they have to be converted before they
        // are compared.
        ExpectNear(system.GetSimulationToWorld().TransformPoint(system.GetParticles()[0].position), place, "place");
        World::DestroyImmediate(&system.GetSceneObject());
    }

    ParticleSystem& system = Make();
    system.main.simulationSpace = ParticleSpace::World;
    system.main.startSpeed = 0;
    system.emission = {.enabled = true, .rateOverDistance = 2, .rateOverTime = 0};
    // The first frame fixes the place from which the distance is measured. The jump of 10 metres
    // at 2 per metre then gives 20 particles, half a metre apart.
    World::Frame(0.02f);
    system.GetTransform().SetPosition({10, 0, 0});
    World::Frame(0.02f);
    ASSERT_EQ(system.GetParticleCount(), 20);
    for (int i = 0; i < 20; ++i)
        EXPECT_NEAR(system.GetParticles()[i].position.x, 0.5f * float(i + 1), 0.01f) << "They lie along its way.";
}

TEST_F(ParticleSystemTest, ShapesHoldTheirParticles)
{
    using Type = ParticleShape::Type;
    // The fourth vertex belongs to no triangle, so a particle at (9, 9, 9) would show that
    // vertices are used instead of the surface. The triangle winds so that it faces back, and the
    // particles must leave that way.
    Mesh& mesh = World::CreateAsset<Mesh>();
    mesh.SetVertices(std::array<Vector3, 4>{{{0, 0, 0}, {0, 1, 0}, {1, 0, 0}, {9, 9, 9}}});
    mesh.SetTriangles(std::array{0, 1, 2});
    SceneObject& surface = SceneObject::Create("Surface");
    surface.GetTransform().SetPosition({0, 0, 7});
    // The shape is given a renderer; the mesh comes from the filter on the same object.
    surface.AddComponent<MeshFilter>().mesh = &mesh;
    // The bounds belong to the radius of 2 and the angle of 30 degrees that each system gets
    // below. Slightly larger numbers such as 2.001 allow for rounding.
    const struct {
        Type type;
        bool (*holds)(Vector3 place, Vector3 direction);
    } cases[] = {
        {Type::Sphere, [](Vector3 p, Vector3 d) { return Length(p) <= 2.001f && Dot(p, d) >= 0; }},
        {Type::SphereShell, [](Vector3 p, Vector3) { return std::abs(Length(p) - 2) < 0.001f; }},
        {Type::Hemisphere, [](Vector3 p, Vector3) { return Length(p) <= 2.001f && p.z >= 0; }},
        {Type::Cone, [](Vector3 p, Vector3 d) { return p.z == 0 && Length(p) <= 2.001f && AngleBetween(d, Vector3::forward) <= 30.01f; }},
        {Type::ConeVolume, [](Vector3 p, Vector3) { return p.z >= 0 && p.z <= 5 && Length(Vector2{p.x, p.y}) <= 2 + 5 * 0.5f; }},
        {Type::BoxShell, [](Vector3 p, Vector3) { return std::max({std::abs(p.x), std::abs(p.y), std::abs(p.z)}) == 0.5f; }},
        {Type::CircleEdge, [](Vector3 p, Vector3) { return p.z == 0 && std::abs(Length(p) - 2) < 0.001f; }},
        {Type::Donut, [](Vector3 p, Vector3) { return std::abs(Length(Vector2{p.x, p.y}) - 2) < 0.21f && std::abs(p.z) < 0.21f; }},
        {Type::MeshRenderer, [](Vector3 p, Vector3 d) { return IsNear(p.z, 7.f) && p.x >= 0 && p.x + p.y <= 1.001f && d.z < -0.99f; }},
    };
    for (const auto& [type, holds] : cases) {
        ParticleSystem& system = Make();
        // Each case gets a renderer, though it matters for the last type alone.
        system.shape = {.angle = 30, .enabled = true, .radius = 2, .shapeType = type, .renderer = &surface.AddComponent<MeshRenderer>()};
        system.Emit(200);
        Vector3 sum;
        for (const Particle& particle : system.GetParticles()) {
            EXPECT_TRUE(holds(particle.position, particle.velocity))
                << int(type) << ": " << particle.position.x << " " << particle.position.y << " " << particle.position.z;
            sum += particle.position;
        }
        // Guards against a shape that puts all its particles in one permitted spot.
        EXPECT_NE(system.GetParticles()[0].position, system.GetParticles()[1].position);
        // Shapes around the origin average out near x = 0. The triangle spans x from 0 to 1 with a
        // mean of a third, so it is left out.
        if (type != Type::MeshRenderer)
            EXPECT_LT(std::abs(sum.x / 200), 0.3f) << int(type) << ": They lie on all sides.";
    }
}

// One particle brings its own values, the others take them from the system. After 1 of 2 seconds
// both curves are at one half: the size of 4 becomes 2 and the alpha 0.5, while the red stays free
// of green.
TEST_F(ParticleSystemTest, LooksFollowTheModulesAndOwnValues)
{
    ParticleSystem& system = Make();
    system.main.startLifetime = 2;
    system.main.maxParticles = 3;
    system.main.startSize = {1, 3};
    system.sizeOverLifetime = {.enabled = true, .size = AnimationCurve::Linear(0, 1, 1, 0)};
    system.colorOverLifetime = {.color = Gradient{.alphaKeys = {{1, 0}, {0, 1}}}, .enabled = true};
    system.Emit(
        {.position = Vector3{0, 5, 0}, .velocity = Vector3::zero, .startSize = Vector3{4, 4, 4}, .startColor = Color32{255, 0, 0, 255}}, 1);
    // The maximum is 3 and one is there already, so two of these five are made.
    system.Emit(5);
    ASSERT_EQ(system.GetParticleCount(), 3);
    system.Simulate(1, true, false);
    // The first one emitted is still the first in the list. Its own velocity of zero replaces the
    // start speed, so it hasn't moved.
    const Particle& own = system.GetParticles()[0];
    EXPECT_EQ(own.position, Vector3(0, 5, 0));
    EXPECT_NEAR(system.GetSize(own).x, 2, 0.001f);
    EXPECT_NEAR(system.GetColor(own).a, 0.5f, 0.01f);
    EXPECT_EQ(system.GetColor(own).g, 0);
    const Particle &a = system.GetParticles()[1], &b = system.GetParticles()[2];
    EXPECT_TRUE(a.startSize.x != b.startSize.x && a.startSize.x >= 1 && a.startSize.x <= 3);
}

TEST_F(ParticleSystemTest, SomeParticlesCarryALight)
{
    ParticleSystem& system = Make();
    // The model is an object of its own and not below the system, so it isn't counted among the
    // system's lights.
    Light& model = SceneObject::Create("Glow").AddComponent<Light>();
    model.type = LightType::Point;
    system.lights = {.enabled = true, .light = &model, .maxLights = 2, .ratio = 1};
    const auto countLights = [&] { return system.GetSceneObject().GetComponentsInChildren<Light>().size(); };
    // Each of the three should have a light by the ratio of 1, but the maximum allows two.
    system.Emit(3);
    World::Frame(0.5f);
    std::size_t shining = 0;
    for (const Light* light : system.GetSceneObject().GetComponentsInChildren<Light>()) {
        EXPECT_EQ(light->type, LightType::Point);
        EXPECT_GT(light->GetTransform().GetPosition().z, 0);
        shining += light->IsActiveAndEnabled();
    }
    EXPECT_EQ(shining, 2u);
    // The copy takes over the light objects as children, but no particles that they could belong
    // to, so they must go out.
    SceneObject& copy = World::Instantiate(system.GetSceneObject());
    World::Frame(0.1f);
    for (const Light* light : copy.GetComponentsInChildren<Light>())
        EXPECT_FALSE(light->IsEnabled()) << "The copy has no particles yet.";
    system.Clear();
    for (const Light* light : system.GetSceneObject().GetComponentsInChildren<Light>())
        EXPECT_FALSE(light->IsEnabled());
    // Lights that aren't needed are switched off and kept, not destroyed.
    EXPECT_EQ(countLights(), 2u);
}

TEST_F(ParticleSystemTest, RunsInRealTimeAndFromItsMiddle)
{
    ParticleSystem& system = Make();
    system.main.useUnscaledTime = true;
    system.Emit(1);
    // The time of the game stands still, so whatever moves now uses real time.
    Time::scale = 0;
    World::Frame(0.1f);
    EXPECT_NEAR(system.GetParticles()[0].position.z, 0.1f, 0.001f);
    system.Pause();
    World::Frame(0.1f);
    EXPECT_NEAR(system.GetParticles()[0].position.z, 0.1f, 0.001f);

    system.main.prewarm = system.emission.enabled = true;
    system.main.startLifetime = 2;
    // Removes the particle from before, so that the count below comes from prewarming alone.
    system.Stop();
    system.Clear();
    system.Play();
    // Space and place change after the start but before the first frame. The expected x of 100
    // means that prewarming waits for that frame; done at the start, it would leave the particles
    // around 0.
    system.main.simulationSpace = ParticleSpace::World;
    system.GetTransform().SetPosition({100, 0, 0});
    // A frame without length adds no time of its own. The 20 particles that live for 2 seconds
    // each must all come from the loop run in advance.
    World::Frame(0);
    EXPECT_NEAR(system.GetParticleCount(), 20, 1) << "As after a whole loop.";
    EXPECT_NEAR(system.GetParticles()[0].position.x, 100, 5) << "It may be placed after it has begun.";
}

} // namespace
