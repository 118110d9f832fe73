// XUINotifyIcon.h: the badge on buttons and tabs that tells how many new things wait behind them.
//
//     icon->TrackCards(missionType, "skin");
#pragma once

#include "cards/CardUIStateManager.h"
#include "engine/Tween.h"
#include "ui/framework/lookup/SafeUI.h"
#include "ui/framework/lookup/Widget.h"

class UIScrollViewer;

/// It shows a single digit or "!", fades in, and fades out a while after it's hidden.
class XUINotifyIcon final : public Widget, public ICardBadge
{
    REFLECTED_OBJECT(XUINotifyIcon)

public:
    enum class Badge { Green, Red, Unknown };
    enum class Period { EverySecond, EveryMinute };

    struct ShowOptions {
        bool showActualCount = true; ///< rather than "!"
        bool forceUpdate = false;    ///< even if nothing seems to have changed
        bool showAlways = false;     ///< also with a count of 0. Hide does nothing then.
        bool animateScale = false;   ///< lets it pulse
    };
    void Show(std::int64_t count, Badge badge, ShowOptions options);
    void Show(bool hasPending, Badge badge, bool forceUpdate = false);
    /// States count more than numbers, and alerts more than news.
    void Show(const UINotifyCounts& counts, bool forceUpdate, bool showAlways);
    void Show(const UINotifyCounts& counts) override { Show(counts, false, false); }
    void Hide(bool immediate);

    /// From now on it shows what the function says: at once, and whenever the clock's second or minute changes. Nothing hides it. An empty
    /// function ends that.
    using CountsFunction = Callback<std::optional<UINotifyCounts>()>;
    void Track(CountsFunction function, Period period = Period::EveryMinute);
    /// From now on it shows how many cards of these kinds are new, or can be upgraded.
    void TrackCards(std::string missionType, std::string cardTypeA, std::string cardTypeB = {});
    void RemoveCardTracking();
    /// From now on it stays at the right edge of an element, or at that edge of the horizontal viewer behind which the element is.
    void Track(UIScrollViewer* viewer, UIElement* element);
    /// Whether the margin of the element's parent counts, too.
    void SetUseParentMargin(bool use) { useParentMargin = use; }

    void SetAlpha(float value);
    /// By which every alpha is multiplied.
    void SetAlphaMultiplier(float value);
    void SetScale(float value);
    UIElement* GetUIElement() const;
    void SetVisibility(UIElement::VisibilityType visibility) { SafeUI::SetVisibility(GetUIElement(), visibility); }
    bool CanShow() const override;

    Ref<UIElement> uiElementContent;
    Ref<UIImage> uiImageMain;
    Ref<UITextBlock> uiTextBlockMain;
    MARKED(SafeUIAttribute) Ref<UIImage> uiImageLeft; ///< arrows to what isn't in view
    MARKED(SafeUIAttribute) Ref<UIImage> uiImageRight;

    void WhenEnabled() override;
    void EachFrame() override;
    void WhenDestroyed() override;

protected:
    void WhenBound() override;

private:
    void StopTweens();
    void ShowCounts();
    void FollowElement();
    /// -1 for the left one, 1 for the right one.
    void ShowArrow(int side);

    bool showAlways = false;
    bool isContentShown = false; ///< so that it's the same when its parent is shown again
    int shownArrow = 0;
    std::int64_t lastGoodPendingCount = -1; ///< 0 once it's hidden
    Badge lastGoodBadge = Badge::Unknown;
    bool lastGoodShowAlways = false;
    float alpha = 1;
    float alphaMultiplier = 1;
    Tween fadeOut;

    Ref<UIScrollViewer> uiScrollViewer;
    Ref<UIElement> uiElementToTrack;
    bool useParentMargin = false;
    CountsFunction trackFunc;
    Period trackFuncPeriod = Period::EveryMinute;
    std::int64_t trackFuncLastGoodPeriod = -1;
};
