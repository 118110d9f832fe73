/*
 * Shows the key names of one control in a label whose top margin follows their number of lines.
 * The control's ID has to be set first, since both Populate and IsControlPressed ask
 * PlatformInputManager by it. Populate takes the names as they are at that moment, so it has to
 * run again after the keys change.
 */
#include "ui/hud/XUIControlTip.h"

#include "ui/framework/lookup/SafeUI.h"
#include "ui/render/UIBorder.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/widgets/XUIButtonHelper.h"
#include "world/player/controls/PlatformInputManager.h"

UIElement* XUIControlTip::GetUIElement() const
{
    return GetSceneObject().GetComponent<UIElement>();
}

void XUIControlTip::SetVisibility(UIElement::VisibilityType visibility)
{
    SafeUI::SetVisibility(GetUIElement(), visibility);
}

void XUIControlTip::Show(bool show)
{
    SetVisibility(show ? UIElement::VisibilityType::Visible : UIElement::VisibilityType::Collapsed);
}

void XUIControlTip::SetLinkToButton(XUIButtonHelper* button)
{
    linkToButton = button;
}

XUIButtonHelper* XUIControlTip::GetLinkToButton() const
{
    return linkToButton;
}

void XUIControlTip::Populate()
{
    const ControlAssignment* assignment = PlatformInputManager::Instance()->GetControl(controlID);
    // A control without an assignment gives an empty text and 0 lines.
    const auto [keys, lines] = assignment ? assignment->GetDisplayNameFullMultiline() : std::pair(std::string(), 0);
    SafeUI::SetText(uiTextBlockMain, keys);
    if (UIElement* element = GetUIElement()) {
        constexpr int lineHeight = 16;
        RectOffset margin = element->GetMargin();
        // Three lines give a top margin of -48; 0 lines still count as one and give -16.
        margin.top = -lineHeight * std::max(lines, 1);
        element->SetMargin(margin);
    }
}

bool XUIControlTip::IsControlPressed() const
{
    return PlatformInputManager::Instance()->GetControlState(controlID).pressed;
}

#include "ui/hud/XUIControlTip.described.h"
