// MetaWeaponManager.h: what is left of weapons that players build themselves. Most answers are the same for all.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

namespace MetaWeaponManager
{

/// Those of the catalogue for that weapon and that type, such as "barrel".
std::vector<std::string> EnumerateWeaponPartFriendlyIDs(std::string_view weaponID, std::string_view weaponPartType);
/// In the player's language.
std::string CraftWeaponName(std::string_view weaponType);

inline std::string_view PlayerMetaWeaponType()
{
    return "rifle";
}
inline float GetAbilityWeaponDamageMultiplier()
{
    return 1;
}
/// Nobody has built any.
inline std::int32_t CraftWeaponDBidFromType(std::string_view /*type*/)
{
    return -1;
}
inline std::int32_t CraftWeaponBaseIDFromType(std::string_view /*type*/)
{
    return -1;
}

} // namespace MetaWeaponManager
