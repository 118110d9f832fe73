/*
 * Reads and clears the setup for the chosen region and type; neither adds an entry for a pair that
 * has none.
 */
#include "missions/data/MissionSelection.h"

#include "cards/MissionWords.h"

const std::string& MissionSelection::MissionType()
{
    if (rawMissionType->empty())
        rawMissionType = std::string(MissionWords::rifleMissionType);
    return *rawMissionType;
}

MissionSelection::TypeSetup MissionSelection::GetSetup()
{
    const auto* types = setups->TryGet(*regionID);
    const TypeSetup* setup = types ? types->TryGet(*rawMissionType) : nullptr;
    return setup ? *setup : TypeSetup();
}

void MissionSelection::ClearTypeSelection()
{
    // The initialiser names lastPlayable alone, so both IDs become empty.
    if (auto* types = setups->TryGet(*regionID))
        if (TypeSetup* setup = types->TryGet(*rawMissionType))
            *setup = {.lastPlayable = setup->lastPlayable};
}
