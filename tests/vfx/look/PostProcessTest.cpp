/*
 * Renders small scenes through a camera with PrePostProcess and PostProcess and judges the effects
 * by the pixels that reach the screen. Show sets both components to the same type, runs the frames
 * and stores the screen; GetBrightness and GetSharpness then read that stored image, so they tell
 * nothing new until Show is called again. Most checks compare places relative to the middle of the
 * picture or to an edge found there. The last test puts five effects side by side and compares
 * them with a stored picture.
 */
#include "vfx/look/PostProcess.h"

#include "engine/Assets.h"
#include "engine/Files.h"
#include "engine/World.h"
#include "engine/graphics/Camera.h"
#include "engine/graphics/Image.h"
#include "engine/graphics/Light.h"
#include "engine/graphics/Material.h"
#include "engine/graphics/Mesh.h"
#include "engine/graphics/MeshRenderer.h"
#include "engine/graphics/Texture.h"
#include "tests/support/PictureTest.h"
#include "vfx/EffectServices.h"
#include "vfx/look/RenderTargetManager.h"

namespace
{

using enum PostProcess::PostProcessType;

/// A camera with effects, before a black background and white things that need no light.
class PostProcessTest : public PictureTest
{
protected:
    // White ambient light gives white cubes their full 255 without a lamp, which the exact
    // comparisons need. The package folder is global, so the destructor empties it again for other
    // tests.
    PostProcessTest()
    {
        Files::packageFolder = "sample";
        RenderSettings::ambientColor = Color::white;
        preparation.renderToTexture = true;
    }
    ~PostProcessTest() override { Files::packageFolder.clear(); }

    void Show(PostProcess::PostProcessType type)
    {
        // Both components have to agree on the type, as one prepares the texture that the other
        // shows.
        effect.postProcessType = preparation.preProcessType = type;
        World::Frame(0);
        World::Frame(0); // Surfaces hear of the focus one picture later.
        screen = RenderTexture::ReadScreen();
    }

    // The position is the middle of the cube's bottom: at y 0 with a height of 10 it fills just
    // the upper half of a level view. The material is returned so that a test can give it heat or
    // another shader.
    static Material& ShowCube(Vector3 position, Vector3 scale, Color color = Color::white)
    {
        SceneObject& object = SceneObject::Create("Cube");
        object.GetTransform().SetPosition(position);
        object.GetTransform().SetLocalScale(scale);
        object.AddComponent<MeshFilter>().mesh = Assets::Load<Mesh>("meshes/Cube.json");
        Material& material = World::CreateAsset<Material>(*Shader::Find("Lit"));
        material.SetColor("_Color", color);
        object.AddComponent<MeshRenderer>().SetMaterial(&material);
        return material;
    }

    /// From 0 to 255.
    int GetBrightness(int x, int y) const
    {
        // Four bytes a pixel, row after row; the fourth, alpha, is left out of the average. Pure
        // red gives 255 / 3 = 85.
        const std::uint8_t* colors = &screen.pixels[(y * width + x) * 4];
        return (colors[0] + colors[1] + colors[2]) / 3;
    }

    /// How far neighbours in the middle row are apart: much at a sharp edge.
    int GetSharpness(int fromX, int toX) const
    {
        int sharpness = 0;
        // Stops one short of toX because the right neighbour is read too. A step from 0 to 255
        // between two pixels gives 255, while the same step spread evenly over five gives 51.
        for (int x = fromX; x < toX - 1; ++x)
            sharpness = std::max(sharpness, std::abs(GetBrightness(x, height / 2) - GetBrightness(x + 1, height / 2)));
        return sharpness;
    }

    // Members are initialised in the order they are declared, so the object has to stand before
    // the components that are added to it.
    SceneObject& object = SceneObject::Create("Camera");
    Camera& camera = object.AddComponent<Camera>();
    // In this order the one that shows the texture comes after the one that gives it back.
    PrePostProcess& preparation = object.AddComponent<PrePostProcess>();
    PostProcess& effect = object.AddComponent<PostProcess>();
    Image screen;
};

TEST_F(PostProcessTest, BloomBrightensOnlyWhatIsNearBrightThings)
{
    ShowCube({0, -2, 10}, {2, 4, 1});
    Show(None);
    // The cube covers the middle, so walking right from there finds its edge whatever the
    // picture's size. Three pixels further it must be black without bloom.
    int edge = width / 2;
    while (GetBrightness(edge, height / 2) == 255)
        ++edge;
    EXPECT_EQ(GetBrightness(edge + 3, height / 2), 0);
    EXPECT_FALSE(camera.target);

    Show(Bloom);
    EXPECT_GT(GetBrightness(edge + 3, height / 2), 10);
    // The glow has to end somewhere: 40 pixels from the edge nothing of it may be left.
    EXPECT_EQ(GetBrightness(edge + 40, height / 2), 0);
    EXPECT_FALSE(RenderTargetManager::Instance()->GetCurrentTexture()) << "given back";
}

TEST_F(PostProcessTest, EdgesAreSharpInFocusAlone)
{
    ShowCube({-3, -2, 10}, {2, 4, 1});
    // Four times as far away and four times as large as the first cube, so both look the same size
    // (2 / 10 = 8 / 40) and differ in distance alone. One lies in the left half, the other in the
    // right.
    ShowCube({9, -8, 40}, {8, 16, 1});
    Transform& focus = SceneObject::Create("Focus").GetTransform();
    focus.SetPosition({0, 0, 10});
    effect.focusTransform = &focus;
    // Without this the glow of the white cubes would soften the edges that are measured.
    effect.bloomStrength = 0;
    Show(BloomDOF);
    EXPECT_GT(GetSharpness(0, width / 2), 160);
    EXPECT_LT(GetSharpness(width / 2, width), 120);
    // Moving the focus to the far cube must swap the two results, so neither half is sharp or
    // blurred for another reason.
    focus.SetPosition({0, 0, 40});
    Show(BloomDOF);
    EXPECT_LT(GetSharpness(0, width / 2), 120);
    EXPECT_GT(GetSharpness(width / 2, width), 160);
}

TEST_F(PostProcessTest, WhatGlowsStaysBeforeABlurredBackground)
{
    ShowCube({0, -2, 10}, {0.3f, 4, 1}).SetShader(Shader::Find("Zub/Particles/Additive"));
    effect.depthDist = 10;
    effect.bloomStrength = 0;
    Show(None);
    const int before = GetBrightness(width / 2, height / 2);
    Show(BloomDOF);
    // Some loss to the blur is allowed, but no more than a quarter: a bar of 200 has to stay above
    // 150.
    EXPECT_GT(GetBrightness(width / 2, height / 2), before * 3 / 4);
}

TEST_F(PostProcessTest, HeatShowsWhateverTheColor)
{
    camera.backgroundColor = Color::white;
    ShowCube({-2, -1, 10}, {2, 2, 1}, Color::white);
    // The hot cube is black and the cold one white, so a result that followed colour instead of
    // heat would come out the wrong way round.
    ShowCube({2, -1, 10}, {2, 2, 1}, Color::black).SetFloat("_Heat", 1);
    Show(Thermal);
    const int cold = GetBrightness(width / 2 - 18, height / 2), hot = GetBrightness(width / 2 + 18, height / 2);
    EXPECT_GT(hot, cold + 50);
    EXPECT_NEAR(GetBrightness(4, 4), cold, 10) << "the sky is cold";
    EXPECT_EQ(Shader::GetAlphaMeaning(), Shader::AlphaMeaning::Coverage) << "for other cameras";
}

// Half tint turns 255 into about 128. With the picture turned, the white half is expected in the
// low rows, and the blurred border between white and black lies near half of 128.
TEST_F(PostProcessTest, BlurTurnedAndTinted)
{
    ShowCube({0, 0, 10}, {40, 10, 1}); // The upper half is white.
    effect.tintColor = {0.5f, 0.5f, 0.5f, 1};
    effect.flipProjection = true;
    Show(Blur);
    EXPECT_NEAR(GetBrightness(width / 2, 10), 128, 2);
    EXPECT_EQ(GetBrightness(width / 2, height - 10), 0);
    EXPECT_NEAR(GetBrightness(width / 2, height / 2), 64, 30) << "the edge";

    // Into a texture of its own, which then holds the result.
    RenderTexture& picture = World::CreateAsset<RenderTexture>(width, height);
    // Otherwise it would put its own texture in place of the one given to the camera below.
    preparation.SetEnabled(false);
    effect.blitToSelf = true;
    // No blur passes remain, so just the tint and the turning are left to check. Grey has equal
    // channels, which is why reading the first byte is enough.
    effect.numBlurs = 0;
    camera.target = &picture;
    camera.Render();
    EXPECT_NEAR(picture.ReadPixels().pixels[(10 * width + width / 2) * 4], 128, 2);
}

TEST_F(PostProcessTest, ScopesZoom)
{
    preparation.renderToTexture = false;
    camera.fieldOfView = 45;
    EffectServices::scopeFieldOfView = Bind(+[] { return 10.f; });
    Transform& lens = SceneObject::Create("Lens", &object.GetTransform()).GetTransform();
    lens.SetLocalPosition({1, 2, 3});
    ShowCube({0, -0.5f, 10}, {1, 1, 1});
    // Show is not used here because it runs two frames, and the second would already start from
    // the narrow view. The expected 0.45 goes with the 45 set above, not with the 10 in force
    // afterwards.
    effect.postProcessType = preparation.preProcessType = WeaponFieldOfView;
    World::Frame(0);
    EXPECT_NEAR(lens.GetLocalPosition().z, 0.45f, 1e-4f) << "by the view before";
    EXPECT_EQ(camera.fieldOfView, 10);
    screen = RenderTexture::ReadScreen();
    // At a distance of 10, half the view is about 4.14 wide at 45 degrees and 0.87 at 10, so the
    // cube looks almost five times as large and reaches this pixel.
    EXPECT_EQ(GetBrightness(width / 2 + 20, height / 2), 255) << "as large as through a scope";
    EXPECT_FALSE(RenderTargetManager::Instance()->GetCurrentTexture()) << "given back";
}

/// One scene, from left to right: plain, with bloom, with depth of field, by its heat, and blurred.
TEST_F(PostProcessTest, Pictures)
{
    // Replaces the white light of the fixture, so that the lamp can shade the scene.
    RenderSettings::ambientColor = Color{0.3f, 0.3f, 0.35f, 1};
    SceneObject::Create("Sun").AddComponent<Light>().GetTransform().SetRotation(Quaternion::Euler(50, 40, 0));
    camera.backgroundColor = {0.1f, 0.15f, 0.3f, 1};
    camera.GetTransform().SetPosition({0, 2, 0});
    ShowCube({0, -1, 40}, {60, 1, 80}, {0.2f, 0.4f, 0.2f, 1});
    ShowCube({-1.5f, 0, 6}, {1.5f, 3, 1.5f}, {0.9f, 0.8f, 0.3f, 1});
    ShowCube({1.2f, 0, 9}, {1, 1.8f, 1}, {0.5f, 0.2f, 0.2f, 1}).SetFloat("_Heat", 0.9f);
    for (int i = 0; i < 6; ++i)
        ShowCube({float(i) * 8 - 18, 0, 40}, {3, 9, 3});
    // Focuses near the yellow block at 6; the red one at 9 and the row at 40 lie behind.
    effect.depthDist = 5.5f;
    effect.DOFApature = 2;
    effect.bloomStrength = 1;

    constexpr PostProcess::PostProcessType types[] = {None, Bloom, BloomDOF, Thermal, Blur};
    // Five pictures wide, one for each entry of types, so both fives must change with that list.
    // Starting with std::size_t makes the whole product use that type.
    Image all{width * 5, height, std::vector<std::uint8_t>(std::size_t{5} * width * height * 4)};
    for (std::size_t i = 0; i < std::size(types); ++i) {
        Show(types[i]);
        // Copies row by row because a row of the joint image is five times as long. Row 1 of the
        // third picture starts at pixel 5 * width + 2 * width.
        for (int row = 0; row < height; ++row)
            std::copy_n(&screen.pixels[row * width * 4], width * 4, &all.pixels[(row * all.width + i * width) * 4]);
    }
    ExpectPicture(all, "vfx/look/pictures/PostProcessing.png");
}

} // namespace
