/*
 * Drives several test controllers with simulated input and time, and looks at the results in
 * animator parameters, positions and particle counts. Input is sent first and acts only when a
 * frame runs, so each step sends, advances the world and then checks. World, screen size and
 * package folder are shared between tests and have to be set up or put back by each.
 */
#include "devtools/Move_SimpleStrafe.h"
#include "devtools/ParticleFlight.h"
#include "devtools/TestJetpackAnims.h"
#include "engine/Files.h"
#include "engine/Log.h"
#include "engine/Scene.h"
#include "engine/Time.h"
#include "engine/World.h"
#include "engine/animation/Animator.h"
#include "engine/animation/AnimatorController.h"
#include "engine/graphics/Screen.h"
#include "engine/input/Input.h"
#include "engine/particles/ParticleSystem.h"

namespace
{

// Makes an animator with the two parameters that the controllers write, both starting at 0. It
// resets the world first, so objects made before the call are gone.
Animator& MakeFigure()
{
    World::Reset();
    auto& controller = World::CreateAsset<AnimatorController>();
    controller.Set({.parameters = {{"moveLR", 0}, {"moveFB", 0}}, .layers = {{}}});
    auto& animator = SceneObject::Create("Figure").AddComponent<Animator>();
    animator.SetController(&controller);
    return animator;
}

Vector2 GetMove(const Animator& animator)
{
    return {animator.GetNumber(Animator::HashOf("moveLR")), animator.GetNumber(Animator::HashOf("moveFB"))};
}

TEST(TestControllersTest, KeysStrafe)
{
    const Animator& animator = MakeFigure();
    auto& strafe = animator.GetSceneObject().AddComponent<Move_SimpleStrafe>();
    // Without smoothing, the parameters reach their target within one frame and can be compared
    // exactly.
    strafe.smoothTime = 0;
    using enum KeyCode;
    // The left key gives +1 and the right one -1. When opposite keys are held, left wins over
    // right and up over down, so all four give {1, 1}.
    for (const auto& [keys, move] : std::initializer_list<std::pair<std::vector<KeyCode>, Vector2>>{
             {{LeftArrow}, {1, 0}}, {{RightArrow, DownArrow}, {-1, -1}}, {{LeftArrow, RightArrow, UpArrow, DownArrow}, {1, 1}}, {{}, {}}}) {
        for (const KeyCode key : keys)
            Input::Send(KeyChange{key, true});
        World::Frame(0.01f);
        EXPECT_EQ(GetMove(animator), move);
        Input::ReleaseAll();
        // This frame lets the release take effect before the next keys are pressed.
        World::Frame(0.01f);
    }
    strafe.smoothTime = 1;
    Input::Send(KeyChange{UpArrow, true});
    for (int i = 0; i < 50; ++i)
        World::Frame(0.01f);
    // 50 frames are 0.5 seconds. A critically damped spring covers 1 - (1 + x)e^-x of its way,
    // where x is 2 * 0.5 / 1 = 1, which gives about 0.26.
    EXPECT_NEAR(GetMove(animator).y, 1 - 2 * std::exp(-1.f), 0.01f) << "half the time of a damped spring";
}

TEST(TestControllersTest, ThePointerSteersTheJetpack)
{
    Animator& animator = MakeFigure();
    Screen::width = 1920;
    Screen::height = 1080;
    auto& flight = animator.GetSceneObject().AddComponent<TestJetpackAnims>();
    flight.anim = &animator;
    // At a rate of 1 the figure takes on its target without lagging behind, so two steps are
    // enough.
    flight.lerpRate = 1;
    flight.rootTransform = &animator.GetTransform();
    flight.orientation1 = {-20, 90, 30};
    flight.orientation2 = {40, 0, -30};
    const auto moveTo = [](Vector2 pointer) {
        Input::Send(MouseMove{pointer, {}});
        World::Frame(Time::fixedStep);
        World::Frame(Time::fixedStep);
    };
    moveTo({500, 500});
    EXPECT_EQ(GetMove(animator), Vector2()) << "Nothing is held.";
    Input::Send(KeyChange{KeyCode::Mouse0, true});
    // The place where the button goes down becomes the centre of the stick; the moves below are
    // measured from it.
    moveTo({500, 500});
    // Full deflection is an eighth of the screen: 120 of 1920 pixels give 0.5, and 135 of 1080
    // give 1. Larger moves are clamped, so -270 gives -1. Tilt starts from 0 in each direction:
    // stick y leads to 40 upwards and -20 downwards, stick x to -30 or 30, and the turn stays at
    // 90.
    for (const auto& [way, stick, angles] : std::initializer_list<std::tuple<Vector2, Vector2, Vector3>>{
             {{0, 135}, {0, 1}, {40, 90, 0}}, {{120, -270}, {0.5f, -1}, {-20, 90, -15}}, {{-999, 0}, {-1, 0}, {0, 90, 30}}}) {
        moveTo(Vector2{500, 500} + way);
        EXPECT_LT(Length(GetMove(animator) - stick), 0.001f);
        // Rotations are compared by the angle between them, since their components carry rounding
        // errors.
        EXPECT_LT(AngleBetween(animator.GetTransform().GetRotation(), Quaternion::Euler(angles)), 0.1f);
    }
    Input::Send(KeyChange{KeyCode::Mouse0, false});
    moveTo({});
    EXPECT_EQ(GetMove(animator), Vector2());
    // The screen size is static and would otherwise stay changed for later tests.
    Screen::width = 1280;
    Screen::height = 720;
}

TEST(TestControllersTest, ParticlesFlyInLanes)
{
    World::Reset();
    auto& lanes = SceneObject::Create("Lanes").AddComponent<psController>();
    SceneObject& runner = SceneObject::Create("Runner");
    lanes.psObj = &runner;
    lanes.numSteps = 1;
    lanes.resetPosition = true;
    const auto wait = [](int frames) {
        // 0.125 is exact in binary, so the summed times and positions can be compared without
        // tolerance.
        for (int i = 0; i < frames; ++i)
            World::Frame(0.125f);
    };
    // With one step there are two lanes, 0 and 1, and the third flight is back in lane 0.
    for (const float lane : {0.f, 1.f, 0.f}) {
        wait(5);
        EXPECT_EQ(runner.GetTransform().GetPosition(), (Vector3{lane, 0, 25})) << "after half a second";
        wait(6);
        EXPECT_EQ(runner.GetTransform().GetPosition().z, 50);
        // At the end of its way the object is switched off, and it comes back for the next flight
        // within three more frames.
        EXPECT_FALSE(runner.IsActive());
        wait(3);
        EXPECT_TRUE(runner.IsActive()) << lane;
    }
}

TEST(TestControllersTest, WhatDevelopersLetFlyGoesAgain)
{
    World::Reset();
    const LogCapture log;
    Files::packageFolder = "sample";
    const auto load = Scene::Load("Effects", SceneLoadMode::Replace);
    while (!load->IsDone())
        World::Frame(0);
    const auto wait = [](float seconds) {
        for (float time = 0; time < seconds; time += 0.02f)
            World::Frame(0.02f);
    };
    const auto press = [](KeyCode key, bool isDown) {
        Input::Send(KeyChange{key, isDown});
        World::Frame(0.01f);
    };
    const auto count = [] { return World::FindAllLoaded<ParticleSystem>().size(); };
    wait(0.5f);
    // The scene may bring particle systems along, so later counts are relative to this one.
    const std::size_t before = count();
    press(KeyCode::F, true);
    EXPECT_EQ(count(), before + 1) << "a rocket";
    wait(1.1f);
    EXPECT_EQ(count(), before + 3) << "It bursts.";
    wait(1.3f);
    // The rocket and its burst must clean up after themselves, or each shot would leave objects
    // behind.
    EXPECT_EQ(count(), before);

    press(KeyCode::Mouse0, true);
    wait(0.4f);
    // 0.4 seconds are about 20 frames of 0.02, so more than 15 new effects show that firing goes
    // on while the button is held.
    EXPECT_GT(count(), before + 15) << "An effect begins in each frame.";
    press(KeyCode::Mouse0, false);
    wait(2);
    EXPECT_LE(count(), before + 1) << "Splinters of the shot may wait for the next one.";
    EXPECT_EQ(log.Count(LogLevel::Error), 0);
    Files::packageFolder.clear();
}

} // namespace
