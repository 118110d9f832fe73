// MissionWeapon.h: the kind of weapon for which the player's armoury opens.
#pragma once

#include <string>

struct MissionWeapon {
    std::string missionType = "story";
    std::string weaponType = "rifle";
};
/// Of the mission that is played, loaded or comes next, if it asks for a weapon.
MissionWeapon GetCurrentMissionWeaponType();
