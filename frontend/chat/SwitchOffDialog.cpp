/*
 * Runs a dialog whose rows start switched on, and hands the places of those switched off to End,
 * which the derived class supplies.
 */
#include "frontend/chat/SwitchOffDialog.h"

#include "engine/World.h"
#include "flow/menus/MenuController.h"
#include "ui/framework/lookup/UIPrefabContainer.h"
#include "ui/framework/panels/UIStackPanel.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/widgets/XUIButtonHelper.h"
#include "ui/widgets/options/XUIOptionPanelToggle.h"

void SwitchOffDialog::WhenBound()
{
    buttonCancel->WhenClicked(Bind<&SwitchOffDialog::HideI>(this));
    buttonUpdate->WhenClicked(Bind<&SwitchOffDialog::OnUpdate>(this));
    buttonUpdate->DisableButton();
}

// A row's place in rows is the number that End gets, so rows must be added in the order of the
// caller's own list.
void SwitchOffDialog::Add(const std::string& name, const MetaID& id)
{
    auto& row = Widget::Make<XUIOptionPanelToggle>(*MenuController::uiPrefabs()->prefabOptionPanelToggle, uiStackPanelList->GetTransform());
    row.UserData_MetaID = id;
    row.Populate(UITextBlock::EscapeTags(name, true), true,
                 Bind(this, [](SwitchOffDialog& self, bool) { self.buttonUpdate->EnableButton(!self.ListSwitchedOff().empty()); }));
    row.InstallEventHandlers();
    rows.emplace_back(&row);
}

// With three rows of which the second is off, this gives {1}; the update button is enabled only
// while it isn't empty.
std::vector<std::size_t> SwitchOffDialog::ListSwitchedOff() const
{
    std::vector<std::size_t> list;
    for (std::size_t i = 0; i < rows.size(); ++i)
        if (!rows[i]->GetActiveState())
            list.push_back(i);
    return list;
}

void SwitchOffDialog::OnUpdate()
{
    World::StartTask(EndAsync(this));
}

/// If it fails, the dialog stays, so that the player can try again.
Task<> SwitchOffDialog::EndAsync(Ref<SwitchOffDialog> dialog)
{
    // The dialog is tested again after the wait, as it may be gone by then.
    if (co_await dialog->End(dialog->ListSwitchedOff()) == Outcome::Done && dialog)
        dialog->HideI();
}

#include "frontend/chat/SwitchOffDialog.described.h"
