#include "frontend/missionflow/NewRegion.h"

#include "flow/menus/MenuController.h"
#include "missions/data/MissionManager.h"

void LeaveForMap()
{
    const bool isNew = MissionManager::Instance()->newRegion.has_value();
    MenuController::TransitionToMode(isNew ? MenuModes::cutsceneNewRegion : MenuModes::map, {});
}
