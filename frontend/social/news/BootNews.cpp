#include "frontend/social/news/BootNews.h"

#include "flow/menus/MenuController.h"
#include "flow/menus/ScreenSteps.h"
#include "frontend/map/MenuMode_Map.h"
#include "frontend/social/Inbox.h"
#include "frontend/social/news/ModalDialog_NewsView.h"
#include "frontend/tutorial/TutorialManager.h"
#include "tuning/MetaConsts.h"
#include "ui/framework/lookup/UIHelper.h"
#include "ui/framework/root/UIRoot.h"

namespace
{

const ServiceRegistration<BootNews> service;

/// Whether the player looks at the map, and nothing else wants him to.
bool IsMapIdle()
{
    const MenuMode_Map* map = MenuMode_Map::GetInstance();
    return MenuController::GetMode() == MenuModes::map && !MenuController::IsLeavingScreen() && map &&
           map->GetState() == MenuMode_Map::State::Missions && !UIRoot::IsModalActive() &&
           TutorialManager::Instance()->GetActiveTutorialID().empty();
}

} // namespace

void BootNews::OnCreate()
{
    MenuController::screenBegan->Add(Bind<&BootNews::OnScreenBegan>(this));
}

Task<> BootNews::OnBootStart(int /*bootCount*/)
{
    isFirstScreen = true;
    isPostponed = false;
    co_return;
}

void BootNews::OnScreenBegan(MenuModes mode)
{
    if (mode == MenuModes::boot || mode == MenuModes::booted || mode == MenuModes::noMode)
        return;
    const bool isFirst = std::exchange(isFirstScreen, false);
    if (std::exchange(*ScreenSteps::wereRewardsShown, false)) {
        isPostponed |= isFirst;
        return;
    }
    if (mode != MenuModes::map || !(std::exchange(isPostponed, false) || isFirst))
        return;
    if (MenuMode_Map* map = isEnabled && MetaConstsManager::metaConsts->uiNewsEnabled ? MenuMode_Map::GetInstance() : nullptr)
        map->DuringVisit(Offer());
}

Task<> BootNews::Offer()
{
    co_await NextFrame{};
    if (!IsMapIdle())
        co_return;
    {
        const UIHelper::ServerWaitScope wait;
        co_await InboxManager::Instance()->RefreshSoon();
    }
    if (IsMapIdle() && InboxManager::GetUnreadCount(MetaMessage::InBoxGroup::News) > 0)
        ModalDialog_NewsView::Show(true, false);
}

#include "frontend/social/news/BootNews.described.h"
