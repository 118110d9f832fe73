/*
 * Keeps a value from 0 to 1 in step with a slider that counts in hundredths. Refresh carries the
 * value to the slider, and OnChange brings it back and tells the owner.
 */
#include "ui/widgets/options/XUIOptionPanelSlider.h"

#include "ui/render/text/UITextBlock.h"
#include "ui/widgets/options/XUISliderHelper.h"

void XUIOptionPanelSlider::Populate(const std::string& name, float newValue, Handlers newHandlers)
{
    uiTextBlockName->SetText(name);
    Populate(newValue, std::move(newHandlers));
}

void XUIOptionPanelSlider::Populate(float newValue, Handlers newHandlers)
{
    value.Begin(newValue);
    handlers = std::move(newHandlers);
    Refresh();
}

void XUIOptionPanelSlider::Refresh()
{
    slider->Populate({.onChangeDel = Bind<&XUIOptionPanelSlider::OnChange>(this)});
    slider->SetDragHandlers(handlers.onStartDrag, handlers.onEndDrag);
    // Rounded, as the cast alone would cut off the rest: 0.576 becomes 58, not 57.
    slider->SetPuckAbsolute(int(std::nearbyint(value.active * 100)));
}

void XUIOptionPanelSlider::OnChange()
{
    value.active = float(slider->GetPuckAbsolute()) / 100;
    if (const auto action = handlers.onChange)
        action(value.active);
}

void XUIOptionPanelSlider::Revert()
{
    value.Revert();
    Refresh();
}

void XUIOptionPanelSlider::InstallEventHandlers()
{
    // The row names nothing in GetButtons, so the base would let nothing listen; the slider does
    // it itself.
    slider->InstallEventHandlers();
}

void XUIOptionPanelSlider::RemoveEventHandlers()
{
    slider->RemoveEventHandlers();
}

#include "ui/widgets/options/XUIOptionPanelSlider.described.h"
