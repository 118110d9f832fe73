/*
 * Turns touches on the items of a menu into changes of screen, and shows or collapses the menu as
 * a whole. The handlers are set once, at binding, which also leaves the menu collapsed. Show then
 * refreshes the badges and whether the leaderboards can be touched. The element's own visibility
 * is the only record of whether it's showing.
 */
#include "frontend/loadout/XUIPanelMapDetails_HQ.h"

#include "cards/CardUIStateManager.h"
#include "cards/buffs/BuffManager.h"
#include "flow/menus/MenuController.h"
#include "frontend/loadout/LoadoutPanels.h"
#include "frontend/loadout/XUIPanelMapDetails_HQItem.h"
#include "tuning/MetaConsts.h"
#include "ui/framework/element/UIElement.h"
#include "ui/widgets/XUINotifyIcon.h"

using enum UIElement::VisibilityType;

namespace
{

/// Where he sees all cards, as they are for no certain mission.
void LookAtCards(MenuModes mode)
{
    // Comes before the change of mode, so that the next screen doesn't start with the type of an
    // earlier mission.
    BuffManager::Instance()->RegisterMissionType("", false);
    MenuController::TransitionToMode(mode);
}

} // namespace

void XUIPanelMapDetails_HQ::WhenBound()
{
    perksUI->WhenClicked(Bind([] { LookAtCards(MenuModes::perks); }));
    squadUI->WhenClicked(Bind([] { LookAtCards(MenuModes::squad); }));
    // The handlers keep only a pointer to the weapon type, which is enough as literals last as
    // long as the program.
    for (const auto& [item, weaponType] :
         {std::pair(automaticUI, "automatic"), std::pair(pistolUI, "pistol"), std::pair(rifleUI, "rifle"), std::pair(shotgunUI, "shotgun")})
        item->WhenClicked(Bind([weaponType] { XUIPanelLoadoutBase::OpenArmoury("rifle", weaponType); }));
    leaderboardsUI->WhenClicked(Bind([] { MenuController::TransitionToMode(MenuModes::leaderboard); }));
    Hide();
}

void XUIPanelMapDetails_HQ::Show()
{
    const std::string all(CardUIStateManager::specialMissionType_All);
    perksUI->GetNotifyIcon()->TrackCards(all, std::string(CardStore::PerkCardType));
    squadUI->GetNotifyIcon()->TrackCards(all, std::string(CardStore::SquadCardType));
    leaderboardsUI->SetEnabled(!MetaConstsManager::metaConsts->leaderboardsIDs_List.empty());
    GetSceneObject().RequireComponent<UIElement>().SetVisibility(Visible);
}

void XUIPanelMapDetails_HQ::Hide()
{
    GetSceneObject().RequireComponent<UIElement>().SetVisibility(Collapsed);
}

bool XUIPanelMapDetails_HQ::IsShowing() const
{
    return GetSceneObject().RequireComponent<UIElement>().GetVisibility() == Visible;
}

#include "frontend/loadout/XUIPanelMapDetails_HQ.described.h"
