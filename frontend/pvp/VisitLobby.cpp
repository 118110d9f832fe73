#include "frontend/pvp/VisitLobby.h"

#include "cards/MissionWords.h"
#include "engine/World.h"
#include "flow/menus/MenuController.h"
#include "frontend/map/MissionRoad.h"
#include "missions/data/MissionManager.h"
#include "missions/schedule/PVPMatchDefinition.h"
#include "pvp/PVPManager.h"
#include "server/RequestHandle.h"
#include "ui/framework/lookup/UIHelper.h"
#include "ui/shell/dialogs/ModalDialog_GenericConfirmation.h"

Task<> VisitLobby()
{
    PVPManager& matches = *PVPManager::Instance();
    const auto match = matches.ScheduledMatch1v1();
    if (match && !match->MissionData()) {
        const UIHelper::ServerWaitScope wait(1);
        const auto region = MissionManager::Instance()->LoadRegionData(match->missionRegion);
        co_await region;
        region->Acknowledge(); // An error is told there.
    }
    if (!match || !match->MissionData()) {
        co_await ModalDialog_GenericConfirmation::Tell("TX_PVP_Map", "TX_PVP_Declined");
        co_return;
    }
    matches.SelectMatch1v1(match->friendlyID);
    MenuController::TransitionToMode(MenuModes::pvp1v1Lobby);
}

bool CheckMatchWeapon(const std::shared_ptr<const MissionWeaponSpec>& requiredStats)
{
    World::StartTask([](WeaponNeeds needs) -> Task<> {
        co_await CheckWeapons(std::move(needs));
    }({.missionType = std::string(MissionWords::pvpMissionType), .required = requiredStats}));
    return PVPManager::Instance()->TestEntrySpecs().passed;
}
