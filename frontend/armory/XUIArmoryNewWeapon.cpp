#include "frontend/armory/XUIArmoryNewWeapon.h"

#include "cards/kinds/WeaponCardDefinition.h"
#include "frontend/armory/MenuMode_Armory.h"
#include "frontend/armory/XUIMissionWeaponMode_DetailsV3.h"

void XUIArmoryNewWeapon::Announce(const std::string& weapon)
{
    weaponID = weapon;
    GetScreen().MarkChanged();
}

bool XUIArmoryNewWeapon::IsFor(const ArmoryView& view) const
{
    return view.IsWholeWeapon() && view.weapon->friendlyID == weaponID;
}

void XUIArmoryNewWeapon::Show(bool show)
{
    XUIArmoryPanel::Show(show);
    if (!show)
        weaponID.clear();
}

void XUIArmoryNewWeapon::Fill(const ArmoryView& view)
{
    globalWeaponModeDetails->Populate(*view.weapon);
}

#include "frontend/armory/XUIArmoryNewWeapon.described.h"
