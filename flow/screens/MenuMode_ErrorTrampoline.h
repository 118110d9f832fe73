// MenuMode_ErrorTrampoline.h: tells the player that he can't get to a screen, and brings him to another one.
//
//     MenuController::RawLogicMode<MenuMode_ErrorTrampoline>()->SetErrorTarget(MenuModes::map, "TX_Title", "TX_Body", "TX_Button");
//     MenuController::SetMode(MenuModes::errorTrampoline);
#pragma once

#include "engine/Hook.h"
#include "flow/menus/MenuMode.h"

class MenuMode_ErrorTrampoline final : public MenuMode
{
public:
    /// The texts are keys. To the mode "exit" he goes without a question.
    void SetErrorTarget(MenuModes mode, std::string title, std::string prompt, std::string button);

    /// The dialog with one button. It ends when he has pressed that. A message box stands in for it.
    static Hook<Task<>(std::string title, std::string prompt, std::string button)> dialog;

    void Begin(int prevMode) override;
    void OnEndTransitionIn() override;

private:
    Task<> GoToTarget();

    MenuModes targetMode = MenuModes::boot;
    std::string dlgTitle;
    std::string dlgPrompt;
    std::string dlgButton;
    bool dialogShown = false;
};
