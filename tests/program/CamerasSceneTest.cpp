/*
 * Loads the cameras scene from the sample content, sends it keys and mouse moves, and checks where
 * the cameras and the listener are. CamerasScene sets up and clears away the scene around each
 * test, and Press and HearsFrom do the input and the checks. The last test compares a frame with a
 * stored picture.
 */
#include "engine/Files.h"
#include "engine/Log.h"
#include "engine/Scene.h"
#include "engine/World.h"
#include "engine/graphics/Camera.h"
#include "engine/input/Input.h"
#include "engine/sound/AudioOutput.h"
#include "tests/support/PictureTest.h"
#include "world/player/cameras/AudioListenerManager.h"
#include "world/player/cameras/CameraManager.h"

namespace
{

// Down and up get a frame each, so the game sees the key held once. A press takes 0.04 seconds of
// game time.
void Press(KeyCode key)
{
    for (const bool isDown : {true, false}) {
        Input::Send(KeyChange{key, isDown});
        World::Frame(0.02f);
    }
}

/// Whether that camera shows, and the ears are there.
bool HearsFrom(std::string_view id)
{
    const Camera* camera = CameraManager::Instance()->GetCamera(id);
    return CameraManager::Instance()->CameraShowing(id) && IsNear(AudioOutput::GetListenerPosition(), camera->GetTransform().GetPosition());
}

/// The scene, for the time of a test.
class CamerasScene
{
public:
    // The package folder must be set before the load. Frames of no length let the load go on while
    // the scene's time stands still, and the last one gives the cameras their first update.
    CamerasScene()
    {
        Files::packageFolder = "sample";
        AudioListenerManager::Create();
        const auto load = Scene::Load("Cameras", SceneLoadMode::Replace);
        while (!load->IsDone())
            World::Frame(0);
        World::Frame(0.02f);
    }
    ~CamerasScene()
    {
        // Whatever was logged since the load began fails the test. The first line is read only in
        // that case, so an empty log is no problem.
        EXPECT_TRUE(log.lines.empty()) << log.lines[0].second;
        Files::packageFolder.clear();
    }
    // A copy would clear the package folder while the other still needs it.
    CamerasScene(const CamerasScene&) = delete;
    CamerasScene& operator=(const CamerasScene&) = delete;

private:
    const LogCapture log;
};

TEST(CamerasSceneTest, KeysAndMouseMoveAndShakeTheCameras)
{
    World::Reset();
    const CamerasScene scene;
    EXPECT_TRUE(HearsFrom("MainGame"));

    const Transform& camera = CameraManager::Instance()->GetCamera("MainGame")->GetTransform();
    // A copy of the position, while the transform above is a reference and follows the camera.
    const Vector3 start = camera.GetPosition();
    // The click catches the pointer. Without it the keys would not move the camera, as the end of
    // this part shows.
    Press(KeyCode::Mouse0);
    Input::Send(KeyChange{KeyCode::W, true});
    // W stays down for 60 frames of 0.02, which is 1.2 seconds, and the mouse moves by 1 in each.
    for (int frame = 0; frame < 60; ++frame) {
        Input::Send(MouseMove{{}, {1, 0}});
        World::Frame(0.02f);
    }
    Input::Send(KeyChange{KeyCode::W, false});
    EXPECT_GT(camera.GetPosition().z, start.z + 4);
    EXPECT_GT(camera.GetForward().x, 0.1f) << "It turns with the mouse.";
    EXPECT_TRUE(HearsFrom("MainGame"));
    Press(KeyCode::Escape);
    // Taken after Escape, as its frames may still move the camera.
    const Vector3 end = camera.GetPosition();
    Press(KeyCode::W);
    EXPECT_EQ(camera.GetPosition(), end) << "The pointer is free.";

    Press(KeyCode::Alpha4);
    // The shake turns the camera relative to its parent, so the local rotation shows it.
    EXPECT_NE(camera.GetLocalRotation(), Quaternion::identity);
    Press(KeyCode::Alpha3);
    EXPECT_TRUE(HearsFrom("MissionIntro"));
    // The weapon's camera must go together with the main one.
    EXPECT_FALSE(CameraManager::Instance()->CameraShowing("MainGameWeapon"));
    Press(KeyCode::Alpha1);
    EXPECT_TRUE(HearsFrom("MainGame"));
}

using CamerasPictureTest = PictureTest;

/// The rifle lies over it as it is.
TEST_F(CamerasPictureTest, AWarmFigureGlows)
{
    // Its end also checks that nothing was logged.
    const CamerasScene scene;
    // The game time is the same in each run: 0.02 after the load and 0.04 for the key.
    Press(KeyCode::T);
    ExpectFrame("program/pictures/WarmFigure.png");
}

} // namespace
