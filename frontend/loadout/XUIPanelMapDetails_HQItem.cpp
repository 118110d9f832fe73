/*
 * Draws a menu button in one of three looks, and passes clicks and the badge through to the button
 * inside. SetEnabled and SetSelected store a flag and then have Skin set everything anew from both
 * flags, so the order of the calls doesn't matter.
 */
#include "frontend/loadout/XUIPanelMapDetails_HQItem.h"

#include "ui/render/UIBorder.h"
#include "ui/render/UIImage.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/widgets/XUIButtonHelper.h"

void XUIPanelMapDetails_HQItem::WhenClicked(Callback<void()> handler) const
{
    button->WhenClicked(std::move(handler));
}

void XUIPanelMapDetails_HQItem::SetEnabled(bool enabled)
{
    isEnabled = enabled;
    Skin();
}

void XUIPanelMapDetails_HQItem::SetSelected(bool selected)
{
    isSelected = selected;
    Skin();
}

XUINotifyIcon* XUIPanelMapDetails_HQItem::GetNotifyIcon() const
{
    return button->GetNotifyIcon();
}

void XUIPanelMapDetails_HQItem::Skin() const
{
    // Disabled comes first: an item that is both disabled and selected looks disabled, and gets
    // its selected colours once it's enabled.
    const auto choose = [this](Color disabled, Color enabled, Color selected) {
        return !isEnabled ? disabled : isSelected ? selected : enabled;
    };
    uiImage->SetVertexColour(choose(colourDisabled_Image, colourEnabled_Image, colourSelected_Image));
    uiTextBlock->SetFontColour(choose(colourDisabled_Text, colourEnabled_Text, colourSelected_Text));
    uiBorderEdge->SetVertexColour(choose(colourDisabled_Edge, colourEnabled_Edge, colourSelected_Edge));
    button->EnableButton(isEnabled);
}

#include "frontend/loadout/XUIPanelMapDetails_HQItem.described.h"
