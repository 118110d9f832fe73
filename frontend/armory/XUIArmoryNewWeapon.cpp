/*
 * Puts a weapon's details over the armoury for three seconds. Announce notes the weapon and the
 * end time, IsFor compares the noted ID with the weapon in view, and DoUpdate or hiding the panel
 * clears it.
 */
#include "frontend/armory/XUIArmoryNewWeapon.h"

#include "cards/kinds/WeaponCardDefinition.h"
#include "engine/Time.h"
#include "frontend/armory/MenuMode_Armory.h"
#include "frontend/armory/XUIMissionWeaponMode_DetailsV3.h"

void XUIArmoryNewWeapon::Announce(const std::string& weapon)
{
    constexpr double time = 3; // in seconds

    weaponID = weapon;
    // Unscaled time runs on even if the game's own time is slowed or stopped.
    end = Time::unscaledTime + time;
    GetScreen().MarkChanged();
}

bool XUIArmoryNewWeapon::IsFor(const ArmoryView& view) const
{
    const bool tellsMore = view.weapon->maxKillingSpree > 0; // The screen has all else.
    return tellsMore && view.IsWholeWeapon() && view.weapon->friendlyID == weaponID;
}

void XUIArmoryNewWeapon::Show(bool show)
{
    XUIArmoryPanel::Show(show);
    // If something else covers it early, it doesn't come back when the player returns within the
    // three seconds.
    if (!show)
        weaponID.clear();
}

void XUIArmoryNewWeapon::Fill(const ArmoryView& view)
{
    globalWeaponModeDetails->Populate(*view.weapon);
}

void XUIArmoryNewWeapon::DoUpdate()
{
    if (Time::unscaledTime < end)
        return;
    weaponID.clear();
    GetScreen().MarkChanged();
}

#include "frontend/armory/XUIArmoryNewWeapon.described.h"
