/*
 * Answers questions about the weapons of the crew with fixed values. Nearly all of them pass
 * through Answer, which logs an error and hands the value back, so callers go on with something
 * usable. Only the last function looks at the player's cards.
 */
#include "cards/CrewWeapons.h"

#include "cards/CardDefinitionManager.h"
#include "cards/kinds/WeaponCardDefinition.h"
#include "engine/Log.h"
#include "player/ProfileManager.h"

namespace
{

constexpr const char* premiumRifle = "weaponPremiumRifleR1";

// Logs at each call, not just the first.
template<class T>
T Answer(std::string_view question, T answer)
{
    Log::Error(fmt::format("{} - NotImplemented OR deprecated prior to removal!", question));
    return answer;
}

} // namespace

float GetCrewWeaponTypeStat(std::string_view /*weaponType*/, WeaponStatID /*statID*/)
{
    return Answer("GetCrewWeaponTypeStat", 0.f);
}

float GetCrewWeaponStat(WeaponStatID /*statID*/)
{
    return Answer("GetCrewWeaponStat", 0.f);
}

float GetCrewMinWeaponStat(WeaponStatID /*statID*/)
{
    return Answer("GetCrewMinWeaponStat", 0.f);
}

float GetCrewMaxWeaponStat(WeaponStatID /*statID*/)
{
    return Answer("GetCrewMaxWeaponStat", 0.f);
}

std::string EditingBaseWeapon()
{
    return Answer("EditingBaseWeapon", std::string(premiumRifle));
}

std::vector<std::string> GetPlayerWeaponList(std::string_view /*weaponType*/)
{
    return Answer("GetPlayerWeaponList", std::vector<std::string>{premiumRifle});
}

std::vector<std::string> GetCrewWeaponsList(const std::vector<std::string>& /*filterTypes*/)
{
    // Logged under the name of GetPlayerWeaponList, not its own.
    return GetPlayerWeaponList("");
}

std::vector<std::string> GetEditingWeaponList()
{
    return Answer("GetEditingWeaponList", std::vector<std::string>{"weaponRifleR1"});
}

std::string GetCrewWeaponBaseID()
{
    // Logs twice, first for EditingBaseWeapon, whose answer it passes on.
    return Answer("GetCrewWeaponBaseID", EditingBaseWeapon());
}

const WeaponCardDefinition* GetCrewBaseWeaponDefinition()
{
    const std::string id = EditingBaseWeapon();
    // Null unless the player has that very card, so callers must check.
    return ProfileManager::Instance()->HasCard(id) ? CardDefinitionManager::CardDefinition<WeaponCardDefinition>(id) : nullptr;
}
