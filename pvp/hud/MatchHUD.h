// MatchHUD.h: what the HUD shows of a match: players and clock, news, heat, rounds and taunts. It listens to MatchStage, and works by
// itself.
#pragma once

#include <deque>
#include <optional>

#include "ui/framework/lookup/Widget.h"

class MatchHeat;
class PVPMatch;
class PVPWinLoseHUD;
class TimelineController;
class UIElement;
class UIGrid;
class UIImage;
class UITextBlock;
class XUIInGamePvPRound;
class XUITauntPanel;
struct MetaPvPProfile;
struct RoundResult;

class MatchHUD final : public Widget
{
    REFLECTED_OBJECT(MatchHUD)

public:
    /// Null while the HUD isn't loaded.
    static MatchHUD* Get();

    // ---- While a round is played

    Ref<UIElement> uiElementPlay;
    Ref<UITextBlock> uiTextBlockPvPTimerHeader;
    Ref<UITextBlock> uiTextBlockPvPTimer;
    Ref<TimelineController> timelinePvPTimerPulse; ///< "Default", and "Play" in the last seconds
    Ref<UITextBlock> uiTextBlockPvPEnemyName;
    Ref<UITextBlock> uiTextBlockPvPMode;
    Ref<MatchHeat> heat;
    // Of the player and the other one, where health counts. The weaker one's bar is shorter.
    Ref<UIElement> uiElementPvPHealth;
    std::vector<Ref<UIGrid>> uiGridsPvPHealth; ///< with two columns, of which the first is the bar
    std::vector<Ref<UIImage>> uiImagesPvPHealth;
    std::vector<Ref<UITextBlock>> uiTextBlocksPvPHealth;

    // ---- At any time

    Ref<UIElement> uiElementPvPNotify;
    Ref<UITextBlock> uiTextBlockPvPNotify;
    Ref<UITextBlock> uiTextBlockPvPOverlapNotify; ///< he has fired, but too late
    Ref<PVPWinLoseHUD> pvpWinLoseHUD;
    Ref<XUIInGamePvPRound> pvpRoundUI;
    Ref<UIElement> uiElementPvPTaunts; ///< holds the row of taunts

    /// Shows it for ten seconds, after those that wait.
    void AddPVPNotify(std::string resolvedText) { notifications.push_back(std::move(resolvedText)); }
    bool IsPVPRoundShowing() const;
    /// From the end of a round until the next one begins, and before the first.
    bool HidesLessons() const;

    void EachFrame() override;
    void WhenDestroyed() override { Listen(false); }

protected:
    void WhenBound() override;

private:
    void Listen(bool listen);
    void BeginMatch(const PVPMatch& match);
    void ShowRoundPanel(PVPMatch& match, bool show);
    void ShowWaiting(PVPMatch& match, bool show);
    void OnRoundStart(PVPMatch& match);
    void OnRoundEnd(PVPMatch& match, const RoundResult& result);
    void OnResultHidden(PVPMatch& match);
    void OnRoundCleared(PVPMatch& match);
    void OnMatchEnded(PVPMatch& match);
    void OnConnectionChanged(PVPMatch& match, const std::string& name, bool isConnected);

    void UpdatePVPTimer(const PVPMatch& match);
    void UpdatePVPNotify(const PVPMatch& match);
    void ShowOverlapShot(const std::string& opponentName);
    void InitPVPHealthBar(const PVPMatch& match);
    void UpdatePVPHealthBar(const PVPMatch& match);
    void ShowLastShot();
    static void ShowPVPRewardBuffs(const PVPMatch& match);

    std::weak_ptr<PVPMatch> current;
    std::deque<std::string> notifications; ///< the first one shows if there is a time for it
    double notificationEnd = 0;            ///< in seconds of real time; 0 while none shows
    std::optional<int> shownReturn;        ///< the seconds that the opponent has to come back. News wait meanwhile
    int shownSecond = -1;
    bool showsHealth = false;
    bool isInMatch = false;
};
