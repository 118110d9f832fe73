// BrainOverrides.h: what the text of a brain says about its figure, by the action "brain".
#pragma once

#include <string>

#include "engine/Reflect.h"

/// Empty texts change nothing.
struct BrainOverrides {
    REFLECTED(BrainOverrides)

    std::string weaponID; ///< the friendly id of a card
    std::string weaponKey;
    std::string weaponType;
    std::string weaponSkinID;
    std::string bulletSkinID;
    std::string tagID;   ///< the key of the text by which the player knows it
    std::string animSet; ///< the animator controller; before that one, the same name with "B" is tried
    bool weaponEX = false;
    bool canWeaponSwitch = true;
    bool friendlyWarning = false; ///< the player is warned not to shoot
    int aimDirection = -1;
    int aimClamp = -1;
};
