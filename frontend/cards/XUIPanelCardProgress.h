// XUIPanelCardProgress.h: the bar of a card's progress with a picture of what comes next, which can grow before the player's eyes.
#pragma once

#include "frontend/cards/XUIPanelCardProgressBar.h"

class XUIPanelCardProgress final : public Widget
{
    REFLECTED_OBJECT(XUIPanelCardProgress)

public:
    /// See XUIPanelCardProgressBar.
    void Show(const CardProgress& progress, std::string_view textTemplate = XUIPanelCardProgressBar::defaultTextTemplate);
    void Show(double level, std::int64_t maxLevel, CardProgress::State state,
              std::string_view textTemplate = XUIPanelCardProgressBar::defaultTextTemplate);
    /// From what it shows. It takes on the new state when the bar is full, or at the end.
    void AnimateTo(const CardProgress& progress);
    void Collapse() const { End(UIElement::VisibilityType::Collapsed); }
    void Hide() const { End(UIElement::VisibilityType::Hidden); }
    /// Nothing moves any more.
    void CleanUp() const;

    Ref<UIImage> uiImageIcon;
    Ref<XUIPanelCardProgressBar> barUI;

private:
    void ShowStep(double level, CardProgress::State state);
    void End(UIElement::VisibilityType visibility) const;

    double displayedLevelAsFloat = 0; ///< these four: what it shows, or is going to
    std::int64_t displayedMaxLevel = 0;
    CardProgress::State displayedState = CardProgress::State::Locked;
    std::string displayedTextTemplate;
};

/// An arrow, or a padlock.
void ShowStateIcon(UIImage* image, CardProgress::State state);
