// XUIOptionPanelText.h: a row that shows a text. It may be touched as a whole, and have a button that deletes it.
#pragma once

#include "engine/Callback.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/widgets/options/XUIOptionPanelBase.h"

class XUIOptionPanelText final : public XUIOptionPanelBase
{
    REFLECTED_OBJECT(XUIOptionPanelText)

public:
    using Handler = Callback<void(XUIOptionPanelText& row)>;

    void Populate(const std::string& name, const std::string& value);
    void Populate(const std::string& value);
    /// Empty for none.
    void PopulateIcon(const std::string& spriteName) { ShowIcon(uiImageIcon, spriteName); }
    // From now on the button listens; without a handler it doesn't, and the second one isn't there.
    void EnablePanelButton(Handler onClick);
    void EnableDeleteButton(Handler onClick);
    void FormatNameText_ScaleToFit(UITextBlock::ScaleToFitType type) { uiTextBlockName->SetScaleToFit(type); }

    Ref<UITextBlock> uiTextBlockName;
    MARKED(SafeUIAttribute) Ref<UIImage> uiImageIcon;
    Ref<UITextBlock> uiTextBlockValue;
    MARKED(SafeUIAttribute) Ref<XUIButtonHelper> buttonPanel;
    MARKED(SafeUIAttribute) Ref<XUIButtonHelper> buttonDelete;

protected:
    void WhenBound() override;

private:
    void OnPanel(UIControl& button);
    void OnDelete(UIControl& button);

    Handler onClickPanel;
    Handler onClickDelete;
};
