/*
 * Drives an AimOverride in steps of 0.05 seconds against a target at x = 10 and checks its blend
 * weight, zoom, aimed-at position and lifetime. Start hands it a blend description, and Run then
 * advances the world and passes Update either the target or null, where null is what lets the aim
 * go. The tests share one aim and one target through the fixture, so a second Start in a test
 * reuses the object that the first one has just finished with. The last test needs no frames, as
 * it only parses option strings.
 */
#include "world/player/cameras/AimOverride.h"

#include <gtest/gtest.h>

#include "engine/World.h"
#include "world/player/cameras/CameraManager.h"

namespace
{

class AimOverrideTest : public testing::Test
{
protected:
    AimOverrideTest()
    {
        World::Reset();
        target = &SceneObject::Create("target");
        target->GetTransform().SetPosition({10, 0, 0});
    }

    // The 2 is the zoom that the blends start from and return to, as the checks for 4 and 2 below
    // show.
    void Start(const AimBlend& blend) { aim.StartupNew(Quaternion::identity, 5, 2, target, blend); }
    /// As the player does in each frame.
    void Run(float seconds, SceneObject* at)
    {
        // Rounding gives whole frames: 0.05 seconds is one frame and 1.1 seconds are 22. The world
        // goes first, so that Update sees the time of the new frame.
        for (int frame = 0; frame < std::lround(seconds * 20); ++frame) {
            World::Frame(0.05f);
            aim.Update(at);
        }
    }

    AimOverride aim;
    Ref<SceneObject> target;
};

TEST_F(AimOverrideTest, GoesToTheTargetAndBack)
{
    Start({.targetLag = 0,
           .aimBlendInTime = 1,
           .aimBlendOutTime = 2,
           .aimReturn = true,
           .opticalZoom = 6,
           .opticalZoomBlendInTime = 1,
           .opticalZoomBlendOutTime = 1,
           .opticalZoomReturn = true});
    Run(0.5f, target);
    EXPECT_NEAR(aim.GetAimBlend(), 0.5f, 0.01f);
    // Half of the one second has passed, so the zoom is halfway from 2 to 6.
    EXPECT_NEAR(aim.GetOpticalZoom(), 4, 0.1f);
    Run(1, target);
    EXPECT_TRUE(aim.GetAimBlend() == 1 && aim.GetOpticalZoom() == 6);
    EXPECT_EQ(aim.GetAimTargetPos(), Vector3(10, 0, 0));

    // Null starts the way back. After one second the aim has done half of its two, while the zoom,
    // which takes one, is already back at 2.
    Run(1, nullptr);
    EXPECT_NEAR(aim.GetAimBlend(), 0.5f, 0.01f);
    EXPECT_NEAR(aim.GetOpticalZoom(), 2, 0.01f);
    EXPECT_TRUE(aim.IsActiveThisFrame());
    Run(1.1f, nullptr);
    EXPECT_FALSE(aim.IsActive());

    // Without blend times a single frame is enough in both directions, and the return to zero ends
    // at 0 instead of the 2 given at the start.
    Start({.opticalZoom = 6, .opticalZoomReturn = true, .opticalZoomReturnToZero = true});
    Run(0.05f, target);
    EXPECT_EQ(aim.GetOpticalZoom(), 6);
    Run(0.05f, nullptr);
    EXPECT_EQ(aim.GetOpticalZoom(), 0);
}

TEST_F(AimOverrideTest, CatchesUpWithAMovingTargetBeforeItEnds)
{
    Start({.targetLag = 0.9f});
    Run(0.1f, target);
    target->GetTransform().SetPosition({11, 0, 0});
    Run(0.05f, target);
    // One frame of 0.05 seconds is three 60ths, and each keeps 0.9 of the gap. The gap of 1
    // shrinks to 0.729, so x is about 10.271.
    EXPECT_NEAR(aim.GetAimTargetPos().x, 11 - std::pow(0.9f, 3.f), 0.001f) << "A tenth of the way in each 60th of a second.";
    // The target is gone but the gap isn't closed yet, so the aim has to stay active until it has
    // caught up.
    Run(0.05f, nullptr);
    EXPECT_TRUE(aim.IsActive());
    Run(1, nullptr);
    EXPECT_FALSE(aim.IsActive());
    EXPECT_NEAR(aim.GetAimTargetPos().x, 11, 0.1f);

    Start({});
    aim.StartupExisting(Quaternion::identity, 0, 0, &SceneObject::Create("other"), {});
    EXPECT_EQ(aim.GetAimTargetPos().x, 11) << "It glides from where it was.";
}

TEST_F(AimOverrideTest, HoldsTheAimForItsTime)
{
    Start({.targetLag = 0, .forceAimTimer = 2, .aimBlendOutTime = 1});
    Run(0.05f, target);
    target->GetTransform().SetPosition({});
    // Only 1.85 of the 2 seconds are over, so the weight is still full, and x stays 10 because the
    // moved target is no longer passed in.
    Run(1.8f, nullptr);
    EXPECT_TRUE(aim.GetAimBlend() == 1 && aim.GetAimTargetPos().x == 10);
    // This makes 2.55 seconds: the timer has run out and the blend of one second is about half
    // done. The next second takes it past its end at 3.
    Run(0.7f, nullptr);
    EXPECT_TRUE(aim.IsActive() && aim.GetAimBlend() < 1);
    Run(1, nullptr);
    EXPECT_FALSE(aim.IsActive());

    CameraManager::Instance()->SetCameraFocusTarget(target);
    Start({.forceAimTimer = 1});
    Run(1.2f, target);
    EXPECT_EQ(CameraManager::Instance()->GetCameraFocusTarget(), nullptr) << "A target that stays is let go.";
}

TEST_F(AimOverrideTest, TellsWhatThePlayerMayDoMeanwhile)
{
    const std::tuple<const char*, bool, bool> cases[] = {{"", false, false},
                                                         {";;CANFIRE;", false, true},
                                                         {"CANRELOAD;CANFIRE", true, true},
                                                         {"NONE", false, false},
                                                         {"canfire", false, false}};
    for (const auto& [options, canReload, canFire] : cases) {
        // Both flags begin as true, so a false result proves that parsing clears what the text
        // doesn't name. Empty pieces and the order don't matter, but upper case does.
        AimBlend blend{.canReload = true, .canFire = true};
        blend.ParseControlOptions(options);
        aim.SetBlendInfo(blend);
        EXPECT_EQ(aim.IsWeaponReloadAvailable(), canReload) << options;
        EXPECT_EQ(aim.IsWeaponFireAvailable(), canFire) << options;
    }
}

} // namespace
