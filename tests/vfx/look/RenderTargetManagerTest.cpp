/*
 * Tests how a level's RenderSettingsController and the shared RenderTargetManager set up the
 * game's picture. The controller publishes its values to RenderSettings, the camera, the light and
 * the shader globals when its object becomes active, and OnMissionStart may put those of a fitting
 * stage in their place. The manager also collects trails that last one frame and lends out one
 * texture for effects at a time. Much of this state is global, so the tests also check what is
 * left after a level or a borrower has gone.
 */
#include "vfx/look/RenderTargetManager.h"

#include "engine/Assets.h"
#include "engine/Time.h"
#include "engine/graphics/Camera.h"
#include "engine/graphics/Image.h"
#include "engine/graphics/Light.h"
#include "engine/graphics/Material.h"
#include "engine/graphics/Texture.h"
#include "tests/support/PictureTest.h"
#include "vfx/EffectServices.h"
#include "vfx/look/RenderSettingsController.h"

namespace
{

class RenderTargetManagerTest : public PictureTest
{
protected:
    RenderTargetManagerTest()
    {
        // The game's camera is looked up by its id; for other ids there is none.
        EffectServices::camera = Bind([&](std::string_view id) { return id == EffectServices::cameraMainGame ? &camera : nullptr; });
        // The controller was added while the level was active. Switching the level off here lets a
        // test fill in the fields and then apply them by switching it on.
        level.SetActive(false);
        controller.lightTransform = &light.GetTransform();
    }

    Camera& camera = SceneObject::Create("Camera").AddComponent<Camera>();
    Light& light = SceneObject::Create("Sun").AddComponent<Light>();
    SceneObject& level = SceneObject::Create("Level");
    RenderSettingsController& controller = level.AddComponent<RenderSettingsController>();
};

TEST_F(RenderTargetManagerTest, LevelsLookAsTheirMissionsWantIt)
{
    controller.fog = true;
    controller.fogColor = {0, 0, 1, 1};
    controller.fogStartDistance = 20;
    controller.characterAmbient = {0.1f, 0.2f, 0.3f, 1};
    controller.lightColor = {1, 1, 0, 1};
    controller.lightIntensity = 2;
    controller.vertexBakeSH = true;
    controller.cameraFarClip = 700;
    controller.environmentCubemap = &World::CreateAsset<CubeTexture>();
    RenderSettingsController::EnvironmentSettings settings{.missionHash = "A", .fogColor = Color::white, .lightIntensity = 5};
    // A far clip of 0 counts as not set, so the level's 700 has to stay.
    settings.cameraFarClip = 0;
    // Red is 0 here, which makes the whole colour count as not set although green and blue are
    // full.
    settings.characterAmbient = {0, 1, 1, 1};
    settings.characterDirectional = Color::white;
    // The first entry names no stage and fits any stage of A, so it wins over the second, which
    // fits stage 2 exactly. B has an entry for stage 2 alone.
    controller.stages = {settings, {.missionHash = "A", .stageHash = "2", .lightIntensity = 7}, {.missionHash = "B", .stageHash = "2"}};

    level.SetActive(true);
    EXPECT_TRUE(*RenderSettings::fog);
    EXPECT_EQ(*RenderSettings::fogStart, 20);
    EXPECT_EQ(camera.backgroundColor, controller.fogColor);
    EXPECT_EQ(camera.farClip, 700);
    EXPECT_EQ(light.intensity, 2);
    // Colours for characters reach the shaders doubled, alpha included: 0.1 becomes 0.2 and 1
    // becomes 2.
    EXPECT_EQ(Shader::globals->GetColor("characterAmbient"), (Color{0.2f, 0.4f, 0.6f, 2}));
    EXPECT_EQ(Shader::globals->GetTexture("zubEnvironmentCube"), controller.environmentCubemap);

    RenderTargetManager::OnMissionStart("A", "2", true);
    // The stage leaves fog out, and its default of off replaces the level's fog. Unlike the far
    // clip, this value does not fall back to the level.
    EXPECT_FALSE(*RenderSettings::fog);
    EXPECT_EQ(camera.backgroundColor, Color::white);
    EXPECT_EQ(camera.farClip, 700) << "a stage without one keeps that of the level";
    EXPECT_EQ(light.intensity, 5) << "the first entry that fits";
    EXPECT_FALSE(light.IsEnabled()) << "torches";
    EXPECT_EQ(Shader::globals->GetColor("characterAmbient"), (Color{0.2f, 0.4f, 0.6f, 2})) << "no red, no change";
    EXPECT_EQ(Shader::globals->GetColor("characterDirectional"), (Color{2, 2, 2, 2}));

    // B is listed for stage 2 and not for stage 1, so nothing fits and the level's own values
    // return: intensity 2 instead of 5, and the light is on again.
    RenderTargetManager::OnMissionStart("B", "1", false);
    EXPECT_EQ(light.intensity, 2);
    EXPECT_TRUE(light.IsEnabled());

    // The next level is there before the last one goes.
    const unsigned baked = Shader::Find("Lit")->GetKeywordBits({});
    EXPECT_NE(baked, 0u);
    SceneObject& next = SceneObject::Create("Next");
    next.SetActive(false);
    next.AddComponent<RenderSettingsController>().vertexBakeSH = true;
    next.SetActive(true);
    // The old level goes while the next one still uses baked light, so it must not switch off the
    // keyword or clear the clamp. That may happen only when the last of them is gone, as checked
    // below.
    level.SetActive(false);
    EXPECT_EQ(Shader::Find("Lit")->GetKeywordBits({}), baked);
    EXPECT_NE(Shader::globals->GetColor("shClamp"), Color::clear);
    next.SetActive(false);
    EXPECT_EQ(Shader::Find("Lit")->GetKeywordBits({}), 0u);
    EXPECT_EQ(Shader::globals->GetColor("shClamp"), Color::clear) << "it would light the menus";
}

// Draws more trails than are expected to appear and counts white pixels, which shows the limit,
// the size of the squares and how long they last.
TEST_F(RenderTargetManagerTest, TrailsAreDrawnAfterTheGamesCamera)
{
    camera.orthographic = true;
    camera.orthographicSize = 4.8f;
    camera.GetTransform().SetPosition({0, 0, -5});
    RenderTargetManager& manager = *RenderTargetManager::Instance();
    manager.SetTrailMaterial(&World::CreateAsset<Material>(*Shader::Find("Zub/Unlit/VertexColourAlpha")));
    // 51 squares of a metre in rows of ten.
    for (int trail = 0; trail < 51; ++trail) {
        // Trail 0 starts at (-5, 2) and trail 49 at (4, -2). Trail 50 starts at (-5, -3), which is
        // still inside a view reaching down to -4.8, so it is not missing for lying outside.
        const Vector3 corner{float(trail % 10) - 5, 2 - float(trail / 10), 0};
        manager.SetVertexPosition(0, corner);
        manager.SetVertexPosition(1, corner + Vector3{0, 1, 0});
        manager.SetVertexPosition(2, corner + Vector3{1, 0, 0});
        manager.SetVertexPosition(3, corner + Vector3{1, 1, 0});
        for (int i = 0; i < 4; ++i)
            manager.SetVertexColour(i, Color::white);
        // Closes the four corners just set; the next ones belong to a new trail.
        manager.NextTrail();
    }
    const auto countWhite = [] {
        // Every call runs a frame of its own, so the second call looks at a later picture, for
        // which no trails were added. The first byte of a pixel is enough to tell white here.
        World::Frame(0);
        const Image screen = RenderTexture::ReadScreen();
        int count = 0;
        for (std::size_t pixel = 0; pixel < screen.pixels.size(); pixel += 4)
            count += screen.pixels[pixel] == 255;
        return count;
    };
    // A square metre is expected to cover 10 by 10 pixels, so 51 trails leave 50 squares.
    EXPECT_EQ(countWhite(), 50 * 10 * 10);
    EXPECT_EQ(countWhite(), 0) << "they last a frame";
}

TEST_F(RenderTargetManagerTest, TexturesAreGivenBack)
{
    RenderTargetManager& manager = *RenderTargetManager::Instance();
    // Half the screen's width. While lent out, the texture is also visible to shaders under a
    // global name.
    RenderTexture& first = manager.GetPostProcessRenderTexture(true);
    EXPECT_EQ(first.GetWidth(), width / 2);
    EXPECT_EQ(Shader::globals->GetTexture("zubBackBuffer"), &first);
    EXPECT_EQ(&manager.GetPostProcessRenderTexture(true), &first) << "who asks for the next gives the last one back";
    manager.ReleasePostProcessRenderTexture();
    EXPECT_FALSE(manager.GetCurrentTexture());
    // Warming up may borrow textures, but it must not keep one.
    manager.WarmupPostProcess();
    EXPECT_FALSE(manager.GetCurrentTexture());
}

} // namespace
