/*
 * Lets the buttons that a row names in GetButtons listen or stop, and collapses an icon that has
 * no sprite.
 */
#include "ui/widgets/options/XUIOptionPanelBase.h"

#include "ui/render/UIImage.h"
#include "ui/widgets/XUIButtonHelper.h"

void XUIOptionPanelBase::InstallEventHandlers()
{
    std::int32_t index = 0;
    for (XUIButtonHelper* button : GetButtons()) {
        if (button)
            button->InstallEventHandlers(index);
        // Null ones count too, so that the index stays the position in GetButtons: of {a, null,
        // b}, b gets 2.
        ++index;
    }
}

void XUIOptionPanelBase::RemoveEventHandlers()
{
    for (XUIButtonHelper* button : GetButtons())
        if (button)
            button->RemoveEventHandlers();
}

void XUIOptionPanelBase::ShowIcon(UIImage* icon, const std::string& spriteName)
{
    if (!icon)
        return;
    icon->SetAtlasSprite(spriteName);
    icon->SetVisibility(spriteName.empty() ? UIElement::VisibilityType::Collapsed : UIElement::VisibilityType::Visible);
}

#include "ui/widgets/options/XUIOptionPanelBase.described.h"
