// XUIPanelVictory.h: tells how many trophies a victory brings, and for what. sample/templates/pvp/Victory.json is what it looks like.
#pragma once

#include "ui/framework/lookup/Widget.h"

class UITextBlock;
class XUIBuffedIcon;

class XUIPanelVictory final : public Widget
{
    REFLECTED_OBJECT(XUIPanelVictory)

public:
    void Populate(int stake);

    Ref<UITextBlock> uiTextBlockBonusWinTotal;
    Ref<XUIBuffedIcon> trophyBuffedRosette; ///< while all of it is doubled
    Ref<UITextBlock> uiTextBlockBonusWinWeapon;
    Ref<UITextBlock> uiTextBlockBonusWinRegionDesc;
    Ref<UITextBlock> uiTextBlockBonusWinRegion;
    Ref<UITextBlock> uiTextBlockBonusWinStreakDesc;
    Ref<UITextBlock> uiTextBlockBonusWinStreak;
    Ref<UITextBlock> uiTextBlockBonusWinPerk;
    Ref<UITextBlock> uiTextBlockBonusWinGear;

protected:
    void WhenBound() override;
};
