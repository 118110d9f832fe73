// XUIOptionPanelSlider.h: a row for a value from 0 to 1, in hundredths.
#pragma once

#include "engine/Callback.h"
#include "ui/widgets/options/XUIOptionPanelBase.h"

class XUISliderHelper;

class XUIOptionPanelSlider final : public XUIOptionPanelBase
{
    REFLECTED_OBJECT(XUIOptionPanelSlider)

public:
    /// A list that scrolls takes the player's touch over, unless it stands still between the last two: see
    /// UIScrollViewer::SetIgnoreDisabledScrollTolerance.
    struct Handlers {
        Callback<void(float value)> onChange = {}; ///< while the player drags it
        Callback<void()> onStartDrag = {};
        Callback<void()> onEndDrag = {};
    };
    void Populate(const std::string& name, float newValue, Handlers newHandlers);
    void Populate(float newValue, Handlers newHandlers);
    bool GetLayoutUsesFullWidth() const override { return true; }

    bool GetHasChanged() const { return value.HasChanged(); }
    float GetActiveValue() const { return value.active; }
    void Bake() { value.Bake(); }
    void Revert();

    void InstallEventHandlers() override;
    void RemoveEventHandlers() override;

    Ref<UITextBlock> uiTextBlockName;
    Ref<XUISliderHelper> slider;

private:
    void Refresh();
    void OnChange();

    Handlers handlers;
    OptionValue<float> value;
};
