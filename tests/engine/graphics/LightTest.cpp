/*
 * Checks lights, shadows, baked light, reflections and the choices of a material by the colour of
 * single points on a floor and a cube. The fixture builds the same scene for each test; a test
 * changes one thing at a time and calls Look, which draws a new frame and reads the pixel at a
 * place in the world. Because each Look draws again, changes take effect in the next one and build
 * up, so a test has to undo what shouldn't affect its later steps.
 */
#include "engine/graphics/Light.h"

#include "engine/Assets.h"
#include "engine/Files.h"
#include "engine/SceneObject.h"
#include "engine/Transform.h"
#include "engine/World.h"
#include "engine/graphics/Camera.h"
#include "engine/graphics/Image.h"
#include "engine/graphics/LightProbes.h"
#include "engine/graphics/Material.h"
#include "engine/graphics/Mesh.h"
#include "engine/graphics/MeshRenderer.h"
#include "engine/graphics/Texture.h"
#include "tests/support/PictureTest.h"

namespace
{

/// A white floor, seen from above, with a cube of a metre in its middle. The sun comes from the left, so that its shadow is a metre long.
class LightTest : public PictureTest
{
protected:
    // The members are already created when this body runs, so it only arranges them. The cube mesh
    // stands on its origin, one metre high; lowering the floor by 1 therefore puts its top at y =
    // 0. The sun shines towards +x, 45 degrees down, and the shadow covers x = 0.5 to 1.5.
    LightTest()
    {
        RenderSettings::ambientColor = Color{0.2f, 0.2f, 0.2f, 1};
        camera.GetTransform().SetPosition({0, 20, 0});
        camera.GetTransform().SetRotation(Quaternion::Euler(90, 0, 0));
        camera.orthographic = true;
        camera.orthographicSize = 4.8f;
        sun.GetTransform().SetRotation(Quaternion::Euler(45, 90, 0));
        sun.shadows = Light::ShadowType::Hard;
        floor.GetTransform().SetPosition({0, -1, 0});
        floor.GetTransform().SetLocalScale({30, 1, 30});
    }
    // The folder is shared by the whole program, and would otherwise stay set for the tests that
    // follow.
    ~LightTest() override { Files::packageFolder.clear(); }

    // Sets the folder here and not in the constructor, because the members call this before the
    // constructor's body runs. Each call creates its own material, so a test can change the cube
    // without touching the floor.
    static MeshRenderer& ShowCube(const char* shader = "Lit")
    {
        Files::packageFolder = "sample";
        SceneObject& object = SceneObject::Create("Cube");
        object.AddComponent<MeshFilter>().mesh = Assets::Load<Mesh>("meshes/Cube.json");
        MeshRenderer& renderer = object.AddComponent<MeshRenderer>();
        renderer.SetMaterial(&World::CreateAsset<Material>(*Shader::Find(shader)));
        return renderer;
    }

    /// What the next frame shows there, from 0 to 1.
    Color Look(Vector3 place) const
    {
        World::Frame(0);
        const Image screen = RenderTexture::ReadScreen();
        const Vector3 pixel = camera.WorldToScreen(place);
        // The place has to be inside the picture, as nothing checks the index. Looking down, the
        // pixel shows whatever is topmost there, so {0, 1, 0} means the top of the cube. The alpha
        // is set to 1 whatever the screen holds, so colours can be compared whole.
        const std::uint8_t* colors = &screen.pixels[(int(pixel.y) * width + int(pixel.x)) * 4];
        return Color{float(colors[0]), float(colors[1]), float(colors[2]), 255} / 255;
    }

    Camera& camera = SceneObject::Create("Camera").AddComponent<Camera>();
    Light& sun = SceneObject::Create("Sun").AddComponent<Light>();
    MeshRenderer& floor = ShowCube();
    MeshRenderer& cube = ShowCube();
    static constexpr Vector3 inShadow{1, 0, 0}, inSunlight{-1, 0, 0};
    // The bright value is the ambient 0.2 plus the cosine of 45 degrees, 0.707.
    static constexpr float dark = 0.2f, bright = 0.907f; ///< ambient light alone, and with the sun at 45 degrees
};

TEST_F(LightTest, ShadowsFallWhereTheyShould)
{
    // Looks at both places each time, so that a change that darkens or brightens the whole floor
    // doesn't pass for a shadow.
    const auto expect = [&](float brightness, const char* why) {
        EXPECT_NEAR(Look(inShadow).r, brightness, 0.01f) << why;
        EXPECT_NEAR(Look(inSunlight).r, bright, 0.01f) << why;
    };
    expect(dark, "a shadow");
    // A shadow colour of one half takes away only half of the sun, as does a strength of one half
    // below: (0.2 + 0.907) / 2 is about 0.55.
    Shader::globals->SetColor("shadowColor", {0.5f, 0.5f, 0.5f, 1});
    expect((dark + bright) / 2, "a bright shadow");
    Shader::globals->Clear();
    sun.shadowStrength = 0.5f;
    expect((dark + bright) / 2, "a weak shadow");
    sun.shadowStrength = 1;

    cube.SetCastShadows(false);
    expect(bright, "the cube throws none");
    cube.shadowCastingMode = Renderer::ShadowCastingMode::ShadowsOnly;
    expect(dark, "the cube itself is unseen");
    // With the cube unseen, this pixel shows the floor beneath it, which lies in its shadow.
    EXPECT_NEAR(Look({0, 1, 0}).r, dark, 0.01f);
    cube.shadowCastingMode = Renderer::ShadowCastingMode::On;

    floor.receiveShadows = false;
    expect(bright, "the floor receives none");
    floor.receiveShadows = true;
    // The camera is 20 metres above the floor, so a distance of 15 ends in the air.
    RenderSettings::shadowDistance = 15.f;
    expect(bright, "they end before the floor");
    RenderSettings::shadowDistance = 10'000.f;
    expect(dark, "they reach far");
    camera.nearClip = -10;
    expect(dark, "the view begins behind the camera");
    sun.shadows = Light::ShadowType::None;
    expect(bright, "the sun throws none");
}

TEST_F(LightTest, StraightEdgesOfShadowsStayStraight)
{
    // A long wall, askew in the light and so near that a pixel of the shadows' map covers five of the picture.
    sun.shadowResolution = Light::ShadowResolution::Low;
    cube.GetTransform().SetLocalScale({1, 1, 30});
    // The tangent of 18.4 degrees is about 1/3, so the edge moves sideways by a third of a pixel
    // with each row.
    cube.GetTransform().SetRotation(Quaternion::Euler(0, 18.4f, 0));
    camera.GetTransform().SetPosition({1.8f, 20, 0});
    camera.orthographicSize = 0.6f;
    World::Frame(0);
    const Image screen = RenderTexture::ReadScreen();
    std::array<float, height> ends{}; // of the shadow in each row, in pixels
    // A pixel in full shadow adds 1, one in sunlight 0 and one on the edge a part, so the sum is
    // the length of the shadow in this row. That works because the view begins within the shadow,
    // to the right of the wall.
    for (int y = 0; y < height; ++y)
        for (int x = 0; x < width; ++x)
            ends[y] += (bright - float(screen.pixels[(y * width + x) * 4]) / 255) / (bright - dark);
    EXPECT_NEAR(ends.back() - ends.front(), height / 3, 2);
    // Compares each row with a straight line from the first to the last. Steps as large as a pixel
    // of the map, five of the picture, would exceed the tolerance.
    for (int y = 0; y < height; ++y)
        EXPECT_NEAR(ends[y], std::lerp(ends.front(), ends.back(), float(y) / (height - 1)), 1.3f) << "row " << y;
}

TEST_F(LightTest, LampsLightWhatIsNear)
{
    sun.SetEnabled(false);
    Light& lamp = SceneObject::Create("Lamp").AddComponent<Light>();
    lamp.type = LightType::Point;
    lamp.range = 4;
    lamp.color = {1, 0, 0, 1};
    lamp.GetTransform().SetPosition({3, 1, 0});
    EXPECT_GT(Look({3, 0, 0}).r, 0.9f);
    EXPECT_NEAR(Look({3, 0, 0}).g, dark, 0.01f);
    EXPECT_LT(Look({5, 0, 0}).r, Look({4, 0, 0}).r);
    // From the lamp at {3, 1, 0} it is the root of 17, about 4.1 metres, just more than the range
    // of 4.
    EXPECT_NEAR(Look({7, 0, 0}).r, dark, 0.01f) << "beyond its range";

    lamp.type = LightType::Spot;
    lamp.spotAngle = 60;
    lamp.GetTransform().SetRotation(Quaternion::Euler(90, 0, 0));
    EXPECT_GT(Look({3, 0, 0}).r, 0.9f);
    // The cone of 60 degrees reaches 30 to each side of straight down, and this place is at 45.
    EXPECT_NEAR(Look({4, 0, 0}).r, dark, 0.01f) << "outside its cone";

    floor.GetSceneObject().SetLayer(3);
    lamp.cullingMask = ~(1 << 3);
    EXPECT_NEAR(Look({3, 0, 0}).r, dark, 0.01f) << "a layer that it leaves out";

    // Of many lamps the nearest shine.
    for (int i = 0; i < 20; ++i) {
        Light& other = SceneObject::Create("Lamp").AddComponent<Light>();
        other.type = LightType::Point;
        other.range = 1.5f;
        // A column that goes down in steps of a metre; only the first lamp stands above the floor.
        // The earlier lamp can't help here, as it is red and leaves out the floor's layer.
        other.GetTransform().SetPosition({-6, 1 - float(i), 0});
    }
    EXPECT_GT(Look({-6, 0, 0}).g, 0.5f);
}

TEST_F(LightTest, SparksLeaveTheLampOfTheRoom)
{
    sun.SetEnabled(false);
    Light& lamp = SceneObject::Create("Lamp").AddComponent<Light>();
    lamp.type = LightType::Point;
    lamp.range = 15;
    lamp.GetTransform().SetPosition({-3, 3, 0});
    const float before = Look(inSunlight).r;
    for (int i = 0; i < 8; ++i) {
        Light& spark = SceneObject::Create("Spark").AddComponent<Light>();
        spark.type = LightType::Point;
        spark.range = 0.3f;
        spark.intensity = 0.05f;
        // They hang 15 metres above the floor and reach 0.3, so they can't light it. If lamps were
        // chosen by their distance from the camera, though, these eight would push out the one
        // that matters.
        spark.GetTransform().SetPosition({0, 15, 0}); // Near the camera.
    }
    // Makes sure that the lamp did light the floor, or the comparison below would prove nothing.
    EXPECT_GT(before, 2 * dark);
    EXPECT_EQ(Look(inSunlight).r, before);
}

// The second light shines only on layer 9, which the cube joins. The sun's mask isn't changed, and
// still the cube gets none of its light, while its shadow stays on the floor. The green adds up to
// 0.2 + 2 and is cut off at 1.
TEST_F(LightTest, EachLayerHasItsOwnSun)
{
    Light& ofFigures = SceneObject::Create("Light of figures").AddComponent<Light>();
    ofFigures.GetTransform().SetRotation(Quaternion::Euler(90, 0, 0));
    ofFigures.color = {0, 1, 0, 1};
    ofFigures.intensity = 2;
    ofFigures.cullingMask = 1 << 9;
    cube.GetSceneObject().SetLayer(9);
    EXPECT_NEAR(Look(inSunlight).r, bright, 0.01f);
    EXPECT_NEAR(Look(inShadow).r, dark, 0.01f);
    EXPECT_NEAR(Look({0, 1, 0}).r, dark, 0.01f);
    EXPECT_EQ(Look({0, 1, 0}).g, 1);
}

TEST_F(LightTest, BakedLight)
{
    sun.SetEnabled(false);
    // From the cube at {-1, 0, 0} the green probe is 1 metre away and the red one about 5.1; from
    // the anchor the red one is 1.4 away and the green one 5. The colours come out pure, so a
    // probe replaces the ambient light and doesn't add to it.
    LightProbes& probes = World::CreateAsset<LightProbes>();
    probes.SetProbes(std::array<LightProbe, 4>{
        {{{9, 0, 0}, {0, 0, 1, 1}}, {{0, 0, 5}, {1, 0, 0, 1}}, {{-2, 0, 0}, {0, 1, 0, 1}}, {{0.5f, 0, -9}, {1, 1, 1, 1}}}});
    RenderSettings::lightProbes = {&probes};
    cube.GetTransform().SetPosition({-1, 0, 0});
    EXPECT_EQ(Look({-1, 1, 0}), (Color{0, 1, 0, 1})) << "the nearest";
    Transform& anchor = SceneObject::Create("Anchor").GetTransform();
    anchor.SetPosition({1, 0, 4});
    cube.probeAnchor = &anchor;
    EXPECT_EQ(Look({-1, 1, 0}), (Color{1, 0, 0, 1})) << "the one nearest to its anchor";
    cube.lightProbeUsage = Renderer::LightProbeUsage::Off;
    EXPECT_NEAR(Look({-1, 1, 0}).r, dark, 0.01f);

    // All corners of the cube have the same second coordinates, (0, 0).
    Texture2D& map = World::CreateAsset<Texture2D>(Image{2, 1, {255, 255, 0, 255, 0, 0, 255, 255}});
    map.SetFilter(Texture::Filter::Nearest);
    RenderSettings::lightMaps = {nullptr, &map};
    cube.lightmapIndex = 1;
    EXPECT_EQ(Look({-1, 1, 0}), (Color{1, 1, 0, 1}));
    // The first two numbers scale the coordinates and the last two shift them: 0 * 0.5 + 0.5 =
    // 0.5, where the second pixel, the blue one, begins.
    cube.lightmapScaleOffset = {0.5f, 1, 0.5f, 0};
    EXPECT_EQ(Look({-1, 1, 0}), (Color{0, 0, 1, 1}));
    cube.lightmapIndex = 7;
    EXPECT_NEAR(Look({-1, 1, 0}).r, dark, 0.01f) << "there is no such map";
}

TEST_F(LightTest, SurfacesMirrorTheirSurroundings)
{
    const std::array<Color, 6> colors{{{1, 0, 0, 1}, {0, 1, 0, 1}, {0, 0, 1, 1}, {1, 1, 0, 1}, {0, 1, 1, 1}, {1, 0, 1, 1}}};
    CubeTexture& surroundings = World::CreateAsset<CubeTexture>();
    surroundings.SetColors(colors);
    Shader::globals->SetTexture("zubEnvironmentCube", &surroundings);
    floor.SetEnabled(false);
    cube.GetMaterial()->SetKeyword("MIRROR_ON", true);
    camera.orthographic = false;
    // In the same order as the colours. A camera that looks straight at a face sees what lies
    // behind itself, so each side must show the colour with its own index.
    const Vector3 sides[] = {Vector3::right, -Vector3::right, Vector3::up, -Vector3::up, Vector3::forward, -Vector3::forward};
    for (std::size_t side = 0; side < colors.size(); ++side) {
        const Vector3 middle{0, 0.5f, 0};
        camera.GetTransform().SetPosition(middle + sides[side] * 5);
        camera.GetTransform().LookAt(middle);
        const Color seen = Look(middle) - colors[side];
        EXPECT_LT(std::abs(seen.r) + std::abs(seen.g) + std::abs(seen.b), 0.05f) << side;
    }
}

TEST_F(LightTest, BakedLightAndSurroundingsComeFromFiles)
{
    // Answers for every path, with the sky for "Sky.json" and the probes for all others. The
    // cube's mesh was already loaded when the fixture was built. The second probe has no position
    // and must still be nearer to the cube than the one 5 metres away.
    Assets::findFile = Bind(+[](const std::string& path) -> std::optional<Assets::SourceFile> {
        const bool isCube = path == "Sky.json";
        return Assets::SourceFile{
            isCube ? R"({"class": "CubeTexture", "colors": [[1, 0, 0], [1, 0, 0], [0, 0, 1], [1, 0, 0], [1, 0, 0], [1, 0, 0]]})"
                   : R"({"class": "LightProbes", "probes": [{"position": [5, 0, 0], "color": [1, 0, 0]}, {"color": [0, 1, 0]}]})",
            "test"};
    });
    RenderSettings::lightProbes = {Assets::Load<LightProbes>("Probes.json")};
    sun.SetEnabled(false);
    EXPECT_EQ(Look({0, 1, 0}), (Color{0, 1, 0, 1}));
    Shader::globals->SetTexture("zubEnvironmentCube", Assets::Load<CubeTexture>("Sky.json"));
    cube.GetMaterial()->SetKeyword("MIRROR_ON", true);
    // The view from above mirrors straight up, and the third colour, that of Vector3::up, is the
    // only blue one.
    EXPECT_GT(Look({0, 1, 0}).b, 0.95f);
}

constexpr std::string_view plainColor = "void main() { Result = vec4(0, 1, 0, 1); }";
// Both passes draw the same surface, the green one first, so red shows as long as the pass
// "Always" is enabled.
const ShaderRegistration outlined({
    .name = "Outlined",
    .passes = {{.fragmentSource = plainColor}, {.fragmentSource = "void main() { Result = vec4(1, 0, 0, 1); }", .name = "Always"}},
});

TEST_F(LightTest, MaterialsLeaveOutPasses)
{
    Material& material = World::CreateAsset<Material>(*Shader::Find("Outlined"));
    cube.SetMaterial(&material);
    EXPECT_EQ(Look({0, 1, 0}), (Color{1, 0, 0, 1}));
    material.SetPassEnabled("Always", false);
    EXPECT_EQ(Look({0, 1, 0}), (Color{0, 1, 0, 1}));
    // The copy has to take over which passes are left out, not just the values.
    cube.SetMaterial(&World::CreateAsset<Material>(material));
    EXPECT_EQ(Look({0, 1, 0}), (Color{0, 1, 0, 1})) << "a copy";
    cube.GetMaterial()->SetPassEnabled("Always", true);
    EXPECT_EQ(Look({0, 1, 0}), (Color{1, 0, 0, 1}));
}

// The properties have the names by which a material sets the state for drawing. Red tells the two
// sides of a face apart and green marks that something was drawn.
const ShaderRegistration changeable({
    .name = "Changeable",
    .properties = {{"_ZTest", ShaderProperty::Kind::Float, {4, 0, 0, 0}},
                   {"_ZWrite", ShaderProperty::Kind::Float, {1, 0, 0, 0}},
                   {"_Culling", ShaderProperty::Kind::Float, {2, 0, 0, 0}},
                   {"_ColorMask", ShaderProperty::Kind::Float, {15, 0, 0, 0}}},
    .passes = {{.fragmentSource = "void main() { Result = vec4(gl_FrontFacing ? 0 : 1, 1, 0, 1); }"}},
});

TEST_F(LightTest, MaterialsChooseWhatIsDrawnOfASurface)
{
    sun.SetEnabled(false);
    floor.SetEnabled(false);
    Material& material = World::CreateAsset<Material>(*Shader::Find("Changeable"));
    cube.SetMaterial(&material);
    const Color usual = Look({0, 1, 0});
    EXPECT_EQ(usual.g, 1);
    material.SetInt("_Culling", 1);
    // Expressed through the usual picture, so the test doesn't depend on which side counts as the
    // front.
    EXPECT_EQ(Look({0, 1, 0}), (Color{1 - usual.r, 1, 0, 1})) << "the other side of the faces";
    material.SetInt("_Culling", 2);
    material.SetInt("_ZTest", 1);
    // With this value nothing of the cube passes the depth test, which yields the bare background
    // for the comparisons below.
    const Color background = Look({0, 1, 0});
    EXPECT_NE(background, usual);
    material.SetInt("_ZTest", 8);
    material.SetInt("_ColorMask", 4);
    // Only green is written, while the other channels keep the background.
    EXPECT_EQ(Look({0, 1, 0}), (Color{background.r, 1, background.b, background.a}));
    material.SetInt("_ColorMask", 0);
    EXPECT_EQ(Look({0, 1, 0}), background) << "The next picture is cleared with all colours.";
}

/// Nothing of a fading thing shines through itself.
TEST_F(LightTest, ThingsFadeAsAWhole)
{
    sun.SetEnabled(false);
    floor.SetEnabled(false);
    MeshRenderer& second = ShowCube("LitTwoPassTransparent");
    second.GetTransform().SetPosition({0, -3, 0});
    // Both cubes share one material, so the alpha set next holds for both.
    cube.SetMaterial(second.GetMaterial());
    cube.GetMaterial()->SetFloat("_Alpha", 0.5f);
    RenderSettings::ambientColor = Color::white;
    // White at an alpha of 0.5 over black gives 0.5, and the second cube over it 0.5 + 0.5 * 0.5 =
    // 0.75. If the far side of a cube shone through, a single one would already reach 0.75.
    EXPECT_NEAR(Look({0, 1, 0}).r, 0.75f, 0.01f) << "two things, one behind the other";
    second.SetEnabled(false);
    EXPECT_NEAR(Look({0, 1, 0}).r, 0.5f, 0.01f) << "one thing, front and back";
}

} // namespace
