// ArenaTargets.cpp: what lessons about the arena point at: on the map the way there, and in the arena the button that leads on.
#include "flow/menus/MenuController.h"
#include "frontend/arena/MenuMode_ArenaMission.h"
#include "frontend/arena/map/XUIPanelArenaMini.h"
#include "frontend/arena/map/XUIPanelMapDetails_Arena.h"
#include "frontend/map/MenuMode_Map.h"
#include "ui/shell/lessons/TutorialTarget.h"
#include "ui/widgets/XUIButtonHelper.h"

namespace
{

UIElement* FindOnMap()
{
    const MenuMode_Map* map = MenuMode_Map::GetInstance();
    if (!map || MenuController::GetMode() != MenuModes::map)
        return nullptr;
    const auto* details = CastTo<XUIPanelMapDetails_Arena>(map->GetShownDetails());
    return details ? details->buttonContinue->GetUI() : map->FindMiniPanelElement<XUIPanelArenaMini>();
}

const TutorialTarget arena("arena", [](const TutorialTarget::Request&) -> TutorialPlace {
    const auto* screen =
        MenuController::GetMode() == MenuModes::arenaMission ? MenuController::RawLogicMode<MenuMode_ArenaMission>() : nullptr;
    UIElement* element = screen ? screen->GetActionButton() : FindOnMap();
    return {element, element ? DetermineBestSide(*element) : FocusOrientation::TopRight};
});

} // namespace
