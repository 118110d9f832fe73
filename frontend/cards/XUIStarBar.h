// XUIStarBar.h: a bar that fills with stars, friends, points or copies, and brings rewards on the way.
//
//     starBarUI->Setup({.usage = StarBarManager::Usage::Missions});
//     starBarUI->Show({.region = 0, .collected = stars, .total = 30});
//
// sample/templates/cards/StarBar.json is what it looks like.
#pragma once

#include "cards/StarBarManager.h"
#include "frontend/cards/BarParts.h"
#include "frontend/cards/StarBarRewards.h"
#include "timeline/TimelineCallbacks.h"
#include "ui/framework/lookup/SafeUI.h"
#include "ui/framework/lookup/Widget.h"

class TimelineController;
class UIButton;
class UIControl;
class UIGrid;
class XUIButtonStarBarReward;
class XUIImageSourceHelper;

/// It counts up from what the player has seen last, on whichever screen that was. A touch near a reward shows what it is, and lets him
/// collect it.
class XUIStarBar final : public Widget
{
    REFLECTED_OBJECT(XUIStarBar)

public:
    using Usage = StarBarManager::Usage;

    struct Settings {
        Usage usage = Usage::Unknown;
        ThemeManager::Theme theme = ThemeManager::Theme::Unknown; ///< of the event
        std::string lesson = {};                                  ///< without which the player doesn't see it; may be empty
        float progressBarPrefill = 0;    ///< so many rewards it's filled at least, unless they stand by their amounts
        std::string toolTipText = {};    ///< for touches beside the rewards
        std::string visibleDataKey = {}; ///< under which it knows what he has seen; by default all of a usage share that
    };
    void Setup(Settings newSettings);

    struct Progress {
        std::int32_t region = 0; ///< see StarBarManager
        std::int64_t collected = 0;
        std::int64_t total = -1; ///< below 0 it has no end
        StarBarLayout::Page page = {};
    };
    /// Without rewards it hides.
    void Show(const Progress& newProgress);
    void Hide();
    bool IsShowing() const;
    bool GetCanBeShown() const;
    bool GetIsAnimating() const { return isCounting || isFlashDue; }
    /// The next Show doesn't count up.
    void ResetPreviousState() const { visibleDataTable->erase(settings.visibleDataKey); }
    void CleanUp();

    /// It has counted up.
    TRANSIENT Callback<void()> onAnimationFinished;
    /// A touch shows something.
    TRANSIENT Callback<void()> onInteract;
    UIElement::VisibilityType hiddenVisibility = UIElement::VisibilityType::Hidden;

    // ---- It slides in from below, and out again.

    void StartTransition(bool toVisible);
    void SetTransition(bool visible);

    // ---- Its rewards

    /// Of the reward at that amount, above everything else. Nothing without one.
    void ShowRewardPopup(std::int64_t stars, bool force, const Callback<void()>& onDismiss);
    /// Returns where the picture of the reward was, in the coordinates of UIUtility::CalculateRenderRect2. Empty if there was none.
    static Rect HideRewardPopup();
    bool CanCollect() const { return CanCollectCount() > 0; }
    int CanCollectCount() const;
    /// The first one that waits, or null.
    UIElement* GetRewardUI() const;
    /// Whether the player has collected one since the last Show.
    bool GetRewardCollectedFlag() const { return rewardCollectedFlag; }
    void ClearRewardCollectedFlag() { rewardCollectedFlag = false; }
    /// On which page that amount is.
    int GetRewardPage(std::int64_t amount) const { return StarBarLayout::GetPage(rewards, amount, progress.page.rewards); }
    Usage GetUsage() const { return settings.usage; }
    UIElement& GetUI() const;

    MARKED(SafeUIAttribute) Ref<UIElement> uiElementLocalPositioner; ///< what slides
    Ref<UIButton> uiButtonBar;
    Ref<UIGrid> uiGridProgressLayout;   ///< the filled part, and the rest
    Ref<UIGrid> uiGridProgressElements; ///< what the filled part looks like
    Ref<UIGrid> uiGridRewardLayout;
    MARKED(SafeUIAttribute) Ref<UIBorder> uiBorderProgressGlowStd; ///< over the filled part, if that is large enough
    Ref<XUIImageSourceHelper> uiImageProgress;                     ///< of what is collected
    Ref<UITextBlock> uiTextBlockProgressNumber;
    Ref<XUIImageSourceHelper> uiImageStarDelta; ///< beside what has come
    Ref<UITextBlock> uiTextBlockStarDelta;
    /// With the range "FlashBar" and the thread "AddNumbers", with which the counting begins; "[rg:4]" ends it.
    MARKED(SafeUIAttribute) Ref<TimelineController> timelineProgress;
    MARKED(SafeUIAttribute) Ref<SceneObject> goStarBarRewardUI; ///< the template of a reward

    void EachFrame() override;
    void WhenDestroyed() override { CleanUp(); }

protected:
    void WhenBound() override;

private:
    /// What the player has seen last.
    struct VisibleData {
        std::int32_t region = -1;
        double collected = -1;
        std::int64_t total = -1;
    };

    bool IsAllowed() const;
    /// False if there are no rewards.
    bool PopulateProgress(double amount);
    void PopulateRewards(const StarBarLayout& layout, std::int64_t amount);
    void PopulateTexts(std::int64_t amount);
    void ShowDelta(std::int64_t amount);
    void Count();
    bool IsSliding() const;
    TimelineEventCallbackData::ReturnType OnTimelineEvent(const TimelineEventCallbackData& event);

    void OnClickBar(UIControl& control);
    void OpenPopup(XUIButtonStarBarReward& reward, bool force, const Callback<void()>& onDismiss);
    Task<> Collect(Ref<XUIButtonStarBarReward> reward);

    Settings settings;
    Progress progress;
    StarBarManager::Rewards rewards; ///< as they were when it was shown
    std::vector<Ref<XUIButtonStarBarReward>> rewardItemUIs;
    Ref<XUIButtonStarBarReward> previewedRewardItemUI;
    BarParts::Glow glow;
    bool isFlashDue = false;
    bool isCounting = false;
    bool isFlashing = false; ///< from its flash until it has counted
    float secondsEach = 0;   ///< for one more
    bool rewardCollectedFlag = false;

    static inline Global<Map<std::string, VisibleData>> visibleDataTable; ///< by key
};
