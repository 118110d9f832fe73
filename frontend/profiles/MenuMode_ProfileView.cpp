/*
 * Runs the profile dialog as a menu screen of its own. Begin sets up the surroundings and starts
 * ShowProfile, which waits for the dialog and then leads back to the previous mode. End stops that
 * task, so that it can't change modes after the screen has gone.
 */
#include "frontend/profiles/MenuMode_ProfileView.h"

#include "flow/boot/GameFlowController.h"
#include "flow/menus/MenuController.h"
#include "flow/menus/MenuModeType.h"
#include "frontend/profiles/ModalDialog_ProfileView.h"
#include "player/ProfileManager.h"
#include "ui/shell/strip/MenuOverlay_TopStrip.h"

namespace
{

const MenuModeRegistration<MenuMode_ProfileView> registration(MenuModes::profileView);

} // namespace

std::vector<std::string> MenuMode_ProfileView::DoEnumerateAssets() const
{
    return {"Assets/Interface/ModePrefabs/PF_MenuScene_ProfileView.prefab"};
}

void MenuMode_ProfileView::Begin(int prevMode)
{
    MenuMode::Begin(prevMode);
    GameFlowController::ShowDefaultCamera(false);
    MenuController::HideBackgroundImage();
    if (MenuOverlay_TopStrip* strip = MenuOverlay_TopStrip::GetInstance())
        strip->SetupView(MenuOverlay_TopStrip::View::Overview);
    visit = StartCoroutine(ShowProfile());
}

/// Also if it can't be had.
Task<> MenuMode_ProfileView::ShowProfile()
{
    co_await ModalDialog_ProfileView::ShowPlayer(ProfileManager::Instance()->GetAnalID());
    while (TransitionInActive()) // Nobody could leave yet.
        co_await NextFrame{};
    // Something else may have changed the mode during the waits. Going back then would take the
    // player out of a screen that he has just entered.
    if (MenuController::GetMode() == MenuModes::profileView)
        MenuController::TransitionToPreviousMode();
}

void MenuMode_ProfileView::End(int nextMode)
{
    std::exchange(visit, {}).Stop();
    MenuMode::End(nextMode);
}

#include "frontend/profiles/MenuMode_ProfileView.described.h"
