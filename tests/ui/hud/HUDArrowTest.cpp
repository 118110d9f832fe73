/*
 * Checks three small parts of the HUD by turning frames and reading the scale or colour they leave
 * behind: an arrow that flips to the side its parent turns to, a border that takes over a colour,
 * and a plane that fills the picture of the HUD camera. No mission is needed. Each test starts and
 * ends with an empty world, as the camera is an object in it.
 */
#include "engine/World.h"
#include "engine/graphics/Camera.h"
#include "engine/graphics/Material.h"
#include "engine/graphics/MeshRenderer.h"
#include "engine/graphics/Screen.h"
#include "ui/hud/HUD_Arrow.h"
#include "ui/render/UIBorder.h"

namespace
{

TEST(HUDArrowTest, PointsToWhereItsParentTurns)
{
    World::Reset();
    SceneObject& parent = SceneObject::Create("Parent");
    SceneObject& object = SceneObject::Create("Arrow", &parent.GetTransform());
    auto& renderer = object.AddComponent<MeshRenderer>();
    auto& material = World::CreateAsset<Material>();
    material.SetColor("_TintColor", Color{1, 1, 1, 0.5f});
    renderer.SetMaterial(&material);
    object.AddComponent<HUD_Arrow>();
    // Gives the sign and size of the arrow's x scale and its alpha after the given frames, 0.02
    // seconds each.
    const auto turnTo = [&](float heading, int frames) {
        parent.GetTransform().SetLocalRotation(Quaternion::Euler(0, heading, 0));
        for (int i = 0; i < frames; ++i)
            World::Frame(0.02f);
        return std::pair(object.GetTransform().GetLocalScale().x, renderer.ownValues.GetColor("_TintColor").a);
    };
    EXPECT_EQ(turnTo(359, 5).first, 1.75f);
    EXPECT_EQ(turnTo(359, 20), std::pair(1.75f, 0.5f)) << "It has faded in, and stays.";
    // From 359 to 1 is 2 degrees across zero, not 358 back. After 5 frames the arrow still points
    // to the old side at half its alpha; it flips later and returns to 0.5.
    EXPECT_EQ(turnTo(1, 5), std::pair(1.75f, 0.25f)) << "That is a small turn to the other side.";
    EXPECT_EQ(turnTo(1, 20), std::pair(-1.75f, 0.5f));
    World::Reset();
}

TEST(HUDArrowTest, BorderAndScreen)
{
    World::Reset();
    auto& border = SceneObject::Create("Border").AddComponent<UIBorder>();
    auto& fade = border.GetSceneObject().AddComponent<HUD_FadeBorder>();
    fade.lerpCol = {1, 0, 0, 1};
    fade.lerpVal = 0.25f;
    World::Frame(0.02f);
    EXPECT_EQ(border.GetColour(), (Color{1, 0, 0, 0.25f}));

    auto& camera = SceneObject::Create("3DHUDCamera").AddComponent<Camera>();
    camera.fieldOfView = 90;
    camera.nearClip = 1;
    camera.farClip = 9;
    const Transform& screen = SceneObject::Create("Screen").AddComponent<HUD_ScaleToScreen>().GetTransform();
    World::Frame(0.02f);
    // At 90 degrees the picture is twice as high as it is far away. Halfway between the clip
    // planes, (1 + 9) / 2 = 5, that makes 10. The y scale is negative.
    EXPECT_NEAR(screen.GetLocalScale().y, -10, 0.001f);
    EXPECT_NEAR(screen.GetLocalScale().x, 10 * float(Screen::width) / float(Screen::height), 0.01f);
    World::Reset();
}

} // namespace
