// XUIPanelChallengeMini.h: counts the season down on the map, and tells how far the player is from the next reward. A tap leads to his
// challenges.
#pragma once

#include "frontend/map/MapPanels.h"

class UIBorder;
class UIElement;
class UIGrid;
class UITextBlock;
class XUINotifyIcon;

class XUIPanelChallengeMini final : public XUIMapMiniPanel
{
    REFLECTED_OBJECT(XUIPanelChallengeMini)

public:
    MapPlace GetPlace() const override { return MapPlace::Season; }
    MapTile GetTile() const override;
    bool IsAvailable() const override;
    void Populate() override;
    void DoUpdate() override;

    // One of these shows.
    Ref<UIElement> uiDefaultUI;
    Ref<UIElement> uiGoldPassUI;
    Ref<UIElement> uiRankUpUI; ///< rewards wait

    Ref<UITextBlock> uiTextBlockTime;
    Ref<UIGrid> uiGridProgressLayout; ///< two columns: the filled part and the rest
    Ref<UIBorder> uiBorderProgress;
    Ref<UITextBlock> uiTextBlockProgress;
    Ref<UITextBlock> uiTextBlockRank;
    Ref<XUINotifyIcon> notifyIcon;

protected:
    void WhenBound() override;

private:
    void SetProgressBar(std::int32_t value, std::int32_t maximum, Color colour) const;

    std::int32_t cardsVersion = -1; ///< that is shown
    bool goldPassIsActive = false;
    std::string season; ///< its name; empty for none
    std::string title;  ///< for the tile
    int rewardsWaiting = 0;
    std::optional<std::chrono::seconds> secondsLeft; ///< that are shown
};

/// The season that is on is no news any more, and the player comes to its challenges. Nothing happens without one.
void VisitChallenges();
/// Whether he hasn't been there since it began.
bool IsSeasonNew();
