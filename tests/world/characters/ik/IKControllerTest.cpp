/*
 * Puts the player's arms through simulated frames and measures where hands and gun end up after
 * the solver has run. The fixture inherits the rig from PlayersArms, so a test sets blends, modes
 * or overrides on the player, on the IKController or on the IKManager and then lets frames pass.
 * Places are mostly compared in the camera's space, where the gun's offsets are given and where
 * the yaw of the figure cancels out. Tests that need the pose between the animation and the solver
 * call these steps themselves instead of Frame.
 */
#include "tests/world/characters/ik/PlayersArms.h"

namespace
{

// GoogleTest builds a new fixture for each test, so figure, camera and controller are set up
// afresh and changed blends on them don't reach the next test.
class IKControllerTest : public testing::Test, protected PlayersArms
{
};

// A macro, so that a failure is reported at the line of the test and a message can be streamed
// after it. A Vector3 in braces needs parentheses around it, or the preprocessor splits it at its
// commas.
#define EXPECT_PLACE(actual, expected) EXPECT_LT(Distance(actual, expected), 0.01f)

} // namespace

TEST_F(IKControllerTest, HoldsTheGunFromTheHipAndBehindTheSights)
{
    const WeaponController& gun = AddGun();
    Frame();
    const Vector3 tip = See(*gun.weaponTipLocator);
    const Vector3 barrel = camera->GetTransform().InverseTransformDirection(gun.GetTransform().GetForward());
    // The barrel's line is followed to the depth targetDist, so the z of the result is targetDist
    // by construction. What the check adds is that x and y are close to 0 there, though the gun
    // itself is held 0.15 to the side and 0.16 below the eye.
    const Vector3 far = tip + barrel * ((ik->targetDist - tip.z) / barrel.z);
    EXPECT_PLACE(far, (Vector3{0, 0, 5})) << "It points at what he looks at.";
    EXPECT_PLACE(See(gun.GetTransform()), (Vector3{0.15f, -0.16f, 0.3f}));

    player->ikAimBlend = 1;
    // The turn to 70 degrees shows that the hand follows the locator in the world and not just in
    // the pose facing ahead.
    Frame(70);
    EXPECT_PLACE(player->GetAnimBone(AnimBoneID::LeftHand)->GetPosition(), gun.leftHandLocator->GetPosition());
    player->sightsZoomBlend = 1;
    Frame(70);
    EXPECT_PLACE(See(*gun.sightsLocator), (Vector3{0, 0, 0.1f}));
    EXPECT_LT(AngleBetween(gun.GetTransform().GetForward(), camera->GetTransform().GetForward()), 0.5f);
}

TEST_F(IKControllerTest, TheGunSwingsWithAFastTurn)
{
    const WeaponController& gun = AddGun();
    // The angle is taken against the camera, so a gun that turns along perfectly keeps the same
    // value at any yaw, and a difference from it is the swing alone.
    const auto getYaw = [&] {
        return SignedAngleBetween(camera->GetTransform().GetForward(), gun.GetTransform().GetForward(), Vector3::up);
    };
    for (int i = 0; i < 3; ++i)
        Frame(175);
    const float still = getYaw();
    // Ten frames of 10 degrees, from 185 to 275, which is 600 degrees in a second. A difference of
    // raw angles would jump by 360 on the way.
    for (int i = 1; i <= 10; ++i)
        Frame(175 + i * 10.f); // Across the point where the angles begin anew.
    const float swing = getYaw() - still;
    EXPECT_GT(swing, 2);
    EXPECT_LT(swing, ik->aimDeltaMaxAngle);
    for (int i = 0; i < 60; ++i)
        Frame(275);
    EXPECT_NEAR(getYaw(), still, 0.5f);

    // The same turn of 36 degrees in 0.2 seconds is made once in 12 frames of 3 degrees and once
    // in 3 frames of 12. Both must leave the gun 3.6 degrees off, so the swing may not depend on
    // the frame rate. The limit of 20 lies well above that value and doesn't cut it off. The
    // second at 175 beforehand lets the earlier swing die away.
    ik->aimDeltaMaxAngle = 20;
    for (const float length : {1.f, 4.f}) { // Of a frame, in 60ths of a second.
        for (int i = 0; i < 60; ++i)
            Frame(175);
        for (float i = 1; i <= 12 / length; ++i)
            Frame(175 + i * 3 * length, length / 60);
        EXPECT_NEAR(getYaw() - still, 3.6f, 0.1f) << length;
    }
}

TEST_F(IKControllerTest, TheGunRestsWhileTimeStandsStill)
{
    const WeaponController& gun = AddGun();
    for (int i = 0; i < 10; ++i)
        Frame();
    const TransPosRot before = TransPosRot::Of(gun.GetTransform());
    // Frames of no length: a swing that moved by a fixed share per frame, or that divided by the
    // frame's time, would show after sixty of them.
    for (int i = 0; i < 60; ++i)
        Frame(0, 0);
    EXPECT_PLACE(gun.GetTransform().GetPosition(), before.pos);
    EXPECT_LT(AngleBetween(gun.GetTransform().GetForward(), before.rot * Vector3::forward), 0.5f);
}

TEST_F(IKControllerTest, WithoutATargetTheArmsStayAsTheirClipsHaveThem)
{
    // Notes the hand after the clip has posed it and before the solver runs, so the distance is
    // the solver's work alone. Frame can't be used for this, as it does both in one go.
    const auto isMoved = [this] {
        World::Frame(1 / 60.f);
        const Vector3 before = player->GetAnimBone(AnimBoneID::RightHand)->GetPosition();
        ik->PostAnimatePropRecord();
        ik->Solve();
        return Distance(before, player->GetAnimBone(AnimBoneID::RightHand)->GetPosition()) > 0.001f;
    };
    EXPECT_FALSE(isMoved()) << "He has no weapon.";
    AddGun();
    EXPECT_TRUE(isMoved());
    // The two callback modes have no callback set here, so they have no place to send the hands
    // to.
    for (const IKMode mode : {IKMode::None, IKMode::EffectorCallback, IKMode::PropEffectorCallback}) {
        ik->ikMode = mode;
        EXPECT_FALSE(isMoved()) << static_cast<int>(mode);
    }
    ik->ikMode = IKMode::WeaponAimingDual;
    EXPECT_TRUE(isMoved());
    // Each switch is put back before the next is tried, so that a hand at rest has one cause at a
    // time.
    player->ikBlend = 0;
    EXPECT_FALSE(isMoved());
    player->ikBlend = 1;
    IKManager::Instance()->ikEnabled = false;
    EXPECT_FALSE(isMoved());
    IKManager::Instance()->ikEnabled = true;
    // This comes last because the camera isn't made again. From here on Frame must not be called,
    // as it would reach for the destroyed camera, while isMoved does without it.
    World::Destroy(&camera->GetSceneObject());
    World::Frame(0);
    EXPECT_FALSE(isMoved()) << "Nobody looks.";
}

TEST_F(IKControllerTest, BothWristsCanBeSentToOnePlace)
{
    // With the mode None the arms would stay as they are, so it's the override alone that moves
    // them.
    ik->ikMode = IKMode::None;
    ik->ikSolverOverrideEffector = true;
    ik->ikSolverOverrideEffectorPos = camera->GetTransform().GetPosition() + Vector3{0, -0.3f, 0.3f};
    Frame();
    for (const AnimBoneID hand : {AnimBoneID::LeftHand, AnimBoneID::RightHand})
        EXPECT_PLACE(player->GetAnimBone(hand)->GetPosition(), ik->ikSolverOverrideEffectorPos);
}

TEST_F(IKControllerTest, AFilmHasTheArmsAtTheirOwnLength)
{
    // The bone's local position is its offset from its parent, so its length is that of the lower
    // arm. It's read before the first solve, while nothing has stretched it.
    const Transform& hand = *player->GetAnimBone(AnimBoneID::LeftHand);
    const float length = Length(hand.GetLocalPosition());
    ik->ikSolverOverrideEffector = true;
    // Far out of reach, so the arm is stretched by more than a tenth. With the manager's blend at
    // 0 the same target must leave no stretch behind.
    ik->ikSolverOverrideEffectorPos = {0, 0, 100};
    Frame();
    EXPECT_GT(Length(hand.GetLocalPosition()), length * 1.1f);
    IKManager::Instance()->ikBlend = 0;
    Frame();
    EXPECT_FLOAT_EQ(Length(hand.GetLocalPosition()), length);
}

TEST_F(IKControllerTest, ACallbackSaysWhereTheGripIs)
{
    const Vector3 wanted{0.1f, 1.3f, 0.4f};
    ik->ikMode = IKMode::PropEffectorRelCallback;
    // The hand it's asked for is ignored and the blend is left as it came. The turn of 20 degrees
    // matters for the last check: a left hand that was merely shifted along, and not turned about
    // the right one, would end up elsewhere.
    ik->effectorCallback = Bind([wanted](IKController::Hand /*hand*/, TransPosRot& effector, float& /*blend*/) {
        effector = {wanted, Quaternion::Euler(0, 20, 0)};
        return true;
    });
    World::Frame(1 / 60.f);
    // The left hand in the space of the right one, which stays the same as long as both move as
    // one piece. It's measured before and after the solver.
    const auto getOther = [this] {
        return player->GetAnimBone(AnimBoneID::RightHand)->InverseTransformPoint(player->GetAnimBone(AnimBoneID::LeftHand)->GetPosition());
    };
    const Vector3 other = getOther();
    ik->Solve();
    EXPECT_PLACE(player->GetAnimBone(AnimBoneID::RightProp)->GetPosition(), wanted);
    EXPECT_PLACE(getOther(), other) << "The left hand goes with the right one.";
}
