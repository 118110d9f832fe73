// ArmoryRequest.h: what the armoury shows when it opens, and what follows. The screens for perks and for the squad go by it, too:
//
//     MenuController::TransitionToMode(MenuModes::armory, ArmoryRequest{.focusOnWeapon = "weaponRifle", .focusOnType = "rifle"});
//     MenuController::TransitionToMode(MenuModes::perks, ArmoryRequest{.missionType = "pvp", .slot = 2});
#pragma once

#include <memory>
#include <string>

#include "cards/kinds/WeaponPartCardDefinition.h"

class MissionInstance;
struct MissionWeaponSpec;

/// What lies over the weapon's own buttons: its skins, or its further copies.
enum class ArmoryPanel { None, Skins, Copies };

struct ArmoryRequest {
    enum class Ending { None, Lost, Won };

    std::string focusOnWeapon;                     ///< its friendly id. Empty for the equipped one of that type
    std::string focusOnType;                       ///< empty for the type that the mission asks for, or else rifles
    WeaponStatID focusOnStat = WeaponStatID::None; ///< that isn't good enough yet
    ArmoryPanel panel = ArmoryPanel::None;
    std::string missionType;         ///< for which he needs the weapon or the cards. Empty for that of the loadout in force
    int slot = -1;                   ///< for perks or the squad: which one he wants to fill. -1 if he is to choose it there
    bool equipAfterPurchase = false; ///< for a mission of the campaign it always is
    bool playAfterPurchase = false;  ///< the mission that he has chosen, if he is new and led from one to the next
    bool purchaseAtOnce = false;     ///< as if he had pressed the weapon's price
    std::shared_ptr<MissionInstance>
        mission;                  ///< of the campaign or of an event, to which he is on the way, or which is over. Null for none
    Ending ending = Ending::None; ///< of the mission that he has just played
    // What is asked of the weapon where there is no mission to tell it, as before a match. Null for nothing.
    std::shared_ptr<const MissionWeaponSpec> requiredStats;
    std::shared_ptr<const MissionWeaponSpec> recommendedStats;
};
