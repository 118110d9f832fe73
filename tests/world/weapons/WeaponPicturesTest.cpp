#include "core/Helper.h"
#include "engine/graphics/Camera.h"
#include "engine/graphics/Light.h"
#include "tests/support/PictureTest.h"
#include "tests/world/weapons/SampleWeapons.h"
#include "world/weapons/models/WeaponInstance.h"

namespace
{

/// Whole, and as cards look at it.
class WeaponPicturesTest : public PictureTest, public testing::WithParamInterface<const char*>
{
    const SampleWeapons sample;
};

TEST_P(WeaponPicturesTest, LooksLikeThat)
{
    const auto factory = SampleWeapons::Get(GetParam());
    SampleWeapons::Await(*factory->Load());
    const IGameAssetInstance* weapon = factory->Instantiate();
    ASSERT_TRUE(weapon);
    const Transform& place = Helper::FindInChildren(&weapon->GetRoot(), "Camera_card")->GetTransform();
    auto& camera = SceneObject::Create("camera").AddComponent<Camera>();
    camera.fieldOfView = 36;
    camera.nearClip = 0.05f;
    camera.backgroundColor = {0.7f, 0.84f, 0.93f, 1};
    camera.GetTransform().SetPosition(place.GetPosition());
    camera.GetTransform().SetRotation(place.GetRotation());
    SceneObject::Create("light").AddComponent<Light>().GetTransform().SetRotation(Quaternion::Euler(40, -120, 0));
    ExpectFrame(fmt::format("world/weapons/pictures/{}.png", GetParam()));
    factory->BlockingUnload();
}

INSTANTIATE_TEST_SUITE_P(, WeaponPicturesTest,
                         testing::Values("weaponRifle", "weaponRifleHeavy", "weaponShotgun", "weaponPistol", "weaponAutomatic"),
                         [](const auto& weapon) { return std::string(weapon.param); });

} // namespace
