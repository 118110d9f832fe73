// TransitionLoadingIcon.h: tells the player that the next screen is being loaded.
#pragma once

#include "core/Singletons.h"

class UIElement;

/// Stands among the overlays of the menus. Until those are loaded, Show does nothing.
class TransitionLoadingIcon final : public MonoSingleton<TransitionLoadingIcon>
{
    REFLECTED_OBJECT(TransitionLoadingIcon)

public:
    Ref<UIElement> displayGrid;
    Ref<UIElement> spinnerLocator; ///< in the middle of which the busy sign turns
    Ref<UIElement> autoGrid;       ///< a mark that the game plays by itself

    /// The delay is in seconds; who hides it before then has shown nothing. Analytics learn what is loaded, and for how long.
    static void Show(bool show, const std::string& meta, float showDelay = 0);
    /// Whether it was last told to show.
    bool Showing() const { return showing; }
    /// It blinks meanwhile.
    void ShowAutoPlay(bool state);

    void WhenCreated() override;
    void WhenDisabled() override;
    void EachFrame() override;
    void EachFrameLate() override;

private:
    void Request(bool show, const std::string& meta, float delay);

    bool showing = false;
    double showTime = 0; ///< of the last request, in seconds of real time
    float showDelay = 0;
    bool showOpPending = false; ///< the last request isn't carried out yet
    bool doShow = false;        ///< the busy sign appears late in this frame, when the elements have their places
    bool showingAutoPlay = false;
};
