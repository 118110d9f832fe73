// XUIArmoryNewWeapon.h: the large card of a weapon that the player has just bought, until he looks at something else.
#pragma once

#include "frontend/armory/XUIArmoryPanel.h"

class XUIMissionWeaponMode_DetailsV3;

class XUIArmoryNewWeapon final : public XUIArmoryPanel
{
    REFLECTED_OBJECT(XUIArmoryNewWeapon)

public:
    void Announce(const std::string& weapon);

    bool IsFor(const ArmoryView& view) const override;
    void Show(bool show) override;
    void Fill(const ArmoryView& view) override;

    Ref<XUIMissionWeaponMode_DetailsV3> globalWeaponModeDetails;

private:
    std::string weaponID; ///< empty for none
};
