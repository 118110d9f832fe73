// GalleryWeapons.h: the page of the gallery with what the armoury tells of weapons and their parts.
#pragma once

#include "ui/widgets/pages/XUIPanelPageBase.h"

class XUIMissionWeaponMode_DetailsV3;
class XUIPanelArmory;
class XUIPanelArmoryStat;
class XUIPanelWeapon;
class XUIPanelWeaponInfo;
class XUIPanelWeaponStat;
class XUIWeaponPartProgressBars;

class GalleryPageWeapons final : public XUIPanelPageBase
{
    REFLECTED_OBJECT(GalleryPageWeapons)

public:
    Task<> PopulateAsync() override;

    std::vector<Ref<XUIPanelWeaponStat>> rows;
    std::vector<Ref<XUIPanelWeaponInfo>> infos;
    std::vector<Ref<XUIPanelWeapon>> signs;
    std::vector<Ref<XUIWeaponPartProgressBars>> bars;
    std::vector<Ref<XUIMissionWeaponMode_DetailsV3>> cards;
    std::vector<Ref<XUIPanelArmoryStat>> tiles;
    Ref<XUIPanelArmory> wallPanel;
};
