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

// ---- What he has won in events, and how a match has ended that his game didn't end

Global<std::vector<MetaID>> toldResults; ///< in this run

std::optional<MetaMessage> FindNewResult()
{
    using enum MetaMessage::InBoxGroup;
    const auto find = [](MetaMessage::InBoxGroup group, std::string_view title) -> std::optional<MetaMessage> {
        for (const MetaMessage& post : InboxManager::Instance()->GetMessages(group))
            if (post.Text(0) == title && IsShown(post) && (group == Rewards || !post.IsRead()) &&
                std::ranges::count(*toldResults, post.internalID) == 0)
                return post;
        return std::nullopt;
    };
    const std::optional<MetaMessage> match = find(Default, "TX_INBOXMESSAGE_MatchOver_Title");
    return match ? match : find(Rewards, "TX_INBOXMESSAGE_Won_From_LB_Title");
}

/// As long as he is on the map. Who doesn't want it now finds it in his post box.
Task<> TellResults()
{
    for (;;) {
        co_await RealSeconds{1};
        const std::optional<MetaMessage> result = IsMapIdle() ? FindNewResult() : std::nullopt;
        const std::optional<MessageLook> look = result ? MessageLook::Of(*result) : std::nullopt;
        if (!look)
            continue;
        toldResults->push_back(result->internalID);
        using enum ModalDialog_GenericConfirmation::Layout;
        if (co_await ModalDialog_GenericConfirmation::Ask({.title = look->title,
                                                           .prompts = {look->body},
                                                           .positivePrompt = look->positive,
                                                           .negativePrompt = "TX_DIALOG_RaidBossDiscovered_BattleLater",
                                                           .fader = DialogBasePayload::FaderType::Dark,
                                                           .layout = result->rewards.empty() ? OneButtonPositive : TwoButton}))
            AcceptMessage(*result, *look);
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
        map->DuringVisit(TellResults());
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
