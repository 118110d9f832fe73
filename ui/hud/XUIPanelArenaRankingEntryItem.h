// XUIPanelArenaRankingEntryItem.h: how a player of an arena match stands, while it is played.
#pragma once

#include "engine/Math.h"
#include "ui/hud/HUDRanking.h"

class UIBorder;
class UITextBlock;
class XUIProfileIcon;

class XUIPanelArenaRankingEntryItem final : public XUIRankedRow
{
    REFLECTED_OBJECT(XUIPanelArenaRankingEntryItem)

public:
    Ref<UIBorder> uiBorderRank;
    Ref<UITextBlock> uiTextBlockRank; ///< 1 for the best
    Ref<UIBorder> uiBorderOutline;    ///< pulses around the player himself
    Ref<UITextBlock> uiTextBlockCaption;
    Ref<XUIProfileIcon> profileIconUI; ///< gives its picture back when the row is destroyed

    void Populate(const MissionScorecardEntry& player) override;
    void Show(const MissionScorecardEntry& player) override;

private:
    int shownScore = -1, shownRank = -1;
    float pulse = 0; ///< from 0 to 1, once in a second
};
