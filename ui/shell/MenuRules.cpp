/*
 * Answers yes-or-no questions about the menus from the current mode, its screen and the player's
 * subscription, and keeps no state of its own. GetIsScreenIdle is also put into a hook of
 * MissionServices, so it can be reached from there without these menus.
 */
#include "ui/shell/MenuRules.h"

#include "cards/VIPManager.h"
#include "flow/MissionServices.h"
#include "flow/menus/MenuController.h"
#include "flow/menus/MenuMode.h"
#include "player/ProfileManager.h"
#include "tuning/MetaConsts.h"
#include "ui/framework/lookup/UIHelper.h"
#include "ui/framework/root/UIManager.h"
#include "ui/framework/root/UIRoot.h"

namespace
{

const HookFiller isScreenIdle(MissionServices::isScreenIdle, &GetIsScreenIdle);

} // namespace

bool TestForAndroidBackButton()
{
    if (!UIManager::GetProcessControlEvents() || UIHelper::IsWaitingForServer() || UIRoot::HasInputControl())
        return false;
    switch (MenuController::GetMode()) {
    case MenuModes::undefined:
    case MenuModes::boot:
    case MenuModes::exit:
    case MenuModes::debug:
        return false;
    case MenuModes::noMode:
        // Without a mode there is no screen to go back from, so the key counts just for an open
        // dialog.
        return MenuController::IsDialogOpen();
    default:
        return true;
    }
}

bool GetCurrentModeIsStable()
{
    using enum MenuModes;
    const MenuModes mode = MenuController::GetMode();
    return mode != undefined && mode != boot && mode != MenuModes::exit && mode != debug && mode != noMode;
}

bool GetIsScreenIdle()
{
    const MenuMode* screen = MenuController::RawLogicMode(MenuController::GetMode());
    // A mode that has no screen object counts as idle.
    return !screen || screen->GetIsValidForPurchaseConsuming();
}

bool GetAreInterstitialsEnabled()
{
    if (ProfileManager::Instance()->Commodity("commodityVIP") > 0)
        return false;
    // Until the constants have loaded they can't forbid adverts, and testing isLoaded first keeps
    // the pointer from being read too early.
    if (MetaConstsManager::isLoaded && !MetaConstsManager::metaConsts->interstitialsEnabled)
        return false;
    const VIPManager& subscription = *VIPManager::Instance();
    // VIP status hides adverts only while subscriptions are enabled.
    return !subscription.GetIsEnabled() || !subscription.GetIsVIP();
}
