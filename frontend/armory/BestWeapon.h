// BestWeapon.h: which weapon the armoury shows to a player whose own one can't be made good enough for a mission.
#pragma once

#include <string>
#include <string_view>

struct MissionWeaponSpec;

/// The weapon itself if upgrades are enough, or else the one of his that needs the fewest. If none of them helps, it's one that he could
/// get for that region, or still the first.
std::string FindBestWeapon(const std::string& weaponID, const MissionWeaponSpec& required, std::string_view missionType);
