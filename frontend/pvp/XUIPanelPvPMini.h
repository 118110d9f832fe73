// XUIPanelPvPMini.h: tells on the map which match is on. A tap leads to its lobby.
#pragma once

#include "frontend/map/MapPanels.h"

class UITextBlock;

class XUIPanelPvPMini final : public XUIMapMiniPanel
{
    REFLECTED_OBJECT(XUIPanelPvPMini)

public:
    MapPlace GetPlace() const override { return MapPlace::Match; }
    MapTile GetTile() const override;
    bool IsAvailable() const override;
    void DoUpdate() override;

    Ref<UITextBlock> uiTextBlockTitle;
    Ref<UITextBlock> uiTextBlockText;

protected:
    void WhenBound() override;

private:
    std::string shown; ///< the friendly id of the match
};
