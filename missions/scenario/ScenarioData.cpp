/*
 * Reads a scenario from JSON, tells which assets its records need and prepares those records for a
 * mission. Read builds the data and restores the rule that its lists hold no nulls, on which the
 * loops below rely. The asset queries all start from one filtered list of spawn points, and
 * GetSpawnPointEnemyAssets joins their answers into a single list without repeats. ConditionForPVE
 * writes looks, weapons and variants into the records and into the shared EnemyManager, so it has
 * to run before assets are asked for.
 */
#include "missions/scenario/ScenarioData.h"

#include <algorithm>
#include <ranges>

#include "cards/CardDefinitionManager.h"
#include "cards/kinds/SquadCardDefinition.h"
#include "cards/loadouts/EquippedSkins.h"
#include "cards/loadouts/FigureLook.h"
#include "core/Collections.h"
#include "engine/Json.h"
#include "engine/Log.h"
#include "flow/sessions/GameSession.h"
#include "flow/sessions/GameSessionController.h"
#include "flow/sessions/SessionMission.h"
#include "levelscript/markers/SMk_Cover.h"
#include "levelscript/markers/SMk_Interact.h"
#include "levelscript/markers/SMk_Message.h"
#include "levelscript/markers/SMk_Spawn.h"
#include "levelscript/markers/WayPointPath.h"
#include "missions/scenario/ScenarioManager.h"
#include "missions/scenario/ScenarioUIData.h"
#include "world/characters/CharacterSkinFactory.h"
#include "world/characters/EnemyManager.h"
#include "world/weapons/ProjectileManager.h"

namespace
{

bool HasFlag(std::uint32_t flags, std::uint32_t flag)
{
    return GameSession::CanLoadAssets(flags, flag);
}

/// Of the mission for which something is loaded, or else of the one that is played.
std::string GetMissionType()
{
    // A session that is still loading goes before the active one, since during a change of
    // missions both may exist. With neither, the type is empty.
    const auto loading = GameSessionController::LoadingSession();
    const auto session = loading ? loading : GameSessionController::ActiveSession();
    if (!session)
        return {};
    // The played instance counts first, and the reference instance only stands in while there is
    // none.
    const auto& mission = session->MissionInstance() ? session->MissionInstance() : session->ReferenceMissionInstance();
    return mission ? mission->MissionType() : "";
}

} // namespace

ScenarioData::ScenarioData() : scenarioUIData(std::make_shared<const ScenarioUIData>()) {}

// Parses, strips null entries and completes the UI data, in that order. Faults in single records
// are gathered and logged, and the rest of the scenario is kept.
std::shared_ptr<ScenarioData> ScenarioData::Read(std::string_view json, std::string file)
{
    auto data = std::make_shared<ScenarioData>();
    JsonFaults faults;
    ReadJson(json, *reflect::TypeOf<ScenarioData>(), data.get(), {.file = file, .faults = &faults});
    for (const std::string& record : faults.leftOut)
        Log::Warning(fmt::format("{}: a record is left out: {}", file, record));

    // Each list named below loses its null entries here, because later code dereferences every
    // record without a check. A new list of records has to be added to the call as well.
    const auto dropEmpty = [](auto&... lists) { (std::erase(lists, nullptr), ...); };
    dropEmpty(data->playerMarkups, data->coverpoints, data->paths, data->spawnPoints, data->messages, data->interacts, data->emptyMarkUps,
              data->spawnControllers, data->dressings);
    // Waypoints are nested one level deeper, so they need a pass of their own. It comes after the
    // paths have been stripped, as a null path would be dereferenced here.
    for (const auto& path : data->paths)
        dropEmpty(path->waypointList);

    // The UI data is held as const, so it is copied, completed and put back as a new object. If
    // the JSON has set it to null, a default one takes its place, which keeps the member from
    // being null.
    auto uiData = data->scenarioUIData ? *data->scenarioUIData : ScenarioUIData();
    uiData.Complete();
    data->scenarioUIData = std::make_shared<const ScenarioUIData>(std::move(uiData));
    return data;
}

// ---- What it needs

std::string ScenarioData::NavMeshFileName() const
{
    // "desert" becomes "desert.bytes", while "desert.bytes" and an empty name stay as they are.
    // The ending is looked for anywhere in the name, not just at its end.
    return navmesh.empty() || navmesh.find(".bytes") != navmesh.npos ? navmesh : navmesh + ".bytes";
}

// Chooses by flags. The UI flag is tested first and so wins if both apply: then only the spawn
// points listed in the UI data come back. With neither flag the list is empty.
std::vector<std::shared_ptr<SMk_Spawn>> ScenarioData::GetFilteredSpawnPoints(std::uint32_t includeAssets) const
{
    if (HasFlag(includeAssets, GameSession::includeUIScenarioAssetsOnly)) {
        std::vector<std::shared_ptr<SMk_Spawn>> shown;
        std::ranges::copy_if(spawnPoints, std::back_inserter(shown), [this](const auto& spawn) {
            return std::ranges::find(scenarioUIData->spawnIDs, spawn->markupID) != scenarioUIData->spawnIDs.end();
        });
        return shown;
    }
    return HasFlag(includeAssets, GameSession::includeAllScenarioAssets) ? spawnPoints : std::vector<std::shared_ptr<SMk_Spawn>>();
}

// Players are appended whatever the flags say. The queries for weapons, equipment and bullet skins
// therefore count them even if no other spawn point passes the filter.
std::vector<std::shared_ptr<SMk_Spawn>> ScenarioData::GetSpawnPointsWithPlayers(std::uint32_t includeAssets) const
{
    auto all = GetFilteredSpawnPoints(includeAssets);
    all.insert(all.end(), playerMarkups.begin(), playerMarkups.end());
    return all;
}

std::vector<std::string> ScenarioData::GetSpawnPointEnemyIDs(std::uint32_t includeAssets) const
{
    std::vector<std::string> ids;
    for (const auto& spawn : GetFilteredSpawnPoints(includeAssets))
        AddUnique(ids, spawn->GetEnemyIDs());
    // Unlike the queries for weapons and equipment, this one takes players only if the flags ask
    // for them, so it can't start from GetSpawnPointsWithPlayers.
    if (HasFlag(includeAssets, GameSession::includePlayerAssets))
        for (const auto& player : playerMarkups)
            AddUnique(ids, player->enemyIDs);
    return ids;
}

// Keys without a weapon ID are passed over here. They may still carry an asset key, which
// GetSpawnPointEnemyAssets picks up by itself.
std::vector<std::string> ScenarioData::GetSpawnPointWeaponIDs(std::uint32_t includeAssets) const
{
    std::vector<std::string> ids;
    for (const auto& spawn : GetSpawnPointsWithPlayers(includeAssets))
        for (const SMk_Spawn::WeaponIDKey& weapon : spawn->GetWeaponIDKeys())
            if (!weapon.weaponID.empty())
                AddUnique(ids, weapon.weaponID);
    return ids;
}

std::vector<std::string> ScenarioData::GetSpawnPointEquipmentIDs(std::uint32_t includeAssets) const
{
    std::vector<std::string> ids;
    for (const auto& spawn : GetSpawnPointsWithPlayers(includeAssets))
        AddUnique(ids, spawn->GetEnemyEquipmentList());
    return ids;
}

std::vector<std::string> ScenarioData::GetSpawnPointBulletSkinIDs(std::uint32_t includeAssets) const
{
    std::vector<std::string> ids;
    for (const auto& spawn : GetSpawnPointsWithPlayers(includeAssets))
        AddUnique(ids, spawn->GetAIOverrideBulletSkinList());
    return ids;
}

// Splits the list at its commas and trims each part: " torch, shield,,torch" gives "torch" and
// "shield".
std::vector<std::string> ScenarioData::GetScenarioEquipmentIDs() const
{
    std::vector<std::string> ids;
    for (const auto part : std::views::split(std::string_view(eqpList), ',')) {
        const std::string_view id(part.begin(), part.end());
        // A blank part has no first character to find and is dropped. For " torch" the first is at
        // 1 and the last at 5, so 5 + 1 - 1 = 5 characters are taken from 1 on.
        const std::size_t begin = id.find_first_not_of(" \t\r\n");
        if (begin != id.npos)
            AddUnique(ids, std::string(id.substr(begin, id.find_last_not_of(" \t\r\n") + 1 - begin)));
    }
    return ids;
}

// Gathers in steps: figures, weapon models, projectiles, then equipment. Each step adds only what
// isn't in the list yet, so an asset that several of them need is named once.
std::vector<std::string> ScenarioData::GetSpawnPointEnemyAssets(std::uint32_t includeAssets, int maxAssetsPerEnemy,
                                                                const std::string& variantKey) const
{
    auto& enemies = *EnemyManager::Instance();
    std::vector<std::string> assets;
    const auto addEnemies = [&](const std::vector<std::string>& ids) {
        for (const std::string& id : ids)
            AddUnique(assets, enemies.AllEnemyAssets(id, maxAssetsPerEnemy, variantKey));
    };

    std::vector<std::string> enemyIDs = GetSpawnPointEnemyIDs(includeAssets);
    // These are figures of the player that no spawn point has to name. ConditionForPVE gives each
    // of them its skin parts.
    if (HasFlag(includeAssets, GameSession::includePlayerAssets))
        AddUnique(enemyIDs, {"playerUI", "playerFull", "playerArmsFull", "playerEditor"});
    addEnemies(enemyIDs);

    for (const auto& spawn : GetSpawnPointsWithPlayers(includeAssets))
        for (const SMk_Spawn::WeaponIDKey& weapon : spawn->GetWeaponIDKeys())
            if (!weapon.assetKey.empty())
                AddUnique(assets, weapon.assetKey);
    // Projectiles depend on the weapon and on the bullet skin, so both lists are handed over
    // together.
    AddUnique(assets,
              ProjectileManager::GetProjectileAssetList(GetSpawnPointWeaponIDs(includeAssets), GetSpawnPointBulletSkinIDs(includeAssets)));

    // Equipment is looked up through the EnemyManager just as figures are, with the same limit and
    // variant.
    addEnemies(GetSpawnPointEquipmentIDs(includeAssets));
    // The equipment of the scenario itself is added whatever the flags are.
    addEnemies(GetScenarioEquipmentIDs());
    return assets;
}

// Copies without removing repeats, since WarmUpObjectPools counts them. The enemy IDs themselves
// are unique, so two IDs that share an asset name it twice, but two spawn points with the same ID
// don't.
std::vector<std::string> ScenarioData::GetSpawnPointCharacterAssetsForPooling(int maxAssetsPerEnemy, const std::string& variantKey) const
{
    std::vector<std::string> assets;
    for (const std::string& id : GetSpawnPointEnemyIDs(GameSession::includeAllScenarioAssets))
        std::ranges::copy(EnemyManager::Instance()->AllEnemyAssets(id, maxAssetsPerEnemy, variantKey), std::back_inserter(assets));
    return assets;
}

std::vector<std::string> ScenarioData::EnumerateDressingAssets() const
{
    // If there is no folder for the key, GetDressingAsset answers with an empty string for every
    // dressing and the result is empty.
    const std::string_view folder = ScenarioManager::RegionDressingPath(activeDressingKey);
    std::vector<std::string> assets;
    for (const auto& dressing : dressings)
        if (const std::string asset = GetDressingAsset(folder, *dressing); !asset.empty())
            AddUnique(assets, asset);
    return assets;
}

std::string ScenarioData::GetDressingAsset(std::string_view folder, const SMk_Dressing& dressing)
{
    // Folder "Sets/Snow" and reference "Tent" give "PF:Sets/Snow/Tent.prefab".
    return folder.empty() || dressing.prefabReference.empty() ? "" : fmt::format("PF:{}/{}.prefab", folder, dressing.prefabReference);
}

// ---- Its spawn points

void ScenarioData::InvalidateAllPlayerSpawners()
{
    for (const auto& player : playerMarkups)
        player->enabled = false;
}

// Numbers follow the order of the list and replace those that were there. Afterwards
// GetPlayerSpawner(0) finds the first player in the list.
void ScenarioData::EnumerateAllPlayerSpawners()
{
    int count = 0;
    for (const auto& player : playerMarkups)
        player->markupPointID = count++;
}

// Compares the stored number, not the place in the list. If two players have the same number, the
// first one is returned.
std::shared_ptr<SMk_Player> ScenarioData::GetPlayerSpawner(int pointID) const
{
    const auto found = std::ranges::find(playerMarkups, pointID, [](const auto& player) { return player->markupPointID; });
    return found == playerMarkups.end() ? nullptr : *found;
}

// Teams are counted first and compared afterwards, each with the one before. With 2 spawners for
// one team and 3 for the next, the mismatch is logged and 3 is returned. Without players it's 0.
int ScenarioData::CountTeamSpawners() const
{
    Map<int, int> counts;
    for (const auto& player : playerMarkups)
        ++counts[player->teamID];
    int last = 0;
    for (const auto& [team, count] : counts) {
        // A counted team has at least one spawner, so 0 can only mean that no team came before.
        if (last != 0 && count != last)
            Log::Error("Mismatch in team spawner counts!");
        last = count;
    }
    return last;
}

std::vector<std::shared_ptr<SMk_Spawn>> ScenarioData::GetBuddySpawns() const
{
    std::vector<std::shared_ptr<SMk_Spawn>> buddies;
    std::ranges::copy_if(spawnPoints, std::back_inserter(buddies), [](const auto& spawn) { return spawn->IsBuddy(); });
    return buddies;
}

// Matches any part of the name, and an empty ID matches all. Repeated names are kept if only spawn
// points are asked for, but are merged as soon as players are included.
std::vector<std::string> ScenarioData::SpawnNamesByPartialID(std::string_view id, bool includePlayer) const
{
    std::vector<std::string> names;
    for (const auto& spawn : spawnPoints)
        if (spawn->markupID.find(id) != std::string::npos)
            names.push_back(spawn->markupID);
    if (!includePlayer)
        return names;
    std::vector<std::string> all;
    AddUnique(all, names);
    for (const auto& player : playerMarkups)
        if (player->markupID.find(id) != std::string::npos)
            AddUnique(all, player->markupID);
    return all;
}

// Spawn points are searched first, so one of them hides a player with the same ID. A player is
// returned only if the caller wants players.
std::shared_ptr<SMk_Spawn> ScenarioData::FindSpawnByMarkupID(std::string_view id, bool includePlayer) const
{
    const auto hasID = [id](const auto& spawn) { return spawn->markupID == id; };
    if (const auto spawn = std::ranges::find_if(spawnPoints, hasID); spawn != spawnPoints.end())
        return *spawn;
    const auto player = std::ranges::find_if(playerMarkups, hasID);
    return includePlayer && player != playerMarkups.end() ? *player : nullptr;
}

// ---- Preparing it for a mission

void ScenarioData::ConditionForPVE(const std::string& missionType, const std::string& variantKey)
{
    // All are switched off first, so that just the spawner with number 0 is enabled in the end.
    // The records are changed in place, which is why ScenarioInstance calls this on its own copy
    // and not on the cached scenario.
    InvalidateAllPlayerSpawners();
    if (const auto player = GetPlayerSpawner(0)) {
        // The skin goes by the mission of the current session, not by the parameter. Without a
        // skin no behaviour is added.
        if (const std::string bulletSkin = GetEquippedBulletSkinCardFID(GetMissionType()); !bulletSkin.empty())
            player->AddBehaviour("brain:bulletSkinID=" + bulletSkin);
        player->Bind({"playerArmsFull"}, {});
        player->variantKey = variantKey;
        player->enabled = true;
    }

    auto& enemies = *EnemyManager::Instance();
    // Three figures share these parts, but "playerEditor" takes them under another prefix. The
    // arms need a list of their own, with first-person parts and crowns.
    const auto bodyParts = GetGearSkinPartsList(missionType, {});
    enemies.SetEnemySkinParts("playerEditor", "SE:", bodyParts);
    for (const char* figure : {"playerUI", "playerFull"})
        enemies.SetEnemySkinParts(figure, CharacterSkinFactory::keyPrefix, bodyParts);
    enemies.SetEnemySkinParts("playerArmsFull", CharacterSkinFactory::keyPrefix,
                              GetGearSkinPartsList(missionType, {.includeFP = true, .showCrowns = true}));

    // The look has its parts by slot, while the EnemyManager takes a plain list, so the slots are
    // dropped.
    const FigureLook partnerLook = GetGearSkinPartsMap(missionType, {.partner = true});
    std::vector<std::string> partnerParts;
    for (const auto& [slot, part] : partnerLook.skinParts)
        partnerParts.push_back(part);
    enemies.SetEnemySkinParts("partnerFull", CharacterSkinFactory::keyPrefix, partnerParts);
    std::shared_ptr<const SquadCardDefinition> partner;
    // The pointer shares ownership of the whole catalogue while pointing at one card in it. The
    // card thus stays valid for as long as somebody holds the partner.
    if (partnerLook.member)
        partner = {CardDefinitionManager::KeepCatalogue(), partnerLook.member};
    // Set even if there is no partner, so that the one of an earlier mission doesn't remain.
    if (ScenarioManager* manager = ScenarioManager::Instance())
        manager->partnerSquadDef = partner;

    for (const auto& spawn : spawnPoints) {
        spawn->ApplyDeckAISupplements();
        spawn->variantKey = variantKey;
    }
    // Buddies come after the loop over all spawn points, so the partner's values are written last.
    // A weapon "rifle" gives the prefix "brain:weaponID=rifle", and a partner without a weapon
    // clears the prefix.
    if (partner)
        for (const auto& buddy : GetBuddySpawns()) {
            buddy->aiOverridePrefix = partner->weapon.empty() ? "" : "brain:weaponID=" + partner->weapon;
            buddy->buddyID = partner;
        }
}

#include "missions/scenario/ScenarioData.described.h"
