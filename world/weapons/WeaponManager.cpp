#include "world/weapons/WeaponManager.h"

#include "cards/WeaponParts.h"
#include "cards/kinds/WeaponCardDefinition.h"
#include "cards/kinds/WeaponPartCardDefinition.h"
#include "content/AssetManager.h"
#include "data/BootFiles.h"
#include "data/DataFileProvider.h"
#include "data/ZubJson.h"
#include "engine/SceneObject.h"
#include "flow/FlowServices.h"
#include "player/ProfileManager.h"

namespace
{

const BootFiles files(ProfileManager::idBoot4, &WeaponManager::LoadData);

constexpr const char* prefabSetFile = "SniperPrefabSets.JSON";
constexpr const char* typeSettingsFile = "SniperWeaponTypeSettings.JSON";

struct EffectFolder {
    std::string_view path;
    std::vector<std::string_view> names;
};

const std::vector<EffectFolder>& GetMiscEffects()
{
    static const std::vector<EffectFolder> folders{
        {"ALN_Aliens/Base/Effects/AlienSpawn", {"AlienSpawnTimeline"}},
        {"ALN_Aliens/Base/Effects/AlienDissolve", {"AlienDissolveParticles"}},
        {"ROB_Robots/Base/Effects/RobotSpawn", {"SpawnShield"}},
        {"ROB_Robots/Base/Effects/HitEffectsRobot", {"RobotDissolveParticles"}},
        {"Base/Effects/Game/GenericExplosions/SuicideBomber", {"SuicideBomb"}},
        {"Base/Effects/Game/GenericExplosions/BoomerZombie", {"PF_BoomerZombieExplode"}},
        {"Base/Effects/Game/ZombieDissolve", {"ZombieDissolveParticles"}},
        {"Base/Effects/Game/LaserSights", {"PF_PVP_PerkLaserSight"}},
        {"Base/Effects/Game/PVPGlint", {"PF_PVP_Glint"}},
        {"Base/Effects/Game/Surface hit effects/Blood Hit Effects",
         {"Hit_Effect_Enemy_Alien_Slime_Death", "Hit_Effect_Enemy_Green_Slime_Death", "Hit_Effect_Enemy_Blue_Slime_Death",
          "Hit_Effect_Enemy_Pink_Slime_Death", "Hit_Effect_Enemy_Yellow_Slime_Death", "Hit_Effect_Enemy_Purple_Slime_Death",
          "Hit_Effect_Enemy_Orange_Slime_Death", "Hit_Effect_Enemy_Ice_Attached_Death", "Hit_Effect_Enemy_Oil_attached_Death",
          "Hit_Effect_Enemy_Hologram_attached_Death", "HIT_Effect_Enemy_DeathShocks", "Hit_Effect_Enemy_Zap_Attached_Death",
          "Hit_Effect_Enemy_Gravity_Attached_Death", "Hit_Effect_Enemy_Ash_Attached_Death"}},
        {"Base/Effects/Game/EnemyTransform", {"PF_TransformToAlienSpotEffect"}},
        {"Base/Projectiles/Prefabs", {"PF_PRJ_TwinBossMissileGroundSpawn", "PF_PRJ_TwinBossGroundSpawn"}},
        {"BUG_BugEvent/Base/Effects/GruskSpawn", {"PF_Grusk_Decal", "PF_Grusk_Spawn", "PF_Grusk_Dissappear"}},
    };
    return folders;
}

using EffectMap = Map<std::string, std::shared_ptr<AssetRef>>;

Global<std::vector<WeaponPrefabSet>> prefabSets;
Global<Map<std::string, std::shared_ptr<const WeaponTypeSettings>>> weaponTypeSettingsMap;
Global<EffectMap> weaponHitEffects; ///< each has one reference
const HookFiller loadEffects(FlowServices::loadMiscWeapons, &WeaponManager::LoadMiscWeaponsAsync);

} // namespace

std::vector<std::string> WeaponPrefabSet::GetPrefabPaths() const
{
    std::vector<std::string> paths;
    for (const std::string& path : {prefab, scopeOverlayPrefab, crosshairsOverlayPrefab})
        if (!path.empty())
            paths.push_back(path);
    return paths;
}

void WeaponManager::LoadData(IDataFileProvider& provider)
{
    provider.RequestDataFile2(prefabSetFile, Bind([](const std::string& json) {
                                  SetPrefabSets(ZubJson::ToRequiredRecords<WeaponPrefabSet>(json, prefabSetFile));
                              }));
    provider.RequestDataFile2(typeSettingsFile, Bind([](const std::string& json) {
                                  SetWeaponTypeSettings(ZubJson::ToRecords<WeaponTypeSettings>(json, typeSettingsFile));
                              }));
}

void WeaponManager::SetPrefabSets(std::vector<WeaponPrefabSet> sets)
{
    for (std::size_t i = 1; i < sets.size(); ++i)
        if (sets[i].friendlyID.empty())
            sets[i].friendlyID = sets[i - 1].friendlyID;
    prefabSets = std::move(sets);
}

void WeaponManager::SetWeaponTypeSettings(std::vector<WeaponTypeSettings> settings)
{
    weaponTypeSettingsMap->clear();
    for (WeaponTypeSettings& record : settings) {
        const std::string id = record.friendlyID;
        (*weaponTypeSettingsMap)[id] = std::make_shared<const WeaponTypeSettings>(std::move(record));
    }
}

std::vector<const WeaponPrefabSet*> WeaponManager::GetPrefabSets(const WeaponPartCardDefinition& part)
{
    std::vector<const WeaponPrefabSet*> found;
    for (const WeaponPrefabSet& set : *prefabSets)
        if (!set.friendlyID.empty() && set.friendlyID == part.prefabSet)
            found.push_back(&set);
    return found;
}

const WeaponPrefabSet* WeaponManager::GetPrefabSet(const WeaponPartCardDefinition& part, std::int64_t partLevel)
{
    const auto sets = GetPrefabSets(part);
    const auto found = std::ranges::find(sets, partLevel, &WeaponPrefabSet::level);
    return found == sets.end() ? nullptr : *found;
}

const WeaponPrefabSet* WeaponManager::GetWeaponPartPrefabSet(const WeaponCardDefinition& baseDef, std::string_view partType,
                                                             bool fallbackAllowed)
{
    if (!fallbackAllowed && !ProfileManager::Instance()->HasCard(baseDef.friendlyID))
        return nullptr;
    const OwnedWeaponPart part = GetWeaponPartCard(baseDef.friendlyID, partType);
    return part.basePart ? GetPrefabSet(*part.basePart, part.level) : nullptr;
}

std::shared_ptr<const WeaponTypeSettings> WeaponManager::GetWeaponTypeSettings(std::string_view settingsID)
{
    const auto* settings = settingsID.empty() ? nullptr : weaponTypeSettingsMap->TryGet(settingsID);
    return settings ? *settings : nullptr;
}

Task<> WeaponManager::LoadMiscWeaponsAsync()
{
    EffectMap loaded;
    for (const EffectFolder& folder : GetMiscEffects()) {
        for (const std::string_view name : folder.names) {
            const std::string path = fmt::format("Assets/Content/{}/{}.prefab", folder.path, name);
            if (!AssetManager::AssetExists(path))
                continue;
            const std::shared_ptr<AssetRef> asset = AssetManager::LoadAsset(path, true);
            co_await asset;
            if (asset->GetAsset<SceneObject>())
                loaded[std::string(name)] = asset;
            else
                asset->UnloadAsset();
        }
    }
    std::swap(*weaponHitEffects, loaded);
    for (const auto& [name, asset] : loaded)
        asset->UnloadAsset();
}

const SceneObject* WeaponManager::GetWeaponHitEffectPrefab(std::string_view weaponName)
{
    const auto find = [](std::string_view name) {
        const auto* asset = weaponHitEffects->TryGet(name);
        return asset ? (*asset)->GetAsset<SceneObject>() : nullptr;
    };
    const std::size_t slash = weaponName.rfind('/');
    if (const SceneObject* prefab = find(weaponName); prefab || slash == weaponName.npos)
        return prefab;
    const std::string_view file = weaponName.substr(slash + 1);
    const SceneObject* prefab = find(file);
    return prefab ? prefab : find(file.substr(0, file.find('.')));
}

#include "world/weapons/WeaponManager.described.h"
