#include "frontend/map/MissionRoad.h"

#include "flow/menus/MenuController.h"
#include "flow/sessions/GameSession.h"
#include "flow/sessions/GameSessionController.h"
#include "frontend/map/XUIPanelMissionLoadingScreen.h"

Task<bool> LoadAndBegin(Ref<XUIPanelMissionLoadingScreen> /*screen*/)
{
    GameSessionController::SetNextSession(MenuController::Instance()->gamePlayGameSession);
    MenuController::TransitionToMode(MenuModes::inGame);
    co_return true;
}
