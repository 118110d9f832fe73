/*
 * Runs the Cameras scene with made-up input and checks where the cameras look, which of them shows
 * and whether the listener for sound goes along. CamerasScene sets up the managers, loads the
 * scene and, at the end of a test, demands that nothing was logged. Input is only queued by
 * Input::Send, so the tests follow it with a World::Frame before they look at the result. The last
 * two cases compare whole frames with stored pictures.
 */
#include "engine/Files.h"
#include "engine/Log.h"
#include "engine/Scene.h"
#include "engine/World.h"
#include "engine/graphics/Camera.h"
#include "engine/input/Input.h"
#include "engine/sound/AudioOutput.h"
#include "tests/support/PictureTest.h"
#include "tuning/MetaConsts.h"
#include "ui/framework/input/InputManager.h"
#include "ui/framework/root/UIManager.h"
#include "world/player/cameras/AudioListenerManager.h"
#include "world/player/cameras/CameraManager.h"
#include "world/player/controls/HUD_ZoomSlider.h"
#include "world/player/controls/PlatformInputManager.h"

namespace
{

// Down and up get a frame of their own, so that the program sees the key held for one frame; a
// press takes 0.04 seconds in all.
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
    // The managers and the control definitions come before the scene, whose objects may ask for
    // them as soon as they load. The log member is older than all of this and so hears the
    // loading, too.
    CamerasScene()
    {
        Files::packageFolder = "sample";
        AudioListenerManager::Create();
        UIManager::Create();
        Zub::InputManager::Create();
        MetaConstsManager::isLoaded = true;
        PlatformInputManager::Instance()->SetControlDefinitions(Files::Read("sample/data/ControlDefinitions.JSON").value());
        const auto load = Scene::Load("Cameras", SceneLoadMode::Replace);
        // Loading goes on from frame to frame; with a length of 0 no time passes in the scene
        // meanwhile.
        while (!load->IsDone())
            World::Frame(0);
        World::Frame(0.02f);
    }
    ~CamerasScene()
    {
        // The message after << is only evaluated when the check fails, so lines[0] is not touched
        // while the list is empty.
        EXPECT_TRUE(log.lines.empty()) << log.lines[0].second;
        Files::packageFolder.clear();
    }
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
    const Vector3 start = camera.GetPosition();
    // The click catches the pointer, and Escape below frees it again; W moves the camera only in
    // between.
    Press(KeyCode::Mouse0);
    Input::Send(KeyChange{KeyCode::W, true});
    // 60 frames of 0.02 seconds make 1.2 seconds of walking while the mouse turns the view a
    // little in each.
    for (int frame = 0; frame < 60; ++frame) {
        Input::Send(MouseMove{{}, {1, 0}});
        World::Frame(0.02f);
    }
    Input::Send(KeyChange{KeyCode::W, false});
    EXPECT_GT(camera.GetPosition().z, start.z + 4);
    EXPECT_GT(camera.GetForward().x, 0.1f) << "It turns with the mouse.";
    EXPECT_TRUE(HearsFrom("MainGame"));
    Press(KeyCode::Escape);
    // A copy, since camera is a reference to the living transform and would be equal to itself.
    const Vector3 end = camera.GetPosition();
    Press(KeyCode::W);
    EXPECT_EQ(camera.GetPosition(), end) << "The pointer is free.";

    Press(KeyCode::Alpha4);
    EXPECT_NE(camera.GetLocalRotation(), Quaternion::identity);
    Press(KeyCode::Alpha3);
    EXPECT_TRUE(HearsFrom("MissionIntro"));
    EXPECT_FALSE(CameraManager::Instance()->CameraShowing("MainGameWeapon"));
    Press(KeyCode::Alpha1);
    EXPECT_TRUE(HearsFrom("MainGame"));
}

TEST(CamerasSceneTest, TheWheelShowsTheScope)
{
    World::Reset();
    const CamerasScene scene;
    const HUD_ZoomSlider& slider = *World::FindObject<HUD_ZoomSlider>();
    const auto turn = [](float notches) {
        Input::Send(WheelTurn{notches});
        World::Frame(0.02f);
    };
    turn(1);
    // One notch is not enough to zoom; the third brings the value 3, the scope and a field of view
    // of 20.
    EXPECT_FALSE(slider.IsZoomed() || slider.GetScopeActive());
    turn(1);
    turn(1);
    EXPECT_EQ(slider.GetValue(), 3);
    EXPECT_TRUE(slider.GetScopeActive() && slider.uiZoomOverlayRoot->GetIsVisibleInHierarchy());
    EXPECT_NEAR(CameraManager::Instance()->GetCamera("MainGame")->fieldOfView, 20, 0.01f);
    // Five notches back from 3 would be -2, but the value stops at 0.
    for (int i = 0; i < 5; ++i)
        turn(-1);
    World::Frame(0.3f);
    EXPECT_EQ(slider.GetValueRaw(), 0);
    EXPECT_FALSE(slider.GetScopeActive() || slider.uiZoomOverlayRoot->GetIsVisibleInHierarchy());
}

TEST(CamerasSceneTest, TwoFingersTurnAndMoveTheCamera)
{
    World::Reset();
    const CamerasScene scene;
    const Transform& camera = CameraManager::Instance()->GetCamera("MainGame")->GetTransform();
    // Both fingers are sent before the frame, so that the program sees them move together and not
    // one after the other.
    const auto put = [](TouchPhase phase, float left, float right) {
        Input::Send(Touch{.fingerId = 1, .position = {left, 300}, .phase = phase});
        Input::Send(Touch{.fingerId = 2, .position = {right, 300}, .phase = phase});
        World::Frame(0.02f);
    };
    put(TouchPhase::Began, 400, 600);
    // The fingers stay 200 apart while they go left to 313 and 513, so this only turns the camera.
    for (float way = 0; way < 90; way += 3)
        put(TouchPhase::Moved, 400 - way, 600 - way);
    EXPECT_GT(camera.GetForward().x, 0.1f);
    const Vector3 start = camera.GetPosition();
    // Now they are 240 apart, while their middle only goes from 413 to 410: spreading them moves
    // the camera forwards.
    put(TouchPhase::Moved, 290, 530);
    EXPECT_GT(Dot(camera.GetPosition() - start, camera.GetForward()), 1);
    put(TouchPhase::Ended, 290, 530);
}

using CamerasPictureTest = PictureTest;

TEST_F(CamerasPictureTest, ADotShowsWhereItAims)
{
    const CamerasScene scene;
    for (int i = 0; i < 3; ++i) {
        Input::Send(WheelTurn{1});
        World::Frame(0.02f);
    }
    World::Frame(1);
    World::Frame(1);
    ExpectFrame("exhibits/Scope.png");
}

/// The rifle lies over it as it is.
TEST_F(CamerasPictureTest, AWarmFigureGlows)
{
    const CamerasScene scene;
    Press(KeyCode::T);
    ExpectFrame("exhibits/WarmFigure.png");
}

} // namespace
