// XUIMissionAdvert.h: the film that a mission's result offers now and then: it doubles what the mission has brought, or pays for another
// try.
#pragma once

#include "engine/Callback.h"
#include "engine/GlobalState.h"
#include "engine/Task.h"
#include "ui/framework/lookup/Widget.h"

class MissionInstance;
class TimelineController;
class UIElement;
class UITextBlock;
class XUIPurchaseButton;

/// The server's constants say after how many victories or defeats.
class XUIMissionAdvert final : public Widget
{
    REFLECTED_OBJECT(XUIMissionAdvert)

public:
    enum class AdWatchType { None, DoubleRewards, FreeRetry };

    /// With this the layout says that the reminder has come in.
    static constexpr std::string_view transitionComplete = "MissionCompleteWatchAdTransitionComplete";

    /// Once for each result. Another try is only offered to who may have one, and has a weapon with which he can win.
    void Populate(const MissionInstance& mission, bool canRetry, std::int64_t energyCost);
    AdWatchType GetType() const { return type; }
    /// Whether he gets what it's for. Doubled rewards he has seen then.
    Task<bool> Watch();
    /// Reminds him once of what he could double, when he wants to leave without it. Whether it does now.
    bool ShowAdUI();

    Ref<UIElement> uiElementWatchAdsForReward; ///< the reminder, with the next two
    Ref<UITextBlock> uiTextBlockAds_CashTotalBefore;
    Ref<UITextBlock> uiTextBlockAds_CashTotalAfter;
    Ref<TimelineController> timelineWatchAd; ///< its range "Play" brings the reminder in, and has the event transitionComplete
    Ref<XUIPurchaseButton> buttonAdAction;
    TRANSIENT Callback<void()> onClick;

protected:
    void WhenBound() override;

private:
    static AdWatchType Choose(const MissionInstance& mission, bool canRetry, std::int64_t energyCost);

    AdWatchType type = AdWatchType::None;
    std::int64_t cash = 0; ///< that the mission has brought
    bool watchAdUIShown = false;

    // Since the program began.
    static inline Global<std::int32_t> victories = 0;
    static inline Global<std::int32_t> defeats = 0;
};
