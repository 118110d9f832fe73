/*
 * Puts a weapon's model together from templates and paints it with a skin. Both ways to compose
 * take one instance for each template name from GetInstance. AttachAndShow then hangs them on each
 * other's places, turns them on and passes the locators to the controller. A change with
 * transitions keeps the old parts in inactiveWeaponParts until HideInactiveParts. Skins load apart
 * from this, and skinAssetRef tells a finished load whether it is still wanted.
 */
#include "world/weapons/models/MetaWeaponRoot.h"

#include "cards/CardDefinitionManager.h"
#include "cards/kinds/WeaponSkinCardDefinition.h"
#include "content/AssetManager.h"
#include "engine/Log.h"
#include "engine/World.h"
#include "engine/graphics/Material.h"
#include "engine/graphics/Renderer.h"
#include "tuning/MetaConsts.h"
#include "world/weapons/WeaponController.h"
#include "world/weapons/WeaponLocators.h"
#include "world/weapons/models/MetaWeaponPart.h"

void MetaWeaponRoot::WhenCreated()
{
    // A controller that was set beforehand is kept.
    if (!weaponController)
        weaponController = GetSceneObject().GetComponent<WeaponController>();
}

// ---- Parts

void MetaWeaponRoot::ComposeWeapon(Templates weaponPrefabs)
{
    // Everything in the map is hidden first. AttachAndShow turns the wanted parts on again, and
    // the others stay hidden for later use.
    Show(false);
    AttachAndShow(EnumerateParts(weaponPrefabs));
}

void MetaWeaponRoot::ComposeWeaponAndTransitions(Templates weaponPrefabs, Templates transitionPrefabs)
{
    const std::vector<SceneObject*> parts = EnumerateParts(weaponPrefabs);
    // Transitions have a map of their own and stay out of parts, so they are hung on no place and
    // offer none.
    for (const SceneObject* transition : transitionPrefabs)
        GetInstance(weaponPartTransitionMap, *transition);
    // If body and old barrel give way to body and new barrel, only the old barrel is left over.
    // This must be done before AttachAndShow, because the search for locators leaves out what is
    // in this list.
    inactiveWeaponParts.clear();
    for (const Ref<SceneObject>& part : activeWeaponParts)
        if (part && std::ranges::find(parts, part.Get()) == parts.end())
            inactiveWeaponParts.push_back(part);
    AttachAndShow(parts);
    // The next change compares against this set.
    activeWeaponParts.assign(parts.begin(), parts.end());
}

std::vector<SceneObject*> MetaWeaponRoot::EnumerateParts(Templates templates)
{
    std::vector<SceneObject*> parts;
    for (const SceneObject* original : templates)
        parts.push_back(&GetInstance(weaponPartMap, *original));
    return parts;
}

SceneObject& MetaWeaponRoot::GetInstance(PartMap& map, const SceneObject& original)
{
    // A new name starts as a null entry, and an instance that has been destroyed reads as null
    // too, so both get a fresh copy. Templates of the same name share one instance.
    Ref<SceneObject>& instance = map[original.GetName()];
    if (!instance) {
        instance = &World::CopyTemplate(original);
        if (auto* part = instance->GetComponent<MetaWeaponPart>())
            part->Prepare(); // In a template, nobody else calls it.
        instance->GetTransform().SetParent(&GetTransform(), false);
    }
    return *instance;
}

void MetaWeaponRoot::AttachAndShow(std::span<SceneObject* const> instances)
{
    for (const SceneObject* instance : instances) {
        Transform& part = instance->GetTransform();
        Transform* place = MetaWeaponPart::FindParent(*instance, instances);
        // A part under its own descendant would close a loop. If A and B have places for each
        // other, A is hung on B first; then B finds its place below itself and goes to the root
        // instead.
        if (place && place->IsChildOf(&part)) {
            Log::Warning(fmt::format("[WEAPON] Parts of {} have places for each other: {} stays where it is.", GetName(), part.GetName()));
            place = nullptr;
        }
        part.SetParent(place ? place : &GetTransform(), false);
        part.SetLocalPosition({});
        part.SetLocalRotation({});
    }
    // Nothing is turned on until all parts hang where they belong.
    for (SceneObject* instance : instances)
        instance->SetActive(true);
    BindWeaponLocators();
}

void MetaWeaponRoot::HideInactiveParts()
{
    // The list is emptied before the first Destroy, so a second call finds nothing left to do.
    for (const Ref<SceneObject>& part : std::exchange(inactiveWeaponParts, {}))
        World::Destroy(part);
}

void MetaWeaponRoot::Show(bool state)
{
    for (const auto& [name, part] : weaponPartMap)
        if (part)
            part->SetActive(state);
}

// ---- Places

void MetaWeaponRoot::BindWeaponLocators()
{
    if (!weaponController)
        return;
    WeaponController& weapon = *weaponController;
    const auto find = [&](std::string_view name) { return FindValid(GetTransform(), name); };
    // A name that is not found sets null, so no place of an earlier model lingers in the
    // controller.
    weapon.weaponTipLocator = find("locator_WeaponTip");
    weapon.rightHandLocator = find("locator_RightHandGoal");
    weapon.sightsLocator = find("locator_Sights");
    weapon.leftHandLocator = find("locator_LeftHandGoal");
    weapon.leftHandLocator_UI = find("locator_LeftHandGoalUI");
    // A model without a place for the left hand uses that of the right. The one for the UI has no
    // such substitute.
    if (!weapon.leftHandLocator)
        weapon.leftHandLocator = weapon.rightHandLocator;
}

Transform* MetaWeaponRoot::FindValid(Transform& from, std::string_view name) const
{
    // This skips the whole subtree of a part that is left over. Otherwise its "locator_WeaponTip"
    // could be found before that of the new part.
    if (std::ranges::find(inactiveWeaponParts, Ref<SceneObject>(&from.GetSceneObject())) != inactiveWeaponParts.end())
        return nullptr;
    if (from.GetName() == name)
        return &from;
    for (Transform* child : from.GetChildren())
        if (Transform* found = FindValid(*child, name))
            return found;
    return nullptr;
}

void MetaWeaponRoot::RefreshLocators(std::string_view locatorPrefix)
{
    // This only updates the lists. Parts move to other places when the weapon is next composed.
    for (auto* part : GetSceneObject().GetComponentsInChildren<MetaWeaponPart>(true))
        part->EnumerateLocators(locatorPrefix);
}

// ---- Skins

Task<> MetaWeaponRoot::LoadAndShowWeaponSkinAsync(std::string skinID)
{
    FreeSkinAssetRef();
    weaponSkinMaterial = nullptr;
    weaponSkinID = std::move(skinID);
    const auto* skin = CardDefinitionManager::CardDefinition<WeaponSkinCardDefinition>(weaponSkinID);
    // An empty id asks for no skin and is no reason to warn. An unknown one is reported and then
    // treated in the same way.
    if (!skin && !weaponSkinID.empty())
        Log::Warning(fmt::format("[WEAPON] There is no skin \"{}\".", weaponSkinID));
    if (skin && !skin->skinImage.empty()) {
        const Ref<MetaWeaponRoot> self = this;
        const std::shared_ptr<AssetRef> asset = skinAssetRef = AssetManager::LoadAsset(skin->skinImage + ".json", true);
        if (!asset->Loaded())
            co_await asset;
        // The object may be gone after the wait, so self is tested before any member. If skin B
        // was asked for while A was loading, A finds another reference here and leaves the
        // painting to B.
        if (!self || skinAssetRef != asset)
            co_return; // Whoever came between has given it back.
        weaponSkinMaterial = asset->GetAsset<Material>();
    }
    // This is also reached without a skin, and then switches the old one off.
    ApplyWeaponSkin();
}

void MetaWeaponRoot::ApplyWeaponSkin()
{
    static constexpr const char* keyword = "SKIN_ON";
    static const PropertyId texture = "_SkinTex", color = "_SkinColor", overrides = "_SkinMROverride", values = "_SkinMRValues",
                            tile = "_SkinTile";
    if (!MetaConstsManager::metaConsts->uiWeaponSkinsEnabled)
        return;
    for (const auto* target : GetSceneObject().GetComponentsInChildren<WeaponSkinTarget>(true)) {
        auto* renderer = target->GetSceneObject().GetComponent<Renderer>();
        // A skin is painted on the renderer's own material. To take one off, the material that it
        // has now is enough.
        Material* material = !renderer ? nullptr : weaponSkinMaterial ? renderer->GetOwnMaterial() : renderer->GetMaterial();
        if (!material)
            continue;
        // The pointer serves as the switch: on with a skin, off without. The old values may stay,
        // so the loop can go on to the next target.
        material->SetKeyword(keyword, weaponSkinMaterial);
        if (!weaponSkinMaterial)
            continue;
        material->SetTexture(texture, weaponSkinMaterial->GetTexture(texture));
        material->SetColor(color, weaponSkinMaterial->GetColor(color));
        material->SetFloat(overrides, weaponSkinMaterial->GetFloat(overrides));
        material->SetVector(values, weaponSkinMaterial->GetVector(values));
        material->SetFloat(tile, weaponSkinMaterial->GetFloat(tile));
    }
}

void MetaWeaponRoot::FreeSkinAssetRef()
{
    // The member is null before the unload, so the one reference is given back only once, whether
    // by the next load or by WhenDestroyed.
    if (const auto asset = std::exchange(skinAssetRef, nullptr))
        asset->UnloadAsset();
}

#include "world/weapons/models/MetaWeaponRoot.described.h"
