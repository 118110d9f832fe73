/*
 * Searches one list of keyed weapon movements, either for a whole key or for a beginning.
 */
#include "world/weapons/looks/WeaponAnimResourceHolder.h"

#include "core/StringHelper.h"
#include "world/weapons/looks/WeaponAnims.h"

WeaponAnimRoot* WeaponAnimResourceHolder::FindWeaponAnimRoot(std::string_view key) const
{
    // The stored key is raised to upper case but the argument is not, so an argument with small
    // letters finds nothing. An entry without a value is passed over, and an earlier one with the
    // same key can still be found.
    const auto found = std::find_if(weaponAnimRootData.rbegin(), weaponAnimRootData.rend(),
                                    [&](const auto& entry) { return entry.value && StringHelper::ToUpper(entry.key) == key; });
    return found != weaponAnimRootData.rend() ? found->value.Get() : nullptr;
}

bool WeaponAnimResourceHolder::HasWeaponAnimRootPrefix(std::string_view prefix) const
{
    return !prefix.empty() && std::ranges::any_of(weaponAnimRootData, [&](const auto& entry) { return entry.key.starts_with(prefix); });
}

#include "world/weapons/looks/WeaponAnimResourceHolder.described.h"
