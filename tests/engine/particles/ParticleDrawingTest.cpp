/*
 * Checks what particles look like, in two ways. One test draws four kinds of particle systems side
 * by side and compares the frame with a stored picture; this needs a fixed seed, set before the
 * system plays. The others draw nothing: they let the renderer build its mesh for a camera and
 * read the texture coordinates or the places of the vertices from it. All of them get their system
 * from the same helper, which turns it upwards and gives it a material.
 */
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
        // The seed has to be fixed, since sizes, speeds and directions are drawn from ranges and a
        // picture must come out the same each time.
        system.useAutoRandomSeed = false;
        system.randomSeed = 7;
        system.main.startSize = {0.5f, 1.2f};
        system.main.startSpeed = {1, 3};
        system.main.startColor = color;
        system.shape = {.angle = 40, .enabled = true, .radius = 0.3f};
        // Particles fly along the object's forward axis, which a turn of -90 degrees about x
        // points up.
        system.GetTransform().SetRotation(Quaternion::Euler(-90, 0, 0)); // Upwards.
        auto& renderer = object.AddComponent<ParticleSystemRenderer>();
        renderer.SetMaterial(&World::CreateAsset<Material>(*Shader::Find(shader)));
        return renderer;
    }
};

/// From left to right: soft dots that fade, sparks that stretch along their flight, turned squares as meshes, and trails.
TEST_F(ParticleDrawingTest, Kinds)
{
    Camera& camera = SceneObject::Create("Camera").AddComponent<Camera>();
    camera.GetTransform().SetPosition({0, 0, -10});
    camera.orthographic = true;
    // Half the height: 9.6 metres from top to bottom.
    camera.orthographicSize = 4.8f;
    camera.backgroundColor = {0.2f, 0.2f, 0.3f, 1};

    // Brings a system to the age at which it is drawn: it starts, emits the given number at once
    // and runs for 1.2 seconds without a frame of the world.
    const auto run = [](ParticleSystemRenderer& renderer, int count) -> ParticleSystem& {
        auto& system = renderer.GetSceneObject().RequireComponent<ParticleSystem>();
        system.Play(); // With the seed, which it didn't have when it was added.
        system.Emit(count);
        system.Simulate(1.2f, true, false);
        return system;
    };
    ParticleSystemRenderer& smoke = Make({-6, -3, 0}, "Zub/Particles/Blended", {0.9f, 0.9f, 0.9f, 1});
    auto& smokeSystem = smoke.GetSceneObject().RequireComponent<ParticleSystem>();
    // The alpha falls from 1 to 0 by the middle of the lifetime, so older dots are there but can't
    // be seen.
    smokeSystem.colorOverLifetime = {.color = Gradient{.alphaKeys = {{1, 0}, {0, 0.5f}}}, .enabled = true};
    // A steady stream instead of one burst, so that the picture holds dots of many ages. That is
    // why it is run with a count of 0.
    smokeSystem.emission = {.enabled = true, .rateOverTime = 20};
    run(smoke, 0);

    ParticleSystemRenderer& sparks = Make({-2.5f, -3, 0}, "Zub/Particles/Additive", {1, 0.6f, 0.2f, 1});
    sparks.renderMode = ParticleSystemRenderer::RenderMode::Stretch;
    sparks.velocityScale = 0.3f;
    auto& sparkSystem = sparks.GetSceneObject().RequireComponent<ParticleSystem>();
    sparkSystem.main.startSize = 0.25f;
    sparkSystem.main.gravityModifier = 0.2f;
    run(sparks, 12);

    // One metre wide with its centre at the origin, so that it turns about its middle. Its two
    // triangles share the diagonal from corner 0 to corner 2.
    Mesh& square = World::CreateAsset<Mesh>();
    square.SetVertices(std::array<Vector3, 4>{{{-0.5f, -0.5f, 0}, {-0.5f, 0.5f, 0}, {0.5f, 0.5f, 0}, {0.5f, -0.5f, 0}}});
    square.SetTriangles(std::array{0, 1, 2, 0, 2, 3});
    ParticleSystemRenderer& meshes = Make({2, -3, 0}, "Zub/Unlit/VertexColourAlpha", {0.3f, 0.8f, 0.4f, 1});
    meshes.renderMode = ParticleSystemRenderer::RenderMode::Mesh;
    meshes.meshes = {&square};
    meshes.GetSceneObject().RequireComponent<ParticleSystem>().main.startRotation = {0, 3};
    run(meshes, 6);

    ParticleSystemRenderer& trails = Make({6, -3, 0}, "Zub/Particles/Additive", {0.4f, 0.7f, 1, 1});
    // The particles themselves aren't drawn, which leaves their trails alone in the picture.
    trails.renderMode = ParticleSystemRenderer::RenderMode::None;
    trails.trailMaterial = trails.GetMaterial();
    auto& trailSystem = trails.GetSceneObject().RequireComponent<ParticleSystem>();
    trailSystem.trails = {.enabled = true, .lifetime = 0.2f, .widthOverTrail = AnimationCurve::Linear(0, 1, 1, 0)};
    trailSystem.main.startSize = 0.4f;
    // Without the noise the trails would be nearly straight lines.
    trailSystem.noise = {.enabled = true, .strength = 0.6f};
    run(trails, 6);

    ExpectFrame("engine/particles/pictures/Kinds.png");
}

/// On a sheet of four by two frames, which begin in the upper left corner.
TEST_F(ParticleDrawingTest, ParticlesShowTheFrameOfTheirAge)
{
    ParticleSystemRenderer& renderer = Make({}, "Zub/Particles/Blended", Color::white);
    auto& system = renderer.GetSceneObject().RequireComponent<ParticleSystem>();
    const Camera& camera = SceneObject::Create("Camera").AddComponent<Camera>();
    using Animation = ParticleTextureSheet::Animation;
    // The part is the expected piece of the sheet, with v growing upwards. An age of 0.7 in eight
    // frames is 5.6, so frame 5: second column, lower row, at (0.25, 0). With two cycles 1.4
    // leaves 0.4, so frame 3 at (0.75, 0.5). In a single row of four it is 2.8, so frame 2 of the
    // lower row. A flipped part starts at its right edge and has a negative width.
    const struct {
        Animation animation;
        int cycles;
        float flip, age;
        Rect part;
    } cases[] = {
        {Animation::WholeSheet, 1, 0, 0.01f, {0, 0.5f, 0.25f, 0.5f}},    {Animation::WholeSheet, 1, 0, 0.7f, {0.25f, 0, 0.25f, 0.5f}},
        {Animation::WholeSheet, 2, 0, 0.7f, {0.75f, 0.5f, 0.25f, 0.5f}}, {Animation::WholeSheet, 1, 1, 0.7f, {0.5f, 0, -0.25f, 0.5f}},
        {Animation::SingleRow, 1, 0, 0.7f, {0.5f, 0, 0.25f, 0.5f}},
    };
    for (const auto& [animation, cycles, flip, age, part] : cases) {
        system.textureSheetAnimation = {.animation = animation,
                                        .cycleCount = cycles,
                                        .enabled = true,
                                        .flipU = flip,
                                        .numTilesX = 4,
                                        .numTilesY = 2,
                                        .rowIndex = 1,
                                        .useRandomRow = false};
        system.Clear();
        system.Emit({.startLifetime = 1}, 1);
        // With a lifetime of 1 the age can be set directly, and nothing needs to be simulated.
        system.GetParticles()[0].remainingLifetime = 1 - age;
        renderer.FaceCamera(camera);
        const std::span<const Vector2> uvs = renderer.GetMesh()->GetUvs();
        ASSERT_EQ(uvs.size(), 4u);
        // Corner 0 is the lower left and corner 2 the upper right, so these two settle the whole
        // rectangle, its mirroring included.
        EXPECT_TRUE(IsNear(uvs[0], part.GetMinimum()) && IsNear(uvs[2], part.GetMaximum()))
            << cycles << " " << age << ": " << uvs[0].x << " " << uvs[0].y << " " << uvs[2].x << " " << uvs[2].y;
    }
}

/// The last one is drawn over the others.
TEST_F(ParticleDrawingTest, ParticlesAreSorted)
{
    using enum ParticleSystemRenderer::SortMode;
    ParticleSystemRenderer& renderer = Make({}, "Zub/Particles/Blended", Color::white);
    // Takes back the upward turn of the helper, so that the particles lie one behind the other
    // along the camera's view.
    renderer.GetTransform().SetRotation({});
    auto& system = renderer.GetSceneObject().RequireComponent<ParticleSystem>();
    const Camera& camera = SceneObject::Create("Camera").AddComponent<Camera>();
    // The order of age differs from the order of distance: the one at 7 is the oldest and the
    // nearest, the one at 8 the youngest and in the middle. So each mode has a result of its own.
    for (const float place : {7.f, 9.f, 8.f})
        system.Emit({.position = Vector3{0, 0, place}}, 1);
    for (const auto& [mode, places] : {std::pair(Distance, std::array{9.f, 8.f, 7.f}), std::pair(OldestInFront, std::array{8.f, 9.f, 7.f}),
                                       std::pair(YoungestInFront, std::array{7.f, 9.f, 8.f})}) {
        renderer.sortMode = mode;
        renderer.FaceCamera(camera);
        // Each particle has four vertices in a row, and all four are as far away as its centre
        // because the quad faces the camera.
        for (std::size_t i = 0; i < 3; ++i)
            EXPECT_NEAR(renderer.GetMesh()->GetVertices()[i * 4].z, places[i], 0.001f) << int(mode);
    }
}

} // namespace
