/*
 * Fills the rows about controls from SettingsManager and ControlLayoutManager, and writes each
 * change back to them at once, with no separate step to confirm. ShowRows picks the rows that suit
 * the input in use, touch or otherwise. The layout row packs two flags and the player's own layout
 * into one string: GetControlLayoutData makes it from the settings, and OnChangeControlLayout
 * takes it apart again.
 */
#include "frontend/settings/Page_Controls.h"

#include "core/Helper.h"
#include "engine/input/Input.h"
#include "frontend/settings/ModalDialog_ControlLayout.h"
#include "platform/SettingsManager.h"
#include "ui/framework/controls/UIScrollViewer.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/text/TextManager.h"
#include "ui/widgets/XUIButtonHelper.h"
#include "ui/widgets/options/XUIOptionPanelCyclic.h"
#include "ui/widgets/options/XUIOptionPanelRadioButton.h"
#include "ui/widgets/options/XUIOptionPanelSlider.h"
#include "ui/widgets/options/XUIOptionPanelToggle.h"
#include "world/player/controls/ControlLayoutManager.h"
#include "world/player/controls/PlatformInputManager.h"

namespace
{

/// "FC" exchanges the controls, "FZC" the zoom. The last one is a layout of the player's own.
const std::vector<std::string> layouts{"-", "FC", "FZC", "FC+FZC", ""};

std::string GetControlLayoutData()
{
    // An own layout outranks the two flags, which keep their values meanwhile.
    if (ControlLayoutManager::GetIsEnabled())
        return "";
    SettingsManager& settings = *SettingsManager::Instance();
    // The flags form an index into the first four layouts: neither gives 0, \"-\"; the zoom alone
    // gives 2, \"FZC\"; both give 1 + 2 = 3, \"FC+FZC\". Reordering the list breaks this.
    return layouts[(settings.GetFlipControls() ? 1 : 0) + (settings.GetFlipZoomControl() ? 2 : 0)];
}

} // namespace

void Page_Controls::Populate()
{
    SettingsManager& settings = *SettingsManager::Instance();
    PopulateLayout();
    std::vector<std::string> spacings;
    for (int i = 0; i < 3; ++i)
        spacings.push_back(TextManager::Msg(fmt::format("TX_OPTION_ControlSpacing_Value_{}", i)));
    // The clamp keeps the stored number within the three labels: a stored 5 selects index 2. The
    // setting itself is left alone until the player changes it.
    Fill(optionControlSpacing, std::clamp(settings.GetControlSpacing(), 0, 2),
         XUIOptionPanelCyclic::Setup{.list = spacings,
                                     .onChange = Bind([](int index) { SettingsManager::Instance()->SetControlSpacing(index); })});
    Fill(optionControlTips, settings.GetControlTips(), Bind([](bool isOn) { SettingsManager::Instance()->SetControlTips(isOn); }));
    Fill(optionInvertYAxis, settings.GetInvertYAxis(), Bind([](bool isOn) { SettingsManager::Instance()->SetInvertYAxis(isOn); }));
    Fill(optionPinchToZoom, settings.GetEnablePinchToZoom(),
         Bind([](bool isOn) { SettingsManager::Instance()->SetEnablePinchToZoom(isOn); }));
    Fill(optionPressureTouchShoot, settings.GetEnablePressureTouchShoot(),
         Bind([](bool isOn) { SettingsManager::Instance()->SetEnablePressureTouchShoot(isOn); }));
    // Sliders go through PopulateSlider, which also holds the list still during a drag.
    PopulateSlider(optionTouchSensitivity, settings.GetTouchSensitivity(),
                   Bind([](float value) { SettingsManager::Instance()->SetTouchSensitivity(value); }));
    PopulateSlider(optionFireSensitivity, settings.GetTouchPressureFireSensitivity(),
                   Bind([](float value) { SettingsManager::Instance()->SetTouchPressureFireSensitivity(value); }));
}

void Page_Controls::ShowRows()
{
    const bool hasTouch = PlatformInputManager::Instance()->PrefersTouchControls();
    // Spacing is offered just where the player can't arrange the controls himself.
    Show(optionControlSpacing, !ControlLayoutManager::GetCanCustomiseControls());
    // Pressure needs both touch play and a device that reports it; the toggle and its sensitivity
    // appear together.
    const bool hasPressure = hasTouch && Input::touchPressureSupported;
    Show(optionControlTips, !hasTouch);
    Show(optionPinchToZoom, hasTouch);
    Show(optionPressureTouchShoot, hasPressure);
    Show(optionFireSensitivity, hasPressure);
}

// ---- What is exchanged

void Page_Controls::PopulateLayout()
{
    if (!optionControlLayout)
        return;
    // Captions are numbered by the button's position, so the buttons, the texts and the entries of
    // layouts must keep the same order.
    for (std::size_t i = 0; i < optionControlLayout->buttonList.size(); ++i)
        SafeUI::SetText(Helper::FindInChildren<UITextBlock>(optionControlLayout->buttonList[i], "TextBlock: 1"),
                        TextManager::Msg(fmt::format("TX_OPTION_ControlLayout_Value_{}", i)));
    // Without the right to customise, 5 - 1 = 4 entries remain. The empty string has to stay last,
    // since the list is cut at its end.
    const std::size_t count = layouts.size() - (ControlLayoutManager::GetCanCustomiseControls() ? 0 : 1);
    optionControlLayout->Populate({layouts.begin(), layouts.begin() + std::ptrdiff_t(count)}, GetControlLayoutData(),
                                  Bind<&Page_Controls::OnChangeControlLayout>(this));
}

void Page_Controls::OnChangeControlLayout(const std::string& value)
{
    if (value.empty()) {
        ControlLayoutManager::Instance()->Enable();
        ModalDialog_ControlLayout::Open();
    } else {
        // \"FC+FZC\" passes both tests. \"FZC\" fails the first, as its second letter is Z, and
        // \"FC\" fails the second; \"-\" fails both and so clears both flags.
        SettingsManager::Instance()->SetFlipControls(value.starts_with("FC"));
        SettingsManager::Instance()->SetFlipZoomControl(value.ends_with("FZC"));
        ControlLayoutManager::Instance()->Disable();
    }
    optionControlLayout->ShowSelection(GetControlLayoutData()); // The server may forbid it.
}

// ---- Sliders

void Page_Controls::PopulateSlider(const Ref<XUIOptionPanelSlider>& row, float value, Callback<void(float value)> onChange)
{
    // The drag handlers come in pairs: what the start of a drag switches off, its end must switch
    // on again, or the list would stay fixed.
    Fill(row, value,
         XUIOptionPanelSlider::Handlers{.onChange = std::move(onChange),
                                        .onStartDrag = Bind(this, [](Page_Controls& self) { self.EnableScrolling(false); }),
                                        .onEndDrag = Bind(this, [](Page_Controls& self) { self.EnableScrolling(true); })});
}

/// While the player drags a slider, the list stands still.
void Page_Controls::EnableScrolling(bool isEnabled)
{
    using enum UIScrollViewer::ScrollBarVisibilityType;
    // Hidden lets the list scroll without drawing a bar, while Disabled stops the scrolling
    // itself.
    GetList().SetVerticalScrollBarVisibility(isEnabled ? Hidden : Disabled);
}

#include "frontend/settings/Page_Controls.described.h"
