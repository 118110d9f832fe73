// CrewWeapons.h: the crew once had weapons of its own. Old menus and scripts may still ask for them: the log tells of that, and the answers
// are those of the first weapon.
#pragma once

#include <string>
#include <string_view>
#include <vector>

struct WeaponCardDefinition;
enum class WeaponStatID : std::int32_t;

float GetCrewWeaponTypeStat(std::string_view weaponType, WeaponStatID statID);
float GetCrewWeaponStat(WeaponStatID statID);
float GetCrewMinWeaponStat(WeaponStatID statID);
float GetCrewMaxWeaponStat(WeaponStatID statID);
std::string EditingBaseWeapon();
std::vector<std::string> GetPlayerWeaponList(std::string_view weaponType);
std::vector<std::string> GetCrewWeaponsList(const std::vector<std::string>& filterTypes);
std::vector<std::string> GetEditingWeaponList();
std::string GetCrewWeaponBaseID();
/// Null if the player doesn't have it.
const WeaponCardDefinition* GetCrewBaseWeaponDefinition();
