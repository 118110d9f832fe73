/*
 * Poses a two-bone arm and a short spine, then checks where the solver and the look-at leave them.
 * An arm test sets a target and weights, calls Solve and reads the result from the transforms.
 * Solve uses the weights up, while the target stays until it is set again, so the order of setters
 * and Solve calls matters.
 */
#include "engine/animation/IKSolver.h"

#include "engine/World.h"
#include "engine/animation/HumanBones.h"

namespace
{

/// An arm of twice one metre, bent a little to the front.
struct IKSolverTest : testing::Test {
    IKSolverTest()
    {
        World::Reset();
        shoulder = &Add("shoulder", nullptr, {0, 0, 0});
        elbow = &Add("elbow", shoulder, {1, 0, 0});
        // The length is 1, as 0.64 + 0.36 = 1, so the arm reaches 2, or 3 at the greatest stretch.
        wrist = &Add("wrist", elbow, {0.8f, 0, 0.6f});
        solver.SetChain(shoulder, elbow, wrist);
        solver.maxBoneStretchScale = 1.5f;
    }
    static Transform& Add(const char* name, Transform* parent, Vector3 position)
    {
        Transform& transform = SceneObject::Create(name, parent).GetTransform();
        transform.SetLocalPosition(position);
        return transform;
    }

    Transform* shoulder;
    Transform* elbow;
    Transform* wrist;
    IKSolver solver;
};

TEST_F(IKSolverTest, WristReachesItsTarget)
{
    // The last two leave the arm straight: it needs a clip to bend again.
    const std::pair<Vector3, float> targets[] = {
        {{1.2f, 0.4f, 0.3f}, 1}, {{0, -1, 0.5f}, 1}, {{0, 0, -1.9f}, 1}, {{2.4f, 0, 0}, 1.2f}, {{0, 4, 0}, 1.5f}};
    // The stretch is distance over reach: 2.4 / 2 = 1.2. The first three targets lie within 2 and
    // need none. The last would need 4 / 2 = 2 but is held at 1.5, so the wrist stops at 3.
    for (const auto& [target, stretch] : targets) {
        for (int i = 0; i < 20; ++i) { // The arm must not grow with the frames.
            solver.SetIKPosition(target);
            solver.SetIKPositionWeight(1);
            solver.Solve();
        }
        EXPECT_NEAR(Length(wrist->GetLocalPosition()), stretch, 1e-3f);
        const Vector3 reached = stretch == 1.5f ? Vector3{0, 3, 0} : target;
        EXPECT_LT(Distance(wrist->GetPosition(), reached), 1e-2f) << target.x << " " << target.y << " " << target.z;
    }
    solver.Solve(); // No weight is set: the arm gets its length back.
    EXPECT_NEAR(Length(wrist->GetLocalPosition()), 1, 1e-4f);
}

TEST_F(IKSolverTest, WeightsAreHeldAndWorkAlone)
{
    const Quaternion before = shoulder->GetRotation();
    solver.SetIKPosition({0, 2.4f, 0});
    solver.SetIKPositionWeight(-1);
    solver.Solve();
    // A negative weight counts as zero, so even a target out of reach stretches nothing.
    EXPECT_EQ(elbow->GetLocalPosition(), Vector3(1, 0, 0));
    solver.SetIKRotation(Quaternion::Euler(0, 90, 0));
    solver.SetIKRotationWeight(3);
    solver.Solve();
    // Only the rotation has a weight now, so the shoulder must not turn, yet the bones still
    // stretch for the kept target: 2.4 / 2 = 1.2.
    EXPECT_LT(AngleBetween(shoulder->GetRotation(), before), 0.01f);
    EXPECT_LT(AngleBetween(wrist->GetRotation(), Quaternion::Euler(0, 90, 0)), 0.01f);
    EXPECT_NEAR(elbow->GetLocalPosition().x, 1.2f, 1e-4f);
    elbow->SetLocalPosition({0.7f, 0, 0}); // As a clip has it.
    // The solver may take back its own stretch, but must not write the old length of 1 over one
    // set from elsewhere.
    solver.Solve();
    EXPECT_EQ(elbow->GetLocalPosition(), Vector3(0.7f, 0, 0));
}

TEST_F(IKSolverTest, FigureLooksAtAPlace)
{
    HumanBones bones;
    bones.spine = &Add("spine", nullptr, {0, 1, 0});
    bones.chest = &Add("chest", bones.spine, {0, 0.3f, 0});
    bones.head = &Add("head", bones.chest, {0, 0.3f, 0});
    const auto getError = [&](Vector3 target) { return AngleBetween(bones.head->GetForward(), target - bones.head->GetPosition()); };
    const Vector3 side{10, 1.6f, 10};
    bones.LookAt(side, 1, 1, 0);
    EXPECT_LT(getError(side), 2);
    // The target is 45 degrees to the side at the head's height, and spine and chest take half
    // each.
    EXPECT_NEAR(bones.spine->GetLocalRotation().GetEuler().y, 22.5f, 1);
    EXPECT_EQ(bones.head->GetLocalRotation(), Quaternion::identity);
    for (Transform* bone : {bones.spine.Get(), bones.chest.Get()})
        bone->SetLocalRotation({});
    bones.LookAt(side, 0.5f);
    EXPECT_NEAR(bones.head->GetLocalRotation().GetEuler().y, 22.5f, 0.1f);
    bones.head->SetLocalRotation({});
    bones.LookAt({1, 1.6f, -10}, 1, 0.5f);
    // The target is at about 174 degrees, almost behind, but the turn stops at 90.
    EXPECT_NEAR(bones.head->GetRotation().GetEuler().y, 90, 1);
}

} // namespace
