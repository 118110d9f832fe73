/*
 * Brings the player to the lobby in steps that can each stop him: his weapons are fetched, then
 * checked, then the scheduled match is selected, and only then does the screen change.
 * SelectScheduledMatch makes sure that the match has its mission data before PVPManager selects
 * it. GetMatchDemands reads that selection later, and CheckMatchWeapon tests the weapon
 * separately.
 */
#include "frontend/pvp/VisitLobby.h"

#include "cards/MissionWords.h"
#include "cards/buffs/BuffManager.h"
#include "cards/loadouts/EquippedWeapons.h"
#include "engine/World.h"
#include "frontend/map/MissionRoad.h"
#include "missions/ArmoryRequest.h"
#include "missions/data/MetaMissionData.h"
#include "missions/data/MissionManager.h"
#include "missions/schedule/PVPMatchDefinition.h"
#include "pvp/PVPManager.h"
#include "server/RequestHandle.h"
#include "ui/framework/lookup/UIHelper.h"
#include "ui/shell/dialogs/ModalDialog_GenericConfirmation.h"
#include "ui/shell/links/LinkTarget.h"
#include "world/weapons/WeaponSpecTests.h"

Task<bool> SelectScheduledMatch()
{
    PVPManager& matches = *PVPManager::Instance();
    const auto match = matches.ScheduledMatch1v1();
    // Loads only if the match lacks its data. The wait shows for this block alone and is over
    // before a dialog can come.
    if (match && !match->MissionData()) {
        const UIHelper::ServerWaitScope wait(1);
        co_await Replied(MissionManager::Instance()->LoadRegionData(match->missionRegion)); // An error is told there.
    }
    // The data is tested again because the load can fail. No match and no data end in the same
    // message, and nothing is selected.
    if (!match || !match->MissionData()) {
        co_await ModalDialog_GenericConfirmation::Tell("TX_PVP_Map", "TX_PVP_Declined");
        co_return false;
    }
    matches.SelectMatch1v1(match->friendlyID);
    co_return true;
}

ArmoryRequest GetMatchDemands()
{
    const PVPManager& matches = *PVPManager::Instance();
    const auto match = matches.SelectedMatch1v1();
    // Only a vehicle match brings the specs of its mission. For others, or if the data is not
    // there, the general minimum serves as both the required and the recommended spec.
    const auto mission = match && match->IsVehicle() ? match->MissionData() : nullptr;
    return {.missionType = std::string(MissionWords::pvpMissionType),
            .requiredStats = mission ? mission->resolvedMinSpec : matches.MinimumWeaponSpec(),
            .recommendedStats = mission ? mission->resolvedRecommendedSpec : matches.MinimumWeaponSpec()};
}

Task<> VisitLobby(MenuModes screen, std::any request)
{
    const std::string type(MissionWords::pvpMissionType);
    {
        constexpr float usualDelay = -1;
        const UIHelper::ServerWaitScope wait(usualDelay);
        co_await GetEquipWeaponCardAsync(type, false); // He begins with the weapons that he has elsewhere.
    }
    // The order matters: if the weapon check fails, no match is loaded or selected.
    if (!CheckPVPWeaponStats(true, false) || !co_await SelectScheduledMatch())
        co_return;
    BuffManager::Instance()->RegisterMissionType(type, false);
    // A screen beyond the lobby is put behind it in the path, and only then is the request passed
    // on.
    if (screen == MenuModes::pvp1v1Lobby)
        LinkTarget::GoTo({screen});
    else
        LinkTarget::GoTo({MenuModes::pvp1v1Lobby, screen}, std::move(request));
}

bool CheckMatchWeapon(const std::shared_ptr<const MissionWeaponSpec>& requiredStats)
{
    // The needs are a parameter and not a capture: a coroutine keeps its parameters in its own
    // frame, while the captures would die with this temporary lambda. The task is not awaited, so
    // the result below is returned without waiting for its end.
    World::StartTask([](WeaponNeeds needs) -> Task<> {
        co_await CheckWeapons(std::move(needs));
    }({.missionType = std::string(MissionWords::pvpMissionType), .required = requiredStats}));
    return PVPManager::Instance()->TestEntrySpecs().passed;
}
