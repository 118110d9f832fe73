#include "program/menus/MapButtons.h"

#include "flow/menus/MenuController.h"
#include "missions/ArmoryRequest.h"
#include "program/menus/DialogExamples.h"
#include "program/range/RangeVisit.h"
#include "ui/widgets/XUIButtonHelper.h"

void MapButtons::WhenBound()
{
    buttonWeapons->WhenClicked(Bind([] {
        nextArmoryRequest = ArmoryRequest();
        MenuController::TransitionToMode(MenuModes::armory);
    }));
    buttonCards->WhenClicked(Bind([] { MenuController::TransitionToMode(MenuModes::perks); }));
    buttonShop->WhenClicked(Bind([] { MenuController::TransitionToMode(MenuModes::challenge); }));
    buttonRange->WhenClicked(Bind(&VisitRange));
    buttonDialogs->WhenClicked(Bind(this, [](MapButtons& self) { ShowDialogExamples(*self.buttonDialogs->GetUI()); }));
}

#include "program/menus/MapButtons.described.h"
