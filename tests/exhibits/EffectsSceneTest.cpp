/*
 * Loads the "Effects" scene from the sample package and counts living particles at chosen moments
 * to see that fire, beam and gun work. Time passes only through World::Frame, so each count
 * belongs to a known moment. Two rounds of shooting share one aim, the second with S held down,
 * when the hit is expected to come later.
 */
#include "engine/Files.h"
#include "engine/Log.h"
#include "engine/Scene.h"
#include "engine/Time.h"
#include "engine/World.h"
#include "engine/graphics/Camera.h"
#include "engine/graphics/LineRenderer.h"
#include "engine/input/Input.h"
#include "vfx/ParticleHelpers.h"

namespace
{

int CountParticles(const char* object)
{
    return World::FindSceneObject(object)->RequireComponent<ParticleSystem>().GetParticleCount();
}

int CountSplinters()
{
    // Without a handler in the world there are no splinters yet, which counts as 0.
    const auto* splinters = World::FindObject<ParticlePoolHandler>();
    return splinters ? splinters->mainPS->GetParticleCount() : 0;
}

TEST(EffectsSceneTest, BurnsAndShootsAlsoInSlowMotion)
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
    wait(1);
    EXPECT_GT(CountParticles("Fire/Flames"), 20);
    EXPECT_GT(CountParticles("Fire/Smoke"), 20);
    EXPECT_GT(CountParticles("Fire/Sparks"), 5);
    const auto& beam = World::FindSceneObject("Beam/Core")->RequireComponent<LineRenderer>();
    EXPECT_LT(
        Distance(beam.GetTransform().TransformPoint(beam.points.back()), World::FindSceneObject("Beam/End")->GetTransform().GetPosition()),
        0.01f);

    const Vector3 point = Camera::GetMain()->WorldToScreen(
        World::FindSceneObject("Crates")->GetTransform().GetChildren()[1]->GetPosition() + Vector3{0, 0.5f, 0});
    Input::Send(MouseMove{{point.x, point.y}, {}});
    for (const bool isSlow : {false, true}) {
        Input::Send(KeyChange{KeyCode::S, isSlow});
        wait(0.1f);
        Input::Send(KeyChange{KeyCode::Mouse0, true});
        wait(0.1f);
        EXPECT_EQ(CountParticles("Camera/Tracers"), 1);
        EXPECT_EQ(CountSplinters(), 0) << "It has some way to go.";
        wait(0.15f);
        // The bool is the expected count: 0 at full speed, where the tracer has arrived, and 1 in
        // slow motion, where it still flies.
        EXPECT_EQ(CountParticles("Camera/Tracers"), isSlow);
        EXPECT_EQ(CountSplinters() > 5, !isSlow);
        Input::Send(KeyChange{KeyCode::Mouse0, false});
        // Lets tracer and splinters die out, for the next round expects to start without them.
        wait(2);
    }
    // The message is built only on failure, so lines[0] exists whenever it is read.
    EXPECT_TRUE(log.lines.empty()) << log.lines[0].second;
    Files::packageFolder.clear();
}

} // namespace
