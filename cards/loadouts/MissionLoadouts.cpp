#include "cards/loadouts/MissionLoadouts.h"

#include "cards/MissionWords.h"
#include "data/DataFileProvider.h"
#include "data/ZubJson.h"

void MissionLoadouts::LoadData(IDataFileProvider& provider)
{
    provider.RequestDataFile2("Loadouts.JSON", Bind([](const std::string& json) {
                                  MissionLoadouts::loadoutData = ZubJson::ToRecords<MissionLoadoutData>(json, "Loadouts.JSON");
                              }));
}

const MissionLoadoutData* MissionLoadouts::GetLoadoutData(std::string_view loadoutID)
{
    const auto loadout = std::ranges::find(*loadoutData, loadoutID, &MissionLoadoutData::loadoutID);
    return loadout == loadoutData->end() ? nullptr : &*loadout;
}

std::string_view MissionLoadouts::MissionTypeToLoadoutID(std::string_view missionType)
{
    const auto loadout = std::ranges::find_if(*loadoutData, [&](const MissionLoadoutData& each) {
        return std::ranges::find(each.missionTypes, missionType) != each.missionTypes.end();
    });
    return loadout == loadoutData->end() ? MissionWords::unknownLoadoutID : std::string_view(loadout->loadoutID);
}

#include "cards/loadouts/MissionLoadouts.described.h"
