// GalleryLargePanels.h: the page of the gallery with large panels of menus, and what shops say of VIPs.
#pragma once

#include "ui/widgets/pages/XUIPanelPageBase.h"
#include "ui/widgets/pictures/XUIImageLoader.h"

class UIControl;
class XUIPanelTypeB;
class XUIPanelTypeF;
class XUIPanelVIPFreeGold;
class XUIPanelVIPReward;
class XUIVIPIcon;
class XUIWeaponWallItem;

class GalleryPageLargePanels final : public XUIPanelPageBase
{
    REFLECTED_OBJECT(GalleryPageLargePanels)

public:
    Task<> PopulateAsync() override;

    std::vector<Ref<XUIPanelTypeB>> panelsB;
    Ref<XUIPanelTypeF> panelF;
    Ref<XUIVIPIcon> icon;
    Ref<XUIPanelVIPFreeGold> gold;
    std::vector<Ref<XUIPanelVIPReward>> rewards;
    Ref<XUIWeaponWallItem> wallItem;

private:
    /// A touch shows the other picture.
    void ChangePicture(UIControl& button);

    bool isHarbour = true;
    XUIImageLoader weaponPicture;
};
