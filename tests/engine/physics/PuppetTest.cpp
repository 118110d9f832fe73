/*
 * Checks a puppet of physical bodies that is tied to an animated figure. Both are built from the
 * same table of bones; the ragdoll creator gives one of them bodies, and the controller is told of
 * the other by its root. While the figure lives, the bodies go where its bones are. Once it dies,
 * they fall, and the figure's bones are expected to lie where they fell, until it is resurrected.
 * The controller's object stays inactive until it has its target, except in the test of a late
 * one.
 */
#include "engine/physics/PuppetController.h"

#include "engine/Log.h"
#include "engine/World.h"
#include "engine/physics/BipedRagdollCreator.h"
#include "engine/physics/Collider.h"

namespace
{

struct Bone {
    const char* name;
    const char* above;
    Vector3 place; ///< of a figure that stands with its arms stretched out
    Ref<Transform> BipedRagdollCreator::* field;
};

using Creator = BipedRagdollCreator;
// A bone comes after the one above it, because MakeBones looks that one up while it goes through
// the table. An empty name stands for the holder. Places are in the world, not relative to the
// bone above.
const Bone bones[] = {
    {"GameRoot", "", {0, 0, 0}, &Creator::root},
    {"Root", "GameRoot", {0, 1, 0}, &Creator::pelvis},
    {"Spine", "Root", {0, 1.15f, 0}, &Creator::spine},
    {"Shoulders", "Spine", {0, 1.3f, 0}, &Creator::chest},
    {"Head", "Shoulders", {0, 1.55f, 0}, &Creator::head},
    {"L_Leg", "Root", {-0.12f, 0.95f, 0}, &Creator::leftUpperLeg},
    {"L_Leg_Lower", "L_Leg", {-0.12f, 0.5f, 0}, &Creator::leftLowerLeg},
    {"L_Foot", "L_Leg_Lower", {-0.12f, 0.08f, 0}, &Creator::leftFoot},
    {"R_Leg", "Root", {0.12f, 0.95f, 0}, &Creator::rightUpperLeg},
    {"R_Leg_Lower", "R_Leg", {0.12f, 0.5f, 0}, &Creator::rightLowerLeg},
    {"R_Foot", "R_Leg_Lower", {0.12f, 0.08f, 0}, &Creator::rightFoot},
    {"L_Arm_Upper", "Shoulders", {-0.2f, 1.45f, 0}, &Creator::leftUpperArm},
    {"L_Arm_Lower", "L_Arm_Upper", {-0.48f, 1.45f, 0}, &Creator::leftLowerArm},
    {"L_Wrist", "L_Arm_Lower", {-0.74f, 1.45f, 0}, &Creator::leftHand},
    {"R_Arm_Upper", "Shoulders", {0.2f, 1.45f, 0}, &Creator::rightUpperArm},
    {"R_Arm_Lower", "R_Arm_Upper", {0.48f, 1.45f, 0}, &Creator::rightLowerArm},
    {"R_Wrist", "R_Arm_Lower", {0.74f, 1.45f, 0}, &Creator::rightHand},
};

/// A figure, and beside it the puppet that holds its bodies.
struct PuppetTest : testing::Test {
    PuppetTest()
    {
        World::Reset();
        auto& floor = SceneObject::Create("floor").AddComponent<BoxCollider>();
        floor.SetSize({100, 1, 100});
        floor.GetTransform().SetPosition({0, -0.5f, 0});
        MakeBones("figure", figure);
        Transform& holder = MakeBones("puppet", limbs);
        auto& creator = holder.GetSceneObject().AddComponent<BipedRagdollCreator>();
        for (const Bone& bone : bones)
            creator.*bone.field = limbs[bone.name];
        creator.Create();
        // Inactive while the controller is added, so that it has its target before it starts.
        holder.GetSceneObject().SetActive(false);
        puppet = &holder.GetSceneObject().AddComponent<PuppetController>();
        puppet->targetRoot = figure["GameRoot"];
        holder.GetSceneObject().SetActive(true);
    }

    static Transform& MakeBones(const char* name, std::map<std::string, Transform*>& made)
    {
        Transform& holder = SceneObject::Create(name).GetTransform();
        made[""] = &holder;
        for (const Bone& bone : bones) {
            // A name that isn't in the map yet would give null here, and the bone would quietly
            // lose its place in the figure.
            made[bone.name] = &SceneObject::Create(bone.name, made[bone.above]).GetTransform();
            made[bone.name]->SetPosition(bone.place);
        }
        return holder;
    }
    static void Run(float seconds)
    {
        for (float time = 0; time < seconds; time += 0.02f)
            World::Frame(0.02f);
    }

    // By the names in the table; the empty name leads to the holder of all bones.
    std::map<std::string, Transform*> figure;
    std::map<std::string, Transform*> limbs;
    PuppetController* puppet;
};

} // namespace

TEST_F(PuppetTest, FollowsTheLivingFigure)
{
    // One for each of the 17 bones but GameRoot, which only carries the others. That is also why
    // the loops over the bones skip the first.
    EXPECT_EQ(puppet->muscles.size(), 16);
    figure["GameRoot"]->SetPosition({3, 0, 0});
    // Turning the upper arm also moves the lower arm and the wrist, so the bodies have to follow
    // rotations and not just the root.
    figure["L_Arm_Upper"]->SetRotation(Quaternion::Euler(0, 0, 60));
    Run(0.1f);
    for (const Bone& bone : std::span(bones).subspan(1))
        EXPECT_LT(Distance(limbs[bone.name]->GetPosition(), figure[bone.name]->GetPosition()), 1e-3f) << bone.name;
}

TEST_F(PuppetTest, FallsFreezesAndStandsUp)
{
    Run(0.1f);
    // The second life shows that the first left nothing behind.
    for (int life = 0; life < 2; ++life) {
        puppet->SetMode(PuppetController::Mode::Active);
        puppet->Freeze({.killDuration = 0.5f});
        // A shove backwards, so that it falls over. As a change of velocity it doesn't depend on
        // the mass.
        puppet->muscles[0].body->AddForce({0, 0, -3}, ForceMode::VelocityChange);
        Run(0.3f);
        EXPECT_EQ(puppet->GetState(), PuppetController::State::Dead);
        Run(9);
        EXPECT_EQ(puppet->GetState(), PuppetController::State::Frozen);
        for (const Bone& bone : std::span(bones).subspan(1)) {
            const Vector3 place = figure[bone.name]->GetPosition();
            EXPECT_TRUE(place.y > -0.05f && place.y < 0.6f) << bone.name << " at " << place.y;
            // Bones have to stay as far apart as in the table, such as 0.95 - 0.5 = 0.45 from hip
            // to knee, or the joints came loose. Root is left out, since the bone above it, the
            // first in the table, needn't fall with it.
            if (const Bone* above = std::ranges::find(bones, std::string_view(bone.above), &Bone::name); above != bones)
                EXPECT_NEAR(Distance(place, figure[bone.above]->GetPosition()), Distance(bone.place, above->place), 0.04f) << bone.name;
        }

        puppet->SetMode(PuppetController::Mode::Kinematic);
        puppet->Resurrect();
        Run(0.1f);
        for (const Bone& bone : std::span(bones).subspan(1))
            for (auto* bodies : {&figure, &limbs})
                EXPECT_LT(Distance((*bodies)[bone.name]->GetPosition(), bone.place), 1e-3f) << bone.name;
    }
}

TEST_F(PuppetTest, FindsAFigureThatItIsToldOfLater)
{
    const LogCapture log;
    World::DestroyImmediate(puppet);
    // This time the object is active already, so the controller is there before it has a target.
    // It mustn't complain of that, and has to find the figure afterwards.
    puppet = &limbs[""]->GetSceneObject().AddComponent<PuppetController>();
    puppet->targetRoot = figure["GameRoot"];
    figure["GameRoot"]->SetPosition({3, 0, 0});
    Run(0.1f);
    EXPECT_EQ(puppet->muscles.size(), 16);
    EXPECT_LT(Distance(limbs["Head"]->GetPosition(), figure["Head"]->GetPosition()), 1e-3f);
    EXPECT_TRUE(log.lines.empty());
    SceneObject::Create("lonely").AddComponent<PuppetController>();
    Run(0.1f);
    EXPECT_TRUE(log.Has("\"lonely\" has no bodies", LogLevel::Warning));
}

/// Some deaths begin with an animation, during which the bodies are free already.
TEST_F(PuppetTest, FallsOnAtTheSpeedOfTheFigure)
{
    Run(0.1f);
    // The bodies are freed one by one while the controller still keeps its mode, as such an
    // animation does.
    for (const PuppetMuscle& muscle : puppet->muscles)
        muscle.body->SetIsKinematic(false);
    for (int i = 0; i < 50; ++i) {
        figure["GameRoot"]->SetPosition({0.03f * float(i), 0, 0});
        World::Frame(0.02f);
    }
    puppet->SetMode(PuppetController::Mode::Active);
    puppet->Freeze({});
    World::Frame(0.02f);
    // The figure went 0.03 in each frame of 0.02 seconds, which is 1.5 m/s. One frame of gravity
    // adds 9.81 * 0.02, or about 0.2 downwards.
    EXPECT_LT(Distance(puppet->muscles[0].body->GetVelocity(), {1.5f, -0.2f, 0}), 0.2f);
}
