// GalleryLoadout.h: the page of the gallery with panels that show what a player takes along to missions.
#pragma once

#include "ui/widgets/pages/XUIPanelPageBase.h"

class XUIPanelLoadout;
class XUIPanelLoadout_Partner;
class XUIPanelLoadout_Player;
class XUIPanelLoadout_Weapon;

class GalleryPageLoadout final : public XUIPanelPageBase
{
    REFLECTED_OBJECT(GalleryPageLoadout)

public:
    void OnGainFocus() override;
    void OnLoseFocus() override;

    Ref<XUIPanelLoadout> wholeLoadout;
    Ref<XUIPanelLoadout_Player> player;
    Ref<XUIPanelLoadout_Partner> partner;
    std::vector<Ref<XUIPanelLoadout_Weapon>> weapons;
};
