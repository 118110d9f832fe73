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
    buttonPerks->WhenClicked(Bind([] {
        nextArmoryRequest = ArmoryRequest{.missionType = "story"};
        MenuController::TransitionToMode(MenuModes::perks);
    }));
    buttonSquad->WhenClicked(Bind([] {
        nextArmoryRequest = ArmoryRequest{.missionType = "story"};
        MenuController::TransitionToMode(MenuModes::squad);
    }));
    buttonCards->WhenClicked(Bind([] { MenuController::TransitionToMode(MenuModes::challenge_B); }));
    buttonShop->WhenClicked(Bind([] { MenuController::TransitionToMode(MenuModes::challenge); }));
    buttonRange->WhenClicked(Bind(&VisitRange));
    buttonDialogs->WhenClicked(Bind(this, [](MapButtons& self) { ShowDialogExamples(*self.buttonDialogs->GetUI()); }));
}

#include "program/menus/MapButtons.described.h"
