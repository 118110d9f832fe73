/*
 * Tests CharController on figures put together from bare objects: choosing and switching weapons,
 * attaching and dropping equipment, and finding bones and colliders. Weapons are addressed by the
 * order in which they were added. Destruction and dropping take effect over time, so those tests
 * run frames before they look. The fixture resets the world first, because one test searches the
 * whole of it for weapons that were left over.
 */
#include "world/characters/CharController.h"

#include "core/Layers.h"
#include "core/ObjectPoolManager.h"
#include "engine/World.h"
#include "engine/physics/Collider.h"
#include "engine/physics/PuppetController.h"
#include "world/weapons/WeaponController.h"
#include "world/weapons/WeaponStats.h"

namespace
{

class CharControllerTest : public testing::Test
{
protected:
    CharControllerTest() { World::Reset(); }

    static SceneObject& Add(SceneObject& parent, const char* name, Vector3 place = {})
    {
        SceneObject& object = SceneObject::Create(name, &parent.GetTransform());
        object.GetTransform().SetLocalPosition(place);
        return object;
    }
    // Every weapon gets stats of its own, so setting the type of one cannot change another. The
    // figure's AddWeapon returns the controller it took from the object.
    static WeaponController& AddWeapon(CharController& figure, WeaponStats::WeaponType type)
    {
        SceneObject& object = SceneObject::Create("weapon");
        object.AddComponent<WeaponController>();
        WeaponController& weapon = *figure.AddWeapon(&object, false);
        const auto stats = std::make_shared<WeaponStats>();
        stats->weaponType = type;
        weapon.SetWeaponStats(stats);
        return weapon;
    }
};

} // namespace

// The weapons end up as 0 rifle, 1 pistol, 2 gadget and 3 shotgun. The pistol has a master and is
// never chosen by itself.
TEST_F(CharControllerTest, ChoosesTheNextWeapon)
{
    using enum WeaponStats::WeaponType;
    auto& figure = SceneObject::Create("figure").AddComponent<CharController>();
    // Without weapons the answer is -1; with a single one the cycle comes back to where it began.
    EXPECT_EQ(figure.WeaponCycle(0, 1, false), -1);
    WeaponController& rifle = AddWeapon(figure, Rifle);
    EXPECT_EQ(figure.WeaponCycle(0, 1, false), 0);
    AddWeapon(figure, Pistol).masterWeapon = &rifle; // The second one of a pair.
    WeaponController& gadget = AddWeapon(figure, Gadget);
    AddWeapon(figure, Shotgun);
    // From 0 the pistol at 1 is passed over, which gives 2. The flag in the next call passes over
    // gadgets too and gives 3, and going backwards from 0 wraps round to 3.
    EXPECT_EQ(figure.WeaponCycle(0, 1, false), 2);
    EXPECT_EQ(figure.WeaponCycle(0, 1, true), 3);
    EXPECT_EQ(figure.WeaponCycle(0, -1, false), 3);

    figure.WeaponSwitch(2, true, false, 0);
    // Switching to the weapon already in hand must not make the gadget its own predecessor, and
    // the index 7, which does not exist, must change nothing. So the rifle stays the previous one.
    figure.WeaponSwitch(2, true, false, 0);
    figure.WeaponSwitch(7, true, true, 0);
    EXPECT_EQ(figure.GetWeapon(), &gadget);
    EXPECT_EQ(figure.GetWeaponPrevious(), &rifle);
    figure.DestroyWeapons();
    World::Frame(0);
    EXPECT_EQ(World::FindObject<WeaponController>(), nullptr);
}

TEST_F(CharControllerTest, WhoComesFromThePoolCarriesNothingOfTheOneBefore)
{
    SceneObject& prefab = SceneObject::CreateTemplate("figure");
    prefab.AddComponent<CharController>();
    prefab.AddComponent<PoolObject>();
    SceneObject* figure = ObjectPoolManager::Instantiate(&prefab);
    figure->RequireComponent<CharController>().AttachEquipmentToBone(SceneObject::Create("hat"), "", "hat");
    ObjectPoolManager::Destroy(figure);
    const SceneObject* next = ObjectPoolManager::Instantiate(&prefab);
    // The next check means something only if the pool really handed out the same object again,
    // hence the stop here.
    ASSERT_EQ(next, figure);
    EXPECT_TRUE(next->GetTransform().GetChildren().empty());
}

// The same hat goes through both rounds, so the one in which it is taken up again has to come
// first; the other destroys it.
TEST_F(CharControllerTest, WhatItDropsEndsUnlessItIsTakenUpAgain)
{
    auto& figure = SceneObject::Create("figure").AddComponent<CharController>();
    const Ref<SceneObject> hat = &SceneObject::Create("hat");
    for (const bool isTakenUp : {true, false}) {
        figure.AttachEquipmentToBone(*hat, "", "hat");
        figure.DropEquipment("hat", 1);
        // A quarter of the time given to DropEquipment, so the hat must still be there.
        World::Frame(0.25f);
        ASSERT_TRUE(hat);
        if (isTakenUp)
            figure.AttachEquipmentToBone(*hat, "", "hat");
        // Another 1.5 seconds, well past the end of the drop. A hat taken up again must have lost
        // its time limit.
        for (int i = 0; i < 6; ++i)
            World::Frame(0.25f);
        ASSERT_EQ(static_cast<bool>(hat), isTakenUp);
    }
}

// The puppet is a child with bones and colliders of its own, partly under the same names and in
// the same places. It is built first, so a search that simply took the first match would find the
// puppet's.
TEST_F(CharControllerTest, ItsPuppetHasOtherBones)
{
    SceneObject& object = SceneObject::Create("figure");
    SceneObject& puppet = Add(object, "puppet");
    puppet.AddComponent<PuppetController>();
    const auto addCollider = [](SceneObject& parent, const char* name, Vector3 place, Layers layer) -> Collider& {
        SceneObject& bone = Add(parent, name, place);
        bone.SetLayer(static_cast<int>(layer));
        return bone.AddComponent<SphereCollider>();
    };
    addCollider(puppet, "Head", {0, 5, 0}, Layers::PuppetCollision);
    addCollider(puppet, "Root", {0, 0, 0}, Layers::PuppetCollision);
    // Nearest of all to the last point tested, but disabled, and part of the puppet as well.
    addCollider(puppet, "L_Foot", {0, 0.1f, 0}, Layers::PuppetCollision).SetEnabled(false);
    const Collider& head = addCollider(object, "Head", {0, 5, 0}, Layers::CharHitZone);
    const Collider& spine = addCollider(object, "Spine", {0, 0, 0}, Layers::CharHitZone);
    auto& figure = object.AddComponent<CharController>();
    EXPECT_EQ(figure.GetAnimBone("Head"), &head.GetTransform());
    // A bone can also be asked for by its AnimBoneID written as a number. Names have to match in
    // case, and numbers outside the range find nothing.
    EXPECT_EQ(figure.GetAnimBone(std::to_string(static_cast<int>(AnimBoneID::Head))), &head.GetTransform());
    for (const char* none : {"head", "-1", "99", ""})
        EXPECT_EQ(figure.GetAnimBone(none), nullptr) << none << " is no AnimBoneID.";
    EXPECT_EQ(figure.FindNearestCollider({0, 4, 0}), &head);
    EXPECT_EQ(figure.FindNearestCollider({0, 0.2f, 0}), &spine) << "Which its puppet calls otherwise.";
}
