// XUIArenaResults.h: how a match in the arena has ended: all places, what the player gets, and what is left in the pot.
#pragma once

#include "frontend/arena/results/ArenaResult.h"
#include "ui/framework/lookup/SafeUI.h"
#include "ui/framework/lookup/Widget.h"

class RewardPotUI;
class TimelineController;
class UIStackPanel;
class XUIArenaPayoutRow;
class XUIBuffedIcon;
class XUICharacterArena;
class XUIGlowText;

/// On the arena's screen.
class XUIArenaResults final : public Widget
{
    REFLECTED_OBJECT(XUIArenaResults)

public:
    /// Its totals are 0 until Count. Returns what it shows.
    const ArenaResult& Populate(const MissionInstance& mission);
    /// From now on the totals grow, while nothing lies in front of them.
    void Count();
    void CleanUp();

    Ref<XUIGlowText> resultsHeaderUI;
    Ref<TimelineController> timelineResults; ///< with the ranges "ShowWIN", "ShowLose" and "Default"
    Ref<UIElement> uiElementDeclined;        ///< the server hasn't taken the result
    std::vector<Ref<XUICharacterArena>> players;
    Ref<XUIArenaPayoutRow> rowRank;        ///< what his place brings
    Ref<UIStackPanel> uiStackPanelRewards; ///< all else
    Ref<UITextBlock> uiTextBlockCashTotal;
    Ref<UITextBlock> uiTextBlockClanPointsTotal;
    Ref<UITextBlock> uiTextBlockHeroPointsTotal;
    Ref<UITextBlock> uiTextBlockResultPotEmpty; ///< tells that nothing is left
    Ref<XUIBuffedIcon> rosetteClanPoints;       ///< they are doubled
    Ref<XUIBuffedIcon> rosetteHeroPoints;
    Ref<RewardPotUI> rewardPotUI;

    void EachFrame() override;

private:
    void ShowPlayers(const MissionInstance& mission);
    void ShowRewards();
    void ShowTotals(float part);
    void Pulse(float part);

    ArenaResult result;
    bool isCounting = false;
    float rewardTotalsTime = 0; ///< since they began to grow, in seconds
    float rewardTotalsMaxTime = 0;
};
