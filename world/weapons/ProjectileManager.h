// ProjectileManager.h: the kinds of bullets that there are, and the objects of their effects.
//
//     if (const ProjectileDef* grenade = ProjectileManager::GetProjectileDef(weapon->projectileID))
//         ProjectileManager::Instantiate(grenade->GetAsset(&ProjectileDef::bullet), position, rotation);
#pragma once

#include <functional>
#include <memory>
#include <string_view>
#include <vector>

#include "engine/GlobalState.h"
#include "engine/Math.h"
#include "engine/Task.h"
#include "world/weapons/ProjectileInfo.h"

class AssetBlob;
class IDataFileProvider;
class SceneObject;
class Transform;

struct ProjectileDef : ProjectileTraits {
    REFLECTED(ProjectileDef)

    std::string friendlyID;
    std::string baseID; ///< of the one whose effects and numbers count where this has none

    /// Null if it has none.
    const ProjectileDef* BaseDefinition() const { return base; }
    /// Its own, or that of the nearest base that has one; empty if none has. What no content pack has is passed over if the server wants
    /// that to be checked.
    const std::string& GetAsset(std::string ProjectileTraits::* asset) const;

private:
    friend class ProjectileManager;

    TRANSIENT const ProjectileDef* base = nullptr; ///< never leads back here
};

class ProjectileManager
{
public:
    static constexpr std::string_view ownBullets = "projectileNone"; ///< the skin of bullets that changes nothing
    static constexpr std::string_view baseProjectile = "projectileBase";
    static constexpr std::string_view explosiveRound = "projectileExplosiveRound"; ///< that a buff can grant

    /// Requests the file. What it has takes the place of what was there.
    static void LoadData(IDataFileProvider& provider);
    static void SetProjectileDefs(std::vector<ProjectileDef> defs);

    /// Null if there is none. Valid until the file is loaded again.
    static const ProjectileDef* GetProjectileDef(std::string_view id);
    /// In the order of the file.
    static const std::vector<ProjectileDef>& GetProjectileDefs();

    // ---- What must be loaded

    /// The keys of all that these weapons and skins of bullets can show in a mission, each once.
    static std::vector<std::string> GetProjectileAssetList(const std::vector<std::string>& weaponIDs,
                                                           const std::vector<std::string>& bulletSkinIDs);
    /// Loads all that one kind of bullet shows, in addition to what the mission has loaded.
    static Task<> ForceLoadProjectileAssets(std::string projectileID);
    /// What menus show of such skins, as long as the caller has it.
    static Task<std::shared_ptr<AssetBlob>> LoadAndCreateBulletSkinAsync(std::vector<std::string> bulletSkinIDs);

    // ---- Objects of what the mission has loaded, by their keys. Those that have a pool come from there. Null if it isn't loaded, or if
    // all are out.

    static const SceneObject* GetPrefab(std::string_view assetName);
    static SceneObject* Instantiate(std::string_view assetName, Vector3 position = {}, Quaternion rotation = {});
    /// If all are out, the function may make room. It returns whether it has.
    static SceneObject* Instantiate(std::string_view assetName, Vector3 position, Quaternion rotation,
                                    const std::function<bool(const SceneObject& prefab)>& makeRoom);
    /// The caller activates it.
    static SceneObject* InstantiateDisabled(std::string_view assetName);
    /// Below the parent, or among the effects of the scene if that is null. With worldSpace the place doesn't count from the parent.
    static SceneObject* CreateVFX(std::string_view name, Vector3 position, Quaternion rotation, bool worldSpace, Transform* parent);

private:
    struct Definitions;

    static Global<std::shared_ptr<const Definitions>> definitions;
    static inline Global<bool> assetExistsCheck; ///< these two as the server wants it
    static inline Global<bool> assetExistsWarning;

    friend struct ProjectileDef;
    static bool IsValidAssetPrefab(const std::string& name);
};
