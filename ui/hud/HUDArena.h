// HUDArena.h: what an arena match adds to the HUD: how its players stand, now and on the scorecard, and the wait for the next life.
#pragma once

#include "engine/Callback.h"
#include "ui/hud/HUDRanking.h"

class MissionInstance;
class UIElementCollection_InGame;
class XUIPurchaseButton;

/// A part of the HUD's screen.
class HUDArena
{
public:
    /// The elements outlive it.
    explicit HUDArena(UIElementCollection_InGame& elements);

    /// As the screen begins and ends.
    void Begin(MissionInstance& mission);
    void End();
    /// Once in each frame. News of buffs take the place of the ranking.
    void Update(bool hasBuffNews);

    // ---- The scorecard

    void ShowScorecard(bool finalScores);
    void HideScorecard();
    bool IsScorecardVisible() const;
    /// From 0 to 1.
    void ShowRespawnTimer(std::string_view text, float progress, Color background, Color foreground);
    /// Hidden if nothing of that id is for sale.
    XUIPurchaseButton& SetupRespawnNow(std::string_view text, std::string_view purchaseID, Callback<void()> clicked);
    void ShowKillStreak(int killStreak, float multiplier);

private:
    void ShowSpree(const MissionInstance& mission);

    UIElementCollection_InGame& elements;
    HUDRanking scorecard, ranking;
    bool isArena = false;
    float refreshTime = 0; ///< until the opponents' scores grow, in seconds
    int spreeLevel = -1;   ///< as it shows
};
