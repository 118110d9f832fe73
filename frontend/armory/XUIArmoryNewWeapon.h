// XUIArmoryNewWeapon.h: the large card of a weapon that the player has just bought, for a moment.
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
    void DoUpdate() override;

    Ref<XUIMissionWeaponMode_DetailsV3> globalWeaponModeDetails;

private:
    std::string weaponID; ///< empty for none
    double end = 0;       ///< then it goes, as it lies over the weapon
};
