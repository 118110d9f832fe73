/*
 * Builds a read-only list of controls and the keys bound to them, for players who don't use touch.
 * Populate works out the bindings from the control definitions in a table of its own and adds one
 * text row for each definition to be shown. The rows are made once and then kept.
 */
#include "frontend/settings/Page_Keys.h"

#include "flow/menus/MenuController.h"
#include "ui/framework/lookup/UIPrefabContainer.h"
#include "ui/framework/panels/UIStackPanel.h"
#include "ui/text/TextManager.h"
#include "ui/widgets/options/XUIOptionPanelText.h"
#include "world/player/controls/PlatformInputManager.h"

namespace
{

std::string GetBindingAsText(const PlatformInputManager::ControlTable& table, const ControlDefinition& definition)
{
    // A control outside the table makes at() throw; an empty place in it means that nothing is
    // bound, which gets a text of its own.
    const auto& control = table.at(static_cast<std::size_t>(definition.GetControlEnum()));
    return control ? control->GetDisplayNameFull() : TextManager::Msg("TX_OPTION_Keys_UnBound");
}

} // namespace

bool Page_Keys::IsOffered() const
{
    return !PlatformInputManager::Instance()->PrefersTouchControls();
}

void Page_Keys::Populate()
{
    // Rows already there mean that the page has been filled. Without this test a second call would
    // append the whole list again.
    if (!uiStackPanel->GetTransform().GetChildren().empty())
        return;
    const std::vector<ControlDefinition>& definitions = PlatformInputManager::Instance()->GetControlDefinitions();
    PlatformInputManager::ControlTable table; // That of the last session may be for touches.
    PlatformInputManager::AddControlsFromDefinitions(table, definitions);
    for (const ControlDefinition& each : definitions) {
        if (!each.showInControlsMenu || each.controlName.empty())
            continue;
        std::string binding = GetBindingAsText(table, each);
        // A range shows both its ends: bindings named 1 and 9 would read \"1 - 9\".
        if (each.rangeEndDefinition)
            binding += " - " + GetBindingAsText(table, *each.rangeEndDefinition);
        AddControlPanel(TextManager::Msg(each.controlName), binding);
    }
    // This row has no definition behind it; both its texts are fixed keys.
    AddControlPanel(TextManager::Msg("TX_OPTION_Key_CustomKey_FullScreen"), TextManager::Msg("TX_OPTION_Key_CustomKey_FullScreen_Value"));
}

void Page_Keys::AddControlPanel(const std::string& name, const std::string& binding)
{
    Make<XUIOptionPanelText>(*MenuController::uiPrefabs()->prefabOptionPanelText, uiStackPanel->GetTransform()).Populate(name, binding);
}

#include "frontend/settings/Page_Keys.described.h"
