#include "program/menus/MapButtons.h"

#include "flow/menus/MenuController.h"
#include "program/range/RangeVisit.h"
#include "ui/widgets/XUIButtonHelper.h"

void MapButtons::WhenBound()
{
    buttonCards->WhenClicked(Bind([] { MenuController::TransitionToMode(MenuModes::perks); }));
    buttonRange->WhenClicked(Bind(&VisitRange));
}

#include "program/menus/MapButtons.described.h"
