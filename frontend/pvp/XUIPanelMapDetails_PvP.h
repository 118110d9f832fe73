// XUIPanelMapDetails_PvP.h: tells on the map of matches: what they bring, the player's league and his chests. From there he comes to the
// lobby.
#pragma once

#include "engine/Task.h"
#include "frontend/map/MapPanels.h"

class PVPMatchDefinition;
class UIImage;
class UITextBlock;
class XUIButtonHelper;
class XUIPanelPlayerLeague;
class XUIPvPChestGroup;

class XUIPanelMapDetails_PvP final : public XUIMapDetails
{
    REFLECTED_OBJECT(XUIPanelMapDetails_PvP)

public:
    void Populate();
    XUIButtonHelper* GetContinueButton() const override;
    void DoUpdate() override;

    Ref<UITextBlock> uiTextBlockMatchTitle;
    Ref<UITextBlock> uiTextBlockMatchTimer;
    Ref<UITextBlock> uiTextBlockTimer; ///< the league's month
    Ref<UITextBlock> uiTextBlockHeaderPrompt;
    Ref<UIImage> uiImageSidePanel_Packs; ///< these three take turns
    Ref<UIImage> uiImageSidePanel_Trophies;
    Ref<UIImage> uiImageSidePanel_Leagues;
    Ref<XUIPanelPlayerLeague> leagueUI;
    Ref<XUIPvPChestGroup> chestGroupUI;
    Ref<XUIButtonHelper> buttonLobby;

protected:
    void WhenBound() override;

private:
    void ShowTimes();
    void ShowHeaderPage(int page);

    int headerPage = 0;
    float headerPageTimer = 0; ///< for how many seconds that shows
    std::int64_t shownSecond = -1;
    std::shared_ptr<const PVPMatchDefinition> shownMatch;
    TaskHandle visit;
};
