/*
 * Ties the map's four extra buttons to their actions when the widget is bound: two change the menu
 * mode, one visits the range and one opens the dialog examples.
 */
#include "program/menus/MapButtons.h"

#include "flow/menus/MenuController.h"
#include "program/menus/DialogExamples.h"
#include "program/range/RangeVisit.h"
#include "ui/widgets/XUIButtonHelper.h"

void MapButtons::WhenBound()
{
    buttonCards->WhenClicked(Bind([] { MenuController::TransitionToMode(MenuModes::challenge_B); }));
    buttonShop->WhenClicked(Bind([] { MenuController::TransitionToMode(MenuModes::challenge); }));
    buttonRange->WhenClicked(Bind(&VisitRange));
    // Looks up the button's element at the click, not while binding.
    buttonDialogs->WhenClicked(Bind(this, [](MapButtons& self) { ShowDialogExamples(*self.buttonDialogs->GetUI()); }));
}

#include "program/menus/MapButtons.described.h"
