// ArmoryRequest.h: what the armoury shows when it opens, and what follows. Whoever leads the player there hands over a whole record:
//
//     nextArmoryRequest = {.focusOnWeapon = "weaponRifle", .focusOnType = "rifle"};
//     MenuController::TransitionToMode(MenuModes::armory);
#pragma once

#include <string>

#include "cards/kinds/WeaponPartCardDefinition.h"
#include "engine/GlobalState.h"

struct ArmoryRequest {
    std::string focusOnWeapon; ///< its friendly id. Empty for the equipped one of that type
    std::string focusOnType;
    WeaponStatID focusOnStat = WeaponStatID::None; ///< that isn't good enough yet
    std::string missionType;                       ///< for which he needs the weapon
    bool equipAfterPurchase = false;
    bool playAfterPurchase = false; ///< the mission that he has chosen
};

inline Global<ArmoryRequest> nextArmoryRequest;
