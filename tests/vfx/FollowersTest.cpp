/*
 * Checks components that take their rotation, position, scale or visibility from something else: a
 * camera, a named object in the hierarchy, or another scale. The fixture empties the world and
 * makes one object; tests that need cameras call MakeCameras, which also hands them out through
 * EffectServices. A test sets fields, then runs a frame or switches something off and on, and
 * compares the outcome.
 */
#include "vfx/Followers.h"

#include <gtest/gtest.h>

#include "engine/SceneObject.h"
#include "engine/World.h"
#include "engine/graphics/Camera.h"
#include "vfx/EffectServices.h"
#include "vfx/Scalers.h"

namespace
{

class FollowersTest : public testing::Test
{
protected:
    /// Above the origin, looking down on it; the other one beside it.
    void MakeCameras()
    {
        main = &SceneObject::Create("Main").AddComponent<Camera>();
        main->GetTransform().SetPosition({0, 10, -10});
        main->GetTransform().LookAt({});
        projectile = &SceneObject::Create("Projectile").AddComponent<Camera>();
        projectile->GetTransform().SetPosition({10, 0, 0});
        projectile->GetTransform().LookAt({});
        // The lambda keeps its own copies of the two references and answers null for an unknown
        // id.
        EffectServices::camera = Bind([main = main, projectile = projectile](std::string_view id) {
            return id == EffectServices::cameraMainGame ? main : id == EffectServices::cameraProjectile ? projectile : nullptr;
        });
    }

    Ref<Camera> main, projectile;
    // World::Reset runs first in the comma expression, so the object is made in an empty world.
    // The transform below is taken from it, so the order of these members matters.
    SceneObject& object = (World::Reset(), SceneObject::Create("Object"));
    Transform& transform = object.GetTransform();
};

TEST_F(FollowersTest, BillboardsFaceTheCameraThatCounts)
{
    auto& billboard = object.AddComponent<BillBoard>();
    billboard.YAxis = true;
    World::Frame(0.01f);
    EXPECT_EQ(transform.GetForward(), Vector3::forward) << "There is no camera.";
    MakeCameras();
    // The main camera at {0, 10, -10} looks along {0, -1, 1}. With YAxis the object turns towards
    // the camera but stays level, so {0, 10, -10} becomes {0, 0, -1}; without it, forward equals
    // the camera's own forward. The projectile camera at {10, 0, 0} gives {1, 0, 0} and {-1, 0, 0}
    // in the same way. The last row expects the rotation left by the row before it, so their order
    // counts.
    const struct {
        bool yAxis, expensive, projectileCamera;
        Vector3 forward;
    } cases[] = {
        {true, true, false, {0, 0, -1}},  {false, true, false, Normalize(Vector3{0, -1, 1})},
        {false, true, true, {-1, 0, 0}},  {true, false, true, {1, 0, 0}},
        {false, false, false, {1, 0, 0}}, // As it was.
    };
    for (const auto& [yAxis, expensive, projectileCamera, forward] : cases) {
        billboard.YAxis = yAxis;
        billboard.expensiveBillboard = expensive;
        billboard.projectileCamera = projectileCamera;
        World::Frame(0.01f);
        EXPECT_LT(Distance(transform.GetForward(), forward), 0.001f) << yAxis << expensive << projectileCamera;
    }
    billboard.YAxis = billboard.projectileCamera = true;
    // With the projectile camera switched off the main one takes over, although expensiveBillboard
    // is still false from the last case.
    projectile->GetSceneObject().SetActive(false);
    World::Frame(0.01f);
    EXPECT_LT(Distance(transform.GetForward(), {0, 0, -1}), 0.001f) << "No shot is being shown.";
}

TEST_F(FollowersTest, FollowsAnObjectOfItsHierarchy)
{
    Transform& rig = SceneObject::Create("Rig").GetTransform();
    transform.SetParent(&rig);
    // The hand is a grandchild of the rig, not a child of the follower, and inactive. The search
    // has to cover the whole hierarchy and include inactive objects.
    Transform& hand = SceneObject::Create("Hand", &SceneObject::Create("Arm", &rig).GetTransform()).GetTransform();
    hand.GetSceneObject().SetActive(false);
    auto& follower = object.AddComponent<FollowTransform>();
    follower.followRoot = "Hand";
    // This object is a root of its own. The hand under the rig doesn't count for it, so the
    // component switches itself off.
    auto& lost = SceneObject::Create("Lost").AddComponent<FollowTransform>();
    lost.followRoot = "Hand";
    hand.SetPosition({1, 2, 3});
    hand.SetRotation(Quaternion::Euler(0, 90, 0));
    World::Frame(0.01f);
    EXPECT_TRUE(IsNear(transform.GetPosition(), {1, 2, 3}));
    EXPECT_TRUE(IsNear(transform.GetForward(), Vector3::right));
    EXPECT_FALSE(lost.IsEnabled());
}

TEST_F(FollowersTest, LightTurnsWithTheCameraWhileItShould)
{
    MakeCameras();
    main->GetTransform().SetRotation(Quaternion::Euler(10, 20, 0));
    transform.SetLocalRotation(Quaternion::Euler(50, 0, 0));
    auto& direction = object.AddComponent<SetLightningDirection>();
    direction.rotationOffset = {5, 0, 0};
    // Following adds the offset to the camera's angles: 10 + 5 gives 15. The second case needs the
    // object's first rotation back, so the component has to have kept it.
    for (const auto [follows, angles] : {std::pair(true, Vector3{15, 20, 0}), std::pair(false, Vector3{50, 0, 0})}) {
        direction.Lightningbool = follows;
        World::Frame(0.01f);
        EXPECT_LT(AngleBetween(transform.GetRotation(), Quaternion::Euler(angles)), 0.1f) << follows;
    }
}

TEST_F(FollowersTest, GrowsFromOneSizeToTheOther)
{
    auto& scaler = object.AddComponent<ScaleOverSingleFrame>();
    scaler.scaledObject = &transform;
    scaler.minscalevalue = {1, 1, 1};
    scaler.maxscalevalue = {3, 1, 1};
    scaler.lerpSpeed = 2;
    auto& inverse = SceneObject::Create("Inverse").AddComponent<InverseScaler>();
    inverse.inverseTransform = &transform;
    for (int round = 0; round < 2; ++round) {
        scaler.SetEnabled(false);
        scaler.SetEnabled(true);
        // The second round begins at size 3, so enabling alone has to restore the smallest size,
        // before a frame runs.
        EXPECT_EQ(transform.GetLocalScale().x, 1);
        // Progress grows by 2 * 0.25 = 0.5 a frame, so x is 1 + 2 * 0.5 = 2, then 3, and stays
        // there.
        for (const float size : {2.f, 3.f, 3.f}) {
            World::Frame(0.25f);
            EXPECT_FLOAT_EQ(transform.GetLocalScale().x, size);
            EXPECT_FLOAT_EQ(inverse.GetTransform().GetLocalScale().z, 1 / size);
        }
    }
}

TEST_F(FollowersTest, ControlsShowOnlyWhereTheyAreLargeEnough)
{
    SceneObject& control = SceneObject::Create("Control");
    auto& component = object.AddComponent<DisableObjectScaled>();
    // The null entry has to be passed over without keeping the control after it from being
    // handled.
    component.uicontrols = {nullptr, &control};
    component.minimumscale = 0.5f;
    // The scale has to exceed the minimum: 0.5 is equal to it and hides the control. The check
    // comes with enabling, so no frame is needed.
    for (const auto [scale, isShown] : {std::pair(0.5f, false), std::pair(0.6f, true)}) {
        transform.SetLocalScale(Vector3::one * scale);
        object.SetActive(false);
        object.SetActive(true);
        EXPECT_EQ(control.IsActive(), isShown) << scale;
    }
}

} // namespace
