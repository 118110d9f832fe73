/*
 * Spreads a list of entries over the buttons the row has, and reports the value of the one that is
 * clicked. Buttons and entries match by position, from Populate to OnClick.
 */
#include "ui/widgets/options/XUIOptionPanelButtonRibbon.h"

#include "ui/framework/controls/UIButton.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/widgets/XUIButtonHelper.h"

void XUIOptionPanelButtonRibbon::WhenBound()
{
    for (const Ref<XUIButtonHelper>& button : buttonList)
        button->SetEventHandler(Bind<&XUIOptionPanelButtonRibbon::OnClick>(this));
}

void XUIOptionPanelButtonRibbon::Populate(const std::string& name, std::vector<Entry> setup,
                                          Callback<void(const std::string& value)> onClick)
{
    uiTextBlockName->SetText(name);
    Populate(std::move(setup), std::move(onClick));
}

void XUIOptionPanelButtonRibbon::Populate(std::vector<Entry> setup, Callback<void(const std::string& value)> onClick)
{
    buttonSetup = std::move(setup);
    onClickDel = std::move(onClick);
    // With 5 buttons and 3 entries, 0 to 2 get their sprites, and 3 and 4 collapse.
    for (std::size_t i = 0; i < buttonList.size(); ++i) {
        const bool isShown = i < buttonSetup.size();
        buttonList[i]->SetVisibility(isShown ? UIElement::VisibilityType::Visible : UIElement::VisibilityType::Collapsed);
        if (isShown)
            buttonList[i]->SetImageAtlasSprite(buttonSetup[i].sprite);
    }
}

void XUIOptionPanelButtonRibbon::OnClick(UIControl& button)
{
    // The index that InstallEventHandlers gave the button, which is its position in buttonList.
    const auto index = std::size_t(static_cast<UIButton&>(button).UserData);
    // Action and value are both copies: the action may populate the row again, which replaces the
    // entries.
    if (const auto action = onClickDel; action && index < buttonSetup.size())
        action(std::string(buttonSetup[index].value));
}

#include "ui/widgets/options/XUIOptionPanelButtonRibbon.described.h"
