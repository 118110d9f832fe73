/*
 * Picks the map or the new region's cutscene, passes the request on either way and itself only
 * reads newRegion.
 */
#include "frontend/missionflow/NewRegion.h"

#include "flow/menus/MenuController.h"
#include "missions/data/MissionManager.h"

void LeaveForMap(std::any request)
{
    const bool isNew = MissionManager::Instance()->newRegion.has_value();
    MenuController::TransitionToMode(
        MenuModeData{.mode = isNew ? MenuModes::cutsceneNewRegion : MenuModes::map, .request = std::move(request)});
}
