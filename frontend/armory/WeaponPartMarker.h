// WeaponPartMarker.h: a stat of the weapon in the armoury: a row, and a mark that floats over the part that changes it. A touch of either
// chooses the part.
#pragma once

#include "engine/Callback.h"
#include "frontend/armory/WeaponPartStats.h"
#include "timeline/TimelineCallbacks.h"
#include "ui/widgets/motion/FloatHUDBase.h"

class TimelineController;
class UIControl;
class UIGrid;
class XUIBuffedIcon;
class XUIButtonHelper;
class XUICountdown;
class XUIPanelWeaponStat;
class XUIWeaponPartProgressBars;

/// Lies on the row. The mark stands in a root of its own, and tells more while its part is chosen.
class WeaponPartMarker final : public FloatHUDBase
{
    REFLECTED_OBJECT(WeaponPartMarker)

public:
    using State = CriteriaPanelData::State;

    /// Of a part that the weapon has.
    void Populate(const WeaponPartStats& newStats);
    void SetEventHandler(Callback<void()> handler) { onClick = std::move(handler); }
    /// Both halves.
    void Show(bool show);
    bool IsShowing() const { return GetSceneObject().IsActive(); }
    /// Moves the mark to where the part is, as the camera sees it. Without a part, as while the weapon loads, there is none.
    void Follow();

    State GetState() const { return stats.state; }
    const WeaponPartStats& GetStats() const { return stats; }

    void ShowSelected(bool selected);
    /// Another part is chosen: its mark is gone meanwhile.
    void ShowDimmed(bool dimmed) { isDimmed = dimmed; }
    /// It lights up for a second.
    void StartFlash();

    /// The part has a new level. The callback comes once, at the end of the sequence; never if it's stopped before.
    void PlayUpgradeSequence(Callback<void()> onEnd);
    void StopUpgradeSequence();

    // The row
    Ref<XUIPanelWeaponStat> xuiPanelWeaponStat;
    Ref<UIBorder> uiElementSelected;
    Ref<XUIBuffedIcon> uiBuffedIcon;
    Ref<UIElement> uiElementTimer;
    Ref<XUICountdown> uiTextBlockTimer;
    Ref<UIElement> uiElementUpgradeSequence;
    Ref<TimelineController> timelineUpgradeSequence;
    Ref<UITextBlock> uiTextBlockUpgradeSequence;
    // The mark
    Ref<UIRoot> uiRootMark; ///< below an object that is no element, or the row would draw it, too
    Ref<XUIButtonHelper> buttonRectAction;
    Ref<UIElement> uiGridDetails; ///< what it tells while it's chosen
    Ref<UIBorder> uiBorderBackground;
    Ref<UITextBlock> uiTextBlockTitle;
    Ref<UITextBlock> uiTextBlockValueLeft; ///< now and after an upgrade, or in the middle if nothing changes
    Ref<UITextBlock> uiTextBlockValueRight;
    Ref<UITextBlock> uiTextBlockValueMid;
    Ref<XUIWeaponPartProgressBars> progressBars;

    void EachFrame() override;

protected:
    void WhenBound() override;

private:
    void OnClick() const;
    void SetValues(const std::string& left, const std::string& right) const;
    void ShowDelivery();
    void Recolour() const;
    TimelineEventCallbackData::ReturnType OnTimelineEvent(const TimelineEventCallbackData& event);

    WeaponPartStats stats;
    Callback<void()> onClick;
    Callback<void()> onSequenceEnd;
    bool isSelected = false;
    bool isDimmed = false;
    float flashTime = 0; ///< in seconds that are left
};
