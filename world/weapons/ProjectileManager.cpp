/*
 * Reads the kinds of bullets from a data file, links them to their bases, and turns the asset
 * names in them into loaded assets and objects. SetProjectileDefs builds a new set aside and then
 * swaps it in, so lookups see either the old set or the finished new one. Names go through
 * ProjectileDef::GetAsset, which follows the bases, into lists for the asset manager. Once those
 * are loaded, GetPrefab finds the prefab by the same key, and the functions that make objects
 * build on it, with or without a pool.
 */
#include "world/weapons/ProjectileManager.h"

#include "cards/CardDefinitionManager.h"
#include "cards/WeaponCatalogue.h"
#include "cards/buffs/BuffManager.h"
#include "cards/kinds/BulletSkinCardDefinition.h"
#include "cards/kinds/WeaponCardDefinition.h"
#include "content/AssetBlob.h"
#include "content/AssetManager.h"
#include "content/GameAssetManager.h"
#include "core/ObjectPoolManager.h"
#include "core/StringHelper.h"
#include "data/BootFiles.h"
#include "data/DataFileProvider.h"
#include "data/ZubJson.h"
#include "engine/Log.h"
#include "engine/World.h"
#include "player/ProfileManager.h"
#include "tuning/MetaConsts.h"

namespace
{

const BootFiles files(ProfileManager::idBoot4, &ProjectileManager::LoadData);

// "PF:templates/Spark.json" becomes "templates/Spark.json". The asset manager's check and the
// blobs take this form, while GetAssetFactory takes the whole key.
std::string GetPath(std::string_view assetName)
{
    return std::string(StringHelper::RemovePrefix(assetName, "PF:"));
}

template<class T>
void AddNew(std::vector<std::string>& list, const T& item)
{
    if (!item.empty() && std::ranges::find(list, item) == list.end())
        list.emplace_back(item);
}

void AddAssets(std::vector<std::string>& list, const ProjectileDef& def)
{
    for (const auto asset : projectileAssets)
        AddNew(list, def.GetAsset(asset));
}

} // namespace

// The map's keys are views of the friendlyID strings in the vector, and its values point into it
// too. Once the map is filled, the vector must not grow and the IDs must not change.
struct ProjectileManager::Definitions {
    std::vector<ProjectileDef> all;
    Map<std::string_view, ProjectileDef*> byID; ///< the first of each
};

Global<std::shared_ptr<const ProjectileManager::Definitions>> ProjectileManager::definitions{std::make_shared<const Definitions>()};

// A name that fails the check counts like an empty one, so the search goes on to the base. The
// result is a reference into the definitions or to a static string, so it outlives the call but
// not the definitions.
const std::string& ProjectileDef::GetAsset(std::string ProjectileTraits::* asset) const
{
    static const std::string none;
    for (const ProjectileDef* def = this; def; def = def->base)
        if (const std::string& name = def->*asset; !name.empty() && ProjectileManager::IsValidAssetPrefab(name))
            return name;
    return none;
}

bool ProjectileManager::IsValidAssetPrefab(const std::string& name)
{
    if (!*assetExistsCheck || AssetManager::AssetExists(GetPath(name)))
        return true;
    if (*assetExistsWarning)
        Log::Warning(fmt::format("Projectile Asset not found: {}", name));
    return false;
}

void ProjectileManager::LoadData(IDataFileProvider& provider)
{
    provider.RequestDataFile("ProjectileDefs.JSON", Bind([](const std::string& json) {
                                 SetProjectileDefs(ZubJson::ToRecords<ProjectileDef>(json, "ProjectileDefs.JSON"));
                             }));
}

void ProjectileManager::SetProjectileDefs(std::vector<ProjectileDef> defs)
{
    auto made = std::make_shared<Definitions>();
    made->all = std::move(defs);
    for (ProjectileDef& def : made->all) {
        // With two of the same ID, the first stays in the map. The second is still in the list,
        // but no lookup by ID finds it.
        made->byID.try_emplace(def.friendlyID, &def);
        def.base = nullptr;
        for (const auto asset : projectileAssets) {
            // Once cleared, the name counts as missing, and GetAsset takes that of the base.
            if (std::string& name = def.*asset; !name.empty() && name.find(':') == name.npos) {
                Log::Error(fmt::format("ProjectileDefs.JSON: {}: {} doesn't say what kind of asset it is", def.friendlyID, name));
                name.clear();
            }
        }
    }
    // This needs a second pass, as a base may stand further down in the file than what refers to
    // it.
    for (ProjectileDef& def : made->all) {
        const auto* base = def.baseID.empty() ? nullptr : made->byID.TryGet(def.baseID);
        if (!base)
            continue;
        // The links made so far lead round no circle, so this ends.
        const ProjectileDef* step = *base;
        // If A already has B as its base and B now names A, the walk goes from A to B and meets
        // def, so B stays without a base. One that names itself is met at the first step.
        while (step && step != &def)
            step = step->base;
        if (step)
            Log::Error(fmt::format("ProjectileDefs.JSON: {}: its base {} leads back to it", def.friendlyID, def.baseID));
        else
            def.base = *base;
    }
    // This releases the old set. Pointers that were taken from it are not to be used after this.
    definitions = std::move(made);
}

const ProjectileDef* ProjectileManager::GetProjectileDef(std::string_view id)
{
    const auto* def = id.empty() ? nullptr : (*definitions)->byID.TryGet(id);
    return def ? *def : nullptr;
}

const std::vector<ProjectileDef>& ProjectileManager::GetProjectileDefs()
{
    return (*definitions)->all;
}

std::vector<std::string> ProjectileManager::GetProjectileAssetList(const std::vector<std::string>& weaponIDs,
                                                                   const std::vector<std::string>& bulletSkinIDs)
{
    // This must come before AddAssets, because GetAsset reads both flags. Until the constants are
    // loaded, the flags keep the values they had.
    if (*MetaConstsManager::isLoaded) {
        assetExistsCheck = MetaConstsManager::metaConsts->projectileAssetExistsCheck;
        assetExistsWarning = MetaConstsManager::metaConsts->projectileAssetExistsWarning;
    }
    std::vector<std::string> projectiles;
    for (const std::string& id : weaponIDs)
        if (const auto* weapon = CardDefinitionManager::CardDefinition<WeaponCardDefinition>(id))
            AddNew(projectiles, weapon->projectileID);
    for (const std::string& id : bulletSkinIDs)
        AddNew(projectiles, GetBulletSkinProjectileIDFromFriendlyID(id));
    if (BuffManager::Instance()->HasBuffWithStat(BuffManager::EventExplosiveRoundHash))
        AddNew(projectiles, explosiveRound);
    std::vector<std::string> assets;
    for (const std::string& id : projectiles)
        if (const ProjectileDef* def = GetProjectileDef(id))
            AddAssets(assets, *def);
    return assets;
}

// The ID is taken by value, since a coroutine may outlive the caller's string. The definition is
// only used before the wait, so loading the file anew meanwhile does no harm here.
Task<> ProjectileManager::ForceLoadProjectileAssets(std::string projectileID)
{
    const ProjectileDef* def = GetProjectileDef(projectileID);
    if (!def)
        co_return;
    std::vector<std::string> assets;
    AddAssets(assets, *def);
    co_await GameAssetManager::Instance()->DeltaLoadFactoryAssets("ForceLoadProjectileAssets", GameAssetManager::assetContextGameSessionAll,
                                                                  true, assets);
}

Task<std::shared_ptr<AssetBlob>> ProjectileManager::LoadAndCreateBulletSkinAsync(std::vector<std::string> bulletSkinIDs)
{
    const auto blob = std::make_shared<AssetBlob>();
    for (const std::string& id : bulletSkinIDs) {
        const ProjectileDef* def = GetProjectileDef(GetBulletSkinProjectileIDFromFriendlyID(id));
        // A skin that changes nothing has the looks of the plain bullet, so that one is loaded in
        // its place.
        if (def && def->friendlyID == ownBullets)
            def = GetProjectileDef(baseProjectile);
        if (!def)
            continue;
        for (const std::string& asset : {def->bulletKillShot, def->hitEffectFinalKillshotParented})
            if (!asset.empty())
                blob->AddAsset(GetPath(asset));
    }
    co_await blob->LoadAndYield(true);
    co_return blob;
}

const SceneObject* ProjectileManager::GetPrefab(std::string_view assetName)
{
    // GetAsset gives an empty string where there is no effect. It ends here, without a question to
    // the asset manager.
    if (assetName.find(':') == assetName.npos)
        return nullptr;
    const auto factory =
        GameAssetManager::Instance()->GetAssetFactory(std::string(assetName), GameAssetManager::assetContextGameSessionAll);
    return factory ? factory->Prefab() : nullptr;
}

SceneObject* ProjectileManager::Instantiate(std::string_view assetName, Vector3 position, Quaternion rotation)
{
    return Instantiate(assetName, position, rotation, {});
}

// The function is only asked if the prefab has a pool and the pool gave nothing. If it returns
// true there is one more try, which can fail as well, so callers must still expect null.
SceneObject* ProjectileManager::Instantiate(std::string_view assetName, Vector3 position, Quaternion rotation,
                                            const std::function<bool(const SceneObject& prefab)>& makeRoom)
{
    const SceneObject* prefab = GetPrefab(assetName);
    if (!prefab)
        return nullptr;
    if (!prefab->GetComponent<PoolObject>())
        return &World::Instantiate(*prefab, position, rotation);
    SceneObject* instance = ObjectPoolManager::Instantiate(prefab, position, rotation);
    return !instance && makeRoom && makeRoom(*prefab) ? ObjectPoolManager::Instantiate(prefab, position, rotation) : instance;
}

SceneObject* ProjectileManager::InstantiateDisabled(std::string_view assetName)
{
    const SceneObject* prefab = GetPrefab(assetName);
    if (!prefab)
        return nullptr;
    return prefab->GetComponent<PoolObject>() ? ObjectPoolManager::InstantiateDisabled(prefab, {}, {})
                                              : &World::InstantiateInactive(*prefab);
}

SceneObject* ProjectileManager::CreateVFX(std::string_view name, Vector3 position, Quaternion rotation, bool worldSpace, Transform* parent)
{
    SceneObject* effect = Instantiate(name);
    if (!effect)
        return nullptr;
    // The parent is set before the place, as a local position counts from it. With an unturned,
    // unscaled parent at x = 10, a position of x = 1 ends up at 11 in the world, or at 1 with
    // worldSpace.
    Transform& transform = effect->GetTransform();
    if (parent)
        transform.SetParent(parent);
    else
        Zub::SceneManager::AddToPartition(*effect, PartitionID::VFX);
    if (worldSpace) {
        transform.SetPosition(position);
        transform.SetRotation(rotation);
    } else {
        transform.SetLocalPosition(position);
        transform.SetLocalRotation(rotation);
    }
    return effect;
}

#include "world/weapons/ProjectileManager.described.h"
