/*
 * Follows sample weapons through their lives: a key is made from a weapon's cards, a factory loads
 * what the key names and hands out copies, the controller on a copy fires, aims and counts, and a
 * menu loader shows single weapons and pairs. Loading takes frames, so the tests await it or let
 * frames pass before they look. Loads have to be matched by unloads and copies have to be
 * destroyed; two tests check this by comparing the number of objects and asset references before
 * and after.
 */
#include <random>

#include "core/Helper.h"
#include "core/Layers.h"
#include "engine/Log.h"
#include "engine/ObjectTable.h"
#include "engine/graphics/Camera.h"
#include "engine/graphics/Material.h"
#include "engine/graphics/Renderer.h"
#include "player/ProfileManager.h"
#include "tests/support/AwaitThat.h"
#include "tests/world/weapons/SampleWeapons.h"
#include "tuning/MetaConsts.h"
#include "world/player/cameras/CameraManager.h"
#include "world/weapons/HitTypes.h"
#include "world/weapons/ProjectileInfo.h"
#include "world/weapons/WeaponControllerDualWield.h"
#include "world/weapons/WeaponStats.h"
#include "world/weapons/models/MetaWeaponPart.h"
#include "world/weapons/models/MetaWeaponRoot.h"
#include "world/weapons/models/UIWeaponLoader.h"
#include "world/weapons/models/WeaponInstance.h"

namespace
{

class WeaponModelsTest : public testing::Test
{
protected:
    static void Frames(int count)
    {
        for (int i = 0; i < count; ++i)
            World::Frame(0.01f);
    }
    /// How much there is: objects, and references to assets.
    static std::pair<std::size_t, int> Count()
    {
        // Two equal results mean that nothing was left over: a forgotten copy raises the first
        // number, a missing unload the second.
        int references = 0;
        for (const auto& asset : AssetManager::Instance()->AssetRefArray())
            references += asset->AssetRefCount();
        return {World::FindAllLoaded<SceneObject>().size(), references};
    }
    /// The same, once all services are there that weapons need.
    static std::pair<std::size_t, int> CountAfterUse()
    {
        // One pistol goes through load, copy, destruction and unload. Without this first round,
        // whatever is created on first use would look like a leak in the test that follows. The
        // frames in between let delayed destruction finish before the count.
        const auto factory = SampleWeapons::Get("weaponPistol");
        SampleWeapons::Await(*factory->Load());
        World::Destroy(&factory->Instantiate()->GetRoot());
        World::Frame(0.01f);
        factory->BlockingUnload();
        Frames(2);
        return Count();
    }
    static WeaponInstance& Take(WeaponFactory& factory)
    {
        // Instantiate() gives null as long as nothing is loaded, and the cast passes that on. So a
        // missing weapon and one of another type both end in the exception, and callers can use
        // the reference without a check. The copy is theirs to destroy.
        auto* weapon = dynamic_cast<WeaponInstance*>(factory.Instantiate());
        if (!weapon)
            throw std::logic_error("There is no weapon.");
        return *weapon;
    }
    static std::string GetParent(const SceneObject& weapon, std::string_view part)
    {
        const SceneObject* found = Helper::FindInChildren(&weapon, part);
        // A part that isn't there gives "-", so that tests can compare the result like any other
        // name.
        return found ? found->GetTransform().GetParent()->GetName() : "-";
    }

    // The order counts: the capture begins after the content is set up, and it ends before the
    // content goes away.
    const SampleWeapons sample;
    const LogCapture log;
};

TEST_F(WeaponModelsTest, KeysNameAllThatAWeaponNeeds)
{
    // GetAssetKey looks up what EncodeAssetKey has made before for the same weapon and owner.
    // Until then it throws.
    EXPECT_THROW(WeaponFactory::GetAssetKey("weaponPistol"), std::out_of_range);
    const std::string pistol = WeaponFactory::EncodeAssetKey("weaponPistol");
    // The key begins with the weapon and its type, then come the body, the four other parts and at
    // last the overlay. The type matters when a model is missing, see the test with the standard
    // rifle.
    EXPECT_EQ(pistol, "WP:!weaponPistol_all#?pistol#|weapons/Pistol/Body.json#>weapons/Pistol/Butt.json#>weapons/Pistol/Magazine.json"
                      "#>weapons/Pistol/Barrel.json#>weapons/Pistol/Sights.json#=weapons/overlays/Crosshairs.json#.");
    EXPECT_EQ(WeaponFactory::GetAssetKey("weaponPistol"), pistol);
    // No key is an empty string and not an exception, both for bare hands and for a weapon without
    // a definition. The latter is logged as well.
    EXPECT_EQ(WeaponFactory::EncodeAssetKey("unarmed"), "");
    EXPECT_EQ(WeaponFactory::EncodeAssetKey("weaponLost"), "");
    EXPECT_TRUE(log.Has("weaponLost"));

    // The owner's text contains the key's own separators. They must not get into the key as they
    // are, or it would be split in the wrong places: the one colon left is that of "WP:", and the
    // number of # is the same as without an owner.
    const std::string odd = WeaponFactory::EncodeAssetKey("weaponRifle", "a#b:c");
    EXPECT_EQ(std::ranges::count(odd, ':'), 1);
    EXPECT_EQ(std::ranges::count(odd, '#'), std::ranges::count(WeaponFactory::EncodeAssetKey("weaponRifle"), '#'));
    EXPECT_EQ(WeaponFactory::GetAssetKey("weaponRifle", "a#b:c"), odd);
}

/// Else the game shows a scope that nobody has loaded, or the player goes without his weapon.
TEST_F(WeaponModelsTest, ThePlayersKeyHasTheScopesOfAllLevels)
{
    ProfileManager& player = *ProfileManager::Instance();
    player.AddCard({.fID = "weaponRifle", .iID = MetaID("1")});
    // This key is made before the player has the better sights, and it must not change when he
    // gets them. That works because it names the scopes of later levels from the start. For
    // "enemy", who isn't the player, the later scope is left out.
    const std::string key = WeaponFactory::EncodeAssetKey("weaponRifle", player.GetUID().Text());
    player.AddCard({.fID = "wpartRifleSights_1", .iID = MetaID("2")});
    EXPECT_EQ(WeaponFactory::EncodeAssetKey("weaponRifle", player.GetUID().Text()), key) << "His upgrade ended after it was loaded.";
    const auto names = [](const std::string& assetKey, const char* scope) { return assetKey.find(scope) != assetKey.npos; };
    EXPECT_TRUE(names(key, "overlays/Scope.json") && names(key, "overlays/ScopeFine"));
    EXPECT_FALSE(names(WeaponFactory::EncodeAssetKey("weaponRifle", "enemy"), "overlays/ScopeFine"));
}

TEST_F(WeaponModelsTest, AFactoryPutsAWeaponTogether)
{
    // Has to be taken before the rifle is loaded, as the end of the test compares with it.
    const auto before = CountAfterUse();
    const auto factory = SampleWeapons::Get("weaponRifle");
    EXPECT_TRUE(factory->AssetExists());
    EXPECT_EQ(factory->Instantiate(), nullptr);
    SampleWeapons::Await(*factory->Load());
    // A second load of the same factory adds a reference, so one Unload isn't enough to take the
    // prefab away: it is still there after the first.
    SampleWeapons::Await(*factory->Load());
    EXPECT_EQ(factory->LoadedRefs(), 2);

    SceneObject& weapon = Take(*factory).GetRoot();
    EXPECT_EQ(weapon.GetName(), "weaponRifle_all(Clone)");
    // The body hangs from the root itself, and the other parts hang from locators within the body.
    EXPECT_EQ(GetParent(weapon, "Fieldmouse_Body"), weapon.GetName());
    EXPECT_EQ(GetParent(weapon, "Fieldmouse_Barrel"), "locator_MOD_Barrel");
    EXPECT_EQ(GetParent(weapon, "Fieldmouse_Sights"), "locator_MOD_Sights");
    const auto& controller = weapon.RequireComponent<WeaponController>();
    EXPECT_EQ(controller.weaponType, "rifle");
    EXPECT_TRUE(controller.weaponTipLocator->IsChildOf(&weapon.GetTransform())) << "and not the template's";
    EXPECT_EQ(controller.sightsLocator->GetParent()->GetName(), "Fieldmouse_Sights");
    EXPECT_EQ(controller.leftHandLocator->GetName(), "locator_LeftHandGoal");
    EXPECT_GT(controller.weaponTipLocator->GetPosition().z, 0.6f);
    EXPECT_EQ(Helper::FindInChildren(&weapon, "Fieldmouse_Body")->GetLayer(), static_cast<int>(Layers::Weapon));

    World::Destroy(&weapon);
    factory->Unload();
    EXPECT_TRUE(factory->Prefab());
    factory->BlockingUnload();
    // Two loads are met by one Unload and two BlockingUnloads. The last of them finds nothing left
    // and may do so in silence, while a plain Unload in the same state is logged.
    factory->BlockingUnload();
    Frames(2);
    EXPECT_EQ(Count(), before);
    EXPECT_FALSE(log.Has("unloaded more often"));
    factory->Unload();
    EXPECT_TRUE(log.Has("unloaded more often"));
}

TEST_F(WeaponModelsTest, TheStandardRifleStandsInForMissingModels)
{
    // A key written by hand, without the "WP:" that EncodeAssetKey puts in front. Its only model
    // doesn't exist, which AssetExists reports, but Load still ends with a weapon that can be used
    // and has a tip.
    const auto factory = std::make_shared<WeaponFactory>("!new_all#?rifle#|weapons/New.json");
    EXPECT_FALSE(factory->AssetExists());
    SampleWeapons::Await(*factory->Load());
    EXPECT_TRUE(Take(*factory).GetRoot().RequireComponent<WeaponController>().weaponTipLocator);
    factory->BlockingUnload();
}

TEST_F(WeaponModelsTest, PartsFindTheirPlaces)
{
    // Makes a template of a part with empty children as its locators. The names alone decide what
    // goes where.
    const auto make = [](std::string name, std::initializer_list<const char*> locators) {
        SceneObject& part = SceneObject::CreateTemplate(std::move(name));
        part.AddComponent<MetaWeaponPart>();
        for (const char* locator : locators)
            SceneObject::CreateTemplate(locator).GetTransform().SetParent(&part.GetTransform(), false);
        return &part;
    };
    // "PF_WEP_Barrel_02" fits "locator_MOD_Barrel": prefixes and the number don't count. Two
    // things are odd here. Body and barrel have a place for each other, which is logged and must
    // not make a ring of them. And "place_MOD_Rail" doesn't begin with "locator_", so the rail
    // finds no place and stays at the root.
    const SceneObject* body = make("PF_WEP_Body", {"locator_MOD_Barrel", "locator_RightHandGoal", "place_MOD_Rail"});
    const SceneObject* barrel = make("PF_WEP_Barrel_02", {"locator_Muzzle", "locator_Body", "locator_WeaponTip"});
    const SceneObject* muzzle = make("PF_Muzzle", {});
    const SceneObject* rail = make("PF_Rail", {});

    SceneObject& weapon = SceneObject::Create("weapon");
    auto& controller = weapon.AddComponent<WeaponController>();
    auto& root = weapon.AddComponent<MetaWeaponRoot>();
    // The body is listed twice and must still appear once.
    const std::vector<const SceneObject*> first{body, barrel, muzzle, rail, body};
    root.ComposeWeaponAndTransitions(first, {});
    EXPECT_EQ(GetParent(weapon, "PF_Muzzle"), "locator_Muzzle");
    EXPECT_EQ(GetParent(weapon, "PF_Rail"), "weapon") << "There is no place for it.";
    EXPECT_TRUE(log.Has("places for each other"));
    EXPECT_EQ(Helper::FindAllInChildren<MetaWeaponPart>(&weapon, "PF_WEP_Body").size(), 1);
    // No part has a locator for the left hand, so it shares that of the right.
    EXPECT_EQ(controller.leftHandLocator, controller.rightHandLocator);
    EXPECT_TRUE(controller.weaponTipLocator);

    // The barrel is in neither list now. It stays visible until HideInactiveParts, but its
    // locators no longer count, and so the weapon has no tip for the time being.
    root.ComposeWeaponAndTransitions(std::vector{body, muzzle}, std::vector{rail});
    EXPECT_FALSE(controller.weaponTipLocator) << "That of a part which only shows until the change is over.";
    EXPECT_TRUE(Helper::FindInChildren(&weapon, "PF_WEP_Barrel_02")->IsActive());
    root.HideInactiveParts();
    // The old barrel is gone only after a frame. The muzzle hung from it and would have been
    // destroyed along with it, had it not been moved to the root before.
    Frames(1);
    EXPECT_EQ(GetParent(weapon, "PF_WEP_Barrel_02"), "-");
    EXPECT_EQ(GetParent(weapon, "PF_Muzzle"), "weapon") << "It didn't go with the barrel.";

    root.ComposeWeapon(std::vector{body, barrel});
    EXPECT_TRUE(Helper::FindInChildren(&weapon, "PF_WEP_Barrel_02")->IsActive()) << "a new one";
    // ComposeWeapon knows no transition: a part that isn't listed is inactive at once, without a
    // call of HideInactiveParts.
    EXPECT_FALSE(Helper::FindInChildren(&weapon, "PF_Muzzle")->IsActive());
}

TEST_F(WeaponModelsTest, SkinsCoverTheirTargets)
{
    static constexpr const char* material = "materials/weapons/Meadow.json";
    MetaConstsManager::metaConsts->uiWeaponSkinsEnabled = true;
    const auto factory = SampleWeapons::Get("weaponRifle");
    SampleWeapons::Await(*factory->Load());
    SceneObject& weapon = Take(*factory).GetRoot();
    auto& root = weapon.RequireComponent<MetaWeaponRoot>();
    const auto& renderer = Helper::FindInChildren(&weapon, "Fieldmouse_Body")->RequireComponent<Renderer>();
    // The material that all copies use. A skin has to go onto a material of this weapon alone, so
    // the shared one must have no keywords afterwards.
    const Material* shared = renderer.GetMaterial();
    const auto isSkinned = [&] { return renderer.GetMaterial()->GetKeywords() == std::vector<std::string>{"SKIN_ON"}; };
    // With this, loads take frames. Otherwise the two skins below couldn't overlap, and the last
    // one couldn't be caught in the middle of loading.
    AssetManager::Instance()->asyncLoading = true;
    renderer.GetSceneObject().SetActive(false); // As long as a figure hasn't drawn it.

    // The second request comes while the first is still loading. The last one wins, whichever
    // finishes first, and the one that lost must give back its reference: Meadow ends with 1 and
    // Walnut with 0.
    root.StartRoutine(root.LoadAndShowWeaponSkinAsync("wpnskinWalnut"));
    root.StartRoutine(root.LoadAndShowWeaponSkinAsync("wpnskinMeadow"));
    AwaitThat(isSkinned);
    // Time for a late Walnut to arrive. It must not replace the skin that is shown.
    Frames(5);
    EXPECT_TRUE(isSkinned());
    EXPECT_EQ(InstalledPack::References(material), 1);
    EXPECT_EQ(InstalledPack::References("materials/weapons/Walnut.json"), 0);
    EXPECT_EQ(renderer.GetMaterial()->GetColor("_SkinColor").g,
              AssetManager::FindAsset(material)->GetAsset<Material>()->GetColor("_SkinColor").g);
    EXPECT_TRUE(shared->GetKeywords().empty()) << "Others keep their looks.";

    // An empty ID takes the skin off. No frame passes before the checks, so this has to happen at
    // once, together with the release of the material.
    root.StartRoutine(root.LoadAndShowWeaponSkinAsync(""));
    EXPECT_FALSE(isSkinned());
    EXPECT_EQ(InstalledPack::References(material), 0);

    root.StartRoutine(root.LoadAndShowWeaponSkinAsync("wpnskinMeadow"));
    // The routine belongs to the weapon and ends with it, so it never gets to the end where a load
    // is normally taken over. The reference must be given back all the same.
    World::DestroyImmediate(&weapon);
    EXPECT_EQ(InstalledPack::References(material), 0) << "It ended while the skin was loading.";
    Frames(5);
    factory->BlockingUnload();
}

TEST_F(WeaponModelsTest, WhoAimsLooksThroughTheScope)
{
    ProfileManager::Instance()->AddCard({.fID = "weaponRifle", .iID = MetaID("1")});
    auto& camera = SceneObject::Create("camera").AddComponent<Camera>();
    // The overlays hang from the camera registered under this name and not from the weapon. So the
    // scope is looked for there, and the end of the test checks that destroying the weapon takes
    // it off the camera, too.
    CameraManager::Instance()->RegisterCamera("MainGameWeapon", &camera);
    const auto factory = SampleWeapons::Get("weaponRifle");
    SampleWeapons::Await(*factory->Load());
    SceneObject& object = Take(*factory).GetRoot();
    auto& weapon = object.RequireComponent<WeaponController>();
    weapon.SetWeaponStats(WeaponStats::FromProfileWeapon("weaponRifle", ""));
    weapon.InstantiateOverlays();
    const auto* scope = camera.GetSceneObject().GetComponentInChildren<Renderer>(true);
    ASSERT_TRUE(scope);
    EXPECT_FALSE(scope->IsEnabled());
    weapon.ShowScopeOverlay(true, false);
    EXPECT_TRUE(scope->IsEnabled());
    EXPECT_TRUE(weapon.IsScopeOverlayVisible());

    weapon.ShowCrosshairsOverlay(true, false);
    // 0 is the hip. The 20 frames are 0.2 seconds, in which the strokes must not shrink by
    // themselves.
    weapon.SetCrosshairsOverlayADSBlend(0);
    Frames(20);
    const SceneObject* strokes = World::FindSceneObject("Crosshairs(Clone)/Strokes");
    ASSERT_TRUE(strokes);
    EXPECT_GT(strokes->GetTransform().GetLocalScale().x, 0.28f) << "They stay as wide as they are at the hip.";
    // More than fully aimed. The blend has to stop at its end, as the width must be exactly 0;
    // going on in a straight line would turn the strokes inside out.
    weapon.SetCrosshairsOverlayADSBlend(1.7f);
    Frames(1);
    EXPECT_EQ(strokes->GetTransform().GetLocalScale().x, 0);

    World::Destroy(&object);
    Frames(2);
    EXPECT_FALSE(camera.GetSceneObject().GetComponentInChildren<Renderer>(true));
    factory->BlockingUnload();
}

TEST_F(WeaponModelsTest, TheMuzzleFlashesForAMoment)
{
    const std::string key = "PF:weapons/effects/MuzzleFlash.json";
    // The flash is an asset of its own that the weapon's key doesn't name, so it is loaded here
    // before the first shot.
    const auto flashes = GameAssetManager::Instance()->GetAssetFactory(key, GameAssetManager::assetContextGameSessionAll);
    const auto factory = SampleWeapons::Get("weaponRifle");
    SampleWeapons::Await(*flashes->Load());
    SampleWeapons::Await(*factory->Load());
    auto& weapon = Take(*factory).GetRoot().RequireComponent<WeaponController>();
    WeaponStats stats;
    const auto projectile = std::make_shared<ProjectileInfo>();
    projectile->muzzleFlash = key;
    stats.projectileInfo = projectile;
    // The weapon gets a copy of the stats, and the local ones are used again for FireNow. Both
    // share the same projectile and thus the same flash.
    weapon.SetWeaponStats(std::make_shared<WeaponStats>(stats));
    // False both when there is no flame at the tip and when there is one that has gone out.
    const auto isLit = [&] {
        const SceneObject* flame = Helper::FindInChildren(weapon.weaponTipLocator.Get(), "Flame");
        return flame && flame->IsActive();
    };
    weapon.forceNoMuzzleFlash = true;
    weapon.FireFake();
    EXPECT_FALSE(isLit());
    weapon.forceNoMuzzleFlash = false;
    // The second shot has to light a flame that has already gone out once. It burns after 3
    // frames, 0.03 seconds, and is out after 13.
    for (int shot = 0; shot < 2; ++shot) {
        weapon.FireNow(stats, nullptr, HitTestType::Normal);
        Frames(3);
        EXPECT_TRUE(isLit());
        Frames(10);
        EXPECT_FALSE(isLit());
    }
    weapon.FireFake();
    weapon.PoolObject_OnDestroy();
    EXPECT_FALSE(Helper::FindInChildren(weapon.weaponTipLocator.Get(), "Flame")) << "It went back to its pool.";

    // The flame is taken from the pool again for each owner, so its layer has to be set anew: left
    // as the enemy had it, the player's own would be on the wrong layer.
    for (const auto& [owner, layer] : {std::pair(WeaponOwner::Enemy, Layers::Default), {WeaponOwner::Player, Layers::Weapon}}) {
        weapon.ownerType = owner;
        weapon.FireFake();
        const SceneObject* flame = Helper::FindInChildren(weapon.weaponTipLocator.Get(), "Flame");
        ASSERT_TRUE(flame);
        EXPECT_EQ(flame->GetLayer(), static_cast<int>(layer)) << "The player's weapon has a camera of its own.";
        weapon.PoolObject_OnDestroy();
    }
}

TEST_F(WeaponModelsTest, TheCounterShowsTheClip)
{
    const auto factory = SampleWeapons::Get("weaponAutomatic");
    SampleWeapons::Await(*factory->Load());
    SceneObject& object = Take(*factory).GetRoot();
    auto& weapon = object.RequireComponent<WeaponController>();
    // Reads the counter as a player would: of each place it takes the digits that are switched on,
    // by the last character of their names. The 60 frames, 0.6 seconds, let the display catch up.
    const auto read = [&] {
        Frames(60);
        std::string digits;
        for (const char* place : {"Tens", "Units"})
            for (const Renderer* digit : Helper::FindInChildren(&object, place)->GetComponentsInChildren<Renderer>())
                if (digit->IsEnabled())
                    digits += digit->GetName().back();
        return digits;
    };
    EXPECT_EQ(read(), "ee") << "None yet.";
    WeaponStats stats;
    stats.clipCapacity = 30;
    weapon.SetWeaponStats(std::make_shared<WeaponStats>(stats));
    // 3 from the tens and 0 from the units. One shot later both places have to change, to 2 and 9.
    EXPECT_EQ(read(), "30");
    weapon.FireNow(stats, nullptr, HitTestType::Normal);
    EXPECT_EQ(read(), "29");
}

TEST_F(WeaponModelsTest, PairsLieSideBySide)
{
    UIWeaponLoader loader;
    SceneObject *first = nullptr, *second = nullptr;
    // The callback must come exactly once for a load, also for a weapon that doesn't exist; then
    // it brings two nulls, which replace the objects of the load before.
    const auto load = [&](const char* weapon) {
        int calls = 0;
        World::StartTask(loader.LoadBaseOrProfileWeaponAsync(weapon, Bind([&](SceneObject* primary, SceneObject* secondary) {
                                                                 first = primary;
                                                                 second = secondary;
                                                                 ++calls;
                                                             })));
        Frames(20);
        EXPECT_EQ(calls, 1) << weapon;
    };
    load("weaponPistol");
    ASSERT_TRUE(first && second);
    EXPECT_EQ(loader.GetWeaponObject(1), second);
    EXPECT_EQ(loader.GetWeaponInstance(2), nullptr);
    // The first weapon's model says where the second one lies.
    EXPECT_EQ(second->GetTransform().GetLocalPosition(),
              Helper::FindInChildren(first, "locator_DummyGun")->GetTransform().GetLocalPosition());
    const WeaponInstance& weapon = *loader.GetWeaponInstance(0);
    EXPECT_TRUE(weapon.HasPivotPos("barrel"));
    EXPECT_FALSE(weapon.HasPivotPos("bolt"));
    // A part without a pivot of its own gets that of the body.
    EXPECT_EQ(weapon.GetPivotPos("bolt"), weapon.GetPivotPos("body"));

    WeaponFactory::ConvertToDualWield(weapon);
    // Converting a second time must change nothing: there is still one controller, and it has kept
    // the type and the tip of the one it replaced.
    WeaponFactory::ConvertToDualWield(weapon);
    const auto controllers = first->GetComponentsInChildren<WeaponController>();
    ASSERT_EQ(controllers.size(), 1);
    EXPECT_TRUE(CastTo<WeaponControllerDualWield>(controllers[0]));
    EXPECT_EQ(controllers[0]->weaponType, "pistol");
    EXPECT_TRUE(controllers[0]->weaponTipLocator);

    load("weaponLost");
    EXPECT_FALSE(first || second);
    loader.ReleaseWeaponBlocking();
}

TEST_F(WeaponModelsTest, HastyMenusLeaveNothingBehind)
{
    const auto before = CountAfterUse();
    AssetManager::Instance()->asyncLoading = true;
    UIWeaponLoader loader;
    // A fixed seed, so each run makes the same choices and a failure can be repeated.
    std::minstd_rand random(48);
    std::string shown;
    for (int i = 0; i < 100; ++i) {
        static constexpr std::array weapons{"weaponPistol", "weaponRifle", "weaponShotgun", "weaponAutomatic"};
        const std::string weapon = weapons[random() % weapons.size()];
        // The callback may come after this turn of the loop is over, so it has its own copy of the
        // name.
        World::StartTask(loader.LoadBaseWeaponAsync(weapon, Bind([&shown, weapon](SceneObject*, SceneObject*) { shown = weapon; })));
        // Between 0 and 5 frames, often too few for the load to end. The next request or a release
        // then meets one that is still under way.
        Frames(static_cast<int>(random() % 6));
        if (random() % 3 == 0)
            loader.ReleaseWeaponBlocking();
    }
    // However many requests came before, the last one must be shown in the end.
    World::StartTask(loader.LoadBaseWeaponAsync("weaponRifle", Bind([&](SceneObject*, SceneObject*) { shown = "the last"; })));
    EXPECT_TRUE(AwaitThat([&] { return shown == "the last"; }));
    EXPECT_TRUE(loader.GetWeaponObject(0));
    loader.ReleaseWeaponBlocking();
    // What was given up may still be loading and is let go later, so the count is awaited and not
    // checked at once.
    EXPECT_TRUE(AwaitThat([&] { return Count() == before; }));
}

} // namespace
