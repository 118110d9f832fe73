// XUIPanelScorecardEntryItem.h: a player of an arena match on its scorecard.
#pragma once

#include "ui/hud/HUDRanking.h"

class UIImage;
class UITextBlock;
class XUIProfileIcon;

class XUIPanelScorecardEntryItem final : public XUIRankedRow
{
    REFLECTED_OBJECT(XUIPanelScorecardEntryItem)

public:
    Ref<XUIProfileIcon> profileIcon;
    Ref<UIImage> uiImageLeague;
    Ref<UITextBlock> uiTextBlockName;
    Ref<UITextBlock> uiTextBlockCartel;
    Ref<UITextBlock> uiTextBlockScore;
    Ref<UITextBlock> uiTextBlockKills;
    Ref<UITextBlock> uiTextBlockDeaths;
    Ref<UIElement> uiElementGlow; ///< around the player himself

    void Populate(const MissionScorecardEntry& player) override;
    void Show(const MissionScorecardEntry& player) override;

private:
    std::array<int, 3> shown{-1, -1, -1}; ///< score, kills and deaths
};
