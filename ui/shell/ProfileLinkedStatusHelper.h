// ProfileLinkedStatusHelper.h: tells the player whether he could get his profile back on another device, and reminds him if he couldn't.
#pragma once

#include <string>

#include "engine/Task.h"

class ProfileLinkedStatusHelper
{
public:
    struct Texts {
        std::string title;
        std::string body;
    };

    /// Both end when the player has closed the dialog. In it he can also sign in to his account with the game services, or out of it.
    static Task<> ShowLinkedStatusDialog();
    static Task<> ShowProfileNotLinkedDialog();

    /// Whether the reminder is due. The server decides how often it may be.
    static bool CanShowProfileNotLinkedDialog();

    static Texts GenerateProfileStatusDialogText();
    static Texts GenerateProfileNotLinkedDialogText();

private:
    static bool HasShownProfileNotLinkedDialogRecently();
    static Task<> ShowStatusDialogWithSignInOptions(Texts texts);
};
