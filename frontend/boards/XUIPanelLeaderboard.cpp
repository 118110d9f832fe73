/*
 * Once bound, hooks its button so that a click takes the menus to the leaderboard mode.
 */
#include "frontend/boards/XUIPanelLeaderboard.h"

#include "flow/menus/MenuController.h"
#include "ui/widgets/XUIButtonHelper.h"

void XUIPanelLeaderboard::WhenBound()
{
    button->WhenClicked(Bind([] { MenuController::TransitionToMode(MenuModes::leaderboard); }));
}

#include "frontend/boards/XUIPanelLeaderboard.described.h"
