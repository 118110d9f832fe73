// XUIOptionPanelButton.h: a row that does something.
#pragma once

#include "engine/Callback.h"
#include "ui/widgets/options/XUIOptionPanelBase.h"

// Ties a label, an optional icon and one button to an action. The base lets the button listen
// through GetButtons, and WhenBound leads its clicks to OnClick.
class XUIOptionPanelButton final : public XUIOptionPanelBase
{
    REFLECTED_OBJECT(XUIOptionPanelButton)

public:
    void Populate(const std::string& text);
    void Populate(Callback<void()> onAction);
    void Populate(const std::string& text, Callback<void()> onAction);
    /// Empty for none.
    void PopulateIcon(const std::string& spriteName) { ShowIcon(uiImageIcon, spriteName); }
    void EnableButton(bool isEnabled);

    Ref<UITextBlock> uiTextBlockName;
    MARKED(SafeUIAttribute) Ref<UIImage> uiImageIcon;
    Ref<XUIButtonHelper> buttonAction;

protected:
    void WhenBound() override;
    std::vector<XUIButtonHelper*> GetButtons() const override { return {buttonAction}; }

private:
    void OnClick(UIControl& button);

    // Replaced by each Populate that takes an action. While it's empty, a click does nothing.
    Callback<void()> onActionDel;
};
