#include "frontend/social/news/BootNews.h"

#include "flow/menus/MenuController.h"
#include "flow/menus/ScreenSteps.h"
#include "frontend/map/MenuMode_Map.h"
#include "frontend/social/Inbox.h"
#include "frontend/social/inbox/MessageActions.h"
#include "frontend/social/inbox/MessageLook.h"
#include "frontend/social/news/ModalDialog_NewsView.h"
#include "frontend/tutorial/TutorialManager.h"
#include "tuning/MetaConsts.h"
#include "ui/framework/lookup/UIHelper.h"
#include "ui/framework/root/UIRoot.h"
#include "ui/shell/dialogs/ModalDialog_GenericConfirmation.h"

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

// ---- What he has won in events

Global<std::vector<MetaID>> toldPrizes; ///< in this run

std::optional<MetaMessage> FindNewPrize()
{
    for (const MetaMessage& post : InboxManager::Instance()->GetMessages(MetaMessage::InBoxGroup::Rewards))
        if (post.Text(0) == "TX_INBOXMESSAGE_Won_From_LB_Title" && IsShown(post) && std::ranges::count(*toldPrizes, post.internalID) == 0)
            return post;
    return std::nullopt;
}

/// As long as he is on the map. Who doesn't want it now finds it in his post box.
Task<> TellPrizes()
{
    for (;;) {
        co_await RealSeconds{1};
        const std::optional<MetaMessage> prize = IsMapIdle() ? FindNewPrize() : std::nullopt;
        const std::optional<MessageLook> look = prize ? MessageLook::Of(*prize) : std::nullopt;
        if (!look)
            continue;
        toldPrizes->push_back(prize->internalID);
        if (co_await ModalDialog_GenericConfirmation::Ask({.title = look->title,
                                                           .prompts = {look->body},
                                                           .positivePrompt = look->positive,
                                                           .negativePrompt = "TX_DIALOG_RaidBossDiscovered_BattleLater",
                                                           .fader = DialogBasePayload::FaderType::Dark}))
            AcceptMessage(*prize, *look);
    }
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
    if (MenuMode_Map* map = mode == MenuModes::map && isEnabled ? MenuMode_Map::GetInstance() : nullptr)
        map->DuringVisit(TellPrizes());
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
