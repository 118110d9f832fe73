// XUIOptionPanelRadioButton.h: a row of buttons, one of which is chosen.
#pragma once

#include "engine/Callback.h"
#include "ui/widgets/options/XUIOptionPanelBase.h"

/// The buttons stand in the columns of a grid, and share it equally. Their labels are those of the template.
class XUIOptionPanelRadioButton final : public XUIOptionPanelBase
{
    REFLECTED_OBJECT(XUIOptionPanelRadioButton)

public:
    /// Called with the value that the player has chosen. There is a button for each, as far as the row has so many.
    void Populate(const std::string& name, std::vector<std::string> setup, const std::string& selected,
                  Callback<void(const std::string& value)> onClick);
    void Populate(std::vector<std::string> setup, const std::string& selected, Callback<void(const std::string& value)> onClick);
    void ShowSelection(const std::string& selected);
    bool GetLayoutUsesFullWidth() const override { return true; }

    Ref<UITextBlock> uiTextBlockName;
    std::vector<Ref<XUIButtonHelper>> buttonList;

protected:
    void WhenBound() override;
    std::vector<XUIButtonHelper*> GetButtons() const override { return {buttonList.begin(), buttonList.end()}; }

private:
    void Layout();
    void OnClick(UIControl& button);

    std::vector<std::string> buttonSetup;
    Callback<void(const std::string& value)> onClickDel;
};
