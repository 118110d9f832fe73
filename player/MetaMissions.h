// MetaMissions.h: what the server keeps of missions and the regions in which they lie.
#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "engine/Map.h"
#include "engine/Reflect.h"

/// The player's results in one stage of a mission.
struct MetaUserStageData {
    REFLECTED(MetaUserStageData)

    KEY("o") std::uint32_t objectives = 0; ///< one bit for each that was reached; the lowest is that of the first
    KEY("s") std::int32_t starts = 0;
    KEY("w") std::int32_t wins = 0;
    KEY("l") std::int32_t losses = 0;
    KEY("q") std::int32_t quits = 0;
    KEY("a") std::int32_t startsBeforeWin = 0; ///< the first win

    /// For the log.
    std::string ToString() const;
};

/// A region of the campaign, as the data file of regions has it. Each kind of mission names a set of missions.
struct MetaCampaignData {
    REFLECTED(MetaCampaignData)

    std::int32_t region = 0;
    std::string regionID;
    std::string uacEvent;
    std::string storyMissions;
    std::string pathMissions;
    std::string arenaMissions;
    std::string vehicleMissions;
    std::string challengeMissions;
    std::string rifleMissions;
    std::string automaticMissions;
    std::string pistolMissions;
    std::string shotgunMissions;
    std::string bossMissions;
    std::string zombieMissions;
    std::string alienMissions;
    std::string doboMissions;
    std::string robotMissions;
    std::string polarMissions;
    std::string cashMissions;
    std::string unlockCriteria;
    std::string unlockCriteria3;
    std::vector<std::string> missionOrder;
    std::vector<std::string> missionOrder2;
    std::vector<std::string> bossOrder;
    std::vector<std::string> bossOrder2;
    std::string pvpMission;
    std::string cardIcon;
    std::string cardIconSidePanel;
    std::vector<float> uiGPS;
    std::vector<float> cutsceneMapCoordinates;
    float arenaCashRewardMultiplier = 0;
    float arenaCashRewardMultiplier2 = 0;
    std::string unlockPurchaseID;
    std::string mapPrefabAsset;
};

/// The player's results in a set of missions.
struct MetaMissionStat {
    REFLECTED(MetaMissionStat)

    KEY("Hash") std::string hash;                                   ///< the id of the set
    KEY("StageData") Map<std::string, MetaUserStageData> stageData; ///< by the ids of the missions
};
