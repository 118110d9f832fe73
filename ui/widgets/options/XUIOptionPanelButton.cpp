/*
 * Passes a click on the row's button to the stored action. Text and action can be filled apart,
 * and either can be replaced while the row is in use.
 */
#include "ui/widgets/options/XUIOptionPanelButton.h"

#include "ui/render/UIImage.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/text/UIPalette.h"
#include "ui/widgets/XUIButtonHelper.h"

void XUIOptionPanelButton::WhenBound()
{
    buttonAction->SetEventHandler(Bind<&XUIOptionPanelButton::OnClick>(this));
}

void XUIOptionPanelButton::Populate(const std::string& text)
{
    uiTextBlockName->SetText(text);
    // Back to the colour of an enabled row, as EnableButton(false) may have left the other.
    uiTextBlockName->SetFontColour(UIPalette::cW);
}

void XUIOptionPanelButton::Populate(Callback<void()> onAction)
{
    onActionDel = std::move(onAction);
    buttonAction->EnableButton();
}

void XUIOptionPanelButton::Populate(const std::string& text, Callback<void()> onAction)
{
    Populate(text);
    Populate(std::move(onAction));
}

void XUIOptionPanelButton::EnableButton(bool isEnabled)
{
    uiTextBlockName->SetFontColour(isEnabled ? UIPalette::cW : UIPalette::cGyM);
    buttonAction->EnableButton(isEnabled);
}

void XUIOptionPanelButton::OnClick(UIControl& /*button*/)
{
    // Works on a copy, since the action may call Populate and thereby replace onActionDel while it
    // runs.
    if (const auto action = onActionDel)
        action();
}

#include "ui/widgets/options/XUIOptionPanelButton.described.h"
