// ScenarioData.h: what stands in a level while it's played, as the file of its scenario has it.
#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/Reflect.h"

class SMk_Cover;
class SMk_Dressing;
class SMk_Empty;
class SMk_Interact;
class SMk_Message;
class SMk_Player;
class SMk_Spawn;
class SMk_SpawnController;
class WayPointPath;
struct ScenarioUIData;

/// Whoever holds a record shares it with the scenario, and none is null. CopyObj gives a scenario with records of its own. Asset flags are
/// those of GameSession.
struct ScenarioData {
    REFLECTED(ScenarioData)

    ScenarioData();

    /// A bad record costs only itself. Throws a JsonError if the text is no scenario at all. The file is named in the log.
    static std::shared_ptr<ScenarioData> Read(std::string_view json, std::string file);

    // ---- What it needs

    /// With its ending, or empty.
    std::string NavMeshFileName() const;
    /// Each once, like all that follow.
    std::vector<std::string> GetSpawnPointEnemyIDs(std::uint32_t includeAssets) const;
    std::vector<std::string> GetSpawnPointWeaponIDs(std::uint32_t includeAssets) const;
    std::vector<std::string> GetSpawnPointEquipmentIDs(std::uint32_t includeAssets) const;
    std::vector<std::string> GetSpawnPointBulletSkinIDs(std::uint32_t includeAssets) const;
    std::vector<std::string> GetScenarioEquipmentIDs() const;
    /// Of figures, weapons, shots and equipment. No limit of looks for an enemy if it's 0.
    std::vector<std::string> GetSpawnPointEnemyAssets(std::uint32_t includeAssets, int maxAssetsPerEnemy,
                                                      const std::string& variantKey) const;
    /// An asset comes as often as enemies look like that.
    std::vector<std::string> GetSpawnPointCharacterAssetsForPooling(int maxAssetsPerEnemy, const std::string& variantKey) const;
    std::vector<std::string> EnumerateDressingAssets() const;
    /// The key of what it is copied from. Empty if the folder is, see ScenarioManager::RegionDressingPath, or the dressing's reference.
    static std::string GetDressingAsset(std::string_view folder, const SMk_Dressing& dressing);

    // ---- Its spawn points. Null if there is none.

    void InvalidateAllPlayerSpawners();
    /// Counts them from 0.
    void EnumerateAllPlayerSpawners();
    std::shared_ptr<SMk_Player> GetPlayerSpawner(int pointID) const;
    /// How many a team has, as all must have the same number.
    int CountTeamSpawners() const;
    std::vector<std::shared_ptr<SMk_Spawn>> GetBuddySpawns() const;
    std::vector<std::string> SpawnNamesByPartialID(std::string_view id, bool includePlayer) const;
    std::shared_ptr<SMk_Spawn> FindSpawnByMarkupID(std::string_view id, bool includePlayer) const;

    /// Prepares it for a mission, before its assets are loaded: the player's looks and weapon, his partner, the enemies' clothes.
    void ConditionForPVE(const std::string& missionType, const std::string& variantKey);

    std::string scenarioID; ///< the name of its file, too
    std::string desc;
    std::string groupNames;                   ///< of groups of messages, each in a line. Their numbers count from 0
    std::string enableSets;                   ///< sections and objects that show: "Tents,!Market" hides the market
    bool prioritiseSuccessEvaluation = false; ///< who has won and lost at the same moment has won
    std::string navmesh;                      ///< the file that tells where one can walk, or empty
    std::string cutsceneContainer;            ///< the object with the films
    std::string cutsceneContainerReplay;      ///< the same when it's played again. "SKIP" for the same films, skipped
    int completeLevelMessageCount = 1;        ///< how many objectives its script has to report
    std::string tsIcon;
    std::string tsKeyWords;
    std::vector<std::shared_ptr<SMk_Player>> playerMarkups;
    std::vector<std::shared_ptr<SMk_Cover>> coverpoints;
    std::vector<std::shared_ptr<WayPointPath>> paths;
    std::vector<std::shared_ptr<SMk_Spawn>> spawnPoints; ///< without those of players
    std::vector<std::shared_ptr<SMk_Message>> messages;
    std::vector<std::shared_ptr<SMk_Interact>> interacts;
    std::vector<std::shared_ptr<SMk_Empty>> emptyMarkUps;
    std::vector<std::shared_ptr<SMk_SpawnController>> spawnControllers;
    std::string activeDressingKey; ///< the theme of its dressings, see ScenarioManager::RegionDressingPath
    std::vector<std::shared_ptr<SMk_Dressing>> dressings;
    std::shared_ptr<const ScenarioUIData> scenarioUIData; ///< never null
    float alertTimer = 0;                                 ///< how long the player may remain unnoticed, in seconds
    std::string eqpList;                                  ///< ids of more equipment, such as "torch,shield"
    int debugOption = -1;                                 ///< which version the scripts of waypoints choose; below 0 it's the first

private:
    std::vector<std::shared_ptr<SMk_Spawn>> GetFilteredSpawnPoints(std::uint32_t includeAssets) const;
    /// And those of players.
    std::vector<std::shared_ptr<SMk_Spawn>> GetSpawnPointsWithPlayers(std::uint32_t includeAssets) const;
};
