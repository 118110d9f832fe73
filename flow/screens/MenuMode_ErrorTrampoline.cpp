/*
 * Shows one dialog about a screen that can't be reached, then switches to the stored target mode.
 * SetErrorTarget has to come before the mode begins. Begin runs the transition, the end of which
 * starts GoToTarget, and dialogShown lets that happen once per visit.
 */
#include "flow/screens/MenuMode_ErrorTrampoline.h"

#include "core/Restart.h"
#include "flow/menus/MenuController.h"
#include "flow/menus/MenuModeType.h"
#include "player/ErrorManager.h"
#include "player/ServerDialog.h"
#include "ui/text/TextManager.h"

namespace
{

const MenuModeRegistration<MenuMode_ErrorTrampoline> registration(MenuModes::errorTrampoline);

// Takes its strings by value, as they have to last while the coroutine waits. Whatever replaces it
// in the hook gets keys as well, not translated texts.
Task<> AskInMessageBox(std::string title, std::string prompt, std::string button)
{
    co_await AskPlayer(TextManager::Msg(title), TextManager::Msg(prompt), {TextManager::Msg(button)});
}

} // namespace

Hook<Task<>(std::string title, std::string prompt, std::string button)> MenuMode_ErrorTrampoline::dialog{&AskInMessageBox};

void MenuMode_ErrorTrampoline::SetErrorTarget(MenuModes mode, std::string title, std::string prompt, std::string button)
{
    targetMode = mode;
    dlgTitle = std::move(title);
    dlgPrompt = std::move(prompt);
    dlgButton = std::move(button);
}

void MenuMode_ErrorTrampoline::Begin(int prevMode)
{
    DoInitTransitions();
    dialogShown = false;
    MenuMode::Begin(prevMode);
    // Without a transition nothing else would report the end of one, so the dialog is started from
    // here.
    if (!ProcessTransitions())
        OnEndTransitionIn();
}

void MenuMode_ErrorTrampoline::OnEndTransitionIn()
{
    if (!std::exchange(dialogShown, true))
        World::StartTask(GoToTarget());
}

Task<> MenuMode_ErrorTrampoline::GoToTarget()
{
    // Copied before the waits, so a SetErrorTarget meanwhile doesn't change where this run leads.
    const MenuModes target = targetMode;
    if (target != MenuModes::exit)
        co_await dialog(dlgTitle, dlgPrompt, dlgButton);
    while (ErrorManager::Instance()->ErrorDialogOpen()) // It tells the player why, and ends in a restart itself.
        co_await NextFrame{};
    if (MenuController::GetMode() == MenuModes::errorTrampoline && !*Restart::forced) // There may have been a restart meanwhile.
        MenuController::SetMode(target);
}
