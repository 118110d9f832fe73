/*
 * Loads the range scene alone, without booting the program, and plays it by sending mouse input
 * and advancing frames by hand. The tests check targets, lamps, balloons and moving scenery
 * through what can be seen in the world: scores, positions, fill amounts and object counts. The
 * constructor has to finish loading before a test looks anything up. Results depend on the time
 * passed to World::Frame, so the waits are tuned to the scene's own timings.
 */
#include "core/EventManager.h"
#include "core/Helper.h"
#include "engine/Assets.h"
#include "engine/Files.h"
#include "engine/Log.h"
#include "engine/Scene.h"
#include "engine/World.h"
#include "engine/graphics/Camera.h"
#include "engine/graphics/Mesh.h"
#include "engine/graphics/MeshRenderer.h"
#include "engine/input/Input.h"
#include "engine/sound/Sound.h"
#include "engine/sound/SoundBank.h"
#include "program/range/Balloons.h"
#include "program/range/Marksman.h"
#include "program/range/PopUpTarget.h"
#include "ui/render/UIImage.h"

namespace
{

class ShootingRangeTest : public testing::Test
{
protected:
    ShootingRangeTest()
    {
        World::Reset();
        Files::packageFolder = "sample";
        const auto load = Scene::Load("Range", SceneLoadMode::Replace);
        // Frames of zero length let the load go on without any game time passing.
        while (!load->IsDone())
            World::Frame(0);
    }
    // The folder is static and would otherwise stay set for the tests that follow.
    ~ShootingRangeTest() override { Files::packageFolder.clear(); }

    static void Wait(float seconds)
    {
        // Time goes in whole steps, so a remainder is rounded up: Wait(0.25f) runs three frames.
        for (float time = 0; time < seconds; time += 0.1f)
            World::Frame(0.1f);
    }

    static void ClickOn(Vector3 place)
    {
        const Vector3 point = Camera::GetMain()->WorldToScreen(place);
        Input::Send(MouseMove{{point.x, point.y}, {}});
        // Press and release each get a frame of their own, so that both are noticed. The frames
        // take no time, so nothing moves between aiming and shooting.
        for (const bool down : {true, false}) {
            Input::Send(KeyChange{KeyCode::Mouse0, down});
            World::Frame(0);
        }
    }

    const LogCapture log;
};

TEST_F(ShootingRangeTest, OnlyWhatStandsCanBeHit)
{
    const Marksman* marksman = World::FindObject<Marksman>();
    SceneObject* target = World::FindSceneObject("Right");
    ASSERT_TRUE(marksman && target);
    // Shorter than the two-second wait below, so the target has risen by the second click.
    target->RequireComponent<PopUpTarget>().secondsDown = 1;
    // The same point is used for all three clicks, so only the target's state decides whether one
    // scores.
    const Vector3 middle = target->GetTransform().GetPosition() + Vector3{0, 1.5f, 0};
    ClickOn(middle);
    EXPECT_EQ(marksman->GetScore(), 0);

    Wait(2);
    ClickOn(middle);
    EXPECT_EQ(marksman->GetScore(), 1);
    World::Frame(0.1f);
    const auto* points = World::FindSceneObject("Points")->GetComponent<MeshFilter>();
    // Two characters with four vertices each.
    EXPECT_EQ(points->mesh->GetVertices().size(), 2 * 4) << "\"+1\" floats up.";
    // With the frame above, 0.6 seconds have passed since the hit. That is less than secondsDown,
    // so the target can't be up again.
    Wait(0.5f);
    ClickOn(middle);
    EXPECT_EQ(marksman->GetScore(), 1) << "It fell.";
    EXPECT_TRUE(log.lines.empty()) << log.lines[0].second;
}

TEST_F(ShootingRangeTest, AHitSendsAWaveAlongTheLamps)
{
    const auto lamps = World::FindSceneObject("Lamps")->GetTransform().GetChildren();
    ASSERT_EQ(lamps.size(), 40);
    // One letter for every tenth lamp: "^" for one that is in the air.
    const auto look = [&] {
        std::string row;
        for (std::size_t i = 0; i < lamps.size(); i += 10)
            row += Helper::FindInChildren(lamps[i], "Light")->GetTransform().GetLocalPosition().y > 0.3f ? '^' : '_';
        return row;
    };
    // The second hit shows that the lamps came to rest and can start anew.
    for (int hit = 0; hit < 2; ++hit) {
        EventManager::BroadcastEvent("Range_TargetHit", nullptr);
        std::string seen;
        for (int i = 0; i < 20; ++i) {
            World::Frame(0.1f);
            // A row is added only when it differs from the last one, so the text tells the order
            // of the pictures and not how long each lasted.
            if (const std::string row = look(); !seen.ends_with(row))
                seen += " " + row;
        }
        // Read from left to right, the wave rises at the first lamp, passes along and leaves all
        // the sampled lamps down.
        EXPECT_EQ(seen, " ____ ^___ ^^__ _^__ _^^_ __^_ __^^ ___^ ____");
    }
}

TEST_F(ShootingRangeTest, BalloonsEndAtTheirHeight)
{
    Wait(30);
    const auto balloons = World::FindAllLoaded<Balloon>();
    EXPECT_GT(balloons.size(), 5);
    // At one balloon every 1.2 seconds, 30 seconds would bring about 25, so fewer than 15 means
    // that earlier ones have gone.
    EXPECT_LT(balloons.size(), 15);

    SceneObject::Create("empty").AddComponent<Dispenser>();
    Wait(2); // It goes on, though there is nothing to dispense.
}

TEST_F(ShootingRangeTest, TheRingFillsUntilTheNextBalloon)
{
    const auto& ring = World::FindSceneObject("Score/Screen/Places/Ring")->RequireComponent<UIImage>();
    int rounds = 0;
    for (int i = 0; i < 60; ++i) { // Six seconds, and a balloon every 1.2.
        const float amount = ring.GetFillAmount();
        World::Frame(0.1f);
        // The ring is filling or standing still. Only a drop marks a new balloon, and it must go
        // from nearly full to nearly empty.
        if (ring.GetFillAmount() >= amount)
            continue;
        EXPECT_GT(amount, 0.9f);
        EXPECT_LT(ring.GetFillAmount(), 0.1f);
        ++rounds;
    }
    // Six seconds hold five intervals of 1.2. One fewer is allowed because the first may already
    // be under way.
    EXPECT_GE(rounds, 4);
}

TEST_F(ShootingRangeTest, TimelinesMoveWindmillAndGate)
{
    // The bank is loaded by hand, as this fixture doesn't boot the program, and the gate's sound
    // is checked below.
    Sound::Load(*Assets::Load<SoundBank>("sounds/Sounds.json"));
    World::Frame(0);
    const SceneObject* sails = World::FindSceneObject("Windmill/Sails");
    const SceneObject* grille = World::FindSceneObject("Gate/Grille");
    ASSERT_TRUE(sails && grille);
    // The waits of 3.5, 1.2 and 3.3 make eight seconds, so the second round looks at the same
    // moments eight seconds later. The gate is up and silent at 3.5 and down with its sound at
    // 4.7.
    for (int round = 0; round < 2; ++round) {
        const Quaternion before = sails->GetTransform().GetRotation();
        Wait(3.5f);
        EXPECT_GT(AngleBetween(sails->GetTransform().GetRotation(), before), 90);
        EXPECT_EQ(grille->GetTransform().GetLocalPosition().y, 2);
        EXPECT_FALSE(Sound::IsActive("Range/Gate"));
        Wait(1.2f);
        EXPECT_LT(grille->GetTransform().GetLocalPosition().y, 0.5f);
        EXPECT_TRUE(Sound::IsActive("Range/Gate"));
        Wait(3.3f);
    }
    EXPECT_TRUE(log.lines.empty()) << log.lines[0].second;
}

} // namespace
