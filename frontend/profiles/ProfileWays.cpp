/*
 * Connects the profile dialog to the player menu and to SocialServices by means of static objects,
 * which register themselves when they are constructed. Each menu option pairs a test, whether it
 * applies to the player in question, with an action. The actions start the dialog as a World task,
 * so whoever calls them doesn't wait for it to close.
 */
#include "engine/World.h"
#include "frontend/profiles/ModalDialog_ProfileView.h"
#include "frontend/social/PlayerMenu.h"
#include "ui/shell/SocialServices.h"

namespace
{

// The role is tested here to keep the option out of the menu; ShowPlayer tests the role in the
// fetched profile again.
const PlayerMenuOption viewProfile(
    PlayerMenuOption::Place::ViewProfile, "TX_CHAT_PopupMenu_ViewProfile",
    [](const PlayerMenuSubject& who) { return who.player.Valid() && ModalDialog_ProfileView::GetCanViewPlayer(who.role); },
    [](PlayerMenuSubject who) { World::StartTask(ModalDialog_ProfileView::ShowPlayer(std::move(who.player), who.view, who.theme)); });

const PlayerMenuOption viewCartel(
    PlayerMenuOption::Place::ViewCartel, "TX_CHAT_PopupMenu_ViewCartel",
    [](const PlayerMenuSubject& who) { return who.cartel.Valid() && who.canSeeCartel; },
    [](PlayerMenuSubject who) { World::StartTask(ModalDialog_ProfileView::ShowCartel(std::move(who.cartel))); });
const HookFiller openProfile(SocialServices::openProfile,
                             [](const MetaID& player) { World::StartTask(ModalDialog_ProfileView::ShowPlayer(player)); });

} // namespace
