// XUIBuffedIcon.h: the small mark beside a number that a buff has raised.
//
//     buffedIcon->EnableToolTip(TextManager::Msg("TX_..."), DialogLayout::RightItem);
#pragma once

#include "ui/framework/element/UIElement.h"
#include "ui/framework/lookup/UIElementCollection.h"
#include "ui/framework/lookup/Widget.h"
#include "ui/shell/dialogs/DialogPlace.h"

class UIControl;
class UIImage;
class XUIButtonHelper;

class XUIBuffedIcon final : public Widget, public IUIEventHandlers
{
    REFLECTED_OBJECT(XUIBuffedIcon)

public:
    UIElement::VisibilityType GetVisibility() const { return GetUIElement().GetVisibility(); }
    void SetVisibility(UIElement::VisibilityType visibility) const { GetUIElement().SetVisibility(visibility); }
    /// From now on a tap tells why. The tip stands on that side of it.
    void EnableToolTip(const std::string& text, DialogLayout side);

    // For owners that listen to the player only at times.
    void InstallEventHandlers() override;
    void RemoveEventHandlers() override;

    UIElement* GetButtonElement() const;

    Ref<UIImage> uiImageIcon;

protected:
    void WhenBound() override;

private:
    UIElement& GetUIElement() const;
    XUIButtonHelper& GetButton() const;
    void ShowToolTip(UIControl& button);

    std::string toolTipText;
    DialogLayout tipSide = DialogLayout::LeftItem;
};
