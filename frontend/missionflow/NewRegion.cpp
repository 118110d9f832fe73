#include "frontend/missionflow/NewRegion.h"

#include "flow/menus/MenuController.h"

void LeaveForMap()
{
    MenuController::TransitionToMode(MenuModes::map, {});
}
