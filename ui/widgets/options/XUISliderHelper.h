// XUISliderHelper.h: lets the player choose a whole number by dragging a puck.
#pragma once

#include "engine/Callback.h"
#include "ui/framework/lookup/SafeUI.h"
#include "ui/framework/lookup/UIElementCollection.h"
#include "ui/framework/lookup/Widget.h"

class UIButton;
class UIControl;
class UIGrid;

/// Behind the puck lies a bar, which may show something else, such as a limit. Both are grids of three columns: the one in the middle keeps
/// its width.
class XUISliderHelper final : public Widget, public IUIEventHandlers
{
    REFLECTED_OBJECT(XUISliderHelper)

public:
    struct Setup {
        int rangeMin = 0;
        int rangeMax = 100;
        std::string valueFormat = {};      ///< with the number for "<VALUE>", and the end of the range for "<RANGE>"
        Callback<void()> onChangeDel = {}; ///< when the player has moved the puck to another number
        bool linked = true;                ///< bar and puck are always at the same place
        bool limited = false;              ///< the puck can't pass the bar
    };
    /// Ends the player's touch, if there is one.
    void Populate(Setup newSetup);
    void SetDragHandlers(Callback<void()> onStart, Callback<void()> onEnd);
    void SetVisibility(UIElement::VisibilityType visibility);

    // Places beyond the range become its ends. The relative ones count from its start.

    void SetBarAbsolute(int position);
    void SetBarRelative(int position) { SetBarAbsolute(position + setup.rangeMin); }
    /// Whether it's another one now.
    bool SetPuckAbsolute(int position);
    bool SetPuckRelative(int position) { return SetPuckAbsolute(position + setup.rangeMin); }
    int GetPuckAbsolute() const { return positionPuck; }
    int GetPuckRelative() const { return positionPuck - setup.rangeMin; }
    int GetBarAbsolute() const { return positionBar; }
    bool GetDragIsActive() const { return dragActive; }

    /// From now on it listens to its button, and nobody else does. It also does so from the start.
    void InstallEventHandlers() override;
    void RemoveEventHandlers() override;

    MARKED(SafeUIAttribute) Ref<UIGrid> uiGridLayoutBar;
    MARKED(SafeUIAttribute) Ref<UIGrid> uiGridLayoutPuck; ///< along which the finger goes
    MARKED(SafeUIAttribute) Ref<UIButton> uiButton;
    MARKED(SafeUIAttribute) Ref<UITextBlock> uiTextBlockValue;

    void WhenDisabled() override { EndDrag(); }

protected:
    void WhenBound() override { InstallEventHandlers(); }

private:
    void OnClick(UIControl& button);
    void OnEnd(UIControl& /*button*/) { EndDrag(); }
    void OnDrag(Vector2 position);
    void EndDrag();
    void Layout(UIGrid* grid, int position) const;
    void UpdatePuck();

    Setup setup;
    int positionBar = 0;
    int positionPuck = 0;
    bool dragActive = false;
    Callback<void()> onStartDrag;
    Callback<void()> onEndDrag;
};
