// XUIOptionPanelButtonRibbon.h: a row of buttons with pictures.
#pragma once

#include "engine/Callback.h"
#include "ui/widgets/options/XUIOptionPanelBase.h"

class XUIOptionPanelButtonRibbon final : public XUIOptionPanelBase
{
    REFLECTED_OBJECT(XUIOptionPanelButtonRibbon)

public:
    struct Entry {
        std::string sprite;
        std::string value;
    };
    /// Called with the value of the button. Entries beyond the row's buttons aren't shown.
    void Populate(const std::string& name, std::vector<Entry> setup, Callback<void(const std::string& value)> onClick);
    void Populate(std::vector<Entry> setup, Callback<void(const std::string& value)> onClick);
    bool GetLayoutUsesFullWidth() const override { return true; }

    Ref<UITextBlock> uiTextBlockName;
    std::vector<Ref<XUIButtonHelper>> buttonList;

protected:
    void WhenBound() override;
    std::vector<XUIButtonHelper*> GetButtons() const override { return {buttonList.begin(), buttonList.end()}; }

private:
    void OnClick(UIControl& button);

    std::vector<Entry> buttonSetup;
    Callback<void(const std::string& value)> onClickDel;
};
