// HUDMessages.h: short messages of a mission: radio chatter, what has scored, and whom the player must not shoot.
#pragma once

#include <array>
#include <deque>
#include <string>

#include "ui/hud/AimFade.h"

class UIElementCollection_InGame;

/// A part of the HUD's screen.
class HUDMessages
{
public:
    /// The elements outlive it.
    explicit HUDMessages(UIElementCollection_InGame& elements) : elements(elements) {}

    /// As the screen begins: nothing is left of the last mission.
    void Begin();
    /// Once in each frame.
    void Update(bool isHUDVisible);

    /// One line after the other: it shows for holdTime, and then none does for gap, in seconds.
    void AddChatter(std::string text, float holdTime, float gap);
    /// Also during a gap.
    bool IsChatterShowing() const { return isChatterShown || chatterTime > 0; }
    void ShowChatter(bool show);
    /// Also what was still to be said.
    void DropChatter();
    /// The newest ones push away the oldest.
    void AddScore(std::string text);
    /// In each frame in which the player aims at somebody whom he must spare.
    void ShowDontShoot() { warning.Show(); }
    /// What somebody is, in each frame in which the player aims at him.
    void ShowTaggingID(std::string_view text);
    /// Empty for the end of a series.
    void ShowKillingSpree(const std::string& text);

private:
    struct Chatter {
        std::string text;
        float holdTime, gap;
    };
    struct Score {
        std::string text;
        float time = 0; ///< that is left, in seconds
    };
    void UpdateChatter();
    void UpdateScores();
    void UpdateWarning(bool canShow);
    void UpdateTaggingID();

    UIElementCollection_InGame& elements;
    std::deque<Chatter> chatter;
    bool isChatterShown = false;
    float chatterTime = 0;       ///< until the line goes away, or another may come
    float chatterGap = 0;        ///< after the line that shows
    std::array<Score, 4> scores; ///< the newest first
    AimFade warning;
    AimFade taggingID;
};
