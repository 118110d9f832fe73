/*
 * Draws each of five weapons and hands the frame to ExpectFrame under the path of its picture. The
 * weapon comes from the menu loader, the view from the weapon's own model, and the field of view,
 * background and light are the same for all.
 */
#include "core/Helper.h"
#include "engine/graphics/Camera.h"
#include "engine/graphics/Light.h"
#include "tests/support/PictureTest.h"
#include "tests/world/weapons/SampleWeapons.h"
#include "world/weapons/models/UIWeaponLoader.h"

namespace
{

/// Whole, or both of a pair, and as cards look at them.
class WeaponPicturesTest : public PictureTest, public testing::WithParamInterface<const char*>
{
    const SampleWeapons sample;
};

TEST_P(WeaponPicturesTest, LooksLikeThat)
{
    UIWeaponLoader loader;
    // There is no callback, so the loop below asks the loader itself, for at most 100 frames or
    // one second of game time.
    World::StartTask(loader.LoadBaseWeaponAsync(GetParam(), {}));
    for (int i = 0; i < 100 && !loader.GetWeaponObject(0); ++i)
        World::Frame(0.01f);
    ASSERT_TRUE(loader.GetWeaponObject(0));
    // The model says from where it is looked at, so moving this locator changes the picture.
    const Transform& place = Helper::FindInChildren(loader.GetWeaponObject(0), "Camera_card")->GetTransform();
    auto& camera = SceneObject::Create("camera").AddComponent<Camera>();
    camera.fieldOfView = 36;
    camera.nearClip = 0.05f;
    camera.backgroundColor = {0.7f, 0.84f, 0.93f, 1};
    camera.GetTransform().SetPosition(place.GetPosition());
    camera.GetTransform().SetRotation(place.GetRotation());
    SceneObject::Create("light").AddComponent<Light>().GetTransform().SetRotation(Quaternion::Euler(40, -120, 0));
    ExpectFrame(fmt::format("world/weapons/pictures/{}.png", GetParam()));
    loader.ReleaseWeaponBlocking();
}

// The weapon's ID is also the test's name, so it may have only letters, digits and underscores.
INSTANTIATE_TEST_SUITE_P(, WeaponPicturesTest,
                         testing::Values("weaponRifle", "weaponRifleHeavy", "weaponShotgun", "weaponPistol", "weaponAutomatic"),
                         [](const auto& weapon) { return std::string(weapon.param); });

} // namespace
