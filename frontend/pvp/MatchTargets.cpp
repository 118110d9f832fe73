// MatchTargets.cpp: what lessons point at in the lobby of matches, and on the map for them.
#include "flow/menus/MenuController.h"
#include "frontend/loadout/LoadoutPanels.h"
#include "frontend/map/MenuMode_Map.h"
#include "frontend/pvp/MenuMode_PvP_1v1_Lobby.h"
#include "frontend/pvp/ModalDialog_PvPChestUnlock.h"
#include "frontend/pvp/XUIPanelMapDetails_PvP.h"
#include "frontend/pvp/XUIPanelPvPMini.h"
#include "frontend/pvp/XUIPvPChestGroup.h"
#include "platform/SettingsManager.h"
#include "ui/shell/XUIDownloadButton.h"
#include "ui/shell/lessons/TutorialTarget.h"
#include "ui/widgets/XUIButtonHelper.h"

namespace
{

using Request = TutorialTarget::Request;

// Null unless the lobby is the current logic mode, so callers must check. The cast relies on the
// lobby's elements being of this type.
UIElementCollection_PvP_1v1_Lobby* GetLobby()
{
    auto* lobby = MenuController::RawLogicMode<MenuMode_PvP_1v1_Lobby>();
    return lobby ? static_cast<UIElementCollection_PvP_1v1_Lobby*>(lobby->GetElements()) : nullptr;
}

UIElement* GetContinueButton()
{
    const auto* lobby = GetLobby();
    return lobby ? lobby->buttonActionRight->GetButton()->GetUI() : nullptr;
}

// Follows the player from the map to the match: the mini panel first, then the button of the
// opened details, then the lobby's own button. The checks run the other way round, so the furthest
// step wins. Without a map or panel the place is empty.
const TutorialTarget match("pvp", [](const Request&) -> TutorialPlace {
    if (MenuController::GetMode() == MenuModes::pvp1v1Lobby)
        return {GetContinueButton(), FocusOrientation::TopLeft};
    const MenuMode_Map* map = MenuMode_Map::GetInstance();
    if (map && CastTo<XUIPanelMapDetails_PvP>(map->GetShownDetails()))
        return {map->GetContinueButton(), FocusOrientation::TopLeft};
    UIElement* panel = map ? map->FindMiniPanelElement<XUIPanelPvPMini>() : nullptr;
    return panel ? TutorialPlace{panel, DetermineBestSide(*panel)} : TutorialPlace();
});

const TutorialTarget matchWeapon("pvpWeapon", [](const Request&) -> TutorialPlace {
    const auto* lobby = GetLobby();
    return {lobby ? lobby->loadoutSquadAndWeaponUI->buttonWeapon->GetUI() : nullptr, FocusOrientation::TopRight};
});

// Here the lesson chooses the side; the chests' target below points at the same button from a
// fixed one.
const TutorialTarget lobbyContinue("pvpLobbyContinue",
                                   [](const Request& request) -> TutorialPlace { return {GetContinueButton(), request.side}; });
const TutorialTarget chestsContinue("pvpChestsContinue",
                                    [](const Request&) -> TutorialPlace { return {GetContinueButton(), FocusOrientation::TopLeft}; });

/// On the side on which the player has it.
const TutorialTarget lobbyAgain("pvpLobbyAgain", [](const Request&) -> TutorialPlace {
    // With flipped controls ShowResults hides the right button and shows the left one, so pointing
    // at the right one would mark something invisible.
    const auto* lobby = GetLobby();
    if (lobby && SettingsManager::Instance()->GetFlipControls())
        return {lobby->buttonActionLeft->GetUI(), FocusOrientation::TopRight};
    return {GetContinueButton(), FocusOrientation::TopLeft};
});

// While the dialog is open, its button goes before the chest in the lobby, as that is the next
// thing to press.
const TutorialTarget chest("pvpChest", [](const Request& request) -> TutorialPlace {
    if (ModalDialog_PvPChestUnlock::IsOpen())
        return {ModalDialog_PvPChestUnlock::GetStartUnlockButton(), request.side};
    const auto* lobby = GetLobby();
    return {lobby ? lobby->chestGroupUI->GetActiveButton() : nullptr, request.side};
});

// Means the dialog's button alone and, unlike the target above, never falls back to a chest in the
// lobby.
const TutorialTarget chestUnlock("pvpChestUnlock", [](const Request& request) -> TutorialPlace {
    return {ModalDialog_PvPChestUnlock::GetStartUnlockButton(), request.side};
});

} // namespace
