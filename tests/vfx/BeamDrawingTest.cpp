/*
 * Renders small scenes and checks the pixels. The first test draws beams, tracers and a shadow
 * into one frame and hands it to ExpectFrame with the name of a picture; the other two read the
 * screen back and look at the colours of its pixels. MakeLine and MakeBoard supply the first scene
 * with lines and flat boards. A frame has to run between a change to the scene and ReadScreen, or
 * the picture is still the old one.
 */
#include "engine/SceneObject.h"
#include "engine/World.h"
#include "engine/graphics/Camera.h"
#include "engine/graphics/Image.h"
#include "engine/graphics/Light.h"
#include "engine/graphics/LineRenderer.h"
#include "engine/graphics/Material.h"
#include "engine/graphics/Mesh.h"
#include "engine/graphics/MeshRenderer.h"
#include "engine/graphics/Texture.h"
#include "engine/particles/ParticleSystem.h"
#include "engine/particles/ParticleSystemRenderer.h"
#include "tests/support/PictureTest.h"
#include "vfx/EffectServices.h"
#include "vfx/LineBeams.h"
#include "vfx/Lissajous.h"
#include "vfx/ParticleHelpers.h"
#include "vfx/look/RenderTargetManager.h"

namespace
{

class BeamDrawingTest : public PictureTest
{
protected:
    static LineRenderer& MakeLine(Vector3 place, Color color)
    {
        auto& line = SceneObject::Create("Beam").AddComponent<LineRenderer>();
        line.GetTransform().SetPosition(place);
        line.SetMaterial(&World::CreateAsset<Material>(*Shader::Find("Zub/Particles/Additive")));
        line.startWidth = line.endWidth = 0.3f;
        // A single colour key gives the line the same colour from end to end.
        line.colors = {.colorKeys = {{color, 0}}};
        return line;
    }
    static void MakeBoard(Vector3 place, Vector3 size, Color color)
    {
        // A unit square in the xz plane around the origin, so x and z of the size are the full
        // extents: {14, 1, 9} covers x from -7 to 7 and z from -4.5 to 4.5. The y of the size
        // changes nothing, as the corners have y = 0.
        static constexpr std::array<Vector3, 4> corners{{{-0.5f, 0, -0.5f}, {-0.5f, 0, 0.5f}, {0.5f, 0, 0.5f}, {0.5f, 0, -0.5f}}};
        Mesh& mesh = World::CreateAsset<Mesh>();
        mesh.SetVertices(corners);
        mesh.SetNormals(std::array<Vector3, 4>{Vector3::up, Vector3::up, Vector3::up, Vector3::up});
        // The two triangles share the diagonal from corner 0 to corner 2. Both run clockwise seen
        // from above, with x to the right and z upwards; the order decides which side is the
        // front.
        mesh.SetTriangles(std::array{0, 1, 2, 0, 2, 3});
        SceneObject& board = SceneObject::Create("Board");
        board.GetTransform().SetPosition(place);
        board.GetTransform().SetLocalScale(size);
        board.AddComponent<MeshFilter>().mesh = &mesh;
        Material& material = World::CreateAsset<Material>(*Shader::Find("Lit"));
        material.SetColor("_Color", color);
        board.AddComponent<MeshRenderer>().SetMaterial(&material);
    }
};

/// From behind to the front: a wave, a straight beam, a board that throws its shadow to the right, and three tracers.
TEST_F(BeamDrawingTest, BeamsTracersAndAShadow)
{
    Camera& camera = SceneObject::Create("Camera").AddComponent<Camera>();
    camera.GetTransform().SetPosition({0, 10, -6});
    camera.GetTransform().LookAt({});
    camera.orthographic = true;
    camera.orthographicSize = 4.8f;
    // Whatever camera id an effect asks for, it gets this one.
    EffectServices::camera = Bind([&camera](std::string_view) { return &camera; });
    Light& sun = SceneObject::Create("Sun").AddComponent<Light>();
    // The light falls to the right and down at 45 degrees. The small board lies 1.5 above the
    // large one, so its shadow is moved by 1.5: from x between -3 and -1 to x between -1.5 and
    // 0.5.
    sun.GetTransform().SetRotation(Quaternion::Euler(45, 90, 0));
    sun.color = {0.4f, 0.4f, 0.4f, 1};
    sun.shadows = Light::ShadowType::Hard;
    MakeBoard({0, 0, 0}, {14, 1, 9}, Color::white);
    MakeBoard({-2, 1.5f, -1}, {2, 1, 2}, {0.4f, 1, 0.4f, 1});

    auto& wave = MakeLine({-6, 1, 3.5f}, {0.3f, 0.6f, 1, 1}).GetSceneObject().AddComponent<LineWave>();
    wave.straight = false;
    wave.lengh = 12;
    wave.freq = 0.3f;
    wave.amp2 = 0;
    Transform& end = SceneObject::Create("End").GetTransform();
    // Same height and depth as the start of the red line at x = -6, so that beam runs 12 units
    // along x.
    end.SetPosition({6, 1, 1.5f});
    MakeLine({-6, 1, 1.5f}, {1, 0.3f, 0.2f, 1}).GetSceneObject().AddComponent<LineWave>().targetOptional = &end;

    RenderTargetManager& manager = *RenderTargetManager::Instance();
    for (int i = 0; i < 3; ++i) {
        // The tracers start at x = 0, 2 and 4 and z = -4, -3.3 and -2.6; each is 2.5 long and 0.5
        // wide.
        const Vector3 start{float(i) * 2, 1, -4 + float(i) * 0.7f}, along{2.5f, 0, 0}, aside{0, 0, 0.25f};
        const std::array places{start - aside, start + aside, start + along - aside, start + along + aside};
        for (int corner = 0; corner < 4; ++corner) {
            manager.SetVertexPosition(corner, places[corner]);
            // Corners 0 and 1 lie at the start and are transparent, 2 and 3 at the far end are
            // opaque, so a tracer fades in along its length.
            manager.SetVertexColour(corner, corner < 2 ? Color{1, 0.8f, 0.2f, 0} : Color{1, 0.8f, 0.2f, 1});
        }
        // The corner numbers begin at 0 again in the next round, so this has to follow the fourth
        // corner.
        manager.NextTrail();
    }
    ExpectFrame("vfx/pictures/Beams.png");
}

TEST_F(BeamDrawingTest, AFigureCoversThePictureOfASwayingCamera)
{
    SceneObject& viewer = SceneObject::Create("Camera");
    viewer.AddComponent<Camera>();
    auto& figure = viewer.AddComponent<Lissajous>();
    const auto findRed = [] {
        World::Frame(0.01f);
        const Image screen = RenderTexture::ReadScreen();
        // A set counts a column once, however many of its pixels are red. Four values make a
        // pixel, so i * 4 is its red and i * 4 + 1 its green.
        std::set<int> columns;
        for (int i = 0; i < width * height; ++i)
            if (screen.pixels[i * 4] > 100 && screen.pixels[i * 4 + 1] == 0)
                columns.insert(i % width);
        return columns.size();
    };
    EXPECT_GT(findRed(), std::size_t(width * 9 / 10));
    // Nothing in the test turns the viewer, so this rotation comes from the figure's component.
    EXPECT_GT(AngleBetween(viewer.GetTransform().GetRotation(), {}), 0.1f);
    figure.SetEnabled(false);
    EXPECT_EQ(findRed(), 0u);
}

/// The lamp is in the middle, with a large mote on each side.
TEST_F(BeamDrawingTest, DustIsSeenInTheBeamOfItsLamp)
{
    Camera& camera = SceneObject::Create("Camera").AddComponent<Camera>();
    camera.GetTransform().SetPosition({0, 0, -10});
    camera.orthographic = true;
    camera.orthographicSize = 4.8f;
    camera.backgroundColor = Color::black;
    SceneObject& lamp = SceneObject::Create("Lamp");
    auto& motes = lamp.AddComponent<ParticleSystem>();
    // In world space the motes stay at x = -3 and 3 while the lamp turns; in its own space they
    // would turn with it.
    motes.main.simulationSpace = ParticleSpace::World;
    lamp.AddComponent<PassParticleCentreToSystem>();
    lamp.AddComponent<ParticleSystemRenderer>().SetMaterial(&World::CreateAsset<Material>(*Shader::Find("Zub/Effects/Dust")));
    for (const float x : {-3.f, 3.f})
        motes.Emit({.position = Vector3{x, 0, 0}, .velocity = Vector3::zero, .startSize = Vector3::one * 2}, 1);
    for (const bool isTurnedRight : {false, true}) {
        // A turn of 90 degrees about y points forward along +x, to the right mote, and -90 points
        // to the left one.
        lamp.GetTransform().SetRotation(Quaternion::Euler(0, isTurnedRight ? 90 : -90, 0));
        World::Frame(0.01f);
        const Image screen = RenderTexture::ReadScreen();
        // The red value on the middle row of the screen. Checking both sides shows that one mote
        // is lit while the other stays dark.
        const auto isSeen = [&](int x) { return screen.pixels[(height / 2 * width + x) * 4] > 50; };
        EXPECT_EQ(isSeen(width / 2 + 30), isTurnedRight);
        EXPECT_EQ(isSeen(width / 2 - 30), !isTurnedRight);
    }
}

} // namespace
