/*
 * Flips a state at each click, shows it by the sprite of a switch and tells the owner. There are
 * two kinds of handlers, one that gets the new state and one that gets the row, and setting one
 * clears the other. An optional info button works the same way, and shows only while it has a
 * handler.
 */
#include "ui/widgets/options/XUIOptionPanelToggle.h"

#include "ui/render/UIImage.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/widgets/XUIButtonHelper.h"

void XUIOptionPanelToggle::WhenBound()
{
    buttonToggle->SetEventHandler(Bind<&XUIOptionPanelToggle::OnToggle>(this));
    if (buttonInfo)
        buttonInfo->SetEventHandler(Bind<&XUIOptionPanelToggle::OnInfo>(this));
    // Takes the handlers as they are, so an info action set before the row is bound still counts.
    ShowInfoButton();
}

void XUIOptionPanelToggle::Populate(const std::string& name, bool state, StateHandler onChange)
{
    uiTextBlockName->SetText(name);
    Populate(state, std::move(onChange));
}

void XUIOptionPanelToggle::Populate(bool state, StateHandler onChange)
{
    onChangeDelState = std::move(onChange);
    // Has to go, or a row that is populated anew by the other kind would keep an old handler;
    // OnToggle calls just one.
    onChangeDelObject = {};
    Begin(state);
}

void XUIOptionPanelToggle::PopulateEx(const std::string& name, bool state, RowHandler onChange)
{
    uiTextBlockName->SetText(name);
    PopulateEx(state, std::move(onChange));
}

void XUIOptionPanelToggle::PopulateEx(bool state, RowHandler onChange)
{
    onChangeDelObject = std::move(onChange);
    onChangeDelState = {};
    Begin(state);
}

void XUIOptionPanelToggle::Begin(bool state)
{
    // The state becomes the one that Revert returns to. No handler is called, as the player has
    // changed nothing.
    value.Begin(state);
    Refresh();
}

void XUIOptionPanelToggle::Revert()
{
    value.Revert();
    Refresh();
}

void XUIOptionPanelToggle::Refresh()
{
    uiImageOption->SetAtlasSprite(value.active ? "MET_ToggleSwitch_On" : "MET_ToggleSwitch_Off");
}

void XUIOptionPanelToggle::OnToggle(UIControl& /*button*/)
{
    // Changed before the handler runs, so that one that gets the row finds the new state in it.
    value.active = !value.active;
    Refresh();
    if (const auto action = onChangeDelState)
        action(value.active);
    else if (const auto rowAction = onChangeDelObject)
        rowAction(*this);
}

// ---- What explains it

void XUIOptionPanelToggle::SetInfoAction(Callback<void()> onInfo)
{
    onInfoDel = std::move(onInfo);
    onInfoDelObject = {};
    ShowInfoButton();
}

void XUIOptionPanelToggle::SetInfoActionEx(RowHandler onInfo)
{
    onInfoDelObject = std::move(onInfo);
    onInfoDel = {};
    ShowInfoButton();
}

void XUIOptionPanelToggle::ShowInfoButton()
{
    // Both setters end here, so passing an empty handler to either one collapses the button.
    if (buttonInfo)
        buttonInfo->SetVisibility(onInfoDel || onInfoDelObject ? UIElement::VisibilityType::Visible : UIElement::VisibilityType::Collapsed);
}

void XUIOptionPanelToggle::OnInfo(UIControl& /*button*/)
{
    if (const auto action = onInfoDel)
        action();
    else if (const auto rowAction = onInfoDelObject)
        rowAction(*this);
}

#include "ui/widgets/options/XUIOptionPanelToggle.described.h"
