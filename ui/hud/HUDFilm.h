// HUDFilm.h: what the screen shows of a film in the level: black bars, the buttons that skip it, and where it plays.
#pragma once

#include "timeline/EaseValue.h"
#include "ui/framework/motion/UIEasedValue.h"

class UIElementCollection_InGame;

/// A part of the HUD's screen.
class HUDFilm
{
public:
    /// The elements outlive it.
    explicit HUDFilm(UIElementCollection_InGame& elements) : elements(elements) {}

    /// As the screen begins.
    void Begin();
    /// Once in each frame. Whether the player should see the HUD decides on the bars, too.
    void Update(bool isHUDWanted);
    bool IsLetterboxVisible() const;

    /// A tap anywhere skips, or a button, which stands at the left if it's flipped.
    void ShowSkip(bool fullscreen, bool skipPrompt, bool flipped);
    bool IsSkipButtonVisible() const { return isSkipButtonVisible; }
    static void Skip();
    /// The first tap anywhere, which brings the button. So far only the kill camera has that.
    static void OfferSkip();

    /// Types the name of a place, and takes it away after so many seconds.
    void ShowLocation(const std::string& text, float duration);
    void HideLocation();

private:
    struct Bars {
        bool areShown = false;
        bool atOnce = false;
    };
    Bars ChooseBars(bool isHUDWanted) const;
    void UpdateLetterbox(Bars bars);
    void UpdateLocation();
    void OfferToSkipCutscene();

    UIElementCollection_InGame& elements;
    bool isFirstUpdate = true;
    float letterboxBlend = 0; ///< 1 once the bars are all there
    bool isSkipButtonVisible = false;
    bool isCutsceneOffered = false;       ///< the button is there for it
    std::optional<UIEasedValue> location; ///< from 0 to 1 while it shows
};
