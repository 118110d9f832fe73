// MissionSelection.h: what the player has chosen on the map, as long as the program runs.
#pragma once

#include <string>

#include "engine/GlobalState.h"
#include "engine/Map.h"

class MissionSelection
{
public:
    /// For a region and a type of mission.
    struct TypeSetup {
        int lastPlayable = 0; ///< the place in its strand
        std::string setID, missionID;
    };

    static inline Global<std::string> regionID;
    static inline Global<std::string> rawMissionType; ///< empty until one is chosen

    /// "rifle", which then is chosen, if none was.
    static const std::string& MissionType();
    /// Of the region and the type that are chosen. Empty if nothing was chosen there yet.
    static TypeSetup GetSetup();
    /// The setup of the region and the type that are chosen, to be changed.
    static TypeSetup& ChangeSetup() { return (*setups)[*regionID][*rawMissionType]; }
    /// The place in the strand stays.
    static void ClearTypeSelection();

private:
    static inline Global<Map<std::string, Map<std::string, TypeSetup>>> setups; ///< by region and type
};
