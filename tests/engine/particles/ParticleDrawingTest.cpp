#include "engine/SceneObject.h"
#include "engine/World.h"
#include "engine/graphics/Camera.h"
#include "engine/graphics/Material.h"
#include "engine/graphics/Mesh.h"
#include "engine/particles/ParticleSystem.h"
#include "engine/particles/ParticleSystemRenderer.h"
#include "tests/support/PictureTest.h"

namespace
{

/// The pictures are 16 metres wide and 9.6 high, with the origin in the middle.
class ParticleDrawingTest : public PictureTest
{
protected:
    static ParticleSystemRenderer& Make(Vector3 place, const char* shader, Color color)
    {
        SceneObject& object = SceneObject::Create("Particles");
        object.GetTransform().SetPosition(place);
        auto& system = object.AddComponent<ParticleSystem>();
        system.useAutoRandomSeed = false;
        system.randomSeed = 7;
        system.main.startSize = {0.5f, 1.2f};
        system.main.startSpeed = {1, 3};
        system.main.startColor = color;
        system.shape = {.angle = 40, .enabled = true, .radius = 0.3f};
        system.GetTransform().SetRotation(Quaternion::Euler(-90, 0, 0)); // Upwards.
        auto& renderer = object.AddComponent<ParticleSystemRenderer>();
        renderer.SetMaterial(&World::CreateAsset<Material>(*Shader::Find(shader)));
        return renderer;
    }
};

/// From left to right: soft dots that fade, sparks that stretch along their flight, turned squares as meshes, and trails. Then two frames
/// of a sheet.
TEST_F(ParticleDrawingTest, Kinds)
{
    Camera& camera = SceneObject::Create("Camera").AddComponent<Camera>();
    camera.GetTransform().SetPosition({0, 0, -10});
    camera.orthographic = true;
    camera.orthographicSize = 4.8f;
    camera.backgroundColor = {0.2f, 0.2f, 0.3f, 1};

    const auto run = [](ParticleSystemRenderer& renderer, int count) -> ParticleSystem& {
        auto& system = renderer.GetSceneObject().RequireComponent<ParticleSystem>();
        system.Play(); // With the seed, which it didn't have when it was added.
        system.Emit(count);
        system.Simulate(1.2f, true, false);
        return system;
    };
    ParticleSystemRenderer& smoke = Make({-6, -3, 0}, "Zub/Particles/Blended", {0.9f, 0.9f, 0.9f, 1});
    auto& smokeSystem = smoke.GetSceneObject().RequireComponent<ParticleSystem>();
    smokeSystem.colorOverLifetime = {.color = Gradient{.alphaKeys = {{1, 0}, {0, 0.5f}}}, .enabled = true};
    smokeSystem.emission = {.enabled = true, .rateOverTime = 20};
    run(smoke, 0);

    ParticleSystemRenderer& sparks = Make({-2.5f, -3, 0}, "Zub/Particles/Additive", {1, 0.6f, 0.2f, 1});
    sparks.renderMode = ParticleSystemRenderer::RenderMode::Stretch;
    sparks.velocityScale = 0.3f;
    auto& sparkSystem = sparks.GetSceneObject().RequireComponent<ParticleSystem>();
    sparkSystem.main.startSize = 0.25f;
    sparkSystem.main.gravityModifier = 0.2f;
    run(sparks, 12);

    Mesh& square = World::CreateAsset<Mesh>();
    square.SetVertices(std::array<Vector3, 4>{{{-0.5f, -0.5f, 0}, {-0.5f, 0.5f, 0}, {0.5f, 0.5f, 0}, {0.5f, -0.5f, 0}}});
    square.SetTriangles(std::array{0, 1, 2, 0, 2, 3});
    ParticleSystemRenderer& meshes = Make({2, -3, 0}, "Zub/Unlit/VertexColourAlpha", {0.3f, 0.8f, 0.4f, 1});
    meshes.renderMode = ParticleSystemRenderer::RenderMode::Mesh;
    meshes.meshes = {&square};
    meshes.GetSceneObject().RequireComponent<ParticleSystem>().main.startRotation = {0, 3};
    run(meshes, 6);

    ParticleSystemRenderer& trails = Make({6, -3, 0}, "Zub/Particles/Additive", {0.4f, 0.7f, 1, 1});
    trails.renderMode = ParticleSystemRenderer::RenderMode::None;
    trails.trailMaterial = trails.GetMaterial();
    auto& trailSystem = trails.GetSceneObject().RequireComponent<ParticleSystem>();
    trailSystem.trails = {.enabled = true, .lifetime = 0.2f, .widthOverTrail = AnimationCurve::Linear(0, 1, 1, 0)};
    trailSystem.main.startSize = 0.4f;
    trailSystem.noise = {.enabled = true, .strength = 0.6f};
    run(trails, 6);

    ExpectFrame("engine/particles/pictures/Kinds.png");
}

} // namespace
