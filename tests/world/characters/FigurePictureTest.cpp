/*
 * Draws one figure of the sample under a fixed camera and sun, and judges it by whole pictures or
 * by a single pixel on its chest. The fixture loads the skin and instantiates the figure before a
 * test begins. The tests then change material values, shader globals or layers and look again, so
 * a difference between two looks comes from what was changed between them. Effects that end must
 * give back exactly the colour seen before.
 */
#include "core/Helper.h"
#include "core/Layers.h"
#include "engine/Log.h"
#include "engine/SceneObject.h"
#include "engine/graphics/Camera.h"
#include "engine/graphics/Image.h"
#include "engine/graphics/Light.h"
#include "engine/graphics/Material.h"
#include "engine/graphics/ShaderVariantCollection.h"
#include "engine/graphics/Texture.h"
#include "tests/support/PictureTest.h"
#include "tests/world/characters/SampleFigures.h"
#include "world/characters/CharacterSkinFactory.h"
#include "world/characters/CharacterSkinInstance.h"
#include "world/characters/FigureShaderControllers.h"

namespace
{

class FigurePictureTest : public PictureTest
{
protected:
    FigurePictureTest()
    {
        // The camera stands at z 3 and is turned half round, so it looks back along z at the
        // figure in the origin.
        Camera& camera = SceneObject::Create("Camera").AddComponent<Camera>();
        camera.GetTransform().SetPosition({0, 1, 3});
        camera.GetTransform().SetRotation(Quaternion::Euler(0, 180, 0));
        camera.fieldOfView = 40;
        camera.backgroundColor = {0.6f, 0.7f, 0.7f, 1};
        SceneObject::Create("Sun").AddComponent<Light>().GetTransform().SetRotation(Quaternion::Euler(30, 150, 0));
        SampleFigures::Await(*factory->Load());
        figure = factory->Instantiate(0, "");
    }
    void Set(PropertyId property, Vector4 value) const
    {
        for (Material* material : figure->Materials())
            material->SetVector(property, value);
    }
    /// The middle of the figure's chest on the screen, from 0 to 1.
    static Color LookAtChest()
    {
        // A frame without duration draws the scene anew but lets no time pass between two looks.
        World::Frame(0);
        const Image screen = RenderTexture::ReadScreen();
        // Pixels lie row by row with four bytes each. In a picture of 100 by 100 this is row 62,
        // column 50, so the offset is (62 * 100 + 50) * 4 = 25000.
        const std::uint8_t* pixel = &screen.pixels[((height / 2 + 12) * width + width / 2) * 4];
        return Color{float(pixel[0]), float(pixel[1]), float(pixel[2]), 255} / 255;
    }

    // Members are built in this order: the sample resets the world and must come before the
    // factory and the figure, and it is also destroyed after them.
    const SampleFigures sample;
    const LogCapture log;
    const std::shared_ptr<CharacterSkinFactory> factory = std::make_shared<CharacterSkinFactory>("guard_1");
    Ref<CharacterSkinInstance> figure;
};

TEST_F(FigurePictureTest, ShowsOutlinesAndDissolves)
{
    ExpectFrame("world/characters/pictures/Plain.png");
    figure->outlineColor = {1, 0.9f, 0.5f, 1};
    figure->ShowOutline(true);
    ExpectFrame("world/characters/pictures/Outlined.png");
    // The outline is still on, so the third picture shows both effects together.
    Set("_DissolveColor", {1, 0.5f, 0.2f, 1});
    Set("_DissolveValue", {0.5f, 0, 0, 0});
    ExpectFrame("world/characters/pictures/HalfDissolved.png");
}

TEST_F(FigurePictureTest, ShowsWhatItsControllersSay)
{
    const Color before = LookAtChest();
    SceneObject& hit = SceneObject::Create("Hit");
    hit.GetTransform().SetPosition({0, 1.25f, 0.15f});
    auto& blood = hit.AddComponent<BloodShaderController>();
    blood.SetSkinMaterials(figure->Materials());
    const Color spot = LookAtChest();
    EXPECT_GT(spot.r, before.r + 0.1f) << "The spot is lilac.";
    World::Frame(0.1f);
    World::Frame(1);
    EXPECT_FLOAT_EQ(figure->Materials().front()->GetVector("_BloodCenter").w, 0.6f);
    // The spot also grows in a frame without duration, here from 0.6 to 0.65, so an additional
    // frame before this check would change the number.
    World::Frame(0);
    EXPECT_FLOAT_EQ(figure->Materials().front()->GetVector("_BloodCenter").w, 0.65f);
    World::DestroyImmediate(&hit);
    EXPECT_EQ(LookAtChest().r, before.r);

    SceneObject& light = SceneObject::Create("Light");
    auto& controller = light.AddComponent<CharacterShaderController>();
    controller.playerAmbientColor = {0, 4, 0, 1};
    // A length of 2 shows that the direction is normalised: the global below is {0, 0, 1, 0}.
    controller.playerRimDir = {0, 0, 2};
    EXPECT_GT(LookAtChest().g, before.g + 0.05f);
    EXPECT_EQ(Shader::globals->GetVector("_RimDir"), (Vector4{0, 0, 1, 0}));
    World::DestroyImmediate(&light);
    EXPECT_EQ(LookAtChest().g, before.g) << "The level's light is back.";
}

TEST_F(FigurePictureTest, ShinesInMenusAsTheirLightSays)
{
    // The shine is the same for both looks, so only the direction of the light can make the
    // difference.
    Set("_Shine", {0.5f, 0, 0, 0});
    auto& light = SceneObject::Create("Light").AddComponent<CharacterShaderController>();
    light.playerSpecDir = Vector3::forward;
    light.playerUISpecDir = -Vector3::forward; // From the camera.
    const Color inLevel = LookAtChest();
    Helper::SetLayer(figure->GetSceneObject(), Layers::ZubUI_Character, true);
    // The mask has one bit for each layer, so the camera now sees the menu's layer alone. The
    // figure was moved there with its children and would vanish otherwise. On that layer
    // playerUISpecDir counts instead of playerSpecDir.
    World::FindObject<Camera>()->cullingMask = 1 << static_cast<int>(Layers::ZubUI_Character);
    EXPECT_GT(LookAtChest().r, inLevel.r + 0.1f);
}

TEST_F(FigurePictureTest, HasAllItsShadersReady)
{
    const ShaderDefinition& shader = Shader::Find("Zub/Characters/Figure")->GetDefinition();
    ShaderVariantCollection shaders;
    // Each keyword is tried together with BONES, and the shader without keywords follows below.
    // Two keywords would thus make three variants. A variant that fails shows only in the log,
    // which is why errors are counted.
    for (const std::string_view keyword : shader.keywords)
        shaders.variants.push_back({std::string(shader.name), {std::string(keyword), "BONES"}});
    shaders.variants.push_back({std::string(shader.name), {}});
    shaders.WarmUp();
    EXPECT_EQ(log.Count(LogLevel::Error), 0) << "The driver takes them all.";
}

} // namespace
