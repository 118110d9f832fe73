// MissionLoadouts.h: what players take along to missions. Each loadout serves several types of mission.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "data/DataTable.h"

/// The player has a card for each kind of thing that the loadout has places for. What he has chosen is attached to it.
struct MissionLoadoutData {
    REFLECTED(MissionLoadoutData)

    std::string loadoutID;
    std::vector<std::string> missionTypes;
    std::string equipWepName;   ///< the friendly ids of these cards: the one for weapons has a place for each type of them,
    std::string equipCrewName;  ///< for the squad: first the player's own figure, then his partner,
    std::string equipPerkName;  ///< for perks in their slots,
    std::string equipBSkinName; ///< and for bullets
};

class MissionLoadouts
{
public:
    static const DataTable<MissionLoadoutData> loadoutData;

    /// Null if there is none.
    static const MissionLoadoutData* GetLoadoutData(std::string_view loadoutID) { return loadoutData.Find(loadoutID); }
    /// MissionWords::unknownLoadoutID for a type that no loadout serves.
    static std::string_view MissionTypeToLoadoutID(std::string_view missionType);
};
