/*
 * A tap on the icon opens a tool tip beside it: binding connects the button's event to
 * ShowToolTip, and EnableToolTip stores the text and side before it asks the button to listen.
 */
#include "frontend/cards/XUIBuffedIcon.h"

#include "ui/framework/controls/UIControl.h"
#include "ui/render/UIImage.h"
#include "ui/shell/dialogs/ModalDialog_ToolTip.h"
#include "ui/widgets/XUIButtonHelper.h"

void XUIBuffedIcon::WhenBound()
{
    GetButton().SetEventHandler(Bind<&XUIBuffedIcon::ShowToolTip>(this));
}

UIElement& XUIBuffedIcon::GetUIElement() const
{
    return GetSceneObject().RequireComponent<UIElement>();
}

XUIButtonHelper& XUIBuffedIcon::GetButton() const
{
    return GetSceneObject().RequireComponent<XUIButtonHelper>();
}

UIElement* XUIBuffedIcon::GetButtonElement() const
{
    return GetButton().GetUI();
}

void XUIBuffedIcon::EnableToolTip(const std::string& text, DialogLayout side)
{
    toolTipText = text;
    tipSide = side;
    InstallEventHandlers();
}

void XUIBuffedIcon::InstallEventHandlers()
{
    GetButton().InstallEventHandlers();
}

void XUIBuffedIcon::RemoveEventHandlers()
{
    GetButton().RemoveEventHandlers();
}

// Text and side are read at the time of the tap, so another EnableToolTip changes the next tip
// without binding anew.
void XUIBuffedIcon::ShowToolTip(UIControl& button)
{
    ModalDialog_ToolTip::Show({.uiFocus = &button, .texts = {toolTipText}, .layout = tipSide});
}

#include "frontend/cards/XUIBuffedIcon.described.h"
