/*
 * Sets up a camera, a light and two figures, poses both and hands the frame to ExpectFrame under
 * the name of a picture. One figure is caught in mid-stride, seen from the side; the other has its
 * bones adjusted on top of its pose.
 */
#include "engine/Assets.h"
#include "engine/Files.h"
#include "engine/World.h"
#include "engine/animation/Animator.h"
#include "engine/graphics/Camera.h"
#include "engine/graphics/Light.h"
#include "tests/support/PictureTest.h"

namespace
{

using FigureTest = PictureTest;

/// With one knee and both elbows bent, as it walks; and standing, looking aside, with a hand at its hat.
TEST_F(FigureTest, WalksAndReachesForItsHat)
{
    Files::packageFolder = "sample";
    auto& camera = SceneObject::Create("camera").AddComponent<Camera>();
    camera.fieldOfView = 35;
    camera.backgroundColor = {0.7f, 0.84f, 0.93f, 1};
    camera.GetTransform().SetPosition({0, 0.92f, -3.1f});
    auto& light = SceneObject::Create("light").AddComponent<Light>();
    light.GetTransform().SetRotation(Quaternion::Euler(40, 30, 0));
    const auto add = [](float x, float yaw) -> Animator& {
        const auto* figure = Assets::Load<SceneObject>("templates/Figure.json");
        auto& animator = World::Instantiate(*figure, {x, 0, 0}, Quaternion::Euler(0, yaw, 0)).RequireComponent<Animator>();
        animator.logsWarnings = false;
        return animator;
    };
    add(-0.6f, 90).Play(Animator::HashOf("Walk"), 0, 0.68f);
    Animator& standing = add(0.6f, 190);
    // Applies the animated poses without letting time pass; the bones are bent afterwards, on top
    // of them.
    World::Frame(0);
    standing.bones.LookAt(camera.GetTransform().GetPosition(), 1, 0.2f);
    const Transform& head = *standing.bones.head;
    // Measured from the head after LookAt has turned it, so the hand finds the hat where it is
    // now. The hand keeps the rotation it has.
    standing.bones.ReachLeft(head.TransformPoint({-0.17f, 0.22f, 0.05f}), standing.bones.leftHand->GetRotation(), 1);
    ExpectFrame("exhibits/Figure.png");
    Files::packageFolder.clear();
}

} // namespace
