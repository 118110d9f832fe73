/*
 * Shows the options dialog over a dark fader during a mission and hands its filling to the
 * settings panel. The task from Open runs until the dialog has been closed.
 */
#include "frontend/settings/ModalDialog_InGameOptions.h"

#include "frontend/settings/XUIPanelSettings.h"
#include "ui/framework/lookup/UIPrefabContainer.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/widgets/XUIButtonHelper.h"

Task<> ModalDialog_InGameOptions::Open()
{
    co_await Await<ModalDialog_InGameOptions>(&UIPrefabContainer::prefabDialogInGameOptions, {},
                                              {.fader = DialogBasePayload::FaderType::Dark});
}

void ModalDialog_InGameOptions::Populate()
{
    settingsPanel->Populate();
}

#include "frontend/settings/ModalDialog_InGameOptions.described.h"
