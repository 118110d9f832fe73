/*
 * Shakes a head transform under a rig and measures by how many degrees it is turned, and checks
 * the render settings that belong to one camera. Shakes are started by preset, pulse or curve, and
 * World::Frame then plays them, so a test asks for a shake first and reads the angle after Run.
 * The last test needs no rig: it calls the camera's drawing hooks itself, in the order in which a
 * frame would.
 */
#include "world/player/cameras/CameraShake.h"

#include <gtest/gtest.h>

#include "core/Rand.h"
#include "engine/World.h"
#include "engine/graphics/Camera.h"
#include "engine/graphics/Light.h"
#include "flow/sessions/PauseManager.h"
#include "world/player/cameras/CameraRenderSettings.h"

namespace
{

class CameraShakeTest : public testing::Test
{
protected:
    CameraShakeTest()
    {
        World::Reset();
        shake = &SceneObject::Create("rig").AddComponent<CameraShake>();
        head = &SceneObject::Create("head", &shake->GetTransform()).GetTransform();
        shake->shakers = {{.transform = head}};
    }

    /// How far the head is turned after so many seconds, always to the same side.
    float Run(float seconds, int framesPerSecond = 60) const
    {
        for (int frame = 0; frame < std::lround(seconds * float(framesPerSecond)); ++frame) {
            // The same seed before each frame gives the same random numbers, so the angle depends
            // on the strength of the shake alone and can be compared between frames.
            Rand::SetRandomFastSeed(5);
            World::Frame(1 / float(framesPerSecond));
        }
        return AngleBetween(head->GetLocalRotation(), Quaternion::identity);
    }

    Ref<CameraShake> shake;
    Ref<Transform> head;
};

TEST_F(CameraShakeTest, PresetsShakeAtOnceAndFadeAtEveryFrameRate)
{
    shake->ApplyPresetExplosion("NOTHING");
    // Neither an unknown name nor this value may start a shake.
    shake->ApplyPresetExplosion(CameraShake::PRESETS(3));
    EXPECT_EQ(Run(0.1f), 0);

    float faded = 0;
    for (const int frameRate : {120, 30}) {
        shake->ApplyPresetExplosion("EXPLOSION_LARGE");
        const float full = Run(0.1f, frameRate);
        EXPECT_GT(full, 0.5f);
        EXPECT_NEAR(head->GetLocalRotation().GetEuler().z, 0, 0.001f) << "It never rolls.";
        // The shake holds its full strength up to 0.4 seconds, is below half at 0.6 and is over by
        // 1.6. Being over also gives the next frame rate a clean start.
        EXPECT_FLOAT_EQ(Run(0.3f, frameRate), full);
        const float now = Run(0.2f, frameRate);
        EXPECT_GT(now, 0);
        EXPECT_LT(now, full / 2);
        // The first round has nothing to compare with. The second, at 30 frames a second, must
        // have faded as far as the one at 120, give or take 15 percent of the full angle.
        if (faded > 0)
            EXPECT_NEAR(now, faded, full * 0.15f);
        faded = now;
        EXPECT_EQ(Run(1, frameRate), 0);
    }
}

TEST_F(CameraShakeTest, ACurveLastsAsLongAsItIsAskedFor)
{
    shake->PulseShake(1, 0.1f, 1, 1);
    shake->CurveShake(20);
    const float pulse = Run(0.05f);
    EXPECT_LT(pulse, 2) << "The pulse goes first.";
    // This lets the pulse run out, so that the angles below come from the curve alone.
    Run(0.2f);
    // A curve has to be asked for again in each frame. The first frame without a request, after
    // the loop, finds the head at rest.
    for (int frame = 0; frame < 10; ++frame) {
        shake->CurveShake(20);
        EXPECT_GT(Run(1 / 60.f), pulse * 5);
    }
    EXPECT_EQ(Run(1 / 60.f), 0);
}

TEST_F(CameraShakeTest, StandsStillInAPause)
{
    shake->ApplyPresetExplosion(CameraShake::PRESETS::EXPLOSION_LARGE);
    Run(0.1f);
    PauseManager::PauseGame(true, false);
    // One frame passes in the pause before the rotation is read, so both readings are from paused
    // frames.
    World::Frame(0.01f);
    const Quaternion tilted = head->GetLocalRotation();
    // Ten seconds would outlast the shake, so an unchanged angle shows that its time stands still
    // too.
    World::Frame(10);
    EXPECT_EQ(head->GetLocalRotation(), tilted);
    PauseManager::PauseGame(false, false);
    World::Frame(0.01f);
    EXPECT_GT(Run(0.1f), 0) << "It goes on.";
    // No frame follows, so DisableShake itself has to put the head straight.
    shake->DisableShake();
    EXPECT_EQ(head->GetLocalRotation(), Quaternion::identity);
}

TEST(CameraRenderSettingsTest, HoldForOneCameraAlone)
{
    World::Reset();
    RenderSettings::fog = true;
    auto& camera = SceneObject::Create("camera").AddComponent<Camera>();
    auto& other = SceneObject::Create("other").AddComponent<Camera>();
    auto& settings = camera.GetSceneObject().AddComponent<CameraRenderSettings>();
    settings.newAmbientColor = Color::white;
    const Color before = RenderSettings::ambientColor;

    (*Camera::beforeDrawing)(camera);
    // The settings replace the global fog and ambient colour just before their camera draws and
    // put the old values back after it, so the other camera draws with the globals as they were.
    EXPECT_TRUE(!*RenderSettings::fog && *RenderSettings::ambientColor == Color::white);
    (*Camera::afterDrawing)(camera);
    (*Camera::beforeDrawing)(other);
    EXPECT_TRUE(*RenderSettings::fog && *RenderSettings::ambientColor == before);
    (*Camera::afterDrawing)(other);
    settings.SetEnabled(false);
    (*Camera::beforeDrawing)(camera);
    EXPECT_TRUE(*RenderSettings::fog);
}

} // namespace
