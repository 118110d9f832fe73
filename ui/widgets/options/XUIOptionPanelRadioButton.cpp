/*
 * Shows a button for each value as far as there are buttons, and colours the one whose value is
 * selected. Populate stores the values first, because Layout and ShowSelection both read them. A
 * click finds its value by the button's index, moves the selection and then calls the handler.
 */
#include "ui/widgets/options/XUIOptionPanelRadioButton.h"

#include "core/Helper.h"
#include "ui/framework/controls/UIButton.h"
#include "ui/framework/panels/UIGrid.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/text/UIPalette.h"
#include "ui/widgets/XUIButtonHelper.h"

using VisibilityType = UIElement::VisibilityType;

void XUIOptionPanelRadioButton::WhenBound()
{
    for (const Ref<XUIButtonHelper>& button : buttonList)
        button->SetEventHandler(Bind<&XUIOptionPanelRadioButton::OnClick>(this));
}

void XUIOptionPanelRadioButton::Populate(const std::string& name, std::vector<std::string> setup, const std::string& selected,
                                         Callback<void(const std::string& value)> onClick)
{
    uiTextBlockName->SetText(name);
    Populate(std::move(setup), selected, std::move(onClick));
}

void XUIOptionPanelRadioButton::Populate(std::vector<std::string> setup, const std::string& selected,
                                         Callback<void(const std::string& value)> onClick)
{
    buttonSetup = std::move(setup);
    onClickDel = std::move(onClick);
    Layout();
    ShowSelection(selected);
}

void XUIOptionPanelRadioButton::Layout()
{
    if (buttonList.empty())
        return;
    // The row may not have been active yet, so that its elements don't know each other.
    auto& grid = buttonList[0]->GetTransform().GetParent()->GetSceneObject().RequireComponent<UIGrid>();
    std::vector<UIGridColumn> columns = grid.GetColumnDefinitions(); // There may be more than buttons.
    // Only ever grows, so that columns behind the last button keep their width.
    columns.resize(std::max(columns.size(), buttonList.size()));
    for (std::size_t i = 0; i < buttonList.size(); ++i) {
        const bool isShown = i < buttonSetup.size();
        // A collapsed button would still leave its column's share empty, so that share becomes 0:
        // 4 buttons with 3 values get 1, 1, 1 and 0, a third for each that shows.
        columns[i] = {.width = {UIGridUnitType::Star, isShown ? 1.f : 0.f}};
        buttonList[i]->SetVisibility(isShown ? VisibilityType::Visible : VisibilityType::Collapsed);
    }
    grid.SetColumnDefinitions(columns);
}

// Calls no handler, so the owner may use it too. If no value equals the selected one, all the
// buttons are quiet; equal values light up together.
void XUIOptionPanelRadioButton::ShowSelection(const std::string& selected)
{
    for (std::size_t i = 0; i < std::min(buttonList.size(), buttonSetup.size()); ++i) {
        const bool isSelected = buttonSetup[i] == selected;
        const Color quiet = UIPalette::cGyL;
        // The parts of a button are found by these names, so a template has to keep them for its
        // colours to change.
        for (const auto& [name, colour] :
             {std::pair("Border: 1", UIPalette::cBN), std::pair("Border: 2", UIPalette::cBNl), std::pair("Image: 1", UIPalette::cW),
              std::pair("Image: 2", UIPalette::cW), std::pair("TextBlock: 1", UIPalette::cW), std::pair("TextBlock: 2", UIPalette::cW)})
            SafeUI::SetColourGeneric(Helper::FindInChildren<UIElement>(buttonList[i], name), isSelected ? colour : quiet);
    }
}

void XUIOptionPanelRadioButton::OnClick(UIControl& button)
{
    const auto index = std::size_t(static_cast<UIButton&>(button).UserData);
    if (index >= buttonSetup.size())
        return;
    // A copy, because the handler may populate the row again and so replace buttonSetup.
    const std::string chosen = buttonSetup[index];
    // Comes before the handler, so that a selection the handler makes itself is the one that
    // stays.
    ShowSelection(chosen);
    if (const auto action = onClickDel)
        action(chosen);
}

#include "ui/widgets/options/XUIOptionPanelRadioButton.described.h"
