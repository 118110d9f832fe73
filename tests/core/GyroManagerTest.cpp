/*
 * Checks that the gyroscope is switched by counted requests and that rotations are given relative
 * to a centre. The tests set Input::gyroscope directly and read through GyroManager; the first
 * reading after switching on or choosing a view mode becomes the centre. The list of enabled
 * CameraProxy components is covered here too.
 */
#include "core/GyroManager.h"

#include "core/CameraProxy.h"
#include "engine/input/Input.h"

using Zub::GyroManager;

namespace
{

class GyroManagerTest : public testing::Test
{
protected:
    GyroManagerTest()
    {
        World::Reset();
        Input::gyroscope->supported = true;
    }

    static void Turn(Vector3 degrees) { Input::gyroscope->attitude = Quaternion::Euler(degrees); }
    /// The rotation that comes out, as angles from -180 to 180.
    static Vector3 Read(float angleLimit = 180, bool lockRoll = false)
    {
        // value() needs a gyroscope that is on and has measured. DeltaAngle turns angles such as
        // 340 into -20.
        const Vector3 angles = GyroManager::Instance()->Attitude(angleLimit, lockRoll).value().GetEuler();
        return {DeltaAngle(0, angles.x), DeltaAngle(0, angles.y), DeltaAngle(0, angles.z)};
    }
};

} // namespace

TEST_F(GyroManagerTest, IsOnWhileAnybodyNeedsIt)
{
    GyroManager& gyro = *GyroManager::Instance();
    EXPECT_TRUE(gyro.Enable());
    EXPECT_TRUE(gyro.Enable());
    gyro.Disable();
    EXPECT_TRUE(Input::gyroscope->enabled);
    gyro.Disable();
    // One Disable too many must not be counted, or the next Enable would fail to switch on.
    gyro.Disable();
    EXPECT_FALSE(Input::gyroscope->enabled);
    EXPECT_FALSE(gyro.RawAttitude());
    gyro.Enable();
    EXPECT_TRUE(Input::gyroscope->enabled);

    Input::gyroscope->supported = false;
    EXPECT_FALSE(gyro.Enable());
}

TEST_F(GyroManagerTest, TurnsFromTheCentre)
{
    GyroManager& gyro = *GyroManager::Instance();
    gyro.Enable();
    EXPECT_FALSE(gyro.Attitude(180, false)); // Nothing was measured yet.
    for (const bool isInverted : {false, true}) {
        gyro.SetViewMode(isInverted ? GyroManager::ViewMode::Inverted : GyroManager::ViewMode::Normal);
        Turn({0, 50, 0});
        EXPECT_LT(Length(Read()), 0.001f);
        EXPECT_LT(Length(Read()), 0.001f); // It stays there while the device does.
        Turn({0, 70, 0});
        EXPECT_NEAR(Read().y, isInverted ? -20 : 20, 0.001f);
        // The turn of 20 is cut to the limit of 10.
        EXPECT_NEAR(Read(10).y, isInverted ? -10 : 10, 0.001f);
    }
}

TEST_F(GyroManagerTest, LeavesRollOut)
{
    GyroManager::Instance()->Enable();
    Turn({0, 0.001f, 0});
    // Called for its effect: it fixes the centre before the device turns.
    Read();
    Turn({0, 20, 30});
    EXPECT_NEAR(Read().z, 30, 0.01f);
    EXPECT_NEAR(Read(180, true).z, 0, 0.01f);
    EXPECT_NEAR(Read(180, true).y, 20, 0.01f);
}

TEST_F(GyroManagerTest, CameraProxiesAreListedWhileEnabled)
{
    auto& first = SceneObject::Create("first").AddComponent<CameraProxy>();
    auto& second = SceneObject::Create("second").AddComponent<CameraProxy>();
    EXPECT_TRUE(std::ranges::equal(CameraProxy::GlobalActiveList(), std::array{&first, &second}));
    // Disabling and destroying both take a proxy off the list.
    first.SetEnabled(false);
    World::DestroyImmediate(&second);
    EXPECT_TRUE(CameraProxy::GlobalActiveList().empty());
}
