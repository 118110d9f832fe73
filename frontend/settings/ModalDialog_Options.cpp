/*
 * Shows the options outside missions, with the player's ID and the version above the settings, and
 * answers the request to open options from elsewhere. A change of language is not applied while
 * the dialog is open but asked about on leaving it.
 */
#include "frontend/settings/ModalDialog_Options.h"

#include "data/ZubClipboard.h"
#include "flow/MissionServices.h"
#include "frontend/settings/ModalDialog_InGameOptions.h"
#include "frontend/settings/Page_Settings.h"
#include "frontend/settings/XUIPanelSettings.h"
#include "platform/OptionsHelpers.h"
#include "ui/framework/lookup/UIPrefabContainer.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/text/TextManager.h"
#include "ui/widgets/XUIButtonHelper.h"

namespace
{

// Fills the hook at start-up, so that callers of MissionServices need not know either dialog; the
// flag picks which one opens.
const HookFiller open(MissionServices::openOptions,
                      [](bool inMission) { return inMission ? ModalDialog_InGameOptions::Open() : ModalDialog_Options::Open(); });

} // namespace

Task<> ModalDialog_Options::Open()
{
    co_await Await<ModalDialog_Options>(&UIPrefabContainer::prefabDialogOptions, {}, {.fader = DialogBasePayload::FaderType::Dark});
}

void ModalDialog_Options::WhenBound()
{
    buttonCopyToClipboard->WhenClicked(Bind([] {
        // The text is put together at the click, from the same helpers that fill the labels.
        ZubClipboard::SetClipboard(
            TextManager::Msg("TX_OPTION_CopyToClipboard_Template", {{"<PLAYERID>", OptionsHelpers::GetPlayerIDText()},
                                                                    {"<VERSION>", OptionsHelpers::GetVersionText()},
                                                                    {"<EXTERNAL>", OptionsHelpers::GetExternalProviderText()}}));
    }));
}

void ModalDialog_Options::Populate()
{
    uiTextBlockPlayerID->SetText(OptionsHelpers::GetPlayerIDText());
    uiTextBlockVersion->SetText(fmt::format("{} {}", OptionsHelpers::GetVersionText(), OptionsHelpers::GetExternalProviderText()));
    settingsPanel->Populate();
}

void ModalDialog_Options::OnAndroidBackButton()
{
    if (IsBusy())
        return;
    // Must run while the page's rows still hold the choice, so it comes before hiding. A busy
    // dialog ignores the button altogether.
    settingsPanel->pageSettings->CheckForLanguageChange();
    HideI();
}

#include "frontend/settings/ModalDialog_Options.described.h"
