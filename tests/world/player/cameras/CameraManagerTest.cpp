/*
 * Loads the camera template as a level would and checks how CameraManager shows, finds, moves and
 * calms those cameras. The manager is a singleton that other parts reach through hooks such as
 * FlowServices::showCamera and EffectServices::camera, so the tests compare both ways in. Cameras
 * are addressed by id, and the level objects that bring them can come and go while the manager
 * stays.
 */
#include "world/player/cameras/CameraManager.h"

#include <gtest/gtest.h>

#include "engine/Assets.h"
#include "engine/Files.h"
#include "engine/graphics/Camera.h"
#include "flow/FlowServices.h"
#include "tests/flow/sessions/MadeUpMission.h"
#include "timeline/TimelineController.h"
#include "ui/render/UIMeshSpawner.h"
#include "vfx/EffectServices.h"
#include "world/player/cameras/CameraCollection.h"
#include "world/player/cameras/TimelineEventHandlerCameraShake.h"

namespace
{

/// With the cameras that every level takes in.
class CameraManagerTest : public testing::Test
{
protected:
    CameraManagerTest()
    {
        World::Reset();
        // The folder has to be set before MakeLevel, which loads its template from it. It is a
        // global, so the destructor clears it again for the tests that follow.
        Files::packageFolder = "sample";
        level = &MakeLevel();
    }
    ~CameraManagerTest() override { Files::packageFolder.clear(); }

    static SceneObject& MakeLevel() { return World::Instantiate(*Assets::Load<SceneObject>("templates/Cameras.json")); }
    /// The ids, each followed by a space.
    static std::string GetShown()
    {
        // The order is that of this list and not the one in which cameras were shown, so the
        // expected strings are stable.
        std::string shown;
        for (const char* id : {"MainGame", "MainGameWeapon", "MissionIntro", "ProjectileGame"})
            if (Cameras().CameraShowing(id))
                shown += fmt::format("{} ", id);
        return shown;
    }
    static CameraManager& Cameras() { return *CameraManager::Instance(); }

    Ref<SceneObject> level;
};

TEST_F(CameraManagerTest, ShowsOneCameraOrSeveral)
{
    // The flag tells whether the cameras already showing may stay: true adds one, false leaves the
    // named one alone.
    EXPECT_EQ(GetShown(), "") << "New cameras are hidden.";
    (*FlowServices::showCamera)("MainGame", false);
    (*FlowServices::showCamera)("MainGameWeapon", true);
    EXPECT_EQ(GetShown(), "MainGame MainGameWeapon ");
    // An empty or unknown id changes nothing when adding. Without adding, as at the end of this
    // test, the empty id hides whatever is showing.
    Cameras().ShowCamera("", true);
    Cameras().ShowCamera("GunRoom", true);
    EXPECT_EQ(GetShown(), "MainGame MainGameWeapon ");
    Cameras().ShowCamera("MissionIntro", false);
    EXPECT_EQ(GetShown(), "MissionIntro ");
    EXPECT_TRUE(FlowServices::isCameraShowing("MissionIntro"));
    EXPECT_TRUE(Cameras().IsProjectileCameraFinished());
    Cameras().ShowCamera("", false);
    EXPECT_EQ(GetShown(), "");
}

TEST_F(CameraManagerTest, ALevelTakesBackOnlyItsOwnCameras)
{
    // Both levels bring cameras with the same ids. When the older one goes, the ids must still
    // lead to the newer one's cameras, so a level may only remove entries that are its own.
    SceneObject& next = MakeLevel();
    World::DestroyImmediate(level);
    EXPECT_EQ(EffectServices::camera("MainGame"), next.GetComponentInChildren<Camera>(true));
    EXPECT_EQ(*UIMeshSpawner::gameCamera, next.GetComponentInChildren<Camera>(true));
    World::DestroyImmediate(&next);
    EXPECT_EQ(EffectServices::camera("MainGame"), nullptr);
    EXPECT_EQ(Cameras().GetCameraTransform("MainGame"), nullptr);
    // Showing a camera that is gone is harmless, while placing one throws.
    Cameras().ShowCamera("MainGame", false);
    EXPECT_THROW(Cameras().SetCameraPosition("MainGame", {}), std::out_of_range);
}

TEST_F(CameraManagerTest, AScriptLeadsTheCameraAsFarAsThePlayerLetsIt)
{
    Camera& camera = *Cameras().GetCamera("MainGame");
    const auto isAt = [&](Vector3 position, float yaw) {
        return IsNear(camera.GetTransform().GetPosition(), position) &&
               AngleBetween(camera.GetTransform().GetRotation(), Quaternion::Euler(0, yaw, 0)) < 0.1f;
    };
    const Quaternion aside = Quaternion::Euler(0, 90, 0);
    // The fourth argument is the share left to the player. At 1 the script moves nothing, at 0.5
    // it gets halfway, to x = 2 and 45 degrees, and at 0 all the way to 4 and 90.
    Cameras().SetCameraParameters("MainGame", {4, 0, 0}, aside, 1, 0);
    EXPECT_TRUE(isAt({}, 0));
    Cameras().SetCameraParameters("MainGame", {4, 0, 0}, aside, 0.5f, 0);
    EXPECT_TRUE(isAt({2, 0, 0}, 45));
    // A field of view of 0 means that the camera keeps its own, here 60.
    EXPECT_EQ(camera.fieldOfView, 60);
    Cameras().SetCameraParameters("MainGame", {4, 0, 0}, aside, 0, 20);
    EXPECT_TRUE(isAt({4, 0, 0}, 90));
    EXPECT_EQ(camera.fieldOfView, 20);
    EXPECT_EQ(camera.GetTransform().GetLocalPosition(), Vector3::zero) << "What is above it was moved.";

    Camera& intro = *Cameras().GetCamera("MissionIntro");
    intro.farClip = 77;
    // This overload takes place, field of view and far clip from the other camera in full. The 0.2
    // doesn't weaken that but is kept as aimWeight, which the reset puts back to 1.
    Cameras().SetCameraParameters("MainGame", intro, 0.2f);
    EXPECT_TRUE(IsNear(camera.GetTransform().GetPosition(), intro.GetTransform().GetPosition()));
    EXPECT_EQ(std::pair(camera.fieldOfView, camera.farClip), std::pair(45.f, 77.f));
    EXPECT_EQ(Cameras().aimWeight, 0.2f);
    Cameras().ResetCameraParameters("MainGame");
    EXPECT_TRUE(isAt({}, 0));
    EXPECT_EQ(Cameras().aimWeight, 1);
}

TEST_F(CameraManagerTest, MissionsBeginWithACalmFreeCamera)
{
    Camera& camera = *Cameras().GetCamera("MainGame");
    // Each call also advances the world by a frame, since a shake only shows in the rotation once
    // a frame has run.
    const auto isTilted = [&] {
        World::Frame(0.02f);
        return camera.GetTransform().GetLocalRotation() != Quaternion::identity;
    };
    Cameras().ShowCamera("MainGame", false);
    auto& event = SceneObject::Create("event").AddComponent<TimelineEventHandlerCameraShake>();
    auto& timeline = event.GetSceneObject().AddComponent<TimelineController>();
    // Five seconds are far more than the few frames run here, so the shake can't fade by itself
    // and only OnMissionStart can be what stops it.
    event.duration = 5;
    event.magnitude = 100;
    event.FireEvent({{.timeline = timeline}, TimelineEvent::EventTypes::OnStartTime});
    EXPECT_TRUE(isTilted());
    // These are left over on purpose, so that the checks after the start of the mission can tell
    // that focus, blend and pitch centre were cleared.
    Cameras().SetCameraFocus(level, {.aimReturn = true});
    Cameras().pitchCentre = 10;

    MadeUpMission mission(std::make_shared<MissionScript>());
    Cameras().OnMissionStart(mission);
    EXPECT_FALSE(isTilted());
    EXPECT_FALSE(Cameras().GetCameraFocusTarget() || Cameras().GetCameraFocusTargetUseBlendInfo());
    EXPECT_EQ(Cameras().pitchCentre, 0);

    // The event now shakes by a preset instead of by its own numbers, and this time the end of the
    // mission must stop it.
    event.preset = "HIT";
    event.FireEvent({{.timeline = timeline}, TimelineEvent::EventTypes::OnStartTime});
    EXPECT_TRUE(isTilted());
    Cameras().OnMissionEnd(mission);
    EXPECT_FALSE(isTilted());
}

} // namespace
