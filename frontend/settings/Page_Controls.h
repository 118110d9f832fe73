// Page_Controls.h: the page of the options about how the player aims and shoots.
#pragma once

#include "frontend/settings/SettingsPage.h"

// Holds no copy of the settings: the rows are filled from the managers and their handlers write
// straight back.
class Page_Controls final : public SettingsPage
{
    REFLECTED_OBJECT(Page_Controls)

public:
    void Populate() override;

    MARKED(SafeUIAttribute) Ref<XUIOptionPanelRadioButton> optionControlLayout; ///< what is exchanged
    MARKED(SafeUIAttribute) Ref<XUIOptionPanelCyclic> optionControlSpacing;
    MARKED(SafeUIAttribute) Ref<XUIOptionPanelToggle> optionControlTips;
    MARKED(SafeUIAttribute) Ref<XUIOptionPanelToggle> optionInvertYAxis;
    MARKED(SafeUIAttribute) Ref<XUIOptionPanelToggle> optionPinchToZoom;
    // Shown together with optionFireSensitivity, where touch pressure can be used.
    MARKED(SafeUIAttribute) Ref<XUIOptionPanelToggle> optionPressureTouchShoot;
    MARKED(SafeUIAttribute) Ref<XUIOptionPanelSlider> optionTouchSensitivity;
    MARKED(SafeUIAttribute) Ref<XUIOptionPanelSlider> optionFireSensitivity;

protected:
    void ShowRows() override;

private:
    void PopulateLayout();
    // Takes an entry of the list of layouts; the empty string stands for the player's own layout
    // and opens its dialog.
    void OnChangeControlLayout(const std::string& value);
    // Adds the lock on scrolling to the given handler.
    void PopulateSlider(const Ref<XUIOptionPanelSlider>& row, float value, Callback<void(float value)> onChange);
    void EnableScrolling(bool isEnabled);
};
