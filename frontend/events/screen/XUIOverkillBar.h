// XUIOverkillBar.h: how far an event's overkill is, during which all counts several times. It's filled by playing, or bought, and set off.
//
//     overkillBarUI->Show(event);
//
// sample/templates/events/OverkillBar.json is what it looks like.
#pragma once

#include <optional>

#include "engine/Callback.h"
#include "engine/Task.h"
#include "frontend/cards/BarParts.h"
#include "frontend/events/EventItem.h"
#include "ui/framework/lookup/SafeUI.h"
#include "ui/framework/lookup/Widget.h"

class TimelineController;
class UIBorder;
class UIGrid;
class UITextBlock;
class XUIButtonHelper;
class XUIPurchaseButton;

/// In a cartel, only some ranks may.
bool CanTriggerOverkill(const EventItem& event);

/// It keeps up to date by itself.
class XUIOverkillBar final : public Widget
{
    REFLECTED_OBJECT(XUIOverkillBar)

public:
    enum class State : std::int32_t {
        Unknown = 0, ///< there is none, and the bar is gone
        Off = 1,     ///< it fills
        Ready = 2,   ///< it can be set off
        Active = 3
    };

    struct Points {
        std::int64_t points = 0;
        std::int64_t threshold = 0;

        bool operator==(const Points&) const = default;
    };
    /// Null for none. The points take the place of those that there are, for who counts them up.
    void Show(LiveEvent newEvent, std::optional<Points> newPoints = {});
    State GetState() const { return state; }

    // ---- It slides in from below, and out again, where it takes turns with another bar

    bool GetCanBeShown() const { return state != State::Unknown; }
    bool IsShowing() const;
    void StartTransition(bool toVisible);
    void SetTransition(bool visible);

    MARKED(SafeUIAttribute) Ref<UIElement> uiElementLocalPositioner; ///< what slides
    Ref<UITextBlock> uiTextBlockPrompt;
    Ref<UITextBlock> uiTextBlockValue;
    Ref<UITextBlock> uiTextBlockInfo;
    Ref<UITextBlock> uiTextBlockActionTop;
    Ref<UIGrid> uiGridProgressLayout;   ///< the filled part, and the rest
    Ref<UIGrid> uiGridProgressElements; ///< what the filled part looks like
    // Over the filled part, if that is large enough. The timeline may have the last two only in some of its ranges.
    MARKED(SafeUIAttribute) Ref<UIBorder> uiBorderProgressGlowStd;
    MARKED(SafeUIAttribute) Ref<UIBorder> uiBorderBackgroundFilledActiveGlow;
    MARKED(SafeUIAttribute) Ref<UIBorder> uiBorderBackgroundFilledActiveGlow1;
    Ref<XUIButtonHelper> buttonAction; ///< sets it off
    Ref<XUIPurchaseButton> buttonPurchase;
    MARKED(SafeUIAttribute)
    Ref<TimelineController> timeline; ///< with the ranges "Default", "FullRange" if it's ready, and "Range" if it's on

    TRANSIENT Callback<void()> onChanged; ///< it has begun or ended, or was bought or set off
    TRANSIENT bool canAct = true;         ///< whether it has buttons

    void EachFrame() override;

protected:
    void WhenBound() override;

private:
    void Refresh();
    void ShowActive(ServerTime::Span left);
    void ShowOff(const Points& points);
    void ShowReady();
    std::string GetInfo(const char* state) const;
    void ShowProgress(std::int64_t value, std::int64_t limit);

    bool CanBeTouched() const;
    Task<> Purchase();
    Task<> Trigger();

    LiveEvent event;
    std::optional<Points> ownPoints;
    State state = State::Unknown;
    State animatedState = State::Unknown; ///< of which the timeline plays the range
    BarParts::Glow glow;
    std::int64_t shownSecond = -1;
    std::int32_t cardsVersion = -1;
    TaskHandle action;
};
