/*
 * Drives the components that change how things look through a small world built in code: a test
 * creates objects, runs frames with a chosen time step and reads back materials, renderers, lights
 * or RenderSettings. Some tests hand one material to several renderers, so that a change to a
 * private copy can be told from a change to the shared asset. Several components are filled in
 * while their object is inactive and then switched on, so that they start with their values in
 * place. A Ref that turns false shows that its object has been destroyed.
 */
#include <gtest/gtest.h>

#include "engine/SceneObject.h"
#include "engine/Time.h"
#include "engine/World.h"
#include "engine/graphics/Light.h"
#include "engine/graphics/LightProbes.h"
#include "engine/graphics/Material.h"
#include "engine/graphics/MeshRenderer.h"
#include "engine/graphics/Texture.h"
#include "sceneio/links/PrefabRoot.h"
#include "vfx/EffectServices.h"
#include "vfx/look/BakedLight.h"
#include "vfx/look/MaterialFeeders.h"
#include "vfx/look/PuddleShaderController.h"
#include "vfx/look/ShaderSwap.h"
#include "vfx/look/ShadowController.h"

namespace
{

// GoogleTest constructs a new fixture for every test, so the reset in the constructor keeps
// objects of one test out of the next.
class LookTest : public testing::Test
{
protected:
    LookTest() { World::Reset(); }

    // The shader must exist, as the result of Find is dereferenced. Materials made without a name
    // are all called Stone, which the shadow test uses to get two different materials of one name.
    static Material& MakeMaterial(const char* shader, const char* name = "Stone")
    {
        Material& material = World::CreateAsset<Material>(*Shader::Find(shader));
        material.SetName(name);
        return material;
    }

    static MeshRenderer& MakeRenderer(Material& material, Transform* parent = nullptr)
    {
        MeshRenderer& renderer = SceneObject::Create("Thing", parent).AddComponent<MeshRenderer>();
        renderer.SetMaterial(&material);
        return renderer;
    }
};

TEST_F(LookTest, MotionTrailsBehind)
{
    Material& shared = MakeMaterial("Lit");
    MeshRenderer& renderer = MakeRenderer(shared);
    auto& motion = renderer.GetSceneObject().AddComponent<ShaderMotionVector>();
    World::Frame(0);
    renderer.GetTransform().SetPosition({2, 0, 0});
    World::Frame(0);
    EXPECT_EQ(renderer.GetMaterial()->GetVector("_MotionVector"), (Vector4{1, 0, 0, 0}));
    World::Frame(0);
    EXPECT_FLOAT_EQ(renderer.GetMaterial()->GetVector("_MotionVector").x, 0.9f);
    // No frame runs before the next check, so the reset has to write the zero vector to the
    // material at once.
    motion.ResetMotion();
    EXPECT_EQ(renderer.GetMaterial()->GetVector("_MotionVector"), Vector4{});
    EXPECT_FALSE(shared.Find("_MotionVector")) << "others share this material";
}

TEST_F(LookTest, AnimatedValuesReachOneRenderer)
{
    MeshRenderer& renderer = MakeRenderer(MakeMaterial("Lit"));
    SceneObject& source = SceneObject::Create("Source");
    // Inactive until its fields are set. The value is checked right after activation without a
    // frame, so it must be written then.
    source.SetActive(false);
    auto& number = source.AddComponent<ModifyGameObjectMaterial>();
    number.inGO = &renderer.GetSceneObject();
    number.materialProperty = "_Heat";
    number.value_0 = 0.5f;
    source.SetActive(true);
    EXPECT_EQ(renderer.ownValues.GetFloat("_Heat"), 0.5f);

    renderer.GetSceneObject().SetActive(false);
    auto& color = renderer.GetSceneObject().AddComponent<AnimateToMaterial>();
    color.ShaderConstantName = "_Color";
    color.useColourInsteadOfFloat = true;
    renderer.GetSceneObject().SetActive(true);
    // Changed after activation, as an animation would do it, so a frame has to run before the
    // renderer can show it.
    color.AnimatedColour = {1, 0, 0, 1};
    World::Frame(0);
    EXPECT_EQ(renderer.ownValues.GetColor("_Color"), (Color{1, 0, 0, 1}));
    // Both components write to the same ownValues, and the colour must not push out the number set
    // earlier.
    EXPECT_EQ(renderer.ownValues.GetFloat("_Heat"), 0.5f);
}

// Follows one puddle through its phases. It writes to the shared material itself, so what it
// leaves there at its end is what the next puddle starts with.
TEST_F(LookTest, PuddlesSpreadDryUpAndLeaveTheirMaterialVisible)
{
    Material& shared = MakeMaterial("Lit");
    const auto make = [&]() -> PuddleShaderController& {
        auto& puddle = MakeRenderer(shared).GetSceneObject().AddComponent<PuddleShaderController>();
        puddle.RunController();
        return puddle;
    };
    const Ref<PuddleShaderController> first = &make();
    float seconds = 0;
    const auto runUntil = [&](auto condition) {
        // Steps by 0.1 seconds and gives up after 60, so a phase that never comes fails a check
        // instead of hanging the test. The count starts anew with each call and is kept outside
        // the lambda, where the test reads how long the phase took.
        for (seconds = 0; !condition() && seconds < 60; seconds += 0.1f)
            World::Frame(0.1f);
    };
    World::Frame(0.1f);
    // Starting from 0.9, the first step of 0.1 seconds takes off 0.009.
    EXPECT_FLOAT_EQ(shared.GetFloat("_EdgeMin"), 0.891f);
    runUntil([&] { return first->phase == PuddleShaderController::Phase::Waiting; });
    EXPECT_EQ(shared.GetFloat("_EdgeMin"), 0);
    runUntil([&] { return first->phase == PuddleShaderController::Phase::FadingOut; });
    // Waiting lasts about 10 seconds; the tolerance is two steps.
    EXPECT_NEAR(seconds, 10, 0.2f);
    // The puddle destroys itself when it has faded out, which empties the Ref.
    runUntil([&] { return !first; });
    EXPECT_EQ(shared.GetFloat("_Alpha"), 0);
    // The first puddle left _Alpha at 0, which would make this one invisible. RunController has to
    // put back both start values before any frame runs.
    make();
    EXPECT_EQ(shared.GetFloat("_Alpha"), 1);
    EXPECT_EQ(shared.GetFloat("_EdgeMin"), 0.9f);
}

TEST_F(LookTest, SwappedThingsFadeTogether)
{
    SceneObject& root = SceneObject::Create("Root");
    Material &stone = MakeMaterial("Lit"), &plain = MakeMaterial("Copy");
    MeshRenderer &first = MakeRenderer(stone, &root.GetTransform()), &second = MakeRenderer(plain, &root.GetTransform());
    MeshRenderer& hidden = MakeRenderer(stone, &root.GetTransform());
    // An inactive child under the same root has to keep the shared material.
    hidden.GetSceneObject().SetActive(false);
    auto& swap = SceneObject::Create("Swap").AddComponent<ShaderSwap>();
    swap.AddObjectRoot(root);
    swap.Swap();
    EXPECT_EQ(first.GetMaterial()->GetShader()->GetName(), "LitTwoPassTransparent");
    EXPECT_EQ(second.GetMaterial()->GetShader()->GetName(), "Copy") << "there is no such variant";
    // Even without a transparent variant the renderer gets a copy of its own, so that fading
    // cannot touch the shared asset.
    EXPECT_NE(second.GetMaterial(), &plain);
    EXPECT_EQ(hidden.GetMaterial(), &stone);
    swap.alpha = 0.25f;
    World::Frame(0);
    EXPECT_EQ(first.GetMaterial()->GetFloat("_Alpha"), 0.25f);
    // Held weakly, so that the check after ClearSwapper sees whether the copy itself was destroyed
    // and not merely taken off the renderer.
    const Ref<Material> copy = first.GetMaterial();
    swap.ClearSwapper();
    World::Frame(0);
    EXPECT_FALSE(copy);

    // Nobody clears them.
    SceneObject& globe = MakeRenderer(stone).GetSceneObject();
    swap.AddObjectRoot(globe);
    swap.Swap();
    const Ref<Material> left = globe.GetComponent<Renderer>()->GetMaterial();
    EXPECT_TRUE(left);
    // The swapper goes first and without ClearSwapper, while the globe still wears the copy. Once
    // the globe is gone too, nothing may keep that copy alive.
    World::DestroyImmediate(&swap.GetSceneObject());
    World::DestroyImmediate(&globe);
    World::Frame(0);
    World::Frame(0);
    EXPECT_FALSE(left);
}

// Covers what a level does to the renderers below it, then what a light does when the device may
// or may not show shadows, and last that the copies made for torches end with the level.
TEST_F(LookTest, LevelsDecideAboutShadowsAndTorches)
{
    SceneObject& level = SceneObject::Create("Level");
    Material &stone = MakeMaterial("Lit"), &sameName = MakeMaterial("Lit"), &known = MakeMaterial("LitSpot", "Wood"),
             &other = MakeMaterial("Copy", "Sky");
    MeshRenderer& wall = MakeRenderer(stone, &level.GetTransform());
    // One slot for each case: two materials of the same name, one that already has the torch
    // shader, one whose shader has no such variant, and an empty slot that must be passed over.
    wall.materials = {&stone, &sameName, &known, &other, nullptr};
    MeshRenderer& figure = MakeRenderer(stone, &level.GetTransform());
    // The override keeps the figure's own shadow settings, but it still gets the torch material.
    // It is inactive, so the controller has to look at inactive children as well.
    figure.GetSceneObject().AddComponent<ShadowControllerOverride>();
    figure.GetSceneObject().SetActive(false);
    auto& controller = level.AddComponent<ShadowController>();
    controller.castShadows = Renderer::ShadowCastingMode::TwoSided;
    controller.torchLevel = true;
    World::Frame(0);
    EXPECT_EQ(wall.shadowCastingMode, Renderer::ShadowCastingMode::TwoSided);
    EXPECT_FALSE(wall.receiveShadows);
    EXPECT_TRUE(figure.receiveShadows);
    EXPECT_EQ(wall.materials[0]->GetShader()->GetName(), "LitSpot");
    // The wall now wears a copy with LitSpot; the asset, which other levels may use, keeps its
    // shader.
    EXPECT_EQ(stone.GetShader()->GetName(), "Lit");
    EXPECT_EQ(wall.materials[1], wall.materials[0]) << "one for each name";
    EXPECT_EQ(figure.GetMaterial(), wall.materials[0]);
    EXPECT_EQ(wall.materials[2], &known);
    EXPECT_EQ(wall.materials[3], &other);
    const Ref<Material> byTorch = figure.GetMaterial();

    auto& sun = SceneObject::Create("Sun").AddComponent<Light>();
    sun.shadows = Light::ShadowType::Soft;
    auto& shadows = sun.GetSceneObject().AddComponent<LightShadowController>();
    EXPECT_EQ(sun.shadows, Light::ShadowType::None) << "the device is too slow";
    EffectServices::canShowShadows = Bind(+[] { return true; });
    // Switching the component off and on makes it ask again. The light wanted soft shadows, yet
    // hard ones are the expected answer even where shadows are allowed.
    shadows.SetEnabled(false);
    shadows.SetEnabled(true);
    EXPECT_EQ(sun.shadows, Light::ShadowType::Hard);

    World::Destroy(&level);
    World::Frame(0);
    World::Frame(0);
    EXPECT_FALSE(byTorch);
    // Destroying the level must take its copies along but not the asset they were made from.
    EXPECT_TRUE(stone.GetShader());
}

TEST_F(LookTest, BakedLightComesAndGoesWithItsLevel)
{
    SceneObject& level = SceneObject::Create("Level");
    Material& stone = MakeMaterial("Lit");
    MeshRenderer &wall = MakeRenderer(stone, &level.GetTransform()), &crate = MakeRenderer(stone, &level.GetTransform());
    wall.lightmapIndex = crate.lightmapIndex = 2;
    wall.lightmapScaleOffset = {0.5f, 0.5f, 0, 0.5f};
    crate.GetSceneObject().AddComponent<PrefabRoot>();
    auto& indexer = level.AddComponent<LightMapIndexer>();
    indexer.OnWillSaveScene();
    // Wipes what was stored on the renderers, so that the values found after loading can come from
    // the indexer alone.
    wall.lightmapIndex = crate.lightmapIndex = -1;
    wall.lightmapScaleOffset = {};
    indexer.OnSceneLoaded();
    EXPECT_EQ(wall.lightmapIndex, 2);
    EXPECT_EQ(wall.lightmapScaleOffset, (Vector4{0.5f, 0.5f, 0, 0.5f}));
    EXPECT_EQ(crate.lightmapIndex, -1) << "a copy of a template";

    level.SetActive(false);
    LightProbes& probes = World::CreateAsset<LightProbes>();
    level.AddComponent<LightProbeHelper>().probeAsset = &probes;
    Texture2D& map = World::CreateAsset<Texture2D>(1, 1, Texture::Format::Color);
    level.AddComponent<LightMaps>().maps = {&map};
    // Activation publishes probes and maps together, now that both components have their assets.
    level.SetActive(true);
    EXPECT_EQ(RenderSettings::lightProbes->size(), 1);
    EXPECT_EQ(RenderSettings::lightMaps->size(), 1);

    // The next level is there before the last one goes.
    auto& next = SceneObject::Create("Next").AddComponent<LightMaps>();
    next.maps = {&map, &map};
    // The component was added to an active object before it had maps, so it is switched off and on
    // to publish the two it has now.
    next.SetEnabled(false);
    next.SetEnabled(true);
    World::DestroyImmediate(&level);
    // The old level takes its probes away, but the two maps belong to the next level by now and
    // must survive.
    EXPECT_TRUE(RenderSettings::lightProbes->empty());
    EXPECT_EQ(RenderSettings::lightMaps->size(), 2);
}

} // namespace
