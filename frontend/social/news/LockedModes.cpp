/*
 * Turns a link's answer into a dialog if its target is locked, and tells the caller whether it
 * did, so that he can keep his own window open.
 */
#include "frontend/social/news/LockedModes.h"

#include "ui/shell/dialogs/ModalDialog_GenericConfirmation.h"

bool TellIfLocked(LinkResponse response)
{
    if (response == LinkResponse::OK)
        return false;
    // Any answer but OK and ArenaLocked gets the text for PVP.
    const bool isArena = response == LinkResponse::ArenaLocked;
    ModalDialog_GenericConfirmation::ShowOneButtonNegative({.title = "TX_MISSION_Mode_IsLocked",
                                                            .prompts = {isArena ? "TX_MAINMENU_ArenaLocked" : "TX_MAINMENU_PVPLocked"},
                                                            .positivePrompt = "TX_GENERIC_OK",
                                                            .fader = DialogBasePayload::FaderType::Dark});
    return true;
}
