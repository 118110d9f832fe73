/*
 * Holds the table of loadouts and finds the one that serves a mission type by searching their
 * lists of types.
 */
#include "cards/loadouts/MissionLoadouts.h"

#include "cards/MissionWords.h"
#include "player/ProfileManager.h"

const DataTable<MissionLoadoutData> MissionLoadouts::loadoutData(ProfileManager::idBoot4, "Loadouts.JSON", &MissionLoadoutData::loadoutID);

// If several loadouts list the type, the first in the table wins. The result may point into the
// table.
std::string_view MissionLoadouts::MissionTypeToLoadoutID(std::string_view missionType)
{
    const auto loadout = std::ranges::find_if(loadoutData.GetAll(), [&](const MissionLoadoutData& each) {
        return std::ranges::find(each.missionTypes, missionType) != each.missionTypes.end();
    });
    return loadout == loadoutData.GetAll().end() ? MissionWords::unknownLoadoutID : std::string_view(loadout->loadoutID);
}

#include "cards/loadouts/MissionLoadouts.described.h"
