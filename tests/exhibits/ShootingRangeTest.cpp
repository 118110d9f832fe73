/*
 * Plays the "Range" scene with mouse clicks and passing frames, and checks its targets, score,
 * balloons, lamps, timelines, walkers and crates. The fixture loads the scene anew for each test,
 * and the tests move time themselves, mostly with Wait() in steps of 0.1 s. ClickOn() projects a
 * world point through the main camera, so a shot meets whatever stands first on that line.
 */
#include "cards/buffs/BuffManager.h"
#include "core/EventManager.h"
#include "core/Helper.h"
#include "engine/Assets.h"
#include "engine/Files.h"
#include "engine/Log.h"
#include "engine/Scene.h"
#include "engine/Time.h"
#include "engine/World.h"
#include "engine/graphics/Camera.h"
#include "engine/graphics/Mesh.h"
#include "engine/graphics/MeshRenderer.h"
#include "engine/input/Input.h"
#include "engine/sound/Sound.h"
#include "engine/sound/SoundBank.h"
#include "exhibits/range/Balloons.h"
#include "exhibits/range/Marksman.h"
#include "exhibits/range/PopUpTarget.h"
#include "exhibits/range/Walker.h"
#include "exhibits/range/WoodenCrate.h"
#include "ui/render/UIImage.h"
#include "vfx/ParticleHelpers.h"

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
        // Frames of length zero let the load finish without moving the scene's clock.
        while (!load->IsDone())
            World::Frame(0);
    }
    ~ShootingRangeTest() override { Files::packageFolder.clear(); }

    static void Wait(float seconds)
    {
        for (float time = 0; time < seconds; time += 0.1f)
            World::Frame(0.1f);
    }

    // Its frames have length zero, so a moving target is still where it was when the point was
    // projected.
    static void ClickOn(Vector3 place)
    {
        const Vector3 point = Camera::GetMain()->WorldToScreen(place);
        Input::Send(MouseMove{{point.x, point.y}, {}});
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
    // With one second on the ground, the waits of two seconds below are long enough for the target
    // to stand up again.
    target->GetComponentInChildren<PopUpTarget>()->secondsDown = 1;
    const Vector3 middle = target->GetTransform().GetPosition() + Vector3{0, 1.5f, 0};
    // The target still lies down at the start, so a shot at the place where its middle will be
    // earns nothing.
    ClickOn(middle);
    EXPECT_EQ(marksman->GetScore(), 0);

    Wait(2);
    ClickOn(middle);
    EXPECT_EQ(marksman->GetScore(), 10);
    World::Frame(0.1f);
    const auto* splinters = World::FindObject<ParticlePoolHandler>();
    EXPECT_TRUE(splinters && splinters->mainPS->GetParticleCount() > 0);
    const auto* points = World::FindSceneObject("Points")->GetComponent<MeshFilter>();
    // Three characters with four vertices each.
    EXPECT_EQ(points->mesh->GetVertices().size(), 3 * 4) << "\"+10\" floats up.";
    Wait(0.5f);
    ClickOn(middle);
    EXPECT_EQ(marksman->GetScore(), 10) << "It fell.";

    // The perk raises the reward by half: 10 * 1.5 = 15, which takes the score from 10 to 25.
    BuffManager::Instance()->SetBuffList({{.friendlyID = "bounty", .modifyStats = {"HeadShotReward"}, .effects = {"50%"}}});
    BuffManager::Instance()->EquipBuff("bounty", {.sourceType = EquippedBuff::perk});
    Wait(2);
    ClickOn(middle);
    EXPECT_EQ(marksman->GetScore(), 25) << "What the player takes along may earn him more.";
    EXPECT_TRUE(log.lines.empty()) << log.lines[0].second;
}

TEST_F(ShootingRangeTest, TheTreesComeInASceneOfTheirOwn)
{
    // The trees load apart from the range, so they need some time before they can be found.
    Wait(1);
    const SceneObject* trees = World::FindSceneObject("Trees");
    ASSERT_TRUE(trees);
    EXPECT_EQ(trees->GetScene(), Scene::Find("Trees"));
    EXPECT_EQ(trees->GetTransform().GetChildren().size(), 7);
}

TEST_F(ShootingRangeTest, AHitSendsAWaveAlongTheLamps)
{
    const auto lamps = World::FindSceneObject("Lamps")->GetTransform().GetChildren();
    ASSERT_EQ(lamps.size(), 40);
    // One letter for every tenth lamp: "^" for one that is in the air.
    const auto look = [&] {
        std::string row;
        // With 40 lamps i takes the values 0, 10, 20 and 30, so a row has four letters.
        for (std::size_t i = 0; i < lamps.size(); i += 10)
            row += Helper::FindInChildren(lamps[i], "Light")->GetTransform().GetLocalPosition().y > 0.3f ? '^' : '_';
        return row;
    };
    // The second hit shows that the lamps can start over once they have come to rest. Each round
    // lasts 20 frames, or two seconds.
    for (int hit = 0; hit < 2; ++hit) {
        EventManager::BroadcastEvent("Range_TargetHit", nullptr);
        std::string seen;
        for (int i = 0; i < 20; ++i) {
            World::Frame(0.1f);
            // A row is added only when it differs from the last one, so the string tells the order
            // of the changes and not how long each lasted. As seen starts empty, the first row
            // always goes in.
            if (const std::string row = look(); !seen.ends_with(row))
                seen += " " + row;
        }
        // The wave passes from the first lamp to the last, with two neighbours in the air while it
        // goes from one to the next, and leaves them all at rest.
        EXPECT_EQ(seen, " ____ ^___ ^^__ _^__ _^^_ __^_ __^^ ___^ ____");
    }
}

TEST_F(ShootingRangeTest, BalloonsEndAtTheirHeight)
{
    // At one balloon every 1.2 s, 30 s bring about 25. Fewer than 15 at the end means that the
    // older ones have gone.
    Wait(30);
    const auto balloons = World::FindAllLoaded<Balloon>();
    EXPECT_GT(balloons.size(), 5);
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
        // The ring only grows during a round, so a drop marks a new balloon. A frame of 0.1 s is
        // about 0.083 of a round of 1.2 s, so the last amount before the drop lies above 0.9 and
        // the first after it below 0.1.
        if (ring.GetFillAmount() >= amount)
            continue;
        EXPECT_GT(amount, 0.9f);
        EXPECT_LT(ring.GetFillAmount(), 0.1f);
        ++rounds;
    }
    // Six seconds hold five rounds of 1.2 s; one fewer is accepted, since the count may start in
    // the middle of a round.
    EXPECT_GE(rounds, 4);
}

TEST_F(ShootingRangeTest, TimelinesMoveWindmillAndGate)
{
    // The sounds asked for below come from this bank, so it is loaded before the timelines run.
    Sound::Load(*Assets::Load<SoundBank>("sounds/Sounds.json"));
    World::Frame(0);
    const SceneObject* sails = World::FindSceneObject("Windmill/Sails");
    const SceneObject* grille = World::FindSceneObject("Gate/Grille");
    ASSERT_TRUE(sails && grille);
    // A round takes 3.5 + 1.2 + 3.3 = 8 s, and the second expects the same things at the same
    // offsets: the grille up at 3.5 s, and down with its sound at 4.7 s.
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

TEST_F(ShootingRangeTest, FiguresWalkUntilTheyAreShot)
{
    Sound::Load(*Assets::Load<SoundBank>("sounds/Sounds.json"));
    World::FindSceneObject("Targets")->SetActive(false); // One may stand in the way.
    const auto* walker = World::FindSceneObject("Walkers/Ann")->GetComponent<Walker>();
    const Transform& head = World::FindSceneObject("Ann/GameRoot/Root/Spine/Shoulders/Head")->GetTransform();
    const Vector3 start = walker->GetTransform().GetPosition();
    int steps = 0;
    for (int i = 0; i < 300; ++i) {
        // Counts the changes from silent to active, so a step that is heard over several frames
        // counts once.
        const bool wasHeard = Sound::IsActive("Foley/FS_PLR_L");
        World::Frame(0.02f);
        steps += !wasHeard && Sound::IsActive("Foley/FS_PLR_L");
    }
    // 300 frames of 0.02 s are 6 s, which at 1.4 units per second makes a way of 8.4.
    EXPECT_NEAR(Distance(walker->GetTransform().GetPosition(), start), 6 * 1.4f, 1);
    EXPECT_NEAR(steps, 6, 1);
    EXPECT_GT(head.GetPosition().y, 1.4f);

    ClickOn(walker->GetTransform().GetPosition() + Vector3{0, 1.2f, 0});
    EXPECT_TRUE(walker->HasFallen());
    EXPECT_EQ(World::FindObject<Marksman>()->GetScore(), 10);
    // A copy, since head refers to the live bone, which moves as the figure falls.
    const Vector3 place = head.GetPosition();
    for (int i = 0; i < 100; ++i)
        World::Frame(0.02f);
    EXPECT_LT(head.GetPosition().y, 0.6f);
    EXPECT_GT(head.GetPosition().z, place.z) << "Away from the shot.";
    for (int i = 0; i < 1000 && walker->HasFallen(); ++i)
        World::Frame(0.02f);
    EXPECT_FALSE(walker->HasFallen()) << "The next one comes.";
    for (int i = 0; i < 50; ++i)
        World::Frame(0.02f);
    EXPECT_NEAR(head.GetPosition().y, 1.55f, 0.06f);
    // The fall moves the bones, so the next figure must start with them put back; otherwise the
    // errors would add up from fall to fall.
    EXPECT_LT(Distance(head.GetLocalPosition(), {0, 0.32f, 0}), 5e-3f) << "Its bones are where they were.";
    EXPECT_TRUE(log.lines.empty()) << log.lines[0].second;
}

TEST_F(ShootingRangeTest, FiguresFallAtOnceInFramesOfAnyLength)
{
    World::FindSceneObject("Targets")->SetActive(false);
    const auto* walker = World::FindSceneObject("Walkers/Ann")->GetComponent<Walker>();
    const Transform& head = World::FindSceneObject("Ann/GameRoot/Root/Spine/Shoulders/Head")->GetTransform();
    struct Pace {
        float frame; ///< in seconds of real time
        float scale;
        float physicsStep;
    };
    // The first pace has one physics step in two frames, the second five in one frame. The third
    // is slow motion: 0.1 s at scale 0.2 is 0.02 s of game time, which holds ten steps of 0.002 s.
    for (const auto& [frame, scale, physicsStep] : {Pace{0.01f, 1, 0.02f}, {0.1f, 1, 0.02f}, {0.1f, 0.2f, 0.002f}}) {
        Wait(6);
        ClickOn(walker->GetTransform().GetPosition() + Vector3{0, 1.2f, 0});
        ASSERT_TRUE(walker->HasFallen());
        const double start = Time::time;
        Time::scale = scale;
        Time::fixedStep = physicsStep;
        // Two frames of 0.1 s reach 0.2 s. The limit lies just below that, so that rounding
        // doesn't cost a third frame.
        while (Time::time < start + 0.199)
            World::Frame(frame);
        EXPECT_LT(head.GetPosition().y, 1.4f) << frame << " " << scale;
        while (Time::time < start + 0.599)
            World::Frame(frame);
        EXPECT_LT(head.GetPosition().y, 0.5f) << frame << " " << scale;
        // Both values are global, so they are set back before the next pace and the next test.
        Time::scale = 1;
        Time::fixedStep = 0.02f;
        for (int i = 0; i < 200 && walker->HasFallen(); ++i)
            World::Frame(0.1f);
    }
}

TEST_F(ShootingRangeTest, ATargetRidesOnARail)
{
    Wait(1);
    const Transform& target = World::FindSceneObject("Rail/Target")->GetTransform();
    // Gives the speed over one frame in units per second. Each call also moves the world on by 0.1
    // s.
    const auto ride = [&target] {
        const Vector3 before = target.GetPosition();
        World::Frame(0.1f);
        return Distance(target.GetPosition(), before) / 0.1f;
    };
    for (int i = 0; i < 20; ++i)
        EXPECT_NEAR(ride(), 2, 0.1f);
    // The point is given in the target's own space, so the aim is right wherever the target is on
    // its rail.
    ClickOn(target.TransformPoint({0, -1.05f, 0}));
    EXPECT_EQ(World::FindObject<Marksman>()->GetScore(), 10);
    EXPECT_GT(ride(), 8) << "It flees.";
    Wait(10);
    EXPECT_NEAR(ride(), 2, 0.1f);
    EXPECT_TRUE(log.lines.empty()) << log.lines[0].second;
}

TEST_F(ShootingRangeTest, CratesTipOver)
{
    // Gives the crates time to settle, so that settling isn't taken for an effect of the shot.
    Wait(1);
    const Transform& crate = World::FindAllLoaded<WoodenCrate>().back()->GetTransform();
    const Vector3 before = crate.GetPosition();
    ClickOn(before + Vector3{0, 0.6f, 0});
    Wait(2);
    EXPECT_GT(Distance(crate.GetPosition(), before), 0.1f);
}

} // namespace
