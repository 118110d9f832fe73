// XUIPanelCardProgressBar.h: how far a card has come towards its next rank, as a bar and as a text such as "3/10".
#pragma once

#include "cards/CardProgress.h"
#include "engine/Math.h"
#include "ui/framework/lookup/SafeUI.h"
#include "ui/framework/lookup/Widget.h"

class TimelineController;
class UIGrid;

class XUIPanelCardProgressBar final : public Widget
{
    REFLECTED_OBJECT(XUIPanelCardProgressBar)

public:
    static constexpr std::string_view defaultTextTemplate = "<LEVEL>/<MAXLEVEL>";

    /// An empty template shows no text. Otherwise a card at its highest rank says so.
    void Show(const CardProgress& progress, std::string_view textTemplate = defaultTextTemplate);
    /// While it grows, the level is between two.
    void Show(double level, std::int64_t maxLevel, CardProgress::State state, std::string_view textTemplate = defaultTextTemplate);
    /// Until the next Show.
    void SetGreyedOut(bool grey);
    void Collapse() const { SetVisibility(UIElement::VisibilityType::Collapsed); }
    void Hide() const { SetVisibility(UIElement::VisibilityType::Hidden); }

    void PlayIncreaseVFX() const;
    /// Ends that effect.
    void CleanUp() const;

    Ref<UITextBlock> uiTextBlockProgress;
    Ref<UIGrid> uiGridProgressBarLayout; ///< two columns: the filled part and the rest
    Ref<UIBorder> uiBorderProgressBarBG;
    Ref<UIBorder> uiBorderProgressBar;
    MARKED(SafeUIAttribute) Ref<SceneObject> goProgressBarFull; ///< shows while the next step can be bought
    MARKED(SafeUIAttribute) Ref<TimelineController> timelineCardIncrease;

protected:
    void WhenBound() override { CleanUp(); }

private:
    struct Colours {
        Color progressBarBG, progressBar;
    };

    void SetVisibility(UIElement::VisibilityType visibility) const;

    std::optional<Colours> defaultColours; ///< while it's grey
};
