// GalleryPlayers.h: the page of the gallery with counters of what the player has, and with players as lists show them.
#pragma once

#include "ui/widgets/pages/XUIPanelPageBase.h"

class XUIButtonHelper;
class XUICommodityTotal;
class XUICommodityXP;
class XUIPanelPlayerInfo;
class XUIPanelPlayerWeapon;
class XUIProfileIcon;
class XUITopStripEnergy;

class GalleryPagePlayers final : public XUIPanelPageBase
{
    REFLECTED_OBJECT(GalleryPagePlayers)

public:
    Task<> PopulateAsync() override;

    std::vector<Ref<XUICommodityTotal>> totals;
    std::vector<Ref<XUITopStripEnergy>> energies;
    Ref<XUICommodityXP> experience;
    Ref<XUIButtonHelper> buttonEarn;
    std::vector<Ref<XUIProfileIcon>> profileIcons;
    std::vector<Ref<XUIPanelPlayerWeapon>> playerWeapons;
    std::vector<Ref<XUIPanelPlayerInfo>> playerInfos; ///< the first is the player himself

private:
    void Earn();

    std::int64_t points = 12'450;
};
