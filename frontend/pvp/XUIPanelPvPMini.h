// XUIPanelPvPMini.h: tells on the map how many trophies a victory brings. A tap opens the details, from which one comes to the lobby.
#pragma once

#include "frontend/map/MapPanels.h"
#include "frontend/map/MiniEventButton.h"

class UIElement;
class UITextBlock;
class XUIButtonHelper;
class XUINotifyIcon;

class XUIPanelPvPMini final : public XUIMapMiniPanel
{
    REFLECTED_OBJECT(XUIPanelPvPMini)

public:
    MapPlace GetPlace() const override { return MapPlace::Match; }
    MapTile GetTile() const override;
    bool IsAvailable() const override;
    void Populate() override;
    void DoUpdate() override;
    std::string GetPinName() const override { return "pvp"; }
    bool ReopenDetails() override;
    void ShowHighlighted(bool highlighted) override;

    Ref<UITextBlock> uiTextBlockTitle;
    Ref<UITextBlock> uiTextBlockText;
    Ref<UIElement> uiElementSelected;
    Ref<XUIButtonHelper> buttonMiniEvent;
    Ref<XUINotifyIcon> notifyIcon; ///< chests that can be opened

protected:
    void WhenBound() override;

private:
    void OnClick();
    void ShowReward();

    MiniEventButton miniEvent;
    std::string shownMatch; ///< the friendly id of that for which it was filled, as the next two. "-" for none
    std::int32_t cardsVersion = -1;
    std::int64_t tweaksVersion = -1;
    std::int32_t waitingRewards = 0; ///< chests, and what the ladder of leagues pays for the last month
};
