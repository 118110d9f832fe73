/*
 * Turns a weapon's card into a text key, and such a key into a template object from which copies
 * are made. EncodeAssetKey writes the paths of the models, scopes and crosshairs into one string
 * and keeps it in factoryKeyMap, where GetAssetKey finds it. The constructor splits such a string
 * into models and overlays. LoadAssets takes references to all these paths, and the first load to
 * finish composes the template. Instantiate copies that template, and the last unload destroys it.
 * So GetAssetKey needs an earlier EncodeAssetKey for the same pair, and Instantiate needs a
 * finished load.
 */
#include "world/weapons/models/WeaponFactory.h"

#include "cards/CardDefinitionManager.h"
#include "cards/kinds/WeaponCardDefinition.h"
#include "cards/kinds/WeaponPartCardDefinition.h"
#include "content/AssetManager.h"
#include "core/Helper.h"
#include "engine/Log.h"
#include "engine/World.h"
#include "player/ProfileManager.h"
#include "world/weapons/WeaponControllerDualWield.h"
#include "world/weapons/WeaponManager.h"
#include "world/weapons/models/MetaWeaponRoot.h"
#include "world/weapons/models/WeaponInstance.h"

namespace
{

/// With which letter each item of a key begins.
constexpr char prefixFID = '!', prefixType = '?', prefixPrimary = '|', prefixPart = '>', prefixSkin = '<', prefixScope = '@',
               prefixCrosshairs = '=', prefixDualWield = '.', separator = '#';

/// By "weapon_for whom".
Global<std::unordered_map<std::string, std::string>> factoryKeyMap;

/// Without what would split a key. The same id always becomes the same one.
std::string ValidateKeyID(std::string_view keyID)
{
    constexpr std::string_view legalCharacters = "abcdefghijklmnopqrstuvwxyzABCDEFGHIJKLMNOPQRSTUVWXYZ0123456789";
    std::string valid(keyID.empty() ? "all" : keyID);
    // Taken from the whole id before anything is replaced, so that ids which differ only in
    // replaced characters can still end up different.
    std::size_t hash = std::hash<std::string_view>()(keyID);
    for (char& character : valid)
        if (legalCharacters.find(character) == legalCharacters.npos && static_cast<signed char>(character) >= 0) {
            // With a hash of 100, the first illegal character becomes number 100 % 62 = 38, which
            // is 'M'. Then 100 / 7 = 14 makes the next one 'o'.
            character = legalCharacters[hash % legalCharacters.size()];
            hash /= 7;
        }
    return valid;
}

std::string GetKeyName(std::string_view weaponFID, std::string_view keyID)
{
    return fmt::format("{}_{}", weaponFID, ValidateKeyID(keyID));
}

} // namespace

// ---- Keys

std::string WeaponFactory::EncodeAssetKey(std::string_view weaponFID, std::string_view keyID)
{
    if (weaponFID.empty() || weaponFID == "UNARMED" || weaponFID == "unarmed")
        return {};
    const auto* weapon = CardDefinitionManager::CardDefinition<WeaponCardDefinition>(weaponFID);
    if (!weapon) {
        Log::Warning(fmt::format("[WEAPON] There is no weapon \"{}\", so it has no model.", weaponFID));
        return {};
    }
    const std::string name = GetKeyName(weaponFID, keyID);
    // For a weapon "M1" of type "rifle" with the prefabs "a" and "b", and nobody named, the key
    // begins with "WP:!M1_all#?rifle#|a#>b".
    std::string key = fmt::format("WP:{}{}", prefixFID, name);
    const auto add = [&](char prefix, std::string_view value) {
        if (!value.empty())
            key += fmt::format("{}{}{}", separator, prefix, value);
    };
    add(prefixType, weapon->weaponType);
    add(prefixPrimary, weapon->prefabs.empty() ? "" : weapon->prefabs[0]);
    add(prefixPart, weapon->prefabs.size() < 2 ? "" : weapon->prefabs[1]);

    const bool isOwn = keyID == ProfileManager::Instance()->GetUID().Text() && ProfileManager::Instance()->HasCard(weapon->friendlyID);
    for (const std::string& partID : weapon->initialParts) {
        const auto* part = CardDefinitionManager::CardDefinition<WeaponPartCardDefinition>(partID);
        if (!part)
            continue;
        if (const WeaponPrefabSet* first = WeaponManager::GetPrefabSet(*part, 0))
            add(prefixPart, first->prefab);
        // As sets, so that a path which several levels share is in the key once. If levels 0, 1
        // and 2 have the scopes A, A and B, the owner's key gets A and B, and anybody else's only
        // A.
        Set<std::string_view> scopes, crosshairs;
        for (const WeaponPrefabSet* set : WeaponManager::GetPrefabSets(*part))
            if (isOwn || set->level == 0) {
                scopes.insert(set->scopeOverlayPrefab);
                crosshairs.insert(set->crosshairsOverlayPrefab);
            }
        for (const std::string_view path : scopes)
            add(prefixScope, path);
        for (const std::string_view path : crosshairs)
            add(prefixCrosshairs, path);
    }
    if (!weapon->dualWieldID.empty())
        key += {separator, prefixDualWield};
    // Encoding again for the same pair replaces the old key, and with it the string to which
    // GetAssetKey has given out a reference.
    return (*factoryKeyMap)[name] = key;
}

const std::string& WeaponFactory::GetAssetKey(std::string_view weaponFID, std::string_view keyID)
{
    return factoryKeyMap->at(GetKeyName(weaponFID, keyID));
}

WeaponFactory::WeaponFactory(const std::string& data) : AssetFactoryBase("WeaponFactory : " + data)
{
    std::vector<std::string> parts;
    for (const auto range : std::views::split(data, separator)) {
        const std::string_view item(range.begin(), range.end());
        if (item.empty())
            continue;
        // Cannot throw, as empty items are skipped above. For the mark of a pair, which is a
        // prefix alone, the value is empty.
        const std::string value(item.substr(1));
        switch (item.front()) {
        case prefixFID:
            name = value;
            break;
        case prefixType:
            weaponType = value;
            break;
        case prefixPrimary:
            models.push_back(value);
            break;
        case prefixPart:
            parts.push_back(value);
            break;
        case prefixSkin:
        case prefixScope:
        case prefixCrosshairs:
            overlays.push_back(value);
            break;
        case prefixDualWield:
            isDualWield = true;
            break;
        default:
            break;
        }
    }
    // Parts are gathered apart and come last, so that main models stand before them in whatever
    // order the key has them. AssetExists asks only about the front one.
    models.insert(models.end(), parts.begin(), parts.end());
}

// ---- Loading

bool WeaponFactory::AssetExists() const
{
    return !models.empty() && AssetManager::AssetExists(models.front());
}

Task<> WeaponFactory::LoadAssets()
{
    std::vector<std::string> paths = models;
    paths.insert(paths.end(), overlays.begin(), overlays.end());
    if (const auto content = BindContentApply(paths); content->KeepWaiting())
        co_await content;
    LoadedAssets assets;
    // A path without an asset takes the fallback model instead of being left out, so that
    // assets[i] still belongs to paths[i]. ComposeWeapon relies on this to find the models.
    for (const std::string& path : paths)
        assets.push_back(AssetManager::LoadAsset(AssetManager::AssetExists(path) ? path : fallbackModel, true));
    // All are requested above before the first one is awaited, so that none has to wait for
    // another to be finished before it is asked for.
    for (const auto& asset : assets)
        if (!asset->Loaded())
            co_await asset;
    // Asked only after the waits, because another load may have composed the template meanwhile.
    // There is no wait between this and the push below, so two loads cannot both find the list
    // empty.
    if (loads.empty())
        ComposeWeapon(assets);
    loads.push_back(std::move(assets));
}

// Overlays are loaded but not built in, since the loop ends at models.size(). With two models and
// one scope there are three assets, and only the first two become parts. What is no SceneObject is
// passed over.
void WeaponFactory::ComposeWeapon(const LoadedAssets& assets)
{
    std::vector<const SceneObject*> parts;
    for (std::size_t i = 0; i < models.size(); ++i)
        if (const auto* part = assets[i]->GetAsset<SceneObject>())
            parts.push_back(part);
    SceneObject& weapon = SceneObject::CreateTemplate(name);
    runtimePrefabRoot = &weapon;
    auto& controller = weapon.AddComponent<WeaponController>();
    controller.weaponType = weaponType;
    auto& root = weapon.AddComponent<MetaWeaponRoot>();
    root.weaponController = &controller;
    root.ComposeWeapon(parts);
    weapon.AddComponent<WeaponInstance>();
}

Task<> WeaponFactory::UnloadAssets()
{
    // One unload too many is an error here, whereas BlockingUnload lets it pass and does nothing.
    if (loads.empty())
        throw std::logic_error("It is unloaded more often than it was loaded.");
    BlockingUnload();
    co_return;
}

void WeaponFactory::BlockingUnload()
{
    if (loads.empty())
        return;
    // The newest set goes first, so the one from which the template was composed is kept until the
    // last unload.
    const LoadedAssets assets = std::move(loads.back());
    loads.pop_back();
    if (loads.empty()) {
        // The template goes before the assets of which it was made are given back.
        World::Destroy(runtimePrefabRoot);
        runtimePrefabRoot = nullptr;
    }
    for (const auto& asset : assets)
        asset->UnloadAsset();
}

// ---- Weapons

IGameAssetInstance* WeaponFactory::Instantiate()
{
    return runtimePrefabRoot ? &World::Instantiate(*runtimePrefabRoot).RequireComponent<WeaponInstance>() : nullptr;
}

IGameAssetInstance* WeaponFactory::InstantiateDisabled()
{
    return runtimePrefabRoot ? &World::InstantiateInactive(*runtimePrefabRoot).RequireComponent<WeaponInstance>() : nullptr;
}

// Puts a dual-wield controller in the place of the single one and directs the root and its
// locators to it. A weapon without a controller, or one that was already converted, stays as it
// is.
void WeaponFactory::ConvertToDualWield(const IGameAssetInstance& weapon)
{
    SceneObject& object = weapon.GetRoot();
    auto* single = object.GetComponent<WeaponController>();
    if (!single || object.GetComponent<WeaponControllerDualWield>())
        return;
    auto& first = object.AddComponent<WeaponControllerDualWield>();
    first.weaponType = single->weaponType;
    if (auto* root = object.GetComponent<MetaWeaponRoot>()) {
        root->weaponController = &first;
        root->BindWeaponLocators();
    }
    // Only now, because its type is copied above and the root refers to it until it has the new
    // one.
    World::DestroyImmediate(single);
}
